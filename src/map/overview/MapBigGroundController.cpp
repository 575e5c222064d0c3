/*
 * Lays nine large terrain slices in a square under the far view and keeps them there as the view
 * wanders. They are loaded once, around the view's middle at that moment, and from then on only
 * moved: each step shifts centerPos by one slice and wraps the row left behind round to the front.
 * A slice's position is reckoned from centerPos and its dic, so the two must change together.
 * Loading and moving both need MapManager to have a camera.
 */
#include "map/overview/MapBigGroundController.h"

#include "Code/Framework/resources/ResourcesManager.h"
#include "engine/base/Text.h"
#include "engine/scene/Object.h"
#include "map/camera/MapCameraController.h"
#include "map/data/MapManager.h"

namespace HotFix_Project {

using Engine::Vector2Int;
using Engine::Vector3;

namespace {

constexpr const char* slicePath = "Res/Templates/WorldMap/Terrain/FragmentsBig/TerrainFragmentBig0.template";
// From the middle of a slice to where its template has its origin.
constexpr Vector3 offset(400, -1, 400);
constexpr Vector3 sliceScale(10, 1, 10);

Vector3 ViewCenter() { return MapManager::Instance().cameraCtrl->GetVisionCenterPos(); }

}  // namespace

Vector3 MapBigGroundController::TerrainInfo::GetCenterPosByCamera() const {
  return go ? go->LocalPosition() - offset : Vector3(0);
}

void MapBigGroundController::TerrainInfo::SetGroundPos(Vector3 center) {
  if (go) go->SetLocalPosition(center + offset);
}

void MapBigGroundController::InitController() {
  _tranContainer = &Engine::Object::Create("TerrainContainerBig");
  _tranContainer->SetActive(false);
  centerPos = ViewCenter();
  for (int32_t i = 0; i < 9; i++) {
    TerrainInfo& slice = terrainList[i];
    slice.dic = {i % TERRAIN_SLICE_NUM - 1, i / TERRAIN_SLICE_NUM - 1};
    slice.go = ResourcesManager::LoadSceneObject(slicePath, true);
    // A slice that fails to load keeps its place among the nine and still takes its turns, but
    // shows nothing.
    if (!slice.go) continue;
    slice.go->name = "TerrainFragmentBig" + Engine::ToText(i);
    slice.go->SetParent(_tranContainer, false);
    slice.go->ResetPose();
    slice.go->SetLocalScale(sliceScale);
    slice.SetGroundPos(centerPos + Vector3(slice.dic.x, 0, slice.dic.y) * TERRAIN_SLICE_AREA_SIZE);
  }
}

void MapBigGroundController::Dispose() {
  for (TerrainInfo& slice : terrainList)
    if (slice.go) ResourcesManager::Unload(slicePath, std::exchange(slice.go, nullptr), true);
  Engine::Destroy(std::exchange(_tranContainer, nullptr));
}

Vector2Int MapBigGroundController::GetMoveDir(Vector3 nowPos) const {
  auto direction = [](float way) {
    return way > TERRAIN_SLICE_HALF_AREA_SIZE ? 1 : way < -TERRAIN_SLICE_HALF_AREA_SIZE ? -1 : 0;
  };
  return {direction(nowPos.x - centerPos.x), direction(nowPos.z - centerPos.z)};
}

void MapBigGroundController::FlushGround() {
  // A view that jumps far goes on over as many slices.
  for (Vector2Int way = GetMoveDir(ViewCenter()); way != Vector2Int(0); way = GetMoveDir(ViewCenter())) {
    // A view 250 ahead takes one step of 200; the 50 left over is within half a slice and ends the
    // loop.
    centerPos += Vector3(way.x, 0, way.y) * TERRAIN_SLICE_AREA_SIZE;
    for (TerrainInfo& slice : terrainList) {
      // For a way of 1, place -1 becomes (-1 - 1 + 4) % 3 - 1 = 1, while 0 becomes -1 and 1
      // becomes 0. The 4 keeps the sum from going negative, where % would give a negative
      // remainder.
      auto turn = [](int32_t place, int32_t way) { return (place - way + 4) % TERRAIN_SLICE_NUM - 1; };
      slice.dic = {turn(slice.dic.x, way.x), turn(slice.dic.y, way.y)};
      slice.SetGroundPos(centerPos + Vector3(slice.dic.x, 0, slice.dic.y) * TERRAIN_SLICE_AREA_SIZE);
    }
  }
}

void MapBigGroundController::SetBigGroungVisible(bool visible) {
  if (_tranContainer) _tranContainer->SetActive(visible);
}

}  // namespace HotFix_Project
