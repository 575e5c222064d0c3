/*
 * Binds the older buttons' and inputs' settings to the names templates use, and runs the checked
 * inputs. A ValidationInput looks up its validator by its type the first time one is needed and
 * keeps it; the newer base class gets it through InputLimit, and OnLetter asks the same one about
 * single letters. IsInputValid turns a validator's yes or no into the text form, where an empty
 * text means valid.
 */
#include "ui/legacy/Buttons.h"

#include "engine/base/Log.h"
#include "engine/scene/Fields.h"

namespace Legacy {

void ScaledLabelSpriteComponent::Describe(Engine::Fields& fields) {
  LabelSprite::Describe(fields);
  fields("withoutScaleTween", disableScale);
  fields("clickAudioId", clickSoundPath);
  fields("mute", mute);
  fields("tweenTarget", tweenTarget);
  fields("highlightType", highlightType, {"None", "WhiteMask", "Bright", "TweenColor"},
         HighlightTypeEnum::None);
  fields("clickEffect", HaveClickEffect);
  fields("pressed", Pressed);
  fields("duration", scaleDuration);
  fields("disableTips", DisableTips);
}

// The sprite has to be there before the base class starts, so one is added when none is found.
// Muting works by emptying the sound's path, also ahead of the base's start.
void ScaledLabelSpriteComponent::OnStart() {
  if (!bgSprite) bgSprite = object.GetBelow<Engine::SpriteWidget>(true);
  if (!bgSprite) bgSprite = &object.Add<Engine::SpriteWidget>();
  if (mute) clickSoundPath.clear();
  UITextImageScaleComponent::OnStart();
}

// The base's Describe isn't called, so just the keys listed here are bound.
void IntSliderInputComponent::Describe(Engine::Fields& fields) {
  fields("slider", slider);
  fields("numInput", numInput);
  fields("maxLabel", maxLabel);
  fields("subButton", subBtn);
  fields("addButton", addBtn);
  fields("setAddBtnInteractiveInternal", AddBtnCanInteractive);
  fields("setSubBtnInteractiveInternal", SubBtnCanInteractive);
}

std::string IInputValidator::IsInputValid(std::string_view text) const {
  std::string error;
  if (IsValid(text, error)) return "";
  return error.empty() ? " " : error;  // a fault without a text is one all the same
}

// Passes the base's two actions on to the events. The lambdas hold this, so they are good only
// while the input stays at its address.
ValidationInput::ValidationInput() {
  OnInputValidDoneAction = [this](const std::string& text, bool isValid, const std::string& error) {
    onValidResult(text, isValid, error);
  };
  OnInputSubmitAction = [this] { onSubmit(); };
}

IInputValidator& ValidationInput::validator() const {
  if (known) return *known;
  auto found = All().find(type);
  if (found == All().end()) {
    Engine::LogError("Don't have validator of type: " + type);
    known = std::make_shared<DefaultInputValidator>();
  } else {
    known = found->second;
  }
  return *known;
}

// The lookup comes first because it may throw; the former validator and type then stay as they
// were.
void ValidationInput::ChangeValidator(const std::string& newType) {
  known = All().at(newType);
  type = newType;
  TakeLimit(unlimited);
}

// The flag is read once, here, so setting it later doesn't bring in the check of single letters.
void ValidationInput::OnStart() {
  UIInputLimitComponent::OnStart();
  if (!input) return;
  TakeLimit(unlimited);
  if (useValidateCallback) input->onValidate.Add({this, &ValidationInput::OnLetter});
}

void ValidationInput::OnDestroy() {
  if (input) input->onValidate.Remove({this, &ValidationInput::OnLetter});
  UIInputLimitComponent::OnDestroy();
}

void ValidationInput::Describe(Engine::Fields& fields) {
  fields("input", input);
  fields("correctSprite", inputImage);
  fields("errorLabel", errorLabel);
  fields("type", type);
  fields("useValidateCallback", useValidateCallback);
  fields("correctSpriteName", InputImageName);
  fields("wrongSpriteName", InputErrorImageName);
  fields("correctColor", InputColor);
  fields("errorColor", ErrorColor);
}

}  // namespace Legacy
