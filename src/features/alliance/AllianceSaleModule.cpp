// Cities that the alliance may buy. First they are only announced, then its members bid for them with what
// they have contributed. The screen asks for all auctions now and then, and hears of each bid at once.
#include "Code/Framework/core/GameConfig.h"
#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/texts/TimeUtils.h"
#include "engine/kit/SpriteWidget.h"
#include "features/alliance/AllianceAuction.h"
#include "features/alliance/AllianceGameData.h"
#include "features/alliance/AllianceModules.h"
#include "features/alliance/AllianceUtils.h"
#include "features/alliance/PanelID.h"
#include "features/alliance/TextEditorPanel.h"
#include "features/resources/CurrencyGameData.h"
#include "features/world/InfoRows.h"
#include "map/data/MapSceneGameData.h"
#include "map/grid/MapUtils.h"
#include "model/GameData.h"
#include "model/PlayerGameInfo.h"
#include "schema/messages/alliance.h"
#include "schema/records.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/RowsOf.h"
#include "ui/lists/UIToggleGroup.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using namespace Engine;
using namespace Game::Protocols;
using Phase = AllianceAuction::Phase;
using AuctionPtr = std::shared_ptr<MAllianceAuctionData>;

namespace {

// The currency is read anew at each call, so the label and both ways of bidding work with the
// current amount.
int64_t Contribution() {
  return GameData::Instance().CurrencyData->GetCurrencyCount(GameCurrencyEnum::CURRENCY_ALLIANCE_CON);
}
// A missing roleId counts as 0, so an auction on which nobody has bid is not the player's as long
// as his own id is set.
bool IsMine(const MAllianceAuctionData& auction) {
  return auction.roleId.value_or(0) == PlayerGameInfo::Instance().PlayerData()->id.value_or(0);
}
// Milliseconds are counted against the server's time rather than the device's clock, because the
// ends of the phases come from the auction data.
std::string TimeUntil(int64_t end) {
  return TimeUtils::GetMillisecondToStr(end - TheGameConfig().ServerTime(), TimeUtils::TimeStyle::HHMMSS);
}

struct CityRowParts {
  Ref<SpriteWidget> cityImg;
  Ref<Label> cityNameLabel, cityDistanceLabel, restTimeTextLabel, restTimeLabel, priceLabel;
  Ref<Object> priceObj;
};
// A row keeps the end of its city's phase, so that its countdown can go on without reading the
// record or drawing the whole row again.
class CityItemWindow : public RowOf<CityRowParts, MAllianceAuctionData> {
 public:
  // ShowTimes calls this for each item of the grid, so the label is touched only when go is set.
  void ShowTimeLeft() {
    if (go) restTimeLabel->SetText(TimeUntil(phaseEnd));
  }

 private:
  void Show(MAllianceAuctionData& city) override {
    // Everything past the announcement counts as open here, also an auction that is over but still
    // listed: its row keeps showing a price. ShowChosen is stricter and asks for Phase::Bidding.
    bool isOpen = AllianceAuction::PhaseOf(city) != Phase::Publicity;
    cityImg->SetSpriteName("pv_common_icon_cs");
    cityNameLabel->SetText(city.cityName.value_or(""));
    cityDistanceLabel->SetText(LocalizationManager::GetContent("{0} KM", Distance(city)));
    restTimeTextLabel->SetText(LocalizationManager::GetContent(isOpen ? "拍卖剩余时间" : "上架剩余时间"));
    phaseEnd = AllianceAuction::PhaseEnd(city);
    ShowTimeLeft();
    priceObj->SetActive(isOpen);
    priceLabel->SetText(ToText(AllianceAuction::Price(city)));
  }
  // Both grid positions are turned into world positions first, and the distance is taken between
  // their x and z. The city's y is the second coordinate of the grid, not a height. Missing
  // coordinates count as 0.
  static int32_t Distance(const MAllianceAuctionData& city) {
    const MapSceneGameData& scene = *GameData::Instance().MapSceneData;
    Vector3 here = MapUtils::GridPosToWorldPos(scene.curPlayerX, scene.curPlayerZ, true);
    Vector3 there = MapUtils::GridPosToWorldPos(city.x.value_or(0), city.y.value_or(0), true);
    return SaturateToInt32(MapUtils::GetWorldPosDis(here.x, here.z, there.x, there.z));
  }

