// What the client tells services that count: events, sessions, and by which advertisement the player came.
// Calls that cannot reach a service are dropped without a word.
#pragma once

#include <any>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "services/sdk/ServiceFacade.h"

namespace QVW {

// One named value of an event; VType says which of the values counts.
struct SDKAnalyticsParameter {
  enum Type : int32_t { P_TYPE_I = 1, P_TYPE_L, P_TYPE_D, P_TYPE_S };
  int32_t VType = P_TYPE_I;
  std::string ParameterName;
  int32_t ValueI = 0;
  int64_t ValueL = 0;
  double ValueD = 0;
  std::string ValueS;

  std::optional<std::string> Text() const;  // none for a type that there is not
};
using SDKAnalyticsParameters = std::vector<SDKAnalyticsParameter>;

struct SDKAnalytics {
  enum class Mode : int32_t { Firebase = 1, Facebook, AWS, Kinesis, Adjust, AppsFlyer };
  enum class ResultCode : int32_t { OK = 1, Error };
  using InitCallBack = std::function<void(ResultCode code, const std::string& msg, const std::any& data)>;
  using Text = const std::string&;

  static bool CheckInst() { return SDKMgr::HasSDK("SDKAnalytics"); }
  static bool ModeSupportEditor(Mode mode) { return mode == Mode::AWS || mode == Mode::Kinesis; }

  // What the three texts mean is up to the service.
  static void Init(Mode mode, const InitCallBack& cb, Text first, Text second, Text third, bool debugMode,
                   const std::vector<std::string>& extraInitArgs = {});

  static void TraceEvent(Mode mode, Text name);
  static void TraceEventI(Mode mode, Text name, Text parameterName, int32_t value);
  static void TraceEventL(Mode mode, Text name, Text parameterName, int64_t value);
  static void TraceEventD(Mode mode, Text name, Text parameterName, double value);
  static void TraceEventS(Mode mode, Text name, Text parameterName, Text value);
  static void TraceEventList(Mode mode, Text name, const SDKAnalyticsParameters& parameters);

  static void AddSessionPartnerParameter(Mode mode, Text key, Text value);
  static void AddSessionCallbackParameter(Mode mode, Text key, Text value);
  static void RemoveSessionPartnerParameter(Mode mode, Text key);
  static void RemoveSessionCallbackParameter(Mode mode, Text key);
  static void ResetSessionPartnerParameters(Mode mode);
  static void ResetSessionCallbackParameters(Mode mode);

  static void ResetAnalyticsData(Mode mode);
  static void SetAnalyticsCollectionEnabled(Mode mode, bool enabled);
  static void SetMinimumSessionDuration(Mode mode, int64_t timeSpan);
  static void SetSessionTimeoutDuration(Mode mode, int64_t timeSpan);
  static void SetUserId(Mode mode, Text userId);
  static void SetUserProperty(Mode mode, Text name, Text property);

  // The service's own id of the device: none when nobody serves the mode, empty when nothing may be asked.
  static std::optional<std::string> GetADID(Mode mode);
};

namespace Analytics {

class Proxy : public ProxyBase<SDKAnalytics::Mode, Proxy> {
 public:
  using ProxyBase::ProxyBase;
  using ResultCode = SDKAnalytics::ResultCode;
  using InitCallBack = SDKAnalytics::InitCallBack;
  using Text = SDKAnalytics::Text;

  virtual void Init(const InitCallBack&, Text, Text, Text, bool, const std::vector<std::string>&) {}
  virtual void TraceEvent(Text) {}
  virtual void TraceEvent(Text, Text, int32_t) {}
  virtual void TraceEvent(Text, Text, int64_t) {}
  virtual void TraceEvent(Text, Text, double) {}
  virtual void TraceEvent(Text, Text, Text) {}
  virtual void TraceEvent(Text, const SDKAnalyticsParameters&) {}
  virtual void AddSessionPartnerParameter(Text, Text) {}
  virtual void AddSessionCallbackParameter(Text, Text) {}
  virtual void RemoveSessionPartnerParameter(Text) {}
  virtual void RemoveSessionCallbackParameter(Text) {}
  virtual void ResetSessionPartnerParameters() {}
  virtual void ResetSessionCallbackParameters() {}
  virtual void ResetAnalyticsData() {}
  virtual void SetAnalyticsCollectionEnabled(bool) {}
  virtual void SetMinimumSessionDuration(int64_t) {}
  virtual void SetSessionTimeoutDuration(int64_t) {}
  virtual void SetUserId(Text) {}
  virtual void SetUserProperty(Text, Text) {}
  virtual std::string GetADID() { return ""; }
};

}  // namespace Analytics

}  // namespace QVW
