/*
 * Keeps a whole number within two bounds and in step across a slider, a text field and two
 * buttons. OnStart connects whichever parts are present. Slider moves, typed text, button clicks
 * and calls from outside all end in UpdateVaule, which clamps the number, refreshes the parts and
 * then tells the listeners. Changing a bound neither clamps the number nor moves the slider until
 * UpdateVaule runs again.
 */
#include "ui/widgets/UIIntInputComponent.h"

#include "engine/base/Text.h"
#include "engine/input/Picker.h"
#include "engine/scene/Fields.h"

namespace HotFix_Project {

namespace {

// Seven digits, at most 9999999, fit an int32_t with room to spare. A minus sign takes up one of
// the seven characters.
constexpr size_t mostDigits = 7;

void SetTouchable(const Engine::Component* part, bool isTouchable) {
  auto* area = part ? part->object.Get<Engine::Touchable>() : nullptr;
  if (area) area->SetEnabled(isTouchable);
}

}  // namespace

void UIIntInputComponent::OnStart() {
  using Engine::TouchEvents;
  if (slider) slider->onChange.Add({this, &UIIntInputComponent::OnSliderChange});
  if (addBtn) TouchEvents::Of(addBtn->object).Click.Add({this, &UIIntInputComponent::OnClickAddBtn});
  if (subBtn) TouchEvents::Of(subBtn->object).Click.Add({this, &UIIntInputComponent::OnClickSubBtn});
  for (const auto& button : {addBtn, subBtn})
    if (button) TouchEvents::Of(button->object).countsTaps = true;
  if (!numInput) return;
  numInput->validation = Engine::InputField::Validation::Integer;
  numInput->onSubmit.Add({this, &UIIntInputComponent::OnInputSubmit});
  TouchEvents::Of(numInput->object).Select.Add({this, &UIIntInputComponent::OnInputSelect});
}

void UIIntInputComponent::SetMaxNum(int32_t max, std::optional<Engine::Color> color) {
  maxNum = max;
  if (!maxLabel) return;
  // Remembered before the first recolouring. After a maximum of 0 has turned the label red, a
  // maximum of 5 without a colour thus brings back the label's own.
  if (!maxColor) maxColor = maxLabel->GetColor();
  maxLabel->SetColor(max < 1 ? Engine::Color{1, 0, 0} : color.value_or(*maxColor));
  maxLabel->SetText(Engine::ToText(max));
}

void UIIntInputComponent::UpdateVaule(int32_t value, bool refreshInput, bool refreshSlider, bool notify) {
  const int32_t before = nowNum;
  // The maximum is applied last and wins if the bounds cross: a minimum of 1 with a maximum of 0
  // gives 0.
  nowNum = std::min(std::max(value, minNum), maxNum);
  if (refreshInput && numInput) numInput->SetValue(Engine::ToText(nowNum), false);
  if (refreshSlider && slider) {
    // Double keeps the difference of two far bounds from overflowing int32_t. From 1 to 5, a value
    // of 3 sets the slider to 0.5; an empty range sets it to 0 instead of dividing by zero.
    const double range = static_cast<double>(maxNum) - minNum;
    slider->SetValue(range > 0 ? static_cast<float>((static_cast<double>(nowNum) - minNum) / range) : 0,
                     false);
  }
  UpdateButtons();
  // Listeners hear only of a real change, and after the parts already show it.
  if (nowNum != before && notify) OnValueChangeAction(nowNum);
}

void UIIntInputComponent::UpdateButtons() {
  // With its flag off a button stays lit at its bound, but the click handlers still refuse to go
  // past it.
  if (subBtn) subBtn->SetInteractive(interactive && (!SubBtnCanInteractive || minNum < nowNum));
  if (addBtn) addBtn->SetInteractive(interactive && (!AddBtnCanInteractive || nowNum < maxNum));
}

void UIIntInputComponent::SetInteractive(bool newInteractive) {
  interactive = newInteractive;
  SetTouchable(numInput, interactive);
  SetTouchable(slider, interactive);
  UpdateButtons();
}

void UIIntInputComponent::OnClickSubBtn(Engine::Object&) {
  if (nowNum > minNum) UpdateVaule(nowNum - 1);
}
void UIIntInputComponent::OnClickAddBtn(Engine::Object&) {
  // The comparison also keeps the addition from overflowing, as nowNum is below some int32_t here.
  if (nowNum < maxNum) UpdateVaule(nowNum + 1);
}

void UIIntInputComponent::OnSliderChange(Engine::ProgressBar& bar) {
  const double range = std::max(static_cast<double>(maxNum) - minNum, 0.0);
  // From 1 to 5, a slider at 0.6 gives 2.4, rounded to 2, so the value is 3.
  const auto value = static_cast<int32_t>(minNum + Engine::RoundHalfToEven(bar.Value() * range));
  // The field is left alone while someone types in it. The slider is not snapped to the whole
  // number under the finger, except with an empty range, where it goes back to 0.
  UpdateVaule(value, !numInput || !numInput->IsSelected(), range == 0);
}

// Tapping elsewhere ends typing as well as the return key does. There is no other look at the number then: it counts
// as it stands.
void UIIntInputComponent::OnInputSelect(Engine::Object&, bool selected) {
  if (selected) return;
  // Cuts to the first seven characters at once, so TakeTyped always reaches its number:
  // "123456789" counts as 1234567.
  numInput->SetValue(numInput->Value().substr(0, mostDigits), false);
  TakeTyped();
}

// What is no number counts as 0. Of one that is too long the last digit goes, for another look at it.
void UIIntInputComponent::TakeTyped() {
  const std::string& typed = numInput->Value();
  // On submit an overlong text loses one character and the value stays as it was; it takes a
  // further submit to use the number.
  if (typed.size() > mostDigits) return numInput->SetValue(typed.substr(0, typed.size() - 1), false);
  // The field is rewritten even if the value stays the same, so 500 typed against a maximum of 20
  // turns into 20.
  UpdateVaule(Engine::ParseInt32(typed).value_or(0));
}

void UIIntInputComponent::Describe(Engine::Fields& fields) {
  fields("slider", slider);
  fields("numInput", numInput);
  fields("maxLabel", maxLabel);
  fields("subBtn", subBtn);
  fields("addBtn", addBtn);
  fields("AddBtnCanInteractive", AddBtnCanInteractive);
  fields("SubBtnCanInteractive", SubBtnCanInteractive);
  fields("minNum", minNum);
  fields("maxNum", maxNum);
}

}  // namespace HotFix_Project
