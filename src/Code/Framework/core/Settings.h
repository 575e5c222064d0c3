// What a build of the client decides: its names, the servers it talks to, their keys, its picture. They stand
// in content/streaming/settings.txt, which says what each one means; a second file may change some of them.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {
class Fields;
}

namespace QVW {
enum class EnvironmentType : int32_t;
}

namespace HotFix {

struct Settings {
  std::string productName, bundleId, version;
  QVW::EnvironmentType environment{};
  int32_t channel = 0;

  std::string resourceServer, resourceVersion, downloadPage;
  std::string gameServer, gateway;  // "127.0.0.1:20001"
  std::string developerServer, developerServerA, developerServerC, developerServerD;

  // The platform. Lists have one entry each for Beta, Dev and Gold.
  std::string platformGame, configHost;
  std::vector<std::string> entranceHosts, payConfigHosts, serviceDomains;
  std::string chatService, authorities, plugins;

  std::string encryptionKey, defaultIv, gatewayPublicKey;
  bool HasGateway() const { return !gatewayPublicKey.empty(); }
  bool automaticLogin = true;                    // the login screen starts the game by itself
  std::string anonymousPassword, authSignature;  // of the device's own account at the gateway
  std::vector<std::string> clientKeys;           // a fourth one is for any other environment

  // Services that count
  std::string attributionToken;
  std::vector<std::string> attributionSecret, attributionEvents;
  std::string streamServer, identityServer, streamPool, streamGame;
  std::string videoKey;

  enum class Terminal : int32_t { Brief, Full } terminal = Terminal::Brief;
  enum class Quality : int32_t { Automatic, Low, Medium, High } quality = Quality::Automatic;

  // How a new player is shown the game: step by step, or by its opening and then by hints, or by hints only.
  enum class Guide : int32_t { Hints, Opening, Full } guide = Guide::Full;

  // Start has the screens of the game on the device; All adds those that only a game server brings to life.
  enum class Screens : int32_t { Start, All } screens = Screens::Start;

  // Throws std::runtime_error, with the line, for what it does not know; what stands before that line holds.
  void Read(const std::string& file);
  void Take(std::string_view lines, const std::string& source = "settings");
  // To the device and the links.
  void Apply() const;
  void ApplyGameServer() const;  // alone, after another one was tried

 private:
  void Describe(Engine::Fields& fields);
  void CheckAddress(const void* read) const;  // of the setting that was read
};

Settings& TheSettings();

}  // namespace HotFix
