// What taps on a server's map lead to, and the player's armies on it.
#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/texts/Localization.h"
#include "engine/device/Device.h"
#include "engine/kit/Controls.h"
#include "engine/scene/Timer.h"
#include "engine/scene/World.h"
#include "features/armies/ArmyGameData.h"
#include "features/chat/ChatGameData.h"
#include "features/main/PanelID.h"
#include "features/world/MapArmyController.h"
#include "features/world/PanelID.h"
#include "map/bars/MapCityBaseInfoWindow.h"
#include "map/draw/LandBlock.h"
#include "map/draw/MapLineController.h"
#include "map/draw/MapResController.h"
#include "map/draw/MapSceneCityController.h"
#include "map/grid/MapUtils.h"
#include "map/menus/MapPopupMenuController.h"
#include "schema/messages/armies.h"
#include "schema/messages/chat.h"
#include "schema/messages/lands.h"
#include "tests/features/ServerMap.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/panel/PanelID.h"
#include "ui/popupmenu/PopupMenuManager.h"
#include "ui/widgets/UIFollowTarget.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {
namespace {

using namespace Game::Protocols;

// The player has two armies of five soldiers each, "camp" and "march". Neither has a figure on the
// map until a land or a march is told that names it.
class ServerMenus : public ServerMap {
 protected:
  ServerMenus() {
    UpdateState(R"({"armyModule": {"armyMap": {"datas": {
        "camp": {"id": "camp", "state": 7, "soldiers": {"datas": {"101": 5}}},
        "march": {"id": "march", "state": 1, "soldiers": {"datas": {"101": 5}}}}}}})");
    // Taps reach the map only when the clouds have gone and input has been switched on, so both
    // are done here for all tests.
    MapManager::Instance().OnCloudEffectDone();
    GameFrame::DispatchEvent(ME_SetInputInteractive{.enable = true});
  }
  // Presses where the camera sees the place and lets go a frame later. The 20 frames after that
  // give a menu time to open or close.
  static void TapMap(Engine::Vector3 place) {
    Engine::Input().Press(
        Engine::Vector2(MapManager::Instance().cameraCtrl->CurCamera()->WorldToScreen(place)));
    Frame();
    Engine::Input().Release();
    Frame(20);
  }
  // Hides the base's March, so tests that need another id or owner call ServerMap::March by name.
  // Speed is in tiles a second: at 0.01 a tile takes 100 seconds, and the figure hardly moves
  // while it is tapped.
  static void March(Engine::Vector2Int from, Engine::Vector2Int to, float speed = 0.01f) {
    ServerMap::March({.speed = speed}, from, to);
  }
  // Buttons are found by their translated caption, wherever they are. Null tells that the menu
  // offers no such button, which several tests expect.
  static Engine::Object* MenuButton(const char* captionKey) {
    std::string caption = Frame::Localization::LocalizationManager::GetContent(captionKey);
    for (Engine::Button* button : Engine::TheWorld().FindComponents<Engine::Button>()) {
      auto* label = button->object.GetBelow<Engine::Label>();
      if (label && label->Text() == caption) return &button->object;
    }
    return nullptr;
  }
};

TEST_F(ServerMenus, AnArmyThatCampsStandsOnItsLandFromTheFirstMomentOn) {
  // The player's own records count tiles from another corner than the map does: 4985 and 4992 are
  // 735 and 742 here, 4250 less. Messages about the scene, such as GcLandEnterEyeshot, use the
  // map's own numbers.
  auto land = Schema::New(MPlayerLandData{.id = "meadow", .x = 4985, .y = 4992, .armyId = "camp"});
  MapServerView::Receive(GcLandInfo{.landList = {land}});
  ASSERT_TRUE(MapServerView::Get()->armyCtrl->GetMapArmyInfo("camp"));
  EXPECT_EQ(MapServerView::Get()->armyCtrl->GetMapArmyInfo("camp")->Army().currPos,
            MapUtils::GridPosToWorldPos(735, 742, true));
  EXPECT_FALSE(MapServerView::Get()->armyCtrl->GetMapArmyInfo("march"));
}

TEST_F(ServerMenus, ATapOnAMarchingArmyLeadsToTheOrderThatSpeedsItUp) {
  // The answers run on the server's thread while the test reads the number, hence the atomic.
  std::atomic<int32_t> faster = 0;
  server.Answer<CgArmySpeedUp>([&](const CgArmySpeedUp& order) {
    faster += order.armyId == "march";
    return StandIns::GameServer::Reply{GcArmySpeedUp{}};
  });
  Connect();
  March({736, 744}, {739, 744});
  Frame(5);
  ArmyInfoRender* army = MapServerView::Get()->armyCtrl->GetMapArmyInfo("march");
  ASSERT_TRUE(army && army->ArmyObject());
  // Half a unit above its foot, so that the tap meets the figure and not the ground before it.
  TapMap(army->ArmyObject()->Position() + Engine::Vector3(0, 0.5f, 0));
  ASSERT_TRUE(PopupMenuManager::Instance().IsActive());
  Engine::Object* button = MenuButton("public700");
  ASSERT_TRUE(button);
  Tap(*button);
  EXPECT_TRUE(Until([&] { return faster == 1; }));
  EXPECT_FALSE(PopupMenuManager::Instance().IsActive());

  // A stranger's army has a menu as well, but without the order that speeds it up.
  ServerMap::March({.id = "raiders", .ownerId = 7, .speed = 0.01f}, {738, 741}, {756, 741});
  Frame(5);
  army = MapServerView::Get()->armyCtrl->GetMapArmyInfo("raiders");
  ASSERT_TRUE(army && army->ArmyObject());
  TapMap(army->ArmyObject()->Position() + Engine::Vector3(0, 0.5f, 0));
  EXPECT_TRUE(PopupMenuManager::Instance().IsActive());
  EXPECT_FALSE(MenuButton("public700")) << "they obey another lord";
}