  int64_t phaseEnd = 0;
};

struct AllianceSaleParts {
  Ref<UIToggleGroup> tabs;  // announced, open
  Ref<Label> contributionLabel, hintLabel;
  RowsOf<CityItemWindow> cityGrid;
  Ref<Object> detail, currentCityInfo;  // at the side of the list; of the chosen city
  Ref<Label> cityNameLabel, countryNameLabel, countryLocalLabel, restTimeTextLabel, restTimeLabel,
      priceTextLabel, priceLabel;
  Ref<UITextImageComponent> bidBtn, customBtn;
};

// The auctions live in TheAllianceData, in ShowList and AuctionList, and the panel keeps only the
// id of the chosen one. Records and places may change with each answer, so whoever needs the
// chosen city looks it up again through Find.
class AllianceSalePanel : public UIPanel<PanelID::AllianceSalePanel, WindowOf<AllianceSaleParts>> {
 public:
  // Also when the player has left before the answer.
  void AllianceAuctionBid(const GcAllianceAuctionBid* answer) {
    const AuctionPtr auction = answer ? answer->auction : nullptr;
    // The auction is stored before it is judged, so a bid that failed also brings the newer price
    // and bidder into the lists. The bid has succeeded only if the auction that came back bears
    // the player's id.
    Replace(auction);
    if (!auction || !IsMine(*auction)) return NoticeUtils::Refuse("竞标失败");
    NoticeUtils::Tell("竞标成功");
  }

 private:
  void InitLanguage() override {
    SetTexts({{window->restTimeTextLabel, "剩余时间"},
              {window->bidBtn->label, "竞价"},
              {window->customBtn->label, "自定义"}});
    window->tabs->SetTitle(0, LocalizationManager::GetContent("公示期"));
    window->tabs->SetTitle(1, LocalizationManager::GetContent("拍卖中"));
  }
  void AddEvent() override {
    OnEvent(window->tabs, &UIToggleGroup::onSelect, &AllianceSalePanel::OnTab);
    OnRow(window->cityGrid, &AllianceSalePanel::ClickCity);
    OnClick(window->bidBtn, &AllianceSalePanel::OnClickBidBtn);
    OnClick(window->customBtn, &AllianceSalePanel::OnClickCustomBtn);
    OnMessage(&AllianceSalePanel::AllianceAuctionList);
    OnMessage(&AllianceSalePanel::AllianceAuctionChange);
    window->tabs->IsActive = true;
    Every(10, &AllianceSalePanel::AskForNews);
    Every(1, &AllianceSalePanel::ShowTimes);
  }
  void UpdatePanelData() override {
    // Both lists are emptied before asking, so that auctions from an earlier visit aren't shown
    // while the answer is on its way.
    TheAllianceData().ShowList.clear();
    TheAllianceData().AuctionList.clear();
    window->tabs->SetOption(0, true);
    Ask(CgAllianceAuctionList{.getList = true});
  }
  void OnLoggedInAgain() override { AskAgain(); }
  void AskForNews() { NetManager::Instance().Send(CgAllianceAuctionList{.getList = false}); }

  // What is known of the auctions

