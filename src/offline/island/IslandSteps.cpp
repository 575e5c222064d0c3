#include "offline/island/IslandSteps.h"

#include "config/OfflineTables.h"
#include "engine/scene/Timer.h"
#include "map/bars/MapCityBaseInfoWindow.h"
#include "map/camera/MapCameraController.h"
#include "map/data/MapCityData.h"
#include "map/draw/MapCityUtils.h"
#include "map/flow/MapManager.h"
#include "map/menus/MapPopupMenuController.h"
#include "offline/SCommonUtils.h"
#include "offline/SMapManager.h"
#include "offline/actors/NpcLand.h"
#include "offline/actors/SActorController.h"
#include "offline/guide/MapNewGuideController.h"
#include "offline/island/MapMainBuildingController.h"
#include "offline/island/PlayerSoldier.h"
#include "offline/island/SMapController.h"
#include "offline/save/SaveUtils.h"

namespace HotFix_Project::VQD {

using Game::Meta::MetaDemo_Building, Game::Meta::MetaDemo_Soldier;

namespace {

SMapManager& Island() { return SMapManager::Instance(); }

// Its picture in the interface, as the map shows it.
std::string LookOf(int32_t level) {
  return level >= 3 ? "cityHall5" : level == 2 ? "cityHall4" : "cityHall2";
}

// The weakest one that is within reach, or none.
const NpcLand* LandToConquer() {
  const NpcLand* best = nullptr;
  for (const auto& [index, land] : Island().actorCtrl->AllNpcLand())
    if (!land->LandData() && Island().CheckCanClick(index, land->landPos) &&
        !Island().mapCtrl->IsUnderCloud(land->landPos) &&
        MapCityUtils::CanAttackLand(land->landPos.x, land->landPos.y) &&
        (!best || land->CurPower() < best->CurPower()))
      best = land;
  return best;
}

}  // namespace

std::optional<CastleGoal> IslandSteps::TellCastle() const {
  if (!Island().isInited || Island().mapNewGuideCtrl->IsGuiding()) return {};
  const MetaDemo_Building* next = MetaDemo_Building::Get(Island().mainBuildingCtrl->curLevel + 1);
  if (!next) return {};
  constexpr int32_t ownGround = 9;  // the castle's, which is no conquest
  CastleGoal goal{.level = next->level,
                  .look = LookOf(next->level),
                  .lands = Island().mapCtrl->mapCityData->LandCount() - ownGround,
                  .landsNeeded = next->territory - ownGround,
                  .gold = SaveUtils::ShownGold(),
                  .goldNeeded = next->cost};
  if (const auto* soldiers = MetaDemo_Soldier::GetMetaListByLevel(next->train))
    for (const MetaDemo_Soldier* soldier : *soldiers) goal.recruits.push_back(soldier->Asset());
  return goal;
}

void IslandSteps::ShowWay() {
  const std::optional<CastleGoal> goal = TellCastle();
  const NpcLand* land = goal && !goal->IsReached() ? LandToConquer() : nullptr;
  const Engine::Vector2Int place = land ? land->landPos : Island().mapCtrl->mainCityPos;
  MapManager::Instance().cameraCtrl->MoveToTarget(place, true);
  if (!land) {
    auto* bar = MapCityBaseInfoWindow::selfCityWindow();
    if (!bar) return;
    // Who has been shown the button and asks again wants it pressed.
    const bool wasShown = bar->guideFinger && bar->guideFinger->IsActive();
    bar->SetGuideState(!wasShown);
    if (wasShown) Island().mainBuildingCtrl->TryLevelUp();
    return;
  }
  constexpr double wayOfTheCamera = 0.6;
  Engine::CallAfter(nullptr, wayOfTheCamera, [place, index = land->index] {
    if (auto* menus = MapManager::Instance().popupMenuCtrl) menus->ShowMenuLogic(place.x, place.y, index);
  });
}

Wounded IslandSteps::TellWounded() const {
  Wounded wounded;
  if (!Island().isInited) return wounded;
  for (const PlayerSoldier* soldier : Island().actorCtrl->Wounded()) {
    wounded.count++;
    wounded.price += soldier->TreatmentPrice();
  }
  return wounded;
}

// As many as the gold is enough for.
void IslandSteps::HealAll() {
  bool isAnyHealed = false;
  for (PlayerSoldier* soldier : Island().actorCtrl->Wounded()) {
    if (isAnyHealed && SaveUtils::ShownGold() < soldier->TreatmentPrice()) continue;
    isAnyHealed |= Island().actorCtrl->TryTreatmentSoldier(soldier->GetPlaceholderLand()->index);
  }
}

}  // namespace HotFix_Project::VQD
