// Scouts, what is met on the map, and the map from far away.
#include <cstdlib>
#include <set>

#include "config/CityTables.h"
#include "config/ItemTables.h"
#include "config/MapTables.h"
#include "config/SettingTables.h"
#include "engine/base/Clock.h"
#include "engine/base/Text.h"
#include "map/grid/Country.h"
#include "schema/messages/battle.h"
#include "schema/messages/map.h"
#include "tools/standins/rules/Rules.h"

namespace StandIns {

using namespace Game::Protocols;
using enum HotFix_Project::GameCurrencyEnum;
using PlayerData = World::PlayerData;

namespace {

// Scouts find out all there is to know of a city, and are paid by its level.
void AddScouts(World& world) {
  world.Rule<CgRecon>([&world](const CgRecon& request, PlayerData& changes) {
    // A city must stand on the very tile that was asked for. Nothing is paid until one is found,
    // so a look at empty ground is free.
    for (const IMessage& message : world.map) {
      auto told = message.As<GcCityEnterEyeshot>();
      if (!told || told->city->x != request.x || told->city->y != request.y) continue;
      const MSceneCityData& city = *told->city;
      int32_t level = city.level.value_or(1);
      world.Pay(CURRENCY_DOLLAR, level * Game::Meta::MetaSetting::Inst()->scoutCost, changes);
      // The report follows from the level alone, apart from the two figures for the city's
      // defence, which are the same for all: level 3 shows 12600 for infantry and, below, 9300 in
      // gold.
      auto found = Schema::New(MReconData{.targetId = city.id,
                                          .targetType = request.targetType,
                                          .x = request.x,
                                          .y = request.y,
                                          .time = Engine::Time().UtcMilliseconds(),
                                          .infantryPower = 4200 * level,
                                          .cavalryPower = 900 * level,
                                          .archerPower = 1500 * level,
                                          .defenceHeroPower = 700 * level,
                                          .maxCityDefence = 2000,
                                          .curCityDefence = 1340});
      Part(found->currency).datas.Set(static_cast<int32_t>(CURRENCY_DOLLAR), 3100 * level);
      // Reports are kept by city, so a new one takes the place of the last.
      Part(Part(changes.reconModule).history).datas.Set(*city.id, found);
      return GcRecon{.x = request.x, .y = request.y, .targetType = request.targetType, .targetId = *city.id};
    }
    throw Refusal("Nobody lives there");
  });
}

// What the world's file has no words for: the cities of nobody, and the realms of the alliances, a city in
// each block of lands.
class Settlers {
 public:
  static constexpr int64_t firstSettler = 1'000'000;  // all others have smaller numbers
  // Ids of capitals begin with this, and Cities tells them from other towns by it; change both
  // together.
  static constexpr const char* capital = "capital of ";
  static constexpr int32_t block = 10;

  // The order matters. Names in use are gathered before new towns get theirs, the cities of the
  // tables come before the realms because Found leaves a taken tile alone, and the ground is given
  // when all cities stand.
  explicit Settlers(World& world) : world(world) {
    for (const IMessage& message : world.map)
      if (auto told = message.As<GcCityEnterEyeshot>()) names.insert(told->city->name.value_or(""));
    for (const auto& city : Game::Meta::MetaInitialCity::GetAll())
      Found({.id = city.name,
             .name = city.name,
             .ownerType = 0,
             .ownerId = 0,
             .level = city.level,
             .x = city.position.a,
             .y = city.position.b,
             .metaId = city.id});
    for (const Engine::Json& realm : world.beginning["realms"].Items()) Settle(realm);
    GiveGround();
  }

