// What the map's menus show besides buttons: a card that describes the player's own city or land, and places.
#pragma once

#include "engine/kit/Label.h"
#include "map/data/MapNodeData.h"
#include "ui/popupmenu/PopupMenuItemWindow.h"

namespace HotFix_Project {

// What the ground of a server's map is called there.
std::string GroundName(Engine::Vector2Int tile);

struct MapNodeCard;
// Of the player's own city hall, with a sentence on what its next level lacks: so many lands, for instance. Where
// nothing is missing, it tells the price in gold.
MapNodeCard CityHallCard(const std::string& name, int32_t level, bool isBest, const std::string& lack,
                         int32_t missing, int64_t price);

class MapNodeInfoMenuItemData : public BaseMapPopupMenuItemData {
 public:
  const Engine::Ref<IMapTileData> tileData;

  explicit MapNodeInfoMenuItemData(IMapTileData& tileData) : tileData(&tileData) {}
  int32_t ItemType() const override { return MapPopupMenuItemType::MapNodeInfo; }
  const BasePopupMenuItemFactory& ItemFactory() const override;
};

class CoordinatePopupMenuItemData : public BaseMapPopupMenuItemData {
 public:
  const int32_t x, z;
  const std::string bg;
  const Engine::Ref<IMapTileData> tileData;

  CoordinatePopupMenuItemData(IMapTileData& tileData, std::vector<PopupMenuItemAnimationPtr> animations,
                              Engine::Vector3 position, std::string bg, bool active);
  int32_t ItemType() const override { return MapPopupMenuItemType::Coordinate; }
  const BasePopupMenuItemFactory& ItemFactory() const override;
};

// A tap on it leads there.
class CoordinateToPopupMenuItemData : public BaseMapPopupMenuItemData {
 public:
  const int32_t x, z;

  CoordinateToPopupMenuItemData(int32_t x, int32_t z) : x(x), z(z) { Interactive = true; }
  int32_t ItemType() const override { return MapPopupMenuItemType::CoordinateTo; }
  const BasePopupMenuItemFactory& ItemFactory() const override;
};

}  // namespace HotFix_Project
