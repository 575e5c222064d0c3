// The ground of the world map: what each of its 1500 by 1500 lands is. Cities stand where the table
// InitialCity puts them, and between them lie the lands of the table Resource, the better the nearer to the
// middle. Forests, mountains and lakes belong to nobody.
//
// Two bytes a land, the lower first: 4 bits for what it is, 12 for its row. Lands stand column after column.
#include "engine/base/Math.h"
#include "map/grid/Country.h"
#include "schema/TableRow.h"
#include "schema/tables/cities.h"
#include "schema/tables/map.h"
#include "tools/content/Chance.h"
#include "tools/content/Plan.h"

namespace Content {

using namespace Engine;
using Game::Meta::Columns::MetaInitialCity;
using Game::Meta::Columns::MetaResource;

namespace {

constexpr int32_t side = 1500, middle = side / 2;
enum Kind : int32_t { Wild = 0, City = 4, Land = 5 };

// Around the city of a player without a server all is his to take, and of the first level.
constexpr int32_t home = 594, homeRadius = 60;

// Where a game server lets players begin, the first lands are easy, and each few steps from there a level
// harder.
constexpr Vector2Int beginning(734, 744);
constexpr float landsToALevel = 4;

template <class Row>
std::vector<Row> ReadRows(const Source& table) {
  Bytes bytes = CompileTable(table);
  const uint8_t *at = bytes.data() + 4, *end = bytes.data() + bytes.size();
  std::vector<Row> rows;
  while (at < end) at = Schema::ReadRow(&rows.emplace_back(), Row::schema, at, end);
  return rows;
}

class Ground {
 public:
  Ground(const std::vector<MetaInitialCity>& cities, std::vector<MetaResource> rows)
      : lands(std::move(rows)) {
    std::stable_sort(lands.begin(), lands.end(), [](auto& a, auto& b) { return a.level < b.level; });
    for (int32_t x = 0; x < side && !lands.empty(); x++)
      for (int32_t z = 0; z < side; z++)
        if (size_t level = LevelOf(x, z); level > 0)
          Set(x, z, Land, lands[level - 1].id);
        else
          Set(x, z, Wild, HotFix_Project::Country::WildAt(x, z));
    for (const MetaInitialCity& city : cities)
      for (int32_t i = 0; i < 9; i++)
        Set(city.position.a + i / 3 - 1, city.position.b + i % 3 - 1, City, city.id);
  }

  Bytes bytes = Bytes(size_t{2} * side * side);

 private:
  // From 1 on; 0 where nobody can own the land.
  size_t LevelOf(int32_t x, int32_t z) const {
    if (std::max(std::abs(x - home), std::abs(z - home)) <= homeRadius) return 1;
    if (HotFix_Project::Country::WildAt(x, z) != HotFix_Project::Country::None) return 0;
    auto outwards = static_cast<float>(std::max(std::abs(x - middle), std::abs(z - middle)));
    auto highest = static_cast<float>(lands.size());
    float level =
        (1 - outwards / middle) * highest + Hills(Vector2(x, z) / 60.0f, 3) * 2 + Chance(x, z, 4) - 0.5f;
    auto steps = static_cast<float>(std::max(std::abs(x - beginning.x), std::abs(z - beginning.y)));
    level = std::min(level, steps / landsToALevel + Chance(x, z, 4));
    return static_cast<size_t>(std::clamp(level, 1.0f, highest));
  }

  void Set(int32_t x, int32_t z, Kind kind, int32_t row) {
    if (std::min(x, z) < 0 || std::max(x, z) >= side) return;
    uint8_t* land = &bytes[size_t{2} * static_cast<size_t>(x * side + z)];
    land[0] = static_cast<uint8_t>(row << 4 | kind);
    land[1] = static_cast<uint8_t>(row >> 4);
  }

  std::vector<MetaResource> lands;  // by their levels
};

}  // namespace

void PlanTerrain(Plan& plan) {
  const Source *cities = plan.Find("tables/InitialCity.tsv"), *lands = plan.Find("tables/Resource.tsv");
  if (!cities || !lands) return;
  auto make = [cities, lands](const Product&) {
    return Ground(ReadRows<MetaInitialCity>(*cities), ReadRows<MetaResource>(*lands)).bytes;
  };
  const std::string path = "Res/WorldMap/Terrain";
  plan.products.push_back({path + ".bytes", {cities, lands}, make, "text", {path}});
}

}  // namespace Content
