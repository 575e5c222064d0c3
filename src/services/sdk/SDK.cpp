/*
 * Turns the game's events into calls on the analytics, push and login services. Init picks the
 * click stream, starts Kinesis and then push; the push token that arrives later is kept in the
 * shared state until UploadPushToken sends it with a character. Logins go through SDKAuth, first
 * as a renewal and then as a fresh login, and end in one callback. Clicks become one line of text
 * each and go to the stream chosen in Init, so Init has to run before them.
 */
#include "services/sdk/SDK.h"

#include "Code/Framework/core/Settings.h"
#include "config/LocalizationMgr.h"
#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "gateway/link/EventMgr.h"
#include "gateway/login/LoginMgr.h"
#include "gateway/login/PlatformInfo.h"
#include "gateway/login/PlayerUtil.h"
#include "gateway/platform/AppInfo.h"
#include "gateway/platform/Foundation.h"
#include "gateway/platform/Logo.h"
#include "gateway/platform/PlatformUtils.h"
#include "services/analytics/SDKAnalytics.h"
#include "services/push/SDKPush.h"
#include "services/sdk/SDKAuth.h"

namespace Logic {

using Engine::Log;
using Engine::LogError;
using Engine::ToText;
using QVW::EnvironmentType;
using QVW::SDKAnalytics;
using QVW::SDKPush;
using Mode = SDKAnalytics::Mode;

namespace {

constexpr const char* kinesisRegion = "us-west-2";
constexpr const char* kinesisResource = "bi_client_user_click";
constexpr const char* kinesisResourceDev = "bi_client_test_user_click";
constexpr const char* kinesisEventName = "Kinesis_user_click";
constexpr size_t extraTexts = 5, reservedFields = 5;
constexpr int64_t ticksUntil1970 = 621355968000000000, ticksInMillisecond = 10000;

// IsDebug is set once in SDK::Init and picks the stream. The push token is written by the token
// handler; while it is empty, none has arrived.
struct State {
  bool IsDebug = false;
  std::string m_DevicePushToken;
};
constinit Engine::Global<State> state;

// Releases of phones write to the real stream, everyone else to the one for trials.
const char* Stream() { return state->IsDebug ? kinesisResourceDev : kinesisResource; }

// The index is a place in the settings' list: 0 for a new account, 1 for a login, 2 for a
// purchase. A place beyond the list's end sends nothing, so with two tokens configured purchases
// go unreported without a word in the log.
void TraceAttribution(size_t event) {
  const std::vector<std::string>& tokens = HotFix::TheSettings().attributionEvents;
  if (event < tokens.size()) SDKAnalytics::TraceEvent(Mode::Adjust, tokens[event]);
}

// One text of 24 fields. It is not escaped: its readers know the few ids that come.
std::string ClickRecord(const std::string& controlID, const std::string& fromPageID,
                        const std::string& toPageID, const std::string& responseTime,
                        const std::string& responseStatus, const std::vector<std::string>& args) {
  // Too many texts are only complained of, and the record is still made: of seven, the first five
  // are kept and the last two dropped.
  if (args.size() > extraTexts) LogError("打点事件参数过多....");
  std::string device = Public::PlatformInfo::I().GetUDID(), player = ToText(PlayerUtil::GetPlayerId());
  // Milliseconds since 1970 become ticks of 100 nanoseconds counted from the year 1: 1000 ms gives
  // 10000000 + 621355968000000000 = 621355968010000000. The number only serves to make the hash
  // below differ from click to click.
  int64_t now = Engine::Time().LocalMilliseconds() * ticksInMillisecond + ticksUntil1970;
  std::vector<std::string> fields{HotFix::TheSettings().streamGame,
                                  QVW::Common::GetFormatUTCTime(),
                                  ToText(LoginMgr::GetLastLoginServerId()),
                                  "-1",
                                  player,
                                  device,
                                  QV::Foundation::PlatformName(),
                                  QVW::AppInfo::BundleID(),
                                  QVW::NetUtils::GetMd5(device + player + ToText(now)),
                                  controlID,
                                  fromPageID,
                                  toPageID,
                                  responseTime,
                                  responseStatus};
  // Absent texts are filled in as empty ones, so that every later field keeps its place however
  // many the caller gave.
  for (size_t i = 0; i < extraTexts; i++) fields.push_back(i < args.size() ? args[i] : "");
  // Adds five empty fields at the end: 14 fixed + 5 texts + 5 reserved make the 24.
  fields.resize(fields.size() + reservedFields);
  return Engine::Join(fields, "|");
}

// Both handlers are added before Init is called, so that a token or message that comes during the
// start is not missed.
void InitPushSDK() {
  Log("SDKPush.Init.....");
  SDKPush::AddTokenReceived(SDKPush::Mode::FM, [](const QVW::PushTokenReceivedEventArgs& args) {
    Log("token get Success！");
    // Stored before the event is fired, so a listener that calls UploadPushToken at once already
    // finds the new token.
    state->m_DevicePushToken = args.Token;
    Common::EventMgr::FireEvent(Common::TEventType::SdkPushTokenRefresh, {args.Token});
  });
  SDKPush::AddMessageReceived(
      SDKPush::Mode::FM, [](const QVW::PushMessageReceivedEventArgs&) { Log("NotificationFromPushSDK==="); });
  SDKPush::Init(
      SDKPush::Mode::FM,
      [](SDKPush::ResultCode code, const std::string& msg, const std::any&) {
        Log("Init.SDKPush.CallBack...");
        if (code == SDKPush::ResultCode::OK) return Log("SDKPush FM Init Success!");
        LogError("SDKPush FM Init Faild! e = " + msg);
      },
      "", "", false);
}

}  // namespace

void SDK::Init() {
  Log("SDK.Init Start ....");
  EnvironmentType type = QVW::Logo::EnvType();
  bool isPhone = Engine::TheDevice().platform == Engine::Platform::Android;
  // Beta and Dev count as debug everywhere, Gold only off Android: Gold on Android writes to the
  // real stream, Gold on any other platform to the test one. This has to be settled before the
  // Kinesis start below, which takes its stream name from it.
  state->IsDebug = type == EnvironmentType::Beta || type == EnvironmentType::Dev ||
                   (type == EnvironmentType::Gold && !isPhone);
  Log("SDK.Init IsDebug = " + ToText(state->IsDebug));
  SDKAnalytics::Init(
      Mode::Kinesis,
      [](SDKAnalytics::ResultCode code, const std::string& msg, const std::any&) {
        if (code != SDKAnalytics::ResultCode::OK) return LogError("SDKAnalytics.Init Faild! err = " + msg);
        Log("SDKAnalytics.Init-OK ");
        AddSessionCallbackParameter(Public::PlatformInfo::I().GetUDID(), "");
      },
      HotFix::TheSettings().streamPool, kinesisRegion, Stream(), state->IsDebug);
  InitPushSDK();
  Log("SDK.Init End ....");
}

void SDK::AddSessionCallbackParameter(const std::string& open_udid, const std::string&) {
  SDKAnalytics::AddSessionCallbackParameter(Mode::Adjust, "open_udid", open_udid);
}
void SDK::TraceDNU() { TraceAttribution(0); }
void SDK::TraceLogin() { TraceAttribution(1); }
void SDK::TracePurchase() { TraceAttribution(2); }

void SDK::UploadPushToken(const std::string& character_id, const std::string& userName,
                          const std::string& userAccount) {
  // Nothing is queued for later: when the token comes after this call, the upload has to be asked
  // for again.
  if (state->m_DevicePushToken.empty()) return LogError("UploadPushToken m_DevicePushToken IsNullOrEmpty ");
  // SDKAuth::AccessToken falls back on this value while it has no answer stored for its last
  // platform, so the gateway's token is put there before the registration begins.
  QVW::SDKAuth::SetTmpAccessToken(LoginMgr::I().loginData.accessToken);
  SDKPush::RegistPushTokenToSNS({.DeviceType = "fcm",
                                 .DeviceToken = state->m_DevicePushToken,
                                 .Language = QVW::Localization::LocalizationMgr::Language(),
                                 .UserID = character_id,
                                 .UserName = userName,
                                 .UserAccount = userAccount},
                                [](SDKPush::ResultCode code, const std::string& msg, const std::any&) {
                                  if (code == SDKPush::ResultCode::OK) return Log("upload token success!");
                                  LogError("upload token failed:" + msg);
                                });
}

namespace {

using QVW::SDKLogin;
using LoginAnswer = std::function<void(bool, const SDKLoginUserInfo&)>;

// Unknown, and any number outside the enum, is refused. Both Login and Logout ask this before they
// use PlatformOf.
bool IsKnown(SDKLoginType type) { return type >= SDKLoginType::Facebook && type <= SDKLoginType::WeiBo; }
// A plain cast, which holds only as long as both enums number their services alike; a new service
// needs the same number in each.
SDKLogin::Platform PlatformOf(SDKLoginType type) { return static_cast<SDKLogin::Platform>(type); }

// What a login ends in: the account, or what `otherwise` does with the service's words.
SDKLogin::LoginCallBack Then(const char* what, LoginAnswer callback,
                             std::function<void(const std::string&)> otherwise) {
  // Captures by copy, because the answer may come after the function that asked has returned.
  return [=](SDKLogin::ResultCode code, const std::string& msg, const std::any&) {
    if (code != SDKLogin::ResultCode::OK) return otherwise(msg);
    Log(std::string(what) + " Success!");
    const QVW::Login::Account& account = QVW::Login::TheAccount();
    // The details come from the shared account, not from the data handed to this callback. The
    // empty text in the middle is ExtraData, which carries a reason only when a login fails.
    if (callback)
      callback(true, {account.mToken, account.mUserId, account.mUserName, account.mAvatarURL, "",
                      account.mExpiresTime, account.mRefreshToken, account.mEmail, account.mUserSex});
  };
}

}  // namespace

// The callback hears of the platform login alone: SDKAuth calls it before it begins to authorize,
// so a true does not yet mean that an access token is there. It may be empty.
void SDK::Login(SDKLoginType loginType, LoginAnswer callback) {
  auto fail = [callback](const std::string& reason) {
    if (callback) callback(false, {.ExtraData = reason});
  };
  if (!IsKnown(loginType)) {
    LogError("SDK.Login loginType[" + ToText(static_cast<int32_t>(loginType)) + "] invalid .... ");
    return fail("loginType invalid");
  }
  SDKLogin::Platform platform = PlatformOf(loginType);
  // Runs only when the renewal has failed, which is why the caller hears nothing of that failure.
  // Only if the fresh login fails too does the callback get false, with that login's message in
  // ExtraData.
  auto askAnew = [=](const std::string&) {
    LogError("SDKAuth.RefreshAccessToken Faild! Try Login!");
    QVW::SDKAuth::Login(platform,
                        Then("SDKAuth.Login", callback,
                             [fail](const std::string& msg) {
                               LogError("SDKLogin.Login Faild! err = " + msg);
                               fail(msg);
                             }),
                        nullptr);
  };
  // The null stands for the listener to the authorization. Nobody is called back for it here, but
  // SDKAuth still stores the answer and fires its events.
  QVW::SDKAuth::RefreshAccessToken(platform, Then("SDKLogin.RefreshAccessToken", callback, askAnew), nullptr);
}

// An invalid type is answered at once with false; otherwise the callback waits for the service's
// word.
void SDK::Logout(SDKLoginType loginType, std::function<void(bool)> callback) {
  if (!IsKnown(loginType)) {
    LogError("SDK.Logout loginType[" + ToText(static_cast<int32_t>(loginType)) + "] invalid .... ");
    if (callback) callback(false);
    return;
  }
  SDKLogin::Logout(
      PlatformOf(loginType), [callback](SDKLogin::ResultCode code, const std::string& msg, const std::any&) {
        bool worked = code == SDKLogin::ResultCode::OK;
        worked ? Log("SDKLogin.Logout Success!") : LogError("SDKLogin.Logout Faild! err: " + msg);
        if (callback) callback(worked);
      });
}

void BILog::UserClick(const std::string& controlID, const std::string& fromPageID,
                      const std::string& toPageID, const std::vector<std::string>& args) {
  // This is BILog's own switch for the log and has nothing to do with the IsDebug in the state,
  // which chooses the stream.
  if (IsDebug) {
    std::string list = args.empty() ? "" : Engine::Json::Array({args.begin(), args.end()}).Write();
    Log("UserClick:ctrlID " + controlID + " FromPageID " + fromPageID + " ToPageID " + toPageID + " args " +
        list);
  }
  // Without a registered analytics SDK the click is dropped before a record is built.
  if (!SDKAnalytics::CheckInst()) return;
  // Clicks leave the response time empty and give a fixed status of 200. With the single argument
  // "Level=3", field 15 holds it and fields 16 to 24 are empty.
  SDKAnalytics::TraceEventS(Mode::Kinesis, kinesisEventName, Stream(),
                            ClickRecord(controlID, fromPageID, toPageID, "", "200", args));
}

}  // namespace Logic
