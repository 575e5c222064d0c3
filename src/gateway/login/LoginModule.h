// The login screen. So far it only takes note that somebody wants to see it.
#pragma once

#include "boot/Pending.h"
#include "ui/panel/BaseUIProcessor.h"

namespace HotFix_Project {

class LoginProcessor : public BaseUIProcessor {
 public:
  void OnRegister() override { UIPanelData::Register(PanelID::LoginPanel); }
  std::vector<int32_t> RegisterPanel() override { return {PanelID::LoginPanel}; }
  void PanelOpenOrClose(const ME_OpenCloseUI&) override { LogPending("The login screen"); }
};

class LoginModule : public Module {
  ProcessorList ListProcessors() override { return New<LoginProcessor>(); }
};

}  // namespace HotFix_Project
