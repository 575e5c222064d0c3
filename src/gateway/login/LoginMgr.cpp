/*
 * Keeps what the login has learned and builds the next requests from it. SetAuthData takes the
 * authentication's answer and rebuilds the remembered characters; DoLogin picks one and queues a
 * GSAutoLogin stage, which after success stores the character through SaveCacheCharacter. The
 * remembered list ties these steps together: its first entry is the one to enter with, and an
 * entry's action tells a plain character (None) from a wish still to be carried out. Changes to
 * the list outlast the run only after SaveAccounts.
 */
#include "gateway/login/LoginMgr.h"
#include "gateway/link/OutsideServices.h"

#include <algorithm>

#include "Code/Framework/core/GamePrefs.h"
#include "Code/Framework/core/Settings.h"
#include "config/LocalizationMgr.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "gateway/login/GameTime.h"
#include "gateway/login/LoginStages.h"
#include "gateway/login/PlatformInfo.h"
#include "gateway/platform/AppInfo.h"
#include "gateway/platform/Entrance.h"
#include "gateway/platform/Foundation.h"
#include "gateway/platform/PlatformUtils.h"
#include "schema/RecordJson.h"

namespace Logic {

using namespace cspb;
using Engine::Format, Engine::Log;
using HotFix_Project::GamePrefs;

namespace {

constexpr const char* PPF_LastLoginServerID = "login_server_temp";
constexpr const char* PPF_CacheAccount = "CacheAccount";

// Searched both by name and by number, so each may stand in the table only once, and 0 must stay
// free for the kinds that aren't listed.
struct SDKLoginType {
  const char* type;
  int32_t number;
};
constexpr SDKLoginType sdkLoginTypes[] = {
    {LoginAuthType::Facebook, 1}, {LoginAuthType::GooglePlay, 2}, {LoginAuthType::GooglePlus, 3},
    {LoginAuthType::WeiXin, 4},   {LoginAuthType::QQ, 5},         {LoginAuthType::WeiBo, 6},
};

// The first of the records for which the test holds, or none.
template <class T, class Test>
std::shared_ptr<T> FindFirst(const std::vector<std::shared_ptr<T>>& records, Test test) {
  auto found = std::ranges::find_if(records, test);
  return found == records.end() ? nullptr : *found;
}

std::shared_ptr<CharacterData> NewCharacter(const Character& from, std::string serverName) {
  return Schema::New(CharacterData{.username = from.meta ? from.meta->name : "",
                                   .logintype = LoginAuthType::Anonymous,
                                   .serverid = from.serverID,
                                   .servername = std::move(serverName),
                                   .playerid = from.playerID});
}

void TakeHead(CharacterData& character, const UnifyPlayerHead& head) {
  character.headurl = head.customHead;
  character.AvatarCfgID = head.avatarCfgID;
  character.headFrameID = head.frame;
}

}  // namespace

int32_t LoginAuthType::GetSDKLoginType(std::string_view type) {
  for (const SDKLoginType& known : sdkLoginTypes)
    if (known.type == type) return known.number;
  return 0;
}
// A name sent through both methods comes back if it is listed, else as anonymous: "qq" gives 5 and
// "qq" again, "gamecenter" gives 0 and then "anonymous".
std::string LoginAuthType::GetAuthType(int32_t number) {
  for (const SDKLoginType& known : sdkLoginTypes)
    if (known.number == number) return known.type;
  return Anonymous;
}

void LoginMgr::Init() {
  Account_BindingTypes.clear();
  m_Servers.Clear();
  m_Characters.Clear();
  LoadCacheAccounts();
}

// The authentication

void LoginMgr::SetAuthData(std::shared_ptr<AuthAck> auth) {
  if (!auth) return;
  m_NowAuthAck = auth;
  for (const auto& character : auth->characters) {
    Log("--------------------All characters----------------");
    Log(Format("SetAuthData serverID:{0}", {character->serverID}));
    Log(Format("SetAuthData playerID:{0}", {character->playerID}));
  }
  for (const auto& server : auth->servers) {
    Log("--------------------All servers----------------");
    Log(Format("SetAuthData serverID:{0}", {server->serverID}));
    Log("SetAuthData serverName:" + server->name);
  }

  auto& known = CacheAccounts.Account_List;
  // The LoginRole entry names the character to enter with. Its id is noted now because the entry
  // itself is dropped just below.
  int64_t first = 0;
  for (const auto& character : known)
    if (character->action == CharacterAction::LoginRole && first == 0) first = character->playerid;
  // Plain characters go as well, since the answer brings the account's own; one that the answer
  // lacks is thereby forgotten. Entries with another action, such as CreatRole, stay.
  std::erase_if(known, [](const auto& character) {
    return character->action == CharacterAction::None || character->action == CharacterAction::LoginRole;
  });
  for (const auto& character : auth->characters) {
    if (FindFirst(known, [&](const auto& other) { return other->playerid == character->playerID; })) continue;
    auto entry = NewCharacter(*character, ServerName(character->serverID));
    entry->lastlogintime = character->lastLogin;
    // By any other name it would never be logged in again.
    entry->logintype = LoginAuthType::GetAuthType(LoginAuthType::GetSDKLoginType(auth->type));
    if (character->meta) {
      entry->level = character->meta->cityLvl;
      if (character->meta->head) TakeHead(*entry, *character->meta->head);
    }
    known.push_back(entry);
  }
  // Without a chosen character the order stays as built. A chosen one goes to the front, where
  // GetLastCharacter looks: if 7 was chosen and the answer brings 5, 7 and 9 into an empty list,
  // the result is 7, 5, 9.
  if (first <= 0) return;
  if (auto wanted = FindFirst(known, [&](const auto& character) { return character->playerid == first; }))
    SetCharacterOrder(wanted, 0);
}

// Without an authentication the token counts as expired. With expireTs 100 it still holds at
// 100000 ms and has expired at 100001.
bool LoginMgr::IsAccessTokenExpired() const {
  // To the millisecond; the seconds may be any number.
  return !m_NowAuthAck || static_cast<double>(m_NowAuthAck->expireTs) * 1000 <
                              static_cast<double>(GameTime::RrealtimeServerTime());
}

// The login

void LoginMgr::DoLogin() {
  // A failed attempt may be repeated; one that runs or still waits its turn blocks this call. Past
  // this test an authentication must be kept, since m_NowAuthAck is used without a check.
  const auto* running = GameState::GSSwitchMgr::CurrentStateAs<GameState::GSAutoLogin>();
  // A second answer to a repeated question must not make a second character.
  if ((running && !running->HasFailed()) || GameState::GSSwitchMgr::Awaits<GameState::GSAutoLogin>())
    return Log("DoLogin DuplicateLogin========");
  Log(Format("DoLogin mgs.accountID========={0}", {m_NowAuthAck->accountID}));

  // The answer's characters are looked at only when none is remembered. If there are none either,
  // character stays null, and GSAutoLogin creates one.
  std::shared_ptr<CharacterData> character = GetLastCharacter();
  if (!character && !m_NowAuthAck->characters.empty()) {
    const Character& first = *m_NowAuthAck->characters[0];
    character = NewCharacter(first, ServerName(first.serverID));
  }
  if (character) {
    loginData.serverid = character->serverid;
    loginData.playerid = character->playerid;
    loginData.username = character->username;
  }
  loginData.accountID = m_NowAuthAck->accountID;
  GameState::GSSwitchMgr::AddStage(
      std::make_shared<GameState::GSAutoLogin>(GameState::AutoLoginData{character, m_NowAuthAck}));
}

// Takes the last eight digits of the local seconds since the year 1: at 0 local milliseconds these
// are 62135596800 seconds, and the name is monkey_35596800. Two names made within the same second
// are equal.
std::string LoginMgr::GetFirstName() {
  constexpr int64_t secondsBefore1970 = 62135596800;  // since the year 1
  int64_t seconds = secondsBefore1970 + Engine::Time().LocalMilliseconds() / 1000;
  return "monkey_" + Engine::ToText(seconds % 100'000'000);
}

// Servers

std::shared_ptr<Server> LoginMgr::FindServerById(int32_t serverid) const {
  if (!m_NowAuthAck) return nullptr;
  return FindFirst(m_NowAuthAck->servers, [&](const auto& server) { return server->serverID == serverid; });
}

std::string LoginMgr::ServerName(int32_t serverid) const {
  auto server = FindServerById(serverid);
  return server ? server->name : "";
}

std::vector<std::shared_ptr<Server>> LoginMgr::GetSeverList(bool includeself) const {
  if (!m_NowAuthAck) return {};
  // A copy, so striking out servers below leaves the kept answer whole.
  auto servers = m_NowAuthAck->servers;
  if (!includeself)
    std::erase_if(servers, [this](const auto& server) { return FindRoleBySeverId(server->serverID); });
  return servers;
}

int32_t LoginMgr::GetLastLoginServerId() { return GamePrefs::GetInt(PPF_LastLoginServerID); }
void LoginMgr::SaveLastLoginServerId(int32_t serverID) { GamePrefs::SetInt(PPF_LastLoginServerID, serverID); }

// The characters that the device remembers

void LoginMgr::LoadCacheAccounts() {
  std::string stored = GamePrefs::GetString(PPF_CacheAccount);
  if (stored.empty()) return;
  try {
    CacheAccounts = Schema::FromJson<AccountSaveData>(Engine::Json::Parse(stored));
    // The other methods follow each entry without a test, so no empty one may get into the list.
    std::erase(CacheAccounts.Account_List, nullptr);
  } catch (const std::exception&) {
    Engine::LogCaughtException("The remembered characters cannot be read");
    CacheAccounts = {};
  }
}

void LoginMgr::SaveAccounts() const {
  GamePrefs::SetString(PPF_CacheAccount, Schema::ToJson(CacheAccounts).Write());
  GamePrefs::Save();
}

// Both copies go, since the next SaveAccounts would otherwise write the list in memory back to the
// device.
void LoginMgr::ClearCacheAccounts() {
  GamePrefs::SetString(PPF_CacheAccount, "");
  CacheAccounts = {};
}

std::shared_ptr<CharacterData> LoginMgr::GetLastCharacter() const {
  return CacheAccounts.Account_List.empty() ? nullptr : CacheAccounts.Account_List[0];
}

// An entry with another action is only a wish, so GetSeverList goes on offering its server.
std::shared_ptr<CharacterData> LoginMgr::FindRoleBySeverId(int32_t serverid) const {
  return FindFirst(CacheAccounts.Account_List, [&](const auto& character) {
    return character->serverid == serverid && character->action == CharacterAction::None;
  });
}

// Moves the character, found by playerid, or inserts a new one, in memory only. The place is
// counted after the removal: with A, B, C, moving A to 1 gives B, A, C, and 2 or more puts it at
// the end.
void LoginMgr::SetCharacterOrder(const std::shared_ptr<CharacterData>& character, int32_t order) {
  std::shared_ptr<CharacterData> moved = character;  // the list may hold the only other reference
  auto& known = CacheAccounts.Account_List;
  auto old = std::ranges::find_if(known, [&](const auto& one) { return one->playerid == moved->playerid; });
  if (old != known.end()) known.erase(old);
  known.insert(known.begin() + std::clamp<int64_t>(order, 0, static_cast<int64_t>(known.size())), moved);
}

// Replaces the entry of the same player and server and clears out all wishes. A character whose
// own action isn't None is not stored. With null, the list is only sorted and saved.
void LoginMgr::SaveCacheCharacter(const std::shared_ptr<CharacterData>& character) {
  auto& known = CacheAccounts.Account_List;
  if (character) {
    std::erase_if(known, [held = character](const auto& other) {
      return (other->playerid == held->playerid && other->serverid == held->serverid) ||
             other->action != CharacterAction::None;
    });
    if (character->action == CharacterAction::None) {
      character->lastlogintime = GameTime::RrealtimeServerTime();
      known.push_back(character);
    }
  }
  // The latest login must come first, because GetLastCharacter takes the first entry. Equal times
  // keep their order.
  std::ranges::stable_sort(known, std::greater(),
                           [](const auto& character) { return character->lastlogintime; });
  SaveAccounts();
}

void LoginMgr::DeleteCacheByAction(CharacterAction action) {
  std::erase_if(CacheAccounts.Account_List,
                [action](const auto& character) { return character->action == action; });
}

std::shared_ptr<CharacterData> LoginMgr::CreatCharacterByLoginData() const {
  auto character = Schema::New<CharacterData>();
  PerfectCharacterInfo(*character);
  return character;
}

// Login must have taken an answer before, since m_NowLoginAck is read without a test. Where the
// answer has no unifyInfo or head, the character keeps its former level or head, and its name
// comes from loginData.
void LoginMgr::PerfectCharacterInfo(CharacterData& character) const {
  character.username = loginData.username;
  if (const auto& player = m_NowLoginAck->playerInfo; player && player->unifyInfo) {
    character.level = player->unifyInfo->cityLevel;
    if (const auto& head = player->unifyInfo->head) {
      character.username = head->name;
      TakeHead(character, *head);
    }
  }
  character.logintype = loginData.logintype;
  character.serverid = loginData.serverid;
  character.servername = ServerName(loginData.serverid);
  character.playerid = loginData.playerid;
  character.lastlogintime = GameTime::RrealtimeServerTime();
  character.action = CharacterAction::None;
}

// The kinds of login that lead to the account

void LoginMgr::SetAccountInfo(std::shared_ptr<AccountInfo> info) {
  m_AccountInfo = std::move(info);
  Account_BindingTypes.clear();
  // The kinds are cleared before this test, so a null info leaves none of the former ones behind.
  if (!m_AccountInfo) return;
  for (const auto& account : m_AccountInfo->accounts) Account_BindingTypes.push_back(account->userType);
}

void LoginMgr::AddBingInfo(const std::string& type) {
  if (std::ranges::count(Account_BindingTypes, type) == 0) Account_BindingTypes.push_back(type);
}

// For an unknown id the list is saved as it was, and the kind still joins the account's.
void LoginMgr::SaveLoginTypeRole(int64_t playerid, const std::string& logintype) {
  auto character = FindFirst(CacheAccounts.Account_List,
                             [playerid](const auto& known) { return known->playerid == playerid; });
  if (character) character->logintype = logintype;
  SaveAccounts();
  AddBingInfo(logintype);
}

// For the gateway

std::shared_ptr<ClientInfo> LoginMgr::GenerateClientInfo() const {
  Public::PlatformInfo& platform = Public::PlatformInfo::I();
  std::string language = QVW::Localization::LocalizationMgr::Language();
  return Schema::New(ClientInfo{
      .payType = "gplay",
      .openUDID = platform.GetUDID(),
      .platform = "ANDROID",
      .bundleID = QVW::AppInfo::BundleID(),
      .version = QVW::AppInfo::Version(),
      .osVersion = Engine::TheDevice().version,
      .deviceName = QV::Foundation::DeviceInfo(),
      .publisherChannel = "2",
      .localCountry = language,
      .localLanguage = language,
      .IP = QVW::Entrance::ClientIP(),
      .idfa = QVW::PlatformUtility::GetIDFA(),
      .idfv = QVW::PlatformUtility::GetIDFV(),
      .googleAid = platform.GetGAID(),
      .androidID = platform.GetAndroidID(),
      .deviceID = Engine::TheDevice().uniqueId,
      .macAddr = QVW::NetUtils::GetMacAddress(),
      .networkType = QVW::PlatformUtility::GetNetworkType(),
      .thirdPartDeviceID = QVW::OutsideServices::AttributionId(),
  });
}

AuthReq LoginMgr::GetCachedAuthReq() const {
  return {.userType = loginData.logintype,
          .userName = loginData.passport,
          .password = loginData.password,
          .cInfo = GenerateClientInfo(),
          .signature = HotFix::TheSettings().authSignature,
          .clientState = 1};
}

// Gathers what several steps left in loginData: GSAuth the token, DoLogin the account, GSAutoLogin
// the server, the name and, from the answer, the player. A character just created can thus be
// entered again by its id.
CharacterLoginReq LoginMgr::GetCachedLoginReq() const {
  return {.accessToken = loginData.accessToken,
          .name = loginData.username,
          .accountID = loginData.accountID,
          .serverID = loginData.serverid,
          .cInfo = GenerateClientInfo(),
          .playerID = loginData.playerid};
}

}  // namespace Logic
