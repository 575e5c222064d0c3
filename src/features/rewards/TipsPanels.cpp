/*
 * Fills three windows that explain an item to the player: a plain item, a treasure box with its
 * possible contents, and a piece of equipment. Opening one hands it its open data, UpdatePanelData
 * reads that and returns early when there is none, and ShowItem then sets the icon, frame and name
 * colour that the three have in common. The box window also builds a list of rewards for its grid,
 * and a tap on a row leads on to one of the other two windows. Equipment differs in its open data,
 * a TipsEquipViewModel instead of a bare item pointer, so whoever opens that window must wrap the
 * item.
 */
#include "features/rewards/TipsPanels.h"

#include "Code/Framework/texts/Localization.h"
#include "Code/Framework/texts/StringUtils.h"
#include "config/HeroLearning.h"
#include "config/ItemTables.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "features/rewards/RewardUtils.h"
#include "ui/dialogs/ItemLook.h"
#include "ui/effects/PanelEffects.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/RowsOf.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelID.h"
#include "ui/text/KeyValueTexts.h"
#include "ui/widgets/ItemIcons.h"

namespace HotFix_Project {

using Engine::Label, Engine::Ref, Engine::SpriteWidget, Engine::ToText;
using Game::Meta::MetaItem, Game::Meta::MetaProperty;

namespace {

// What all of them show at their top.
template <class Parts>
class ItemTipWindow : public WindowOf<Parts> {
 public:
  UIAtlasSpriteWrapper spriteWrapper{nullptr};

  void InitShow(Engine::Object* object) override {
    // The base goes first, because the wrapper takes the icon out of the window's parts.
    WindowOf<Parts>::InitShow(object);
    spriteWrapper.Init(this->icon, UIAtlasConst::ITEM_QUERY_ATLAS);
  }
  void Dispose() override {
    // The reverse order of InitShow: the wrapper works on the icon, which belongs to the base
    // window.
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
  Ref<ItemSpriteShow> icon;
  Ref<SpriteWidget> quality;
  Ref<Label> nameLabel, countLabel, innerLabel;
};

// One of the things that a treasure box may hold.
class BoxItemRow : public RowOf<BoxItemParts, BaseRewardInfo> {
  void Show(BaseRewardInfo& reward) override {
    // Rows 0, 2, 4 have the background and 1, 3, 5 do not. It is set both on and off, so the look
    // depends on the present index alone.
    bg->SetActive(Index() % 2 == 0);
    RewardUtils::UpdateRewardShowInfo(
        &reward,
        {.icon = icon, .name = nameLabel, .quality = quality, .count = countLabel, .innerCount = innerLabel});
  }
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
  void AddEvent() override { OnRow(window->grid, &TipsTreasureBoxPanel::Explain); }

