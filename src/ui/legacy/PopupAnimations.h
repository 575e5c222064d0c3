// How the older popups come and go: the motions of the newer windows, chosen in the older way.
#pragma once

#include "engine/base/Log.h"
#include "engine/base/TypeName.h"
#include "ui/panel/PanelAnimations.h"

namespace Legacy {

// The order must match PanelAnimationTypeEnum, because ToPanels casts the number as it is:
// OpenOnly is 1 here and becomes whatever has 1 there.
enum class PopupAnimationType : int32_t { All, OpenOnly, CloseOnly };

using BasePopupAnimation = HotFix_Project::BasePanelAnimation;

// The numbers are the same.
constexpr HotFix_Project::PanelAnimationTypeEnum ToPanels(PopupAnimationType type) {
  return static_cast<HotFix_Project::PanelAnimationTypeEnum>(type);
}

// A zoom whose two directions are chosen by one value. animType is read anew on each Play, so a
// change made after construction still counts.
class ExpandPopupAnimation : public HotFix_Project::PanelZoomAnimation {
 public:
  enum AnimType : int32_t { ExpandInShrinkOut, ExpandInExpandOut, ShrinkInShrinkOut, ShrinkInExpandOut };
  AnimType animType = ExpandInShrinkOut;
  // An alias of the base's field, not a second value.
  Engine::Vector3& offset = OffsetPos;

  explicit ExpandPopupAnimation(float duration = 0.3f, PopupAnimationType aniType = PopupAnimationType::All)
      : PanelZoomAnimation(ToPanels(aniType), duration) {}

 protected:
  void Play(Engine::Object& window, float time, bool reverse) override {
    using enum HotFix_Project::PanelAnimationZoomTypeEnum;
    // ExpandInShrinkOut, for example, gives Expand for showing and Shrink for hiding. Both have to
    // be set before the base's Play, which isn't told the zoom types in its arguments.
    showZoomAnimType = animType == ExpandInShrinkOut || animType == ExpandInExpandOut ? Expand : Shrink;
    hideZoomAnimType = animType == ExpandInExpandOut || animType == ShrinkInExpandOut ? Expand : Shrink;
    PanelZoomAnimation::Play(window, time, reverse);
  }
};

class FloatingPopupAnimation : public HotFix_Project::PanelAlphaAnimation {
 public:
  explicit FloatingPopupAnimation(float duration = 0.3f, PopupAnimationType aniType = PopupAnimationType::All)
      : PanelAlphaAnimation(ToPanels(aniType), duration) {}
};

// Moves the object that the popup's parameters name, or else the popup.
class FlyingPopupAnimation : public HotFix_Project::PanelPosAnimation {
 public:
  FlyingPopupAnimation(Engine::Vector3 startPosition, Engine::Vector3 endPosition, float duration = 0.3f,
                       PopupAnimationType aniType = PopupAnimationType::All)
      : PanelPosAnimation(startPosition, endPosition, ToPanels(aniType), duration) {}

 protected:
  void Play(Engine::Object& window, float time, bool reverse) override {
    // An empty parameter is allowed. Given a pointer, any_cast returns null instead of throwing,
    // and it does so for anything but exactly a Ref<Object>, even for a plain Object*.
    if (animParameter.has_value() && !std::any_cast<Engine::Ref<Engine::Object>>(&animParameter)) {
      Engine::LogError("Animation Target is not Transform Because of target is " +
                       Engine::NameOf(animParameter.type()));
      // Once emptied, the parameter counts as not given, so the popup itself moves.
      animParameter.reset();
    }
    PanelPosAnimation::Play(window, time, reverse);
    // Set after the base's Play, so that this easing has the last word over what that call sets.
    _tweenPos->method = Engine::Tweener::Method::EaseInOut;
  }
};

}  // namespace Legacy
