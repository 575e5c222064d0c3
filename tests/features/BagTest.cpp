// Bag and shop by touches, and what a price asks.
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/texts/Localization.h"
#include "config/CityTables.h"
#include "engine/base/Text.h"
#include "features/bag/BagGameData.h"
#include "features/bag/BagItemSelectSubWindow.h"
#include "features/bag/PanelID.h"
#include "features/resources/CurrencyGameData.h"
#include "model/GameData.h"
#include "model/PlayerGameInfo.h"
#include "schema/messages/armies.h"
#include "schema/messages/items.h"
#include "schema/records.h"
#include "tests/features/Screen.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/lists/UIReuseGridListComponent.h"
#include "ui/panel/PanelID.h"

namespace HotFix_Project {
namespace {

using namespace Game::Protocols;

// Plays the bag and its shop by touches in a sample world and checks what the server's records,
// the cells and the notices say afterwards. A test opens the bag, brings a thing into view with
// TapCell, touches one of its buttons with TapWay and, if a price is asked, agrees with Pay. The
// last notice is kept in told, which a test clears before it waits for the next. Several tests
// send updates or a new login in between, as a lost link would, to see what stays chosen.
class BagScreen : public FeatureScreen {
 protected:
  static constexpr int32_t bag = PanelID::BagPanel, question = PanelID::CostConfirmPanel;
  static constexpr int32_t bread = 1021, coins = 1001, marchingDrum = 3011;
  static constexpr const char* ways = "Widget/Window/Things/Cells/View/Chosen/Panel/Texts/Ways/";

  explicit BagScreen(const char* name = "world") {
    EnterWorld(name);
    Listen<ME_ShowNotice>([this](const ME_ShowNotice& event) { told = event.content; });
  }

  static int64_t Held(GameCurrencyEnum currency) {
    return GameData::Instance().CurrencyData->GetCurrencyCount(currency);
  }
  static int64_t Diamonds() { return Held(GameCurrencyEnum::CURRENCY_GIVE_GOLD); }
  static int32_t Count(int32_t item) { return GameData::Instance().BagData->GetItemCount(item); }
  static UIReuseGridListComponent& Grid(const char* name) {
    return *Named(bag, name).Get<UIReuseGridListComponent>();
  }
  // The shop is a page of the bag's panel, which has to be open.
  void ShowShop() {
    Tap("Widget/Window/Scene/Pages/Shop");
    Frame(5);
  }
  // Looks for a thing by a label in its cell and touches it. The grid has rows just for what is in
  // view, so it is searched by scrolling, and a name that no cell shows throws.
  void TapCell(const char* grid, const std::string& name) {
    Frame(60);  // what was open has closed
    const int32_t columns = Grid(grid).columnLimit;
    // Goes on by one line of cells at a time, so that no line is skipped however few are in view.
    for (int32_t first = 0; first < static_cast<int32_t>(Grid(grid).DataList()->size()); first += columns) {
      Grid(grid).MoveToIndex(first);
      Frame(60);
      for (const ItemDataPtr& row : Grid(grid).ShowItemList())
        for (Engine::Label* label : row->Obj()->GetAllBelow<Engine::Label>())
          if (label->Text() == name) {
            // The cell may have been found at the edge of the view, where a touch could miss it,
            // so the grid moves to it first.
            Grid(grid).MoveToIndex(row->Index());
            Frame(60);
            Tap(*row->Obj());
            return Frame(40);  // it glides into view
          }
    }
    throw std::runtime_error("There is no " + name);
  }
  // Touches a button of the chosen thing, such as Use or Buy; something must be chosen.
  void TapWay(const char* name) {
    Tap(ways + std::string(name));
    Frame(30);
  }
  // Agrees to the price and waits until the question has closed. The ASSERTs leave this method
  // alone, not the test that calls it.
  static void Pay() {
    ASSERT_TRUE(IsOpen(question));
    Tap(Named(question, "okButton"));
    ASSERT_TRUE(Until([] { return !IsOpen(question); }));
  }

