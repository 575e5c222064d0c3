// How much a device can draw: its class, and what the client draws on devices of that class.
#pragma once

#include <cstdint>

#include "Code/Framework/core/Names.h"

namespace Engine {
class Camera;
class Object;
}  // namespace Engine

namespace HotFix_Project {

struct DeviceLevelSetting {
  enum class DeviceLevel : int32_t { None = -1, Low, Medium, High };
  // Found out once, unless the settings say it.
  static DeviceLevel CURR_DEVICE_LEVEL();
  static const char* ToText(DeviceLevel level);
};

struct LevelSetting {
  struct Scene3D {
    bool m_bShowTinyModel, m_bShowGFX;
    int32_t m_nMaxLOD;
    bool m_bRealtimeLight, m_bReflectionProbe, m_bLightmapDir;
  } m_Scene3DLevel;
  struct Character3D {
    int32_t m_nMaxLOD, m_nCastShadow;
    bool m_bReceiveShadow;
  } m_Character3DLevel;
  struct CameraScene3D {
    bool m_bBloom;
  } m_CameraScene3DLevel;
  struct CameraBigMap {
    bool bloom;
  } m_CameraBigMapLevel;
  struct Ensemble {
    int32_t m_nQualityLevel, m_nShadowResolution, m_nAntiAliasing;
  } m_EnsembleLevel;

  static const LevelSetting Low, Medium, High;
  static const LevelSetting& JudgeDeviceLevel();

  // The one in use.
  static const LevelSetting& CurrentSetting();
  static void SetCurrentSetting(const LevelSetting& setting);
};

struct QualityManager {
  static void SetEnsembleQuality(const LevelSetting::Ensemble& level);
  // Also of all objects tagged "Tiny" and "GFX", wherever they are. Nothing without a root.
  static void SetSceneQuality(Engine::Object* root, const LevelSetting::Scene3D& level);
  static void SetCharacterQuality(Engine::Object* root, const LevelSetting::Character3D& level);
  static void SetCameraScene3DQuality(Engine::Camera* camera, const LevelSetting::CameraScene3D& level);
  static void SetCameraBigMapQuality(Engine::Camera* camera, const LevelSetting::CameraBigMap& level);
};

}  // namespace HotFix_Project
