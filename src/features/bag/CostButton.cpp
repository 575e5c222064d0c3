/*
 * Shows a price on a button and leads a click to the purchase. UpdateWindow stores what the player
 * has and needs, and OnClickBtn runs the button's own action or the default one. That default
 * reports a shortage, confirms at once or asks first, and it uses the last stored amounts, so
 * UpdateWindow must run whenever price or balance changes.
 */
#include "features/bag/CostButton.h"

#include <set>

#include "Code/Framework/texts/Localization.h"
#include "config/ResourceUtils.h"
#include "engine/base/Global.h"
#include "engine/input/Picker.h"
#include "features/bag/CostConfirmPanel.h"
#include "features/resources/CurrencyUtils.h"
#include "ui/dialogs/ConfirmPanel.h"
#include "ui/dialogs/NoticeGameData.h"

namespace HotFix_Project {

namespace {
// The currencies spent without asking, shared by all cost buttons and held in memory only.
constinit Engine::Global<std::set<GameCurrencyEnum>> spentUnasked;
}  // namespace

void CostButton::InitShow(Engine::Object* object) {
  // Without this a repeated call with the same object would add a second click handler, and one
  // touch would act twice.
  if (go == object) return;
  WindowOf::InitShow(object);
  if (innerButton)
    Engine::TouchEvents::Of(innerButton->object).Click.Add([this](Engine::Object&) { OnClickBtn(); });
}

std::string CostButton::CurrencyCountStr() const {
  // A free thing shows no price, unless the button is told to show "0".
  if (need == 0) return ForceShowCurrencyCount ? "0" : "";
  return CurrencyType == GameCurrencyEnum::CURRENCY_GIVE_GOLD ? CurrencyUtils::GetDiamondString(need)
                                                              : ResourceUtils::GetResourceShowStr(need);
}

void CostButton::UpdateWindow(int64_t newHave, int64_t newNeed) {
  have = newHave;
  need = newNeed;
  const bool isShown = need > 0 || ForceShowCurrencyCount;
  if (currencyLabel) {
    currencyLabel->object.SetActive(isShown);
    currencyLabel->SetText(CurrencyCountStr());
    // Equal amounts are enough: only having less than needed turns the price to the bad tone.
    currencyLabel->SetTone(have < need ? Engine::Tone::Bad : Engine::Tone::Usual);
  }
  if (currencyIcon) {
    currencyIcon->object.SetActive(isShown);
    currencyIcon->SetSpriteName(CurrencyUtils::GetCurrencyIcon(CurrencyType));
  }
}

std::string CostButton::DescText() const { return innerButton->label ? innerButton->label->Text() : ""; }
void CostButton::SetDescText(std::string_view text) const {
  if (innerButton->label) innerButton->label->SetText(text);
}

void CostButton::OnClickBtn() const {
  // An own action replaces the default entirely. It may still call CostButtonDefaultBehaviour
  // itself, as the bag panel does after setting OnConfirmAction.
  if (OnClickAction) return OnClickAction();
  BuyUtils::CostButtonDefaultBehaviour(*this);
}

void BuyUtils::CostButtonDefaultBehaviour(const CostButton& button) {
  const GameCurrencyEnum currency = button.CurrencyType;
  // Comes before the waiver below, so a shortage is told even when questions are switched off for
  // this currency.
  if (button.CurrencyHave() < button.CurrencyCount()) return TellShortage(currency);
  // Nothing to pay means nothing to ask: having 0 and needing 0 passes the check above and
  // confirms at once.
  if (button.CurrencyCount() == 0 || CostButtonIgnoreConfirmSetting::GetIgnoreConfirmSetting(currency)) {
    if (button.OnConfirmAction) button.OnConfirmAction();
    return;
  }
  const std::string ok = LocalizationManager::GetContent("public001");
  // The question gets the amounts as they are now, and the confirm action runs only through its
  // OK.
  ShowDialog<ME_CostConfirmPopup>(
      {.title = button.ConfirmTitleText.empty() ? ok : button.ConfirmTitleText,
       .content = LocalizationManager::GetContent("public436", button.CurrencyCountStr(),
                                                  CurrencyUtils::GetCurrencyShowName(currency)),
       .okBtn = ok,
       .currencyType = currency,
       .currencyNeedCount = button.CurrencyCount(),
       .currencyHaveCount = button.CurrencyHave(),
       .OnOkAction = button.OnConfirmAction});
}

void BuyUtils::TellShortage(GameCurrencyEnum currency) {
  // Other currencies get a short notice with their own text; only CURRENCY_GIVE_GOLD opens a
  // dialog.
  if (currency != GameCurrencyEnum::CURRENCY_GIVE_GOLD)
    return NoticeUtils::ShowErrorNotice(CurrencyUtils::GetShortageText(currency));
  ShowDialog<ME_ConfirmPopup>({.title = LocalizationManager::GetContent("public308"),
                               .content = LocalizationManager::GetContent("keychat042"),
                               .okBtn = "public933"});
}
void BuyUtils::TellNoRecharge() { NoticeUtils::Tell("充值功能未开放！！！"); }

bool CostButtonIgnoreConfirmSetting::GetIgnoreConfirmSetting(GameCurrencyEnum type) {
  return spentUnasked->contains(type);
}
void CostButtonIgnoreConfirmSetting::UpdateIgnoreConfirmSetting(GameCurrencyEnum type, bool ignore) {
  // No currency is no choice to remember, so it never enters the set.
  if (type == GameCurrencyEnum::CURRENCY_NONE) return;
  if (ignore) {
    spentUnasked->insert(type);
  } else {
    spentUnasked->erase(type);
  }
}

}  // namespace HotFix_Project
