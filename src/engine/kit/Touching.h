// How the interface answers to touches. Any BoxCollider on an object of the interface can be touched; of all
// that lie under a finger, the one drawn topmost gets the touch: by its panel, then by its widget, or by the
// topmost one below it. What a panel clips away, or has faded to nothing, can't be touched.
#pragma once

#include "engine/input/Picker.h"

namespace Engine {

class Widget;

// A collider that keeps to the widget's size.
BoxCollider& MakeTouchable(Widget& widget);

int64_t RankOnInterface(const Object& object);
bool ShowsOnInterface(const Object& object, Vector3 worldPoint);

}  // namespace Engine
