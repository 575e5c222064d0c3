/*
 * Supplies the icons and texts for currencies: icons from a fixed choice, names and descriptions
 * from text keys built with the currency's number, and the shortage text from both of these.
 */
#include "features/resources/CurrencyUtils.h"

#include "Code/Framework/texts/Localization.h"
#include "Code/Framework/utilities/CommonUtil.h"
#include "engine/base/Text.h"

namespace HotFix_Project {

// Given and paid gold share one icon, so they look the same on screen. A currency not listed gets
// an empty name, never null.
const char* CurrencyUtils::GetCurrencyIcon(GameCurrencyEnum type) {
  switch (type) {
    case GameCurrencyEnum::CURRENCY_GIVE_GOLD:
    case GameCurrencyEnum::CURRENCY_PAY_GOLD:
      return "icon_gold";
    case GameCurrencyEnum::CURRENCY_DOLLAR:
      return "icon_banknote";
    case GameCurrencyEnum::CURRENCY_STAMINA:
      return "icon_xingdongli";
    case GameCurrencyEnum::CURRENCY_ALLIANCE_FUND:
      return "icon_lianmengyinbi";
    default:
      return "";
  }
}

// The alliance fund has a key of its own. Any other currency is found by number: 3 would ask for
// "Currency3".
std::string CurrencyUtils::GetCurrencyShowName(GameCurrencyEnum type) {
  if (type == GameCurrencyEnum::CURRENCY_ALLIANCE_FUND) return LocalizationManager::GetContent("public2103");
  return LocalizationManager::GetContent(Engine::Format("Currency{0}", {static_cast<int32_t>(type)}));
}
std::string CurrencyUtils::GetCurrencyShowDesc(GameCurrencyEnum type) {
  return LocalizationManager::GetContent(Engine::Format("resourceTips{0}", {static_cast<int32_t>(type)}));
}
// Name and description are passed, in this order, as the two arguments of the shortage text.
std::string CurrencyUtils::GetShortageText(GameCurrencyEnum type) {
  return LocalizationManager::GetContent("keyBuildName149", GetCurrencyShowName(type),
                                         GetCurrencyShowDesc(type));
}

std::string CurrencyUtils::GetDiamondString(int64_t count) { return CommonUtil::GetDiamondString(count); }

}  // namespace HotFix_Project
