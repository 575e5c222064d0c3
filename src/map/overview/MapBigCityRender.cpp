#include "map/overview/MapBigCityRender.h"

#include <algorithm>

#include "engine/scene/Object.h"
#include "map/camera/MapCameraController.h"
#include "map/data/MapManager.h"
#include "map/data/MapNodeData.h"
#include "map/draw/LandBlock.h"
#include "map/draw/MapPiece.h"
#include "map/draw/MapResController.h"
#include "map/overview/MapBigCity.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

// The own one stands out. The others leave room for their neighbours.
constexpr float modelScale = 6.5f, ownScale = 8.5f, heightOverGround = 10;
// A block's template covers one tile.
constexpr float areaScale = MapBigCity::blockTiles;
// Areas are seen from far away, and through them the ground.
constexpr float borderAlpha = 0.7f, areaAlpha = 0.3f;
// How far a city reaches over the middle of its area: a model stands up into the picture.
constexpr float reach = 15, height = 35;

}  // namespace

Rect MapBigCityRender::View() {
  const MapCameraController* camera = MapManager::Instance().cameraCtrl;
  if (!camera) return {};
  // The far corners are the widest.
  const GameCameraVision& vision = camera->CameraVision();
  const Vector3 near = vision.visionBottomLeftPos, left = vision.visionTopLeftPos,
                right = vision.visionUpperRightPos;
  return {left.x - reach, near.z - height, right.x - left.x + 2 * reach, left.z - near.z + height + reach};
}

const MapBigCityRender::Look& MapBigCityRender::LookOf(const std::string& path) {
  auto found = std::ranges::find(looks, path, &Look::path);
  if (found != looks.end()) return *found;
  Look& look = looks.emplace_back(path);
  Object* one = path.empty() ? nullptr : MapResController::GetMapGameObj(path);
  if (!one) return look;
  if (const auto* piece = one->GetBelow<MapPiece>(true)) look.model = piece->sprite;
  if (const auto* block = one->GetBelow<LandBlock>(true)) look.area = block->SharedMaterial();
  MapResController::RecycleMapGameObj(one, path);
  return look;
}

void MapBigCityRender::Build() {
  for (Ref<Mesh>* mesh : {&areas, &models}) {
    if (!*mesh) *mesh = &Mesh::Create("BigCities");
    (*mesh)->vertices.clear();
    (*mesh)->triangles.clear();
    (*mesh)->Changed();
  }
  std::vector<std::pair<Vector2Int, const MapBigCity*>> shown;
  for (const auto& [index, city] : *cities) {
    const Vector2Int place = city->GetWorldPos();
    if (view.Contains(Vector2(place))) shown.emplace_back(place, city.get());
  }
  shownCount = static_cast<int32_t>(shown.size());
  // The near ones stand before the others.
  std::ranges::stable_sort(shown, [](auto& a, auto& b) { return a.first.y > b.first.y; });
  for (const auto& [place, city] : shown) {
    const Vector3 middle(place.x, heightOverGround, place.y);
    areaMaterial = LookOf(city->PlanTemplatePath).area;
    // The own one as on the near map, to be found at a glance.
    const Color border = city->IsSelf ? LandBlock::ColorsOf(MapNodeRelation::SELF).border
                                      : city->PlanColor.WithAlpha(borderAlpha);
    LandBlock::AddTo(*areas, glm::scale(glm::translate(Matrix(1), middle), Vector3(areaScale)),
                     city->PlanBorders, border, city->PlanColor.WithAlpha(areaAlpha));
    Sprite* model = LookOf(city->CityTemplatePath).model;
    if (!model) continue;
    modelTexture = model->texture;
    MapPiece::AddTo(*models, *model, middle, city->IsSelf ? ownScale : modelScale);
  }
}

void MapBigCityRender::Draw(std::vector<DrawItem>& items) {
  if (!cities) return;
  if (const Rect now = View(); now != view || !isBuilt) {
    view = now;
    isBuilt = true;
    Build();
  }
  auto add = [&](const Mesh& mesh, const Material* material, int32_t queue) -> DrawItem& {
    DrawItem& item = items.emplace_back(Item(&mesh));
    item.material = material;
    item.queue = queue;
    return item;
  };
  if (!areas->vertices.empty()) add(*areas, areaMaterial, areaMaterial ? areaMaterial->queue : 1005);
  if (!models->vertices.empty()) add(*models, nullptr, 1020).texture = modelTexture;
}

void MapBigCityRender::OnDestroy() {
  DestroyAsset(areas);
  DestroyAsset(models);
  Renderer::OnDestroy();
}

}  // namespace HotFix_Project
