/*
 * Logs the same character in again over a new link, step by step: GateWay, then Auth if a token is
 * needed, then Login. Each answer is accepted only in its own step and begins the next one, while
 * Update ends a step that lasts too long. The outcome leaves as an event, which HLReconnect turns
 * into the play stage or a disconnect. GSOfflinePlay runs the same steps but adds its own
 * timetable and a limit on requests.
 */
#include "gateway/login/ReconnectStages.h"

#include <algorithm>

#include "Code/Framework/core/GameConfig.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "gateway/link/GameServer.h"
#include "gateway/link/MessageMgr.h"
#include "gateway/login/GSStateUtil.h"
#include "gateway/login/LoginMgr.h"
#include "gateway/login/LoginStages.h"

namespace GameState {

using namespace cspb;
using Common::EventMgr, Common::MessageMgr;
using HotFix_Project::GameConfig;  // whose time never goes back
using Logic::LoginMgr;

namespace {
// Indexed by the value of ReconnectStep, so the order must match the enumeration.
constexpr std::string_view stepNames[] = {"Idle", "GateWay", "Auth", "Login"};
}

void GSReconnect::Listen() {
  // The name "Reconnect" is the key under which Exit removes both handlers. They capture this, so
  // they must be gone before the stage is.
  MessageMgr::RegisterMsg<AuthAck>("Reconnect",
                                   [this](const std::shared_ptr<AuthAck>& answer) { OnAuthAck(*answer); });
  MessageMgr::RegisterMsg<LoginAck>("Reconnect",
                                    [this](const std::shared_ptr<LoginAck>& answer) { OnLoginAck(*answer); });
  SetPrepared();
}

void GSReconnect::Prepare() {
  GSBase::Prepare();
  Listen();
  TryReconnect();
}

void GSOfflinePlay::Prepare() {
  // Calls GSBase directly and not GSReconnect::Prepare, which would begin an attempt at once. Here
  // the first one comes after firstPause, 5 seconds.
  GSBase::Prepare();
  Listen();
  nextAttempt = Engine::Time().RealTime() + pause;
}

void GSReconnect::Exit() {
  MessageMgr::UnregisterMsg<AuthAck>("Reconnect");
  MessageMgr::UnregisterMsg<LoginAck>("Reconnect");
  GSBase::Exit();
}

void GSReconnect::EnterStep(ReconnectStep step) {
  m_step = step;
  // The timeout counts from here for each step, so an attempt of three steps may last about 30
  // seconds.
  m_stepEnterTime = GameConfig::LocalTime();
}

bool GSReconnect::IsAt(ReconnectStep step) const {
  // Reached by answers that come late, for example after a timeout has set the step to Idle. The
  // callers then drop them.
  if (m_step != step) Engine::LogWarning("invalid reconnect step");
  return m_step == step;
}

void GSReconnect::TryReconnect() {
  isTokenNew = false;
  // The step is set before connecting, because ConnectGateCallBack ignores a result that finds
  // another step.
  EnterStep(ReconnectStep::GateWay);
  EventMgr::FireEvent(TEventType::ReconnectBegin);
  GSStateUtil::DoConnectGate([this](QVW::SocketError code) { ConnectGateCallBack(code); });
}

void GSReconnect::ConnectGateCallBack(QVW::SocketError code) {
  if (!IsAt(ReconnectStep::GateWay)) return;
  Engine::LogWarning(Engine::Format("On Connect gateway back! {0}", {Common::NameOf(code)}));
  if (code != QVW::SocketError::Success) return OnFail();
  if (LoginMgr::I().IsAccessTokenExpired()) {
    EnterStep(ReconnectStep::Auth);
    GSStateUtil::DoReconnectAuth();
  } else {
    EnterStep(ReconnectStep::Login);
    GSStateUtil::DoReconnectLogin();
  }
}

void GSReconnect::OnAuthAck(const AuthAck& answer) {
  std::string code = Schema::NameOf(answer.errCode);
  Engine::LogWarning(Engine::Format("OnAuthAck:{0}", {code}));
  if (!IsAt(ReconnectStep::Auth)) return;
  if (answer.errCode != ErrCode::ErrCodeSuccess) {
    Engine::LogError(Engine::Format("[GSAuth] Failed to login auth, error code: {0}", {code}));
    return OnFail();
  }
  isTokenNew = true;
  EnterStep(ReconnectStep::Login);
  LoginMgr::I().loginData.accessToken = answer.accessToken;
  GSStateUtil::DoReconnectLogin();
}

void GSReconnect::OnLoginAck(const LoginAck& answer) {
  std::string code = Schema::NameOf(answer.errCode);
  Engine::LogWarning("OnLoginAck:" + code);
  if (!IsAt(ReconnectStep::Login)) return;
  Logic::CurrentLoginData& data = LoginMgr::I().loginData;
  if (answer.errCode != ErrCode::ErrCodeSuccess) {
    Engine::LogError(Engine::Format("Failed to login errorCode:{0} serverID:{1}  serverName:{2}",
                                    {code, data.serverid, data.servername}));
    // A refusal of the old token leads to one authentication and a second login. If that login is
    // refused too, isTokenNew is set and the attempt ends, so the two steps can't alternate
    // forever.
    if (isTokenNew) return OnFail();
    EnterStep(ReconnectStep::Auth);
    return GSStateUtil::DoReconnectAuth();
  }
  // Over somebody else's link this island would take the place of his.
  if (answer.playerID && answer.playerID != data.playerid) {
    // An answer with playerID 0 names nobody and is not held against the link.
    Engine::LogError(Engine::Format("The link is that of player {0}", {answer.playerID}));
    return OnFail();
  }
  EventMgr::FireEvent(TEventType::ReconnectSuccess);
}

void GSReconnect::OnFail() {
  // Idle comes before the event, so whoever hears of the failure finds no step running.
  EnterStep(ReconnectStep::Idle);
  EventMgr::FireEvent(TEventType::ReconnectFail);
}

void GSReconnect::Update() {
  // A step of exactly 10000 milliseconds is still allowed; it fails at the first update after
  // that.
  if (m_step == ReconnectStep::Idle || GameConfig::LocalTime() - m_stepEnterTime <= STEP_TIMEOUT) return;
  Engine::LogError(
      Engine::Format("reconnect step timeout, cur={0}", {stepNames[static_cast<size_t>(m_step)]}));
  OnFail();
}

void GSOfflinePlay::TryReconnect() {
  if (m_step != ReconnectStep::Idle) return Engine::LogError("already reconnecting");
  // Counts requests whether or not they succeed. Attempts that Update begins call the base method
  // and are not counted.
  if (m_reconnCount >= MAX_RECONN_TIMES) {
    Engine::LogWarning("reconnect has already failed too many times");
    m_disableTime = GameConfig::LocalTime();
    return;
  }
  m_reconnCount++;
  GSReconnect::TryReconnect();
}

void GSOfflinePlay::Update() {
  GSReconnect::Update();
  if (m_step != ReconnectStep::Idle) return;
  // The count starts over only after a refused request and a quiet interval; without a refusal
  // m_disableTime is 0 and the count stays.
  if (m_disableTime != 0 && GameConfig::LocalTime() - m_disableTime > DISABLE_INTERVAL)
    m_disableTime = m_reconnCount = 0;
  if (Engine::Time().RealTime() < nextAttempt) return;
  // The pause doubles from 5 to 10, 20 and 40 seconds, then stays at 60. It runs from the start of
  // an attempt, so after a slow failure the next one may already be due.
  pause = std::min(2 * pause, longestPause);
  nextAttempt = Engine::Time().RealTime() + pause;
  GSReconnect::TryReconnect();
}

void HLReconnect::Handler(TEventType type, const Arguments&) {
  switch (type) {
    case TEventType::TryReconnect:
      // The call is virtual: in GSOfflinePlay it passes through the limit on requests. In a stage
      // of another kind the request is dropped.
      if (auto* stage = GSSwitchMgr::CurrentStateAs<GSReconnect>()) stage->TryReconnect();
      break;
    case TEventType::ReconnectBegin:
      Engine::Log("reconnect begin!");
      break;
    case TEventType::ReconnectSuccess:
      Engine::Log("reconnect success!");
      GSSwitchMgr::AddStage(std::make_shared<GSGamePlay>());
      break;
    default:
      Engine::Log("reconnect failed!");
      // ReconnectFail ends here. The disconnect drops a link that may be half set up before the
      // next attempt connects.
      Common::GameServer::Disconnect();
  }
}

}  // namespace GameState
