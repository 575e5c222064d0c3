#include "ui/dialogs/WaitingPanel.h"

#include "Code/Framework/log/Debug.h"

namespace HotFix_Project {

void WaitingPanel::OnInit() {
  ::Frame::Debug::LogError("  init waiting panel  ");  // releases write nothing below errors
  request = std::make_shared<WaitingPanelOpenData>();
}

PanelShowModes WaitingPanel::GetPanelPopupShowMode() {
  PanelShowModes modes{{PanelPopupShowMode::ADD_BLACK_MASK, request->clickMask}};
  if (request->autoHideTime > 0) modes[PanelPopupShowMode::AUTO_HIDE] = request->autoHideTime;
  return modes;
}

bool WaitingPanel::UpdatePanelData() {
  _canHide = false;
  _showHandle.Cancel();
  if (request->forceShowTime > 0)
    _showHandle.Call(request->forceShowTime, [this] {
      if (_canHide) Close();
    });
  return true;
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

}  // namespace HotFix_Project
