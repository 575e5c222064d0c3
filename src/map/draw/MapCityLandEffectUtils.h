// Colours of lands by whose they are, and marks on those that may be attacked.
#pragma once

#include <vector>

#include "engine/base/Ref.h"
#include "map/draw/GenerateBlockTool.h"

namespace HotFix_Project {

class LandBlock;
class MapCityData;
class MapLandNodeData;

struct MapCityLandEffectUtils {
  // The land's borders and a light tint.
  static void GetLandColor(const MapLandNodeData& land, LandDirectionColor& directionColor,
                           Engine::Color& color);
  // A block on each land of the city. The list is the caller's, to be given again next time.
  static void UpdateLandFX(std::vector<Engine::Ref<LandBlock>>& cityLandEffectList,
                           const MapCityData* cityVo);
};

struct MapCityAttakLandEffectUtils {
  static void ShowAttackLand(const std::vector<Engine::Vector2Int>& cells);  // and no others
  static void ShowGuideAttackLand(int32_t gridX, int32_t gridY);             // if it may be attacked
  static void HideGuideAttackLand();
  static bool UpdateAttackLand(const MapCityData* city);  // around the player's city, while he is new
  static void Unlod();
};

}  // namespace HotFix_Project
