/*
 * Holds a typed name to the rule for its kind and shows beside the field whether it fits. Rules
 * are registered in a global map by type; the component looks its own up when first needed and
 * keeps it. Each change of the text runs through OnInputChange, which trims, checks, shows the
 * result and then reports it. A rule answers with an error text, and an empty one means that the
 * input is valid. Rules should be registered before OnStart, where the field takes its letter
 * limit from them.
 */
#include "ui/widgets/UIInputLimit.h"

#include <unordered_map>

#include "Code/Framework/texts/Localization.h"
#include "Code/Framework/texts/StringUtils.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/base/Pattern.h"
#include "engine/scene/Fields.h"

namespace HotFix_Project {

// Both bounds are inclusive: a player name of length 5 or 12 passes on to CheckInputValid, while 4
// and 13 stop here with the bound in the message.
std::string BaseUIInputLimitComponent::IsInputValid(std::string_view text) const {
  const int32_t length = StringUtils::GetStrLength(text);
  if (length < MinCharCount()) return LocalizationManager::GetContent("public567", MinCharCount());
  if (length > MaxCharCount()) return LocalizationManager::GetContent("public568", MaxCharCount());
  return CheckInputValid(text);
}

std::string UIInputPlayerNameLimitComponent::DefaultTips() const {
  return LocalizationManager::GetContent("public370");
}

std::string UIInputPlayerNameLimitComponent::CheckInputValid(std::string_view text) const {
  // \p{N} matches a number character of any script, not just 0 to 9. "5abcd" is refused here,
  // while "a5bcd" goes on to the next checks. The first check that fails gives the message.
  static const Engine::Pattern startsWithNumber("^\\p{N}");
  if (startsWithNumber.Find(text)) return LocalizationManager::GetContent("public377");
  if (StringUtils::IsDefaultName(text)) return LocalizationManager::GetContent("public375");
  if (StringUtils::HaveInvalidChar(text)) return LocalizationManager::GetContent("public374");
  return "";
}

namespace {

constinit Engine::Global<std::unordered_map<UIInputLimitTypeEnum, std::shared_ptr<IUIInputLimit>>> rules;

}  // namespace

void UIInputLimitTypeManager::RegisterInputLimitType(std::shared_ptr<IUIInputLimit> rule) {
  // The key comes from the rule itself, so the rule must not be null. A component that has already
  // looked up an earlier rule shares its ownership and keeps using it until its type changes.
  const UIInputLimitTypeEnum type = rule->InputType();
  (*rules)[type] = std::move(rule);
}
std::shared_ptr<IUIInputLimit> UIInputLimitTypeManager::GetUIInputLimit(UIInputLimitTypeEnum type) {
  auto found = rules->find(type);
  return found == rules->end() ? nullptr : found->second;
}

IUIInputLimit* UIInputLimitComponent::InputLimit() const {
  // A missing rule is not remembered, so it is looked up again at the next call and may be
  // registered meanwhile. The pointer returned is owned by limit: do not keep it past
  // ChangeInputLimit.
  if (!limit) limit = UIInputLimitTypeManager::GetUIInputLimit(limitType);
  return limit.get();
}

void UIInputLimitComponent::ChangeInputLimit(UIInputLimitTypeEnum type) {
  if (type == limitType) return;
  limitType = type;
  // Without this InputLimit would go on returning the rule of the old type. Text already in the
  // field is not checked again until it changes.
  limit = nullptr;
  TakeLimit();
}

void UIInputLimitComponent::TakeLimit(int32_t unlimited) {
  const int32_t most = InputLimit() ? InputLimit()->MaxCharCount() : 0;
  // A characterLimit of 0 leaves the field unlimited. The player name's 12 is passed on as 12,
  // while the base rule's INT_MAX is above 10000 and becomes 0, as does a missing rule.
  if (input) input->characterLimit = most > unlimited ? 0 : most;
}

void UIInputLimitComponent::OnStart() {
  if (!input) return Engine::LogError("The input field is missing: " + object.Path());
  // InputLimit is virtual, so a rule that a derived class supplies sets the limit here too.
  TakeLimit();
  input->onChange.Add({this, &UIInputLimitComponent::OnInputChange});
  input->onSubmit.Add({this, &UIInputLimitComponent::OnInputSubmit});
}

void UIInputLimitComponent::OnDestroy() {
  if (!input) return;
  input->onChange.Remove({this, &UIInputLimitComponent::OnInputChange});
  input->onSubmit.Remove({this, &UIInputLimitComponent::OnInputSubmit});
}

void UIInputLimitComponent::SetValue(std::string_view text) {
  if (input) input->SetValue(text);
}
void UIInputLimitComponent::SetDefaultText(std::string_view hint) {
  if (input) input->SetDefaultText(hint);
}

std::string UIInputLimitComponent::IsInputValid() const {
  return InputLimit() ? InputLimit()->IsInputValid(Value()) : "";
}

void UIInputLimitComponent::OnInputChange(Engine::InputField& field) {
  static const Engine::Pattern blanks("^\\s+");
  // Leading blanks go before the check, so they do not help to reach the minimum: two blanks and
  // "abcd" count as 4 and are too short for a player name. Blanks further on stay and are counted.
  if (std::optional<Engine::Pattern::Match> leading = blanks.Find(field.Value()))
    field.SetValue(field.Value().substr(leading->End()), false);
  const std::string error = IsInputValid();
  if (error.empty()) {
    Show(InputImageName, InputLimit() ? InputLimit()->DefaultTips() : "", InputColor);
  } else {
    UpdateInputErrorInfo(error);
  }
  // Comes last, so a listener may replace what is shown, for instance through
  // UpdateInputErrorInfo.
  OnInputValidDoneAction(field.Value(), error.empty(), error);
}

void UIInputLimitComponent::UpdateInputErrorInfo(const std::string& error) {
  Show(InputErrorImageName, error, ErrorColor);
}

// Shows the tip without a picture, since an empty text has not been judged yet.
// OnInputValidDoneAction is not called.
void UIInputLimitComponent::InputReset() {
  if (input) input->SetValue("", false);
  Show("", InputLimit() ? InputLimit()->DefaultTips() : "", InputColor);
}

void UIInputLimitComponent::Show(const std::string& sprite, const std::string& text, Engine::Color color) {
  if (inputImage) {
    // An empty sprite name hides the picture; the label is still written. Either part may be
    // missing without affecting the other.
    inputImage->object.SetActive(!sprite.empty());
    inputImage->SetSpriteName(sprite);
  }
  if (!errorLabel) return;
  errorLabel->SetColor(color);
  errorLabel->SetText(text);
}

void UIInputLimitComponent::Describe(Engine::Fields& fields) {
  fields("input", input);
  fields("inputImage", inputImage);
  fields("errorLabel", errorLabel);
  // The names stand in the order of the enum's values, so a new value needs its name at the same
  // place.
  fields(
      "limitType", limitType,
      {"INPUT_TYPE_NONE", "INPUT_TYPE_PLAYER_NAME", "INPUT_TYPE_ALLIANCE_ALIAS", "INPUT_TYPE_ALLIANCE_NAME",
       "INPUT_TYPE_ALLIANCE_RANK_NAME", "INPUT_TYPE_CITY_NAME", "INPUT_TYPE_FAVOURITE_NAME"});
  fields("InputColor", InputColor);
  fields("ErrorColor", ErrorColor);
  fields("InputImageName", InputImageName);
  fields("InputErrorImageName", InputErrorImageName);
}

}  // namespace HotFix_Project
