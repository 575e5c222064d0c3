#include "features/bag/CostButton.h"

#include <algorithm>
#include <set>

#include "Code/Framework/texts/Localization.h"
#include "config/ItemTables.h"
#include "config/ResourceUtils.h"
#include "engine/base/Global.h"
#include "engine/input/Picker.h"
#include "features/bag/CostConfirmPanel.h"
#include "features/resources/CurrencyGameData.h"
#include "features/resources/CurrencyUtils.h"
#include "model/GameData.h"
#include "ui/dialogs/ConfirmPanel.h"
#include "ui/dialogs/NoticeGameData.h"

namespace HotFix_Project {

namespace {
constinit Engine::Global<std::set<GameCurrencyEnum>> spentUnasked;

std::string TextOf(GameCurrencyEnum currency, int64_t amount) {
  return currency == GameCurrencyEnum::CURRENCY_GIVE_GOLD ? CurrencyUtils::GetDiamondString(amount)
                                                          : ResourceUtils::GetResourceShowStr(amount);
}
}  // namespace

void CostButton::InitShow(Engine::Object* object) {
  if (go == object) return;
  WindowOf::InitShow(object);
  if (innerButton)
    Engine::TouchEvents::Of(innerButton->object).Click.Add([this](Engine::Object&) { OnClickBtn(); });
}

std::string CostButton::CurrencyCountStr() const {
  if (need == 0) return ForceShowCurrencyCount ? "0" : "";
  return TextOf(CurrencyType, need);
}

void CostButton::UpdateWindow(int64_t newHave, int64_t newNeed) {
  have = newHave;
  need = newNeed;
  const bool isShown = need > 0 || ForceShowCurrencyCount;
  if (currencyLabel) {
    currencyLabel->object.SetActive(isShown);
    currencyLabel->SetText(CurrencyCountStr());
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
  if (OnClickAction) return OnClickAction();
  if (need > 0) return BuyUtils::CostButtonDefaultBehaviour(*this);
  if (OnConfirmAction) OnConfirmAction();
}

void BuyUtils::CostButtonDefaultBehaviour(const CostButton& button) {
  AskForPrice({.title = button.ConfirmTitleText.empty() ? button.DescText() : button.ConfirmTitleText,
               .currencyType = button.CurrencyType,
               .currencyNeedCount = button.CurrencyCount(),
               .currencyHaveCount = button.CurrencyHave(),
               .OnOkAction = button.OnConfirmAction});
}

void BuyUtils::AskForPrice(CostConfirmPanelOpenData question) {
  const GameCurrencyEnum currency = question.currencyType;
  if (question.currencyHaveCount < question.currencyNeedCount) return TellShortage(currency);
  if (CostButtonIgnoreConfirmSetting::GetIgnoreConfirmSetting(currency)) {
    if (question.OnOkAction) question.OnOkAction();
    return;
  }
  const int64_t price = question.currencyNeedCount;
  question.content = LocalizationManager::GetContent("public436", TextOf(currency, price),
                                                     CurrencyUtils::GetCurrencyShowName(currency));
  question.okBtn = LocalizationManager::GetContent("public001");
  ShowDialog<ME_CostConfirmPopup>(std::move(question));
}

void BuyUtils::TellShortage(GameCurrencyEnum currency) {
  if (currency == GameCurrencyEnum::CURRENCY_GIVE_GOLD) return TellTooFewDiamonds();
  NoticeUtils::ShowErrorNotice(CurrencyUtils::GetShortageText(currency));
}

int32_t BuyUtils::MostAffordable(const Game::Meta::MetaItem& item) {
  const int64_t diamonds =
      GameData::Instance().CurrencyData->GetCurrencyCount(GameCurrencyEnum::CURRENCY_GIVE_GOLD);
  int64_t most = item.price > 0 ? diamonds / item.price : INT32_MAX;
  if (item.maxStack > 0) most = std::min<int64_t>(most, item.maxStack);
  return static_cast<int32_t>(std::clamp<int64_t>(most, 1, INT32_MAX));
}

void BuyUtils::TellTooFewDiamonds() {
  ShowDialog<ME_ConfirmPopup>({.title = LocalizationManager::GetContent("public308"),
                               .content = LocalizationManager::GetContent("keychat042"),
                               .okBtn = "public933"});
}
void BuyUtils::TellNoRecharge() {
  NoticeUtils::ShowSimpleNotice(LocalizationManager::GetContent("充值功能未开放！！！"));
}

bool CostButtonIgnoreConfirmSetting::GetIgnoreConfirmSetting(GameCurrencyEnum type) {
  return spentUnasked->contains(type);
}
void CostButtonIgnoreConfirmSetting::UpdateIgnoreConfirmSetting(GameCurrencyEnum type, bool ignore) {
  if (type == GameCurrencyEnum::CURRENCY_NONE) return;
  if (ignore) {
    spentUnasked->insert(type);
  } else {
    spentUnasked->erase(type);
  }
}

}  // namespace HotFix_Project
