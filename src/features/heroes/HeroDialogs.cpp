/*
 * Runs the small windows that open over a hero: one picks an item of the bag for him, one buys
 * books of experience, one dismisses him. The picker is a single template, and two constant tables
 * of functions and text keys make it a window for skills or for equipment. The windows start from
 * the selection that Heroes() holds, send a request and close when its answer arrives. After a new
 * login they compare what they remembered with the fresh data, to find out whether a request was
 * carried out although its answer was lost. The Make functions at the end hand them out as
 * processors.
 */
#include "features/heroes/HeroDialogs.h"

#include <algorithm>

#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/texts/Localization.h"
#include "config/HeroTables.h"
#include "engine/base/Text.h"
#include "engine/input/Picker.h"
#include "engine/kit/Controls.h"
#include "features/bag/BagGameData.h"
#include "features/bag/CostButton.h"
#include "features/heroes/HeroGameData.h"
#include "features/heroes/HeroThings.h"
#include "features/heroes/HeroUtils.h"
#include "features/heroes/PanelID.h"
#include "features/resources/CurrencyGameData.h"
#include "model/GameData.h"
#include "schema/messages/heroes.h"
#include "schema/messages/items.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/SetTexts.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using namespace Engine;
using namespace Game::Protocols;
using Function = Game::Meta::MetaItem::ItemFunctionTypeEnum;
using Game::Meta::MetaHeroSkill, Game::Meta::MetaItem;

namespace {

// Something of the bag for the hero: a skill to learn, or equipment for the slot that he has chosen

struct ItemPicker {
  // A function instead of a value, because the slot in equipType is known only when the list is
  // drawn, while the tables below are constants.
  Function (*function)();  // what the items are for
  const char *title, *button, *done;
  std::string (*label)(const MetaItem& item);                               // on its cell
  // Must not return null: the callers look at the first character to see whether there is a
  // refusal.
  const char* (*refusal)(const MetaItem& item, const HeroViewModel& hero);  // a text's key, or empty
  IMessage (*request)(const std::string& heroId, int32_t itemId);
};

// The panel takes this table as a template argument by reference, which needs an object of static
// storage. Its lambdas must capture nothing, or they would not turn into plain function pointers.
constexpr ItemPicker skillBooks{
    .function = [] { return Function::Hero_Skill; },
    .title = "heroInfoPageSkill",
    .button = "heroText011",
    .done = "heroText001",
    .label = [](const MetaItem&) { return std::string(); },
    .refusal = [](const MetaItem&, const HeroViewModel&) { return ""; },
    .request = [](const std::string& heroId,
                  int32_t itemId) { return IMessage(CgLearnSkill{.heroId = heroId, .itemId = itemId}); },
};
constexpr ItemPicker equipment{
    .function = [] { return Heroes().equipType; },
    .title = "heroBtn009",
    .button = "heroBtn009",
    .done = "heroText022",
    .label = [](const MetaItem& item) { return "Lv." + item.param1; },
    .refusal =
        [](const MetaItem& item, const HeroViewModel& hero) {
          // A hero of level 12 is refused an item whose param1 is "15". A text that is no number
          // counts as 0 and so bars nobody.
          return hero.Level < ParseInt32(item.param1).value_or(0) ? "heroText023" : "";
        },
    .request = [](const std::string& heroId,
                  int32_t itemId) { return IMessage(CgPutOnEquip{.equipId = itemId, .heroId = heroId}); },
};

struct ItemPickerParts {
  Ref<Label> title;
  RowsOf<HeroThingCell> grid;
  Ref<Object> detail;
  Ref<Object> thing;  // described by a HeroThingWindow
  Ref<UITextImageScaleComponent> fitUpBtn;
};

// Each table gives a panel class of its own. The base depends on the template parameters, so its
// members have to be called through this, and window is brought in by the using line.
template <int32_t panelId, const ItemPicker& picker>
class ItemPickerPanel : public UIPanel<panelId, WindowOf<ItemPickerParts>> {
  using UIPanel<panelId, WindowOf<ItemPickerParts>>::window;

