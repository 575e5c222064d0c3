/*
 * Answers small questions about items from their table rows: whether one can be used, which colour
 * and word go with its quality, what its tab is called, how its text reads and which shop row
 * sells it. Nothing is stored here; unknown qualities and tabs give empty text.
 */
#include "features/bag/BagUtils.h"

#include <iterator>

#include "Code/Framework/texts/Localization.h"
#include "engine/base/Text.h"

namespace HotFix_Project {

// Protection and treasure boxes are shown but not usable; the detail view greys its button and the
// panel refuses the request by this one test.
bool BagUtils::CanBeUsed(const Game::Meta::MetaItem& item) {
  using Function = Game::Meta::MetaItem::ItemFunctionTypeEnum;
  return !item.IsFunctionMatch(Function::War_Protected) && !item.IsFunctionMatch(Function::TreasureBox);
}

const char* BagUtils::GetNoticeColor(Quality quality) {
  constexpr const char* tags[] = {"", "[FFFFFF]", "[43e359]", "[43c4e3]", "[8f43e3]", "[e3b443]", "[e37b43]"};
  // The cast turns a negative quality into a huge number, so one comparison covers both ends of
  // the table.
  auto place = static_cast<size_t>(quality);
  return place < std::size(tags) ? tags[place] : "";
}

std::string BagUtils::GetItemType(Quality quality) {
  constexpr const char* words[] = {"heroText012", "heroText013", "heroText014",
                                   "heroText015", "heroText016", "heroText017"};
  // Words start at quality 1. Quality 0 wraps round to the largest size_t and fails the check
  // below, giving an empty text.
  auto place = static_cast<size_t>(quality) - 1;
  return place < std::size(words) ? LocalizationManager::GetContent(words[place]) : "";
}

const char* BagUtils::GetBagTabName(BagItemTabTypeEnum tab) {
  switch (tab) {
    case BagItemTabTypeEnum::TAB_RESOURCE:
      return "public705";
    case BagItemTabTypeEnum::TAB_SPEED_UP:
      return "public700";
    case BagItemTabTypeEnum::TAB_WAR:
      return "public704";
    case BagItemTabTypeEnum::TAB_HERO:
      return "keyRole020";
    case BagItemTabTypeEnum::TAB_SPECIAL:
      return "public2001";
    case BagItemTabTypeEnum::TAB_ALL:
      return "public699";
    case BagItemTabTypeEnum::TAB_HOT:
      return "public703";
    default:
      return "";
  }
}

std::string BagUtils::GetItemText(const Game::Meta::MetaItem& item, const std::string& key) {
  using enum Game::Meta::MetaItem::ItemFunctionTypeEnum;
  switch (item.itemFunction) {
    case Resource_Gold:
    case Resource_Diamond:
    case Stamina:
    case War_Protected:
    case Hero_EXP:
      return LocalizationManager::GetContent(key, item.param1);
    case Army_SpeedUp: {
      // The parameter is a multiplier: "2" becomes "200%". What doesn't parse as a whole number is
      // put in unchanged.
      auto times = Engine::ParseInt64(item.param1);
      return LocalizationManager::GetContent(key, times ? Engine::ToText(*times * 100) + "%" : item.param1);
    }
    default:
      return LocalizationManager::GetContent(key);
  }
}

const Game::Meta::MetaShop* MetaShopExtend::GetMetaByItemId(
    int32_t itemId, const std::function<bool(const MetaShop&)>& filter) {
  // The first row with the item decides. If the filter turns it down the result is null, even
  // where a later row sells the same item.
  for (const MetaShop& row : MetaShop::GetAll())
    if (row.itemId == itemId) return !filter || filter(row) ? &row : nullptr;
  return nullptr;
}

}  // namespace HotFix_Project
