/*
 * Keeps the server's clock going between heartbeats and notices by the same heartbeats when a link
 * hangs. Update sends a request once per cycle while the player is logged in and connected.
 * OnHeartBeatAck stores the server's time, the moment it came and half the round trip, and
 * RrealtimeServerTime counts on from these three. An answer that stays out too long drops the
 * link. Init registers with EventMgr and MessageMgr, so both must have been set up before.
 */
#include "gateway/login/GameTime.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numeric>
#include <vector>

#include "Code/Framework/texts/TimeUtils.h"
#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "gateway/link/EventMgr.h"
#include "gateway/link/GameServer.h"
#include "gateway/link/MessageMgr.h"
#include "gateway/login/GSSwitchMgr.h"
#include "gateway/login/LoginMgr.h"
#include "gateway/login/PlatformInfo.h"

using Common::EventMgr, Common::MessageMgr, Common::TEventType;
using Logic::LoginMgr;

namespace {

constexpr const char* listener = "GameTime";
// So large that taking off the length of a frame leaves it unchanged; a timer set to it doesn't
// run out.
constexpr float never = std::numeric_limits<float>::max();

struct State {
  double LastHeartBeatAckTime = 0;  // seconds since the start
  double Delay = 0;                 // milliseconds, as the samples
  // The largest value stands for no pause yet: the difference in DurationSinceLastAppPause is then
  // negative and becomes 0.
  int64_t m_LocalTimeStampOnLastAppPause = std::numeric_limits<int64_t>::max();
  int64_t m_ServerTimestamp = 0;
  float m_TimerHeartBeatCycle = GameTime::HEART_BEAT_CYCLE;
  float m_TimerHeartBeatTimeout = never;  // until an answer counts as missed
  std::vector<double> m_DelaySamples;     // the oldest first
  bool m_HeartBeatTimeoutMark = false;    // an answer was missed, and none has come since
};
constinit Engine::Global<State> state;

double RealTimeSinceStart() { return Engine::Time().RealTime(); }

// The average of the samples, without those that took far longer than usual.
void UpdateDelayTime() {
  std::vector<double> samples = state->m_DelaySamples;
  if (samples.size() < 3) {
    // Too few for a median, so the oldest sample counts alone: 40 and 60 give 40, not 50.
    state->Delay = samples.empty() ? 0 : samples[0];
    return;
  }
  std::ranges::sort(samples);
  double median = samples[samples.size() / 2];
  // Drops what is above two and a half times the median. Of 40, 50, 60 and 400 the median is 60,
  // the upper of the middle two; 400 is over 150 and goes, and the delay becomes 50. A median
  // below zero fails its own test, which is how the list can end up empty.
  std::erase_if(samples, [median](double sample) { return sample - median > 1.5 * median; });
  if (samples.empty()) return;  // a clock that went back: what is known stays
  state->Delay = std::accumulate(samples.begin(), samples.end(), 0.0) / static_cast<double>(samples.size());
}

void OnHeartBeatAck(const cspb::HeartBeatAck& answer) {
  state->LastHeartBeatAckTime = RealTimeSinceStart();
  int64_t now = Engine::Time().UtcMilliseconds();
  Engine::Log(Engine::Format("[GameTime] HeartBeatAck: {0}.", {now}));
  // Has to be read before the next line stores the new time, because 0 is what marks it as
  // unknown.
  bool isFirst = state->m_ServerTimestamp == 0;
  state->m_ServerTimestamp = answer.serverTS;
  auto& samples = state->m_DelaySamples;
  // Makes room for the new sample, which is half the time since clientTS: a request of 1000
  // answered at 1080 gives 40. SyncServerTime must take its stamp from the same UTC clock.
  if (samples.size() >= GameTime::DELAY_SAMPLE_COUNT) samples.erase(samples.begin());
  // As it came from outside, it may be any number.
  samples.push_back((static_cast<double>(now) - static_cast<double>(answer.clientTS)) * 0.5);
  UpdateDelayTime();
  state->m_HeartBeatTimeoutMark = false;
  state->m_TimerHeartBeatTimeout = never;
  Engine::Log("OnHeartBeatAck ServerTime" +
              HotFix_Project::TimeUtils::GetDateTime(GameTime::Time()).Format("yyyy_MM_dd_hh:mm:ss"));
  // Told last, when the time and the delay are both in place and can already be asked for.
  if (isFirst) Public::PlatformInfo::I().OnServerTimeKnown();
}

void OnResume() {
  if (GameState::GSSwitchMgr::IsCurrentStageNeedHandleNetDisconnectByHeartBeat() &&
      !state->m_HeartBeatTimeoutMark)
    GameTime::SyncServerTime();
}

}  // namespace

