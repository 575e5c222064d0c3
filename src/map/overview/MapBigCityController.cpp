/*
 * Keeps the set of cities laid out on the zoomed-out map and feeds it to the render and the names.
 * InitCity takes all known cities and sets the four edges by them; after that FlushCityInfo
 * compares the view with the last centre and searches one line beyond the edge ahead. Whatever is
 * found goes through Show, which also makes the names be chosen again.
 */
#include "map/overview/MapBigCityController.h"

#include <algorithm>

#include "engine/scene/Object.h"
#include "map/camera/MapCameraController.h"
#include "map/data/MapManager.h"
#include "map/draw/MapResController.h"
#include "map/grid/MapUtils.h"
#include "map/overview/MapBigCity.h"
#include "map/overview/MapBigCityNames.h"
#include "map/overview/MapBigCityRender.h"
#include "model/GameData.h"

namespace HotFix_Project {

using Engine::Vector2;
using Engine::Vector2Int;

namespace {

const MapBigCityData& Known() { return *GameData::Instance().MapBigData; }

Vector2 ViewCenter() {
  Engine::Vector3 center = MapManager::Instance().cameraCtrl->GetVisionCenterPos();
  return {center.x, center.z};
}

}  // namespace

MapBigCityController::MapBigCityController() { MapBigCityController::InitController(); }

void MapBigCityController::InitController() {
  centerPos = ViewCenter();
  render = &Engine::Object::Create("Cities", &MapResController::CityBigContainer()).Add<MapBigCityRender>();
  // The render only borrows the map of cities, which lives in this controller.
  render->cities = &cityViewInfo;
  names = std::make_unique<MapBigCityNames>();
}

MapBigCityController::~MapBigCityController() {
  if (!render) return;
  // Cleared before the render is destroyed, so that it holds no pointer into a controller that is
  // going away.
  render->cities = nullptr;
  Engine::Destroy(&render->object);
}

int32_t MapBigCityController::ShownCount() const { return render ? render->ShownCount() : 0; }

void MapBigCityController::Show(int32_t index, const std::shared_ptr<MapBigCity>& city) {
  // Only a city that is new here is filled in; one already laid out keeps its details. That is why
  // ShowNews calls InitCityMsg itself.
  if (!cityViewInfo.Contains(index)) city->InitCityMsg();
  cityViewInfo.Set(index, city);
  if (render) render->Changed();
  isNamed = false;
}

void MapBigCityController::NameCities() {
  const Engine::Rect view = MapBigCityRender::View();
  // Names are chosen again only after the view has changed or a city has been shown.
  if (isNamed && view == namedView) return;
  isNamed = true;
  namedView = view;
  names->Show(cityViewInfo, view);
}

void MapBigCityController::InitCity() {
  // The edges start at the centre and so always include it: with the centre at x 100 and cities at
  // 60 and 90, they are 60 and 100. Without cities all edges lie at the centre.
  Vector2Int lowest(centerPos), highest(centerPos);
  for (const auto& [index, city] : Known().GetBigCityDic()) {
    lowest = glm::min(lowest, city->GetWorldPos());
    highest = glm::max(highest, city->GetWorldPos());
  }
  leftPos = lowest.x;
  bottomPos = lowest.y;
  rightPos = highest.x;
  topPos = highest.y;
  ShowNewCities();
}

void MapBigCityController::ShowNewCities() {
  for (const auto& [index, city] : Known().GetBigCityDic()) Show(index, city);
}

void MapBigCityController::ShowNews(Vector2Int tile) {
  auto city = Known().GetBigCityByPos(tile.x, tile.y);
  if (!city) return;
  city->InitCityMsg();
  Show(MapUtils::GetIndexFromGrid(tile), city);
}

Vector2Int MapBigCityController::GetMoveDirection() const {
  // Exactly one step is not yet a move: 10 gives 0, 10.5 gives 1, -12 gives -1.
  auto direction = [](float way) { return way > CityCize ? 1 : way < -CityCize ? -1 : 0; };
  Vector2 way = ViewCenter() - centerPos;
  return {direction(way.x), direction(way.y)};
}

void MapBigCityController::FlushCityInfo() {
  // Before the early return, since names must follow even a view that has moved by less than a
  // step.
  NameCities();
  Vector2Int direction = GetMoveDirection();
  if (direction == Vector2Int(0) || rightPos < 0) return;
  CitySizeOffset++;
  centerPos = ViewCenter();
  // Beyond the edge ahead. When there is a city, both edges move on.
  auto extend = [this](int32_t way, int32_t& low, int32_t& high, float& center, float across, int32_t span,
                       bool isX) {
    if (way == 0) return;
    // Each move without a find searches further out. Going right from an edge at 300, the first
    // try is at 310 and the next at 320; a city there makes 320 the new edge.
    int32_t step = way * CityCize * CitySizeOffset;
    int32_t from = static_cast<int32_t>(across - span / 2), to = static_cast<int32_t>(across + span / 2);
    if (MoveByLeftOrRight((way > 0 ? high : low) + step, from, to, isX)) {
      low += step;
      high += step;
      CitySizeOffset = 0;
    }
    // The centre is put 5 ahead, so the next step the same way takes more than 15, while turning
    // back takes more than 5.
    center += way * CityCize * 0.5f;  // a little ahead of the view
  };
  extend(direction.x, leftPos, rightPos, centerPos.x, centerPos.y, rectangleLength, true);
  extend(direction.y, bottomPos, topPos, centerPos.y, centerPos.x, rectangeWidth, false);
}

// Whether there is a city on this line, and shows it.
bool MapBigCityController::MoveByLeftOrRight(int32_t limitPos, int32_t min, int32_t max, bool isX) {
  bool found = false;
  // Both ends are included, and the walk goes on after a find because a line can hold several
  // cities.
  for (int32_t place = min; place <= max; place++) {
    Vector2Int cell =
        isX ? MapUtils::WorldPosToGridPos(limitPos, place) : MapUtils::WorldPosToGridPos(place, limitPos);
    auto city = Known().GetBigCityByPos(cell.x, cell.y);
    if (!city) continue;
    Show(MapUtils::GetIndexFromGrid(cell), city);
    found = true;
  }
  return found;
}

}  // namespace HotFix_Project
