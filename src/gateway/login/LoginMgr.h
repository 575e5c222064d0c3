// The client's memory of its login at the gateway: the answers it got, the character it enters with, and the
// account's characters, which the device remembers from run to run. It asks nobody anything: the login's
// stages do (GSSwitchMgr.h), by what stands here.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "gateway/link/Ins.h"
#include "schema/client.h"
#include "schema/cspb.h"

namespace Logic {

using Client::AccountSaveData, Client::CharacterData;
using CharacterAction = CharacterData::CharacterAction;

// By what an account logs in.
struct LoginAuthType {
  static constexpr const char* Anonymous = "anonymous";
  static constexpr const char* Facebook = "facebook";
  static constexpr const char* GooglePlay = "googleplay";
  static constexpr const char* GooglePlus = "googleplus";
  static constexpr const char* WeiXin = "openweixin";
  static constexpr const char* QQ = "qq";
  static constexpr const char* WeiBo = "weibo";
  static constexpr const char* GameCenter = "gamecenter";

  // The platform's numbers for some of them; 0 stands for all others.
  static int32_t GetSDKLoginType(std::string_view type);
  static std::string GetAuthType(int32_t number);
};

// The login in progress, or the one that stands.
struct CurrentLoginData {
  std::string username, logintype = LoginAuthType::Anonymous;
  std::string passport, password;
  int32_t serverid = 0;
  std::string servername;
  int64_t accountID = 0, playerid = 0;
  std::string accessToken;

  void Reset() { *this = {}; }
  std::string PfAuthUser() const { return logintype + ":" + passport; }
};

class LoginMgr : public THelper::Ins<LoginMgr> {
 public:
  bool isFirstLogin = false;       // the last login made the account's first character
  int32_t selectGameServer = 401;  // for the next login
  CurrentLoginData loginData;
  std::string trouble;  // why the login stands still, as a text's key; none while all is well
  Engine::OrderedMap<int32_t, std::shared_ptr<cspb::Server>> m_Servers;        // of the last authentication
  Engine::OrderedMap<int64_t, std::shared_ptr<cspb::Character>> m_Characters;  // likewise

  void Init();

  // The authentication's answer; none before the first.
  const std::shared_ptr<cspb::AuthAck>& NowAuthAck() const { return m_NowAuthAck; }
  // Also takes its characters into the device's memory.
  void SetAuthData(std::shared_ptr<cspb::AuthAck> auth);
  void ForgetAuthData() { m_NowAuthAck = nullptr; }
  bool IsAccessTokenExpired() const;

  // The character login's answer; the heartbeat runs while there is a good one.
  void Login(std::shared_ptr<cspb::LoginAck> ack) { m_NowLoginAck = std::move(ack); }
  void Logout() { m_NowLoginAck = nullptr; }
  bool IsLogin() const { return m_NowLoginAck && m_NowLoginAck->errCode == cspb::ErrCode::ErrCodeSuccess; }

  // Enters with the latest character, with the account's first, or with a new one.
  void DoLogin();

  // Servers, of the kept authentication: none before it.
  std::shared_ptr<cspb::Server> FindServerById(int32_t serverid) const;
  std::string ServerName(int32_t serverid) const;
  std::vector<std::shared_ptr<cspb::Server>> GetSeverList(
      bool includeself) const;  // else without known characters
  static int32_t GetLastLoginServerId();
  static void SaveLastLoginServerId(int32_t serverID);

  // The characters that the device remembers, the latest login first.
  std::vector<std::shared_ptr<CharacterData>>& GetCacheAccounts() { return CacheAccounts.Account_List; }
  std::shared_ptr<CharacterData> GetLastCharacter() const;
  std::shared_ptr<CharacterData> FindRoleBySeverId(int32_t serverid) const;
  void SetCharacterOrder(const std::shared_ptr<CharacterData>& character, int32_t order);
  void SaveCacheCharacter(const std::shared_ptr<CharacterData>& character);
  void DeleteCacheByAction(CharacterAction action);
  void SaveAccounts() const;
  void ClearCacheAccounts();
  // The one that has just logged in.
  std::shared_ptr<CharacterData> CreatCharacterByLoginData() const;
  void PerfectCharacterInfo(CharacterData& character) const;

  // The kinds of login that lead to the same account.
  std::vector<std::string> Account_BindingTypes;
  void SetAccountInfo(std::shared_ptr<cspb::AccountInfo> info);
  void AddBingInfo(const std::string& type);
  void SaveLoginTypeRole(int64_t playerid, const std::string& logintype);

  // For the gateway: what runs here, and the last login once more.
  std::shared_ptr<cspb::ClientInfo> GenerateClientInfo() const;
  cspb::AuthReq GetCachedAuthReq() const;
  cspb::CharacterLoginReq GetCachedLoginReq() const;
  static std::string GetFirstName();  // for a new character

 private:
  void LoadCacheAccounts();

  std::shared_ptr<cspb::AuthAck> m_NowAuthAck;
  std::shared_ptr<cspb::LoginAck> m_NowLoginAck;
  std::shared_ptr<cspb::AccountInfo> m_AccountInfo;
  AccountSaveData CacheAccounts;
};

}  // namespace Logic