  void InitLanguage() override {
    SetTexts({{window->title, picker.title}, {window->fitUpBtn->label, picker.button}});
    thing.InitShow(window->thing);
  }
  void AddEvent() override {
    this->OnEvent(window->grid, &UIGridListComponent::OnItemEventAction, &ItemPickerPanel::OnCellEvent);
    this->OnClick(window->fitUpBtn, &ItemPickerPanel::Use);
    this->template OnMessage<ME_PlayerDataInitFinish>(&ItemPickerPanel::GoOnAfterLogin);
  }
  // The id is copied at opening, and the later steps ask for this hero again by it, so a change of
  // the selection does not redirect the request.
  void UpdatePanelData() override {
    heroId = Heroes().selectHeroID;
    ShowItems("");
  }
  void OnLoggedInAgain() override {
    if (!Heroes().HasHero(heroId)) return this->HidePanel();
    // Must be read before ShowItems puts a new list in the place of the old one.
    const ItemViewModelPtr wanted = chosen < items.size() ? items[chosen] : nullptr;
    // He ordered with 3 in the bag and now there are 2: the item was used, so the window closes.
    // Without an order count is 0, and no number of items falls below that.
    if (wanted && CountOf(*wanted) < count) return this->HidePanel();  // only the answer was lost
    ShowItems(wanted ? wanted->Id : "");
  }
  // The chosen one is this, or else the first.
  void ShowItems(const std::string& id) {
    items = GameData::Instance().BagData->GetItems(picker.function());
    // Choose, CountOf and Use read Meta without a test, so an item that has no table row must not
    // stay in the list.
    std::erase_if(items, [](const ItemViewModelPtr& item) { return !item->Meta; });
    window->detail->SetActive(!items.empty());
    const auto place = std::ranges::find(items, id, &ItemViewModel::Id);
    // With an empty list this chooses place 0, which does not exist; Choose then empties the grid
    // and stops.
    Choose(place == items.end() ? 0 : static_cast<size_t>(place - items.begin()));
  }

  void OnCellEvent(IItemData& cell, int32_t event, const std::any&) {
    if (event == ItemDataConst::ITEM_EVENT_CLICK) Choose(static_cast<size_t>(cell.Index()));
  }
  // Draws the whole grid again, because the mark of the chosen cell is part of the data of each
  // cell. The remembered count goes back to 0, since it belonged to an order for the former
  // choice.
  void Choose(size_t place) {
    chosen = place;
    count = 0;
    std::vector<HeroThingPlace> places;
    for (size_t i = 0; i < items.size(); i++) {
      const HeroThing shown(*items[i]->Meta);
      places.push_back({.icon = shown.icon,
                        .frame = HeroUtils::GetSkillQualityOnResolvePanel(shown.quality),
                        .label = picker.label(*items[i]->Meta),
                        .name = shown.name,
                        .isSelect = i == chosen});
    }
    window->grid->SetDataList(MakeDataList(places));
    // True when the list is empty; nothing below may touch items then.
    if (chosen >= items.size()) return;
    thing.Show(HeroThing(*items[chosen]->Meta));
    const HeroViewModelPtr hero = Heroes().GetHeroById(heroId);
    // The star reads the first character of the key: an empty text leaves the button as it is, any
    // other greys it. Without a hero no refusal is asked for.
    window->fitUpBtn->SetImageDisable(hero && *picker.refusal(*items[chosen]->Meta, *hero));
  }

  // Of a kind: the server chooses from which heap it takes one.
  static int32_t CountOf(const ItemViewModel& item) {
    return GameData::Instance().BagData->GetItemCount(item.Meta->id);
  }

  void Use() {
    if (chosen >= items.size()) return;
    const MetaItem& item = *items[chosen]->Meta;
    const HeroViewModelPtr hero = Heroes().GetHeroById(heroId);
    const char* refusal = hero ? picker.refusal(item, *hero) : "";
    // Asked again at the click, since he is fetched afresh here and the grey button shows only
    // what held when the item was chosen.
    if (*refusal) return NoticeUtils::Refuse(refusal);
    // Noted before the request leaves, so that OnLoggedInAgain has a number to compare with.
    count = CountOf(*items[chosen]);
    this->SendThen(picker.request(heroId, item.id), &ItemPickerPanel::HidePanel);
  }
  void OnClickReturnBtnOrMaskAction() override { this->HidePanel(); }

