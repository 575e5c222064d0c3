// What an object carries and does. A component lives with its object; the frame loop calls what it overrides,
// in this order: OnCreate (inside Add, or when a sleeping object first becomes active), OnEnable, OnStart
// (once, before its first update), then FixedUpdate, Update and LateUpdate frame by frame while it is live,
// and OnDisable and OnDestroy at its end. An exception in one of them is logged and ends that call only.
#pragma once

#include <cstdint>
#include <string_view>
#include <type_traits>

#include "engine/base/Ref.h"
#include "engine/base/TypeName.h"

namespace Engine {

class Component;
class Fields;
class Object;

// Which callbacks a class has: what it does not override is never called.
struct ComponentType {
  enum Callbacks : uint32_t { hasUpdate = 1, hasLateUpdate = 2, hasFixedUpdate = 4, hasStart = 8 };
  const char* name;
  Component* (*create)();
  uint32_t callbacks;
};

class Component : public Referable {
 public:
  Object& object;

  bool IsEnabled() const { return enabled; }
  void SetEnabled(bool enabled);
  // Enabled, on an object that is active in the scene.
  bool IsLive() const { return live; }
  const ComponentType& Type() const { return *type; }

  virtual void Describe(Fields&) {}
  // An animation has written fields.
  virtual void OnFieldsAnimated() {}

  virtual void OnCreate() {}
  virtual void OnEnable() {}
  virtual void OnStart() {}
  virtual void FixedUpdate() {}
  virtual void Update() {}
  virtual void LateUpdate() {}
  // object.IsActive() tells whether the object itself was switched off or one above it.
  virtual void OnDisable() {}
  virtual void OnDestroy() {}
  virtual void OnPause(bool) {}
  virtual void OnFocus(bool) {}
  virtual void OnQuit() {}
  // A message from outside the program, sent to an object by name, or an event of an animation.
  virtual void OnMessage(std::string_view, std::string_view) {}

 protected:
  Component();  // only inside Object::Add

 private:
  friend class Object;
  friend class World;
  void RefreshLive();

  const ComponentType* type = nullptr;
  bool enabled = true;
  bool live = false;
  bool created = false;
  bool started = false;
  bool destroying = false;
  int32_t updateIndex[3] = {-1, -1, -1};  // in the world's lists of updates, late updates and fixed steps
};

namespace ComponentDetails {

template <class T, auto method>
constexpr bool Overrides() {
  return !std::is_same_v<decltype(method), void (Component::*)()>;
}

template <class T>
constexpr uint32_t CallbacksOf() {
  return (Overrides<T, &T::Update>() ? ComponentType::hasUpdate : 0u) |
         (Overrides<T, &T::LateUpdate>() ? ComponentType::hasLateUpdate : 0u) |
         (Overrides<T, &T::FixedUpdate>() ? ComponentType::hasFixedUpdate : 0u) |
         (Overrides<T, &T::OnStart>() ? ComponentType::hasStart : 0u);
}

}  // namespace ComponentDetails

template <class T>
const ComponentType& ComponentTypeOf() {
  static const ComponentType type{FullName<T>().c_str(), []() -> Component* { return new T(); },
                                  ComponentDetails::CallbacksOf<T>()};
  return type;
}

// Names a class for templates and scene files. The engine's own are in ComponentTypes.cpp.
void RegisterComponentType(std::string_view name, const ComponentType& type);
template <class T>
void RegisterComponent(std::string_view name) {
  RegisterComponentType(name, ComponentTypeOf<T>());
}
const ComponentType* FindComponentType(std::string_view name);

}  // namespace Engine
