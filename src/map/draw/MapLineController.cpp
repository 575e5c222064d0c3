#include "map/draw/MapLineController.h"

#include <algorithm>
#include <cmath>

#include "Code/Framework/resources/ResourcesManager.h"
#include "Code/Framework/scene/GameInstance.h"
#include "engine/base/Clock.h"
#include "engine/draw/DrawList.h"
#include "engine/scene/Object.h"
#include "map/grid/MapUtils.h"
#include "ui/widgets/GeometryUtils.h"

namespace HotFix_Project {

using Engine::Vector2Int;
using Engine::Vector3;

namespace {

constexpr float nearWidth = 0.2f;
// That a unit of the ground has on the picture, for a distance of 1.
constexpr float pixels = 62000;

}  // namespace

MapLineController::MapLineController() {
  SetView({0, 0}, 700);
  BatchRenderManager::Instance().AddBathRender(this);
}

void MapLineController::Dispose() {
  for (Kind& kind : kinds) Engine::DestroyAsset(kind.mesh);
  kinds.clear();
  lines.Clear();
  ways.Clear();
  for (size_t style = 0; style < materials.size(); style++) {
    if (materials[style]) ResourcesManager::Unload(lineMaterials[style], materials[style], false);
    materials[style] = nullptr;
  }
}

void MapLineController::SetView(Vector2Int newField, float distance) {
  const float newWidth = nearWidth * std::clamp(distance / 1500, 1.0f, 1.8f);
  isBuilt &= newField == field && newWidth == width;
  field = newField;
  width = newWidth;
  // By a pixel at a time: in between they stand still and need not be drawn anew. Those of a few pixels only
  // point the way.
  const float length = std::round(width * pixels / distance);
  steps = length < 8 ? 1 : std::min(length, 64.0f);
}

MapLineViewModel MapLineController::GetMapLineViewModel(const std::string& id) const {
  const MapLineViewModel* way = ways.Find(id);
  return way ? *way : MapLineViewModel{.id = id};
}

void MapLineController::CreateShowLine(const MapLineViewModel& way) {
  if (way.id.empty()) return;
  auto& material = materials.at(way.lineStyle);
  if (!material) material = ResourcesManager::LoadMaterial(lineMaterials[way.lineStyle]);
  ways.Set(way.id, way);
  lines.Set(way.id, way);
  isBuilt = false;
}

void MapLineController::RemoveShowLine(const std::string& lineId) {
  if (lines.Remove(lineId)) isBuilt = false;
}

void MapLineController::Rebuild() {
  for (Kind& kind : kinds) {
    kind.mesh->vertices.clear();
    kind.mesh->triangles.clear();
  }
  for (const auto& [id, way] : lines) AddBand(way);
  for (Kind& kind : kinds) kind.mesh->Changed();
  isBuilt = true;
}

Engine::Mesh& MapLineController::MeshFor(int32_t style, float step) {
  for (Kind& kind : kinds)
    if (kind.style == style && kind.step == step) return *kind.mesh;
  Kind& kind = kinds.emplace_back(style, step);
  kind.values.floats.Set("_Step", step);
  kind.mesh = &Engine::Mesh::Create("MarchLines");
  return *kind.mesh;
}

// The fields around the one in view, five by five, are all that can be seen of the way.
void MapLineController::AddBand(const MapLineViewModel& shown) {
  constexpr int32_t rows = MapConfig::FIELD_ROWS, columns = MapConfig::FIELD_COLS;
  Vector3 low = MapUtils::GridPosToWorldPos((field.x - 2) * rows, (field.y - 2) * columns);
  Vector3 high = MapUtils::GridPosToWorldPos((field.x + 3) * rows, (field.y + 3) * columns);
  Vector3 start = shown.startPos, end = shown.endPos;
  RectLine{low.x, low.z, high.x, high.z}.UpdateShowLineInfo(start.x, start.z, end.x, end.z);
  // Gone backwards, the arrows run back along a band that lies as before.
  if (shown.dir < 0) std::swap(start, end);

  Vector3 way = end - start;
  Vector3 side = Engine::Normalized(Vector3(-way.z, 0, way.x)) * (width / 2);  // to the left of the march
  float repeats = glm::length(way) / width;
  MeshFor(shown.lineStyle, shown.speed * static_cast<float>(shown.dir) * 0.5f)
      .AddQuad({start - side, {0, 0}}, {start + side, {0, 1}}, {end + side, {repeats, 1}},
               {end - side, {repeats, 0}});
}

// They rest while the armies do.
bool MapLineController::IsActive() const {
  return !lines.Empty() && GameInstance::ArmyRootTran().IsActiveInScene();
}

void MapLineController::OnNormalRender() {
  if (!isBuilt) Rebuild();
  for (Kind& kind : kinds) {
    if (kind.mesh->vertices.empty()) continue;
    const double gone = std::floor(Engine::Time().now * kind.step * steps) / steps;
    kind.values.floats.Set("_Gone", static_cast<float>(gone - std::floor(gone)));
    Engine::DrawItem item;
    item.mesh = kind.mesh;
    item.material = materials[static_cast<size_t>(kind.style)];
    item.values = &kind.values;
    if (item.material) item.queue = item.material->queue;
    Engine::DrawOnce(item);
  }
}

}  // namespace HotFix_Project
