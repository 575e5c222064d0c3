#include "schema/messages/city.h"
#include "config/CityTables.h"
#include "schema/messages/map.h"
#include "tools/standins/rules/Rules.h"

namespace StandIns {

using namespace Game::Protocols;
using enum HotFix_Project::GameCurrencyEnum;
using PlayerData = World::PlayerData;

// The city grows when it has honour enough, and gold.
void AddCityRules(World& world) {
  world.Rule<CgMainCityLevelUp>([&world](const CgMainCityLevelUp&, PlayerData& changes) {
    MSceneCityData* home = world.Find(&GcCityEnterEyeshot::city, "home");
    int32_t level = home->level.value_or(0) + 1;
    const auto* next = Game::Meta::MetaBuilding::GetMetaBuildingByLevel(level);
    if (!next) throw Refusal("Your city can't grow any more");
    if (!next->needResource.empty())
      world.Pay(CURRENCY_DOLLAR, static_cast<int64_t>(next->needResource[0].b), changes);
    home->level = level;
    Part(changes.playerInfo).level = level;
    Part(Part(changes.buildingModule).mainBuilding).level = level;
    const auto& known = Part(Part(world.player.propModule).propMap).datas;
    for (const auto& [id, value] :
         next->GainsOver(Game::Meta::MetaBuilding::GetMetaBuildingByLevel(level - 1)))
      Part(Part(changes.propModule).propMap).datas.Set(id, known.Get(id) + value);
    world.Push(NewsOf(*home));
    return GcMainCityLevelUp{};
  });
}

GcSceneCityUpdate NewsOf(const MSceneCityData& city) {
  return {.cityId = city.id.value_or(""),
          .name = city.name.value_or(""),
          .ownerType = city.ownerType.value_or(0),
          .ownerId = city.ownerId.value_or(0),
          .level = city.level.value_or(1),
          .country = city.country.value_or(""),
          .headIcon = city.headIcon.value_or(""),
          .allianceId = city.allianceId.value_or(""),
          .subCity = city.subCity.value_or(false),
          .inAuction = city.inAuction.value_or(false)};
}

}  // namespace StandIns
