// What is said in the world and in an alliance reaches everybody there, and is remembered.
#include "engine/base/Clock.h"
#include "schema/messages.h"
#include "tools/standins/World.h"

namespace StandIns {

using namespace Game::Protocols;
using PlayerData = World::PlayerData;

namespace {

constexpr int32_t allianceRoom = 2;

GcGetChatContentList& Past(World& world) {
  for (const IMessage& message : world.map)
    if (auto past = message.As<GcGetChatContentList>()) return *past;
  world.map.emplace_back(GcGetChatContentList{});
  return *world.map.back().As<GcGetChatContentList>();
}

}  // namespace

void Say(World& world, ChatContent line) {
  line.timeStamp = Engine::Time().UtcMilliseconds();
  const GcSendMsgToPlayer news{.content = Schema::New(std::move(line))};
  Past(world).content.push_back(news.content);
  news.content->channel == allianceRoom ? world.PushToAlliance(news) : world.PushToAll(news);
}

void AddChatRules(World& world) {
  world.Rule<CgGetChatContentList>([&world](const CgGetChatContentList& request, PlayerData&) {
    GcGetChatContentList answer;
    for (const auto& line : Past(world).content)
      if (line->channel == request.channel) answer.content.push_back(line);
    return answer;
  });
  world.Rule<CgSendChatContent>([&world](const CgSendChatContent& request, PlayerData&) {
    const MPlayerInfoData& speaker = *world.player.playerInfo;
    if (request.channel == allianceRoom && speaker.allianceId.value_or("").empty())
      throw Refusal("You are in no alliance");
    Say(world, {.context = request.context,
                .playerId = world.player.id.value_or(0),
                .name = speaker.name.value_or(""),
                .head = speaker.head.value_or(""),
                .channel = request.channel});
    return GcSendChatContent{};
  });
}

}  // namespace StandIns
