// Watches things fly to a place on the interface: it dips at each arrival, and flashes at the last one.
#pragma once

#include "engine/scene/Timer.h"
#include "ui/effects/AnimEffect.h"

namespace HotFix_Project {

class UIEffectControllerComponent;

class UITargetPosMonitor : public BaseAnimEffectMonitor {
 public:
  // No path: it doesn't flash.
  UITargetPosMonitor(std::vector<TemplateConfigPtr> configs, Engine::Object* tran,
                     std::string effectPath = "");
  ~UITargetPosMonitor() override { Dispose(); }

  void OnStageAnimDone(Engine::Object* go) override;
  void OnAllAnimDone(const BaseTemplateConfig::ObjectList& list) override;
  void Dispose() override;

 private:
  void InitEffect();
  void UnloadEffect();

  Engine::Ref<Engine::Object> _targetTran, _effectObj;
  std::string _effectPath;
  Engine::Ref<UIEffectControllerComponent> _effect;
  Engine::Tween _tweener;
  Engine::TimerHandle _handle;
};

}  // namespace HotFix_Project
