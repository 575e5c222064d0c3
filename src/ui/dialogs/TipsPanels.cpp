#include "ui/dialogs/TipsPanels.h"

#include "Code/Framework/texts/Localization.h"
#include "Code/Framework/texts/StringUtils.h"
#include "config/ItemTables.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "ui/dialogs/ItemLook.h"
#include "ui/effects/PanelEffects.h"
#include "ui/lists/BaseItemDataWindow.h"
#include "ui/lists/UIBaseListComponent.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/text/KeyValueTexts.h"
#include "ui/widgets/UIAtlasSpriteWrapper.h"

namespace HotFix_Project {

using Engine::Label, Engine::Ref, Engine::SpriteWidget, Engine::ToText;
using Game::Meta::ItemSoul, Game::Meta::MetaItem, Game::Meta::MetaProperty, Game::Meta::MetaReward;

namespace {

// What all of them show at their top.
template <class Window>
class ItemTipWindow : public PanelWindow<Window> {
 public:
  Engine::Ref<Engine::SpriteWidget> icon, quality;
  UIAtlasSpriteWrapper spriteWrapper{nullptr};

  void InitShow(Engine::Object* object) override {
    PanelWindow<Window>::InitShow(object);
    spriteWrapper.Init(icon, UIAtlasConst::ITEM_QUERY_ATLAS);
  }
  void Dispose() override {
    spriteWrapper.Dispose();
    PanelWindow<Window>::Dispose();
  }
};

// Open data: const MetaItem*

class TipsItemWindow : public ItemTipWindow<TipsItemWindow> {
 public:
  Engine::Ref<Engine::Label> innerLabel, nameLabel, descLabel, title;
  static constexpr Engine::Binding bindings[] = {
      Engine::Bind<&TipsItemWindow::innerLabel>(), Engine::Bind<&TipsItemWindow::nameLabel>(),
      Engine::Bind<&TipsItemWindow::descLabel>(),  Engine::Bind<&TipsItemWindow::title>(Engine::Place::Title),
      Engine::Bind<&TipsItemWindow::icon>(),       Engine::Bind<&TipsItemWindow::quality>(),
  };
};
class TipsItemPanel : public UIPanel<PanelID::TipsItemPanel, TipsItemWindow> {
 protected:
  void InitLanguage() override;
  void UpdatePanelData() override;
};

// Open data: const MetaItem*

class TipsTreasureBoxWindow : public ItemTipWindow<TipsTreasureBoxWindow> {
 public:
  Engine::Ref<Engine::Label> descLabel, title;
  Engine::Ref<UIGridListComponent> grid;
  static constexpr Engine::Binding bindings[] = {
      Engine::Bind<&TipsTreasureBoxWindow::icon>(),
      Engine::Bind<&TipsTreasureBoxWindow::quality>(),
      Engine::Bind<&TipsTreasureBoxWindow::descLabel>(),
      Engine::Bind<&TipsTreasureBoxWindow::title>(Engine::Place::Title),
      Engine::Bind<&TipsTreasureBoxWindow::grid>(Engine::Place::List),
  };
};
class TipsTreasureBoxPanel : public UIPanel<PanelID::TipsTreasureBoxPanel, TipsTreasureBoxWindow> {
 protected:
  void InitLanguage() override;
  void UpdatePanelData() override;
  void AddEvent() override;

 private:
  void OnTeresureBoxItemEvent(IItemData& item, int32_t eventType, const std::any& parameter);
};

class TipsEquipWindow : public ItemTipWindow<TipsEquipWindow> {
 public:
  Engine::Ref<Engine::Label> subPropertyTitle, desc, name, lv, location, title;
  Engine::Ref<UIKeyValue2TextComponent> mainPropertyTitle;
  Engine::Ref<Engine::Object> effectContainer;
  std::vector<Engine::Ref<UIKeyValueTextComponent>> subPropertyItem;  // as many as the template has room for
  static constexpr Engine::Binding bindings[] = {
      Engine::Bind<&TipsEquipWindow::subPropertyTitle>(),
      Engine::Bind<&TipsEquipWindow::desc>(),
      Engine::Bind<&TipsEquipWindow::name>(),
      Engine::Bind<&TipsEquipWindow::lv>(),
      Engine::Bind<&TipsEquipWindow::location>(),
      Engine::Bind<&TipsEquipWindow::title>(Engine::Place::Title),
      Engine::Bind<&TipsEquipWindow::mainPropertyTitle>(),
      Engine::Bind<&TipsEquipWindow::icon>(),
      Engine::Bind<&TipsEquipWindow::quality>(),
      Engine::Bind<&TipsEquipWindow::effectContainer>(Engine::Place::Hidden),
      Engine::Bind<&TipsEquipWindow::subPropertyItem>(),
  };
};
class TipsEquipPanel : public UIPanel<PanelID::TipsEquipPanel, TipsEquipWindow> {
 protected:
  void InitLanguage() override;
  void UpdatePanelData() override;

 private:
  void ShowProperties(const Game::Meta::MetaItem& item);
  void ShowEffect(const std::string& path);
  std::unique_ptr<UIPanelEffectLoadComponent> _loadEffectComponent;
};

template <class Window>
void ShowItem(Window& window, const MetaItem& item, Label& name) {
  window.spriteWrapper.SetSpriteName(item.icon);
  window.quality->SetSpriteName(ItemLook::Frame(item.color));
  name.SetColor(ItemLook::NameColor(item.color));
}

// One of the things that a treasure box may hold.
class BoxItemRow : public ItemRow<BoxItemRow, ItemSoul> {
 public:
  Ref<SpriteWidget> icon, quality;
  Ref<Label> nameLabel, countLabel;
  static constexpr Engine::Binding bindings[] = {
      Engine::Bind<&BoxItemRow::icon>(), Engine::Bind<&BoxItemRow::quality>(),
      Engine::Bind<&BoxItemRow::nameLabel>(), Engine::Bind<&BoxItemRow::countLabel>()};

