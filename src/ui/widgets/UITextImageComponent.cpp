/*
 * Gives a button its answer to touch: it scales while held, wears a highlight, and sends out a
 * growing, fading copy of its picture when clicked. Touch events arrive at OnPress, OnStray and
 * OnClick, which are connected while the component is enabled. Highlights and click effects come
 * from lists shared by the buttons, one for each kind, and go back there after use. A press moves
 * the picture's pivot to the centre, and the end of a click effect restores it. OnDisable cuts
 * short whatever is still running.
 */
#include "ui/widgets/UITextImageComponent.h"

#include <unordered_map>

#include "Code/Framework/log/Debug.h"
#include "Code/Framework/scene/GameInstance.h"
#include "engine/base/Global.h"
#include "engine/base/Idle.h"
#include "engine/input/Picker.h"
#include "engine/scene/Fields.h"
#include "ui/GameSounds.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

using Engine::Object, Engine::Pivot, Engine::Ref, Engine::ScaleTweener, Engine::SpriteWidget, Engine::Vector2,
    Engine::Vector3;

void UITextImageComponent::SetInteractive(bool interactive) {
  SetImageDisable(!interactive);
  // Looked up on first use and then kept. Without a touch area just the picture changes.
  if (!collider) collider = object.Get<Engine::Touchable>();
  if (collider) collider->SetEnabled(interactive);
}

void UITextImageComponent::SetImageDisable(bool disable) {
  if (image) image->SetDisabled(disable);
}

void UITextImageComponent::Describe(Engine::Fields& fields) {
  fields("image", image);
  fields("label", label);
}

// What lies over buttons

namespace {

constexpr const char* clickEffectKind = "ClickEffect";
constexpr float clickEffectTime = 0.3f, clickEffectGrowth = 150;  // seconds, units

constinit Engine::Global<std::unordered_map<std::string, Engine::Idle<Ref<Object>>>> waiting;

const char* NameOf(UITextImageScaleComponent::HighlightTypeEnum kind) {
  constexpr const char* names[] = {"None", "WhiteMask", "Bright", "Color"};
  // The enum's values are shifted by one to index the table, so -1 gives "None".
  return names[static_cast<int32_t>(kind) + 1];
}

Object* MakeOverlay(std::string_view kind) {
  if (kind == "WhiteMask") {
    auto& mask = Object::Create("HighlightSprite_WhiteMask").Add<Engine::TextureWidget>();
    mask.SetTexture(&Engine::Texture::White());
    mask.SetAlpha(0.3f);
    return &mask.object;
  }
  bool isClickEffect = kind == clickEffectKind;
  // Returns null for "None", which callers take as no highlight. "Bright" and "Color" get the same
  // sort of object but wait in separate lists.
  if (!isClickEffect && kind != "Bright" && kind != "Color") return nullptr;
  Object& made = Object::Create(isClickEffect ? "ButtonClickEffect" : "HighlightSprite_Bright");
  made.Add<SpriteWidget>().SetEffect(Engine::Effect_Highlight);
  return &made;
}

// The object goes to the widget's new place, while all that is on it and below it stays.
void HoldAt(Engine::Widget& widget, Pivot pivot) {
  if (widget.GetPivot() == pivot) return;
  std::vector<Vector3> places;
  // World positions are noted before the pivot moves the object, and given back afterwards by
  // index, so the children must keep their order in between.
  for (const Object* child : widget.object.Children()) places.push_back(child->Position());
  auto* collider = widget.object.Get<Engine::BoxCollider>();
  // Keeps the touch area's distance from the widget's centre. For a widget 100 wide with its pivot
  // at the left, the local centre goes from 50 to 0, and an area centred at 50 goes to 0 with it.
  Vector3 touched = collider ? collider->center - widget.LocalCenter() : Vector3(0);
  widget.SetPivot(pivot);
  for (size_t i = 0; i < places.size(); i++) widget.object.Children()[i]->SetPosition(places[i]);
  if (collider) collider->center = widget.LocalCenter() + touched;
}

}  // namespace

