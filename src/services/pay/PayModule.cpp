/*
 * Shows the offers and packs held in the game data's PayData and answers presses on them.
 * UpdatePanelData hands both lists to their grids, whose rows write the entries into labels and
 * sprites. A press comes back as an item event to OnOfferEvent or OnPackEvent, which show a notice
 * and write the gold again. The tab decides which of the two lists is seen.
 */
#include "services/pay/PayModule.h"

#include "Code/Framework/texts/Localization.h"
#include "config/RewardKinds.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/input/Picker.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "model/GameData.h"
#include "model/StateValue.h"
#include "services/pay/PayGameData.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/lists/BaseItemDataWindow.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/RowsOf.h"
#include "ui/lists/UIBaseListComponent.h"
#include "ui/lists/UIReuseGridListComponent.h"
#include "ui/lists/UIToggleGroup.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/WindowOf.h"
#include "ui/widgets/UIAtlasSpriteWrapper.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

struct GameMailItemParts {
  Ref<Object> TagTwo, TagOne, TagObj;  // a tag of two lines, of one, and the mark of a first purchase
  Ref<Label> TagTwoLb1, TagTwoLb2, TagOneLb, LeftLb, GoldCount, Money;
  Ref<SpriteWidget> GoldIcon;
};

// Show writes every part, also the labels of the tag that is hidden, so a row given another offer
// keeps nothing of the former one.
struct GameMailItem : RowOf<GameMailItemParts, PayGameData::GameMail> {
  void Show(PayGameData::GameMail& offer) override {
    TagObj->SetActive(offer.IsFirstCharge);
    // One flag drives both tags in opposite ways, so exactly one of them is seen.
    TagOne->SetActive(!offer.IsShowTagDesc);
    TagTwo->SetActive(offer.IsShowTagDesc);
    TagOneLb->SetText(offer.TagLabel);
    TagTwoLb1->SetText(offer.TagLabel);
    TagTwoLb2->SetText(offer.TagCount);
    GoldIcon->SetSpriteName(offer.GoldIconName);
    GoldCount->SetText(offer.GoldName);
    LeftLb->SetText(offer.LeftDesc);
    Money->SetText(offer.Money);
  }
};

struct SaleListItemParts {
  Ref<SpriteWidget> Quality, Icon;
  Ref<Label> Name, Count;
};

struct SaleListItemWindow : RowOf<SaleListItemParts, PayGameData::SaleListItem> {
  void InitShow(Object* object) override {
    // The base goes first, because the picture is set up with the part Icon right after it.
    RowOf::InitShow(object);
    picture.Init(Icon, {});
  }
  void Show(PayGameData::SaleListItem& item) override {
    Quality->SetSpriteName(item.IconBg);
    // Goes through the wrapper and not to Icon itself, since the sprite's name alone does not tell
    // which atlas it is in.
    picture.SetSpriteName(item.Icon);
    Name->SetText(item.Name);
    Count->SetText(item.Count);
  }

 private:
  UIAtlasSpriteWrapper picture{nullptr};  // things and heroes are in different atlases
};

struct SaleItemParts {
  Ref<Label> TagCount, TimeDesc, BuyLb, MoneyDesc, MoneyCount, Desc;
  Ref<Object> BuyBtn;
  RowsOf<SaleListItemWindow> SaleListGrid;  // what is in the pack
};

struct SaleItemWindow : RowOf<SaleItemParts, PayGameData::Sale> {
  void InitShow(Object* object) override {
    RowOf::InitShow(object);
    // The button tells an event of its own, so that OnPackEvent can tell a press on it from a
    // click elsewhere on the row, which it ignores.
    TouchEvents::Of(*BuyBtn).Click.Add([this](Object&) { Tell(ItemDataConst::ITEM_EVENT_CUSTOM); });
  }
  void Show(PayGameData::Sale& pack) override {
    TagCount->SetText(pack.TagDesc);
    TimeDesc->SetText(pack.TimeDesc1);
    // The label gets its text but stays hidden; what is seen of the times is TimeDesc2, in Desc.
    TimeDesc->object.SetActive(false);
    Desc->SetText(pack.TimeDesc2);
    MoneyDesc->SetText(pack.TopDesc2);
    MoneyCount->SetText(pack.TopDesc1);
    BuyLb->SetText(pack.Money);
    // Each pack's row holds a list of its own, filled anew whenever the pack is shown.
    SaleListGrid->SetDataList(MakeDataList(pack.ItemList));
  }
};

