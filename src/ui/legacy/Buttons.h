// The older buttons, number pickers and checked inputs: the newer ones under their older names.
#pragma once

#include "engine/base/Global.h"
#include "ui/widgets/UIInputLimit.h"
#include "ui/widgets/UIIntInputComponent.h"
#include "ui/widgets/UITextImageComponent.h"

namespace Legacy {

template <class Button>
class LabelSprite : public Button {
 public:
  Engine::Ref<Engine::SpriteWidget>& bgSprite = this->image;

  const std::string& bgUrl() const { return bgSprite->SpriteName(); }
  const std::string& text() const { return this->label->Text(); }
  void SetText(std::string_view newText) { this->label->SetText(newText); }
  bool interactive() const { return this->Interactive(); }
  bool disableBg() const { return this->ImageDisable(); }
  void SetDisableBg(bool disable) { this->SetImageDisable(disable); }
  // Finds its parts on its object or below it, where the template names none.
  void SetValue() {
    if (!bgSprite) bgSprite = this->object.template GetBelow<Engine::SpriteWidget>(true);
    if (!this->label) this->label = this->object.template GetBelow<Engine::Label>(true);
  }
  void Describe(Engine::Fields& fields) override {
    fields("bgSprite", bgSprite);
    fields("label", this->label);
  }
};
using LabelSpriteComponent = LabelSprite<HotFix_Project::UITextImageComponent>;

class ScaledLabelSpriteComponent : public LabelSprite<HotFix_Project::UITextImageScaleComponent> {
 public:
  bool& withoutScaleTween = disableScale;
  std::string& clickAudioId = clickSoundPath;
  bool mute = false;
  bool& clickEffect = HaveClickEffect;
  Engine::Vector3& pressed = Pressed;
  float& duration = scaleDuration;
  std::string& disableTips = DisableTips;

  ScaledLabelSpriteComponent() { clickEffect = true; }
  // "WhiteMask", "Bright", "TweenColor" and "ClickEffect".
  static Engine::Object* GetCachedHighlightGO(std::string_view type, int32_t layer) {
    return GetHighlightSceneObject(ToNewer(type), layer);
  }
  static void RecycleHightlightGO(std::string_view type, Engine::Object* go) {
    RecycleHightlightSceneObject(ToNewer(type), go);
  }
  void Describe(Engine::Fields& fields) override;
  void OnStart() override;

 private:
  static std::string_view ToNewer(std::string_view type) { return type == "TweenColor" ? "Color" : type; }
};

// A number picker

class IntSliderInputComponent : public HotFix_Project::UIIntInputComponent {
 public:
  bool& setAddBtnInteractiveInternal = AddBtnCanInteractive;
  bool& setSubBtnInteractiveInternal = SubBtnCanInteractive;
  Engine::Event<int32_t>& onValueChange = OnValueChangeAction;

  int32_t value() const { return Value(); }
  bool interactive() const { return Interactive(); }
  void SetVaule(int32_t num, bool refreshInput, bool refreshSlider, bool notify) {
    UpdateVaule(num, refreshInput, refreshSlider, notify);
  }
  void RefreshInput() { UpdateVaule(Value(), true, false, false); }
  void Describe(Engine::Fields& fields) override;
};

// Inputs that say at every letter whether the text is right

class IInputValidator : public HotFix_Project::IUIInputLimit {
 public:
  virtual std::string type() const = 0;
  virtual std::string defaultTip() const { return ""; }  // shown while the text is right
  virtual int32_t minChar() const { return 1; }
  virtual int32_t maxChar() const { return INT_MAX; }
  // What a typed letter becomes; 0 refuses it.
  virtual char32_t OnValidate(const std::string& /*text*/, int32_t /*charIndex*/, char32_t addedChar) const {
    return addedChar;
  }
  virtual bool IsValid(std::string_view str, std::string& error) const = 0;

 private:
  HotFix_Project::UIInputLimitTypeEnum InputType() const final { return {}; }
  std::string DefaultTips() const final { return defaultTip(); }
  int32_t MinCharCount() const final { return minChar(); }
  int32_t MaxCharCount() const final { return maxChar(); }
  std::string IsInputValid(std::string_view text) const final;
};

class DefaultInputValidator : public IInputValidator {
 public:
  std::string type() const override { return "Default"; }
  bool IsValid(std::string_view, std::string&) const override { return true; }
};

using Validators = std::unordered_map<std::string, std::shared_ptr<IInputValidator>>;

class ValidationInput : public HotFix_Project::UIInputLimitComponent {
 public:
  std::string type;                  // of its validator
  bool useValidateCallback = false;  // the validator looks at each letter, too
  std::string &correctSpriteName = InputImageName, &wrongSpriteName = InputErrorImageName;
  Engine::Color &correctColor = InputColor, &errorColor = ErrorColor;
  Engine::Event<const std::string& /*str*/, bool /*ok*/, const std::string& /*error*/> onValidResult;
  Engine::Event<> onSubmit;

  ValidationInput();
  // The one of its type, else one that lets everything pass, and an error line.
  IInputValidator& validator() const;
  void ChangeValidator(const std::string& newType);  // throws std::out_of_range for an unknown one
  void Reset() { InputReset(); }
  void SetError(const std::string& error) { UpdateInputErrorInfo(error); }

  void Describe(Engine::Fields& fields) override;
  void OnStart() override;
  void OnDestroy() override;

 protected:
  virtual Validators& All() const = 0;

 private:
  static constexpr int32_t unlimited = 100000;
  HotFix_Project::IUIInputLimit* InputLimit() const override { return &validator(); }
  void OnLetter(const std::string& text, int32_t charIndex, char32_t& added) {
    added = validator().OnValidate(text, charIndex, added);
  }
  mutable std::shared_ptr<IInputValidator> known;
};

// Each kind of input has validators of its own.
template <int kind>
class ValidationInputOf : public ValidationInput {
 public:
  static void RegisterValidator(std::shared_ptr<IInputValidator> validator) {
    const std::string type = validator->type();
    (*validators)[type] = std::move(validator);
  }

 private:
  Validators& All() const override { return *validators; }
  static constinit inline Engine::Global<Validators> validators;
};
using ValidationInputComponent = ValidationInputOf<0>;
using ValidationMonsterInputComponent = ValidationInputOf<1>;

}  // namespace Legacy
