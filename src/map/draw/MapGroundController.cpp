#include "map/draw/MapGroundController.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "Code/Framework/resources/ResourcesManager.h"
#include "engine/base/Text.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/Object.h"
#include "features/GameData.h"
#include "map/camera/MapCameraController.h"
#include "map/data/MapSceneGameData.h"
#include "map/draw/Scenery.h"
#include "map/flow/MapManager.h"
#include "map/grid/MapUtils.h"

namespace HotFix_Project {

using Engine::Color;
using Engine::Image;
using Engine::Object;
using Engine::Texture;
using Engine::Vector2Int;
using Engine::Vector3;

namespace {

constexpr const char* groundMaterial = "Res/Materials/MapGround.mat";
constexpr int32_t sliceTiles = 10;
constexpr int32_t slicesAround = 2;  // on each side of the one in the middle of the view

// The same for the same place, from 0 on, below 1.
float Chance(int32_t x, int32_t z) {
  uint32_t hash = static_cast<uint32_t>(x) * 0x9E3779B1u ^ static_cast<uint32_t>(z) * 0x85EBCA77u;
  hash = (hash ^ hash >> 15) * 0x2C1B3C6Du;
  hash = (hash ^ hash >> 12) * 0x297A2D39u;
  return static_cast<float>((hash ^ hash >> 15) >> 8) / (1 << 24);
}

// Chance that changes slowly, over so many tiles. It goes on where it began after `period` steps.
float Hills(int32_t x, int32_t z, int32_t size, int32_t period) {
  auto share = [size](int32_t place) {
    float part = static_cast<float>(place % size) / static_cast<float>(size);
    return part * part * (3 - 2 * part);
  };
  auto at = [&](int32_t right, int32_t up) {
    return Chance((x / size + right) % period, (z / size + up) % period);
  };
  return Engine::Mix(Engine::Mix(at(0, 0), at(1, 0), share(x)), Engine::Mix(at(0, 1), at(1, 1), share(x)),
                     share(z));
}

// What lies where nobody can live.
enum Wild : size_t { Lake, Wood, Rock, None };
Wild WildAt(const MapSceneGameData& scene, int32_t x, int32_t z) {
  int32_t index = MapUtils::GetIndexFromGrid(x, z);
  if (index < 0 || scene.GetMapTileResType(index) != 0) return None;
  float place = Hills(x, z, 40, MapConfig::MAP_ROWS);
  return place < 0.36f ? Lake : place < 0.68f ? Wood : Rock;
}

// Lakes are red, woods green and rocks blue.
Image DrawLands(const MapSceneGameData& scene) {
  Image image(MapConfig::MAP_ROWS, MapConfig::MAP_COLS, {0, 0, 0, 1});
  for (int32_t x = 0; x < image.width; x++) {
    for (int32_t z = 0; z < image.height; z++) {
      Wild kind = WildAt(scene, x, z);
      if (kind == None) continue;
      image.pixels[4 * (static_cast<size_t>(image.height - 1 - z) * image.width + x) + kind] = 255;
    }
  }
  return image;
}

// Uneven ground: gentle in red, fine in green. It repeats without a seam.
Image DrawTones() {
  constexpr int32_t side = 128;
  Image image(side, side);
  for (int32_t x = 0; x < side; x++) {
    for (int32_t z = 0; z < side; z++) {
      float gentle = Hills(x, z, 16, side / 16), fine = Hills(x, z, 4, side / 4);
      image.Set(x, z, {gentle * 0.75f + fine * 0.25f, fine, 0, 1});
    }
  }
  return image;
}

// What stands on a slice: "sprite x z size", line by line.
std::string PiecesOf(const MapSceneGameData& scene, Vector2Int slice) {
  static constexpr std::array<const char*, 4> woods{"oak", "birch", "pine", "darkPine"};
  static constexpr std::array<const char*, 4> rocks{"boulder", "boulder", "hill", "mountain"};
  static constexpr std::array<const char*, 4> meadows{"tuft", "flowers", "bush", "tuft"};
  std::string lines;
  for (int32_t x = slice.x * sliceTiles; x < (slice.x + 1) * sliceTiles; x++) {
    for (int32_t z = slice.y * sliceTiles; z < (slice.y + 1) * sliceTiles; z++) {
      Wild kind = WildAt(scene, x, z);
      if (kind == Lake) continue;
      int32_t count = kind == Wood ? 5 : kind == Rock ? 2 : Chance(x, z + 7) < 0.15f ? 1 : 0;
      const auto& pieces = kind == Wood ? woods : kind == Rock ? rocks : meadows;
      // Woods are of one kind of tree, over a few tiles.
      float of = kind == Wood ? Hills(x, z, 12, MapConfig::MAP_ROWS) : Chance(x + 3, z);
      for (int32_t i = 0; i < count; i++) {
        Vector3 place = MapUtils::GridPosToWorldPos(x, z);
        place += Vector3(Chance(x * 8 + i, z), 0, Chance(x, z * 8 + i)) * 1.8f + 0.1f;
        lines += Engine::Format("{0} {1} {2} {3}\n", {pieces[static_cast<size_t>(of * pieces.size())],
                                                      place.x, place.z, 0.8f + 0.3f * Chance(x + i, z + i)});
      }
    }
  }
  return lines;
}

}  // namespace

MapGroundController::MapGroundController() {
  Object& container = Object::Create("TerrainContainer");
  _terrainContainer = &container;
  scenery = &Object::Create("Scenery", &container);
  const Engine::Material* look = ResourcesManager::LoadMaterial(groundMaterial);
  if (!look) return;
  lands = &Texture::Create("MapLands", DrawLands(*GameData::Instance().MapSceneData));
  tones = &Texture::Create("MapTones", DrawTones());
  tones->repeats = true;

  Object& pane = Object::Create("Lands", &container);
  float width = static_cast<float>(MapConfig::MAP_ROWS * MapConfig::tileSize);
  float height = static_cast<float>(MapConfig::MAP_COLS * MapConfig::tileSize);
  pane.SetLocalPosition({width / 2, 0, height / 2});
  pane.SetLocalScale({width, 1, height});
  auto& renderer = pane.Add<Engine::MeshRenderer>();
  renderer.shape = Engine::MeshRenderer::Shape::Plane;
  renderer.castsShadow = renderer.receivesShadow = false;
  renderer.SetSharedMaterial(const_cast<Engine::Material*>(look));
  Engine::Material& material = renderer.OwnMaterial();
  material.values.textures.Set("mainTexture", lands);
  material.values.textures.Set("_Tones", tones);
}

MapGroundController::~MapGroundController() { MapGroundController::Dispose(); }

void MapGroundController::Dispose() {
  Engine::Destroy(_terrainContainer);
  slices.clear();
  Engine::DestroyAsset(lands);
  Engine::DestroyAsset(tones);
  _terrainContainer = nullptr;
}

void MapGroundController::UpdateController() {
  const MapCameraController* camera = MapManager::Instance().cameraCtrl;
  if (!camera || !_terrainContainer) return;
  Vector2Int middle = MapUtils::WorldPosToGridPos(camera->GetVisionCenterPos()) / sliceTiles;
  if (middle == shownMiddle) return;
  shownMiddle = middle;
  auto isNear = [&](Vector2Int slice) {
    return std::max(std::abs(slice.x - middle.x), std::abs(slice.y - middle.y)) <= slicesAround;
  };
  std::erase_if(slices, [&](const Slice& slice) {
    if (isNear(slice.place)) return false;
    Engine::Destroy(slice.object);
    return true;
  });
  for (int32_t x = middle.x - slicesAround; x <= middle.x + slicesAround; x++) {
    for (int32_t z = middle.y - slicesAround; z <= middle.y + slicesAround; z++) {
      Vector2Int place(x, z);
      if (std::any_of(slices.begin(), slices.end(), [&](const Slice& slice) { return slice.place == place; }))
        continue;
      slices.push_back({place, ShowSlice(place)});
    }
  }
}

Object* MapGroundController::ShowSlice(Vector2Int place) {
  Object& slice = Object::Create("Slice", scenery);
  auto& scenery = slice.Add<Scenery>();
  scenery.atlas = Engine::Resources::Load<Engine::Atlas>("Res/Atlas/Pieces");
  scenery.SetSharedMaterial(ResourcesManager::LoadMaterial("Res/Materials/Piece.mat"));
  if (scenery.atlas) scenery.Place(PiecesOf(*GameData::Instance().MapSceneData, place));
  return &slice;
}

void MapGroundController::SetGroundVisible(bool visible) {
  if (_terrainContainer) _terrainContainer->SetActive(visible);
}

void MapGroundController::SetSceneryVisible(bool visible) {
  if (scenery) scenery->SetActive(visible);
}

void MapGroundController::SwitchGroundState() {
  if (_terrainContainer) _terrainContainer->SetActive(!_terrainContainer->IsActive());
}

}  // namespace HotFix_Project
