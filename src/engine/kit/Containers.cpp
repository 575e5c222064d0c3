/*
 * Places child objects in grids, tables and flowing lines, springs a scroll view to one of its
 * children, and sizes widgets after others. For the containers, Reposition collects and sorts the
 * children, passes them to the LayOut of the derived class, and then brings the scroll view around
 * them up to date. Settle does this on request, and a flow also requests it itself when the sizes
 * it remembers no longer match. Y grows upwards throughout, so rows go down by subtracting.
 */
#include "engine/kit/Containers.h"

#include <optional>
#include <utility>

#include "engine/kit/DrawPanel.h"
#include "engine/kit/Layout.h"
#include "engine/kit/ScrollView.h"
#include "engine/scene/Fields.h"

namespace Engine {

namespace {

// What a child covers around its own place, in the container's space.
struct Box {
  // The lower left corner is relative to the child's own position, which is not included; moving
  // the child leaves its box as it is.
  Vector2 low{0}, size{0};
  Box(Vector2 low, Vector2 size) : low(low), size(size) {}
  explicit Box(const Object& child) {
    Bounds bounds = WidgetBounds(child);
    low = Vector2(bounds.Minimum() * child.LocalScale());
    // Extents are half the size, hence the doubling: an extent of 50 at scale 0.5 gives a size of
    // 50.
    size = Vector2(bounds.extents * child.LocalScale()) * 2.0f;
  }
};

// Finds the position at which the upper left corner of the box falls on the given place. With
// place (10, -20), size (100, 40) and low (-50, -20) that is (60, -40). Whole units are kept, and
// so is the child's depth.
void PutLeftTop(Object& child, const Box& box, Vector2 place) {
  Vector2 held = place - Vector2(0, box.size.y) - box.low;
  child.SetLocalPosition({std::round(held.x), std::round(held.y), child.LocalPosition().z});
}

}  // namespace

std::vector<Object*> WidgetContainer::GetChildList() const {
  std::vector<Object*> children;
  for (Object* child : object.Children())
    if (!child->IsBeingDestroyed() && (child->IsActive() || !hideInactive)) children.push_back(child);
  // The sort is stable, so children that compare equal keep their order below the container.
  auto sort = [&](auto less) { std::stable_sort(children.begin(), children.end(), less); };
  switch (sorting) {
    case Sorting::None:
      break;
    case Sorting::Alphabetic:
      sort([](Object* a, Object* b) { return a->name < b->name; });
      break;
    case Sorting::Horizontal:
      sort([](Object* a, Object* b) { return a->LocalPosition().x < b->LocalPosition().x; });
      break;
    case Sorting::Vertical:
      // The higher child comes first, so the order reads from top to bottom.
      sort([](Object* a, Object* b) { return a->LocalPosition().y > b->LocalPosition().y; });
      break;
    case Sorting::Custom:
      // The function must be a strict ordering, false for two equal children. Without one the
      // children stay as they are.
      if (onCustomSort) sort(onCustomSort);
      break;
  }
  return children;
}

void WidgetContainer::Reposition() {
  // Cleared before the work, so that a request made during the layout or by a listener survives
  // until the next Settle.
  repositionNow = false;
  // They are measured as they will stand.
  TheLayout().FollowBelow(object);
  LayOut(GetChildList());
  if (ScrollView* view = object.GetAbove<ScrollView>()) {
    // The old bounds must go first, as the two calls below depend on where the content now lies.
    view->InvalidateBounds();
    if (keepWithinPanel) view->KeepInView();
    view->UpdateScrollBars();
  }
  // Comes last, so listeners find the children and the scroll view in their final state.
  onReposition();
}

bool WidgetContainer::Settle() {
  // The result tells the caller whether anything was laid out.
  if (!repositionNow) return false;
  Reposition();
  return true;
}

void WidgetContainer::Describe(Fields& fields) {
  fields("sorting", sorting, {"None", "Alphabetic", "Horizontal", "Vertical", "Custom"});
  fields("hideInactive", hideInactive);
  fields("keepWithinPanel", keepWithinPanel);
}

// Finds the first cell from the pivot and counts on from there. Seven children with three per line
// make last (2, 2), the indices of the last column and row. With cells of 200 and a centred pivot
// the first child then stands at (-200, 200).
void Grid::LayOut(const std::vector<Object*>& children) {
  int32_t count = static_cast<int32_t>(children.size());
  // At least one, since the line length is divided by below, even without children.
  int32_t perLine = maxPerLine > 0 ? maxPerLine : std::max(count, 1);
  bool byRows = arrangement == Arrangement::Horizontal;
  Vector2 cell(cellWidth, cellHeight);
  // The last line may be shorter, the others are as long as the first.
  Vector2 last(std::min(count, perLine) - 1, (count + perLine - 1) / perLine - 1);
  // Counted as place in the line and line so far. When columns are filled first, the two change
  // their meaning.
  if (!byRows) std::swap(last.x, last.y);
  Vector2 held = PivotOffset(pivot);
  Vector2 start = Vector2(-held.x, 1 - held.y) * glm::max(last, Vector2(0)) * cell;
  for (int32_t i = 0; i < count; i++) {
    // With three per line, child 4 gets (1, 1): second in the second line.
    Vector2 place(i % perLine, i / perLine);
    if (!byRows) std::swap(place.x, place.y);
    children[i]->SetLocalPosition(
        {start.x + place.x * cell.x, start.y - place.y * cell.y, children[i]->LocalPosition().z});
  }
}

void Grid::Describe(Fields& fields) {
  WidgetContainer::Describe(fields);
  fields("arrangement", arrangement, {"Horizontal", "Vertical"});
  fields("pivot", pivot, pivotNames);
  fields("maxPerLine", maxPerLine);
  fields("cellWidth", cellWidth);
  fields("cellHeight", cellHeight);
}

// Measures all children first, as the width of a column and the height of a row depend on their
// largest member, and only then places them cell by cell.
void Table::LayOut(const std::vector<Object*>& children) {
  size_t perRow = columns > 0 ? static_cast<size_t>(columns) : std::max<size_t>(children.size(), 1);
  // Rounded up, so that a started row counts: five children in two columns need three rows.
  size_t rows = (children.size() + perRow - 1) / perRow;
  std::vector<Box> boxes;
  // No more columns than children, so unused ones add no width.
  std::vector<float> widths(std::min(perRow, children.size())), heights(rows);
  for (size_t i = 0; i < children.size(); i++) {
    boxes.emplace_back(*children[i]);
    float& width = widths[i % perRow];
    float& height = heights[i / perRow];
    width = std::max(width, boxes[i].size.x + padding.x * 2);
    height = std::max(height, boxes[i].size.y + padding.y * 2);
  }
  Vector2 whole(0);
  for (float width : widths) whole.x += width;
  for (float height : heights) whole.y += height;

  Vector2 held = PivotOffset(pivot), aligned = PivotOffset(cellAlignment);
  // The upper left corner of the whole, seen from the table's own place: 300 by 200 held at its
  // centre starts at (-150, 100).
  Vector2 start(-held.x * whole.x, (1 - held.y) * whole.y);
  float top = start.y;
  for (size_t line = 0; line < rows; line++) {
    // Lines are always drawn from the top. Going up, the last row is drawn first and row 0 ends at
    // the bottom.
    size_t row = direction == Direction::Down ? line : rows - 1 - line;
    float left = start.x;
    for (size_t i = row * perRow; i < std::min(children.size(), (row + 1) * perRow); i++) {
      // What the child leaves of its cell within the padding is shared out by the alignment. In a
      // cell 100 wide with padding 5, a child of 50 leaves 40; centred, it begins 25 from the
      // left.
      Vector2 free = Vector2(widths[i % perRow], heights[row]) - padding * 2.0f - boxes[i].size;
      PutLeftTop(*children[i], boxes[i],
                 {left + padding.x + free.x * aligned.x, top - padding.y - free.y * (1 - aligned.y)});
      left += widths[i % perRow];
    }
    top -= heights[row];
  }
}

void Table::Describe(Fields& fields) {
  WidgetContainer::Describe(fields);
  fields("columns", columns);
  fields("direction", direction, {"Down", "Up"});
  fields("pivot", pivot, pivotNames);
  fields("cellAlignment", cellAlignment, pivotNames);
  fields("padding", padding);
}

namespace {

// A flow's child and the place that it takes in its line.
struct Part {
  Object& object;
  Box box;
  // May be more than the box is wide, when the child takes whole columns.
  float width;

