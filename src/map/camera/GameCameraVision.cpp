/*
 * Works out from the camera's position and field of view which ground, tiles and city blocks are
 * in view, and raises events for the differences. UpdateVisionCenter or OnZoom measures the view;
 * CameraViewport then compares it with what was told last and, if the middle tile or the key has
 * changed, has RefreshVisionPos renew the tiles and blocks. A move or zoom therefore goes
 * unannounced until CameraViewport runs. FixedUpdate takes both steps itself while it zooms to the
 * target key.
 */
#include "map/camera/GameCameraVision.h"

#include <algorithm>

#include "Code/Framework/scene/CameraUtil.h"
#include "engine/base/Clock.h"
#include "engine/scene/Object.h"
#include "map/grid/MapUtils.h"

namespace Code::Map {

using Engine::Vector2Int, Engine::Vector3;
using ::Frame::Utils::GameCameraUtils;

// The keys come out as 15, 240, 750, 1200, 4000 and 12000. They must rise from level to level,
// since the searches below stop at the first key that is large enough.
const std::array<MapCameraLodItem, 6> GameCameraVision::cameraLodItemList = [] {
  std::array<MapCameraLodItem, 6> levels{
      {{0, 5, 3}, {1, 30, 8}, {2, 50, 15}, {3, 60, 20}, {4, 160, 25}, {5, 400, 30}}};
  for (MapCameraLodItem& level : levels) level.distancXFov = level.dis * level.fov;
  return levels;
}();

namespace {

// The share of the way from one level to the next at which distance and field of view make this key. It
// halves the range, so that the same key always gives the same view.
double ShareOfWay(const MapCameraLodItem& from, const MapCameraLodItem& to, double key) {
  // The key does not grow evenly with the share: half way from level 0 to level 1 it is 17.5 * 5.5
  // = 96.25, while the mean of the two keys is 127.5. Hence the search.
  auto keyAt = [&](double share) {
    return (from.dis + share * (to.dis - from.dis)) * (from.fov + share * (to.fov - from.fov));
  };
  double low = 0, high = 1;
  // Works because distance and field of view both grow with the level, so a larger share gives a
  // larger key. 24 halvings leave an error below 2^-24 of the way.
  for (int i = 0; i < 24; i++) {
    double middle = (low + high) / 2, found = keyAt(middle);
    if (found == key) return middle;
    (found < key ? low : high) = middle;
  }
  return low;
}

Vector2Int TileAt(Vector3 place) { return MapUtils::WorldPosToGridPos(place); }

}  // namespace

// Runs from the last level but one, key 4000, to the last, key 12000: a key of 8000 gives 0.5, and
// keys up to 4000 give 0.
float GameCameraVision::ShareOfHighest() const {
  const float from = cameraLodItemList[cameraLodItemList.size() - 2].distancXFov;
  return std::clamp((visionDistanceXFov - from) / (CameraLodLimitMax().distancXFov - from), 0.0f, 1.0f);
}

void GameCameraVision::Describe(Engine::Fields& fields) {
  fields("theCamera", theCamera);
  fields("zommSpeed", zommSpeed);
  fields("zoomCurve", zoomCurve);
  fields("animZoomSpeed", animZoomSpeed);
  fields("visionMinMaxOffset", visionMinMaxOffset);
  fields("checkCityGridRangeOffsetX", checkCityGridRangeOffsetX);
  fields("checkCityGridRangeOffsetZ", checkCityGridRangeOffsetZ);
  fields("setVisionDistanceXFov", setVisionDistanceXFov);
  fields("targetVisionDistanceXFov", targetVisionDistanceXFov);
  fields("nearestByWheel", nearestByWheel);
  fields("farthestByWheel", farthestByWheel);
}

void GameCameraVision::OnCreate() {
  if (!theCamera) theCamera = object.Get<Engine::Camera>();
  InitVision();
}

void GameCameraVision::InitVision() {
  visionCenter = GameCameraUtils::GetCameraCenter(*theCamera);
  UpdateVisionDisFov();
}

// Measures from the visionCenter already stored, so that must be up to date. A key of 240 is still
// level 1, while 241 is level 2.
void GameCameraVision::UpdateVisionDisFov() {
  visionDistacne = glm::distance(theCamera->object.Position(), visionCenter);
  visionDistanceXFov = theCamera->fieldOfView * visionDistacne;
  // The first level whose key reaches the view's, or the last one.
  auto reaches = [this](const MapCameraLodItem& level) { return level.distancXFov >= visionDistanceXFov; };
  auto level = std::find_if(cameraLodItemList.begin(), cameraLodItemList.end(), reaches);
  curLodItem = level == cameraLodItemList.end() ? &CameraLodLimitMax() : &*level;
  UpdateVisionRealWorldPoint();
}

void GameCameraVision::UpdateVisionCenter() {
  visionCenter = GameCameraUtils::GetCameraCenter(*theCamera);
  UpdateVisionRealWorldPoint();
}

// Must follow a change of position or field of view, as the corners are read from the camera as it
// stands. The offsets push the left and right corners outwards in x and the other two in z, and
// viewRect is built from just these four shifted values.
void GameCameraVision::UpdateVisionRealWorldPoint() {
  visionBottomLeftPos = GameCameraUtils::GetCameraBottomLeft(*theCamera);
  visionUpperRightPos = GameCameraUtils::GetCameraUpperRight(*theCamera);
  visionBottomRightPos = GameCameraUtils::GetCameraBottomRight(*theCamera);
  visionTopLeftPos = GameCameraUtils::GetCameraTopLeft(*theCamera);
  visionBottomLeftPos.x -= visionMinMaxOffset.x;
  visionUpperRightPos.x += visionMinMaxOffset.x;
  visionBottomRightPos.z -= visionMinMaxOffset.z;
  visionTopLeftPos.z += visionMinMaxOffset.z;
  viewRect = {visionBottomLeftPos.x, visionBottomRightPos.z, visionUpperRightPos.x - visionBottomLeftPos.x,
              visionTopLeftPos.z - visionBottomRightPos.z};
  checkCityGridRangeX = static_cast<int32_t>(viewRect.width + checkCityGridRangeOffsetX);
  checkCityGridRangeZ = static_cast<int32_t>(viewRect.height + checkCityGridRangeOffsetZ);
}

// For a move that keeps distance and field of view: the key and the level are not measured again.
void GameCameraVision::CameraPosChange() {
  UpdateVisionCenter();
  CameraViewport();
}

void GameCameraVision::OnZoom(float scrollRate, bool limitTarget) {
  float change = zommSpeed * scrollRate;
  float key = visionDistanceXFov + change;
  // A step that would reach or pass the target ends on it and stops the automatic zoom. With
  // target 750, key 740 and a change of 20, the 760 becomes 750.
  if (limitTarget && (change > 0 ? key >= targetVisionDistanceXFov : key <= targetVisionDistanceXFov)) {
    autoVisionDistanceXFov = false;
    key = targetVisionDistanceXFov;
  }
  DisFov view = GetDisFovByDistanceXFov(key);
  theCamera->fieldOfView = view.fov;
  // Placed back from the middle along the line of sight, which is what keeps the middle still. The
  // key is then measured from the real position.
  theCamera->object.SetPosition(visionCenter - theCamera->object.Forward() * view.dis);
  UpdateVisionDisFov();
}

GameCameraVision::DisFov GameCameraVision::GetDisFovByDistanceXFov(float distanceXFov) {
  const MapCameraLodItem &first = CameraLodLimitMin(), &last = CameraLodLimitMax();
  if (distanceXFov <= first.distancXFov) return {first.dis, first.fov};
  if (distanceXFov >= last.distancXFov) return {last.dis, last.fov};
  // Ends inside the table, because keys from the last level upwards have returned above.
  size_t i = 1;
  while (cameraLodItemList[i].distancXFov < distanceXFov) i++;
  const MapCameraLodItem &from = cameraLodItemList[i - 1], &to = cameraLodItemList[i];
  // A key that is exactly a level's gives the table's own numbers, without the rounding of the
  // search.
  if (to.distancXFov == distanceXFov) return {to.dis, to.fov};
  double share = ShareOfWay(from, to, distanceXFov);
  return {static_cast<float>(from.dis + share * (to.dis - from.dis)),
          static_cast<float>(from.fov + share * (to.fov - from.fov))};
}

void GameCameraVision::FixedUpdate() {
  // The flag is a one-time switch: it is cleared as it is read, and the zoom goes on until OnZoom
  // reaches the target.
  if (std::exchange(setVisionDistanceXFov, false)) autoVisionDistanceXFov = true;
  if (!autoVisionDistanceXFov) return;
  float step = zoomCurve.At(animZoomSpeed * Engine::Time().fixedDelta);
  bool grows = targetVisionDistanceXFov > visionDistanceXFov;
  // OnZoom multiplies by zommSpeed, so a negative speed turns the direction round. If the key must
  // grow and the speed is -2, a step of 3 is passed as -3 and changes the key by 6.
  OnZoom(grows == (zommSpeed > 0) ? step : -step, true);
  CameraViewport();  // more, or less, is in view now
}

// Each value is stored before its event is raised, so a listener that calls back in here does not
// set off the same change again. The order is tile, level, key, and last the tiles and blocks in
// view.
void GameCameraVision::CameraViewport() {
  Vector2Int cell = TileAt(visionCenter), oldCell(_curEnterGridX, _curEnterGridZ);
  bool hasMoved = cell != oldCell;
  if (hasMoved) {
    _curEnterGridX = cell.x;
    _curEnterGridZ = cell.y;
    gridPosChangeEvent(oldCell.x, oldCell.y, cell.x, cell.y);
  }
  if (int32_t old = _curVisionLodId; old != curLodItem->id) {
    _curVisionLodId = curLodItem->id;
    lodChangeEvent(old, curLodItem->id);
  }
  // Keys are compared in whole thousandths: 15.0001 and 15.0004 both give 15000 and count as no
  // zoom. The old key is kept then, so small changes add up until they are told.
  auto thousandths = [](float key) { return static_cast<int32_t>(key * 1000); };
  float oldKey = _curVisionLodDistance;
  bool hasZoomed = thousandths(oldKey) != thousandths(visionDistanceXFov);
  if (hasZoomed) {
    _curVisionLodDistance = visionDistanceXFov;
    lodDistChangeEvent(oldKey, visionDistanceXFov);
  }
  if (hasMoved || hasZoomed) RefreshVisionPos();
}

void GameCameraVision::RefreshVisionPos() {
  auto [min, max] = VisionGridPos{TileAt(visionBottomLeftPos), TileAt(visionUpperRightPos),
                                  TileAt(visionTopLeftPos), TileAt(visionBottomRightPos)}
                        .GetMinMax();
  visionRect = {min.x, min.y, max.x - min.x, max.y - min.y};

  // Those that leave, the last to come first. Who hears of it finds the tables as they are from now on.
  auto isOutside = [&](Vector2Int cell) {
    return cell.x < min.x || cell.x >= max.x || cell.y < min.y || cell.y >= max.y;
  };
  // Moves the tiles that leave to the front and keeps the order within both groups. They are
  // copied before the erase, because the events need them afterwards.
  auto stays = std::stable_partition(activeTiles.begin(), activeTiles.end(),
                                     [&](const Tile& tile) { return isOutside(tile.cell); });
  const std::vector<Tile> leaving(std::make_reverse_iterator(stays), activeTiles.rend());
  activeTiles.erase(activeTiles.begin(), stays);
  for (const Tile& tile : leaving) activeTilesDic.erase(tile.index);
  for (const Tile& tile : leaving) exitTileEvent(tile.index, tile.cell);

  // From far away there are tens of thousands: the last view tells which of them are new.
  const Vector2Int from = glm::max(min, Vector2Int(0)),
                   to = glm::min(max, Vector2Int(*MapConfig::MAP_ROWS, *MapConfig::MAP_COLS) - 1);
  // What was shown before is needed by isNew below. At first shownTo is -1, so that all tiles on
  // the map count as new.
  const Vector2Int oldFrom = std::exchange(shownFrom, from), oldTo = std::exchange(shownTo, to);
  // isOutside belongs in here: tiles at max are shown by the loop below but count as outside, so
  // they were removed just above and have to enter again although the last view had them.
  auto isNew = [&](Vector2Int cell) {
    return isOutside(cell) || cell.x < oldFrom.x || cell.x > oldTo.x || cell.y < oldFrom.y ||
           cell.y > oldTo.y;
  };
  // The block under the middle counts whatever the tiles.
  CityBlocks citys;
  // Keyed by the index of the middle tile, so a block that is met several times is kept once.
  auto add = [&citys](Vector2Int center) { citys[MapUtils::GetIndexFromGrid(center)] = center; };
  add(MapUtils::GetrCityCenteGridPos(_curEnterGridX, _curEnterGridZ));
  Vector2Int lastCenter(-1);
  for (int32_t x = from.x; x <= to.x; x++) {
    // Blocks are looked up only where x reaches another block; the rows between would give the
    // same ones again. This counts on a block's middle x depending on x alone.
    const bool hasNewBlocks = x == from.x || MapUtils::GetrCityCenteGridPos(x, from.y).x != lastCenter.x;
    for (int32_t z = from.y; z <= to.y; z++) {
      const Tile tile{MapUtils::GetIndexFromGrid(x, z), {x, z}};
      if (isNew(tile.cell) && activeTilesDic.insert(tile.index).second) {
        activeTiles.push_back(tile);
        enterTileEvent(tile.index, tile.cell);
      }
      if (!hasNewBlocks) continue;
      const Vector2Int center = MapUtils::GetrCityCenteGridPos(x, z);
      if (std::exchange(lastCenter, center) != center) add(center);
    }
  }
  VisionCityUpdate(std::move(citys));
}

// Takes its own copy, since Remove strikes out the blocks that were there before and what remains
// is new. From blocks 1 and 2 to 2 and 3, block 1 exits and 3 enters. Listeners find activeCityDic
// already renewed.
void GameCameraVision::VisionCityUpdate(CityBlocks inVisionCitys) {
  CityBlocks before = std::exchange(activeCityDic, inVisionCitys);
  for (auto& [index, center] : before)
    if (!inVisionCitys.Remove(index)) exitCityEvent(index, center);
  for (auto& [index, center] : inVisionCitys) enterCityEvent(index, center);
}

}  // namespace Code::Map
