// What makes the ground look painted: a texture over two by two lands that goes on at its other side. Red is
// how light grass is, with its blades, green how light bare ground is, with its pebbles, and blue marks where
// lands meet.
#include "tools/content/Art.h"
#include "tools/content/Chance.h"

namespace Content {

using namespace Engine;

namespace {

constexpr int side = 512;
enum Channel { Grass, Bare, Marks };

class Paint {
 public:
  Paint() : values(size_t{3} * side * side) {}

  float& At(int x, int y, Channel channel) {
    return values[size_t{3} * ((y & (side - 1)) * side + (x & (side - 1))) + channel];
  }

  // Hills of which so many fit on the texture.
  void AddWaves(Channel channel, Vector2Int count, float strength, uint32_t seed) {
    for (int y = 0; y < side; y++)
      for (int x = 0; x < side; x++) {
        Vector2 place = Vector2(x, y) * Vector2(count) / static_cast<float>(side), cell = glm::floor(place);
        Vector2 share = place - cell;
        share = share * share * (3.0f - 2.0f * share);
        auto chance = [&](int right, int up) {
          return Chance((static_cast<int>(cell.x) + right) % count.x,
                        (static_cast<int>(cell.y) + up) % count.y, seed);
        };
        At(x, y, channel) += strength * (Mix(Mix(chance(0, 0), chance(1, 0), share.x),
                                             Mix(chance(0, 1), chance(1, 1), share.x), share.y) -
                                         0.5f);
      }
  }

  // A soft line that gets thinner towards its end.
  void AddStroke(Channel channel, Vector2 from, Vector2 way, float width, float strength) {
    const int reach = static_cast<int>(glm::length(way) + width) + 1;
    for (int dy = -reach; dy <= reach; dy++)
      for (int dx = -reach; dx <= reach; dx++) {
        Vector2 place(dx, dy);
        float along = std::clamp(glm::dot(place, way) / glm::dot(way, way), 0.0f, 1.0f);
        float inside = width * (1 - 0.7f * along) - glm::length(place - way * along);
        if (inside > 0)
          At(static_cast<int>(from.x) + dx, static_cast<int>(from.y) + dy, channel) +=
              strength * std::min(inside, 1.0f);
      }
  }

  Image ToImage() {
    Image image(side, side);
    for (int y = 0; y < side; y++)
      for (int x = 0; x < side; x++)
        image.Set(
            x, side - 1 - y,
            {std::clamp(At(x, y, Grass) + 0.5f, 0.0f, 1.0f), std::clamp(At(x, y, Bare) + 0.5f, 0.0f, 1.0f),
             std::clamp(At(x, y, Marks), 0.0f, 1.0f), 1});
    return image;
  }

 private:
  std::vector<float> values;
};

}  // namespace

Image PaintGround() {
  Paint paint;
  paint.AddWaves(Grass, {5, 7}, 0.3f, 31);
  paint.AddWaves(Grass, {17, 29}, 0.26f, 32);
  paint.AddWaves(Bare, {6, 8}, 0.24f, 33);
  paint.AddWaves(Bare, {31, 47}, 0.2f, 34);
  auto chance = [](int i, uint32_t what) { return Chance(i, 7, what); };
  // Blades stand in small groups, each lit on one side.
  for (int i = 0; i < 190; i++) {
    Vector2 foot = Vector2(chance(i, 1), chance(i, 2)) * static_cast<float>(side);
    for (int blade = 0; blade < 3; blade++) {
      Vector2 way(static_cast<float>(blade - 1) * 4 + chance(i, 3) * 3, 7 + 6 * chance(i + blade, 4));
      paint.AddStroke(Grass, foot + Vector2(blade * 2 + 1, -1), way, 1.9f, -0.16f);
      paint.AddStroke(Grass, foot + Vector2(blade * 2, 0), way, 1.7f, 0.3f);
    }
  }
  for (int i = 0; i < 150; i++) {
    Vector2 place = Vector2(chance(i, 5), chance(i, 6)) * static_cast<float>(side);
    float size = 1.5f + 2.2f * chance(i, 7) * chance(i, 8);
    paint.AddStroke(Bare, place + Vector2(1, -2), {size, 0.1f}, size + 0.6f, -0.2f);
    paint.AddStroke(Bare, place, {size, 0.1f}, size, 0.32f);
  }
  for (float x : {0.25f, 0.75f})
    for (float y : {0.25f, 0.75f})
      for (Vector2 way : {Vector2(13, 0), Vector2(-13, 0), Vector2(0, 13), Vector2(0, -13)})
        paint.AddStroke(Marks, Vector2(x, y) * static_cast<float>(side), way, 2.6f, 0.5f);
  return paint.ToImage();
}

}  // namespace Content
