// From the request for the map's scene to the first drag that the player may make.
#include "boot/LancherWindows.h"
#include "engine/scene/World.h"
#include "engine/video/VideoPlayer.h"
#include "features/login/PanelID.h"
#include "features/login/ReconnectModule.h"
#include "features/officials/OfficaleRoom.h"
#include "map/data/MapSceneGameData.h"
#include "map/flow/MoviePlayerManager.h"
#include "model/GameData.h"
#include "model/PlayerGameInfo.h"
#include "net/ServerConfig.h"
#include "offline/save/SimulationDataCenter.h"
#include "schema/messages/session.h"
#include "schema/records.h"
#include "tests/entry/MapClient.h"
#include "tools/standins/GameServer.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelManager.h"
#include "ui/panel/PanelUtils.h"

namespace HotFix_Project {

using namespace Game::Protocols;

class Entry : public MapClient {
 protected:
  Entry() {
    Hear<ME_MapStartCloudEffect>([this](const ME_MapStartCloudEffect& event) {
      Note(event.state == StartCloudEffectStateEnum::Play ? "clouds close" : "clouds are closed");
    });
    Hear<ME_OpenCloseUI>([this](const ME_OpenCloseUI& event) {
      if (event.panelId == PanelID::MainUIPanel) Note("main screen");
    });
    Hear<ME_SetInputInteractive>([this](const ME_SetInputInteractive&) { Note("touches"); });
  }
  void Note(const std::string& what) { story.push_back({Engine::Time().now, what}); }
  // The first time at which this was noted, or -1 if it never was, which is why a wait for it asks
  // for at least 0.
  double TimeOf(const std::string& what) const {
    for (auto& [time, told] : story)
      if (told == what) return time;
    return -1;
  }
  // How far the camera moves when a finger goes 260 pixels to the left: zero while the map takes
  // no touches.
  static Engine::Vector3 Drag() {
    Engine::Vector3 before = MapManager::Instance().cameraCtrl->GetCameraPos();
    Touch({{960, 300}, {900, 300}, {800, 300}, {700, 300}});
    return MapManager::Instance().cameraCtrl->GetCameraPos() - before;
  }

