/*
 * Runs the content compiler as a program of its own over small sources in a temporary folder, then
 * reads the results with the code that the client uses. Most tests write sources, run the
 * compiler, check its answer and point Resources at the output before loading anything. Pictures,
 * models and sounds are judged by a few colours, directions and pitches rather than byte by byte.
 * Others look at what is made again after a change and at how mistakes are reported. The last test
 * runs no compiler and loads the client's own content instead.
 */
#include <gtest/gtest.h>

#include "demo/ComponentTypes.h"
#include "engine/assets/Bundle.h"
#include "engine/assets/Resources.h"
#include "engine/audio/Audio.h"
#include "engine/base/Clock.h"
#include "engine/base/Files.h"
#include "engine/base/Global.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/draw/Mesh.h"
#include "engine/draw/Texture.h"
#include "engine/kit/SpriteWidget.h"
#include "tests/Content.h"
#include "tests/engine/assets/Compiler.h"

using namespace Engine;
using namespace std::literals;

// One that is as high as an atlas may be leaves no room for one that is as wide.
TEST_F(Compiler, AnAtlasThatIsFullGoesOnWithAnotherTexture) {
  Write("art/shared.svg", "<svg/>");
  auto picture = [](int32_t width, int32_t height, const char* color) {
    return Format(R"(<svg xmlns="http://www.w3.org/2000/svg" width="{0}" height="{1}">
        <rect width="{0}" height="{1}" fill="{2}"/></svg>)",
                  {width, height, color});
  };
  Write("art/Icons/pole.svg", picture(4, 2042, "#FF0000"));
  Write("art/Icons/plank.svg", picture(2042, 4, "#0000FF"));
  auto [told, good] = Run();
  EXPECT_TRUE(good) << told;
  Resources::SetFolder(output);
  Atlas* icons = Resources::Load<Atlas>("Res/Atlas/Icons");
  ASSERT_TRUE(icons);
  auto colorOf = [&](const char* name) {
    const Sprite& sprite = *icons->Find(name);
    // A sprite's area is measured from the bottom of the texture and At counts rows from the top,
    // so the height less Top() is the sprite's highest row.
    return sprite.texture->Pixels().At(static_cast<int32_t>(sprite.area.x),
                                       sprite.texture->height - static_cast<int32_t>(sprite.area.Top()));
  };
  EXPECT_EQ(colorOf("pole"), (Color{1, 0, 0, 1}));
  EXPECT_EQ(colorOf("plank"), (Color{0, 0, 1, 1}));

  SpriteWidget& widget = Object::Create().Add<SpriteWidget>();
  widget.SetAtlas(icons);
  for (const char* name : {"pole", "plank"}) {
    widget.SetSpriteName(name);
    // The sprites of one atlas may lie in different textures, so the widget has to change its
    // texture along with the name.
    EXPECT_EQ(widget.MainTexture(), icons->Find(name)->texture) << name;
  }
}

