// What the older popups may have around them: a mask that takes taps, a dark one, and an end after some time.
// Each is told by the popup's parameter under its own bits.
#pragma once

#include "ui/legacy/PopupManager.h"

namespace Legacy {

struct AddMaskPopupAction : HotFix_Project::AddMaskPanelHandle {
  AddMaskPopupAction(uint32_t popupMode, std::string maskPath)
      : AddMaskPanelHandle(static_cast<int32_t>(popupMode), std::move(maskPath), "PopupMaskAction", false) {}
};

// Goes before its popup does, and leaves a popup alone that says so.
struct AddBlackMaskPopupAction : HotFix_Project::AddMaskPanelHandle {
  AddBlackMaskPopupAction(uint32_t popupMode, std::string maskPath)
      : AddMaskPanelHandle(static_cast<int32_t>(popupMode), std::move(maskPath), "PopupBlackMaskPath", true) {}
  void OnExecuteHideBefore(HotFix_Project::BasePanelShowWindow& view, Parameter&) override {
    if (Engine::Object* mask = view.go ? view.go->FindChild(name) : nullptr) mask->SetActive(false);
  }
  bool Answers(const HotFix_Project::BasePanelShowWindow& view) const override { return view.MaskInteractive; }
};

struct AutoHidePopupAction : HotFix_Project::AutoHidePanelHandle {
  explicit AutoHidePopupAction(uint32_t popupMode) : AutoHidePanelHandle(static_cast<int32_t>(popupMode)) {}
};

}  // namespace Legacy
