/*
 * Passes push calls to the proxy that serves the mode, and registers the device's token with the
 * game's web service. Adding and removing handlers goes through To, which always gives a proxy to
 * call, so these methods need no checks. Init looks for the proxy itself, because off the device
 * it has an answer of its own. RegistPushTokenToSNS uses no proxy: it posts the fields and judges
 * the JSON that comes back.
 */
#include "services/push/SDKPush.h"

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "gateway/platform/Foundation.h"
#include "gateway/platform/Names.h"
#include "services/sdk/SDKAuth.h"

namespace QVW {

using Engine::Json;
using Push::SDKPushLogger;

namespace {

// A missing module is logged, while running off the device is a normal case and gives false
// silently.
bool IsOpen() {
  if (!SDKPush::CheckInst()) SDKPushLogger::Error("SDKPush Not Support!");
  return SDKPush::CheckInst() && IsDeviceRun();
}

// The one that serves the mode, or one that does nothing. There is one mode.
Push::Proxy& To(const char* operation, SDKPush::Mode mode) {
  // Static because To returns a reference to it, which must stay good after the return.
  static Push::Proxy nobody(SDKPush::Mode::FM);
  SDKPushLogger::Log(std::string("SDKPush ") + operation + " with mode: FM");
  Push::Proxy* proxy = IsOpen() ? Push::Proxy::P(mode) : nullptr;
  return proxy ? *proxy : nobody;
}

// A missing content, or one whose parsing throws a runtime_error, gives a value without fields, so
// the caller finds no status of "True" and reports an error.
Json ObjectIn(const std::string* content) {
  try {
    return content ? Json::Parse(*content) : Json();
  } catch (const std::runtime_error&) {
    return nullptr;
  }
}

}  // namespace

void SDKPushLogger::Log(const std::string& msg) {
  if (!QV::Foundation::DebugLogEnable("SDKPush")) return;
  Engine::Log("SDKPush : " + msg);
  QV::QVLogManager::Log("SDKPush : " + msg);
}
// Errors hang on the same switch as the log, so "Not Support" is seen only when debug logging is
// on for SDKPush.
void SDKPushLogger::Error(const std::string& msg) {
  if (!QV::Foundation::DebugLogEnable("SDKPush")) return;
  Engine::LogError("SDKPush : " + msg);
  QV::QVLogManager::LogError("SDKPush : " + msg);
}

void SDKPush::Init(Mode mode, const InitCallBack& cb, const std::string& first, const std::string& second,
                   bool debugMode) {
  SDKPushLogger::Log("SDKPush Init with mode: FM debugMode: " + Engine::ToText(debugMode));
  // Off the device the caller hears OK, though nothing was started. If the module is not
  // registered, cb is not called at all.
  if (CheckInst() && !IsDeviceRun() && cb) return cb(ResultCode::OK, "", {});
  Push::Proxy* proxy = IsOpen() ? Push::Proxy::P(mode) : nullptr;
  if (proxy) proxy->Init(cb, first, second, debugMode);
}

void SDKPush::AddTokenReceived(Mode mode, const OnTokenReceived& handler) {
  To("AddTokenReceived", mode).AddTokenReceived(handler);
}
void SDKPush::RemoveTokenReceived(Mode mode, const OnTokenReceived& handler) {
  To("RemoveTokenReceived", mode).RemoveTokenReceived(handler);
}
void SDKPush::AddMessageReceived(Mode mode, const OnMessageReceived& handler) {
  To("AddMessageReceived", mode).AddMessageReceived(handler);
}
void SDKPush::RemoveMessageReceived(Mode mode, const OnMessageReceived& handler) {
  To("RemoveMessageReceived", mode).RemoveMessageReceived(handler);
}

void SDKPush::RegistPushTokenToSNS(const DeviceRegisterSNSArgs& args, InitCallBack callBack) {
  QV::Names::Fields fields{{"access_token", SDKAuth::AccessToken()},
                           {"device_type", args.DeviceType},
                           {"device_token", args.DeviceToken},
                           {"user_id", args.UserID},
                           {"for_user", args.UserAccount},
                           {"user_name", args.UserName},
                           {"language", args.Language}};
  const std::pair<const char*, const std::optional<std::string>&> others[] = {
      {"location", args.Location},      {"baidu_appid", args.BaiduAppID},
      {"baidu_user", args.BaiduUserID}, {"baidu_channel", args.BaiduChannel},
      {"appID", args.BundleID},         {"device_id", args.DeviceID}};
  // These fields are sent only when they hold a value; one set to an empty text still goes out.
  for (const auto& [name, value] : others)
    if (value) fields.emplace_back(name, *value);
  QV::Names::PFGeneralPostRequest(
      "message", "device/register/aws", fields,
      [callBack = std::move(callBack)](bool success, const std::string& msg, const std::string* content) {
        Json answer = ObjectIn(content);
        // True as a value; a text that says so is a refusal.
        std::string status = answer["status"].AsText();
        SDKPushLogger::Log("RegistPushTokenToSNS status = : " + status);
        if (!callBack) return;
        // Both must hold: the request went through, and the service accepted the token.
        if (success && status == "True") return callBack(ResultCode::OK, "success", {});
        // A msg of "success" speaks only of the request, so for a refusal the service's error_msg
        // is given instead. Any other msg, such as "timeout", is passed on as it is.
        callBack(ResultCode::Error, msg == "success" ? answer["error_msg"].AsText() : msg, {});
      });
}

}  // namespace QVW
