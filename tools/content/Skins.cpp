// Painted surfaces: tones of one colour, and thin lines between them.
#include "tools/content/Chance.h"
#include "tools/content/Model.h"

namespace Content {

using namespace Engine;

namespace {

// Leaves and grass lie as the map's camera sees them.
const Vector3 rightward(1, 0, 0), upward(0, 0.6f, 0.8f);

// The dab of paint at a point: how its tone differs, in the middle of the dab and of its neighbours.
float Dab(Vector2 place, uint32_t seed) {
  float nearest = 9, tone = 0;
  Vector2 cell = glm::floor(place);
  // Looks at the point's cell and its eight neighbours, i = 0 being (-1, -1) and i = 5 being (1,
  // 0): middles are moved by chance, so a neighbour's may be nearer than the cell's own.
  for (int i = 0; i < 9; i++) {
    Vector2 other = cell + Vector2(i % 3 - 1, i / 3 - 1);
    auto x = static_cast<int32_t>(other.x), y = static_cast<int32_t>(other.y);
    Vector2 middle = other + Vector2(Chance(x, y, seed), Chance(x, y, seed + 1));
    // Lit from above, each covers what is below it.
    float away = glm::length((place - middle) * Vector2(1, 1.25f)) - 0.1f * Chance(x, y, seed + 2);
    if (away > nearest) continue;
    nearest = away;
    tone = (Chance(x, y, seed + 3) - 0.5f) * 0.16f + (place.y - middle.y) * 0.24f;
  }
  // From 0.45 to 0.75 cells away a dab darkens by up to 0.12, which draws the lines between dabs.
  return 1 + tone - 0.12f * SmoothStep(0.45f, 0.75f, nearest);
}

}  // namespace

// A wall with the normal (0, 0, 1) gets x and y of the point. For a floor the cross product nearly
// vanishes and could not be normalized, so x is taken instead: the normal (0, 1, 0) gives x and
// -z.
Vector2 PlaceOnSkin(Vector3 normal, Vector3 point) {
  Vector3 across = glm::cross(Vector3(0, 1, 0), normal);
  across = glm::length(across) < 0.1f ? Vector3(1, 0, 0) : glm::normalize(across);
  return {glm::dot(point, across), glm::dot(point, glm::cross(normal, across))};
}

float PaintSkin(Skin skin, Vector2 place, Vector3 point) {
  auto cells = [&](Vector2 size, float shift) {
    Vector2 at = place / size;
    at.x += shift * std::floor(at.y);
    return at;
  };
  auto chanceOf = [](Vector2 at) {
    // Rounds down before the cast, which would cut -0.5 to 0 and give the cells on both sides of 0
    // the same tone.
    return Chance(static_cast<int32_t>(std::floor(at.x)), static_cast<int32_t>(std::floor(at.y)), 5);
  };
  switch (skin) {
    case Skin::Tiles: {
      Vector2 at = cells({0.13f, 0.105f}, 0.5f), in = glm::fract(at);
      // The lower edge is an arc: in the middle of a tile `edge` equals in.y, at its sides it is
      // 0.3 less, so the dark reaches higher there.
      float edge = in.y - 0.3f * (in.x - 0.5f) * (in.x - 0.5f) * 4;
      return (0.9f + 0.2f * chanceOf(at)) * Mix(0.72f, 1.06f, SmoothStep(-0.05f, 0.28f, edge));
    }
    case Skin::Planks: {
      Vector2 at = cells({2.0f, 0.1f}, 0.37f);
      float line = SmoothStep(0.0f, 0.12f, glm::fract(at.y)) * SmoothStep(0.0f, 0.012f, glm::fract(at.x));
      return (0.9f + 0.2f * chanceOf(at)) * Mix(0.66f, 1.0f, line);
    }
    case Skin::Stones: {
      Vector2 at = cells({0.21f, 0.125f}, 0.43f), in = glm::fract(at);
      // Back from shares of a cell to lengths, so that upright and level joints are equally wide.
      Vector2 edge = glm::min(in, 1.0f - in) * Vector2(0.21f, 0.125f);
      return (0.9f + 0.17f * chanceOf(at)) *
             Mix(0.8f, 1.03f, SmoothStep(0.0f, 0.018f, std::min(edge.x, edge.y)));
    }
    case Skin::Thatch: {
      float straw = Hills(Vector2(place.x * 34, place.y * 5), 6),
            layer = glm::fract(place.y / 0.19f + straw * 0.25f);
      return Mix(0.78f, 1.14f, straw) * Mix(0.76f, 1.0f, SmoothStep(0.0f, 0.2f, layer));
    }
    case Skin::Hair:
      return Mix(0.84f, 1.12f, Hills(Vector2(place.x * 42, place.y * 3.5f), 9));
    case Skin::Water:
      return Mix(0.82f, 1.18f, SmoothStep(0.35f, 0.75f, Hills(Vector2(point.x * 1.1f, point.z * 5), 11)));
    case Skin::Leaves:
      // Takes the point and not the place on the surface, so dabs run on from one shape to the
      // next.
      return Dab(Vector2(glm::dot(point, rightward), glm::dot(point, upward)) * 8.5f, 7);
    case Skin::Grass:
      return Mix(1.0f, Dab(Vector2(glm::dot(point, rightward), glm::dot(point, upward)) * Vector2(19, 12), 8),
                 0.45f);
    default:
      return 1;
  }
}

}  // namespace Content