  std::vector<std::pair<double, std::string>> story;
};

TEST_F(Entry, LeadsBehindCloudsIntoTheMap) {
  RequestMap();
  ASSERT_TRUE(Run([] { return IsIn<InitMapState>(); })) << "the scene is there, and the map's managers";
  auto* loading = Engine::TheWorld().FindComponent<HotFix::LoadingWindow>(true);
  ASSERT_TRUE(loading);
  EXPECT_TRUE(loading->object.IsActiveInScene());
  EXPECT_TRUE(GameData::Instance().MapSceneData->GetCityData(city.x, city.y));

  // The clouds must begin to close within a second, and the loading window has to stay up behind
  // them until they have closed.
  ASSERT_TRUE(Run([&] { return TimeOf("clouds close") >= 0; }, 1));
  EXPECT_TRUE(loading->object.IsActiveInScene()) << "nobody sees the empty map";
  double start = TimeOf("clouds close");
  EXPECT_EQ(glm::length(Drag()), 0) << "the map takes no touches yet";

  ASSERT_TRUE(Run([] { return IsIn<MapShowState>(); }));
  EXPECT_FALSE(loading->object.IsActiveInScene());
  // Times are counted from the moment the clouds begin to close: closed after 2 seconds, the main
  // screen 0.1 later, the map free after 4. The tolerances are a few frames.
  EXPECT_NEAR(TimeOf("clouds are closed") - start, 2, 3 * frame);
  EXPECT_GE(TimeOf("touches"), TimeOf("clouds are closed"));
  Engine::Vector3 center = MapManager::Instance().cameraCtrl->GetVisionCenterPos();
  // The camera must already look at the city's tile while the clouds still hide the map.
  EXPECT_EQ(MapUtils::WorldPosToGridPos(center), city);
  EXPECT_EQ(glm::length(Drag()), 0) << "nor while the clouds part";
  EXPECT_NEAR(TimeOf("main screen") - start, 2.1, 4 * frame) << "with the island, before that is seen";

  ASSERT_TRUE(Run([] { return IsIn<SceneMapState>(); }));
  EXPECT_NEAR(Engine::Time().now - start, 4, 6 * frame);
  EXPECT_FALSE(MapManager::Instance().startCloudEffectCtrl);
  // The finger goes left, so the camera goes right and x grows.
  EXPECT_GT(Drag().x, 0.5f);
  EXPECT_FALSE(OfficaleRoomUtils::OfficialCamera()) << "this game has no officials: their hall stays on disk";
}

// No screen asks for a game server, but whatever shows that one is gone leads to its login.
TEST_F(Entry, GoesThroughAGameServerThatTheReconnectDialogFinds) {
  StandIns::GameServer server;
  int64_t account = 0;
  // Keeps the account number that was sent and gives the player a name, so that the checks at the
  // end show both that the login arrived and that its answer was taken over.
  server.Answer<CgLogin>([&](const CgLogin& login) {
    account = login.uid;
    auto player = Schema::New(MPlayerData{.id = 7001});
    player->playerInfo = Schema::New(MPlayerInfoData{.name = "Aldwin"});
    return StandIns::GameServer::Reply{GcLogin{.playerData = player}};
  });
  // The entry has to stop at the login screen, so that the account and the server's address are
  // set before the dialog tries the link.
  HotFix::TheSettings().automaticLogin = false;
  Begin();
  auto hasLogin = [] { return PanelManager::Instance().GetShowPanel(PanelID::LoginPanel) != nullptr; };
  ASSERT_TRUE(Await(hasLogin));
  // Set as text here, it reaches the server as the number 7001.
  PlayerGameInfo::Instance().userId = "7001";
  VQD::SimulationDataCenter::Instance().SetPlayer(1, "7001");
  TheServerConfig().SERVER_IP = "127.0.0.1";
  TheServerConfig().SERVER_PORT = server.Port();
  bool isBack = false;
  // The action writes to isBack by reference, so that variable must outlive the dialog.
  PanelUtils::OpenPanel(PanelID::ReconnectPanel,
                        ReconnectPanelOpenData{.doneAction = [&](bool result) { isBack = result; }});
  EXPECT_TRUE(Await([] { return IsIn<SceneMapState>(); }));
  EXPECT_EQ(account, 7001);
  EXPECT_EQ(PlayerGameInfo::Instance().PlayerData()->playerInfo->name, "Aldwin");
  EXPECT_TRUE(isBack);
  EXPECT_FALSE(PanelManager::Instance().GetShowPanel(PanelID::ReconnectPanel));
}

class NewPlayer : public MapClient {
 protected:
  void RequestFilm() {
    MarkGameData& marks = *GameData::Instance().MarkData;
    // Both marks must stand before the map is requested: the film is for a new user who enters the
    // scene for the first time.
    marks.IsNewUser = marks.IsFirstEnterScene = true;
    RequestMap();
  }
  static MoviePlayerManager& Movie() { return MoviePlayerManager::Instance(); }
};

TEST_F(NewPlayer, SeesTheFilmUntilItIsSkipped) {
  RequestFilm();
  ASSERT_TRUE(Run([] { return Movie().IsPlaying(); }));
  // The film is read on another thread, which a set clock does not wait for.
  ASSERT_TRUE(Await([] { return Engine::TheWorld().FindComponent<Engine::VideoPlayer>()->IsPrepared(); }));
  // The film's time has to follow the set clock, to within half a second.
  Pass(5);
  EXPECT_NEAR(Movie().Time(), 5, 0.5);
  Touch({{960, 540}});
  Pass(1);
  EXPECT_TRUE(Movie().IsPlaying()) << "the first tap only shows the button";
  // The second tap hits the button itself, at (1580, 980) from the left bottom corner, and ends
  // the film.
  Touch({{960 + 620, 540 + 440}});
  EXPECT_FALSE(Movie().IsPlaying());
  // Skipping halts the film at this time but leaves its last picture up, so that no empty map
  // shows before the clouds cover it.
  const double skippedAt = Movie().Time();
  Pass(0.4);
  EXPECT_EQ(Movie().Time(), skippedAt);
  EXPECT_TRUE(Engine::TheWorld().FindComponent<Engine::VideoPlayer>()->Picture())
      << "until the clouds cover it";
  EXPECT_TRUE(Run([] { return IsIn<SceneMapState>(); }));
  EXPECT_FALSE(Engine::TheWorld().FindComponent<Engine::VideoPlayer>());
}

TEST_F(NewPlayer, ComesToTheMapWithoutTheFilm) {
  // Swapped before the film is asked for, with text that cannot be decoded as one: a film that
  // fails must not hold up the entry.
  Replace("streaming/Opening.ogv", "no film");
  RequestFilm();
  EXPECT_TRUE(Run([] { return IsIn<SceneMapState>(); }));
}

}  // namespace HotFix_Project
