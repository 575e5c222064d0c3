/*
 * Draws small scenes and compares pixels with values worked out by hand, then compares ways of
 * drawing with each other. The earlier tests mostly go through At, which runs a frame and reads
 * back a pixel of the screen. Later ones have painters of their own: one that draws quickly, and
 * may keep what it drew before, is held against a fresh one or against DrawScene. Random scenes
 * come from fixed seeds, so a failing frame can be found again. Painters need a graphics context,
 * which a first TakePicture brings.
 */
#include <GLES3/gl3.h>

#include <cstdlib>
#include <glm/gtc/matrix_transform.hpp>
#include <random>

#include "engine/assets/Resources.h"
#include "engine/base/Log.h"
#include "engine/draw/Lighting.h"
#include "engine/draw/Look.h"
#include "engine/draw/Painter.h"
#include "engine/draw/ReadyPixels.h"
#include "engine/draw/SceneText.h"
#include "engine/draw/Shader.h"
#include "engine/draw/StillPart.h"
#include "tests/Content.h"
#include "tests/Pictures.h"
#include "tests/engine/draw/Picture.h"

using namespace Engine;

namespace {

int RedOf(const std::string& pixel) { return std::stoi(pixel.substr(0, 2), nullptr, 16); }

}  // namespace

TEST_F(Picture, ShadersMixColoursInTheirWays) {
  // The shape's red is 0.6 and its alpha is 1. The last case expects the same as an alpha of 0.6,
  // so the red channel is what counts as alpha.
  Texture& shape = Texture::Create("Alpha", Image(1, 1, {0.6f, 0, 0, 1}));
  struct Case {
    const char* shader;
    Color color;
    std::function<void(PropertyBlock&)> set;
    const char* expected;
  };
  // Each colour is laid over blue. Sprite with alpha 0.6 gives 0.6 * 255 = 153 (99) of red and
  // leaves 0.4 * 255 = 102 (66) of blue; Add keeps the blue whole; Multiply leaves 0.6 of it.
  // Solid ignores alpha, and Cutout drops a pixel of 0.4. Grey turns green into its brightness,
  // 0.587 * 255 = 150 (96).
  const Case cases[] = {
      {"Sprite", {1, 0, 0, 0.6f}, [](PropertyBlock&) {}, "990066"},
      {"Add", {1, 0, 0, 0.6f}, [](PropertyBlock&) {}, "9900FF"},
      {"Multiply", {0, 1, 0.6f, 1}, [](PropertyBlock&) {}, "000099"},
      {"Solid", {1, 0, 0, 0.5f}, [](PropertyBlock&) {}, "FF0000"},
      {"Cutout", {1, 0, 0, 0.4f}, [](PropertyBlock&) {}, "0000FF"},
      {"Sprite", white, [](PropertyBlock& values) { values.SetColor("color", green); }, "00FF00"},
      {"Sprite", green, [](PropertyBlock& values) { values.floats.Set("grey", 1); }, "969696"},
      {"Sprite", red, [&](PropertyBlock& values) { values.textures.Set("alphaTexture", &shape); }, "990066"},
  };
  AddQuad({0, 0, 5}, 60, blue);
  for (const Case& one : cases) {
    MeshRenderer& quad = AddQuad({0, 0, 0}, 20, one.color, one.shader);
    one.set(quad.SharedMaterial()->values);
    EXPECT_EQ(At(0, 0), one.expected) << one.shader;
    EXPECT_EQ(At(15, 0), "0000FF");
    // Or the next case would be mixed with this quad instead of the blue one.
    Destroy(&quad.object);
  }
}

TEST_F(Picture, EdgesOfTransparentPicturesStayClean) {
  // What is not seen is black, and must not show where the edge is smoothed.
  Image image(4, 4);
  image.Set(1, 1, white);
  image.Set(2, 1, white);
  image.Set(1, 2, white);
  image.Set(2, 2, white);
  SpriteRenderer& sprite = Object::Create().Add<SpriteRenderer>();
  sprite.sprite = &Sprite::Create(Texture::Create("Dot", image));
  // So large that the passage from one pixel of the image to the next covers several of the
  // screen. On a white background any darkening along the row comes from the black of the unseen
  // pixels.
  sprite.object.SetLocalScale(1000);
  camera->background = white;
  Image picture = TheScreen().TakePicture();
  for (int x = -32; x < 32; x++) EXPECT_EQ(At(picture, x, 0), "FFFFFF") << x;
}

TEST_F(Picture, ClipsFadeTowardsTheirEdges) {
  struct Source : DrawSource {
    std::vector<Clip> clips;
    void Draw(std::vector<DrawItem>& items) override {
      DrawItem item;
      item.mesh = &Mesh::Quad();
      item.toWorld[0][0] = item.toWorld[1][1] = 60;
      // The item gets the source's clips anew in each frame, so a clip that is added later shows
      // in the next picture.
      item.clips = clips;
      items.push_back(item);
    }
  } source;
  AddDrawSource(source);
  source.clips = {{.size = {40, 40}, .softness = {10, 0}}};
  EXPECT_EQ(At(0, 0), "FFFFFF");
  // The clip ends 20 from the middle and fades over the last 10, across only. Pixel 14 has its
  // centre at 14.5, which is 5.5 from the edge and gives 0.55; pixel -19 has it at -18.5, which is
  // 1.5 away and gives 0.15. Up and down the edge is hard: 19 is in, 20 is out.
  EXPECT_NEAR(RedOf(At(14, 0)), 255 * 0.55, 2);
  EXPECT_NEAR(RedOf(At(-19, 0)), 255 * 0.15, 2);
  EXPECT_EQ(At(21, 0), "000000");
  EXPECT_EQ(At(0, 19), "FFFFFF");
  EXPECT_EQ(At(0, 20), "000000");

  // A second one, moved: only what both let through is left.
  source.clips.push_back(
      {.toClip = PoseMatrix({10, 0, 0}, Quaternion(1, 0, 0, 0), Vector3(1)), .size = {20, 20}});
  // The second clip's matrix adds 10 to x, and its half width is 10, so it lets through x from -20
  // to 0. Pixel -5 is also beyond the fading part of the first clip.
  EXPECT_EQ(At(-5, 0), "FFFFFF");
  EXPECT_EQ(At(1, 0), "000000");
  // The source lives on this function's stack, so it must be taken off the list before the
  // function returns.
  RemoveDrawSource(source);
}