 private:
  void Settle(const Engine::Json& realm) {
    const std::string alliance = realm["allianceId"].AsText();
    const int32_t radius = realm["radius"].AsInt();
    std::string alias;
    for (const Engine::Json& known : world.beginning["alliances"].Items())
      if (known["id"].AsText() == alliance) alias = known["simpleInfo"]["aliasName"].AsText();
    for (int32_t x = -radius; x <= radius; x++)
      for (int32_t y = -radius; y <= radius; y++) {
        // This cuts the square down to a diamond: a radius of 2 leaves 13 of the 25 places.
        if (std::abs(x) + std::abs(y) > radius) continue;
        // Places lie a block apart: around a middle at 100,200 the step 1,-1 leads to 110,190.
        const Engine::Vector2Int tile(Engine::SaturateToInt32(realm["x"].AsDouble() + block * x),
                                      Engine::SaturateToInt32(realm["y"].AsDouble() + block * y));
        const bool isMiddle = x == 0 && y == 0;
        const std::string id =
            isMiddle ? capital + alliance : Engine::Format("{0} {1},{2}", {alliance, tile.x, tile.y});
        // The owner's number comes from the tile, so it is the same whenever the world is built:
        // 110,190 gives 1165190. It stays distinct as long as y is from 0 to 1499.
        const int64_t owner = firstSettler + int64_t{1500} * tile.x + tile.y;
        // Each roll has a seed of its own, 1 for the level and 2 for the picture. NameAt begins at
        // 3, so a town's name doesn't hang on its level.
        Found({.id = id,
               .name = NameAt(tile),
               .ownerType = 1,
               .ownerId = owner,
               .level = isMiddle ? 15 : 1 + Roll(tile, 1, 12),
               .x = tile.x,
               .y = tile.y,
               .headIcon = "head_img_" + Engine::ToText(1 + Roll(tile, 2, 8)),
               .allianceId = alliance,
               .metaId = 1,
               .allianceAliasName = alias});
      }
  }
  // Not where another one stands.
  void Found(const MSceneCityData& city) {
    // Whoever was on the map first keeps the tile, so cities from the world's file win over those
    // made here.
    for (const IMessage& message : world.map)
      if (auto told = message.As<GcCityEnterEyeshot>();
          told && told->city->x == city.x && told->city->y == city.y)
        return;
    world.map.push_back(GcCityEnterEyeshot{.city = Schema::New(city)});
  }
  // All that lies within a city's wall is its own.
  void GiveGround() {
    // Tiles that already have a land. Where two cities lie close together, the one that comes
    // first on the map gets the tiles between them.
    std::set<std::pair<int32_t, int32_t>> given;
    // The cities are gathered first because the loop below adds lands to the map, which mustn't
    // grow while it is being walked through.
    std::vector<std::shared_ptr<MSceneCityData>> cities;
    for (const IMessage& message : world.map) {
      if (auto told = message.As<GcLandEnterEyeshot>()) given.emplace(*told->land->x, *told->land->y);
      if (auto told = message.As<GcCityEnterEyeshot>()) cities.push_back(told->city);
    }
    // A city gets its own tile and the eight around it, less those that are already given.
    for (const auto& city : cities)
      for (int32_t x = *city->x - 1; x <= *city->x + 1; x++)
        for (int32_t y = *city->y - 1; y <= *city->y + 1; y++)
          if (given.emplace(x, y).second)
            world.map.push_back(GcLandEnterEyeshot{
                .land = Schema::New(MSceneLandData{.id = Engine::Format("{0}: {1},{2}", {*city->id, x, y}),
                                                   .ownerId = city->ownerId,
                                                   .cityId = city->id,
                                                   .type = 1,
                                                   .x = x,
                                                   .y = y,
                                                   .allianceId = city->allianceId})});
  }

