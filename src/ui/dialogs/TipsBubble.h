// A small text that points at a place on the screen, until its time is over or the player touches anything.
// The feature that shows it keeps it for the next time:
//
//   bubble.UpdateShowInfo("Grows with the land", icon->Position());
//
// It hangs above or below its place, to the left or right, so that its text stays on the screen.
#pragma once

#include <string>

#include "engine/input/Picker.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "ui/effects/AnimEffect.h"
#include "ui/panel/BasePanelShowWindow.h"
#include "ui/panel/WindowOf.h"

namespace HotFix_Project {

struct TipsBubbleParts {
  Engine::Ref<Engine::Label> label;
  Engine::Ref<Engine::SpriteWidget> sprite;
  Engine::Ref<Engine::BoxCollider> collider;
};

class TipsBubble {
 public:
  // Where its arrow is: with one at the top it hangs below its place, with one on the left it reaches to the
  // right.
  enum class TipsBubbleArrowPosTypeEnum : int32_t { TOP_LEFT, TOP_RIGHT, BOTTOM_LEFT, BOTTOM_RIGHT };
  enum class TipsBubblePanelColorTypeEnum : int32_t { Green, White };
  static constexpr const char* PANEL_PATH = "Res/Prefabs/UI/Common/Panel/TipBubble.prefab";

  TipsBubbleArrowPosTypeEnum showType = TipsBubbleArrowPosTypeEnum::TOP_RIGHT;
  TipsBubblePanelColorTypeEnum showColor = TipsBubblePanelColorTypeEnum::White;
  std::string content;
  Engine::Color contentColor;
  float aliveTime = 10000000;  // seconds; 0: until it is hidden
  Engine::Vector3 pos{0};      // in the world of the interface
  bool AutoHideWhenInteractive = true;

  // On an object of the caller's, or on a copy of its own template.
  explicit TipsBubble(int32_t panelDepth = 20000, Engine::Object* object = nullptr,
                      float animationPunchScale = 0.5f);
  virtual ~TipsBubble() { Dispose(); }
  TipsBubble(const TipsBubble&) = delete;

  void UpdateShowInfo();
  void UpdateShowInfo(std::string text) {
    content = std::move(text);
    UpdateShowInfo();
  }
  void UpdateShowInfo(std::string text, Engine::Vector3 position) {
    pos = position;
    UpdateShowInfo(std::move(text));
  }
  void UpdateShowInfo(std::string text, Engine::Vector3 position, TipsBubbleArrowPosTypeEnum type) {
    showType = type;
    UpdateShowInfo(std::move(text), position);
  }

  void SetMaxWidth(int32_t maxWidth);   // of the text, before it wraps
  void SetReSizeHeight(int32_t width);  // as wide as this
  void SetResizeFreely();
  void SetParent(Engine::Object* parent) { _newParent = parent; }  // while it shows
  bool Interactive() const { return window.collider && window.collider->IsEnabled(); }
  void SetInteractive(bool interactive);
  bool ActiveSelf() const { return Obj && Obj->IsActive(); }

  void HidePanel();
  void Unload();
  void Dispose();

  Engine::Ref<Engine::Object> Obj;
  WindowOf<TipsBubbleParts> window;

 protected:
  virtual void OnHidePanel() {}

 private:
  void SetShowConent();
  void EnsureRectInScreen();
  Engine::Vector3 GetObjTargetPos() const;
  void PlayAnimEffect();
  void OnUpdate();
  void OnAllAnimEffectDone(const BaseAnimEffectInfo::ObjectList&);

  Engine::Ref<Engine::Object> _newParent;
  AnimEffectHandlePtr _animEffect;
  float _animEffectPunchScale;
  int32_t _maxWidth = 750;
  bool _limitedWidth = true;
  bool _isWrapped = false;  // the present text alone is too long
};

}  // namespace HotFix_Project
