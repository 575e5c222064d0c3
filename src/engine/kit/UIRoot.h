// The root of the interface: scales everything below it so that the screen is `manualHeight` units high. On a
// screen too narrow for `minimumWidth` the interface becomes smaller instead of being cut off.
#pragma once

#include "engine/draw/Camera.h"
#include "engine/scene/Component.h"
#include "engine/scene/Object.h"

namespace Engine {

constexpr int32_t interfaceLayer = 5;

class UIRoot : public Component {
 public:
  int32_t manualWidth = 1920, manualHeight = 1080;  // of the design
  int32_t minimumWidth = 1440;                      // 4:3

  // A root with its camera, which sees the interface layer.
  static UIRoot& Create(std::string name = "UIRoot");
  // The one above an object, or none.
  static UIRoot* Of(const Object& object) { return object.GetAbove<UIRoot>(); }

  Vector2 Size() const;               // of the screen, in units
  float PixelSizeAdjustment() const;  // units to a pixel
  Camera* GetCamera() const;

  void UpdateScale();
  void OnEnable() override { UpdateScale(); }
  void Describe(Fields& fields) override;
};

// The camera that shows an object: the first live one that sees its layer.
Camera* FindCameraForLayer(int32_t layer);

}  // namespace Engine
