// The world map's logic, without a picture: a flight over a full map, and ways over its tiles.
#include <benchmark/benchmark.h>

#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Object.h"
#include "map/camera/GameCameraVision.h"
#include "map/data/MapSceneGameData.h"
#include "map/flow/MapDebugUtils.h"
#include "map/flow/MapFrameActionController.h"
#include "map/grid/MapGrid.h"
#include "map/grid/MapUtils.h"
#include "model/GameData.h"
#include "schema/records.h"

namespace HotFix_Project {

using Engine::Vector2Int;

namespace {

// A hundred by a hundred tiles with walls across, each with a gap at its other end; and one without any.
void FindPath(benchmark::State& state) {
  MapGrid& grid = Engine::Object::Create("Camera").Add<MapGrid>();
  grid.estimateType = EstimateType::Diagonal;
  grid.GenerateMap({{500, 500}, {599, 599}});
  bool hasGaps = state.range(0) != 0;
  for (int32_t wall = 0; wall < 9; wall++) {
    for (int32_t z = 500; z < 600; z++) {
      bool isGap = hasGaps && z == (wall % 2 ? 500 : 599);
      grid.UpdateNodeState(MapUtils::GetIndexFromGrid(510 + wall * 10, z), !isGap);
    }
  }
  for (auto _ : state) grid.FindPath({500, 550}, {599, 550});
  state.counters["steps"] = static_cast<double>(grid.path.size());
  Engine::ResetGlobals();
}
BENCHMARK(FindPath)->ArgName("gaps")->Arg(1)->Arg(0)->Unit(benchmark::kMicrosecond);

// 1,500 cities, 30,000 lands and 500 events, all over the map.
void FillMap(MapSceneGameData& scene) {
  scene.UpdateMapData(std::vector<uint8_t>(2 * 1500 * 1500));
  scene.InitMapData();
  Game::Protocols::MSceneCityData city;
  city.ownerType = 1;
  city.level = 5;
  city.metaId = 1;
  Game::Protocols::MSceneLandData land;
  land.type = 1;
  Game::Protocols::MSceneEventData event;
  event.metaId = event.npcMetaId = 1;
  for (int32_t i = 0; i < 1500; i++) {
    city.id = "city" + std::to_string(i);
    city.name = city.id;
    city.ownerId = land.ownerId = i + 1;
    city.x = i % 50 * 30 + 14;
    city.y = i / 50 * 50 + 14;
    scene.UpdateOrAddSceneCityData(city);
    for (int32_t j = 0; j < 20; j++) {
      land.id = *city.id + "/" + std::to_string(j);
      land.cityId = city.id;
      land.x = *city.x + j % 5 + 1;
      land.y = *city.y + j / 5 + 1;
      scene.UpdateLandNode(land);
    }
    if (i % 3) continue;
    event.id = "event" + std::to_string(i);
    event.x = *city.x - 2;
    event.y = *city.y;
    scene.UpdateOrAddSceneEvent(event);
  }
}

// One frame of a flight across the whole map and back: what comes into view is looked up and its pending work
// is made and run. "late" measures it after ten flights.
void FlyOverMap(benchmark::State& state) {
  Engine::LogCapture quiet;
  MapDebugUtils::enabelLocalMode = false;
  MapSceneGameData& scene = *GameData::Instance().MapSceneData;
  FillMap(scene);
  MapFrameActionController work;
  int32_t layer = work.AddQueue();
  int64_t entered = 0;

  Engine::Object& object = Engine::Object::Create("Camera");
  object.SetPosition({100, 40, 70});
  object.SetAngles({53.13f, 0, 0});
  object.Add<Engine::Camera>().fieldOfView = 14;
  auto& vision = object.Add<GameCameraVision>();
  vision.dataArea = {0, 0, 1500, 1500};
  auto show = [&](int32_t index, Vector2Int) {
    MapLandNodeData* land = scene.GetMapLandDataByIndex(index);
    if (!land) return;
    work.AddAction(layer, MapFrameAction::Get(index, MapFrameActionType::AddLandTile,
                                              [&entered](MapFrameAction&) { entered++; }));
  };
  vision.enterTileEvent.Add(show);
  vision.exitTileEvent.Add(show);

  int32_t frame = 0;
  auto fly = [&] {
    constexpr int32_t across = 2800;  // a unit in each frame, and a row further at each turn
    int32_t along = frame % (2 * across), row = frame / across;
    frame++;
    object.SetPosition({100.0f + static_cast<float>(along < across ? along : 2 * across - along), 40,
                        70.0f + static_cast<float>(row * 20 % 2700)});
    vision.CameraPosChange();
    work.FrameTick();
    Engine::Loop().RunFrame();
  };
  if (state.range(0)) {
    for (int32_t i = 0; i < 28000; i++) fly();
  }
  for (auto _ : state) fly();
  state.counters["tiles in view"] = static_cast<double>(vision.activeTilesDic.size());
  state.counters["lands a frame"] = static_cast<double>(entered) / frame;
  state.counters["pooled"] = MapObjPool::IdleCount(MapObjPoolType::AddLandAction);
  Engine::ResetGlobals();
}
BENCHMARK(FlyOverMap)->ArgName("late")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

void EmptyFrame(benchmark::State& state) {
  for (auto _ : state) Engine::Loop().RunFrame();
  Engine::ResetGlobals();
}
BENCHMARK(EmptyFrame)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace HotFix_Project

BENCHMARK_MAIN();
