#include "ui/dialogs/WaitingPanel.h"

#include "Code/Framework/log/Debug.h"
#include "ui/dialogs/Dialog.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/SteadyTimer.h"

namespace HotFix_Project {

namespace {

// However often it is raised, one request hides it.
class WaitingPanel : public Dialog<PanelID::WaitingPanel, BasePanelShowWindow, WaitingPanelOpenData> {
 public:
  void HidePanel();  // as soon as it may

 protected:
  void OnInit() override;
  void UpdatePanelData() override;
  PanelShowModes GetPanelPopupShowMode() override;

 private:
  SteadyTimer _showHandle;  // while it has to stay
  bool _canHide = false;    // it was asked to go
};

class WaitingProcessor : public DialogProcessor<WaitingPanel, ME_WaitingPopup> {
 protected:
  void OpenOrClosePanel(BaseUIPanel& panel, const ME_OpenCloseUI& event) override;
};

void WaitingPanel::OnInit() {
  ::Frame::Debug::LogError("  init waiting panel  ");  // releases write nothing below errors
  request = std::make_shared<WaitingPanelOpenData>();
}

PanelShowModes WaitingPanel::GetPanelPopupShowMode() {
  PanelShowModes modes{{PanelPopupShowMode::ADD_BLACK_MASK, request->clickMask}};
  if (request->autoHideTime > 0) modes[PanelPopupShowMode::AUTO_HIDE] = request->autoHideTime;
  return modes;
}

void WaitingPanel::UpdatePanelData() {
  _canHide = false;
  _showHandle.Cancel();
  if (request->forceShowTime > 0)
    _showHandle.Call(request->forceShowTime, [this] {
      if (_canHide) Close();
    });
}

void WaitingPanel::HidePanel() {
  _canHide = true;
  if (!_showHandle.IsPending()) Close();
}

void WaitingProcessor::OpenOrClosePanel(BaseUIPanel& panel, const ME_OpenCloseUI& event) {
  if (event.operateType == OpenOrClose::CLOSE) {
    static_cast<WaitingPanel&>(panel).HidePanel();
  } else {
    panel.Open();
  }
}

}  // namespace

ProcessorList WaitingModule::ListProcessors() { return New<WaitingProcessor>(); }

}  // namespace HotFix_Project
