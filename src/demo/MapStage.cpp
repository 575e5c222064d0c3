/*
 * Builds one still scene of the map in OnStart, chosen by the name in view, and keeps it alive in
 * Update. Lands come first, because ShowSoldiers spreads the soldiers over the list that ShowLands
 * fills. Places given out are collected in taken, so later soldiers keep their distance from
 * earlier ones. Update then moves the marchers to and fro and replays the effects at a fixed
 * interval.
 */
#include "demo/MapStage.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "demo/LocalResources.h"
#include "engine/animation/Animator.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/draw/Camera.h"
#include "map/draw/LandBlock.h"
#include "map/draw/MapCityUtils.h"
#include "map/draw/MapNight.h"
#include "map/draw/MapResController.h"
#include "map/draw/MapSceneFogBlockRender.h"
#include "map/grid/MapUtils.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

constexpr Vector2Int city{594, 594};
constexpr int32_t blocksInRow = 10;
constexpr Vector2Int blockSize{6, 5};

Vector3 MiddleOf(Vector2Int land) { return MapUtils::GridPosToWorldPos(land.x, land.y, true); }

constexpr const char* own[] = {"infantry1", "archer1", "cavalry1", "infantry2", "archer2", "cavalry2",
                               "infantry3", "archer3", "cavalry3", "infantry4", "archer4", "cavalry4",
                               "infantry5", "archer5", "cavalry5", "infantry6", "archer6", "cavalry6"};
constexpr const char* enemies[] = {"boar", "wolf", "bandit", "raider", "mercenary", "blackKnight"};

// Which clip shows somebody who looks that way, and whether it is mirrored.
std::pair<std::string_view, bool> ClipFor(Vector3 way) {
  // The angle runs from 0 for +z to 180 for -z, and since x counts without its sign, five clips
  // and a mirror cover eight directions. Adding 0.5 rounds to the nearest 45 degrees: (1, 0, -1)
  // gives 135, so 3.5, so "SE"; (-1, 0, -1) gives the same clip mirrored.
  float angle = glm::degrees(std::atan2(std::abs(way.x), way.z));
  constexpr std::string_view names[] = {"N", "NE", "E", "SE", "S"};
  return {names[std::clamp(static_cast<int>(angle / 45 + 0.5f), 0, 4)], way.x < -0.01f};
}

}  // namespace

// Has to arrive before OnStart, which reads view once to build the scene; a later name changes
// only the interval of the effects.
void MapStage::OnMessage(std::string_view function, std::string_view text) {
  if (function == "Show") view = text;
}

void MapStage::OnStart() {
  UseLocalResources();
  if (Object* island = MapResController::GetMapGameObj("Res/Prefabs/WorldMap/Static/MapRoot.prefab")) {
    island->SetPosition(MiddleOf(city));
    island->SetActive(true);
  }
  if (view == "far") {
    ShowLands(180);
    ShowSoldiers(44, 10, 3);
    ShowClouds(false);
    Look(MiddleOf(city), 150, 25);
  } else if (view == "landing") {
    ShowClouds(true);
    Look({1163.1f, 0, 1131.9f}, 50, 14);
  } else if (view == "effects") {
    ShowLands(48);
    ShowEffects();
  } else if (view == "battle" || view == "night") {
    ShowLands(68);
    ShowSoldiers(30, 14, 8);
    if (view == "night") MapNight::Set(1);
  } else if (view == "first") {
    ShowLands(12);
    ShowSoldiers(2, 0, 0);
    ShowClouds(true);
  } else {
    LogError("The map has no view \"" + view + "\"");
  }
}

// Keeps the camera's rotation and backs it off along its own line of sight, so the point stays in
// the middle of the picture.
void MapStage::Look(Vector3 at, float distance, float fieldOfView) {
  Camera* camera = Camera::Main();
  if (!camera) return;
  camera->fieldOfView = fieldOfView;
  camera->object.SetPosition(at - camera->object.Forward() * distance);
}

