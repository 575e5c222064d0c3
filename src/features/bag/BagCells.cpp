#include "features/bag/BagCells.h"

#include "Code/Framework/texts/Localization.h"
#include "config/ResourceUtils.h"
#include "engine/base/Text.h"
#include "features/resources/CurrencyUtils.h"

namespace HotFix_Project {

using Game::Meta::MetaItem;

void BagItemDataWindow::ShowMore(const BagItemViewModel& cell, const MetaItem& item) {
  countLabel->SetText(ItemLook::IsEquipment(item)
                          ? LocalizationManager::GetContent("itemLevelDesc01", item.param1)
                          : "×" + ResourceUtils::GetResourceShowStr(cell.ItemVM->Count));
}

void BagShopItemDataWindow::ShowMore(const ShopItemViewModel& cell, const MetaItem& item) {
  countLabel->SetText(CurrencyUtils::GetDiamondString(item.price));
  limitGrounp->object.SetActive(item.buyNum > 0);
  limitGrounp->SetSpriteName(cell.BugCount < item.buyNum ? "ribbonTeal" : "ribbon");
  limitLabel->SetText(Engine::Format("{0}/{1}", {cell.BugCount, item.buyNum}));
}

}  // namespace HotFix_Project
