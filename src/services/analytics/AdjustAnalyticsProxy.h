// Tells by which advertisement a player came. What the service says of that is kept in a file.
#pragma once

#include <array>

#include "engine/base/Text.h"

#include "services/analytics/SDKAnalytics.h"

namespace QVW {

// What the service knows of where this player came from.
struct AdjustAttributionInfo {
  std::string adid = "empty", network = "empty", adgroup = "empty", campaign = "empty", creative = "empty",
              clickLabel = "empty", trackerName = "empty", trackerToken = "empty";

  // In the order of the file.
  std::array<std::string*, 8> All() {
    return {&adid, &network, &adgroup, &campaign, &creative, &clickLabel, &trackerName, &trackerToken};
  }
};

// The service's library.
struct AttributionPort {
  static constexpr const char* name = "attribution service";
  using Parameters = std::vector<std::pair<std::string, std::string>>;
  struct Configuration {
    std::string appToken;
    bool sandbox = false, verbose = false;
    std::vector<int64_t> appSecret;  // its number and four parts, or nothing
    std::function<void(const AdjustAttributionInfo&)> attributionChanged;  // called on any thread
  };

  virtual ~AttributionPort() = default;
  virtual void Start(const Configuration&) {}
  virtual void TrackEvent(const std::string& /*token*/, const Parameters&) {}
  virtual void AddSessionPartnerParameter(const std::string&, const std::string&) {}
  virtual void AddSessionCallbackParameter(const std::string&, const std::string&) {}
  virtual void RemoveSessionPartnerParameter(const std::string&) {}
  virtual void RemoveSessionCallbackParameter(const std::string&) {}
  virtual void ResetSessionPartnerParameters() {}
  virtual void ResetSessionCallbackParameters() {}
  virtual std::string GetAdid() { return ""; }
  virtual void OnPause(bool) {}
};

class AdjustAnalyticsProxy : public Analytics::Proxy {
 public:
  AdjustAnalyticsProxy() : Proxy(SDKAnalytics::Mode::Adjust) {}

  // The first text is the game's token; five extra ones are its secret. Always answers OK.
  void Init(const InitCallBack& cb, Text appToken, Text, Text, bool debugMode,
            const std::vector<std::string>& extraInitArgs) override;
  void TraceEvent(Text name) override { Track(name, {}); }
  void TraceEvent(Text name, Text parameterName, int32_t value) override {
    Track(name, parameterName, Engine::ToText(value));
  }
  void TraceEvent(Text name, Text parameterName, int64_t value) override {
    Track(name, parameterName, Engine::ToText(value));
  }
  void TraceEvent(Text name, Text parameterName, double value) override {
    Track(name, parameterName, Engine::ToText(value));
  }
  void TraceEvent(Text name, const SDKAnalyticsParameters& parameters) override;
  void AddSessionPartnerParameter(Text key, Text value) override;
  void AddSessionCallbackParameter(Text key, Text value) override;
  void RemoveSessionPartnerParameter(Text key) override;
  void RemoveSessionCallbackParameter(Text key) override;
  void ResetSessionPartnerParameters() override;
  void ResetSessionCallbackParameters() override;
  std::string GetADID() override;
  void OnAppPauseChange(bool isPause) override;

 private:
  void Track(Text name, const AttributionPort::Parameters& parameters);
  void Track(Text name, Text parameterName, Text value);
  bool IsReady(Text call) const;  // says in the log what cannot be done yet
  void LoadAttribution();
  void TakeAttribution(AdjustAttributionInfo told);

  bool AdjustInited = false;
  AdjustAttributionInfo mAdjustAttributionInfo;
};

}  // namespace QVW
