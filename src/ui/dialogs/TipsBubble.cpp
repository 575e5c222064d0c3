/*
 * Places a small text bubble beside a point, keeps it on the screen and takes it away again.
 * UpdateShowInfo writes the text, measures it, turns the bubble round if it runs off an edge, and
 * only then starts the punch effect at the final place. The effect also serves as the clock: its
 * done callback ends the touch check and switches the object off. showType picks the row of
 * `corners` that governs the layout, and the measuring step may change it.
 */
#include "ui/dialogs/TipsBubble.h"

#include "Code/Framework/core/Tick.h"
#include "Code/Framework/resources/ResourcesManager.h"
#include "Code/Framework/scene/GameInstance.h"
#include "engine/input/Input.h"
#include "engine/kit/UIRoot.h"
#include "ui/effects/AnimEffectManager.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

using Engine::Label, Engine::Object, Engine::Pivot, Engine::Vector2, Engine::Vector3;
using enum TipsBubble::TipsBubbleArrowPosTypeEnum;
using Flip = Engine::PictureWidget::Flip;

namespace {

// For each corner in which the arrow may be.
struct Corner {
  Pivot pivot;  // of the text, whose corner lies near the place
  Flip flip;    // of the frame, which is drawn with its arrow at the bottom left
  Vector2 way;  // from the bubble to its place, in pixels
  bool isTop, isLeft;
};
// In the order of TipsBubbleArrowPosTypeEnum, because showType is the index.
constexpr Corner corners[] = {
    {Pivot::TopLeft, Flip::Vertically, {15, 15}, true, true},
    {Pivot::TopRight, Flip::Both, {-5, 15}, true, false},
    {Pivot::BottomLeft, Flip::Nothing, {15, -5}, false, true},
    {Pivot::BottomRight, Flip::Horizontally, {-5, -5}, false, false},
};

// Equal to arrowSide, so the arrow's edge of the frame falls on the bubble's origin: with the
// arrow at the top the text starts at -43 and the frame reaches 43 above it, to 0.
constexpr float textDistance = 43;                          // from the bubble's place
constexpr int32_t aside = 26, beside = 22, arrowSide = 43;  // the frame's edges, from the text

}  // namespace

TipsBubble::TipsBubble(int32_t panelDepth, Object* object, float animationPunchScale)
    : Obj(object ? object : ResourcesManager::LoadSceneObject(PANEL_PATH, true)),
      _animEffectPunchScale(animationPunchScale) {
  contentColor = {0, 0, 0, 1};
  if (!Obj) return;
  _newParent = &GameInstance::UIPoolTran();
  Engine::AttachChild(*_newParent, *Obj);
  for (Object* child : Obj->Children()) child->SetActive(true);
  if (auto* panel = Obj->Get<Engine::DrawPanel>()) panel->SetDepth(panelDepth);
  window.InitShow(Obj);
  SetInteractive(true);
  Obj->SetActive(false);
}

void TipsBubble::SetInteractive(bool interactive) {
  if (window.collider) window.collider->SetEnabled(interactive);
}
void TipsBubble::SetMaxWidth(int32_t maxWidth) {
  _maxWidth = maxWidth;
  _limitedWidth = true;
}
// Called from outside, the width also holds for later texts unless it exceeds _maxWidth; only the
// wrap made by EnsureRectInScreen is undone at the next show.
void TipsBubble::SetReSizeHeight(int32_t width) {
  window.label->SetOverflowMethod(Label::Overflow::ResizeHeight);
  window.label->SetWidth(width);
}
void TipsBubble::SetResizeFreely() { window.label->SetOverflowMethod(Label::Overflow::ResizeFreely); }

void TipsBubble::UpdateShowInfo() {
  if (!Obj || !window.label) return;
  Obj->SetActive(true);
  Obj->SetLocalScale(1);
  if (std::exchange(_isWrapped, false)) SetResizeFreely();
  SetShowConent();
  bool isWhite = showColor == TipsBubblePanelColorTypeEnum::White;
  window.sprite->SetSpriteName(isWhite ? "common_di037" : "common_di036");
  EnsureRectInScreen();
  PlayAnimEffect();
  window.sprite->UpdateAnchors();
  Obj->SetParent(_newParent);
}

void TipsBubble::SetShowConent() {
  const Corner& corner = corners[static_cast<int32_t>(showType)];
  Label& label = *window.label;
  label.SetRawPivot(corner.pivot);
  label.SetText(content);
  label.SetColor(contentColor);
  label.object.SetLocalPosition({0, corner.isTop ? -textDistance : textDistance, 0});
  window.sprite->SetFlip(corner.flip);
  window.sprite->SetAnchor(&label.object, -aside, corner.isTop ? -beside : -arrowSide, aside,
                           corner.isTop ? arrowSide : beside);
  Obj->SetPosition(GetObjTargetPos());
}

