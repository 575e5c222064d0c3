/*
 * Ties the launcher's windows to the parts of their templates and moves what changes while they
 * show. Describe names the parts, and RegisterLancherTypes makes the classes known by name. Both
 * loading bars ask a LoadingBlend once a frame for the value to show, which glides towards the
 * last accepted target. The news windows only display what they are given: a line keeps its own
 * copy of the news, and the window shows one group at a time.
 */
#include "boot/LancherWindows.h"

#include "Code/Framework/core/LancherProgress.h"
#include "Code/Framework/texts/Parsing.h"
#include "boot/LancherUtils.h"
#include "engine/base/Clock.h"
#include "engine/kit/Controls.h"
#include "engine/kit/Label.h"
#include "engine/kit/ScrollView.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/scene/Fields.h"

namespace HotFix {

// The name handed on is the member's own, odd spelling included, so renaming a member also changes
// the name its template is asked for.
#define FIELD(name) fields(#name, name)

void LogoWindowPre::Describe(Engine::Fields& fields) { FIELD(logoTexture); }

// Loading

void LoadingWindow::Describe(Engine::Fields& fields) {
  FIELD(verLabel);
  FIELD(tipLabel);
  FIELD(progressLable);
  FIELD(slider);
}

void LoadingWindow::Update() {
  blend.SetTarget(LancherProgressHandle::Instance().QueryLoadingTaskProgress());
  // While this is 0 nothing is written, and the empty text from Begin stays. On a step from 0.125
  // to 0.3125 the text says "12.50%".
  const float next = blend.Next(currProgress);
  // The text is a frame behind the bar, and catches up when that stands.
  if (next != currProgress || next > 0)
    UpdateProgress(next, Engine::FixedDecimals(currProgress * 100, 2) + "%");
}

void LoadingWindow::Begin() {
  // Needed because a target only ever rises: one of 1 left from an earlier run would pull the new
  // bar to its end.
  blend.Begin();
  UpdateProgress(0, "");
}

// Tasks that join later make the share of what is done smaller: the bar waits for them and never goes back.
void LoadingBlend::SetTarget(float progress) {
  // Small rises are passed over as well, because each accepted target sets the weight back to 0,
  // and a frame with weight 0 does not move the bar.
  if (progress <= _targetProgress + 0.001f) return;
  _targetProgress = progress;
  _currRadio = 0;
}

float LoadingBlend::Next(float shown) {
  // Blends from the value already shown, with a weight that grows by the seconds passed. From 0 to
  // a target of 0.5 in frames of 0.25 seconds it gives 0, 0.125, 0.3125, 0.453 and 0.5.
  const float next = Engine::Mix(shown, _targetProgress, _currRadio);
  _currRadio = Engine::Clamp01(_currRadio + Engine::Time().delta);
  return next;
}

void LoadingWindow1::Describe(Engine::Fields& fields) {
  FIELD(background);
  FIELD(foreground);
  FIELD(number);
}

void LoadingWindow1::Update() {
  constexpr float frame = 20;
  blend.SetTarget(SliderNumber);
  progress = blend.Next(progress);
  // The frame is taken off before scaling: a background 420 wide at 0.5 gives a bar of 200. The
  // number is cut, not rounded, so 0.999 reads "99%".
  const float width = (static_cast<float>(background->Width()) - frame) * progress;
  foreground->SetSize(static_cast<int32_t>(width), foreground->Height());
  number->SetText(Engine::ToText(static_cast<int32_t>(progress * 100)) + "%");
}

void LoadingComponent::Describe(Engine::Fields& fields) {
  FIELD(background);
  FIELD(restart);
}

void LoadingComponent::SetActive(bool shows) {
  // Follows both references without a check, so the template must fill them.
  for (Engine::Object* part : {&object, &restart->object, &background->object}) part->SetActive(shows);
}

void LoadingWindow::UpdateProgress(float progress, std::string_view text) {
  currProgress = progress;
  progressLable->SetText(text);
  slider->SetValue(progress);
}

void LoadingWindow::UpdateTips(std::string_view text) {
  if (tipLabel && tipLabel->Text().empty()) tipLabel->SetText(text);
}

void LoadingWindow::SetVerText(std::string_view text) { verLabel->SetText(text); }

// Errors

void NetErrorWindow::Describe(Engine::Fields& fields) {
  FIELD(net_error_obj);
  FIELD(net_error_text);
  FIELD(net_error_exit_btn);
  FIELD(net_slow_obj);
  FIELD(net_slow_text);
  FIELD(net_slow_exit_btn);
}

void UpdateNoticeWindowPre::Describe(Engine::Fields& fields) {
  FIELD(versionNumber_txt);
  FIELD(updateNow_btn);
  FIELD(updateLater_btn);
}

void FirstNoticeWindowPre::Describe(Engine::Fields& fields) { FIELD(CloseGameBtn); }
void FirstNoticeWindowPre::OnStart() {
  if (CloseGameBtn) CloseGameBtn->onClick.Set(&LancherApplicationUtils::QuitApplication);
}

// News

void AnnouncementListItem::Describe(Engine::Fields& fields) {
  FIELD(kind);
  FIELD(content);
  FIELD(newMsg);
  FIELD(normalBg);
  FIELD(highLightBg);
  FIELD(hightlight_color);
  FIELD(normal_color);
}

void AnnouncementListItem::UpdateContent(AnnouncementContent news) {
  data = std::move(news);
  content->SetText(data.title);
  // Types count from 1: "2" shows kind[1] and hides the rest. 0, a negative number or one beyond
  // the list shows none.
  auto type = static_cast<size_t>(::Frame::Utils::ParseOr<int32_t>(data.type));
  for (size_t i = 0; i < kind.size(); i++)
    if (kind[i]) kind[i]->object.SetActive(type == i + 1);
}

void AnnouncementListItem::HighLight(bool on) {
  highLightBg->object.SetActive(on);
  normalBg->object.SetActive(!on);
  content->SetColor(on ? hightlight_color : normal_color);
}

void AnnouncementListItem::UpdateNewState(bool isNew) {
  if (newMsg) newMsg->object.SetActive(isNew);
}

void AnnouncementListItem::ChangePriority() {
  // Reads data, so UpdateContent has to come first; the priority is used directly as the place
  // among the parent's children.
  object.SetSiblingIndex(::Frame::Utils::ParseOr<int32_t>(data.priority));
}

void AnnouncementWindowPre::Describe(Engine::Fields& fields) {
  FIELD(errorNetWorkObj);
  FIELD(AnnouncementObj);
  FIELD(LoadingObj);
  FIELD(btnExit);
  FIELD(innerTitle);
  FIELD(content);
  FIELD(exit);
  FIELD(listContaniner);
  FIELD(item);
}

void AnnouncementWindowPre::Show(const Engine::Ref<Engine::Object>& group) {
  // Compares by identity: an empty group hides all three, and a part missing from the template is
  // skipped.
  for (const auto& one : {errorNetWorkObj, AnnouncementObj, LoadingObj})
    if (one) one->SetActive(one == group);
}

void AnnouncementWindowPre::SetContent(const AnnouncementContent& news) {
  innerTitle->SetText(news.title);
  // The news carries its line breaks as a backslash and an n, two characters that become one real
  // break here.
  content->SetText(Engine::Replace(news.content, "\\n", "\n"));
  // Comes after the new text, so that it is read from its start even if the last one was scrolled
  // down.
  if (auto* view = content->object.GetAbove<Engine::ScrollView>()) view->ResetPosition();
}

#undef FIELD

void RegisterLancherTypes() {
// Registers each class under its own name, so renaming a class changes the name by which it is
// found.
#define REGISTER(name) Engine::RegisterComponent<name>(#name)
  REGISTER(LogoWindowPre);
  REGISTER(LoadingWindow);
  REGISTER(LoadingWindow1);
  REGISTER(LoadingComponent);
  REGISTER(NetErrorWindow);
  REGISTER(UpdateNoticeWindowPre);
  REGISTER(FirstNoticeWindowPre);
  REGISTER(AnnouncementListItem);
  REGISTER(AnnouncementWindowPre);
#undef REGISTER
}

}  // namespace HotFix
