// What dialogs are made of: a panel that an event of its own raises (ShowDialog.h). There is one of each
// kind: while it shows, the next event puts other contents in it.
#pragma once

#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelManager.h"

namespace HotFix_Project {

template <int32_t panelId, class Window, class Data>
class Dialog : public UIPanel<panelId, Window> {
 public:
  void Raise(std::shared_ptr<Data> data) {
    if (data) request = std::move(data);
    // One that is going, or has been taken away, comes back.
    if (this->isVisiable && this->window && PanelManager::Instance().HasPanelPopup(*this->window, false)) {
      this->UpdatePanelData();
    } else {
      this->Open();
    }
  }

 protected:
  std::shared_ptr<Data> request;  // what it shows; none until it was raised

  void OnLoggedInAgain() override {}  // it asks what it has asked
  // It covers a screen that is still there: leaving it leads nowhere else.
  void OnClickReturnBtnOrMaskAction() override { this->HidePanel(); }
};

// The dialog may be opened and closed by its id as well. Then it shows what it was given last.
template <class Panel, class Event>
class DialogProcessor : public UIProcessor<Panel> {
 public:
  ListeningTable ListenModuleEvents() override { return {{this, &DialogProcessor::Raise}}; }

 protected:
  void OpenOrClosePanel(BaseUIPanel& panel, const ME_OpenCloseUI& event) override {
    if (event.operateType == OpenOrClose::CLOSE) {
      panel.Close();
    } else {
      panel.Open();
    }
  }

 private:
  void Raise(const Event& event) { this->template Get<Panel>().Raise(event.openData); }
};

}  // namespace HotFix_Project