 private:
  void Explain(BaseRewardInfo& reward, Engine::Object& row);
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
  // Owned by the panel and none while no effect is shown. ShowEffect replaces it at each update.
  std::unique_ptr<UIPanelEffectLoadComponent> _loadEffectComponent;
};

// The name label is handed in because the windows keep it under different names; the box window
// uses its title. Only its colour is set here, and the text is left to the caller, since equipment
// may put a word before the name.
template <class Window>
void ShowItem(Window& window, const MetaItem& item, Label& name) {
  window.spriteWrapper.SetSpriteName(item.icon);
  window.quality->SetSpriteName(ItemLook::Frame(item.color));
  name.SetColor(ItemLook::NameColor(item.color));
}

// The rewards that the box names in `param1`, then the items in `param2`.
RewardList GetTreasureBoxItemList(const MetaItem& box) {
  // Of each pair in `param1` only the id is used, as the id of a reward whose contents are then
  // listed. The number beside it is dropped.
  std::vector<int32_t> rewards;
  for (const auto& [id, number] : StringUtils::ParseToDictionary(box.param1, ',', '|')) rewards.push_back(id);
  RewardList things = RewardUtils::ConvertToRewardList(rewards);
  // For a box, `param2` holds item ids and counts. The same field holds property ids and values
  // when the item is equipment, see ShowProperties.
  for (const auto& [id, count] : box.param2)
    things.push_back(RewardUtils::GetReward(id, static_cast<int64_t>(count), RewardTypeEnum::REWARD_ITEM));
  // Done last, so that it covers what came from both sources.
  std::erase_if(things, [](const RewardPtr& thing) { return !thing->IsLegalItem(); });
  return things;
}

// Shares are stored as fractions: 0.25 is multiplied to 25 and gets a percent sign, while a plain
// 30 stays 30.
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
  // The label is switched by the item's flag, and its text is set in either case, so nothing of an
  // earlier item stays in it.
  window->innerLabel->object.SetActive(item->ShouldShowInnerCount);
  window->innerLabel->SetText(item->innerStr);
}

// Treasure boxes

void TipsTreasureBoxPanel::UpdatePanelData() {
  const auto* box = OpenData<MetaItem>();
  if (!box) return;
  ShowItem(*window, *box, *window->title);
  window->title->SetText(box->itemName);
  window->descLabel->SetText(box->itemDesc);
  window->grid->SetDataList(MakeDataList(GetTreasureBoxItemList(*box)));
}

// Reacts to items alone. For a resource, a soldier or a hero in the box the cast gives null and
// the tap does nothing.
void TipsTreasureBoxPanel::Explain(BaseRewardInfo& reward, Engine::Object&) {
  auto* thing = dynamic_cast<const ItemRewardInfo*>(&reward);
  if (!thing) return;
  const MetaItem* item = thing->Meta();
  if (ItemLook::IsEquipment(*item)) {
    // The equipment window looks for a TipsEquipViewModel in its open data, and a bare item
    // pointer would leave it unfilled. The false shows the piece as it is, without the perfect
    // prefix and effect.
    OpenOtherPanel(PanelID::TipsEquipPanel, TipsEquipViewModel{item, false});
  } else {
    OpenOtherPanel(PanelID::TipsItemPanel, item);
  }
}

// Equipment

void TipsEquipPanel::InitLanguage() {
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
  // Counts from the helmet, which gives 1 and the text "equipType1"; the function after it gives
  // 2. This holds as long as the equipment functions follow the helmet in the enumeration in the
  // order of those texts.
  int32_t slot = static_cast<int32_t>(item.itemFunction) - static_cast<int32_t>(firstSlot) + 1;
  window->location->SetText(LocalizationManager::GetContent("equipType" + ToText(slot)));
  // For equipment `param1` is the level as text, whereas a treasure box keeps its rewards there.
  window->lv->SetText("Lv." + item.param1);
  // An empty path is passed on purpose when no effect is wanted, since ShowEffect then still
  // removes the one before.
  ShowEffect(given->usePerfectShow ? ItemLook::EquipmentEffect(item.color) : "");
  ShowProperties(item);
}

void TipsEquipPanel::ShowEffect(const std::string& path) {
  // Dropped before the path is looked at, so the effect of an earlier item goes even when the new
  // one has none, and two never stand at once.
  _loadEffectComponent = nullptr;
  if (path.empty()) return;
  constexpr int32_t queueStep = 3;
  _loadEffectComponent = std::make_unique<UIPanelEffectLoadComponent>(window->UIRootPanel(), queueStep);
  _loadEffectComponent->LoadTemplate(path, window->effectContainer,
                                     {.updatePos = true, .updateRot = true, .updateScale = true});
}

// The first entry of `param2` is the main property and the others are additional ones. With three
// entries and four rows, row 0 shows entry 1, row 1 shows entry 2, and rows 2 and 3 are hidden.
void TipsEquipPanel::ShowProperties(const MetaItem& item) {
  // Gives null past the end of the list, so a property that is found also means that `param2` may
  // be read at the same index.
  auto propertyOf = [&](size_t i) {
    return i < item.param2.size() ? MetaProperty::Get(item.param2[i].a) : nullptr;
  };
  if (const MetaProperty* main = propertyOf(0)) {
    window->mainPropertyTitle->value1Text->SetText(main->Desc());
    window->mainPropertyTitle->value2Text->SetText(ToText(item.param2[0].b));
  }
  for (size_t i = 0; i < window->subPropertyItem.size(); i++) {
    UIKeyValueTextComponent& row = *window->subPropertyItem[i];
    const MetaProperty* property = propertyOf(i + 1);
    row.object.SetActive(property);
    if (property) row.UpdateShowText(property->Desc(), ValueText(*property, item.param2[i + 1].b));
  }
}

}  // namespace

ProcessorList TipsModule::ListProcessors() {
  return New<UIProcessor<TipsItemPanel>, UIProcessor<TipsTreasureBoxPanel>, UIProcessor<TipsEquipPanel>>();
}

}  // namespace HotFix_Project
