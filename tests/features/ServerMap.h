// A map that the test's server feeds, with the player's city in its middle.
#pragma once

#include "Code/Framework/core/UpdateManager.h"
#include "features/world/MapServerView.h"
#include "map/camera/MapCameraController.h"
#include "map/data/MapManager.h"
#include "map/data/MapSceneGameData.h"
#include "map/flow/MapDebugUtils.h"
#include "model/GameData.h"
#include "schema/messages/map.h"
#include "schema/records.h"
#include "tests/features/Screen.h"

namespace HotFix_Project {

// Feeds the map by handing messages straight to MapServerView::Receive, so a test needs no
// connection until it wants to see what the game sends. The player is 42, of the alliance "lions".
class ServerMap : public FeatureScreen {
 protected:
  ServerMap() {
    MapDebugUtils::enabelLocalMode = false;
    UpdateState(R"({"id": 42, "playerInfo": {"allianceId": "lions"}})");
    auto& object = Engine::Object::Create("MapCamera");
    object.tag = "MainCamera";
    // From a height of 40, a view that is tilted down by 53.13 degrees meets the ground 40 / (4/3)
    // = 30 further on, at 1469 and 1489. That is 2 * 734 + 1 and 2 * 744 + 1, the middle of the
    // city's tile.
    object.SetPosition({1469, 40, 1459});
    object.SetLocalAngles({53.1301f, 0, 0});
    object.Add<Engine::Camera>();
    auto& vision = object.Add<GameCameraVision>();
    vision.zommSpeed = 4000;
    // All bytes are zero, so the ground is the same everywhere. The data must be there before
    // InitMapData reads it.
    scene.UpdateMapData(std::vector<uint8_t>(2 * 1500 * 1500));
    scene.InitMapData();
    scene.curPlayerX = 734;
    scene.curPlayerZ = 744;
    MapManager::Instance().InitMap();
    MapManager::Instance().ShowMap();
    AddCity("home", 734, 744, 42);
    // The game's late updates become part of the loop, so that each Frame runs them as well.
    Engine::Loop().Add(Engine::Stage::LateUpdateList, [] { UpdateManager::LateUpdate(); });
  }
  // Runs before the members of FeatureScreen are destroyed, so the map is taken down while the
  // globals that they reset still exist.
  ~ServerMap() override { MapManager::Instance().Dispose(); }

  // Every city made here belongs to the lions, so one of another owner is an ally's until a later
  // message says otherwise.
  void AddCity(const std::string& id, int32_t x, int32_t y, int64_t owner) {
    MapServerView::Receive(Game::Protocols::GcCityEnterEyeshot{
        .city = Schema::New(Game::Protocols::MSceneCityData{.id = id,
                                                            .ownerType = 1,
                                                            .ownerId = owner,
                                                            .level = 3,
                                                            .x = x,
                                                            .y = y,
                                                            .allianceId = "lions",
                                                            .metaId = 1})});
  }
  // The server tells of an army that sets out, the player's where nothing else is said: its figure, and then its way.
  static void March(Game::Protocols::MSceneArmyData army, Engine::Vector2Int from, Engine::Vector2Int to) {
    const std::string id = army.id.value_or("march");
    army.id = id;
    // What the caller leaves out is filled in: the id "march" and the player as owner. Name both
    // to get a stranger's army.
    army.ownerId = army.ownerId.value_or(42);
    army.x = from.x;
    army.y = from.y;
    MapServerView::Receive(Game::Protocols::GcSceneArmyEnterEyeshot{.army = Schema::New(std::move(army))});
    MapServerView::Receive(Game::Protocols::GcSceneRouteEnterEyeshot{
        .route = Schema::New(Game::Protocols::MSceneRouteData{.id = "way of " + id,
                                                              .startX = from.x,
                                                              .startY = from.y,
                                                              .endX = to.x,
                                                              .endY = to.y,
                                                              .armyId = id})});
  }

  // Bound after the base class has started the sample game and before the constructor's body,
  // which already uses it.
  MapSceneGameData& scene = *GameData::Instance().MapSceneData;
};

}  // namespace HotFix_Project
