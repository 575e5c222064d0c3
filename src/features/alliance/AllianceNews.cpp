// Keeps what the server tells any screen of the alliance: the player's rank and rights there, and how far he is with its
// treasure chests.
#include "features/alliance/AllianceGameData.h"
#include "features/alliance/AllianceScreens.h"
#include "schema/messages/alliance.h"
#include "ui/panel/BaseUIProcessor.h"

namespace HotFix_Project {

using namespace Game::Protocols;

namespace {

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
    if (change.OldValue.As<std::string>() != change.NewValue.As<std::string>())
      TheAllianceData().Take(GcAllianceBox());
  }
};

}  // namespace

std::unique_ptr<Processor> MakeAllianceNews() { return std::make_unique<AllianceNewsProcessor>(); }

}  // namespace HotFix_Project
