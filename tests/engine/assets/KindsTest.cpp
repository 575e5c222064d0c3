/*
 * Writes small files of several kinds into a folder of its own, loads them by name and compares
 * the objects that come out with the bytes that went in. Entries are added first, then Use()
 * writes the catalogue and points Resources at the folder, and the loads come after that. The last
 * test runs through a table of faulty files, each of which must give no asset and one line in the
 * log.
 */
#include <gtest/gtest.h>

#include "engine/assets/DataAsset.h"
#include "engine/assets/Resources.h"
#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/draw/Material.h"
#include "engine/draw/Mesh.h"
#include "engine/draw/Texture.h"
#include "tests/engine/assets/ContentFolder.h"

using namespace Engine;

namespace {

class Prices : public DataAsset {
 public:
  std::vector<int32_t> prices;
  void Read(const Json& data) override {
    for (const Json& price : data["prices"].Items()) prices.push_back(price.AsInt());
  }
};

class Kinds : public testing::Test {
 protected:
  // This body runs before the members are destroyed, so the folder is still on the disk while the
  // globals are reset.
  ~Kinds() override { ResetGlobals(); }

  static std::string Png(int32_t width, int32_t height) {
    std::vector<uint8_t> file = Image(width, height, {1, 0, 0, 0.5f}).EncodePng();
    return {file.begin(), file.end()};
  }

  ContentFolder content;
};

}  // namespace

TEST_F(Kinds, PicturesAreTexturesAndSprites) {
  // An atlas is text, an empty line, then the bytes of the picture. Of the numbers after "gold", 2
  // 1 3 2 come back as the area and the final 0.5 0 as the pivot.
  content.Add("image", "Sea", Png(8, 4))
      .Add("atlas", "Icons", "gold 2 1 3 2 1 1 1 1 0.5 0\n\n" + Png(8, 4))
      .Use();
  Texture* sea = Resources::Load<Texture>("Sea");
  ASSERT_TRUE(sea);
  EXPECT_EQ(sea->width, 8);
  EXPECT_EQ(Resources::Load<Sprite>("Sea")->texture, sea);
  Atlas* icons = Resources::Load<Atlas>("Icons");
  ASSERT_TRUE(icons);
  Sprite* gold = icons->Find("gold");
  EXPECT_EQ(gold->area, (Rect{2, 1, 3, 2}));
  EXPECT_EQ(gold->pivot, Vector2(0.5f, 0));
  EXPECT_EQ(gold->texture, icons->texture);
  EXPECT_EQ(icons->Find("silver"), nullptr);
}

TEST_F(Kinds, MaterialsMeshesAndDataAreTexts) {
  // The "type" in the data file picks the class by this name, so it has to be registered before
  // the load.
  RegisterDataAsset<Prices>("Prices");
  content.Add("image", "Sea", Png(1, 1));
  content.Add("material", "Water", R"(
    <material shader="Add" queue="2000" keywords="FOG">
      <color name="color" value="#FF000080"/><float name="cutoff" value="0.5"/>
      <texture name="mainTexture" value="Sea"/>
    </material>)");
  content.Add("mesh", "Roof",
              "v 0 0 1\nv 1 0 1 1 0 0\nv 1 1 1\nv 0 1 1\nvt 0 0\nvt 1 1\nf 1/1 2/2 3/2 4/1\nf -4 -3 -2\n");
  content.Add("data", "Shop", R"({"type": "Prices", "prices": [3, 5]})");
  content.Use();
  Material* water = Resources::Load<Material>("Water");
  ASSERT_TRUE(water);
  EXPECT_EQ(water->shader, "Add");
  EXPECT_EQ(water->queue, 2000);
  EXPECT_TRUE(water->HasKeyword("FOG"));
  EXPECT_EQ(water->values.GetColor("color"), Color::FromBytes(255, 0, 0, 128));
  EXPECT_EQ(water->values.textures.Get("mainTexture"), Resources::Load<Texture>("Sea"));
  Mesh* roof = Resources::Load<Mesh>("Roof");
  ASSERT_TRUE(roof);
  // The face with texture corners gives four vertices, and -4 -3 -2 counts back to the first three
  // positions, which have no texture corner here and so give three more: 4 + 3 = 7.
  EXPECT_EQ(roof->vertices.size(), 7) << "corners are shared within their kind";
  // Four corners make two triangles and three make one: 3 * 3 = 9 indices.
  EXPECT_EQ(roof->triangles.size(), 9);
  // The file says 1: z changes its sign on the way in.
  EXPECT_EQ(roof->vertices[0].position.z, -1);
  EXPECT_EQ(roof->vertices[1].color, (Color{1, 0, 0, 1}));
  EXPECT_EQ(Resources::Load<Prices>("Shop")->prices, (std::vector<int32_t>{3, 5}));
}

TEST_F(Kinds, BrokenFilesGiveOneLineAndNothingElse) {
  struct Case {
    const char* kind;
    std::string bytes;
    const char* mistake;
  };
  const std::vector<Case> cases{
      {"image", Png(8, 8).substr(0, 40), "image is broken"},
      {"image", "GIF89a", "neither PNG nor JPEG"},
      {"atlas", Png(2, 2), "the picture is missing"},
      {"atlas", "gold 0 0 9 9 0 0 0 0 0 0\n\n" + Png(8, 8), "lies beside the picture"},
      {"atlas", "gold 0 0 nan 1 0 0 0 0 0 0\n\n" + Png(8, 8), "lies beside the picture"},
      {"material", "<material><size/></material>", "<size> is no value"},
      {"mesh", "v 1 2", "a number is missing"},
      {"mesh", "v 1 2 3\nf 1 1 2000000000", "a corner 2000000000 that is not there"},
      {"shader", "blend: never", "never"},
      {"renderTexture", "<renderTexture width='9999999' height='2'/>", "between 1 and 4096"},
      {"data", R"({"type": "Unknown"})", "unknown type"},
      {"data", "{", ""},
      {"novelty", "", "unknown kind"},
  };
  for (size_t i = 0; i < cases.size(); i++)
    content.Add(cases[i].kind, "case" + std::to_string(i), cases[i].bytes);
  content.Use();
  for (size_t i = 0; i < cases.size(); i++) {
    // A capture for each case, so that the count of one belongs to this file alone.
    LogCapture log;
    EXPECT_FALSE(Resources::LoadAny("case" + std::to_string(i)));
    EXPECT_EQ(log.lines.size(), 1);
    EXPECT_TRUE(log.Contains(cases[i].mistake)) << cases[i].mistake << ", not " << log.lines[0].text;
  }
}