// Takes lands ring by ring around the city and stops in the midst of a ring once there are enough,
// so the list is ordered from the inside out. ShowSoldiers relies on that order.
void MapStage::ShowLands(int32_t count) {
  for (int32_t radius = 1; static_cast<int32_t>(lands.size()) < count; radius++)
    for (Vector2Int land : MapCityUtils::GetRoundRangeOffset1(city.x, city.y, 2 * radius + 1, radius + 1))
      if (static_cast<int32_t>(lands.size()) < count) lands.push_back(land);
  // Complete before the first block is drawn, since each block's borders depend on which of its
  // neighbours belong to the player.
  std::set<std::pair<int32_t, int32_t>> mine{{city.x, city.y}};
  for (Vector2Int land : lands) mine.insert({land.x, land.y});
  for (auto [x, y] : mine) {
    Object* block = MapResController::BlockEffect();
    if (!block) return;
    LandNeighbours neighbours;
    for (const auto& [direction, step] : LandNeighbours::ways)
      neighbours.Set(direction, mine.contains({x + step.x, y + step.y}));
    block->SetParent(&MapResController::CityContainer(), false);
    block->SetLocalPosition(MiddleOf({x, y}));
    block->GetBelow<LandBlock>(true)->borders = GenerateBlockTool::GetColor(neighbours);
    block->SetActive(true);
  }
}

void MapStage::ShowClouds(bool all) {
  for (int32_t i = 0; i < blocksInRow * blocksInRow; i++) {
    Vector2Int block(i % blocksInRow, i / blocksInRow);
    // Distances are in blocks from the centre of the ten by ten grid, which lies between four
    // blocks. Those four are 0.71 away, so a limit of 1 leaves just them open, while 2.6 opens 24
    // blocks. The next 1.2 beyond the limit becomes mist.
    Vector2 fromMiddle = Vector2(block) - 4.5f;
    const float open = all ? 1 : 2.6f;
    if (glm::length(fromMiddle) < open) continue;
    MapFogBlockData data{i + 1, {city + Vector2Int(block.x * blockSize.x - 30, 24 - block.y * blockSize.y)}};
    auto* cloud = new MapSceneFogBlockRender;  // for as long as the page stands
    cloud->Init(data);
    if (glm::length(fromMiddle) < open + 1.2f) cloud->SetLook(CloudLook::Mist);
  }
}

// Returns null when the prefab can't be had or has no "Body"; Update passes over marchers without
// a soldier.
Object* MapStage::PlaceSoldier(const char* kind, Vector3 place, std::string_view act, Vector3 towards) {
  Object* soldier =
      MapResController::GetMapGameObj(Format("Res/Prefabs/WorldMap/Soldiers/{0}.prefab", {kind}));
  if (!soldier) return nullptr;
  soldier->SetParent(nullptr, false);
  soldier->SetPosition(place);
  soldier->SetActive(true);
  Object* body = soldier->FindBelow("Body");
  if (!body) return nullptr;
  auto [way, isMirrored] = ClipFor(towards);
  body->SetLocalScale({isMirrored ? -1.0f : 1.0f, 1, 1});
  body->Get<Animator>()->Play(std::string(way) + "_" + std::string(act), chance.Share());
  return soldier;
}

// Where nobody stands yet, in growing circles around a place.
Vector3 MapStage::RoomNear(Vector3 place, float room) {
  Vector3 free = place;
  // Each try turns by 2.4 radians and moves out with the root of its number, which spreads the
  // tries evenly. The first is the place itself, the last about 1.9 away; if that is crowded too,
  // it is used all the same.
  for (int32_t i = 0; i < 60; i++) {
    const float angle = static_cast<float>(i) * 2.4f, radius = 0.25f * std::sqrt(static_cast<float>(i));
    free = place + Vector3(std::cos(angle), 0, std::sin(angle)) * radius;
    if (std::none_of(taken.begin(), taken.end(),
                     [&](Vector3 other) { return glm::distance(other, free) < room; }))
      break;
  }
  taken.push_back(free);
  return free;
}

