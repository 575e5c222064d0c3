// A number of soldiers of one kind, as a row of an army's list.
#pragma once

#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "features/armies/SoldierGameData.h"
#include "ui/lists/BaseItemDataWindow.h"

namespace HotFix_Project {

class ArmySoldierItemData : public ItemRow<ArmySoldierItemData, SoldierViewModel> {
 public:
  Engine::Ref<Engine::Label> armyPower, armyCount, armyName, armyLevel;
  Engine::Ref<Engine::SpriteWidget> armyTexture, typeIcon;  // who they are, and what they fight with
  static constexpr auto bindings =
      Engine::Bind<&ArmySoldierItemData::armyPower, &ArmySoldierItemData::armyCount,
                   &ArmySoldierItemData::armyTexture, &ArmySoldierItemData::armyName,
                   &ArmySoldierItemData::armyLevel, &ArmySoldierItemData::typeIcon>();

 protected:
  void Show(SoldierViewModel& soldiers) override;
};

}  // namespace HotFix_Project
