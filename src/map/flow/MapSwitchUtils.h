// Parts of the map's picture that a developer may switch off. All are on at the start.
#pragma once

#include "engine/base/GlobalValue.h"

namespace HotFix_Project {

struct MapSwitchUtils {
  // The player's lands are drawn while the first two are on.
  static inline Engine::GlobalValue<bool> switchServerVisionData{true}, switchTerritoryRender{true};
  static inline Engine::GlobalValue<bool> switchEventRender{true}, switchCityRender{true};

  static void SwitchTerritoryRender();
  static void SwitchEventRender();
  static void SwitchCityRender();
};

}  // namespace HotFix_Project