struct PayParts {
  Ref<UIToggleGroup> Tab;
  Ref<Object> GameMailObj, SaleObj, Back;
  Ref<Label> TopTitle1, TopTitle2, ResourceNum;
  RowsOf<GameMailItem, UIReuseGridListComponent> GameMailContent;
  RowsOf<SaleItemWindow, UIReuseGridListComponent> SaleContent;
};

class PayPanel : public UIPanel<PanelID::PayPanel, WindowOf<PayParts>> {
  void InitLanguage() override {
    auto text = [](const char* key) { return LocalizationManager::GetContent(key); };
    window->TopTitle1->SetText(text("gift_base_charge_title_1"));
    window->TopTitle2->SetText(text("gift_base_charge_title_2"));
    window->Tab->SetTitle(0, text("gift_tab_btn_1"));
    window->Tab->SetTitle(1, text("gift_tab_btn_2"));
  }
  void AddEvent() override {
    OnClick(window->Back, &PayPanel::HidePanel);
    OnEvent(window->Tab, &UIToggleGroup::onSelect, &PayPanel::OnSelectTab);
    OnEvent(window->GameMailContent, &UIAbtractListComponent::OnItemEventAction, &PayPanel::OnOfferEvent);
    OnEvent(window->SaleContent, &UIAbtractListComponent::OnItemEventAction, &PayPanel::OnPackEvent);
    window->Tab->IsActive = true;
  }
  void UpdatePanelData() override {
    // PayData is used without a check for null, so it must be there before the panel is filled.
    const PayGameData& data = *GameData::Instance().PayData;
    window->GameMailContent->SetDataList(MakeDataList(data.gameMailDataList));
    window->SaleContent->SetDataList(MakeDataList(data.saleDataList));
    // Option 0 is the tab of the diamonds, so each filling of the panel goes back to it.
    window->Tab->SetOption(0, true);
    ShowGold();
  }

  // Index 0 shows the diamonds and 1 the packs; any other index would hide both.
  void OnSelectTab(Object&, int32_t index, bool) {
    window->GameMailObj->SetActive(index == 0);
    window->SaleObj->SetActive(index == 1);
  }
  void OnOfferEvent(IItemData& row, int32_t event, const std::any&) {
    // A row carries data of no fixed type, so the pointer must be checked before use. The handler
    // goes on only for a click on a row that holds an offer.
    auto* offer = row.Data().As<PayGameData::GameMail>();
    if (event != ItemDataConst::ITEM_EVENT_CLICK || !offer) return;
    NoticeUtils::ShowSimpleNotice("假装充值成功");
    // The mark of a first purchase is read only when the row is shown, so the flag must be cleared
    // before the refresh.
    offer->IsFirstCharge = false;
    row.ItemRefresh();
    ShowGold();
  }
  void OnPackEvent(IItemData& row, int32_t event, const std::any&) {
    auto* pack = row.Data().As<PayGameData::Sale>();
    if (event != ItemDataConst::ITEM_EVENT_CUSTOM || !pack) return;
    NoticeUtils::ShowSimpleNotice("假装购买礼包成功");
    LogError(pack->Money + "????????测试礼包");
    ShowGold();
  }
  void ShowGold() {
    using namespace Game::Protocols;
    // The currency map may not be there yet; the label then shows 0.
    const auto held = StateValue(&MPlayerData::currencyModule, &MCurrencyModuleData::currencyMap);
    constexpr auto diamonds = static_cast<int32_t>(GameCurrencyEnum::CURRENCY_GIVE_GOLD);
    window->ResourceNum->SetText(ToText(held ? held->datas.Get(diamonds) : 0));
  }
};

}  // namespace

ProcessorList PayModule::ListProcessors() { return New<UIProcessor<PayPanel>>(); }

}  // namespace HotFix_Project
