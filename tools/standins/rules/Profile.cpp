// What a player changes of his own card. His castles show it, too.
#include "schema/messages/map.h"
#include "schema/messages/player.h"
#include "tools/standins/rules/Rules.h"

namespace StandIns {

using namespace Game::Protocols;

void AddProfileRules(World& world) {
  world.Rule<CgChangePlayerInfo>([&world](const CgChangePlayerInfo& request, World::PlayerData& changes) {
    // The order gives the request's type its meaning: 1 is the name, 2 the head and 3 the country.
    constexpr std::optional<std::string> MPlayerInfoData::* fields[] = {
        &MPlayerInfoData::name, &MPlayerInfoData::head, &MPlayerInfoData::country};
    if (request.type < 1 || request.type > static_cast<int32_t>(std::size(fields)) || request.content.empty())
      throw Refusal("That can't be changed");
    Part(changes.playerInfo).*fields[request.type - 1] = request.content;
    // The cities are changed in the world's own map, so that whoever looks later finds the new
    // card, too.
    for (const IMessage& message : world.map) {
      auto told = message.As<GcCityEnterEyeshot>();
      if (!told || told->city->ownerId != world.player.id) continue;
      // The assignment above has made sure that playerInfo is there. After a new name neither
      // condition holds, yet those who see the city still get its news.
      if (changes.playerInfo->head) told->city->headIcon = changes.playerInfo->head;
      if (changes.playerInfo->country) told->city->country = changes.playerInfo->country;
      world.ForThoseWhoSee({*told->city->x, *told->city->y}, [&] { world.Push(NewsOf(*told->city)); });
    }
    return GcChangePlayerInfo{.type = request.type};
  });
}

}  // namespace StandIns