TEST_F(Picture, CamerasClearAndMaskAndShareTheScreen) {
  AddQuad({0, 0, 0}, 20, red).object.layer = 3;
  AddQuad({0, 0, 0}, 10, green).object.layer = 4;
  camera->cullingMask = 1 << 3;
  EXPECT_EQ(At(0, 0), "FF0000");

  Camera& second = AddCamera(1);
  second.cullingMask = 1 << 4;
  second.background = blue;
  second.clear = Camera::Clear::DepthOnly;
  EXPECT_EQ(At(0, 0), "00FF00");
  // The green quad reaches 5 from the middle and the red one 10, so pixel 8 shows what the second
  // camera leaves of the first one's picture: red if it clears depth alone, its own blue if it
  // clears colour.
  EXPECT_EQ(At(8, 0), "FF0000");
  second.clear = Camera::Clear::Color;
  EXPECT_EQ(At(8, 0), "0000FF");

  second.viewport = {0.5f, 0, 0.5f, 1};
  // The right half begins at column 32, which is x = 0, so -1 still belongs to the first camera.
  // The middle of that half is x = 16, where the second camera's origin and the green quad now
  // appear.
  EXPECT_EQ(At(-1, 0), "FF0000");
  EXPECT_EQ(At(0, 0), "0000FF");
  EXPECT_EQ(At(16, 0), "00FF00");
  second.depth = -1;
  // Now the second camera draws first, and the other one clears the whole screen after it; its red
  // quad ends at 10.
  EXPECT_EQ(At(16, 0), "000000");
}

TEST_F(Picture, ACameraDrawsIntoATextureThatOthersShow) {
  Camera& portrait = AddCamera(-1);
  RenderTexture& texture = RenderTexture::Create("Portrait", 32, 32);
  portrait.target = &texture;
  // Alpha 0 lets the blue of the screen's camera through where the portrait is empty. Red above
  // and blue below also show that the texture is not upside down.
  portrait.background = {0, 0, 0, 0};
  portrait.cullingMask = 1 << 3;
  camera->cullingMask = 1;
  camera->background = blue;
  AddQuad({0, 12, 0}, 24, red).object.layer = 3;  // the upper half of what it sees
  AddQuad({0, 0, 0}, 40, white).SharedMaterial()->values.textures.Set("mainTexture", &texture);
  EXPECT_EQ(At(0, 10), "FF0000");
  EXPECT_EQ(At(0, -10), "0000FF");
}

TEST_F(Picture, APassDrawsTheWholePictureAnew) {
  // Settings with their first values come before the empty line and code after it. The shader has
  // to exist before the material that names it.
  Shader::Create("Dusk",
                 "blend: none\n_Tint: 1 1 1 1\n_Strength: 1\n\n"
                 "vec4 Surface() { return mix(Picture(), Picture() * _Tint, _Strength); }");
  Material& dusk = Material::Create("Dusk");
  camera->passes.push_back(&dusk);
  camera->background = white;
  AddQuad({0, 0, 0}, 20, {1, 1, 0, 1});
  EXPECT_EQ(At(0, 0), "FFFF00");
  dusk.values.SetColor("_Tint", {0.6f, 0, 1, 1});
  // Yellow times (0.6, 0, 1) leaves 0.6 of red, and the white background at 20 becomes the tint
  // itself, so the pass also reaches where no quad is.
  EXPECT_EQ(At(0, 0), "990000");
  EXPECT_EQ(At(20, 0), "9900FF");
  dusk.values.floats.Set("_Strength", 0);
  EXPECT_EQ(At(0, 0), "FFFF00");
}

TEST_F(Picture, AShaderThatDoesNotCompileIsToldAndDrawnPlainly) {
  Shader::Create("Broken", "_Tint: 1 1 1 1\n\nvec4 Surface() {\n  return nothing;\n}");
  AddQuad({0, 0, 0}, 20, red, "Broken");
  LogCapture log;
  EXPECT_EQ(At(0, 0), "FF0000");
  At(0, 0);
  // Two frames were drawn with the shader, but the mistake is told once.
  EXPECT_EQ(log.Count(LogKind::Error), 1);
  EXPECT_TRUE(log.Contains("Broken"));
  EXPECT_TRUE(log.Contains(":2(")) << log.lines[0].text;  // the line of the mistake
}

TEST_F(Picture, NeighboursThatLookAlikeAreOneCall) {
  for (int i = 0; i < 20; i++) AddQuad({i - 10, 0, 0}, 5, i % 2 ? red : green);
  At(0, 0);
  // Twenty quads with twenty materials and two colours are still one call, so neither a separate
  // material object nor the colour divides them.
  EXPECT_EQ(TheScreen().DrawCalls(), 1);
  MeshRenderer& nothing = AddQuad({0, 0, 0}, 5, red);
  nothing.shape = MeshRenderer::Shape::None;
  // An empty mesh must not cost a call, nor break the one that its neighbours share. A different
  // shader, below, does need a second one.
  nothing.mesh = &Mesh::Create();
  At(0, 0);
  EXPECT_EQ(TheScreen().DrawCalls(), 1);
  AddQuad({0, 0, -1}, 5, blue, "Add");
  At(0, 0);
  EXPECT_EQ(TheScreen().DrawCalls(), 2);
}

