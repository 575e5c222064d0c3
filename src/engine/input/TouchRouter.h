// Brings each touch to the object it is meant for, frame by frame, and remembers it until it ends.
#pragma once

#include <optional>
#include <vector>

#include "engine/input/Picker.h"

namespace Engine {

struct Touch;

class TouchRouter {
 public:
  TouchRouter();

  Event<Object&> Clicked;  // after whoever waited for this object's click

  void Enlist(Touchable& area);
  void Delist(Touchable& area);
  const std::vector<Touchable*>& Areas() const { return areas; }

  const HeldTouch& Current() const { return current; }
  const HeldTouch* Find(int32_t finger) const;
  void Take(Object& object);

 private:
  struct Route : HeldTouch {
    Ref<Object> receiver;
    Vector2 untold{0};      // the way since the last call of Drag
    int32_t inSeries = 1;   // of quick touches on one place
    bool isAstray = false;  // beside what it would click
    bool isOver = false;
  };
  void Step();
  void Begin(const Touch& touch);
  void Move(Route& route, const Touch& touch);
  void End(Route& route, bool cancelled);
  void FollowPointer();
  bool GoesOn(const Route& route) const;
  template <class... Values>
  void Tell(Object* object, Event<Object&, Values...> TouchEvents::* event, Values... values);

  std::vector<Touchable*> areas;
  std::vector<Route> routes;
  HeldTouch current;
  Ref<Object> selected, hovered;
  struct Tap {
    Ref<Object> object;
    Vector2 place{0};
    double at = 0;
    int32_t inSeries = 1;
    int32_t frames = 0;  // since then
  };
  std::optional<Tap> lastTap;  // until the next touch
  Vector2 pointer{0};
};

TouchRouter& TheTouchRouter();
// How many pixels a finger may stray before its touch is a drag.
float DragThreshold();

}  // namespace Engine
