// One thing that the player receives, is offered or must pay. Lists and animations treat all kinds alike by
// the questions that every record answers.
#pragma once

#include <memory>
#include <string>

#include "config/RewardKinds.h"

namespace HotFix_Project {

class BaseTemplateConfig;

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
  virtual std::shared_ptr<BaseTemplateConfig> GetFlyToTargetObject() const = 0;

  // The text of the count when it was first asked for.
  const std::string& CountStr() const;

 private:
  mutable std::string countStr;
};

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

}  // namespace HotFix_Project
