#include "map/data/MapGoal.h"

#include <algorithm>

#include "map/camera/MapCameraController.h"
#include "map/data/MapManager.h"
#include "map/data/MapSceneGameData.h"
#include "map/draw/MapCityUtils.h"
#include "map/grid/MapUtils.h"
#include "schema/records.h"
#include "ui/dialogs/NoticeGameData.h"

namespace HotFix_Project {

using Engine::Vector2Int;

// Once the clouds have parted, all that is there has been told. Far from home that may take longer: then the land isn't
// known yet, either, from which an army would leave.
static bool IsInView(Vector2Int tile) {
  const MapManager& map = MapManager::Instance();
  return map.cameraCtrl && !map.startCloudEffectCtrl &&
         map.cameraCtrl->CameraVision().activeTilesDic.contains(MapUtils::GetIndexFromGrid(tile)) &&
         std::ranges::any_of(MapCityUtils::GetFirstRound(tile.x, tile.y),
                             [](Vector2Int side) { return MapCityUtils::CanAttackLand(side.x, side.y); });
}

MapGoal::MapGoal(const IMapTileData& place) : tile(place.TilePosX(), place.TilePosZ()) { *this = Now(); }

MapGoal MapGoal::Now() const {
  const int32_t index = MapUtils::GetIndexFromGrid(tile);
  const MapSceneGameData& scene = Scene();
  MapGoal now = *this;
  if (IsInView(tile)) now.owner = now.event = 0;
  if (const MapLandNodeData* land = scene.GetMapLandDataByIndex(index)) {
    const MapCityData* city = land->CityData();
    now.owner = city && land->IsCityBase() ? city->OwnerId : land->OwnerId();
    if (city) now.isFriendly = land->IsSelfOrFriend();
  }
  // Whoever has taken it may live out of sight.
  for (const auto& [id, land] : scene.landsWithoutCity)
    if (land->x == tile.x && land->y == tile.y) now.owner = land->ownerId.value_or(0);
  if (const MapEventNodeData* event = scene.GetMapEventTileDataByIndex(index)) now.event = event->metaId;
  return now;
}

bool MapGoal::Refuses() const {
  if (Now() == *this) return false;
  NoticeUtils::Refuse("goalHasChanged");
  return true;
}

}  // namespace HotFix_Project
