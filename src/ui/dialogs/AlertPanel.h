// Tells something that has to be answered: a title, a text, and an OK and a cancel button, either of which
// may be missing.
#pragma once

#include <functional>

#include "Code/Framework/core/Module.h"
#include "engine/kit/TextPrinter.h"
#include "ui/dialogs/ShowDialog.h"

namespace HotFix_Project {

// Texts show as they are given.
struct AlertPanelOpenData {
  // Which buttons there are. Without any, a tap beside the window closes it.
  enum : int32_t { SHOW_INFO_NONE = 0, SHOW_INFO_OK = 2, SHOW_INFO_CLOSE = 4, SHOW_INFO_ALL = 6 };

  std::string title, content;
  std::string okBtn, cancelBtn;         // no text for OK: the usual one
  std::function<void()> onOk, onClose;  // called before the window goes
  int32_t showMask = SHOW_INFO_ALL;
  bool isDecision = false;  // that only a button makes, not the back key
  Engine::Alignment contentAlignment = Engine::Alignment::Center;
};

struct ME_AlertPopup : ModuleEvent {
  std::shared_ptr<AlertPanelOpenData> openData;
};

class AlertModule : public Module {
  ProcessorList ListProcessors() override;
};

}  // namespace HotFix_Project
