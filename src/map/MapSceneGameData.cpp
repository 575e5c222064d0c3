#include "map/MapSceneGameData.h"

#include "Code/Framework/log/Debug.h"

namespace HotFix_Project {

void MapSceneGameData::UpdateMapData(std::vector<uint8_t> bytes) {
  if (bytes.empty())
    return Debug::LogError("UpdateMapData _mapData is null,please check map bytes !!!!!!!!!!");
  _mapData = std::move(bytes);
}

}  // namespace HotFix_Project
