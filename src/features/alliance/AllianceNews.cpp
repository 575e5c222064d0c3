// Keeps what the server tells any screen of the alliance: the player's rank and rights there, and how far he is with its
// treasure chests. Whoever joins or leaves an alliance loses the screens that were for him before.
#include <utility>

#include "features/alliance/AllianceGameData.h"
#include "features/alliance/AllianceScreens.h"
#include "features/alliance/PanelID.h"
#include "schema/messages/alliance.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelManager.h"
#include "ui/panel/PanelUtils.h"
#include "ui/panel/SteadyTimer.h"

namespace HotFix_Project {

using namespace Game::Protocols;

namespace {

// Of the alliance's screens, whose templates lie in one folder, these are for who has none. All others are for members.
constexpr int32_t strangersScreens[] = {PanelID::AddAlliancePanel, PanelID::AddAllianceInfoPanel,
                                        PanelID::CreateAlliancePanel};

void CloseScreens(bool ofMembers) {
  for (const UIPanelData& screen : UIPanelData::All()) {
    const bool isForMembers = std::ranges::count(strangersScreens, screen.panelID) == 0;
    if (std::string_view(screen.panelPath).starts_with("Alliance/") && isForMembers == ofMembers &&
        PanelManager::Instance().GetShowPanel(screen.panelID))
      PanelUtils::ClosePanel(screen.panelID);
  }
}

class AllianceNewsProcessor : public BaseUIProcessor {
  using This = AllianceNewsProcessor;

  ListeningTable ListenModuleEvents() override {
    return {{this, &This::OnEntered},
            {this, &This::OnRightsChanged},
            {this, &This::OnChests},
            {this, &This::OnChestOpened}};
  }
  void InitDiffEvents() override {
    for (DiffType kind : {DiffType::Add, DiffType::Update})
      DiffEventHandler::RegisterEventListener({this, &This::OnAllianceChanged}, kind,
                                              {State::Player::playerInfo, State::PlayerInfo::allianceId});
  }

  void OnEntered(const GcAllianceEnter& answer) { TheAllianceData().Take(answer); }
  // Without a body the server agrees to what it was sent.
  void OnRightsChanged(const GcAllianceUpdateRankPermission* answer,
                       const CgAllianceUpdateRankPermission* request) {
    if (answer) {
      TheAllianceData().Permission = answer->rankPermission;
    } else if (request) {
      TheAllianceData().Permission = request->rankPermission;
    }
  }
  void OnChests(const GcAllianceBox& answer) { TheAllianceData().Take(answer); }
  void OnChestOpened(const GcAllianceBoxReceive& answer) { TheAllianceData().Status = answer.status; }
  // The chests of another one are still closed. A new login tells of the same one again.
  void OnAllianceChanged(const EventParam& change) {
    const std::string former = change.OldValue.As<std::string>().value_or("");
    if (former == change.NewValue.As<std::string>()) return;
    TheAllianceData().Take(GcAllianceBox());
    if (!former.empty()) CloseScreens(true);
    // The answer to who founds one, or asks to join, is for those screens, and may come a moment after this news. If it
    // takes longer a founder is led to his alliance without it.
    closing.Call(1, [] {
      if (!TheAllianceData().JoinedAlliance()) return;
      const bool isFounder = std::exchange(TheAllianceData().isFounding, false);
      const bool isLed = isFounder && PanelManager::Instance().GetShowPanel(PanelID::AddAlliancePanel);
      CloseScreens(false);
      if (isLed) PanelUtils::OpenPanel(PanelID::AllianceMainPanel);
    });
  }

  SteadyTimer closing;
};

}  // namespace

std::unique_ptr<Processor> MakeAllianceNews() { return std::make_unique<AllianceNewsProcessor>(); }

}  // namespace HotFix_Project
