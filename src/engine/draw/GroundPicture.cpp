/*
 * Finds the rectangle of ground that a sliding camera sees, keeps a texture for it that wraps
 * round, and builds the quads that copy it into the camera's picture. Follow comes first: when it
 * returns true, window, first and fromAbove are set for the other methods. Replace then gives the
 * former squares as seen from the new window, PlacesOf cuts an area where the texture wraps,
 * NotePainted weighs the cost of painting, and SeenBy makes the item to draw.
 */
#include "engine/draw/GroundPicture.h"

#include <cmath>

#include "engine/draw/Camera.h"
#include "engine/draw/Material.h"
#include "engine/scene/Object.h"

namespace Engine {

namespace {

constexpr float side = Squares::side;

// The remainder of a negative number is negative in C++: -3 with size 8 gives -3, then 5.
int32_t Wrapped(int32_t value, int32_t size) { return (value % size + size) % size; }

// The share is of b. While b is still zero, nothing but zero is like it, so the first density
// always counts as new.
bool AreAlike(Vector2 a, Vector2 b, float share) {
  return std::abs(a.x - b.x) <= b.x * share && std::abs(a.y - b.y) <= b.y * share;
}

}  // namespace

bool GroundPicture::MayHold(const DrawItem& item) {
  if (!item.clips.empty()) return false;
  const Bounds bounds = item.mesh->KnownBounds().Moved(item.toWorld);
  // Both the height above zero and the thickness count.
  return std::abs(bounds.center.y) + bounds.extents.y < 1e-3f;
}

bool GroundPicture::Follow(const Camera& camera, const RenderTexture& target) {
  const Vector3 eye = camera.object.Position(), ahead = camera.object.Forward();
  // With its right along the world's x and its view downwards, each row of the picture shows a row
  // of the ground, on which SeenBy relies.
  if (camera.orthographic || std::abs(camera.object.Right().x) < 0.9999f || ahead.y > -0.1f) return false;
  Vector2 low(INFINITY), high(-INFINITY);
  for (Vector2 corner : {Vector2(0, 0), Vector2(1, 0), Vector2(0, 1), Vector2(1, 1)}) {
    const Vector3 way = camera.ViewportRay(corner).direction;
    // Flatter rays meet the ground very far away or not at all. Otherwise an eye at height 10 and
    // a way.y of -0.5 meet it 20 along the ray.
    if (way.y > -0.05f) return false;
    const Vector3 seen = eye - way * (eye.y / way.y);
    low = glm::min(low, Vector2(seen.x, seen.z));
    high = glm::max(high, Vector2(seen.x, seen.z));
  }

  // As many pixels as the picture has in its middle.
  const float pixels = camera.Projection()[1][1] * 0.5f * camera.viewport.height *
                       static_cast<float>(target.height) / (eye.y / -ahead.y);
  // The ground is foreshortened along z: 50 pixels to a unit across and an ahead.y of -0.5 need
  // only 25 along it.
  const Vector2 needed(pixels, pixels * -ahead.y);
  const bool slides = std::exchange(lastEye, eye) != eye;
  // Compares with the call before, to notice a zoom. The comparison with density below allows
  // more, so that slow drift repaints all only once it has added up to 2 percent.
  if (!AreAlike(needed, std::exchange(lastDensity, needed), 0.002f) || !slides) return false;
  if (strain > 2) {
    Forget();
    strain = 0;
    rest = 60;
  }
  // Only calls in which the camera slides get here and count down.
  if (rest > 0) {
    rest--;
    return false;
  }
  if (!AreAlike(needed, density, 0.02f)) {
    shown = Squares();
    density = needed;
  }
  // Two squares more than the view needs, because the window begins on a whole square before it:
  // 3.2 squares become 4 and then 6.
  const Vector2Int size = (Vector2Int(glm::ceil((high - low) * density / side)) + 2) * Squares::side;
  if (!texture || size.x > texture->width || size.y > texture->height) {
    DestroyAsset(texture);
    texture = &RenderTexture::Create("Ground", size.x, size.y);
    texture->repeats = true;
    shown = Squares();
  }
  window = {0, 0, texture->width, texture->height};
  // Whole squares, so that one already painted keeps its place on the texture while the window
  // moves on.
  first = Vector2Int(glm::floor((low * density - 1.0f) / side));
  const Vector2 toClip = 2.0f * density / Vector2(window.right, window.top),
                start = Vector2(first) * side / density;
  // Takes the window's start to -1 and its end to 1, the world's z to the picture's y, and drops
  // the height.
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
  // Painting a quarter of the window each time costs nothing in the end. Painting all of it adds
  // 0.75, so the third time in a row passes the 2 at which Follow gives up.
  constexpr float fair = 0.25f;
  const float share = static_cast<float>(pixels) / static_cast<float>(window.Size());
  strain = std::max(0.0f, strain + share - fair);
}

std::vector<GroundPicture::Place> GroundPicture::PlacesOf(const PixelArea& area) const {
  // On a texture 512 wide with start 448, an area from 0 to 128 becomes 448 to 512 and, one width
  // back, 0 to 64. With both directions there are up to four parts.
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

// The camera looks along the ground's z: each of the picture's rows shows a row of the ground. Two at a time are
// upright rectangles, which a processor copies in a third of the time that it takes for all at once, and nobody sees
// the tenth of a pixel by which they lie beside their places.
DrawItem GroundPicture::SeenBy(const Matrix& toPicture, const PixelArea& view,
                               std::span<const PictureCover> covers) {
  if (!mesh) mesh = &Mesh::Create("Ground");
  mesh->vertices.clear();
  mesh->triangles.clear();
  auto row = [&](int i) { return Vector3(toPicture[0][i], toPicture[2][i], toPicture[3][i]); };
  // On the ground y is 0, so three rows and columns suffice; the inverse leads from a place in the
  // picture back to x and z.
  const glm::mat3 toGround = glm::inverse(glm::transpose(glm::mat3(row(0), row(1), row(3))));
  const Vector2 size(window.right, window.top), start = Vector2(first) * side;
  const Vector2 onTexture(Wrapped(first.x * Squares::side, window.right) / size.x,
                          Wrapped(first.y * Squares::side, window.top) / size.y);
  auto texturePlace = [&](float x, float y) {
    const Vector3 place = toGround * Vector3(x, y, 1);
    return (Vector2(place) / place.z * density - start) / size + onTexture;
  };
  const int32_t rows = view.top - view.bottom;
  auto edge = [&](int32_t row) { return 2 * static_cast<float>(std::min(row, rows)) / rows - 1; };
  for (int32_t i = 0; i < rows; i += 2) {
    const float low = edge(i), high = edge(i + 2), middle = (low + high) / 2;
    const float left = texturePlace(-1, middle).x, right = texturePlace(1, middle).x;
    float bottom = texturePlace(0, low).y, top = texturePlace(0, high).y;
    // Only a strip wholly beyond the edge moves back; one across it relies on the texture
    // repeating.
    if (std::min(bottom, top) >= 1) {
      bottom -= 1;
      top -= 1;
    }
    // Beyond its edge the texture begins again.
    const float seam = std::clamp(2 * (1 - left) / (right - left) - 1, -1.0f, 1.0f);
    std::vector<Vector2> seen{{-1, seam}, {seam, 1}};
    for (const PictureCover& cover : covers) {
      if (cover.low.y > low || cover.high.y < high) continue;
      // A cover from -0.2 to 0.3 cuts -1 to 1 into -1 to -0.2 and 0.3 to 1. Going backwards, the
      // loop does not meet the pieces it appends; empty ones are dropped below.
      for (size_t k = seen.size(); k-- > 0;) {
        const float end = seen[k].y;
        if (cover.low.x >= end || cover.high.x <= seen[k].x) continue;
        seen[k].y = cover.low.x;
        seen.emplace_back(cover.high.x, end);
      }
    }
    for (const Vector2& part : seen) {
      const float from = part.x, to = part.y;
      if (from >= to) continue;
      auto along = [&](float x) { return Mix(left, right, (x + 1) / 2) - (from >= seam ? 1.0f : 0.0f); };
      mesh->AddQuad({{from, low, 0}, {along(from), bottom}}, {{from, high, 0}, {along(from), top}},
                    {{to, high, 0}, {along(to), top}}, {{to, low, 0}, {along(to), bottom}});
    }
  }
  mesh->Changed();
  DrawItem item;
  item.mesh = mesh;
  item.material = &Material::Shared("Copied");
  item.texture = texture;
  return item;
}

}  // namespace Engine
