/*
 * Moves the content of a panel by touch, wheel, momentum, spring and scroll bar. The object itself
 * moves, and the panel's clip offset moves against it, so the window stays where it is while
 * content passes below. Press, Drag and Scroll note what is wanted, and LateUpdate carries on from
 * there with what is left of the wheel and the momentum. The content's bounds are kept until
 * something invalidates them, and decide whether it may move and how it is brought back, at once
 * or by a SpringPanel. DragScrollView passes the touches on other objects on to a view.
 */
#include "engine/kit/ScrollView.h"

#include <utility>

#include "engine/base/Clock.h"
#include "engine/base/Text.h"
#include "engine/input/TouchRouter.h"
#include "engine/kit/Controls.h"
#include "engine/kit/Layout.h"
#include "engine/kit/UIWrapContent.h"
#include "engine/scene/Fields.h"

namespace Engine {

namespace {

constexpr float slowest = 20;        // units in a second, below which gliding ends
constexpr float wheelStep = 120;     // units for one notch
constexpr float brakeBeyondEnd = 7;  // how much sooner content stops where it does not belong

// Beyond its end content follows the finger less and less willingly, at most half a view.
float PulledBy(float finger, float view) { return view / 2 * (1 - std::exp(-finger / view)); }
// Turns PulledBy around. In a view of 200 a finger 100 beyond the end pulls content by 39.3, and
// 39.3 gives 100 again. The limit keeps the logarithm finite near half a view.
float FingerAt(float pulled, float view) { return -view * std::log(std::max(1 - 2 * pulled / view, 1e-3f)); }

Vector2 Low(const Bounds& bounds) { return Vector2(bounds.Minimum()); }
Vector2 High(const Bounds& bounds) { return Vector2(bounds.Maximum()); }

}  // namespace

// Adds up a momentum that fades all the while, so the way does not depend on how frames divide the
// time. With a strength of 9 the decay is 3, and content glides a third of its momentum in all.
// The lower limit keeps the division from failing at a strength of 0.
Vector3 SpringDampen(Vector3& momentum, float strength, float seconds) {
  float decay = std::max(strength, 0.01f) / 3;
  float left = std::exp(-decay * seconds);
  Vector3 way = momentum * ((1 - left) / decay);
  momentum *= left;
  return way;
}

// The share of a remaining way to go in this time. Two short frames leave the same rest as one of
// double length, which a fixed share for each frame would not.
float SpringLerp(float strength, float seconds) { return 1 - std::exp(-strength * seconds); }

DrawPanel* ScrollView::Panel() const {
  // Looked up when first asked for, then kept. Methods that use the field directly, such as
  // WayInside, need this to have been called before.
  if (!panel) panel = object.Get<DrawPanel>();
  return panel;
}

Vector2 ScrollView::Directions() const {
  switch (movement) {
    case Movement::Horizontal:
      return {1, 0};
    case Movement::Vertical:
      return {0, 1};
    case Movement::Unrestricted:
      return {1, 1};
    case Movement::Custom:
      break;
  }
  // May hold other factors than 0 and 1, which is why some callers take the absolute value.
  return customMovement;
}

void ScrollView::OnCreate() { CalculateVirtualBound(); }

void ScrollView::OnEnable() {
  TouchEvents& events = TouchEvents::Of(object);
  events.Press.Add({this, &ScrollView::OnTouchPress});
  events.Drag.Add({this, &ScrollView::OnTouchDrag});
  events.Scroll.Add({this, &ScrollView::OnTouchScroll});
}

void ScrollView::OnStart() {
  // Anchors come first, so that NoteView keeps the size that the view really has.
  if (Panel()) panel->UpdateAnchors();
  NoteView();
  UpdateScrollBars(true);
}

void ScrollView::OnDisable() {
  // A touch that is cut off here gets no release, so its state must not be left for the next time.
  pressed = dragStarted = gliding = false;
  momentum = Vector3(0);
  if (TouchEvents* events = object.Get<TouchEvents>()) {
    events->Press.Remove({this, &ScrollView::OnTouchPress});
    events->Drag.Remove({this, &ScrollView::OnTouchDrag});
    events->Scroll.Remove({this, &ScrollView::OnTouchScroll});
  }
  // These handlers were added by UpdateScrollBars, not by OnEnable.
  for (ProgressBar* bar : {horizontalScrollBar.Get(), verticalScrollBar.Get()})
    if (bar) bar->onChange.Remove({this, &ScrollView::OnScrollBar});
}

// Touches

void ScrollView::Press(bool isPressed) {
  // A repeated press or release changes nothing, and a release without a press that was taken is
  // passed over.
  if (!IsLive() || !Panel() || pressed == isPressed) return;
  if (isPressed) {
    InvalidateBounds();
    // Content that fits is not taken hold of: pressed stays false, and Drag then ignores the
    // touch.
    if (disableDragIfFits && !ShouldMove()) return;
    pressed = true;
    dragStarted = false;
    draggedInFrame = true;
    // A finger catches content that still moves, whether by momentum, wheel or spring.
    momentum = Vector3(0);
    wheelLeft = 0;
    DisableSpring();
    const HeldTouch& touch = CurrentTouch();
    // Drag listens to this finger alone.
    finger = touch.finger;
    Ray ray = touch.CurrentRay();
    // The finger's ray is followed to the plane of the object, so a drag is measured where the
    // content lies, also under a tilted camera.
    Plane plane = Plane::Through(object.Rotation() * Vector3(0, 0, -1), object.Position());
    lastPoint = ray.At(plane.Hit(ray));
    mLastLocalPos = object.PointToLocal(lastPoint);
    return;
  }
  // Has to come before KeepInView, which leaves content alone while it is held.
  pressed = false;
  _isFirstOver = true;
  if (dragEffect == DragEffect::None) momentum = Vector3(0);
  // Set even when no momentum is left: Glide then ends it in its first frame and tells
  // onStoppedMoving.
  gliding = true;
  if (disableDragIfFits && restrictWithinPanel && !ShouldMove()) {  // it has become short meanwhile
    momentum = Vector3(0);
    KeepInView();
  } else if (restrictWithinPanel && (!dragStarted || glm::length(momentum) < slowest * object.WorldScale().x))
    RestrictAlongMovement(dragEffect == DragEffect::None);
  // Cleared before the handlers hear of it, and told only if the press had become a drag.
  if (std::exchange(dragStarted, false)) onDragFinished();
}

// A list that runs to the right stands in a page that runs down: a drag across its own way is the page's.
bool ScrollView::PassOn() {
  // In a list that runs to the right, a finger that went (3, 20) has only 3 along the list's way.
  // A page around it that runs down has all 20, and takes the touch.
  Vector2 way = glm::abs(CurrentTouch().position - CurrentTouch().start), mine = way * Directions();
  ScrollView* around = object.Parent() ? object.Parent()->GetAbove<ScrollView>() : nullptr;
  if (!around || !around->IsLive() || std::max(mine.x, mine.y) >= std::max(way.x, way.y)) return false;
  Vector2 others = way * glm::abs(around->Directions());
  if (std::max(others.x, others.y) < std::max(way.x, way.y)) return false;
  TakeTouch(around->object);
  return true;
}

void ScrollView::Drag() {
  if (!IsLive() || !pressed || CurrentTouch().finger != finger) return;
  // Once a drag has begun here it stays here, even if the finger turns.
  if (!dragStarted && PassOn()) return;
  Ray ray = CurrentTouch().CurrentRay();
  Plane plane = Plane::Through(object.Rotation() * Vector3(0, 0, -1), object.Position());
  Vector3 point = ray.At(plane.Hit(ray));
  Vector3 way = point - std::exchange(lastPoint, point);
  if (!dragStarted) {
    dragStarted = true;
    onDragStarted();
  }
  // The way is cut down to the allowed directions in the object's own space, where they are meant,
  // and then turned back into the world for the momentum.
  Vector3 local = TransformDirection(object.ToLocal(), way) * Vector3(Directions(), 0);
  way = TransformDirection(object.ToWorld(), local);
  Vector3 before = object.LocalPosition();

  // A frame that took no time would make the speed infinite.
  float seconds = std::max(Time().unscaledDelta, 1e-3f);
  // A smoothed speed in world units: at 60 frames in a second, about a third comes from the newest
  // step. One jerk of the finger thus does not decide the whole glide.
  momentum = glm::mix(momentum, way * (momentumAmount / seconds), SpringLerp(25, seconds));
  draggedInFrame = true;
  // Comes after the momentum, which is taken from the finger and not from the slowed content.
  if (dragEffect == DragEffect::MomentumAndSpring && restrictWithinPanel) local = Stretched(local);
  MoveRelative(local);
  // With no effect, content that went too far is put back within the same drag.
  if (restrictWithinPanel && dragEffect == DragEffect::None) {
    Vector3 localPoint = object.PointToLocal(point);
    Vector3 step = localPoint - std::exchange(mLastLocalPos, localPoint);
    if (IsOutOfBounds(Vector2(step))) RestrictAlongMovement(true);
  }
  TellSpringOver(before);
}

// The content comes back with the finger to the same place.
Vector3 ScrollView::Stretched(Vector3 way) {
  const Bounds& content = ContentBounds();
  Vector4 area = panel->ClearArea();
  for (int axis = 0; axis < 2; axis++) {
    if (way[axis] == 0) continue;
    // Content from -50 to 150 in an area from 0 to 100 may go 50 up and 50 down the axis. For
    // content smaller than the area the two change places, hence the minmax.
    float toLow = area[axis] - Low(content)[axis], toHigh = area[axis + 2] - High(content)[axis];
    auto [least, most] = std::minmax(toLow, toHigh);  // how far it may go
    float view = std::max(area[axis + 2] - area[axis], 1.0f);
    // Works out where the finger would be without any slowing, adds its step, and slows the sum
    // anew. In a view of 100, content pulled 20 beyond stands for 51 of the finger; 10 more make
    // 61, which pull it to 22.9.
    float wanted = way[axis] + (most < 0    ? most + FingerAt(-most, view)
                                : least > 0 ? least - FingerAt(least, view)
                                            : 0);
    way[axis] = wanted > most    ? most + PulledBy(wanted - most, view)
                : wanted < least ? least - PulledBy(least - wanted, view)
                                 : wanted;
  }
  return way;
}

Vector2 ScrollView::PullBeyondEnd() {
  if (!Panel()) return Vector2(0);
  Vector2 way = -WayInside();
  if (dragEffect != DragEffect::MomentumAndSpring) return way;
  Vector2 view = panel->ViewSize();
  // Gives the finger's way instead of the content's, and copysign keeps the side on which it is
  // beyond.
  for (int axis = 0; axis < 2; axis++)
    way[axis] = std::copysign(FingerAt(std::fabs(way[axis]), std::max(view[axis], 1.0f)), way[axis]);
  return way;
}

void ScrollView::TellSpringOver(Vector3 before) {
  // Only a drag that really moved the content may tell, so a finger at rest does not repeat the
  // event.
  if (object.LocalPosition() == before || threshold <= 0 || dragEffect != DragEffect::MomentumAndSpring)
    return;
  Vector2 directions = Directions();
  Vector3 way(CalculateConstrainOffset(), 0);
  if (directions.x == 0) way.x = 0;
  if (directions.y == 0) way.y = 0;
  // Both sides are squared, which saves the root.
  if (glm::dot(way, way) <= threshold * threshold) return;
  // Comes once for each press, as the release sets the flag again; onSpringOver is told as well.
  // With no listeners the flag stays, so one that joins during the drag still gets it.
  if (_isFirstOver && !onSpringOverFirst.Empty()) {
    onSpringOverFirst(way);
    _isFirstOver = false;
  }
  onSpringOver(way);
}

void ScrollView::Scroll(float wheel) {
  if (!IsLive() || !Panel()) return;
  InvalidateBounds();
  if (!ShouldMove()) return;
  DisableSpring();
  onDragStarted();  // a reader comes and goes by the wheel, too
  // Notches add up here, and LateUpdate spends them over several frames.
  wheelLeft += wheel * scrollWheelFactor * wheelStep;
}

void ScrollView::Update() {
  // A touch that began on something inside may turn out to be meant for this.
  const HeldTouch& touch = CurrentTouch();
  // Only a finger that is still down, began on the interface and drags nothing yet can be taken
  // over.
  if (pressed || touch.isDrag || !touch.pick.isInterface || !FindHeldTouch(touch.finger)) return;
  const Object* began = touch.pick.object;
  Vector2 way = touch.position - touch.start;
  if (!began || began == &object || !began->IsBelow(&object) || glm::length(way) < DragThreshold()) return;
  Vector2 mine = glm::abs(way * Directions());
  // About the cosine of 45 degrees: the finger has to go mostly this view's way. For a horizontal
  // view (10, 10) is enough, as 9.9 is asked for, but (10, 11) is not.
  if (std::max(mine.x, mine.y) < glm::length(way) * 0.7f) return;
  InvalidateBounds();
  if (disableDragIfFits && !ShouldMove()) return;
  TakeTouch(object);
}

void ScrollView::LateUpdate() {
  if (!Panel()) return;
  float seconds = Time().unscaledDelta;
  Vector2 size = panel->ViewSize(), before = std::exchange(viewSize, size);
  // Both old values are replaced in each frame, also where nothing is restricted, so a change is
  // seen only once.
  const Vector2 start = ViewStart(), startBefore = std::exchange(viewStart, start);
  if (size != before && restrictWithinPanel) {
    // The row that stood at the view's edge still does.
    if (!pressed) MoveRelative(Vector3((start - startBefore) * glm::abs(Directions()), 0));
    // Does nothing during a press; the release then looks after it.
    KeepInView();
  }
  if (pressed) {
    // A finger that rests before it lets go flicks nothing.
    if (!draggedInFrame) momentum *= 1 - SpringLerp(20, seconds);
    // Drag has to set this again before the next frame, or the finger counts as resting.
    draggedInFrame = false;
    return;
  }
  if (std::fabs(wheelLeft) > 0.5f) {
    // At 60 frames in a second about a fifth of the rest goes at a time: of 120, first 25, then
    // 20. The last half unit is dropped, as it would never quite run out.
    float way = wheelLeft * SpringLerp(14, seconds);
    wheelLeft -= way;
    Vector2 directions = Directions();
    // A view that can move both ways takes the wheel for the vertical one.
    MoveRelative(directions.y != 0 ? Vector3(0, -way, 0) : Vector3(way, 0, 0));
    // At the end of the content this also clears what is left of the wheel.
    if (restrictWithinPanel) RestrictAlongMovement(true);
  }
  if (gliding) Glide(seconds);
}

void ScrollView::NoteView() {
  if (!Panel()) return;
  // Whoever has just placed the content calls this, so that LateUpdate does not take the new size
  // for a change and shift it again.
  viewSize = panel->ViewSize();
  viewStart = ViewStart();
}

Vector2 ScrollView::ViewStart() const {
  return Vector2(object.LocalPosition()) + Vector2(panel->LocalCorners()[1]);
}

void ScrollView::Glide(float seconds) {
  // Momentum is in world units while the limit is in the object's, so it is scaled.
  float unit = object.WorldScale().x;
  if (glm::length(momentum) > slowest * unit) {
    Vector2 outside = restrictWithinPanel ? glm::abs(WayInside()) : Vector2(0);
    bool beyond = std::max(outside.x, outside.y) > 1;
    // Without a spring content halts at its end. The momentum is zero from here on, so the move
    // below goes nowhere.
    if (beyond && dragEffect == DragEffect::Momentum) {
      RestrictAlongMovement(true);
      momentum = Vector3(0);
    }
    // With a spring it may run on beyond the end, but is braked seven times as hard.
    MoveAbsolute(SpringDampen(momentum, beyond ? dampenStrength * brakeBeyondEnd : dampenStrength, seconds));
    onMomentumMove();
    return;
  }
  gliding = false;
  momentum = Vector3(0);
  // A spring that is already at work will bring the content to its place; restricting here would
  // disturb it.
  if (restrictWithinPanel && !(object.Get<SpringPanel>() && object.Get<SpringPanel>()->IsEnabled()))
    RestrictAlongMovement(dragEffect != DragEffect::MomentumAndSpring);
  onStoppedMoving();
}

// Moving

void ScrollView::MoveRelative(Vector3 way) {
  // A way of zero stops here, which spares the scroll bars an update.
  if (!Panel() || way == Vector3(0)) return;
  object.SetLocalPosition(object.LocalPosition() + way);
  // Position and offset must change by the same amount in the same step, or the window would
  // wander off with its content.
  panel->SetClipOffset(panel->ClipOffset() - Vector2(way));
  UpdateScrollBars(false);
}

void ScrollView::MoveAbsolute(Vector3 way) {
  const Object* above = object.Parent();
  // The local position is in the parent's space, so a way in the world has to be taken there
  // first.
  MoveRelative(above ? TransformDirection(above->ToLocal(), way) : way);
}

void ScrollView::DisableSpring() {
  if (SpringPanel* spring = object.Get<SpringPanel>()) spring->SetEnabled(false);
}

// Amounts run from 0, the left or the top, to 1, the right or the bottom. Content from 0 to 300 in
// an area from 0 to 100 may go from 0 to -200, so an x of 0.5 brings it to -100.
void ScrollView::SetDragAmount(float x, float y, bool updateScrollBars) {
  if (!Panel()) return;
  DisableSpring();
  momentum = Vector3(0);
  const Bounds& content = ContentBounds();
  if (content.extents.x <= 0 || content.extents.y <= 0) return;
  Vector4 area = panel->ClearArea();
  Vector2 low(area), high(area.z, area.w);
  Vector3 way(Mix(low.x - Low(content).x, high.x - High(content).x, x),
              Mix(high.y - High(content).y, low.y - Low(content).y, y), 0);
  // An axis that does not move keeps its place, whatever amount was given for it.
  Vector2 directions = Directions();
  if (directions.x == 0) way.x = 0;
  if (directions.y == 0) way.y = 0;
  object.SetLocalPosition(object.LocalPosition() + way);
  panel->SetClipOffset(panel->ClipOffset() - Vector2(way));
  if (updateScrollBars) UpdateScrollBars(false);
}

void ScrollView::ResetPosition() {
  if (Panel()) panel->UpdateAnchors();
  InvalidateBounds();
  Vector2 end = PivotOffset(contentPivot);
  // Amounts count from the top, hence the y that is turned around. The scroll bars hear only of
  // the second call.
  SetDragAmount(end.x, 1 - end.y, false);
  SetDragAmount(end.x, 1 - end.y, true);
  NoteView();
}

// Keeping content in view

const Bounds& ScrollView::ContentBounds() {
  if (!boundsKnown) {
    // Widgets are measured after their anchors have been followed, or the bounds would be those of
    // an older place.
    if (!usingWrapContent) TheLayout().FollowBelow(object);  // which may ask for them again
    boundsKnown = true;
    // Measured anew even if a call from within has done so already, since that one may have seen
    // rects that were halfway.
    bounds = usingWrapContent ? initBounds : WidgetBounds(object);
  }
  return bounds;
}

void ScrollView::CalculateVirtualBound() {
  if (!usingWrapContent || !wrapContent) return;
  // ContentBounds gives these for wrapped content and measures no widgets, so they have to be
  // worked out again when the wrapped content changes.
  initBounds = wrapContent->ContentBounds(object);
  InvalidateBounds();
}

bool ScrollView::ShouldMove() {
  if (!Panel()) return false;
  Vector4 area = panel->ClearArea();
  // The small extra keeps rounding from making content movable that just fits.
  Vector2 room = Vector2(area.z, area.w) - Vector2(area) + Vector2(0.1f);
  Vector2 size = Vector2(ContentBounds().extents) * 2.0f;
  return (CanMoveHorizontally() && size.x > room.x) || (CanMoveVertically() && size.y > room.y);
}

bool ScrollView::IsFull() {
  if (!Panel()) return false;
  Vector2 more = Vector2(ContentBounds().extents) * 2.0f - panel->ViewSize();
  // A view with a single direction needs to be full only there; the others need it on both axes.
  return (movement == Movement::Horizontal && more.x > 0.1f) ||
         (movement == Movement::Vertical && more.y > 0.1f) || (more.x > 0.1f && more.y > 0.1f);
}

Vector2 ScrollView::CalculateConstrainOffset() {
  if (!Panel()) return Vector2(0);
  const Bounds& content = ContentBounds();
  Vector2 low = Low(content), high = High(content);
  // Content that fills the view has no use for an anchor, so the panel decides.
  if (springAnchor == SpringAnchor::None || IsFull()) return panel->CalculateConstrainOffset(low, high);
  Vector4 region = panel->FinalClipRegion();
  Vector2 half = Vector2(region.z, region.w) / 2.0f, size = high - low;
  // The area is made just as large as the content, which leaves it one place. In a region from
  // -200 to 200, content 100 high goes to 100 and up with the anchor at the top, and to -200 and
  // up at the bottom.
  Vector2 areaLow =
      springAnchor == SpringAnchor::Bottom ? Vector2(region) - half : Vector2(region) + half - size;
  return ConstrainRect(low, high, areaLow, areaLow + size);
}

Vector2 ScrollView::WayInside() {
  const Bounds& content = ContentBounds();
  Vector2 way = panel->CalculateConstrainOffset(Low(content), High(content)), directions = Directions();
  return {directions.x == 0 ? 0 : way.x, directions.y == 0 ? 0 : way.y};
}

bool ScrollView::IsOutOfBounds(Vector2 way) {
  const Bounds& content = ContentBounds();
  Vector4 region = panel->FinalClipRegion();
  Vector2 half = Vector2(region.z, region.w) / 2.0f;
  Vector2 low(Low(content).x, Low(content).y - way.y);
  // A unit or less still counts as inside.
  return glm::length(ConstrainRect(low, High(content), Vector2(region) - half - way,
                                   Vector2(region) + half - way)) > 1;
}

void ScrollView::KeepInView() {
  if (!Panel() || pressed) return;
  beforeRestrictWithinBounds();
  InvalidateBounds();
  // Content that has become too short to move has no end to be held at, so it goes back to its
  // pivot.
  ShouldMove() ? static_cast<void>(RestrictAlongMovement(true)) : ResetPosition();
  UpdateScrollBars();
}

bool ScrollView::RestrictAlongMovement(bool instant) {
  return RestrictWithinBounds(instant, CanMoveHorizontally(), CanMoveVertically());
}

bool ScrollView::RestrictWithinBounds(bool instant, bool horizontal, bool vertical) {
  if (!Panel()) return false;
  beforeRestrictWithinBounds();
  const Bounds& content = ContentBounds();
  Vector3 way(panel->CalculateConstrainOffset(Low(content), High(content)), 0);
  if (!horizontal) way.x = 0;
  if (!vertical) way.y = 0;
  // The length is squared, so anything below about 0.3 units is left as it is. True means that the
  // content was moved or a spring was begun.
  if (glm::dot(way, way) <= 0.1f) return false;
  if (!instant && dragEffect == DragEffect::MomentumAndSpring) {
    Vector3 target = object.LocalPosition() + way;
    // The spring ends on whole units.
    target.x = static_cast<float>(RoundHalfToEven(target.x));
    target.y = static_cast<float>(RoundHalfToEven(target.y));
    // Begin drops older handlers, so this one has to be set after it.
    SpringPanel::Begin(object, target, 13).onFinished.Set({this, &ScrollView::OnSpringFinish});
    return true;
  }
  MoveRelative(way);
  // Only the axis that was put right loses its momentum; the other glides on.
  if (std::fabs(way.x) > 0.01f) momentum.x = 0;
  if (std::fabs(way.y) > 0.01f) momentum.y = 0;
  // The rest of the wheel would push the content out again.
  wheelLeft = 0;
  return true;
}

// On the way the content may have changed.
void ScrollView::OnSpringFinish() {
  const Vector2 outside = glm::abs(WayInside());
  // If it is still more than a unit outside, another spring begins and the end is told only after
  // that one.
  if (restrictWithinPanel && std::max(outside.x, outside.y) > 1 && RestrictAlongMovement(false)) return;
  onSpringFinish();
}

void ScrollView::UpdateScrollBars(bool recalculateBounds) {
  // Setting a bar's value may call OnScrollBar, which would move the content while the bars are
  // still being set. The flag stops that circle.
  if (!Panel() || updatingScrollBars) return;
  if (!horizontalScrollBar && !verticalScrollBar && !forceUpdateScrollValue) return;
  // Bars may be assigned at any time, so they are listened to from here, and each only once.
  for (ProgressBar* bar : {horizontalScrollBar.Get(), verticalScrollBar.Get()})
    if (bar && !bar->onChange.Contains({this, &ScrollView::OnScrollBar}))
      bar->onChange.Add({this, &ScrollView::OnScrollBar});
  if (recalculateBounds) InvalidateBounds();
  const Bounds& content = ContentBounds();
  updatingScrollBars = true;
  if (movement == Movement::Horizontal || movement == Movement::Vertical) {
    int axis = movement == Movement::Vertical;
    ProgressBar* bar = axis ? verticalScrollBar : horizontalScrollBar;
    float size = content.extents[axis] * 2;
    if (size > 0) {
      Vector4 area = panel->ClearArea();
      // How much is hidden at the low and at the high end; less than zero means that the content
      // was pulled past it.
      float before = area[axis] - content.Minimum()[axis];
      float after = content.Maximum()[axis] - area[axis + 2];
      if (axis) std::swap(before, after);  // what is above comes first
      float hidden = before + after;
      // With 50 hidden above and 150 below the value is 0.25. Where nothing is hidden it is 0, and
      // nothing is divided.
      scrollValue = hidden > 0.001f ? Clamp01(before / hidden) : 0;
      if (bar) {
        // Pulled past its end, the content shows less of itself.
        float beyond = std::max(0.0f, -before) + std::max(0.0f, -after);
        // A view of 100 on content of 300 gives a bar of a third; pulled 30 past its end, the bar
        // shrinks to 70 of 300.
        if (auto* scrollBar = dynamic_cast<ScrollBar*>(bar))
          scrollBar->SetBarSize(hidden > 0 ? Clamp01((area[axis + 2] - area[axis] - beyond) / size) : 1);
        bar->SetValue(scrollValue);
      }
    }
  }
  updatingScrollBars = false;
  onDragTopList();
}

void ScrollView::OnScrollBar(ProgressBar&) {
  // The change came from UpdateScrollBars itself, and the content is already in its place.
  if (updatingScrollBars) return;
  updatingScrollBars = true;
  // A missing bar counts as 0, so an axis that can move without one goes back to its beginning.
  SetDragAmount(horizontalScrollBar ? horizontalScrollBar->Value() : 0,
                verticalScrollBar ? verticalScrollBar->Value() : 0, false);
  updatingScrollBars = false;
}

void ScrollView::Describe(Fields& fields) {
  fields("movement", movement, {"Horizontal", "Vertical", "Unrestricted", "Custom"});
  fields("customMovement", customMovement);
  fields("dragEffect", dragEffect, {"None", "Momentum", "MomentumAndSpring"});
  fields("restrictWithinPanel", restrictWithinPanel);
  fields("disableDragIfFits", disableDragIfFits);
  fields("momentumAmount", momentumAmount);
  fields("dampenStrength", dampenStrength);
  fields("scrollWheelFactor", scrollWheelFactor);
  fields("contentPivot", contentPivot, pivotNames);
  fields("horizontalScrollBar", horizontalScrollBar);
  fields("verticalScrollBar", verticalScrollBar);
  fields("springAnchor", springAnchor, {"None", "Top", "Bottom"});
  fields("usingWrapContent", usingWrapContent);
  fields("wrapContent", wrapContent);
  fields("forceUpdateScrollValue", forceUpdateScrollValue);
  fields("threshold", threshold);
}

// The scroll view's helpers

ScrollView* DragScrollView::Target() { return scrollView ? scrollView.Get() : object.GetAbove<ScrollView>(); }
// The target is looked up for each event, so an object that was moved below another view reports
// to that one.
void DragScrollView::OnPress(Object&, bool pressed) {
  if (ScrollView* target = Target()) target->Press(pressed);
}
void DragScrollView::OnDrag(Object&, Vector2) {
  if (ScrollView* target = Target()) target->Drag();
}
void DragScrollView::OnScroll(Object&, float wheel) {
  if (ScrollView* target = Target()) target->Scroll(wheel);
}

void DragScrollView::OnEnable() {
  TouchEvents& events = TouchEvents::Of(object);
  events.Press.Add({this, &DragScrollView::OnPress});
  events.Drag.Add({this, &DragScrollView::OnDrag});
  events.Scroll.Add({this, &DragScrollView::OnScroll});
}
void DragScrollView::OnDisable() {
  TouchEvents* events = object.Get<TouchEvents>();
  if (!events) return;
  events->Press.Remove({this, &DragScrollView::OnPress});
  events->Drag.Remove({this, &DragScrollView::OnDrag});
  events->Scroll.Remove({this, &DragScrollView::OnScroll});
}
void DragScrollView::Describe(Fields& fields) { fields("scrollView", scrollView); }

SpringPanel& SpringPanel::Begin(Object& panel, Vector3 target, float strength) {
  // An object has one spring at most. Beginning again turns the running one towards the new
  // target, and its former handlers are not told.
  SpringPanel& spring = panel.GetOrAdd<SpringPanel>();
  spring.target = target;
  spring.strength = strength;
  spring.onFinished.Clear();
  spring.SetEnabled(true);
  return spring;
}

void SpringPanel::Update() {
  Vector3 before = object.LocalPosition();
  Vector3 after = glm::mix(before, target, SpringLerp(strength, Time().unscaledDelta));
  // Each step covers only a share of the way and would never quite arrive, so the last half unit
  // is jumped.
  bool isThere = glm::distance(after, target) < 0.5f;
  if (isThere) after = target;
  if (ScrollView* scrollView = object.Get<ScrollView>()) {
    // Goes through the view, so that the scroll bars follow as well.
    scrollView->MoveRelative(after - before);
  } else {
    // Without a view, position and clip offset are kept together by hand.
    object.SetLocalPosition(after);
    if (DrawPanel* panel = object.Get<DrawPanel>())
      panel->SetClipOffset(panel->ClipOffset() - Vector2(after - before));
  }
  if (!isThere) return;
  // Switched off before the handlers are told: afterwards it would stop a spring that one of them
  // has just begun.
  SetEnabled(false);
  Event<> finished = onFinished;  // a handler may begin anew
  finished();
}

}  // namespace Engine
