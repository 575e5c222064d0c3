// Chooses a number between two bounds: by a slider, by typing it, or one by one. Any of its parts may be
// missing. Set the bounds first, then the value.
#pragma once

#include <optional>

#include "Code/Framework/core/Names.h"
#include "engine/kit/Controls.h"
#include "engine/kit/InputField.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

class UIIntInputComponent : public Engine::Component {
 public:
  Engine::Ref<Engine::Slider> slider;
  Engine::Ref<Engine::InputField> numInput;
  Engine::Ref<Engine::Label> maxLabel;
  Engine::Ref<UITextImageScaleComponent> subBtn, addBtn;
  bool AddBtnCanInteractive = true, SubBtnCanInteractive = true;  // a button goes off at its bound
  Engine::Event<int32_t> OnValueChangeAction;

  int32_t Value() const { return nowNum; }
  // The value stays until it is set again. A maximum of nothing shows red.
  void SetMinNum(int32_t min) { minNum = min; }
  void SetMaxNum(int32_t max, std::optional<Engine::Color> color = {});  // none: the label's own
  void UpdateVaule(int32_t value, bool refreshInput = true, bool refreshSlider = true, bool notify = true);

  bool Interactive() const { return interactive; }
  void SetInteractive(bool interactive);

  void Describe(Engine::Fields& fields) override;
  void OnStart() override;

 private:
  void OnClickSubBtn(Engine::Object&);
  void OnClickAddBtn(Engine::Object&);
  void OnSliderChange(Engine::ProgressBar& bar);
  void OnInputSubmit(Engine::InputField&) { TakeTyped(); }
  void OnInputSelect(Engine::Object&, bool selected);
  void TakeTyped();
  void UpdateButtons();

  std::optional<Engine::Color> maxColor;  // the label's own
  int32_t nowNum = 0, minNum = 0, maxNum = 0;
  bool interactive = true;
};

}  // namespace HotFix_Project
