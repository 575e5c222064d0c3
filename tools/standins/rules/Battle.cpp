// An army that is told to attack marches there, fights, and comes home. Its lord reads in a letter how it
// went.
#include <cmath>
#include <limits>

#include "config/CityTables.h"
#include "config/HeroTables.h"
#include "config/ItemTables.h"
#include "config/MapTables.h"
#include "engine/base/Clock.h"
#include "engine/base/Text.h"
#include "features/armies/SoldierGameData.h"
#include "features/heroes/HeroGameData.h"
#include "schema/RecordJson.h"
#include "schema/client.h"
#include "schema/messages/battle.h"
#include "schema/messages/map.h"
#include "tools/standins/rules/Rules.h"

namespace StandIns {

using namespace Game::Protocols;
using namespace Client;
using Game::Meta::MetaNodeEvent;
using PlayerData = World::PlayerData;

namespace {

// Meet tells the two sorts of enemy apart by npc: zero means a player's city, and then player is
// what the report gives as defenderId.
struct Enemy {
  int64_t power = 0;
  int32_t npc = 0;     // without a player
  int32_t spoils = 0;  // of these
  int64_t player = 0;
  std::string name, alliance;
};

// An unknown id still gives an enemy, with no power and no spoils. Fight counts it as beaten,
// since 0 of its 0 defenders are dead.
Enemy Guards(int32_t id) {
  const auto* npc = Game::Meta::MetaInitialNpc::Get(id);
  if (!npc) return {.npc = id};
  return {.power = npc->totalPower,
          .npc = id,
          .spoils = npc->npcReward.empty() ? 0 : npc->npcReward[0],
          .name = "@" + npc->name + "@"};
}

// The first message in world.map that fits the tile decides, be it an event with an npc or a city.
// Events without an npc are passed over, and the ground's own guards are the last resort.
Enemy EnemyAt(World& world, int32_t x, int32_t y) {
  for (const IMessage& message : world.map) {
    if (auto told = message.As<GcSceneEventEnterEyeshot>();
        told && told->event->x == x && told->event->y == y && told->event->npcMetaId) {
      Enemy enemy = Guards(*told->event->npcMetaId);
      const auto* kind = MetaNodeEvent::Get(told->event->metaId.value_or(0));
      if (kind) enemy.name = "@" + kind->title + "@";  // as the map calls them
      // For a drop event the spoils come from the event itself and replace the npc's reward; an
      // unreadable param1 means none.
      if (kind && kind->EventType() == MetaNodeEvent::EventTypeEnum::Event_Drop)
        enemy.spoils = Engine::ParseInt32(kind->param1).value_or(0);
      return enemy;
    }
    if (auto told = message.As<GcCityEnterEyeshot>(); told && told->city->x == x && told->city->y == y) {
      const auto* own = Game::Meta::MetaInitialCity::Get(told->city->metaId.value_or(0));
      // A city without an owner is held by the npc of its table row. If that row is missing, it is
      // treated below like a lord's city, with its power reckoned from its level.
      if (told->city->ownerType.value_or(0) == 0 && own) return Guards(own->npc);
      // A city of level 5 has 33000; one without a level counts as level 1.
      Enemy lord{.power = 6600 * int64_t{told->city->level.value_or(1)},  // as scouts tell
                 .player = told->city->ownerId.value_or(0),
                 .name = told->city->name.value_or(""),
                 .alliance = told->city->allianceAliasName.value_or("")};
      // The name on the map gives way to the one the player bears now, which is read while
      // world.player stands for that lord.
      if (world.IsPlayed(lord.player))
        world.As(lord.player, [&] { lord.name = world.player.playerInfo->name.value_or(""); });
      return lord;
    }
  }
  const auto* ground = world.GroundAt(x, y);  // somebody lives on every land
  return Guards(ground ? ground->npcId : 30001);
}

// As much as a report has room for.
int32_t PowerOf(int32_t kind, int32_t count) {
  const int64_t power = HotFix_Project::SoldierGameData::PowerOf(kind, count);
  return static_cast<int32_t>(std::min<int64_t>(power, std::numeric_limits<int32_t>::max()));
}

// Of one soldier, as the client counts before the march. Each of his figures grows by what helps it: the player's
// studies, and what the army's hero knows and is good at.
double StrengthOf(World& world, const MArmyData& army, int32_t kind) {
  const auto* soldier = Game::Meta::MetaSoldier::Get(kind);
  if (!soldier) return 0;
  const auto& heroes = world.player.heroModule;
  const auto* hero =
      heroes && heroes->heroMap ? heroes->heroMap->datas.Find(army.heroId.value_or("")) : nullptr;
  auto worth = [](const auto& properties, int32_t id) {
    return properties && properties->propMap ? double{properties->propMap->datas.Get(id)} : 0;
  };
  auto help = [&](int32_t study, int32_t skill, int32_t talent) {
    // Talents are kept in ten-thousandths, while skills and studies are fractions already. A study
    // of 0.1, a skill of 0.2 and a talent of 500 make 1 + 0.1 + 0.2 + 0.05 = 1.35. If the army's
    // hero isn't found, the studies alone count.
    const double ofHero =
        hero && *hero ? worth((*hero)->propData, skill) + worth((*hero)->propData, talent) / 10000 : 0;
    return 1 + worth(world.player.propModule, study) + ofHero;
  };
  const double attack = help(10060, 30100, 20002), defence = help(10061, 30101, 20001),
               speed = help(10062, 30102, 20003), health = help(10063, 30103, 20004);
  return attack * soldier->atk + defence * soldier->def + speed * soldier->spd + health * soldier->hp;
}

// What a side loses is as much as the other one is stronger; the weaker one loses everybody.
BattleJsonObject Meet(World& world, const MArmyData& army, const Enemy& enemy, int32_t x, int32_t y) {
  // The report's coordinates are shifted by tilesOfTheServer, unlike the x and y that EnemyAt and
  // GcBattleStroke work with. The player's id and playerInfo must be set by now, as they are read
  // unchecked.
  auto content = Schema::New(BattleJsonContent{.defAllianceAlias = enemy.alliance,
                                               .attackerHeadIcon = world.player.playerInfo->head.value_or(""),
                                               .attackerId = *world.player.id,
                                               .attackerName = world.player.playerInfo->name.value_or(""),
                                               .defenderName = enemy.name,
                                               .defenderId = enemy.npc ? enemy.npc : enemy.player,
                                               .defenderType = enemy.npc ? 0 : 1,
                                               .x = x + tilesOfTheServer,
                                               .y = y + tilesOfTheServer,
                                               .attackerHeroMetaId = army.heroMetaId.value_or(0)});
  if (const MSceneCityData* home = world.Home()) {
    content->attX = home->x.value_or(0) + tilesOfTheServer;
    content->attY = home->y.value_or(0) + tilesOfTheServer;
    content->attAllianceAlias = home->allianceAliasName.value_or("");
  }
  const auto& heroes = world.player.heroModule;
  const auto* hero =
      heroes && heroes->heroMap ? heroes->heroMap->datas.Find(army.heroId.value_or("")) : nullptr;
  if (hero && *hero) {
    const HotFix_Project::HeroViewModel shown(**hero);
    content->attHero = Schema::New(JsonBattleHero{
        .level = shown.Level, .power = HotFix_Project::HeroGameData::GetAtk(shown), .star = shown.Star});
  }
  const int64_t power = ArmyPower(world, army);
  // The share of strength the enemy can match, held to 1 at most. The divisor is at least 1, so an
  // army without power doesn't divide by zero.
  const double lost =
      std::min(1.0, static_cast<double>(enemy.power) / static_cast<double>(std::max<int64_t>(power, 1)));
  for (const auto& [kind, count] : army.soldiers->datas) {
    // Squaring makes easy victories cheap. Against half its power an army loses a quarter: of 101
    // men, 25.25 is rounded up to 26. Rounding up also means that an enemy with some power costs
    // at least one man of every kind that marched.
    const auto hurt = static_cast<int32_t>(std::ceil(lost * lost * count));
    const double each = StrengthOf(world, army, kind);
    auto some = [&, kind = kind](int32_t men) {
      return Schema::New(
          BRSolier{.count = men, .metaId = kind, .power = Engine::SaturateToInt32(each * men)});
    };
    content->attSoldiers.push_back(some(count));
    // The entry keeps the number that set out, but its power is that of the men still standing.
    content->attSoldiers.back()->power = Engine::SaturateToInt32(each * (count - hurt));
    // Half of those hurt die and the other half are wounded, with the odd man among the dead: 27
    // hurt are 14 dead and 13 wounded. A single man hurt is dead, so no empty entry is written for
    // the wounded.
    content->attDeadSoldiers.push_back(some(hurt - hurt / 2));
    if (hurt > 1) content->attWoundSoldiers.push_back(some(hurt / 2));
  }
  constexpr int32_t defenders = 101;
  const auto count = static_cast<int32_t>(enemy.power / PowerOf(defenders, 1));
  // A weaker enemy loses everybody, a stronger one its share: 40 defenders of power 4000 against
  // an army of 3000 lose 30. At equal power both sides lose everybody, and Fight takes that as won
  // because no defender is left.
  const int32_t gone =
      lost < 1 ? count : static_cast<int32_t>(count * power / std::max<int64_t>(enemy.power, 1));
  content->defSoldiers.push_back(
      Schema::New(BRSolier{.count = count, .metaId = defenders, .power = PowerOf(defenders, count - gone)}));
  content->defDeadSoldiers.push_back(
      Schema::New(BRSolier{.count = gone, .metaId = defenders, .power = PowerOf(defenders, gone)}));
  return {.createTime = Engine::Time().UtcMilliseconds(), .type = enemy.npc ? 0 : 1, .content = content};
}

}  // namespace

// The fractions of all kinds are summed before the result is cut to a whole number. Meet weighs
// this same figure against the enemy's power. The army must have its soldiers set.
int64_t ArmyPower(World& world, const MArmyData& army) {
  double strength = 0;
  for (const auto& [kind, count] : army.soldiers->datas) strength += count * StrengthOf(world, army, kind);
  return static_cast<int64_t>(strength);
}

void TakeSpoils(World& world, int32_t rewardId, int32_t x, int32_t y) {
  const auto things = World::ThingsIn(rewardId);
  if (things.empty()) return;
  // They fly to the purse before it counts them.
  GcMapDrop shown{.x = x, .y = y};
  // Just resources and items are shown flying; things of other types are left out of the message
  // but are still rewarded below.
  for (const MRewardData& thing : things) {
    if (thing.type == static_cast<int32_t>(HotFix_Project::RewardTypeEnum::REWARD_RESOURCE))
      shown.currency.Set(*thing.code, *thing.amount);
    if (thing.type == static_cast<int32_t>(HotFix_Project::RewardTypeEnum::REWARD_ITEM))
      shown.item.Set(*thing.code, *thing.amount);
  }
  world.Push(shown);
  world.Tell([&](PlayerData& changes) {
    for (const MRewardData& thing : things) world.Reward(thing, changes);
  });
}

// The outcome is settled from the state before the battle, then saved as a report, and only
// afterwards are the losses told and the letters sent. Spoils are not paid out here: the result
// carries their reward id, the kind of id TakeSpoils accepts.
Battle Fight(World& world, const MArmyData& army, int32_t x, int32_t y) {
  const Enemy enemy = EnemyAt(world, x, y);
  const BattleJsonObject battle = Meet(world, army, enemy, x, y);
  const bool hasWon = battle.content->defSoldiers[0]->count == battle.content->defDeadSoldiers[0]->count;
  const int32_t spoils = hasWon ? enemy.spoils : 0;
  // The drops have to be in place before the report is turned into text below, as later changes to
  // battle would not reach the saved copy.
  for (const MRewardData& thing : World::ThingsIn(spoils))
    battle.content->dropItems.push_back(
        Schema::New(BattleDropItems{.count = *thing.amount, .itemId = *thing.code, .type = *thing.type}));
  // Numbered by how many reports there are, beginning with battle1. The ids stay unique as long as
  // no report is removed from world.battles.
  const std::string report = "battle" + std::to_string(world.battles.size() + 1);
  world.battles[report] = Schema::ToJson(battle).Write();

  world.Tell([&](PlayerData& changes) {
    auto left = Schema::New(MArmyData{.id = army.id});
    // Starts from everybody who marched and takes off both the dead and the wounded: 101 men with
    // 13 of each leave 75. A kind that lost everybody stays in the map with 0.
    Part(left->soldiers).datas = army.soldiers->datas;
    for (const auto* gone : {&battle.content->attDeadSoldiers, &battle.content->attWoundSoldiers})
      for (const auto& men : *gone) left->soldiers->datas[men->metaId] -= men->count;
    Part(Part(changes.armyModule).armyMap).datas.Set(*army.id, left);
    // The wounded are carried home.
    auto& beds = Part(Part(changes.soldierModule).woundedSoldierMap).datas;
    for (const auto& wounded : battle.content->attWoundSoldiers) {
      const auto& module = world.player.soldierModule;
      const auto before = module && module->woundedSoldierMap
                              ? module->woundedSoldierMap->datas.Get(wounded->metaId)
                              : nullptr;
      // The beds are told as new totals, so those already lying there are added in: 20 before and
      // 13 now make 33. Summing as double lets the result be capped at the 32-bit limit instead of
      // overflowing.
      const double all = static_cast<double>(before ? before->count.value_or(0) : 0) + wounded->count;
      beds.Set(wounded->metaId, Schema::New(MSoldierData{.soldierId = wounded->metaId,
                                                         .count = Engine::SaturateToInt32(all)}));
    }
  });
  world.ForThoseWhoSee(
      {x, y}, [&] { world.Push(GcBattleStroke{.armyId = *army.id, .win = hasWon, .x = x, .y = y}); });
  const auto tell = [&](bool ofVictory) {
    // The body is put together by hand without escaping, which works because a report id is made
    // of letters and digits alone.
    SendLetter(world, {.type = 3,
                       .subType = ofVictory ? 301 : 303,
                       .body = R"({"body":{"battleReport":")" + report + R"("}})",
                       .metaId = 3001});
  };
  tell(hasWon);
  // A defender who is played gets a letter about the same report with the outcome turned round. It
  // is sent while world.player stands for the defender.
  if (world.IsPlayed(enemy.player)) world.As(enemy.player, [&] { tell(!hasWon); });
  return {.isWon = hasWon, .spoils = spoils};
}

void AddBattleRules(World& world) {
  // Hands out the text as Fight saved it, so names and numbers remain those of the day of the
  // battle.
  world.Rule<CgBattleReport>([&world](const CgBattleReport& request, PlayerData&) {
    auto report = world.battles.find(request.reportId);
    if (report == world.battles.end()) throw Refusal("Nobody remembers that battle");
    return GcBattleReport{.report = report->second};
  });
}

}  // namespace StandIns
