/*
 * Places an interface object over a world object by taking the target's position through the game
 * camera to the viewport and from there through the interface camera. While enabled, the component
 * has Follow in the loop's Followers stage; its first run with a target also calls Init. Each run
 * ends by switching the children if visibility has changed, then calling OnUpdate. FollowHeight
 * parts below are placed and scaled by Raise. HUDRoot separately keeps one global set of
 * containers, filled by the first instance that finds an InfoContainer.
 */
#include "ui/widgets/UIFollowTarget.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/kit/DrawPanel.h"
#include "engine/kit/UIRoot.h"
#include "engine/kit/Widget.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Loop.h"

namespace HotFix_Project {

using Engine::Object, Engine::Vector2, Engine::Vector3;

namespace {
// Of the interface, for one of the world where a map begins.
constexpr float usualUnit = 88;
// The map fills the height of every window, but the interface becomes small in a narrow one. What hangs over the map
// grows with it there, as far as it has room beside the edges.
constexpr float largest = 2;
}  // namespace

// After everything has moved, the cameras too.
void UIFollowTarget::OnEnable() {
  Engine::Loop().Add(Engine::Stage::Followers, {this, &UIFollowTarget::Follow});
}
void UIFollowTarget::OnDisable() {
  Engine::Loop().Remove(Engine::Stage::Followers, {this, &UIFollowTarget::Follow});
}

// Waits for the first Follow that has a target, since the target's layer picks the game camera.
// The parts are gathered just this once, so a FollowHeight added later is not moved.
void UIFollowTarget::Init() {
  hasInit = true;
  if (!gameCamera) gameCamera = Engine::FindCameraForLayer(target->layer);
  if (!uiCamera) uiCamera = Engine::FindCameraForLayer(object.layer);
  for (FollowHeight* part : object.GetAllBelow<FollowHeight>(true)) raised.push_back(part);
  SetVisible(false);
}

void UIFollowTarget::SetVisible(bool visible) {
  isVisible = visible;
  // Goes through a copy of the list, so a child that changes the hierarchy as it is switched
  // cannot upset the loop. This object itself stays active and goes on following.
  for (Object* child : std::vector<Object*>(object.Children())) child->SetActive(visible);
}

void UIFollowTarget::Follow() {
  if (!target) {
    Engine::LogError(hasInit ? object.name + " " + (object.Parent() ? object.Parent()->name : "")
                             : "Expected to have 'target' set to a valid transform");
    return SetEnabled(false);
  }
  if (!hasInit) Init();
  bool visible = false;
  if (gameCamera && uiCamera && target->IsActiveInScene()) {
    Vector3 point = gameCamera->WorldToViewport(target->Position());
    bool isOnScreen = point.x > 0 && point.x < 1 && point.y > 0 && point.y < 1;
    // A perspective camera also projects points behind it into the viewport, so z has to be
    // positive there. Without disableIfInvisible, a target beside the screen is still followed
    // past the edge.
    visible = (point.z > 0 || gameCamera->orthographic) && (!disableIfInvisible || isOnScreen);
    if (visible) {
      object.SetPosition(uiCamera->ViewportToWorld(point));
      // For example 41.995 becomes 42.005 and then 42, where a plain floor would give 41 and let
      // the object jump by a unit between frames.
      Vector3 place = glm::floor(object.LocalPosition() + 0.01f);  // a hair below a whole number is that one
      object.SetLocalPosition(
          {place.x + static_cast<float>(offsetX), place.y + static_cast<float>(offsetY), 0});
      // Comes after the move, because Raise measures from where this object now lies.
      Raise();
    }
  }
  if (visible != isVisible) SetVisible(visible);
  OnUpdate(visible);
}

void UIFollowTarget::Raise() {
  if (raised.empty()) return;
  // The scale has to be set before the measuring below, which is in this object's local units. A
  // window of 1.5 times the manual height gives 1.5, one of three times gives 2.
  if (const Engine::UIRoot* root = Engine::UIRoot::Of(object))
    object.SetLocalScale(std::min(root->Size().y / static_cast<float>(root->manualHeight), largest));
  const Vector3 up = gameCamera->object.Rotation() * Vector3(0, 1, 0), place = target->Position();
  const Vector3 top = uiCamera->ViewportToWorld(gameCamera->WorldToViewport(place + up));
  // The unit is how many local units one world unit upwards covers on the screen. This object
  // already lies offsetY above the target's point, so that share is added back: an offsetY of 20
  // at a scale of 2 is 10 local units. The floor of 0 keeps std::pow below from getting a negative
  // base.
  const float offset = static_cast<float>(offsetY) / object.LocalScale().y,
              unit = std::max(object.PointToLocal(top).y + offset, 0.0f);
  for (const auto& part : raised) {
    if (!part) continue;
    const Vector3 local(part->offset.x + std::round(part->aside * unit),
                        part->offset.y + std::round(part->height * unit), part->object.LocalPosition().z);
    // Place and scale both follow from the unit, so the scale is renewed only together with a new
    // rounded place.
    if (local == part->object.LocalPosition()) continue;
    part->object.SetLocalPosition(local);
    // With a shrinking of 0.25, a unit of 5.5 is 1/16 of the usual one and halves the size. The
    // clamp then keeps it from falling below smallest, or from growing past size when the map is
    // near.
    const float size = part->size * std::pow(unit / usualUnit, part->shrinking);
    part->object.SetLocalScale(Vector3(std::clamp(size, part->smallest, part->size)));
  }
}

// Keeps the template's place before Raise overwrites it; each later place is counted from this
// offset.
void FollowHeight::OnCreate() { offset = Vector2(object.LocalPosition()); }

void FollowHeight::Describe(Engine::Fields& fields) {
  fields("height", height);
  fields("aside", aside);
  fields("size", size);
  fields("smallest", smallest);
  fields("shrinking", shrinking);
}

void UIFollowTarget::Describe(Engine::Fields& fields) {
  fields("target", target);
  fields("gameCamera", gameCamera);
  fields("uiCamera", uiCamera);
  fields("disableIfInvisible", disableIfInvisible);
  fields("offsetX", offsetX);
  fields("offsetY", offsetY);
}

namespace {

constinit Engine::Global<HUDRoot::Containers> containers;

// Searches the scene by name, so an object found elsewhere is used where it is and not moved below
// the parent.
Object* FindOrMake(const char* name, Object& parent) {
  Object* found = Object::FindInScene(name);
  if (found) return found;
  Object& made = Object::Create(name);
  Engine::AttachChild(parent, made);
  return &made;
}

}  // namespace

const HUDRoot::Containers& HUDRoot::Get() { return *containers; }

HUDRoot& HUDRoot::Create(Object& layer) {
  Object& root = Engine::AddChild<Engine::DrawPanel>(layer, "HUDRoot").object;
  // InfoContainer has to exist before HUDRoot is added, as OnCreate looks it up by name.
  Engine::AddChild<Engine::Widget>(root, "InfoContainer");
  return root.Add<HUDRoot>();
}

void HUDRoot::OnCreate() {
  // A set go marks the containers as filled. It is set only once InfoContainer has been found, so
  // after a failure a later instance can still fill them.
  if (containers->go) return;
  Object* info = Object::FindInScene("InfoContainer");
  if (!info) return Engine::LogError("The scene has no InfoContainer");
  containers->go = &object;
  containers->infoContainer = info;
  containers->tipContainer = FindOrMake("TipContainer", *info);
  containers->menuScaleRoot = FindOrMake("MenuScaleRoot", *info);
  containers->mainCityUIScaleRoot = FindOrMake("MainCityUIScaleRoot", *info);
}

}  // namespace HotFix_Project
