// An interface of 1920 by 1080 with a layer for effects, the client's own content, and a clock that the test
// moves in steps of a fiftieth of a second.
#pragma once

#include <gtest/gtest.h>

#include "Code/Framework/GameInstance.h"
#include "boot/ComponentTypes.h"
#include "demo/LocalResources.h"
#include "engine/assets/Resources.h"
#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/kit/DrawPanel.h"
#include "engine/kit/UIRoot.h"
#include "engine/kit/Widget.h"
#include "engine/scene/Loop.h"

namespace HotFix_Project {

using namespace Engine;

class EffectScreen : public testing::Test {
 protected:
  EffectScreen() {
    Time().UseManual();
    Resources::SetFolder(CONTENT);
    RegisterGameTypes();
    UseLocalResources();
    GameInstance::SetUIEffectLayer(&layer.object);
  }
  ~EffectScreen() override { ResetGlobals(); }

  static void Pass(double seconds) {
    for (int frames = static_cast<int>(std::lround(seconds * 50)); frames > 0; frames--) {
      Time().Advance(0.02);
      Loop().RunFrame();
    }
  }
  std::string Told() { return std::exchange(story, ""); }

  template <class T>
  T& Add(const char* name) {
    return AddChild<T>(layer.object, name);
  }

  UIRoot& root = UIRoot::Create();
  DrawPanel& layer = AddChild<DrawPanel>(root.object, "Effects");
  std::string story;
};

}  // namespace HotFix_Project
