/*
 * Keeps the player's army list in step with his state and handles the server's answers to army
 * edits. ArmyProcessor listens in two ways: to messages and events, and to differences below the
 * player's armyModule. Through ArmyManager it shares the waiting order, isSpecialNeed and the
 * picked leader with the army screens. A finished edit sends the waiting order out, a refused one
 * drops it, and a refused leader is unpicked.
 */
#include "features/armies/ArmyModule.h"

#include "features/armies/ArmyGameData.h"
#include "features/armies/ArmyManager.h"
#include "model/DiffEventHandler.h"
#include "schema/messages/armies.h"
#include "schema/messages/envelopes.h"
#include "schema/records.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/popupmenu/PopupMenuManager.h"

namespace HotFix_Project {

using namespace Game::Protocols;

namespace {

class ArmyProcessor : public BaseUIProcessor {
  // A refused CgArmyEdit has two handlers, one for the waiting order and one for the picked
  // leader. A refused CgArmyCreate concerns the leader only.
  ListeningTable ListenModuleEvents() override {
    return {{this, &ArmyProcessor::OnGcArmyEditEvent},
            {this, &ArmyProcessor::OnEditRefused},
            {this, &ArmyProcessor::OnLeaderRefused<CgArmyEdit>},
            {this, &ArmyProcessor::OnLeaderRefused<CgArmyCreate>},
            On<ME_CloseMapMenu>(this, &ArmyProcessor::OnMapMenuClosed)};
  }

  void InitDiffEvents() override {
    Armies().InitArmyVM();
    auto listen = [this](DiffType kind, void (ArmyProcessor::*method)(const EventParam&), Path path) {
      DiffEventHandler::RegisterEventListener({this, method}, kind, std::move(path));
    };
    // The depth of the path decides how much is redone: a change of the whole module or map
    // rebuilds the list, while one below State::Any touches a single army.
    listen(DiffType::Update, &ArmyProcessor::OnAllArmies, {State::Player::armyModule});
    listen(DiffType::Update, &ArmyProcessor::OnAllArmies,
           {State::Player::armyModule, State::ArmyModule::armyMap});
    listen(DiffType::Update, &ArmyProcessor::OnArmyUpdateEvent,
           {State::Player::armyModule, State::ArmyModule::armyMap, State::Any});
    listen(DiffType::Add, &ArmyProcessor::OnArmyAddEvent,
           {State::Player::armyModule, State::ArmyModule::armyMap, State::Any});
    listen(DiffType::Del, &ArmyProcessor::OnArmyDelEvent,
           {State::Player::armyModule, State::ArmyModule::armyMap, State::Any});
  }

  void OnAllArmies(const EventParam&) { Armies().InitArmyVM(); }
  void OnArmyAddEvent(const EventParam& change) { Armies().AddArmyData(change.NewValue.As<MArmyData>()); }
  // It may have come home while the link was down, where nobody told of its march's end.
  void OnArmyUpdateEvent(const EventParam& change) {
    const auto army = change.NewValue.As<MArmyData>();
    const std::string id = change.Key.As<std::string>().value_or("");
    if (army && army->state.value_or(0) == static_cast<int32_t>(ArmyConfig::ArmyWorkState::NONE))
      if (ArmyDetailVOPtr march = Armies().GetSelfMapArmyInfo(id)) march->StopMove();
  }
  void OnArmyDelEvent(const EventParam& change) {
    Armies().RemoveArmyData(change.Key.As<std::string>().value_or(""));
  }

  // On a slow link this may still be the answer to the change of leaders: the soldiers are to come.
  void OnGcArmyEditEvent(const GcArmyEdit& edited) {
    // Leaving before the exchange keeps isSpecialNeed set, so the later answer, when the soldiers
    // are there, can still send the army. The exchange then clears it, and further edits send
    // nothing.
    if (ArmyGameData::CountSoldiers(Armies().GetSelfArmyVM(edited.armyId)) < 1) return;
    ArmyManager& manager = ArmyManager::Instance();
    if (std::exchange(manager.isSpecialNeed, false)) manager.AutoSetOut(edited.armyId);
  }
  void OnMapMenuClosed() { ArmyManager::Instance().form.isMapMenuEnterOfficaleRoom = false; }
  // The army stays as it was, and at home.
  void OnEditRefused(const BizReqError&, const CgArmyEdit&) {
    ArmyManager& manager = ArmyManager::Instance();
    // Without isSpecialNeed the edit wasn't made for the order, which then goes on waiting.
    if (std::exchange(manager.isSpecialNeed, false)) manager.form.armySetoutContext.reset();
  }
  // Whoever was picked is not to lead: somebody else does, or may.
  template <class Request>
  void OnLeaderRefused(const BizReqError&, const Request& request) {
    HeroViewModelPtr& picked = ArmyManager::Instance().ArymSelectHeroVo;
    // Compared by id, because the player may have picked somebody else while the request was under
    // way; that later choice stays.
    if (picked && picked->Id == request.heroId) picked = nullptr;
  }
};

}  // namespace

ProcessorList ArmyModule::ListProcessors() { return New<ArmyProcessor>(); }

}  // namespace HotFix_Project
