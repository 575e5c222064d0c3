/*
 * Sorts the device into a class and applies the drawing limits that go with it. CURR_DEVICE_LEVEL
 * settles the class, JudgeDeviceLevel maps it to one of three constant presets, and CurrentSetting
 * keeps a pointer to the one in use. The QualityManager functions don't look at that pointer: they
 * write the part of a preset that the caller passes to the device, to the renderers below a root
 * or to a camera's bloom.
 */
#include "Code/Framework/scene/LevelSetting.h"

#include "Code/Framework/core/Settings.h"
#include "Code/Framework/scene/BloomEffect.h"
#include "Code/Framework/scene/GameInstance.h"
#include "engine/base/Global.h"
#include "engine/device/Device.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Shader.h"
#include "engine/scene/Object.h"

namespace HotFix_Project {

using Engine::Object;
using DeviceLevel = DeviceLevelSetting::DeviceLevel;

namespace {

struct State {
  DeviceLevel deviceLevel = DeviceLevel::None;
  const LevelSetting* current = nullptr;
};
constinit Engine::Global<State> state;

// With more than four processors, one shortfall is enough for Low. Given 8 processors and 6000
// megabytes, 2000 MHz is Low, 2001 to 2350 is Medium and 2351 is High.
DeviceLevel JudgeDevice(const Engine::Device& device) {
  int32_t megahertz = device.processorMegahertz;
  if (device.processorCount <= 4) {
    // The one chip with few processors that keeps up.
    bool isFast = device.graphicsVendor == "Qualcomm" &&
                  device.graphicsName.find("Adreno") != std::string::npos &&
                  device.graphicsName.find("530") != std::string::npos && megahertz >= 2000;
    return isFast ? DeviceLevel::Medium : DeviceLevel::Low;
  }
  if (device.processorCount < 8 || megahertz <= 2000 || device.memoryMegabytes < 4000)
    return DeviceLevel::Low;
  return megahertz >= 2351 ? DeviceLevel::High : DeviceLevel::Medium;
}

// Does nothing without a camera, or when its object has no BloomEffect.
void SetBloom(Engine::Camera* camera, bool on) {
  auto* bloom = camera ? camera->object.Get<BloomEffect>() : nullptr;
  if (bloom) bloom->SetEnabled(on);
}

void ShowTagged(const char* tag, bool show) {
  for (Object* object : Object::FindAllByTag(tag)) object->SetActive(show);
}

// For all materials of that shader.
void SetMaximumLod(const Engine::Renderer& renderer, int32_t lod) {
  // The value is held by the shader, not by the renderer, so whichever of SetSceneQuality and
  // SetCharacterQuality ran last decides it for both.
  const Engine::Material* material = renderer.SharedMaterial();
  if (material && material->shader == GameInstance::CustomeStandardShader)
    Engine::Shader::Find(material->shader).values.floats.Set("_MaxLOD", static_cast<float>(lod));
}

}  // namespace

DeviceLevel DeviceLevelSetting::CURR_DEVICE_LEVEL() {
  using Quality = HotFix::Settings::Quality;
  // Once a class is stored, a quality changed in the settings has no effect here.
  if (state->deviceLevel == DeviceLevel::None) {
    Quality wanted = HotFix::TheSettings().quality;
    // A chosen quality is shifted down by one: 1 becomes Low, 2 Medium and 3 High. Both enums must
    // keep the same order for this.
    state->deviceLevel = wanted == Quality::Automatic
                             ? JudgeDevice(Engine::TheDevice())
                             : static_cast<DeviceLevel>(static_cast<int32_t>(wanted) - 1);
  }
  return state->deviceLevel;
}

const char* DeviceLevelSetting::ToText(DeviceLevel level) {
  constexpr const char* names[] = {"None", "Low", "Medium", "High"};
  // None is -1, hence the shift: Low, which is 0, reads names[1].
  return names[static_cast<int32_t>(level) + 1];
}

// The values go by position, in the order of the struct's groups and fields, so a field that is
// moved there must be moved in all three presets. The last group here means quality level 3,
// shadow resolution 1 and anti-aliasing 2.
constinit const LevelSetting LevelSetting::Low{
    {false, false, 100, false, false, false}, {100, 0, false}, {false}, {false}, {3, 1, 2}};
constinit const LevelSetting LevelSetting::Medium{
    {true, false, 200, true, true, true}, {200, 1, true}, {false}, {false}, {4, 1, 4}};
constinit const LevelSetting LevelSetting::High{
    {true, true, 300, true, true, true}, {300, 1, true}, {true}, {true}, {5, 3, 8}};

const LevelSetting& LevelSetting::JudgeDeviceLevel() {
  switch (DeviceLevelSetting::CURR_DEVICE_LEVEL()) {
    case DeviceLevel::Low:
      return Low;
    case DeviceLevel::High:
      return High;
    default:
      return Medium;
  }
}

const LevelSetting& LevelSetting::CurrentSetting() {
  if (!state->current) state->current = &JudgeDeviceLevel();
  return *state->current;
}
// Only the address is kept, so the setting must live as long as it is in use, as the three presets
// do.
void LevelSetting::SetCurrentSetting(const LevelSetting& setting) { state->current = &setting; }

void QualityManager::SetEnsembleQuality(const LevelSetting::Ensemble& level) {
  Engine::Device& device = Engine::TheDevice();
  device.antiAliasing = level.m_nAntiAliasing;
  device.shadowResolution = level.m_nShadowResolution;
  device.qualityLevel = level.m_nQualityLevel;
}

void QualityManager::SetSceneQuality(Object* root, const LevelSetting::Scene3D& level) {
  if (!root) return;
  ShowTagged("Tiny", level.m_bShowTinyModel);
  ShowTagged("GFX", level.m_bShowGFX);
  for (const Engine::Renderer* renderer : root->GetAllBelow<Engine::Renderer>(true))
    SetMaximumLod(*renderer, level.m_nMaxLOD);
}

void QualityManager::SetCharacterQuality(Object* root, const LevelSetting::Character3D& level) {
  if (!root) return;
  for (Engine::Renderer* renderer : root->GetAllBelow<Engine::Renderer>(true)) {
    SetMaximumLod(*renderer, level.m_nMaxLOD);
    // The setting is a number: 0 in Low switches shadows off, 1 in Medium and High switches them
    // on.
    renderer->castsShadow = level.m_nCastShadow != 0;
    renderer->receivesShadow = level.m_bReceiveShadow;
  }
}

void QualityManager::SetCameraScene3DQuality(Engine::Camera* camera,
                                             const LevelSetting::CameraScene3D& level) {
  SetBloom(camera, level.m_bBloom);
}
void QualityManager::SetCameraBigMapQuality(Engine::Camera* camera, const LevelSetting::CameraBigMap& level) {
  SetBloom(camera, level.bloom);
}

}  // namespace HotFix_Project
