// Its object appears late, every time it is shown.
#pragma once

#include "Code/Framework/core/Names.h"
#include "engine/scene/Component.h"
#include "engine/scene/Timer.h"

namespace HotFix_Project {

class Delay : public Engine::Component {
 public:
  float delayTime = 1;

  void Describe(Engine::Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override { isDelayActive = false; }

 private:
  void DelayFunc();

  bool isDelayActive = false;
  Engine::TimerHandle waiting;
};

}  // namespace HotFix_Project
