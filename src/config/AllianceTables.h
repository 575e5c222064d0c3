// What alliances cost, may do and own.
#pragma once

#include "config/Table.h"
#include "schema/tables/alliance.h"

namespace Game::Meta {

// Ties each set of alliance columns to its kind of table: the settings are a single row, while
// ranks, auctions, boxes and initial alliances are rows found by key.
struct MetaAllianceSetting : SingleRowTable<MetaAllianceSetting, Columns::MetaAllianceSetting> {};
struct MetaAllianceRank : KeyedTable<MetaAllianceRank, Columns::MetaAllianceRank> {};
struct MetaAllianceAuction : KeyedTable<MetaAllianceAuction, Columns::MetaAllianceAuction> {};
struct MetaAllianceBox : KeyedTable<MetaAllianceBox, Columns::MetaAllianceBox> {};
struct MetaInitialAlliance : KeyedTable<MetaInitialAlliance, Columns::MetaInitialAlliance> {};

}  // namespace Game::Meta