Object* UITextImageScaleComponent::GetHighlightSceneObject(std::string_view kind, int32_t layer) {
  // Whoever takes an object has to give it back under the same kind, or it lands in a list for
  // another sort.
  Object* overlay = (*waiting)[std::string(kind)].Take();
  if (!overlay) overlay = MakeOverlay(kind);
  if (!overlay) return nullptr;
  // Set at each use, because the last user may have been on another layer.
  overlay->SetLayerBelow(layer);
  overlay->SetActive(true);
  return overlay;
}

void UITextImageScaleComponent::RecycleHightlightSceneObject(std::string_view kind, Object* overlay) {
  if (!overlay) return;
  overlay->SetActive(false);
  // Moved out of the button's hierarchy, so that it is not destroyed along with the button while
  // it waits.
  overlay->SetParent(&GameInstance::UIPoolTran(), false);
  (*waiting)[std::string(kind)].Put(overlay);
}

void UITextImageScaleComponent::ClearAllCacheObject() {
  // Clears just the waiting objects; those in use stay with their buttons and may still be
  // recycled afterwards.
  for (auto& [kind, idle] : *waiting)
    for (Object* overlay : idle.TakeAll()) Engine::Destroy(overlay);
}

// A button's life

void UITextImageScaleComponent::OnEnable() {
  auto& events = Engine::TouchEvents::Of(object);
  events.Press.Add({this, &UITextImageScaleComponent::OnPress});
  events.Stray.Add({this, &UITextImageScaleComponent::OnStray});
  events.Click.Add({this, &UITextImageScaleComponent::OnClick});
}

void UITextImageScaleComponent::Init() {
  // Marked before the checks, so a missing image is logged once and not at each press.
  if (std::exchange(hasInit, true)) return;
  if (!tweenTarget && !disableScale) tweenTarget = &object;
  UpdateScale();
  if (!image) return Debug::LogError(" 没有图片信息 " + object.Path());
  originPivot = image->GetPivot();
}

void UITextImageScaleComponent::UpdateScale() {
  // The scale at rest is read here, first at the first press. Code that rescales the target later
  // has to call this while the button is not held, or the next release brings back the old scale.
  if (tweenTarget) restScale = tweenTarget->LocalScale();
}

void UITextImageScaleComponent::OnPress(Object&, bool pressed) {
  Init();
  if (ImageDisable() && !isPressing) return;  // one that is switched off while it is held still lets go
  Swell(pressed);
  if (pressed == isPressing) return;
  isPressing = pressed;
  if (!pressed) return HideHighlight();
  if (clickEffect) {
    // The listener goes first, because OnClickEffectDone expects clickEffect to be set, and it
    // would also move the pivot back during the new press.
    clickEffect->onFinished.Clear();
    RecycleHightlightSceneObject(clickEffectKind, &std::exchange(clickEffect, nullptr)->object);
  }
  if (!IsImageShown()) return;
  HoldAt(*image, Pivot::Center);  // it grows from there
  ShowHighlight();
}

// It looks held for as long as a release would click.
void UITextImageScaleComponent::OnStray(Object&, bool astray) {
  if (!isPressing) return;
  Swell(!astray);
  // Hidden in both cases, so that coming back cannot take a second overlay while one is still
  // shown.
  HideHighlight();
  if (!astray && IsImageShown()) ShowHighlight();
}

void UITextImageScaleComponent::Swell(bool held) {
  if (!tweenTarget) return;
  // Both goals are counted from restScale and not from the current scale, so quick presses do not
  // add up.
  ScaleTweener::Begin(*tweenTarget, scaleDuration, held ? restScale * Pressed : restScale).method =
      Engine::Tweener::Method::EaseInOut;
}

void UITextImageScaleComponent::OnClick(Object&) {
  // A picture that is switched off or not shown gets no effect, but the click sound still plays.
  if (HaveClickEffect && IsImageShown() && !ImageDisable()) PlayClickEffect();
  GameSounds::Answer(clickSoundPath);
}

void UITextImageScaleComponent::ShowHighlight() {
  highlight = GetHighlightSceneObject(NameOf(highlightType), object.layer);
  if (!highlight) return;
  // Before the caption, which may have the same depth.
  Engine::AttachChild(image->object, *highlight);
  highlight->SetSiblingIndex(0);
  if (auto* sprite = highlight->Get<SpriteWidget>()) {
    UIUtils::CopySpriteInfo(image, sprite);
  } else if (auto* mask = highlight->Get<Engine::Widget>()) {
    mask->SetRawPivot(image->GetPivot());
    mask->SetSize(image->Width(), image->Height());
    // One deeper than the picture, so that the mask is drawn over it.
    mask->SetDepth(image->Depth() + 1);
  }
}

