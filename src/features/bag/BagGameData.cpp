/*
 * Answers what the player has in his bags and how often he has bought a shop entry. GetMainBagList
 * turns the state's records into new view models on each call, and the other item queries filter
 * that list and then count it or pick from it. Nothing is kept between calls, so a caller with
 * several questions pays for the list each time.
 */
#include "features/bag/BagGameData.h"

#include <algorithm>

#include "config/ItemTables.h"
#include "engine/base/Text.h"
#include "model/StateValue.h"
#include "ui/dialogs/ItemLook.h"

namespace HotFix_Project {

using Game::Meta::MetaItem;
using namespace Game::Protocols;

namespace {

using Items = std::vector<ItemViewModelPtr>;

template <class Test>
Items Filter(const Items& all, Test test) {
  Items found;
  std::ranges::copy_if(all, std::back_inserter(found), test);
  return found;
}
int32_t Sum(const Items& items) {
  // Added in 64 bits, since two stacks of 1500000000 already exceed an int32, and brought back
  // into range only at the end.
  int64_t sum = 0;
  for (const ItemViewModelPtr& item : items) sum += item->Count;
  return Engine::SaturateToInt32(static_cast<double>(sum));
}
// First in the order of the state's maps, not by time or number.
ItemViewModelPtr First(const Items& items) { return items.empty() ? nullptr : items[0]; }

}  // namespace

// An expireTime that is absent, 0 or negative becomes -1, so ExpireTime > 0 is the one test for
// items that expire. meta is kept as a pointer and must outlive the view model.
ItemViewModel::ItemViewModel(const MBagItemData& item, const MetaItem& meta)
    : Id(item.id.value_or("")),
      Meta(&meta),
      Count(item.count.value_or(0)),
      BagType(item.bagType.value_or(0)),
      Level(item.level.value_or(0)),
      Star(item.star.value_or(0)),
      DecorateType(item.decorateType.value_or(0)),
      IsEquip(item.isEquip.value_or(false)),
      HeroId(item.heroId.value_or("")),
      ExpireTime(item.expireTime.value_or(0) >= 1 ? *item.expireTime : -1) {}

Items BagGameData::GetMainBagList() const {
  Items list;
  const auto bags = StateValue(&MPlayerData::bagModule, &MBagModuleData::bags);
  if (!bags) return list;
  for (const auto& [type, bag] : bags->datas) {
    if (!bag || !bag->items) continue;
    for (const auto& [id, item] : bag->items->datas) {
      // Items the table does not know are left out, so Meta is never null in the list and the
      // filters read it unchecked.
      const MetaItem* meta = item ? MetaItem::Get(item->metaId.value_or(0)) : nullptr;
      if (meta) list.push_back(std::make_shared<ItemViewModel>(*item, *meta));
    }
  }
  return list;
}

Items BagGameData::GetItems(int32_t metaId) const {
  return Filter(GetMainBagList(), [metaId](const auto& item) { return item->Meta->id == metaId; });
}
Items BagGameData::GetItems(Function function) const {
  return Filter(GetMainBagList(),
                [function](const auto& item) { return item->Meta->IsFunctionMatch(function); });
}
Items BagGameData::GetEquipList() const {
  return Filter(GetMainBagList(), [](const auto& item) { return ItemLook::IsEquipment(*item->Meta); });
}

int32_t BagGameData::GetItemCount(int32_t metaId) const { return Sum(GetItems(metaId)); }
int32_t BagGameData::GetItemCount(Function function) const { return Sum(GetItems(function)); }
ItemViewModelPtr BagGameData::GetFirstItem(int32_t metaId) const { return First(GetItems(metaId)); }
ItemViewModelPtr BagGameData::GetFirstItem(Function function) const { return First(GetItems(function)); }

ItemViewModelPtr BagGameData::GetEarliestExpireItem(Function function) const {
  Items expiring = GetItems(function);
  // Those that never expire carry -1 and would win as the smallest. Of -1, 500 and 300 the answer
  // is 300.
  std::erase_if(expiring, [](const auto& item) { return item->ExpireTime <= 0; });
  auto first = std::ranges::min_element(expiring, {}, [](const auto& item) { return item->ExpireTime; });
  return first == expiring.end() ? nullptr : *first;
}

int32_t BagGameData::FindBuyCount(int32_t shopMetaId) const {
  const auto histories = StateValue(&MPlayerData::shopModule, &MShopModuleData::histories);
  const auto* bought = histories ? histories->datas.Find(shopMetaId) : nullptr;
  // No entry, an empty one and one without a count all mean that nothing was bought.
  return bought && *bought ? (*bought)->count.value_or(0) : 0;
}

}  // namespace HotFix_Project