TEST_F(Picture, ThoseApartShareCallsAndThoseAboveEachOtherKeepTheirOrder) {
  Material &one = Material::Create("Sprite"), &other = Material::Create("Sprite");
  one.values.textures.Set("mainTexture", &Texture::Create("One", Image(1, 1, red)));
  other.values.textures.Set("mainTexture", &Texture::Create("Other", Image(1, 1, green)));
  std::vector<MeshRenderer*> row;
  for (int i = 0; i < 8; i++) {
    // At 7 apart and 5 wide they do not touch, so the eight, whose materials alternate, can be
    // sorted into two calls although their depths alternate too.
    row.push_back(&AddQuad({i * 7 - 25, 0, -i}, 5, white));
    row.back()->SetSharedMaterial(i % 2 ? &other : &one);
  }
  EXPECT_EQ(At(-25, 0), "FF0000");
  EXPECT_EQ(At(-18, 0), "00FF00");
  EXPECT_EQ(TheScreen().DrawCalls(), 2);
  for (int i = 0; i < 8; i++) row[i]->object.SetPosition({i * 3 - 10, 0, -i});
  const Image picture = TheScreen().TakePicture();
  // At 3 apart each covers part of the one before it. Number i spans 2.5 to both sides of i * 3 -
  // 10, and the next one begins at i * 3 - 9.5, so the pixel at i * 3 - 11 shows i alone. Drawing
  // by material regardless of overlap would put wrong colours here.
  for (int i = 0; i < 8; i++) EXPECT_EQ(At(picture, i * 3 - 11, 0), i % 2 ? "00FF00" : "FF0000") << i;
}

TEST_F(Picture, AFrameIsDrawnWhenItWouldLookDifferent) {
  MeshRenderer& quad = AddQuad({0, 0, 0}, 20, red);
  // Set beforehand, so that the change below is one of the number and not a new entry.
  quad.sharedMaterials[0]->values.floats.Set("grey", 0);
  Texture& texture = Texture::Create("Dots", Image(2, 2));
  quad.sharedMaterials[0]->values.textures.Set("mainTexture", &texture);
  // Each call moves the clock on and runs a frame, so two equal results mean that passing time
  // alone changes nothing.
  auto look = [] {
    Time().Advance(0.02);
    Loop().RunFrame();
    return LookOfScene(CollectDrawItems()).number;
  };
  At(0, 0);
  uint64_t shown = look();
  EXPECT_EQ(look(), shown);
  const std::pair<const char*, std::function<void()>> changes[] = {
      {"place", [&] { quad.object.SetPosition({1, 0, 0}); }},
      {"colour", [&] { quad.color = green; }},
      {"value of a material", [&] { quad.sharedMaterials[0]->values.floats.Set("grey", 0.5f); }},
      {"pixels", [&] { texture.SetPixels(0, 1, Image(1, 1)); }},
      {"camera", [&] { camera->orthographicSize = 30; }},
      {"screen", [&] { TheDevice().screenWidth = 60; }},
      {"another thing", [&] { AddQuad({0, 0, -1}, 5, blue); }},
  };
  for (const auto& [name, change] : changes) {
    change();
    EXPECT_NE(look(), shown) << name;
    At(0, 0);
    // The new look is the base for the next change, and asking once more proves that the scene has
    // come to rest again.
    shown = look();
    EXPECT_EQ(look(), shown) << name;
  }
  Shader::Create("Waves", "_Tint: 1 1 1 1\n\nvec4 Surface() { return Picture() * sin(time); }");
  AddQuad({0, 0, -2}, 5, blue, "Waves");
  shown = look();
  // A shader that uses the time looks different in each frame, though nothing in the scene has
  // changed.
  EXPECT_NE(look(), shown);
}

TEST_F(Picture, SolidThingsHideWhatIsBehindThemAndCastShadows) {
  camera->object.SetPosition({0, 30, -30});
  camera->object.LookAt({0, 0, 0});
  auto add = [](MeshRenderer::Shape shape, Vector3 place, Vector3 scale) {
    MeshRenderer& renderer = Object::Create().Add<MeshRenderer>();
    renderer.object.SetPosition(place);
    renderer.object.SetLocalScale(scale);
    renderer.shape = shape;
    renderer.SetSharedMaterial(&Material::Create("Lit"));
    renderer.SharedMaterial()->queue = static_cast<int32_t>(RenderQueue::Geometry);
    return &renderer;
  };
  add(MeshRenderer::Shape::Plane, {0, 0, 0}, Vector3(60));
  int bright = RedOf(At(14, 0));
  MeshRenderer& box = *add(MeshRenderer::Shape::Cube, {8, 6, -4}, {8, 12, 8});
  // The box spans x from 4 to 12 and the camera looks straight along x = 14, so this pixel shows
  // ground beside the box, never the box itself. What darkens it is the shadow, and it is bright
  // again when the box casts none.
  EXPECT_LT(RedOf(At(14, 0)), bright * 0.8);
  EXPECT_NEAR(RedOf(At(-20, 0)), bright, 3);
  box.castsShadow = false;
  EXPECT_NEAR(RedOf(At(14, 0)), bright, 3);
}

TEST_F(Picture, PartsOfAMeshHaveTheirOwnMaterials) {
  Mesh& mesh = Mesh::Create();
  mesh.AddQuad({{-10, -5, 0}}, {{-10, 5, 0}}, {{0, 5, 0}}, {{0, -5, 0}});
  // A quad has six indices, so the second part starts at index 6. Part 0 takes the first material
  // and part 1 the second.
  mesh.partStarts = {6};
  mesh.AddQuad({{0, -5, 0}}, {{0, 5, 0}}, {{10, 5, 0}}, {{10, -5, 0}});
  MeshRenderer& renderer = Object::Create().Add<MeshRenderer>();
  renderer.mesh = &mesh;
  for (Color color : {red, green}) {
    Material& material = Material::Create("Sprite");
    material.values.SetColor("color", color);
    renderer.sharedMaterials.emplace_back(&material);
  }
  EXPECT_EQ(At(-5, 0), "FF0000");
  EXPECT_EQ(At(5, 0), "00FF00");
}

