// What players may type where they name something: a rule for each kind of name, and the component that holds
// an input field to it.
//
//   UIInputLimitTypeManager::RegisterInputLimitType(std::make_shared<UIInputPlayerNameLimitComponent>());
#pragma once

#include <climits>
#include <memory>
#include <string>
#include <string_view>

#include "Code/Framework/core/Names.h"
#include "engine/kit/InputField.h"
#include "engine/kit/SpriteWidget.h"

namespace HotFix_Project {

enum class UIInputLimitTypeEnum : int32_t {
  INPUT_TYPE_NONE,
  INPUT_TYPE_PLAYER_NAME,
  INPUT_TYPE_ALLIANCE_ALIAS,
  INPUT_TYPE_ALLIANCE_NAME,
  INPUT_TYPE_ALLIANCE_RANK_NAME,
  INPUT_TYPE_CITY_NAME,
  INPUT_TYPE_FAVOURITE_NAME
};

class IUIInputLimit {
 public:
  virtual ~IUIInputLimit() = default;
  virtual UIInputLimitTypeEnum InputType() const = 0;
  virtual std::string DefaultTips() const = 0;  // shown while the text is right
  // Letters beyond ASCII count as two.
  virtual int32_t MinCharCount() const = 0;
  virtual int32_t MaxCharCount() const = 0;
  virtual std::string IsInputValid(std::string_view text) const = 0;  // what is wrong, or empty
};

// A rule that first looks at the length.
class BaseUIInputLimitComponent : public IUIInputLimit {
 public:
  int32_t MinCharCount() const override { return 1; }
  int32_t MaxCharCount() const override { return INT_MAX; }
  std::string IsInputValid(std::string_view text) const override;

 protected:
  virtual std::string CheckInputValid(std::string_view text) const = 0;  // of a text that is long enough
};

class UIInputPlayerNameLimitComponent : public BaseUIInputLimitComponent {
 public:
  UIInputLimitTypeEnum InputType() const override { return UIInputLimitTypeEnum::INPUT_TYPE_PLAYER_NAME; }
  std::string DefaultTips() const override;
  int32_t MinCharCount() const override { return 5; }
  int32_t MaxCharCount() const override { return 12; }

 protected:
  std::string CheckInputValid(std::string_view text) const override;
};

struct UIInputLimitTypeManager {
  static void RegisterInputLimitType(std::shared_ptr<IUIInputLimit> rule);  // in place of an earlier one
  static std::shared_ptr<IUIInputLimit> GetUIInputLimit(UIInputLimitTypeEnum type);
};

struct UIInputConst {
  static constexpr const char *INPUT_IMAGE_NAME = "gou001", *INPUT_ERROR_IMAGE_NAME = "cha001";
};

// Says beside the field, at every letter, whether the text is right. A kind of name without a rule may be
// anything.
class UIInputLimitComponent : public Engine::Component {
 public:
  Engine::Ref<Engine::InputField> input;
  Engine::Ref<Engine::SpriteWidget> inputImage;  // a tick or a cross
  Engine::Ref<Engine::Label> errorLabel;         // a tip, or what is wrong
  Engine::Callback<const std::string& /*text*/, bool /*valid*/, const std::string& /*error*/>
      OnInputValidDoneAction;
  Engine::Callback<> OnInputSubmitAction;
  Engine::Color InputColor{0.5f, 0.5f, 0.5f}, ErrorColor{1, 0, 0};
  std::string InputImageName = UIInputConst::INPUT_IMAGE_NAME;
  std::string InputErrorImageName = UIInputConst::INPUT_ERROR_IMAGE_NAME;

  std::string Value() const { return input ? input->Value() : ""; }
  void SetValue(std::string_view text);
  void SetDefaultText(std::string_view hint);
  virtual IUIInputLimit* InputLimit() const;
  void ChangeInputLimit(UIInputLimitTypeEnum type);
  std::string IsInputValid() const;  // what is wrong, or empty
  void InputReset();
  void UpdateInputErrorInfo(const std::string& error);  // of whoever else finds one, such as the server

  void Describe(Engine::Fields& fields) override;
  void OnStart() override;
  void OnDestroy() override;

 protected:
  // The field takes as many letters as the rule does. So many are no limit.
  void TakeLimit(int32_t unlimited = 10000);

 private:
  void OnInputChange(Engine::InputField& field);
  void OnInputSubmit(Engine::InputField&) { OnInputSubmitAction(); }
  void Show(const std::string& sprite, const std::string& text, Engine::Color color);

  UIInputLimitTypeEnum limitType = UIInputLimitTypeEnum::INPUT_TYPE_NONE;
  mutable std::shared_ptr<IUIInputLimit> limit;
};

}  // namespace HotFix_Project
