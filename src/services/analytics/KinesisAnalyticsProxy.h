// Two ways of the same cloud to collect what happens in the client: streams of records, and events with
// attributes. Both are ready at once; a record that cannot be delivered is lost.
#pragma once

#include "engine/base/Text.h"
#include "services/analytics/CloudAccess.h"
#include "services/analytics/SDKAnalytics.h"

namespace QVW {

class KinesisAnalyticsProxy : public Analytics::Proxy {
 public:
  KinesisAnalyticsProxy() : Proxy(SDKAnalytics::Mode::Kinesis) {}

  // Pool and region; "a;b" names the identity's region and the streams'.
  void Init(const InitCallBack& cb, Text poolId, Text region, Text, bool debugMode,
            const std::vector<std::string>&) override;
  // Puts the value on the stream that the parameter's name says; the event's name spreads records over it.
  void TraceEvent(Text name, Text stream, Text value) override;
  void TraceEvent(Text name) override { TraceEvent(name, "default", std::string()); }
  void TraceEvent(Text name, Text stream, int32_t value) override {
    TraceEvent(name, stream, Engine::ToText(value));
  }
  void TraceEvent(Text name, Text stream, int64_t value) override {
    TraceEvent(name, stream, Engine::ToText(value));
  }
  void TraceEvent(Text name, Text stream, double value) override {
    TraceEvent(name, stream, Engine::ToText(value));
  }

 private:
  std::shared_ptr<CloudAccess> KinesisClient;
  std::string KinesisRegion;
};

class MobileAnalyticsProxy : public Analytics::Proxy {
 public:
  MobileAnalyticsProxy() : Proxy(SDKAnalytics::Mode::AWS) {}

  void Init(const InitCallBack& cb, Text poolId, Text appId, Text region, bool,
            const std::vector<std::string>&) override;
  void TraceEvent(Text name) override { Record(name, {}); }
  void TraceEvent(Text name, Text attribute, Text value) override;
  void TraceEvent(Text name, Text attribute, int32_t value) override {
    TraceEvent(name, attribute, Engine::ToText(value));
  }
  void TraceEvent(Text name, Text attribute, int64_t value) override {
    TraceEvent(name, attribute, Engine::ToText(value));
  }
  void TraceEvent(Text name, Text attribute, double value) override {
    TraceEvent(name, attribute, Engine::ToText(value));
  }
  void TraceEvent(Text name, const SDKAnalyticsParameters& parameters) override;

 private:
  void Record(Text name, const std::vector<std::pair<std::string, std::string>>& attributes);

  std::shared_ptr<CloudAccess> AnalyticsManagerAWS;
  std::string AppIdAWS, AnalyticsRegion, session;
};

}  // namespace QVW