TEST_F(Picture, LightMapsLieOverWhatTheyWereMadeFor) {
  Image light(2, 1, white);
  light.Set(1, 0, {0.6f, 0, 0, 1});
  SceneLighting().lightMaps = {nullptr, &Texture::Create("Light", light)};
  // Unsmoothed, the two pixels of the light map meet in a hard edge at the middle, and places 5 to
  // either side give pure values.
  SceneLighting().lightMaps[1]->smooth = false;
  Mesh& mesh = Mesh::Create();
  mesh.AddQuad({{-10, -5, 0}}, {{-10, 5, 0}}, {{10, 5, 0}}, {{10, -5, 0}});
  mesh.secondTexture = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
  MeshRenderer& renderer = Object::Create().Add<MeshRenderer>();
  renderer.mesh = &mesh;
  EXPECT_EQ(At(5, 0), "FFFFFF");
  // The number is an index into the scene's light maps, whose entry 0 is empty here. Before it is
  // set, the mesh is drawn without a light map.
  renderer.lightMap = 1;
  EXPECT_EQ(At(-5, 0), "FFFFFF");
  EXPECT_EQ(At(5, 0), "990000");
  renderer.lightMapScaleOffset = {0.5f, 1, 0, 0};  // the left half is its own
  // The place x = 5.5 lies at 0.775 of the width. Halved, that is 0.39, which falls on the white
  // pixel.
  EXPECT_EQ(At(5, 0), "FFFFFF");

  renderer.mesh = nullptr;  // one that has places for its texture alone
  renderer.shape = MeshRenderer::Shape::Quad;
  renderer.object.SetLocalScale(20);
  renderer.lightMapScaleOffset = {1, 1, 0, 0};
  EXPECT_EQ(At(-5, 0), "FFFFFF");
  EXPECT_EQ(At(5, 0), "990000");
}

TEST_F(Picture, TextsStandWhereTheirSizeSays) {
  SceneText& text = Object::Create().Add<SceneText>();
  text.text = "口口";
  text.letterHeight = 20;
  text.fontSize = 20;
  text.bold = true;
  // Two square letters, each as wide as it is high, centred on the origin: they fill x from -20 to
  // 20.
  EXPECT_EQ(text.MeasureSize(), Vector2(40, 20));
  auto countLight = [&](int from, int to) {
    Image picture = TheScreen().TakePicture();
    int light = 0;
    for (int x = from; x < to; x++)
      for (int y = -24; y < 24; y++) light += RedOf(At(picture, x, y)) > 200;
    return light;
  };
  EXPECT_EQ(countLight(-32, -20) + countLight(20, 32), 0);
  EXPECT_GT(countLight(-20, 0), 40);
  // Both halves hold the same letter, so equal counts mean that it is set at the same place within
  // each half.
  EXPECT_EQ(countLight(-20, 0), countLight(0, 20));
}

TEST_F(Picture, WhatIsDrawnOnceIsGoneInTheNextFrame) {
  PropertyBlock values;
  values.SetColor("color", red);
  auto draw = [&] {
    DrawItem item;
    item.mesh = &Mesh::Quad();
    item.toWorld[0][0] = item.toWorld[1][1] = 10;
    item.values = &values;
    DrawOnce(item);
    // The item only points to the values, so DrawOnce must have copied them by now, or the quad
    // would be blue.
    values.SetColor("color", blue);  // does not matter any more
  };
  Token token = Loop().Add(Stage::LateUpdateList, draw);
  EXPECT_EQ(At(0, 0), "FF0000");
  // An item lasts for one frame, and it is this callback that orders it anew each time. Without it
  // nothing is left to draw.
  Loop().Remove(Stage::LateUpdateList, token);
  EXPECT_EQ(At(0, 0), "000000");
}

TEST_F(Picture, IsTheSameInAWindow) {
  const char* display = std::getenv("DISPLAY");
  if (!display || !*display) GTEST_SKIP() << "There is no display";
  AddQuad({3, 2, 0}, 20, {1, 0.5f, 0, 0.7f}).object.SetLocalAngles({0, 0, 30});
  Image without = TheScreen().TakePicture();
  TheScreen().OpenWindow("Test");
  Loop().RunFrame();
  // The bytes must be equal without any tolerance, for a turned and half transparent quad, whose
  // edges and mixing would show small differences first.
  EXPECT_EQ(TheScreen().TakePicture().pixels, without.pixels);
}

TEST_F(Picture, IsShownOnTheWindow) {
  AddQuad({0, 12, 0}, 20, red);
  AddQuad({0, -12, 0}, 20, green);
  TheScreen().OpenUnseen();
  for (int frame = 0; frame < 5; frame++) Loop().RunFrame();
  Image window(64, 48);
  // Framebuffer 0 is the window itself, not the texture that TakePicture reads.
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
  glReadPixels(0, 0, window.width, window.height, GL_RGBA, GL_UNSIGNED_BYTE, window.pixels.data());
  EXPECT_EQ(At(window, 0, -12), "FF0000");  // its rows begin at the bottom
  EXPECT_EQ(At(window, 0, 12), "00FF00");
}

TEST_F(Picture, EveryShaderOfTheContentCompiles) {
  Resources::SetFolder(CONTENT);
  std::vector<std::string> names = Resources::PathsOfKind("shader");
  EXPECT_GE(names.size(), 5u);
  // Shaders are compiled when they are first drawn, so the log has to be caught before that. Any
  // line in it, not only an error, fails the test.
  LogCapture log;
  for (const std::string& name : names) AddQuad({0, 0, 0}, 20, white, name);
  At(0, 0);
  for (const LogCapture::Line& line : log.lines) ADD_FAILURE() << line.text;
}

