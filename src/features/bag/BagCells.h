// The cells of bag and shop. One without a thing keeps its place free, for what is said of the chosen one.
#pragma once

#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "features/bag/BagGameData.h"
#include "features/bag/BagUtils.h"
#include "ui/dialogs/ItemLook.h"
#include "ui/lists/RowOf.h"
#include "ui/widgets/UIAtlasSpriteWrapper.h"

namespace HotFix_Project {

struct BagItemViewModel {
  ItemViewModelPtr ItemVM;

  const Game::Meta::MetaItem* Item() const { return ItemVM ? ItemVM->Meta : nullptr; }
};
struct ShopItemViewModel {
  const Game::Meta::MetaShop* Meta = nullptr;
  int32_t BugCount = 0;  // how many he has bought

  const Game::Meta::MetaItem* Item() const {
    return Meta ? Game::Meta::MetaItem::Get(Meta->itemId) : nullptr;
  }
};

struct ItemCellParts {
  Engine::Ref<Engine::Object> container, selection, limitGrounp;
  Engine::Ref<Engine::SpriteWidget> quality, icon;
  Engine::Ref<Engine::Label> nameLabel, innerLabel;  // how much an amount or time is in it
  Engine::Ref<Engine::Label> countLabel;             // how many he has, or the price of one
  Engine::Ref<Engine::Label> limitLabel;             // how many he has bought of all that he may
  Engine::Ref<Engine::Object> expire;
  Engine::Ref<Engine::Label> expireLabel;  // how long he still has it
};
template <class Cell>
class ItemCellRow : public RowOf<ItemCellParts, Cell> {
 public:
  void Dispose() override {
    picture.Dispose();
    RowOf<ItemCellParts, Cell>::Dispose();
  }

 protected:
  void Show(Cell& cell) override {
    const Game::Meta::MetaItem* item = cell.Item();
    this->container->SetActive(item != nullptr);
    if (!item) return;
    if (picture.Sprite() != this->icon) picture.Init(this->icon, UIAtlasConst::ITEM_QUERY_ATLAS);
    picture.SetSpriteName(item->icon);
    this->quality->SetSpriteName(ItemLook::Frame(item->color));
    this->nameLabel->SetText(BagUtils::GetItemText(*item, item->name));
    this->innerLabel->object.SetActive(item->ShouldShowInnerCount);
    this->innerLabel->SetText(item->innerStr);
    ShowMore(cell, *item);
  }
  void ShowSelected(bool selected) override { this->selection->SetActive(selected); }

 private:
  virtual void ShowMore(const Cell& cell, const Game::Meta::MetaItem& item) = 0;
  UIAtlasSpriteWrapper picture{nullptr};
};

// What will expire says when.
class BagItemDataWindow : public ItemCellRow<BagItemViewModel> {
  void ShowMore(const BagItemViewModel& cell, const Game::Meta::MetaItem& item) override;
  void ItemUpdate() override;
  int64_t minutesLeft = -1;
};
class BagShopItemDataWindow : public ItemCellRow<ShopItemViewModel> {
  void ShowMore(const ShopItemViewModel& cell, const Game::Meta::MetaItem& item) override;
};

}  // namespace HotFix_Project
