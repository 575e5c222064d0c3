/*
 * Turns a touched map tile into a march request for the server. The ArmyOperateUtils entries build
 * an order from the tile, some after a check that the target may be attacked, and hand it to
 * ArmyManager, which picks an army and either sends the request or opens a screen. Here an order
 * is stored in form only when the player has no army at all; otherwise it goes along as the
 * panel's argument. AutoSetOut later takes the stored order out and sends the army.
 */
#include "features/armies/ArmyManager.h"

#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/log/Debug.h"
#include "features/armies/ArmyGameData.h"
#include "features/armies/PanelID.h"
#include "map/data/MapCityData.h"
#include "map/data/MapNodeData.h"
#include "map/draw/MapCityUtils.h"
#include "schema/messages/armies.h"
#include "schema/records.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelUtils.h"

namespace HotFix_Project {

using ArmyConfig::ArmyEventData, ArmyConfig::ArmySetoutType, ArmyConfig::ArmyWorkState;
using namespace Game::Protocols;

namespace {

constexpr int32_t armyOffice = 91;  // the official under whom new armies are formed

std::string IdOf(const ArmyViewModelPtr& army) {
  return army && army->ArmyData ? army->ArmyData->id.value_or("") : "";
}

// Says so to a player whose army is under way.
bool RefusesMarching(const ArmyViewModelPtr& army) {
  // No army, or no march known for it, counts as not marching, so callers have to deal with a null
  // army themselves.
  ArmyDetailVOPtr march = army ? Armies().GetSelfMapArmyInfo(IdOf(army)) : nullptr;
  if (!march || !march->isInMove) return false;
  NoticeUtils::Refuse("toast011");
  return true;
}

void SetOut(const ArmyViewModelPtr& army, const ArmyEventData& order, ArmySetoutType type) {
  // Asked at the moment of sending and not when the order is built, since the order may have
  // waited behind several screens by then.
  if (order.goal.Refuses()) return;
  NetManager::Instance().SendOrTell(CgArmySetout{.armyId = IdOf(army),
                                                 .x = order.targetX,
                                                 .y = order.targetY,
                                                 .setoutType = static_cast<int32_t>(type)});
}

// The order points to the tile and doesn't copy it, but the coordinates are taken now. SetOut
// reads only those and the goal.
ArmyEventData OrderFor(IMapTileData& tile, ArmySetoutType type) {
  return {.setoutType = type,
          .data = &tile,
          .targetX = tile.TilePosX(),
          .targetY = tile.TilePosZ(),
          .goal = MapGoal(tile)};
}

bool Refuses(bool canAttack) {
  if (!canAttack) NoticeUtils::Refuse("erroword001");
  return !canAttack;
}

}  // namespace

// Reset leaves isMapMenuEnterOfficaleRoom alone, as that follows the map's menu and not the order.
void ArmyManager::Forget() {
  form.Reset();
  ArymSelectHeroVo = nullptr;
  SoldierViewVOList.clear();
}

// The order must not be a reference to form.armySetoutContext, because Forget clears that before
// the order is passed on. Exactly one army goes straight to its own screen; none or several lead
// to the choice.
void ArmyManager::OpenArmies(const ArmyEventData& order) {
  Forget();
  if (Armies().GetArmyVMList().size() != 1) return PanelUtils::OpenPanel(PanelID::ArmyChoosePanel, order);
  form.isMapMenuEnterOfficaleRoom = true;
  PanelUtils::OpenPanel(PanelID::ArmyCreatePanel, order);
}

void ArmyManager::CheckAttackArmyList(const ArmyEventData& order) {
  const auto camping = Armies().GetSelfArmyStateList(ArmyWorkState::CAMPING);
  if (!camping.empty()) return SetOut(camping[0], order, ArmySetoutType::ATTACK);
  // With several armies a marching one is no reason to stop, because the player can still choose
  // another.
  if (Armies().GetArmyVMList().size() == 1 && RefusesMarching(Armies().GetFirstArmyVM())) return;
  OpenArmies(order);
}

void ArmyManager::CheckSetOutByEvent(const ArmyEventData& order) {
  ArmyViewModelPtr first = Armies().GetFirstArmyVM();
  if (RefusesMarching(first)) return;
  // OnArmyCreate covers both remaining cases: no army yet, which needs a leader first, and an army
  // without soldiers, which needs its screen.
  ArmyGameData::CountSoldiers(first) > 0 ? SetOut(first, order, order.setoutType) : OnArmyCreate(order);
}

void ArmyManager::OnArmyCreate(const ArmyEventData& order) {
  if (!Armies().GetFirstArmyVM()) {
    Forget();
    // Stored after Forget, which would otherwise wipe it again.
    form.armySetoutContext = order;
    return PanelUtils::OpenPanel(PanelID::ChooseArmyHeroPanel,
                                 ArmyParamVO{.officaleId = Engine::ToText(armyOffice)});
  }
  OpenArmies(order);
}

void ArmyManager::GotoCamping(const ArmyEventData& order) {
  const auto free = Armies().GetSelfArmyCanGoList();
  ArmyViewModelPtr army = free.empty() ? Armies().GetFirstArmyVM() : free[0];
  if (!army || !army->ArmyData) return Debug::LogError("SetOutByGotoEvent get armyid is null ....");
  // The army is only the fallback here, taken to tell the player that it is under way. It is never
  // sent.
  if (free.empty()) {
    RefusesMarching(army);
    return;
  }
  if (army->ArmyData->soldiers && !army->ArmyData->soldiers->datas.Empty())
    return SetOut(army, order, ArmySetoutType::CAMPING);
  Debug::Log("ArmyManager SetOutByGotoEvent soldiers count = 0,open army panel");
  OpenArmies(order);
}

void ArmyManager::AutoSetOut(const std::string& armyId) {
  ArmyViewModelPtr army = Armies().GetSelfArmyVM(armyId);
  // The order is taken out before the soldiers are counted, so it is used up even if the army
  // turns out to be empty, and can't send a second army later.
  auto order = std::exchange(form.armySetoutContext, std::nullopt);
  if (order && ArmyGameData::CountSoldiers(army) > 0) SetOut(army, *order, order->setoutType);
}

void ArmyManager::OnArmyBackEvent(const ArmyEventData& order) {
  NetManager::Instance().SendOrTell(CgArmyReturn{.armyId = order.armyId});
}

void ArmyManager::OnArmySpeedUpEvent(const ArmyEventData& order) {
  NetManager::Instance().SendOrTell(CgArmySpeedUp{.armyId = order.armyId});
}

// What the map's menus offer

void ArmyOperateUtils::Camping(IMapTileData& tile) {
  ArmyManager::Instance().GotoCamping(OrderFor(tile, ArmySetoutType::CAMPING));
}

void ArmyOperateUtils::Attack(IMapTileData& tile) {
  ArmyManager::Instance().CheckAttackArmyList(OrderFor(tile, ArmySetoutType::ATTACK));
}

void ArmyOperateUtils::TriggetEvent(IMapTileData& tile) {
  if (Refuses(MapCityUtils::CanAttackLand(tile.TilePosX(), tile.TilePosZ()))) return;
  ArmyManager::Instance().CheckSetOutByEvent(OrderFor(tile, ArmySetoutType::EVENT));
}

void ArmyOperateUtils::Despoil(IMapTileData& tile) {
  if (Refuses(MapCityUtils::CanAttackLand(tile.TilePosX(), tile.TilePosZ()))) return;
  ArmyManager::Instance().CheckSetOutByEvent(OrderFor(tile, ArmySetoutType::DESPOIL));
}

void ArmyOperateUtils::DespoilCity(MapLandNodeData& land) {
  if (Refuses(MapCityUtils::CanAttackCity(land.CityData()))) return;
  ArmyManager::Instance().CheckSetOutByEvent(OrderFor(land, ArmySetoutType::DESPOIL));
}

void ArmyOperateUtils::Return(const MapLandNodeData& land) {
  ArmyManager::Instance().OnArmyBackEvent({.armyId = land.ArmyId()});
}

void ArmyOperateUtils::Speedup(const MapArmyNodeData& army) {
  ArmyManager::Instance().OnArmySpeedUpEvent({.armyId = army.armyID});
}

}  // namespace HotFix_Project
