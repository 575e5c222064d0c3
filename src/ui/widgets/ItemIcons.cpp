/*
 * Fills item pictures and whole item cells. A cell passes the item's icon name to its
 * ItemSpriteShow, which has the atlas wrapper find the sprite and then fits it into the height
 * that the icon had at first. An effect template can be loaded on top; it and the share of the
 * atlas are given back in OnDestroy.
 */
#include "ui/widgets/ItemIcons.h"

#include "config/ItemTables.h"
#include "engine/scene/Fields.h"
#include "ui/dialogs/ItemLook.h"

namespace HotFix_Project {

using namespace Engine;

void ItemSpriteShow::Describe(Fields& fields) {
  fields("icon", icon);
  fields("subLeftBottom", subLeftBottom);
}

void ItemSpriteShow::Begin() {
  // The height is measured once, before the first picture: later ones change the icon's size, so
  // measuring again would let it drift.
  if (size) return;
  if (!icon) icon = object.Get<SpriteWidget>();
  size = icon->Height();
  picture.Init(icon, UIAtlasConst::ITEM_QUERY_ATLAS);
}

void ItemSpriteShow::UpdateShowInfo(const std::string& name, const std::string& subName,
                                    const std::string& fallBack, const std::string& withEffect) {
  Begin();
  currentName = name;
  if (subLeftBottom) {
    subLeftBottom->object.SetActive(!subName.empty());
    if (!subName.empty()) subLeftBottom->SetSpriteName(subName);
  }
  // Without a name there is no fitting, and no effect is loaded either.
  if (name.empty()) return icon->SetSpriteName(fallBack);
  if (picture.CanShowSprite(name)) {
    picture.SetSpriteName(name);
    icon->SetType(PictureWidget::Type::Simple);
    icon->MakePixelPerfect();
    // Both sides shrink or grow by the same factor: with a size of 80, a sprite of 120 x 60
    // becomes 80 x 40. The 1 keeps the division from meeting zero.
    float longer = static_cast<float>(std::max({icon->Width(), icon->Height(), 1}));
    auto scaled = [&](int32_t side) {
      return static_cast<int32_t>(std::lround(static_cast<float>(side * size) / longer));
    };
    icon->SetSize(scaled(icon->Width()), scaled(icon->Height()));
  }
  // Without a new effect an earlier one stays until ResetShowInfo.
  if (withEffect.empty()) return;
  if (!effect) effect = std::make_unique<LoadTemplateComponent>();
  effect->LoadTemplate(withEffect, &object, {.updatePos = true, .updateRot = true, .updateScale = true});
}

void ItemSpriteShow::ResetShowInfo() { effect = nullptr; }

void ItemSpriteShow::OnDestroy() {
  effect = nullptr;
  picture.Dispose();
}

void BagItemSpriteShow::Describe(Fields& fields) {
  fields("bg", bg);
  fields("icon", icon);
  fields("name", name);
  fields("innerCount", innerCount);
  fields("count", count);
}

void BagItemSpriteShow::UpdateShowInfo(const Game::Meta::MetaItem& item, std::string_view countText,
                                       BagItemSpriteShowTypeEnum type) {
  using enum BagItemSpriteShowTypeEnum;
  if (icon) icon->UpdateShowInfo(item.icon);
  if (bg) bg->SetSpriteName(ItemLook::Frame(item.color));
  if (innerCount) {
    innerCount->object.SetActive(item.ShouldShowInnerCount);
    innerCount->SetText(item.innerStr);
  }
  if (count) count->SetText(countText);
  if (!name) return;
  name->SetText(item.itemName);
  // ALL shows the name and NO_NAME hides it, while NONE leaves it as visible as it was; its text
  // is set in each case.
  if (type != NONE) name->object.SetActive(type == ALL);
}

void ItemSpriteShowTemplate::Init(const Game::Meta::MetaItem* item, const std::string& count) {
  // The callback copies the count but keeps the bare item pointer, so the item must live until it
  // has run.
  InitShowInfo(PATH, [item, count](Object& copy) {
    auto* cell = copy.GetBelow<BagItemSpriteShow>(true);
    if (cell && item) cell->UpdateShowInfo(*item, count);
  });
}

}  // namespace HotFix_Project
