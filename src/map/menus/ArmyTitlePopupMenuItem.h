// Over an army whose menu is open: its owner's name and picture.
#pragma once

#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "map/menus/MapPopupMenuType.h"
#include "ui/popupmenu/PopupMenuItemWindow.h"

namespace HotFix_Project {

class MapArmyNodeData;

class ArmyTitlePopupMenuItemData : public BaseMapPopupMenuItemData {
 public:
  std::string fullName, head, country;
  int64_t endTime = 0;  // of the march
  std::string bg;       // a sprite

  ArmyTitlePopupMenuItemData(const MapArmyNodeData& army, std::vector<PopupMenuItemAnimationPtr> animations,
                             Engine::Vector3 position, std::string bg, bool active);
  int32_t ItemType() const override { return MapPopupMenuItemType::ArmyTitle; }
  const BasePopupMenuItemFactory& ItemFactory() const override;
};

struct ArmyTitlePopupMenuItemParts {
  Engine::Ref<Engine::Label> otherName;
  Engine::Ref<Engine::SpriteWidget> headArea, defaultHead, bg;
  Engine::Ref<Engine::Widget> headTex;  // the player's own picture
};

class ArmyTitlePopupMenuItemWindow : public WindowOf<ArmyTitlePopupMenuItemParts, BasePopupMenuItemWindow> {
 public:
  static constexpr const char* ASSET_PATH =
      "Res/Prefabs/UI/MapCore/PopupMenuItem/ArmyTitlePopupMenuItemWindow.prefab";

  int32_t ItemType() const override { return MapPopupMenuItemType::ArmyTitle; }
  // A sprite of the game's own, or the player's picture.
  void SetHead(const std::string& head, bool isDefault);

 protected:
  void ShowData() override;
};

}  // namespace HotFix_Project
