// The platform's account service: turns a platform login into an access token, and joins accounts.
#pragma once

#include <string>

namespace QVW {

struct SDKAuth {
  // The token of the last platform login; until there is one, the gateway's, which the login leaves here.
  static std::string AccessToken();
  static std::string TmpAccessToken();
  static void SetTmpAccessToken(const std::string& token);
};

}  // namespace QVW
