// The first thing that runs: a component of the start scene that brings up the launcher, and with it the
// game. It stays through all scenes: its loading screen shows until the world does.
#pragma once

#include <memory>

#include "boot/LancherContext.h"
#include "engine/scene/Component.h"

namespace HotFix {

class Main : public Engine::Component {
 public:
  Main();
  ~Main() override;
  void Dispose();

  void OnCreate() override;
  void OnStart() override;
  void Update() override;
  void OnPause(bool pause) override;

 private:
  void InitStateMachine();
  void OnAwakeScreen();

  std::unique_ptr<LancherContext> context;
  std::unique_ptr<LancherMachine> stateMachine;
};

}  // namespace HotFix
