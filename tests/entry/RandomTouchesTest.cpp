// Random touches in both games. TOUCHES=8000 SEED=5 ./test entry walks for an hour, another way.
#include "demo/PlayPage.h"
#include "engine/device/Preferences.h"
#include "features/login/PanelID.h"
#include "map/data/MapSceneGameData.h"
#include "model/GameData.h"
#include "offline/save/PlayerDataUtils.h"
#include "tests/entry/ServerWorldClient.h"
#include "tests/entry/Wanderer.h"

namespace HotFix_Project {
namespace {

// Every second walk is a Chinese player's.
void ChooseLanguage() {
  // Without SEED the language stays as it is. SEED=4 chooses Chinese and SEED=5 doesn't; text that
  // is no number is read as 0, which is even.
  const char* seed = std::getenv("SEED");
  if (seed && std::strtoull(seed, nullptr, 10) % 2 == 0) Engine::TheDevice().language = "ChineseSimplified";
}

class ServerWorldTouches : public ServerWorldClient, public testing::WithParamInterface<const char*> {
 protected:
  ServerWorldTouches() : ServerWorldClient(GetParam()) {}
};

TEST_P(ServerWorldTouches, LeadToScreensAndBack) {
  ChooseLanguage();
  EnterMap();
  // Read only once the map stands, because the city's place comes from the server's world.
  const MapCityData& city = *GameData::Instance().MapSceneData->MainCityData;
  const Engine::Vector2Int home(city.X, city.Y);
  using Release = StandIns::GameServer::Release;
  auto hold = [this] { server.HoldAnswers(true); };
  auto release = [this](Release release) { return [this, release] { server.HoldAnswers(false, release); }; };
  // Each trouble has a name, what begins it and, where it lasts, what ends it. A mere cut is over
  // at once and needs no end.
  Wanderer(home, [home] { return PlacesAround(home); },
           {{"the link breaks", [this] { server.CutAll(); }},
            {"the server is gone",
             [this] {
               // The silence comes before the cut, so that a client which reconnects at once
               // already meets it.
               server.SetFaults({.isSilent = true});
               server.CutAll();
             },
             [this] { server.SetFaults({}); }},
            {"answers come late", hold, release(Release::InOrder)},
            {"answers come in another order", hold, release(Release::Backwards)},
            {"answers come twice", hold, release(Release::Twice)},
            {"answers never come", hold, release(Release::Never)}})
      .Wander();
}
INSTANTIATE_TEST_SUITE_P(Worlds, ServerWorldTouches, testing::Values("world", "empty", "extreme", "bare"),
                         [](const auto& info) { return std::string(info.param); });

class IslandTouches : public MapClient, public testing::WithParamInterface<const char*> {};

TEST_P(IslandTouches, LeadToScreensAndBack) {
  const std::filesystem::path disk = servers / "disk", away = servers / "away";
  // The preferences lie within disk, so the trouble below that moves this folder away takes them
  // along with the saves.
  Engine::ThePreferences().Open(disk / "preferences");
  ChooseLanguage();
  // The save has to be there before RequestMap logs in, so it is written when the login panel
  // reports itself. Its key is made of the same 1 and "test" with which RequestMap logs in.
  if (GetParam() == std::string("middle"))
    Hear<ME_OpenCloseUI>([](const ME_OpenCloseUI& event) {
      if (event.panelId == PanelID::LoginPanel)
        PlayPage::SaveTheMiddle(VQD::PlayerDataUtils::SaveKey(1, "test"));
    });
  EnterMap();
  PanelUtils::ClosePanel(PanelID::LoginPanel);  // which the player did not need
  Wanderer(city, [] { return PlacesAround(city); },
           {{"the link breaks", [this] { gateway.CutAll(); }},
            {"the gateway is gone",
             [this] {
               gateway.SetFaults({.isSilent = true});
               gateway.CutAll();
             },
             [this] { gateway.SetFaults({}); }},
            {"nothing can be saved",
             [&] {
               // The saves wait in away while a plain file takes the folder's place, so that
               // nothing can be created below that path.
               std::filesystem::rename(disk, away);
               // A save that is under way may make it anew.
               while (!Engine::ReplaceFile(disk, "a file where the folder should be"))
                 std::filesystem::remove_all(disk);
             },
             [&] {
               // The file has to go first, since a folder can't be renamed onto a file.
               std::filesystem::remove(disk);
               std::filesystem::rename(away, disk);
             }}})
      .Wander();
}
INSTANTIATE_TEST_SUITE_P(Games, IslandTouches, testing::Values("new", "middle"),
                         [](const auto& info) { return std::string(info.param); });

}  // namespace
}  // namespace HotFix_Project
