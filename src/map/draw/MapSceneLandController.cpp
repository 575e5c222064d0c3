/*
 * Marks lands with a block on the ground whose colours follow the relation of the land. The
 * controller keeps the renders by land id. A change of owner reaches the render through
 * OnFieldChanged; if the relation differs from the drawn one, Recolor takes new border colours and
 * asks the controller to refresh the lands around. Those adapt just the corners that face the
 * changed tile, in RefreshConnection, which does not call Recolor, so a change spreads one tile
 * and stops.
 */
#include "map/draw/MapSceneLandController.h"

#include "Code/Framework/log/Debug.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Object.h"
#include "map/data/MapCityData.h"
#include "map/data/MapSceneGameData.h"
#include "map/draw/LandBlock.h"
#include "map/draw/MapCityUtils.h"
#include "map/draw/MapResController.h"
#include "map/grid/MapUtils.h"
#include "model/GameData.h"

namespace HotFix_Project {

using namespace Engine;

void MapSceneTerritoryRender::Init(MapLandNodeData& land) {
  _data = &land;
  land.OnFieldChanged.Add({this, &MapSceneTerritoryRender::OnFieldChanged});
  _renderGo = MapResController::BlockEffect();
  if (!_renderGo) return;
  _block = _renderGo->GetBelow<LandBlock>(true);
  _anim = _renderGo->GetBelow<Animation>(true);
  MapCityUtils::CheckCityIsLandDespoil(&land);
  _renderGo->SetParent(&MapResController::CityContainer(), false);
  _renderGo->SetLocalPosition(MapUtils::GridPosToWorldPos(land.TilePosX(), land.TilePosZ(), true));
  _renderGo->SetActive(!land.IsCityBase());
  const MapCityData* city = GameData::Instance().MapSceneData->MainCityData;
  // The object's name holds the tile and its distance from the main city on both axes: tile (12,
  // 7) and a city at (10, 10) give 12, 7, 2 and 3. Without a main city the tile itself stands in
  // for the distance.
  const Vector2 tile(land.TilePosX(), land.TilePosZ()),
      away = city ? glm::abs(Vector2(city->X, city->Y) - tile) : tile;
  _renderGo->name = Format("{0}_{1},{2}_{3}", {tile.x, tile.y, away.x, away.y});
  Recolor();
}

void MapSceneTerritoryRender::Recolor() {
  if (!_data) return;
  // Remembered as the drawn relation: RefreshRelation compares with it, and RefreshConnection asks
  // for the corner colours with it.
  curRelation = _data->Relation();
  directionColor = GenerateBlockTool::GetColor(MapCityUtils::GetLandDirByRelation(*_data));
  if (_block) _block->SetRelation(curRelation);
  ShowBorders();
  if (controller) controller->RefreshAround({_data->TilePosX(), _data->TilePosZ()});
}

void MapSceneTerritoryRender::ShowBorders() {
  if (_block) _block->borders = directionColor;
}

void MapSceneTerritoryRender::OnFieldChanged(std::string_view field) {
  if (field == "ownerId") RefreshRelation();
}

void MapSceneTerritoryRender::RefreshRelation() {
  if (_data && _data->Relation() != curRelation) Recolor();
}

void MapSceneTerritoryRender::RefreshConnection(int32_t dir) {
  if (!_data) return;
  struct Facing {
    int32_t dir;
    int32_t corners[2];
  };
  using Dir = LandDirection;
  // The first value is where this land lies as seen from the changed one; the corners are those of
  // this land that point back. A land above the changed tile adapts its two lower corners, one to
  // the right and above just its lower left.
  constexpr Facing facing[] = {{Dir::Up, {Dir::LeftDown, Dir::RightDown}},
                               {Dir::Down, {Dir::LeftUp, Dir::RightUp}},
                               {Dir::Left, {Dir::RightUp, Dir::RightDown}},
                               {Dir::Right, {Dir::LeftUp, Dir::LeftDown}},
                               {Dir::LeftUp, {Dir::RightDown}},
                               {Dir::LeftDown, {Dir::RightUp}},
                               {Dir::RightUp, {Dir::LeftDown}},
                               {Dir::RightDown, {Dir::LeftUp}}};
  for (const Facing& side : facing) {
    if (side.dir != dir) continue;
    for (int32_t corner : side.corners) {
      Vector4 mask = GenerateBlockTool::TryGetDirColorByPosAndRelation(corner, _data->TilePosX(),
                                                                       _data->TilePosZ(), curRelation);
      if (corner == Dir::LeftDown) directionColor.leftButtom = mask;
      if (corner == Dir::LeftUp) directionColor.leftUp = mask;
      if (corner == Dir::RightDown) directionColor.rightButtom = mask;
      if (corner == Dir::RightUp) directionColor.rightUp = mask;
    }
    ShowBorders();
  }
}

void MapSceneTerritoryRender::PlayClickAnim() {
  if (_anim) _anim->Play();
}

IMapTileData* MapSceneTerritoryRender::TileData() const { return _data; }

void MapSceneTerritoryRender::OnDispose() {
  // Has to come before _data is cleared, as the subscription is removed through it.
  if (_data) _data->OnFieldChanged.Remove({this, &MapSceneTerritoryRender::OnFieldChanged});
  _data = nullptr;
  MapResController::UnLoadBlockEffect(_renderGo);
  _renderGo = nullptr;
  MapObjPool::RecycleMapObj(this, MapObjPoolType::TerritoryRender);
}

// A land outside the map is none.
void MapSceneLandController::Add(MapLandNodeData* data) {
  if (!data || MapUtils::GetIndexFromGrid(data->TilePosX(), data->TilePosZ()) < 0) return;
  renders.Add(data->Id(), *data, [this] {
    auto* render = MapObjPool::GetMapObj<MapSceneTerritoryRender>(MapObjPoolType::TerritoryRender);
    // Recolor reaches the neighbours through this, and skips them while it is null.
    if (render) render->controller = this;
    return render;
  });
}

void MapSceneLandController::Del(const std::string& id) {
  MapSceneTerritoryRender* render = renders.Find(id);
  if (!render) return;
  // The tile is read first, because disposing the render clears its data; the neighbours are
  // refreshed once the render is gone.
  const IMapTileData* land = render->TileData();
  std::optional<Vector2Int> tile;
  if (land) tile = {land->TilePosX(), land->TilePosZ()};
  renders.Del(id);
  if (tile) RefreshAround(*tile);
}

void MapSceneLandController::RefreshRelations() {
  for (const auto& [id, render] : renders)
    if (render) render->RefreshRelation();
}

void MapSceneLandController::RefreshAround(Vector2Int tile) {
  if (MapUtils::GetIndexFromGrid(tile) < 0) return;
  const MapSceneGameData& scene = *GameData::Instance().MapSceneData;
  // The direction is that of the neighbour as seen from the tile, which is what RefreshConnection
  // expects. A step that finds no land yields null and is passed over.
  for (const auto& [direction, step] : LandNeighbours::ways)
    TryRefreshLandConnection(scene.GetMapLandTileDataByPos(tile.x + step.x, tile.y + step.y), direction);
}

void MapSceneLandController::TryRefreshLand(MapLandNodeData* land) {
  if (MapSceneTerritoryRender* render = land ? renders.Find(land->Id()) : nullptr) render->Recolor();
}

void MapSceneLandController::TryPlayClickLandAnim(MapLandNodeData* land) {
  if (MapSceneTerritoryRender* render = land ? renders.Find(land->Id()) : nullptr) render->PlayClickAnim();
}

void MapSceneLandController::TryRefreshLandConnection(const IMapTileData* tile, int32_t dir) {
  // A land that is not shown is passed over silently; an id that is in the table without a render
  // is logged below.
  if (!tile || !renders.Contains(tile->Id())) return;
  if (MapSceneTerritoryRender* render = renders.Find(tile->Id())) {
    render->RefreshConnection(dir);
  } else {
    Debug::LogError("_territoryRender is null mapTileData.Id={0}", tile->Id());
  }
}

}  // namespace HotFix_Project
