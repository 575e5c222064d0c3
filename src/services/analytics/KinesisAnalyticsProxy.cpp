/*
 * Turns client events into JSON requests for two cloud collectors, one taking raw records on a
 * named stream, the other events with attributes. Both Init methods go through Begin, which checks
 * the arguments and makes a CloudAccess from the pool and the identity's region, while the
 * service's own region is kept beside it for each Send. An Init after a successful one keeps the
 * client and only answers again. Events traced before that are dropped, silently by the Kinesis
 * proxy and with a logged error by the other.
 */
#include "services/analytics/KinesisAnalyticsProxy.h"

#include "Code/Framework/core/Settings.h"
#include "engine/base/DateTime.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "gateway/platform/PlatformUtils.h"
#include "net/crypto/Base64.h"

namespace QVW {

using Engine::Json;

namespace {

// What is wrong with what the game gave; none when both can begin with it.
const char* Trouble(bool isComplete, const std::vector<std::string>& regions) {
  if (!SDKMgr::SDKSceneObject()) return "null == SDKMgr.sSDKSceneObject";
  if (!isComplete) return "Some Param is Null!";
  // One region passes as well as two: "a" and "a;b" are accepted, "a;b;c" is refused.
  return regions.size() > 2 ? "regs == null || regs.Length != 2!" : nullptr;
}

// None when it cannot begin. One region serves for both, two are the identity's and the service's own.
std::shared_ptr<CloudAccess> Begin(const char* who, bool isComplete, const std::string& poolId,
                                   const std::string& regionText, std::string& region) {
  std::vector<std::string> regions = Engine::Split(regionText, ";");
  // An empty region text is refused here, before front() and back() are used below.
  if (const char* trouble = Trouble(isComplete && !poolId.empty() && !regionText.empty(), regions)) {
    Engine::LogError(std::string(who) + " " + trouble);
    return nullptr;
  }
  // "a;b" gives a to the identity and b to the service; with "a" alone both ends of the list are
  // the same.
  region = regions.back();
  return std::make_shared<CloudAccess>(poolId, regions.front());
}

// Runs before Init returns. The message stays empty on failure too, so the cause is found only in
// the log.
void Answer(const SDKAnalytics::InitCallBack& cb, bool worked) {
  if (cb) cb(worked ? SDKAnalytics::ResultCode::OK : SDKAnalytics::ResultCode::Error, "", {});
}

}  // namespace

void KinesisAnalyticsProxy::Init(const InitCallBack& cb, Text poolId, Text region, Text, bool,
                                 const std::vector<std::string>&) {
  // A failed Begin leaves the client null and the region untouched, so a later Init tries again.
  if (!KinesisClient) KinesisClient = Begin("InitKinesis", true, poolId, region, KinesisRegion);
  Answer(cb, KinesisClient != nullptr);
}

// The numeric overloads and the one with a name alone end here too. Lists of parameters are not
// overridden, so the base class drops them.
void KinesisAnalyticsProxy::TraceEvent(Text name, Text stream, Text value) {
  if (!KinesisClient) return;
  // Kinesis picks the shard by hashing the partition key, so records of the same event name go to
  // the same shard. Its JSON interface wants Data in Base64.
  Json record = Json::Object(
      {{"StreamName", stream}, {"PartitionKey", name}, {"Data", Net::ToBase64(Engine::AsBytes(value))}});
  KinesisClient->Send(
      CloudAccess::Request(HotFix::TheSettings().streamServer, "Kinesis_20131202.PutRecord", record.Write()),
      "kinesis", KinesisRegion, nullptr);
}

void MobileAnalyticsProxy::Init(const InitCallBack& cb, Text poolId, Text appId, Text region, bool,
                                const std::vector<std::string>&) {
  if (!AnalyticsManagerAWS) {
    AnalyticsManagerAWS = Begin("InitAWS", !appId.empty(), poolId, region, AnalyticsRegion);
    AppIdAWS = appId;
    // Made together with the client, so all events that follow a successful Init share one session
    // id.
    session = Common::GetUniqueName("session");
  }
  Answer(cb, AnalyticsManagerAWS != nullptr);
}

void MobileAnalyticsProxy::TraceEvent(Text name, Text attribute, Text value) {
  // Without an attribute name the value is dropped, but the event itself is still recorded.
  if (attribute.empty()) return Record(name, {});
  Record(name, {{attribute, value}});
}
void MobileAnalyticsProxy::TraceEvent(Text name, const SDKAnalyticsParameters& parameters) {
  std::vector<std::pair<std::string, std::string>> attributes;
  // A parameter of an unknown type has no text and is left out; the rest of the event goes on.
  for (const SDKAnalyticsParameter& parameter : parameters)
    if (auto text = parameter.Text()) attributes.emplace_back(parameter.ParameterName, *text);
  Record(name, attributes);
}

void MobileAnalyticsProxy::Record(Text name,
                                  const std::vector<std::pair<std::string, std::string>>& attributes) {
  if (!AnalyticsManagerAWS) return Engine::LogError("TraceEventAWS name: " + name + " AWS not init?");
  std::string now = Engine::DateTime::Utc(Common::GetUtcTimestamp()).Format("yyyy-MM-ddTHH:mm:ss.fffZ");
  Json event = Json::Object({{"eventType", name},
                             {"timestamp", now},
                             {"session", Json::Object({{"id", session}, {"startTimestamp", now}})},
                             {"attributes", Json::Object()}});
  Json values = Json::Object();
  for (const auto& [key, value] : attributes) values.Set(key, value);
  // Replaces the empty object put in above.
  event.Set("attributes", values);
  Json client = Json::Object(
      {{"client", Json::Object({{"client_id", Engine::TheDevice().uniqueId}, {"app_title", AppIdAWS}})},
       {"services", Json::Object({{"mobile_analytics", Json::Object({{"app_id", AppIdAWS}})}})}});
  // Client and app travel in the x-amz-Client-Context header, not in the body, which holds a list
  // of just this one event.
  AnalyticsManagerAWS->Send(
      {.method = "POST",
       .address = HotFix::TheSettings().streamServer + "/2014-06-05/events",
       .headers = {{"Content-Type", "application/json"}, {"x-amz-Client-Context", client.Write()}},
       .body = Json::Object({{"events", Json::Array({event})}}).Write()},
      "mobileanalytics", AnalyticsRegion, nullptr);
}

}  // namespace QVW
