/*
 * Carries calls for sharing, the help desk and crash reports to the proxy registered for a
 * platform or mode. Share calls go through Reach, which answers the callback itself when the
 * module isn't registered or the app runs in the editor. Help desk and report calls have no
 * callback: Desk and Reports return either the registered proxy or an idle one, so their callers
 * need no null check. Settings for the help desk come as JSON text and are parsed on the way.
 */
#include "services/sdk/SDKShare.h"

#include "engine/base/Log.h"
#include "engine/base/Text.h"

namespace QVW {

namespace {

// Calls the platform's proxy, or answers for it where no service may be reached.
template <class... Values, class... Arguments>
void Reach(const char* operation, SDKShare::Platform platform, const SDKShare::ShareCallBack& cb,
           void (Share::Proxy::*call)(Values...), const Arguments&... arguments) {
  // Indexed by the platform's number, Facebook at 1 up to WeiBo at 5. A platform added to the enum
  // needs its name here, at the same place.
  static constexpr const char* names[] = {"0", "Facebook", "GooglePlay", "WeiXin", "QQ", "WeiBo"};
  Engine::Log(std::string("SDKShare ") + operation +
              " with platform: " + names[static_cast<size_t>(platform)]);
  // This test precedes the one for the editor, so an unregistered module is an error there too.
  // With a module and a device but no proxy for the platform, cb isn't called.
  if (!SDKShare::CheckInst()) {
    Engine::LogError("SDKShare Not Support!");
    if (cb) cb(SDKShare::ResultCode::Error, "SDKShare Not Support!");
  } else if (!IsDeviceRun()) {
    // An empty JSON object: a callback that parses msg gets valid JSON, just without data.
    if (cb) cb(SDKShare::ResultCode::OK, "{}");
  } else if (Share::Proxy* proxy = Share::Proxy::P(platform)) {
    (proxy->*call)(arguments...);
  }
}

// The help desk's one proxy, or one that does nothing.
Helper::Proxy& Desk(SDKHelper::Mode mode) {
  // Never registered, so P doesn't find it and frames and pauses don't reach it. Its mode is there
  // only because the constructor wants one.
  static Helper::Proxy nobody(SDKHelper::Mode::Helpshift);
  Helper::Proxy* proxy = SDKHelper::CheckInst() && IsDeviceRun() ? Helper::Proxy::P(mode) : nullptr;
  return proxy ? *proxy : nobody;
}

// Gives a configuration only for text that parses to a JSON object. "[1]" is valid JSON but an
// array, so it ends as nullopt, just like text on which Parse throws a runtime_error. An exception
// of another kind passes through to the caller.
Helper::Proxy::Configuration StrToDict(const std::string& args) {
  try {
    Engine::Json json = Engine::Json::Parse(args);
    if (json.GetKind() == Engine::Json::Kind::Object) return json;
  } catch (const std::runtime_error&) {
  }
  return std::nullopt;
}

SDebug::Proxy& Reports(SDKDebug::Mode mode) {
  static SDebug::Proxy nobody(SDKDebug::Mode::Bugly);
  // Desk stays silent in this case; here each call without the module leaves an error in the log
  // and then goes to the idle proxy.
  if (!SDKDebug::CheckInst()) Engine::LogError("SDKDebug Not Support!");
  SDebug::Proxy* proxy = SDKDebug::CheckInst() && IsDeviceRun() ? SDebug::Proxy::P(mode) : nullptr;
  return proxy ? *proxy : nobody;
}

}  // namespace

void SDKShare::Init(Platform platform, const ShareCallBack& cb, Text first, Text second, bool debugMode) {
  // The pointer names the base's method, yet a call through it is virtual and lands in the
  // platform's override.
  Reach("Init", platform, cb, &Share::Proxy::Init, cb, first, second, debugMode);
}
void SDKShare::ShareText(Platform platform, Text title, Text description, bool flag, const ShareCallBack& cb,
                         Text contentUrl, Text imageWebUrl, Text userId) {
  // Most of these arguments are strings, so two in the wrong order would still compile. Keep them
  // in the order of the proxy's method.
  Reach("ShareText", platform, cb, &Share::Proxy::ShareText, title, description, flag, cb, contentUrl,
        imageWebUrl, userId);
}
void SDKShare::ShareLinkUrl(Platform platform, Text title, Text description, Text url, bool flag,
                            const ShareCallBack& cb, Text imageWebUrl, Text userId) {
  Reach("ShareLinkUrl", platform, cb, &Share::Proxy::ShareLinkUrl, title, description, url, flag, cb,
        imageWebUrl, userId);
}
void SDKShare::ShareImage(Platform platform, Text imagePath, bool flag, const ShareCallBack& cb, Text message,
                          Text userId) {
  Reach("ShareImage", platform, cb, &Share::Proxy::ShareImage, imagePath, flag, cb, message, userId);
}
void SDKShare::Request(Platform platform, const RequestArgs& args, const ShareCallBack& cb) {
  Reach("Request", platform, cb, &Share::Proxy::Request, args, cb);
}
void SDKShare::Invite(Platform platform, Text appUrl, Text imageUrl, const ShareCallBack& cb) {
  Reach("Invite", platform, cb, &Share::Proxy::Invite, appUrl, imageUrl, cb);
}
void SDKShare::GetFriendsList(Platform platform, const ShareCallBack& cb) {
  Reach("GetFriendsList", platform, cb, &Share::Proxy::GetFriendsList, cb);
}
void SDKShare::DoAPI(Platform platform, Text query, int32_t methodType, const ShareCallBack& cb,
                     Text jsonData) {
  Reach("DoAPI", platform, cb, &Share::Proxy::DoAPI, query, methodType, cb, jsonData);
}

void SDKHelper::Init(Mode mode, Text appkey, Text domainName, Text appid, Text configData, bool debugMode) {
  // The parsed configuration is a temporary that ends with this statement. A proxy that needs it
  // later must copy it.
  Desk(mode).Init(appkey, domainName, appid, StrToDict(configData), debugMode);
}
void SDKHelper::Login(Mode mode, Text userID, Text userName, Text userEmail) {
  Desk(mode).Login(userID, userName, userEmail);
}
void SDKHelper::Logout(Mode mode) { Desk(mode).Logout(); }
void SDKHelper::ShowFAQSection(Mode mode, Text sectionPublishId, Text configData) {
  Desk(mode).ShowFAQSection(sectionPublishId, StrToDict(configData));
}
void SDKHelper::ShowSingleFAQ(Mode mode, Text questionPublishId, Text configData) {
  Desk(mode).ShowSingleFAQ(questionPublishId, StrToDict(configData));
}
void SDKHelper::ShowFAQs(Mode mode, Text configData) { Desk(mode).ShowFAQs(StrToDict(configData)); }
void SDKHelper::ShowConversation(Mode mode, Text configData) {
  Desk(mode).ShowConversation(StrToDict(configData));
}
void SDKHelper::SetSDKLanguage(Mode mode, Text locale) { Desk(mode).SetSDKLanguage(locale); }

void SDKDebug::Init(Mode mode, Text appid, bool debugMode) {
  // The mode's name is written out, which holds as long as Bugly is the only one.
  Engine::Log("SDKDebug Init with mode: Bugly debugMode: " + Engine::ToText(debugMode));
  Reports(mode).Init(appid, debugMode);
}
void SDKDebug::ReportException(Mode mode, Text errName, Text errMsg, Text errStack) {
  Reports(mode).ReportException(errName, errMsg, errStack);
}
void SDKDebug::ReportSystemException(Mode mode, const std::exception& e, Text extraMsg) {
  // The exception goes on by reference, so the proxy still sees its real type.
  Reports(mode).ReportSystemException(e, extraMsg);
}

}  // namespace QVW