  // The fraction is cut off, so a chance of 0.5 with a count of 12 gives 6, and chances from 0 to
  // just below 1 give 0 to 11.
  static int32_t Roll(Engine::Vector2Int tile, uint32_t seed, int32_t count) {
    return static_cast<int32_t>(HotFix_Project::Country::Chance(tile.x, tile.y, seed) *
                                static_cast<float>(count));
  }
  std::string NameAt(Engine::Vector2Int tile) {
    constexpr const char* begins[] = {"Ash",  "Black", "Cold",  "Elm", "Fair", "Grey",  "High",  "Kings",
                                      "Mill", "Oak",   "Raven", "Red", "Salt", "Stone", "Thorn", "Wolf"};
    constexpr const char* ends[] = {"bridge", "field", "ford",  "gate", "haven", "holt",
                                    "mere",   "moor",  "stead", "well", "wick",  "worth"};
    constexpr uint32_t enough = 50;  // tries for a name that no other town has
    // Each try uses two seeds, one for the beginning and one for the end, hence the step of 2.
    // Seeds run 3, 5 and so on to 51; after these 25 tries the last name is taken even if another
    // town has it, so the loop ends.
    for (uint32_t seed = 3;; seed += 2) {
      const std::string name = std::string(begins[Roll(tile, seed, std::size(begins))]) +
                               ends[Roll(tile, seed + 1, std::size(ends))];
      if (names.insert(name).second || seed > enough) return name;
    }
  }

