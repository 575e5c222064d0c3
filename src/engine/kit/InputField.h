// A text that a person types. It takes the keys while it is selected, by a touch or by code.
#pragma once

#include "engine/base/Event.h"
#include "engine/kit/Label.h"

namespace Engine {

class InputField : public Component {
 public:
  enum class Validation : int32_t { None, Integer, Float, Alphanumeric };

  Ref<Label> label;         // shows what was typed, or the hint while there is nothing
  std::string defaultText;  // the hint; SetDefaultText while it shows
  bool isPassword = false;
  bool multiLine = false;  // as many lines as its label has room for; Return begins a new one
  Validation validation = Validation::None;
  int32_t characterLimit = 0;  // UTF-16 units, as the server counts; 0 for none
  Color activeTextColor, inactiveTextColor{1, 1, 1, 0.55f};
  Color caretColor{1, 1, 1, 1};

  // Each may change a letter before it goes in, or refuse it with 0.
  using Validator = Event<const std::string& /*text*/, int32_t /*position*/, char32_t& /*added*/>;
  Validator onValidate;
  Event<InputField&> onChange;
  Event<InputField&> onSubmit;
  static InputField* Selection();  // the selected one
  static InputField* Current();    // the one of which something is being told, else the selected one

  const std::string& Value() const { return value; }
  void SetValue(std::string_view text, bool notify = true);
  void SetDefaultText(std::string_view hint);
  bool IsSelected() const { return Selection() == this; }
  void SetSelected(bool selected);
  void Submit();

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnStart() override;
  void OnDisable() override;
  void Update() override;

 private:
  void OnSelect(Object&, bool selected) { SetSelected(selected); }
  void OnPress(Object&, bool pressed);
  void OnTyped(const std::string& typed);
  void OnEditKey(const std::string& key);
  void Insert(std::string_view typed);
  char32_t Validate(char32_t added);
  void TellChange();
  void UpdateLabel();
  void UpdateCaret();
  void PrintCaret(std::vector<Vertex>& vertices) const;
  size_t StepBack(size_t position) const;
  size_t StepForward(size_t position) const;

  std::string value;
  size_t caret = 0, shownFrom = 0;  // the start of a long text slides out of view
  Ref<Widget> caretWidget;
  double caretMoved = 0;
};

}  // namespace Engine