  // Needs a widget on the object; PartBox leaves out children without one.
  bool StandsAtEnd() const { return PivotOffset(object.Get<Widget>()->GetPivot()).x == 1; }
};
struct Line {
  std::vector<Part> parts;
  Vector2 size{0};
};

Box WidgetBox(const Widget& widget) {
  Corners corners = widget.LocalCorners();
  // Corner 0 is the lower left and corner 2 the upper right one.
  return {Vector2(corners[0]), Vector2(corners[2] - corners[0])};
}

// What a flow's child covers around its own place; nothing without a widget.
std::optional<Box> PartBox(const Object& child) {
  const Widget* widget = child.Get<Widget>();
  if (!widget) return std::nullopt;
  const WidgetContainer* container = child.Get<WidgetContainer>();
  const Flow* flow = dynamic_cast<const Flow*>(container);
  if (container && !flow) return Box(child);
  Box box = WidgetBox(*widget);
  // The widget of an inner flow may have been stretched to its line. Its needed height counts
  // instead, or the line could never become lower again. Before its first layout that is 0, and
  // the widget's height serves.
  if (flow && flow->NeededHeight() > 0) box.size.y = static_cast<float>(flow->NeededHeight());
  return box;
}

// Fills each line until the next child does not fit. A child wider than the room still gets a line
// of its own.
std::vector<Line> BreakIntoLines(const std::vector<Object*>& children, float room, float gap, float column) {
  std::vector<Line> lines;
  for (Object* child : children) {
    std::optional<Box> box = PartBox(*child);
    if (!box) continue;
    float width = box->size.x;
    // Rounds up to whole columns, less the gap after the last. With a step of 110 and a gap of 10,
    // a child of 150 takes two columns, 210. The small deduction keeps a child that fits exactly
    // from spilling into another column by a rounding error.
    if (column > 0) width = std::max(std::ceil((width + gap) / column - 0.01f), 1.0f) * column - gap;
    // Half a unit of tolerance absorbs rounding in the sum of the widths.
    if (lines.empty() || lines.back().size.x + gap + width > room + 0.5f) lines.emplace_back();
    Line& line = lines.back();
    line.size.x += width + (line.parts.empty() ? 0 : gap);
    line.size.y = std::max(line.size.y, box->size.y);
    line.parts.push_back({*child, *box, width});
  }
  return lines;
}

}  // namespace

std::vector<Vector2> Flow::SizesNow() const {
  // The flow's own height is left out, because LayOut sets it and would otherwise cause another
  // layout.
  std::vector<Vector2> now{{Room(), 0}};
  for (const Object* child : object.Children()) {
    std::optional<Box> box = child->IsActive() ? PartBox(*child) : std::nullopt;
    // A negative size marks a child that takes no place, so even one of size zero is noticed when
    // it appears.
    now.push_back(box ? box->size : Vector2(-1));
  }
  return now;
}

float Flow::Room() const {
  const Widget* frame = object.Get<Widget>();
  return frame ? static_cast<float>(frame->Width()) - padding.x * 2 : 0;
}

// From one column to the next; 0 without columns.
float Flow::ColumnStep() const {
  if (columnWidth <= 0) return 0;
  // One gap is added to the room because each column is counted with the gap after it. For room
  // 890, gap 10 and columns of at least 240, 900 / 250 gives three columns with a step of 300.
  float room = Room() + gap.x;
  return room / std::max(std::floor(room / (columnWidth + gap.x)), 1.0f);
}

void Flow::FillWidth() {
  Widget* frame = object.Get<Widget>();
  if ((!fillsView && fillsColumns <= 0) || !frame || !frame->Panel()) return;
  // The search begins at the parent, so that the flow cannot find itself.
  const Flow* around = object.Parent() ? object.Parent()->GetAbove<Flow>() : nullptr;
  // A flow on another panel does not count; the width then comes from what this widget's own panel
  // shows.
  if (around && around->object.GetAbove<DrawPanel>() != frame->Panel()) around = nullptr;
  float width = around ? around->Room() : frame->Panel()->ViewSize().x;
  if (around && fillsColumns > 0 && around->columnWidth > 0)
    width = std::min(width, around->ColumnStep() * static_cast<float>(fillsColumns) - around->gap.x);
  // Fractions are cut off, so the widget never exceeds the width it was given.
  frame->SetWidth(static_cast<int32_t>(width));
}

// Those around it have started before, without knowing how high it is.
void Flow::OnStart() {
  FillWidth();
  // From the inside out, so each flow measures inner ones whose height is already known.
  for (Flow* flow = this; flow;
       flow = flow->object.Parent() ? flow->object.Parent()->GetAbove<Flow>() : nullptr)
    flow->Reposition();
}

bool Flow::Settle() {
  // The width goes first, since the comparison below includes the room that follows from it.
  FillWidth();
  if (sizes != SizesNow()) repositionNow = true;
  return WidgetContainer::Settle();
}

void Flow::LayOut(const std::vector<Object*>& children) {
  Widget* frame = object.Get<Widget>();
  if (!frame) return;
  // Must precede the reading of the width, which the anchors may still change.
  frame->UpdateAnchors();
  const float room = Room();
  std::vector<Line> lines = BreakIntoLines(children, room, gap.x, ColumnStep());
  // Counts at least one line, or the subtraction would wrap around without children.
  float height = padding.y * 2 + gap.y * static_cast<float>(std::max<size_t>(lines.size(), 1) - 1);
  for (const Line& line : lines) height += line.size.y;
  neededHeight = static_cast<int32_t>(std::ceil(height));
  frame->SetHeight(std::max(neededHeight, lineHeight));

  // Read after the height is set, because a change of height can move the upper left corner.
  const Vector2 aligned = PivotOffset(alignment), corner(frame->LocalCorners()[1]);
  float widest = 0;
  for (const Line& line : lines) widest = std::max(widest, line.size.x);
  float top = corner.y - padding.y;
  for (Line& line : lines) {
    // A line that is too wide leaves nothing rather than a negative amount. Aligned as one, all
    // lines share the rest of the widest and so begin together.
    float free = std::max(0.0f, room - (alignsAsOne ? widest : line.size.x)), left = corner.x + padding.x;
    // Without a part for the end, the alignment uses up the free width here. Otherwise the first
    // such part takes all of it. Two parts of 100 with a gap of 16 in a room of 500 leave 284:
    // centred they begin at 142, and with the second held right it stands at 400.
    if (std::ranges::none_of(line.parts, &Part::StandsAtEnd))
      left += std::floor(std::exchange(free, 0) * aligned.x);
    for (Part& part : line.parts) {
      Flow* inner = part.object.Get<Flow>();
      if (inner && inner->fillsColumns > 0) {
        // Remembered by the inner flow, so that its next layout does not fall below this height.
        // The box is measured again because the old one has the former height.
        inner->lineHeight = static_cast<int32_t>(line.size.y);
        part.object.Get<Widget>()->SetHeight(inner->lineHeight);
        part.box = WidgetBox(*part.object.Get<Widget>());
      }
      if (part.StandsAtEnd()) left += std::exchange(free, 0);
      float down = std::floor((line.size.y - part.box.size.y) * (1 - aligned.y));
      PutLeftTop(part.object, part.box, {left, top - down});
      left += part.width + gap.x;
    }
    top -= line.size.y + gap.y;
  }
  // Taken after all changes of this layout, so that the next Settle does not mistake them for new
  // ones.
  sizes = SizesNow();
}

void Flow::Describe(Fields& fields) {
  WidgetContainer::Describe(fields);
  fields("gap", gap);
  fields("padding", padding);
  fields("alignment", alignment, pivotNames);
  fields("alignsAsOne", alignsAsOne);
  fields("fillsView", fillsView);
  fields("fillsColumns", fillsColumns);
  fields("columnWidth", columnWidth);
}

ScrollView* CenterOnChild::View() const { return object.GetAbove<ScrollView>(); }

void CenterOnChild::OnStart() {
  if (ScrollView* view = View()) view->onDragFinished.Add({this, &CenterOnChild::Recenter});
  Recenter();
}
void CenterOnChild::OnDestroy() {
  if (ScrollView* view = View()) view->onDragFinished.Remove({this, &CenterOnChild::Recenter});
}

// Picks the active child nearest to where the content would come to rest, or its neighbour after a
// long enough drag of the centred one.
void CenterOnChild::Recenter() {
  ScrollView* view = View();
  if (!view || !view->Panel()) return;
  Corners corners = view->Panel()->WorldCorners();
  // Where the content would glide to decides, not where it was let go.
  Vector3 momentum = view->CurrentMomentum();
  // The glide is subtracted because the children would move by it: the one now that far before the
  // middle would end up in it.
  Vector3 point = (corners[0] + corners[2]) / 2.0f - SpringDampen(momentum, view->dampenStrength * 2, 2);
  std::vector<Object*> children;
  for (Object* child : object.Children())
    if (child->IsActive()) children.push_back(child);
  auto distance = [&](const Object* child) { return glm::distance(child->Position(), point); };
  auto nearest = std::ranges::min_element(children, {}, distance);
  if (nearest == children.end()) return;
  if (nextPageThreshold > 0 && centered == *nearest) {
    Vector3 way = view->object.PointToLocal(centered->Position()) -
                  view->object.PointToLocal((corners[0] + corners[2]) / 2.0f);
    // Positive when the content was pulled towards the next child, to the left or upwards. With a
    // threshold of 40, a centred child now 60 left of the middle gives 60, and the next one is
    // chosen. The first and last child have no neighbour to turn to.
    float forward = view->CanMoveHorizontally() ? -way.x : way.y;
    if (forward > nextPageThreshold && nearest + 1 != children.end()) nearest++;
    if (forward < -nextPageThreshold && nearest != children.begin()) nearest--;
  }
  CenterOn(*nearest);
}

void CenterOnChild::CenterOn(Object* child, bool notify) {
  ScrollView* view = View();
  if (!view || !view->Panel() || !child) return;
  centered = child;
  // Left over momentum would pull against the spring.
  view->SetCurrentMomentum(Vector3(0));
  Corners corners = view->Panel()->WorldCorners();
  Object& panel = view->object;
  Vector3 way = panel.PointToLocal((corners[0] + corners[2]) / 2.0f) - panel.PointToLocal(child->Position());
  // Directions in which the view cannot move stay untouched.
  if (!view->CanMoveHorizontally()) way.x = 0;
  if (!view->CanMoveVertically()) way.y = 0;
  way.z = 0;
  SpringPanel::Begin(panel, panel.LocalPosition() + way, springStrength)
      .onFinished.Add({this, &CenterOnChild::OnFinished});
  // Told while the content is still on its way; the arrival is reported by onFinished.
  if (notify) onCenter(child);
}

void CenterOnChild::Describe(Fields& fields) {
  fields("springStrength", springStrength);
  fields("nextPageThreshold", nextPageThreshold);
}

void Envelope::Execute() {
  Widget* frame = object.Get<Widget>();
  if (!frame || !targetRoot || !object.Parent()) return;
  if (object.IsBelow(targetRoot)) {
    // It must not measure itself.
    bool enabled = frame->IsEnabled();
    // Measured along, its own size would count as content and each call would add the padding once
    // more.
    frame->SetEnabled(false);
    Fit(*frame);
    frame->SetEnabled(enabled);
  } else {
    Fit(*frame);
  }
}

void Envelope::Fit(Widget& frame) {
  // Measured in the parent's space, which is also that of the local position set below.
  Bounds content = WidgetBounds(*object.Parent(), *targetRoot);
  Vector2 low = Vector2(content.Minimum()) - Vector2(padLeft, padBottom);
  Vector2 high = Vector2(content.Maximum()) + Vector2(padRight, padTop);
  frame.SetSize(static_cast<int32_t>(std::lround(high.x - low.x)),
                static_cast<int32_t>(std::lround(high.y - low.y)));
  // The position belongs to the pivot, so it lies that share of the way between the corners: from
  // (-60, -20) to (140, 80), a centred one stands at (40, 30).
  Vector2 held = glm::mix(low, high, PivotOffset(frame.GetPivot()));
  object.SetLocalPosition({held, object.LocalPosition().z});
}

void Envelope::Describe(Fields& fields) {
  fields("targetRoot", targetRoot);
  fields("padLeft", padLeft);
  fields("padRight", padRight);
  fields("padBottom", padBottom);
  fields("padTop", padTop);
}

bool HeightOfContent::Settle() {
  Widget* frame = object.Get<Widget>();
  if (!frame || !content) return false;
  // Needs least to be no greater than most. Content of 300 with 40 more becomes 340, if the limits
  // allow it.
  const int32_t height = std::clamp(content->Height() + more, least, most);
  if (frame->Height() != height) {
    frame->SetHeight(height);
    // Asks for another round, so that the view is reset only once the height has come to rest.
    return isNew = true;
  }
  // Reached with a steady height; the reset happens once per change, and then false is returned.
  if (!std::exchange(isNew, false)) return false;
  if (ScrollView* view = content->object.GetAbove<ScrollView>()) view->ResetPosition();
  return true;
}

void HeightOfContent::Describe(Fields& fields) {
  fields("content", content);
  fields("more", more);
  fields("least", least);
  fields("most", most);
}

}  // namespace Engine
