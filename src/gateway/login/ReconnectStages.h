// The game goes on without its link, on the device. Now and then the same character logs in once more, unseen
// by the player: at once when somebody needs the gateway and fires TryReconnect, and else by itself.
#pragma once

#include <memory>

#include "gateway/login/GSSwitchMgr.h"
#include "net/gateway/NetConnector.h"

namespace cspb {
struct AuthAck;
struct LoginAck;
}  // namespace cspb

namespace GameState {

// Takes requests to the stage, and what its attempts come to further on.
struct HLReconnect : GSHandler {
  HLReconnect()
      : GSHandler{TEventType::TryReconnect, TEventType::ReconnectBegin, TEventType::ReconnectFail,
                  TEventType::ReconnectSuccess} {}
  void Handler(TEventType type, const Arguments& args) override;
};
using HLOfflinePlay = HLReconnect;

// Begins an attempt by itself: connects, authenticates again if the token has expired, logs in. A gateway
// that was started anew knows none of the old tokens: then it is asked for another one, once.
class GSReconnect : public GSBase<HLReconnect> {
 public:
  enum class ReconnectStep : int32_t { Idle, GateWay, Auth, Login };
  static constexpr int64_t STEP_TIMEOUT = 10000;  // milliseconds

  void Prepare() override;
  void Update() override;
  void Exit() override;
  virtual void TryReconnect();

 protected:
  void Listen();
  ReconnectStep m_step = ReconnectStep::Idle;

 private:
  void EnterStep(ReconnectStep step);
  bool IsAt(ReconnectStep step) const;
  void ConnectGateCallBack(QVW::SocketError code);
  void OnAuthAck(const cspb::AuthAck& answer);
  void OnLoginAck(const cspb::LoginAck& answer);
  void OnFail();

  int64_t m_stepEnterTime = 0;
  bool isTokenNew = false;  // of this attempt
};

// Tries by itself after some seconds, and then less and less often, down to once a minute. Between two
// attempts it takes requests: three of them, and then none until nobody has asked for five minutes.
class GSOfflinePlay : public GSReconnect {
 public:
  static constexpr int32_t MAX_RECONN_TIMES = 3;
  static constexpr int64_t DISABLE_INTERVAL = 300000;         // milliseconds
  static constexpr double firstPause = 5, longestPause = 60;  // seconds

  void Prepare() override;
  void Update() override;
  void TryReconnect() override;

 private:
  int64_t m_disableTime = 0;  // of the last refused request; 0 while none is refused
  int32_t m_reconnCount = 0;
  double pause = firstPause, nextAttempt = 0;  // by itself, in real time
};

}  // namespace GameState
