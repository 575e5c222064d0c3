// Scouts from the order to what they tell, and meetings that leave a choice, in the stand-in server's world.
#include "Code/Framework/core/NetManager.h"
#include "engine/scene/Timer.h"
#include "features/armies/ArmyGameData.h"
#include "features/resources/CurrencyGameData.h"
#include "features/world/PanelID.h"
#include "features/world/ReconUtils.h"
#include "features/world/ServerLeader.h"
#include "map/data/MapSceneGameData.h"
#include "map/data/MapSelfGameData.h"
#include "map/menus/MapPopupMenus.h"
#include "model/GameData.h"
#include "schema/messages/armies.h"
#include "schema/messages/battle.h"
#include "schema/messages/envelopes.h"
#include "tests/features/Screen.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/panel/PanelID.h"
#include "ui/popupmenu/PopupMenuAsset.h"

namespace HotFix_Project {
namespace {

using namespace Game::Protocols;

class ScoutsAndMeetings : public FeatureScreen {
 protected:
  ScoutsAndMeetings() {
    EnterWorld();
    // Listening begins after the login, so notices from before that are not counted.
    Listen<ME_ShowNotice>([this](const ME_ShowNotice&) { notices++; });
  }
  // The cast asks for exactly IMapTileData*; an id that stands for another type makes it throw.
  static IMapTileData* Tile(const std::string& id) {
    return std::any_cast<IMapTileData*>(SampleGame::Thing(id));
  }
  static int64_t Gold() {
    return GameData::Instance().CurrencyData->GetCurrencyCount(GameCurrencyEnum::CURRENCY_DOLLAR);
  }
  int32_t notices = 0;
};

TEST_F(ScoutsAndMeetings, TellOfACityThatTheyWereSentTo) {
  IMapTileData* enemy = Tile("enemy");
  // 12 levels at 100 each make 1200, the sum that is taken from the gold below for each order.
  EXPECT_EQ(ReconUtils::CalcScoutCost(enemy), 1200) << "100 for each of its 12 levels";
  Open(PanelID::MainUIPanel);
  ReconUtils::ReconMapTileData(enemy);
  ASSERT_TRUE(Until([&] { return !IsOpen(PanelID::ResourceBarPanel); }));
  // The player begins with 24650: 23450 are left after the first order and 22250 after the second.
  ASSERT_TRUE(Until([&] { return Gold() == 24650 - 1200; }));
  Frame(200);                           // 4 seconds
  ReconUtils::ReconMapTileData(enemy);  // begins anew, and is paid as well
  ASSERT_TRUE(Until([&] { return Gold() == 24650 - 2 * 1200; }));
  // Another 6 seconds, about 10 since the first order. The window must still be closed, for the
  // second order has replaced the first and its scouts are on their way.
  Frame(300);
  EXPECT_FALSE(IsOpen(PanelID::MapCityInfoPanel)) << "the first ones came back all the same";
  ASSERT_TRUE(Until([&] { return IsOpen(PanelID::MapCityInfoPanel); }));
  EXPECT_TRUE(Until([&] { return IsOpen(PanelID::ResourceBarPanel); })) << "it comes with the main screen";
  // The window has opened by itself and not through Open, so the paths below must be pointed at it
  // by hand.
  panel = PanelID::MapCityInfoPanel;
  EXPECT_EQ(Text("Widget/Window/Facts/Power/Head/Total"), "79.2K");
  EXPECT_EQ(Text("Widget/Window/Facts/Found/Head/Time/Value"), "just now");

  // What has been paid for can be read again.
  PanelUtils::ClosePanel(panel);
  ASSERT_TRUE(Until([] { return !IsOpen(PanelID::MapCityInfoPanel); }));
  // This is the menu's order to show information, without new scouts. It must bring the same
  // power, 79.2K.
  ServerLeader().Order(PopupMenuAsset::Info, MapMenuTarget(*enemy));
  ASSERT_TRUE(Until([] { return IsOpen(PanelID::MapCityInfoPanel); }));
  EXPECT_EQ(Text("Widget/Window/Facts/Power/Head/Total"), "79.2K");

  // It leads to all the rest.
  Tap("Widget/Window/Facts/Found/Known/Report");
  // The city's window has to be gone before the report is looked for; the report in turn leads
  // back to it when it is closed.
  ASSERT_TRUE(Until([] { return !IsOpen(PanelID::MapCityInfoPanel); })) << "never one window on another";
  panel = PanelID::ReconReportPanel;
  ASSERT_TRUE(Until([this] { return IsOpen(panel); }));
  EXPECT_EQ(Text("Widget/Window/Target/Name"), "[WLF] Grimwater Lv.12");
  EXPECT_EQ(Text("Widget/Window/Facts/Power/Head/Wall/Value"), "1340/2000");
  EXPECT_EQ(Text("Widget/Window/Facts/Power/Head/Total"), "79.2K");
  // A window that still moves would be tapped beside its button.
  Frame(30);  // it has come all the way
  Tap("Widget/Window/Close");
  EXPECT_TRUE(Until([] { return IsOpen(PanelID::MapCityInfoPanel); })) << "he comes back to the city";
}

TEST_F(ScoutsAndMeetings, GiveTheScreenBackWhenALoginComesBetween) {
  Open(PanelID::MainUIPanel);
  ReconUtils::ReconMapTileData(Tile("enemy"));
  Frame(400);  // 8 seconds: the hawk has landed
  ASSERT_FALSE(IsOpen(PanelID::MainUIPanel));
  // Timers and scene are taken away while the scouts are out, so whatever was to give the main
  // screen back must not depend on them alone.
  Engine::CancelAllTimers();  // as a change of scenes does
  Scene().ClearSceneNodes({});
  // The world's messages about the map are sent once more, as they would come with a login.
  for (const IMessage& told : world->map) server.Push(told);
  EXPECT_TRUE(Until([] { return IsOpen(PanelID::MainUIPanel); }));
  const Engine::Object* mask = Engine::Object::FindInScene("Mask(Clone)");
  // Either there is no mask or it is switched off. One that stayed active would lie over the whole
  // screen.
  EXPECT_FALSE(mask && mask->IsActiveInScene()) << "nothing could be touched";
  EXPECT_TRUE(Until([] { return IsOpen(PanelID::MapCityInfoPanel); })) << "what they have seen is lost";
}

TEST_F(ScoutsAndMeetings, ComeBackAtOnceWhenTheyMayNotGo) {
  // The server refuses the order with an error instead of a result.
  server.Answer<CgRecon>(
      [](const CgRecon&) { return StandIns::GameServer::Reply{BizReqError{.code = 7, .desc = "Not now"}}; });
  Open(PanelID::MainUIPanel);
  ReconUtils::ReconMapTileData(Tile("enemy"));
  // The main screen closes before the refusal arrives, so this first shows that the scouts had set
  // out. Without it the check below could pass because nothing had happened yet.
  ASSERT_TRUE(Until([] { return !IsOpen(PanelID::MainUIPanel); }));
  ASSERT_TRUE(Until([this] { return notices > 0; })) << "he is told why";
  Frame(50);  // a second
  EXPECT_TRUE(IsOpen(PanelID::MainUIPanel));
  const Engine::Object* mask = Engine::Object::FindInScene("Mask(Clone)");
  EXPECT_FALSE(mask && mask->IsActiveInScene()) << "nothing could be touched";
  // 12 seconds, longer than the 8 in which the hawk lands in the test above. A report that was
  // still planned would have come by then.
  Frame(600);
  EXPECT_FALSE(IsOpen(PanelID::MapCityInfoPanel)) << "they have nothing to tell";
}

TEST_F(ScoutsAndMeetings, StayAtHomeWithoutTheirPay) {
  // One less than the price of 1200. The order must end in a single notice, with the main screen
  // still open.
  UpdateState(R"({"currencyModule": {"currencyMap": {"datas": {"10": 1199}}}})");
  Open(PanelID::MainUIPanel);
  ReconUtils::ReconMapTileData(Tile("enemy"));
  Frame(5);
  EXPECT_EQ(notices, 1);
  EXPECT_TRUE(IsOpen(PanelID::MainUIPanel));
}

TEST_F(ScoutsAndMeetings, OpenAlsoWithoutWhatTheyAreAbout) {
  Engine::LogCapture complaints;
  // Both windows are opened without data and must come up and close like any other.
  for (int32_t id : {PanelID::ReconReportPanel, PanelID::EventSpecialPanel}) {
    Open(id);
    Frame(30);
    PanelUtils::ClosePanel(id);
    EXPECT_TRUE(Until([&] { return !IsOpen(id); })) << id;
  }
}

// Who leaves before he has chosen finds the hermit where he was.
TEST_F(ScoutsAndMeetings, CanBeHadAgain) {
  world->pace = 0.01;
  // Both are asked for anew at each call, as the records may change with every message from the
  // server.
  auto guard = [] { return GameData::Instance().ArmyData->GetSelfArmyVM("guard")->ArmyData; };
  auto lands = [] { return GameData::Instance().MapSelfData->LandDataDic.Count(); };
  const size_t before = lands();
  // The second round is the proof: had the first visit used up the hermit, the army would not meet
  // him again. The army is called home each time without an answer, and the number of lands must
  // not change.
  for (int32_t time = 0; time < 2; time++) {
    NetManager::Instance().Send(CgArmySetout{.armyId = "guard", .x = 735, .y = 746, .setoutType = 3});
    ASSERT_TRUE(Until([&] { return guard()->eventId == "hermit"; })) << time;
    NetManager::Instance().Send(CgArmyReturn{.armyId = "guard"});
    ASSERT_TRUE(Until([&] { return guard()->state == 0; })) << time;
    EXPECT_EQ(lands(), before) << "his is his";
  }
}

TEST_F(ScoutsAndMeetings, LeaveAChoice) {
  struct Row {
    const char* army;
    size_t card;
    const char* button;
    const char* price;  // or the enemy's power
    // A 0 also tells the test that the window must stay open, as the choice can't be made.
    int64_t gain;       // of gold; 0 where the player can't pay
  };
  // Each army offers two cards. An empty price means that the price's part is hidden.
  const Row rows[] = {{"pilgrims", 0, "Share your bread with him", "1", 0},  // he has none
                      {"pilgrims", 1, "Search his hut", "", 500},
                      {"challengers", 0, "Fight him", "3.5K", 2500},
                      {"challengers", 1, "Pay the toll and hear the news", "500", -500}};
  for (const Row& row : rows) {
    SCOPED_TRACE(row.button);
    // Read anew for each row, because the choices before it have already changed the gold.
    int64_t before = Gold();
    Open(PanelID::EventSpecialPanel, SampleGame::Thing(row.army));
    Frame(80);  // the cards have flown in
    const Engine::Object& choice = *Part("Widget/Choices").Children().at(row.card);
    const Engine::Object& price = *choice.FindChild("Price/Prop");
    EXPECT_EQ(price.IsActive() ? price.FindChild("Value")->Get<Engine::Label>()->Text() : "", row.price);
    const Engine::Object& card = *choice.FindChild("Name");
    // A card is a switch: the first tap picks it, the second takes that back, and the third picks
    // it again, so that Choose has something to confirm.
    Tap(card);
    EXPECT_EQ(Text("Widget/Choose/Label"), row.button);
    Tap(card);
    EXPECT_FALSE(Part("Widget/Choose").IsActive()) << "it is taken back";
    Tap(card);
    Tap("Widget/Choose");
    // After 3 seconds the window must still be there. The test then closes it, so that the check
    // below holds for these rows, too: closed, and the gold as it was.
    if (row.gain == 0) {
      Frame(150);
      EXPECT_TRUE(IsOpen(panel));
      PanelUtils::ClosePanel(panel);
    }
    EXPECT_TRUE(Until([&] { return !IsOpen(panel) && Gold() == before + row.gain; })) << Gold() - before;
  }
}

// He may close the window as soon as he has chosen, and another army may wait for an answer.
TEST_F(ScoutsAndMeetings, ShowAllCardsOfTheNextChoice) {
  Open(PanelID::EventSpecialPanel, SampleGame::Thing("pilgrims"));
  Frame(80);
  Tap(*Part("Widget/Choices").Children().at(1)->FindChild("Name"));
  Tap("Widget/Choose");
  // Closed right after the choice, while the cards may still be moving. What that leaves behind
  // must not be seen in the next choice.
  PanelUtils::ClosePanel(panel);
  ASSERT_TRUE(Until([&] { return !IsOpen(panel); }));
  Open(PanelID::EventSpecialPanel, SampleGame::Thing("challengers"));
  Frame(100);
  EXPECT_TRUE(IsOpen(panel));
  // A card that was shrinking when the window closed has to be back at its full size of 1.
  for (size_t card : {0, 1})
    EXPECT_NEAR(Part("Widget/Choices").Children().at(card)->LocalScale().x, 1, 0.01f) << card;
}

}  // namespace
}  // namespace HotFix_Project
