// Covers the screen while something is under way. It may have to stay for a while, so that a quick answer
// doesn't make it flash, and may go by itself.
#pragma once

#include "ui/dialogs/Dialog.h"
#include "ui/panel/SteadyTimer.h"

namespace HotFix_Project {

struct WaitingPanelOpenData {
  float forceShowTime = 0;  // seconds that it stays at least
  float autoHideTime = 0;   // seconds after which it goes; 0: never
  bool clickMask = false;   // a tap closes it
};

struct ME_WaitingPopup : ModuleEvent {
  std::shared_ptr<WaitingPanelOpenData> openData;
};

class WaitingWindow : public PanelWindow<WaitingWindow> {
 public:
  static constexpr std::span<const Engine::Binding> bindings{};
};

// However often it is raised, one request hides it.
class WaitingPanel : public Dialog<PanelID::WaitingPanel, WaitingWindow, WaitingPanelOpenData> {
 public:
  void HidePanel();  // as soon as it may

 protected:
  void OnInit() override;
  bool UpdatePanelData() override;
  PanelShowModes GetPanelPopupShowMode() override;

 private:
  SteadyTimer _showHandle;  // while it has to stay
  bool _canHide = false;    // it was asked to go
};

class WaitingProcessor : public DialogProcessor<WaitingPanel, ME_WaitingPopup> {
 protected:
  void OpenOrClosePanel(BaseUIPanel& panel, const ME_OpenCloseUI& event) override;
};

class WaitingModule : public Module {
  ProcessorList ListProcessors() override { return New<WaitingProcessor>(); }
};

}  // namespace HotFix_Project
