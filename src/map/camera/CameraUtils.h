// How other features reach the world map's camera.
#pragma once

#include <string_view>

#include "engine/base/Math.h"

namespace HotFix_Project {

struct CameraUtils {
  // Screens that cover the map switch its camera off.
  static void ShowMainCameraActive(bool active);
  // Eases the view to a tile, after closing all popup screens if asked.
  static void JumpToPos(Engine::Vector2Int pos, bool hideAllPanel);
  // For links in a text: "12,34", also with the wide comma. Other texts are ignored.
  static void JumpToPos(std::string_view pos);
};

}  // namespace HotFix_Project
