// What the stand-in game server does when it is asked, a screen's requests beside each other.
#include "config/CityTables.h"
#include "config/ItemTables.h"
#include "engine/base/Clock.h"
#include "schema/messages.h"
#include "tools/standins/World.h"

namespace StandIns {

using namespace Game::Protocols;
using enum HotFix_Project::GameCurrencyEnum;
using PlayerData = World::PlayerData;

namespace {

// Registers the rules for login, entering the map, the clock and the growth of the city. A rule
// gets the request and a record of changes to the player, and returns the answer; what the client
// must hear besides goes out through Push. AddWorldRules puts both groups on one World, which most
// of the rules hold by reference, so the World has to outlive them.
void AddSession(World& world) {
  // Built on an empty shared_ptr, this pointer owns nothing: when a message is dropped, the player
  // stays, who is a member of the world.
  auto player = [&world] { return std::shared_ptr<PlayerData>(std::shared_ptr<void>(), &world.player); };
  world.Rule<CgLogin>([player](const CgLogin&, PlayerData&) { return GcLogin{.playerData = player()}; });
  world.Rule<CgEnterMap>([&world, player](const CgEnterMap& request, PlayerData&) {
    world.Push(NotifyDiff{.playerDiffData = player()});  // for who comes without a login
    for (const IMessage& message : world.map) world.Push(message);
    world.Push(GcEyeshotInited{});
    return GcEnterMap{.x = request.x, .y = request.y};
  });
  world.Rule<CgSynchronizeTime>([](const CgSynchronizeTime& request, PlayerData&) {
    return GcSynchronizeTime{.clientTime = request.clientTime,
                             .serverTime = Engine::Time().UtcMilliseconds()};
  });
}

// The city grows when it has honour enough, and gold.
void AddCity(World& world) {
  world.Rule<CgMainCityLevelUp>([&world](const CgMainCityLevelUp&, PlayerData& changes) {
    MSceneCityData* home = world.Find(&GcCityEnterEyeshot::city, "home");
    // A city without a level counts as 0, so its first growth looks up the row of level 1.
    int32_t level = home->level.value_or(0) + 1;
    const auto* next = Game::Meta::MetaBuilding::GetMetaBuildingByLevel(level);
    if (!next) throw Refusal("Your city can't grow any more");
    // Paid before a level is written, so that the city stays as it was if Pay throws. A row that
    // needs nothing is free.
    if (!next->needResource.empty())
      world.Pay(CURRENCY_DOLLAR, static_cast<int64_t>(next->needResource[0].b), changes);
    // The level stands in three places, the city on the map, the player's info and his main
    // building, and they have to agree.
    home->level = level;
    Part(changes.playerInfo).level = level;
    Part(Part(changes.buildingModule).mainBuilding).level = level;
    world.Push(GcSceneCityUpdate{.cityId = *home->id,
                                 .name = *home->name,
                                 .ownerType = *home->ownerType,
                                 .ownerId = *home->ownerId,
                                 .level = level,
                                 .country = home->country.value_or(""),
                                 .headIcon = home->headIcon.value_or(""),
                                 .allianceId = home->allianceId.value_or("")});
    return GcMainCityLevelUp{};
  });
}

}  // namespace

void AddWorldRules(World& world) {
  AddSession(world);
  AddCity(world);
}

}  // namespace StandIns
