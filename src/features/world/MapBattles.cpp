/*
 * Plays out fights that the server has already decided, so that the player sees two sides meet
 * before the outcome is shown. Begin sets up a Fight on the struck tile and holds the marching
 * army there; UpdateController lets blows fall in turn and hands a fight to End once its time is
 * up. End lets the army go, shows the tile's event again, and brings the result and the spoils
 * that TakeSpoils has kept back meanwhile. Begin, TakeSpoils and IsFoughtFor meet in the list of
 * running fights, where the tile is the key.
 */
#include "features/world/MapBattles.h"

#include "config/MapTables.h"
#include "engine/base/Clock.h"
#include "engine/draw/Camera.h"
#include "engine/scene/Object.h"
#include "features/rewards/RewardUtils.h"
#include "features/world/Company.h"
#include "features/world/MapArmyController.h"
#include "features/world/MapEventUtils.h"
#include "features/world/MapServerView.h"
#include "map/data/GuardsFace.h"
#include "map/data/MapManager.h"
#include "map/data/MapSceneGameData.h"
#include "map/draw/MapPiece.h"
#include "map/draw/MapResController.h"
#include "map/draw/MapSceneEventsController.h"
#include "map/grid/MapUtils.h"
#include "model/GameData.h"
#include "schema/messages/battle.h"
#include "schema/messages/map.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

using namespace Game::Protocols;
using Engine::Object, Engine::Vector2Int, Engine::Vector3;

namespace {

double Now() { return Engine::Time().now; }
Vector3 PlaceOf(Vector2Int tile) { return MapUtils::GridPosToWorldPos(tile.x, tile.y, true); }
ArmyInfoRender* ArmyOnMap(const std::string& id) {
  const MapServerView* view = MapServerView::Get();
  return view ? view->armyCtrl->GetMapArmyInfo(id) : nullptr;
}

// From high above nobody sees a fight.
bool IsSeen(Vector3 place) {
  return Engine::Camera::Main() && MapPiece::AreShadowsSeen() && MapPiece::MaySee(place, 0);
}

// The tile is held by three figures of the same kind. Guards are looked up only where no city
// stands; without guards it is infantry2 on the land of the player or a friend, and raider
// elsewhere.
std::vector<std::string> DefendersOf(Vector2Int tile) {
  constexpr size_t many = 3;
  const MapLandNodeData* land = GameData::Instance().MapSceneData->GetMapLandTileDataByPos(tile.x, tile.y);
  const auto* guards = land && land->CityData() ? nullptr : MapEventUtils::GuardsAt(tile);
  const char* soldier = land && land->IsSelfOrFriend() ? "infantry2" : "raider";
  return std::vector(many, Company::PieceOf(guards ? FaceOfGuards(*guards, tile) : soldier));
}

}  // namespace

struct MapBattles::Fight {
  GcBattleStroke stroke;
  Vector2Int tile{0};
  double began = 0;
  int32_t blows = 0;
  Engine::Ref<Object> ground;
  Company defenders;
  Vector3 attackers{0}, defence{0};  // where they stand
  std::vector<GcMapDrop> spoils;

  // The figures were shown on the ground object, so they are cleared before it is destroyed.
  ~Fight() {
    defenders.Clear();
    Engine::Destroy(ground);
  }
};

MapBattles::MapBattles() = default;
MapBattles::~MapBattles() = default;

void MapBattles::Begin(const GcBattleStroke& stroke) {
  constexpr float apart = 0.7f;
  auto fight = std::make_unique<Fight>();
  fight->stroke = stroke;
  fight->tile = {stroke.x, stroke.y};
  fight->began = Now();
  const Vector3 place = PlaceOf(fight->tile);
  ArmyInfoRender* army = ArmyOnMap(stroke.armyId);
  // With no such army on the map, or nobody to see it, the outcome comes at once. Such a fight
  // never enters the list, so spoils that arrive later fly straight away.
  if (!army || !IsSeen(place)) return End(*fight);

  // The army keeps the side it comes from: marching towards smaller x it stands at x + 0.7 and the
  // defenders at x - 0.7, otherwise the other way round. From the defenders, side points at the
  // attackers, so it also serves as the direction of their attack.
  const Vector3 side(army->Army().dir.x < 0 ? apart : -apart, 0, 0);
  fight->attackers = place + side;
  fight->defence = place - side;
  fight->ground = &Object::Create("Defenders", &MapResController::MapEventContainerTran());
  fight->ground->SetPosition(fight->defence);
  fight->defenders.Show(DefendersOf(fight->tile), *fight->ground);
  fight->defenders.Act(Company::State::attack, side);
  army->FightAt(fight->attackers, fight->defence);
  if (const auto* event = GameData::Instance().MapSceneData->GetMapEventTileDataByPos(stroke.x, stroke.y))
    MapManager::Instance().sceneEventCtrl->SetShown(event->id, false);
  dust.ShowEffect(place);
  fights.push_back(std::move(fight));
}

