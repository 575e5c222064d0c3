// What the platform's services know this client by, and where its first ones are. All of it follows the
// environment that the client was built for.
#pragma once

#include <string>

namespace QVW {

struct AppInfo {
  static std::string GameID();
  static std::string Version();
  static std::string BundleID();
  static std::string EveUrl();       // lists the name servers
  static std::string PayEveUrl();    // a host name: configures payment
  static std::string EntranceUrl();  // knows where the gateway is
  static std::string Env();          // "beta", "dev" or "gold"
  static std::string ClientKey();
};

}  // namespace QVW
