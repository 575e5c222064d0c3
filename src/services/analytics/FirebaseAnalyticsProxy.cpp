#include "services/analytics/FirebaseAnalyticsProxy.h"

#include <utility>

#include "engine/base/Text.h"
#include "services/sdk/PhoneService.h"

namespace QVW {

namespace {

// Shared by everyone who asks: the callbacks gather here until the running check answers.
struct Check {
  bool isRunning = false;
  std::vector<std::function<void(const std::string&)>> waiting;
};
constinit Engine::Global<Check> check;

std::string StatusName(int32_t status) {
  static constexpr const char* names[] = {FirebaseGlobal::Available, "UnavailableDisabled",
                                          "UnavailableInvalid", "UnavilableMissing"};
  // Negative numbers are sorted out before the cast. Status 2 gives "UnavailableInvalid"; one
  // outside the table, such as 7, gives its digits.
  return status >= 0 && static_cast<size_t>(status) < std::size(names) ? names[status]
                                                                       : Engine::ToText(status);
}

}  // namespace

void FirebaseGlobal::CheckDependenciesAsync(std::function<void(const std::string&)> callback) {
  // Queued before the test below, so that a caller who finds a check running is still answered by
  // it.
  check->waiting.push_back(std::move(callback));
  Engine::Log("CheckDependenciesAsync.......IsCheckDependenciesing = " + Engine::ToText(check->isRunning));
  if (std::exchange(check->isRunning, true)) return;
  PhoneService<FirebasePort>::Get().CheckDependencies([](int32_t status) {
    // The list and the callbacks are handled on the main thread, whichever thread the answer comes
    // on.
    SDKMgr::RunOnMainThread([status] {
      // Reset, and the list emptied, before the callbacks run: one that asks again starts a new
      // check and does not change the list being walked.
      check->isRunning = false;
      auto waiting = std::exchange(check->waiting, {});
      Engine::Log("CheckDependenciesAsyncEnd.......Actions Count: " + Engine::ToText(waiting.size()));
      Engine::Round round;
      for (const auto& callback : waiting) round.Call([&] { callback(StatusName(status)); });
      round.End();
    });
  });
}

void FirebaseAnalyticsProxy::Init(const InitCallBack& cb, Text, Text, Text, bool,
                                  const std::vector<std::string>&) {
  // Only success is remembered. After a failure, another Init runs the check again.
  if (isReady) {
    if (cb) cb(ResultCode::OK, "", {});
    return;
  }
  FirebaseGlobal::CheckDependenciesAsync([this, cb](const std::string& status) {
    isReady = status == FirebaseGlobal::Available;
    if (!isReady) Engine::LogError("Could not resolve all Firebase dependencies: " + status);
    // On failure the caller gets the status name as the message.
    if (cb) cb(isReady ? ResultCode::OK : ResultCode::Error, isReady ? "" : status, {});
  });
}

FirebasePort& FirebaseAnalyticsProxy::Port() const {
  // A plain FirebasePort takes the calls until the check has succeeded, so the methods below need
  // no test of isReady. Nothing here keeps those calls to repeat them later.
  static FirebasePort nobody;
  return isReady ? PhoneService<FirebasePort>::Get() : nobody;
}

void FirebaseAnalyticsProxy::Trace(Text name, const SDKAnalyticsParameters& parameters) {
  SDKAnalyticsParameters known;
  // Text() only decides whether a parameter has a usable value; the parameter is passed on with
  // its type, so numbers stay numbers.
  for (const SDKAnalyticsParameter& parameter : parameters)
    if (parameter.Text()) known.push_back(parameter);
  Port().LogEvent(name, known);
}
void FirebaseAnalyticsProxy::TraceEvent(Text name, Text parameterName, int32_t value) {
  Trace(name, {{.VType = SDKAnalyticsParameter::P_TYPE_I, .ParameterName = parameterName, .ValueI = value}});
}
void FirebaseAnalyticsProxy::TraceEvent(Text name, Text parameterName, int64_t value) {
  Trace(name, {{.VType = SDKAnalyticsParameter::P_TYPE_L, .ParameterName = parameterName, .ValueL = value}});
}
void FirebaseAnalyticsProxy::TraceEvent(Text name, Text parameterName, double value) {
  Trace(name, {{.VType = SDKAnalyticsParameter::P_TYPE_D, .ParameterName = parameterName, .ValueD = value}});
}
void FirebaseAnalyticsProxy::TraceEvent(Text name, Text parameterName, Text value) {
  Trace(name, {{.VType = SDKAnalyticsParameter::P_TYPE_S, .ParameterName = parameterName, .ValueS = value}});
}

void FirebaseAnalyticsProxy::ResetAnalyticsData() { Port().ResetAnalyticsData(); }
void FirebaseAnalyticsProxy::SetAnalyticsCollectionEnabled(bool enabled) {
  Port().SetAnalyticsCollectionEnabled(enabled);
}
// The number is passed on as it comes, here and for the session timeout; no unit is converted.
void FirebaseAnalyticsProxy::SetMinimumSessionDuration(int64_t timeSpan) {
  Port().SetMinimumSessionDuration(timeSpan);
}
void FirebaseAnalyticsProxy::SetSessionTimeoutDuration(int64_t timeSpan) {
  Port().SetSessionTimeoutDuration(timeSpan);
}
void FirebaseAnalyticsProxy::SetUserId(Text userId) { Port().SetUserId(userId); }
void FirebaseAnalyticsProxy::SetUserProperty(Text name, Text property) {
  Port().SetUserProperty(name, property);
}

}  // namespace QVW