  void AllianceAuctionList(const GcAllianceAuctionList* answer) {
    // Without an answer the known auctions stay, and only the contribution is written anew.
    if (!answer) return ShowContribution();
    // All auctions go into ShowList for the moment, whatever their phase, and UpdateList sorts
    // them. AuctionList has to be emptied here, or its old records would be sorted in again beside
    // the new ones.
    TheAllianceData().ShowList = answer->list;
    TheAllianceData().AuctionList.clear();
    // ShowCities keeps the tab and the chosen city, while choosing the first tab goes through
    // OnTab, which forgets the choice.
    GoesOn() ? ShowCities() : window->tabs->SetOption(0, true);
  }
  void AllianceAuctionChange(const GcAllianceAuctionChange* news) { Replace(news ? news->auction : nullptr); }
  // Serves both the answer to a bid and the news of other bids. The lists are brought up to date
  // even while the panel is closed; whatever touches the window stands behind IsOpen.
  void Replace(const AuctionPtr& auction) {
    if (IsOpen()) ShowContribution();
    if (!auction) return;
    // The record is overwritten in place and its pointer stays, so all who share it, such as
    // AllianceAuctionData after OnClickCustomBtn, see the new price too.
    if (const AuctionPtr* known = Find(auction->id.value_or(""))) {
      **known = *auction;
    } else {
      // An unknown auction waits in ShowList whatever its phase, until the next UpdateList puts it
      // where it belongs.
      TheAllianceData().ShowList.push_back(auction);
    }
    // The auction in the price window may no longer be the object in the lists, for instance after
    // UpdatePanelData has emptied them. It is therefore compared by id and replaced on its own.
    if (auto& own = TheAllianceData().AllianceAuctionData; own && own->id == auction->id) own = auction;
    if (!IsOpen()) return;
    window->cityGrid->Refresh(-1);
    ShowChosen();
  }
  // The result points into one of the two vectors, so it must not be kept beyond a change of the
  // lists. An auction without an id is never found.
  static AuctionPtr* Find(const std::string& id) {
    for (auto* list : {&TheAllianceData().ShowList, &TheAllianceData().AuctionList})
      for (AuctionPtr& auction : *list)
        if (auction->id == id) return &auction;
    return nullptr;
  }
  // Each goes to the list of its phase. Those that are over, or can't be outbid any more, are gone.
  void UpdateList() {
    // std::tie makes these two names references to the lists themselves, so what is pushed below
    // lands in TheAllianceData.
    auto [shown, open] = std::tie(TheAllianceData().ShowList, TheAllianceData().AuctionList);
    std::vector<AuctionPtr> all = std::move(shown);
    // Moving the elements leaves empty pointers behind in open, so it must be cleared before it is
    // filled again.
    std::ranges::move(open, std::back_inserter(all));
    shown.clear();
    open.clear();
    // The order within each list is kept, but cities that have just opened come before those that
    // were open already: with A announced and B, C open, A's opening gives A, B, C.
    for (const AuctionPtr& auction : all) {
      Phase phase = AllianceAuction::PhaseOf(*auction);
      if (phase == Phase::Publicity) shown.push_back(auction);
      if (phase == Phase::Bidding && auction->currentPrice.value_or(0) < AllianceAuction::highestPrice)
        open.push_back(auction);
    }
  }

  // What is to be seen of them

  bool IsOpenTab() const { return window->tabs->Current() == 1; }
  void OnTab(Object&, int32_t, bool) {
    // The choice belongs to the tab that is left, so the new one starts with none.
    chosen.clear();
    ShowCities();
  }
  // A city whose time has come stays where it is until they are looked at, or told, anew.
  void ShowCities() {
    UpdateList();
    // UpdateList must have run before this, since the list is only referred to, not copied.
    const auto& cities = IsOpenTab() ? TheAllianceData().AuctionList : TheAllianceData().ShowList;
    const char* nothing = IsOpenTab() ? "当前没有拍卖的城市" : "当前没有公示的城市";
    window->cityGrid->emptyHint->SetText(LocalizationManager::GetContent(nothing));
    window->cityGrid->SetDataList(MakeDataList(cities));
    // The place of the chosen city is searched by its id, as sorting may have shifted it. If the
    // city isn't in this list, no row is selected.
    const auto place =
        std::ranges::find(cities, chosen, [](const AuctionPtr& city) { return city->id.value_or(""); });
    window->cityGrid->SetSelectIndex(place == cities.end() ? UIGridListComponent::NONE_SELECT_ITEM
                                                           : static_cast<int32_t>(place - cities.begin()));
    ShowContribution();
    ShowChosen();
  }
  void ShowContribution() {
    window->contributionLabel->SetText(AllianceUtils::Fact("联盟贡献", ToText(Contribution())));
  }
  // Only the texts of the countdowns change here. No auction is sorted anew, so a city doesn't
  // leave the list under the player's finger.
  void ShowTimes() {
    for (const ItemDataPtr& row : window->cityGrid->ItemList())
      static_cast<CityItemWindow&>(*row).ShowTimeLeft();
    window->restTimeLabel->SetText(TimeUntil(phaseEnd));
  }
  void ClickCity(MAllianceAuctionData& city, Object&) {
    // An auction may end while its row is still there, because the lists are sorted only in
    // ShowCities. Such a row can't be chosen.
    if (AllianceAuction::PhaseOf(city) == Phase::Over) return;
    chosen = city.id.value_or("");
    ShowChosen();
  }
  const MAllianceAuctionData* Chosen() const {
    const AuctionPtr* found = Find(chosen);
    return found ? found->get() : nullptr;
  }
  // Brings the side of the list in line with the choice. With a city its facts are shown, with
  // rows but no choice only the hint, and with neither the whole side disappears.
  void ShowChosen() {
    const MAllianceAuctionData* city = Chosen();
    bool isOpen = city && AllianceAuction::PhaseOf(*city) == Phase::Bidding;
    window->currentCityInfo->SetActive(city);
    const ItemDataList& cities = window->cityGrid->DataList();
    window->detail->SetActive(city || (cities && !cities->empty()));
    window->hintLabel->object.SetActive(!city);
    window->hintLabel->SetText(LocalizationManager::GetContent("当前未选中"));
    window->bidBtn->object.SetActive(isOpen);
    window->customBtn->object.SetActive(isOpen);
    if (!city) return;
    // Whoever leads already sees both buttons greyed; their click handlers test the same again and
    // tell him why.
    window->bidBtn->SetImageDisable(IsMine(*city));
    window->customBtn->SetImageDisable(IsMine(*city));
    int32_t x = city->x.value_or(0), y = city->y.value_or(0);
    window->cityNameLabel->SetText(city->cityName.value_or(""));
    window->countryNameLabel->SetText(PlaceInfo::ContinentName(AllianceAuction::Level(*city), x, y));
    window->countryLocalLabel->SetText(Format("({0},{1})", {x, y}));
    // Kept for ShowTimes, which counts down without looking the city up.
    phaseEnd = AllianceAuction::PhaseEnd(*city);
    window->restTimeLabel->SetText(TimeUntil(phaseEnd));
    window->priceTextLabel->SetText(LocalizationManager::GetContent(isOpen ? "当前价格" : "城市底价"));
    window->priceLabel->SetText(ToText(AllianceAuction::Price(*city)));
  }

