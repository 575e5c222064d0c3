#include "map/data/MapSceneGameData.h"

#include "Code/Framework/log/Debug.h"

namespace HotFix_Project {

void MapSceneGameData::UpdateMapData(std::vector<uint8_t> map) {
  _mapData = std::move(map);
  if (_mapData.empty()) Debug::LogError("UpdateMapData _mapData is null,please check map bytes !!!!!!!!!!");
}

}  // namespace HotFix_Project
