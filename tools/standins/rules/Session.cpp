// Login, the way into the map, and the time.
#include "schema/messages/session.h"
#include "engine/base/Clock.h"
#include "schema/messages/chat.h"
#include "schema/messages/envelopes.h"
#include "schema/messages/lands.h"
#include "schema/messages/mail.h"
#include "schema/messages/map.h"
#include "tools/standins/rules/Rules.h"

namespace StandIns {

using namespace Game::Protocols;
using PlayerData = World::PlayerData;

namespace {

// The cities and lands of somebody else are told in other messages. Whoever has lost his last land leaves an empty
// list, which would take all lands from the others.
bool IsOthers(const IMessage& message, int64_t player) {
  if (auto cities = message.As<GcCityInfo>())
    return !cities->cityList.empty() && cities->cityList[0]->playerId != player;
  auto lands = message.As<GcLandInfo>();
  return lands && (lands->landList.empty() || lands->landList[0]->playerId != player);
}

}  // namespace

void AddSessionRules(World& world) {
  auto player = [&world] {
    CompleteHeroes(world);
    return std::shared_ptr<PlayerData>(std::shared_ptr<void>(), &world.player);
  };
  world.Rule<CgLogin>([&world, player](const CgLogin& request, PlayerData&) {
    const bool isNew = world.LogIn(request.uid);
    // "US" is also what a client says that knows no country.
    if (isNew && !request.country.empty() && request.country != "US")
      Part(world.player.playerInfo).country = request.country;
    world.Speak(request.language);
    if (std::exchange(world.lives, false)) BringToLife(world);
    world.Push(GcLandInfo{});                  // also to a lord who has none
    for (const IMessage& message : world.map)  // the map will open at the player's city
      if ((message.Is<GcCityInfo>() || message.Is<GcLandInfo>()) && !IsOthers(message, *world.player.id))
        world.Push(message);
    return GcLogin{.playerData = player()};
  });
  world.Rule<CgEnterMap>([&world, player](const CgEnterMap& request, PlayerData&) {
    world.Push(NotifyDiff{.playerDiffData = player()});  // for who comes without a login
    // The map opens at the player's city, whatever a client believes that has not logged in.
    const MSceneCityData* home = world.Home();
    const Engine::Vector2Int tile(home ? *home->x : request.x, home ? *home->y : request.y);
    world.looksAt[*world.player.id] = tile;
    for (const IMessage& message : world.map)
      if (!IsOthers(message, *world.player.id) && IsInSight(message, tile))
        world.Push(message.Is<GcMailAllList>()          ? IMessage(LettersOf(world))
                   : message.Is<GcGetChatContentList>() ? IMessage(TalkFor(world))
                                                        : message);
    for (const auto& tell : world.onEnter) tell();
    world.Push(GcEyeshotInited{});
    return GcEnterMap{.x = request.x, .y = request.y};
  });
  world.Rule<CgSynchronizeTime>([](const CgSynchronizeTime& request, PlayerData&) {
    return GcSynchronizeTime{.clientTime = request.clientTime,
                             .serverTime = Engine::Time().UtcMilliseconds()};
  });
}

}  // namespace StandIns
