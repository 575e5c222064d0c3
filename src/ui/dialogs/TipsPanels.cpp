/*
 * Fills the three panels that explain an item: a plain item, a treasure box with its possible
 * contents, and a piece of equipment. Each UpdatePanelData reads the open data, leaves the window
 * alone if there is none, lets ShowItem set the icon, frame and name colour, and then writes its
 * own texts. The box panel also builds a list of ItemSoul rows, and a tap on a row leads on to one
 * of the other two panels. The meaning of an item's `param1` and `param2` depends on its kind, so
 * each panel reads them in its own way.
 */
#include "ui/dialogs/TipsPanels.h"

#include "Code/Framework/texts/Localization.h"
#include "Code/Framework/texts/StringUtils.h"
#include "Code/Framework/utilities/CommonUtil.h"
#include "config/HeroLearning.h"
#include "config/ItemTables.h"
#include "config/ResourceUtils.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "ui/dialogs/ItemLook.h"
#include "ui/effects/PanelEffects.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/RowsOf.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelID.h"
#include "ui/text/KeyValueTexts.h"
#include "ui/widgets/UIAtlasSpriteWrapper.h"

namespace HotFix_Project {

using Engine::Label, Engine::Ref, Engine::SpriteWidget, Engine::ToText;
using Game::Meta::ItemSoul, Game::Meta::MetaItem, Game::Meta::MetaProperty, Game::Meta::MetaReward;

namespace {

// What all of them show at their top.
template <class Parts>
class ItemTipWindow : public WindowOf<Parts> {
 public:
  UIAtlasSpriteWrapper spriteWrapper{nullptr};

  // The base comes first, because `icon` is one of the parts that it fills in; Dispose goes the
  // other way round.
  void InitShow(Engine::Object* object) override {
    WindowOf<Parts>::InitShow(object);
    spriteWrapper.Init(this->icon, UIAtlasConst::ITEM_QUERY_ATLAS);
  }
  void Dispose() override {
    spriteWrapper.Dispose();
    WindowOf<Parts>::Dispose();
  }
};

// Open data: const MetaItem*

struct TipsItemParts {
  Ref<SpriteWidget> icon, quality;
  Ref<Label> innerLabel, nameLabel, descLabel, title;
};
class TipsItemPanel : public UIPanel<PanelID::TipsItemPanel, ItemTipWindow<TipsItemParts>> {
 protected:
  void InitLanguage() override;
  void UpdatePanelData() override;
};

struct BoxItemParts {
  Ref<Engine::Object> bg;  // of every other row
  Ref<SpriteWidget> icon, quality;
  Ref<Label> nameLabel, countLabel, innerLabel;
};

// One of the things that a treasure box may hold.
class BoxItemRow : public RowOf<BoxItemParts, ItemSoul> {
  // Sets each widget for both cases, shown and hidden, so nothing of an earlier thing remains if
  // the row is shown again.
  void Show(ItemSoul& thing) override {
    sprite.Init(icon, {});
    sprite.SetSpriteName(thing.Icon);
    // AddCurrencies leaves Meta null, and that is what marks a currency here. Its amount goes into
    // the inner label instead of the "×" label.
    const bool isCurrency = !thing.Meta;
    quality->SetSpriteName(isCurrency ? "general_common_iteam_2" : ItemLook::Frame(thing.Quality));
    // Null for a currency and also for a Meta of another type; such a thing falls back on its own
    // Name.
    auto* item = dynamic_cast<const MetaItem*>(thing.Meta);  // whose name says how much is in it
    nameLabel->SetText(item ? item->itemName : thing.Name);
    nameLabel->SetColor(ItemLook::NameColor(thing.Quality));
    countLabel->object.SetActive(!isCurrency);
    countLabel->SetText("×" + ToText(thing.Count));
    // Rows 0, 2, 4 and so on have the background.
    bg->SetActive(Index() % 2 == 0);
    innerLabel->object.SetActive(isCurrency || (item && item->ShouldShowInnerCount));
    innerLabel->SetText(item ? item->innerStr : ResourceUtils::GetResourceShowStr(thing.Count));
  }

  UIAtlasSpriteWrapper sprite{nullptr};
};

// Open data: const MetaItem*

struct TipsTreasureBoxParts {
  Ref<SpriteWidget> icon, quality;
  Ref<Label> descLabel, title;
  RowsOf<BoxItemRow> grid;
};
class TipsTreasureBoxPanel
    : public UIPanel<PanelID::TipsTreasureBoxPanel, ItemTipWindow<TipsTreasureBoxParts>> {
 protected:
  void UpdatePanelData() override;
  void AddEvent() override;

 private:
  void OnTeresureBoxItemEvent(IItemData& item, int32_t eventType, const std::any& parameter);
};

struct TipsEquipParts {
  Ref<SpriteWidget> icon, quality;
  Ref<Label> subPropertyTitle, desc, name, lv, location, title;
  Ref<UIKeyValue2TextComponent> mainPropertyTitle;
  Ref<Engine::Object> effectContainer;
  std::vector<Ref<UIKeyValueTextComponent>> subPropertyItem;  // as many as the template has room for
};
class TipsEquipPanel : public UIPanel<PanelID::TipsEquipPanel, ItemTipWindow<TipsEquipParts>> {
 protected:
  void InitLanguage() override;
  void UpdatePanelData() override;

