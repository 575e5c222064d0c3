#include "model/KnownRows.h"

#include "config/CityTables.h"
#include "config/HeroTables.h"
#include "config/ItemTables.h"
#include "schema/records.h"

namespace HotFix_Project {

namespace {

// By a row's number in the table, or none where changes don't say it again.
template <class Table, class Map, class NumberOf>
void Sift(const std::shared_ptr<Map>& map, NumberOf numberOf) {
  if (!map || Table::Count() == 0) return;
  for (const auto& [key, row] : map->datas)
    if (std::optional<int32_t> number = numberOf(key, row); number && !Table::Get(*number))
      map->datas.Remove(key);
}

constexpr auto byKey = [](int32_t key, const auto&) { return std::optional(key); };
constexpr auto byMetaId = [](const auto&, const auto& row) { return row ? row->metaId : std::nullopt; };

}  // namespace

void LeaveOutUnknownRows(Game::Protocols::MPlayerData& data) {
  if (data.heroModule) Sift<MetaHero>(data.heroModule->heroMap, byMetaId);
  if (data.officialModule) Sift<MetaOfficial>(data.officialModule->officialMap, byKey);
  if (data.soldierModule) Sift<MetaSoldier>(data.soldierModule->woundedSoldierMap, byKey);
  if (data.bagModule && data.bagModule->bags)
    for (const auto& [type, bag] : data.bagModule->bags->datas)
      if (bag) Sift<MetaItem>(bag->items, byMetaId);
}

}  // namespace HotFix_Project
