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

// What an item does for the player.
enum class ItemFunctionTypeEnum : int32_t {
  Resource_Gold = 105,
  Resource_Diamond = 106,
  Stamina = 107,
  SpeedUp_Building = 201,
  SpeedUp_Train = 202,
  SpeedUp_Cure = 203,
  War_Protected = 301,
  Army_SpeedUp = 302,
  Army_Recall = 303,
  Move_City = 304,
  Hero_EXP = 401,
  Hero_Rank = 402,
  Hero_Skill = 404,
  Hero_Equip_Helmet = 501,
  Hero_Equip_Ornaments = 502,
  Hero_Equip_Weapon = 503,
  Hero_Equip_Breastplate = 504,
  Hero_Equip_Shoes = 505,
  Hero_Equip_Ring = 506,
  Hero_Equip_RankUp = 507,
  TreasureBox = 601,
  Rename = 9902,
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
