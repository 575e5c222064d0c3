#include "engine/input/TouchRouter.h"

#include <algorithm>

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

// What has come under a finger isn't read sooner, and a landscape isn't recognised. Who waits longer than the last has
// looked.
constexpr double readingTime = 0.4, lookingTime = 1, slowestSecondTap = 1.2;
constexpr double decidingTime = 0.6;  // nobody spends his money sooner

// The scene is looked at as a whole: things walk about there.
int64_t NumberOf(const Pick& pick) { return pick.isInterface && pick.object ? pick.object->InstanceId() : 0; }

}  // namespace

TouchRouter& TheTouchRouter() { return *theTouchRouter; }
const HeldTouch& CurrentTouch() { return TheTouchRouter().Current(); }
const HeldTouch* FindHeldTouch(int32_t finger) { return TheTouchRouter().Find(finger); }
void TakeTouch(Object& object) { TheTouchRouter().Take(object); }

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
void TouchRouter::Tell(Object* object, Event<Object&, Values...> TouchEvents::*event, Values... values) {
  TouchEvents* events = object ? object->Get<TouchEvents>() : nullptr;
  if (events) Guarded("A touch", [&] { (events->*event)(*object, values...); });
}

void TouchRouter::Step() {
  std::erase_if(routes, [](const Route& route) { return route.isOver; });
  Watch();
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

void TouchRouter::MeansAnew(const Object& thing) {
  spot.isAnew |= spot.tapped && (spot.tapped == &thing || spot.tapped->IsBelow(&thing));
}
void TouchRouter::SceneMeansAnew() { spot.isAnew |= spot.wasOpen; }
void TouchRouter::SceneMeansAnew(const Rect& pixels) { unasked = {pixels, Time().unscaledNow}; }
void TouchRouter::CostlyComesUp(const Object& thing) { costly = {&thing, Time().unscaledNow}; }
std::shared_ptr<void> TouchRouter::Cover() {
  std::shared_ptr<void> shared = cover.lock();
  if (!shared) cover = shared = std::make_shared<bool>();
  return shared;
}

// A screen that opens may hold up the frame in which the second tap waits.
bool TouchRouter::WasTappedWithin(double seconds) const {
  constexpr int32_t fewFrames = 3;
  return Time().unscaledNow - spot.tappedAt < seconds || spot.frames < fewFrames;
}

void TouchRouter::Watch() {
  spot.frames++;
  if (!WasTappedWithin(slowestSecondTap)) return;
  const int64_t before = std::exchange(spot.shown, NumberOf(PickAt(spot.place)));
  const bool hasGone = spot.tapped.IsLost() || (spot.tapped && !spot.tapped->IsActiveInScene());
  if (hasGone) spot.tapped = nullptr;
  spot.isAnew |= hasGone;
  if (hasGone || spot.shown != before) spot.changedAt = Time().unscaledNow;
}

bool TouchRouter::IsUnread(const Route& route) const {
  const double now = Time().unscaledNow;
  const bool isOpen = !route.pick.isInterface;
  if (isOpen && now - unasked.at < lookingTime && unasked.area.Contains(route.position)) return true;
  const Object* touched = route.pick.object;
  if (touched && costly.thing && now - costly.at < decidingTime &&
      (touched == costly.thing || touched->IsBelow(costly.thing)))
    return true;
  const bool isSame = isOpen ? spot.wasOpen : spot.tapped && route.pick.object == spot.tapped;
  if (isSame && !isOpen && !cover.expired()) return true;
  // A fingertip comes down about there, or anywhere on the same button.
  const bool isThere =
      (isSame && !isOpen) || glm::distance(route.position, spot.place) <= 3 * DragThreshold();
  if (!isThere || !WasTappedWithin(slowestSecondTap)) return false;
  if (isSame) return spot.isAnew && WasTappedWithin(doubleClickTime);
  return now - spot.changedAt < (isOpen ? lookingTime : readingTime);
}

void TouchRouter::Begin(const Touch& touch) {
  Route route;
  route.finger = touch.finger;
  route.start = route.position = touch.position;
  route.pick = PickAt(touch.position);
  if (IsUnread(route)) route.pick = {.isInterface = true};
  route.receiver = route.pick.object;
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
  current = route;
  if (route.isDrag && route.untold != Vector2(0))
    Tell(route.receiver, &TouchEvents::Drag, std::exchange(route.untold, Vector2(0)));
  if (route.isDrag || !route.receiver || touch.delta == Vector2(0)) return;
  bool isAstray = PickAt(route.position).object != route.receiver;
  if (std::exchange(route.isAstray, isAstray) != isAstray)
    Tell(route.receiver, &TouchEvents::Stray, isAstray);
}

void TouchRouter::End(Route& route, bool cancelled) {
  route.isOver = true;
  current = route;
  const Pick& pick = route.pick;
  const double now = Time().unscaledNow;
  const bool isStill = !route.isDrag && !cancelled, isUnread = pick.isInterface && !pick.object;
  const bool isTap = isStill && !isUnread && PickAt(route.position).object == pick.object;
  if (isTap) spot = {route.position, pick.object, NumberOf(pick), !pick.isInterface, false, now};
  if (isStill && isUnread && !WasTappedWithin(doubleClickTime)) Guarded("A missed tap", [&] { Missed(); });
  Ref<Object> receiver = route.receiver;
  Tell(receiver, &TouchEvents::Press, false);
  if (route.isDrag) Tell(receiver, &TouchEvents::DragEnd);
  if (!isTap || !receiver) return;
  const TouchEvents* events = receiver->Get<TouchEvents>();
  const bool isAwaited = events && !events->Click.Empty();
  Tell(receiver, &TouchEvents::Click);
  if (isAwaited && receiver) Guarded("A click", [&] { Clicked(*receiver); });
  bool again = clicked == receiver && now - clickedAt <= doubleClickTime;
  clicked = again ? Ref<Object>() : receiver;
  clickedAt = now;
  if (again) Tell(receiver, &TouchEvents::DoubleClick);
}

void TouchRouter::Take(Object& object) {
  for (Route& route : routes) {
    if (route.finger != current.finger || route.isOver || route.receiver == &object) continue;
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