  // Bidding

  void OnClickBidBtn() {
    const MAllianceAuctionData* city = Chosen();
    if (!city) return;
    if (IsMine(*city)) return NoticeUtils::Refuse("不能和自己进行竞拍");
    // The price comes from NextBid on the record as last heard. A contribution equal to it is
    // enough: for a price of 600, 599 is refused and 600 is sent.
    const int32_t price = AllianceAuction::NextBid(*city);
    if (Contribution() < price) return NoticeUtils::Refuse("联盟贡献不足");
    NetManager::Instance().SendOrTell(CgAllianceAuctionBid{.id = chosen, .price = price});
  }
  void OnClickCustomBtn() {
    const AuctionPtr* city = Find(chosen);
    if (!city) return;
    if (IsMine(**city)) return NoticeUtils::Refuse("不能和自己进行竞拍");
    // Must be set before the price window opens, since its request reads the city from there. The
    // pointer is shared, so bids that arrive meanwhile through Replace are seen in that window
    // too.
    TheAllianceData().AllianceAuctionData = *city;
    OpenOtherPanel(PanelID::AllianceCustomPanel);
  }

  std::string chosen;    // the auction's id
  int64_t phaseEnd = 0;  // of its
};

// No price from the settings is shown, since the player types it himself. With closes false the
// window stays open after the answer, and AllianceAuctionBid tells how the bid went.
constexpr TextEditor bid{
    .title = "竞拍",
    .hint = "请输入竞拍价格",
    .ok = "竞拍",
    .request =
        [](const std::string& typed) {
          const auto& city = TheAllianceData().AllianceAuctionData;
          if (!city) return IMessage();
          const char* mistake = nullptr;
          // The text is checked when the button is pressed, against the auction and contribution
          // of that moment. The price counts only if mistake is still null; otherwise the empty
          // request keeps anything from being sent.
          int32_t price = AllianceAuction::ReadBid(typed, *city, Contribution(), mistake);
          if (mistake) NoticeUtils::Refuse(mistake);
          return mistake ? IMessage()
                         : IMessage(CgAllianceAuctionBid{.id = city->id.value_or(""), .price = price});
        },
    .closes = false};

class AllianceSaleProcessor
    : public UIProcessor<AllianceSalePanel, TextEditorPanel<PanelID::AllianceCustomPanel, bid>> {
  // The answer is heard here for both panels, since the button and the price window send the same
  // message. Listening as a module, not in AddEvent, lets it arrive after the sale panel has
  // closed.
  ListeningTable ListenModuleEvents() override { return {{this, &AllianceSaleProcessor::OnBid}}; }
  void OnBid(const GcAllianceAuctionBid* answer) { Get<AllianceSalePanel>().AllianceAuctionBid(answer); }
};

}  // namespace

ProcessorList AllianceSaleModule::ListProcessors() { return New<AllianceSaleProcessor>(); }

}  // namespace HotFix_Project
