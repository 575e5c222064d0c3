/*
 * Finds rows of the main building by level and tells what one level adds over another. Rows enter
 * the index as they load.
 */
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

decltype(Columns::MetaBuilding::property) MetaBuilding::GainsOver(const MetaBuilding* before) const {
  auto gains = property;
  if (!before) return gains;
  // A property absent from the earlier level keeps its full value; 30 here against 20 there leaves
  // 10.
  for (auto& [id, value] : gains)
    for (const auto& [known, held] : before->property)
      if (known == id) value -= held;
  return gains;
}

}  // namespace Game::Meta
