// What a tap on the map does. The map's leader may take it; else the tile opens the menu that belongs to it,
// which stays over it until the next touch beside it, and that does nothing else.
#pragma once

#include <memory>
#include <string>

#include "engine/base/Math.h"
#include "engine/base/Ref.h"
#include "map/data/IMapController.h"

namespace Engine {
struct Gesture;
class Object;
}  // namespace Engine
namespace Code::Map {
class GameCameraVision;
}

namespace HotFix_Project {

class IMapTileData;
class MapArmyNodeData;
class MapEventNodeData;
class MapFakeNodeData;
class MapLandNodeData;

class MapPopupMenuController : public IMapController {
 public:
  MapPopupMenuController();
  ~MapPopupMenuController() override;
  void InitController() override;
  void InitPopupMenu();

  void OnClickMapNode(const Engine::Gesture& gesture);
  void ShowMenuLogic(int32_t gridX, int32_t gridZ, int32_t index);
  // Without an anchor the menu stands over the thing's tile.
  void ShowPopupMenu(IMapTileData* data, Engine::Object* anchor = nullptr);
  void HidePopupMenu(bool cleanUp);
  // Leaves it open while the map's leader needs it.
  void TryHidePopupMenu();
  void OnArmyLeaves(const std::string& armyId);  // the map: its menu has nothing left to offer
  void OnLandTaken(MapLandNodeData& land);       // by the player: it has another menu now
  // The mark on the tile. Meanwhile the bars over the map are hidden, which would lie beside its menu.
  void SetLandSelectEffectState(bool show);
  void Dispose() override;

 private:
  bool CheckArmyLogic(Engine::Object& object);
  void Open(IMapTileData& tile);
  void OnZoom(float oldKey, float newKey);

  std::unique_ptr<MapFakeNodeData> tempGroundData;  // stands for every tile that has no record
  std::unique_ptr<MapArmyNodeData> tempArmyData;    // whose menu was opened last; none once a tile's was
  Engine::Vector2Int othersTile{-1};                // the same, of tiles that aren't the player's
  Engine::Ref<Engine::Object> popupMenuContainer;
  Engine::Ref<Code::Map::GameCameraVision> vision;
};

}  // namespace HotFix_Project
