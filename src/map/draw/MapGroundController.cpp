#include "map/draw/MapGroundController.h"

#include <cmath>

#include "Code/Framework/resources/ResourcesManager.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/Object.h"
#include "features/GameData.h"
#include "map/data/MapSceneGameData.h"
#include "map/grid/MapUtils.h"

namespace HotFix_Project {

using Engine::Color;
using Engine::Image;
using Engine::Object;
using Engine::Texture;

namespace {

constexpr const char* groundMaterial = "Res/Materials/MapGround.mat";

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

// Where nobody can live: lakes (red), woods (green) and rocks (blue), each in places of its own.
Image DrawLands(const MapSceneGameData& scene) {
  Image image(MapConfig::MAP_ROWS, MapConfig::MAP_COLS, {0, 0, 0, 1});
  for (int32_t x = 0; x < image.width; x++) {
    for (int32_t z = 0; z < image.height; z++) {
      if (scene.GetMapTileResType(MapUtils::GetIndexFromGrid(x, z)) != 0) continue;
      float place = Hills(x, z, 40, image.width);
      size_t kind = place < 0.36f ? 0 : place < 0.68f ? 1 : 2;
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

}  // namespace

MapGroundController::MapGroundController() {
  Object& container = Object::Create("TerrainContainer");
  _terrainContainer = &container;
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
  Engine::DestroyAsset(lands);
  Engine::DestroyAsset(tones);
  _terrainContainer = nullptr;
}

void MapGroundController::UpdateController() {}

void MapGroundController::SetGroundVisible(bool visible) {
  if (_terrainContainer) _terrainContainer->SetActive(visible);
}

void MapGroundController::SwitchGroundState() {
  if (_terrainContainer) _terrainContainer->SetActive(!_terrainContainer->IsActive());
}

}  // namespace HotFix_Project
