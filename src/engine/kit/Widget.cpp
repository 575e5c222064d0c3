/*
 * Keeps a widget's size, pivot, look and geometry, and its membership in the panel that draws it.
 * Changes of size and look end in MarkAsChanged, and Fill later makes the geometry again; a new
 * depth unsets the panel's ordered flag instead. Enabling or a new parent runs ParentHasChanged,
 * which joins the panel found above or hands the widget to the layout as homeless. The functions
 * at the end measure and fit rectangles and put objects under a parent.
 */
#include "engine/kit/Widget.h"

#include "engine/input/Picker.h"
#include "engine/kit/DrawPanel.h"
#include "engine/kit/Layout.h"
#include "engine/scene/Fields.h"

namespace Engine {

// The enum runs row by row from the top: Left is 3, so x = 0 / 2 = 0 and y = 1 - 1 / 2 = 0.5.
Vector2 PivotOffset(Pivot pivot) {
  int32_t place = static_cast<int32_t>(pivot);
  return {static_cast<float>(place % 3) / 2, 1 - static_cast<float>(place / 3) / 2};
}

void Widget::SetWidth(int32_t newWidth) {
  if (keepAspectRatio == AspectRatio::BasedOnHeight) return;
  TakeSize(newWidth, height);
}
void Widget::SetHeight(int32_t newHeight) {
  if (keepAspectRatio == AspectRatio::BasedOnWidth) return;
  TakeSize(width, newHeight);
}
void Widget::SetSize(int32_t newWidth, int32_t newHeight) { TakeSize(newWidth, newHeight); }

// The aspect is applied before the minimum, so a very small widget can miss its ratio:
// BasedOnWidth with a ratio of 3 and a width of 3 gives a height of 1, which a minimum of 2 raises
// to 2.
void Widget::TakeSize(int32_t newWidth, int32_t newHeight) {
  auto follow = [](float size) { return static_cast<int32_t>(std::lround(size)); };
  if (keepAspectRatio == AspectRatio::BasedOnWidth)
    newHeight = follow(static_cast<float>(newWidth) / aspectRatio);
  if (keepAspectRatio == AspectRatio::BasedOnHeight)
    newWidth = follow(static_cast<float>(newHeight) * aspectRatio);
  newWidth = std::max(newWidth, MinimumWidth());
  newHeight = std::max(newHeight, MinimumHeight());
  if (newWidth == width && newHeight == height) return;
  width = newWidth;
  height = newHeight;
  MarkAsChanged();
  if (autoResizeBoxCollider) ResizeCollider();
}

void Widget::SetKeepAspectRatio(AspectRatio keep) {
  keepAspectRatio = keep;
  if (height > 0) aspectRatio = static_cast<float>(width) / static_cast<float>(height);
}

void Widget::MakePixelPerfect() {
  Vector3 position = object.LocalPosition();
  object.SetLocalPosition({std::round(position.x), std::round(position.y), std::round(position.z)});
}

void Widget::SetPivot(Pivot newPivot) {
  if (newPivot == pivot) return;
  Vector3 before = LocalCorners()[0];
  SetRawPivot(newPivot);
  // The shift of the left bottom corner, brought into the parent's space. From Center to
  // BottomLeft at 100 by 100 the corner goes from -50 -50 to 0 0, so an unscaled, unturned object
  // moves by -50 -50.
  Vector3 way = object.LocalRotation() * (object.LocalScale() * (before - LocalCorners()[0]));
  object.SetLocalPosition(object.LocalPosition() + way);
}

void Widget::SetRawPivot(Pivot newPivot) {
  if (!Change(pivot, newPivot)) return;
  if (autoResizeBoxCollider) ResizeCollider();
}

Corners Widget::LocalCorners() const {
  Vector2 size(Width(), Height());
  Vector2 low = -PivotOffset(pivot) * size, high = low + size;
  return {Vector3(low, 0), Vector3(low.x, high.y, 0), Vector3(high, 0), Vector3(high.x, low.y, 0)};
}
Vector3 Widget::LocalCenter() const {
  Corners corners = LocalCorners();
  return (corners[0] + corners[2]) / 2.0f;
}
Vector3 Widget::WorldCenter() const { return object.PointToWorld(LocalCenter()); }

Vector4 Widget::DrawingDimensions() const {
  Corners corners = LocalCorners();
  Vector3 low = corners[0], high = corners[2];
  return {Mix(low.x, high.x, drawRegion.x), Mix(low.y, high.y, drawRegion.y),
          Mix(low.x, high.x, drawRegion.z), Mix(low.y, high.y, drawRegion.w)};
}
void Widget::SetDrawRegion(Vector4 shares) { Change(drawRegion, shares); }

void Widget::SetDepth(int32_t newDepth) {
  if (newDepth == depth) return;
  depth = newDepth;
  if (panel) panel->ordered = false;
  InterfaceChanged();
}
void Widget::SetColor(Color newColor) { Change(color, newColor); }
Color Widget::FillColor() const { return color.WithAlpha(color.a * aboveAlpha); }

void Widget::MarkAsChanged() {
  changed = true;
  InterfaceChanged();
}

void Widget::RemoveFromPanel() {
  if (panel) panel->sorted = false;
  MarkAsChanged();
}

// Searches afresh, so the result can differ from the cached panel until ParentHasChanged has run.
DrawPanel* Widget::Panel() const { return IsLive() ? DrawPanel::Find(object) : nullptr; }

DrawPanel* Widget::CreatePanel() {
  if (!IsLive()) return nullptr;
  DrawPanel* found = DrawPanel::Find(object, true);
  ParentHasChanged();
  return found;
}

void Widget::ParentHasChanged() {
  if (!IsLive()) return;
  DrawPanel* found = DrawPanel::Find(object);
  // Where no panel is found this does not return, even if there was none before: the widget is
  // handed to AddHomeless again.
  if (found && found == panel) return;
  if (panel) panel->Lose();
  panel = found;
  changed = true;
  if (found) {
    found->members.push_back(this);  // it hears of it when this moves on before it has looked around
    found->Lose();
  } else {
    TheLayout().AddHomeless(*this);
  }
}

bool Widget::IsVisible() const {
  return IsLive() && panel && FinalAlpha() > 0.001f && panel->Shows(WorldCenter());
}

void Widget::ResizeCollider() {
  BoxCollider* collider = object.Get<BoxCollider>();
  if (!collider) return;
  Vector4 dimensions = DrawingDimensions();
  collider->center = {(dimensions.x + dimensions.z) / 2, (dimensions.y + dimensions.w) / 2, 0};
  collider->size = {dimensions.z - dimensions.x, dimensions.w - dimensions.y, 0};
}

void Widget::Describe(Fields& fields) {
  UIRect::Describe(fields);
  fields("width", width);
  fields("height", height);
  fields("pivot", pivot, pivotNames);
  fields("depth", depth);
  fields("color", color);
  fields("drawRegion", drawRegion);
  fields("keepAspectRatio", keepAspectRatio, {"Free", "BasedOnWidth", "BasedOnHeight"});
  fields("aspectRatio", aspectRatio);
  fields("autoResizeBoxCollider", autoResizeBoxCollider);
}

void Widget::OnEnable() {
  UIRect::OnEnable();
  // Cleared so that ParentHasChanged does not return early for the same panel but enters the
  // widget among its members.
  panel = nullptr;
  ParentHasChanged();
  if (autoResizeBoxCollider) ResizeCollider();
}

void Widget::OnDisable() {
  UIRect::OnDisable();
  if (panel) panel->Lose();
  panel = nullptr;
}

void Widget::SetPlace(float left, float bottom, float right, float top) {
  int32_t newWidth = static_cast<int32_t>(std::lround(right - left));
  int32_t newHeight = static_cast<int32_t>(std::lround(top - bottom));
  if (newWidth != Width() || newHeight != Height()) TakeSize(newWidth, newHeight);
  // The size is rounded, while the position comes from the exact sides: 10 to 110.4 gives a width
  // of 100 and, held at its centre, x = 60.2. Where TakeSize settles on another size, the widget
  // spreads from its pivot.
  Vector2 hold = PivotOffset(pivot);
  object.SetLocalPosition({Mix(left, right, hold.x), Mix(bottom, top, hold.y), object.LocalPosition().z});
}

void Widget::Fill() {
  // Cleared before the handlers run, so that a mark set by one of them while filling is kept.
  changed = false;
  geometry.clear();
  postFillStart = 0;
  if (onCustomFill) {
    onCustomFill(*this, geometry);
  } else {
    OnFill(geometry);
  }
  if (onPostFill) onPostFill(*this, postFillStart, geometry);
  // Drops an unfinished quad: 10 vertices become 8.
  geometry.resize(geometry.size() / 4 * 4);
  // Starts inside out, so that the first vertex sets both; without vertices low stays above high.
  low = Vector2(1e9f);
  high = Vector2(-1e9f);
  for (const Vertex& vertex : geometry) {
    low = glm::min(low, Vector2(vertex.position));
    high = glm::max(high, Vector2(vertex.position));
  }
}

namespace {

struct Extent {
  Vector3 low{1e30f}, high{-1e30f};
  void Add(Vector3 point) {
    low = glm::min(low, point);
    high = glm::max(high, point);
  }
};

// toSpace leads out of the space of the given place; a child's own matrix goes on the right, to be
// applied first. A disabled widget is passed over but its children are still visited, while an
// inactive child drops its whole branch unless inactiveToo is set.
void AddWidgets(const Object& place, const Matrix& toSpace, bool inactiveToo, Extent& extent) {
  for (Component* component : place.Components()) {
    auto* widget = dynamic_cast<const Widget*>(component);
    if (!widget || !(widget->IsEnabled() || inactiveToo)) continue;
    for (const Vector3& corner : widget->LocalCorners()) extent.Add(TransformPoint(toSpace, corner));
  }
  for (const Object* child : place.Children())
    if (inactiveToo || child->IsActive())
      AddWidgets(*child, toSpace * child->LocalMatrix(), inactiveToo, extent);
}

Bounds BoundsIn(const Matrix& toSpace, const Object& content, bool inactiveToo) {
  Extent extent;
  if (inactiveToo || content.IsActive()) AddWidgets(content, toSpace, inactiveToo, extent);
  if (extent.low.x > extent.high.x) return {};
  return {(extent.low + extent.high) / 2.0f, (extent.high - extent.low) / 2.0f};
}

}  // namespace

Bounds WidgetBounds(const Object& relativeTo, const Object& content, bool inactiveToo) {
  return BoundsIn(SpaceToSpace(content, &relativeTo), content, inactiveToo);
}
Bounds AbsoluteWidgetBounds(const Object& content, bool inactiveToo) {
  return BoundsIn(content.ToWorld(), content, inactiveToo);
}

// Along one axis, with an area of 0 to 100: -20 to 30 moves by 20 and then starts at 0. 10 to 160
// is larger than the area, so it moves by -10 to close the gap at the low side; -80 to 70 moves by
// 30 to close the one at the high side.
Vector2 ConstrainRect(Vector2 minimum, Vector2 maximum, Vector2 areaMinimum, Vector2 areaMaximum) {
  Vector2 way(0);
  for (int axis = 0; axis < 2; axis++) {
    float toLow = areaMinimum[axis] - minimum[axis], toHigh = areaMaximum[axis] - maximum[axis];
    bool covers = toHigh < toLow;  // it is the larger one
    if (covers ? toLow < 0 : toLow > 0) way[axis] += toLow;
    if (covers ? toHigh > 0 : toHigh < 0) way[axis] += toHigh;
  }
  return way;
}

void AttachChild(Object& parent, Object& child) {
  child.SetParent(&parent, false);
  child.ResetPose();
  child.SetLayerBelow(parent.layer);
}

// Counting from 0, it gives 0 without widgets and also where all depths are negative.
int32_t NextWidgetDepth(const Object& object) {
  int32_t depth = 0;
  for (const Widget* widget : object.GetAllBelow<Widget>(true)) depth = std::max(depth, widget->Depth() + 1);
  return depth;
}

}  // namespace Engine
