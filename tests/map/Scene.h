// A map without a picture: empty terrain, and the player 42 who is told of by a server.
#pragma once

#include <gtest/gtest.h>

#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/scene/Loop.h"
#include "map/data/MapSceneGameData.h"
#include "map/data/MapSelfGameData.h"
#include "map/flow/MapDebugUtils.h"
#include "map/grid/MapUtils.h"
#include "model/GameData.h"
#include "model/PlayerGameInfo.h"
#include "schema/records.h"

namespace HotFix_Project {

class MapScene : public testing::Test {
 protected:
  static constexpr int64_t player = 42;

  MapScene() {
    // Time moves only through Step, so timers run the same way on each machine.
    Engine::Time().UseManual();
    MapDebugUtils::enabelLocalMode = false;
    auto state = std::make_shared<Game::Protocols::MPlayerData>();
    state->id = player;
    state->playerInfo = std::make_shared<Game::Protocols::MPlayerInfoData>();
    // Alliance and country are what the tests measure others by: "lions" are friends, and "DE" is
    // the player's own flag.
    state->playerInfo->allianceId = "lions";
    state->playerInfo->country = "DE";
    PlayerGameInfo::Instance().UpdatePlayerData(state);
    // Catches what is logged while the map is set up, until the constructor ends.
    Engine::LogCapture quiet;
    scene.UpdateMapData(std::vector<uint8_t>(2 * 1500 * 1500));
    scene.InitMapData();
  }
  // The scene belongs to the global game data, so this gives the next test a fresh one.
  ~MapScene() override { Engine::ResetGlobals(); }

  static void Step() {
    // The clock goes first, so the frame already sees the new time.
    Engine::Time().Advance(0.02);
    Engine::Loop().RunFrame();
  }

  // A known id updates that city instead of adding another. The scene keeps the record; the caller
  // just borrows it.
  MapCityData* AddCity(const std::string& id, int32_t x, int32_t y, int64_t owner,
                       const std::string& alliance = "") {
    Game::Protocols::MSceneCityData city;
    city.id = id;
    city.name = id;
    city.ownerType = 1;
    city.ownerId = owner;
    city.level = 3;
    city.x = x;
    city.y = y;
    city.metaId = 1;
    city.allianceId = alliance;
    scene.UpdateOrAddSceneCityData(city);
    return scene.GetCityDataById(id);
  }
  // The answer is null when the scene refuses the land, so a test can check for that.
  MapLandNodeData* AddLand(const std::string& id, int32_t x, int32_t y, int64_t owner,
                           const std::string& city) {
    Game::Protocols::MSceneLandData land;
    land.id = id;
    land.ownerId = owner;
    land.cityId = city;
    land.type = 1;
    land.x = x;
    land.y = y;
    scene.UpdateLandNode(land);
    return scene.GetMapLandTileDataById(id);
  }

  MapSceneGameData& scene = *GameData::Instance().MapSceneData;
};

}  // namespace HotFix_Project
