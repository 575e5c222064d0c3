// Work on the map's picture that waits for its turn: a render comes or goes. Changes of the data queue
// actions at the MapFrameActionController, which runs as many in a frame as fit into its time.
//
//   controller.AddAction(landLayer, MapLandAddFrameAction::Get(land));
//
// An action for a node is found again by the node's number and the type. It names the node's record by
// reference, so an action whose record has gone meanwhile does nothing.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "map/draw/MapObjPool.h"

namespace HotFix_Project {

class MapCityData;
class MapEventNodeData;
class MapLandNodeData;

enum class MapFrameActionType : int32_t {
  AddCity = 1,
  DelCity = 2,
  AddCityScope = 3,
  DelCityScope = 4,
  AddLandTile = 5,
  DelLandTile = 6,
  AddEventTile = 7,
  DelEventTile = 8,
  AddFogBlockTile = 9,
  DelFogBlockTile = 10,
  AddResPointTile = 11,
};

class MapFrameAction final : public MapObjPoolClass {
 public:
  using Work = std::function<void(MapFrameAction& action)>;

  static MapFrameAction* Get(int32_t id, MapFrameActionType type, Work work);
  static int64_t MakeKey(int32_t id, MapFrameActionType type) {
    return static_cast<int64_t>(static_cast<uint64_t>(id) << 32) | static_cast<int32_t>(type);
  }

  int64_t Key() const { return _key; }
  MapFrameActionType Type() const { return type; }

  // Does the next piece: first its own work, then its parts, one at a time. True when all is done.
  bool Do();
  void AddChildAction(MapFrameAction* action) { childActions.push_back(action); }
  void OnDestroy();  // back to the pool, with its parts

 private:
  int64_t _key = 0;
  MapFrameActionType type{};
  Work work;
  std::vector<Engine::Ref<MapFrameAction>> childActions;
  int32_t nextExecutingChildActionIndex = -1;
};

// The actions on the renders of the map's nodes. Removing needs the record only now: it may go before the
// action runs.
struct MapCityAddFrameAction {
  static MapFrameAction* Get(MapCityData* data);
};
struct MapCityDelFrameAction {
  static MapFrameAction* Get(const MapCityData* data);
};
struct MapCityScopeAddFrameAction {
  static MapFrameAction* Get(MapCityData* data);
};
struct MapCityScopeDelFrameAction {
  static MapFrameAction* Get(const MapCityData* data);
};
struct MapLandAddFrameAction {
  static MapFrameAction* Get(MapLandNodeData* data);
};
struct MapLandDelFrameAction {
  static MapFrameAction* Get(const MapLandNodeData* data);
};
struct MapEventAddFrameAction {
  static MapFrameAction* Get(MapEventNodeData* data);
};
struct MapEventDelFrameAction {
  static MapFrameAction* Get(const MapEventNodeData* data);
};

}  // namespace HotFix_Project
