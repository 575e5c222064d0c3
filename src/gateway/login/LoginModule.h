// The login screen. So far it only takes note that somebody wants to see it.
#pragma once

#include "boot/Pending.h"
#include "ui/panel/BaseUIProcessor.h"

namespace HotFix_Project {

class LoginPanel : public BaseUIPanel {
 public:
  static constexpr int32_t id = PanelID::LoginPanel;

  bool Open() override {
    LogPending("The login screen");
    return false;
  }

 protected:
  std::shared_ptr<BasePanelShowWindow> CreatePanelShowWindow() override { return nullptr; }
};

class LoginProcessor : public UIProcessor<LoginPanel> {};

class LoginModule : public Module {
  ProcessorList ListProcessors() override { return New<LoginProcessor>(); }
};

}  // namespace HotFix_Project