 protected:
  void Show(ItemSoul& thing) override {
    sprite.Init(icon, {});
    sprite.SetSpriteName(thing.Icon);
    quality->SetSpriteName(ItemLook::Frame(thing.Quality));
    auto* item = dynamic_cast<const MetaItem*>(thing.Meta);  // whose name says how much is in it
    nameLabel->SetText(item ? item->itemName : thing.Name);
    nameLabel->SetColor(ItemLook::NameColor(thing.Quality));
    countLabel->SetText("×" + ToText(thing.Count));
  }

 private:
  UIAtlasSpriteWrapper sprite{nullptr};
};

// Currencies look like the items that give them.
void AddCurrencies(const MetaReward& reward, std::vector<ItemSoul>& things) {
  using Currency = GameCurrencyEnum;
  constexpr std::tuple<Currency, const char*, const char*> looks[] = {
      {Currency::CURRENCY_GIVE_GOLD, "icon_gold", "itemNameDiamond"},
      {Currency::CURRENCY_DOLLAR, "icon_banknote", "itemNameGold"},
      {Currency::CURRENCY_STAMINA, "icon_xingdongli", "itemNameStamina"},
  };
  for (size_t i = 0; i < reward.type.size(); i++)
    for (auto [currency, icon, name] : looks)
      if (reward.type[i] == RewardTypeEnum::REWARD_RESOURCE &&
          reward.item[i] == static_cast<int32_t>(currency)) {
        things.emplace_back(reward.item[i], 0, icon, "", 1, "", nullptr);
        things.back().Name = LocalizationManager::GetContent(name, reward.count[i]);
      }
}

// The rewards that the box names in `param1`, then the items in `param2`.
std::vector<ItemSoul> GetTreasureBoxItemList(const MetaItem& box) {
  std::vector<ItemSoul> things;
  for (const auto& [id, number] : StringUtils::ParseToDictionary(box.param1, ',', '|'))
    if (const MetaReward* reward = MetaReward::Get(id)) {
      AddCurrencies(*reward, things);
      for (ItemSoul& thing : reward->GetAllRewardSoul()) things.push_back(std::move(thing));
    }
  for (const auto& [id, count] : box.param2)
    if (const MetaItem* item = MetaItem::Get(id))
      things.emplace_back(id, item->color, item->icon, item->name, static_cast<int32_t>(count), item->desc,
                          item);
  return things;
}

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
  window->descLabel->SetText(item->itemDesc);
  window->innerLabel->object.SetActive(item->ShouldShowInnerCount);
  window->innerLabel->SetText(item->innerStr);
}

// Treasure boxes

void TipsTreasureBoxPanel::InitLanguage() {
  window->grid->ItemFactory = std::make_shared<ItemDataFactory<BoxItemRow>>();
}
void TipsTreasureBoxPanel::AddEvent() {
  OnEvent(window->grid, &UIGridListComponent::OnItemEventAction,
          &TipsTreasureBoxPanel::OnTeresureBoxItemEvent);
}

void TipsTreasureBoxPanel::UpdatePanelData() {
  const auto* box = OpenData<MetaItem>();
  if (!box) return;
  ShowItem(*window, *box, *window->title);
  window->title->SetText(box->itemName);
  window->descLabel->SetText(box->itemDesc);
  window->grid->SetDataList(MakeDataList(GetTreasureBoxItemList(*box)));
}

void TipsTreasureBoxPanel::OnTeresureBoxItemEvent(IItemData& item, int32_t eventType, const std::any&) {
  const ItemSoul* thing = item.Data().As<ItemSoul>();
  if (eventType != ItemDataConst::ITEM_EVENT_CLICK || !thing) return;
  auto* tapped = dynamic_cast<const MetaItem*>(thing->Meta);
  if (!tapped) return;
  if (ItemLook::IsEquipment(*tapped)) {
    OpenOtherPanel(PanelID::TipsEquipPanel, TipsEquipViewModel{tapped, false});
  } else {
    OpenOtherPanel(PanelID::TipsItemPanel, tapped);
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
  int32_t slot = static_cast<int32_t>(item.itemFunction) - static_cast<int32_t>(firstSlot) + 1;
  window->location->SetText(LocalizationManager::GetContent("equipType" + ToText(slot)));
  window->lv->SetText("Lv." + item.param1);
  ShowEffect(given->usePerfectShow ? ItemLook::EquipmentEffect(item.color) : "");
  ShowProperties(item);
}

void TipsEquipPanel::ShowEffect(const std::string& path) {
  _loadEffectComponent = nullptr;
  if (path.empty()) return;
  constexpr int32_t queueStep = 3;
  _loadEffectComponent = std::make_unique<UIPanelEffectLoadComponent>(window->UIRootPanel(), queueStep);
  _loadEffectComponent->LoadTemplate(path, window->effectContainer,
                                     {.updatePos = true, .updateRot = true, .updateScale = true});
}

void TipsEquipPanel::ShowProperties(const MetaItem& item) {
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
