/*
 * Follows each touch from press to release and tells the object it began on of presses, drags and
 * clicks; a mouse that isn't pressed gives hovering and the wheel. Step runs after Input's and
 * keeps a Route for a touch: Begin picks the object, Move decides whether it is a drag, End
 * whether it is a click. TakeTouch can change the receiver on the way, while the pick stays as it
 * was. Before handlers run, current gets a copy of the touch: CurrentTouch shows it to them, and
 * Take finds the route by its finger.
 */
#include "engine/input/TouchRouter.h"

#include <algorithm>
#include <utility>

#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/device/Device.h"
#include "engine/draw/Camera.h"
#include "engine/input/Input.h"
#include "engine/scene/Loop.h"
#include "engine/scene/World.h"

namespace Engine {

namespace {

constinit Global<TouchRouter> theTouchRouter;

}  // namespace

TouchRouter& TheTouchRouter() { return *theTouchRouter; }
const HeldTouch& CurrentTouch() { return TheTouchRouter().Current(); }
const HeldTouch* FindHeldTouch(int32_t finger) { return TheTouchRouter().Find(finger); }
void TakeTouch(Object& object) { TheTouchRouter().Take(object); }

// In pixels: a screen 1080 high gives 13.5.
float DragThreshold() { return TheDevice().screenHeight / 80.0f; }

TouchEvents& TouchEvents::Of(Object& object) { return object.GetOrAdd<TouchEvents>(); }

Ray HeldTouch::CurrentRay() const {
  const Camera* camera = pick.camera ? pick.camera.Get() : Camera::Main();
  return camera ? camera->ScreenRay(position) : Ray();
}

TouchRouter::TouchRouter() {
  Input();  // whose step comes first
  Loop().Add(Stage::Input, {this, &TouchRouter::Step});
}

void TouchRouter::Enlist(Touchable& area) {
  area.place = areas.size();
  areas.push_back(&area);
}

// The last area fills the gap and its place is corrected, so removal needs no search but changes
// the order. The area must be enlisted, as its place is the index.
void TouchRouter::Delist(Touchable& area) {
  areas[area.place] = areas.back();
  areas[area.place]->place = area.place;
  areas.pop_back();
}

const HeldTouch* TouchRouter::Find(int32_t finger) const {
  for (const Route& route : routes)
    if (route.finger == finger) return &route;
  return nullptr;
}

template <class... Values>
void TouchRouter::Tell(Object* object, Event<Object&, Values...> TouchEvents::* event, Values... values) {
  TouchEvents* events = object ? object->Get<TouchEvents>() : nullptr;
  if (events) Guarded("A touch", [&] { (events->*event)(*object, values...); });
}

void TouchRouter::Step() {
  // Routes that ended in the last step go only now, so that FindHeldTouch still found them for the
  // rest of that frame, as the gestures need on a release.
  std::erase_if(routes, [](const Route& route) { return route.isOver; });
  if (lastTap) lastTap->frames++;
  for (const Touch& touch : Input().Touches()) {
    if (touch.phase == Touch::Phase::Began) {
      Begin(touch);
      continue;
    }
    for (Route& route : routes) {
      if (route.finger != touch.finger) continue;
      Move(route, touch);
      if (touch.IsOver()) End(route, touch.phase == Touch::Phase::Canceled);
    }
  }
  FollowPointer();
}

// Whether it belongs to the series of quick taps on one place to which the last one did.
// A screen that opens may hold up the frame in which the second one waits.
bool TouchRouter::GoesOn(const Route& route) const {
  constexpr double quick = 0.35;
  constexpr int32_t fewFrames = 3;
  // Both limits must be reached to break the series: a press 0.5 s later with only 2 frames
  // counted still goes on.
  if (!lastTap || (Time().unscaledNow - lastTap->at >= quick && lastTap->frames >= fewFrames)) return false;
  const Object* button = route.pick.isInterface ? route.pick.object.Get() : nullptr;
  // With a drag threshold of 13.5 pixels these come to 81 and 40.5.
  const float reach = button && button == lastTap->object ? 6 : 3;  // a button is an aim
  return glm::distance(route.position, lastTap->place) <= reach * DragThreshold();
}

void TouchRouter::Begin(const Touch& touch) {
  Route route;
  route.finger = touch.finger;
  route.start = route.position = touch.position;
  route.pick = PickAt(touch.position);
  route.receiver = route.pick.object;
  if (GoesOn(route)) route.inSeries = lastTap->inSeries + 1;
  // Of such a series only the second tap is a slip of the finger: who goes on means it.
  const TouchEvents* events = route.receiver ? route.receiver->Get<TouchEvents>() : nullptr;
  route.isSlip = route.inSeries == 2 && !(events && events->countsTaps);
  // The series lives on only if End writes a new last tap.
  lastTap.reset();
  routes.push_back(route);
  current = route;
  Ref<Object> before = std::exchange(selected, route.receiver);
  if (before != selected) {
    Tell(before, &TouchEvents::Select, false);
    Tell(selected, &TouchEvents::Select, true);
  }
  Tell(route.receiver, &TouchEvents::Press, true);
}

void TouchRouter::Move(Route& route, const Touch& touch) {
  route.position = touch.position;
  route.delta = touch.delta;
  // Kept from the press on, so the first Drag holds the way made below the threshold: two steps of
  // 8 pixels in one direction, against 13.5, give one Drag of 16.
  route.untold += touch.delta;
  if (!route.isDrag && glm::distance(route.start, route.position) > DragThreshold()) {
    // A button that nobody drags still clicks after a finger has slid about on it. In the scene every such
    // way is a drag, if only one of the camera.
    const TouchEvents* events = route.receiver ? route.receiver->Get<TouchEvents>() : nullptr;
    route.isDrag =
        !route.pick.isInterface || (events && !(events->Drag.Empty() && events->DragStart.Empty()));
    current = route;
    if (route.isDrag) Tell(route.receiver, &TouchEvents::DragStart);
  }
  // A DragStart handler may have called TakeTouch, which changes this very route, so the copy is
  // renewed, and Drag goes to the new receiver.
  current = route;
  if (route.isDrag && route.untold != Vector2(0))
    Tell(route.receiver, &TouchEvents::Drag, std::exchange(route.untold, Vector2(0)));
  if (route.isDrag || !route.receiver || touch.delta == Vector2(0)) return;
  bool isAstray = PickAt(route.position).object != route.receiver;
  if (std::exchange(route.isAstray, isAstray) != isAstray)
    Tell(route.receiver, &TouchEvents::Stray, isAstray);
}

void TouchRouter::End(Route& route, bool cancelled) {
  // Set before any handler runs, so that TakeTouch leaves a finished touch alone.
  route.isOver = true;
  current = route;
  const bool hasStayed = !route.isDrag && !cancelled;
  // Settled before the handlers, which may change what lies under the finger. A press and release
  // over nothing is a tap too: it can start a series, though no object hears a click.
  const bool isTap = hasStayed && PickAt(route.position).object == route.pick.object;
  // What a series opens may come under the finger, which goes on.
  if (isTap || (hasStayed && route.inSeries > 1))
    lastTap = {route.pick.object, route.position, Time().unscaledNow, route.inSeries};
  Ref<Object> receiver = route.receiver;
  Tell(receiver, &TouchEvents::Press, false);
  if (route.isDrag) Tell(receiver, &TouchEvents::DragEnd);
  if (!isTap || route.isSlip || !receiver) return;
  const TouchEvents* events = receiver->Get<TouchEvents>();
  // Asked before Click is told, since its handlers may change who listens.
  const bool isAwaited = events && !events->Click.Empty();
  Tell(receiver, &TouchEvents::Click);
  if (isAwaited && receiver) Guarded("A click", [&] { Clicked(*receiver); });
}

void TouchRouter::Take(Object& object) {
  for (Route& route : routes) {
    if (route.finger != current.finger || route.isOver || route.receiver == &object) continue;
    // The route is changed before anyone is told, so a handler that calls TakeTouch for the same
    // object again changes nothing. With isDrag set, the release gives the new receiver no click.
    Ref<Object> before = std::exchange(route.receiver, &object);
    bool wasDrag = std::exchange(route.isDrag, true);
    Tell(before, &TouchEvents::Press, false);
    if (wasDrag) Tell(before, &TouchEvents::DragEnd);
    Tell(&object, &TouchEvents::Press, true);
    Tell(&object, &TouchEvents::DragStart);
    return;
  }
}

// A mouse that isn't pressed, and its wheel.
void TouchRouter::FollowPointer() {
  float wheel = Input().Wheel();
  bool moved = pointer != Input().PointerPosition();
  // The pointer is noted even while finger 0 is down. After a release, hovering is therefore
  // looked up again only when the mouse moves or its wheel turns.
  pointer = Input().PointerPosition();
  if (Find(0) || (!moved && wheel == 0)) return;
  HeldTouch touch;
  touch.start = touch.position = pointer;
  touch.pick = PickAt(pointer);
  current = touch;
  Ref<Object> before = std::exchange(hovered, touch.pick.object);
  if (before != hovered) {
    Tell(before, &TouchEvents::Hover, false);
    Tell(hovered, &TouchEvents::Hover, true);
  }
  if (wheel == 0) return;
  // It is for the nearest that listens, above a button for instance.
  for (Object* place = hovered; place; place = place->Parent()) {
    const TouchEvents* events = place->Get<TouchEvents>();
    if (!events || events->Scroll.Empty()) continue;
    Tell(place, &TouchEvents::Scroll, wheel);
    return;
  }
}

}  // namespace Engine
