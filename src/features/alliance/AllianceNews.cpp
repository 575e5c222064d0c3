// Keeps count of what waits for the player in his alliance: chests that he may open, and rewards to be claimed in
// time. ME_MainUI_UpdateRedPoint tells whoever shows a number of it.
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
            {this, &This::OnRewardClaimed}};
  }
  void InitDiffEvents() override {
    for (DiffType kind : {DiffType::Add, DiffType::Update})
      DiffEventHandler::RegisterEventListener({this, &This::OnAllianceChanged}, kind,
                                              {State::Player::playerInfo, State::PlayerInfo::allianceId});
    // What the player and his officials have done counts for the chests.
    constexpr auto stamina = static_cast<int32_t>(GameCurrencyEnum::CURRENCY_STAMINA);
    for (const Path& strength :
         {Path{State::Player::officialModule, State::OfficialModule::officialMap, State::Any},
          Path{State::Player::currencyModule, State::CurrencyModule::currencyMap, stamina}})
      DiffEventHandler::RegisterEventListener({this, &This::OnStrengthChanged}, DiffType::Update, strength);
  }

  void OnAllianceChanged(const EventParam&) {
    TheAllianceData().ForgetNews();
    Tell();
    Ask();
  }
  void OnStrengthChanged(const EventParam&) { AskForChests(); }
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
