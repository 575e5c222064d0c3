// What is said in the world and in an alliance reaches everybody there, and is remembered. "param" names the alliance.
#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/base/Text.h"
#include "schema/messages/chat.h"
#include "tools/standins/rules/Rules.h"

namespace StandIns {

using namespace Game::Protocols;
using PlayerData = World::PlayerData;

namespace {

constexpr int32_t allianceRoom = 2;

// The whole history is one message among those of the map, made empty when first asked for.
// Callers get the stored list itself, so what they add or erase is remembered.
GcGetChatContentList& Past(World& world) {
  for (const IMessage& message : world.map)
    if (auto past = message.As<GcGetChatContentList>()) return *past;
  world.map.emplace_back(GcGetChatContentList{});
  return *world.map.back().As<GcGetChatContentList>();
}

// Somebody of the player's alliance; elsewhere a neighbour.
ChatContent Listener(const World& world, int32_t room) {
  // Everywhere but in the alliance's room the first neighbour in the world's file whom no account
  // plays does the talking.
  if (room != allianceRoom) {
    for (const Engine::Json& neighbour : world.beginning["neighbours"].Items())
      if (!world.IsPlayed(neighbour["id"].AsInt64()))
        return {.playerId = neighbour["id"].AsInt64(),
                .name = neighbour["playerInfo"]["name"].AsText(),
                .head = neighbour["playerInfo"]["head"].AsText()};
    // A listener without a name means that nobody can reply, and Answer then keeps quiet.
    return {};
  }
  // The highest seat speaks, but neither the player nor anybody played by an account. The search
  // starts from seat 0 and wants a higher one, so members without a seat are passed over; of seats
  // 3, 5 and 5 the first 5 is taken.
  ChatContent highest;
  int32_t seat = 0;
  for (const Engine::Json& alliance : world.beginning["alliances"].Items())
    if (alliance["id"].AsText() == world.player.playerInfo->allianceId)
      for (const auto& [id, member] : alliance["members"]["datas"].Members())
        if (member["seat"].AsInt() > seat && member["roleId"].AsInt64() != world.player.id &&
            !world.IsPlayed(member["roleId"].AsInt64())) {
          seat = member["seat"].AsInt();
          highest = {.playerId = member["roleId"].AsInt64(),
                     .name = member["name"].AsText(),
                     .head = member["head"].AsText(),
                     .param = alliance["id"].AsText()};
        }
  return highest;
}

void Answer(World& world, const CgSendChatContent& said) {
  // Spaces at both ends and in place of stops let a word of the file that has spaces around it
  // match whole words only: "Hello, all!" becomes " hello  all  ". A question mark stays, but set
  // apart, so "where?" gives " where ? ".
  std::string words = " ";
  for (char letter : Engine::ToLowerAscii(said.context))
    words += letter == '.' || letter == ',' || letter == '!' ? " "
             : letter == '?'                                 ? " ?"
                                                             : std::string(1, letter);
  words += " ";
  const auto wasSaid = [&](const Engine::Json& word) {
    return words.find(word.AsText()) != std::string::npos;
  };
  // The first entry with a matching word settles it, even if nobody is there to give the answer.
  for (const Engine::Json& known : world.answers.Items()) {
    if (!std::ranges::any_of(known["asked"].Items(), wasSaid)) continue;
    ChatContent answer = Listener(world, said.channel);
    answer.channel = said.channel;
    answer.context = known["context"].AsText();
    if (!answer.name.empty()) world.Later(3, [&world, answer] { Say(world, answer); });
    return;
  }
}

}  // namespace

void Say(World& world, ChatContent line) {
  line.timeStamp = Engine::Time().UtcMilliseconds();
  // A line without "param" passes for everybody's in TalkFor, so one said in the alliance's room
  // must get its alliance before it is stored.
  if (line.channel == allianceRoom && line.param.empty())
    line.param = world.player.playerInfo->allianceId.value_or("");
  const GcSendMsgToPlayer news{.content = Schema::New(std::move(line))};
  auto& past = Past(world).content;
  constexpr std::ptrdiff_t remembered = 200;
  const auto isThere = [&](const auto& other) { return other->channel == news.content->channel; };
  // Each channel keeps its last 200 lines: the 201st drives out the oldest of the same channel,
  // and a busy room can't push out the talk of another.
  if (std::ranges::count_if(past, isThere) >= remembered) past.erase(std::ranges::find_if(past, isThere));
  past.push_back(news.content);
  news.content->channel == allianceRoom ? world.PushToAlliance(news.content->param, news)
                                        : world.PushToAll(news);
}

GcGetChatContentList TalkFor(World& world) {
  // This is a copy, so what is erased for one player stays in the history for the others.
  GcGetChatContentList heard = Past(world);
  std::erase_if(heard.content, [&](const auto& line) {
    return !line->param.empty() && line->param != world.player.playerInfo->allianceId;
  });
  return heard;
}

void AddChatRules(World& world) {
  world.Rule<CgGetChatContentList>([&world](const CgGetChatContentList& request, PlayerData&) {
    GcGetChatContentList answer = TalkFor(world);
    std::erase_if(answer.content, [&](const auto& line) { return line->channel != request.channel; });
    return answer;
  });
  world.Rule<CgSendChatContent>([&world](const CgSendChatContent& request, PlayerData&) {
    const MPlayerInfoData& speaker = *world.player.playerInfo;
    // This must come before Say, which would have no alliance to put on the line.
    if (request.channel == allianceRoom && speaker.allianceId.value_or("").empty())
      throw Refusal("You are in no alliance");
    Say(world, {.context = request.context,
                .playerId = world.player.id.value_or(0),
                .name = speaker.name.value_or(""),
                .head = speaker.head.value_or(""),
                .channel = request.channel});
    Answer(world, request);
    return GcSendChatContent{};
  });
}

}  // namespace StandIns
