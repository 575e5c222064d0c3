/*
 * Lays a few items of differing sizes one after another along one axis and moves the one out of
 * view at one end round to the other. Sizes are kept by real index in deltaSize, and
 * UpdateDeltaSize keeps their running totals in step. A full layout (ResetChildPositions,
 * LayOutAtEnd, Scroll) rebuilds current and size; after that WrapOne shifts single items between
 * the ends. It measures from prevMovePos, which must hold the panel's centre by then.
 * ContentBounds works out the extent of all data from one sample item.
 */
#include "ui/lists/UIFlexibleWrapContent.h"

#include <utility>

#include "engine/kit/Layout.h"
#include "engine/scene/Fields.h"

namespace HotFix_Project {

using namespace Engine;

void UIFlexibleWrapContent::Describe(Fields& fields) {
  UIWrapContent::Describe(fields);
  fields("delta", delta);
}

void UIFlexibleWrapContent::OnCreate() {
  // Sizes from delta go in first, so that whatever the base class lays out in its OnCreate already
  // counts them.
  Prepare();
  UIWrapContent::OnCreate();
  prevMovePos = PanelCenter()[Axis()];
  if (!mScroll) return;
  mScroll->InvalidateBounds();
  ResizeDragBackground();
}

// Also after the window has been turned.
void UIFlexibleWrapContent::OnMove(DrawPanel& panel) {
  if (!notWrapFlag) FillView();
  UIWrapContent::OnMove(panel);
}

void UIFlexibleWrapContent::FillView() {
  if (mChildren.empty() || !mChildren.back() || itemSize <= 0) return;
  // One more is cut at either end.
  const auto enough = static_cast<size_t>(mPanel->ViewSize()[Axis()] / static_cast<float>(itemSize)) + 2;
  if (mChildren.size() >= enough) return;
  for (size_t i = mChildren.size(); i < enough; i++) Object::Clone(*mChildren.back(), &object);
  SortBasedOnScrollMovement();
  // Has to be up to date before the loop, because WrapOne measures from it.
  prevMovePos = PanelCenter()[Axis()];
  while (WrapOne(true)) {
  }
}

void UIFlexibleWrapContent::Prepare() {
  // The flag is set before the loop, because UpdateDeltaSize calls Prepare again and would
  // otherwise recurse without end.
  if (std::exchange(isInited, true)) return;
  CacheScrollView();
  for (size_t i = 0; i < delta.size(); i++) UpdateDeltaSize(static_cast<int32_t>(i), delta[i]);
}

// Adjusts the totals by the difference to what the index had: going from 20 added to 50 gives 30.
// In a vertical list index 3 is stored at -3. Neither size nor the places of the items in use
// follow until the next layout or RefreshCurrentItem.
void UIFlexibleWrapContent::UpdateDeltaSize(int32_t index, int32_t added) {
  Prepare();
  int32_t key = index * Step();
  int32_t more = added - (RealItemSize(key) - itemSize);
  addedInAll += more;
  if (key > askedIndex) addedAbove += more;
  if (added == 0) {
    deltaSize.erase(key);
  } else {
    deltaSize[key] = added;
  }
}

void UIFlexibleWrapContent::ForgetDeltaSizes() {
  deltaSize.clear();
  addedInAll = addedAbove = 0;
}

// Lists of thousands are asked in every frame, mostly for the neighbour of the index before.
float UIFlexibleWrapContent::AddedAbove(int32_t realIndex) {
  // A jump longer than the number of stored sizes is summed from the map; a shorter one walks from
  // the last index. With 30 added at 2 and 10 at 5, the sum above 3 is 10; asking for 1 then
  // passes 3 and 2 and gives 40.
  if (std::abs(realIndex - askedIndex) > static_cast<int32_t>(deltaSize.size())) {
    askedIndex = realIndex;
    addedAbove = 0;
    for (auto each = deltaSize.upper_bound(realIndex); each != deltaSize.end(); ++each)
      addedAbove += each->second;
  }
  while (askedIndex < realIndex) addedAbove -= RealItemSize(++askedIndex) - itemSize;
  while (askedIndex > realIndex) addedAbove += RealItemSize(askedIndex--) - itemSize;
  return static_cast<float>(addedAbove);
}

int32_t UIFlexibleWrapContent::RealItemSize(int32_t realIndex) const {
  auto added = deltaSize.find(realIndex);
  return itemSize + (added == deltaSize.end() ? 0 : added->second);
}

// Positions count from the start of the content, which lies to the left, or above.
void UIFlexibleWrapContent::Place(Object& item, float position) {
  float place = position * static_cast<float>(Step());
  item.SetLocalPosition(mHorizontal ? Vector3(place, 0, 0) : Vector3(0, place, 0));
}

void UIFlexibleWrapContent::UpdateFlexibleItem(Object& item, int32_t realIndex, bool updateSample) {
  if (updateSample) sample = {realIndex, &item};
  if (onInitializeItem) onInitializeItem(item, 0, realIndex);
}

// size must stay the sum over current, so the node at the opposite end takes its size off before
// the new one adds its own. A size changed since that node was added, without RefreshCurrentItem,
// would leave the sum wrong.
void UIFlexibleWrapContent::UpdateNodes(Object& item, int32_t realIndex, bool addToTail, bool remove) {
  if (remove && !current.empty()) {
    auto old = addToTail ? current.begin() : current.end() - 1;
    size -= static_cast<float>(RealItemSize(old->realIndex));
    current.erase(old);
  }
  current.insert(addToTail ? current.end() : current.begin(), Node{realIndex, &item});
  size += static_cast<float>(RealItemSize(realIndex));
}

void UIFlexibleWrapContent::ResetChildPositions() {
  current.clear();
  size = 0;
  int32_t index = FirstIndex();
  for (const Ref<Object>& child : mChildren) {
    if (!child) continue;
    Place(*child, size);
    UpdateFlexibleItem(*child, index, current.empty());
    UpdateNodes(*child, index, true, false);
    index += Step();
  }
}

void UIFlexibleWrapContent::LayOutAtEnd() {
  current.clear();
  size = 0;
  // Places are counted back from the length of all data: 10 items of 100 with 50 added in all make
  // 1050, so a last item of 120 begins at 930. Stored sizes count even for indexes outside
  // minIndex to maxIndex.
  const float whole = static_cast<float>(maxIndex - minIndex + 1) * static_cast<float>(itemSize) +
                      static_cast<float>(addedInAll);
  int32_t index = LastIndex();
  for (size_t i = mChildren.size(); i-- > 0;) {
    if (!mChildren[i]) continue;
    UpdateNodes(*mChildren[i], index, false, false);
    Place(*mChildren[i], whole - size);
    UpdateFlexibleItem(*mChildren[i], index, current.size() == 1);
    index -= Step();
  }
}

void UIFlexibleWrapContent::ReloadAndScrollPos(int32_t) {
  LayOutAtEnd();
  ResizeDragBackground();
}

void UIFlexibleWrapContent::ReloadAndScrollEnd(bool calculateBounds) {
  // SetDragAmount can move the panel and so lead to WrapContent, which must not touch the layout
  // just made.
  notWrapFlag = true;
  LayOutAtEnd();
  if (mScroll) {
    if (calculateBounds) {
      // Makes ContentBounds take the last item and LastIndex() as its sample.
      resetSample = -1;
      mScroll->InvalidateBounds();
      mScroll->CalculateVirtualBound();
    }
    float end = mScroll->ShouldMove() ? 1 : 0;
    mScroll->SetDragAmount(mHorizontal ? end : 0, mHorizontal ? 0 : end, false);
  }
  notWrapFlag = false;
  prevMovePos = PanelCenter()[Axis()];
  ResizeDragBackground();
  if (mScroll) mScroll->UpdateScrollBars(true);
}

void UIFlexibleWrapContent::ScrollEnd() {
  if (current.empty() || !mScroll) return;
  mScroll->InvalidateBounds();
  mScroll->CalculateVirtualBound();
  // Below 0 when what stood there has been dropped.
  const int32_t hidden = (LastIndex() - current.back().realIndex) * Step();
  // In a vertical list with minIndex -20 and the last item at -15, (-20 + 15) * -1 = 5 are still
  // to come. When that exceeds the items in use, one new layout replaces bringing them round one
  // by one.
  if (hidden < 0 || hidden > static_cast<int32_t>(current.size())) {
    ReloadAndScrollEnd(true);  // items may have gone from the start: then the rest begins there anew
  } else if (mScroll->ShouldMove()) {
    mScroll->SetDragAmount(mHorizontal ? 1 : 0, mHorizontal ? 0 : 1);
    // The view may have been there already, but not the items.
    prevMovePos = PanelCenter()[Axis()];
    while (WrapOne(true)) {
    }
  }
}

void UIFlexibleWrapContent::RefreshCurrentItem(bool calBounds) {
  // Their sizes may have changed: the first one stays, the others follow it.
  const Object* first = current.empty() ? nullptr : current.front().trans.Get();
  const float start = first ? first->LocalPosition()[Axis()] * static_cast<float>(Step()) : 0;
  size = 0;
  for (const Node& node : std::vector<Node>(current)) {
    if (!node.trans) continue;
    Place(*node.trans, start + size);
    size += static_cast<float>(RealItemSize(node.realIndex));
    UpdateFlexibleItem(*node.trans, node.realIndex, false);
  }
  if (!mScroll) return;
  if (calBounds) {
    mScroll->CalculateVirtualBound();
    ResizeDragBackground();
  }
  mScroll->UpdateScrollBars(calBounds);
}

void UIFlexibleWrapContent::Scroll(float percentage) {
  if (!mScroll || !mPanel) return;
  notWrapFlag = true;
  DragTo(percentage);

  // From the first item that begins inside the view, or from so near the end that all items have an index.
  const float center = PanelCenter()[Axis()];
  // How far the view begins behind the content's start: a centre at -1450 and a view of 900 give
  // 1000. With items of 300 the loop below passes four and stops at 1200.
  const float start = std::fabs(center) - mPanel->ViewSize()[Axis()] / 2;
  // With 50 data and 8 items at most 42 are passed, so the last item still gets the last datum.
  const int32_t before = maxIndex - minIndex + 1 - static_cast<int32_t>(mChildren.size());
  int32_t index = FirstIndex();
  float offset = 0;
  for (int32_t i = 0; i < before && offset < start; i++, index += Step())
    offset += static_cast<float>(RealItemSize(index));

  current.clear();
  size = 0;
  for (const Ref<Object>& child : mChildren) {
    if (!child) continue;
    Place(*child, size + offset);
    UpdateFlexibleItem(*child, index, current.empty());
    UpdateNodes(*child, index, true, false);
    index += Step();
  }
  notWrapFlag = false;
  prevMovePos = mHorizontal ? center : center - 1;  // the items before the first one are looked at
  WrapContent();
}

void UIFlexibleWrapContent::WrapContent() {
  if (current.empty() || notWrapFlag) return;
  float center = PanelCenter()[Axis()];
  // The tail lies towards growing coordinates in a horizontal list and towards falling ones in a
  // vertical list, hence the comparison with mHorizontal.
  bool grows = std::exchange(prevMovePos, center) < center;
  while (WrapOne(grows == mHorizontal)) {
  }
}

bool UIFlexibleWrapContent::WrapOne(bool toTail) {
  const Node &first = current.front(), &last = current.back(), &far = toTail ? first : last;
  const int32_t index = toTail ? last.realIndex + Step() : first.realIndex - Step();
  if (!first.trans || !far.trans || index < minIndex || index > maxIndex) return false;
  const float step = static_cast<float>(Step()), extent = static_cast<float>(RealItemSize(far.realIndex));
  // From the view's middle on: it must be out of view there, and of more use at the other end.
  const float begin = (first.trans->LocalPosition()[Axis()] - prevMovePos) * step, end = begin + size;
  const float middle = (begin + end) / 2, half = mPanel->ViewSize()[Axis()] / 2;
  // The margin of half a size keeps an item from going to and fro. In a view of 900 with six items
  // of 200, begin at -700 puts the middle at -100, which isn't enough. At -750 the first is due;
  // afterwards the middle is 50, and the way back needs more than 100.
  const bool isDue =
      toTail ? begin + extent <= -half && middle < -extent / 2 : end - extent >= half && middle > extent / 2;
  if (!isDue) return false;
  Object& item = *far.trans;
  const float place = item.LocalPosition()[Axis()] * step;
  // Towards the tail, size must still count the item, which gives the end of the last one. Towards
  // the head it must be the new sum: with items of 100, 200 and 300 at 500, 600 and 800, and a new
  // size of 150, 800 - 450 = 350, just before 500.
  if (toTail) Place(item, place + size);
  UpdateFlexibleItem(item, index, true);
  UpdateNodes(item, index, toTail, true);
  if (!toTail) Place(item, place - size);
  return true;
}

Bounds UIFlexibleWrapContent::ContentBounds(const Object& relative) {
  if (resetSample != 0 && object.ChildCount() > 0) {
    bool last = std::exchange(resetSample, 0) != 1;
    sample.trans = object.Child(last ? object.ChildCount() - 1 : 0);
    if (last && !mChildren.empty()) sample.trans = mChildren.back();
    sample.realIndex = last ? LastIndex() : FirstIndex();
  }
  const Widget* widget = sample.trans ? sample.trans->Get<Widget>() : nullptr;
  if (!widget) return {};
  const int32_t own = sample.realIndex;
  const int axis = Axis();
  Corners corners = widget->LocalCorners();
  Vector3 start = corners[1], end = corners[3];
  end[axis] = start[axis] + static_cast<float>(RealItemSize(own) * Step());
  Matrix toRelative = SpaceToSpace(*sample.trans, &relative);
  start = TransformPoint(toRelative, start);
  end = TransformPoint(toRelative, end);

  // What lies below the sample's index, and what above it.
  const float addedHere = static_cast<float>(RealItemSize(own) - itemSize), addedAbove = AddedAbove(own);
  // Higher indexes lie to the right or above. From -9 to 0 with the sample at -3, size 100, and 50
  // added at -5 and 20 at -1, below is 600 + 70 - 20 = 650 and above is 300 + 20 = 320.
  const float below = static_cast<float>(own - minIndex) * static_cast<float>(itemSize) +
                      static_cast<float>(addedInAll) - addedAbove - addedHere;
  const float above = static_cast<float>(maxIndex - own) * static_cast<float>(itemSize) + addedAbove;
  Vector3& low = mHorizontal ? start : end;
  Vector3& high = mHorizontal ? end : start;
  low[axis] -= below;
  high[axis] += above;
  return {(start + end) / 2.0f, glm::abs(end - start) / 2.0f};
}

}  // namespace HotFix_Project
