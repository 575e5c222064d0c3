// Leads what flies through the map's scene to a place on the interface: it tells where that place lies in the
// scene at the moment, however the camera moves.
#pragma once

#include "engine/draw/Camera.h"
#include "ui/effects/AnimEffect.h"

namespace HotFix_Project {

class UIEffectControllerComponent;

class FollowCameraDynamicPosMonitor : public BaseAnimEffectMonitor {
 public:
  // The path names an effect that lies over the place; none when it is empty.
  FollowCameraDynamicPosMonitor(std::vector<TemplateConfigPtr> templateConfigList, Engine::Object* tran,
                                Engine::Camera* effectCamera, Engine::Camera* uiCamera, std::string path);
  ~FollowCameraDynamicPosMonitor() override { Dispose(); }

  Engine::Vector3 UpdateTargetPos() override;
  void Dispose() override;

 private:
  void InitEffect();
  void UnloadEffect();

  Engine::Ref<Engine::Object> _tran, _effectObj;
  Engine::Ref<Engine::Camera> _effectCamera, _uiCamera;
  std::string _effectPath;
  Engine::Ref<UIEffectControllerComponent> _effect;
};

}  // namespace HotFix_Project
