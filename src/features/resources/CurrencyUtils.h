// How currencies look and what they are called.
#pragma once

#include <string>

#include "config/RewardKinds.h"

namespace HotFix_Project {

struct CurrencyUtils {
  static const char* GetCurrencyIcon(GameCurrencyEnum type);  // a sprite; empty for those without one
  static std::string GetCurrencyShowName(GameCurrencyEnum type);
  static std::string GetCurrencyShowDesc(GameCurrencyEnum type);
  static std::string GetShortageText(
      GameCurrencyEnum type);  // that there is too little, and what brings more
  // What the items do that bring it: gold is all that items bring.
  static ItemFunctionTypeEnum GetCurrencyItemFunction(GameCurrencyEnum) {
    return ItemFunctionTypeEnum::Resource_Gold;
  }
  static std::string GetDiamondString(int64_t count);  // "9", "12,345"
};

}  // namespace HotFix_Project
