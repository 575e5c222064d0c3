// The game that a game server leads, from the first picture on: the player logs in, stands before his city
// and touches what lies around it.
#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/texts/Localization.h"
#include "engine/kit/Bindings.h"
#include "engine/kit/Controls.h"
#include "engine/kit/Label.h"
#include "engine/scene/World.h"
#include "features/armies/ArmyGameData.h"
#include "features/armies/ArmyManager.h"
#include "features/armies/PanelID.h"
#include "features/chat/ChatGameData.h"
#include "features/guide/GuideEntity.h"
#include "features/guide/GuideManager.h"
#include "features/guide/GuideSteps.h"
#include "features/login/PanelID.h"
#include "features/resources/CurrencyGameData.h"
#include "features/world/MapArmyController.h"
#include "features/world/MapServerView.h"
#include "features/world/PanelID.h"
#include "map/camera/MapCameraController.h"
#include "map/data/MapBigCityData.h"
#include "map/data/MapSceneGameData.h"
#include "model/GameData.h"
#include "model/PlayerGameInfo.h"
#include "net/ServerConfig.h"
#include "net/gameserver/NetworkManager.h"
#include "schema/messages/armies.h"
#include "schema/messages/envelopes.h"
#include "schema/messages/lands.h"
#include "schema/messages/map.h"
#include "schema/messages/session.h"
#include "tests/entry/ServerWorldClient.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/lists/UIBaseListComponent.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelManager.h"
#include "ui/popupmenu/PopupMenuManager.h"
#include "ui/widgets/UIFollowTarget.h"

