// Logins with accounts of other services, and the device's own anonymous one. Whatever logged in last, its
// account stands in Login::Account.
#pragma once

#include <any>
#include <functional>
#include <optional>
#include <string>

#include "services/sdk/ServiceFacade.h"

namespace QVW {

namespace Login {

enum class Platform : int32_t { Facebook = 1, GooglePlay, GooglePlus, WeiXin, QQ, WeiBo, Anonymous };
enum class ResultCode : int32_t { OK = 1, Error };

struct Account {
  std::string mToken, mIdToken, mServerAuthCode;
  std::string mExpiresTime;  // 100 ns ticks since the year 1, local time
  std::string mRefreshToken, mEmail, mUserName, mUserId, mAvatarURL, mUserSex, mUserProfile;
  std::optional<std::string> mAppLinkUrl;

  bool IsTokenExpires() const;
};
Account& TheAccount();

}  // namespace Login

struct SDKLogin {
  using Platform = QVW::Login::Platform;
  using ResultCode = QVW::Login::ResultCode;
  using LoginCallBack = std::function<void(ResultCode code, const std::string& msg, const std::any& data)>;
  static constexpr const char* AnonymousUserName = "anonymous";

  static bool CheckInst() { return SDKMgr::HasSDK("SDKLogin"); }

  // By what the platform's account service knows the account.
  static std::string GetUser(Platform platform);
  static std::string GetPassword(Platform) { return QVW::Login::TheAccount().mToken; }

  static void Init(Platform platform, const LoginCallBack& cb, const std::string& first,
                   const std::string& second, bool debugMode);
  static void Login(Platform platform, const LoginCallBack& cb, bool force, const std::string& pers);
  static void Logout(Platform platform, const LoginCallBack& cb);
  static void RefreshAccessToken(Platform platform, const LoginCallBack& cb, bool force);
};

namespace Login {

class Proxy : public ProxyBase<Platform, Proxy> {
 public:
  using ProxyBase::ProxyBase;
  using LoginCallBack = SDKLogin::LoginCallBack;

  virtual void Init(const LoginCallBack&, const std::string&, const std::string&, bool) {}
  virtual void Login(const LoginCallBack&, bool, const std::string&) {}
  virtual void Logout(const LoginCallBack&) {}
  virtual void RefreshAccessToken(const LoginCallBack&, bool) {}
};

void DebugProxy(const std::string& msg);  // the log of everything about platform logins

}  // namespace Login

// The device's account needs no service: its token is the password that all such accounts have.
class AMLoginProxy : public QVW::Login::Proxy {
 public:
  AMLoginProxy() : Proxy(QVW::Login::Platform::Anonymous) {}
  void Init(const LoginCallBack& cb, const std::string&, const std::string&, bool) override;
  void Login(const LoginCallBack& cb, bool, const std::string&) override { Succeed(cb); }
  void Logout(const LoginCallBack& cb) override;
  void RefreshAccessToken(const LoginCallBack& cb, bool) override { Succeed(cb); }

 private:
  static void Succeed(const LoginCallBack& cb) {
    if (cb) cb(QVW::Login::ResultCode::OK, "", {});
  }
};

}  // namespace QVW
