/*
 * Converts between screen pixels, world places and interface places, scrolls lists with springs,
 * and fills sprites, textures and labels. Conversions lean on Root, UICamera and MainCamera, which
 * ask UIManager first and otherwise look for themselves; where one is missing, a place comes back
 * unconverted or a default size steps in. Both springs measure the target against the scroll view
 * and hand SpringPanel a new local position. Little is kept between calls: the root that was
 * found, the tutorial's progress function and, with the caller, the time a countdown last showed.
 */
#include "ui/widgets/UIUtils.h"

#include "Code/Framework/core/GameConfig.h"
#include "Code/Framework/log/Debug.h"
#include "Code/Framework/resources/ResourcesManager.h"
#include "Code/Framework/scene/CameraUtil.h"
#include "engine/base/Global.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "engine/kit/Controls.h"
#include "engine/kit/Label.h"
#include "engine/kit/ScrollView.h"
#include "engine/kit/UIRoot.h"
#include "engine/scene/World.h"
#include "ui/panel/UIManager.h"
#include "ui/text/UIStringBuilderNoWrapLabel.h"
#include "ui/widgets/UIFollowTarget.h"

namespace HotFix_Project {

using Engine::Bounds, Engine::Object, Engine::Pivot, Engine::Vector2, Engine::Vector3;

// Places

namespace {

constinit Engine::Global<Engine::Ref<Engine::UIRoot>> knownRoot;

}  // namespace

// Pages and tests show interfaces without the game's scaffolding.
Engine::UIRoot* UIUtil::Root() {
  if (UIManager* manager = UIManager::GetInst()) return manager->uiRoot;
  // A root that is gone, or was never found, is searched for again; a live one spares the walk
  // through the world.
  if (!*knownRoot || !(*knownRoot)->IsLive()) *knownRoot = Engine::TheWorld().FindComponent<Engine::UIRoot>();
  return *knownRoot;
}
Engine::Camera* UIUtil::UICamera() {
  if (UIManager* manager = UIManager::GetInst()) return manager->uiCamera;
  Engine::UIRoot* root = Root();
  return root ? root->GetCamera() : nullptr;
}
Engine::Camera* UIUtil::MainCamera() {
  UIManager* manager = UIManager::GetInst();
  return manager ? manager->MainCamera() : Engine::Camera::Main();
}

Vector3 UIUtil::GetScreenWorldPosition(Vector3 worldPosition) {
  const Engine::Camera *camera = MainCamera(), *uiCamera = UICamera();
  return camera && uiCamera ? CameraUtil::GetScreenPos(*camera, *uiCamera, worldPosition) : worldPosition;
}

Vector3 UIUtil::GetUIRootPosition(Vector3 worldPosition) {
  return GetUIRootPositionWithUIWorldPos(GetScreenWorldPosition(worldPosition));
}

Vector3 UIUtil::GetUIRootPositionWithUIWorldPos(Vector3 uiWorldPosition) {
  const Engine::UIRoot* root = Root();
  return root ? root->object.PointToLocal(uiWorldPosition) : uiWorldPosition;
}

namespace {

Vector3 Between(const Engine::Widget& widget, int left, int right, UIUtil::Space space) {
  // Corners 0 and 3 end the lower edge, 1 and 2 the upper one, so the mean of a pair is the middle
  // of its edge.
  Engine::Corners corners = space == UIUtil::Space::Self ? widget.LocalCorners() : widget.WorldCorners();
  return (corners[left] + corners[right]) / 2.0f;
}

Vector2 ManualSize() {
  const Engine::UIRoot* root = UIUtil::Root();
  return root ? Vector2(root->manualWidth, root->manualHeight) : Vector2(1920, 1080);
}
Vector2 ScreenSize() { return {Engine::TheDevice().screenWidth, Engine::TheDevice().screenHeight}; }
// Of the screen, when the manual width fills it.
Vector2 SizeByWidth() {
  // The height follows the screen's shape and not the manual height: a manual width of 1920 on a
  // screen of 2400 by 1080 gives 1920 by 864.
  float width = ManualSize().x;
  return {width, width * ScreenSize().y / ScreenSize().x};
}

}  // namespace

Vector3 UIUtil::GetUIWidgetTopPosition(const Engine::Widget& widget, Space space) {
  return Between(widget, 1, 2, space);
}
Vector3 UIUtil::GetUIWidgetBottomPosition(const Engine::Widget& widget, Space space) {
  return Between(widget, 0, 3, space);
}

bool UIUtil::IsPositionAtScreenTop(Vector3 uiWorldPosition) {
  const Engine::Camera* camera = UICamera();
  // The camera's own height counts as the middle of the screen. Without a camera the answer is
  // false.
  return camera && uiWorldPosition.y > camera->object.Position().y;
}

Vector3 UIUtil::ScreenPositionToLocalUI(Vector2 screenPosition) {
  Vector2 design = ManualSize(), screen = ScreenSize(), fitted = screen;
  float aspect = design.x / design.y;
  // A screen wider than the design is filled by height, any other by width. For a design of 1920
  // by 1080 on 2400 by 1080 pixels, the fitted area is 1920 by 1080 and leaves 240 pixels free on
  // each side.
  if (screen.x / screen.y > aspect) {
    fitted.x = screen.y * aspect;
  } else {
    fitted.y = screen.x / aspect;
  }
  Vector2 middle = glm::floor(screen / 2.0f);
  // Measured from the middle, scaled, then moved to the left bottom corner of the design. In the
  // case above pixel 240 becomes x = 0 and pixel 0 becomes -240: places beside the area are not
  // clamped.
  return {(screenPosition - middle) / fitted * design + design / 2.0f, 0};
}

Vector3 UIUtil::ScreenPositionToLocalCenterPivotUI(Vector2 screenPosition) {
  // The clamp works on the share of the screen, before the middle is taken off. On 2400 by 1080
  // pixels with a manual width of 1920, the right top corner gives (960, 432), and so does
  // whatever lies beyond it.
  return {SizeByWidth() * (glm::clamp(screenPosition / ScreenSize(), 0.0f, 1.0f) - 0.5f), 0};
}

Vector3 UIUtil::LocalUIToScreenPosition(Vector2 position) {
  return {position / SizeByWidth() * ScreenSize(), 0};
}

Vector3 UIUtil::GetRandomEndPos(Vector3 endPosition, float range) {
  // Half the range goes to each side, and only x changes: a range of 100 shifts it by -50 to 50.
  return endPosition + Vector3(Engine::Chance().Between(-range / 2, range / 2), 0, 0);
}

// Widgets

void UIUtil::IncreaseDepth(Engine::Widget& widget, int32_t depth, bool recursively) {
  if (!recursively) return;
  for (Engine::Widget* below : widget.object.GetAllBelow<Engine::Widget>(true))
    below->SetDepth(below->Depth() + depth);
}

void UIUtil::SetPivot(Engine::Widget* widget, Pivot pivot, bool keepChildPosition) {
  if (!widget) return;
  if (keepChildPosition && widget->object.ChildCount() > 0) {
    widget->SetRawPivot(pivot);
  } else {
    widget->SetPivot(pivot);
  }
}

void UIUtil::MoveParentTo(Object& parent, Vector3 position) {
  std::vector<Object*> children = parent.Children();
  if (children.empty()) return;
  // The children wait beside the parent while it moves, since they would be carried along below
  // it. The list is a copy, so taking them out does not disturb the loops, and they go back in the
  // same order.
  for (Object* child : children) child->SetParent(parent.Parent());
  parent.SetPosition(position);
  for (Object* child : children) child->SetParent(&parent);
}

void UIUtil::ForceToggle(Engine::Toggle& toggle, bool value) {
  // Setting the value that is there already is not relied on to reach the handlers, so they are
  // told directly.
  if (toggle.Value() == value) {
    toggle.TellChange();
  } else {
    toggle.SetValue(value);
  }
}

Engine::SpriteWidget* UIUtil::CopySpriteInfo(const Engine::SpriteWidget* source, Engine::SpriteWidget* target,
                                             std::optional<Pivot> pivot) {
  // With no source the target comes back untouched, and with no target the result is null.
  if (!source || !target) return target;
  target->SetAtlas(source->GetAtlas());
  target->SetSpriteName(source->SpriteName());
  target->SetColor(source->GetColor());
  target->SetType(source->GetType());
  target->SetSize(source->Width(), source->Height());
  target->SetFillAmount(source->FillAmount());
  target->SetFillCenter(source->FillCenter());
  target->SetFillDirection(source->GetFillDirection());
  target->SetFlip(source->GetFlip());
  target->SetDepth(source->Depth() + 1);
  target->SetPivot(pivot.value_or(source->GetPivot()));
  return target;
}

// Scroll views

namespace {

constexpr float springStrength = 13;

// Takes a box by its centre and one corner. Both are turned without being moved, so their
// difference gives the half size; abs makes it positive whichever corner came in. A centre of (5,
// 5) and a corner of (2, 9) after turning give half sizes of 3 and 4. Depth is dropped.
Bounds Turned(const Object& as, Vector3 center, Vector3 corner) {
  Engine::Matrix toLocal = as.ToLocal();
  Vector3 middle = Engine::TransformDirection(toLocal, center);
  Vector3 extents = glm::abs(Engine::TransformDirection(toLocal, corner) - middle);
  return {middle, {extents.x, extents.y, 0}};
}

}  // namespace

Bounds UIUtil::GetTargetBounds(const Object& relativeTo, const Object& target) {
  Bounds bounds = Engine::AbsoluteWidgetBounds(target);
  return Turned(relativeTo, bounds.center, bounds.Minimum());
}

Bounds UIUtil::GetScrollViewBounds(const Engine::ScrollView& scrollView) {
  Engine::Corners corners = scrollView.Panel()->WorldCorners();
  return Turned(scrollView.object, (corners[0] + corners[2]) / 2.0f, corners[0]);
}

void UIUtil::SpringInView(Engine::ScrollView& scrollView, const Object& target, Pivot pivot, bool withinPanel,
                          Engine::Callback<> onFinished) {
  using Movement = Engine::ScrollView::Movement;
  Object& panel = scrollView.Panel()->object;
  // Both boxes must be turned in the same way and left unmoved, or their difference would be no
  // usable offset.
  Bounds content = GetTargetBounds(panel, target), view = GetScrollViewBounds(scrollView);
  Vector2 share = (Engine::PivotOffset(pivot) - 0.5f) * Vector2(2, -2);
  for (int axis = 0; axis < 2; axis++) {
    if (scrollView.movement != (axis == 0 ? Movement::Horizontal : Movement::Vertical)) continue;
    // Along the scrolling axis the target's box grows to the size of the view, so that it can fit
    // in one place only. In a vertical list with a share of -1, a row centred at 100 with half
    // height 50, in a view of half height 300, gets its centre at -150: the box runs from -450 to
    // 150, which is the row's upper edge.
    content.center[axis] += share[axis] * (view.extents[axis] - content.extents[axis]);
    content.extents[axis] = view.extents[axis];
  }
  Vector2 offset =
      Engine::ConstrainRect(content.Minimum(), content.Maximum(), view.Minimum(), view.Maximum());
  Vector3 place = scrollView.object.LocalPosition() + Vector3(offset, 0);
  if (withinPanel) {
    const Bounds& all = scrollView.ContentBounds();
    const Engine::DrawPanel& clip = *scrollView.Panel();
    bool isSoft = clip.GetClipping() == Engine::DrawPanel::Clipping::Soft;
    for (int axis = 0; axis < 2; axis++) {
      // Content that fits into the view has no end to run past, so its place is left alone.
      if (all.extents[axis] <= view.extents[axis]) continue;
      float edge = view.extents[axis] - (isSoft ? clip.ClipSoftness()[axis] : 0);
      // Keeps both ends of the content at or beyond the edges of the view. With an edge of 300 and
      // content from -1000 to 200, the place must lie between 100 and 700, so 50 becomes 100. The
      // lower bound can't pass the upper one, because smaller content was skipped.
      place[axis] = std::max(edge - all.Maximum()[axis], std::min(-edge - all.Minimum()[axis], place[axis]));
    }
  }
  Engine::SpringPanel::Begin(scrollView.object, place, springStrength).onFinished.Set(std::move(onFinished));
}

void UIUtil::SpringInView(Engine::ScrollView& scrollView, const Object& target) {
  const Engine::DrawPanel& panel = *scrollView.Panel();
  Bounds bounds = Engine::WidgetBounds(panel.object, target);
  // Here the target is moved only as far as the panel asks for, with no pivot to line it up.
  Vector2 offset = panel.CalculateConstrainOffset(bounds.Minimum(), bounds.Maximum());
  // It may have set out from beyond the content's end, or the content may change on the way.
  auto restrict = [view = Engine::Ref<Engine::ScrollView>(&scrollView)] {
    if (view && view->restrictWithinPanel)
      view->RestrictWithinBounds(false, view->CanMoveHorizontally(), view->CanMoveVertically());
  };
  Engine::SpringPanel::Begin(scrollView.object, scrollView.object.LocalPosition() + Vector3(offset, 0),
                             springStrength)
      .onFinished.Set(restrict);
}

// Pictures

void UIUtil::UnloadTexture(Engine::TextureWidget* texture) {
  // Only clears the widget; ResourcesManager is not called here.
  if (texture) texture->SetTexture(nullptr);
}

void UIUtil::LoadETC1Info(Engine::TextureWidget* texture, const std::string& path) {
  if (!texture) return Debug::LogError("The texture widget is missing for {0}", path);
  // An empty path leaves the present picture in place.
  if (path.empty()) return;
  const Engine::ETC1TextureInfo* shown = texture->Etc1Info();
  // A picture loaded from another path is given back before the new one is fetched. Otherwise any
  // texture that shows ends the call, even a plain one that has nothing to do with this path.
  if (shown && shown->path != path) {
    UnloadETC1Info(texture);
  } else if (texture->MainTexture()) {
    return;
  }
  auto* loaded = ResourcesManager::LoadResource<Engine::Referable>(path);
  // The resource may come in either form, and a cast that does not fit gives null. So each load
  // sets both fields, and what the other form left behind is cleared.
  texture->SetEtc1Info(dynamic_cast<Engine::ETC1TextureInfo*>(loaded));
  texture->SetTexture(dynamic_cast<Engine::Texture*>(loaded));
}

void UIUtil::UnloadETC1Info(Engine::TextureWidget* texture) {
  Engine::ETC1TextureInfo* shown = texture ? texture->Etc1Info() : nullptr;
  if (!shown) return;
  // The widget lets go first, and only then is the manager asked to unload. An info without a path
  // did not come by one, so it is just taken off the widget.
  texture->SetEtc1Info(nullptr);
  if (!shown->path.empty()) ResourcesManager::Unload(shown->path, shown, false);
}

// Texts

std::string UIUtil::UILabelWithColor(std::string_view text, std::string_view color) {
  // The colour goes in first although it is the second parameter: "5" and "ff0000" give
  // "[ff0000]5[-]".
  return Engine::Format("[{0}]{1}[-]", {color, text});
}
std::string UIUtil::UILabelAddUnderscore(std::string_view text) { return "[u]" + std::string(text) + "[/u]"; }
std::string UIUtil::GetCoordinateString(int32_t x, int32_t y) {
  return Engine::Format("X:{0}   Y:{1}", {x, y});
}
std::string UIUtil::GetCommaCoordinateString(int32_t x, int32_t y) {
  return Engine::Format("{0},{1}", {x, y});
}
std::string UIUtil::GetSpaceCoordinateString(int32_t x, int32_t y) {
  return Engine::Format("X {0}  Y {1}", {x, y});
}

// Widgets of the game

namespace {

constinit Engine::Global<UIComponentUtils::Progress> guideProgress;
constexpr int32_t tutorialCondition = 9;

}  // namespace

void UIComponentUtils::SetGuideProgress(Progress progress) { *guideProgress = std::move(progress); }

bool UIComponentUtils::UnLockCheck(const Condition& condition) {
  // Other kinds count as met without a look at their bounds.
  if (condition.a != tutorialCondition) return true;
  // Until a progress function is set, the player counts as being at (0, 0), which meets no bounds
  // of zero or more.
  Engine::Vector2Int reached = *guideProgress ? (*guideProgress)() : Engine::Vector2Int(0);
  return reached.x > condition.b && reached.y > condition.c;
}

bool UIComponentUtils::IsWidgetLocked(const std::vector<Condition>& conditions) {
  // An empty list gives true.
  return std::ranges::all_of(conditions, UnLockCheck);
}

UIFollowTarget& UIComponentUtils::AddFollowTargetComponent(Object& view, Object* anchor, Object* parent) {
  // A missing anchor is logged but does not end the call: the view still gets its parent, follower
  // and cameras, while the follower's target and enabled state stay as they were.
  if (!anchor) Debug::LogError("anchor is null!");
  if (parent) Engine::AttachChild(*parent, view);
  // A second call for the same view reuses its follower and renews the cameras.
  auto& follower = view.GetOrAdd<UIFollowTarget>();
  if (anchor) {
    follower.target = anchor;
    follower.SetEnabled(true);
  }
  follower.gameCamera = UIUtil::MainCamera();
  follower.uiCamera = UIUtil::UICamera();
  return follower;
}

namespace {

bool ShowsTheSame(int64_t remain, int64_t last) {
  // Compares whole seconds: 5999 and 5000 look the same, 4999 and 5000 do not. Once the time is up
  // only a last of exactly 0 matches, so the end is written once, even after 500 was stored. A
  // last of -1 matches nothing, which forces the first text.
  return last >= 0 && (remain > 0 ? remain / 1000 == last / 1000 : last == 0);
}

}  // namespace

void UIComponentUtils::UpdateShowRemainTime(int64_t endTime, int64_t& last, Engine::Label* label,
                                            TimeUtils::TimeStyle style, std::string_view prefix,
                                            std::string_view valueFormat) {
  int64_t remain = endTime - TheGameConfig().ServerTime();
  // The stored time moves on only when the label was written. It is never stored below 0, since a
  // negative value would mean that nothing has been shown and the label would be written on each
  // call.
  if (UpdateShowRemainTimeText(remain, last, label, style, prefix, valueFormat))
    last = std::max<int64_t>(remain, 0);
}

bool UIComponentUtils::UpdateShowRemainTimeText(int64_t remain, int64_t last, Engine::Label* label,
                                                TimeUtils::TimeStyle style, std::string_view prefix,
                                                std::string_view valueFormat) {
  if (!label || ShowsTheSame(remain, last)) return false;
  std::string text = std::string(prefix) + TimeUtils::GetMillisecondToStr(remain, style);
  // The format, when there is one, goes around the prefix and the time together.
  label->SetText(valueFormat.empty() ? text : Engine::Format(valueFormat, {text}));
  return true;
}

void UIComponentUtils::UpdateShowRemainTime(int64_t endTime, int64_t& last, UIStringBuilderNoWrapLabel* label,
                                            TimeUtils::TimeStyle style, std::string_view prefix) {
  int64_t remain = endTime - TheGameConfig().ServerTime();
  // Without a label last stays as it is, so a label that comes later gets its text at the first
  // call.
  if (!label || ShowsTheSame(remain, last)) return;
  // The prefix replaces the old text, so it has to come before the time.
  label->SetString(prefix);
  TimeUtils::GetMillisecondToStrLabel(*label, remain, style);
  last = std::max<int64_t>(remain, 0);
}

}  // namespace HotFix_Project
