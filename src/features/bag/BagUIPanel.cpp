// Bag and shop: two pages of cells by categories. What is said of the chosen one opens below its row.
#include <algorithm>
#include <array>

#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/texts/Localization.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/kit/ScrollView.h"
#include "features/bag/BagCells.h"
#include "features/bag/BagItemSelectSubWindow.h"
#include "features/bag/BagModules.h"
#include "features/bag/BagPages.h"
#include "features/resources/CurrencyGameData.h"
#include "features/rewards/TipsPanels.h"
#include "model/GameData.h"
#include "schema/messages/items.h"
#include "schema/records.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/lists/RowsOf.h"
#include "ui/lists/UIReuseGridListComponent.h"
#include "ui/lists/UIToggleGroup.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelID.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

using namespace Engine;
using namespace Game::Protocols;
using Game::Meta::MetaItem, Game::Meta::MetaShop;

namespace {

struct BagUIParts {
  Ref<UIToggleGroup> tab, categoryGrid;
  RowsOf<BagItemDataWindow, UIReuseGridListComponent> bagGrid;
  RowsOf<BagShopItemDataWindow, UIReuseGridListComponent> shopGrid;
  Ref<Object> selectedView;  // a BagItemSelectSubWindow, as large as the gap and the row above it
  Ref<Label> titleLabel, currencyText;
  Ref<Object> addGoldBtn;
};

// Control runs from the page tab to the category to the cells: OnSelectPage sets the page,
// OnSelectTab collects its cells, and Choose shows them with or without the detail view. Whatever
// replaces the cells must call Choose afterwards, because the chosen place is an index into them.
// State changes go through ShowAgain, which drops the choice only if something visible differs.
class BagUIPanel : public UIPanel<PanelID::BagPanel, WindowOf<BagUIParts>> {
 public:
  void OnUpdateBag() {
    if (IsOpen() && page->type == BagPageTypeEnum::PAGE_BAG) ShowAgain();
  }

 private:
  void InitLanguage() override {
    for (int32_t i = 0; i < std::ssize(ItemPage::all); i++)
      window->tab->SetTitle(i, LocalizationManager::GetContent(ItemPage::all[i].title));
    detail.InitShow(window->selectedView);
    // The buttons' own click actions go through Buy, which stores the order for the current choice
    // before the usual price check and question start.
    detail.buyCostBtn.OnClickAction = [this] { Buy<CgItemBuy>(detail.buyCostBtn); };
    detail.buyAndUseCostBtn.OnClickAction = [this] { Buy<CgItemBuyAndUse>(detail.buyAndUseCostBtn); };
  }
  void AddEvent() override {
    window->tab->IsActive = window->categoryGrid->IsActive = true;
    OnEvent(window->tab, &UIToggleGroup::onSelect, &BagUIPanel::OnSelectPage);
    OnEvent(window->categoryGrid, &UIToggleGroup::onSelect, &BagUIPanel::OnSelectTab);
    // Both grids are wired once, though only the one of the current page is active.
    for (const Ref<UIReuseGridListComponent>& grid : Grids()) {
      OnEvent(grid, &UIReuseGridListComponent::OnItemEventAction, &BagUIPanel::OnCellEvent);
      OnEvent(grid, &UIReuseGridListComponent::OnValidateDataDoneAction, &BagUIPanel::BringIntoView);
    }
    OnClick(detail.useBtn, &BagUIPanel::Use);
    OnClick(window->addGoldBtn, &BuyUtils::TellNoRecharge);
    OnMessage<ME_NetConnectStateChange>(&BagUIPanel::KeepChoice);
    OnMessage(&BagUIPanel::OnItemBuyEvent);
    OnMessage(&BagUIPanel::OnItemBuyAndUseEvent);
    OnState({State::Player::shopModule, State::ShopModule::histories, State::Any}, &BagUIPanel::OnShopEvent);
    OnState({State::Player::currencyModule, State::CurrencyModule::currencyMap, State::Any},
            &BagUIPanel::ShowCurrencies);
  }
  void UpdatePanelData() override {
    ShowCurrencies();
    const MetaItem* wanted = OpenData<MetaItem>();
    // An item he has none of opens the shop, at index 1; otherwise the bag, at index 0.
    const bool isForSale = wanted && GameData::Instance().BagData->GetItemCount(wanted->id) == 0;
    window->tab->SetOption(isForSale ? 1 : 0, true);
    if (!wanted) return;
    // Only the shop needs its category turned: the bag starts with TAB_ALL, which holds every
    // item. TabOf and PlaceOf read the page and cells that the tab handlers set, so the search
    // comes last.
    if (isForSale) window->categoryGrid->SetOption(TabOf(*wanted), true);
    Choose(PlaceOf([wanted](const Datum& cell) { return ItemPage::ItemIn(cell) == wanted; }));
  }
  // The login has told of each thing anew, and nothing was chosen any more. The link may be lost again before its end.
  void KeepChoice() {
    // What was kept earlier stays as it is. After a first loss the updates of a login may already
    // have closed the choice, and a second loss must not wipe it.
    if (chosen == nothing) return;
    kept = cells[static_cast<size_t>(chosen)];
    keptCount = detail.Count();
  }
  void OnLoggedInAgain() override {
    KeepChoice();  // he may have chosen something since
    // Collected anew even if nothing seems changed, so that the search below compares the kept
    // cell with the present state.
    cells = page->cells(tab);
    // Not what he has bought or used since, also where no answer came: a second touch would do it once more.
    Choose(PlaceOf([this](const Datum& cell) {
      // A stack kept at 5 that now has 4 is not chosen again. Likewise an offer bought 2 times
      // before and 3 times now: -3 is less than -2.
      return kept && IdOf(cell) == IdOf(kept) && LeftOf(cell) >= LeftOf(kept);
    }));
    // Has to follow Choose, which puts the slider back to 1 through UpdateShowInfo.
    if (chosen != nothing) detail.sliderInputComponent->UpdateVaule(keptCount);
    kept = {};
  }
  // Takes real cells only, as a free one has neither stack nor row. Stack ids and shop row ids are
  // never mixed in a comparison, since a change of tab or page clears what was kept.
  static std::string IdOf(const Datum& cell) {
    if (auto* held = cell.As<BagItemViewModel>()) return held->ItemVM->Id;
    return ToText(cell.As<ShopItemViewModel>()->Meta->id);
  }
  // Each one that he uses or buys is one less.
  static int32_t LeftOf(const Datum& cell) {
    if (auto* held = cell.As<BagItemViewModel>()) return held->ItemVM->Count;
    // Negated so that on both pages a smaller number means that something was used or bought.
    return -cell.As<ShopItemViewModel>()->BugCount;
  }

