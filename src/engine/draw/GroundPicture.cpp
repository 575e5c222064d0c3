#include "engine/draw/GroundPicture.h"

#include <cmath>

#include "engine/draw/Camera.h"
#include "engine/draw/Material.h"
#include "engine/scene/Object.h"

namespace Engine {

namespace {

constexpr float side = Squares::side;

int32_t Wrapped(int32_t value, int32_t size) { return (value % size + size) % size; }

bool AreAlike(Vector2 a, Vector2 b, float share) {
  return std::abs(a.x - b.x) <= b.x * share && std::abs(a.y - b.y) <= b.y * share;
}

}  // namespace

bool GroundPicture::MayHold(const DrawItem& item) {
  if (!item.clips.empty()) return false;
  const Bounds bounds = item.mesh->KnownBounds().Moved(item.toWorld);
  return std::abs(bounds.center.y) + bounds.extents.y < 1e-3f;
}

bool GroundPicture::Follow(const Camera& camera, const RenderTexture& target) {
  const Vector3 eye = camera.object.Position(), ahead = camera.object.Forward();
  if (camera.orthographic || std::abs(camera.object.Right().x) < 0.9999f || ahead.y > -0.1f) return false;
  Vector2 low(INFINITY), high(-INFINITY);
  for (Vector2 corner : {Vector2(0, 0), Vector2(1, 0), Vector2(0, 1), Vector2(1, 1)}) {
    const Vector3 way = camera.ViewportRay(corner).direction;
    if (way.y > -0.05f) return false;
    const Vector3 seen = eye - way * (eye.y / way.y);
    low = glm::min(low, Vector2(seen.x, seen.z));
    high = glm::max(high, Vector2(seen.x, seen.z));
  }

  // As many pixels as the picture has in its middle.
  const float pixels = camera.Projection()[1][1] * 0.5f * camera.viewport.height *
                       static_cast<float>(target.height) / (eye.y / -ahead.y);
  const Vector2 needed(pixels, pixels * -ahead.y);
  const bool slides = std::exchange(lastEye, eye) != eye;
  if (!AreAlike(needed, std::exchange(lastDensity, needed), 0.002f) || !slides) return false;
  if (strain > 2) {
    Forget();
    strain = 0;
    rest = 60;
  }
  if (rest > 0) {
    rest--;
    return false;
  }
  if (!AreAlike(needed, density, 0.02f)) {
    shown = Squares();
    density = needed;
  }
  const Vector2Int size = (Vector2Int(glm::ceil((high - low) * density / side)) + 2) * Squares::side;
  if (!texture || size.x > texture->width || size.y > texture->height) {
    DestroyAsset(texture);
    texture = &RenderTexture::Create("Ground", size.x, size.y);
    texture->repeats = true;
    shown = Squares();
  }
  window = {0, 0, texture->width, texture->height};
  first = Vector2Int(glm::floor((low * density - 1.0f) / side));
  const Vector2 toClip = 2.0f * density / Vector2(window.right, window.top),
                start = Vector2(first) * side / density;
  fromAbove = Matrix(0);
  fromAbove[0][0] = toClip.x;
  fromAbove[2][1] = toClip.y;
  fromAbove[3] = {-start.x * toClip.x - 1, -start.y * toClip.y - 1, 0, 1};
  return true;
}

void GroundPicture::Forget() {
  DestroyAsset(texture);
  DestroyAsset(mesh);
  shown = Squares();
}

Squares GroundPicture::Replace(const Squares& now) {
  const Squares before = shown.Moved(first - shownFirst);
  shownFirst = first;
  shown = now;
  return before;
}

void GroundPicture::NotePainted(std::span<const PixelArea> areas) {
  int64_t pixels = 0;
  for (const PixelArea& area : areas) pixels += area.Size();
  constexpr float fair = 0.25f;
  const float share = static_cast<float>(pixels) / static_cast<float>(window.Size());
  strain = std::max(0.0f, strain + share - fair);
}

std::vector<GroundPicture::Place> GroundPicture::PlacesOf(const PixelArea& area) const {
  const Vector2Int start(Wrapped(first.x * Squares::side, window.right),
                         Wrapped(first.y * Squares::side, window.top));
  std::vector<Place> places;
  for (int32_t x : {start.x, start.x - window.right}) {
    for (int32_t y : {start.y, start.y - window.top}) {
      const PixelArea part =
          PixelArea{area.left + x, area.bottom + y, area.right + x, area.top + y}.Within(window);
      if (part.left < part.right && part.bottom < part.top) places.push_back({part, {x, y}});
    }
  }
  return places;
}

DrawItem GroundPicture::Item() {
  if (!mesh) mesh = &Mesh::Create("Ground");
  mesh->vertices.clear();
  mesh->triangles.clear();
  const Vector2 size(window.right, window.top), start = Vector2(first) * side;
  const Vector2 onTexture(Wrapped(first.x * Squares::side, window.right) / size.x,
                          Wrapped(first.y * Squares::side, window.top) / size.y);
  auto corner = [&](float x, float y) {
    const Vector2 place = (start + Vector2(x, y) * size) / density;
    return Vertex{{place.x, 0, place.y}, onTexture + Vector2(x, y)};
  };
  mesh->AddQuad(corner(0, 0), corner(0, 1), corner(1, 1), corner(1, 0));
  mesh->Changed();
  DrawItem item;
  item.mesh = mesh;
  item.material = &Material::Shared("Copied");
  item.texture = texture;
  return item;
}

}  // namespace Engine
