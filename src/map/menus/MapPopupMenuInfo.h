// What lies behind the titles and buttons of the map's menus, and where the map itself would have its buttons stand.
// The menus that open stand as PopupMenuAsset says.
#pragma once

#include "ui/popupmenu/PopupMenuAsset.h"

namespace HotFix_Project {

// Sprites by type. Others than these throw std::out_of_range.
struct MapPopupMenuItemBgInfo {
  static constexpr int32_t SPRITE_TYPE_0 = 0, SPRITE_TYPE_1 = 1, SPRITE_TYPE_2 = 2, SPRITE_TYPE_3 = 3;
  static constexpr const char* DefalutButtonBg = "button_icon_0";

  static const char* GetTitleBg(int32_t type);
  static const char* GetButtonBg(int32_t type);
  static const char* GetDecoBg(int32_t type);
};

struct MapPopupMenuInfo {
  static constexpr float radius = 400;

  // Of the button `index` of so many: in a row below the tapped thing, or around it. All that have no place of their
  // own share one, and an error line.
  static BtnItemPattern GetLayerOneMenuButtonStyle(int32_t index, int32_t totalCount);
  static BtnItemPattern GetLayerTwoMenuButtonStyle(int32_t index, int32_t totalCount);

  static BtnItemPattern GenerateButtonPopupMenuItemHorizontalStyle(int32_t index, int32_t totalCount,
                                                                   float range);
  static BtnItemPattern GenerateButtonPopupMenuItemStyle(float r,
                                                         float angle);  // from the right, against the clock
  static Engine::Vector3 GetLocalPositionAtCircle(float r, float angleDegree);  // from above, with the clock
};

}  // namespace HotFix_Project
