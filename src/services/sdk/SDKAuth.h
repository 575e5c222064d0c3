// The platform's account service: turns a login with an account into an access token, tells which characters
// the account has, and joins a Facebook account to the device's anonymous one. Nothing reaches it before
// Names knows where it is.
#pragma once

#include <string>

#include "services/sdk/SDKLogin.h"

namespace QVW {

struct SDKAuth {
  using Platform = SDKLogin::Platform;
  using LoginCallBack = SDKLogin::LoginCallBack;

  // What the service said of an account.
  struct JsonAuthResponse {
    std::optional<std::string> access_token;
    std::string account_id_str, account_id, account_name, account_password;
    int32_t expire_at = -1;
    std::vector<std::string> allowed_scopes;
  };

  static void Initalize(Platform platform, const LoginCallBack& cb, const std::string& udid,
                        const std::string& clientKey, bool isDebug);
  // Hears nothing when the service does not answer.
  static bool Authorize(Platform platform, const std::string& user, const std::string& password,
                        const std::string& client_key, LoginCallBack cb);
  // Both log in at the platform first, of which `cb` hears, and then authorize.
  static void RefreshAccessToken(Platform platform, const LoginCallBack& cb, const LoginCallBack& authCB);
  static void Login(Platform platform, const LoginCallBack& cb, const LoginCallBack& authCB);
  // All of it, up to joining the account when it has no characters of its own.
  static void BindAcoount(Platform platform, const LoginCallBack& cb);

  // Of the last answer for the platform, or an empty one.
  static JsonAuthResponse Answer(Platform platform);
  // The token of the last platform login; until there is one, the gateway's, which the login leaves here.
  static std::string AccessToken();
  static std::string TmpAccessToken();
  static void SetTmpAccessToken(const std::string& token);
};

}  // namespace QVW