  // ---- what is shown

  std::array<Ref<UIReuseGridListComponent>, 2> Grids() const { return {window->bagGrid, window->shopGrid}; }
  // The page's distance from the start of the table picks the grid, so Grids must list them in the
  // same order as ItemPage::all.
  UIReuseGridListComponent& Grid() const { return *Grids()[static_cast<size_t>(page - ItemPage::all)]; }
  template <class Test>
  int32_t PlaceOf(Test test) const {
    auto found = std::ranges::find_if(cells, test);
    return found == cells.end() ? nothing : static_cast<int32_t>(found - cells.begin());
  }
  int32_t TabOf(const MetaItem& item) const {
    // For a shop item this finds its own category, as TAB_HOT matches no bag type. An item of none
    // of the tabs gets the first one.
    auto found = std::ranges::find_if(page->tabs, [&](auto tab) { return ItemPage::IsOfTab(item, tab); });
    return found == page->tabs.end() ? 0 : static_cast<int32_t>(found - page->tabs.begin());
  }

  void OnSelectPage(Object&, int32_t index, bool) {
    // Set before anything else, because Grid() and the tab titles below depend on it.
    page = &ItemPage::all[index];
    window->titleLabel->SetText(LocalizationManager::GetContent(page->title));
    for (const Ref<UIReuseGridListComponent>& grid : Grids()) {
      grid->object.SetActive(grid == &Grid());
      if (grid->emptyHint) grid->emptyHint->object.SetActive(false);
    }
    for (size_t i = 0; i < page->tabs.size(); i++)
      window->categoryGrid->SetTitle(static_cast<int32_t>(i),
                                     LocalizationManager::GetContent(BagUtils::GetBagTabName(page->tabs[i])));
    // Starts the page at its first category; the handler of that selection, OnSelectTab, fills the
    // cells.
    window->categoryGrid->SetOption(0, true);
  }
  void OnSelectTab(Object&, int32_t index, bool) {
    // He has moved on, so a login under way must not bring back a choice from another tab.
    kept = {};
    tab = page->tabs[static_cast<size_t>(index)];
    cells = page->cells(tab);
    Grid().ShowFromStart(nullptr);
    Choose(nothing);
  }
  // The player reads on where he was; nothing is chosen any more. A login tells also of what is as it was.
  void ShowAgain() {
    auto now = page->cells(tab);
    // With equal ids, counts and expiry times the grid, the choice and the slider are left alone,
    // so an update that changes nothing he sees doesn't close the detail view.
    if (std::ranges::equal(now, cells, {}, &LookOf, &LookOf)) return;
    cells = std::move(now);
    Choose(nothing);
  }
  static std::tuple<std::string, int32_t, int64_t> LookOf(const Datum& cell) {
    auto* held = cell.As<BagItemViewModel>();
    // Offers have no expiry here and give 0, so they differ only by row and by how often they were
    // bought.
    return {IdOf(cell), LeftOf(cell), held ? held->ItemVM->ExpireTime : 0};
  }

