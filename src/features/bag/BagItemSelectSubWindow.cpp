/*
 * Shows the chosen item in detail with what can be done with it. UpdateShowInfo remembers the
 * item, fills texts and pictures, picks the buttons by page and use category and bounds the
 * slider; ShowPrices then multiplies the slider's count by the item's price for both buy buttons.
 * InitShow has to come first, since it readies the buttons and lets a slider change refresh the
 * prices.
 */
#include "features/bag/BagItemSelectSubWindow.h"

#include <algorithm>

#include "Code/Framework/texts/Localization.h"
#include "config/HeroLearning.h"
#include "features/resources/CurrencyGameData.h"
#include "model/GameData.h"
#include "ui/dialogs/ItemLook.h"
#include "ui/lists/UIReuseGridListComponent.h"
#include "ui/text/SetTexts.h"

namespace HotFix_Project {

using Game::Meta::MetaItem;
using Use = MetaItem::ItemUseCategory;

void BagItemSelectSubWindow::InitShow(Engine::Object* object) {
  // A second call with the same object stops here, or the slider would get one more ShowPrices
  // handler.
  if (go == object) return;
  WindowOf::InitShow(object);
  picture.Init(icon, UIAtlasConst::ITEM_QUERY_ATLAS);
  buyCostBtn.InitShow(buyBtn);
  buyAndUseCostBtn.InitShow(buyAndUseBtn);
  SetTexts({{useBtn->label, "public708"},
            {buyCostBtn.innerButton->label, "resourceInfo003"},
            {buyAndUseCostBtn.innerButton->label, "public709"}});
  sliderInputComponent->OnValueChangeAction.Add([this](int32_t) { ShowPrices(); });
}

void BagItemSelectSubWindow::UpdateShowInfo(const MetaItem& item, BagPageTypeEnum page, int32_t ownCount) {
  meta = &item;
  go->SetActive(true);
  itemNameLabel->SetText(BagUtils::GetItemText(item, item.name));
  itemDescLabel->SetText(SkillIn(item) ? DescOf(item) : BagUtils::GetItemText(item, item.desc));
  picture.SetSpriteName(item.icon);
  quality->SetSpriteName(ItemLook::Frame(item.color));

  const bool isInBag = page == BagPageTypeEnum::PAGE_BAG;
  const Use category = item.itemUseCategory;
  const bool isUsable =
      category == Use::Use || category == Use::OneAtATime || category == Use::OneAtATimeWithBuyAndUse;
  useBtn->object.SetActive(isInBag && isUsable);
  useBtn->SetImageDisable(!BagUtils::CanBeUsed(item));
  buyBtn->SetActive(!isInBag);
  buyAndUseBtn->SetActive(
      !isInBag && (category == Use::Use || category == Use::OneAtATimeWithBuyAndUse || item.shopUse == 1));

  // In the bag only Use items go in one lot, up to the whole stack. In the shop maxStack is the
  // limit, except for OneAtATimeWithBuyAndUse, which stays at 1. A limit of 0 is lifted to 1
  // below.
  int32_t most = 1;
  if (isInBag && category == Use::Use) most = ownCount;
  if (!isInBag && category != Use::OneAtATimeWithBuyAndUse) most = item.maxStack;
  sliderInputComponent->object.SetActive(!isInBag || isUsable);
  sliderInputComponent->SetMinNum(1);
  sliderInputComponent->SetMaxNum(std::max(most, 1));
  sliderInputComponent->UpdateVaule(1, true, true, false);
  ShowPrices();
}

void BagItemSelectSubWindow::ShowPrices() {
  // The panel asks for prices on opening, before any item is chosen.
  if (!meta) return;
  const int64_t have =
      GameData::Instance().CurrencyData->GetCurrencyCount(GameCurrencyEnum::CURRENCY_GIVE_GOLD);
  // Widened before multiplying: 50000 times 50000 is 2500000000, more than int32_t holds.
  const int64_t need = int64_t{meta->price} * Count();
  buyCostBtn.UpdateWindow(have, need);
  buyAndUseCostBtn.UpdateWindow(have, need);
}

void BagItemSelectSubWindow::PlaceIn(const UIReuseGridListComponent& grid, int32_t index) const {
  // With 4 columns, index 6 is row 1, column 2: the view moves down one cell height and the arrow
  // stands at 2.5 cell widths.
  const int32_t row = index / grid.columnLimit, column = index % grid.columnLimit;
  go->SetLocalPosition(grid.object.LocalPosition() -
                       Engine::Vector3(0, static_cast<float>(row) * grid.cellHeight, 0));
  Engine::Vector3 place = arrow->LocalPosition();
  place.x = (static_cast<float>(column) + 0.5f) * grid.cellWidth;
  arrow->SetLocalPosition(place);
}

}  // namespace HotFix_Project
