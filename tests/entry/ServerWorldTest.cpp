// The game that a game server leads, from the first picture on: the player logs in, stands before his city
// and touches what lies around it.
#include "features/GameData.h"
#include "features/resources/CurrencyGameData.h"
#include "map/data/MapBigCityData.h"
#include "map/data/MapSceneGameData.h"
#include "model/PlayerGameInfo.h"
#include "tests/Content.h"
#include "tests/entry/MapClient.h"
#include "tools/standins/Accounts.h"
#include "tools/standins/World.h"
#include "ui/panel/PanelManager.h"
#include "ui/popupmenu/PopupMenuManager.h"

namespace HotFix_Project {

class ServerWorld : public MapClient {
 protected:
  ServerWorld() {
    HotFix::Settings& settings = HotFix::TheSettings();
    settings.Take("screens: All\ngameServer: 127.0.0.1:" + std::to_string(server.Port()));
    settings.Apply();
  }
  ~ServerWorld() override { MapDebugUtils::enabelLocalMode = true; }

  static bool IsOpen(int32_t id) {
    BaseUIPanel* panel = PanelManager::Instance().GetShowPanel(id);
    return panel && panel->IsOpen() && panel->isVisiable;
  }

  StandIns::Accounts accounts{gateway, std::filesystem::path(servers.path) / "accounts.json"};
  StandIns::GameServer server;
  StandIns::World world{
      server, Engine::Json::Parse(Engine::AsText(*Engine::ReadFile(CONTENT + "/pages/panel/world.json")))};
};

TEST_F(ServerWorld, IsEnteredByTheLoginAndAnswersTouches) {
  Begin();
  ASSERT_TRUE(Await([] { return PlayerGameInfo::Instance().PlayerData() != nullptr; }));
  Engine::Time().UseManual();
  ASSERT_TRUE(Run([] { return IsIn<SceneMapState>(); }));
  Pass(1);
  constexpr Engine::Vector2Int home(734, 744), hermit(731, 738);
  EXPECT_EQ(MapUtils::WorldPosToGridPos(MapManager::Instance().cameraCtrl->GetVisionCenterPos()), home);
  EXPECT_EQ(GameData::Instance().CurrencyData->GetCurrencyCount(GameCurrencyEnum::CURRENCY_DOLLAR), 24650);

  Touch({PlaceOf(home)});
  EXPECT_TRUE(PopupMenuManager::Instance().IsActive()) << "the card of the own city";
  Touch({{700, 200}});
  EXPECT_FALSE(PopupMenuManager::Instance().IsActive());

  // Pilgrims wait there for a word.
  GameFrame::DispatchEvent(ME_MoveCamToGrid{.pos = hermit});
  Pass(3);
  Touch({PlaceOf(hermit)});
  EXPECT_TRUE(Run([] { return IsOpen(PanelID::EventSpecialPanel); }, 5));
}

}  // namespace HotFix_Project