  World& world;
  std::set<std::string> names;
};

// The whole world from far away.
GcSendScalingCityList Cities(const World& world) {
  GcSendScalingCityList list;
  for (const IMessage& message : world.map)
    if (auto told = message.As<GcCityEnterEyeshot>()) {
      const MSceneCityData& city = *told->city;
      const int32_t x = city.x.value_or(0), y = city.y.value_or(0);
      // Small are the towns of the realms except their capitals, told by the owner's number and by
      // the id.
      const bool isSmall =
          city.ownerId.value_or(0) >= Settlers::firstSettler && !city.id->starts_with(Settlers::capital);
      // One town in three is drawn larger, in slanting rows: at 110,190 the sum is 490, which
      // gives 49 and a rest of 1, so it is tiny; at 130,190 it is 510, giving 51 and no rest, so
      // it isn't.
      const bool isTiny = isSmall && (x + 2 * y) / Settlers::block % 3 != 0;  // two of three, side by side
      list.cityList.push_back(
          Schema::New(GcSendScalingCityList::ScalingCity{.x = x,
                                                         .y = y,
                                                         .allianceId = city.allianceId.value_or(""),
                                                         .isSubCity = isTiny || city.subCity.value_or(false),
                                                         .isLeaderCity = !isSmall}));
    }
  return list;
}

// As what it is told of when it is out of sight.
std::optional<GcLeaveEyeshot> PlaceOf(const IMessage& message) {
  // The type tells the client what kind of thing goes away, so each number belongs to its message.
  // Other messages of the map, such as chat and letters, have no place and give nothing.
  auto leaving = [](const auto& thing, int32_t type) {
    return GcLeaveEyeshot{.id = *thing.id, .type = type, .x = thing.x.value_or(0), .y = thing.y.value_or(0)};
  };
  if (auto told = message.As<GcLandEnterEyeshot>()) return leaving(*told->land, 1);
  if (auto told = message.As<GcSceneEventEnterEyeshot>()) return leaving(*told->event, 2);
  if (auto told = message.As<GcCityEnterEyeshot>()) return leaving(*told->city, 3);
  return {};
}

// Who looks elsewhere sees other things.
void AddSight(World& world) {
  world.Rule<CgMoveEyeshot>([&world](const CgMoveEyeshot& request, PlayerData&) {
    // The new view is stored and the old one taken in one step, as both are needed to find the
    // difference. If x goes from 100 to 110, a thing at 180 comes into sight and one at 30 goes
    // out of it.
    const Engine::Vector2Int now(request.x, request.y),
        before = std::exchange(world.looksAt[*world.player.id], now);
    for (const IMessage& message : world.map) {
      const bool saw = IsInSight(message, before), sees = IsInSight(message, now);
      if (sees && !saw) world.Push(message);
      // A message without a place counts as seen both before and now, so it never gets here and
      // PlaceOf has a value.
      if (saw && !sees) world.Push(*PlaceOf(message));
    }
    return GcMoveEyeshot{.x = request.x, .y = request.y};
  });
}

void AddOverview(World& world) {
  world.Rule<CgScalingEnterEyeshot>([&world](const CgScalingEnterEyeshot&, PlayerData&) {
    // The cities are pushed before the answer to the request goes back.
    world.Push(Cities(world));
    return GcScalingEnterEyeshot{};
  });
  // Moving needs no news, since the list sent on entering already holds every city of the map.
  world.Rule<CgScalingMoveEyeshot>(
      [](const CgScalingMoveEyeshot&, PlayerData&) { return GcScalingMoveEyeshot{}; });
}

}  // namespace

bool IsInSight(const IMessage& message, Engine::Vector2Int tile) {
  // What has no place on the map is in sight from everywhere.
  const auto place = PlaceOf(message);
  return !place || IsNear({place->x, place->y}, tile);
}

bool IsNear(Engine::Vector2Int place, Engine::Vector2Int tile) {
  constexpr Engine::Vector2Int sight(75, 60);
  // The edge still counts: 75 tiles to the side are in sight, 76 are not.
  return std::abs(place.x - tile.x) <= sight.x && std::abs(place.y - tile.y) <= sight.y;
}

// A reward of the tables, or 0.
static int32_t SpoilsOf(const Game::Meta::MetaNodeEventSpecial& choice) {
  if (!choice.GetPreviewReward()) return 0;
  const int32_t id = Engine::ParseInt32(choice.param1).value_or(0);
  // For a fight param1 names the opponent, whose first reward is the spoils; for other choices it
  // is the reward itself.
  const bool isFight = choice.EventType() == Game::Meta::MetaNodeEventSpecial::EventTypeEnum::Event_Attack;
  return isFight ? Game::Meta::MetaInitialNpc::Get(id)->npcReward[0] : id;
}

IMessage Choose(World& world, const CgEventSelect& request, PlayerData& changes) {
  using Game::Meta::MetaNodeEvent;
  using Game::Meta::MetaNodeEventSpecial;
  const MetaNodeEvent* event = MetaNodeEvent::Get(request.eventId);
  const auto* choices =
      event
          ? MetaNodeEventSpecial::GetEventSpecialListByGroupId(Engine::ParseInt32(event->param1).value_or(0))
          : nullptr;
  const MetaNodeEventSpecial* chosen = nullptr;
  // An unknown event leaves no list, and an unknown option finds no match; both end in the same
  // refusal before anything is paid.
  if (choices)
    for (const MetaNodeEventSpecial* choice : *choices)
      if (choice->optionId == request.selectId) chosen = choice;
  if (!chosen) throw Refusal("There is no such choice");
  // A price of 0 makes the choice free. Currencies are paid, while anything else is taken from the
  // bag by giving a negative number.
  if (const int32_t price = chosen->ExchangeEventNeedItemCount; price > 0) {
    if (chosen->ExchangeType == HotFix_Project::RewardTypeEnum::REWARD_RESOURCE)
      world.Pay(static_cast<HotFix_Project::GameCurrencyEnum>(chosen->ExchangeEventNeedItemId), price,
                changes);
    else
      world.Give(chosen->ExchangeEventNeedItemId, -price, changes);
  }
  GcSpecialAward award{.specialEventId = chosen->id};
  // Each thing goes two ways: into the award, which shows the player what was won, and through
  // Reward into the changes.
  for (const MRewardData& thing : World::ThingsIn(SpoilsOf(*chosen))) {
    if (thing.type == static_cast<int32_t>(HotFix_Project::RewardTypeEnum::REWARD_RESOURCE))
      award.currency.Set(*thing.code, *thing.amount);
    else
      award.item.Set(*thing.code, *thing.amount);
    world.Reward(thing, changes);
  }
  world.Push(award);
  return GcEventSelect{.eventId = request.eventId, .selectId = request.selectId};
}

void AddMapRules(World& world) {
  // The constructor does all the work, and what it founds stays on the world's map when this
  // object is gone.
  Settlers settlers(world);
  AddScouts(world);
  AddSight(world);
  AddOverview(world);
}

}  // namespace StandIns
