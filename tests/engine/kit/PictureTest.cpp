/*
 * Checks what sprite and texture widgets draw, by reading the vertices and draw items they yield.
 * The fixture puts two sprites on one atlas and shows "frame" in a widget of 200 by 100 around the
 * origin. A test changes the widget, calls Fill to collect its quads in a shared vector, then
 * measures them with Area or asks through ExpectPixel which point of the sprite has come to a
 * place. ExpectPixel reads the quads of the last Fill, so a change needs a new Fill first. Where
 * materials or draw calls matter, Frame runs instead and the panel is asked.
 */
#include "KitScreen.h"

namespace Engine {

// Sprites on an atlas of 100 by 100 pixels: "frame" has a border of 10 on each side, 20 on its top.
class PictureTest : public KitScreen {
 protected:
  PictureTest() {
    Texture& texture = Texture::Create("Atlas", Image(100, 100));
    atlas.texture = &texture;
    atlas.sprites["frame"] = &Sprite::Create("frame", texture, {0, 0, 40, 50}, {10, 10, 10, 20});
    atlas.sprites["tile"] = &Sprite::Create("tile", texture, {40, 0, 20, 10});
    widget.SetAtlas(&atlas);
    widget.SetSpriteName("frame");
  }

  const std::vector<Vertex>& Fill() {
    vertices.clear();
    widget.OnFill(vertices);
    return vertices;
  }
  // Of all quads together.
  static float Area(const std::vector<Vertex>& quads) {
    // Goes round the corners of each quad and sums cross products, so a quad wound the other way
    // is taken off the total. The corners (0,0), (0,1), (1,1), (1,0) give 0, 1, 1 and 0, half of
    // which is an area of 1.
    float area = 0;
    for (size_t first = 0; first + 3 < quads.size(); first += 4) {
      for (size_t i = 0; i < 4; i++) {
        Vector3 a = quads[first + i].position, b = quads[first + (i + 1) % 4].position;
        area += (b.x * a.y - a.x * b.y) / 2;  // clockwise counts
      }
    }
    return area;
  }
  // The point of the sprite, in pixels, that lies at a place of the widget. Quads are upright here.
  Vector2 PixelAt(Vector2 place) const {
    for (size_t first = 0; first + 3 < vertices.size(); first += 4) {
      // The first and third corners lie across from each other, which is enough to place an
      // upright quad. If a flip has turned their texture points round, the mix below still gives
      // the right pixel.
      const Vertex &low = vertices[first], &high = vertices[first + 2];
      Vector2 from(low.position), size = Vector2(high.position) - from, share = (place - from) / size;
      // Half open, so that a place on the seam of two quads belongs to one of them. A quad without
      // width or height gives no finite share and is passed over.
      if (share.x >= 0 && share.y >= 0 && share.x < 1 && share.y < 1)
        return glm::mix(low.texture, high.texture, share) * 100.0f;
    }
    return {-1, -1};
  }
  void ExpectPixel(Vector2 place, Vector2 expected) const {
    Vector2 pixel = PixelAt(place);
    EXPECT_LT(glm::distance(pixel, expected), 0.05f)
        << place.x << " " << place.y << " shows " << pixel.x << " " << pixel.y;
  }

