/*
 * Draws what differs between the cells of bag and shop. ItemCellRow fills the common parts first
 * and then calls ShowMore, so what is set here replaces what it put into innerLabel. ItemUpdate
 * renews the time left of an expiring item between two calls of Show.
 */
#include "features/bag/BagCells.h"

#include <algorithm>

#include "Code/Framework/core/GameConfig.h"
#include "Code/Framework/texts/Localization.h"
#include "Code/Framework/texts/TimeUtils.h"
#include "config/ResourceUtils.h"
#include "engine/base/Text.h"
#include "features/resources/CurrencyUtils.h"

namespace HotFix_Project {

using Game::Meta::MetaItem;

void BagItemDataWindow::ShowMore(const BagItemViewModel& cell, const MetaItem& item) {
  countLabel->SetText(ItemLook::IsEquipment(item)
                          ? LocalizationManager::GetContent("itemLevelDesc01", item.param1)
                          : cell.ItemVM->CountStr());
  const bool willExpire = cell.ItemVM->ExpireTime > 0;
  expire->SetActive(willExpire);
  // No real minute is -1, so the next ItemUpdate writes the label for the new record.
  minutesLeft = -1;
  using enum MetaItem::ItemFunctionTypeEnum;
  const bool isLimited = item.IsFunctionMatch(Stamina) || item.IsFunctionMatch(War_Protected);
  innerLabel->object.SetActive(isLimited || willExpire);
  // innerLabel then keeps the innerStr that Show has set.
  if (item.param1.empty()) return;
  const std::optional<int64_t> amount = Engine::ParseNumber<int64_t>(item.param1);
  innerLabel->SetText(amount ? ResourceUtils::GetResourceShowStr(*amount) : item.param1);
}

void BagItemDataWindow::ItemUpdate() {
  constexpr int64_t minute = 60'000;
  const BagItemViewModel* cell = ItemRecord();
  if (!cell || !cell->ItemVM || cell->ItemVM->ExpireTime <= 0) return;
  const int64_t left = std::max<int64_t>(cell->ItemVM->ExpireTime - TheGameConfig().ServerTime(), 0);
  // Writes once for each whole minute: 125000 ms is minute 2, and the text stays until less than
  // 120000 are left.
  if (std::exchange(minutesLeft, left / minute) != left / minute)
    expireLabel->SetText(TimeUtils::GetMillisecondToStr(left));
}

void BagShopItemDataWindow::ShowMore(const ShopItemViewModel& cell, const MetaItem& item) {
  countLabel->SetText(CurrencyUtils::GetDiamondString(item.price));
  limitGrounp->SetActive(item.buyNum > 0);
  limitLabel->SetText(Engine::Format("{0}/{1}", {cell.BugCount, item.buyNum}));
  limitLabel->SetTone(cell.BugCount == item.buyNum ? Engine::Tone::Bad : Engine::Tone::Usual);
}

}  // namespace HotFix_Project
