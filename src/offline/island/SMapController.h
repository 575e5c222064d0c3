// Builds the island on which the game without a server is played: its ground, and the lands in rings around the
// player's city. It takes the player's orders to attack, and makes a conquered land the player's.
//
// A land is a tile of the map. Its index is the tile's; its list index counts the island's lands ring by ring
// from the city outwards.
#pragma once

#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/base/Math.h"
#include "engine/scene/Routine.h"
#include "map/data/IMapController.h"
#include "offline/island/MapOccupiedLandMode.h"

namespace Engine {
class Object;
}
namespace Game::Meta {
struct MetaDemo_Npc;
}

namespace HotFix_Project {
class MapCityData;
class MapGrid;
class MapResTypeCom;
}  // namespace HotFix_Project

namespace HotFix_Project::VQD {

class NpcLand;

class SMapController : public IMapController {
 public:
  Engine::Ref<MapGrid> map;             // for finding ways
  Engine::Ref<Engine::Object> mapRoot;  // the island's scenery
  std::vector<Engine::Ref<MapResTypeCom>> mapResTypeComList;
  Engine::Vector2Int mainCityPos{0};
  Engine::Vector3 mainCityWorldPos{0};   // the middle of its tile
  Engine::Ref<MapCityData> mapCityData;  // the player's; its lands are the player's territory
  std::vector<Engine::Vector2Int> allLandClockwisePos;
  std::unordered_map<int32_t, const Game::Meta::MetaDemo_Npc*> landNpcDic;  // by the land's index
  Engine::Ref<NpcLand> autoAttackEndNpcLand;  // with which the soldiers stopped choosing their targets

  void Init(MapCityData* mapCityData);
  void Dispose() override;

  MapOccupiedLandMode LandMode() const { return _landMode; }

  // False for a land in a lake or on a mountain.
  bool CheckCanClick(int32_t index, Engine::Vector2Int pos) const;
  bool CheckCanClick(Engine::Vector2 worldPoint) const;  // x and z
  bool CheckHaveNpcMeta(int32_t index) const;            // it is the city's land or one of the island's
  bool IsMapResPoint(int32_t landIndex) const;           // a resource point or a treasure chest stands there
  Engine::Vector2Int TryGetLandPos(int32_t landListIndex) const;  // (0, 0), and an error line, outside

  // The player sends the soldiers of the land's preview. Says on the screen why not, when they don't go.
  void AttackTargetLand(int32_t index);
  std::vector<NpcLand*> FindAttackLandPath(Engine::Vector2Int pos);  // what must fall on the way there
  void OccupiedLandSuccess(NpcLand* npcLand);                        // it becomes the player's
  void TestAddLandTile(int32_t newX, int32_t newY, bool isSelf);

  // For developers: the whole island, or a rectangle of it, becomes the player's.
  void TestAllLandUnlock();
  void Spawn(int32_t startY, int32_t startX, int32_t endY, int32_t endX);

 private:
  struct Region {
    Engine::Vector2Int min, max;  // max is outside
    bool Contains(Engine::Vector2Int pos) const {
      return pos.x >= min.x && pos.x < max.x && pos.y >= min.y && pos.y < max.y;
    }
  };
  Region IslandRegion() const;
  void InitMap(int32_t x, int32_t y);
  void LoadMap();
  void CheckMapRange();
  void FindResourceMarkers();
  void GenerateLand();
  static Engine::Routine UnlockLands(std::vector<Engine::Vector2Int> lands);

  MapOccupiedLandMode _landMode = MapOccupiedLandMode::Auto;
  std::vector<Engine::Vector2Int> templist;  // that Spawn gave
  std::unordered_set<int32_t> noClickRegion;
  std::unordered_map<int32_t, Engine::Ref<MapResTypeCom>> mapResRegion;
  Engine::RoutineHandle unlocking;
};

}  // namespace HotFix_Project::VQD
