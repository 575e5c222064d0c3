#include "tools/standins/Accounts.h"

#include <openssl/rand.h>

#include <algorithm>
#include <chrono>

#include "Code/Framework/core/Settings.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "net/crypto/Base64.h"
#include "schema/cspb.h"

namespace StandIns {

using namespace cspb;
using Engine::Json;

namespace {

struct GameServer {
  int32_t id;
  const char *name, *label;
};
constexpr GameServer gameServers[] = {{401, "Harbour Watch", "S1"}, {402, "Lantern Coast", "S2"}};

int64_t Now() {  // milliseconds since 1970
  using namespace std::chrono;
  return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

std::vector<std::shared_ptr<Server>> Servers() {
  std::vector<std::shared_ptr<Server>> list;
  for (const GameServer& server : gameServers)
    list.push_back(Schema::New(Server{.serverID = server.id, .name = server.name, .label = server.label}));
  return list;
}

bool IsRightPassword(const std::string& password) {
  return password == HotFix::TheSettings().anonymousPassword;
}

}  // namespace

Accounts::Accounts(Gateway& gateway, std::filesystem::path file) : gateway(gateway), file(std::move(file)) {
  Load();
  Answer(gateway);
}

void Accounts::Answer(Gateway& gateway) {
  AnswerLogins(gateway);
  AnswerPlayers(gateway);
}

void Accounts::AnswerLogins(Gateway& gateway) {
  gateway.Answer<AuthReq>([this](const AuthReq& request) -> IMessage {
    Turn turn(*this);
    if (!IsRightPassword(request.password)) return AuthAck{.errCode = ErrCode::ErrCodePfAuthFailed};
    Account& account = Find(request.userName);
    AuthAck answer{.accessToken = NewToken(account),
                   .accountID = account.id,
                   .servers = Servers(),
                   .recommandServer = gameServers[0].id,
                   .type = request.userType,
                   .clientState = request.clientState,
                   .expireTs = Now() / 1000 + tokenSeconds};
    for (const Character& character : account.characters) {
      auto head = Schema::New(UnifyPlayerHead{.name = character.name});
      answer.characters.push_back(Schema::New(cspb::Character{
          .serverID = character.serverId,
          .playerID = character.id,
          .lastLogin = character.lastLogin,
          .meta =
              Schema::New(CharacterMeta{.name = character.name, .cityLvl = 1, .head = std::move(head)})}));
    }
    return answer;
  });
  gateway.Answer<UpdateTokenReq>([this](const UpdateTokenReq& request) -> IMessage {
    Turn turn(*this);
    if (!IsRightPassword(request.password)) return UpdateTokenAck{.errCode = ErrCode::ErrCodePfAuthFailed};
    const Account& account = Find(request.userName);
    return UpdateTokenAck{
        .accessToken = NewToken(account), .accountID = account.id, .expireTs = Now() / 1000 + tokenSeconds};
  });
  gateway.Answer<CharacterCreateReq>(
      [this](Gateway::Client& client, const CharacterCreateReq& request) -> IMessage {
        Turn turn(*this);
        Account* account = WithToken(request.accessToken);
        if (!account) return LoginAck{.errCode = ErrCode::ErrCodePfCharacterCreateFailed};
        account->characters.push_back({.id = ++lastId, .serverId = request.serverID, .name = request.name});
        return Enter(client, account->characters.back());
      });
  gateway.Answer<CharacterLoginReq>(
      [this](Gateway::Client& client, const CharacterLoginReq& request) -> IMessage {
        Turn turn(*this);
        Account* account = WithToken(request.accessToken);
        Character* character = account ? WithId(request.playerID) : nullptr;
        if (!character) return LoginAck{.errCode = ErrCode::ErrCodePfLoginFail};
        character->serverId = request.serverID;
        return Enter(client, *character);
      });
}

void Accounts::AnswerPlayers(Gateway& gateway) {
  gateway.Answer<HeartBeatReq>([](const HeartBeatReq& request) {
    return HeartBeatAck{.clientTS = request.clientTS, .serverTS = Now()};
  });
  gateway.Answer<SyncDataReq>([this](Gateway::Client& client, const SyncDataReq& request) -> IMessage {
    Turn turn(*this);
    Character* character = WithId(client.player);
    if (!character) return nullptr;
    if (!request.isRead) {
      character->save = request.data;
      Store();
    }
    return SyncDataAck{.isRead = request.isRead, .data = character->save};
  });
}

IMessage Accounts::Enter(Gateway::Client& client, Character& character) {
  client.player = character.id;
  character.lastLogin = Now();
  Store();
  auto profile = Schema::New(UnifyPlayerInfo{.ID = character.id,
                                             .head = Schema::New(UnifyPlayerHead{.name = character.name}),
                                             .level = 1,
                                             .cityLevel = 1});
  return LoginAck{.playerID = character.id,
                  .playerInfo = Schema::New(PlayerInfo{.unifyInfo = std::move(profile)})};
}

Accounts::Account& Accounts::Find(const std::string& userName) {
  auto found = std::ranges::find(accounts, userName, &Account::userName);
  if (found != accounts.end()) return *found;
  accounts.push_back({.id = ++lastId, .userName = userName});
  Store();
  return accounts.back();
}

Accounts::Account* Accounts::WithToken(const std::string& token) {
  auto owner = tokens.find(token);
  if (owner == tokens.end()) return nullptr;
  auto found = std::ranges::find(accounts, owner->second, &Account::id);
  return found == accounts.end() ? nullptr : &*found;
}

Accounts::Character* Accounts::WithId(int64_t player) {
  for (Account& account : accounts)
    for (Character& character : account.characters)
      if (character.id == player) return &character;
  return nullptr;
}

std::string Accounts::NewToken(const Account& account) {
  Net::Bytes random(18);
  RAND_bytes(random.data(), static_cast<int>(random.size()));
  std::string token = Net::ToBase64(random);
  tokens[token] = account.id;
  return token;
}

Accounts::Turn::Turn(Accounts& owner) : FileLock(owner.file.parent_path() / "lock") {
  owner.accounts.clear();
  owner.Load();
}

void Accounts::Load() {
  auto held = Engine::ReadFile(file);
  if (!held) return;
  Json stored;
  try {
    stored = Json::Parse(Engine::AsText(*held));
  } catch (const std::runtime_error& exception) {
    return SetAside(file, exception.what());
  }
  lastId = stored["lastId"].AsInt64();
  for (const Json& from : stored["accounts"].Items()) {
    Account& account = accounts.emplace_back();
    account.id = from["id"].AsInt64();
    account.userName = from["userName"].AsText();
    for (const Json& character : from["characters"].Items())
      account.characters.push_back({.id = character["id"].AsInt64(),
                                    .lastLogin = character["lastLogin"].AsInt64(),
                                    .serverId = character["serverId"].AsInt(),
                                    .name = character["name"].AsText(),
                                    .save = character["save"].AsText()});
  }
}

void Accounts::Store() const {
  Json list = Json::Array();
  for (const Account& account : accounts) {
    Json characters = Json::Array();
    for (const Character& character : account.characters)
      characters.Add(Json::Object({{"id", character.id},
                                   {"lastLogin", character.lastLogin},
                                   {"serverId", character.serverId},
                                   {"name", character.name},
                                   {"save", character.save}}));
    list.Add(Json::Object({{"id", account.id}, {"userName", account.userName}, {"characters", characters}}));
  }
  Json all = Json::Object({{"lastId", lastId}, {"accounts", list}});
  if (!Engine::ReplaceFile(file, all.WriteForPeople()))
    throw std::runtime_error("Nothing can be written to " + file.string());
}

}  // namespace StandIns