namespace HotFix_Project {

// Plays the client against the game server and checks what the player sees, from the first login
// over his orders to what is left after a lost link. A test shapes the world or the server's
// answers, enters the map, touches it or sends an order, and waits with Comes or Run until the
// effect shows. EnterMap makes the clock manual; tests that call Begin themselves do so on their
// own, once the client has got far enough. Derived fixtures hold back one part of the login each,
// or take the trouble from a parameter.
class ServerWorld : public ServerWorldClient {
 protected:
  // Finds a button by what the player reads on it: the key's text in the current language is
  // compared with a label below each button. It returns null when none says it, so callers check
  // the result before they tap.
  static Engine::Object* ButtonSaying(const char* key) {
    std::string caption = Frame::Localization::LocalizationManager::GetContent(key);
    for (Engine::Button* button : Engine::TheWorld().FindComponents<Engine::Button>())
      if (auto* label = button->object.GetBelow<Engine::Label>(); label && label->Text() == caption)
        return &button->object;
    return nullptr;
  }
  static bool Opens(int32_t id) {
    // The result is settled before the half second, which passes even when the panel has not come
    // within its five seconds.
    bool isOpen = Run([id] { return IsOpen(id); }, 5);
    Pass(0.5);  // it has come all the way
    return isOpen;
  }
};

TEST_F(ServerWorld, IsEnteredByTheLoginAndAnswersTouches) {
  // A small pace shortens the march to the hermit, so that it ends within the twenty seconds that
  // Comes waits by default.
  world.pace = 0.05;
  EnterMap();
  constexpr Engine::Vector2Int home(734, 744), hermit(735, 746);
  EXPECT_EQ(MapUtils::WorldPosToGridPos(MapManager::Instance().cameraCtrl->GetVisionCenterPos()), home);
  EXPECT_EQ(GameData::Instance().CurrencyData->GetCurrencyCount(GameCurrencyEnum::CURRENCY_DOLLAR), 24650);

  // The first touch on the city opens its card and the second closes it. The half seconds between
  // them let each change come to rest.
  Touch({PlaceOf(home)});
  EXPECT_TRUE(PopupMenuManager::Instance().IsActive()) << "the card of the own city";
  Pass(0.5);
  Touch({PlaceOf(home)});
  EXPECT_FALSE(PopupMenuManager::Instance().IsActive());
  Pass(0.5);
  // Tile (735, 745) lies beside home at (734, 744) and must open the same card, known by its
  // upgrade button. The touch on home after it closes the card, so that the hermit is touched with
  // none open.
  Touch({PlaceOf(home + Engine::Vector2Int(1, 1))});
  EXPECT_TRUE(ButtonSaying("equipUpgradeButtonNormal")) << "its towers are the castle, too";
  Pass(0.5);
  Touch({PlaceOf(home)});
  Pass(0.5);

  // Who goes to the hermit is asked what to do.
  Touch({PlaceOf(hermit)});
  Pass(0.5);
  Engine::Object* go = ButtonSaying("public1241");
  ASSERT_TRUE(go && Tap(*go));
  // The army counts as arrived once its data name the hermit's event. From then on a touch on the
  // hermit opens the event's panel instead of offering the way there.
  auto isThere = [] {
    return GameData::Instance().ArmyData->GetSelfArmyVM("guard")->ArmyData->eventId == "hermit";
  };
  ASSERT_TRUE(Comes(isThere));
  Pass(1);
  Touch({PlaceOf(hermit)});
  EXPECT_TRUE(Run([] { return IsOpen(PanelID::EventSpecialPanel); }, 5));
}

// The server says nothing of the map until its rules are there again.
class ServerWorldWithoutMap : public ServerWorld {
 protected:
  // Replaces the rule for CgEnterMap by one that counts the request and replies with nothing, so
  // the login succeeds but the map stays away. The clock becomes manual after the first request,
  // and both tests go on from there. AddSessionRules puts the usual answer back.
  void AskInVain() {
    server.Answer<Game::Protocols::CgEnterMap>([this](const auto&) {
      asked++;
      return StandIns::GameServer::Reply{};
    });
    Begin();
    ASSERT_TRUE(Await([this] { return asked == 1; }));
    Engine::Time().UseManual();
  }
  // Written by the server's rule and read by the test while it waits, which need not happen on one
  // thread; hence atomic.
  std::atomic<int32_t> asked = 0;
};

TEST_F(ServerWorldWithoutMap, AMapThatDoesNotComeIsAskedForAgain) {
  // A failed ASSERT leaves only the function it stands in. This macro makes a failure within
  // AskInVain end the test, too.
  ASSERT_NO_FATAL_FAILURE(AskInVain());
  StandIns::AddSessionRules(world);
  // Nobody taps anything here: the client has to repeat its request by itself within the sixty
  // seconds.
  EXPECT_TRUE(Comes([] { return IsIn<SceneMapState>(); }, 60));
}

TEST_F(ServerWorldWithoutMap, AsksAgainForAMapThatDoesNotComeAndThenAsksThePlayer) {
  ASSERT_NO_FATAL_FAILURE(AskInVain());
  // The panel can be open without asking anything, so alertArea has to be visible as well. IsOpen
  // stands first because Part throws when the panel isn't there.
  auto question = [] {
    return IsOpen(PanelID::ReconnectPanel) && Part(PanelID::ReconnectPanel, "alertArea").IsActiveInScene();
  };
  ASSERT_TRUE(Comes(question, 60));
  // One request was counted in AskInVain, and one more is the client's own repetition before it
  // turns to the player.
  EXPECT_EQ(asked, 2);
  StandIns::AddSessionRules(world);
  Pass(0.5);
  ASSERT_TRUE(Tap(Part(PanelID::ReconnectPanel, "okButton")));
  EXPECT_TRUE(Comes([] { return IsIn<SceneMapState>(); }, 60));
}

// The server takes each login, and answers none until a test wants it to.
class ServerWorldWithoutLogin : public ServerWorld {
 protected:
  // The answers are held before Begin, so that even the first login gets none. A held answer
  // proves that this login has reached the server, and only then does the clock become manual.
  void SetUp() override {
    server.HoldAnswers(true);
    Begin();
    ASSERT_TRUE(Await([this] { return server.HeldCount() > 0; }));
    Engine::Time().UseManual();
  }
  // Waits until the client gives up and asks the player, then lets the panel come to rest, so that
  // the tests can tap it.
  static void AwaitQuestion() {
    ASSERT_TRUE(Comes([] { return IsOpen(PanelID::AlertPanel); }, 60));
    Pass(0.5);
  }
};

TEST_F(ServerWorldWithoutLogin, IsReachedOnceItsServerIsWell) {
  ASSERT_NO_FATAL_FAILURE(AwaitQuestion());
  // Never drops the answers held so far. Only a login that is sent after the tap can now be
  // answered, so the map proves that okButton has sent one.
  server.HoldAnswers(false, StandIns::GameServer::Release::Never);
  ASSERT_TRUE(Tap(Part(PanelID::AlertPanel, "okButton")));
  EXPECT_TRUE(Comes([] { return IsIn<SceneMapState>(); }));
}

TEST_F(ServerWorldWithoutLogin, IsEnteredWhereEachLoginTakesLong) {
  // The third login leaves at 26 seconds and has 18 to be answered, so the wait ends at 26 + 18 =
  // 44. The client must still be waiting then and not have asked the player.
  constexpr double thirdLogin = 26, itsTime = 18;
  Wait(thirdLogin + itsTime);
  EXPECT_FALSE(IsOpen(PanelID::AlertPanel));
  server.HoldAnswers(false);
  EXPECT_TRUE(Comes([] { return IsIn<SceneMapState>(); }));
}

TEST_F(ServerWorldWithoutLogin, ComesAlsoByAnAnswerThatIsLate) {
  ASSERT_NO_FATAL_FAILURE(AwaitQuestion());
  // Unlike Release::Never, this lets the held answers go out. The map comes without a tap, and the
  // question has to close by itself.
  server.HoldAnswers(false);
  EXPECT_TRUE(Comes([] { return IsIn<SceneMapState>(); }));
  EXPECT_FALSE(IsOpen(PanelID::AlertPanel)) << "the question's other way leads into another game";
}

TEST_F(ServerWorldWithoutLogin, LeavesThePlayerWhereHeHasGoneMeanwhile) {
  ASSERT_NO_FATAL_FAILURE(AwaitQuestion());
  ASSERT_TRUE(Tap(Part(PanelID::AlertPanel, "closeButton")));
  Pass(0.5);
  // This way leads into a game that needs no answer from the server: the map comes although every
  // login is still held.
  ASSERT_TRUE(Tap(Part(PanelID::LoginPanel, "expandButton")));
  ASSERT_TRUE(Comes([] { return IsIn<SceneMapState>(); }));
  EXPECT_EQ(server.ClientCount(), 0) << "a late answer would begin its game over his";
}

// With "Nothing" the login is followed by no word of lands. With "ListWithoutBody" a message of
// that type comes, but has no content. The client must take both for a player without lands.
class ServerWorldWithoutLands : public ServerWorld, public testing::WithParamInterface<const char*> {};

TEST_P(ServerWorldWithoutLands, IsEnteredWithoutAWait) {
  using namespace Game::Protocols;
  const bool isTold = GetParam() == std::string("ListWithoutBody");
  // Stands in for the usual login rule. Of the messages in world.map it pushes only those with
  // cities, so the lands are missing whatever the world's file holds.
  server.Answer<CgLogin>([&](const CgLogin& request) {
    world.LogIn(request.uid);
    for (const IMessage& message : world.map)
      if (message.Is<GcCityInfo>()) world.Push(message);
    if (isTold) world.Push(BizResponse{.msgType = GcLandInfo::schema.id});
    return StandIns::GameServer::Reply{GcLogin{.playerData = Schema::New(world.player)}};
  });
  Begin();
  ASSERT_TRUE(Await([] { return PlayerGameInfo::Instance().PlayerData() != nullptr; }));
  Engine::Time().UseManual(Engine::Time().UtcMilliseconds());
  constexpr double clouds = 4, moment = 2, rest = 1.5;
  // The limit is 4 + 0 + 1.5 = 5.5 seconds when the empty list has come, and 4 + 2 + 1.5 = 7.5
  // when nothing has, since the client then waits a moment for word of the lands.
  EXPECT_TRUE(Run([] { return IsIn<SceneMapState>(); }, clouds + (isTold ? 0 : moment) + rest));
}
INSTANTIATE_TEST_SUITE_P(TheServerSends, ServerWorldWithoutLands,
                         testing::Values("Nothing", "ListWithoutBody"),
                         [](const auto& info) { return std::string(info.param); });

// It tells of his city when the map stands already, and of his lands when he has entered it.
TEST_F(ServerWorld, OpensAtHomeAlsoWhenItsServerIsSlow) {
  using namespace Game::Protocols;
  server.Answer<CgLogin>([&](const CgLogin& request) {
    world.LogIn(request.uid);
    // Takes all GcCityInfo and GcLandInfo messages out of what the world tells at login. Those of
    // the player, judged by the first entry of their list, follow later; those of others don't
    // come at all.
    std::erase_if(world.map, [&](const IMessage& message) {
      const auto cities = message.As<GcCityInfo>();
      const auto lands = message.As<GcLandInfo>();
      const bool isOwn = (cities && cities->cityList[0]->playerId == world.player.id) ||
                         (lands && lands->landList[0]->playerId == world.player.id);
      // The cities follow after 3 seconds and the lands after 12. The message is captured by
      // value, because its element in world.map is erased as soon as the predicate returns.
      if (isOwn) server.Later(cities ? 3 : 12, [this, message] { server.Push(message); });
      return cities || lands;
    });
    return StandIns::GameServer::Reply{GcLogin{.playerData = Schema::New(world.player)}};
  });
  Begin();
  ASSERT_TRUE(Await([] { return PlayerGameInfo::Instance().PlayerData() != nullptr; }));
  Engine::Time().UseManual(Engine::Time().UtcMilliseconds());
  ASSERT_TRUE(Run([] { return IsIn<SceneMapState>(); }));
  // The camera must stand over the city although the login itself said nothing of where it is.
  EXPECT_EQ(MapUtils::WorldPosToGridPos(MapManager::Instance().cameraCtrl->GetVisionCenterPos()),
            Engine::Vector2Int(734, 744));
  EXPECT_TRUE(GameData::Instance().MapSceneData->MainCityData);

  const Engine::Object& screen = *PanelManager::Instance().GetShowPanel(PanelID::MainUIPanel)->PanelObject();
  const auto& count =
      *screen.FindChild("Widget/TopLeft/PlayerInfoContainer/Lands/Count")->Get<Engine::Label>();
  // The map opens before the lands are told, so the count first reads 0. It has to turn to 7 on
  // the open screen, without another login.
  EXPECT_EQ(count.Text(), "0");
  EXPECT_TRUE(Run([&] { return count.Text() == "7"; }, 12));
  EXPECT_EQ(GameData::Instance().MapSceneData->HonorPoint(), 148);
}

// The clouds part, and he sees the opening before he can do anything.
TEST_F(ServerWorld, ShowsANewPlayerTheOpeningAndThenLetsHimPlay) {
  // An empty guideInfo makes him a player who has seen nothing yet. It is set before EnterMap,
  // whose login hands the player's data to the client.
  world.player.guideInfo = "";
  EnterMap();
  // Looked up anew each time, since the picture is gone after the last tap and a kept pointer
  // could outlive it.
  auto picture = [] { return Engine::Object::FindInScene("GuideTexure(Clone)"); };
  ASSERT_TRUE(Run([&] { return picture() != nullptr; }, 5));
  // Four taps, a second apart, lead through the opening. Before each of them the map must still
  // refuse touches.
  for (int32_t touch = 0; touch < 4; touch++) {
    Pass(1);
    EXPECT_FALSE(MapManager::Instance().IsCanInputInteractive());
    ASSERT_TRUE(picture() && Tap(*picture()));
  }
  Pass(2);
  EXPECT_FALSE(picture());
  EXPECT_TRUE(IsOpen(PanelID::MainUIPanel));
  constexpr Engine::Vector2Int home(734, 744), land(736, 744);
  Touch({PlaceOf(home)});
  EXPECT_TRUE(PopupMenuManager::Instance().IsActive()) << "the card of his city";
  Pass(0.5);
  Touch({PlaceOf(home)});

  // On the map the finger points at a land, and a touch there is what it waits for.
  PlayerGameInfo::Instance().PlayerData()->guideInfo = "";  // there is more to see
  GuideManager& guide = GuideManager::Instance();
  guide.Start({std::make_shared<ClickLandGuideInfo>(land)});
  Pass(3);
  const Engine::Object* hand = GuideEntity::GuideFinger();
  ASSERT_TRUE(hand && hand->Child(0)->IsActiveInScene());
  // The hand belongs to the interface, so the interface's camera turns its position into a point
  // on the screen. That point must lie less than 3 from the land's place. The touch then goes to
  // where the hand points, as a player's would, and not to the computed place.
  const Engine::Vector2 shown(UIUtil::UICamera()->WorldToScreen(hand->Position()));
  EXPECT_LT(glm::distance(shown, PlaceOf(land)), 3);
  Touch({shown});
  EXPECT_FALSE(guide.IsGuiding());
  // The finger is hidden and not destroyed, so hand can still be asked after the guide has ended.
  EXPECT_FALSE(hand->IsActive());
}

// From the land to be taken over the choice of its men to the march, and home again.
TEST_F(ServerWorld, AnArmyIsFormedForTheTouchedLandTakesItAndComesHome) {
  // The guard loses its men before the login, so that the more than 100 soldiers counted below can
  // only come from the choice in the panel.
  world.player.armyModule->armyMap->datas.Get("guard")->soldiers->datas.Clear();
  world.pace = 0.05;
  EnterMap();
  const ArmyGameData& own = *GameData::Instance().ArmyData;
  // A state that is left out counts as 0, at home; 1 means that the army is marching.
  auto state = [&own] { return own.GetSelfArmyVM("guard")->ArmyData->state.value_or(0); };

  constexpr Engine::Vector2Int land(736, 744);
  Touch({PlaceOf(land)});
  Pass(0.5);
  ASSERT_TRUE(PopupMenuManager::Instance().IsActive());
  Engine::Object* attack = ButtonSaying("uiCommonTextBattle");
  ASSERT_TRUE(attack && Tap(*attack));
  ASSERT_TRUE(Opens(PanelID::ArmyCreatePanel));
  ASSERT_TRUE(Tap(Part(PanelID::ArmyCreatePanel, "saveSoldierBtn")));

  ASSERT_TRUE(Comes([&] { return state() == 1; })) << "it has left";
  EXPECT_FALSE(IsOpen(PanelID::ArmyCreatePanel));
  ArmyInfoRender* figure = MapServerView::Get()->armyCtrl->GetMapArmyInfo("guard");
  ASSERT_TRUE(figure && figure->IsMoving());
  EXPECT_GT(ArmyGameData::CountSoldiers(own.GetSelfArmyVM("guard")), 100);
  // Any state but 1 ends the march out. The land is checked right then, so it must be his by the
  // arrival and not only when the army is home.
  EXPECT_TRUE(Comes([&] { return state() != 1; })) << "it has arrived";
  const MapLandNodeData* taken = GameData::Instance().MapSceneData->GetMapLandTileDataByPos(land.x, land.y);
  EXPECT_TRUE(taken && taken->IsSelf());
  EXPECT_TRUE(Comes([&] { return state() == 0; })) << "it is home";
  EXPECT_FALSE(ArmyManager::Instance().form.armySetoutContext) << "the order is done";
}

// While he chooses his men others march, and links are lost.
TEST_F(ServerWorld, AnArmyMarchesOnlyAgainstThoseForWhomItWasFormed) {
  EnterMap();
  std::string told;
  // Only the last notice is kept, as each new one replaces the text.
  Hear<ME_ShowNotice>([&](const ME_ShowNotice& notice) { told = notice.content; });
  auto state = [] {
    return GameData::Instance().ArmyData->GetSelfArmyVM("guard")->ArmyData->state.value_or(0);
  };
  constexpr Engine::Vector2Int wagon(736, 742);
  // Opens the choice of men against the wagon and leaves the panel open, so that a test can change
  // the world before the order is saved. ASSERT needs a function that returns nothing, hence the
  // checks around each call.
  auto chooseMen = [&] {
    Touch({PlaceOf(wagon)});
    Pass(0.5);
    Engine::Object* attack = ButtonSaying("uiCommonTextBattle");
    ASSERT_TRUE(attack && Tap(*attack));
    ASSERT_TRUE(Opens(PanelID::ArmyCreatePanel));
  };
  ASSERT_NO_FATAL_FAILURE(chooseMen());
  using namespace Game::Protocols;
  // While the panel is open the wagon vanishes, and a land with owner 8 appears on the same tile
  // (736, 742). The place still has something to attack, but not what the men were chosen for, so
  // the order must not go out.
  server.Push(GcLeaveEyeshot{.id = "wagon", .type = 2});
  server.Push(GcLandEnterEyeshot{
      .land = Schema::New(MSceneLandData{
          .id = "lost", .ownerId = 8, .cityId = "enemy", .type = 1, .x = wagon.x, .y = wagon.y})});
  Pass(0.5);
  ASSERT_TRUE(Tap(Part(PanelID::ArmyCreatePanel, "saveSoldierBtn")));
  EXPECT_TRUE(Comes([&] { return told == "Things have changed there. Take another look."; })) << told;
  // Gives an order that went out all the same the time to show in the army's state.
  Pass(1);
  EXPECT_EQ(state(), 0);
  EXPECT_FALSE(IsOpen(PanelID::ArmyCreatePanel));

  auto loseLink = [&] {
    server.CutAll();
    // The panel has to be seen open first. The old map still stands right after the cut, so the
    // next wait alone could be met before the client has noticed anything.
    ASSERT_TRUE(Comes([] { return IsOpen(PanelID::ReconnectPanel); }));
    ASSERT_TRUE(Comes([] { return !IsOpen(PanelID::ReconnectPanel) && IsIn<SceneMapState>(); }, 60));
    Pass(0.5);
  };
  ASSERT_NO_FATAL_FAILURE(loseLink());  // the server tells of the wagon again
  ASSERT_NO_FATAL_FAILURE(chooseMen());
  // This time the link is lost between the choice and the order. The same wagon stands there after
  // the new login, so the choice still holds and the army marches.
  ASSERT_NO_FATAL_FAILURE(loseLink());
  ASSERT_TRUE(Tap(Part(PanelID::ArmyCreatePanel, "saveSoldierBtn")));
  EXPECT_TRUE(Comes([&] { return state() == 1; })) << "all is as it was";
}

TEST_F(ServerWorld, IsFullOfOthersWhoWriteMarchAndMeetWithThings) {
  world.pace = 0.01;
  EnterMap();
  const GameData& data = GameData::Instance();
  // Counted before the world comes to life, since the chat may hold messages from the login. Only
  // growth proves that somebody has written.
  const size_t said = data.ChatData->GetChatInfo(ChatRoomType::ALLIANCE).size();
  // Joins the texts of all labels on the mail button, so that any change of the number shows,
  // whichever label carries it.
  auto letters = [] {  // as the main screen counts them
    std::string texts;
    for (const auto* label : Part(PanelID::MainUIPanel, "mailBtnObj").GetAllBelow<Engine::Label>())
      texts += label->Text();
    return texts;
  };
  const std::string before = letters();
  // The server works with the same world by now, so the change is handed to it instead of being
  // made here.
  server.Later(0, [this] { StandIns::BringToLife(world); });
  EXPECT_TRUE(Comes([&] { return data.ChatData->GetChatInfo(ChatRoomType::ALLIANCE).size() > said; }));
  EXPECT_TRUE(Comes([&] { return letters() != before; }));
  EXPECT_TRUE(Comes([&] { return data.ArmyData->GetMapArmyInfo("raiders") != nullptr; }));
  EXPECT_TRUE(Comes([&] { return data.MapSceneData->GetMapEventTileDataById("second pack") != nullptr; }));
}

TEST_F(ServerWorld, LeavesTheLinkToAnotherDeviceUntilThePlayerWantsItBack) {
  EnterMap();
  // A GcClose without a reason stands for the other device that has taken over. Unlike after a
  // plain cut, the client must show its okButton and wait.
  server.Push(Game::Protocols::GcClose{});
  constexpr int32_t panel = PanelID::ReconnectPanel;
  ASSERT_TRUE(Comes([] { return IsOpen(panel) && Part(panel, "okButton").IsActiveInScene(); }));
  // Long enough for an attempt that the client would make by itself. The server must have no
  // client at the end, for a new login would throw the other device out.
  Pass(40);
  EXPECT_EQ(server.ClientCount(), 0) << "the other device is sent away";
  ASSERT_TRUE(Tap(Part(panel, "okButton")));
  EXPECT_TRUE(Comes([] { return !IsOpen(panel) && IsIn<SceneMapState>(); }, 60));
  server.CutAll();
  EXPECT_TRUE(Comes([] { return IsOpen(panel); })) << "nobody else has the next link that is lost";
}

TEST_F(ServerWorld, SaysWhyTheNextLinkFailedAndNotTheLastOne) {
  EnterMap();
  server.Push(Game::Protocols::GcClose{});
  constexpr int32_t panel = PanelID::ReconnectPanel;
  auto asks = [] { return IsOpen(panel) && Part(panel, "okButton").IsActiveInScene(); };
  ASSERT_TRUE(Comes(asks));
  Pass(1);
  // The next attempt goes to a port where nothing answers. Its failure must bring its own text, in
  // place of the one that GcClose has left in the panel.
  TheServerConfig().SERVER_PORT = 1;  // where nobody is
  ASSERT_TRUE(Tap(Part(panel, "okButton")));
  // The question has to vanish after the tap, or the wait that follows would be met by the old one
  // and the text be read too early.
  ASSERT_TRUE(Comes([&] { return !asks(); }));
  ASSERT_TRUE(Comes(asks, 60));
  EXPECT_EQ(Part(panel, "contentLabel").Get<Engine::Label>()->Text(),
            LocalizationManager::GetContent("无法登录服务器,点击重试"));
}

TEST_F(ServerWorld, SaysToWhoeverComesBackWhyHeIsSentAwayAgain) {
  using Game::Protocols::GcClose;
  EnterMap();
  // Set after EnterMap, so that the first login passes. Each later one gets a GcClose with
  // STOP_SERVER and an empty reply.
  server.Answer<Game::Protocols::CgLogin>([this](const auto&) {
    server.Push(GcClose{.reason = GcClose::CloseReason::STOP_SERVER});
    return StandIns::GameServer::Reply{};
  });
  server.CutAll();
  constexpr int32_t panel = PanelID::ReconnectPanel;
  auto asks = [] { return IsOpen(panel) && Part(panel, "okButton").IsActiveInScene(); };
  // Two rounds show that the reason is given again after a new attempt, and not only the first
  // time.
  for (int32_t visit = 0; visit < 2; visit++) {
    ASSERT_TRUE(Comes(asks));
    EXPECT_EQ(Part(panel, "contentLabel").Get<Engine::Label>()->Text(),
              LocalizationManager::GetContent("loginServerStops"));
    Pass(1);
    ASSERT_TRUE(Tap(Part(panel, "okButton")));
    ASSERT_TRUE(Comes([&] { return !asks(); }));
  }
}

TEST_F(ServerWorld, NoticesAtOnceThatTheServerHasHungUp) {
  EnterMap();
  // Taken from the manual clock, so the limit measures time in the game and not the speed of the
  // machine.
  const double before = Engine::Time().now;
  server.CutAll();
  ASSERT_TRUE(Comes([] { return !Game::Net::NetworkManager::Instance().IsConnected(); }));
  constexpr double aMoment = 2;  // its silence tells after twenty
  EXPECT_LT(Engine::Time().now, before + aMoment);
  EXPECT_TRUE(Comes([] { return IsOpen(PanelID::ReconnectPanel); }));
}

TEST_F(ServerWorld, ShowsAnArmyOnItsWayAgainAfterACut) {
  world.pace = 20;  // it is not there before this ends
  EnterMap();
  // The view can be missing while the map is built again after a cut. That counts as not moving,
  // so a wait simply goes on.
  auto isMoving = [] {
    const auto* view = MapServerView::Get();
    ArmyInfoRender* figure = view ? view->armyCtrl->GetMapArmyInfo("guard") : nullptr;
    return figure && figure->IsMoving();
  };
  // The march goes 100 tiles along x, from 734 to 834. With the slow pace it is still under way
  // when the client is back.
  NetManager::Instance().Send(
      Game::Protocols::CgArmySetout{.armyId = "guard", .x = 834, .y = 744, .setoutType = 1});
  ASSERT_TRUE(Comes(isMoving));
  // The card is left open across the cut on purpose. It hides the names over the map, and they
  // must be visible again although nobody has closed it.
  Touch({PlaceOf({736, 744})});
  ASSERT_TRUE(PopupMenuManager::Instance().IsActive());
  server.CutAll();
  ASSERT_TRUE(Comes([] { return IsOpen(PanelID::ReconnectPanel); }));
  ASSERT_TRUE(Comes([] { return !IsOpen(PanelID::ReconnectPanel) && IsIn<SceneMapState>(); }, 60));
  EXPECT_TRUE(HUDRoot::Get().infoContainer->IsActiveInScene()) << "an open card hides all names";
  EXPECT_TRUE(Comes(isMoving));
}

TEST_F(ServerWorld, ShowsAnArmyThatStaysSomewhereAgainAfterACut) {
  world.pace = 0.01;
  EnterMap();
  auto army = [] { return GameData::Instance().ArmyData->GetSelfArmyVM("guard")->ArmyData; };
  // Where no figure exists the result is tile (0, 0), which is neither of the two goals, so it
  // can't pass for an arrival.
  auto place = [] {
    const auto* view = MapServerView::Get();
    ArmyInfoRender* figure = view ? view->armyCtrl->GetMapArmyInfo("guard") : nullptr;
    return figure ? MapUtils::WorldPosToGridPos(figure->Army().currPos) : Engine::Vector2Int(0);
  };
  auto send = [](Engine::Vector2Int to, int32_t order) {
    NetManager::Instance().Send(
        Game::Protocols::CgArmySetout{.armyId = "guard", .x = to.x, .y = to.y, .setoutType = order});
  };
  constexpr int32_t camps = 2, meets = 3, staying = 7;
  constexpr Engine::Vector2Int home(734, 744), ally(734, 754), hermit(735, 746);
  Engine::Vector2Int start = home;
  // The army goes from home (734, 744) to the ally (734, 754) and from there to the hermit (735,
  // 746). Each order has its own way of staying, so the link is cut at both stops.
  for (const auto& [tile, order] : {std::pair(ally, camps), {hermit, meets}}) {
    send(tile, order);
    ASSERT_TRUE(Comes([&] { return army()->state == staying && place() == tile; })) << order;
    const auto told = GameData::Instance().ArmyData->GetSelfMapArmyInfo("guard")->armyData;
    // The start of the march must be the stop before it. For the second march that is the ally's
    // tile and not home, which is why start moves along with each round.
    EXPECT_EQ(Engine::Vector2Int(*told->startX, *told->startY), start);
    start = tile;
    server.CutAll();
    ASSERT_TRUE(Comes([] { return IsOpen(PanelID::ReconnectPanel); }));
    ASSERT_TRUE(Comes([] { return !IsOpen(PanelID::ReconnectPanel) && IsIn<SceneMapState>(); }, 60));
    // The new login has to bring the figure back to where it stood, though no march is under way
    // that would show it.
    EXPECT_TRUE(Comes([&] { return place() == tile; })) << order;
  }
}

TEST_F(ServerWorld, KeepsTheMapFromWhoIsInTheHallAlsoAfterACut) {
  EnterMap();
  auto isMapFree = [] { return MapManager::Instance().IsCanInputInteractive(); };
  PanelUtils::OpenPanel(PanelID::OfficialListPanel);
  ASSERT_TRUE(Opens(PanelID::OfficialListPanel));
  // The hall holds the map's input back. The new login builds the map again and must not set it
  // free while the hall is open.
  EXPECT_FALSE(isMapFree());
  server.CutAll();
  ASSERT_TRUE(Comes([] { return IsOpen(PanelID::ReconnectPanel); }));
  ASSERT_TRUE(Comes([] { return !IsOpen(PanelID::ReconnectPanel) && IsIn<SceneMapState>(); }, 60));
  // A plain point on the screen. Whatever tile lies beneath it must not answer as long as the hall
  // covers it.
  Touch({{960, 500}});
  EXPECT_FALSE(PopupMenuManager::Instance().IsActive()) << "the card of a land that he doesn't see";
  PanelUtils::ClosePanel(PanelID::OfficialListPanel);
  EXPECT_TRUE(Comes(isMapFree));
}

// It would offer his own land for an attack.
TEST_F(ServerWorld, ShowsNoCardOfALandThatANewLoginHasYetToTellOf) {
  EnterMap();
  PanelUtils::OpenPanel(PanelID::MapLandInfoPanel, Engine::Vector2Int(732, 742));
  ASSERT_TRUE(Opens(PanelID::MapLandInfoPanel));
  server.CutAll();
  ASSERT_TRUE(Comes([] { return IsOpen(PanelID::ReconnectPanel); }));
  // Waits only for the panel to close and not for the map, so that the back key is pressed before
  // the map stands again.
  ASSERT_TRUE(Comes([] { return !IsOpen(PanelID::ReconnectPanel); }));
  ASSERT_TRUE(PanelManager::Instance().AnswerBackKey());
  ASSERT_TRUE(Comes([] { return IsIn<SceneMapState>(); }));
  // Neither the panel from before the cut nor a card in its place may be there once the map
  // stands.
  EXPECT_FALSE(IsOpen(PanelID::MapLandInfoPanel));
  EXPECT_FALSE(PopupMenuManager::Instance().IsActive());
}

// Who was away while his army came home finds it ready.
TEST_F(ServerWorld, LetsAnArmyMarchThatCameHomeWhileTheLinkWasDown) {
  world.pace = 0.01;
  EnterMap();
  // No march at all counts as not moving, so the last check holds whether the client drops the
  // march or ends it.
  auto isMoving = [] {
    ArmyDetailVOPtr march = GameData::Instance().ArmyData->GetSelfMapArmyInfo("guard");
    return march && march->isInMove;
  };
  NetManager::Instance().Send(
      Game::Protocols::CgArmySetout{.armyId = "guard", .x = 934, .y = 744, .setoutType = 9});
  ASSERT_TRUE(Comes(isMoving));
  server.CutAll();
  // The clock jumps five seconds without a frame of the client, and CatchUp gives the server its
  // turn. With pace 0.01 the army is home there, while the client, cut off, still has it marching
  // 200 tiles from 734 to 934.
  Engine::Time().Advance(5);  // its figure would still take minutes
  server.CatchUp();
  ASSERT_TRUE(Comes([] { return IsOpen(PanelID::ReconnectPanel); }));
  ASSERT_TRUE(Comes([] { return !IsOpen(PanelID::ReconnectPanel) && IsIn<SceneMapState>(); }, 60));
  EXPECT_TRUE(Comes([&] { return !isMoving(); }, 5));
}

// His server then leaves out what he has none of.
TEST_F(ServerWorld, FormsAnArmyAlsoWhenTheLastOneWasLostWhileTheLinkWasDown) {
  EnterMap();
  // Run makes the change on the server's side, which uses the world by now. The next login then
  // names no armies, and the client has to forget the guard instead of keeping what it knew.
  server.Run([this] { world.player.armyModule = nullptr; });
  server.CutAll();
  ASSERT_TRUE(Comes([] { return IsOpen(PanelID::ReconnectPanel); }));
  ASSERT_TRUE(Comes([] { return !IsOpen(PanelID::ReconnectPanel) && IsIn<SceneMapState>(); }, 60));
  const ArmyGameData& armies = *GameData::Instance().ArmyData;
  EXPECT_FALSE(armies.GetFirstArmyVM());
  ArmyManager::Instance().OnArmyCreate({});
  ASSERT_TRUE(Opens(PanelID::ChooseArmyHeroPanel));
  // Part gives the first row of a list, so this tap chooses the first hero; the button after it
  // forms his army.
  ASSERT_TRUE(Tap(Part(PanelID::ChooseArmyHeroPanel, "heroGrid")));
  ASSERT_TRUE(Tap(Part(PanelID::ChooseArmyHeroPanel, "creatArmyBtn")));
  EXPECT_TRUE(Comes([&] { return armies.GetFirstArmyVM() != nullptr; }));
}

TEST_F(ServerWorld, StaysWhereThePlayerWasLookingUnlessHisCityHasMoved) {
  using namespace Game::Protocols;
  EnterMap();
  constexpr Engine::Vector2Int home(734, 744), far(934, 644), newHome(754, 764);
  // The camera's place, as the player sees it. It is compared with told, the tile around which the
  // server describes the map, since a camera that returns without the server knowing would look at
  // a stretch nobody tells of.
  auto seen = [] {
    return MapUtils::WorldPosToGridPos(MapManager::Instance().cameraCtrl->GetVisionCenterPos());
  };
  auto told = [this] {  // around where the server tells of the map
    Engine::Vector2Int tile;
    // The tile is written by the server and returned right after, so Run may come back only when
    // its work is done.
    server.Run([&] { tile = world.looksAt[*world.player.id]; });
    return tile;
  };
  auto comesBackFromACut = [this] {
    server.CutAll();
    return Comes([] { return IsOpen(PanelID::ReconnectPanel); }) &&
           Comes([] { return !IsOpen(PanelID::ReconnectPanel) && IsIn<SceneMapState>(); }, 60);
  };
  MapManager::Instance().cameraCtrl->MoveToTarget(far, false);
  ASSERT_TRUE(Comes([&] { return seen() == far && told() == far; }));
  ASSERT_TRUE(comesBackFromACut());
  EXPECT_EQ(seen(), far);
  EXPECT_TRUE(Comes([&] { return told() == far; }));
  EXPECT_TRUE(GameData::Instance().MapSceneData->MainCityData) << "the way home is known";

  // The city moves by newHome - home = (20, 20), from (734, 744) to (754, 764). Both kinds of
  // message that name it are changed, or the client would hear of two places for one city.
  server.Run([this, move = newHome - home] {
    for (const IMessage& message : world.map) {
      const auto own = message.As<GcCityInfo>();
      const auto city = message.As<GcCityEnterEyeshot>();
      if (own && own->cityList[0]->id == "home")
        *own->cityList[0]->x += move.x, *own->cityList[0]->y += move.y;
      if (city && city->city->id == "home") *city->city->x += move.x, *city->city->y += move.y;
    }
  });
  ASSERT_TRUE(comesBackFromACut());
  // The camera was last at (934, 644). It may leave that place only because the city has moved,
  // and then goes to the new one.
  EXPECT_EQ(seen(), newHome);
}

// Nobody knows whether the server has heard it.
TEST_F(ServerWorld, AsksForAnOrderAgainThatWasLostWithTheLink) {
  EnterMap();
  int32_t told = 0;
  Hear<ME_ShowNotice>([&](const ME_ShowNotice& notice) {
    // The comparison adds 1 for a notice with this text and 0 for any other, so told counts how
    // often the loss was reported.
    told += notice.content == Frame::Localization::LocalizationManager::GetContent("orderLost");
  });
  auto comesBackFromACut = [this] {
    server.CutAll();
    return Comes([] { return IsOpen(PanelID::ReconnectPanel); }) &&
           Comes([] { return !IsOpen(PanelID::ReconnectPanel) && IsIn<SceneMapState>(); }, 60);
  };
  // The answer to the order is held until it is known to have reached the server, and then
  // dropped. When the link breaks the client is still waiting and can't tell whether the order was
  // carried out.
  server.HoldAnswers(true);
  ArmyManager::Instance().OnArmyBackEvent({.armyId = "guard"});
  ASSERT_TRUE(Comes([this] { return server.HeldCount() == 1; }));
  server.HoldAnswers(false, StandIns::GameServer::Release::Never);
  ASSERT_TRUE(comesBackFromACut());
  EXPECT_TRUE(Comes([&] { return told == 1; }));
  // No order is open at the second cut, so the count has to stay at 1. The two seconds give a
  // needless notice the time to appear.
  ASSERT_TRUE(comesBackFromACut());
  Pass(2);
  EXPECT_EQ(told, 1) << "nothing was lost this time";
}

// From where only cities can be told apart.
TEST_F(ServerWorld, ATouchFromFarLeadsDownToThePlace) {
  EnterMap();
  const auto isFar = [] {
    return MapManager::Instance().cameraCtrl->GetVisionLodId() == GameCameraVision::CameraLodLimitMax().id;
  };
  // One turn of the wheel in each frame, 600 at most: a camera that doesn't reach the last level
  // fails the assertion below instead of turning for ever.
  for (int32_t turn = 0; turn < 600 && !isFar(); turn++) {
    Engine::Input().TurnWheel(-1);
    Pass(frame);
  }
  ASSERT_TRUE(isFar());
  Pass(1);
  // A set, so neither the order of the plates nor a name shown twice matters in the comparison. It
  // is empty while there are no plates.
  auto names = [] {
    std::set<std::string> shown;
    if (const auto* plates = Engine::Object::FindInScene("CityNames"))
      for (const auto* label : plates->GetAllBelow<Engine::Label>()) shown.insert(label->Text());
    return shown;
  };
  const std::set<std::string> before = names();
  // More than one name must be there before the cut, or the comparison afterwards would prove
  // little.
  EXPECT_GT(before.size(), 1);
  server.CutAll();
  ASSERT_TRUE(Comes([] { return IsOpen(PanelID::ReconnectPanel); }));
  ASSERT_TRUE(Comes([] { return !IsOpen(PanelID::ReconnectPanel) && IsIn<SceneMapState>(); }, 60));
  EXPECT_TRUE(Comes([&] { return names() == before; })) << names().size() << " " << before.size();
  // At this height the touch must open no card. It brings the camera down instead, until the level
  // is no longer the last one.
  Touch({ScreenSize() * 0.5f});
  EXPECT_FALSE(PopupMenuManager::Instance().IsActive());
  EXPECT_TRUE(Run([&] { return !isFar(); }, 10));
}

TEST_F(ServerWorld, ComesBackBehindAScreenThatHidesTheMap) {
  EnterMap();
  PanelUtils::OpenPanel(PanelID::OfficialListPanel);
  ASSERT_TRUE(Comes([] { return IsOpen(PanelID::OfficialListPanel); }));
  server.CutAll();
  ASSERT_TRUE(Comes([] { return IsOpen(PanelID::ReconnectPanel); }));
  EXPECT_TRUE(Comes([] { return !IsOpen(PanelID::ReconnectPanel) && IsIn<SceneMapState>(); }, 60));
  // Gives the main screen the time to appear wrongly, now that the map stands again behind the
  // hall.
  Pass(1);
  EXPECT_FALSE(IsOpen(PanelID::MainUIPanel)) << "its buttons would lie over the hall";
  // The back key closes the hall. The main screen must return with it, and the map take touches
  // again.
  ASSERT_TRUE(PanelManager::Instance().AnswerBackKey());
  Pass(1);
  EXPECT_TRUE(IsOpen(PanelID::MainUIPanel));
  Touch({PlaceOf({734, 744})});
  EXPECT_TRUE(PopupMenuManager::Instance().IsActive()) << "the card of the own city";
}

TEST_F(ServerWorld, KeepsTheGoldHiddenBehindTheLordsCardAfterACut) {
  EnterMap();
  // Without this check the bar's absence after the cut would prove nothing.
  ASSERT_TRUE(IsOpen(PanelID::ResourceBarPanel));
  PanelUtils::OpenPanel(PanelID::PlayerDetail);
  ASSERT_TRUE(Opens(PanelID::PlayerDetail));
  server.CutAll();
  ASSERT_TRUE(Comes([] { return IsOpen(PanelID::ReconnectPanel); }));
  ASSERT_TRUE(Comes([] { return !IsOpen(PanelID::ReconnectPanel) && IsIn<SceneMapState>(); }, 60));
  Pass(1);
  EXPECT_FALSE(IsOpen(PanelID::ResourceBarPanel)) << "it would lie over the card";
  PanelUtils::ClosePanel(PanelID::PlayerDetail);
  // The bar was only held back, so closing the card has to bring it out again after the new login,
  // too.
  EXPECT_TRUE(Opens(PanelID::ResourceBarPanel));
}

// What the server does, and whether it is told to the player, who then asks for another attempt. Afterwards
// the server is as it was.
struct Trouble {
  const char* name;
  // Plain function pointers, so the lambdas that fill them can capture nothing and get the server
  // and the world handed in.
  void (*begin)(StandIns::GameServer& server);
  void (*end)(StandIns::GameServer& server, StandIns::World& world);
  bool isTold;
};

class TroubledServerWorld : public ServerWorld, public testing::WithParamInterface<Trouble> {
 protected:
  // Leads from the trouble to the own city, after the first login as after a cut. Where the player
  // is told, the trouble ends only once the question stands, so the client has surely met it, and
  // the tap then starts a new attempt. The last touch closes the card again, so that both rounds
  // leave the map alike for the counts that follow.
  void ComesToHisCity() {
    if (GetParam().isTold) {
      ASSERT_TRUE(Comes([] { return CanTryAgain(); }, 120)) << "nobody tells him";
      GetParam().end(server, world);
      ASSERT_TRUE(Tap(Part(Dialog(), "okButton")));
    }
    ASSERT_TRUE(Comes([] { return !IsOpen(PanelID::ReconnectPanel) && IsIn<SceneMapState>(); }, 60));
    Pass(1);
    EXPECT_TRUE(IsOpen(PanelID::MainUIPanel));
    Touch({PlaceOf({734, 744})});
    EXPECT_TRUE(PopupMenuManager::Instance().IsActive()) << "the card of the own city";
    Pass(0.5);
    Touch({PlaceOf({734, 744})});
  }
  // Who hasn't played yet is asked by the login.
  static int32_t Dialog() {
    // The alert goes first when both are open; when neither is, the id of ReconnectPanel comes
    // back and CanTryAgain finds it closed.
    return IsOpen(PanelID::AlertPanel) ? PanelID::AlertPanel : PanelID::ReconnectPanel;
  }
  static bool CanTryAgain() { return IsOpen(Dialog()) && Part(Dialog(), "okButton").IsActiveInScene(); }
};

TEST_P(TroubledServerWorld, IsReachedAndReachedAgain) {
  Engine::LogCapture log;
  // Begins before the client does, so that already its first login meets the trouble.
  GetParam().begin(server);
  Begin();
  // Holds for "None" as well: the panel also stands during a login that goes well.
  ASSERT_TRUE(Await([] { return IsOpen(PanelID::ReconnectPanel); }));
  Engine::Time().UseManual();
  ASSERT_NO_FATAL_FAILURE(ComesToHisCity());
  // The widgets, listeners and names are counted after the first entry and compared after the
  // second. What the old map leaves behind would show as a surplus.
  size_t objects = Engine::TheWorld().FindComponents<Engine::Widget>().size();
  // Adds up the listeners of all the camera's events named here, so that one left behind on any of
  // them changes the sum.
  auto listeners = [] {
    const GameCameraVision& vision = MapManager::Instance().cameraCtrl->CameraVision();
    return vision.gridPosChangeEvent.Count() + vision.enterTileEvent.Count() + vision.exitTileEvent.Count() +
           vision.enterCityEvent.Count() + vision.exitCityEvent.Count() + vision.lodChangeEvent.Count() +
           vision.lodDistChangeEvent.Count();
  };
  const size_t listening = listeners();
  // A multiset, so that a name that stands there twice is noticed. Followers without a target are
  // passed over, as they stand over nothing.
  auto names = [] {  // that move with the map
    std::multiset<std::string> names;
    for (const auto* follower : HUDRoot::Get().infoContainer->GetAllBelow<UIFollowTarget>())
      if (follower->target)
        for (const auto* label : follower->object.GetAllBelow<Engine::Label>()) names.insert(label->Text());
    return names;
  };
  const auto named = names();
  EXPECT_FALSE(named.empty());

  // The same trouble again, now with a game under way. It begins before the cut, so that the new
  // login runs into it.
  GetParam().begin(server);
  server.CutAll();
  ASSERT_TRUE(Comes([] { return IsOpen(PanelID::ReconnectPanel); })) << "he waits for nothing";
  ASSERT_NO_FATAL_FAILURE(ComesToHisCity());
  // A twentieth is allowed either way, since some widgets come and go: with 1000 before, 950 to
  // 1050 pass, while a second map would add far more.
  EXPECT_NEAR(Engine::TheWorld().FindComponents<Engine::Widget>().size(), objects, objects / 20)
      << "the map stands there twice";
  EXPECT_EQ(listeners(), listening) << "the old map still follows the camera";
  EXPECT_EQ(names(), named) << "what stands over the cities and armies";
}
// "None" is the plain case: nothing is disturbed, and ComesToHisCity skips the question. In the
// other four the player must be asked before the trouble ends.
INSTANTIATE_TEST_SUITE_P(
    Troubles, TroubledServerWorld,
    testing::Values(Trouble{"None", [](auto&) {}, [](auto&, auto&) {}, false},
                    Trouble{"Silence", [](auto& server) { server.SetFaults({.isSilent = true}); },
                            [](auto& server, auto&) { server.SetFaults({}); }, true},
                    Trouble{"Garbage", [](auto& server) { server.SetFaults({.isGarbled = true}); },
                            [](auto& server, auto&) { server.SetFaults({}); }, true},
                    Trouble{"ACut", [](auto& server) { server.SetFaults({.cutAfter = 0}); },
                            [](auto& server, auto&) { server.SetFaults({}); }, true},
                    Trouble{"ALoginWithoutAnAnswer", [](auto& server) { server.HoldAnswers(true); },
                            [](auto& server, auto&) { server.HoldAnswers(false); }, true}),
    [](const auto& info) { return info.param.name; });

}  // namespace HotFix_Project
