/*
 * Makes a world tell more, or less, than it needs to, so that a client meets unusual but possible
 * messages. Rows with unknown numbers are added to a world's state and map, and cities can be
 * moved behind everything else there. The other two functions work on what is about to be told:
 * they go through JSON, fill up changed maps from the whole state, or drop members that are zero.
 */
#include "tools/standins/Manner.h"

#include <algorithm>

#include "schema/Files.h"
#include "schema/RecordJson.h"
#include "schema/messages/mail.h"
#include "schema/messages/map.h"
#include "tools/standins/Script.h"
#include "tools/standins/Words.h"

namespace StandIns {

using namespace Game::Protocols;
using Engine::Json;
using PlayerData = World::PlayerData;

namespace {

constexpr const char* newerPlayer = R"({
  "currencyModule": {"currencyMap": {"datas": {"999": 5}}},
  "heroModule": {"heroMap": {"datas": {"newer": {"id": "newer", "metaId": 99999, "level": 4, "star": 1}}}},
  "officialModule": {"officialMap": {"datas": {"999": {"id": 999, "stamina": 10, "staminaLimit": 20}}}},
  "soldierModule": {"soldierMap": {"datas": {"999": {"soldierId": 999, "count": 30}}},
                    "woundedSoldierMap": {"datas": {"999": {"soldierId": 999, "count": 7}}}},
  "propModule": {"propMap": {"datas": {"99999": 0.5}}},
  "shopModule": {"histories": {"datas": {"9999": {"id": 9999, "count": 1}}}},
  "bagModule": {"bags": {"datas": {"1": {"bagType": 1, "items": {"datas": {
    "newer": {"id": "newer", "metaId": 9999999, "count": 3, "bagType": 1}}}}}}}
})";

constexpr const char* newerMap = R"([
  {"GcLandEnterEyeshot": {"land": {"id": "newer land", "type": 9, "x": 741, "y": 751}}},
  {"GcCityEnterEyeshot": {"city": {"id": "newer city", "ownerType": 0, "level": 99, "x": 721, "y": 731, "metaId": 9999}}},
  {"GcSceneEventEnterEyeshot": {"event": {"id": "newer event", "x": 741, "y": 741, "metaId": 999, "npcMetaId": 999999}}}
])";

// Fills the maps in told with rows from held. An object with an object "datas" counts as a map: if
// told has row 5 and held has 5 and 6, the result has both, with 5 as told. The keys come from
// held alone, so a told row that held lacks is dropped. Outside of maps no member is added.
Json Whole(const Json& told, const Json& held) {
  if (told.GetKind() != Json::Kind::Object) return told;
  const bool isMap = told["datas"].GetKind() == Json::Kind::Object;
  Json whole = told;
  if (isMap) {
    Json rows = Json::Object();
    for (const auto& [key, row] : held["datas"].Members())
      rows.Set(key, told["datas"].Has(key) ? Whole(told["datas"][key], row) : row);
    whole.Set("datas", rows);
    return whole;
  }
  for (const auto& [name, value] : told.Members()) whole.Set(name, Whole(value, held[name]));
  return whole;
}

// Both 0 and 0.0 are asked for, and an empty text or false counts as zero too. Null, empty objects
// and empty arrays don't.
bool IsZero(const Json& value) {
  return value == Json(0) || value == Json(0.0) || value == Json(false) || value == Json("");
}
Json Stripped(const Json& value) { return Without(value, &IsZero); }

}  // namespace

void AddRowsOfANewerGame(World& world) {
  auto newer = Schema::FromJson<PlayerData>(Json::Parse(newerPlayer));
  world.Remember(newer);
  const Json onTheMap = Json::Parse(newerMap);
  // The new messages go to the end of the map, behind what the world already tells.
  for (const Json& message : onTheMap.Items())
    world.map.push_back(MessageIn(message, Schema::Files::messages));
  // The letter is added to lists of letters that already lie in the map; without one, no letter is
  // told.
  for (const IMessage& message : world.map)
    if (auto letters = message.As<GcMailAllList>())
      letters->mails.push_back(Schema::New(MMailData{.id = "newer",
                                                     .roleId = world.player.id,
                                                     .createTime = 1,
                                                     .type = 77,
                                                     .subType = 999,
                                                     .metaId = 99999}));
}

// Stable, so the cities keep their order among themselves, and so does the rest.
void TellOfCitiesLast(World& world) {
  std::ranges::stable_partition(world.map,
                                [](const IMessage& message) { return !message.Is<GcCityEnterEyeshot>(); });
}

void TellWholeMaps(PlayerData& changes, const PlayerData& state) {
  changes = Schema::FromJson<PlayerData>(Whole(Schema::ToJson(changes), Schema::ToJson(state)));
}

IMessage WithoutZeros(const IMessage& message) { return Rewritten(message, &Stripped); }

}  // namespace StandIns
