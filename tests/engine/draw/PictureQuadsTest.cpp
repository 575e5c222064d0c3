// Flat quads on a picture, and what is left of them.
#include "engine/draw/PictureQuads.h"

#include <gtest/gtest.h>

#include <random>

using namespace Engine;

// A driver that draws with the processor has a fast way for rectangles, where opposite corners agree to the last bit.
TEST(PictureQuads, StayRectanglesInsideThePictureWhenTheyAreCut) {
  std::mt19937 random(3);
  auto between = [&](float low, float high) { return std::uniform_real_distribution(low, high)(random); };
  size_t count = 0;
  for (int i = 0; i < 1000; i++) {
    const float left = between(-1.5f, 1), right = between(-1, 1.5f), low = between(-1.5f, 1),
                high = low + 0.4f, from = between(0, 0.5f), to = between(0.5f, 1);
    auto corner = [&](float x, float y) {
      return Vertex{{x, y, 0.5f}, {x == left ? from : to, y == low ? to : from}, {}};
    };
    std::vector<PictureQuad> quads{
        {{{corner(left, low), corner(left, high), corner(right, high), corner(right, low)}}, 1e6f}};
    CutBeyondPicture(quads);
    const Vector2 start(between(-1, 0), between(-1, 0));
    CutCovered(quads, {nullptr, start, start + Vector2(between(0.1f, 1), between(0.1f, 1))});
    count += quads.size();
    for (const PictureQuad& quad : quads) {
      const auto& [leftBottom, leftTop, rightTop, rightBottom] = quad.corners;
      auto sides = [](const Vertex& one, const Vertex& other) {
        return std::array{one.position.x, one.texture.x, other.position.y, other.texture.y};
      };
      ASSERT_EQ(sides(leftBottom, leftBottom), sides(leftTop, rightBottom)) << i;
      ASSERT_EQ(sides(rightTop, rightTop), sides(rightBottom, leftTop)) << i;
      for (const Vertex& vertex : quad.corners) {
        ASSERT_LE(std::abs(vertex.position.x), 1) << i;
        ASSERT_LE(std::abs(vertex.position.y), 1) << i;
      }
    }
  }
  EXPECT_GT(count, 1200);
}
