// A fresh engine on a clock that the test steps.
#pragma once

#include <gtest/gtest.h>

#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/scene/Loop.h"
#include "engine/scene/World.h"

class Timing : public testing::Test {
 protected:
  Timing() { Engine::Time().UseManual(); }
  ~Timing() override { Engine::ResetGlobals(); }

  void Step(double seconds = 0.1) {
    Engine::Time().Advance(seconds);
    Engine::Loop().RunFrame();
  }
  // In frames of a tenth of a second.
  void Pass(double seconds) {
    for (int frames = static_cast<int>(seconds * 10 + 0.5); frames > 0; frames--) Step();
  }
  std::string Told() { return std::exchange(story, ""); }

  std::string story;
};
