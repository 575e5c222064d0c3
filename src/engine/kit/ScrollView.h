// Lets a person drag the content of a clipping panel, on the same object as it. Content glides on after a
// flick, may be pulled beyond its end and springs back. The panel's object moves, and its clip region against
// it, so no widget's geometry is touched.
//
// A touch that begins on something inside, a button for instance, becomes a drag of the scroll view once it
// moves its way, unless that thing wants drags itself. Such things may pass them on to Press and Drag.
#pragma once

#include "engine/base/Event.h"
#include "engine/draw/Mesh.h"
#include "engine/kit/DrawPanel.h"
#include "engine/kit/Widget.h"

namespace Engine {

class ProgressBar;
class UIWrapContent;

class ScrollView : public Component {
 public:
  enum class Movement : int32_t { Horizontal, Vertical, Unrestricted, Custom };
  enum class DragEffect : int32_t { None, Momentum, MomentumAndSpring };
  enum class SpringAnchor : int32_t { None, Top, Bottom };

  Movement movement = Movement::Vertical;
  Vector2 customMovement{1, 0};
  DragEffect dragEffect = DragEffect::MomentumAndSpring;
  bool restrictWithinPanel = true;
  bool disableDragIfFits = false;  // content that fits into the view stays put
  float momentumAmount = 1;        // the share of the finger's speed that the content keeps
  float dampenStrength = 9;        // how soon it loses that
  float scrollWheelFactor = 1;
  Pivot contentPivot = Pivot::TopLeft;  // which end of the content ResetPosition shows
  Ref<ProgressBar> horizontalScrollBar, verticalScrollBar;

  // What a touch does

  void Press(bool pressed);
  void Drag();  // to where the current touch is
  void Scroll(float wheel);
  bool IsDragging() const { return pressed && dragStarted; }
  // How far a finger has pulled the content past its end, upwards and to the right above 0. The content
  // itself has moved less.
  Vector2 PullBeyondEnd();

  // Moving by code

  void MoveRelative(Vector3 way);  // in local units
  void MoveAbsolute(Vector3 way);  // in the world
  // 0 is the content's start, the left and the top; 1 its end.
  void SetDragAmount(float x, float y, bool updateScrollBars = true);
  void ResetPosition();
  void DisableSpring();
  Vector3 CurrentMomentum() const { return momentum; }  // in the world, for a second
  void SetCurrentMomentum(Vector3 newMomentum) { momentum = newMomentum; }
  bool CanMoveHorizontally() const { return Directions().x != 0; }
  bool CanMoveVertically() const { return Directions().y != 0; }
  bool ShouldMove();  // the content does not fit into the view

  // Keeping content in view

  // Brings the content back, at once or by springing. False when it is where it should be.
  bool RestrictWithinBounds(bool instant) { return RestrictWithinBounds(instant, true, true); }
  bool RestrictWithinBounds(bool instant, bool horizontal, bool vertical);
  // After the view or the content has changed its size: what fits shows its start.
  void KeepInView();
  // Of the content, in the panel's space: measured, or the virtual ones of a wrap content.
  const Bounds& ContentBounds();
  void InvalidateBounds() { boundsKnown = false; }
  void UpdateScrollBars(bool recalculateBounds = false);
  void CalculateVirtualBound();
  Vector2 CalculateConstrainOffset();
  bool IsFull();  // the content fills the view

  SpringAnchor springAnchor = SpringAnchor::None;  // where content that does not fill the view rests
  bool usingWrapContent = false;                   // the bounds are initBounds
  Ref<UIWrapContent> wrapContent;
  Bounds initBounds;
  bool forceUpdateScrollValue = false;  // keeps scrollValue right without scroll bars too
  float scrollValue = 0;                // along its axis: 0 at the content's start, 1 at its end
  float threshold = 100;                // how far past the end onSpringOver begins; 0 switches it off

  Event<> onDragStarted, onDragFinished, onStoppedMoving;
  Event<> onMomentumMove;
  Event<> onDragTopList;             // after each update of the scroll value
  Event<Vector3> onSpringOver;       // on each drag step past the threshold
  Event<Vector3> onSpringOverFirst;  // on the first one of a press
  Event<> onSpringFinish;            // content has sprung back
  Event<> beforeRestrictWithinBounds;

  DrawPanel* Panel() const;
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnEnable() override;
  void OnStart() override;
  void Update() override;
  void LateUpdate() override;
  void OnDisable() override;

 private:
  Vector2 Directions() const;
  bool PassOn();
  Vector2 WayInside();  // from the content to where it has to be
  bool IsOutOfBounds(Vector2 way);
  bool RestrictAlongMovement(bool instant);
  Vector3 Stretched(Vector3 way);
  void TellSpringOver(Vector3 before);
  void Glide(float seconds);
  void OnSpringFinish();
  void OnTouchPress(Object&, bool isPressed) { Press(isPressed); }
  void OnTouchDrag(Object&, Vector2) { Drag(); }
  void OnTouchScroll(Object&, float wheel) { Scroll(wheel); }
  void OnScrollBar(ProgressBar& bar);

  mutable Ref<DrawPanel> panel;
  Bounds bounds;
  bool boundsKnown = false;
  bool pressed = false, dragStarted = false, draggedInFrame = false, gliding = false;
  bool _isFirstOver = true;
  int32_t finger = 0;
  Vector3 lastPoint{0}, mLastLocalPos{0};
  Vector3 momentum{0};
  float wheelLeft = 0;
  Vector2 ViewStart() const;  // the view's left top corner, in the space around it
  void NoteView();            // the rows stand where they should in it
  Vector2 viewSize{0}, viewStart{0};
  bool updatingScrollBars = false;
};

// Passes the touches of its object on to the scroll view above it: for a background behind the content.
class DragScrollView : public Component {
 public:
  Ref<ScrollView> scrollView;  // none: the nearest above

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  ScrollView* Target();
  void OnPress(Object&, bool pressed);
  void OnDrag(Object&, Vector2 way);
  void OnScroll(Object&, float wheel);
};

// Glides a panel, with its clip region, to a place. One for each object; beginning again takes it over.
class SpringPanel : public Component {
 public:
  Vector3 target{0};
  float strength = 10;
  Event<> onFinished;

  // Those who waited for an earlier end are forgotten.
  static SpringPanel& Begin(Object& panel, Vector3 target, float strength);
  void Update() override;
};

// The way that a momentum covers in a time. It becomes weaker by that.
Vector3 SpringDampen(Vector3& momentum, float strength, float seconds);
// The share of a way that a spring covers in a time.
float SpringLerp(float strength, float seconds);

}  // namespace Engine