void MapStage::ShowSoldiers(int32_t standing, int32_t marching, int32_t fights) {
  auto pick = [this](auto& kinds) { return kinds[chance.Index(static_cast<int32_t>(std::size(kinds)))]; };
  constexpr size_t cityLands = 8;
  for (int32_t i = 0; i < standing; i++) {
    // Leaves out the eight innermost lands and spreads the soldiers evenly over the rest. With 180
    // lands and 44 soldiers, the second gets 8 + 172 / 44 = land 11. There must be at least eight
    // lands, or the unsigned subtraction wraps around.
    size_t number =
        cityLands + static_cast<size_t>(i) * (lands.size() - cityLands) / static_cast<size_t>(standing);
    const char* kind = standing < 3 ? "infantry1" : pick(own);
    PlaceSoldier(kind, RoomNear(MiddleOf(lands[number]), 1.2f), "stand", {i % 2 ? 1 : -1, 0, -1});
  }
  // Those who march leave the outermost lands, and those who fight are two lands beyond.
  auto outside = [&](int32_t i, int32_t of) {
    float angle = (static_cast<float>(i) + 0.3f) / static_cast<float>(of) * 2 * glm::pi<float>();
    // The number of square rings that the lands and the city fill: 68 lands give (8.3 - 1) / 2,
    // rounded up to 4, and so a distance of 7.6.
    float radius = std::ceil((std::sqrt(static_cast<float>(lands.size()) + 1) - 1) / 2);
    return Vector3(std::sin(angle), 0, std::cos(angle) * 0.75f) * (radius * 2.0f - 0.4f);
  };
  for (int32_t i = 0; i < marching; i++) {
    Vector3 way = outside(i, marching), from = MiddleOf(city) + way * 0.45f, to = MiddleOf(city) + way;
    // Entered before the fights look for room, so that none breaks out where a marcher turns.
    taken.push_back(to);
    marchers.push_back({PlaceSoldier(pick(own), from, "move", to - from), from, to, chance.Share() * 3, 4});
  }
  for (int32_t i = 0; i < fights; i++) {
    Vector3 place = RoomNear(MiddleOf(city) + outside(i, fights) * 1.05f, 1.9f),
            side(0.66f, 0, i % 2 ? 0.3f : -0.2f);
    // The two stand on either side of the place and face each other, with the effect between them.
    PlaceSoldier(pick(own), place - side, "attack", side);
    PlaceSoldier(pick(enemies), place + side, "attack", -side);
    AddEffect(i % 2 ? "map_attack01" : "map_attack02", place, 0.9f);
  }
}

void MapStage::ShowEffects() {
  constexpr const char* all[] = {
      "map_soldier_bron", "enemy_bron", "map_attack01",       "map_attack02",      "dead_03",
      "map_land_get",     "map_win",    "map_lost",           "map_baoxiang_bron", "map_baoxiang_kaiqi",
      "map_compose",      "map_cure",   "map_fangzhi_dust",   "map_jianzao_h",     "map_baoxiang_loop",
      "map_injured",      "map_tanhao", "map_synthesis_state"};
  // Three rows of six: number 7 stands at x -4.5 in the middle row.
  for (size_t i = 0; i < std::size(all); i++)
    AddEffect(
        all[i],
        MiddleOf(city) + Vector3(static_cast<float>(i % 6) * 3 - 7.5f, 0, 5 - static_cast<float>(i / 6) * 5),
        2.9f);
}

void MapStage::AddEffect(const std::string& name, Vector3 place, float seconds) {
  effects.push_back(
      {std::make_unique<MapArmyBattleEffect>("Res/Prefabs/Effects/Map/" + name + ".prefab", seconds), place});
}

void MapStage::Update() {
  for (Marcher& marcher : marchers) {
    if (!marcher.body) continue;
    marcher.time += Time().delta;
    if (marcher.time > marcher.duration) {
      // Keeps what ran over the end, so a marcher at 4.1 of 4 seconds is already 0.1 into the way
      // back.
      marcher.time -= marcher.duration;
      std::swap(marcher.from, marcher.to);
      auto [way, isMirrored] = ClipFor(marcher.to - marcher.from);
      Object* body = marcher.body->FindBelow("Body");
      body->SetLocalScale({isMirrored ? -1.0f : 1.0f, 1, 1});
      body->Get<Animator>()->Play(std::string(way) + "_move");
    }
    marcher.body->SetPosition(Mix(marcher.from, marcher.to, marcher.time / marcher.duration));
  }
  if (effects.empty() || Time().now < nextEffects) return;
  // Slightly longer than the 2.9 or 0.9 seconds the effects were made with.
  nextEffects = Time().now + (view == "effects" ? 3 : 1);
  for (const Shown& shown : effects) shown.effect->ShowEffect(shown.place);
}

}  // namespace HotFix_Project
