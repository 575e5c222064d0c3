// The buttons of the screens: a picture with a caption.
//
// What is drawn over a held button is lent from shared pools, one for each kind, and goes back when the
// finger does.
#pragma once

#include <string>
#include <string_view>

#include "Code/Framework/core/Names.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/kit/Tweener.h"

namespace Engine {
class Touchable;
}

namespace HotFix_Project {

// Says nothing when it is touched.
class UITextImageComponent : public Engine::Component {
 public:
  Engine::Ref<Engine::SpriteWidget> image;
  Engine::Ref<Engine::Label> label;

  // Off: it is grey and can't be touched.
  bool Interactive() const { return image && !image->Disabled(); }
  void SetInteractive(bool interactive);
  // Grey alone: it still hears touches.
  bool ImageDisable() const { return image && image->Disabled(); }
  void SetImageDisable(bool disable);

  void Describe(Engine::Fields& fields) override;

 private:
  Engine::Ref<Engine::Touchable> collider;
};

// Grows and shines while it is held, and gives a sound.
class UITextImageScaleComponent : public UITextImageComponent {
 public:
  enum class HighlightTypeEnum : int32_t { None = -1, WhiteMask, Bright, Color };

  bool disableScale = false;                // only its own size: a tweenTarget grows all the same
  Engine::Ref<Engine::Object> tweenTarget;  // what grows; none: itself
  std::string clickSoundPath;
  HighlightTypeEnum highlightType = HighlightTypeEnum::Bright;
  bool HaveClickEffect = false;  // a copy of the picture grows and fades when it is clicked
  float scaleDuration = 0.2f;
  Engine::Vector3 Pressed{1.08f};
  std::string DisableTips;  // why it is off, for whoever asks

  // Its size at rest is the present one. Call it after changing that.
  void UpdateScale();

  // What lies over buttons: "WhiteMask", "Bright" and "Color" while one is held, and "ClickEffect". None for
  // any other name.
  static Engine::Object* GetHighlightSceneObject(std::string_view kind, int32_t layer);
  static void RecycleHightlightSceneObject(std::string_view kind, Engine::Object* object);
  static void ClearAllCacheObject();  // those that wait; a scene switch calls it

  void Describe(Engine::Fields& fields) override;
  void OnEnable() override;
  void OnStart() override { Init(); }
  void OnDisable() override;

 private:
  void Init();
  void OnPress(Engine::Object&, bool pressed);
  void OnStray(Engine::Object&, bool astray);
  void OnClick(Engine::Object&);
  void Swell(bool held);
  void ShowHighlight();
  void HideHighlight();
  void PlayClickEffect();
  void OnClickEffectDone();
  bool IsImageShown() const { return image && image->IsLive(); }

  bool hasInit = false, isPressing = false;
  Engine::Vector3 restScale{1};
  Engine::Pivot originPivot = Engine::Pivot::Center;
  Engine::Vector2Int originSize{0};  // when the last effect began
  Engine::Ref<Engine::Object> highlight;
  Engine::Ref<Engine::ScaleTweener> clickEffect;
};

}  // namespace HotFix_Project
