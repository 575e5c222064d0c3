// Somebody who plays. Sight is what he sees of the island; Hands are every touch that he can make there, as
// the game offers it at that moment. Each says whether there was anything to touch.
#pragma once

#include <set>

#include "engine/input/Picker.h"
#include "map/bars/MapBars.h"
#include "map/bars/MapCityBaseInfoWindow.h"
#include "map/camera/MapCameraController.h"
#include "map/draw/MapCityUtils.h"
#include "tests/offline/island/Island.h"
#include "ui/widgets/UIFollowTarget.h"

namespace HotFix_Project::VQD {

struct Sight : IslandGame {
  // What the menu of a land shows before the order.
  static BattleDifficulty Preview(const NpcLand& land) {
    Manager().actorCtrl->PreviewArmy(land.landPos.x, land.landPos.y);
    Manager().actorCtrl->CancelPreviewArmyState();
    return Manager().actorCtrl->battleDifficulty;
  }
  static std::vector<NpcLand*> LandsToAttack() {
    std::vector<NpcLand*> lands;
    for (const auto& [index, land] : Manager().actorCtrl->AllNpcLand())
      if (!land->LandData() && Manager().CheckCanClick(index, land->landPos) && !IsUnderCloud(*land) &&
          MapCityUtils::CanAttackLand(land->landPos.x, land->landPos.y))
        lands.push_back(land);
    return lands;
  }
  static bool IsUnderCloud(const NpcLand& land) { return Manager().fogBlockCtrl->IsUnderCloud(land.landPos); }
  // Somebody whom a tap would heal, or none.
  static const NpcLand* LandOfWounded() {
    for (const auto& [uid, soldier] : Manager().actorCtrl->AllPlayerSoldier())
      if (soldier && soldier->GetPlaceholderLand() && !soldier->IsTreatmenting() && soldier->IsDead() &&
          soldier->TreatmentPrice() <= SaveUtils::ShownGold())
        return soldier->GetPlaceholderLand();
    return nullptr;
  }
  // First those with land that could be attacked then.
  static std::vector<int32_t> CloudsBesideOpenLand() {
    std::vector<int32_t> clouds;
    auto isBought = [](int32_t id) { return Save().unlockFogBlock.Contains(Engine::ToText(id)); };
    for (int32_t id = 1; id <= 100; id++)
      if (!isBought(id) && FogBlockUtils::CanUnLockFogBlock(id, isBought)) clouds.push_back(id);
    std::set<int32_t> near;
    for (const auto& [index, land] : Manager().actorCtrl->AllNpcLand())
      if (!land->LandData() && Manager().CheckCanClick(index, land->landPos) &&
          MapCityUtils::CanAttackLand(land->landPos.x, land->landPos.y))
        near.insert(Manager().fogBlockCtrl->BlockAt(land->landPos));
    std::ranges::stable_partition(clouds, [&](int32_t id) { return near.contains(id); });
    return clouds;
  }
};

class Hands : public Sight {
 public:
  Hands() { Begin(true); }
  ~Hands() { Engine::ResetGlobals(); }

  static bool Touch(Engine::Object* object) {
    if (!object || !object->IsActiveInScene()) return false;
    Engine::TouchEvents::Of(*object).Click(*object);
    return true;
  }

  static bool Train() { return TouchCity(&MapCityBaseInfoWindow::trainingBtn); }
  static bool RaiseCityHall() { return TouchCity(&MapCityBaseInfoWindow::levelUpBtn); }

  static bool SendArmyTo(NpcLand& land) {
    Manager().actorCtrl->PreviewArmy(land.landPos.x, land.landPos.y);
    Manager().ClickAttackTarget(land.index, land.landPos);
    return true;
  }
  // Picks up who stands on the first land and drops him on the second one.
  static bool Drag(const NpcLand& from, const NpcLand& to) {
    SynthesisController& merging = *Manager().synthesisCtrl;
    if (!merging.TryStartDragSoldier(from.index)) return false;
    merging.TryDragSoldier(from.index, to.Center());
    return merging.TryEndDragSoldier(to.index, to.Center());
  }

  static bool OpenChest() {
    for (const auto& [key, chest] : Save().chestList) {
      if (!Manager().dropCtrl->HasChest(chest->landIndex)) continue;
      Manager().dropCtrl->TryOpenChestById(chest->landIndex);
      return true;
    }
    return false;
  }
  static bool Collect() {
    for (const auto& [key, point] : Save().resList) {
      bool isCollected = false;
      Manager().resPointCtrl->TryClickResPoint(point->landIndex, isCollected);
      if (isCollected) return true;
    }
    return false;
  }
  static bool Heal() {
    const NpcLand* bed = LandOfWounded();
    return bed && Manager().actorCtrl->TryTreatmentSoldier(bed->index);
  }
  // Blows away a cloud beside open land, the cheapest thing to do with gold that is left.
  static bool BuyCloud(int32_t id) {
    Manager().fogBlockCtrl->ClickFogBlock(id);
    const size_t before = Save().unlockFogBlock.Count();
    for (Engine::Object* button : fogButtons()) Touch(button);
    return Save().unlockFogBlock.Count() > before;
  }

 private:
  static bool TouchCity(Engine::Ref<Engine::Object> MapCityBaseInfoWindow::* button) {
    auto* bar = MapCityBaseInfoWindow::selfCityWindow();
    if (!bar) return false;
    // He may have looked elsewhere: what hangs on the city is there while it is in view.
    const Engine::Object* shown = bar->*button;
    if (shown && shown->IsActive() && !shown->IsActiveInScene()) {
      const Engine::Vector2Int city = Manager().mapCtrl->mainCityPos;
      MapManager::Instance().cameraCtrl->SetCameraToPos(city.x, city.y);
      Pass(0.1);
    }
    return Touch(bar->*button);
  }
  static std::vector<Engine::Object*> fogButtons() {
    std::vector<Engine::Object*> buttons;
    for (Engine::Object* child : HUDRoot::Get().infoContainer->Children())
      if (Engine::Object* cost = child->FindChild("Button/Cost")) buttons.push_back(cost->Parent());
    return buttons;
  }
};

}  // namespace HotFix_Project::VQD
