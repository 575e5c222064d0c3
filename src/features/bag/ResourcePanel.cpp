// Where the player gets more of a currency: from what he has in his bag, and else from the shop.
#include "Code/Framework/texts/Localization.h"
#include "config/ResourceUtils.h"
#include "features/bag/BagGameData.h"
#include "features/bag/BagModules.h"
#include "features/bag/BagUtils.h"
#include "features/bag/CostButton.h"
#include "features/resources/CurrencyGameData.h"
#include "features/resources/CurrencyUtils.h"
#include "model/GameData.h"
#include "schema/records.h"
#include "ui/dialogs/ItemLook.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/RowsOf.h"
#include "ui/lists/UIToggleGroup.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelPopupHandles.h"
#include "ui/widgets/UIAtlasSpriteWrapper.h"

namespace HotFix_Project {

using namespace Engine;
using Game::Meta::MetaItem;

namespace {

// One row of the list. Whether item is set decides between the two buttons of the row: use for
// what is held, buy for what isn't.
struct ResourceViewModule {
  const MetaItem* meta = nullptr;
  ItemViewModelPtr item;  // none: the shop sells it
};

struct ResourceItemParts {
  Ref<UITextImageScaleComponent> useBtn;
  Ref<Object> buyBtn;  // a CostButton
  Ref<Label> name, desc, count;
  Ref<SpriteWidget> itemBG, itemIcon;
};
// Shows one source. Both buttons raise the same event, chosen, and leave it to ResourcePanel to
// act on it; nothing is used or bought here.
class ResourceItemDataWindow : public RowOf<ResourceItemParts, ResourceViewModule> {
 public:
  static constexpr int32_t chosen = ItemDataConst::ITEM_EVENT_CUSTOM;  // one of its buttons was touched

  void InitShow(Object* object) override {
    RowOf::InitShow(object);
    picture.Init(itemIcon, UIAtlasConst::ITEM_QUERY_ATLAS);
    price.InitShow(buyBtn);
    price.SetDescText(LocalizationManager::GetContent("resourceInfo003"));
    // With OnClickAction set, the price button passes the tap on as it is, without asking about
    // the cost first.
    price.OnClickAction = [this] { Tell(chosen); };
    useBtn->label->SetText(LocalizationManager::GetContent("public708"));
    TouchEvents::Of(useBtn->object).Click.Add([this](Object&) { Tell(chosen); });
  }
  // The picture was set up with the row's itemIcon, so it is let go before the row itself.
  void Dispose() override {
    picture.Dispose();
    RowOf::Dispose();
  }

 private:
  void Show(ResourceViewModule& source) override {
    const MetaItem& meta = *source.meta;
    name->SetText(BagUtils::GetItemText(meta, meta.name));
    desc->SetText(BagUtils::GetItemText(meta, meta.desc));
    picture.SetSpriteName(meta.icon);
    itemBG->SetSpriteName(ItemLook::Frame(meta.color));
    // Count and use button go with a held item, the buy button with its absence, so a reused row
    // has to set all three each time.
    count->object.SetActive(source.item != nullptr);
    if (source.item) count->SetText(source.item->CountStr());
    useBtn->object.SetActive(source.item != nullptr);
    buyBtn->SetActive(!source.item);
    // CurrencyType is left at its default, CURRENCY_GIVE_GOLD, so the price is compared with that
    // balance and not with the currency that the panel lists.
    price.UpdateWindow(GameData::Instance().CurrencyData->GetCurrencyCount(price.CurrencyType), meta.price);
  }
  void ShowSelected(bool) override {}

