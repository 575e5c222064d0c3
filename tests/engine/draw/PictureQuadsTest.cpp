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

// As the parts of a dial that fills, of which three corners may lie like those of a rectangle.
TEST(PictureQuads, KeepTheirShapeWhereTheyAreNoRectangles) {
  const Vertex corners[] = {
      {{0, 0, 0}, {0, 0}}, {{0, 0.5f, 0}, {0, 1}}, {{0.2f, 0.5f, 0}, {1, 1}}, {{0.2f, 0.3f, 0}, {1, 0.6f}}};
  Mesh& dial = Mesh::Create("Dial");
  dial.AddQuad(corners[0], corners[1], corners[2], corners[3]);
  std::vector<PictureQuad> quads;
  ASSERT_TRUE(FindPictureQuads(dial, Matrix(1), {{100, 100}}, {10, 10}, quads));
  CutBeyondPicture(quads);
  CutCovered(quads, {nullptr, {-1, -1}, {0.1f, 1}});
  ASSERT_EQ(quads.size(), 1u);
  for (int i = 0; i < 4; i++) EXPECT_EQ(quads[0].corners[i].position, corners[i].position) << i;
  DestroyAsset(&dial);
}

// Or one pixel of the edge that they share is drawn twice, or not at all.
TEST(PictureQuads, MeetTheirNeighboursWhereTheyDidBeforeTheyWereCut) {
  std::mt19937 random(5);
  auto between = [&](float low, float high) { return std::uniform_real_distribution(low, high)(random); };
  for (int i = 0; i < 1000; i++) {
    const Vector2 middle(between(-1, 1), between(-1, 1)), low(between(-9, 0), between(-9, 0)), high(-low);
    auto quad = [](Vector2 from, Vector2 to) {
      return PictureQuad{
          {{{{from.x, from.y, 0}}, {{from.x, to.y, 0}}, {{to.x, to.y, 0}}, {{to.x, from.y, 0}}}}, 1e6f};
    };
    std::vector<PictureQuad> quads{quad(low, middle), quad(middle, high)};
    CutBeyondPicture(quads);
    if (quads.size() < 2) continue;
    ASSERT_EQ(Vector2(quads[0].corners[2].position), middle) << i;
    ASSERT_EQ(Vector2(quads[1].corners[0].position), middle) << i;
  }
}