TEST_F(ServerMenus, AnArmyMarchesOnWithoutItsMenu) {
  // At one tile a second it moves visibly during the test.
  March({736, 744}, {756, 744}, 1);
  Frame(5);
  ArmyInfoRender* army = MapServerView::Get()->armyCtrl->GetMapArmyInfo("march");
  ASSERT_TRUE(army && army->ArmyObject());
  TapMap(army->ArmyObject()->Position() + Engine::Vector3(0, 0.5f, 0));
  const Engine::Object* button = MenuButton("public700");
  ASSERT_TRUE(button);
  EXPECT_FALSE(HUDRoot::Get().infoContainer->IsActive()) << "a plate lies below its buttons";
  // The menu has come to rest before its place is noted; otherwise its own opening would look like
  // following the army.
  Frame(30);
  const Engine::Vector3 place = button->Position(), before = army->ArmyObject()->Position();
  // In one second the army goes on by about a tile, two units of the world, while the button must
  // stay exactly where it was.
  Frame(50);
  EXPECT_GT(army->ArmyObject()->Position().x, before.x + 1);
  EXPECT_EQ(button->Position(), place);
  // The army has left this place, so the tap meets something else. It closes the menu and brings
  // the plates back.
  TapMap(before);
  EXPECT_FALSE(PopupMenuManager::Instance().IsActive());
  EXPECT_TRUE(HUDRoot::Get().infoContainer->IsActive());
}

TEST_F(ServerMenus, AnArmyThatLeavesTheMapTakesOnlyItsOwnMenuAlong) {
  // The first round leaves the army's own menu open, which must go with it. The second opens a
  // land's menu instead, which must stay.
  for (const bool hasOpenedLand : {false, true}) {
    ServerMap::March({.destX = 734, .destY = 744, .speed = 0.01f}, {739, 744}, {734, 744});
    Frame(5);
    ArmyInfoRender* army = MapServerView::Get()->armyCtrl->GetMapArmyInfo("march");
    ASSERT_TRUE(army && army->ArmyObject());
    TapMap(army->ArmyObject()->Position() + Engine::Vector3(0, 0.5f, 0));
    ASSERT_TRUE(MenuButton("public700"));
    const Engine::Vector3 land = MapUtils::GridPosToWorldPos(739, 741, true);
    // Two taps are needed, because with a menu open a tap only closes it; the second one opens
    // that of the land.
    for (int32_t tap = 0; hasOpenedLand && tap < 2; tap++) TapMap(land);  // the first one closes the army's
    // Type 4 is an army. In this file's messages 1 is a land, 2 an event and 3 a city.
    MapServerView::Receive(GcLeaveEyeshot{.id = "march", .type = 4});
    Frame();
    ASSERT_FALSE(MapServerView::Get()->armyCtrl->GetMapArmyInfo("march"));
    // Menu and plates are opposites: while one is shown the other is hidden.
    EXPECT_EQ(PopupMenuManager::Instance().IsActive(), hasOpenedLand);
    EXPECT_EQ(HUDRoot::Get().infoContainer->IsActive(), !hasOpenedLand);
  }
}

TEST_F(ServerMenus, ACardThatIsStillOpenAfterALookAtTheSeaChartCoversNoPlate) {
  MapManager::Instance().popupMenuCtrl->ShowMenuLogic(734, 744, MapUtils::GetIndexFromGrid({734, 744}));
  ASSERT_TRUE(PopupMenuManager::Instance().IsActive());
  Open(PanelID::WorldMapUIPanel);
  Tap("Widget/Home");
  ASSERT_TRUE(Until([] { return !IsOpen(PanelID::WorldMapUIPanel); }));
  ASSERT_TRUE(PopupMenuManager::Instance().IsActive());
  // Closing the chart brings the map's plates back, but not as long as the card is still open.
  // They return when the card goes.
  EXPECT_FALSE(HUDRoot::Get().infoContainer->IsActive());
  MapManager::Instance().popupMenuCtrl->TryHidePopupMenu();
  EXPECT_TRUE(HUDRoot::Get().infoContainer->IsActive());
}

// Else it would stand on the castle for ever, with the line of its way.
TEST_F(ServerMenus, AnArmyThatIsHomeOrGoneByThePlayersRecordHasLeftTheMapWhateverElseWasTold) {
  // One letter for each piece of news: H the record says the army is home, G the record is
  // deleted, L it left the view, M it marches.
  auto tell = [](char news) {
    if (news == 'H') UpdateState(R"({"armyModule": {"armyMap": {"datas": {"march": {"state": 0}}}}})");
    if (news == 'G') UpdateState(R"({"armyModule": {"armyMap": {"delList": ["march"]}}})");
    if (news == 'L') MapServerView::Receive(GcLeaveEyeshot{.id = "march", .type = 4, .x = 734, .y = 744});
    if (news == 'M') March({736, 744}, {734, 744}, 5);
  };
  const MapServerView& view = *MapServerView::Get();
  // The march, the word that it left the view, and the record at home, or gone, in the order in which they come.
  for (const char* order : {"MH", "MLH", "LMH", "HLM", "MG", "MLG"}) {
    SCOPED_TRACE(order);
    // The record is set to a march anew for each order, since the one before has ended with the
    // army at home or deleted.
    UpdateState(R"({"armyModule": {"armyMap": {"datas": {"march": {"state": 2}}}}})");
    for (const char* news = order; *news; news++) {
      tell(*news);
      // A frame after each message lets the map act on it before the next one arrives, so the
      // order really matters.
      Frame();
    }
    // In HLM the march is told last, when the record already has the army at home. That figure
    // must go, too, and its line with it.
    EXPECT_TRUE(Until([&] { return !view.armyCtrl->GetMapArmyInfo("march"); }));
    EXPECT_EQ(view.lineCtrl->ShownCount(), 0);
  }
}

