// References to what the engine may destroy under its holders: scene objects, components, assets.
// A Ref reads as none from the moment its thing is destroyed; it never keeps the thing alive.
#pragma once

#include <cstdint>
#include <functional>

namespace Engine {

class Referable;

struct ReferenceSlot {
  Referable* thing = nullptr;
  uint32_t generation = 0;
};

class Referable {
 public:
  Referable();
  virtual ~Referable();
  Referable(const Referable&) = delete;
  Referable& operator=(const Referable&) = delete;

  // Unique among everything that lives, and never used twice in one run.
  int64_t InstanceId() const { return instanceId; }

 protected:
  // Makes every reference read as none now, ahead of the destructor.
  void ForgetReferences();

 private:
  template <class T>
  friend class Ref;

  ReferenceSlot* slot;
  int64_t instanceId;
};

[[noreturn]] void ThrowNoneReference(const char* type);

template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(const T* thing) {
    if (!thing) return;
    slot = static_cast<const Referable*>(thing)->slot;
    if (slot) generation = slot->generation;
  }
  template <class Derived>
  requires std::is_convertible_v<Derived*, T*>
  Ref(const Ref<Derived>& other) : Ref(other.Get()) {}

  T* Get() const { return slot && slot->generation == generation ? static_cast<T*>(slot->thing) : nullptr; }
  explicit operator bool() const { return Get() != nullptr; }
  // It named something, and that is gone; a reference that never named anything is not lost.
  bool IsLost() const { return slot && !Get(); }
  operator T*() const { return Get(); }
  T* operator->() const { return &**this; }
  T& operator*() const {
    T* thing = Get();
    if (!thing) ThrowNoneReference(__PRETTY_FUNCTION__);
    return *thing;
  }
  // Two references to things that are gone are equal: both are none.
  bool operator==(const Ref& other) const { return Get() == other.Get(); }
  template <class Other>
  requires std::is_convertible_v<Other*, const T*>
  bool operator==(Other* other) const {
    return Get() == other;
  }
  bool operator==(std::nullptr_t) const { return !Get(); }

 private:
  ReferenceSlot* slot = nullptr;
  uint32_t generation = 0;
};

}  // namespace Engine

template <class T>
struct std::hash<Engine::Ref<T>> {
  size_t operator()(const Engine::Ref<T>& reference) const noexcept {
    return std::hash<const void*>()(reference.Get());
  }
};
