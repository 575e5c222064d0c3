// A thing in the scene: its place among others, its pose and its components. The engine owns every object;
// hold a Ref<Object>. Destroying happens at the end of the frame, so a plain pointer is good until then.
#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Math.h"
#include "engine/base/Ref.h"
#include "engine/scene/Component.h"

namespace Engine {

class Object final : public Referable {
 public:
  std::string name;
  std::string tag;
  int32_t layer = 0;  // 0 to 31: which cameras see it, which rays meet it

  static Object& Create(std::string name = "Object", Object* parent = nullptr);
  // Copies the whole tree; references inside it lead to their copies. The name gains "(Clone)", the active
  // flag stays, and the pose stays as it is below the new parent.
  static Object& Clone(const Object& original, Object* parent = nullptr);
  // The first active one in the scene, by name or by "Root/Child/Grandchild". None when there is none.
  static Object* FindInScene(std::string_view path);
  static std::vector<Object*> FindAllByTag(std::string_view tag);

  // Components

  template <class T>
  T& Add() {
    return static_cast<T&>(Add(ComponentTypeOf<T>()));
  }
  Component& Add(const ComponentType& type);
  template <class T>
  T* Get() const {
    for (Component* component : components)
      if (T* found = dynamic_cast<T*>(component)) return found;
    return nullptr;
  }
  template <class T>
  T& GetOrAdd() {
    T* found = Get<T>();
    return found ? *found : Add<T>();
  }
  // On this object and below it, in the order of the hierarchy.
  template <class T>
  std::vector<T*> GetAllBelow(bool inactiveToo = false) const {
    std::vector<T*> found;
    CollectBelow(found, inactiveToo);
    return found;
  }
  template <class T>
  T* GetBelow(bool inactiveToo = false) const {
    if (!inactiveToo && !activeInScene) return nullptr;
    if (T* found = Get<T>()) return found;
    for (Object* child : children)
      if (T* found = child->GetBelow<T>(inactiveToo)) return found;
    return nullptr;
  }
  // On this object or the nearest one above it.
  template <class T>
  T* GetAbove() const {
    for (const Object* place = this; place; place = place->parent)
      if (T* found = place->Get<T>()) return found;
    return nullptr;
  }
  const std::vector<Component*>& Components() const { return components; }

  // Activity

  void SetActive(bool active);
  bool IsActive() const { return active; }                // its own flag
  bool IsActiveInScene() const { return activeInScene; }  // its own and all above it
  bool IsBeingDestroyed() const { return destroying; }
  // How often it has stopped being active in the scene: what began before that knows it by this.
  uint32_t TimesDeactivated() const { return timesDeactivated; }

  // Hierarchy

  Object* Parent() const { return parent; }
  Object* Root() const;
  void SetParent(Object* newParent, bool keepWorldPose = true);
  const std::vector<Object*>& Children() const { return children; }
  int32_t ChildCount() const { return static_cast<int32_t>(children.size()); }
  Object* Child(int32_t index) const;  // none outside the range
  // Searches pass over what is being destroyed: its successor may have its name.
  Object* FindChild(std::string_view path) const;       // "Body/Button": names of direct children
  Object* FindBelow(std::string_view childName) const;  // at any depth, itself included, in hierarchy order
  bool IsBelow(const Object* other) const;              // or is it
  int32_t SiblingIndex() const;
  void SetSiblingIndex(int32_t index);
  void SetAsLastSibling();
  void SetLayerBelow(int32_t layer);  // of the whole tree
  std::string Path() const;

  // Pose

  const Vector3& LocalPosition() const { return localPosition; }
  const Quaternion& LocalRotation() const { return localRotation; }
  const Vector3& LocalScale() const { return localScale; }
  Vector3 LocalAngles() const { return ToEuler(localRotation); }
  void SetLocalPosition(Vector3 position);
  void SetLocalRotation(Quaternion rotation);
  void SetLocalAngles(Vector3 degrees) { SetLocalRotation(FromEuler(degrees)); }
  void SetLocalScale(Vector3 scale);
  void SetLocalScale(float scale) { SetLocalScale(Vector3(scale)); }
  void ResetPose();

  const Matrix& ToWorld() const;
  Matrix ToLocal() const;
  Vector3 Position() const { return Vector3(ToWorld()[3]); }
  Quaternion Rotation() const;
  Vector3 Angles() const { return ToEuler(Rotation()); }
  Vector3 WorldScale() const;
  void SetPosition(Vector3 position);
  void SetRotation(Quaternion rotation);
  void SetAngles(Vector3 degrees) { SetRotation(FromEuler(degrees)); }
  Vector3 Right() const { return Rotation() * Vector3(1, 0, 0); }
  Vector3 Up() const { return Rotation() * Vector3(0, 1, 0); }
  Vector3 Forward() const { return Rotation() * Vector3(0, 0, 1); }
  void SetForward(Vector3 forward) { SetRotation(LookRotation(forward)); }
  void LookAt(Vector3 point) { SetForward(point - Position()); }
  Vector3 PointToWorld(Vector3 local) const { return TransformPoint(ToWorld(), local); }
  Vector3 PointToLocal(Vector3 world) const { return TransformPoint(ToLocal(), world); }
  // Differs from an earlier value whenever the world pose may have changed since.
  uint32_t PoseVersion() const {
    ToWorld();
    return worldVersion;
  }
  // Differs from an earlier value whenever the pose below the parent, or the parent, may have changed since.
  uint32_t LocalVersion() const { return localVersion; }
  Matrix LocalMatrix() const { return PoseMatrix(localPosition, localRotation, localScale); }
  // While this stands, nothing anywhere has moved.
  static uint64_t PoseChanges();

 private:
  friend class Component;
  friend class World;
  Object() = default;
  ~Object() override = default;

  template <class T>
  void CollectBelow(std::vector<T*>& found, bool inactiveToo) const {
    if (!inactiveToo && !activeInScene) return;
    for (Component* component : components)
      if (T* match = dynamic_cast<T*>(component)) found.push_back(match);
    for (Object* child : children) child->CollectBelow(found, inactiveToo);
  }
  void RefreshActive();
  static void RefreshActive(std::span<Object* const> objects);
  void MarkActive(std::vector<Ref<Object>>& changed);
  void PoseChanged();

  std::vector<Component*> components;
  std::vector<Object*> children;
  Object* parent = nullptr;
  bool active = true;
  bool activeInScene = false;
  bool asleep = false;  // a root that is a template, not part of the scene
  bool keptAcrossScenes = false;
  bool destroying = false;
  bool ending = false;  // its last callbacks run: it moves no more
  uint32_t timesDeactivated = 0;
  int32_t rootIndex = -1;

  Vector3 localPosition{0}, localScale{1};
  Quaternion localRotation{1, 0, 0, 0};
  // The world matrix, and by which state of the world and of the parent it was made.
  mutable Matrix world{1};
  mutable uint64_t checkedAt = 0;
  uint32_t localVersion = 1;
  mutable uint32_t worldVersion = 0;
  mutable uint32_t parentVersion = 0;
  mutable bool localChanged = true;
};

// At the end of the frame, with all that is below it. None and what is going already are ignored.
void Destroy(Object* object);
void Destroy(Component* component);
void DestroyNow(Object* object);
// The object, a root, stays when another scene is loaded.
void KeepAcrossScenes(Object& object);

namespace FieldDetails {
template <class T>
T* ComponentOf(Object* object) {
  return object ? object->Get<T>() : nullptr;
}
}  // namespace FieldDetails

}  // namespace Engine
