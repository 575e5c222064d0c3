// Marks a region of the island: a lake, a wood, a village. It stands on objects of the map's template, beside
// a box that outlines the region on the ground.
#pragma once

#include <initializer_list>
#include <vector>

#include "engine/input/Picker.h"

namespace HotFix_Project {

// Regions, and what gives resources on them: caves, villages and gold mines. Saves and tables have the
// numbers, so a new kind comes last. One that gives resources is named in IsResourcePoint and in
// SGameConfig.cpp, too, and has a row in content/tables/IslandResource.tsv. The build asks for the rest.
enum class MapResType : int32_t { Forest, Lake, Mountain, Hill, Cave, Village, TreasureChest, GoldMine };
// As templates, and the island's letters, call them.
inline constexpr std::initializer_list<const char*> mapResNames{
    "forest", "lake", "mountain", "hill", "cave", "village", "treasureChest", "goldMine"};
const char* NameOf(MapResType type);
bool IsResourcePoint(MapResType type);  // a cave, a village or a gold mine

class MapResTypeCom : public Engine::Component {
 public:
  MapResType type = MapResType::Forest;
  Engine::Ref<Engine::BoxCollider> boxCollider;  // else the one on the same object
  std::vector<Engine::Vector2> ploygon;          // the region's corners in the world: x and z

  // From the box, which catches no more touches afterwards. Call it when the object has its place.
  void RefreshPloygon();
  bool Contains(Engine::Vector2 point) const { return IsPointInPolygon(point, ploygon); }

  static std::vector<Engine::Vector3> GetBoxColliderVertexPositions(const Engine::BoxCollider& box);
  static bool IsPointInPolygon(Engine::Vector2 p, const std::vector<Engine::Vector2>& vertexs);

  void Describe(Engine::Fields& fields) override;
};

}  // namespace HotFix_Project
