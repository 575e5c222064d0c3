// The two pages of things, which one screen shows: what the player has, and what the shop sells.
#pragma once

#include <array>
#include <vector>

#include "features/bag/BagUtils.h"
#include "ui/lists/Datum.h"

namespace HotFix_Project {

struct ItemPage {
  BagPageTypeEnum type;
  const char* title;  // a text's key
  std::array<BagItemTabTypeEnum, 6> tabs;
  std::vector<Datum> (*cells)(BagItemTabTypeEnum tab);  // BagCells.h has what they show
  Datum (*freeCell)();

  static const ItemPage all[2];
  static bool IsOfTab(const Game::Meta::MetaItem& item, BagItemTabTypeEnum tab);
  static const Game::Meta::MetaItem* ItemIn(const Datum& cell);  // none in a free one
};

}  // namespace HotFix_Project