  void Choose(int32_t place) {
    chosen = place;
    // The gap goes into a copy. The cells themselves stay without it, so places found in them
    // remain valid.
    std::vector<Datum> shown = cells;
    if (chosen == nothing) {
      detail.HideView();
    } else {
      // With 4 columns and place 5 chosen, next is (5 / 4 + 1) * 4 = 8: 12 free cells, 3 rows, go
      // in before index 8, right below the chosen row.
      const int32_t columns = Grid().columnLimit, next = (chosen / columns + 1) * columns;
      // In the last row there is nothing below to push down, so no free cells are added: with 10
      // cells and place 9, next is 12.
      if (next < std::ssize(shown))
        shown.insert(shown.begin() + next, static_cast<size_t>(columns * BagItemSelectSubWindow::rows),
                     page->freeCell());
      const auto* held = Chosen<BagItemViewModel>();
      detail.UpdateShowInfo(*ItemPage::ItemIn(cells[static_cast<size_t>(chosen)]), page->type,
                            held ? held->ItemVM->Count : 0);
      detail.PlaceIn(Grid(), chosen);
    }
    Grid().SetDataList(MakeDataList(shown));
    // The gap lies behind the chosen cell, so its place is the same in the grid as among the
    // cells.
    Grid().SetSelectedIndex(chosen);
  }
  template <class Cell>
  const Cell* Chosen() const {
    return chosen == nothing ? nullptr : cells[static_cast<size_t>(chosen)].As<Cell>();
  }
  // Called when the grid reports its data as validated, not by Choose itself, and does nothing
  // while the detail view is closed.
  void BringIntoView() {
    if (chosen != nothing) UIUtil::SpringInView(*Grid().scrollView, *window->selectedView);
  }

  void OnCellEvent(IItemData& row, int32_t event, const std::any&) {
    if (event != ItemDataConst::ITEM_EVENT_CLICK) return;
    kept = {};
    // Searched among the cells because the row's index in the grid would count the gap too. A free
    // cell is not among them, so touching the gap closes the view.
    const int32_t place = PlaceOf([&](const Datum& cell) { return cell == row.Data(); });
    const MetaItem* item = ItemPage::ItemIn(row.Data());
    // Equipment has a panel of its own. Choose(nothing) closes the detail view and clears the
    // mark, so the mark on the touched cell is set after it; chosen stays at nothing.
    if (page->type == BagPageTypeEnum::PAGE_BAG && item && ItemLook::IsEquipment(*item)) {
      Choose(nothing);
      Grid().SetSelectedIndex(place);
      return OpenOtherPanel(PanelID::TipsEquipPanel, TipsEquipViewModel{item, false});
    }
    // Touching the chosen cell a second time closes it.
    Choose(place == chosen ? nothing : place);
  }

  void ShowCurrencies() {
    window->currencyText->SetText(
        ToText(GameData::Instance().CurrencyData->GetCurrencyCount(GameCurrencyEnum::CURRENCY_GIVE_GOLD)));
    detail.ShowPrices();
  }
  void OnShopEvent() {
    if (page->type == BagPageTypeEnum::PAGE_SHOP) ShowAgain();
  }

  // ---- what is done with it

  void Use() {
    const auto* cell = Chosen<BagItemViewModel>();
    if (!cell) return;
    // The same test that greys the button in UpdateShowInfo; here it answers with a notice and
    // sends nothing.
    if (!BagUtils::CanBeUsed(*cell->Item())) return NoticeUtils::Refuse("该功能未开放");
    NetManager::Instance().SendOrTell(CgItemUse{.id = cell->ItemVM->Id, .count = detail.Count()});
  }

