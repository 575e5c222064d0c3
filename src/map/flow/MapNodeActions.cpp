// The actions on the renders of cities, lands and events. A map has a controller only for what it shows.
#include "map/data/MapManager.h"
#include "map/data/MapNodeData.h"
#include "map/draw/MapSceneCityBuildingScopeController.h"
#include "map/draw/MapSceneCityController.h"
#include "map/draw/MapSceneEventsController.h"
#include "map/draw/MapSceneLandController.h"
#include "map/flow/MapFrameAction.h"
#include "map/grid/MapUtils.h"

namespace HotFix_Project {

namespace {

// Cities call their coordinates X and Y and the other nodes x and y, so two overloads let the
// templates below take either.
int32_t IndexOf(const MapCityData& city) { return MapUtils::GetIndexFromGrid(city.X, city.Y); }
int32_t IndexOf(const MapNodeDataBase& node) { return MapUtils::GetIndexFromGrid(node.x, node.y); }

// The node must not be null here, as its tile index is read at once, before the action is queued.
template <class Node, class Controller>
MapFrameAction* Adding(Node* node, MapFrameActionType type, Controller* MapManager::* controller) {
  // The controller goes along as a pointer to the manager's field, not as the object it leads to,
  // so the field is read when the action runs.
  return MapFrameAction::Get(IndexOf(*node), type,
                             [node = Engine::Ref<Node>(node), controller](MapFrameAction&) {
                               // A picture taken down in the meantime has left null in the field,
                               // and the action then does nothing.
                               if (Controller* shows = MapManager::Instance().*controller; shows && node)
                                 shows->Add(node);
                             });
}

// Unlike an addition, this takes along a copy of the id and not the node. The node is read only
// here, for its index, so the store may drop the record before the action runs.
template <class Controller, class Node>
MapFrameAction* Removing(const Node* node, const std::string& id, MapFrameActionType type,
                         Controller* MapManager::* controller) {
  return MapFrameAction::Get(IndexOf(*node), type, [id, controller](MapFrameAction&) {
    if (Controller* shows = MapManager::Instance().*controller) shows->Del(id);
  });
}

}  // namespace

MapFrameAction* MapCityAddFrameAction::Get(MapCityData* data) {
  return Adding(data, MapFrameActionType::AddCity, &MapManager::sceneCityCtrl);
}
MapFrameAction* MapCityDelFrameAction::Get(const MapCityData* data) {
  return Removing(data, data->Id, MapFrameActionType::DelCity, &MapManager::sceneCityCtrl);
}
MapFrameAction* MapCityScopeAddFrameAction::Get(MapCityData* data) {
  return Adding(data, MapFrameActionType::AddCityScope, &MapManager::sceneCityBuildingScopeCtrl);
}
// The scope goes by the city's own id, so only the type and the controller tell this action from
// the city's removal.
MapFrameAction* MapCityScopeDelFrameAction::Get(const MapCityData* data) {
  return Removing(data, data->Id, MapFrameActionType::DelCityScope, &MapManager::sceneCityBuildingScopeCtrl);
}
MapFrameAction* MapLandAddFrameAction::Get(MapLandNodeData* data) {
  return Adding(data, MapFrameActionType::AddLandTile, &MapManager::sceneLandCtrl);
}
MapFrameAction* MapLandDelFrameAction::Get(const MapLandNodeData* data) {
  return Removing(data, data->id, MapFrameActionType::DelLandTile, &MapManager::sceneLandCtrl);
}
MapFrameAction* MapEventAddFrameAction::Get(MapEventNodeData* data) {
  return Adding(data, MapFrameActionType::AddEventTile, &MapManager::sceneEventCtrl);
}
MapFrameAction* MapEventDelFrameAction::Get(const MapEventNodeData* data) {
  return Removing(data, data->id, MapFrameActionType::DelEventTile, &MapManager::sceneEventCtrl);
}

}  // namespace HotFix_Project
