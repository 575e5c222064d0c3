// Keeps count of what waits for the player in his alliance: chests that he may open, and rewards to be claimed in
// time. ME_MainUI_UpdateRedPoint tells whoever shows a number of it.
#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/core/NetManager.h"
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
    // The player has come into the world.
    return {On<GcEyeshotInited>(this, &This::Ask),
            {this, &This::OnChests},
            {this, &This::OnChestOpened},
            {this, &This::OnRewards},
            {this, &This::OnRewardClaimed}};
  }
  void InitDiffEvents() override {
    for (DiffType kind : {DiffType::Add, DiffType::Update})
      DiffEventHandler::RegisterEventListener({this, &This::OnAllianceChanged}, kind,
                                              {State::Player::playerInfo, State::PlayerInfo::allianceId});
    // What they have done counts for the chests.
    DiffEventHandler::RegisterEventListener(
        {this, &This::OnOfficialChanged}, DiffType::Update,
        {State::Player::officialModule, State::OfficialModule::officialMap, State::Any});
  }

  void OnAllianceChanged(const EventParam&) {
    TheAllianceData().ForgetNews();
    Tell();
    Ask();
  }
  void OnOfficialChanged(const EventParam&) { AskForChests(); }
  void Ask() {
    AskForChests();
    if (TheAllianceData().JoinedAlliance()) NetManager::Instance().Send(CgAllianceRewardList{});
  }
  static void AskForChests() {
    NetManager& server = NetManager::Instance();
    if (TheAllianceData().JoinedAlliance() && !server.IsWaiting(CgAllianceBox{}))
      server.Send(CgAllianceBox{});
  }

  void OnChests(const GcAllianceBox& answer) {
    TheAllianceData().Take(answer);
    Tell();
  }
  void OnChestOpened(const GcAllianceBoxReceive& answer) {
    if (answer.status) TheAllianceData().Status = answer.status;
    Tell();
  }
  void OnRewards(const GcAllianceRewardList& answer) {
    TheAllianceData().Rewards = answer.list;
    Tell();
  }
  void OnRewardClaimed(const GcAllianceRewardReceive&, const CgAllianceRewardReceive* request) {
    if (request) TheAllianceData().MarkReceived(request->id);
    Tell();
  }
  static void Tell() { GameFrame::DispatchEvent(ME_MainUI_UpdateRedPoint{}); }
};

}  // namespace

std::unique_ptr<Processor> MakeAllianceNews() { return std::make_unique<AllianceNewsProcessor>(); }

}  // namespace HotFix_Project