  UIAtlasSpriteWrapper picture{nullptr};
  CostButton price;
};

struct ResourceParts {
  Ref<Label> goldNum;
  Ref<UIToggleGroup> toggles;  // food, wood, stone, iron and coins
  RowsOf<ResourceItemDataWindow> grid;
};

// Keeps the listed currency in a field: UpdatePanelData takes it from the open data, OnToggle may
// change it, and ShowSources draws the balance and the rows from it.
class ResourcePanel : public UIPanel<PanelID::ResourcePanel, WindowOf<ResourceParts>> {
  PanelShowModes GetPanelPopupShowMode() override {
    // The title comes from the open data and not from the field currency, so it doesn't depend on
    // UpdatePanelData having run, nor on the toggle chosen since.
    PanelShowModes modes = UIPanel::GetPanelPopupShowMode();
    modes[PanelPopupShowMode::ADD_COMMON_BG] = CommonBgInfo{
        .BgPath = "Res/UI/UITexture/Bag/bj002", .Title = CurrencyUtils::GetCurrencyShowName(Opened())};
    return modes;
  }
  void AddEvent() override {
    window->toggles->IsActive = true;
    OnEvent(window->toggles, &UIToggleGroup::onSelect, &ResourcePanel::OnToggle);
    OnEvent(window->grid, &UIGridListComponent::OnItemEventAction, &ResourcePanel::OnRowEvent);
    // A change of any entry in the currency map redraws the balance and builds the rows anew, as
    // the prices in them are coloured by what the player has.
    OnState({State::Player::currencyModule, State::CurrencyModule::currencyMap, State::Any},
            &ResourcePanel::ShowSources);
  }
  void UpdatePanelData() override {
    currency = Opened();
    // Only CURRENCY_DOLLAR selects the toggle for coins; each other currency selects the first
    // one.
    window->toggles->SetOption(currency == GameCurrencyEnum::CURRENCY_DOLLAR ? coins : food, false);
    ShowSources();
  }
  void OnLoggedInAgain() override { ShowSources(); }
  // Without open data the panel is about CURRENCY_DOLLAR.
  GameCurrencyEnum Opened() const {
    const auto* opened = OpenData<GameCurrencyEnum>();
    return opened ? *opened : GameCurrencyEnum::CURRENCY_DOLLAR;
  }
  // The others have no currency of their own.
  void OnToggle(Object&, int32_t toggle, bool) {
    if (toggle == coins) currency = GameCurrencyEnum::CURRENCY_DOLLAR;
    ShowSources();
  }
  void ShowSources() {
    window->goldNum->SetText(
        ResourceUtils::GetResourceShowStr(GameData::Instance().CurrencyData->GetCurrencyCount(currency)));
    window->grid->SetDataList(MakeDataList(SourcesOf(currency)));
  }
  // Goes through the whole item table and keeps what yields this currency. An item held in two
  // stacks gives two rows, each with its own count; one that isn't held gives a single row if the
  // shop has it, and none if it doesn't.
  static std::vector<ResourceViewModule> SourcesOf(GameCurrencyEnum currency) {
    std::vector<ResourceViewModule> sources;
    // CURRENCY_NONE has no items to look for, so the list is empty.
    if (currency == GameCurrencyEnum::CURRENCY_NONE) return sources;
    for (const MetaItem& meta : MetaItem::GetAll()) {
      if (!meta.IsFunctionMatch(CurrencyUtils::GetCurrencyItemFunction(currency))) continue;
      const auto held = GameData::Instance().BagData->GetItems(meta.id);
      for (const ItemViewModelPtr& item : held) sources.push_back({&meta, item});
      // The shop is asked only when the bag has none of the item, so an item never shows both as
      // usable and as for sale.
      if (held.empty() && MetaShopExtend::GetMetaByItemId(meta.id)) sources.push_back({&meta, nullptr});
    }
    return sources;
  }
  // In the bag it can be used, in the shop bought.
  void OnRowEvent(IItemData& row, int32_t event, const std::any&) {
    // The row's data may be of another type, in which case the pointer is null and the event is
    // ignored below.
    const auto* source = row.Data().As<ResourceViewModule>();
    if (event == ResourceItemDataWindow::chosen && source)
      OpenOtherPanel(PanelID::BagPanel, source->meta, true);
  }
  void OnClickReturnBtnOrMaskAction() override { HidePanel(); }

  // Places in toggles, counted from 0 in the order given at ResourceParts, so they have to change
  // along with the template.
  static constexpr int32_t food = 0, coins = 4;  // toggles
  GameCurrencyEnum currency = GameCurrencyEnum::CURRENCY_DOLLAR;
};

}  // namespace

ProcessorList ResourceModule::ListProcessors() { return New<UIProcessor<ResourcePanel>>(); }

}  // namespace HotFix_Project