TEST_F(Compiler, IconsHaveALargerPictureOfTheSameNames) {
  Write("art/shared.svg", "<svg/>");
  // Of these three sizes only the middle one gets a larger picture, three times as wide: 96
  // becomes 288. The small "mark" and the big "scene" have none.
  for (auto [name, side] : {std::pair("mark", 16), {"icon", 96}, {"scene", 300}})
    Write(Format("art/Icons/{0}.svg", {name}),
          Format(R"(<svg xmlns="http://www.w3.org/2000/svg" width="{0}" height="{0}"/>)", {side}));
  // "coin" is a second name for "icon" and must lead to the larger picture as well.
  Write("art/names.txt", "icon = coin\n");
  auto [told, good] = Run();
  EXPECT_TRUE(good) << told;
  Resources::SetFolder(output);
  Atlas* icons = Resources::Load<Atlas>("Res/Atlas/Icons");
  ASSERT_TRUE(icons);
  for (const char* name : {"icon", "coin"}) {
    const Sprite& sprite = *icons->Find(name);
    EXPECT_EQ(sprite.area.width, 96) << name;
    ASSERT_TRUE(sprite.larger) << name;
    EXPECT_EQ(sprite.larger->area.width, 288) << name;
    EXPECT_NE(sprite.larger->texture, sprite.texture) << "which is in memory without it";
  }
  for (const char* name : {"mark", "scene"}) EXPECT_FALSE(icons->Find(name)->larger) << name;
}

TEST_F(Compiler, MakesWhatTheClientReads) {
  Write("art/shared.svg", R"(<svg><style>.red { fill: #FF0000 } .blue { fill: #0000FF }</style></svg>)");
  // data-variants makes a second sprite, "flagBlue", from the same drawing by putting the class
  // blue in place of red. The border has to come along.
  Write("art/Icons/flag.svg",
        R"(<svg xmlns="http://www.w3.org/2000/svg" width="8" height="6" data-border="2 0 2 0"
      data-variants="flagBlue red=blue"><rect class="red" width="8" height="6"/></svg>)");
  // A name alone joins the picture's own atlas; one with a folder goes into the atlas of that
  // folder, here "Other".
  Write("art/names.txt", "# as code calls them\nflagBlue = banner Other/banner\n");
  Write("Res/Sky.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="4" height="4">
      <rect class="blue" width="4" height="4" fill-opacity=".5"/></svg>)");
  // One source makes two sounds: "more" adds Res/Gong beside Res/Bell.
  Write("Res/Bell.sound", "# A bell.\nharp step=0.1 : A4 - C5\nmore Gong -12\n");
  // The compiler does not know this component, and that alone must not make the run fail.
  Write("templates/UI/Start.xml",
        R"(<object><SpriteRenderer sprite="Res/Atlas/Icons/flagBlue"/><Unknown/></object>)");
  // The compiler reads a backslash and a letter here: n becomes a line break and s a space, which
  // would otherwise be hard to see at the end of a line.
  Write("texts/English.txt", "# Greetings\nhello = Hello,\\n{0}!\n\nbye=Bye,\\s\n");
  Write("bundles.txt", "sounds Res/Gong");
  Write("streaming/config.txt", "1;2");
  auto [told, good] = Run();
  EXPECT_TRUE(good) << told;

  LogCapture log;  // this program does not know the component either
  Resources::SetFolder(output);
  Atlas* icons = Resources::Load<Atlas>("Res/Atlas/Icons");
  ASSERT_TRUE(icons);
  const Sprite* blue = icons->Find("flagBlue");
  EXPECT_EQ(blue->border, Vector4(2, 0, 2, 0));
  EXPECT_EQ(blue->area.width, 8);
  const Image& atlas = icons->texture->Pixels();
  int32_t x = static_cast<int32_t>(blue->area.x), y = atlas.height - static_cast<int32_t>(blue->area.Top());
  EXPECT_EQ(atlas.At(x, y), (Color{0, 0, 1, 1}));
  // This pixel lies just outside the sprite, so its edge colour must be repeated around it.
  EXPECT_EQ(atlas.At(x - 1, y - 1), (Color{0, 0, 1, 1})) << "filtering at its edge finds its own colour";
  EXPECT_EQ(icons->Find("banner")->area.x, blue->area.x);
  EXPECT_TRUE(Resources::Load<Atlas>("Res/Prefabs/Atlas/Other")->Find("banner"));
  EXPECT_EQ(Resources::Load<TextAsset>("Res/Atlas/Index")->Text(),
            R"({"atlas":[{"atlasName":"Icons","spriteNames":["flag","flagBlue","banner"]},)"
            R"({"atlasName":"Other","spriteNames":["banner"]}]})");
  // Half of 255 is 127.5, which is rounded to 128.
  EXPECT_EQ(Resources::Load<Texture>("Res/Sky")->Pixels().At(1, 1), Color::FromBytes(0, 0, 255, 128));
  EXPECT_EQ(Resources::Load<Template>("Res/Templates/UI/Start.template")->path, "Res/Templates/UI/Start");
  EXPECT_TRUE(Resources::Exists("Res/Prefabs/UI/Start.prefab"));
  // The number of languages, the name, the number of texts, then keys and texts, each string after
  // its length in four bytes, lowest first. \13 is octal for 11: "Hello," has 6 bytes, the line
  // break 1 and "{0}!" 4. The sv ending keeps the zeros, at which a plain string would stop.
  EXPECT_EQ(Resources::Load<TextAsset>("Res/Texts/English")->Text(),
            "\1\0\0\0\7\0\0\0English\2\0\0\0"
            "\5\0\0\0hello\13\0\0\0Hello,\n{0}!\3\0\0\0bye\5\0\0\0Bye, "sv);

  auto text = [&](const char* name) {
    return std::string(AsText(ReadFile(output / "streaming" / name).value()));
  };
  EXPECT_EQ(text("config.txt"), "1;2");
  EXPECT_NE(text("Resconfig.txt").find("Res/Bell\n"), std::string::npos);
  // What goes into a bundle is left out of this list and stands in the catalogue, under its name
  // in small letters with its file ending.
  EXPECT_EQ(text("Resconfig.txt").find("Res/Gong"), std::string::npos);
  Json catalogue = Json::Parse(text("bundles/catalogue.json"));
  EXPECT_EQ(catalogue["Names"]["res/gong.ogg"]["bundle"].AsText(), "sounds");
  EXPECT_EQ(catalogue["Datas"]["sounds"]["hash"].AsText(), Bundle::HashOf(AsBytes(text("bundles/sounds"))));
  // Without its bundle the sound cannot be found; opening the bundle below is what brings it in.
  EXPECT_FALSE(Resources::Exists("Res/Gong"));
  Bundle sounds(ReadFile(output / "streaming/bundles/sounds").value(), "sounds");
  EXPECT_TRUE(Resources::Exists("Res/Gong"));
}

TEST_F(Compiler, CarvesModelsThatShowTheirOutside) {
  Write("art/shared.svg", R"(<svg><style>.red-dark { fill: #800000 }</style></svg>)");
  // Place and size: the place gives the middle in x and z but the bottom in y, so both shapes
  // stand on y = 1 and, being 1 high, share the middle (5, 1.5, 2).
  Write("Res/Piece.model", "box red-dark 5 1 2 2 1 4 turn=30\nball red-dark 5 1 2 1 1 1 sides=6\n");
  Write("Res/Stage.xml", R"(<object><MeshRenderer mesh="Res/Piece"/></object>)");
  auto [told, good] = Run();
  ASSERT_TRUE(good) << told;
  Resources::SetFolder(output);
  Mesh* piece = Resources::Load<Mesh>("Res/Piece");
  ASSERT_TRUE(piece);
  const std::vector<Vertex>& corners = piece->vertices;
  EXPECT_EQ(corners[0].color, Color::FromBytes(128, 0, 0));
  EXPECT_NEAR(piece->MeasureBounds().center.z, 2, 1e-3);
  EXPECT_NEAR(piece->MeasureBounds().Minimum().y, 1, 1e-3);
  for (size_t i = 0; i < piece->triangles.size(); i += 3) {
    const Vector3 a = corners[piece->triangles[i]].position, b = corners[piece->triangles[i + 1]].position,
                  c = corners[piece->triangles[i + 2]].position;
    // The cross product is the side that the order of corners makes the front. It must point away
    // from the common middle, which holds for both shapes because they are convex. The stored
    // normal has to agree with it.
    EXPECT_GT(glm::dot(glm::cross(b - a, c - a), a - Vector3(5, 1.5f, 2)), 0) << "triangle " << i / 3;
    EXPECT_GT(glm::dot(glm::cross(b - a, c - a), piece->normals[piece->triangles[i]]), 0);
  }
}

// Two parts of a second each, one of them twice: a low tone, then two high ones; the second is the chord's.
TEST_F(Compiler, PlaysMusicInTuneAndTime) {
  // A step of 2 beats of 0.5 seconds makes a note of one second. In the part High the 0 picks the
  // chord's bass, the A of F/A, placed at A4.
  Write("Res/Song.sound",
        "loudness -20\nbeat 0.5\npart Low\nflute step=2 : A3\n"
        "part High\nchords 2 : F/A\nflute step=2 bass=A4 : 0\nplay Low High High\nloop\n");
  auto [told, good] = Run();
  ASSERT_TRUE(good) << told;
  std::vector<int16_t> song = AudioClip::Decode(*ReadFile(output / "Res/Song.ogg"));
  // Three seconds of 48000 samples for each of two channels.
  ASSERT_EQ(song.size(), 3 * 48000 * 2u);
  auto pitch = [&](double start) {  // how often it rises through zero in half a second
    int count = 0;
    size_t first = static_cast<size_t>(start * 48000);
    // Samples alternate between the channels, so 2 * i stays on the first one. The count for half
    // a second is doubled to give hertz.
    for (size_t i = first; i < first + 24000; i++) count += song[2 * i] < 0 && song[2 * i + 2] >= 0;
    return count * 2;
  };
  // Each measurement starts 0.3 into its second and ends at 0.8, clear of the joins between notes.
  EXPECT_NEAR(pitch(0.3), 220, 6);
  EXPECT_NEAR(pitch(1.3), 440, 8);
  EXPECT_NEAR(pitch(2.3), 440, 8);
  double power = 0;
  for (int16_t sample : song) power += sample / 32768.0 * sample / 32768.0;
  // Of tones between 200 and 500 hertz the ear's weights change little.
  EXPECT_NEAR(-0.691 + 10 * std::log10(2 * power / static_cast<double>(song.size())), -20, 1.5);
}

TEST_F(Compiler, PaintsFiguresOfParts) {
  Write("art/shared.svg",
        R"(<svg><style>.red-dark { fill: #800000 } .sky-dark { fill: #000080 }</style></svg>)");
  // He looks at us: his left is at our right. Paint lies on what stands before it only.
  Write("Res/Models/Parts/head.model",
        "# A face.\nball skin-dark 0 0 0 1 1 1\ndab red-dark 0.3 0.3 0.5 0.4 0.4 0.4\n");
  // skin=sky turns the head's skin-dark into sky-dark. The "at" line moves only what follows it:
  // the head stays on the ground and the box stands on top of it, from 1 to 1.4.
  Write("Res/Man.model", "use head skin=sky\nat 0 1 0\nbox sky-dark 0 0 0 1 0.4 1\n");
  Write("Res/Man.svg",
        R"(<svg data-figure="Res/Man" data-middle="0.7" data-unit="50" width="80" height="80"/>)");
  auto [told, good] = Run();
  ASSERT_TRUE(good) << told;
  Resources::SetFolder(output);
  const Image& man = Resources::Load<Texture>("Res/Man")->Pixels();
  auto colorAt = [&](float x, float y) {
    // Pixel 40 is the middle, at height 0.7, and a unit is 50 pixels. x is subtracted because the
    // figure faces us: (0.3, 0.5) is read at pixel (25, 50).
    Color color = man.At(static_cast<int32_t>(40 - 50 * x), static_cast<int32_t>(40 - 50 * (y - 0.7f)));
    // Shading changes how bright a part is, so red and blue are told apart by their ratio.
    return color.a == 0 ? "none" : color.r > 2 * color.b ? "red" : color.b > 2 * color.r ? "blue" : "mixed";
  };
  // The dab is centred here on the front of the head; the same spot on the other side stays blue.
  EXPECT_STREQ(colorAt(0.3f, 0.5f), "red");
  EXPECT_STREQ(colorAt(-0.3f, 0.5f), "blue");
  EXPECT_STREQ(colorAt(0.3f, 1.2f), "blue");
  EXPECT_STREQ(colorAt(0.7f, 0.5f), "none");
}

TEST_F(Compiler, DrawsFlagsFromTheirLayers) {
  Write("art/shared.svg", "<svg><style>.hollow, .shine, .shade { fill: none }</style></svg>");
  // Rows share the height by weight, so white is three times as high as red. The box comes later
  // and lies over both.
  Write("art/Flags.txt", "# Two stripes and a box.\nXY  rows red white*3; box blue 0 0 60 40\n");
  auto [told, good] = Run();
  ASSERT_TRUE(good) << told;
  Resources::SetFolder(output);
  const Sprite* flag = Resources::Load<Atlas>("Res/Atlas/Flags")->Find("XY");
  ASSERT_TRUE(flag);
  auto colorAt = [&](float x, float y) {
    const Image& atlas = flag->texture->Pixels();
    return atlas.At(static_cast<int32_t>(flag->area.x + x),
                    atlas.height - static_cast<int32_t>(flag->area.y + flag->area.height - y));
  };
  // x = 90 is to the right of the box, which ends at 60: there 16 falls into the red row and 30
  // into the white one. (30, 30) is inside the box.
  EXPECT_GT(colorAt(90, 16).r, 2 * colorAt(90, 16).b);
  EXPECT_GT(colorAt(90, 30).b, 0.8f);
  EXPECT_GT(colorAt(30, 30).b, 2 * colorAt(30, 30).r);

  Write("art/Flags.txt", "\nXY  rows pink");
  EXPECT_NE(Run().first.find("content/art/Flags.txt:2: \"pink\""), std::string::npos);
}

TEST_F(Compiler, MakesOnlyWhatHasChanged) {
  Write("Res/Words.txt", "old");
  Write("Res/Bell.sound", "wood : A4");
  Run();
  auto before = std::filesystem::last_write_time(output / "Res/Bell.ogg");
  // Nothing has changed since the first run, so the compiler makes nothing and says nothing.
  EXPECT_EQ(Run().first, "");
  Write("Res/Words.txt", "new");
  EXPECT_EQ(Run().first, "Content: made 1 of 2 files\n");
  EXPECT_EQ(AsText(ReadFile(output / "Res/Words.txt").value()), "new");
  // An unchanged time shows that the bell was not made again along with the words.
  EXPECT_EQ(std::filesystem::last_write_time(output / "Res/Bell.ogg"), before);
  std::filesystem::remove(folder.path / "content/Res/Bell.sound");
  Run();
  // Output whose source is gone must go too, or the client would still find it.
  EXPECT_FALSE(std::filesystem::exists(output / "Res/Bell.ogg"));
}

TEST_F(Compiler, TellsEveryMistakeByFileAndLine) {
  struct Case {
    const char *file, *text, *mistake;
  };
  const std::vector<Case> inTheSources{
      {"Res/A.xml", "<object>\n<object>\n</object>", "Res/A.xml:3: "},
      {"Res/B.svg", "<svg width='4' height='4'>\n<rect></svg>", "Res/B.svg:2: "},
      {"art/names.txt", "\nnone = other", "art/names.txt:2: there is no picture \"none\""},
      {"Res/C.sound", "harp : A4\nharp : H4", "Res/C.sound:2: \"H4\" is no note"},
      {"Res/D.sound", "harp step=1e9 : A4", "Res/D.sound:1: "},
      {"Res/E.sound", "part Song\nharp : A4\nplay Song Other", "Res/E.sound:3: there is no part \"Other\""},
      {"Res/C.land", "~ sea region=lake\nx rock region=swamp\n\n@", "Res/C.land:2: \"swamp\" is no region"},
      {"Res/D.model", "\nbox red-dark 0 0 0 1 1 1 size=2", "Res/D.model:2: "},
      {"texts/E.txt", "a = {\n", "texts/E.txt:1: "},
      {"texts/F.txt", "a = 1\n\na = 2", "texts/F.txt:3: \"a\" stands in line 1 too"},
  };
  // These are well-formed and fail only when they are read as the client would read them, with its
  // components and assets, so they get runs of their own.
  const std::vector<Case> asTheClientReadsThem{
      {"Res/A.xml", "<object>\n<SpriteRenderer\nsprit=''/></object>", "Res/A.xml:3: SpriteRenderer.sprit: "},
      {"Res/B.xml", "<object>\n<SpriteRenderer sprite='Res/None'/></object>",
       "Res/B.xml:2: SpriteRenderer.sprite: "},
  };
  for (const auto& cases : {inTheSources, asTheClientReadsThem}) {
    // The sources of the other list must not add their messages to this one.
    std::filesystem::remove_all(folder.path / "content");
    for (const Case& wrong : cases) Write(wrong.file, wrong.text);
    // The second run changes nothing and must fail again: a source that failed may not count as
    // already made.
    for (const char* time : {"first", "again, until it is mended"}) {
      auto [told, good] = Run();
      EXPECT_FALSE(good) << time;
      for (const Case& wrong : cases)
        EXPECT_NE(told.find(std::string("content/") + wrong.mistake), told.npos) << time << ": " << told;
    }
  }
}

TEST_F(Compiler, ReadsAllOfTheClientsContent) {
  Time().UseManual();
  HotFix_Project::RegisterDemoTypes();
  LogCapture log;
  // Registering again while the log is captured makes any complaint about types that are already
  // known fail the test below.
  HotFix_Project::RegisterDemoTypes();
  Resources::SetFolder(CONTENT);
  for (const char* kind :
       {"template", "image", "atlas", "material", "shader", "mesh", "animations", "scene", "audio"})
    for (const std::string& path : Resources::PathsOfKind(kind)) EXPECT_TRUE(Resources::LoadAny(path));
  // Loading may succeed and still log something, such as an unknown field, so each line counts as
  // a failure of its own.
  for (const LogCapture::Line& line : log.lines) ADD_FAILURE() << line.text;
}
