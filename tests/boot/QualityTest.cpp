/*
 * Checks the choices that fit the picture to the device: a level from its processor, memory and
 * graphics chip, a size to draw at from its screen, and the objects, shaders and camera passes
 * that a level allows. The first two are calculations tested by tables of cases at their limits.
 * The last applies levels to a small scene and depends on order, since the quality of the scene
 * and that of the characters set the same shader value.
 */
#include "Code/Framework/scene/BloomEffect.h"
#include "Code/Framework/scene/LevelSetting.h"
#include "boot/ScreenSetting.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Shader.h"
#include "tests/boot/Client.h"

namespace HotFix_Project {

using DeviceLevel = DeviceLevelSetting::DeviceLevel;

TEST(Quality, GoesByTheDevice) {
  struct Case {
    int32_t processors, megahertz, megabytes;
    const char *vendor, *graphics;
    DeviceLevel level;
  };
  // With four processors, 2000 megahertz suffice for Medium, but vendor and chip must match to the
  // letter. With eight, the speed must be above 2000 for Medium, and 2351 gives High. Too little
  // memory outweighs speed: at 2351 megahertz, 4000 megabytes give High and 3999 give Low.
  for (const Case& c : std::initializer_list<Case>{
           {4, 2000, 8000, "Qualcomm", "Adreno (TM) 530", DeviceLevel::Medium},
           {4, 1999, 8000, "Qualcomm", "Adreno (TM) 530", DeviceLevel::Low},
           {4, 2000, 8000, "qualcomm", "Adreno (TM) 530", DeviceLevel::Low},
           {4, 2000, 8000, "Qualcomm", "Adreno (TM) 540", DeviceLevel::Low},
           {6, 3000, 8000, "", "", DeviceLevel::Low},
           {8, 2000, 8000, "", "", DeviceLevel::Low},
           {8, 2001, 4000, "", "", DeviceLevel::Medium},
           {8, 2351, 4000, "", "", DeviceLevel::High},
           {8, 2351, 3999, "", "", DeviceLevel::Low},
       }) {
    Engine::Device& device = Engine::TheDevice();
    device.processorCount = c.processors;
    device.processorMegahertz = c.megahertz;
    device.memoryMegabytes = c.megabytes;
    device.graphicsVendor = c.vendor;
    device.graphicsName = c.graphics;
    EXPECT_EQ(DeviceLevelSetting::CURR_DEVICE_LEVEL(), c.level) << c.processors << " " << c.megahertz;
    // Starts the next case from a fresh device. These tests have no fixture that would clear the
    // globals for them.
    Engine::ResetGlobals();
  }
  HotFix::TheSettings().quality = HotFix::Settings::Quality::High;
  Engine::TheDevice().processorCount = 2;
  // The addresses are compared because the levels are shared objects: the very one named High must
  // come back.
  EXPECT_EQ(&LevelSetting::JudgeDeviceLevel(), &LevelSetting::High) << "the settings know better";
  Engine::ResetGlobals();
}

TEST(Quality, DrawsFewerPixelsOnLargeScreens) {
  struct Case {
    Engine::Vector2Int screen;
    bool isSlow;
    Engine::Vector2Int drawn;
  };
  // Large screens are reduced with their proportions kept: 2048 by 1536 becomes 1080 by 810. On a
  // slow device 1920 by 1080 goes down to 1080 by 607.5, and the half is cut off. A long screen of
  // 2340 by 1080 keeps 810 lines even there, and the small screens are left as they are.
  for (const Case& c : std::initializer_list<Case>{
           {{1920, 1080}, false, {1440, 810}},
           {{1920, 1080}, true, {1080, 607}},
           {{1280, 720}, true, {1280, 720}},
           {{2560, 1440}, false, {1440, 810}},
           {{2340, 1080}, true, {1755, 810}},
           {{2048, 1536}, false, {1080, 810}},
           {{2048, 1536}, true, {810, 607}},
           {{1024, 768}, true, {1024, 768}},
       })
    EXPECT_EQ(HotFix::ScreenSetting::ScreenInch(c.screen, c.isSlow), c.drawn)
        << c.screen.x << " " << c.isSlow;
}

TEST_F(Client, DrawsWhatTheQualityAllows) {
  using Engine::Object;
  Object &room = Object::Create("Room"), &tiny = Object::Create("Cup"), &smoke = Object::Create("Smoke");
  tiny.tag = "Tiny";
  smoke.tag = "GFX";
  auto& hero = Object::Create("Hero", &room).Add<Engine::MeshRenderer>();
  Engine::Material& material = Engine::Material::Create("Res/Shaders/CustomStandard");
  hero.SetSharedMaterial(&material);
  // Looks the value up anew at each call, because it belongs to the shader and not to the hero's
  // own material.
  auto lod = [&] { return *Engine::Shader::Find(material.shader).values.floats.Find("_MaxLOD"); };
  Object& eye = Object::Create("Camera");
  auto& camera = eye.Add<Engine::Camera>();
  auto& bloom = eye.Add<BloomEffect>();

  const LevelSetting &low = LevelSetting::Low, &high = LevelSetting::High;
  QualityManager::SetSceneQuality(nullptr, low.m_Scene3DLevel);
  EXPECT_TRUE(tiny.IsActive()) << "without a root nothing changes";
  QualityManager::SetSceneQuality(&room, LevelSetting::Medium.m_Scene3DLevel);
  EXPECT_TRUE(tiny.IsActive());
  // The smoke is hidden although it is no child of the room, so the tag decides and not the place
  // below the root. Medium still shows what is tagged as tiny.
  EXPECT_FALSE(smoke.IsActive());
  EXPECT_EQ(lod(), 200);

  // Lowers the shader's limit from 200 to 100 and turns off both kinds of shadow on the renderers
  // below the room.
  QualityManager::SetCharacterQuality(&room, low.m_Character3DLevel);
  EXPECT_EQ(lod(), 100);
  EXPECT_FALSE(hero.castsShadow || hero.receivesShadow);

  // A missing camera is passed over, like a missing root above.
  QualityManager::SetCameraBigMapQuality(nullptr, low.m_CameraBigMapLevel);
  QualityManager::SetCameraBigMapQuality(&camera, low.m_CameraBigMapLevel);
  EXPECT_TRUE(camera.passes.empty());
  QualityManager::SetCameraScene3DQuality(&camera, high.m_CameraScene3DLevel);
  EXPECT_EQ(camera.passes.size(), 1u);
  // The bloom sits on the camera's own object and is switched together with the passes.
  EXPECT_TRUE(bloom.IsEnabled());
}

}  // namespace HotFix_Project
