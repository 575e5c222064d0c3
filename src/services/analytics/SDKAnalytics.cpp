/*
 * Passes each analytics call to the proxy of its mode, which To looks up anew every time. If the
 * SDK is absent, the mode is closed in the editor or no proxy serves it, To gives a shared proxy
 * whose methods do nothing, so most callers need no checks. Init and GetADID treat a closed mode
 * on their own, because their callers wait for an answer.
 */
#include "services/analytics/SDKAnalytics.h"

#include "engine/base/Text.h"

namespace QVW {

using Analytics::Proxy;

// Reads only the value that VType names. VType is a plain number, so it can hold one outside the
// enum: 4 gives ValueS, 7 gives none.
std::optional<std::string> SDKAnalyticsParameter::Text() const {
  switch (VType) {
    case P_TYPE_I:
      return Engine::ToText(ValueI);
    case P_TYPE_L:
      return Engine::ToText(ValueL);
    case P_TYPE_D:
      return Engine::ToText(ValueD);
    case P_TYPE_S:
      return ValueS;
    default:
      return std::nullopt;
  }
}

namespace {

// On a device every mode is open once the SDK is there; elsewhere only AWS and Kinesis are.
bool IsOpen(SDKAnalytics::Mode mode) {
  return SDKAnalytics::CheckInst() && (IsDeviceRun() || SDKAnalytics::ModeSupportEditor(mode));
}

// The one that serves the mode, or one that does nothing.
Proxy& To(SDKAnalytics::Mode mode) {
  // Mode{} is 0 while the real modes begin at 1, so this one bears no service's number.
  static Proxy nobody(SDKAnalytics::Mode{});
  Proxy* proxy = IsOpen(mode) ? Proxy::P(mode) : nullptr;
  return proxy ? *proxy : nobody;
}

}  // namespace

void SDKAnalytics::Init(Mode mode, const InitCallBack& cb, Text first, Text second, Text third,
                        bool debugMode, const std::vector<std::string>& extraInitArgs) {
  // With the SDK present but the mode closed, such as Firebase in the editor, the caller hears OK
  // at once and can go on. In the other cases without a proxy, the empty Init takes the call and
  // cb is not run.
  if (CheckInst() && !IsOpen(mode) && cb) return cb(ResultCode::OK, "", {});
  To(mode).Init(cb, first, second, third, debugMode, extraInitArgs);
}

// The letter at the end of the names below fixes the value's type, and with it the overload of the
// proxy that is called.
void SDKAnalytics::TraceEvent(Mode mode, Text name) { To(mode).TraceEvent(name); }
void SDKAnalytics::TraceEventI(Mode mode, Text name, Text parameterName, int32_t value) {
  To(mode).TraceEvent(name, parameterName, value);
}
void SDKAnalytics::TraceEventL(Mode mode, Text name, Text parameterName, int64_t value) {
  To(mode).TraceEvent(name, parameterName, value);
}
void SDKAnalytics::TraceEventD(Mode mode, Text name, Text parameterName, double value) {
  To(mode).TraceEvent(name, parameterName, value);
}
void SDKAnalytics::TraceEventS(Mode mode, Text name, Text parameterName, Text value) {
  To(mode).TraceEvent(name, parameterName, value);
}
void SDKAnalytics::TraceEventList(Mode mode, Text name, const SDKAnalyticsParameters& parameters) {
  To(mode).TraceEvent(name, parameters);
}

// The Firebase, Kinesis and AWS proxies override none of the six session parameter methods, so for
// these modes they do nothing.
void SDKAnalytics::AddSessionPartnerParameter(Mode mode, Text key, Text value) {
  To(mode).AddSessionPartnerParameter(key, value);
}
void SDKAnalytics::AddSessionCallbackParameter(Mode mode, Text key, Text value) {
  To(mode).AddSessionCallbackParameter(key, value);
}
void SDKAnalytics::RemoveSessionPartnerParameter(Mode mode, Text key) {
  To(mode).RemoveSessionPartnerParameter(key);
}
void SDKAnalytics::RemoveSessionCallbackParameter(Mode mode, Text key) {
  To(mode).RemoveSessionCallbackParameter(key);
}
void SDKAnalytics::ResetSessionPartnerParameters(Mode mode) { To(mode).ResetSessionPartnerParameters(); }
void SDKAnalytics::ResetSessionCallbackParameters(Mode mode) { To(mode).ResetSessionCallbackParameters(); }

// From here to SetUserProperty the Firebase proxy has its own versions; Kinesis and AWS keep the
// empty ones.
void SDKAnalytics::ResetAnalyticsData(Mode mode) { To(mode).ResetAnalyticsData(); }
void SDKAnalytics::SetAnalyticsCollectionEnabled(Mode mode, bool enabled) {
  To(mode).SetAnalyticsCollectionEnabled(enabled);
}
void SDKAnalytics::SetMinimumSessionDuration(Mode mode, int64_t timeSpan) {
  To(mode).SetMinimumSessionDuration(timeSpan);
}
void SDKAnalytics::SetSessionTimeoutDuration(Mode mode, int64_t timeSpan) {
  To(mode).SetSessionTimeoutDuration(timeSpan);
}
void SDKAnalytics::SetUserId(Mode mode, Text userId) { To(mode).SetUserId(userId); }
void SDKAnalytics::SetUserProperty(Mode mode, Text name, Text property) {
  To(mode).SetUserProperty(name, property);
}

// Does not use To, whose idle proxy would answer "" and hide the difference between a closed mode
// ("") and an open one without a proxy (none).
std::optional<std::string> SDKAnalytics::GetADID(Mode mode) {
  if (!IsOpen(mode)) return "";
  Proxy* proxy = Proxy::P(mode);
  return proxy ? std::optional(proxy->GetADID()) : std::nullopt;
}

}  // namespace QVW
