// Everybody's letters lie in one message of the world's map; each names whose it is.
#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/base/Json.h"
#include "schema/messages/mail.h"
#include "tools/standins/rules/Rules.h"

namespace StandIns {

using namespace Game::Protocols;
using PlayerData = World::PlayerData;

namespace {

using Letter = std::shared_ptr<MMailData>;

// Like the chat's history, the list is made when first asked for, and callers get the stored one.
std::vector<Letter>& All(World& world) {
  for (const IMessage& message : world.map)
    if (auto letters = message.As<GcMailAllList>()) return letters->mails;
  world.map.emplace_back(GcMailAllList{});
  return world.map.back().As<GcMailAllList>()->mails;
}

bool IsMine(const World& world, const Letter& letter) { return letter->roleId == world.player.id; }

// Another player's letter is refused in the same words as one that doesn't exist.
MMailData& Mine(World& world, const std::string& id) {
  for (const Letter& letter : All(world))
    if (letter->id == id && IsMine(world, letter)) return *letter;
  throw Refusal("There is no such letter");
}

// Takes out what is in a letter.
std::vector<std::shared_ptr<MRewardData>> Empty(World& world, MMailData& letter, PlayerData& changes) {
  if (!letter.attachments) return {};
  // The attachments are taken off the letter before they are given, so a second request finds
  // nothing to give.
  auto inside = std::exchange(letter.attachments, nullptr)->datas;
  for (const auto& thing : inside) world.Reward(*thing, changes);
  return inside;
}

}  // namespace

// The list is new but the letters in it are the stored ones: whoever marks one of them changes it
// for good.
GcMailAllList LettersOf(World& world) {
  GcMailAllList mine;
  for (const Letter& letter : All(world))
    if (IsMine(world, letter)) mine.mails.push_back(letter);
  return mine;
}

void SendLetter(World& world, MMailData letter) {
  // The letter goes to the player at hand, whatever owner it came with.
  letter.roleId = world.player.id;
  // Counting starts after the number of letters, but deleted ones leave gaps, so a number may be
  // taken: with only letter1 and letter3 left, 3 is tried first and 4 is used.
  size_t number = All(world).size();
  do letter.id = "letter" + std::to_string(++number);
  while (std::ranges::any_of(All(world), [&](const Letter& other) { return other->id == letter.id; }));
  letter.createTime = Engine::Time().UtcMilliseconds();
  All(world).push_back(Schema::New(letter));
  world.Push(GcMailNotice{.mail = All(world).back()});
}

void AddMailRules(World& world) {
  world.Rule<CgMailRead>([&world](const CgMailRead& request, PlayerData&) {
    Mine(world, request.id).read = true;
    return GcMailRead{};
  });
  world.Rule<CgMailLock>([&world](const CgMailLock& request, PlayerData&) {
    // What is kept is the opposite of the request's flag: false locks the letter and true opens
    // it.
    Mine(world, request.id).locked = !request.locked;
    return GcMailLock{};
  });
  world.Rule<CgMailDelete>([&world](const CgMailDelete& request, PlayerData&) {
    // Mine comes first and refuses letters of others, so the line below, which goes by the id
    // alone, isn't reached for them.
    if (Mine(world, request.id).locked.value_or(false)) throw Refusal("This letter is locked");
    std::erase_if(All(world), [&](const Letter& letter) { return letter->id == request.id; });
    return GcMailDelete{};
  });
  world.Rule<CgMailGetAttachment>([&world](const CgMailGetAttachment& request, PlayerData& changes) {
    GcMailGetAttachment answer{.rewards = Empty(world, Mine(world, request.id), changes)};
    if (answer.rewards.empty()) throw Refusal("There is nothing in it any more");
    return answer;
  });
  world.Rule<CgMailGetAttachmentAll>([&world](const CgMailGetAttachmentAll& request, PlayerData& changes) {
    GcMailGetAttachmentAll answer;
    for (const Letter& letter : LettersOf(world).mails) {
      if (letter->type != request.type) continue;
      letter->read = true;
      // Letters with nothing in them add nothing, and unlike the rule for a single letter this one
      // doesn't refuse an empty result.
      std::ranges::move(Empty(world, *letter, changes), std::back_inserter(answer.rewards));
    }
    return answer;
  });
  world.Rule<CgMailDeleteAll>([&world](const CgMailDeleteAll& request, PlayerData&) {
    std::erase_if(All(world), [&](const Letter& letter) {
      return IsMine(world, letter) && letter->type == request.type && !letter->locked.value_or(false);
    });
    // The answer is what stays of this type, which after the erasing means the player's locked
    // letters.
    GcMailDeleteAll rest;
    for (const Letter& letter : LettersOf(world).mails)
      if (letter->type == request.type) rest.mails.push_back(letter);
    return rest;
  });
  // The alliance is the one that the letter tells of. Without members it is gone.
  world.Rule<CgAllianceInviteReply>([&world](const CgAllianceInviteReply& request, PlayerData& changes) {
    const Engine::Json letter = Engine::Json::Parse(Mine(world, request.mailId).body.value_or("{}"));
    const Engine::Json& alliance = letter["body"]["alliance"];
    GcAllianceInviteReply answer{.isAgree = request.isAgree};
    // A letter without a body is read as an empty object and ends here too. The answer then has no
    // simpleInfo, and nobody joins.
    if (alliance["curMember"].AsInt() == 0) return answer;
    answer.simpleInfo = Schema::New<MAllianceSimpleInfoData>();
    if (request.isAgree) world.onInvited(alliance["id"].AsText(), changes);
    return answer;
  });
}

}  // namespace StandIns
