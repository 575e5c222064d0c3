// Asks the player to confirm something, and tells whoever asked how the dialog was closed once it is gone:
//
//   ShowDialog<ME_ConfirmPopup>({.title = title, .okBtn = "public001", .OnOkAction = {this, &Land::GiveUp}});
#pragma once

#include <any>

#include "Code/Framework/core/Module.h"
#include "ui/dialogs/ShowDialog.h"

namespace HotFix_Project {

struct ConfirmPanelOpenData {
  // Which buttons there are; the return button is the cross in the corner.
  enum : int32_t {
    SHOW_INFO_NONE = 0,
    SHOW_INFO_OK = 2,
    SHOW_INFO_CLOSE = 4,
    SHOW_INFO_RETURN = 8,
    SHOW_INFO_DEFAULT = SHOW_INFO_OK | SHOW_INFO_RETURN,
    SHOW_INFO_ALL = 14
  };
  // How the dialog was closed. A tap beside it counts as the cross.
  enum : int32_t { CLOSED_BY_NOTHING = 0, CLOSED_BY_OK = 2, CLOSED_BY_RETURN = 4, CLOSED_BY_CANCEL = 8 };

  std::string title, content;   // as they are given
  std::string okBtn, cacelBtn;  // keys of texts
  int32_t showInfo = SHOW_INFO_DEFAULT;
  bool isDangerous = false;  // what OK does can't be undone: the button is red
  std::any data;             // for the two that are called

  // Each is called once, OnOkAction first and for OK alone.
  Engine::Callback<const std::any&> OnOkAction;
  Engine::Callback<int32_t, const std::any&> OnCloseAction;
};

struct ME_ConfirmPopup : ModuleEvent {
  std::shared_ptr<ConfirmPanelOpenData> openData;
};

std::unique_ptr<Processor> MakeConfirm();

}  // namespace HotFix_Project
