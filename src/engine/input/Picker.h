// Finds what a touch is meant for: interface cameras front to back, then scene cameras by ray, layer mask and
// distance. What can be touched registers itself. Each touch is resolved once, when it begins: widgets, scene
// objects and gestures all go by that answer.
#pragma once

#include <any>
#include <functional>

#include "engine/base/Event.h"
#include "engine/base/Math.h"
#include "engine/base/Ref.h"
#include "engine/scene/Component.h"

namespace Engine {

class Camera;
class Object;

// An area that can be touched.
class Touchable : public Component {
 public:
  // Where the ray hits, as its distance, or a negative number. Interface areas answer in widget order
  // instead: the highest Rank() among those hit gets the touch.
  virtual float Hit(const Ray& ray) const = 0;
  virtual int64_t Rank() const { return 0; }

  void OnEnable() override;
  void OnDisable() override;

 private:
  friend class TouchRouter;
  size_t place = 0;
};

class BoxCollider : public Touchable {
 public:
  Vector3 center{0}, size{1};

  float Hit(const Ray& ray) const override;
  int64_t Rank() const override;
  void Describe(Fields& fields) override;
};

struct Pick {
  Ref<Object> object;
  Ref<Camera> camera;
  bool isInterface = false;
  Vector3 point{0};
  float distance = 0;
};

using PickFilter = std::function<bool(const Object&)>;  // false: the touch goes through it
Pick PickAt(Vector2 screenPoint, const PickFilter& filter = {});
// Through one camera, among the layers of the mask.
Pick PickThrough(const Camera& camera, Vector2 screenPoint, int32_t layerMask = -1, float reach = 1e9f,
                 const PickFilter& filter = {});

// What an object wants to hear of touches. One for each object, made when it is first asked for.
class TouchEvents : public Component {
 public:
  // A release over the object that was pressed. A press that became a drag does not click.
  Event<Object&> Click;
  Event<Object&, bool> Press;    // true: down, false: up
  Event<Object&, Vector2> Drag;  // the way in pixels since the last call, at first since the press
  Event<Object&> DragStart, DragEnd;
  Event<Object&, bool> Stray;    // true: a release would not click any more, false: it would again
  Event<Object&, float> Scroll;  // the wheel, over the object or something below it that does not listen
  Event<Object&, bool> Hover;    // of a mouse
  Event<Object&, bool> Select;   // true when pressed, false when something else, or nothing, is
  bool countsTaps = false;       // each tap is one more, however quickly they come
  std::any parameter;

  static TouchEvents& Of(Object& object);
};

// A touch from its press on.
struct HeldTouch {
  int32_t finger = 0;
  Pick pick;  // what it began on
  Vector2 start{0}, position{0}, delta{0};
  bool isDrag = false;  // has left the place where it began
  bool isSlip = false;  // as a tap it means nothing

  Ray CurrentRay() const;  // through the picked camera, or the main one
};

// The touch whose handlers run, or did last: where a widget looks that follows the finger.
const HeldTouch& CurrentTouch();
// None when the finger isn't down, or came down before anything could be touched.
const HeldTouch* FindHeldTouch(int32_t finger);
// The current touch goes on as a drag of this object. The one that had it hears of a release without a click:
// so a list takes a drag over from the button on which it began.
void TakeTouch(Object& object);

}  // namespace Engine
