// The four menus of the map: for a wild tile, a city, a land that belongs to a city, and a marching army.
#pragma once

#include "engine/base/Ref.h"
#include "map/data/MapGoal.h"
#include "map/data/MapNodeData.h"

namespace HotFix_Project {

// What a menu has been opened for. The record goes back to the map's pool when its thing leaves the map: then
// this reads as none.
struct MapMenuTarget : IPopupMenuData {
  const int32_t type;  // of MapPopupMenuType
  const Engine::Ref<IMapTileData> tile;
  const Engine::Ref<MapArmyNodeData> army;
  const MapGoal goal;  // the tile as its menu tells of it

  explicit MapMenuTarget(IMapTileData& tile) : type(tile.MenuType()), tile(&tile), goal(tile) {}
  explicit MapMenuTarget(MapArmyNodeData& army) : type(army.MenuType()), army(&army) {}
  int32_t MenuType() const override { return type; }
};

void RegisterMapPopupMenus();

}  // namespace HotFix_Project
