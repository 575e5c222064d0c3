/*
 * Places children by shares of a length or by angles around a circle, and passes the end of one
 * layout on to another. The containers get their children through LayOut, which hands them to
 * ResetPosition. The link between layouts listens to the inner one from OnCreate to OnDestroy.
 */
#include "ui/lists/Layouts.h"

#include "engine/scene/Fields.h"

namespace HotFix_Project {

using namespace Engine;

void UIPercentGrid::Describe(Fields& fields) {
  WidgetContainer::Describe(fields);
  fields("direction", direction, {"Top", "Bottom", "Left", "Right"});
  fields("maxLength", maxLength);
  fields("percentList", percentList);
}

void UIPercentGrid::ResetPosition(const std::vector<Object*>& list) {
  // In the order of Direction, whose value is the index. Left with a length of 400 and a share of
  // 0.25 gives (-100, 0, 0).
  constexpr Vector3 ways[] = {{0, 1, 0}, {0, -1, 0}, {-1, 0, 0}, {1, 0, 0}};
  const Vector3 way = ways[static_cast<size_t>(direction)] * static_cast<float>(maxLength);
  for (size_t i = 0; i < std::min(list.size(), percentList.size()); i++)
    list[i]->SetLocalPosition(way * percentList[i]);
}

void UICircle::Describe(Fields& fields) {
  WidgetContainer::Describe(fields);
  fields("radius", radius);
  fields("arrangement", arrangement, {"Forward", "Reverse"});
  fields("startPosition", startPosition, {"Right", "Bottom", "Left", "Top"});
  fields("startPosCorrection", startPosCorrection);
  fields("lookAtCenter", lookAtCenter);
  fields("container", container);
}

void UICircle::ResetPosition(std::vector<Object*> list) {
  if (list.empty()) return;
  // Custom sorting without a function falls back to names. The list is a copy, so the caller's
  // order stays.
  if (sorting == Sorting::Custom && !onCustomSort) std::ranges::stable_sort(list, {}, &Object::name);
  const float step = 360 / static_cast<float>(list.size());
  const bool clockwise = arrangement == Arrangement::Forward;
  const float turn = clockwise ? -step : step;
  // Each start position is a quarter turn clockwise from the right. Four children from Bottom in
  // Reverse get -90, 0, 90 and 180 degrees: bottom, right, top, left.
  float angle = (clockwise ? 360.0f : 0.0f) - static_cast<float>(startPosition) * 90;
  if (startPosCorrection) angle += turn / 2;
  for (Object* child : list) {
    const float radians = glm::radians(angle);
    child->SetLocalPosition(
        {std::cos(radians) * radius, std::sin(radians) * radius, child->LocalPosition().z});
    if (lookAtCenter) {
      child->SetLocalAngles({0, 0, angle});
    } else {
      child->SetRotation(Upright());
    }
    angle += turn;
  }
}

Quaternion UICircle::Upright() const {
  const Object* like = container ? container.Get() : object.Parent();
  // Without a container or a parent, no rotation at all.
  return like ? like->Rotation() : Quaternion(1, 0, 0, 0);
}

void UICircle::ReSetRotation() {
  // Here the angle belongs to the child's place, and only ResetPosition knows it.
  if (lookAtCenter) return;
  for (Object* child : GetChildList()) child->SetRotation(Upright());
}

void UpdateParentGridOrTable::Describe(Fields& fields) {
  fields("selfLayouter", selfLayouter);
  fields("parentLayouter", parentLayouter);
}
void UpdateParentGridOrTable::OnCreate() {
  if (selfLayouter) selfLayouter->onReposition.Add({this, &UpdateParentGridOrTable::OnSelfLayoutComplete});
}
void UpdateParentGridOrTable::OnDestroy() {
  if (selfLayouter) selfLayouter->onReposition.Remove({this, &UpdateParentGridOrTable::OnSelfLayoutComplete});
}
void UpdateParentGridOrTable::OnSelfLayoutComplete() {
  // Only marks the outer layout, so several inner ones that finish together ask for the same
  // single pass.
  if (parentLayouter) parentLayouter->repositionNow = true;
}

}  // namespace HotFix_Project
