// Asks whether something is worth its price. Prices on buttons do so by themselves (CostButton.h).
#pragma once

#include <functional>

#include "Code/Framework/core/Module.h"
#include "config/RewardKinds.h"
#include "ui/dialogs/ShowDialog.h"

namespace HotFix_Project {

struct CostConfirmPanelOpenData {
  std::string title, content, okBtn;  // as they are given
  GameCurrencyEnum currencyType = GameCurrencyEnum::CURRENCY_GIVE_GOLD;
  int64_t currencyNeedCount = 0, currencyHaveCount = 0;
  bool showIgnoreTips = true;  // the player may say that he doesn't want to be asked again

  // One of them is called, once.
  std::function<void()> OnOkAction, OnCloseAction;
};

struct ME_CostConfirmPopup : ModuleEvent {
  std::shared_ptr<CostConfirmPanelOpenData> openData;
};

// Every question that one can say yes or no to: those of ConfirmPanel.h, and those about a price.
class ConfirmModule : public Module {
  ProcessorList ListProcessors() override;
};

}  // namespace HotFix_Project
