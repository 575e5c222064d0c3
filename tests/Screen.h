// A screen of 1920 by 1080 with the root of an interface, a finger, and a clock that tests drive.
#pragma once

#include <gtest/gtest.h>

#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/input/Input.h"
#include "engine/kit/Touching.h"
#include "engine/kit/UIRoot.h"
#include "engine/scene/Loop.h"
#include "tests/CalmFinger.h"

namespace Engine {

// The constructor puts the clock under manual control, so time moves only when a test runs frames
// through the helpers, and the destructor clears what the test left in the globals.
class TestScreen : public testing::Test {
 protected:
  TestScreen() {
    Time().UseManual();
    finger = {};
  }
  ~TestScreen() override { ResetGlobals(); }

  template <class T>
  T& Add(const char* name, Vector2 place = Vector2(0)) {
    return Add<T>(name, place, root.object);
  }
  template <class T>
  T& Add(const char* name, Vector2 place, Object& parent) {
    Object& object = Object::Create(name, &parent);
    object.layer = interfaceLayer;
    object.SetLocalPosition({place, 0});
    return object.Add<T>();
  }

  // The clock advances before the frame runs, so the frame already sees the new time.
  static void Frame(int32_t count = 1) {
    for (int32_t i = 0; i < count; i++) {
      Time().Advance(0.02);
      Loop().RunFrame();
    }
  }
  // One second is 50 frames. Rounding keeps a quotient that falls just short of a whole number
  // from losing a frame.
  static void Pass(double seconds) { Frame(static_cast<int32_t>(std::lround(seconds / 0.02))); }

  // Points from the middle of the screen, in units.
  static void Press(Vector2 point) {
    Input().Press(point + Vector2(960, 540));
    Frame();
  }
  static void Move(Vector2 point) {
    Input().Move(point + Vector2(960, 540));
    Frame();
  }
  static void Release() {
    Input().Release();
    Frame();
  }
  static void Tap(Vector2 point) {
    // Press and release run a frame apart, so the interface sees the finger down before it goes
    // up.
    finger.MoveTo(point, Frame);
    Press(point);
    Release();
  }

  UIRoot& root = UIRoot::Create();

 private:
  // Static because Tap is; the constructor replaces it so that no state passes from one test to
  // the next.
  static inline CalmFinger finger;
};

}  // namespace Engine
