/*
 * Forwards events and session parameters to the attribution service and keeps what that service
 * says about the player's origin. Init reads the kept record, starts the service and opens the way
 * for all other calls; before that they are refused, not queued. News of the origin may arrive on
 * any thread, is moved to the main thread and is merged there into the record, which is written
 * back when something changed.
 */
#include "services/analytics/AdjustAnalyticsProxy.h"

#include "engine/base/Files.h"
#include "gateway/platform/Foundation.h"
#include "services/sdk/PhoneService.h"

namespace QVW {

namespace {

AttributionPort& Port() { return PhoneService<AttributionPort>::Get(); }

// Holds one value per line in the order of All(), so a change of that order would misread files
// already written.
std::string RecordFile() { return Engine::TheDevice().dataFolder + "/adjustattributioninfo.info"; }

// Its number and four parts. Empty when there are fewer, or when one is no number.
std::vector<int64_t> SecretIn(const std::vector<std::string>& texts) {
  std::vector<int64_t> secret;
  for (const std::string& text : texts) {
    auto part = Engine::ParseInt64(text);
    // One text that is no number voids the whole secret, even if it stands after the fifth.
    if (!part) return {};
    secret.push_back(*part);
  }
  // Four numbers give an empty secret; of seven, the first five are kept.
  if (secret.size() < 5) return {};
  secret.resize(5);
  return secret;
}

}  // namespace

void AdjustAnalyticsProxy::Init(const InitCallBack& cb, Text appToken, Text, Text, bool debugMode,
                                const std::vector<std::string>& extraInitArgs) {
  // The service is started once; a further Init only answers OK.
  if (!AdjustInited) {
    // Read before the service starts, so that its first news is compared with the kept record and
    // not with the defaults.
    LoadAttribution();
    std::vector<std::string> ids = QV::Foundation::OpenUUIDs();
    if (!ids.empty()) Port().AddSessionCallbackParameter("open_udid", ids[0]);
    Port().Start(
        {appToken, debugMode, debugMode, SecretIn(extraInitArgs), [](const AdjustAttributionInfo& told) {
           Engine::Log("Attribution changed");
           // The callback holds a copy of the news and no pointer to this proxy. The proxy is
           // looked up when the task runs, and the news is dropped if there is none.
           SDKMgr::RunOnMainThread([told] {
             auto* self = Analytics::Proxy::P(SDKAnalytics::Mode::Adjust);
             if (self) static_cast<AdjustAnalyticsProxy*>(self)->TakeAttribution(told);
           });
         }});
    AdjustInited = true;
  }
  if (cb) cb(ResultCode::OK, "", {});
}

void AdjustAnalyticsProxy::LoadAttribution() {
  auto bytes = Engine::ReadFile(RecordFile());
  if (!bytes) return;
  std::vector<std::string> lines = Engine::Split(Engine::AsText(*bytes), "\n");
  auto texts = mAdjustAttributionInfo.All();
  // A file with too few lines is ignored as a whole, leaving the defaults; anything beyond the
  // eighth line is not read.
  if (lines.size() < texts.size()) return;
  for (size_t i = 0; i < texts.size(); i++) *texts[i] = lines[i];
}

void AdjustAnalyticsProxy::TakeAttribution(AdjustAttributionInfo told) {
  auto kept = mAdjustAttributionInfo.All(), news = told.All();
  bool changed = false;
  std::string file;
  for (size_t i = 0; i < kept.size(); i++) {
    // An empty text means no news and leaves the kept value. With "a" and "b" kept, news of "" and
    // "c" gives "a" and "c".
    if (!news[i]->empty() && *news[i] != *kept[i]) {
      *kept[i] = *news[i];
      changed = true;
    }
    // Unchanged values are collected too, because the file is replaced as a whole.
    file += *kept[i] + "\n";
  }
  if (changed) Engine::ReplaceFile(RecordFile(), file);
}

bool AdjustAnalyticsProxy::IsReady(Text call) const {
  if (!AdjustInited) Engine::LogError("!AdjustInited " + call);
  return AdjustInited;
}

void AdjustAnalyticsProxy::Track(Text name, const AttributionPort::Parameters& parameters) {
  // The text for the log is put together on each call, also when the service is ready.
  if (IsReady("TraceEventAdjust name: " + name + " Adjust not init?")) Port().TrackEvent(name, parameters);
}
void AdjustAnalyticsProxy::Track(Text name, Text parameterName, Text value) {
  // An empty parameter name sends the event without parameters, and the value is dropped.
  Track(name, parameterName.empty() ? AttributionPort::Parameters()
                                    : AttributionPort::Parameters{{parameterName, value}});
}
void AdjustAnalyticsProxy::TraceEvent(Text name, const SDKAnalyticsParameters& parameters) {
  AttributionPort::Parameters texts;
  // Parameters that have no text are left out; the event itself is still sent.
  for (const SDKAnalyticsParameter& parameter : parameters)
    if (auto text = parameter.Text()) texts.emplace_back(parameter.ParameterName, *text);
  Track(name, texts);
}

void AdjustAnalyticsProxy::AddSessionPartnerParameter(Text key, Text value) {
  if (IsReady("AddSessionPartnerParameter key: " + key + " value: " + value))
    Port().AddSessionPartnerParameter(key, value);
}
void AdjustAnalyticsProxy::AddSessionCallbackParameter(Text key, Text value) {
  if (IsReady("AddSessionCallbackParameter key: " + key + " value: " + value))
    Port().AddSessionCallbackParameter(key, value);
}
void AdjustAnalyticsProxy::RemoveSessionPartnerParameter(Text key) {
  if (IsReady("RemoveSessionPartnerParameter key: " + key)) Port().RemoveSessionPartnerParameter(key);
}
void AdjustAnalyticsProxy::RemoveSessionCallbackParameter(Text key) {
  if (IsReady("RemoveSessionCallbackParameter key: " + key)) Port().RemoveSessionCallbackParameter(key);
}
void AdjustAnalyticsProxy::ResetSessionPartnerParameters() {
  if (IsReady("ResetSessionPartnerParameters....")) Port().ResetSessionPartnerParameters();
}
void AdjustAnalyticsProxy::ResetSessionCallbackParameters() {
  if (IsReady("ResetSessionCallbackParameters....")) Port().ResetSessionCallbackParameters();
}
std::string AdjustAnalyticsProxy::GetADID() { return IsReady("GetADID....") ? Port().GetAdid() : ""; }
void AdjustAnalyticsProxy::OnAppPauseChange(bool isPause) {
  // Asks the flag directly instead of IsReady, so a pause before Init passes without an error in
  // the log.
  if (AdjustInited) Port().OnPause(isPause);
}

}  // namespace QVW
