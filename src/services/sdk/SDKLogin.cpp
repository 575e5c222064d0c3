/*
 * Passes login operations to the proxy registered for a platform, beside the one account record
 * that they share. The four operations of SDKLogin go through Reach, which logs the call, refuses
 * it when the login module isn't registered, answers with a fixed success in the editor, and
 * otherwise hands it to the proxy. The anonymous proxy answers by itself: its Init takes the token
 * from the settings and its Logout clears it.
 */
#include "services/sdk/SDKLogin.h"

#include "Code/Framework/core/Settings.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"

namespace QVW {

using Login::TheAccount;

namespace {

constinit Engine::Global<Login::Account> account;

// Expiry counts from the year 1 and the clock from 1970: 719162 days lie between, at 86400000 ms
// each. A tick is 100 ns, so 10000 make a millisecond.
constexpr int64_t millisecondsUntil1970 = 62135596800000, ticksInMillisecond = 10000;

const char* NameOf(Login::Platform platform) {
  static constexpr const char* names[] = {"0",      "Facebook", "GooglePlay", "GooglePlus",
                                          "WeiXin", "QQ",       "WeiBo",      "Anonymous"};
  // The names stand at the enum's numbers, Facebook at 1 and Anonymous at 7. A negative value
  // turns into a huge one here and ends at "?" as well.
  size_t number = static_cast<size_t>(platform);
  return number < std::size(names) ? names[number] : "?";
}

// Calls the platform's proxy, or answers for it where no service may be reached.
template <class Call>
void Reach(const char* operation, Login::Platform platform, const SDKLogin::LoginCallBack& cb,
           const char* editorAnswer, Call call) {
  Engine::Log(std::string("SDKLogin ") + operation + " with platform: " + NameOf(platform));
  // Tested before the editor, so a module that isn't registered shows up as an error there too.
  if (!SDKLogin::CheckInst()) {
    Engine::LogError("SDKLogin Not Support!");
    if (cb) cb(Login::ResultCode::Error, "SDKLogin Not Support!", {});
  } else if (!IsDeviceRun()) {
    if (cb) cb(Login::ResultCode::OK, editorAnswer, {});
  } else if (Login::Proxy* proxy = Login::Proxy::P(platform)) {
    // From here the answer is up to the proxy. When none serves the platform, cb isn't called.
    call(*proxy);
  }
}

}  // namespace

Login::Account& Login::TheAccount() { return *account; }

bool Login::Account::IsTokenExpires() const {
  // Local time, because mExpiresTime is local too. The start of 1970 comes out as
  // 621355968000000000 ticks.
  int64_t now = (Engine::Time().LocalMilliseconds() + millisecondsUntil1970) * ticksInMillisecond;
  // Text that doesn't parse counts as 0 and so as expired, and so does the exact moment of expiry.
  bool expired = Engine::ParseInt64(mExpiresTime).value_or(0) <= now;
  Engine::Log("IsTokenExpires ret = " + Engine::ToText(expired));
  return expired;
}

void Login::DebugProxy(const std::string& msg) { Engine::Log(msg); }

std::string SDKLogin::GetUser(Platform platform) {
  // User id 42 gives "facebook:42". Platforms other than Facebook and Anonymous get an empty name.
  if (platform == Platform::Facebook) return "facebook:" + TheAccount().mUserId;
  return platform == Platform::Anonymous ? AnonymousUserName : "";
}

void SDKLogin::Init(Platform platform, const LoginCallBack& cb, const std::string& first,
                    const std::string& second, bool debugMode) {
  // The lambda may capture by reference because Reach runs it before returning. A proxy that
  // answers later has to keep its own copy of cb.
  Reach("Init", platform, cb, "Init Arrays Ok in Editor!",
        [&](Login::Proxy& proxy) { proxy.Init(cb, first, second, debugMode); });
}
void SDKLogin::Login(Platform platform, const LoginCallBack& cb, bool force, const std::string& pers) {
  Reach("Login", platform, cb, "Login Arrays Ok in Editor!",
        [&](Login::Proxy& proxy) { proxy.Login(cb, force, pers); });
}
void SDKLogin::Logout(Platform platform, const LoginCallBack& cb) {
  Reach("Logout", platform, cb, "Logout Arrays Ok in Editor!",
        [&](Login::Proxy& proxy) { proxy.Logout(cb); });
}
void SDKLogin::RefreshAccessToken(Platform platform, const LoginCallBack& cb, bool force) {
  Reach("RefreshAccessToken", platform, cb, "RefreshAccessToken Success!",
        [&](Login::Proxy& proxy) { proxy.RefreshAccessToken(cb, force); });
}

void AMLoginProxy::Init(const LoginCallBack& cb, const std::string&, const std::string&, bool) {
  // GetPassword hands out this token as the password.
  TheAccount().mToken = HotFix::TheSettings().anonymousPassword;
  Succeed(cb);
}
void AMLoginProxy::Logout(const LoginCallBack& cb) {
  // This proxy's Login doesn't bring the token back; its Init does.
  TheAccount().mToken.clear();
  Succeed(cb);
}

}  // namespace QVW