// The offset is in pixels, so it is taken off in screen coordinates: for TOP_LEFT, a place at
// (200, 300) puts the bubble at (185, 285).
Vector3 TipsBubble::GetObjTargetPos() const {
  const Engine::Camera* camera = UIUtil::UICamera();
  if (!camera) return pos;
  Vector3 way(corners[static_cast<int32_t>(showType)].way, 0);
  return camera->ScreenToWorld(camera->WorldToScreen(pos) - way);
}

// Turns one axis at most, sideways first, and not if the bubble crosses the opposite edge as well.
// On a screen 1000 wide, a bubble with its arrow on the left that spans 700 to 1100 turns; one
// that spans -50 to 1100 stays.
void TipsBubble::EnsureRectInScreen() {
  Label& label = *window.label;
  if (_limitedWidth && label.Width() > _maxWidth) {
    SetReSizeHeight(_maxWidth);
    _isWrapped = true;
  }
  const Engine::UIRoot* root = UIUtil::Root();
  const Engine::Camera* camera = UIUtil::UICamera();
  if (!root || !camera) return;
  Vector2 half = Vector2(Engine::WidgetBounds(label.object, true).extents) + Vector2(aside, beside);
  Vector3 middle = Engine::AbsoluteWidgetBounds(label.object).center;
  Vector2 place(UIUtil::ScreenPositionToLocalUI(Vector2(camera->WorldToScreen(middle))));
  Vector2 low = place - half, high = place + half, screen(root->manualWidth, root->manualHeight);

  const Corner& corner = corners[static_cast<int32_t>(showType)];
  bool isTop = corner.isTop, isLeft = corner.isLeft;
  // To the other side, where there is room; to the left or right rather than up or down.
  bool turnsAside = isLeft ? high.x > screen.x && low.x >= 0 : low.x < 0 && high.x <= screen.x;
  bool turnsOver = isTop ? low.y < 0 && high.y <= screen.y : high.y > screen.y && low.y >= 0;
  if (!turnsAside && !turnsOver) return;
  (turnsAside ? isLeft : isTop) ^= true;
  // The new corner stays in showType for later shows, until the caller sets another.
  showType = isTop ? (isLeft ? TOP_LEFT : TOP_RIGHT) : (isLeft ? BOTTOM_LEFT : BOTTOM_RIGHT);
  SetShowConent();
}

void TipsBubble::PlayAnimEffect() {
  // Without a lifetime there is no effect and no touch check, so the bubble stays until HidePanel.
  // A show during a running effect keeps that effect and its remaining time.
  if (aliveTime <= 0 || (_animEffect && _animEffect->Active())) return;
  constexpr float popTime = 0.7f;
  Vector3 place = Obj->Position();
  _animEffect = AnimEffectManager::Instance().PlayPunchAndShrinkAnimEffect(
      {.objList = {Obj},
       .startPos = place,
       .targetPos = place,
       .time = aliveTime + popTime,
       .monitor = std::make_shared<BaseAnimEffectMonitor>()},
      {.startScale = 0.2f, .punchScale = _animEffectPunchScale, .stayTime = aliveTime});
  _animEffect->AnimInfo().OnAllAnimDoneAction.Add({this, &TipsBubble::OnAllAnimEffectDone});
  ::Frame::Tools::Tick::AddUpdate({this, &TipsBubble::OnUpdate});
}

void TipsBubble::OnUpdate() {
  if (AutoHideWhenInteractive && Engine::Input().IsAnyHeld()) HidePanel();
}

void TipsBubble::HidePanel() {
  // OnHidePanel is not called in this branch, since OnAllAnimEffectDone calls it.
  if (_animEffect && _animEffect->Active()) {
    _animEffect->StopAnim();
  } else if (ActiveSelf()) {
    Obj->SetActive(false);
    OnHidePanel();
  }
}

void TipsBubble::OnAllAnimEffectDone(const BaseAnimEffectInfo::ObjectList&) {
  ::Frame::Tools::Tick::RemoveUpdate({this, &TipsBubble::OnUpdate});
  if (Obj) Obj->SetActive(false);
  OnHidePanel();
}

void TipsBubble::Unload() {
  // Obj is emptied before Unload is entered; from then on ActiveSelf is false and UpdateShowInfo
  // returns at once.
  ResourcesManager::Unload(PANEL_PATH, std::exchange(Obj, nullptr), true);
  _animEffect = nullptr;
  window.Dispose();
}

// Hides while the callback is still attached, then clears it so that the effect cannot call into a
// dead bubble. Under the destructor OnHidePanel is this class's own, so a subclass that needs its
// override must call Dispose earlier.
void TipsBubble::Dispose() {
  if (ActiveSelf()) HidePanel();
  ::Frame::Tools::Tick::RemoveUpdate({this, &TipsBubble::OnUpdate});
  if (_animEffect) _animEffect->AnimInfo().OnAllAnimDoneAction.Clear();
  Unload();
}

}  // namespace HotFix_Project