 private:
  void ShowProperties(const Game::Meta::MetaItem& item);
  void ShowEffect(const std::string& path);
  std::unique_ptr<UIPanelEffectLoadComponent> _loadEffectComponent;
};

// A template, since the windows share member names but not one base type. The name label is passed
// in because the box panel shows the name in its title; its text is left to the caller.
template <class Window>
void ShowItem(Window& window, const MetaItem& item, Label& name) {
  window.spriteWrapper.SetSpriteName(item.icon);
  window.quality->SetSpriteName(ItemLook::Frame(item.color));
  name.SetColor(ItemLook::NameColor(item.color));
}

// Currencies look like the items that give them.
void AddCurrencies(const MetaReward& reward, std::vector<ItemSoul>& things) {
  using Currency = GameCurrencyEnum;
  // A resource that is not in this table gets no row from here.
  constexpr std::tuple<Currency, const char*, const char*> looks[] = {
      {Currency::CURRENCY_GIVE_GOLD, "icon_gold", "itemNameDiamond"},
      {Currency::CURRENCY_DOLLAR, "icon_banknote", "itemNameGold"},
      {Currency::CURRENCY_STAMINA, "icon_xingdongli", "itemNameStamina"},
  };
  // `type`, `item` and `count` run in parallel: entry i of each describes the same reward.
  for (size_t i = 0; i < reward.type.size(); i++)
    for (auto [currency, icon, name] : looks)
      if (reward.type[i] == RewardTypeEnum::REWARD_RESOURCE &&
          reward.item[i] == static_cast<int32_t>(currency)) {
        // Quality 0 and a null Meta, with the name filled in below. A stamina reward of 20 becomes
        // a row with "icon_xingdongli", count 20 and the text "itemNameStamina" with the 20 put
        // into it.
        things.emplace_back(reward.item[i], 0, icon, "", reward.count[i], "", nullptr);
        things.back().Name =
            LocalizationManager::GetContent(name, CommonUtil::GetDiamondString(reward.count[i]));
      }
}

// The rewards that the box names in `param1`, then the items in `param2`.
std::vector<ItemSoul> GetTreasureBoxItemList(const MetaItem& box) {
  // Nothing is merged: an item that occurs in two rewards, or in a reward and in `param2`, has a
  // row for each. Ids without a table entry are skipped.
  std::vector<ItemSoul> things;
  for (const auto& [id, number] : StringUtils::ParseToDictionary(box.param1, ',', '|'))
    if (const MetaReward* reward = MetaReward::Get(id)) {
      // Within one reward the currencies stand before the other things.
      AddCurrencies(*reward, things);
      for (ItemSoul& thing : reward->GetAllRewardSoul()) things.push_back(std::move(thing));
    }
  // For a box, `param2` pairs an item id with a count, whose fraction, if any, is cut off.
  for (const auto& [id, count] : box.param2)
    if (const MetaItem* item = MetaItem::Get(id))
      things.emplace_back(id, item->color, item->icon, item->name, static_cast<int32_t>(count), item->desc,
                          item);
  return things;
}

// Shares are stored as fractions: 0.25 is written as 25 with a percent sign, while a flat 120
// stays 120.
std::string ValueText(const MetaProperty& property, float value) {
  bool isShare = property.ShowType() == MetaProperty::PropertyShowTypeEnum::Percent;
  return isShare ? ToText(value * 100) + "%" : ToText(value);
}

void TipsItemPanel::InitLanguage() { window->title->SetText(LocalizationManager::GetContent("public302")); }

void TipsItemPanel::UpdatePanelData() {
  const auto* item = OpenData<MetaItem>();
  if (!item) return;
  ShowItem(*window, *item, *window->nameLabel);
  window->nameLabel->SetText(item->itemName);
  window->descLabel->SetText(DescOf(*item));
  window->innerLabel->object.SetActive(item->ShouldShowInnerCount);
  window->innerLabel->SetText(item->innerStr);
}

// Treasure boxes

void TipsTreasureBoxPanel::AddEvent() {
  OnEvent(window->grid, &UIGridListComponent::OnItemEventAction,
          &TipsTreasureBoxPanel::OnTeresureBoxItemEvent);
}

void TipsTreasureBoxPanel::UpdatePanelData() {
  const auto* box = OpenData<MetaItem>();
  if (!box) return;
  // This window has no name label; the title takes the box's name and colour, so there is no fixed
  // title to set in InitLanguage.
  ShowItem(*window, *box, *window->title);
  window->title->SetText(box->itemName);
  window->descLabel->SetText(box->itemDesc);
  window->grid->SetDataList(MakeDataList(GetTreasureBoxItemList(*box)));
}

// Only clicks count, and only on things with a MetaItem behind them; a currency has no panel to
// open.
void TipsTreasureBoxPanel::OnTeresureBoxItemEvent(IItemData& item, int32_t eventType, const std::any&) {
  const ItemSoul* thing = item.Data().As<ItemSoul>();
  if (eventType != ItemDataConst::ITEM_EVENT_CLICK || !thing) return;
  auto* tapped = dynamic_cast<const MetaItem*>(thing->Meta);
  if (!tapped) return;
  // The type of the open data must be the one that the opened panel reads: a TipsEquipViewModel
  // for equipment, the bare item pointer for the rest. A box inside a box is therefore explained
  // as a plain item.
  if (ItemLook::IsEquipment(*tapped)) {
    OpenOtherPanel(PanelID::TipsEquipPanel, TipsEquipViewModel{tapped, false});
  } else {
    OpenOtherPanel(PanelID::TipsItemPanel, tapped);
  }
}

// Equipment

void TipsEquipPanel::InitLanguage() {
  // Only the key is fixed text; ShowProperties writes the two values beside it.
  window->mainPropertyTitle->keyText->SetText(LocalizationManager::GetContent("equipInfoAttribute"));
  window->subPropertyTitle->SetText(LocalizationManager::GetContent("equipInfoAddAttribute"));
  window->title->SetText(LocalizationManager::GetContent("public302"));
}

void TipsEquipPanel::UpdatePanelData() {
  auto* given = OpenData<TipsEquipViewModel>();
  if (!given || !given->itemMeta) return;
  const MetaItem& item = *given->itemMeta;
  ShowItem(*window, item, *window->name);
  std::string name = item.itemName;
  constexpr const char* perfectKey = "equipQuiltyLevel5";
  if (given->usePerfectShow) name = LocalizationManager::GetContent(perfectKey) + name;
  window->name->SetText(name);
  window->desc->SetText(item.itemDesc);
  constexpr auto firstSlot = MetaItem::ItemFunctionTypeEnum::Hero_Equip_Helmet;
  // Counts from 1 at the helmet: the helmet reads "equipType1", and the function two places after
  // it "equipType3". The enum's order and the numbering of the texts must therefore stay in step.
  int32_t slot = static_cast<int32_t>(item.itemFunction) - static_cast<int32_t>(firstSlot) + 1;
  window->location->SetText(LocalizationManager::GetContent("equipType" + ToText(slot)));
  // For equipment `param1` is the level, not a list of rewards.
  window->lv->SetText("Lv." + item.param1);
  // An empty path still has to be passed, as it takes away the effect of the item shown before.
  ShowEffect(given->usePerfectShow ? ItemLook::EquipmentEffect(item.color) : "");
  ShowProperties(item);
}

void TipsEquipPanel::ShowEffect(const std::string& path) {
  // The old component goes before a new one is made, so the container never serves two of them.
  _loadEffectComponent = nullptr;
  if (path.empty()) return;
  constexpr int32_t queueStep = 3;
  _loadEffectComponent = std::make_unique<UIPanelEffectLoadComponent>(window->UIRootPanel(), queueStep);
  _loadEffectComponent->LoadTemplate(path, window->effectContainer,
                                     {.updatePos = true, .updateRot = true, .updateScale = true});
}

// For equipment `param2` pairs a property id with its value. Entry 0 is the main property, the
// others are the additional ones.
void TipsEquipPanel::ShowProperties(const MetaItem& item) {
  // Null past the end of the list, so callers need no size check of their own before they read
  // `param2[i]`.
  auto propertyOf = [&](size_t i) {
    return i < item.param2.size() ? MetaProperty::Get(item.param2[i].a) : nullptr;
  };
  if (const MetaProperty* main = propertyOf(0)) {
    window->mainPropertyTitle->value1Text->SetText(main->Desc());
    window->mainPropertyTitle->value2Text->SetText(ToText(item.param2[0].b));
  }
  // Row i shows entry i + 1. With four rows and three entries, rows 0 and 1 show entries 1 and 2,
  // and rows 2 and 3 are hidden; entries beyond the last row are not shown.
  for (size_t i = 0; i < window->subPropertyItem.size(); i++) {
    UIKeyValueTextComponent& row = *window->subPropertyItem[i];
    const MetaProperty* property = propertyOf(i + 1);
    row.object.SetActive(property);
    if (property) row.UpdateShowText(property->Desc(), ValueText(*property, item.param2[i + 1].b));
  }
}

}  // namespace

// One processor for each panel; a further panel needs its own entry here.
ProcessorList TipsModule::ListProcessors() {
  return New<UIProcessor<TipsItemPanel>, UIProcessor<TipsTreasureBoxPanel>, UIProcessor<TipsEquipPanel>>();
}

}  // namespace HotFix_Project
