// What the older popups may have around them: a mask that takes taps, a dark one, and an end after some time.
// Each is told by the popup's parameter under its own bits.
#pragma once

#include "ui/legacy/PopupManager.h"

namespace Legacy {

// An action of one's own. It serves the popups whose mode has one of its bits.
class BasePopupAction : public HotFix_Project::BasePanelPopupHandle {
 public:
  explicit BasePopupAction(uint32_t popupMode) : BasePanelPopupHandle(static_cast<int32_t>(popupMode)) {}

 protected:
  virtual void ExecuteBeforeShow(IPopupView&, PopupParam&) {}
  virtual void ExecuteAfterShow(IPopupView&, PopupParam&) {}
  virtual void ExecuteBeforeHide(IPopupView&, PopupParam&) {}
  virtual void ExecuteAfterHide(IPopupView&, PopupParam&) {}
  virtual void Refresh(IPopupView&, PopupParam&) {}

 private:
  using Window = HotFix_Project::BasePanelShowWindow;
  static IPopupView& Of(Window& window) { return static_cast<IPopupView&>(window); }
  void OnExecuteShowBefore(Window& view, Parameter& param) override { ExecuteBeforeShow(Of(view), param); }
  void OnExecuteShowAfter(Window& view, Parameter& param) override { ExecuteAfterShow(Of(view), param); }
  void OnExecuteHideBefore(Window& view, Parameter& param) override { ExecuteBeforeHide(Of(view), param); }
  void OnExecuteHideAfter(Window& view, Parameter& param) override { ExecuteAfterHide(Of(view), param); }
  void Update(Window& view, Parameter& param) override { Refresh(Of(view), param); }
};

struct AddMaskPopupAction : HotFix_Project::AddMaskPanelHandle {
  AddMaskPopupAction(uint32_t popupMode, std::string maskPath)
      : AddMaskPanelHandle(static_cast<int32_t>(popupMode), std::move(maskPath), "PopupMaskAction", false) {}
};

// Goes before its popup does, and leaves a popup alone that says so.
struct AddBlackMaskPopupAction : HotFix_Project::AddMaskPanelHandle {
  AddBlackMaskPopupAction(uint32_t popupMode, std::string maskPath)
      : AddMaskPanelHandle(static_cast<int32_t>(popupMode), std::move(maskPath), "PopupBlackMaskPath", true) {
  }
  void OnExecuteHideBefore(HotFix_Project::BasePanelShowWindow& view, Parameter&) override {
    if (Engine::Object* mask = view.go ? view.go->FindChild(name) : nullptr) mask->SetActive(false);
  }
  bool Answers(const HotFix_Project::BasePanelShowWindow& view) const override {
    return view.MaskInteractive;
  }
};

struct AutoHidePopupAction : HotFix_Project::AutoHidePanelHandle {
  explicit AutoHidePopupAction(uint32_t popupMode) : AutoHidePanelHandle(static_cast<int32_t>(popupMode)) {}
};

}  // namespace Legacy
