// The world map as the client sees it. So far it only keeps the map's tiles.
#pragma once

#include <cstdint>
#include <vector>

namespace HotFix_Project {

class MapSceneGameData {
 public:
  void UpdateMapData(std::vector<uint8_t> bytes);
  const std::vector<uint8_t>& MapData() const { return _mapData; }

 private:
  std::vector<uint8_t> _mapData;
};

}  // namespace HotFix_Project