  // What he is asked about, whatever is chosen by the time he answers.
  template <class Request>
  void Buy(CostButton& button) {
    const auto* cell = Chosen<ShopItemViewModel>();
    if (!cell) return;
    // The order is copied into the action with its row and count. The action runs at once if no
    // question is needed, otherwise when he agrees; by then the panel may be closed, and nothing
    // is sent.
    button.OnConfirmAction = [this, order = Request{.shopMetaId = cell->Meta->id, .count = detail.Count()}] {
      if (IsOpen()) NetManager::Instance().SendOrTell(order);
    };
    BuyUtils::CostButtonDefaultBehaviour(button);
  }
  // The notice looks for a place where nothing can be pressed: the rows have moved up by then.
  void OnItemBuyEvent(const GcItemBuy& bought) {
    kept = {};  // a login that is still under way doesn't choose it again
    Grid().Update();
    if (const MetaItem* item = ItemOf(bought.shopMetaId))
      NoticeUtils::Tell("public650", ToText(bought.count), NameOf(*item));
  }
  void OnItemBuyAndUseEvent(const GcItemBuyAndUse& bought) {
    kept = {};
    Grid().Update();
    if (const MetaItem* item = ItemOf(bought.shopMetaId))
      NoticeUtils::Tell("public372", NameOf(*item), ToText(bought.count));
  }
  static const MetaItem* ItemOf(int32_t shopMetaId) {
    const MetaShop* offer = MetaShop::Get(shopMetaId);
    return offer ? MetaItem::Get(offer->itemId) : nullptr;
  }
  static std::string NameOf(const MetaItem& item) {
    const std::string color = BagUtils::GetNoticeColor(item.itemColor);
    // The closing tag ends the colour after the name, and is added only where a colour was opened.
    return color + BagUtils::GetItemText(item, item.name) + (color.empty() ? "" : "[-]");
  }

  static constexpr int32_t nothing = UIAbtractListComponent::NONE_SELECT_ITEM;
  BagItemSelectSubWindow detail;
  // Always points into ItemPage::all; Grid() relies on that to compute its index.
  const ItemPage* page = &ItemPage::all[0];
  BagItemTabTypeEnum tab = BagItemTabTypeEnum::TAB_ALL;
  std::vector<Datum> cells;  // without the gap
  // Valid only for the present cells, hence Choose after each change of them.
  int32_t chosen = nothing;  // its place among them
  Datum kept;  // what was chosen when the link was lost, until a login is complete or he chooses anew
  int32_t keptCount = 1;
};

// Writes down what comes and goes. What is new shows when the player looks again.
class BagUIProcessor : public UIProcessor<BagUIPanel> {
  // The first three listeners hear of whole items in the main bag. The path is then made one step
  // longer, so the fourth hears only of changed counts.
  void InitDiffEvents() override {
    constexpr int32_t mainBag = 1;
    Path path{State::Player::bagModule, State::BagModule::bags, mainBag, State::Bag::items, State::Any};
    DiffEventHandler::RegisterEventListener({this, &BagUIProcessor::OnItemAdd}, DiffType::Add, path);
    DiffEventHandler::RegisterEventListener({this, &BagUIProcessor::OnItemUpdate}, DiffType::Update, path);
    DiffEventHandler::RegisterEventListener({this, &BagUIProcessor::OnItemDel}, DiffType::Del, path);
    path.emplace_back(State::BagItem::count);
    DiffEventHandler::RegisterEventListener({this, &BagUIProcessor::OnItemCountUpdate}, DiffType::Update,
                                            path);
  }
  void OnItemAdd(const EventParam& change) { LogItem("OnItemAdd", change.Key, change.NewValue); }
  void OnItemDel(const EventParam& change) {
    LogItem("OnItemDel", change.Key, change.OldValue);
    Get<BagUIPanel>().OnUpdateBag();
  }
  void OnItemUpdate(const EventParam& change) {
    LogItem("OnItemUpdate", change.Key, change.NewValue);
    // Taken out and emptied in one step, so a change of count is logged once, with the id that
    // this event brings as its key. An update without a new count skips the line.
    if (auto counts = std::exchange(newCount, std::nullopt))
      Log(Format("【OnItemCountUpdate】itemId:{0}, oldcount: {1}, newcount: {2}",
                 {change.Key.As<std::string>().value_or(""), counts->first, counts->second}));
    Get<BagUIPanel>().OnUpdateBag();
  }
  // Whose it is comes right after it.
  void OnItemCountUpdate(const EventParam& change) {
    // Only held here: this event's key is the field, not the item, so the log waits for
    // OnItemUpdate.
    newCount.emplace(change.OldValue.As<int32_t>().value_or(0), change.NewValue.As<int32_t>().value_or(0));
  }
  static void LogItem(const char* what, const EventValue& id, const EventValue& record) {
    const auto item = record.As<MBagItemData>();
    Log(Format("【{0}】itemId:{1}, metaId:{2}",
               {what, id.As<std::string>().value_or(""), item ? item->metaId.value_or(0) : 0}));
  }
  // Filled between a count's event and the item's own, otherwise empty.
  std::optional<std::pair<int32_t, int32_t>> newCount;
};

}  // namespace

ProcessorList BagUIModule::ListProcessors() { return New<BagUIProcessor>(); }

}  // namespace HotFix_Project
