// What the player owns: the items of all bags as his state has them now, found by what they are and by what
// they do.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "config/RewardKinds.h"

namespace Game::Meta {
struct MetaItem;
}
namespace Game::Protocols {
struct MBagItemData;
}

namespace HotFix_Project {

// A stack of items, or what a reward or a shop would give.
struct ItemViewModel {
  std::string Id;  // of the stack; none of what the player does not have yet
  const Game::Meta::MetaItem* Meta = nullptr;
  int32_t Count = 0;
  int32_t BagType = 0, Level = 0, Star = 0, DecorateType = 0;
  bool IsEquip = false;
  std::string HeroId;       // who wears it
  int64_t ExpireTime = -1;  // server ms; -1 for never
  std::string Name;         // instead of its kind's

  ItemViewModel(const Game::Protocols::MBagItemData& item, const Game::Meta::MetaItem& meta);
  ItemViewModel(const Game::Meta::MetaItem* meta, int32_t count) : Meta(meta), Count(count) {}
  std::string CountStr() const { return std::to_string(Count); }
};
using ItemViewModelPtr = std::shared_ptr<ItemViewModel>;

class BagGameData {
 public:
  using Function = ItemFunctionTypeEnum;

  std::vector<ItemViewModelPtr> GetMainBagList() const;  // of all bags
  std::vector<ItemViewModelPtr> GetItems(int32_t metaId) const;
  std::vector<ItemViewModelPtr> GetItems(Function function) const;
  std::vector<ItemViewModelPtr> GetEquipList() const;
  // Over all stacks; 0 or none without any
  int32_t GetItemCount(int32_t metaId) const;
  int32_t GetItemCount(Function function) const;
  ItemViewModelPtr GetFirstItem(int32_t metaId) const;
  ItemViewModelPtr GetFirstItem(Function function) const;
  ItemViewModelPtr GetEarliestExpireItem(Function function) const;
  bool HasItem(Function function) const { return GetFirstItem(function) != nullptr; }
  int32_t FindBuyCount(int32_t shopMetaId) const;  // how many he has bought by this row of the shop
};

}  // namespace HotFix_Project
