// Keeps what the server tells any screen of the alliance: the player's rank and rights there, and how much waits
// for him: chests that he may open, rewards to be claimed in time, and people who ask to join.
// ME_MainUI_UpdateRedPoint tells whoever shows a number of it.
#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "features/alliance/AllianceGameData.h"
#include "features/alliance/AllianceScreens.h"
#include "schema/messages.h"
#include "ui/panel/BaseUIProcessor.h"

namespace HotFix_Project {

using namespace Game::Protocols;

namespace {

class AllianceNewsProcessor : public BaseUIProcessor {
  using This = AllianceNewsProcessor;

  ListeningTable ListenModuleEvents() override {
    return {{this, &This::OnChests},        {this, &This::OnChestOpened}, {this, &This::OnRewards},
            {this, &This::OnRewardClaimed}, {this, &This::OnApplicants},  {this, &This::OnEntered},
            {this, &This::OnRightsChanged}};
  }
  void InitDiffEvents() override {
    for (DiffType kind : {DiffType::Add, DiffType::Update})
      DiffEventHandler::RegisterEventListener({this, &This::OnAllianceChanged}, kind,
                                              {State::Player::playerInfo, State::PlayerInfo::allianceId});
  }

  void OnAllianceChanged(const EventParam&) {
    TheAllianceData().ForgetNews();
    Tell();
  }

  void OnChests(const GcAllianceBox& answer) {
    TheAllianceData().Take(answer);
    Tell();
  }
  void OnChestOpened(const GcAllianceBoxReceive& answer) {
    TheAllianceData().Status = answer.status;
    Tell();
  }
  void OnRewards(const GcAllianceRewardList* answer) {
    TheAllianceData().Rewards = answer ? answer->list : GcAllianceRewardList().list;
    Tell();
  }
  void OnRewardClaimed(const GcAllianceRewardReceive&, const CgAllianceRewardReceive* request) {
    if (request) TheAllianceData().ForgetReward(request->id);
    Tell();
  }
  void OnEntered(const GcAllianceEnter& answer) {
    TheAllianceData().Take(answer);
    Tell();
  }
  void OnRightsChanged(const GcAllianceUpdateRankPermission& answer) {
    TheAllianceData().Permission = answer.rankPermission;
    Tell();
  }
  void OnApplicants(const GcAllianceGetRequestList* answer) {
    TheAllianceData().Applicants = answer ? static_cast<int32_t>(answer->requests.size()) : 0;
    Tell();
  }
  static void Tell() { GameFrame::DispatchEvent(ME_MainUI_UpdateRedPoint{}); }
};

}  // namespace

std::unique_ptr<Processor> MakeAllianceNews() { return std::make_unique<AllianceNewsProcessor>(); }

}  // namespace HotFix_Project
