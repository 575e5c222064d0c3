#include "map/draw/MapLineController.h"

#include "Code/Framework/resources/ResourcesManager.h"
#include "map/grid/MapUtils.h"
#include "ui/widgets/GeometryUtils.h"

namespace HotFix_Project {

using Engine::Vector3;

namespace {

constexpr float width = 0.2f;

}  // namespace

MapLineController::MapLineController() { AddDrawSource(*this); }

MapLineController::~MapLineController() {
  MapLineController::Dispose();
  RemoveDrawSource(*this);
}

void MapLineController::Dispose() {
  for (auto& [id, line] : lines) Engine::DestroyAsset(line.mesh);
  lines.Clear();
  ways.Clear();
  for (size_t style = 0; style < materials.size(); style++) {
    if (materials[style]) ResourcesManager::Unload(lineMaterials[style], materials[style], false);
    materials[style] = nullptr;
  }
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
  Line& line = lines[way.id];
  if (!line.mesh) line.mesh = &Engine::Mesh::Create("MarchLine");
  line.way = way;
  line.values.floats.Set("_Step", way.speed * static_cast<float>(way.dir) * 0.5f);
  Rebuild(line);
}

void MapLineController::RemoveShowLine(const std::string& lineId) {
  if (Line* line = lines.Find(lineId)) Engine::DestroyAsset(line->mesh);
  lines.Remove(lineId);
}

const Engine::Mesh* MapLineController::ShownMesh(const std::string& lineId) const {
  const Line* line = lines.Find(lineId);
  return line ? line->mesh.Get() : nullptr;
}

// The fields around the one in view, five by five, are all that can be seen of the way.
void MapLineController::Rebuild(Line& line) const {
  line.field = field;
  constexpr int32_t rows = MapConfig::FIELD_ROWS, columns = MapConfig::FIELD_COLS;
  Vector3 low = MapUtils::GridPosToWorldPos((field.x - 2) * rows, (field.y - 2) * columns);
  Vector3 high = MapUtils::GridPosToWorldPos((field.x + 3) * rows, (field.y + 3) * columns);
  Vector3 start = line.way.startPos, end = line.way.endPos;
  RectLine{low.x, low.z, high.x, high.z}.UpdateShowLineInfo(start.x, start.z, end.x, end.z);

  Vector3 way = end - start;
  Vector3 side = Engine::Normalized(Vector3(-way.z, 0, way.x)) * (width / 2);  // to the left of the march
  float repeats = glm::length(way) / width;
  Engine::Mesh& mesh = *line.mesh;
  mesh.vertices.clear();
  mesh.triangles.clear();
  mesh.AddQuad({start - side, {0, 0}}, {start + side, {0, 1}}, {end + side, {repeats, 1}},
               {end - side, {repeats, 0}});
  mesh.Changed();
}

void MapLineController::Draw(std::vector<Engine::DrawItem>& items) {
  for (auto& [id, line] : lines) {
    if (line.field != field) Rebuild(line);
    const Engine::Material* material = materials[line.way.lineStyle];
    Engine::DrawItem item;
    item.mesh = line.mesh;
    item.material = material;
    item.values = &line.values;
    item.queue = material ? material->queue : item.queue;
    items.push_back(item);
  }
}

}  // namespace HotFix_Project
