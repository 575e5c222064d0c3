// Brings each touch to the object it is meant for, frame by frame, and remembers it until it ends.
#pragma once

#include <memory>
#include <vector>

#include "engine/input/Picker.h"

namespace Engine {

struct Touch;

constexpr double doubleClickTime = 0.35;

class TouchRouter {
 public:
  TouchRouter();

  Event<Object&> Clicked;  // after whoever waited for this object's click
  Event<> Missed;          // a calm tap came too soon to mean what has come there

  void Enlist(Touchable& area);
  void Delist(Touchable& area);
  const std::vector<Touchable*>& Areas() const { return areas; }

  const HeldTouch& Current() const { return current; }
  const HeldTouch* Find(int32_t finger) const;
  void Take(Object& object);
  // Who taps again where he has just tapped means what he has seen there: such a tap reaches nothing that has come there
  // since, until he can have read it. The router sees by itself what comes, goes and moves. What stays, and means
  // something else from now on, says so, and the second of two quick taps leaves it alone: a button with the next price
  // on it, or the scene.
  void MeansAnew(const Object& thing);
  void SceneMeansAnew();
  // It has changed without a touch. Nobody could know who taps into this area in the next second.
  void SceneMeansAnew(const Rect& pixels);
  // It takes the player's money, and has just come up, be it far from his last tap: the next one, which he had in mind
  // before he saw it, is not for this.
  void CostlyComesUp(const Object& thing);
  // A screen is on its way that will cover what was tapped last, which takes no tap for as long as somebody keeps this.
  std::shared_ptr<void> Cover();

 private:
  struct Route : HeldTouch {
    Ref<Object> receiver;
    Vector2 untold{0};      // the way since the last call of Drag
    bool isAstray = false;  // beside what it would click
    bool isOver = false;
  };
  void Step();
  void Begin(const Touch& touch);
  void Move(Route& route, const Touch& touch);
  void End(Route& route, bool cancelled);
  void FollowPointer();
  void Watch();
  bool WasTappedWithin(double seconds) const;
  bool IsUnread(const Route& route) const;
  template <class... Values>
  void Tell(Object* object, Event<Object&, Values...> TouchEvents::*event, Values... values);

  std::vector<Touchable*> areas;
  std::vector<Route> routes;
  HeldTouch current;
  Ref<Object> selected, hovered, clicked;
  double clickedAt = 0;
  // Where the last tap was.
  struct {
    Vector2 place{0};
    Ref<Object> tapped;    // none once it has gone
    int64_t shown = 0;     // what lies there of the interface, by its number; 0 where the scene lies open
    bool wasOpen = false;  // the tap was for the scene
    bool isAnew = false;   // what was tapped means something else now
    double tappedAt = -1e9, changedAt = -1e9;
    int32_t frames = 0;  // since the tap
  } spot;
  struct {
    Rect area;
    double at = -1e9;
  } unasked;
  struct {
    Ref<Object> thing;
    double at = -1e9;
  } costly;
  std::weak_ptr<void> cover;
  Vector2 pointer{0};
};

TouchRouter& TheTouchRouter();
// How many pixels a finger may stray before its touch is a drag.
float DragThreshold();

}  // namespace Engine
