// Colours of lands by whose they are, and marks on those that may be attacked.
#pragma once

#include <vector>

#include "map/draw/GenerateBlockTool.h"

namespace Engine {
class MeshRenderer;
}

namespace HotFix_Project {

class MapCityData;
class MapFakeNodeData;
class MapLandNodeData;

struct MapCityLandEffectUtils {
  static Engine::Color ColorOf(MapNodeRelation relation);
  // The land's border and colour. With refreshAroundLand all its neighbours adapt theirs to it.
  static void GetLandColor(const MapLandNodeData& land, LandDirectionColor& directionColor,
                           Engine::Color& color, bool refreshAroundLand);
  // A block on each land of the city. The list is the caller's, to be given again next time.
  static void UpdateLandFX(std::vector<Engine::Ref<Engine::MeshRenderer>>& cityLandEffectList,
                           MapCityData* cityVo);
};

struct MapCityAttakLandEffectUtils {
  static void ShowAttackLand(const std::vector<Engine::Vector2Int>& cells);  // and no others
  static void ShowGuideAttackLand(int32_t gridX, int32_t gridY);             // if it may be attacked
  static void HideGuideAttackLand();
  static bool UpdateAttackLand(MapCityData* city);  // around the player's city, while he is new
  static void Unlod();
};

}  // namespace HotFix_Project
