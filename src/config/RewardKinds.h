// What the player owns, gains and pays with.
#pragma once

#include <cstdint>

namespace HotFix_Project {

// The keys of the player's currencies.
enum class GameCurrencyEnum : int32_t {
  HONORPOINT = -2,
  CURRENCY_NONE = -1,
  CURRENCY_ALL_GOLD = 0,
  CURRENCY_GIVE_GOLD = 1,  // shown as diamonds
  CURRENCY_PAY_GOLD = 2,
  CURRENCY_DOLLAR = 10,  // shown as gold
  CURRENCY_ALLIANCE_CON = 20,
  CURRENCY_STAMINA = 30,
  CURRENCY_ALLIANCE_FUND = 40,
};

enum class RewardTypeEnum : int32_t {
  REWARD_NONE = 0,
  REWARD_HERO = 1,
  REWARD_RESOURCE = 2,
  REWARD_ITEM = 3,
  REWARD_SOLDIER = 4,
  REWARD_EXP = 5,
  REWARD_TECH = 6,
  REWARD_FAKE = 100,
};

}  // namespace HotFix_Project