TEST_F(ServerMenus, AnArmyIsWhereItHasComeToHoweverItsMarchIsTold) {
  const ArmyInfoRender* army = nullptr;
  // The way always begins at 736. An army that is set back to its start is therefore found at that
  // tile.
  auto route = [] {
    MapServerView::Receive(GcSceneRouteEnterEyeshot{
        .route = Schema::New(MSceneRouteData{
            .id = "way", .startX = 736, .startY = 744, .endX = 756, .endY = 744, .armyId = "raiders"})});
  };
  auto figure = [&army](int32_t x) {
    MapServerView::Receive(GcSceneArmyEnterEyeshot{
        .army = Schema::New(MSceneArmyData{
            .id = "raiders", .ownerId = 7, .x = x, .y = 744, .destX = 756, .destY = 744, .speed = 0.01f})});
    // Fetched anew after each figure, because the one before may have been removed when the army
    // left the view.
    army = MapServerView::Get()->armyCtrl->GetMapArmyInfo("raiders");
  };
  auto tileOf = [&army] { return army ? MapUtils::WorldPosToGridPos(army->Army().currPos).x : 0; };
  // With the way known first, the figure's own place, 740, must win over the way's start at 736.
  route();
  figure(740);
  EXPECT_EQ(tileOf(), 740) << "its way came first";
  EXPECT_TRUE(army && army->IsMoving());
  route();
  EXPECT_EQ(tileOf(), 740) << "its way came again";
  // Only the figure leaves; the way stays known. The next figure has to take it up again from 750,
  // and be moving.
  MapServerView::Receive(GcLeaveEyeshot{.id = "raiders", .type = 4});
  figure(750);
  EXPECT_EQ(tileOf(), 750) << "its way never left the view";
  EXPECT_TRUE(army && army->IsMoving());
  // Now it stands still, so the same way is a new march and does begin at 736. While it was
  // moving, the same message was a mere repetition.
  GameData::Instance().ArmyData->GetMapArmyInfo("raiders")->StopMove();
  route();
  EXPECT_EQ(tileOf(), 736) << "it sets out again";
}

TEST_F(ServerMenus, AnArmyInTheGateLeavesTheTapToTheCastle) {
  // The march begins on the tile of the home city, so figure and castle lie below the same tap.
  // The castle's upgrade button shows which of them got it.
  March({734, 744}, {739, 744});
  Frame(5);
  const ArmyInfoRender* army = MapServerView::Get()->armyCtrl->GetMapArmyInfo("march");
  ASSERT_TRUE(army && army->ArmyObject());
  TapMap(army->ArmyObject()->Position() + Engine::Vector3(0, 0.5f, 0));
  EXPECT_TRUE(MenuButton("equipUpgradeButtonNormal"));
}

TEST_F(ServerMenus, AMarchHasTheTimeThatIsLeftHoweverOftenItsListIsShown) {
  // One tile at 0.01 tiles a second is 100 seconds, less what passes while the screen opens.
  March({736, 744}, {737, 744});
  Open(PanelID::MainUIPanel);
  auto times = [this] {
    std::string text;
    for (Engine::Object* row : Part("Widget/Left/MainUIQueueSubView/Area/View/List").Children())
      if (row->IsActive()) text += row->FindChild("Time")->Get<Engine::Label>()->Text() + " ";
    return text;
  };
  // The first time is that of the army that camps and stays at zero; the second is the march.
  ASSERT_TRUE(Until([&] { return times() == "00:00:00 00:01:38 "; })) << times();
  Frame(510);  // a little more than 10 seconds
  ASSERT_EQ(times(), "00:00:00 00:01:28 ");
  // The list is filled again here. Had it begun from the whole duration, the time would jump back
  // up to about 1:40.
  GameFrame::DispatchEvent(ME_ArmyStateUpdate_Event());
  Frame();
  EXPECT_EQ(times(), "00:00:00 00:01:28 ");
  // Without timers the rows must still count down: 500 frames are 10 seconds, from 1:28 to 1:18.
  Engine::CancelAllTimers();  // as a change of scenes does
  Frame(500);
  EXPECT_EQ(times(), "00:00:00 00:01:18 ");
  // At ten times the speed the 78 seconds that are left become about 8.
  MapServerView::Receive(GcSceneArmyUpdateEyeshot{.armyId = "march", .speed = 0.1f, .speedUp = 10});
  Frame(5);
  EXPECT_EQ(times(), "00:00:00 00:00:08 ") << "it hurries";
}

TEST_F(ServerMenus, TheMainScreenCountsTheLandsAroundTheMainCityWhereverTheMapStands) {
  Connect();
  Open(PanelID::MainUIPanel);
  auto land = [](const std::string& id, int32_t x, const char* city) {
    return Schema::New(MPlayerLandData{.id = id, .playerId = 42, .x = x, .y = 4993, .cityId = city});
  };
  auto shows = [this](const char* count) {
    return Until([&] { return Text("Widget/TopLeft/PlayerInfoContainer/Lands/Count") == count; });
  };
  server.Push(GcCityInfo{
      .cityList = {Schema::New(MPlayerCityData{.id = "home", .playerId = 42, .x = 4984, .y = 4994}),
                   Schema::New(MPlayerCityData{
                       .id = "post", .playerId = 42, .x = 4994, .y = 4994, .subCity = true})}});
  // One land belongs to the second city, the post, and the others to the home. All of it goes over
  // the connection, so the count is waited for.
  GcLandInfo lands{.landList = {land("of the post", 4993, "post")}};
  for (int32_t i = 0; i < 11; i++) lands.landList.push_back(land(std::to_string(i), 4980 + i, "home"));
  server.Push(lands);
  server.Push(GcLandAddOrUpdate{.land = land("taken", 4979, "home")});
  EXPECT_TRUE(shows("4")) << "without the nine of the castle";
  // One land is taken away by its id, without a new list, and the count must fall by one.
  server.Push(GcLandRemove{.landId = "taken"});
  EXPECT_TRUE(shows("3"));
}

TEST_F(ServerMenus, TheMainScreenTellsEnergyOfAnyAmount) {
  // More than the 2147483647 that 32 bits can hold, so it must be carried in 64 bits all the way
  // to the label.
  UpdateState(R"({"currencyModule": {"currencyMap": {"datas": {"30": 3000000000}}}})");
  Open(PanelID::MainUIPanel);
  EXPECT_EQ(Text("Widget/TopLeft/PlayerInfoContainer/Energy/Count"), "3000000000/240");
}