  Atlas& atlas = *new Atlas;
  SpriteWidget& widget = AddBox<SpriteWidget>("Picture", {0, 0}, 200, 100);
  std::vector<Vertex> vertices;
};

TEST_F(PictureTest, SlicingStretchesOnlyWhatLiesBetweenTheBorders) {
  widget.SetType(PictureWidget::Type::Sliced);
  Fill();
  EXPECT_FLOAT_EQ(Area(vertices), 200 * 100);
  // Borders keep their size: 5 in from the lower left corner is pixel 5, 5, and 5 in from the
  // upper right one is 40 - 5, 50 - 5.
  ExpectPixel({-95, -45}, {5, 5});
  ExpectPixel({95, 45}, {35, 45});
  ExpectPixel({0, -5}, {20, 20});  // in the middle of what is stretched
  widget.SetFlip(PictureWidget::Flip::Both);
  Fill();
  ExpectPixel({-95, -45}, {35, 45});
  ExpectPixel({95, 45}, {5, 5});
  widget.SetFillCenter(false);
  // The hole is what lies between the borders, 200 - 10 - 10 wide and 100 - 10 - 20 high.
  EXPECT_FLOAT_EQ(Area(Fill()), 200 * 100 - 180 * 70);
  // It gets no smaller than its borders together, 10 + 10 by 10 + 20.
  widget.SetSize(4, 4);
  EXPECT_EQ(Vector2Int(widget.Width(), widget.Height()), Vector2Int(20, 30));
}

TEST_F(PictureTest, SlicingSqueezesNothing) {
  widget.SetType(PictureWidget::Type::Sliced);
  widget.SetSize(200, 40);  // there is room for half of what lies between the borders
  Fill();
  EXPECT_FLOAT_EQ(Area(vertices), 200 * 40);
  // Both halves keep their scale and the middle is left out: this place is 14 above the lower edge
  // and shows pixel 14, the next is 24 below the upper edge and shows 50 - 24. Pixels 15 to 25 are
  // not drawn.
  ExpectPixel({-95, -6}, {5, 14});
  ExpectPixel({-95, -4}, {5, 26});
}

TEST_F(PictureTest, TilesAreCutOffAtTheEnd) {
  widget.SetSpriteName("tile");
  widget.SetType(PictureWidget::Type::Tiled);
  widget.SetSize(50, 25);
  Fill();
  EXPECT_FLOAT_EQ(Area(vertices), 50 * 25);
  // Tiles of 20 by 10 begin at the lower left corner. The second place is 21 from the left, so 1
  // into the second tile; the third is 49 and 24.5 in, so 9 and 4.5 into a tile that is cut at
  // half its width and height.
  ExpectPixel({-24, -12}, {41, 0.5f});
  ExpectPixel({-4, -12}, {41, 0.5f});
  ExpectPixel({24, 12}, {49, 4.5f});
  widget.SetSize(1'000'000, 1'000'000);  // a mistake in a template is no reason to run out of memory
  EXPECT_LE(Fill().size(), 4u * 65 * 65);
}

TEST_F(PictureTest, FillingCoversItsShare) {
  widget.SetType(PictureWidget::Type::Filled);
  widget.SetSize(100, 100);
  using Direction = PictureWidget::FillDirection;
  for (Direction direction : {Direction::Horizontal, Direction::Vertical, Direction::Radial90,
                              Direction::Radial180, Direction::Radial360}) {
    for (bool inverted : {false, true}) {
      SCOPED_TRACE(static_cast<int>(direction) * 10 + inverted);
      widget.SetFillDirection(direction);
      widget.SetFillInverted(inverted);
      float before = 0;
      for (float share : {0.0f, 0.1f, 0.25f, 0.5f, 0.75f, 0.9f, 1.0f}) {
        widget.SetFillAmount(share);
        // The sign is dropped, as only the size of the covered part counts here, whichever way its
        // quads are wound.
        float area = std::fabs(Area(Fill()));
        EXPECT_GE(area, before);
        // Halves and quarters of turns cover exactly as much.
        if (share == 0 || share == 0.5f || share == 1) {
          EXPECT_NEAR(area, share * 10'000, 1);
        }
        before = area;
        // The sprite is 40 wide and the widget 100, which makes 0.4 pixels for a unit at any
        // share. A fill that squeezed the picture into the covered part would fail here.
        for (const Vertex& vertex : vertices)  // the picture itself stands still
          EXPECT_NEAR(vertex.texture.x * 100, (vertex.position.x + 50) * 0.4f, 0.01f);
      }
    }
  }
  // The loops end with Radial360, a quarter of which is what lies up and to the right of the
  // middle.
  widget.SetFillInverted(false);
  widget.SetFillAmount(0.25f);
  Fill();
  for (const Vertex& vertex : vertices)
    EXPECT_TRUE(vertex.position.x >= -0.01f && vertex.position.y >= -0.01f);
}

TEST_F(PictureTest, EffectsTakeAnotherMaterial) {
  atlas.material = &Material::Create("Sprite");
  Frame();
  EXPECT_EQ(widget.GetMaterial(), atlas.material);
  widget.SetEffect(Effect_Highlight);
  EXPECT_NE(widget.GetMaterial(), atlas.material);
  EXPECT_FALSE(widget.Disabled());
  // Gray takes the place of the highlight, and enabling the widget again brings back the plain
  // material, not the highlight.
  widget.SetDisabled(true);
  Frame();
  EXPECT_EQ(CollectDrawItems().at(0).material, atlas.GetEffectMaterial(Effect_Gray));
  widget.SetDisabled(false);
  Frame();
  EXPECT_EQ(CollectDrawItems().at(0).material, atlas.material);
}

TEST_F(PictureTest, WhatTheAtlasLacksShowsNothing) {
  Frame();
  EXPECT_EQ(panel.DrawCallCount(), 1);
  widget.SetSpriteName("other");
  Frame();
  EXPECT_EQ(panel.DrawCallCount(), 0);
  widget.SetSpriteName("tile");
  widget.MakePixelPerfect();
  EXPECT_EQ(Vector2Int(widget.Width(), widget.Height()), Vector2Int(20, 10));
}

TEST_F(PictureTest, WhatWouldBeStretchedIsDrawnFromMorePixels) {
  Texture& large = Texture::Create("Large", Image(200, 100));
  Sprite* tile = atlas.Find("tile");
  // The same picture at three times the size. Its right edge is at 60 of 200 pixels, or 0.3, and
  // that of the small one at 60 of 100, or 0.6, which tells below whose coordinates were used.
  tile->larger = &Sprite::Create("tile", large, {0, 0, 60, 30});
  widget.SetSpriteName("tile");
  auto drawn = [&] {
    Frame();
    return CollectDrawItems().at(0).texture;
  };
  // A tenth more than its own size is still drawn from the small sprite; at 50 instead of 20 the
  // larger one takes over.
  for (const auto& [width, texture] : {std::pair(20, &*tile->texture), {50, &large}, {22, &*tile->texture}}) {
    widget.SetSize(width, width / 2);
    EXPECT_EQ(drawn(), texture) << width;
    EXPECT_FLOAT_EQ(Fill().at(2).texture.x, texture == &large ? 0.3f : 0.6f) << width;
  }
  widget.SetSize(50, 25);
  widget.SetType(PictureWidget::Type::Tiled);
  EXPECT_EQ(drawn(), tile->texture) << "its own size counts there";
  widget.SetType(PictureWidget::Type::Simple);
  widget.MakePixelPerfect();
  EXPECT_EQ(widget.Width(), 20);
}

TEST_F(PictureTest, TexturesComeFromWhereverTheyAre) {
  TextureWidget& picture = AddBox<TextureWidget>("Texture", {0, 0}, 10, 10);
  Texture &own = Texture::Create("Own", Image(30, 20)), &other = Texture::Create("Other", Image(8, 8));
  Material& material = Material::Create("Sprite");
  material.values.textures["mainTexture"] = &other;
  picture.SetMaterial(&material);
  EXPECT_EQ(picture.MainTexture(), &other);
  // The widget's own texture goes before the one in its material, and the pixel perfect size
  // follows it.
  picture.SetTexture(&own);
  EXPECT_EQ(picture.MainTexture(), &own);
  picture.MakePixelPerfect();
  EXPECT_EQ(picture.Width(), 30);
  picture.SetMaterial(nullptr);
  picture.SetTexture(nullptr);
  auto& parts = *new ETC1TextureInfo;
  parts.width = 64;
  parts.height = 32;
  parts.etcMat = &material;
  // With no texture or material of its own, the widget takes both from here. Its size is then the
  // 64 stated above, not the 8 of the texture.
  picture.SetEtc1Info(&parts);
  EXPECT_EQ(picture.GetMaterial(), &material);
  EXPECT_EQ(picture.MainTexture(), &other);
  picture.MakePixelPerfect();
  EXPECT_EQ(picture.Width(), 64);
}

}  // namespace Engine
