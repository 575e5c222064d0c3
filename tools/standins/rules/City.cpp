/*
 * Raises the player's main city by a level and reckons what the player's holdings bring in. A rise
 * looks up the row of the next level, holds its demand against YieldOf, takes the gold, and only
 * then writes the new level both to the city on the map and to the changes for the player. YieldOf
 * keeps no sum but goes through the map's cities and lands at each call. NewsOf puts a city into
 * the message for those who have it in sight.
 */
#include "schema/messages/city.h"
#include "config/CityTables.h"
#include "config/MapTables.h"
#include "engine/base/Text.h"
#include "schema/messages/lands.h"
#include "schema/messages/map.h"
#include "tools/standins/rules/Rules.h"

namespace StandIns {

using namespace Game::Protocols;
using enum HotFix_Project::GameCurrencyEnum;
using PlayerData = World::PlayerData;

// The city grows when it has honour enough, and gold.
void AddCityRules(World& world) {
  world.Rule<CgMainCityLevelUp>([&world](const CgMainCityLevelUp&, PlayerData& changes) {
    MSceneCityData* home = world.Home();
    int32_t level = home->level.value_or(0) + 1;
    const auto* next = Game::Meta::MetaBuilding::GetMetaBuildingByLevel(level);
    if (!next) throw Refusal("Your city can't grow any more");
    // Honour is only compared and stays with the player; gold is what gets spent.
    if (YieldOf(world).honour < next->landPoint)
      throw Refusal(Engine::Format(world.InWords("You need {0} points of honour first."), {next->landPoint}));
    if (!next->needResource.empty())
      world.Pay(CURRENCY_DOLLAR, static_cast<int64_t>(next->needResource[0].b), changes);
    home->level = level;
    Part(changes.playerInfo).level = level;
    Part(Part(changes.buildingModule).mainBuilding).level = level;
    // The changes carry new totals, not gains: a property that stands at 10 and gains 5 is sent as
    // 15.
    const auto& known = Part(Part(world.player.propModule).propMap).datas;
    for (const auto& [id, value] :
         next->GainsOver(Game::Meta::MetaBuilding::GetMetaBuildingByLevel(level - 1)))
      Part(Part(changes.propModule).propMap).datas.Set(id, known.Get(id) + value);
    world.ForThoseWhoSee({*home->x, *home->y}, [&] { world.Push(NewsOf(*home)); });
    return GcMainCityLevelUp{};
  });
}

Yield YieldOf(const World& world) {
  Yield yield;
  auto add = [&](const auto& holding, const auto* row) {
    // Holdings of others count for nothing, and neither do those whose "metaId" has no row in the
    // table.
    if (!row || holding.playerId != world.player.id) return;
    yield.gold += row->output;
    yield.honour += row->honor;
  };
  for (const IMessage& message : world.map) {
    if (auto cities = message.As<GcCityInfo>())
      for (const auto& city : cities->cityList)
        add(*city, Game::Meta::MetaInitialCity::Get(city->metaId.value_or(0)));
    if (auto lands = message.As<GcLandInfo>())
      for (const auto& land : lands->landList)
        add(*land, Game::Meta::MetaResource::Get(land->metaId.value_or(0)));
  }
  return yield;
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
