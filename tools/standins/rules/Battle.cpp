// An army that is told to attack marches there, fights, and comes home. Its lord reads in a letter how it
// went.
#include <cmath>

#include "config/HeroTables.h"
#include "config/MapTables.h"
#include "engine/base/Clock.h"
#include "schema/RecordJson.h"
#include "schema/client.h"
#include "schema/messages.h"
#include "tools/standins/World.h"

namespace StandIns {

using namespace Game::Protocols;
using namespace Client;
using PlayerData = World::PlayerData;

namespace {

constexpr int32_t tilesOfTheServer = 4250;  // what the map leaves out

struct Enemy {
  int64_t power = 0;
  int32_t npc = 0;  // without a player
  int64_t player = 0;
  std::string name;
};

Enemy EnemyAt(World& world, int32_t x, int32_t y) {
  for (const IMessage& message : world.map) {
    if (auto told = message.As<GcSceneEventEnterEyeshot>();
        told && told->event->x == x && told->event->y == y)
      if (const auto* npc = Game::Meta::MetaInitialNpc::Get(told->event->npcMetaId.value_or(0)))
        return {.power = npc->totalPower, .npc = npc->id};
    if (auto told = message.As<GcCityEnterEyeshot>(); told && told->city->x == x && told->city->y == y)
      return {.power = 4000 * int64_t{told->city->level.value_or(1)},
              .player = told->city->ownerId.value_or(0),
              .name = told->city->name.value_or("")};
  }
  const auto* npc = Game::Meta::MetaInitialNpc::Get(30001);  // somebody lives on every land
  return {.power = npc ? npc->totalPower : 0, .npc = 30001};
}

int32_t PowerOf(int32_t kind, int32_t count) {
  const auto* soldier = Game::Meta::MetaSoldier::Get(kind);
  return soldier ? static_cast<int32_t>(soldier->power) * count : 0;
}

// What a side loses is as much as the other one is stronger; the weaker one loses everybody.
BattleJsonObject Meet(World& world, const MArmyData& army, const Enemy& enemy, int32_t x, int32_t y) {
  auto content = Schema::New(BattleJsonContent{.attackerId = *world.player.id,
                                               .attackerName = world.player.playerInfo->name.value_or(""),
                                               .defenderName = enemy.name,
                                               .defenderId = enemy.npc ? enemy.npc : enemy.player,
                                               .defenderType = enemy.npc ? 0 : 1,
                                               .x = x + tilesOfTheServer,
                                               .y = y + tilesOfTheServer,
                                               .attackerHeroMetaId = army.heroMetaId.value_or(0)});
  int64_t power = 0;
  for (const auto& [kind, count] : army.soldiers->datas) power += PowerOf(kind, count);
  const double lost =
      std::min(1.0, static_cast<double>(enemy.power) / static_cast<double>(std::max<int64_t>(power, 1)));
  for (const auto& [kind, count] : army.soldiers->datas) {
    auto gone = static_cast<int32_t>(std::ceil(lost * lost * count));
    content->attSoldiers.push_back(
        Schema::New(BRSolier{.count = count, .metaId = kind, .power = PowerOf(kind, count - gone)}));
    content->attDeadSoldiers.push_back(
        Schema::New(BRSolier{.count = gone, .metaId = kind, .power = PowerOf(kind, gone)}));
  }
  constexpr int32_t defenders = 101;
  const auto count = static_cast<int32_t>(enemy.power / PowerOf(defenders, 1));
  const int32_t gone =
      lost < 1 ? count : static_cast<int32_t>(count * power / std::max<int64_t>(enemy.power, 1));
  content->defSoldiers.push_back(
      Schema::New(BRSolier{.count = count, .metaId = defenders, .power = PowerOf(defenders, count - gone)}));
  content->defDeadSoldiers.push_back(
      Schema::New(BRSolier{.count = gone, .metaId = defenders, .power = PowerOf(defenders, gone)}));
  return {.createTime = Engine::Time().UtcMilliseconds(), .type = enemy.npc ? 0 : 1, .content = content};
}

}  // namespace

bool Fight(World& world, const MArmyData& army, int32_t x, int32_t y) {
  const BattleJsonObject battle = Meet(world, army, EnemyAt(world, x, y), x, y);
  const bool hasWon = battle.content->defSoldiers[0]->count == battle.content->defDeadSoldiers[0]->count;
  const std::string report = "battle" + std::to_string(world.battles.size() + 1);
  world.battles[report] = Schema::ToJson(battle).Write();

  world.Tell([&](PlayerData& changes) {
    auto left = Schema::New(MArmyData{.id = army.id});
    for (const auto& gone : battle.content->attDeadSoldiers)
      Part(left->soldiers).datas.Set(gone->metaId, army.soldiers->datas.Get(gone->metaId) - gone->count);
    Part(Part(changes.armyModule).armyMap).datas.Set(*army.id, left);
  });
  world.Push(GcBattleStroke{.armyId = *army.id, .win = hasWon, .x = x, .y = y});
  SendLetter(world, {.type = 3,
                     .subType = hasWon ? 301 : 303,
                     .body = R"({"body":{"battleReport":")" + report + R"("}})",
                     .metaId = 3001});
  return hasWon;
}

void AddBattleRules(World& world) {
  world.Rule<CgBattleReport>([&world](const CgBattleReport& request, PlayerData&) {
    auto report = world.battles.find(request.reportId);
    if (report == world.battles.end()) throw Refusal("Nobody remembers that battle");
    return GcBattleReport{.report = report->second};
  });
}

}  // namespace StandIns
