#include "map/bars/MapBars.h"

#include "config/OfflineTables.h"
#include "config/ResourceUtils.h"
#include "engine/animation/Animator.h"
#include "engine/base/Clock.h"
#include "engine/base/Text.h"
#include "engine/input/Picker.h"
#include "map/flow/MapLeader.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

constexpr float hitTime = 0.5f;     // in which what was lost fades
constexpr double collectPause = 1;  // between two taps on the gold bar

void Fade(FillTweener* tweener, float from, float to, float duration) {
  if (!tweener) return;
  tweener->from = from;
  tweener->to = to;
  tweener->duration = duration;
  tweener->PlayForward();
  tweener->ResetToBeginning();
}

}  // namespace

void SetText(Label* label, const std::string& text) {
  if (label) label->SetText(text);
}

void MapLandBarWindow::UpdateShowInfo(const std::any& data) {
  const BarPower* power = std::any_cast<BarPower>(&data);
  if (!power) return;
  go->SetActive(true);
  float before = spProgress->Value();
  spProgress->SetValue(power->Share());
  Fade(fgTween, before, power->Share(), fgTween ? fgTween->duration : 0);
}

void MapSoldierBarWindow::UpdateShowInfo(const std::any& data) {
  const BarPower* power = std::any_cast<BarPower>(&data);
  if (!power) return;
  go->SetActive(true);
  bool heals = std::exchange(isTreatment, false);
  float before = spProgress->Value(), now = heals ? 1 : power->Share();
  spProgress->SetValue(now);
  if (fg1) fg1->SetFillAmount(heals ? before : now);  // it fills while he is healed
  Fade(fg1Tween, before, now,
       heals ? static_cast<float>(Game::Meta::MetaDemo_Setting::Inst()->soldierHealTime) : hitTime);
}

void MapSoldierBarWindow::SetHPState(bool state) {
  if (headRoot) headRoot->SetActive(state);
}

// Gold

void MapResBarWindow::InitShow(Object* object) {
  WindowOf::InitShow(object);
  if (collectBtn) TouchEvents::Of(*collectBtn).Click.Set({this, &MapResBarWindow::OnClick});
}

void MapResBarWindow::Dispose() {
  if (collectBtn) TouchEvents::Of(*collectBtn).Click.Clear();
  WindowOf::Dispose();
}

void MapResBarWindow::UpdateShowInfo(const std::any& data) {
  auto newCollect = std::any_cast<std::function<void()>>(&data);
  if (!newCollect) return;
  collect = *newCollect;
  if (progress) progress->SetFillAmount(1);
}

void MapResBarWindow::OnCollect() {
  if (!collect || Time().now < nextTap) return;
  nextTap = Time().now + collectPause;
  std::function<void()> call = collect;  // it may give the bar back
  call();
}

void MapResBarWindow::SetState(bool state) {
  if (go->IsActive() != state) go->SetActive(state);
}

void MapResBarWindow::RefreshProgress(float share) {
  SetState(share > 0);
  if (auto* anim = myLand ? myLand->Get<Animator>() : nullptr) anim->SetEnabled(share > 0);
}

void MapFogUnlockWindow::UpdateShowInfo(const std::any& data) {
  auto cost = std::any_cast<int64_t>(&data);
  if (!cost || !costLabel) return;
  const MapCityOrders* purse = TheMapLeader().CityOrders();
  costLabel->SetText(ToText(*cost));
  costLabel->SetTone(purse && !purse->CanPay(*cost) ? Tone::Bad : Tone::Usual);
}

// Armies

void MapArmyInfoWindow::UpdateShowInfo(const std::any& data) {
  const Army* army = std::any_cast<Army>(&data);
  if (!army) return;
  const BarPower& power = army->power;
  if (head && !army->head.empty()) head->SetSpriteName(army->head);
  UpdateCurPower(power.current);
  SetText(startPower, ResourceUtils::GetResourceShowStr(power.full));
  if (spProgress) spProgress->SetValue(power.full > 0 ? power.Share() : 1);
}

void MapArmyInfoWindow::UpdateCurPower(int64_t power) {
  SetText(curPower, ResourceUtils::GetResourceShowStr(power));
}

}  // namespace HotFix_Project
