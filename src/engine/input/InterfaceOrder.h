// How the interface's areas lie above each other, and what of them can be seen: the picker asks, and whoever
// draws the interface answers.
#pragma once

#include <cstdint>

#include "engine/base/Math.h"

namespace Engine {

class Object;

struct InterfaceOrder {
  int64_t (*rank)(const Object& object) = [](const Object&) -> int64_t { return 0; };
  bool (*shows)(const Object& object, Vector3 worldPoint) = [](const Object&, Vector3) { return true; };
};
void SetInterfaceOrder(const InterfaceOrder& order);

}  // namespace Engine
