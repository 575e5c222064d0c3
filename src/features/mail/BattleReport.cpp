/*
 * Turns a battle's JSON into two sides, the player's and the other, with what is left of their
 * strength round by round. The constructor builds attacker and defender from the soldier records,
 * makes an NPC of the other side where no player stood there, and then assigns them to mine and
 * enemy. Fight has to come after that: it adds the losses to the powers of both sides and starts
 * the rounds from the sum. It raises powers in place, so it may run only once for a report.
 */
#include "features/mail/BattleReport.h"

#include <algorithm>
#include <map>

#include "Code/Framework/texts/Localization.h"
#include "config/HeroTables.h"
#include "config/MapTables.h"
#include "engine/base/Text.h"
#include "features/mail/MailRecords.h"
#include "features/profile/LordInfoGameData.h"
#include "map/data/GuardsFace.h"
#include "map/grid/MapUtils.h"
#include "model/GameData.h"
#include "model/StateValue.h"
#include "schema/client.h"

namespace HotFix_Project {

using namespace Client;
using Records = std::vector<std::shared_ptr<BRSolier>>;

namespace {

// The power is that of the whole record, so it isn't multiplied by the count. It is added even
// when no row follows for want of soldiers.
void Add(BattleSoldiers& soldiers, const BRSolier& record, int32_t count) {
  soldiers.count += count;
  soldiers.power += static_cast<float>(record.power);
  if (count <= 0) return;
  auto row = std::make_shared<SoldierViewModel>(record.metaId, count);
  row->power = record.power;
  auto better = [](const SoldierViewModelPtr& one) { return one->meta->id; };
  // The rows stay sorted by falling id: with 30 and 10 there, a 20 goes between them, and a second
  // 30 goes behind the first.
  soldiers.rows.insert(std::ranges::upper_bound(soldiers.rows, record.metaId, std::greater(), better), row);
}

// Null records and kinds missing from the tables are left out of the totals too. Two records of
// one kind stay two rows.
BattleSoldiers SoldiersOf(const Records& records) {
  BattleSoldiers soldiers;
  for (const auto& record : records)
    if (record && MetaSoldier::Get(record->metaId)) Add(soldiers, *record, record->count);
  return soldiers;
}

// Who fought, less who fell. Of several records of one kind the first one counts.
BattleSoldiers LeftOf(const Records& fought, const Records& fallen) {
  struct Kind {
    // Borrowed from the list of those who fought, which outlives the map.
    const BRSolier* record;
    int64_t left;
  };
  std::map<int32_t, Kind> kinds;
  for (const auto& record : fought)
    if (record && MetaSoldier::Get(record->metaId))
      kinds.try_emplace(record->metaId, Kind{record.get(), record->count});
  for (const auto& record : fallen) {
    auto kind = record ? kinds.find(record->metaId) : kinds.end();
    if (kind == kinds.end()) continue;
    // Several records of fallen add up: of 100 men, 30 and then 80 fallen leave 70 and then -10,
    // and the kind is dropped. A further record of it finds nothing and is skipped.
    kind->second.left -= record->count;
    if (kind->second.left <= 0) kinds.erase(kind);
  }
  BattleSoldiers left;
  for (const auto& [id, kind] : kinds)
    Add(left, *kind.record, Engine::SaturateToInt32(static_cast<double>(kind.left)));
  return left;
}

// Level and star are those in the report. Null when the tables don't know the hero or the report
// has none.
HeroViewModelPtr HeroOf(int32_t metaId, const std::shared_ptr<JsonBattleHero>& hero) {
  const MetaHero* meta = MetaHero::Get(metaId);
  if (!meta || !hero) return nullptr;
  auto shown = std::make_shared<HeroViewModel>(
      Game::Protocols::MHeroData{.metaId = metaId, .level = hero->level, .star = hero->star});
  // Capped before the cast, as a larger value wouldn't fit into 32 bits.
  shown->FightPower = static_cast<int32_t>(std::min<int64_t>(hero->power, INT32_MAX));
  return shown;
}

// Wolves, deserters and others without a player.
void BecomeNpc(BattleSide& side, int64_t id) {
  // Without a player, the side's id is a key into the NPC table. The face depends on the place as
  // well, so that must be set by now.
  const MetaInitialNpc* npc = MetaInitialNpc::Get(static_cast<int32_t>(id));
  side.name = LocalizationManager::GetContent(npc ? npc->name : "armyName30001");
  side.head = npc ? FaceOfGuards(*npc, side.place) : "";
  side.isWild = true;
  side.hero = nullptr;
}

// What soldiers' powers say is how strong they were in the end: those who were lost add theirs to the beginning, also
// kind by kind.
void AddLost(BattleSide& side) {
  // With 500 for those who fought, 200 gone and 100 wounded, the side began with 800. fought.power
  // stays at 500; only its rows are raised below.
  side.power = side.fought.power + side.gone.power + side.wounded.power;
  for (const BattleSoldiers* lost : {&side.gone, &side.wounded})
    for (const SoldierViewModelPtr& some : lost->rows) {
      // The first row of the kind gets it. Losses of a kind without a row count in the side's
      // total alone.
      auto kind = std::ranges::find(side.fought.rows, some->meta, [](const auto& row) { return row->meta; });
      if (kind != side.fought.rows.end()) (*kind)->power += some->power;
    }
}

Engine::Vector2Int OnMap(int32_t x, int32_t y) { return MapUtils::WorldGridPosToSceneGridPos(x, y); }

}  // namespace

float BattleRound::MyShare() const {
  // 300 against 100 gives 0.75, 300 against 0 is cut to 0.99, and two zeros give 0 instead of a
  // division by zero.
  const float all = static_cast<float>(myPower + enemyPower);
  return all > 0 ? std::min(static_cast<float>(myPower) / all, 0.99f) : 0;
}

BattleReport::BattleReport(const BattleJsonObject& json) : createTime(json.createTime) {
  const BattleJsonContent nothing;
  const BattleJsonContent& content = json.content ? *json.content : nothing;
  // Needed before the defender is built, who stands where the battle was.
  place = OnMap(content.x, content.y);

  BattleSide attacker{.name = content.attackerName,
                      .allianceAlias = content.attAllianceAlias,
                      .head = content.attackerHeadIcon,
                      .place = OnMap(content.attX, content.attY),
                      .hero = HeroOf(content.attackerHeroMetaId, content.attHero),
                      .fought = SoldiersOf(content.attSoldiers),
                      .left = LeftOf(content.attSoldiers, content.attDeadSoldiers),
                      .gone = SoldiersOf(content.attDeadSoldiers),
                      .wounded = SoldiersOf(content.attWoundSoldiers)};
  BattleSide defender{.name = content.defenderName,
                      .allianceAlias = content.defAllianceAlias,
                      .place = place,
                      .hero = HeroOf(content.defenderHeroMetaId, content.defHero),
                      .fought = SoldiersOf(content.defSoldiers),
                      .left = LeftOf(content.defSoldiers, content.defDeadSoldiers),
                      .gone = SoldiersOf(content.defDeadSoldiers),
                      .wounded = SoldiersOf(content.defWoundSoldiers)};
  // Whoever isn't the attacker is taken for the defender.
  const bool isAttacker = content.attackerId == StateValue(&Game::Protocols::MPlayerData::id);
  constexpr int32_t againstNobody = 0;
  if (json.type == againstNobody)
    BecomeNpc(isAttacker ? defender : attacker, isAttacker ? content.defenderId : content.attackerId);
  mine = std::move(isAttacker ? attacker : defender);
  enemy = std::move(isAttacker ? defender : attacker);
  mine.head = GameData::Instance().LordInfoData->Head();
  Fight(json);
  rewards = MailUtils::GenerateRewards(content.dropItems);
}

// A round's first entry only opens it; each hit of the others costs both sides.
void BattleReport::Fight(const BattleJsonObject& json) {
  for (BattleSide* side : {&mine, &enemy}) AddLost(*side);
  auto myPower = Engine::SaturateToInt64(mine.power), enemyPower = Engine::SaturateToInt64(enemy.power);
  if (!json.content) return;
  // From 1000 against 800, round 1 opens with just that. A second entry of it with hits of 300 and
  // 600 leaves 100 against 0, and round 2 opens with those.
  for (const auto& entry : json.content->roundList) {
    if (!entry) continue;
    auto round = std::ranges::find(rounds, entry->round, &BattleRound::round);
    if (round == rounds.end()) {
      rounds.push_back({entry->round, myPower, enemyPower});
      continue;
    }
    for (const auto& hit : entry->hits) {
      if (!hit) continue;
      round->myPower = std::max<int64_t>(round->myPower - hit->damage, 0);
      round->enemyPower = std::max<int64_t>(round->enemyPower - hit->damage, 0);
    }
    myPower = round->myPower;
    enemyPower = round->enemyPower;
  }
  // Sorted last, because strength is carried on in the order of the list, whatever the round
  // numbers are.
  std::ranges::stable_sort(rounds, {}, &BattleRound::round);
}

}  // namespace HotFix_Project