  std::string told;
};

// One touch on More makes it two loaves at 20 diamonds each, so 1280 become 1240, in the records
// as well as in the label.
TEST_F(BagScreen, BuysAndUses) {
  Open(bag);
  ShowShop();
  TapCell("shopGrid", "Loaf of bread, 10 stamina");
  Tap("Widget/Window/Things/Cells/View/Chosen/Panel/Texts/Count/More");
  TapWay("Buy");
  // Nothing may be paid before the question has been answered.
  EXPECT_EQ(Diamonds(), 1280) << "he is asked first";
  Pay();
  ASSERT_TRUE(Until([&] { return Count(bread) == 2; }));
  EXPECT_EQ(Diamonds(), 1280 - 2 * 20);
  EXPECT_EQ(Text("Widget/Window/Scene/Held/Diamonds/Value"), "1240");
  EXPECT_NE(told.find("10 stamina[-] ×2"), std::string::npos) << told;

  const int64_t stamina = Held(GameCurrencyEnum::CURRENCY_STAMINA);
  Tap("Widget/Window/Scene/Pages/Bag");
  Frame(5);
  TapCell("bagGrid", "Loaf of bread, 10 stamina");
  TapWay("Use");
  ASSERT_TRUE(Until([&] { return Count(bread) == 1; }));
  EXPECT_EQ(Held(GameCurrencyEnum::CURRENCY_STAMINA), stamina + 10);
  // After use the choice is gone even though one loaf is left, so it has to be touched again for
  // the next.
  EXPECT_FALSE(Part("Widget/Window/Things/Cells/View/Chosen").IsActive()) << "nothing is chosen any more";
  TapCell("bagGrid", "Loaf of bread, 10 stamina");
  TapWay("Use");
  // The last loaf takes its cell with it, and the choice must not stay behind.
  ASSERT_TRUE(Until([&] { return Count(bread) == 0; }));
  EXPECT_FALSE(Part("Widget/Window/Things/Cells/View/Chosen").IsActive());

  // Equipment has a window of its own.
  TapCell("bagGrid", "Iron Helmet");
  EXPECT_TRUE(Until([] { return IsOpen(PanelID::TipsEquipPanel); }));
  EXPECT_FALSE(Part("Widget/Window/Things/Cells/View/Chosen").IsActive());
  PanelUtils::ClosePanel(PanelID::TipsEquipPanel);
  ASSERT_TRUE(Until([] { return !IsOpen(PanelID::TipsEquipPanel); }));
}

TEST_F(BagScreen, SaysWhatWillExpire) {
  // The minute on top of three hours keeps the text at "3 h" while the test runs: the rest is
  // rounded down, and at exactly three hours it would soon say 2.
  UpdateState(R"({"bagModule": {"bags": {"datas": {"1": {"items": {"datas": {"a": {"expireTime": )" +
              Engine::ToText(Engine::Time().UtcMilliseconds() + 3 * 3'600'000 + 60'000) + "}}}}}}}}");
  Open(bag);
  std::string said;
  for (const ItemDataPtr& row : Grid("bagGrid").ShowItemList()) {
    // A row may have no object, and its parts may be missing.
    auto* parts = row->Obj() ? row->Obj()->Get<Engine::TemplateParts>() : nullptr;
    // In this order, so that a cell's amount comes before its time: "1K; 3 h; " for the gold, then
    // "3.6K; " for the 3,600 seconds of the hourglass.
    for (const char* part : {"innerLabel", "expireLabel"})
      if (auto* label = parts ? parts->GetSingleData(part) : nullptr; label && label->IsActiveInScene())
        said += label->Get<Engine::Label>()->Text() + "; ";
  }
  EXPECT_TRUE(said.starts_with("1K; 3 h; 3.6K; ")) << "gold, and an hour of an hourglass: " << said;
}

// It is refused, and can be tried again.
TEST_F(BagScreen, SaysWhatHasNoUseNow) {
  Open(bag);
  // Changes the server's world without telling the client, so that the request is sent and the
  // refusal comes from the server.
  server.Run([&] { world->player.officialModule->officialMap->datas.Get(3)->stamina = 100; });
  TapCell("bagGrid", "Drill hourglass, 1 hour");
  for (int32_t tries = 0; tries < 2; tries++) {
    // Cleared so that the second round can't pass with the notice of the first. The second touch
    // also needs the thing to be still chosen after the refusal.
    told.clear();
    TapWay("Use");
    EXPECT_TRUE(Until([&] { return told == "Your official is well rested"; })) << told;
  }
}

// Where something is being done, things help at once.
TEST_F(BagScreen, UsesThingsOnOfficialsAndHeroes) {
  const auto& player = *PlayerGameInfo::Instance().PlayerData();
  // Reads the record anew at each call, as an update may have replaced it.
  auto drill = [&]() -> int64_t {
    return player.officialModule->officialMap->datas.Get(3)->stamina.value_or(0);
  };
  auto learnt = [&]() -> int64_t {
    return player.heroModule->heroMap->datas.Get("rowan")->levelExp.value_or(0);
  };
  struct Case {
    const char* name;
    std::function<int64_t()> figure;
  };
  for (const Case& thing : {Case{"Drill hourglass, 1 hour", drill}, {"Chronicle, 100 XP", learnt}}) {
    Open(bag);
    const int64_t before = thing.figure();
    TapCell("bagGrid", thing.name);
    TapWay("Use");
    // The time at which the server's answer arrives isn't fixed, so the figure is polled; the last
    // notice tells why if it never grows.
    EXPECT_TRUE(Until([&] { return thing.figure() > before; })) << thing.name << ": " << told;
    PanelUtils::ClosePanel(bag);
    ASSERT_TRUE(Until([] { return !IsOpen(bag); }));
  }

  // What he has recovered by himself counts, too, although nobody has been told.
  constexpr int32_t hourglass = 2011;
  server.Run([&] {
    auto& officer = *world->player.officialModule->officialMap->datas.Get(3);
    officer.stamina = 78;
    officer.lastRecoverTime = Engine::Time().UtcMilliseconds() - 3'600'000;
  });
  // Sent past the screen, with a count of 2. What he has recovered in the last hour and one
  // hourglass fill the 78 up to 100, so the second must not be spent.
  NetManager::Instance().Send(CgItemUse{.id = "b", .count = 2});
  EXPECT_TRUE(Until([&] { return drill() == 100; }));
  EXPECT_EQ(Count(hourglass), 1) << "one was enough";
  EXPECT_TRUE(player.bagModule->bags->datas.Get(1)->items->datas.Contains("b"))
      << "the other one lies where it was";
}

// Whatever the bag lets one use brings as much as its words say. What it doesn't has a page of its own, and is not
// for sale.
TEST_F(BagScreen, KeepsWhatEachThingSays) {
  using Game::Meta::MetaItem, Game::Meta::MetaLevel;
  using Function = MetaItem::ItemFunctionTypeEnum;
  const auto& player = *PlayerGameInfo::Instance().PlayerData();
  auto vigour = [&](int32_t post) -> int64_t {
    return player.officialModule->officialMap->datas.Get(post)->stamina.value_or(0);
  };
  // A hero who rises keeps just the rest as levelExp, so what his earlier levels took is added. At
  // level 3 that is the experience of levels 1 and 2 plus his levelExp; otherwise the sum could
  // fall when he learns.
  auto learnt = [&] {
    int64_t sum = 0;
    for (const auto& [id, hero] : player.heroModule->heroMap->datas) {
      sum += hero->levelExp.value_or(0);
      for (int32_t level = 1; level < *hero->level; level++) sum += MetaLevel::Get(level)->heroLvlExp;
    }
    return sum;
  };
  auto guard = [&]() -> int64_t { return player.armyModule->armyMap->datas.Get("guard")->state.value_or(0); };
  // What to measure for each function. The drum has no figure of its own: it is measured by its
  // count, which goes down by one. A recall shows in the state of the guard.
  const std::map<Function, std::function<int64_t()>> figures{
      {Function::Resource_Gold, [] { return Held(GameCurrencyEnum::CURRENCY_DOLLAR); }},
      {Function::Resource_Diamond, &Diamonds},
      {Function::Stamina, [] { return Held(GameCurrencyEnum::CURRENCY_STAMINA); }},
      {Function::SpeedUp_Train, [&] { return vigour(3); }},
      {Function::SpeedUp_Cure, [&] { return vigour(4); }},
      {Function::Hero_EXP, learnt},
      {Function::Army_SpeedUp, [] { return int64_t{Count(marchingDrum)}; }},
      {Function::Army_Recall, guard},
  };
  // The guard has to be under way, or the things for marching armies would have nobody to work on.
  // It also costs one stamina.
  NetManager::Instance().Send(CgArmySetout{.armyId = "guard", .x = 1490, .y = 1490, .targetType = 2});
  const int64_t stamina = Held(GameCurrencyEnum::CURRENCY_STAMINA);
  ASSERT_TRUE(Until([&] { return guard() != 0; }));
  EXPECT_EQ(Held(GameCurrencyEnum::CURRENCY_STAMINA), stamina - 1) << "what bread gives back";
  for (const MetaItem& item : MetaItem::GetAll()) {
    const std::string name = LocalizationManager::GetContent(item.name);
    SCOPED_TRACE(name);
    // What can't be used from the bag must have no entry in the shop either.
    if (item.useCategory == 0) {
      EXPECT_FALSE(MetaShopExtend::GetMetaByItemId(item.id));
      continue;
    }
    // A usable thing with a function that isn't in the map ends the test here, until somebody says
    // what to measure.
    ASSERT_TRUE(figures.contains(item.itemFunction)) << "what is it for?";
    const auto& figure = figures.at(item.itemFunction);
    const int32_t held = Count(item.id);
    // One more of the thing, and both officials at 0, so that an hourglass isn't refused because
    // they are rested and brings its full amount.
    world->Tell([&](MPlayerData& changes) {
      world->Give(item.id, 1, changes);
      for (int32_t post : {3, 4})
        StandIns::Part(StandIns::Part(StandIns::Part(changes.officialModule).officialMap).datas[post])
            .stamina = 0;
    });
    // Waits for both parts of the news, or the figure taken below could still be the old one.
    ASSERT_TRUE(Until([&] { return Count(item.id) == held + 1 && vigour(3) + vigour(4) == 0; }));
    // Opened anew for each thing, so that no choice or page is left from the one before.
    PanelUtils::ClosePanel(bag);
    ASSERT_TRUE(Until([] { return !IsOpen(bag); }));
    Open(bag);
    told.clear();
    // Taken last before the touch, after the gift has arrived, because a gift changes the drum's
    // count as well.
    const int64_t before = figure();
    TapCell("bagGrid", name);
    TapWay("Use");
    ASSERT_TRUE(Until([&] { return figure() != before; })) << told;
    // The gift is used up, and nothing else of the kind.
    EXPECT_EQ(Count(item.id), held);
    std::string words = name + LocalizationManager::GetContent(item.desc);
    // Texts write 1,000 where the figure gives 1000.
    std::erase(words, ',');
    // The space after the number keeps a gain of 10 from being found in 100. Things that don't
    // show an amount are exempt, as their words promise none.
    const bool isKept = !item.ShouldShowInnerCount ||
                        words.find(Engine::ToText(figure() - before) + " ") != std::string::npos;
    EXPECT_TRUE(isKept) << words << ", but it brought " << figure() - before;
  }
}

// From the main screen to a thing that gives gold, held or for sale, and back.
TEST_F(BagScreen, ShowsWhereMoreGoldComesFrom) {
  // Walks from the resource bar to the sources of gold and on to the bag or the shop, where the
  // thing has to be chosen already.
  Open(PanelID::MainUIPanel);
  Tap("Foot/BottomRight/Bag");
  ASSERT_TRUE(Until([] { return IsOpen(bag); }));
  PanelUtils::ClosePanel(bag);
  ASSERT_TRUE(Until([] { return !IsOpen(bag); }));

  struct Case {
    const char *name, *button, *title;
  };
  for (const Case& way : {Case{"1,000 gold", "Use", "Bag"}, Case{"5,000 gold", "Buy", "Shop"}}) {
    Open(PanelID::ResourceBarPanel);
    Tap("Widget/Gold");
    ASSERT_TRUE(Until([] { return IsOpen(PanelID::ResourcePanel); }));
    Frame(30);
    // Paths are looked up in this panel. The screen was opened by a touch and not by Open, so it
    // has to be named here.
    panel = PanelID::ResourcePanel;
    // Taken while gold is shown, to compare with the page for food.
    const size_t sources = Part("Widget/Sources/View/Rows").Children().size();
    Tap("Widget/Kinds/foodToggle");
    Frame(30);
    EXPECT_EQ(Part("Widget/Sources/View/Rows").Children().size(), sources) << "only gold comes from things";
    // If no row has the name, nothing is touched, and the wait below fails and says which one it
    // was.
    for (const Engine::Object* row : Part("Widget/Sources/View/Rows").Children())
      if (row->FindChild("Texts/Name")->Get<Engine::Label>()->Text() == way.name) {
        Tap(*row->FindChild(way.button));
        break;
      }
    ASSERT_TRUE(Until([] { return IsOpen(bag) && !IsOpen(PanelID::ResourcePanel); })) << way.name;
    Frame(60);
    panel = bag;
    EXPECT_EQ(Text("Widget/Window/Title/Text"), way.title);
    EXPECT_EQ(Text("Widget/Window/Things/Cells/View/Chosen/Panel/Texts/Name"), way.name);
    TapWay(way.button);
    // Buying asks for the price, using doesn't.
    if (IsOpen(question)) Pay();
    Frame(60);
    Tap("Widget/Window/Close");
    ASSERT_TRUE(Until([] { return !IsOpen(bag); }));
    Frame(60);
    EXPECT_FALSE(IsOpen(question) || IsOpen(PanelID::ResourcePanel)) << "nothing comes back";
  }
}

// A cell has to follow its record while the bag is open, without being opened again.
TEST_F(BagScreen, SaysOnItsCellsHowMuchThereIs) {
  // Hidden labels don't count, since a cell may still hold texts that it doesn't show.
  auto says = [](const char* grid, const char* text) {
    for (const ItemDataPtr& row : Grid(grid).ShowItemList())
      for (const Engine::Label* label : row->Obj()->GetAllBelow<Engine::Label>())
        if (label->Text() == text && label->object.IsActiveInScene()) return true;
    return false;
  };
  UpdateState(R"({"bagModule": {"bags": {"datas": {"1": {"items": {"datas": {"a": {"count": 1200}}}}}}}})");
  Open(bag);
  EXPECT_TRUE(says("bagGrid", "1200"));
  UpdateState(R"({"bagModule": {"bags": {"datas": {"1": {"items": {"datas": {"a": {"count": 1199}}}}}}}})");
  Frame(2);
  EXPECT_TRUE(says("bagGrid", "1199"));
  ShowShop();
  EXPECT_TRUE(says("shopGrid", "3/3"));
  // The first number is the count in the shop's history, the second the limit: a count of 2 makes
  // it 2/3.
  UpdateState(R"({"shopModule": {"histories": {"datas": {"6": {"count": 2}}}}})");
  Frame(2);
  EXPECT_TRUE(says("shopGrid", "2/3"));
}

// News from the shop may clear the choice while the question is open. Paying must still buy what
// was asked about, and a later login must not bring an older choice back.
TEST_F(BagScreen, BuysWhatHeWasAskedAboutWhateverIsNewInTheShop) {
  Open(bag);
  ShowShop();
  auto hasChosen = [&] { return Part("Widget/Window/Things/Cells/View/Chosen").IsActive(); };
  // Tells how many feasts the history counts. It starts at 3, so a 3 is no news, while 2, 1 and 0
  // are.
  auto hearOfFeasts = [](const char* bought) {
    UpdateState(Engine::Format(R"({{"shopModule": {{"histories": {{"datas": {{"6": {{"count": {0}}}}}}}}}}})",
                               {bought}));
    Frame(2);
  };
  // A server tells of everything after a lost link, at the login and once more with the map. He goes on meanwhile.
  TapCell("shopGrid", "Feast, 50 stamina");
  GameFrame::DispatchEvent(
      ME_NetConnectStateChange{.connectState = Game::Net::NetConst::NET_CONNECT_STATE_CONNECTED});
  TapCell("shopGrid", "Loaf of bread, 10 stamina");
  // Two loaves are asked about, and two must arrive, although the choice behind the question has
  // gone by then.
  Tap("Widget/Window/Things/Cells/View/Chosen/Panel/Texts/Count/More");
  hearOfFeasts("3");
  EXPECT_TRUE(hasChosen()) << "that was so before";
  TapWay("Buy");
  hearOfFeasts("2");
  EXPECT_FALSE(hasChosen());
  LogInAgain();
  EXPECT_FALSE(hasChosen()) << "the feast doesn't come back behind the question";
  Pay();
  EXPECT_TRUE(Until([] { return Count(bread) == 2; }));

  // Nor does what he has bought meanwhile: a second touch would pay again.
  TapCell("shopGrid", "Loaf of bread, 10 stamina");
  GameFrame::DispatchEvent(
      ME_NetConnectStateChange{.connectState = Game::Net::NetConst::NET_CONNECT_STATE_CONNECTED});
  TapWay("Buy");
  Pay();
  EXPECT_TRUE(Until([] { return Count(bread) == 3; }));
  hearOfFeasts("1");
  LogInAgain();
  EXPECT_FALSE(hasChosen());

  // Also where a server doesn't count what is bought.
  bool hasBought = false;
  // This answer confirms the purchase but leaves the world as it is, so the number of loaves can't
  // show that it took place. A flag does.
  server.Answer<CgItemBuy>([&](const CgItemBuy& order) {
    hasBought = true;
    return StandIns::GameServer::Reply{GcItemBuy{.shopMetaId = order.shopMetaId, .count = order.count}};
  });
  TapCell("shopGrid", "Loaf of bread, 10 stamina");
  GameFrame::DispatchEvent(
      ME_NetConnectStateChange{.connectState = Game::Net::NetConst::NET_CONNECT_STATE_CONNECTED});
  TapWay("Buy");
  hearOfFeasts("0");
  Pay();
  EXPECT_TRUE(Until([&] { return hasBought; }));
  Frame(5);
  LogInAgain();
  EXPECT_FALSE(hasChosen());
}

// The login tells of what an order did whose answer was lost.
TEST_F(BagScreen, ChoosesAgainOnlyWhatWasNeitherUsedNorBought) {
  Open(bag);
  // Plays a lost link: the connection is back, the news arrives, and then the login follows. It
  // tells whether the thing chosen before is chosen again.
  auto isChosenAfter = [this](const char* news) {
    GameFrame::DispatchEvent(
        ME_NetConnectStateChange{.connectState = Game::Net::NetConst::NET_CONNECT_STATE_CONNECTED});
    UpdateState(news);
    Frame(2);
    LogInAgain();
    return Part("Widget/Window/Things/Cells/View/Chosen").IsActive();
  };
  // There are 12 at first. With 13 nothing can have been used, so the choice comes back; the 12
  // after that are one fewer, which counts as used.
  TapCell("bagGrid", "1,000 gold");
  EXPECT_TRUE(isChosenAfter(
      R"({"bagModule": {"bags": {"datas": {"1": {"items": {"datas": {"a": {"count": 13}}}}}}}})"))
      << "one was given to him";
  EXPECT_FALSE(isChosenAfter(
      R"({"bagModule": {"bags": {"datas": {"1": {"items": {"datas": {"a": {"count": 12}}}}}}}})"));
  ShowShop();
  TapCell("shopGrid", "Feast, 50 stamina");
  // Without an entry in the history nothing has been bought, so the choice comes back. The count
  // of 1 that follows means that one was bought.
  EXPECT_TRUE(isChosenAfter(R"({"shopModule": {"histories": {"delList": [6]}}})")) << "a new day";
  EXPECT_FALSE(isChosenAfter(R"({"shopModule": {"histories": {"datas": {"6": {"count": 1}}}}})"));
}

TEST_F(BagScreen, TellsWhatWasBoughtBelowTheTabs) {
  Open(PanelID::NoticePanel);
  // Notices have to be switched on, and their panel open, for one to appear at all.
  TheNoticeData().ShowNotice = true;
  Open(bag);
  ShowShop();
  TapCell("shopGrid", "Loaf of bread, 10 stamina");
  TapWay("Buy");
  Pay();
  ASSERT_TRUE(Until([&] { return !told.empty(); }));
  Frame(30);
  const auto* notice = Named(PanelID::NoticePanel, "UI2dNoticeObj").Children().front()->FindChild("Frame");
  // Compares the upper edge of the notice with the lower edge of the tabs: they must not overlap.
  EXPECT_LT(notice->Get<Engine::Widget>()->WorldCorners()[1].y,
            Part("Widget/Window/Things/Categories").Get<Engine::Widget>()->WorldCorners()[0].y);
}

// The client sends what is asked even if the shop's limit is reached; the server decides. It does
// check whether the diamonds are enough, and asks before it spends them.
TEST_F(BagScreen, LeavesItToTheServerWhatMayBeBought) {
  Open(bag);
  ShowShop();
  // Atomic, because the server's answer counts while the test reads.
  std::atomic<int32_t> requests = 0;
  server.Answer<CgItemBuy>([&](const CgItemBuy& request) {
    requests++;
    return StandIns::GameServer::Reply{GcItemBuy{.shopMetaId = request.shopMetaId}};
  });
  auto have = [](const char* diamonds) {
    UpdateState(
        Engine::Format(R"({{"currencyModule": {{"currencyMap": {{"datas": {{"1": {0}}}}}}}}})", {diamonds}));
  };
  TapCell("shopGrid", "Feast, 50 stamina");
  auto& count = *Part("Widget/Window/Things/Cells/View/Chosen/Panel/Texts/Count").Get<UIIntInputComponent>();
  // The slider goes up to a stack of 999. Neither the 1280 diamonds, enough for 16 at 80 each, nor
  // the limit of three holds it back.
  count.UpdateVaule(5000);
  EXPECT_EQ(count.Value(), 999) << "a stack, though he could pay for 16 and has bought all three";
  count.UpdateVaule(1);
  TapWay("Buy");
  Pay();
  // Reads and resets in one step, so the counts below start from 0 again.
  EXPECT_TRUE(Until([&] { return requests.exchange(0) == 1; }));

  have("10");
  // Ten diamonds don't pay for a feast: another panel opens instead of the question, and no
  // request goes out.
  TapWay("Buy");
  EXPECT_TRUE(IsOpen(PanelID::ConfirmPanel)) << "he has too few diamonds";
  PanelUtils::ClosePanel(PanelID::ConfirmPanel);
  ASSERT_TRUE(Until([] { return !IsOpen(PanelID::ConfirmPanel); }));
  EXPECT_EQ(requests, 0);
  // Enough for the loaves at 20 that are bought below.
  have("110");

  // "Don't ask again" counts for every price in diamonds, until he takes it back.
  TapCell("shopGrid", "Loaf of bread, 10 stamina");
  TapWay("Buy");
  Tap(Named(question, "ignoreToggle"));
  told.clear();
  Pay();
  EXPECT_TRUE(Until([&] { return !told.empty(); }));
  EXPECT_EQ(requests, 1);
  TapWay("Buy");
  // The second purchase goes straight to the server.
  EXPECT_FALSE(IsOpen(question));
  EXPECT_TRUE(Until([&] { return requests == 2; }));
}

// Opening a thing's details pushes the rows below it down. For this the grid gets 12 empty cells,
// three lines of four, unless the thing is in the last line.
TEST_F(BagScreen, KeepsTheChosenRowInViewHoweverLongTheBagIs) {
  const float cell = 138;
  for (int32_t count : {0, 7, 1000}) {
    SCOPED_TRACE(count);
    std::string items, gone;
    for (int32_t i = 0; i < count; i++)
      items += Engine::Format(R"({0}"x{1}": {{"id": "x{1}", "metaId": 1001, "count": {1}, "bagType": 1}})",
                              {i ? ", " : "", i + 1});
    // Collects what the bag holds now, both the sample's things and those of the round before.
    for (const ItemViewModelPtr& item : GameData::Instance().BagData->GetMainBagList())
      gone += (gone.empty() ? "\"" : ", \"") + item->Id + "\"";
    // Removed in an update of its own: the last round brings x1 to x7 again, and in a single
    // update the same ids would be both removed and added.
    UpdateState(R"({"bagModule": {"bags": {"datas": {"1": {"items": {"delList": [)" + gone + R"(]}}}}}})");
    UpdateState(R"({"bagModule": {"bags": {"datas": {"1": {"items": {"datas": {)" + items + "}}}}}}}");
    Open(bag);
    UIReuseGridListComponent& grid = Grid("bagGrid");
    EXPECT_EQ(Part("Widget/Window/Things/Cells/NoThings").IsActive(), count == 0);

    // First, middle and last: 0, 3 and 6 of seven, 0, 500 and 999 of a thousand. An empty bag has
    // no valid place, so all three are passed over.
    for (int32_t place : {0, count / 2, count - 1}) {
      if (place < 0 || place >= count) continue;
      SCOPED_TRACE(place);
      grid.MoveToIndex(place);
      Frame(100);
      Tap(*grid.GetShowItemData(place)->Obj());
      Frame(100);
      const Engine::Object& chosen = Part("Widget/Window/Things/Cells/View/Chosen");
      ASSERT_TRUE(chosen.IsActive());
      EXPECT_TRUE(grid.IsTotallyInView(grid.GetShowItemData(place)->Data()));
      // Where the next line starts. Of seven, place 3 gives 4, so there is a line below and the
      // list grows to 19; place 6 gives 8, so it stays at 7.
      const int32_t next = place + 4 - place % 4;
      EXPECT_EQ(std::ssize(*grid.DataList()), next < count ? count + 12 : count)
          << "three free rows, or none";
      // A point three and a half cells below the top of the details, near their lower right, where
      // the button is. Seen from the middle of the view, it has to lie above the lower edge at
      // minus half the height.
      const Engine::Vector3 below = chosen.PointToWorld({650, -3.5f * cell, 0});
      const Engine::Widget& view = *Part("Widget/Window/Things/Cells").Get<Engine::Widget>();
      const Engine::Vector3 seen = view.object.PointToLocal(below);
      EXPECT_GT(seen.y, -static_cast<float>(view.Height()) / 2) << "its button can be touched";
      EXPECT_LE(grid.ShowItemList().size(), 40U) << "only what is in view has rows";
      // A second touch on the same cell closes the details again.
      Tap(*grid.GetShowItemData(place)->Obj());
      Frame(100);
      EXPECT_FALSE(chosen.IsActive());
    }
    PanelUtils::ClosePanel(bag);
    ASSERT_TRUE(Until([] { return !IsOpen(bag); }));
  }
}

// The price fits into 32 bits, but 999 times 2,000,000,000 is 1,998,000,000,000, far beyond the
// 2,147,483,647 that a signed 32-bit number can hold. The product has to be calculated in 64 bits.
TEST_F(BagScreen, ShowsPricesBeyond32Bits) {
  auto& drawn = *Engine::Resources::Load<Engine::Template>("Res/Templates/UI/Bag/Chosen");
  Game::Meta::MetaItem dear;
  dear.price = 2'000'000'000;
  dear.maxStack = 999;
  // Works without the bag around it, on a copy of its template. InitShow has to come first, as it
  // gives the window its parts.
  BagItemSelectSubWindow detail;
  detail.InitShow(&drawn.Instantiate());
  detail.UpdateShowInfo(dear, BagPageTypeEnum::PAGE_SHOP, 0);
  detail.sliderInputComponent->UpdateVaule(999);
  EXPECT_EQ(detail.buyCostBtn.CurrencyCountStr(), "1,998,000,000,000");
}

}  // namespace
}  // namespace HotFix_Project
