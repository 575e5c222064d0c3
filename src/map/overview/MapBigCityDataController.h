// Tells the server when the zoomed-out view comes to another block of the map, so that it sends the cities
// there.
#pragma once

#include "engine/base/Math.h"
#include "map/data/IMapController.h"

namespace HotFix_Project {

class MapBigCityDataController : public IMapController {
 public:
  static constexpr int32_t SERVERLENGTH = 240, SERVERWIDTH = 150;  // a block, in tiles

  MapBigCityDataController();
  void FlushServerArea();

 private:
  Engine::Vector2Int center;  // the tile in the middle when the server was last told
};

}  // namespace HotFix_Project
