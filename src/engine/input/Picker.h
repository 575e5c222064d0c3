// Finds what a touch is meant for: interface cameras front to back, then scene cameras by ray, layer mask and
// distance. What can be touched registers itself; widgets and scene objects share the same handlers.
#pragma once

#include <any>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Math.h"
#include "engine/base/Ref.h"
#include "engine/scene/Component.h"

namespace Engine {

class Camera;
class Object;

// An area that can be touched. The kit's widget colliders and the scene's box colliders derive from it.
class Touchable : public Component {
 public:
  // Where the ray hits, as its distance, or a negative number. Interface areas answer in widget order
  // instead: the highest Rank() among those hit gets the touch.
  virtual float Hit(const Ray& ray) const = 0;
  virtual int64_t Rank() const { return 0; }

  void OnEnable() override;
  void OnDisable() override;
};

class BoxCollider : public Touchable {
 public:
  Vector3 center{0}, size{1};

  float Hit(const Ray& ray) const override;
  void Describe(Fields& fields) override;
};

struct Pick {
  Ref<Object> object;
  Ref<Camera> camera;
  bool isInterface = false;
  Vector3 point{0};
  float distance = 0;
};

Pick PickAt(Vector2 screenPoint);
// Through one camera, among the layers of the mask.
Pick PickThrough(const Camera& camera, Vector2 screenPoint, int32_t layerMask = -1, float reach = 1e9f);

// What an object wants to hear of touches. One for each object, made when it is first asked for.
class TouchEvents : public Component {
 public:
  Event<Object&> Click;
  Event<Object&, bool> Press;    // true: down, false: up
  Event<Object&, Vector2> Drag;  // the way in pixels since the last call
  Event<Object&> DragStart, DragEnd;
  Event<Object&, float> Scroll;  // the wheel
  Event<Object&, bool> Hover, Select;
  Event<Object&> DoubleClick;
  std::any parameter;

  static TouchEvents& Of(Object& object);
};

}  // namespace Engine
