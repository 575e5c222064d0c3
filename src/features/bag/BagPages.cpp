/*
 * Turns the player's items and the shop's rows into cells for one screen. Each entry of the page
 * table brings its tabs, a function that collects the cells of a tab and one that makes a free
 * cell, so the screen handles both pages alike.
 */
#include "features/bag/BagPages.h"

#include "config/ItemTables.h"
#include "config/ShopTables.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "features/bag/BagCells.h"
#include "model/GameData.h"

namespace HotFix_Project {

using Game::Meta::MetaItem, Game::Meta::MetaShop;
using enum BagItemTabTypeEnum;

namespace {

std::vector<Datum> BagItems(BagItemTabTypeEnum tab) {
  std::vector<Datum> cells;
  for (const ItemViewModelPtr& item : GameData::Instance().BagData->GetMainBagList())
    if (tab == TAB_ALL || ItemPage::IsOfTab(*item->Meta, tab))
      cells.push_back(Datum::Of(BagItemViewModel{item}));
  return cells;
}

std::vector<Datum> ShopItems(BagItemTabTypeEnum tab) {
  std::vector<Datum> cells;
  for (const MetaShop& offer : MetaShop::GetAll()) {
    const MetaItem* item = MetaItem::Get(offer.itemId);
    // A row whose item is not in the table is logged and left out; the other rows still show.
    if (!item) {
      Engine::LogError(Engine::Format("缺少配表metashop id ={0}对应的metaitem表 的itemid = {1}",
                                      {offer.id, offer.itemId}));
      continue;
    }
    // Hot goes by the row's label, not by the item, so one offer can stand both there and under
    // its own category.
    if (ItemPage::IsOfTab(*item, tab) || (tab == TAB_HOT && offer.label == 1))
      cells.push_back(
          Datum::Of(ShopItemViewModel{&offer, GameData::Instance().BagData->FindBuyCount(offer.id)}));
  }
  return cells;
}

}  // namespace

// The order counts: the panel uses the place in this table as the index of the page's tab and of
// its grid.
constinit const ItemPage ItemPage::all[2] = {
    {BagPageTypeEnum::PAGE_BAG,
     "public701",
     {TAB_ALL, TAB_RESOURCE, TAB_SPEED_UP, TAB_WAR, TAB_HERO, TAB_SPECIAL},
     &BagItems,
     [] { return Datum::Of(BagItemViewModel()); }},
    {BagPageTypeEnum::PAGE_SHOP,
     "public702",
     {TAB_HOT, TAB_RESOURCE, TAB_SPEED_UP, TAB_WAR, TAB_HERO, TAB_SPECIAL},
     &ShopItems,
     [] { return Datum::Of(ShopItemViewModel()); }},
};

bool ItemPage::IsOfTab(const MetaItem& item, BagItemTabTypeEnum tab) {
  // Works by the tab's number being the bag type, 1 to 5. TAB_ALL and TAB_HOT are no bag types, so
  // the callers test for them separately.
  return item.bagType == static_cast<int32_t>(tab);
}
const MetaItem* ItemPage::ItemIn(const Datum& cell) {
  if (auto* held = cell.As<BagItemViewModel>()) return held->Item();
  auto* offered = cell.As<ShopItemViewModel>();
  return offered ? offered->Item() : nullptr;
}

}  // namespace HotFix_Project
