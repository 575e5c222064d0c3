/*
 * Asks whether a price is to be paid and reports the answer through the callbacks of
 * CostConfirmPanelOpenData. UpdatePanelData copies the request into the labels and into okCostBtn,
 * and the later steps read currency and amounts back from that button. Its OnClickAction leads the
 * tap to OnClickOKBtn instead of raising a second question.
 */
#include "features/bag/CostConfirmPanel.h"

#include "engine/kit/Controls.h"
#include "features/bag/CostButton.h"
#include "features/bag/PanelID.h"
#include "ui/dialogs/ConfirmPanel.h"
#include "ui/dialogs/Dialog.h"
#include "ui/text/SetTexts.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

struct CostConfirmParts {
  Ref<Object> okButton;       // a CostButton
  Ref<SpriteWidget> picture;  // of what is paid with
  Ref<Label> titleLabel, contentLabel, ignoreTips;
  Ref<Toggle> ignoreToggle;
};

class CostConfirmPanel
    : public Dialog<PanelID::CostConfirmPanel, WindowOf<CostConfirmParts>, CostConfirmPanelOpenData> {
  static constexpr int32_t MAX_DEPTH = 999999;

  void InitLanguage() override {
    SetTexts({{window->ignoreTips, "public1469"}});
    okCostBtn.InitShow(window->okButton);
    okCostBtn.OnClickAction = [this] { OnClickOKBtn(); };
  }
  void AddEvent() override {
    OnEvent(window->ignoreToggle, &Toggle::onChange, &CostConfirmPanel::OnIgnoreToggleChanged);
  }
  void UpdatePanelData() override {
    if (!request) return;
    window->UIRootPanel()->SetDepth(MAX_DEPTH);
    window->titleLabel->SetText(request->title);
    window->contentLabel->SetText(request->content);
    window->picture->SetSpriteName(request->currencyType == GameCurrencyEnum::CURRENCY_GIVE_GOLD ? "diamond"
                                                                                                 : "gold");
    // Both must agree: the request offers the choice, and the currency is CURRENCY_GIVE_GOLD. For
    // other currencies the toggle stays hidden.
    const bool mayIgnore =
        request->showIgnoreTips && request->currencyType == GameCurrencyEnum::CURRENCY_GIVE_GOLD;
    window->ignoreToggle->object.SetActive(mayIgnore);
    window->ignoreToggle->SetValue(
        CostButtonIgnoreConfirmSetting::GetIgnoreConfirmSetting(request->currencyType), false);
    okCostBtn.CurrencyType = request->currencyType;
    okCostBtn.SetDescText(request->okBtn);
    okCostBtn.UpdateWindow(request->currencyHaveCount, request->currencyNeedCount);
  }

  void OnIgnoreToggleChanged(Toggle& toggle) {
    CostButtonIgnoreConfirmSetting::UpdateIgnoreConfirmSetting(okCostBtn.CurrencyType, toggle.Value());
  }
  void OnClickOKBtn() {
    // Exactly the price is enough: 50 of 50 is answered with OnOkAction, 49 of 50 is told as a
    // shortage.
    if (okCostBtn.CurrencyHave() >= okCostBtn.CurrencyCount()) {
      Answer(&CostConfirmPanelOpenData::OnOkAction);
    } else {
      BuyUtils::TellShortage(okCostBtn.CurrencyType);
    }
    HidePanel();
  }
  void OnClickReturnBtnOrMaskAction() override {
    Answer(&CostConfirmPanelOpenData::OnCloseAction);
    HidePanel();
  }
  // The second tap of two finds nothing to do.
  void Answer(std::function<void()> CostConfirmPanelOpenData::* action) {
    if (!request) return;
    // The chosen callback is taken out and both fields are emptied before it runs, so a callback
    // that leads back here can't be run twice. An answer of either kind also drops the other one.
    // Nothing reads the request after the call.
    auto answer = std::exchange((*request).*action, {});
    request->OnOkAction = request->OnCloseAction = {};
    if (answer) answer();
  }

  CostButton okCostBtn;
};

}  // namespace

ProcessorList ConfirmModule::ListProcessors() {
  return New(MakeConfirm(), std::unique_ptr<Processor>(
                                std::make_unique<DialogProcessor<CostConfirmPanel, ME_CostConfirmPopup>>()));
}

}  // namespace HotFix_Project
