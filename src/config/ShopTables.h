// What the player can buy or collect.
#pragma once

#include "config/Table.h"
#include "schema/tables/shop.h"

namespace Game::Meta {

// Each struct here passes itself to KeyedTable, so its Get and GetAll return rows of its own type,
// and each has a `table` of its own.
struct MetaShop : KeyedTable<MetaShop, Columns::MetaShop> {};
struct MetaGift : KeyedTable<MetaGift, Columns::MetaGift> {};
struct MetaGiftPrice : KeyedTable<MetaGiftPrice, Columns::MetaGiftPrice> {};
struct MetaDailyReward : KeyedTable<MetaDailyReward, Columns::MetaDailyReward> {};
struct MetaLiBao : KeyedTable<MetaLiBao, Columns::MetaLiBao> {};
struct MetaLiBaoPrice : KeyedTable<MetaLiBaoPrice, Columns::MetaLiBaoPrice> {};

}  // namespace Game::Meta
