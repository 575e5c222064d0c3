/*
 * Checks how sprites are found by name and how long their atlases stay loaded. The fixture builds
 * tiny atlases in memory, names them in an index and leaves one indexed atlas without content.
 * Wrappers ask the index for an atlas, load it and put it on their widget, and the atlas is
 * dropped some time after the last wrapper lets go. Further tests cover a picture that loads
 * behind a text, sprite packs on an object and the vertices of the star chart.
 */
#include "engine/draw/Image.h"
#include "engine/kit/Label.h"
#include "tests/Screen.h"
#include "tests/framework/Root.h"
#include "ui/widgets/SpritePacks.h"
#include "ui/widgets/UIAtlasSpriteWrapper.h"
#include "ui/widgets/UIStarSprite.h"
#include "ui/widgets/UITextureComponent.h"

namespace HotFix_Project {

using namespace Engine;

class AtlasTest : public ::Frame::Root {
 protected:
  AtlasTest() {
    const std::vector<uint8_t> file = Image(4, 4, {1, 0, 0, 1}).EncodePng();
    const std::string png(file.begin(), file.end());
    // An atlas is a list of sprites, one on each line, then an empty line and the bytes of its
    // image. The place already ends its line, so the extra line break makes the empty one.
    content.Add("atlas", "Res/Prefabs/Atlas/CommonAtlas", "gem" + place + "frame" + place + "\n" + png)
        .Add("atlas", "Res/Prefabs/Atlas/Icon03Atlas", "gem" + place + "\n" + png)
        .Add("atlas", "Res/Prefabs/Atlas/Item1Atlas",
             "gem" + place + "sword" + place + "bow" + place + "\n" + png)
        .Add("image", "Heroes/Ann", png)
        .Use();
    // Item2Atlas is left out on purpose: the index knows its shield, but there is nothing to load.
    ResourcesManager::AddOriginalResReference({"Res/Prefabs/Atlas/CommonAtlas",
                                               "Res/Prefabs/Atlas/Icon03Atlas",
                                               "Res/Prefabs/Atlas/Item1Atlas", "Heroes/Ann"});
    // None of these holds an entry. They must neither throw nor keep the good index after them
    // from being read.
    for (const char* broken : {"", "{", "[]", "{}", R"({"atlas":[]})", R"({"atlas":7})"})
      Index().InitAtlasInfo(broken);
    // Item1Atlas comes twice, and the sprites of both entries count. The gem is in three atlases,
    // so the search has to choose.
    Index().InitAtlasInfo(R"({"atlas":[
        {"atlasName":"CommonAtlas","spriteNames":["frame","gem"]},
        {"atlasName":"Item1Atlas","spriteNames":["gem","sword"]},
        {"atlasName":"Icon03Atlas","spriteNames":["gem"]},
        {"atlasName":"Item2Atlas","spriteNames":["shield"]},
        {"atlasName":"Item1Atlas","spriteNames":["bow"]}]})");
  }
  static UIAtlasSpriteInfoManager& Index() { return UIAtlasSpriteInfoManager::Instance(); }

  // Set before the body of the constructor runs, which already uses it.
  const std::string place = " 0 0 4 4 0 0 0 0 0.5 0.5\n";
  SpriteWidget& widget = Object::Create("Icon").Add<SpriteWidget>();
};

TEST_F(AtlasTest, IndexTellsWhichAtlasHasASprite) {
  struct Case {
    const char* sprite;
    AtlasNames atlases;
    std::string found;
  };
  const AtlasNames items = UIAtlasConst::ITEM_QUERY_ATLAS;
  // For items the gem comes from Icon03Atlas, although the index names Item1Atlas first. Without a
  // list of atlases the whole index is searched, and a sprite outside the given list isn't found.
  for (const Case& test : {Case{"gem", items, "Icon03Atlas"}, Case{"bow", items, "Item1Atlas"},
                           Case{"sword", items, "Item1Atlas"}, Case{"frame", items, ""},
                           Case{"gem", {}, "CommonAtlas"}, Case{"none", {}, ""}})
    EXPECT_EQ(Index().GetUIAtlasBySpriteName(test.sprite, test.atlases), test.found) << test.sprite;
}

