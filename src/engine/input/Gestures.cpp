/*
 * Turns the touches of each frame into taps, drags, swipes, pinches and twists, reported as events
 * that share one record. Step runs after the touch router's step, because a finger is taken up
 * only if the router already holds its touch. It first deals with fingers that came down or were
 * lifted, then follows the one or two that remain through the states. A handler may reset or
 * disable the recognizer in the middle of a step, so state and finger count are looked at again
 * where work follows a report.
 */
#include "engine/input/Gestures.h"

#include <utility>

#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/input/Input.h"
#include "engine/input/TouchRouter.h"
#include "engine/scene/Loop.h"
#include "engine/scene/World.h"

namespace Engine {

namespace {

constinit Global<GestureRecognizer> theGestures;

constexpr double restTime = 0.1;

const Touch* TouchOf(int32_t finger) {
  for (const Touch& touch : Input().Touches())
    if (touch.finger == finger) return &touch;
  return nullptr;
}

}  // namespace

GestureRecognizer& Gestures() { return *theGestures; }

std::string Gesture::InterfaceName() const {
  return pick.isInterface && pick.object ? pick.object->name : std::string();
}

GestureRecognizer::GestureRecognizer() {
  TheTouchRouter();  // whose step comes first
  Loop().Add(Stage::Input, {this, &GestureRecognizer::Step});
}

void GestureRecognizer::SetEnabled(bool newEnabled) {
  enabled = newEnabled;
  if (enabled) return;
  fingers.clear();
  End();
}

// A finger enters the list only when its touch begins, so one forgotten here stays out until it
// comes down anew.
void GestureRecognizer::Reset() {
  fingers.clear();
  state = State::Idle;
}

// Handlers may reset the gestures or switch them off: whatever is needed afterwards is settled before a
// report.
void GestureRecognizer::Report(const Event<Gesture&>& event) {
  double now = Time().unscaledNow;
  gesture.sinceLast = static_cast<float>(now - std::exchange(lastReport, now));
  Guarded("A gesture", [&] { event(gesture); });
}

void GestureRecognizer::Step() {
  for (const Touch& touch : Input().Touches()) {
    if (touch.phase == Touch::Phase::Began) FingerDown(touch);
    if (touch.IsOver()) FingerUp(touch);
  }
  // A finger leaves the list in the step in which its touch ends, while Input still shows that
  // touch, so TouchOf finds those followed here.
  if (fingers.size() == 1) FollowOne();
  if (fingers.size() == 2) FollowTwo();
}

void GestureRecognizer::FingerDown(const Touch& touch) {
  const HeldTouch* held = FindHeldTouch(touch.finger);
  if (!enabled || fingers.size() == 2 || !held || (held->pick.isInterface && !interfaceToo)) return;
  End();
  if (!enabled) return;
  fingers.push_back(touch.finger);
  BeginOne(touch, State::Tap);
  Report(TouchStart);
  if (fingers.size() == 2) BeginTwo();
}

void GestureRecognizer::FingerUp(const Touch& touch) {
  // A finger can move and lift in one frame: this reports the last way before the end.
  if (fingers.size() == 1 && fingers[0] == touch.finger) FollowOne();
  if (std::erase(fingers, touch.finger) == 0) return;
  const HeldTouch* held = FindHeldTouch(touch.finger);
  bool isTap = state == State::Tap && touch.phase == Touch::Phase::Ended && !(held && held->isSlip);
  End();
  if (isTap) Report(SimpleTap);
  const Touch* other = fingers.empty() ? nullptr : TouchOf(fingers[0]);
  // If both fingers lift in one frame, the second is forgotten here and its own FingerUp reports
  // nothing.
  if (!other || other->IsOver()) return fingers.clear();
  // From Ready a finger can still drag or swipe, but lifting it is no tap.
  BeginOne(*other, State::Ready);
  Report(Cancel2Fingers);
}

void GestureRecognizer::BeginOne(const Touch& touch, State first) {
  state = first;
  gesture = Gesture();
  gesture.position = gesture.startPosition = lastPosition = touch.position;
  if (const HeldTouch* held = FindHeldTouch(touch.finger)) gesture.pick = held->pick;
  lastReport = Time().unscaledNow;
  rests = false;
}

void GestureRecognizer::BeginTwo() {
  const Touch *one = TouchOf(fingers[0]), *other = TouchOf(fingers[1]);
  BeginOne(*one, State::TwoFingers);
  gesture.position = gesture.startPosition = lastPosition = (one->position + other->position) / 2.0f;
  lastWay = other->position - one->position;
}

void GestureRecognizer::End() {
  // The state is idle before handlers run, so one that switches the gestures off comes back here
  // without a second end report.
  State ended = std::exchange(state, State::Idle);
  gesture.delta = Vector2(0);
  gesture.deltaPinch = gesture.deltaTwist = 0;
  if (ended == State::Moving) Report(gesture.pick.object ? DragEnd : SwipeEnd);
  if (ended == State::Pinching) Report(PinchEnd);
}

void GestureRecognizer::FollowOne() {
  Vector2 position = TouchOf(fingers[0])->position;
  bool isDrag = gesture.pick.object;
  if (state != State::Moving) {
    float threshold = DragThreshold() * (tapsFirst ? 1.5f : 1);
    if (glm::distance(gesture.startPosition, position) <= threshold) return;
    state = State::Moving;
    double began = lastReport;
    Report(isDrag ? DragStart : SwipeStart);
    // Puts back the time at which the finger was taken up, so the first Drag or Swipe, whose delta
    // is the whole way since then, carries the whole time as well.
    lastReport = began;
  }
  bool moves = position != lastPosition;
  // After a last way at 2.00 s, a still finger gives nothing at 2.05, one report without a way at
  // 2.12, then nothing until it moves.
  if (state != State::Moving || (!moves && (rests || Time().unscaledNow - lastReport < restTime))) return;
  rests = !moves;
  gesture.delta = position - lastPosition;
  gesture.position = lastPosition = position;
  Report(isDrag ? Drag : Swipe);
}

void GestureRecognizer::FollowTwo() {
  Vector2 one = TouchOf(fingers[0])->position, other = TouchOf(fingers[1])->position;
  Vector2 way = other - one;
  float parted = glm::length(way) - glm::length(lastWay);
  // The signed angle from the old way to the new: from (100, 0) to (0, 100) atan2 gets 10000 and
  // 0, which is 90 degrees to the left.
  float turned = std::atan2(lastWay.x * way.y - lastWay.y * way.x, glm::dot(lastWay, way));
  if (state == State::TwoFingers) {
    float arc = twists ? std::fabs(turned) * glm::length(way) : 0;
    // Until this is passed lastWay stays as it was, so slow changes add up. The arc is a length in
    // pixels, which makes it comparable with the parting.
    if (std::max(arc, std::fabs(parted)) <= DragThreshold()) return;
    state = arc > std::fabs(parted) ? State::Twisting : State::Pinching;
  }
  if (way == lastWay) return;
  gesture.position = (one + other) / 2.0f;
  gesture.delta = gesture.position - std::exchange(lastPosition, gesture.position);
  lastWay = way;
  gesture.deltaPinch = std::fabs(parted);
  gesture.deltaTwist = glm::degrees(turned);
  if (state == State::Twisting) {
    Report(Twist);
  } else if (parted != 0) {
    Report(parted < 0 ? PinchIn : PinchOut);
  }
}

}  // namespace Engine