TEST_F(ServerMenus, AButtonThatGivesNoOrderSaysWhatToDoInItsPlace) {
  std::string told;
  Frame::ModuleEventManager::AddEvent(
      Frame::ClassKey<ME_ShowNotice>(),
      [&](const auto& event) { told = std::any_cast<const ME_ShowNotice*>(event.body)->content; }, "test");
  MapPopupMenuController& menus = *MapManager::Instance().popupMenuCtrl;
  // In an ally's city two buttons have nothing to do but answer with a notice; in a stranger's
  // city it is the one for messages.
  for (const auto& [alliance, caption, answer] :
       {std::tuple("lions", "public1097", "popupMenu_SoldierManage"),
        {"lions", "public1376", "popupMenu_Return"},
        {"wolves", "message", "popupMenu_SendMessage"}}) {
    MapServerView::Receive(GcCityEnterEyeshot{.city = Schema::New(MSceneCityData{.id = alliance,
                                                                                 .ownerType = 1,
                                                                                 .ownerId = 7,
                                                                                 .level = 3,
                                                                                 .x = 734,
                                                                                 .y = 754,
                                                                                 .allianceId = alliance,
                                                                                 .metaId = 1})});
    // The land's id stays the same in every round, while its city changes with the alliance.
    MapServerView::Receive(GcLandEnterEyeshot{
        .land = Schema::New(
            MSceneLandData{.id = "hall", .ownerId = 7, .cityId = alliance, .type = 1, .x = 734, .y = 754})});
    menus.ShowMenuLogic(734, 754, MapUtils::GetIndexFromGrid(734, 754));
    Frame(20);
    Engine::Object* button = MenuButton(caption);
    ASSERT_TRUE(button) << caption;
    Tap(*button);
    // The notice replaces an order, and the menu closes as it would after one.
    EXPECT_EQ(told, Frame::Localization::LocalizationManager::GetContent(answer));
    EXPECT_FALSE(PopupMenuManager::Instance().IsActive());
  }
}

// Scouts take the map along while the main screen is closed.
TEST_F(ServerMenus, TheWayHomeIsToldFromWhereTheMapStands) {
  // 300 tiles east of the home city, which the panel tells as 600 KM, two for each tile.
  MapManager::Instance().cameraCtrl->MoveToTarget({1034, 744}, false);
  Open(PanelID::MainUIPanel);
  EXPECT_EQ(Named(PanelID::MainUI_BackCityPanel, "distanceLabel").Get<Engine::Label>()->Text(), "600 KM");
}

// The server tells of the map around one tile.
TEST_F(ServerMenus, WhoLooksFarAwayIsToldWhatIsThere) {
  // Written by the server's thread and read by the test. A 0 means that nothing has been asked for
  // yet.
  std::atomic<int32_t> x = 0, y = 0;
  server.Answer<CgMoveEyeshot>([&](const CgMoveEyeshot& request) {
    x = request.x;
    y = request.y;
    // As the view moves away, the castle leaves it. This goes out before the answer, so that the
    // test can see whether the player's own city is forgotten with it.
    server.Push(GcLeaveEyeshot{.id = "castle", .type = 3, .x = 744, .y = 744});
    return StandIns::GameServer::Reply{GcMoveEyeshot{}};
  });
  Connect();
  MapServerView::Receive(GcCityAddOrUpdate{
      .city = Schema::New(MPlayerCityData{.id = "castle", .playerId = 42, .x = 4994, .y = 4994})});
  AddCity("castle", 744, 744, 42);
  MapServerView::Receive(GcEyeshotInited{});
  MapCameraController& camera = *MapManager::Instance().cameraCtrl;
  // Ten tiles from the home city are near enough: in 2 seconds no request may be sent.
  camera.MoveToTarget({744, 744}, false);
  Frame(100);
  EXPECT_EQ(x, 0) << "that is still in sight";
  camera.MoveToTarget({1034, 344}, false);
  ASSERT_TRUE(Until([&] { return x != 0; }));
  // Two tiles either way are allowed for where the camera looks exactly.
  EXPECT_NEAR(x, 1034, 2);
  EXPECT_NEAR(y, 344, 2);
  Frame(50);
  EXPECT_TRUE(scene.MainCityData) << "the way home is known";
}

TEST_F(ServerMenus, TheListOfMarchesLeadsToAnArmyThatCampedBeforeThePlayerCame) {
  // The land is told of before the main screen and its list exist, so the list must find the
  // army's place by itself and not wait for news of a march.
  MapServerView::Receive(GcLandInfo{
      .landList = {Schema::New(MPlayerLandData{.id = "meadow", .x = 4985, .y = 4992, .armyId = "camp"})}});
  std::vector<Engine::Vector2Int> ways;
  Listen<ME_MoveCamToGrid>([&](const ME_MoveCamToGrid& event) { ways.push_back(event.pos); });
  Open(PanelID::MainUIPanel);
  ASSERT_TRUE(
      Until([this] { return !Part("Widget/Left/MainUIQueueSubView/Area/View/List").Children().empty(); }));
  Frame(5);
  // The row must lead to the map's tile 735, 742 and not to the record's 4985, 4992.
  Tap(*Part("Widget/Left/MainUIQueueSubView/Area/View/List").Children()[0]);
  EXPECT_EQ(ways, std::vector{Engine::Vector2Int(735, 742)});
}

TEST_F(ServerMenus, LeaveWhatWasSaidLastInSight) {
  // A narrow, tall screen, where a card has little room beside the chat.
  Engine::TheDevice().screenWidth = 420;
  Engine::TheDevice().screenHeight = 800;
  GameData::Instance().ChatData->InsertChatMessage(
      ChatRoomType::WORLD, std::make_shared<ChatContent>(ChatContent{.name = "Varga", .content = "Come!"}));
  Open(PanelID::MainUIPanel);
  Frame(20);
  const auto said = Part("Foot/BottomLeft/Chat/Said").Get<Engine::UIRect>()->WorldCorners();
  // The middle between two opposite corners is a point on the words themselves.
  const Engine::Vector3 words = UIUtil::UICamera()->WorldToScreen((said[0] + said[2]) / 2.0f);
  EXPECT_FALSE(Engine::PickAt(Engine::Vector2(words)).isInterface) << "the map is dragged there, too";
  Engine::Object& camera = MapManager::Instance().cameraCtrl->CurCamera()->object;
  // Eight steps of a quarter make two units, the depth of one tile. Together with the ten rows
  // this tries cards at many heights on the screen, also between two tiles.
  for (int32_t step = 0; step < 8; step++) {
    camera.SetPosition(camera.Position() + Engine::Vector3(0, 0, 0.25f));
    for (int32_t row = 724; row < 734; row++) {
      SCOPED_TRACE(testing::Message() << row << " " << step);
      MapManager::Instance().popupMenuCtrl->ShowMenuLogic(734, row, MapUtils::GetIndexFromGrid({734, row}));
      ASSERT_TRUE(PopupMenuManager::Instance().IsActive());
      EXPECT_FALSE(PopupMenuManager::Instance().LiesBelow(said));
    }
  }
}

