// A number or a switch of the whole process. It reads and is written like a plain one, and ResetGlobals puts
// back what it was at the start.
//
//   static inline GlobalValue<bool> isRingingOn{true};      isRingingOn = false;
//
// Where a template wants to know the type, *isRingingOn is the bool.
#pragma once

#include <utility>

#include "engine/base/Global.h"

namespace Engine {

template <class T>
class GlobalValue final : GlobalSlot {
 public:
  constexpr explicit GlobalValue(T atStart) : value(atStart), atStart(std::move(atStart)) {}
  GlobalValue(const GlobalValue&) = delete;

  operator const T&() const { return value; }
  const T& operator*() const { return value; }

  GlobalValue& operator=(T other) {
    value = std::move(other);
    if (!std::exchange(isChanged, true)) Link();
    return *this;
  }
  GlobalValue& operator=(const GlobalValue& other) { return *this = other.value; }

 private:
  void Destroy() override {
    value = atStart;
    isChanged = false;
  }

  T value;
  const T atStart;
  bool isChanged = false;
};

}  // namespace Engine
