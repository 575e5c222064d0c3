// What a character says: a bubble with a portrait, over something in the world or at a place of the
// interface. The text pops up, stays for its time and shrinks away. A touch ends it at once, and so does the
// end of who speaks.
//
//   bubble->UpdateAnchor(&army.object);
//   bubble->UpdateShowInfo("knight", text);
#pragma once

#include <limits>
#include <memory>
#include <string>

#include "Code/Framework/resources/LoadTextureComponent.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/scene/Tween.h"
#include "ui/panel/WindowOf.h"
#include "ui/widgets/UIFollowTarget.h"

namespace HotFix_Project {

struct TalkBubbleParts {
  Engine::Ref<Engine::Label> label;
  Engine::Ref<Engine::SpriteWidget> bg;
  Engine::Ref<UIFollowTarget> followTarget;
  Engine::Ref<Engine::TextureWidget> head;  // the portrait; a template may lack it
  Engine::Ref<Engine::Object> offsetContainer;
};

class TalkBubbleWindow : public WindowOf<TalkBubbleParts, BasePanelWindow> {
 public:
  Engine::Callback<> OnClick;

  explicit TalkBubbleWindow(Engine::Object& obj);
  void Dispose() override;

 private:
  void OnClickBG(Engine::Object&) { OnClick(); }
};

class TalkBubble : public Engine::Referable {
 public:
  static constexpr const char* PANEL_PATH = "Res/Prefabs/UI/Common/Panel/TalkBubble.prefab";
  enum class TalkBubbleArrowPosTypeEnum : int32_t { LEFT, RIGHT };

  float AliveTime = std::numeric_limits<float>::max();  // until it is hidden
  Engine::Vector3 Pos{0};                               // in the world of the interface, without an anchor
  TalkBubbleArrowPosTypeEnum ShowType = TalkBubbleArrowPosTypeEnum::LEFT;
  Engine::Event<TalkBubble&> OnHideAction;

  explicit TalkBubble(int32_t depth);
  ~TalkBubble() override { Dispose(); }

  Engine::Object* Obj() const { return _obj; }
  bool ActiveSelf() const { return _obj && _obj->IsActive(); }
  void UpdateMaxWidth(int32_t maxWidth);  // longer lines are wrapped
  // Below which it shows from the next time on; at first below the effects of the interface.
  void UpdateParent(Engine::Object* tran) { _newParent = tran; }
  // With the camera that shows it, where that isn't the map's.
  void UpdateAnchor(Engine::Object* anchor, Engine::Camera* camera = nullptr);
  void UpdateShowInfo(const std::string& title, const std::string& content);
  void OnHide();
  void Dispose();

 private:
  void SetShowContent();
  void Watch();
  void StopWatching();

  Engine::Ref<Engine::Object> _obj, _newParent;
  std::unique_ptr<TalkBubbleWindow> _window;
  std::unique_ptr<LoadTextureComponent> _portrait;
  Engine::Tween _sequence;
  std::string _head, _content;
};

}  // namespace HotFix_Project