TEST_F(ServerMenus, BarsOfArmiesThatStandTogetherStandBesideEachOther) {
  MapServerView::Receive(GcLandInfo{
      .landList = {Schema::New(MPlayerLandData{.id = "meadow", .x = 4985, .y = 4992, .armyId = "camp"})}});
  March({735, 742}, {755, 742});
  const MapArmyController& armies = *MapServerView::Get()->armyCtrl;
  // While there is no bar the corners are all zero, which the wait below uses as its sign.
  auto plate = [&armies](const char* army) {
    const ArmyInfoRender* figure = armies.GetMapArmyInfo(army);
    const UIFollowTarget* bar = figure ? figure->Bar() : nullptr;
    return bar ? bar->object.FindChild("Plate")->Get<Engine::Widget>()->WorldCorners() : Engine::Corners{};
  };
  ASSERT_TRUE(Until([&] { return plate("camp")[2].x != 0 && plate("march")[2].x != 0; }));
  Frame(60);
  const Engine::Corners one = plate("camp"), other = plate("march");
  // Corner 0 is the lower left and corner 2 the upper right. Two plates are apart when one ends
  // before the other begins, in width or in height.
  EXPECT_TRUE(one[2].x < other[0].x || other[2].x < one[0].x || one[2].y < other[0].y ||
              other[2].y < one[0].y);
}

TEST_F(ServerMenus, TheBarOfAnArmyThatMarchesPastAnotherStaysWithIt) {
  MapServerView::Receive(GcLandInfo{
      .landList = {Schema::New(MPlayerLandData{.id = "meadow", .x = 4985, .y = 4992, .armyId = "camp"})}});
  // From 729 to 741 at a tile a second, it passes the camp at 735 after about 6 of the 10 seconds
  // that are watched.
  March({729, 742}, {741, 742}, 1);
  int32_t most = 0;
  for (int32_t frame = 0; frame < 500; frame++) {
    Frame();
    const UIFollowTarget* bar = MapServerView::Get()->armyCtrl->GetMapArmyInfo("march")->Bar();
    // Keeps the largest push in any frame, since the plates touch for a short while only. Above 0
    // shows that the bar did give way, and up to 40 that it stayed with its army.
    if (bar) most = std::max({most, std::abs(bar->offsetX), std::abs(bar->offsetY)});
  }
  EXPECT_GT(most, 0) << "they never met";
  EXPECT_LE(most, 40) << "half of its height";
}

// Also where the server leaves that out.
TEST_F(ServerMenus, AnArmyThatHasLostSomeTellsHowStrongItWasAtFirst) {
  MapServerView::Receive(GcLandInfo{
      .landList = {Schema::New(MPlayerLandData{.id = "meadow", .x = 4985, .y = 4992, .armyId = "camp"})}});
  March({729, 742}, {741, 742});
  for (const std::string army : {"march", "camp"}) {
    SCOPED_TRACE(army);
    const ArmyInfoRender* figure = MapServerView::Get()->armyCtrl->GetMapArmyInfo(army);
    ASSERT_TRUE(Until([&] { return figure->Bar() != nullptr; }));
    auto tells = [&](const char* part) {
      return figure->Bar()->object.FindChild(part)->Get<Engine::Label>()->Text();
    };
    // Merges a new number of soldiers into the record of this army, as after a fight.
    auto has = [&](const char* soldiers) {
      UpdateState(R"({"armyModule": {"armyMap": {"datas": {")" + army +
                  R"(": {"soldiers": {"datas": {"101": )" + soldiers + "}}}}}}}");
    };
    has("5");
    // Taken with all five soldiers, this text is what the bar must still show as its start when
    // two are left.
    const std::string whole = tells("Plate/Power");
    // The march is told anew, as for a way home. That must not make the smaller number the new
    // start.
    March({741, 742}, {729, 742});  // homewards
    has("2");
    EXPECT_NE(tells("Plate/Power"), whole);
    EXPECT_EQ(tells("Plate/Start"), whole);
  }
}

TEST_F(ServerMenus, CoordinatesLeadToAnyTile) {
  std::vector<Engine::Vector2Int> ways;
  Listen<ME_MoveCamToGrid>([&](const ME_MoveCamToGrid& event) { ways.push_back(event.pos); });
  const Engine::Vector2Int seen =
      MapUtils::WorldPosToGridPos(MapManager::Instance().cameraCtrl->GetVisionCenterPos());
  // The last tile is the one that is already in the middle. Its link must send the event and close
  // the window just the same.
  const std::vector tiles{seen + Engine::Vector2Int(20, 30), seen + Engine::Vector2Int(20, 0), seen};
  for (const Engine::Vector2Int tile : tiles) {
    MapFakeNodeData land;
    land.x = tile.x;
    land.y = tile.y;
    // The cast matters: the data must hold exactly an IMapTileData*, not a pointer to the derived
    // type. The window borrows the land, so it is closed before the land goes out of scope.
    Open(PanelID::MapLandInfoPanel, static_cast<IMapTileData*>(&land));
    Tap("Widget/Window/Land/Place/Link");
    EXPECT_TRUE(Until([this] { return !IsOpen(panel); }));
  }
  EXPECT_EQ(ways, tiles);
}