TEST_F(Picture, WhatStandsStillIsLeftAsItWas) {
  // Two cameras, one that another one shows, and things that move, fade, come and go now and then.
  const Vector2Int size(320, 240);
  TheDevice().screenWidth = size.x;
  TheDevice().screenHeight = size.y;
  TheScreen().TakePicture();  // painters need a context
  Camera& above = AddCamera(1);
  above.clear = Camera::Clear::DepthOnly;
  above.cullingMask = 1 << 5;
  camera->cullingMask = 1 << 0;
  Camera& mirror = AddCamera(-1);
  mirror.cullingMask = 1 << 6;
  mirror.target = &RenderTexture::Create("Mirror", 16, 16);

  std::mt19937 random(7);
  auto upTo = [&](int most) { return static_cast<int>(random() % (most + 1)); };
  std::vector<MeshRenderer*> quads;
  for (int i = 0; i < 24; i++) {
    MeshRenderer& quad = AddQuad({upTo(60) - 30, upTo(40) - 20, upTo(8)}, static_cast<float>(2 + upTo(12)),
                                 {0.1f * upTo(10), 0.1f * upTo(10), 0.1f * upTo(10), upTo(1) ? 1 : 0.5f},
                                 i % 3 ? "Sprite" : "Solid");
    // Of six quads one belongs to the upper camera (layer 5), one to the mirror (layer 6) and four
    // to the main camera.
    quad.object.layer = i % 6 == 5 ? 5 : i % 6 == 4 ? 6 : 0;
    quad.sortingOrder = i / 8;
    quads.push_back(&quad);
  }
  // This quad is in layer 0, so whatever changes before the mirror must also reach the screen
  // through its texture.
  quads[0]->SharedMaterial()->values.textures.Set("mainTexture", mirror.target.Get());
  auto stored = std::make_shared<ReadyPixels>(Image(4, 4, white), true);  // as the content build leaves it
  quads[1]->SharedMaterial()->values.textures.Set("mainTexture", &Texture::Create("Stored", stored));

  // A list that scrolls in a soft clip, and a mesh of which a part moves.
  Mesh& pair = Mesh::Create("Pair");
  // Vertices 0 to 3 are the left quad and 4 to 7 the right one. The loop further down moves only
  // the latter, so a part of the mesh stays where it was.
  for (float x : {-20.0f, 20.0f}) {
    auto corner = [&](float right, float up) {
      return Vertex{{x + right, up, 0}, {right / 4, up / 4}, {1, 1, 0.5f, 1}};
    };
    pair.AddQuad(corner(0, 0), corner(0, 4), corner(4, 4), corner(4, 0));
  }
  const Clip clip{.size = {30, 20}, .softness = {2, 2}};
  float scrolled = 0;
  Loop().Add(Stage::LateUpdateList, [&] {
    DrawItem item;
    item.mesh = &pair;
    item.toWorld[3] = {0, scrolled, 0, 1};
    item.clips = {&clip, 1};
    // Ordered twice in a frame: once clipped, and once 3 farther back without a clip.
    DrawOnce(item);
    item.toWorld[3].z = 3;
    item.clips = {};
    DrawOnce(item);
  });

  // Lives through all frames, so it can build on its earlier pictures; the fresh one in the loop
  // knows nothing and draws everything.
  Painter quick;
  RenderTexture& whole = RenderTexture::Create("Whole", size.x, size.y);
  RenderTexture& partly = RenderTexture::Create("Partly", size.x, size.y);
  RenderTexture& window = RenderTexture::Create("Window", size.x, size.y);  // gets the changes alone
  for (int frame = 0; frame < 400; frame++) {
    // Mostly one thing moves, the later ones more often; sometimes nothing does for a while.
    MeshRenderer& quad = *quads[23 - upTo(3) * upTo(7)];
    // The product of the two random numbers is from 0 to 21 and mostly small, so the later quads
    // are picked more often. In the first 41 of every 97 frames this colour rests, which gives
    // parts of the scene time to count as still.
    if (frame % 97 > 40) quad.color.r = 0.1f * upTo(10);
    if (frame % 7 == 3) quad.color.a = 0.1f * upTo(10);
    if (frame % 11 == 5) quad.object.SetActive(!quad.object.IsActive());
    if (frame % 50 == 49) quads[upTo(23)]->object.SetPosition({upTo(60) - 30, upTo(40) - 20, upTo(8)});
    // Moves everything that the main camera sees at once, while the other two cameras stay.
    if (frame % 120 == 60) camera->object.SetPosition({upTo(4), 0, -10});
    if (frame % 60 > 40) scrolled += 0.3f;
    if (frame % 30 == 20)
      for (size_t i = 4; i < 8; i++) pair.vertices[i].position.y += 1;
    Loop().RunFrame();
    const std::vector<DrawItem>& items = CollectDrawItems();
    const SceneLook look = LookOfScene(items);
    Painter fresh;
    fresh.DrawSceneQuickly(items, look, whole);
    // Only the areas that the painter reports are copied. If it changed a pixel without naming it,
    // the window would keep the old one and differ from the whole picture below.
    for (const PixelArea& area : quick.DrawSceneQuickly(items, look, partly))
      quick.frames.Copy(partly, window, area);
    ASSERT_LE(DifferenceBetween(quick.frames.Read(window), fresh.frames.Read(whole)), unseenDifference)
        << "frame " << frame;
  }
}

TEST(StillPart, IsNoLongerThanThePicture) {
  StillPart still;
  size_t longest = 0;
  for (size_t picture = 1; picture <= 500; picture++) {
    // Every 23rd picture has 5 items instead of 100, so whatever length was reached before has to
    // shrink at once.
    const std::vector<uint64_t> looks(picture % 23 ? 100 : 5, 1);  // a screen closes and opens again
    still.Compare(looks);
    ASSERT_LE(still.Steps(), looks.size()) << "picture " << picture;
    longest = std::max(longest, still.Steps());
  }
  // Staying at zero would also keep the limit, so the full length must be reached at some time.
  EXPECT_EQ(longest, 100);
}

