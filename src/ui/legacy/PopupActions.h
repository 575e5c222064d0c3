// What the older popups may have around them: a mask that takes taps, a dark one, and an end after some time.
// Each is told by the popup's parameter under its own bits.
#pragma once

#include "ui/legacy/PopupManager.h"

namespace Legacy {

// A popup as an action sees it: with what it was given when it was added, and what the action keeps for it
// while it is there. Each action reads and writes under its own bits.
struct PopupParam {
  IPopupView& popupView;
  HotFix_Project::PanelPopupEffectParameter& entry;
  std::map<uint32_t, std::any>& kept;

  const std::any& GetExternalParam(uint32_t key) const {
    return entry.GetParameter(static_cast<int32_t>(key));
  }
  void SetExternalParam(uint32_t key, std::any param) {
    entry.parameters[static_cast<int32_t>(key)] = std::move(param);
  }
  std::any GetInternalParam(uint32_t key) const { return kept.contains(key) ? kept.at(key) : std::any(); }
  void SetInternalParamMap(uint32_t key, std::any val) { kept[key] = std::move(val); }
};

// An action of one's own. It serves the popups whose mode has one of its bits.
class BasePopupAction : public HotFix_Project::BasePanelPopupHandle {
 public:
  IPopupManagerDelegate* popupManagerDelegate = nullptr;  // whose action it is

  explicit BasePopupAction(uint32_t popupMode) : BasePanelPopupHandle(static_cast<int32_t>(popupMode)) {}
  uint32_t mode() const { return static_cast<uint32_t>(PanelShowMode); }

 protected:
  virtual void ExecuteBeforeShow(Engine::Object* /*popupRoot*/, IPopupView&, PopupParam&) {}
  virtual void ExecuteAfterShow(Engine::Object*, IPopupView&, PopupParam&) {}
  virtual void ExecuteBeforeHide(Engine::Object*, IPopupView&, PopupParam&) {}
  virtual void ExecuteAfterHide(Engine::Object*, IPopupView&, PopupParam&) {}
  virtual void Refresh(IPopupView&, PopupParam&) {}

 private:
  using Window = HotFix_Project::BasePanelShowWindow;
  using Hook = void (BasePopupAction::*)(Engine::Object*, IPopupView&, PopupParam&);
  void Call(Hook hook, Window& window, Parameter& entry) {
    auto& view = static_cast<IPopupView&>(window);
    PopupParam param{view, entry, kept[view.popupId()]};
    popupManagerDelegate = DefaultPopupManagerImplement::Of(entry.stack);
    (this->*hook)(entry.uiParentTran, view, param);
  }
  void CallRefresh(Engine::Object*, IPopupView& view, PopupParam& param) { Refresh(view, param); }
  void OnExecuteShowBefore(Window& view, Parameter& entry) override {
    Call(&BasePopupAction::ExecuteBeforeShow, view, entry);
  }
  void OnExecuteShowAfter(Window& view, Parameter& entry) override {
    Call(&BasePopupAction::ExecuteAfterShow, view, entry);
  }
  void OnExecuteHideBefore(Window& view, Parameter& entry) override {
    Call(&BasePopupAction::ExecuteBeforeHide, view, entry);
  }
  void OnExecuteHideAfter(Window& view, Parameter& entry) override {
    Call(&BasePopupAction::ExecuteAfterHide, view, entry);
    kept.erase(static_cast<IPopupView&>(view).popupId());
  }
  void Update(Window& view, Parameter& entry) override { Call(&BasePopupAction::CallRefresh, view, entry); }

  std::map<int32_t, std::map<uint32_t, std::any>> kept;  // by the popup's id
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
