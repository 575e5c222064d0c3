/*
 * Carries the login from the connection to the game, stage by stage. A stage's Prepare sends its
 * request; the method that takes the result fires an event and marks the stage as prepared. The HL
 * handlers hear the event and decide: they queue the next stage, report trouble or deal with a
 * lost link. GSGateway leads to GSAuth; after that LoginMgr::DoLogin queues GSAutoLogin, whose
 * success leads to GSGamePlay. What one stage learns reaches the next through LoginMgr and its
 * loginData.
 */
#include "gateway/login/LoginStages.h"

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/GamePrefs.h"
#include "Code/Framework/core/Settings.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "gateway/link/GameServer.h"
#include "gateway/link/MessageMgr.h"
#include "gateway/link/OutsideServices.h"
#include "gateway/login/GSStateUtil.h"
#include "gateway/login/GameTime.h"
#include "gateway/login/LoginEvents.h"
#include "gateway/login/LoginMgr.h"
#include "gateway/login/PlatformInfo.h"
#include "gateway/login/ReconnectStages.h"

namespace GameState {

using namespace cspb;
using Common::ArgumentAt, Common::EventMgr, Common::MessageMgr;
using HotFix_Project::GameFrame, HotFix_Project::GamePrefs;
using Logic::CharacterAction, Logic::CharacterData, Logic::LoginMgr;

namespace {

// Stands from the account's first character on until its login has succeeded, whatever becomes of the answers.
constexpr const char* newAccount = "AccountIsNew";

// After these codes OnLoginAck drops the kept authentication; after any other failure it stays and
// can serve another attempt.
bool IsTokenRefused(ErrCode code) {
  return code == ErrCode::ErrCodePfLoginFail || code == ErrCode::ErrCodePfCharacterCreateFailed;
}

template <class Event>
void TellModules(const Arguments& args) {
  Event event;
  event.args = args;
  GameFrame::DispatchEvent(event);
}

}  // namespace

// The connection

void GSGateway::Prepare() {
  GSBase::Prepare();
  patience.Begin();
  GSStateUtil::DoConnectGate([this](QVW::SocketError code) { ConnectGateCallBack(code); });
}

// Acts only while the result is outstanding. It breaks the link first and then reports TimedOut
// through the ordinary callback, so HLGateway hears of a timeout as of any other failure.
void GSGateway::Update() {
  if (Prepared() || !patience.Ends()) return;
  Common::GameServer::Disconnect();  // the attempt ends without a word
  ConnectGateCallBack(QVW::SocketError::TimedOut);
}

void GSGateway::ConnectGateCallBack(QVW::SocketError code) {
  Engine::LogWarning(Engine::Format("On Connect gateway back! {0}", {Common::NameOf(code)}));
  EventMgr::FireEvent(TEventType::GatewayLogin, {code == QVW::SocketError::Success, code});
  SetPrepared();
}

void HLGateway::Handler(TEventType, const Arguments& args) {
  if (!ArgumentAt<bool>(args, 0)) {
    Engine::LogError("Failed to Connect Gateway!");
    return GSStateUtil::TellTrouble("登录网关失败 继续登录网关");
  }
  LoginMgr& login = LoginMgr::I();
  auto last = login.GetLastCharacter();
  // Nobody here knows the password of another kind of account.
  if (last && last->logintype != Logic::LoginAuthType::Anonymous)
    return GSStateUtil::TellTrouble("平台认证失败，点击重新认证");
  // These three must stand in loginData before GetCachedAuthReq copies them into the request.
  login.loginData.logintype = Logic::LoginAuthType::Anonymous;
  login.loginData.passport = Public::PlatformInfo::I().GetUDID();
  login.loginData.password = HotFix::TheSettings().anonymousPassword;
  GSSwitchMgr::AddStage(std::make_shared<GSAuth>(login.GetCachedAuthReq()));
}

// The authentication

void GSAuth::Prepare() {
  GSAsking::Prepare();
  // Registered before the request is sent, so that the answer can't come while nobody listens for
  // it.
  MessageMgr::RegisterMsg<AuthAck>("Login",
                                   [this](const std::shared_ptr<AuthAck>& answer) { OnAuthReqAck(answer); });
  Engine::LogWarning("GSAuth-userType:" + AuthType.userType);
  Engine::LogWarning("GSAuth-userName:" + AuthType.userName);
  GSStateUtil::Ask(AuthType);
}

void GSAuth::Exit() {
  // The registered handler holds a bare pointer to this stage, so it must go before the stage
  // does.
  MessageMgr::UnregisterMsg<AuthAck>("Login");
  GSAsking::Exit();
}

void GSAuth::OnAuthReqAck(const std::shared_ptr<AuthAck>& answer) {
  std::string code = Schema::NameOf(answer->errCode);
  Engine::LogWarning(Engine::Format("OnAuthAck:{0}", {code}));
  bool isSuccess = answer->errCode == ErrCode::ErrCodeSuccess;
  // The tables are replaced only on success; a refusal leaves those of the last good
  // authentication.
  if (isSuccess) {
    LoginMgr& login = LoginMgr::I();
    login.m_Servers.Clear();
    login.m_Characters.Clear();
    for (const auto& server : answer->servers) login.m_Servers.Set(server->serverID, server);
    for (const auto& character : answer->characters) login.m_Characters.Set(character->playerID, character);
    login.loginData.accessToken = answer->accessToken;
  } else {
    Engine::LogError(Engine::Format("[GSAuth] Failed to login auth, error code: {0}", {code}));
  }
  // HLAuth reads the flag at place 0 and the answer at place 2, so the order of these arguments is
  // fixed.
  EventMgr::FireEvent(TEventType::AuthLogin, {isSuccess, answer->errCode, IMessage(answer)});
  SetPrepared();
}

void HLAuth::Handler(TEventType type, const Arguments& args) {
  if (type == TEventType::GatewayDisconnect) return GSStateUtil::OnLinkLost();
  if (ArgumentAt<bool>(args, 0)) {
    // Comes before TellModules, so that a module hearing ME_AuthLogin finds the new answer in
    // LoginMgr.
    LoginMgr::I().SetAuthData(ArgumentAt<IMessage>(args, 2).As<AuthAck>());
  } else {
    Engine::LogError("Failed to Auth!");
    GSStateUtil::TellTrouble("平台认证失败，点击重新认证");
  }
  TellModules<HotFix_Project::VQD::ME_AuthLogin>(args);
}

// The character

void GSAutoLogin::Prepare() {
  GSAsking::Prepare();
  MessageMgr::RegisterMsg<LoginAck>("Login",
                                    [this](const std::shared_ptr<LoginAck>& answer) { OnLoginAck(answer); });
  MessageMgr::RegisterMsg<AccountAck>("Login", [](const std::shared_ptr<AccountAck>& answer) {
    Engine::LogWarning("OnAccountAck:" + Schema::NameOf(answer->errCode));
    LoginMgr::I().SetAccountInfo(answer->accountInfo);
  });
  DoLogin();
}

void GSAutoLogin::Exit() {
  MessageMgr::UnregisterMsg<LoginAck>("Login");
  MessageMgr::UnregisterMsg<AccountAck>("Login");
  GSAsking::Exit();
}

// An attempt that still waits for its answer has not failed. LoginMgr::DoLogin relies on this to
// refuse a second attempt while one runs and to allow it after a failure.
bool GSAutoLogin::HasFailed() const { return Prepared() && !LoginMgr::I().IsLogin(); }

// Chooses between creating a character and entering with one. No character, or a LoginServer wish
// on an account without characters, creates the account's first; a CreatRole wish adds one on its
// server; a LoginServer wish otherwise enters with the account's first character. Everything else
// enters with the given character, even a wish whose serverid is below 1.
void GSAutoLogin::DoLogin() {
  LoginMgr& login = LoginMgr::I();
  const auto& character = m_LoginData.characterData;
  const auto& account = m_LoginData.authAck;
  bool isNewAccount = false;
  IMessage request;
  auto actsOnServer = [&](CharacterAction action) {
    return character->action == action && character->serverid >= 1;
  };
  if (!character) {
    isNewAccount = true;
    account->recommandServer = login.selectGameServer;
    request = Create(login.selectGameServer, "第一次登陆创建角色");
  } else if (actsOnServer(CharacterAction::CreatRole)) {
    request = Create(character->serverid, "游戏内创建角色");
  } else if (actsOnServer(CharacterAction::LoginServer) && account->characters.empty()) {
    isNewAccount = true;
    request = Create(character->serverid, "第一次登陆创建角色");
  } else if (actsOnServer(CharacterAction::LoginServer)) {
    const Character& first = *account->characters[0];
    request = Enter(first.playerID, first.serverID, first.meta ? first.meta->name : "");
  } else {
    // The server goes into the character too, since OnLoginSuccess stores a plain one without
    // filling it in again.
    character->serverid = login.selectGameServer;
    request = Enter(character->playerid, character->serverid, character->username);
  }
  if (isNewAccount) {
    GamePrefs::SetInt(newAccount, 1);
    GamePrefs::Save();
  }
  // Asks for the key, not isNewAccount: if the first answer got lost, the next attempt may find a
  // character on the account and still counts as the first login.
  login.isFirstLogin = GamePrefs::HasKey(newAccount);
  Engine::Log(Engine::Format("GSAutoLogin serverID：{0}", {m_LastServerID}));
  // Create or Enter has set m_LastServerID by now. If the authentication doesn't list that server,
  // nothing is sent, and as no answer will come, the stage is marked as prepared here.
  if (!login.FindServerById(m_LastServerID)) {
    login.ForgetAuthData();  // another one may offer the server
    GSStateUtil::TellTrouble("无法登录服务器,点击重试");
    return SetPrepared();
  }
  login.loginData.serverid = m_LastServerID;
  GSStateUtil::Ask(request);
  if (isNewAccount) QVW::OutsideServices::OnNewAccount();
}

// Besides building the request, notes the server, which DoLogin checks, and the new name, which
// PerfectCharacterInfo falls back on. The occasion is only for the log.
IMessage GSAutoLogin::Create(int32_t serverID, const char* occasion) {
  LoginMgr& login = LoginMgr::I();
  const AuthAck& account = *m_LoginData.authAck;
  m_LastServerID = serverID;
  login.loginData.username = LoginMgr::GetFirstName();
  Engine::LogWarning(Engine::Format("DoLogin {0}:accountID:{1} serverID:{2} serverName:{3}",
                                    {occasion, account.accountID, serverID, login.ServerName(serverID)}));
  return CharacterCreateReq{.accessToken = account.accessToken,
                            .name = login.loginData.username,
                            .accountID = account.accountID,
                            .serverID = serverID,
                            .cInfo = login.GenerateClientInfo()};
}

IMessage GSAutoLogin::Enter(int64_t playerID, int32_t serverID, const std::string& name) {
  LoginMgr& login = LoginMgr::I();
  const AuthAck& account = *m_LoginData.authAck;
  m_LastServerID = serverID;
  login.loginData.username = name;
  Engine::LogWarning(Engine::Format("DoLogin 用已有角色登录:  playerID:{0} serverID:{1} serverName:{2}",
                                    {playerID, serverID, login.ServerName(serverID)}));
  return CharacterLoginReq{.accessToken = account.accessToken,
                           .name = name,
                           .accountID = account.accountID,
                           .serverID = serverID,
                           .cInfo = login.GenerateClientInfo(),
                           .playerID = playerID};
}

void GSAutoLogin::OnLoginAck(const std::shared_ptr<LoginAck>& answer) {
  Logic::CurrentLoginData& data = LoginMgr::I().loginData;
  std::string code = Schema::NameOf(answer->errCode);
  Engine::LogWarning("OnLoginAck:" + code);
  bool isSuccess = answer->errCode == ErrCode::ErrCodeSuccess;
  if (isSuccess) {
    LoginMgr::SaveLastLoginServerId(m_LastServerID);
    // For a new character this is where its id first becomes known; the stored record and repeated
    // logins take it from here.
    data.playerid = answer->playerID;
  } else {
    Engine::LogError(Engine::Format("Failed to login errorCode:{0} serverID:{1}  serverName:{2}",
                                    {code, data.serverid, data.servername}));
    if (IsTokenRefused(answer->errCode)) LoginMgr::I().ForgetAuthData();
  }
  // Must precede OnLoginSuccess: HLAutoLogin passes the answer to LoginMgr::Login, and
  // PerfectCharacterInfo reads it there.
  EventMgr::FireEvent(TEventType::CharacterLogin, {isSuccess, answer->errCode, IMessage(answer)});
  if (isSuccess) OnLoginSuccess();
  SetPrepared();
}

void GSAutoLogin::OnLoginSuccess() {
  LoginMgr& login = LoginMgr::I();
  EventMgr::FireEvent(TEventType::LoginSucceed);
  GameTime::SyncServerTime();
  std::shared_ptr<CharacterData>& character = m_LoginData.characterData;
  if (!character) {
    character = login.CreatCharacterByLoginData();
  } else if (character->action != CharacterAction::None) {
    // Also sets the action to None, without which SaveCacheCharacter would drop the character
    // instead of storing it.
    login.PerfectCharacterInfo(*character);
  }
  // Comes before SaveCacheCharacter, whose GamePrefs::Save then covers the deletion as well.
  // isFirstLogin keeps its value.
  GamePrefs::DeleteKey(newAccount);
  login.SaveCacheCharacter(character);
  Engine::Log(
      Engine::Format("OnLoginSuccess serverid={0},playerid={1}", {character->serverid, character->playerid}));
  QVW::OutsideServices::OnLogin();
}

void HLAutoLogin::Handler(TEventType type, const Arguments& args) {
  if (type == TEventType::GatewayDisconnect) return GSStateUtil::OnLinkLost();
  if (type != TEventType::CharacterLogin) return;
  LoginMgr& login = LoginMgr::I();
  if (ArgumentAt<bool>(args, 0)) {
    // From here on IsLogin holds, before GSGamePlay is queued and before the modules are told.
    login.Login(ArgumentAt<IMessage>(args, 2).As<LoginAck>());
    QVW::OutsideServices::OnNameKnown();
    GSSwitchMgr::AddStage(std::make_shared<GSGamePlay>());
  } else {
    Engine::LogError("Failed to AutoLogin!");
    GSStateUtil::TellTrouble("角色登录失败，点击重新登录");
  }
  TellModules<HotFix_Project::VQD::ME_CharacterLogin>(args);
}

// The game

void GSGamePlay::Prepare() {
  GSBase::Prepare();
  // Nothing is asked of the gateway here, so there is no answer to wait for.
  SetPrepared();
  // A link that ended with its last answer was lost before this stage could hear of it.
  if (!Common::GameServer::IsConnected() && !GSSwitchMgr::Awaits<GSOfflinePlay>())
    GSSwitchMgr::AddStage(std::make_shared<GSOfflinePlay>());
}

// Whatever event arrives here leads to GSOfflinePlay; neither its type nor its arguments matter.
void HLGamePlay::Handler(TEventType, const Arguments&) {
  GSSwitchMgr::AddStage(std::make_shared<GSOfflinePlay>());
}

}  // namespace GameState