TEST_F(Picture, WhatReachesBehindTheEyeIsDrawnWhereItShows) {
  const Vector2Int size(320, 240);
  TheDevice().screenWidth = size.x;
  TheDevice().screenHeight = size.y;
  TheScreen().TakePicture();
  camera->orthographic = false;
  std::mt19937 random(3);
  auto upTo = [&](int most) { return static_cast<int>(random() % (most + 1)); };
  std::vector<MeshRenderer*> strips;  // in all directions, from before the eye to behind it
  for (int i = 0; i < 12; i++) {
    MeshRenderer& strip = AddQuad({upTo(8) - 4, upTo(8) - 4, upTo(20) - 20}, 1, white);
    strip.object.SetLocalScale({0.3f, 30, 1});
    // Turned by 80 to 100 degrees, the strips, 30 long, lie almost along the line of sight. The
    // camera is at z = -10 and their middles are between -20 and 0, so they pass the plane of the
    // eye, where dividing by w gives no usable bounds.
    strip.object.SetRotation(glm::angleAxis(glm::radians(80.0f + upTo(20)), Vector3(1, 0, 0)));
    strips.push_back(&strip);
  }
  Painter quick;
  RenderTexture& whole = RenderTexture::Create("Whole", size.x, size.y);
  RenderTexture& partly = RenderTexture::Create("Partly", size.x, size.y);
  RenderTexture& window = RenderTexture::Create("Window", size.x, size.y);
  int64_t drawn = 0;
  constexpr int frames = 100;
  for (int frame = 0; frame < frames; frame++) {
    MeshRenderer& strip = *strips[upTo(11)];
    strip.color = {0.1f * upTo(10), 0.1f * upTo(10), 1, 1};
    if (frame % 4 == 0) strip.object.SetPosition({upTo(8) - 4, upTo(8) - 4, upTo(20) - 20});
    Loop().RunFrame();
    const std::vector<DrawItem>& items = CollectDrawItems();
    const SceneLook look = LookOfScene(items);
    Painter fresh;
    fresh.DrawSceneQuickly(items, look, whole);
    for (const PixelArea& area : quick.DrawSceneQuickly(items, look, partly)) {
      quick.frames.Copy(partly, window, area);
      drawn += area.Size();
    }
    ASSERT_LE(DifferenceBetween(quick.frames.Read(window), fresh.frames.Read(whole)), unseenDifference)
        << "frame " << frame;
  }
  // A painter that drew everything each time would show the right picture too. So the reported
  // areas together must stay below a third of 100 whole pictures.
  EXPECT_LT(drawn, frames * size.x * size.y / 3);
}

TEST_F(Picture, AProcessorsFastWayShowsTheSame) {
  const Vector2Int size(320, 240);
  TheDevice().screenWidth = size.x;
  TheDevice().screenHeight = size.y;
  TheScreen().TakePicture();
  std::mt19937 random(9);
  auto upTo = [&](int most) { return static_cast<int>(random() % (most + 1)); };
  // With waves, so that it can be seen where and how small each part of it lies.
  Image waves(64, 64);
  for (int32_t y = 0; y < 64; y++)
    for (int32_t x = 0; x < 64; x++)
      waves.Set(x, y,
                {0.5f + 0.4f * std::sin(x * 0.2f), 0.5f + 0.4f * std::cos(y * 0.3f), y / 64.0f, x / 64.0f});
  Texture& texture = Texture::Create("Waves", std::make_shared<ReadyPixels>(waves, true));
  for (int i = 0; i < 60; i++) {
    SpriteRenderer& sprite = Object::Create().Add<SpriteRenderer>();
    sprite.sprite = &Sprite::Create("Part", texture, {0, 0, 16.0f + upTo(48), 16.0f + upTo(48)});
    sprite.object.SetPosition({0.31f * upTo(200) - 31, 0.31f * upTo(160) - 25, 0});
    sprite.object.SetLocalScale(3.0f + upTo(60));
    // A turned sprite is no upright rectangle on the screen, so these mix with the ones that are.
    if (i % 5 == 0) sprite.object.SetLocalAngles({0, 0, 10.0f * upTo(35)});
    if (i % 3 == 0) sprite.color = {0.1f * upTo(10), 0.1f * upTo(10), 0.1f * upTo(10), 0.1f * upTo(10)};
    if (i % 7 == 0) sprite.SetSharedMaterial(&Material::Create("Add"));
    sprite.flipX = upTo(1);
    sprite.sortingOrder = i;
  }
  // In perspective the sizes on the screen follow from the distance of 45, so the same sprites are
  // cut and scaled in another way.
  for (const bool isPerspective : {false, true}) {
    camera->orthographic = !isPerspective;
    camera->object.SetPosition({0, 0, -45});
    Loop().RunFrame();
    const std::vector<DrawItem>& items = CollectDrawItems();
    Painter painter;
    RenderTexture& quickly = RenderTexture::Create("Quickly", size.x, size.y);
    RenderTexture& usually = RenderTexture::Create("Usually", size.x, size.y);
    painter.DrawSceneQuickly(items, LookOfScene(items), quickly);
    painter.DrawScene(items, usually);
    const Image seen = painter.frames.Read(quickly), expected = painter.frames.Read(usually);
    size_t different = 0;  // but for edges, which lie between two pixels
    for (size_t i = 0; i < seen.pixels.size(); i++)
      different += std::abs(seen.pixels[i] - expected.pixels[i]) > 6;
    // At 4 bytes a pixel the picture has 307200 bytes, of which fewer than 614 may be off by more
    // than 6.
    EXPECT_LT(different, seen.pixels.size() / 500) << isPerspective;
  }
}