TEST_F(ServerMenus, ALandThatLeavesTheMapLeavesNoOpenBorder) {
  // Finds the city's land by the tile in its name and reads the border on one side. It throws
  // where there is no such land, so that a missing one can't pass for an unchanged border.
  auto borders = [] {
    for (Engine::Object* land : MapResController::CityContainer().Children())
      if (land->name.starts_with("734_744")) return land->GetBelow<LandBlock>(true)->borders.rightUp;
    throw std::runtime_error("The city stands on no land");
  };
  Frame(5);
  const Engine::Vector4 alone = borders();
  // The neighbour has the same owner and city, so the border between the two tiles must change.
  MapServerView::Receive(GcLandEnterEyeshot{
      .land = Schema::New(
          MSceneLandData{.id = "meadow", .ownerId = 42, .cityId = "home", .type = 1, .x = 735, .y = 744})});
  Frame(5);
  EXPECT_NE(borders(), alone) << "the two lands are one territory";
  const size_t shown = MapResController::CityContainer().Children().size();
  // Ids are unique within a type only. An army called "meadow" that leaves must not take the land
  // along, so the number of lands stays.
  MapServerView::Receive(GcLeaveEyeshot{.id = "meadow", .type = 4});  // an army that is called so, too
  Frame(5);
  EXPECT_EQ(MapResController::CityContainer().Children().size(), shown);
  // Type 1 is the land itself; now the border must be as it was when the city stood alone.
  MapServerView::Receive(GcLeaveEyeshot{.id = "meadow", .type = 1});
  Frame(5);
  EXPECT_EQ(borders(), alone);
}

// A window that moves over the map may show a castle's ground before its hall.
TEST_F(ServerMenus, ALandIsThereWhicheverOfItAndItsCityIsToldOfFirst) {
  auto tell = [](const char* id, int32_t x, const char* city) {
    MapServerView::Receive(
        GcLandEnterEyeshot{.land = Schema::New(MSceneLandData{
                               .id = id, .ownerId = 7, .cityId = city, .type = 1, .x = x, .y = 747})});
  };
  // All three lands come before the city "castle" is known, so they have to wait. One simply
  // waits, one changes its city meanwhile, and one leaves before the city arrives.
  tell("wall", 735, "castle");
  tell("sold", 737, "elsewhere");
  tell("left", 738, "castle");
  MapServerView::Receive(GcSceneLandUpdate{.landId = "sold", .ownerId = 7, .cityId = "castle"});
  MapServerView::Receive(GcLeaveEyeshot{.id = "left", .type = 1});
  // A land without its city is not yet on the map.
  EXPECT_FALSE(scene.GetMapTileData("wall"));
  AddCity("castle", 736, 747, 7);
  // Both must be there now and point to the castle, the sold one too, although it first named
  // another city.
  for (const char* id : {"wall", "sold"}) {
    const MapLandNodeData* land = scene.GetMapLandTileDataById(id);
    ASSERT_TRUE(land) << id;
    EXPECT_EQ(land->CityData(), scene.GetCityDataById("castle"));
  }
  // What left while it was waiting must not appear after all.
  EXPECT_FALSE(scene.GetMapTileData("left"));
}

TEST_F(ServerMenus, ACityOfNobodyKeepsItsNameAndItsRowWhenItIsToldOfAgain) {
  MapServerView::Receive(GcCityEnterEyeshot{.city = Schema::New(MSceneCityData{.id = "crown",
                                                                               .name = "cityName17",
                                                                               .ownerType = 0,
                                                                               .ownerId = 0,
                                                                               .x = 754,
                                                                               .y = 754,
                                                                               .metaId = 17})});
  // The name comes as a key of the texts, and is to be shown translated here as well as after the
  // first message.
  MapServerView::Receive(GcSceneCityUpdate{.cityId = "crown", .name = "cityName17", .inAuction = true});
  EXPECT_EQ(scene.GetCityDataById("crown")->Name(), "Crownhold");
  // This message carries no more than an id and a place. What it leaves out must not overwrite the
  // row 17 that was told before.
  MapServerView::Receive(
      GcCityEnterEyeshot{.city = Schema::New(MSceneCityData{.id = "crown", .x = 754, .y = 754})});
  EXPECT_EQ(scene.GetCityDataById("crown")->MetaId, 17);
}

