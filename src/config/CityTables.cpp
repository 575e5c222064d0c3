#include "config/CityTables.h"

#include "config/Index.h"

namespace Game::Meta {

namespace {
constinit RowIndex<int32_t, MetaBuilding> buildingsByLevel;
}  // namespace

void MetaBuilding::Init() { (*buildingsByLevel)[level] = this; }
void MetaBuilding::ClearIndexes() { buildingsByLevel->clear(); }

const MetaBuilding* MetaBuilding::GetMetaBuildingByLevel(int32_t level) {
  return Find(buildingsByLevel, level);
}

}  // namespace Game::Meta