TEST_F(AtlasTest, WrapperHoldsTheAtlasThatItShowsFrom) {
  Atlas& own = *new Atlas;
  widget.SetAtlas(&own);
  UIAtlasSpriteWrapper icon(&widget, UIAtlasConst::ITEM_QUERY_ATLAS);
  icon.SetSpriteName("sword");
  // Kept to tell the atlases apart: sword and bow share this one, while the gem has to bring
  // another.
  Ref<Atlas> items = widget.GetAtlas();
  ASSERT_TRUE(items);
  EXPECT_EQ(widget.GetSprite()->name, "sword");
  icon.SetSpriteName("bow");
  EXPECT_EQ(widget.GetAtlas(), items);
  icon.SetSpriteName("gem");
  EXPECT_NE(widget.GetAtlas(), items);
  EXPECT_EQ(widget.GetSprite()->name, "gem");

  for (const char* unknown : {"frame", "shield", ""}) {  // not for items; its atlas is missing; no name
    icon.SetSpriteName(unknown);
    EXPECT_EQ(icon.SpriteName(), "") << unknown;
  }
  icon.Dispose();
  // Disposing gives the widget back the atlas that it had before the wrapper.
  EXPECT_EQ(widget.GetAtlas(), &own);
  icon.SetSpriteName("sword");
  EXPECT_EQ(widget.GetAtlas(), items) << "it can be used again";
}

TEST_F(AtlasTest, AtlasOfManyIconsGoesWithTheLastOne) {
  const std::vector<uint8_t> png = Image(4, 4, {1, 0, 0, 1}).EncodePng();
  const std::string text = "shield" + place + "\n" + std::string(png.begin(), png.end());
  AddBundle("items", {}, {{"atlas", "Res/Prefabs/Atlas/Item2Atlas.prefab", {text.begin(), text.end()}}});
  UsePackage({"items"});
  std::vector<std::unique_ptr<UIAtlasSpriteWrapper>> icons;
  for (int32_t i = 0; i < 3; i++) {
    // Only the wrapper is kept here. The widgets live on to the end, so it is the wrappers that
    // decide about the atlas.
    icons.push_back(std::make_unique<UIAtlasSpriteWrapper>(&Object::Create("Icon").Add<SpriteWidget>()));
    icons.back()->SetSpriteName("shield");
  }
  Ref<Atlas> atlas = icons[0]->Sprite()->GetAtlas();
  ASSERT_TRUE(atlas);
  // Destroys two of the three wrappers. After the same wait as below the atlas must still be
  // there, because one is left.
  icons.resize(1);
  Pass(300);
  EXPECT_TRUE(atlas);
  icons.clear();
  Pass(300);
  EXPECT_FALSE(atlas);
}

TEST_F(AtlasTest, PictureOfAFolderLoadsBehindAText) {
  auto& texture = Object::Create("Portrait").Add<TextureWidget>();
  auto& label = Object::Create("Loading").Add<Label>();
  UITextureComponent portrait(&texture, &label);
  EXPECT_FALSE(label.object.IsActive());
  portrait.LoadTexture("Heroes", "Ann");
  EXPECT_TRUE(label.object.IsActive());
  Pass(1);
  EXPECT_FALSE(label.object.IsActive());
  EXPECT_EQ(texture.MainTexture()->path, "Heroes/Ann");
  // The picture is already there, so the text doesn't come up even for a moment.
  portrait.LoadTexture("Heroes", "Ann");
  EXPECT_FALSE(label.object.IsActive()) << "it is loaded again";
  portrait.Reset();
  EXPECT_EQ(texture.MainTexture(), nullptr);
}

