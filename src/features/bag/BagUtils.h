// How items are named and coloured by their quality, and which of the shop's rows sells them. Their frames
// are in ui/dialogs/ItemLook.h.
#pragma once

#include <functional>
#include <string>

#include "config/ItemTables.h"
#include "config/ShopTables.h"

namespace HotFix_Project {

enum class BagPageTypeEnum : int32_t { PAGE_NONE, PAGE_BAG, PAGE_SHOP };
enum class BagItemTabTypeEnum : int32_t {
  TAB_NONE = -1,
  TAB_RESOURCE = 1,  // 1 to 5 are the bag types of the items
  TAB_SPEED_UP,
  TAB_WAR,
  TAB_HERO,
  TAB_SPECIAL,
  TAB_ALL = 98,
  TAB_HOT = 99
};

// What a thing could be turned into, or taken apart into.
struct ItemCombinationViewModel {
  const Game::Meta::MetaItem *SrcItem = nullptr, *TargetItem = nullptr;
  int32_t Count = 0;
};
using ItemDisintegrateViewModel = ItemCombinationViewModel;

struct BagUtils {
  using Quality = Game::Meta::MetaItem::ItemQualityEnum;

  static bool CanBeUsed(const Game::Meta::MetaItem& item);  // else its time is still to come
  // None: all things stay what they are so far.
  static const ItemCombinationViewModel* CanConvert(int32_t /*itemId*/) { return nullptr; }
  static const ItemCombinationViewModel* CanConvertTo(int32_t /*itemId*/) { return nullptr; }
  static const ItemDisintegrateViewModel* CanDisintegrate(int32_t /*itemId*/) { return nullptr; }
  static const char* GetNoticeColor(Quality quality);  // a colour tag, to stand before a name in a notice
  static std::string GetItemType(Quality quality);     // in a word
  static const char* GetBagTabName(BagItemTabTypeEnum tab);  // a text's key
  // Its name or description by the text's key, with how much is in it.
  static std::string GetItemText(const Game::Meta::MetaItem& item, const std::string& key);
};

struct MetaShopExtend {
  using MetaShop = Game::Meta::MetaShop;
  // The first row that sells the item, if the filter, which may be none, takes it.
  static const MetaShop* GetMetaByItemId(int32_t itemId,
                                         const std::function<bool(const MetaShop&)>& filter = {});
};

}  // namespace HotFix_Project
