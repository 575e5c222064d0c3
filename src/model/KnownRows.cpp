/*
 * Removes rows with ids missing from the config tables from incoming player data, before it is
 * merged or becomes the state. Heroes and items are judged by metaId, officials and wounded
 * soldiers by their map key.
 */
#include "model/KnownRows.h"

#include "config/CityTables.h"
#include "config/HeroTables.h"
#include "config/ItemTables.h"
#include "schema/records.h"

namespace HotFix_Project {

namespace {

// By its kind a row is known, or by being there already: changes don't say the kind again.
template <class Table, class Map>
void Sift(const std::shared_ptr<Map>& map, const std::shared_ptr<Map>& held) {
  // With an empty table every row would look unknown, so nothing is removed then.
  if (!map || Table::Count() == 0) return;
  for (const auto& [key, row] : map->datas) {
    // A change of hero 7 that tells only another field has no metaId, so it stays only if hero 7
    // is held. Otherwise the merge would add a hero without its kind.
    const bool isKnown =
        row && row->metaId ? Table::Get(*row->metaId) != nullptr : held && held->datas.Contains(key);
    if (!isKnown) map->datas.Remove(key);
  }
}
template <class Table, class Map>
void SiftByKey(const std::shared_ptr<Map>& map) {
  if (!map || Table::Count() == 0) return;
  for (const auto& [key, row] : map->datas)
    if (!Table::Get(key)) map->datas.Remove(key);
}

}  // namespace

void LeaveOutUnknownRows(Game::Protocols::MPlayerData& data, const Game::Protocols::MPlayerData* held) {
  const auto heroes = held && held->heroModule ? held->heroModule->heroMap : nullptr;
  const auto bags = held && held->bagModule ? held->bagModule->bags : nullptr;
  if (data.heroModule) Sift<MetaHero>(data.heroModule->heroMap, heroes);
  if (data.officialModule) SiftByKey<MetaOfficial>(data.officialModule->officialMap);
  if (data.soldierModule) SiftByKey<MetaSoldier>(data.soldierModule->woundedSoldierMap);
  if (data.bagModule && data.bagModule->bags)
    for (const auto& [type, bag] : data.bagModule->bags->datas) {
      // Items are compared with those of the same bag in the state; for a new bag, items without
      // metaId go.
      const auto before = bags ? bags->datas.Get(type) : nullptr;
      if (bag) Sift<MetaItem>(bag->items, before ? before->items : nullptr);
    }
}

}  // namespace HotFix_Project
