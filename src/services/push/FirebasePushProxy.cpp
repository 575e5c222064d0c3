/*
 * Starts Firebase messaging and passes tokens and messages on to the game's handlers. Init first
 * has the dependencies checked; when they are available it answers the caller and then calls
 * Listen. What the service reports afterwards is moved to the main thread and raised there as an
 * event.
 */
#include "services/push/FirebasePushProxy.h"

#include <utility>

#include "gateway/platform/Foundation.h"
#include "services/analytics/FirebaseAnalyticsProxy.h"
#include "services/sdk/PhoneService.h"

namespace QVW {

using Push::SDKPushLogger;
using ResultCode = SDKPush::ResultCode;

void FirebasePushProxy::Init(const SDKPush::InitCallBack& cb, const std::string&, const std::string&, bool) {
  if (isReady) {
    SDKPushLogger::Log("InitFM mFirebaseApp != null Aready Init?");
    if (cb) cb(ResultCode::OK, "", {});
    return;
  }
  SDKPushLogger::Log("firebase sdk check start!");
  FirebaseGlobal::CheckDependenciesAsync([this, cb](const std::string& status) {
    SDKPushLogger::Log("firebase sdk check callback !");
    const std::string complaint = "Could not resolve all Firebase dependencies: " + status;
    auto fail = [&](const std::string& text) {
      Engine::LogError(text);
      isReady = false;
      if (cb) cb(ResultCode::Error, status, {});
    };
    if (status != FirebaseGlobal::Available) return fail(complaint);
    // Two calls of Init may both wait for the check. The exchange lets only the first to pass
    // start listening, so that nothing is reported twice.
    const bool wasReady = std::exchange(isReady, true);
    try {
      if (cb) cb(ResultCode::OK, "", {});
      if (!wasReady) Listen();
    } catch (const std::exception& exception) {
      fail(complaint + " Exception: " + exception.what());
    }
  });
}

// The service calls on threads of its own; the game hears of it on the main one. Tokens stay out of the log.
void FirebasePushProxy::Listen() {
  // The callbacks keep this, so the proxy must live as long as the service may call.
  PhoneService<FirebasePort>::Get().StartMessaging(
      {.tokenReceived =
           [this](const std::string& token) {
             SDKPushLogger::Log("FM Received Registration Token");
             // The token is copied into the task, as the reference may be gone when the main
             // thread runs it.
             SDKMgr::RunOnMainThread([this, token] { TokenReceivedFM({token}); });
           },
       .messageReceived =
           [this](const FirebasePort::Message& message) {
             SDKPushLogger::Log("FM Received a new Message From: " + message.from);
             SDKMgr::RunOnMainThread([this, message] { MessageReceivedFM({message}); });
           },
       .permissionAsked = [](const std::string& outcome) { SDKPushLogger::Log(outcome); }},
      QV::Foundation::DebugLogEnable("SDKPush"));
}

}  // namespace QVW
