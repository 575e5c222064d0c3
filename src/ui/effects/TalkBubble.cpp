/*
 * Shows one speech bubble again and again from a single loaded prefab. Each show fills in the text
 * and portrait, places the bubble by its anchor or its fixed position, and starts a sequence that
 * fades it in and, with a limited lifetime, out again. While it shows, a check in the late update
 * looks for a lost anchor. A touch, the end of the sequence and a lost anchor all lead to OnHide,
 * which cleans up and then tells the listeners.
 */
#include "ui/effects/TalkBubble.h"

#include "Code/Framework/resources/ResourcesManager.h"
#include "Code/Framework/scene/GameInstance.h"
#include "engine/base/Text.h"
#include "engine/input/Picker.h"
#include "engine/kit/DrawPanel.h"
#include "engine/kit/Tweener.h"
#include "engine/scene/Loop.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

using namespace Engine;

TalkBubbleWindow::TalkBubbleWindow(Object& obj) {
  InitShow(&obj);
  if (bg) TouchEvents::Of(bg->object).Click.Add({this, &TalkBubbleWindow::OnClickBG});
  // It stays off until a show finds a target, when SetShowContent switches it on.
  if (followTarget && !followTarget->target) followTarget->SetEnabled(false);
}

void TalkBubbleWindow::Dispose() {
  if (bg) TouchEvents::Of(bg->object).Click.Remove({this, &TalkBubbleWindow::OnClickBG});
  OnClick = nullptr;
  WindowOf::Dispose();
}

TalkBubble::TalkBubble(int32_t depth)
    : _obj(ResourcesManager::LoadSceneObject(PANEL_PATH, true)), _newParent(&GameInstance::UIPoolTran()) {
  // If the prefab can't be loaded there is no window either, and the update methods return early
  // on that.
  if (!_obj) return;
  if (auto* panel = _obj->Get<DrawPanel>()) panel->SetDepth(depth);
  _window = std::make_unique<TalkBubbleWindow>(*_obj);
  _window->OnClick = {this, &TalkBubble::OnHide};
  if (_window->followTarget) {
    _window->followTarget->gameCamera = UIUtil::MainCamera();
    _window->followTarget->uiCamera = UIUtil::UICamera();
  }
  if (_window->head) _portrait = std::make_unique<LoadTextureComponent>(_window->head);
  _obj->SetActive(false);
}

void TalkBubble::UpdateMaxWidth(int32_t maxWidth) {
  if (_window && _window->label) _window->label->SetOverflowWidth(maxWidth);
}

void TalkBubble::UpdateAnchor(Object* anchor, Camera* camera) {
  if (!_window || !_window->followTarget) return;
  // This doesn't switch the follower on or off; the next UpdateShowInfo does. Without a camera the
  // one set before stays.
  _window->followTarget->target = anchor;
  if (camera) _window->followTarget->gameCamera = camera;
}

void TalkBubble::UpdateShowInfo(const std::string& title, const std::string& content) {
  if (!_window || !_window->label) return;
  _head = title;
  _content = content;
  // A sequence left from the text before would otherwise hide the new one at the old time.
  _sequence.Kill();
  SetShowContent();

  // The bubble grows and shrinks with its text.
  constexpr float wait = 0.1f, swing = 0.35f;
  Object& text = _window->label->object;
  auto fade = [&](float from, float to, float seconds) {
    return TweenFloat(
        _obj, [=] { return from; }, [&bubble = *_obj](float now) { AlphaWay::Write(bubble, now); }, to,
        seconds);
  };
  // With an AliveTime of 3 the bubble fades in until 0.1, its text swings until 0.45, both shrink
  // and fade from 3.1 to 3.45, and then OnHide runs. With the default AliveTime the closing part
  // is left out and the bubble stays until something hides it.
  Sequence sequence(this);
  sequence.Insert(0, fade(0, 1, wait));
  sequence.Insert(wait, PunchScale(text, Vector3(0.2f), swing));
  if (AliveTime < std::numeric_limits<float>::max()) {
    sequence.Insert(AliveTime + wait, ScaleTo(text, 0.2f, swing));
    sequence.Insert(AliveTime + wait, fade(1, 0, swing));
    sequence.OnComplete({this, &TalkBubble::OnHide});
  }
  _sequence = sequence;
  // The object is active by now, so it must be clear before the fade takes its first step.
  AlphaWay::Write(*_obj, 0);
  // A show may come while the last one is still up; removing first keeps Watch from being added
  // twice.
  StopWatching();
  Loop().Add(Stage::LateUpdateList, {this, &TalkBubble::Watch});
}

void TalkBubble::SetShowContent() {
  _obj->SetParent(_newParent, false);
  _obj->SetLocalScale(1);
  if (_newParent) _obj->SetLayerBelow(_newParent->layer);
  _obj->SetActive(true);
  if (_portrait) {
    if (!_head.empty())
      _portrait->LoadTexture(Format("Res/Shared/Materials/TalkRole/{0}.asset", {_head}), {.async = false});
    _portrait->Texture()->object.SetActive(!_head.empty());
  }

  // The text grows out of the corner at which the bubble points.
  bool isRight = ShowType == TalkBubbleArrowPosTypeEnum::RIGHT;
  Label& label = *_window->label;
  label.SetText(_content);
  // The closing part of an earlier show leaves the text at 0.2.
  label.object.SetLocalScale(1);
  label.SetRawPivot(isRight ? Pivot::BottomRight : Pivot::BottomLeft);
  // Measured after the text is set, as the places below depend on it. For a width of 200 and an
  // arrow on the right, the label's pivot goes to 200 and the container to -189; on the left they
  // go to 0 and 9. The text covers 0 to 200 both times, but scales from another corner.
  float width = static_cast<float>(label.Width());
  label.object.SetLocalPosition({isRight ? width : 0, 0, 0});
  if (_window->offsetContainer) _window->offsetContainer->SetLocalPosition({isRight ? 11 - width : 9, 30, 0});
  if (_window->bg) {
    _window->bg->SetFlip(isRight ? PictureWidget::Flip::Horizontally : PictureWidget::Flip::Nothing);
    _window->bg->UpdateAnchors();
  }

  UIFollowTarget* follower = _window->followTarget;
  bool follows = follower && follower->target;
  if (follower) follower->SetEnabled(follows);
  if (follows) {
    follower->ForceUpdate();
  } else {
    _obj->SetPosition(Pos);
  }
}

void TalkBubble::Watch() {
  // A bubble that never had an anchor has none to lose and stays at Pos.
  if (_window->followTarget && _window->followTarget->target.IsLost()) OnHide();
}
void TalkBubble::StopWatching() { Loop().Remove(Stage::LateUpdateList, {this, &TalkBubble::Watch}); }

void TalkBubble::OnHide() {
  StopWatching();
  _sequence.Kill();
  if (_portrait) _portrait->UnloadShowTexture();
  if (_obj) _obj->SetActive(false);
  // Comes last, so listeners find the bubble hidden, with its sequence and watch ended.
  OnHideAction(*this);
}

void TalkBubble::Dispose() {
  // Listeners still hear of the end if the bubble is showing. The window goes before the object,
  // because it takes its touch handler off a part of it. The pointers are cleared at the end, so
  // the destructor can call this a second time.
  if (ActiveSelf()) OnHide();
  StopWatching();
  if (_portrait) _portrait->Dispose();
  if (_window) _window->Dispose();
  if (_obj) ResourcesManager::Unload(PANEL_PATH, _obj, true);
  _portrait = nullptr;
  _window = nullptr;
  _obj = nullptr;
}

}  // namespace HotFix_Project
