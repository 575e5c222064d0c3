// One thing that the player receives, is offered or must pay. Lists and animations treat all kinds alike by
// the questions that every record answers.
#pragma once

#include <memory>
#include <string>

#include "config/RewardKinds.h"
#include "engine/base/Text.h"

namespace Game::Meta {
struct MetaHero;
struct MetaItem;
struct MetaSoldier;
}  // namespace Game::Meta

namespace HotFix_Project {

class BaseTemplateConfig;
class HeroRewardInfo;
struct ItemViewModel;

class BaseRewardInfo {
 public:
  int64_t Count = 0;

  explicit BaseRewardInfo(int64_t count) : Count(count) {}
  virtual ~BaseRewardInfo() = default;

  virtual RewardTypeEnum Type() const = 0;
  virtual std::string Icon() const = 0;  // a sprite; empty where there is none
  virtual std::string Name() const = 0;
  virtual std::string Desc() const { return Name(); }
  virtual std::string GetShowCountStr() const;  // "+ 25"
  // What flies into the bag; none for what doesn't.
  virtual std::shared_ptr<BaseTemplateConfig> GetFlyToTargetObject() const { return nullptr; }

  // The text of the count when it was first asked for.
  const std::string& CountStr() const;
  // Whether lists may show it: experience never, items and heroes when the tables know them.
  virtual bool IsLegalItem() const { return true; }
  const HeroRewardInfo* GetItemByType() const;  // itself, if it is a hero

 private:
  mutable std::string countStr;
};
using RewardPtr = std::shared_ptr<BaseRewardInfo>;

class ResourceRewardInfo : public BaseRewardInfo {
 public:
  GameCurrencyEnum ResourceType;

  ResourceRewardInfo(GameCurrencyEnum type, int64_t count) : BaseRewardInfo(count), ResourceType(type) {}

  RewardTypeEnum Type() const override { return RewardTypeEnum::REWARD_RESOURCE; }
  std::string Icon() const override;
  std::string Name() const override;
  std::string Desc() const override;
  std::string GetShowCountStr() const override;
  std::shared_ptr<BaseTemplateConfig> GetFlyToTargetObject() const override;
};

// A reward that is a row of a table.
template <class Row, RewardTypeEnum type>
class RowRewardInfo : public BaseRewardInfo {
 public:
  int32_t MetaId;

  explicit RowRewardInfo(int32_t metaId = 0, int32_t count = 0) : BaseRewardInfo(count), MetaId(metaId) {}

  // None, with a word in the log, for an id that the table lacks.
  const Row* Meta() const;

  RewardTypeEnum Type() const override { return type; }
  std::string Icon() const override;
  std::string Name() const override;
  std::string Desc() const override;
};

class ItemRewardInfo : public RowRewardInfo<Game::Meta::MetaItem, RewardTypeEnum::REWARD_ITEM> {
 public:
  using RowRewardInfo::RowRewardInfo;
  std::shared_ptr<BaseTemplateConfig> GetFlyToTargetObject() const override;
  bool IsLegalItem() const override;
};

class HeroRewardInfo : public RowRewardInfo<Game::Meta::MetaHero, RewardTypeEnum::REWARD_HERO> {
 public:
  using RowRewardInfo::RowRewardInfo;
  bool IsLegalItem() const override;
};

class SoldierRewardInfo : public RowRewardInfo<Game::Meta::MetaSoldier, RewardTypeEnum::REWARD_SOLDIER> {
 public:
  using RowRewardInfo::RowRewardInfo;
};

// An item that the player owns.
class RealItemRewardInfo : public BaseRewardInfo {
 public:
  std::shared_ptr<ItemViewModel> Item;

  explicit RealItemRewardInfo(std::shared_ptr<ItemViewModel> item);

  int32_t MetaId() const;
  const Game::Meta::MetaItem* Meta() const;

  RewardTypeEnum Type() const override { return RewardTypeEnum::REWARD_ITEM; }
  std::string Icon() const override;
  std::string Name() const override;
  std::string Desc() const override;
  std::shared_ptr<BaseTemplateConfig> GetFlyToTargetObject() const override;
  bool IsLegalItem() const override { return false; }
};

class ExpRewardInfo : public BaseRewardInfo {
 public:
  using BaseRewardInfo::BaseRewardInfo;
  RewardTypeEnum Type() const override { return RewardTypeEnum::REWARD_EXP; }
  std::string Icon() const override { return "icon_jingyan"; }
  std::string Name() const override;
  std::shared_ptr<BaseTemplateConfig> GetFlyToTargetObject() const override;
  bool IsLegalItem() const override { return false; }
};

// Holds a place with nothing but its number.
class FakeRewardInfo : public BaseRewardInfo {
 public:
  int32_t MetaId;
  FakeRewardInfo(int32_t metaId, int32_t count) : BaseRewardInfo(count), MetaId(metaId) {}
  RewardTypeEnum Type() const override { return RewardTypeEnum::REWARD_FAKE; }
  std::string Icon() const override { return ""; }
  std::string Name() const override { return ""; }
  std::string GetShowCountStr() const override { return Engine::ToText(Count); }
};

}  // namespace HotFix_Project