TEST_F(Picture, WhatLiesUnderSolidPicturesIsLeftOutWhereAProcessorDraws) {
  const Vector2Int size(320, 240);
  TheDevice().screenWidth = size.x;
  TheDevice().screenHeight = size.y;
  TheScreen().TakePicture();
  std::mt19937 random(3);
  auto upTo = [&](int most) { return static_cast<int>(random() % (most + 1)); };
  // Clouds that fade towards their edges, some of them on their way out.
  Image cloud(64, 64);
  for (int32_t y = 0; y < 64; y++)
    for (int32_t x = 0; x < 64; x++)
      cloud.Set(x, y, {x / 64.0f, y / 64.0f, 0.5f, std::min(1.0f, std::min({x, y, 63 - x, 63 - y}) / 12.0f)});
  Texture& texture = Texture::Create("Cloud", std::make_shared<ReadyPixels>(cloud, true));
  Shader::Create("Above", "testsDepth: false");
  const Material& above = Material::Create("Above");
  std::vector<DrawItem> items;
  for (int32_t i = 0; i < 40; i++) {
    DrawItem& item = items.emplace_back();
    item.material = &above;
    item.mesh = &Mesh::Quad();
    item.texture = &texture;
    item.toWorld = glm::translate(Matrix(1), {0.31f * upTo(200) - 31, 0.31f * upTo(160) - 25, 0});
    item.toWorld = glm::scale(item.toWorld, {(upTo(1) ? 1 : -1) * (12.0f + upTo(12)), 12.0f + upTo(12), 1});
    // A cloud at half strength hides nothing, though its solid part is given like that of the
    // others. The tint has to be taken into account as well.
    item.tint = {1, 1, 1, i % 4 ? 1 : 0.5f};
    item.order = i;
    // The cloud is opaque from pixel 12 to pixel 51 of 64. The part called solid, from 0.25 to
    // 0.75 one way and to 0.8 the other, is 16 to 48 and 16 to about 51, so it stays inside.
    item.solid = {0.25f, 0.25f, 0.75f, 0.8f};
  }
  // Below them stand small pieces, of which some reach beyond what hides them.
  Shader::Create("Piece", "writesDepth: true\n\nvec4 Surface() { return Picture(); }");
  Mesh& pieces = Mesh::Create("Pieces");
  for (int32_t i = 0; i < 240; i++) {
    const Vector3 place(0.31f * upTo(200) - 31, 0.31f * upTo(160) - 25, 0), right(1.0f + upTo(3), 0, 0),
        up(0, 2, 0);
    const Color color(upTo(9) / 9.0f, upTo(9) / 9.0f, 0, 1);
    // The pieces share one mesh and so one item, of which only some quads are hidden.
    pieces.AddQuad({place, {0, 0}, color}, {place + up, {0, 1}, color}, {place + up + right, {1, 1}, color},
                   {place + right, {1, 0}, color});
  }
  DrawItem below;
  below.mesh = &pieces;
  below.material = &Material::Create("Piece");
  below.order = -1;
  items.push_back(below);
  // Brings the pieces, added last, to the front, which leaves the topmost cloud at the back for
  // the changes below.
  std::ranges::rotate(items, items.end() - 1);

  Painter painter;
  RenderTexture& quickly = RenderTexture::Create("Quickly", size.x, size.y);
  RenderTexture& usually = RenderTexture::Create("Usually", size.x, size.y);
  auto countDifferent = [&] {
    painter.DrawSceneQuickly(items, LookOfScene(items), quickly);
    painter.DrawScene(items, usually);
    const Image seen = painter.frames.Read(quickly), expected = painter.frames.Read(usually);
    size_t different = 0;
    for (size_t i = 0; i < seen.pixels.size(); i++)
      different += std::abs(seen.pixels[i] - expected.pixels[i]) > 6;
    return different;
  };
  EXPECT_LT(countDifferent(), size_t{4} * size.x * size.y / 500);
  // One that only says that it is solid: nothing is drawn there.
  items.back().toWorld = glm::scale(Matrix(1), Vector3(30));
  items.back().texture = &Texture::Create("Nothing", Image(64, 64, {0, 0, 0, 0}));
  // The cloud claims to be solid but is transparent, so leaving out what is beneath it shows as a
  // large difference. This proves that things really are left out and that the first comparison
  // was not one of equal ways.
  EXPECT_GT(countDifferent(), 5000);
  // Both are copied into the list before items is overwritten. With the other clouds gone, the
  // difference can come only from the pieces.
  items = {below, items.back()};
  EXPECT_GT(countDifferent(), 1000) << "neither are the pieces";
}