bool MapBattles::IsFoughtFor(Vector2Int tile) const {
  // UpdateController leaves null entries for a moment while it moves finished fights out, hence
  // the test before the tile is read.
  return std::ranges::any_of(fights, [&](const auto& fight) { return fight && fight->tile == tile; });
}

void MapBattles::UpdateController() {
  for (const auto& fight : fights) StrikeBlows(*fight);
  // Finished fights leave the list before End runs, so whatever End sets off already finds the
  // tile free. StrikeBlows above relies on the list holding no null between frames.
  std::vector<std::unique_ptr<Fight>> over;
  for (auto& fight : fights)
    if (Now() - fight->began >= length) over.push_back(std::move(fight));
  std::erase(fights, nullptr);
  for (const auto& fight : over) End(*fight);
}

// In turn; and those who lose grow fewer.
void MapBattles::StrikeBlows(Fight& fight) {
  // Blow n is due at 0.35 * n seconds, at most one a call, so 2.2 seconds hold six: at 0.35, 1.05
  // and 1.75 the attackers strike, at 0.7, 1.4 and 2.1 the defenders.
  constexpr double pause = 0.35;
  const double gone = Now() - fight.began;
  if (gone < pause * (fight.blows + 1)) return;
  const bool isBack = fight.blows++ % 2 == 1;
  (isBack ? hitBack : hit).ShowEffect(isBack ? fight.attackers : fight.defence);
  // Defenders fall only when the attackers win, and not before 0.55 seconds. At a steady frame
  // rate that means the blows at 1.05 and 1.75, so one of the three is left standing until the
  // end.
  if (fight.stroke.win && !isBack && gone > length / 4 && !fight.defenders.Empty())
    fall.ShowEffect(fight.defenders.Fall());
}

void MapBattles::End(Fight& fight) {
  const GcBattleStroke& stroke = fight.stroke;
  if (ArmyInfoRender* army = ArmyOnMap(stroke.armyId)) army->EndFight();
  fight.defenders.Clear();
  // The event is looked up anew, not kept from Begin, as it may have gone from the tile in the
  // meantime.
  if (const auto* event = GameData::Instance().MapSceneData->GetMapEventTileDataByPos(stroke.x, stroke.y))
    MapManager::Instance().sceneEventCtrl->SetShown(event->id, true);
  if (const MapServerView* view = MapServerView::Get()) view->battleCtrl->ShowBattleResultEffect(&stroke);
  for (const GcMapDrop& spoils : fight.spoils) Fly(spoils);
}

void MapBattles::TakeSpoils(const GcMapDrop& spoils) {
  const Vector2Int tile(spoils.x, spoils.y);
  for (const auto& fight : fights)
    if (fight->tile == tile) return fight->spoils.push_back(spoils);
  chest.ShowEffect(PlaceOf(tile));
  Fly(spoils);
}

// From where they lie on the ground.
void MapBattles::Fly(const GcMapDrop& spoils) {
  if (!MapManager::Instance().cameraCtrl) return;
  RewardUtils::PlayRewardAnimEffect(RewardUtils::GetRewardList(spoils.currency, spoils.item, spoils.soldier),
                                    UIUtil::GetUIRootPosition(PlaceOf({spoils.x, spoils.y})));
}

// Running fights are dropped without End: no result is shown and their spoils do not fly.
void MapBattles::Dispose() {
  fights.clear();
  for (MapArmyBattleEffect* effect : {&hit, &hitBack, &fall, &dust, &chest}) effect->Dispose();
}

}  // namespace HotFix_Project