  std::string heroId;  // when he has left, another one is the chosen one
  std::vector<ItemViewModelPtr> items;
  // May lie outside items when the list is empty, so each use tests it first.
  size_t chosen = 0;
  int32_t count = 0;  // of the chosen kind, when he ordered it
  HeroThingWindow thing;
};

// That it is done is told also when the player has closed the window meanwhile.
template <int32_t panelId, const ItemPicker& picker, class Done>
class ItemPickerProcessor : public UIProcessor<ItemPickerPanel<panelId, picker>> {
  ListeningTable ListenModuleEvents() override {
    return {On<Done>([] { NoticeUtils::Tell(picker.done); })};
  }
};

// Chronicles that the player lacks

struct BuyExpBookParts {
  Ref<Label> buyLabel, buyCount;
  Ref<Object> thing;  // described by a HeroThingWindow
  Ref<UITextImageScaleComponent> subtractBtn, addBtn;
  Ref<Slider> expBar;
  Ref<Object> buyBtn;  // a CostButton
};
// Lets the player choose how many books to buy. The two buttons and the slider all end in Choose,
// which keeps the number, the slider and the price in step.
class BuyExpBookPanel : public UIPanel<PanelID::BuyExpPanel, WindowOf<BuyExpBookParts>> {
  void InitLanguage() override {
    buy.InitShow(window->buyBtn);
    SetTexts({{buy.innerButton->label, "resourceInfo003"}});
    buy.ForceShowCurrencyCount = true;
    buy.OnClickAction = [this] { Buy(); };
    thing.InitShow(window->thing);
  }
  void AddEvent() override {
    OnClick(window->subtractBtn, [this] { Choose(std::max(count - 1, 0)); });
    // The number stops at what he can pay. If he cannot pay even one, most is 0 and the 1 from the
    // opening stays.
    OnClick(window->addBtn, [this] { Choose(count < most ? count + 1 : count); });
    for (const auto& button : {window->subtractBtn, window->addBtn})
      TouchEvents::Of(button->object).countsTaps = true;
    OnEvent(window->expBar, &Slider::onChange, &BuyExpBookPanel::OnDragged);
    OnMessage<GcItemBuy>(&BuyExpBookPanel::HidePanel);
    OnMessage<ME_PlayerDataInitFinish>(&BuyExpBookPanel::GoOnAfterLogin);
  }
  void UpdatePanelData() override {
    // Without a table row the window closes at once; Choose and Buy test book again, as they can
    // still be called.
    book = MetaItem::Get(Heroes().expId);
    if (!book) return HidePanel();
    HeroThing described(*book);
    described.kind = LocalizationManager::GetContent("heroText019") + " " + book->param1;
    thing.Show(described);
    window->buyLabel->SetText(book->param1 + " " + LocalizationManager::GetContent("uiHeroUpgradeTextExp"));
    bought = GameData::Instance().BagData->FindBuyCount(HeroUtils::GetShopIDByMetaID(book->id));
    // A whole division: 250 diamonds at a price of 100 make 2. A price of 0 or less gives 0
    // instead of a division by zero.
    most = book->price > 0 ? SaturateToInt32(static_cast<double>(Diamonds() / book->price)) : 0;
    Choose(1);
  }
  void OnLoggedInAgain() override {
    // Both are read first, because UpdatePanelData counts the purchases anew and sets the number
    // back to 1.
    const int32_t wanted = count, before = bought;
    UpdatePanelData();
    if (bought > before) return HidePanel();  // only the answer was lost
    // Of 5 wanted books 3 remain if he can now pay only 3; if he can pay none, 1 remains, as at
    // the opening.
    Choose(std::min(wanted, std::max(most, 1)));
  }
  // The slider runs over shares of most: at 0.5 with most 10 the number is 5.
  void OnDragged(ProgressBar& bar) { Choose(SaturateToInt32(bar.Value() * static_cast<float>(most))); }
  // Does not check the range, that is left to the callers. With most at 0 the slider rests at 0
  // whatever the number is.
  void Choose(int32_t wanted) {
    if (!book) return;
    count = wanted;
    window->buyCount->SetText(ToText(count));
    window->expBar->SetValue(most > 0 ? static_cast<float>(count) / static_cast<float>(most) : 0, false);
    // Widened before the multiplication: 50000 books at 50000 each cost 2500000000, more than 32
    // bits with a sign can hold.
    buy.UpdateWindow(Diamonds(), int64_t{book->price} * count);
  }
  static int64_t Diamonds() {
    return GameData::Instance().CurrencyData->GetCurrencyCount(GameCurrencyEnum::CURRENCY_GIVE_GOLD);
  }
  // Does not close the window; that waits for GcItemBuy, so after a refusal the chosen number is
  // still there.
  void Buy() const {
    if (!IsOpen() || !book) return;
    NetManager::Instance().SendOrTell(
        CgItemBuy{.shopMetaId = HeroUtils::GetShopIDByMetaID(book->id), .count = count});
  }
  void OnClickReturnBtnOrMaskAction() override { HidePanel(); }

