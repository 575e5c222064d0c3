// Soldiers as lines of lists: what one of them can do, and how many there are of each kind.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "features/armies/SoldierGameData.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/RowsOf.h"

namespace HotFix_Project {

// A figure of a kind of soldiers.
struct SoldierPropertyViewModel {
  SoldierPropertyType _propertyType = SoldierPropertyType::HP;
  std::string key;  // its name, as it is shown
  int32_t val = 0;
};
struct SoldierPropertyParts {
  Engine::Ref<Engine::Label> fxDes, fxVal;
  Engine::Ref<Engine::Object> bgLine;
  Engine::Ref<Engine::SpriteWidget> icon;
};
class SoldierPropertyItemDataWindow : public RowOf<SoldierPropertyParts, SoldierPropertyViewModel> {
  void Show(SoldierPropertyViewModel& property) override;
};

// A kind of soldiers, and how many there are.
struct ArmyInfoViewModel {
  SoldierViewModelPtr soldier;
  bool unlock = true;
};
// The same as an entry of a list that has other kinds, too.
struct ContainerItemViewModel {
  std::shared_ptr<ArmyInfoViewModel> armyInfoVO;
};
struct ArmyInfoParts {
  Engine::Ref<Engine::Label> armyPower, armyCount, armyName, armyLevel;
  Engine::Ref<Engine::SpriteWidget> armyTexture, typeIcon;
  std::vector<Engine::Ref<Engine::Object>> lockState;
};
class ArmyInfoItemDataWindow : public RowOf<ArmyInfoParts, ArmyInfoViewModel> {
  void Show(ArmyInfoViewModel& army) override;
};

// Several kinds under one heading.
struct BattleInfoBlockItemViewModel {
  std::string blockTitle;
  std::vector<ArmyInfoViewModel> itemViewModels;
};
struct ArmyInfoBlockParts {
  Engine::Ref<Engine::Label> titleOnTop;
  RowsOf<ArmyInfoItemDataWindow> heroAndSoldierGrid;
  Engine::Ref<Engine::Object> infoArea;
};
class ArmyInfoBlockItemDataWindow : public RowOf<ArmyInfoBlockParts, BattleInfoBlockItemViewModel> {
  void Show(BattleInfoBlockItemViewModel& block) override;
};

}  // namespace HotFix_Project
