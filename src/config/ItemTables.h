// Items, rewards, and the properties that things have and grant.
#pragma once

#include <vector>

#include "config/RewardKinds.h"
#include "config/Table.h"
#include "schema/tables/items.h"

namespace Game::Meta {

struct MetaItem : KeyedTable<MetaItem, Columns::MetaItem> {
  enum class ItemTabEnum : int32_t { None = 0, Resource = 1, Speedup = 2, War = 3, Hero = 4, Special = 5 };
  enum class ItemQualityEnum : int32_t { White = 1, Green = 2, Blue = 3, Purple = 4, Golden = 5, Orange = 6 };
  enum class ItemUseCategory : int32_t {
    None = -1,
    UnUse = 0,
    Use = 1,
    OneAtATime = 2,
    OneAtATimeWithBuyAndUse = 3,
  };
  using ItemFunctionTypeEnum = HotFix_Project::ItemFunctionTypeEnum;

  ItemFunctionTypeEnum itemFunction{};
  ItemQualityEnum itemColor{};
  ItemUseCategory itemUseCategory{};
  ItemTabEnum itemBagType{};

  // In the language in which the table was loaded.
  std::string itemName, itemDesc;
  std::string innerStr;               // how much an amount or time is in it
  bool ShouldShowInnerCount = false;  // over the icon

  bool IsFunctionMatch(ItemFunctionTypeEnum type) const { return itemFunction == type; }
  // In the order of the table, or none.
  static const std::vector<const MetaItem*>* GetMetaItemListFromFunction(int32_t function);

  static void ClearIndexes();

 private:
  void Init() override;
};

// A reward as lists show it.
struct ItemSoul {
  ItemSoul(int32_t id, int32_t quality, std::string icon, std::string nameKey, int32_t count,
           std::string desc, const BaseMeta* meta);

  int32_t Quality;
  std::string Icon, NameKey, Name;
  int32_t Count;
  std::string Desc;
  int32_t Id;
  const BaseMeta* Meta;  // the hero, item or soldier
};

struct MetaReward : KeyedTable<MetaReward, Columns::MetaReward> {
  using RewardTypeEnum = HotFix_Project::RewardTypeEnum;
  using GameCurrencyEnum = HotFix_Project::GameCurrencyEnum;

  // What the entries of `content` say, one element for each; zeros for an entry that says nothing.
  std::vector<int32_t> item;  // id of the hero, item, resource or soldier
  std::vector<RewardTypeEnum> type;
  std::vector<int32_t> count;
  std::vector<GameCurrencyEnum> currencyType;

  // The heroes, items and soldiers.
  std::vector<ItemSoul> GetAllRewardSoul() const;

  // Fills the lists above from entries such as "[3-1001-5]": kind, id, count.
  void RewardRule(const std::vector<std::string>& entries);

 private:
  void Init() override { RewardRule(content); }
  void GetValueByStrList(size_t i, const std::vector<std::string>& parts);
};

struct MetaProperty : KeyedTable<MetaProperty, Columns::MetaProperty> {
  enum class PropertyTypeEnum : int32_t { Soldier = 1, Building = 2 };
  enum class PropertyCategoryTypeEnum : int32_t { Player = 1, City = 2, Army = 3, Alliance = 4 };
  enum class PropertyShowTypeEnum : int32_t {
    None = 0,
    Number = 1,
    Percent = 2,
    Time = 3,
    SpeedMinute = 4,
    SpeedHour = 5,
  };
  enum class PropertyAddTypeEnum : int32_t { None = 0, Floor = 1, Ceil = 2, Round = 3 };
  enum class PropertySignTypeEnum : int32_t { None = 0, Add = 1, Sub = 2 };

  PropertyTypeEnum Type() const { return static_cast<PropertyTypeEnum>(type); }
  PropertyCategoryTypeEnum Categpry() const { return static_cast<PropertyCategoryTypeEnum>(range); }
  PropertyShowTypeEnum ShowType() const { return static_cast<PropertyShowTypeEnum>(showType); }
  PropertyAddTypeEnum AddType() const { return static_cast<PropertyAddTypeEnum>(addType); }
  PropertySignTypeEnum SignType() const { return static_cast<PropertySignTypeEnum>(signal); }
  const std::string& Desc() const { return description; }  // in the language in which the table was loaded

 private:
  void Init() override;
  std::string description;
};

struct MetaDropgroup : KeyedTable<MetaDropgroup, Columns::MetaDropgroup> {};

}  // namespace Game::Meta
