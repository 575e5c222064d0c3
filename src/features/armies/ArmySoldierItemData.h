// A number of soldiers of one kind, as a row of an army's list.
#pragma once

#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "features/armies/SoldierGameData.h"
#include "ui/lists/BaseItemDataWindow.h"
#include "ui/lists/RowOf.h"

namespace HotFix_Project {

struct ArmySoldierItemParts {
  Engine::Ref<Engine::Label> armyPower, armyCount, armyName, armyLevel;
  Engine::Ref<Engine::SpriteWidget> armyTexture, typeIcon;  // who they are, and what they fight with
};

class ArmySoldierItemData : public RowOf<ArmySoldierItemParts, SoldierViewModel> {
 protected:
  void Show(SoldierViewModel& soldiers) override;
};

}  // namespace HotFix_Project
