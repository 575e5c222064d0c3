// A text that a person types. It takes the keys while it is selected, by a touch or by code.
#pragma once

#include "engine/base/Event.h"
#include "engine/kit/Label.h"

namespace Engine {

class InputField : public Component {
 public:
  enum class InputType : int32_t { Standard, Password };
  enum class Validation : int32_t { None, Integer, Float, Alphanumeric };
  enum class OnReturn : int32_t { Submit, NewLine };

  Ref<Label> label;         // shows what was typed, or the hint while there is nothing
  std::string defaultText;  // the hint
  InputType inputType = InputType::Standard;
  Validation validation = Validation::None;
  OnReturn onReturnKey = OnReturn::Submit;
  int32_t characterLimit = 0;  // letters; 0 for none
  Color activeTextColor, inactiveTextColor{1, 1, 1, 0.55f};
  Color caretColor{1, 1, 1, 0.8f}, selectionColor{1, 0.87f, 0.55f, 0.5f};

  // May change a letter that is being added, or refuse it with 0. They run one after the other.
  Event<const std::string& /*text*/, int32_t /*position*/, char32_t& /*added*/> onValidate;
  Event<InputField&> onChange;
  Event<InputField&> onSubmit;
  // The selected one.
  static InputField* Selection();
  // The one whose change or submission is being told, else the selected one.
  static InputField* Current();

  const std::string& Value() const { return value; }
  void SetValue(std::string_view text, bool notify = true);
  bool IsSelected() const { return Selection() == this; }
  void SetSelected(bool selected);
  void Submit();

  void Describe(Fields& fields) override;
  void OnStart() override;
  void OnEnable() override;
  void OnDisable() override;
  void Update() override;

 private:
  void OnPress(Object&, bool pressed);
  void OnTyped(const std::string& typed);
  void OnEditKey(const std::string& key);
  void Insert(std::string_view typed);
  char32_t Validate(const std::string& text, size_t position, char32_t added);
  void UpdateLabel();

  std::string value;
  size_t caret = 0;
  Ref<Widget> caretWidget;
  double selectedAt = 0;
};

}  // namespace Engine
