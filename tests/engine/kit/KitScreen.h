// A screen of 1920 by 1080 with an empty interface, and a finger. Places are units from the screen's middle.
#pragma once

#include <gtest/gtest.h>

#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/device/Device.h"
#include "engine/input/Input.h"
#include "engine/kit/DrawPanel.h"
#include "engine/kit/Layout.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/kit/Touching.h"
#include "engine/kit/UIRoot.h"
#include "engine/scene/Loop.h"
#include "tests/CalmFinger.h"

namespace Engine {

// Each test gets a fresh root and panel, and the global state is reset when it ends. Time runs by
// hand, so nothing depends on how fast the machine is.
class KitScreen : public testing::Test {
 protected:
  KitScreen() { Time().UseManual(); }
  ~KitScreen() override { ResetGlobals(); }

  // Only the device changes here; the layout takes up the new size in the next Frame.
  static void SetScreen(int32_t width, int32_t height) {
    TheDevice().screenWidth = width;
    TheDevice().screenHeight = height;
  }
  // A frame lasts 0.02 seconds, so Frame(10) lets 0.2 seconds of animation pass.
  static void Frame(int32_t count = 1) {
    for (int32_t i = 0; i < count; i++) {
      Time().Advance(0.02);
      Loop().RunFrame();
    }
  }

  template <class T>
  T& Add(const char* name, Object* parent = nullptr) {
    // Without a parent the object goes below the panel. The panel itself is made by this method
    // too and has to name its parent, as it doesn't exist yet.
    Object& object = Object::Create(name, parent ? parent : &panel.object);
    object.layer = interfaceLayer;
    return object.Add<T>();
  }
  template <class T = Widget>
  T& AddBox(const char* name, Vector2 place, int32_t width, int32_t height, Object* parent = nullptr) {
    T& widget = Add<T>(name, parent);
    widget.SetSize(width, height);
    widget.object.SetLocalPosition({place, 0});
    return widget;
  }
  TextureWidget& AddPicture(const char* name, Vector2 place, int32_t width, int32_t height,
                            Object* parent = nullptr) {
    TextureWidget& picture = AddBox<TextureWidget>(name, place, width, height, parent);
    picture.SetTexture(&Texture::White());
    return picture;
  }

  // Units become pixels by dividing: at 1024 by 768 the width is 1440 units, so a place 720 to the
  // right lies 512 pixels from the middle.
  Vector2 ToScreen(Vector2 place) const {
    return Vector2(TheDevice().screenWidth, TheDevice().screenHeight) / 2.0f +
           place / root.PixelSizeAdjustment();
  }
  void Press(Vector2 place) const {
    Input().Press(ToScreen(place));
    Frame();
  }
  void Move(Vector2 place) const {
    Input().Move(ToScreen(place));
    Frame();
  }
  static void Release() {
    Input().Release();
    Frame();
  }
  // The finger gets Frame to run frames of its own, so a tap may take longer than the press and
  // the release.
  void Tap(Vector2 place) const {
    finger.MoveTo(place, Frame);
    Press(place);
    Release();
  }

  // Declared before the panel, which is created below it.
  UIRoot& root = UIRoot::Create();
  DrawPanel& panel = Add<DrawPanel>("Panel", &root.object);

 private:
  mutable CalmFinger finger;
};

}  // namespace Engine
