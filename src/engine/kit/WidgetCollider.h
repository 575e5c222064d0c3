// Makes a widget touchable. Of all areas under a finger, the one drawn topmost gets the touch: by its panel,
// then by its place in it. What a panel clips away can't be touched.
#pragma once

#include "engine/input/Picker.h"

namespace Engine {

class Widget;

class WidgetCollider : public BoxCollider {
 public:
  float Hit(const Ray& ray) const override;
  int64_t Rank() const override;
  void OnEnable() override;
};

// Where there is none yet; the collider then follows the widget's size.
WidgetCollider& MakeTouchable(Widget& widget);

}  // namespace Engine
