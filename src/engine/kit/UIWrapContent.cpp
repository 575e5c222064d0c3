/*
 * Lays a few children out one pitch apart and, when the panel's clip moves, shifts those more than
 * half a span from its centre by whole spans of itemSize times their count. UpdateItem derives the
 * real index from an item's position, so the position must be set before it is called. Collect
 * caches the scroll view and the children on which the other steps work. ContentBounds measures
 * the whole range from one sample item. SpringScrollViewToTop brings content shorter than the view
 * back to a fixed place.
 */
#include "engine/kit/UIWrapContent.h"

#include <utility>

#include "engine/base/Text.h"
#include "engine/kit/Layout.h"
#include "engine/scene/Fields.h"

namespace Engine {

// The sort also looks up the panel and the scroll view, so it has to come before the subscription.
// Where ReloadData ran earlier, isInit is set and the lookup has been made.
void UIWrapContent::OnCreate() {
  resetSample = 1;
  if (!isInit) SortBasedOnScrollMovement();
  if (mScroll && mPanel) mPanel->ClipMoved.Add({this, &UIWrapContent::OnMove});
}

void UIWrapContent::OnDestroy() {
  if (mPanel) mPanel->ClipMoved.Remove({this, &UIWrapContent::OnMove});
}

void UIWrapContent::OnMove(DrawPanel&) { WrapContent(); }

// False where the panel's object has no scroll view or the movement lies past Vertical in its
// enum; Collect then keeps the list it had.
bool UIWrapContent::CacheScrollView() {
  mPanel = DrawPanel::Find(object);
  mScroll = mPanel ? mPanel->object.Get<ScrollView>() : nullptr;
  if (!mScroll || mScroll->movement > ScrollView::Movement::Vertical) return false;
  mHorizontal = mScroll->movement == ScrollView::Movement::Horizontal;
  return true;
}

void UIWrapContent::Collect(bool byName) {
  if (!CacheScrollView()) return;
  mChildren.clear();
  for (Object* child : object.Children())
    if (!hideInactive || child->IsActive()) mChildren.push_back(child);
  if (byName) std::ranges::stable_sort(mChildren, {}, [](const Ref<Object>& child) { return child->name; });
  ResetChildPositions();
}
void UIWrapContent::SortBasedOnScrollMovement() { Collect(false); }
void UIWrapContent::SortAlphabetically() { Collect(true); }

void UIWrapContent::ResetChildPositions() {
  for (size_t i = 0; i < mChildren.size(); i++) {
    if (!mChildren[i]) continue;
    float place = static_cast<float>(i) * static_cast<float>(itemSize);
    mChildren[i]->SetLocalPosition(mHorizontal ? Vector3(place, 0, 0) : Vector3(0, -place, 0));
    UpdateItem(*mChildren[i], static_cast<int32_t>(i));
  }
}

void UIWrapContent::UpdateItem(Object& item, int32_t index) {
  if (!onInitializeItem) return;
  // The item filled last becomes the sample from which ContentBounds works; without a handler the
  // sample stays as it was.
  sample = {IndexAt(item.LocalPosition()), &item};
  onInitializeItem(item, index, sample.realIndex);
}

// At an itemSize of 100, y = -200 gives -2 and x = 290 gives 3. The lower limit of 1 prevents a
// division by zero.
int32_t UIWrapContent::IndexAt(Vector3 position) const {
  return SaturateToInt32(
      RoundHalfToEven(position[mHorizontal ? 0 : 1] / static_cast<float>(std::max(itemSize, 1))));
}

void UIWrapContent::RefreshCurrentItem(bool calBounds) {
  for (size_t i = 0; i < mChildren.size(); i++)
    if (mChildren[i]) UpdateItem(*mChildren[i], static_cast<int32_t>(i));
  if (calBounds) ResizeDragBackground();
  if (mScroll) mScroll->UpdateScrollBars(calBounds);
}

void UIWrapContent::ResizeDragBackground() {
  if (!dragBackground || !mScroll) return;
  // It is no part of what it covers.
  dragBackground->SetEnabled(false);
  mScroll->InvalidateBounds();
  Bounds content = mScroll->ContentBounds();
  dragBackground->SetEnabled(true);
  dragBackground->object.SetPosition(mScroll->object.PointToWorld(content.center));
  dragBackground->SetSize(static_cast<int32_t>(content.extents.x * 2),
                          static_cast<int32_t>(content.extents.y * 2));
}

Bounds UIWrapContent::ContentBounds(const Object& relative) {
  if (resetSample != 0 && object.ChildCount() > 0) {
    bool last = std::exchange(resetSample, 0) < 0;
    sample.trans = object.Child(last ? object.ChildCount() - 1 : 0);
    // The index grows to the right but falls downwards, so the first child of a vertical list
    // stands for maxIndex and the last for minIndex; in a horizontal list it is the other way
    // round.
    sample.realIndex = mHorizontal != last ? minIndex : maxIndex;
  }
  const Widget* widget = sample.trans ? sample.trans->Get<Widget>() : nullptr;
  if (!widget) return {};
  Corners corners = widget->LocalCorners();
  float pitch = static_cast<float>(itemSize);
  Vector3 start = corners[1], end = corners[3];
  if (mHorizontal) {
    end.x = start.x + pitch;
  } else {
    end.y = start.y - pitch;
  }
  Matrix toRelative = SpaceToSpace(*sample.trans, &relative);
  start = TransformPoint(toRelative, start);
  end = TransformPoint(toRelative, end);
  // Vertical, with a pitch of 100, a range of -9 to 0 and a sample at -2: before is 700 and after
  // 200, so the cell's 100 grows to 1000, ten items.
  float before = static_cast<float>(sample.realIndex - minIndex) * pitch;
  float after = static_cast<float>(maxIndex - sample.realIndex) * pitch;
  if (mHorizontal) {
    start.x -= before;
    end.x += after;
  } else {
    start.y += after;
    end.y -= before;
  }
  return {(start + end) / 2.0f, glm::abs(end - start) / 2.0f};
}

void UIWrapContent::ReloadData() {
  resetSample = 1;
  // The first call gathers the children; later ones put the same list back to its start, so
  // children added since then need one of the sorts.
  if (isInit) {
    ResetChildPositions();
  } else {
    SortBasedOnScrollMovement();
    isInit = true;
  }
  if (!mScroll) return;
  mScroll->InvalidateBounds();
  mScroll->CalculateVirtualBound();
  if (mScroll->restrictWithinPanel) {
    mScroll->ResetPosition();
  } else {
    WrapContent();  // to where the view is
  }
  ResizeDragBackground();
}

Vector3 UIWrapContent::PanelCenter() const {
  if (!mPanel) return Vector3(0);
  Corners corners = mPanel->WorldCorners();
  return object.PointToLocal((corners[0] + corners[2]) / 2.0f);
}

void UIWrapContent::DragTo(float percentage) {
  mScroll->InvalidateBounds();
  mScroll->CalculateVirtualBound();
  ResizeDragBackground();
  for (bool updateScrollBars : {false, true})
    mScroll->SetDragAmount(mHorizontal ? percentage : 0, mHorizontal ? 0 : percentage, updateScrollBars);
}

void UIWrapContent::Scroll(float percentage) {
  if (!mScroll) return;
  // While the view moves, OnMove may call WrapContent; the flag makes it return at once until the
  // items have been placed.
  notWrapFlag = true;
  DragTo(percentage);
  float pitch = static_cast<float>(itemSize);
  float half = pitch * static_cast<float>(mChildren.size()) / 2;
  // With 8 items of 100 and the centre at 1250: 1250 - 400 = 850, brought down to a whole pitch at
  // 800, so the items stand at 800 to 1500. The absolute value serves vertical lists, whose places
  // run negative.
  float start = std::max(0.0f, std::fabs(PanelCenter()[mHorizontal ? 0 : 1]) - half);
  start -= std::fmod(start, pitch);
  if (minIndex != maxIndex) {
    // For a range of 0 to 11 the 8 items start no later than 400, or the last ones would pass its
    // end.
    int32_t beyondItems = maxIndex - minIndex + 1 - static_cast<int32_t>(mChildren.size());
    start = std::min(start, pitch * static_cast<float>(std::max(beyondItems, 0)));
  }
  for (size_t i = 0; i < mChildren.size(); i++) {
    if (!mChildren[i]) continue;
    float place = start + static_cast<float>(i) * pitch;
    mChildren[i]->SetLocalPosition(mHorizontal ? Vector3(place, 0, 0) : Vector3(0, -place, 0));
    UpdateItem(*mChildren[i], static_cast<int32_t>(i));
  }
  notWrapFlag = false;
  WrapContent();
}

void UIWrapContent::WrapContent() {
  if (notWrapFlag || mChildren.empty() || itemSize <= 0) return;
  const int axis = mHorizontal ? 0 : 1;
  const float span = static_cast<float>(itemSize) * static_cast<float>(mChildren.size());
  const float center = PanelCenter()[axis];
  bool moved = false;
  for (size_t i = 0; i < mChildren.size(); i++) {
    if (!mChildren[i]) continue;
    Vector3 position = mChildren[i]->LocalPosition();
    const float place = position[axis], way = place - center;
    if (std::fabs(way) <= span / 2) continue;
    // After a leap it has to come round several times, but no further than the range goes.
    float turns = std::round(std::fabs(way) / span);
    // Whole spans keep the items on separate slots. Five items of 100 with the centre at 1300: the
    // one at 0 has round(2.6) = 3 turns and would go to 1500; with a maxIndex of 12 that is too
    // far, so it takes 2 turns to 1000, index 10. If no turn fits, it stays.
    for (; turns > 0; turns--) {
      position[axis] = place - std::copysign(turns * span, way);
      int32_t index = IndexAt(position);
      if (minIndex == maxIndex || (index >= minIndex && index <= maxIndex)) break;
    }
    if (turns <= 0) continue;
    mChildren[i]->SetLocalPosition(position);
    UpdateItem(*mChildren[i], static_cast<int32_t>(i));
    moved = true;
  }
  if (!moved || !mScroll || mScroll->usingWrapContent) return;
  mScroll->InvalidateBounds();
  ResizeDragBackground();
}

void UIWrapContent::Describe(Fields& fields) {
  fields("itemSize", itemSize);
  fields("minIndex", minIndex);
  fields("maxIndex", maxIndex);
  fields("hideInactive", hideInactive);
  fields("dragBackground", dragBackground);
}

void SpringScrollViewToTop::OnStart() {
  _scrollView = object.Get<ScrollView>();
  _panel = object.Get<DrawPanel>();
  if (_scrollView) _scrollView->onDragFinished.Add({this, &SpringScrollViewToTop::OnDragFinish});
}

// Extents are half sizes: an extent of 200 means content 400 high, less than a view of 600, so it
// springs. Content at least as high as the view is left alone.
void SpringScrollViewToTop::OnDragFinish() {
  if (!_scrollView || !_panel || _scrollView->dragEffect == ScrollView::DragEffect::None) return;
  if (_panel->ViewSize().y > _scrollView->ContentBounds().extents.y * 2)
    SpringPanel::Begin(object, targetPosition, strength);
}

void SpringScrollViewToTop::Describe(Fields& fields) {
  fields("targetPosition", targetPosition);
  fields("strength", strength);
}

}  // namespace Engine
