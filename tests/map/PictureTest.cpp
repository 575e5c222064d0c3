// The island as a player sees it, drawn where it has changed or with its ground copied while it is dragged:
// nobody can tell it from one that is drawn whole.
#include <cstdlib>
#include <random>

#include "Code/Framework/resources/ResourcesManager.h"
#include "engine/device/Device.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Look.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/scene/World.h"
#include "map/draw/MapResController.h"
#include "offline/island/SMapManager.h"
#include "tests/Pictures.h"
#include "tests/map/ShownScene.h"
#include "ui/dialogs/AlertPanel.h"
#include "ui/dialogs/ShowDialog.h"

namespace HotFix_Project {
namespace {

// Draws scenes at 640 by 360 in two ways and compares the pixels: once by a painter that reuses
// its earlier picture, once as a whole. A test loads a page, lets it run for a while, then moves
// on frame by frame, collecting the draw items and the look and giving both to DrawSceneQuickly. A
// picture must be taken before a Painter is made, since that provides the context it needs. The
// clock is set by hand, so speed of the machine does not change what is drawn.
struct View {
  const char* page;
  const char* name;
  bool hasDialog = false;
};
// GoogleTest finds this by its name and uses it to print the parameter; without it a failing case
// would be shown as raw bytes.
void PrintTo(const View& view, std::ostream* out) { *out << view.page << "/" << view.name; }

class Island : public testing::Test {
 protected:
  Island() {
    Engine::Time().UseManual();
    Engine::Resources::SetFolder(CONTENT);
    Engine::Device& device = Engine::TheDevice();
    device.streamingFolder = CONTENT + "/streaming";
    // The render textures below have this same size, so pixels can be compared one to one.
    device.screenWidth = 640;
    device.screenHeight = 360;
    RegisterDemoTypes();
  }
  ~Island() override { Engine::ResetGlobals(); }
  static void Pass(int32_t frames) {
    for (int32_t i = 0; i < frames; i++) {
      // The clock moves before the frame runs, so that the frame sees a sixtieth of a second gone
      // by.
      Engine::Time().Advance(1.0 / 60);
      Engine::Loop().RunFrame();
    }
  }
};

class IslandPicture : public Island, public testing::WithParamInterface<View> {};

TEST_P(IslandPicture, IsTheSameWhenOnlyItsChangesAreDrawn) {
  Engine::LogCapture quiet;
  Engine::LoadScene(GetParam().page);
  Engine::TheWorld().SendMessage("Page", "Show", GetParam().name);
  // Five seconds at 60 frames, so that the scene is under way before the comparison begins.
  Pass(300);
  Engine::TheScreen().TakePicture();  // a painter needs a context
  Engine::Painter painter;
  Engine::RenderTexture& partly = Engine::RenderTexture::Create("Partly", 640, 360);
  Engine::RenderTexture& whole = Engine::RenderTexture::Create("Whole", 640, 360);
  for (int32_t frame = 1; frame <= 80; frame++) {
    // Opened before the first comparison at frame 16, so the dialog has to appear through partial
    // drawing.
    if (GetParam().hasDialog && frame == 10)
      ShowDialog<ME_AlertPopup>({.title = "Leave", .content = "Leave the island?", .okBtn = "Yes"});
    Pass(1);
    const std::vector<Engine::DrawItem>& items = Engine::CollectDrawItems();
    const Engine::SceneLook look = Engine::LookOfScene(items);
    painter.DrawSceneQuickly(items, look, partly);
    // The comparison happens at frames 16, 32, 48, 64 and 80. As it turns the painter to another
    // picture, the frame after it starts partly afresh, which leaves 15 frames of changes before
    // the next check.
    if (frame % 16) continue;
    // A painter that is given another picture begins with all of it.
    painter.DrawSceneQuickly(items, look, whole);
    ASSERT_LE(DifferenceBetween(painter.frames.Read(partly), painter.frames.Read(whole)), unseenDifference)
        << "frame " << frame;
  }
}
constexpr View views[] = {{"pages/island", "battle"},
                          {"pages/island", "landing"},
                          {"pages/island", "far"},
                          {"pages/play", "", true}};
INSTANTIATE_TEST_SUITE_P(Views, IslandPicture, testing::ValuesIn(views));

// Seen from above, with something in front of it.
TEST_F(Island, TheFrameAroundAChosenLandShinesThroughItsWoodsButNotThroughWhoStandsThere) {
  // The eye looks straight down from a height of 10, and the woods lie as a large flat quad at 2,
  // between it and the frame. Whatever changes in the picture when the frame is switched on must
  // therefore have come through the quad.
  UseLocalResources();
  auto& eye = Engine::Object::Create("Eye").Add<Engine::Camera>();
  eye.object.SetPosition({0, 10, 0});
  eye.object.SetLocalAngles({90, 0, 0});
  eye.orthographic = true;
  eye.orthographicSize = 2;
  Engine::Object& woods = Engine::Object::Create("Woods");
  woods.SetPosition({0, 2, 0});
  woods.SetLocalAngles({90, 0, 0});
  woods.SetLocalScale(20);
  auto& leaves = woods.Add<Engine::MeshRenderer>();
  leaves.shape = Engine::MeshRenderer::Shape::Quad;
  Engine::Material& still = Engine::Material::Create("Solid");
  still.queue = 1020;  // as woods and walls have it
  leaves.SetSharedMaterial(&still);
  leaves.color = {0, 0.5f, 0, 1};
  Engine::Object* frame = ResourcesManager::LoadSceneObject(MapResController::landSelectEffectPath, true);
  ASSERT_TRUE(frame);
  // Takes a picture with the frame and one without it and returns how far they differ. It leaves
  // the frame switched off, so it can be called again after the material has changed.
  auto difference = [&] {
    frame->SetActive(true);
    Pass(5);
    const Engine::Image chosen = Engine::TheScreen().TakePicture();
    frame->SetActive(false);
    Pass(1);
    return DifferenceBetween(chosen, Engine::TheScreen().TakePicture());
  };
  EXPECT_GT(difference(), 50);
  // Shape, place and colour stay the same, so the material alone decides that the frame is now
  // hidden completely.
  leaves.SetSharedMaterial(&Engine::Material::Create("Sprite"));  // as figures have it
  EXPECT_EQ(difference(), 0);
}

// A window that keeps its picture is given the changes alone. FRAMES=20000 SEED=5 goes on for longer, another
// way.
TEST_F(Island, LeavesNothingOldOnAWindowWhileItIsTouched) {
  Engine::LogCapture quiet;
  Engine::LoadScene("pages/play");
  Engine::TheWorld().SendMessage("Page", "Show", "middle");
  Pass(100);
  Engine::TheScreen().TakePicture();  // a painter needs a context
  Engine::Painter painter;
  Engine::RenderTexture& picture = Engine::RenderTexture::Create("Picture", 640, 360);
  Engine::RenderTexture& window = Engine::RenderTexture::Create("Window", 640, 360);
  Engine::RenderTexture& whole = Engine::RenderTexture::Create("Whole", 640, 360);
  Engine::Matrix lastView(1);
  // Reads a number from the environment or takes the usual one. strtoull gives 0 for text that
  // does not begin with a number.
  auto numberFrom = [](const char* variable, uint64_t usual) {
    const char* wanted = std::getenv(variable);
    return wanted ? std::strtoull(wanted, nullptr, 10) : usual;
  };
  // The standard fixes the sequence of this generator, so the same seed repeats the same touches
  // and a failure can be replayed.
  std::mt19937_64 random(numberFrom("SEED", 1));
  auto anyPlace = [&] { return Engine::Vector2(random() % 640, random() % 360); };
  for (uint64_t frame = 1, frames = numberFrom("FRAMES", 1000); frame <= frames; frame++) {
    constexpr uint64_t pause = 40;  // from touch to touch
    // A press at frame 40 may be followed by moves up to frame 47, about one frame in eight, and
    // is released at 48. The same pattern repeats at 80, 120 and so on.
    if (frame % pause == 0) Engine::Input().Press(anyPlace());
    if (frame % pause < 8 && random() % 8 == 0) Engine::Input().Move(anyPlace());
    if (frame % pause == 8) Engine::Input().Release();
    // 400 is a multiple of 40 too, so the key goes down in the same frame as a press.
    if (frame % 400 == 0) Engine::Input().KeyDown("Escape");
    if (frame % 400 == 1) Engine::Input().KeyUp("Escape");
    Pass(1);
    const std::vector<Engine::DrawItem>& items = Engine::CollectDrawItems();
    const Engine::SceneLook look = Engine::LookOfScene(items);
    // The window receives just the areas that the painter reports as changed. An area missing from
    // the list would leave old pixels there, which the comparison with the picture brings to
    // light.
    for (const Engine::PixelArea& area : painter.DrawSceneQuickly(items, look, picture))
      painter.frames.Copy(picture, window, area);
    const Engine::Matrix view = Engine::Camera::Main()->View();
    // std::exchange stores the new view and returns the one of the frame before, so this is true
    // when the camera did not move between the two frames.
    const bool isStill = std::exchange(lastView, view) == view;
    if (frame % 5) continue;
    const Engine::Image seen = painter.frames.Read(window);
    // The window is a copy, so here the pixels must be equal, while the check against a fresh
    // painter allows for a small difference.
    ASSERT_EQ(seen.pixels, painter.frames.Read(picture).pixels) << "frame " << frame;
    if (frame % 50 || !isStill) continue;  // a ground that slides is a copy
    // Made anew for the check, so it has no earlier picture to reuse and leaves what the tested
    // painter remembers alone.
    Engine::Painter fresh;
    fresh.DrawSceneQuickly(items, look, whole);
    ASSERT_LE(DifferenceBetween(seen, fresh.frames.Read(whole)), unseenDifference) << "frame " << frame;
  }
}

TEST_F(Island, LooksTheSameWhileItIsDragged) {
  Engine::LogCapture quiet;
  Engine::LoadScene("pages/island");
  Engine::TheWorld().SendMessage("Page", "Show", "battle");
  Pass(300);
  Engine::TheScreen().TakePicture();  // a painter needs a context
  Engine::Painter painter;
  Engine::RenderTexture& dragged = Engine::RenderTexture::Create("Dragged", 640, 360);
  Engine::RenderTexture& whole = Engine::RenderTexture::Create("Whole", 640, 360);
  // The ground is copied along as the view moves, so pixels may differ slightly; the limit is for
  // the mean over the pixel values and not for a single one.
  constexpr double unseen = 1;  // of 255, on average
  Engine::Object& eye = Engine::Camera::Main()->object;
  for (int32_t frame = 1; frame <= 40; frame++) {
    // A small move in each frame keeps the ground sliding, so errors of copying could add up until
    // the checks at frames 20 and 40.
    eye.SetPosition(eye.Position() + Engine::Vector3(0.13f, 0, 0.07f));
    Pass(1);
    const std::vector<Engine::DrawItem>& items = Engine::CollectDrawItems();
    const Engine::SceneLook look = Engine::LookOfScene(items);
    painter.DrawSceneQuickly(items, look, dragged);
    // Ten more frames are drawn before the check at 40, so what was let go and comes into view
    // again has to be brought back.
    if (frame == 30) {
      // Nobody drags it for a while, and the chip lets go of what is not seen.
      Engine::Time().Advance(20);
      painter.memory.LetGoOfUnseen(items);
    }
    if (frame % 20) continue;
    Engine::Painter fresh;
    fresh.DrawSceneQuickly(items, look, whole);
    const Engine::Image seen = painter.frames.Read(dragged), expected = fresh.frames.Read(whole);
    double difference = 0;
    for (size_t i = 0; i < seen.pixels.size(); i++)
      difference += std::abs(seen.pixels[i] - expected.pixels[i]);
    EXPECT_LT(difference / static_cast<double>(seen.pixels.size()), unseen) << "frame " << frame;
  }
}

}  // namespace
}  // namespace HotFix_Project
