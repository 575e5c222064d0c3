/*
 * Turns rows of the config tables into the texts and entries that the top-up screen shows. The
 * functions share no state; each works from its arguments, and those that take an id look up its
 * row first. An id without a row is no error: it shows as a price of 0, or adds nothing to a list.
 */
#include "services/pay/PayGameData.h"

#include "Code/Framework/texts/Localization.h"
#include "config/ItemTables.h"
#include "config/ShopTables.h"
#include "engine/base/Text.h"

namespace HotFix_Project {

using namespace Game::Meta;
using Engine::Format, Engine::ToText;

void PayGameData::GetTagInfo(const MetaGift& gift, GameMail& offer) {
  constexpr int32_t withGold = 1, withPercent = 4;
  std::string key = "gift_label_icon_" + ToText(gift.label);
  // Only label 4 puts the percent into its text. Only label 1 gets a second line: with 5000 gold
  // it reads "+5,000".
  offer.TagLabel = gift.label == withPercent ? LocalizationManager::GetContent(key, gift.percent)
                                             : LocalizationManager::GetContent(key);
  offer.IsShowTagDesc = gift.label == withGold;
  offer.TagCount = offer.IsShowTagDesc ? "+" + ToChangeMoneyShow(gift.gold) : "";
}

std::string PayGameData::ToChangeMoneyShow(int64_t money) { return Engine::FormatNumber(money, "#,0"); }

std::string PayGameData::GetMoneyById(int32_t price, const std::string& type) {
  const MetaGiftPrice* row = MetaGiftPrice::Get(price);
  if (type == "RMB") return Format("￥ {0}", {row ? row->rmb : 0});
  if (type == "Dollar") return Format("$ {0}", {row ? row->dollar : 0});
  return Format("{0} Gold", {0});
}

std::vector<std::shared_ptr<PayGameData::SaleListItem>> PayGameData::GetListItem(
    const std::vector<int32_t>& rewards) {
  std::vector<std::shared_ptr<SaleListItem>> items;
  for (int32_t id : rewards) {
    const MetaReward* reward = MetaReward::Get(id);
    if (!reward) continue;
    // One reward can hold several things, so the list may be longer than the ids given.
    for (const ItemSoul& soul : reward->GetAllRewardSoul()) {
      items.push_back(std::make_shared<SaleListItem>(SaleListItem{
          Format("general_common_iteam_{0}", {soul.Quality}), soul.Icon, soul.Name, ToText(soul.Count)}));
    }
  }
  return items;
}

// Above a thousand one digit behind the point, rounded to the even one where two are as near: 1250 is "1.2K".
std::string PayGameData::GetShowNum(int64_t num) {
  if (num <= 1000) return ToText(num);
  if (num % 1000 == 0) return ToText(num / 1000) + "K";
  // 1999 gives 19.99, rounded to 20 tenths, so "2.0K"; an even 2000 has left above as "2K".
  auto tenths = static_cast<int64_t>(Engine::RoundHalfToEven(static_cast<double>(num) / 100));
  return ToText(tenths / 10) + "." + ToText(tenths % 10) + "K";
}

}  // namespace HotFix_Project
