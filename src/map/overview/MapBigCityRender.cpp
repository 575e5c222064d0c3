#include "map/overview/MapBigCityRender.h"

#include <algorithm>

#include "config/CityTables.h"
#include "engine/base/Text.h"
#include "engine/scene/Object.h"
#include "map/camera/MapCameraController.h"
#include "map/data/MapManager.h"
#include "map/data/MapNodeData.h"
#include "map/draw/LandBlock.h"
#include "map/draw/MapPiece.h"
#include "map/draw/MapResController.h"
#include "map/overview/MapBigCity.h"
#include "map/overview/MapOverview.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

// Areas are lines around the land from below, and broad patches of colour from high above.
constexpr float lowestBorder = 1, highestBorder = 0.7f, lowestArea = 0.14f, highestArea = 0.3f;
constexpr const char* yard = "CityGround";
constexpr float yardSize = 0.55f, emptyYardSize = 1;  // for a hall of 1, and for none
// A block's template covers one tile.
constexpr float areaScale = MapBigCity::blockTiles;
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

// The own hall stands out, the others leave room for their neighbours.
float MapBigCityRender::SizeOf(const MapBigCity& city) {
  const float share = MapManager::Instance().cameraCtrl->CameraVision().ShareOfHighest();
  return city.IsSelf ? Mix(2.2f, 6.2f, share) : Mix(2, 5.4f, share);
}

const MapBigCityRender::Look& MapBigCityRender::LookOf(const std::string& path) {
  auto found = std::ranges::find(looks, path, &Look::path);
  if (found != looks.end()) return *found;
  Look& look = looks.emplace_back(path);
  Object* one = path.empty() ? nullptr : MapResController::GetMapGameObj(path);
  if (!one) return look;
  for (const MapPiece* piece : one->GetAllBelow<MapPiece>(true)) {
    const bool isPart = &piece->object != one;
    look.pieces.push_back({piece->sprite, isPart ? piece->object.LocalPosition() : Vector3(0),
                           isPart ? piece->object.LocalScale().x : 1, piece->lies});
  }
  if (const auto* block = one->GetBelow<LandBlock>(true)) look.area = block->SharedMaterial();
  MapResController::RecycleMapGameObj(one, path);
  return look;
}

// As on the near map, where its level is known.
std::string MapBigCityRender::HallOf(const MapBigCity& city) {
  const MetaBuilding* hall = MetaBuilding::GetMetaBuildingByLevel(city.Level);
  const Game::Meta::MetaModel* model = hall ? Game::Meta::MetaModel::Get(hall->model) : nullptr;
  return model ? Format(MapResController::CityResPath, {model->str}) : city.CityTemplatePath;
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
  const float share = MapManager::Instance().cameraCtrl->CameraVision().ShareOfHighest();
  const float borderAlpha = Mix(lowestBorder, highestBorder, share),
              areaAlpha = Mix(lowestArea, highestArea, share);
  auto add = [&](const std::string& path, Vector3 middle, float size) {
    for (const Piece& piece : LookOf(path).pieces) {
      if (!piece.sprite) continue;
      modelTexture = piece.sprite->texture;
      MapPiece::AddTo(*models, *piece.sprite, middle + piece.place * size, piece.size * size, piece.lies);
    }
  };
  for (const auto& [place, city] : shown) {
    const Vector3 middle(place.x, 0, place.y);
    areaMaterial = LookOf(city->PlanTemplatePath).area;
    // The own one as on the near map, to be found at a glance.
    const Color border = city->IsSelf ? LandBlock::ColorsOf(MapNodeRelation::SELF).border
                                      : city->PlanColor.WithAlpha(borderAlpha);
    LandBlock::AddTo(*areas, glm::scale(glm::translate(Matrix(1), middle), Vector3(areaScale)),
                     city->PlanBorders, border, city->PlanColor.WithAlpha(areaAlpha));
    // Halls stand within their walls, as on the near map.
    const bool hasHall = !city->CityTemplatePath.empty();
    const float size = SizeOf(*city);
    if (!MapOverview::IsInSymbols())
      add(Format(MapResController::CityResPath, {yard}), middle, hasHall ? size * yardSize : emptyYardSize);
    if (hasHall) add(HallOf(*city), middle, size);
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
  if (models->vertices.empty()) return;
  DrawItem& item = add(*models, nullptr, 1020);
  item.texture = modelTexture;
  // A little nearer to the eye, which sees them as before: they are larger than on the near map, and what stands where
  // they do is behind them. One tree that means a wood is larger, too.
  const float nearer = MapOverview::IsInSymbols() ? 0.93f : 0.985f;
  const Vector3 eye = Camera::Main() ? Camera::Main()->object.Position() : Vector3(0);
  item.toWorld = glm::scale(glm::translate(Matrix(1), eye * (1 - nearer)), Vector3(nearer));
}

void MapBigCityRender::OnDestroy() {
  DestroyAsset(areas);
  DestroyAsset(models);
  Renderer::OnDestroy();
}

}  // namespace HotFix_Project