TEST_F(AtlasTest, PacksFindTheirSpritesByName) {
  Object& object = Object::Create("Pack");
  Material& grass = Material::Create("Sprite");
  auto& group = object.Add<UISpriteGroup>();
  group.mat = &grass;
  group.sprites = {&Sprite::Create("tree", Texture::White(), {0, 0, 1, 1})};
  // A group without a material: its sprite belongs to the pack, but asking for its material gives
  // null.
  object.Add<UISpriteGroup>().sprites = {&Sprite::Create("rock", Texture::White(), {0, 0, 1, 1})};
  auto& pack = object.Add<UISpritePackComponent>();
  EXPECT_EQ(pack.GetSprite("tree"), group.sprites[0]);
  EXPECT_EQ(pack.GetMat("tree"), &grass);
  EXPECT_EQ(pack.GetMat("rock"), nullptr);
  EXPECT_EQ(pack.GetSprite(""), nullptr);

  auto& info = object.Add<SingleSpriteInfo>();
  info.path = "wood/tree";
  info.pos = {1, 2, 3};
  info.scale = Vector3(2);
  auto& advanced = object.Add<UIAdvancedSpritePackComponent>();
  ASSERT_EQ(advanced.GetSprite("wood/tree"), &info);
  // The info itself names no material. It comes from the group that has "tree", the last part of
  // the path.
  EXPECT_EQ(advanced.GetSpriteMat("wood/tree"), &grass);
  // The test never sets the matrix, so the pack has to work it out from place and scale. The scale
  // leaves the origin alone, which therefore lands on the place itself.
  EXPECT_EQ(TransformPoint(info.matrix, Vector3(0)), info.pos);
  EXPECT_EQ(advanced.GetSprite("wood"), nullptr);
}

TEST_F(TestScreen, StarsHaveAPointForEachValue) {
  Atlas& atlas = *new Atlas;
  atlas.sprites.Set("chart", &Sprite::Create(Texture::White()));
  auto& star = Add<UIStarSprite>("Star");
  star.SetAtlas(&atlas);
  star.SetSpriteName("chart");
  star.SetSize(200, 200);
  auto fill = [&](std::vector<float> values, int32_t points) {
    star.SetPointsCount(points);
    star.SetNormalizedValue(std::move(values));
    std::vector<Vertex> vertices;
    star.OnFill(vertices);
    return vertices;
  };
  // Two points make no area, and three values are too few for five points. Both draw nothing.
  EXPECT_TRUE(fill({1, 1}, 2).empty());
  EXPECT_TRUE(fill({1, 1, 1}, 5).empty());

  // Half the size of 200 is the full reach, 100. The second point lies 72 degrees clockwise at 50,
  // which is (47.55, 15.45), and the 7 is cut to 1.
  std::vector<Vertex> pentagon = fill({1, 0.5f, 1, 1, 7}, 5);
  // Three quads that each begin in the middle. A pentagon needs five triangles, so the last quad
  // has one to spare.
  ASSERT_EQ(pentagon.size(), 12u);
  EXPECT_LT(distance(pentagon[0].position, Vector3(0)), 1e-4f);
  EXPECT_LT(distance(pentagon[1].position, Vector3(0, 100, 0)), 1e-4f) << "the first one is at the top";
  EXPECT_LT(distance(pentagon[2].position, Vector3(47.55f, 15.45f, 0)), 0.01f) << "half as far, to the right";
  EXPECT_NEAR(length(pentagon[9].position), 100, 1e-3f) << "none reaches further than the edge";
  EXPECT_LT(distance(pentagon[10].position, pentagon[1].position), 1e-4f) << "it is closed";

  std::vector<Vertex> hexagon = fill(std::vector<float>(6, 1), 6);
  ASSERT_EQ(hexagon.size(), 12u);
  // Vertices 1 and 10 are the first and the last point, which lie at the same height on either
  // side of the top.
  EXPECT_NEAR(hexagon[1].position.y, hexagon[10].position.y, 1e-4f) << "its upper edge is level";
  EXPECT_GT(hexagon[1].position.x, hexagon[10].position.x);
}

}  // namespace HotFix_Project