TEST_F(Picture, GroundThatACameraSlidesOverIsCopied) {
  const Vector2Int size(320, 180);
  TheDevice().screenWidth = size.x;
  TheDevice().screenHeight = size.y;
  TheScreen().TakePicture();
  camera->object.tag = "MainCamera";
  camera->orthographic = false;
  camera->fieldOfView = 20;
  camera->object.SetRotation(glm::angleAxis(glm::radians(53.0f), Vector3(1, 0, 0)));
  std::mt19937 random(5);
  auto upTo = [&](int most) { return static_cast<int>(random() % (most + 1)); };
  std::vector<MeshRenderer*> fields;
  for (int x = -4; x < 4; x++)
    for (int z = -4; z < 4; z++) {
      MeshRenderer& field = AddQuad({10 * x, 0, 10 * z}, 10, {0.1f * upTo(10), 0.1f * upTo(10), 0, 1});
      field.shape = MeshRenderer::Shape::Plane;
      // An early queue, below that of the blue quad and the sign, so that the fields form the
      // ground beneath them.
      field.SharedMaterial()->queue = 1000;
      field.SharedMaterial()->values.floats.Set("grey", 1e-4f * upTo(1000));  // so that each is a call
      fields.push_back(&field);
    }
  AddQuad({0, 0, 0}, 4, blue);  // stands there
  // Faces the camera, and no ground is copied under it.
  Shader::Create("Above", "testsDepth: false");
  Loop().Add(Stage::LateUpdateList, [&, above = &Material::Create("Above")] {
    DrawItem sign;
    sign.material = above;
    sign.mesh = &Mesh::Quad();
    sign.toWorld = glm::scale(camera->object.ToWorld(), Vector3(9));
    // The matrix is the camera's, enlarged, which turns the sign towards it; replacing the last
    // column then puts it at a place in the world.
    sign.toWorld[3] = {-8, 3, 5, 1};
    sign.tint = green;
    sign.solid = {0, 0, 1, 1};
    DrawOnce(sign);
  });

  Painter sliding;
  RenderTexture& whole = RenderTexture::Create("Whole", size.x, size.y);
  RenderTexture& copied = RenderTexture::Create("Copied", size.x, size.y);
  Vector3 eye(-20, 30, -45);
  int32_t cheap = 0;
  for (int frame = 0; frame < 160; frame++) {
    // There, back on another way, a jump, and at last nearer.
    eye += frame < 80 ? Vector3(0.5f, 0, 0.3f) : Vector3(-0.4f, 0, -0.1f);
    if (frame == 120) eye.x -= 15;
    // Until here the height stays 30 and the ground only slides. Coming nearer changes its size on
    // the screen, so an earlier picture cannot simply be moved.
    if (frame >= 150) eye.y -= 0.5f;
    // Now and then a field changes its colour or goes away, and what was copied earlier must not
    // keep showing it.
    if (frame % 9 == 0) fields[upTo(63)]->color.b = 0.1f * upTo(10);
    if (frame % 20 == 0) fields[upTo(63)]->object.SetActive(false);
    camera->object.SetPosition(eye);
    Loop().RunFrame();
    const std::vector<DrawItem>& items = CollectDrawItems();
    const SceneLook look = LookOfScene(items);
    Painter fresh;
    fresh.DrawSceneQuickly(items, look, whole);
    sliding.DrawSceneQuickly(items, look, copied);
    // Counts the frames that needed less than a quarter of the calls of a painter without a past.
    cheap += sliding.DrawCalls() * 4 < fresh.DrawCalls();
    const Image expected = fresh.frames.Read(whole), seen = sliding.frames.Read(copied);
    size_t different = 0;  // but for edges, which lie between two pixels
    for (size_t i = 0; i < seen.pixels.size(); i++)
      different += std::abs(seen.pixels[i] - expected.pixels[i]) > 4;
    ASSERT_LT(different, seen.pixels.size() / 50) << "frame " << frame;
  }
  // Of 160 frames more than 100 must be cheap. The others leave room for the start, the jump, the
  // changes of fields and the approach.
  EXPECT_GT(cheap, 100);
}

TEST_F(Picture, OnlyThePartsThatChangeAreDrawn) {
  const Vector2Int size(320, 240);
  TheDevice().screenWidth = size.x;
  TheDevice().screenHeight = size.y;
  TheScreen().TakePicture();
  AddQuad({0, 0, 5}, 60, blue);
  MeshRenderer& left = AddQuad({-20, 0, 0}, 4, red);
  AddQuad({20, 0, 0}, 4, red);
  Painter painter;
  RenderTexture& picture = RenderTexture::Create("Picture", size.x, size.y);
  auto draw = [&] {
    Loop().RunFrame();
    const std::vector<DrawItem>& items = CollectDrawItems();
    painter.DrawSceneQuickly(items, LookOfScene(items), picture);
  };
  // Enough frames for the painter to find out that nothing moves.
  for (int frame = 0; frame < 40; frame++) draw();
  // Whatever is drawn from now on can be seen.
  painter.frames.DrawInto(&picture);
  // The scissor test also limits clearing, so with it on a part of the picture could keep its old
  // pixels.
  glDisable(GL_SCISSOR_TEST);
  glClearColor(1, 1, 1, 1);
  glClear(GL_COLOR_BUFFER_BIT);
  left.color = green;
  draw();
  const Image seen = painter.frames.Read(picture);
  // 240 pixels show 48 units, so a unit is 5 pixels and the origin is at column 160 of row 120.
  // The byte read is red.
  auto at = [&](int x, int y) { return seen.pixels[4 * (size_t(120 - 5 * y) * size.x + 160 + 5 * x)]; };
  EXPECT_EQ(at(-20, 0), 0) << "the green one";
  // White was put there without the painter's knowledge. At -8 and 0 the scene is blue, so drawing
  // it again would have turned the 255 into 0.
  for (int x : {-8, 0, 20}) EXPECT_EQ(at(x, 0), 255) << x;
}

TEST_F(Picture, TheWindowShowsAllOfAPartlyDrawnPicture) {
  TheDevice().screenWidth = 320;
  TheDevice().screenHeight = 240;
  TheScreen().TakePicture();
  AddQuad({0, 0, 5}, 60, blue);
  MeshRenderer& left = AddQuad({-20, 0, 0}, 4, red);
  Painter painter;
  RenderTexture& picture = RenderTexture::Create("Picture", 320, 240);
  std::optional<bool> isKept;
  for (int frame = 0; frame < 10; frame++) {
    left.color.g = 0.1f * static_cast<float>(frame);
    Loop().RunFrame();
    const std::vector<DrawItem>& items = CollectDrawItems();
    // Show gets the areas that changed, and from the second frame on that may be the small quad
    // alone. The rest of the window has to come from earlier frames.
    painter.frames.Show(picture, painter.DrawSceneQuickly(items, LookOfScene(items), picture));
    // Asked after the first showing alone and then remembered, while the loop goes on.
    if (!isKept) isKept = painter.frames.IsKeptByWindow(picture);
  }
  EXPECT_EQ(isKept, true);
  std::vector<uint8_t> window(size_t{4} * 320 * 240);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, 0);
  glReadPixels(0, 0, 320, 240, GL_RGBA, GL_UNSIGNED_BYTE, window.data());
  // The blue quad covers columns 10 to 310 over the full height, and the small one, around column
  // 60, touches none of these places. Index 2 is the blue byte.
  for (Vector2Int place : {Vector2Int(20, 20), Vector2Int(160, 120), Vector2Int(300, 220)})
    EXPECT_EQ(window[4 * (place.y * 320 + place.x) + 2], 255) << place.x << ", " << place.y;
}
