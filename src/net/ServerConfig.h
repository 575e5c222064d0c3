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
  std::string ENCRYPTION_KEY, DEFAULT_IV;

  std::string gatewayIp = "127.0.0.1";  // unless the entrance names another one
  int32_t gatewayPort = 20002;
  std::string gatewayPublicKey;  // <RSAKeyValue> with Modulus and Exponent
};

ServerConfig& TheServerConfig();

}  // namespace HotFix_Project
