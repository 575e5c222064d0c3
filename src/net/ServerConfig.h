// Where the servers are and which keys the links take. Start-up and the login screen set it; the links read
// it when they connect.
#pragma once

#include <cstdint>
#include <string>

namespace HotFix_Project {

struct ServerConfig {
  std::string SERVER_LIST_IP;
  std::string SERVER_IP = "127.0.0.1";  // the game server's numeric address
  int32_t SERVER_PORT = 20001;
  int32_t SERVER_ID = 1;

  // For packets whose key configuration names no key or IV. The server must hold the same.
  std::string ENCRYPTION_KEY = "Rk7#mZp2$Vx9!tQb";
  std::string DEFAULT_IV = "7D1F0A5C93E2B684";

  std::string gatewayPublicKey;  // <RSAKeyValue> with Modulus and Exponent
};

ServerConfig& TheServerConfig();

}  // namespace HotFix_Project
