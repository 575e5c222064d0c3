// What the panel framework and every screen agree on: the layers they stand on, and what a window may ask for
// around itself.
#pragma once

#include <cstdint>

#include "engine/base/Math.h"

namespace HotFix_Project {

enum class OpenOrClose : int32_t { OPEN, CLOSE };

// What closing a panel does: its template goes back to the pool, or the window is only switched off, or it
// moves out of sight.
enum class PanelRemoveActionTypeEnum : int32_t { Default, JustHide, OutScreen };
enum class PanelLoadTypeEnum : int32_t { LoadAsync, LoadSync };

struct PanelConst {
  static constexpr const char* PANEL_RES_PATH = "Res/Prefabs/UI/";
  static constexpr int32_t PANEL_INITIALIZE_COMMON_SHOW_DEPTH = 9999;
  static constexpr int32_t PANEL_INITIALIZE_COMMON_SHOW_Z = 5100;
  static constexpr int32_t PANEL_DEPTH_INCREMENT = 10;
  static constexpr int32_t PANEL_Z_INCREAMENT = -1500;
  static constexpr Engine::Vector3 UI_LAYER_ENABLE_POS{0, 0, 5100};
  static constexpr Engine::Vector3 UI_LAYER_UN_ENABLE_POS{8000, 8000, 5100};
};

struct PanelUILayerType {
  enum : int32_t {
    PANEL_UI_LAYER_EFFECT = 1,
    PANEL_UI_LAYER_GUIDE = 2,
    PANEL_UI_LAYER_POPUP = 3,
    PANEL_UI_LAYER_DEFAULT = 4,
    PANEL_UI_LAYER_SCENE = 5,
    PANEL_UI_3D_LAYER = 6
  };
};

// What a window wants around it, as bits; PanelPopupHandles.h says what each brings.
struct PanelPopupShowMode {
  enum : int32_t {
    NONE = 0,
    ADD_MASK = 2,
    ADD_BLACK_MASK = 4,
    HIDE_CAMERA = 8,
    AUTO_HIDE = 16,
    ADD_COMMON_BG = 32,
    ANIMATED = 1024,
    DEFAULT = ADD_BLACK_MASK,
    MASK_SHOW = ADD_BLACK_MASK
  };
};

// Where a new window stands among those that wait for the present one to go.
enum class PanelPopupShowQueueEnum : int32_t { None, Last, First, FirstAndShow };

}  // namespace HotFix_Project