TEST_F(ServerMenus, ALandTurnsFriendlyOrHostileWithItsLordsAllianceAndThePlayers) {
  AddCity("castle", 736, 747, 7);
  MapServerView::Receive(GcLandEnterEyeshot{
      .land = Schema::New(
          MSceneLandData{.id = "field", .ownerId = 7, .cityId = "castle", .type = 1, .x = 736, .y = 745})});
  // Changes the player's alliance; the next lambda changes that of the castle's lord. The land
  // itself is not told of again, so its colour must follow from these two.
  auto join = [](const char* alliance) {
    UpdateState(std::string(R"({"playerInfo": {"allianceId": ")") + alliance + R"("}})");
  };
  auto heJoins = [](const char* alliance) {
    MapServerView::Receive(GcSceneCityUpdate{
        .cityId = "castle", .ownerType = 1, .ownerId = 7, .level = 3, .allianceId = alliance});
  };
  // Compares the drawn border with the colour of the relation, a few frames later, so that the map
  // has had time to draw it anew.
  auto expect = [this](MapNodeRelation relation, const char* when) {
    Frame(5);
    const LandBlock* block = nullptr;
    for (Engine::Object* land : MapResController::CityContainer().Children())
      if (land->name.starts_with("736_745")) block = land->GetBelow<LandBlock>(true);
    ASSERT_TRUE(block);
    EXPECT_EQ(block->color, LandBlock::ColorsOf(relation).border) << when;
  };
  expect(MapNodeRelation::FRIEND, "both are lions");
  join("");
  expect(MapNodeRelation::ENEMY, "the player was expelled");
  // Both changes are needed before they are friends again: the player joins the wolves first, then
  // the lord does.
  join("wolves");
  heJoins("wolves");
  expect(MapNodeRelation::FRIEND, "he has followed");
  heJoins("");
  expect(MapNodeRelation::ENEMY, "he has left");
}

TEST_F(ServerMenus, AttackSendsTheArmyThatCamps) {
  std::atomic<int32_t> x = 0;
  server.Answer<CgArmySetout>([&](const CgArmySetout& order) {
    // Only an order of the army that camps, and of this type, is noted. Any other leaves x at 0
    // and the test fails.
    if (order.armyId == "camp" && order.setoutType == 1) x = order.x;
    return StandIns::GameServer::Reply{GcArmySetout{}};
  });
  Connect();
  TapMap(MapUtils::GridPosToWorldPos(735, 744, true));  // beside the city's middle
  ASSERT_TRUE(PopupMenuManager::Instance().IsActive());
  Engine::Object* button = MenuButton("uiCommonTextBattle");
  ASSERT_TRUE(button);
  Tap(*button);
  EXPECT_TRUE(Until([&] { return x == 735; }));
}

TEST_F(ServerMenus, AnArmyMarchesOnlyAgainstThoseWhomItsCardHasShown) {
  constexpr Engine::Vector2Int place(735, 744);
  std::atomic<int32_t> marches = 0;
  server.Answer<CgArmySetout>([&](const CgArmySetout&) {
    marches++;
    return StandIns::GameServer::Reply{GcArmySetout{}};
  });
  Connect();
  // Places each lord's city at a row of its own, 824 for 7 and 834 for 8. Called again with the
  // same id, it changes the lord's alliance.
  auto lord = [](int64_t id, const char* alliance) {
    MapServerView::Receive(GcCityEnterEyeshot{.city = Schema::New(MSceneCityData{.id = std::to_string(id),
                                                                                 .ownerType = 1,
                                                                                 .ownerId = id,
                                                                                 .level = 3,
                                                                                 .x = 734,
                                                                                 .y = 754 + 10 * id,
                                                                                 .allianceId = alliance,
                                                                                 .metaId = 1})});
  };
  // The city of 1000 has not been told of, so his land is one that waits for its city. The order
  // must be refused even then.
  auto takes = [&](int64_t id) {
    const std::string city = id == 42 ? "home" : std::to_string(id);
    MapServerView::Receive(GcLandEnterEyeshot{
        .land = Schema::New(MSceneLandData{
            .id = "field", .ownerId = id, .cityId = city, .type = 1, .x = place.x, .y = place.y})});
  };
  auto wagon = [&] {
    MapServerView::Receive(GcSceneEventEnterEyeshot{
        .event = Schema::New(MSceneEventData{.id = "wagon", .x = place.x, .y = place.y, .metaId = 2})});
  };
  auto leaves = [](const char* id, int32_t type) {
    MapServerView::Receive(GcLeaveEyeshot{.id = id, .type = type});
  };
  auto nothing = [] {};
  const char *attack = "uiCommonTextBattle", *raid = "public1095";
  struct Case {
    // First what stands on the tile, then the button, then what changes while the card is open,
    // and last whether the army may still go.
    const char* what;
    std::function<void()> before;
    const char* button;
    std::function<void()> after;  // while the card is open
    bool marches;
  };
  const Case cases[] = {
      {"a free land", nothing, attack, nothing, true},
      {"an enemy took it", nothing, attack, [&] { takes(7); }, false},
      {"somebody from far away took it", nothing, attack, [&] { takes(1000); }, false},
      {"a wagon", wagon, attack, nothing, true},
      {"the wagon has gone", wagon, attack, [&] { leaves("wagon", 2); }, false},
      {"what he asks about has gone", wagon, "commanderDetails029", [&] { leaves("wagon", 2); }, false},
      {"an enemy's land", [&] { takes(7); }, raid, nothing, true},
      {"another one took it", [&] { takes(7); }, raid, [&] { takes(8); }, false},
      {"he is an ally now", [&] { takes(7); }, raid, [&] { lord(7, "lions"); }, false},
      {"he has other allies", [&] { takes(7); }, raid, [&] { lord(7, "bears"); }, true},
  };
  std::string told;
  Listen<ME_ShowNotice>([&](const auto& notice) { told = notice.content; });
  for (const Case& one : cases) {
    SCOPED_TRACE(one.what);
    // Each case begins with an empty tile and both lords among the wolves, as the one before may
    // have left a land, a wagon or another alliance.
    leaves("field", 1);
    leaves("wagon", 2);
    lord(7, "wolves");
    lord(8, "wolves");
    one.before();
    MapManager::Instance().popupMenuCtrl->ShowMenuLogic(place.x, place.y, MapUtils::GetIndexFromGrid(place));
    Frame(20);
    // The card was opened before this change and still shows the old state; the button that is
    // tapped below belongs to it.
    one.after();
    Frame(5);
    const Engine::Object* button = MenuButton(one.button);
    ASSERT_TRUE(button);
    // Cleared right before the tap, so that what is counted comes from this button alone.
    marches = 0;
    told = "";
    Tap(*button);
    // Waits for either outcome. The 20 frames after it give the other one time to show up, as a
    // case must end in exactly one of them: a march or a notice.
    EXPECT_TRUE(Until([&] { return marches > 0 || !told.empty(); }));
    Frame(20);
    EXPECT_EQ(marches, one.marches);
    EXPECT_EQ(told, one.marches ? "" : "Things have changed there. Take another look.");
    EXPECT_FALSE(PopupMenuManager::Instance().IsActive());
  }
}

TEST_F(ServerMenus, TheCardOfALandTellsWhatItBringsOnceThePlayerHasTakenIt) {
  const Engine::Vector3 land = MapUtils::GridPosToWorldPos(735, 744, true);
  // The land becomes the player's own. More than a second passes, enough for an open card to
  // change.
  auto takes = [] {
    MapServerView::Receive(GcLandEnterEyeshot{
        .land = Schema::New(
            MSceneLandData{.id = "field", .ownerId = 42, .cityId = "home", .type = 1, .x = 735, .y = 744})});
    Frame(60);
  };
  TapMap(land);
  ASSERT_TRUE(MenuButton("uiCommonTextBattle"));
  takes();
  EXPECT_FALSE(MenuButton("uiCommonTextBattle"));
  const Engine::Object* info = MenuButton("commanderDetails029");
  ASSERT_TRUE(info);
  EXPECT_FALSE(HUDRoot::Get().infoContainer->IsActive()) << "a plate lies below it";
  const Engine::Vector3 place = info->Position();
  // The same news again changes nothing, so the card must stay and not play its opening once more.
  MapServerView::Receive(GcSceneLandUpdate{.landId = "field", .ownerId = 42, .cityId = "home"});
  Frame();
  EXPECT_EQ(info->Position(), place) << "it doesn't open anew each time";

  // This tap closes the card, the land then leaves, and the next tap opens the card of a free land
  // with its attack button.
  TapMap(land);
  MapServerView::Receive(GcLeaveEyeshot{.id = "field", .type = 1});
  TapMap(land);
  const Engine::Object* attack = MenuButton("uiCommonTextBattle");
  ASSERT_TRUE(attack);
  std::string told;
  Listen<ME_ShowNotice>([&](const auto& notice) { told = notice.content; });
  // Press and release are done apart here, because the land has to change hands while the finger
  // is down.
  Engine::Input().Press(Engine::Vector2(UIUtil::UICamera()->WorldToScreen(attack->Position())));
  Frame();
  takes();
  Engine::Input().Release();
  Frame();
  EXPECT_EQ(told, "Things have changed there. Take another look.") << "below his finger the button stays";
}

// After a login the server tells of it later than of the player's home.
TEST_F(ServerMenus, AnArmyMayMarchToAPlaceOfWhichNothingHasBeenToldAgain) {
  auto ownLand = [] {
    MapServerView::Receive(GcLandEnterEyeshot{
        .land = Schema::New(
            MSceneLandData{.id = "field", .ownerId = 42, .cityId = "home", .type = 1, .x = 738, .y = 748})});
  };
  ownLand();
  MapServerView::Receive(GcSceneEventEnterEyeshot{
      .event = Schema::New(MSceneEventData{.id = "wagon", .x = 739, .y = 748, .metaId = 2})});
  // The goal is taken down while the wagon stands on the player's own land.
  const MapGoal goal(*scene.GetMapEventTileDataById("wagon"));
  for (const auto& [id, type] : {std::pair("field", 1), {"wagon", 2}})
    MapServerView::Receive(GcLeaveEyeshot{.id = id, .type = type});
  // With both gone nothing is known of the place, and that alone is no reason to refuse.
  EXPECT_FALSE(goal.Refuses());
  ownLand();
  // Now the land is known to be the player's and there is no wagon on it, so there is nothing left
  // to march for.
  EXPECT_TRUE(goal.Refuses());
}

TEST_F(ServerMenus, TheCastlesMenuMakesWayForWhatItOpens) {
  for (const auto& [caption, screen] :
       {std::pair("equipUpgradeButtonNormal", PanelID::BuildingUpgradePopupPanel),
        {"commanderDetails029", PanelID::MapCityInfoPanel}}) {
    SCOPED_TRACE(caption);
    TapMap(MapUtils::GridPosToWorldPos(734, 744, true));
    Engine::Object* button = MenuButton(caption);
    ASSERT_TRUE(button);
    Tap(*button);
    EXPECT_TRUE(Until([screen = screen] { return IsOpen(screen); }));
    EXPECT_FALSE(PopupMenuManager::Instance().IsActive()) << "it would tell of the old level";
    PanelUtils::ClosePanel(screen);
    // The window has gone and the next tap reaches the map.
    Frame(40);
  }
}

TEST_F(ServerMenus, WhoHasReadAboutALandMayStillAttackIt) {
  TapMap(MapUtils::GridPosToWorldPos(735, 744, true));
  // Reading about the land opens a window over the card. Unlike the castle's menu in the test
  // above, this card has to be there afterwards.
  Tap(*MenuButton("commanderDetails029"));
  ASSERT_TRUE(Until([] { return IsOpen(PanelID::MapLandInfoPanel); }));
  Frame(40);
  // Closed as by the device's back key, which must shut the window alone and not the card as well.
  PanelManager::Instance().GetShowPanel(PanelID::MapLandInfoPanel)->OnBackKey();
  EXPECT_TRUE(Until([] { return !IsOpen(PanelID::MapLandInfoPanel); }));
  EXPECT_TRUE(PopupMenuManager::Instance().IsActive());
  EXPECT_TRUE(MenuButton("uiCommonTextBattle"));
}

TEST_F(ServerMenus, ACastlesPlateTellsOfWhateverAllianceItsLordIsNow) {
  // Looks the plate up anew each time, as a castle that is told of again may get another one.
  auto plate = [this] {
    Frame(5);
    const auto* bar = MapManager::Instance().sceneCityCtrl->GetRender(scene.GetCityDataById("castle"));
    return bar ? bar->name->Text() : "no plate";
  };
  // The same castle is told of three times, and each time only the alliance's short name differs.
  // Without one the brackets go, too.
  for (const auto& [alias, title] :
       {std::pair("LIO", "[LIO] Oakbridge"), {"ZED", "[ZED] Oakbridge"}, {"", "Oakbridge"}}) {
    MapServerView::Receive(
        GcCityEnterEyeshot{.city = Schema::New(MSceneCityData{.id = "castle",
                                                              .name = "Oakbridge",
                                                              .ownerType = 1,
                                                              .ownerId = 7,
                                                              .level = 3,
                                                              .x = 734,
                                                              .y = 754,
                                                              .metaId = 1,
                                                              .allianceAliasName = alias})});
    EXPECT_EQ(plate(), title);
  }
}

// While a menu is open all plates are hidden.
TEST_F(ServerMenus, TheCardOfAnothersCastleTellsItsLevel) {
  // Looks through all labels in the scene, but counts those that can be seen: a hidden plate may
  // hold the same text.
  auto shows = [](const std::string& text) {
    return std::ranges::any_of(Engine::TheWorld().FindComponents<Engine::Label>(), [&](Engine::Label* label) {
      return label->object.IsActiveInScene() && label->Text() == text;
    });
  };
  AddCity("castle", 736, 747, 7);
  // The land lies on the castle's own tile, so the card is opened for a place that has both.
  MapServerView::Receive(GcLandEnterEyeshot{
      .land = Schema::New(
          MSceneLandData{.id = "hall", .ownerId = 7, .cityId = "castle", .type = 1, .x = 736, .y = 747})});
  Frame(5);
  TapMap(MapUtils::GridPosToWorldPos(736, 747, true));
  ASSERT_TRUE(PopupMenuManager::Instance().IsActive());
  EXPECT_TRUE(shows("Lv.3"));
}

}  // namespace
}  // namespace HotFix_Project