void GameTime::Init() {
  // Only this outlives another Init. The server's time is unknown again, so the next answer counts
  // as the first and PlatformInfo is told once more.
  double lastAnswer = state->LastHeartBeatAckTime;
  *state = {.LastHeartBeatAckTime = lastAnswer};
  MessageMgr::RegisterMsg<cspb::HeartBeatAck>(
      listener, [](const std::shared_ptr<cspb::HeartBeatAck>& answer) { OnHeartBeatAck(*answer); });
  EventMgr::RegisterEvent(
      TEventType::ApplicationPause, [](const auto&) { state->m_LocalTimeStampOnLastAppPause = LocalTime(); },
      listener);
  EventMgr::RegisterEvent(TEventType::ApplicationResume, [](const auto&) { OnResume(); }, listener);
}

void GameTime::DeInit() {
  MessageMgr::UnregisterMsg<cspb::HeartBeatAck>(listener);
  EventMgr::UnregisterEvent(listener);
  // The delay and the server's time stay, so the clock can still be read afterwards.
  state->m_DelaySamples.clear();
}

void GameTime::Update() {
  if (!LoginMgr::I().IsLogin()) return;
  if (!Common::GameServer::IsConnected()) {
    state->m_TimerHeartBeatTimeout = never;  // nobody is asked
    return;
  }
  state->m_TimerHeartBeatTimeout -= Engine::Time().delta;
  state->m_TimerHeartBeatCycle -= Engine::Time().delta;
  if (state->m_TimerHeartBeatCycle <= 0) {
    state->m_TimerHeartBeatCycle = HEART_BEAT_CYCLE;
    // This wait must be shorter than the cycle. Otherwise each new request would push the deadline
    // away before it is reached, and a hanging link would go unnoticed.
    state->m_TimerHeartBeatTimeout = HEART_BEAT_LONGEST_WAITING_TIME;
    SyncServerTime();
  }
  if (state->m_TimerHeartBeatTimeout <= 0) {
    state->m_TimerHeartBeatTimeout = never;
    // Stays set until an answer comes; up to then OnResume sends no request.
    state->m_HeartBeatTimeoutMark = true;
    Engine::LogError("HeartBeat ack timeout! restart game");
    Common::GameServer::Disconnect();  // it hangs, and would take what is saved for nothing
  }
}

// Only asks. The wait for the answer is timed by Update, so a call from elsewhere starts no
// timeout.
void GameTime::SyncServerTime() {
  int64_t now = Engine::Time().UtcMilliseconds();
  Engine::Log(Engine::Format("[GameTime] HeartBeatReq: {0}.", {now}));
  MessageMgr::Send(cspb::HeartBeatReq{.clientTS = now});
}

int64_t GameTime::RrealtimeServerTime() {
  // The time since the start is in seconds, the rest in milliseconds. With a server time of
  // 500000, an answer 2 seconds old and a delay of 40, the result is 502040.
  const double passed = (RealTimeSinceStart() - state->LastHeartBeatAckTime) * 1000;
  return Engine::SaturateToInt64(static_cast<double>(state->m_ServerTimestamp) + passed + state->Delay);
}

bool GameTime::IsKnown() { return state->m_ServerTimestamp != 0; }

int64_t GameTime::LocalTime() { return Engine::Time().LocalMilliseconds(); }
double GameTime::Delay() { return state->Delay; }

int64_t GameTime::DurationSinceLastAppPause() {
  // A pause at 10000 asked about at 13000 gives 3000 milliseconds. A local clock set back in
  // between gives 0 and not a negative time.
  return std::max<int64_t>(0, LocalTime() - state->m_LocalTimeStampOnLastAppPause);
}
