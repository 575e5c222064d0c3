// What fingers do over the scene: taps, drags, pinches. A touch that began on the interface is no gesture.
//
//   Gestures().SimpleTap.Add({this, &Map::OnTap});
//
// A finger that moves is reported as a drag when it began on an object of the scene and as a swipe when it
// did not, never as both. A second finger ends that and may begin a pinch or a twist; further ones don't
// count. When one of two fingers is lifted, Cancel2Fingers tells that the other goes on alone.
#pragma once

#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Math.h"
#include "engine/input/Picker.h"

namespace Engine {

struct Touch;

// One record serves a gesture from its first report to its last. What one handler writes, the next one reads.
struct Gesture {
  Vector2 position{0}, startPosition{0};  // pixels; of two fingers, the middle
  Vector2 delta{0};                       // since the previous report
  float sinceLast = 0;                    // seconds since the previous report
  float deltaPinch = 0;                   // pixels by which two fingers have closed or parted
  float deltaTwist = 0;                   // degrees by which two fingers have turned to the left
  Pick pick;                              // what the first finger came down on

  // Of the interface element that was touched, or nothing.
  std::string InterfaceName() const;
};

class GestureRecognizer {
 public:
  Event<Gesture&> TouchStart;  // of each finger
  Event<Gesture&> SimpleTap;
  // The start is told for the place where the finger came down. A finger that rests is told once, with no
  // way, so that lifting it later is no flick.
  Event<Gesture&> SwipeStart, Swipe, SwipeEnd;
  Event<Gesture&> DragStart, Drag, DragEnd;
  Event<Gesture&> PinchIn, PinchOut, PinchEnd;
  Event<Gesture&> Twist;
  Event<Gesture&> Cancel2Fingers;

  bool tapsFirst = false;     // a finger may stray further before its tap becomes a swipe
  bool twists = true;         // two fingers that turn more than they close or part are no pinch
  bool interfaceToo = false;  // touches that began on the interface count as well

  bool IsEnabled() const { return enabled; }
  // Switching off ends what is under way. A finger that is down then, or comes down until it is switched on
  // again, counts from its next touch on.
  void SetEnabled(bool enabled);
  // Forgets the fingers that are down, without another report.
  void Reset();

  GestureRecognizer();

 private:
  enum class State : int32_t { Idle, Tap, Ready, Moving, TwoFingers, Pinching, Twisting };
  void Step();
  void FingerDown(const Touch& touch);
  void FingerUp(const Touch& touch);
  void BeginOne(const Touch& touch, State first);
  void BeginTwo();
  void FollowOne();
  void FollowTwo();
  void End();
  void Report(const Event<Gesture&>& event);

  bool enabled = true;
  State state = State::Idle;
  std::vector<int32_t> fingers;  // at most two
  Gesture gesture;
  Vector2 lastPosition{0}, lastWay{0};  // the way leads from the first finger to the second
  double lastReport = 0;
  bool rests = false;
};

GestureRecognizer& Gestures();

}  // namespace Engine
