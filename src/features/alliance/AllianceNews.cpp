// Knows the player's rank and rights in his alliance, whoever asked for them, and keeps count of what waits for
// him there: chests that he may open, rewards to be claimed in time, and people who ask to join.
// ME_MainUI_UpdateRedPoint tells whoever shows a number of it.
#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/core/NetManager.h"
#include "config/RewardKinds.h"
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
            {this, &This::OnRewardClaimed},
            {this, &This::OnApplicants},
            {this, &This::OnEntered},
            {this, &This::OnRightsChanged}};
  }
  void InitDiffEvents() override {
    for (DiffType kind : {DiffType::Add, DiffType::Update})
      DiffEventHandler::RegisterEventListener({this, &This::OnAllianceChanged}, kind,
                                              {State::Player::playerInfo, State::PlayerInfo::allianceId});
    // What the player and his officials have done counts for the chests.
    DiffEventHandler::RegisterEventListener(
        {this, &This::OnOfficialChanged}, DiffType::Update,
        {State::Player::officialModule, State::OfficialModule::officialMap, State::Any});
    DiffEventHandler::RegisterEventListener(
        {this, &This::OnStaminaChanged}, DiffType::Update,
        {State::Player::currencyModule, State::CurrencyModule::currencyMap,
         static_cast<int32_t>(GameCurrencyEnum::CURRENCY_STAMINA)});
  }

  void OnAllianceChanged(const EventParam&) {
    TheAllianceData().ForgetNews();
    Tell();
    Ask();
  }
  void OnOfficialChanged(const EventParam&) { AskForChests(); }
  void OnStaminaChanged(const EventParam& stamina) {
    if (stamina.NewValue.As<int64_t>() < stamina.OldValue.As<int64_t>()) AskForChests();
  }
  void Ask() {
    AskForChests();
    if (!TheAllianceData().JoinedAlliance()) return;
    NetManager::Instance().Send(CgAllianceRewardList{});
    NetManager::Instance().Send(CgAllianceGetRequestList{});
    NetManager::Instance().Send(CgAllianceEnter{});  // whether he may decide about those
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
  void OnEntered(const GcAllianceEnter& answer) {
    TheAllianceData().Take(answer);
    Tell();
  }
  void OnRightsChanged(const GcAllianceUpdateRankPermission& answer) {
    if (!answer.rankPermission.Empty()) TheAllianceData().Permission = answer.rankPermission;
    Tell();
  }
  void OnApplicants(const GcAllianceGetRequestList& answer) {
    TheAllianceData().Applicants = static_cast<int32_t>(answer.requests.size());
    Tell();
  }
  static void Tell() { GameFrame::DispatchEvent(ME_MainUI_UpdateRedPoint{}); }
};

}  // namespace

std::unique_ptr<Processor> MakeAllianceNews() { return std::make_unique<AllianceNewsProcessor>(); }

}  // namespace HotFix_Project