  const MetaItem* book = nullptr;
  int32_t count = 0, most = 0;  // most: that he can pay
  int32_t bought = 0;           // such books, until now
  HeroThingWindow thing;
  CostButton buy;
};

// His farewell: one of the books from which he learnt his skill stays

struct ResolveParts {
  Ref<Label> resolveLabel, resolveDes;
  Ref<Object> thing;  // described by a HeroThingWindow
  Ref<UITextImageScaleComponent> resolveBtn, canelBtn;
};
class ResolvePanel : public UIPanel<PanelID::ResolvePanel, WindowOf<ResolveParts>> {
  void InitLanguage() override {
    SetTexts({{window->resolveLabel, "rongheTitle"},
              {window->resolveDes, "heroText003"},
              {window->resolveBtn->label, "rongheTitle"},
              {window->canelBtn->label, "heroText002"}});
    thing.InitShow(window->thing);
  }
  void AddEvent() override {
    // The message takes a list of heroes, and this window puts just the one into it.
    OnClick(window->resolveBtn,
            [this] { NetManager::Instance().SendOrTell(CgDecomposeHero{.heroId = {heroId}}); });
    OnClick(window->canelBtn, &ResolvePanel::HidePanel);
    OnMessage<GcDecomposeHero>(&ResolvePanel::HidePanel);
  }
  void UpdatePanelData() override {
    heroId = Heroes().selectHeroID;
    HeroViewModelPtr hero = Heroes().SelectHero();
    const MetaHeroSkill* skill = hero ? MetaHeroSkill::Get(hero->DefaultSkill) : nullptr;
    // A hero whose skill has no table row leaves nothing to show, so the picture is hidden; he can
    // still be dismissed.
    window->thing->SetActive(skill != nullptr);
    if (!skill) return;
    HeroThing described(*skill);
    described.name += " " + LocalizationManager::GetContent("x{0}", 1);
    thing.Show(described);
  }
  // If he is gone after the new login, there is nobody left to dismiss, and the window closes.
  void OnLoggedInAgain() override {
    if (!Heroes().HasHero(heroId)) HidePanel();
  }
  void OnClickReturnBtnOrMaskAction() override { HidePanel(); }

  std::string heroId;  // when he has left, another one is the chosen one
  HeroThingWindow thing;
};

}  // namespace

// The panel id, the table and the answer must belong together: GcLearnSkill answers the
// CgLearnSkill that skillBooks sends, and on its arrival the text under done is told.
std::unique_ptr<Processor> MakeHeroSkillPop() {
  return std::make_unique<ItemPickerProcessor<PanelID::HeroSkillPop, skillBooks, GcLearnSkill>>();
}
std::unique_ptr<Processor> MakeHeroEquipPop() {
  return std::make_unique<ItemPickerProcessor<PanelID::HeroEquipPop, equipment, GcPutOnEquip>>();
}
std::unique_ptr<Processor> MakeResolve() { return std::make_unique<UIProcessor<ResolvePanel>>(); }
std::unique_ptr<Processor> MakeBuyExpBook() { return std::make_unique<UIProcessor<BuyExpBookPanel>>(); }

}  // namespace HotFix_Project