void UITextImageScaleComponent::HideHighlight() {
  // The list is chosen by highlightType, which therefore must not change while a highlight is
  // shown.
  RecycleHightlightSceneObject(NameOf(highlightType), std::exchange(highlight, nullptr));
}

void UITextImageScaleComponent::PlayClickEffect() {
  // No null check is needed, since MakeOverlay can make this kind whenever none is waiting.
  Object& effect = *GetHighlightSceneObject(clickEffectKind, object.layer);
  // As large as the button at rest, whatever scales the screen.
  effect.SetParent(tweenTarget ? tweenTarget->Parent() : object.Parent(), false);
  effect.ResetPose();
  effect.SetPosition(image->WorldCenter());
  effect.SetParent(&GameInstance::UIPoolTran());
  auto& sprite = *effect.Get<SpriteWidget>();
  UIUtils::CopySpriteInfo(image, &sprite, Pivot::Center);
  // Remembered for OnClickEffectDone, which needs the size that the picture had at the click.
  originSize = {sprite.Width(), sprite.Height()};

  Vector2 size(originSize);
  // Read only after the move to the pool, as the tween works on the scale below that parent.
  Vector3 rest = effect.LocalScale();
  effect.SetLocalScale(rest * Pressed);
  clickEffect =
      &ScaleTweener::Begin(effect, clickEffectTime, rest * Vector3((size + clickEffectGrowth) / size, 1));
  clickEffect->method = Engine::Tweener::Method::EaseOut;
  clickEffect->onFinished.Set({this, &UITextImageScaleComponent::OnClickEffectDone});
  Engine::AlphaTweener::Begin(effect, clickEffectTime, 0.01f).method = Engine::Tweener::Method::EaseOut;
}

void UITextImageScaleComponent::OnClickEffectDone() {
  RecycleHightlightSceneObject(clickEffectKind, &std::exchange(clickEffect, nullptr)->object);
  if (!image) return;
  // What has changed its size meanwhile is to have grown from its own pivot.
  Engine::Vector2Int size(image->Width(), image->Height());
  // The old size has to be back while the pivot moves. If a picture with its pivot at the left
  // grew from 100 to 140 about its centre, its left edge moved 20 outwards; at 100 the edge is
  // where it began, and the final size then grows from there.
  image->SetSize(originSize.x, originSize.y);
  HoldAt(*image, originPivot);
  image->SetSize(size.x, size.y);
}

void UITextImageScaleComponent::OnDisable() {
  if (auto* events = object.Get<Engine::TouchEvents>()) {
    events->Press.Remove({this, &UITextImageScaleComponent::OnPress});
    events->Stray.Remove({this, &UITextImageScaleComponent::OnStray});
    events->Click.Remove({this, &UITextImageScaleComponent::OnClick});
  }
  isPressing = false;
  // Stops the scaling and goes straight to rest, or the button would come back half swollen when
  // it is next enabled.
  if (auto* scaling = tweenTarget ? tweenTarget->Get<ScaleTweener>() : nullptr) {
    scaling->SetEnabled(false);
    tweenTarget->SetLocalScale(restScale);
  }
  Engine::Destroy(std::exchange(highlight, nullptr));
  // The effect lies below the pool and not below this object, so switching the button off would
  // not end it by itself.
  if (clickEffect) clickEffect->Finish();
}

void UITextImageScaleComponent::Describe(Engine::Fields& fields) {
  UITextImageComponent::Describe(fields);
  fields("disableScale", disableScale);
  fields("clickSoundPath", clickSoundPath);
  fields("tweenTarget", tweenTarget);
  fields("highlightType", highlightType, {"None", "WhiteMask", "Bright", "Color"}, HighlightTypeEnum::None);
  fields("HaveClickEffect", HaveClickEffect);
  fields("scaleDuration", scaleDuration);
  fields("Pressed", Pressed);
  fields("DisableTips", DisableTips);
}

}  // namespace HotFix_Project
