// Cities, their buildings, levels, models and officials.
#pragma once

#include "config/PerHourOutput.h"
#include "config/Table.h"
#include "schema/tables/cities.h"

namespace Game::Meta {

// A level of the player's main building.
struct MetaBuilding : KeyedTable<MetaBuilding, Columns::MetaBuilding> {
  static const MetaBuilding* GetMetaBuildingByLevel(int32_t level);  // the last of equal ones, or none
  static const MetaBuilding* LastData() { return Last(); }           // the highest level, or none
  // What it adds to the player's properties beyond that level, or beyond none.
  decltype(Columns::MetaBuilding::property) GainsOver(const MetaBuilding* before) const;

  static void ClearIndexes();

 private:
  void Init() override;
};

struct MetaCityModel : KeyedTable<MetaCityModel, Columns::MetaCityModel> {
  static const MetaCityModel* GetFirst() { return First(); }  // or none
  static const MetaCityModel* GetLast() { return Last(); }
};

struct MetaInitialCity : KeyedTable<MetaInitialCity, Columns::MetaInitialCity> {
  const std::string& PerHourOutputFmtStr() const { return perHourOutput.Text(output); }

 private:
  PerHourOutput perHourOutput;
};

struct MetaLevel : KeyedTable<MetaLevel, Columns::MetaLevel> {};
struct MetaModel : KeyedTable<MetaModel, Columns::MetaModel> {};
struct MetaOfficial : KeyedTable<MetaOfficial, Columns::MetaOfficial> {};
struct MetaBuildModel : KeyedTable<MetaBuildModel, Columns::MetaBuildModel> {};
struct MetaTech : KeyedTable<MetaTech, Columns::MetaTech> {};

}  // namespace Game::Meta
