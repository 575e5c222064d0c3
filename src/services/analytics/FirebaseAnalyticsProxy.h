// Counts events, and reaches players by push messages (services/push): one library, which has to find its
// dependencies on the phone before either works.
#pragma once

#include "services/analytics/SDKAnalytics.h"

namespace QVW {

struct FirebasePort {
  static constexpr const char* name = "event and push service";
  using Text = const std::string&;
  struct Message {
    std::string from, title, body;  // title and body of a notification, when it carries one
    bool hasNotification = false;
  };
  // All of it is called on any thread.
  struct Listener {
    std::function<void(Text token)> tokenReceived;
    std::function<void(const Message&)> messageReceived;
    std::function<void(Text outcome)> permissionAsked;
  };

  virtual ~FirebasePort() = default;
  // Answers once, on any thread: 0 when all is there.
  virtual void CheckDependencies(std::function<void(int32_t status)>) {}
  virtual void LogEvent(Text /*name*/, const SDKAnalyticsParameters&) {}
  virtual void ResetAnalyticsData() {}
  virtual void SetAnalyticsCollectionEnabled(bool) {}
  virtual void SetMinimumSessionDuration(int64_t) {}
  virtual void SetSessionTimeoutDuration(int64_t) {}
  virtual void SetUserId(Text) {}
  virtual void SetUserProperty(Text, Text) {}
  virtual void StartMessaging(const Listener&, bool /*verbose*/) {}
};

// One check serves all who wait for it.
struct FirebaseGlobal {
  // Calls back on the main thread with "Available" or what is wrong.
  static void CheckDependenciesAsync(std::function<void(const std::string& status)> callback);
  static constexpr const char* Available = "Available";
};

class FirebaseAnalyticsProxy : public Analytics::Proxy {
 public:
  FirebaseAnalyticsProxy() : Proxy(SDKAnalytics::Mode::Firebase) {}

  void Init(const InitCallBack& cb, Text, Text, Text, bool, const std::vector<std::string>&) override;
  void TraceEvent(Text name) override { Trace(name, {}); }
  void TraceEvent(Text name, Text parameterName, int32_t value) override;
  void TraceEvent(Text name, Text parameterName, int64_t value) override;
  void TraceEvent(Text name, Text parameterName, double value) override;
  void TraceEvent(Text name, Text parameterName, Text value) override;
  void TraceEvent(Text name, const SDKAnalyticsParameters& parameters) override { Trace(name, parameters); }
  void ResetAnalyticsData() override;
  void SetAnalyticsCollectionEnabled(bool enabled) override;
  void SetMinimumSessionDuration(int64_t timeSpan) override;
  void SetSessionTimeoutDuration(int64_t timeSpan) override;
  void SetUserId(Text userId) override;
  void SetUserProperty(Text name, Text property) override;

 private:
  void Trace(Text name, const SDKAnalyticsParameters& parameters);
  FirebasePort& Port() const;  // one that does nothing, before it is ready
  bool isReady = false;
};

}  // namespace QVW
