/*
 * Reads the settings from lines of "name: value" and passes them on to the device, the app info
 * and the server configuration. Describe ties each name to its member; Take looks the name up
 * there, has the value read into the member and lets CheckAddress look at those that hold hosts.
 * Nothing reaches the device or the links before Apply, so all files have to be read ahead of it.
 */
#include "Code/Framework/core/Settings.h"

#include <stdexcept>

#include "Code/Framework/core/Entrance.h"
#include "engine/base/Global.h"
#include "engine/base/Text.h"
#include "engine/base/WrittenText.h"
#include "engine/device/Device.h"
#include "engine/scene/Fields.h"
#include "net/ServerConfig.h"

namespace HotFix {

namespace {

constinit Engine::Global<Settings> theSettings;

struct Address {
  std::string host;
  int32_t port;
  explicit Address(const std::string& text)
      : host(text.substr(0, text.rfind(':'))),
        port(Engine::ParseInt32(text.substr(text.rfind(':') + 1)).value_or(0)) {
    // Without a colon, rfind gives npos and the host becomes the whole text, which the second
    // condition catches. A port that is no number has become 0 and fails the range.
    if (host.empty() || host == text || port < 1 || port > 0xFFFF)
      throw std::runtime_error("\"" + text + "\" is not a host and its port");
  }
};

}  // namespace

Settings& TheSettings() { return *theSettings; }

// The fields have to be bound to the members themselves, not to copies: CheckAddress recognizes a
// setting by its member's address. For terminal, quality, guide and screens the words in braces
// stand in the order of the enum's values, so a new value belongs at the same place in both.
void Settings::Describe(Engine::Fields& fields) {
  fields("productName", productName);
  fields("bundleId", bundleId);
  fields("version", version);
  fields("environment", environment, {"None", "Beta", "Dev", "Gold"});
  fields("channel", channel);
  fields("resourceServer", resourceServer);
  fields("resourceVersion", resourceVersion);
  fields("downloadPage", downloadPage);
  fields("gameServer", gameServer);
  fields("gateway", gateway);
  fields("developerServer", developerServer);
  fields("developerServerA", developerServerA);
  fields("developerServerC", developerServerC);
  fields("developerServerD", developerServerD);
  fields("platformGame", platformGame);
  fields("configHost", configHost);
  fields("entranceHosts", entranceHosts);
  fields("payConfigHosts", payConfigHosts);
  fields("serviceDomains", serviceDomains);
  fields("chatService", chatService);
  fields("authorities", authorities);
  fields("plugins", plugins);
  fields("encryptionKey", encryptionKey);
  fields("defaultIv", defaultIv);
  fields("gatewayPublicKey", gatewayPublicKey);
  fields("automaticLogin", automaticLogin);
  fields("anonymousPassword", anonymousPassword);
  fields("authSignature", authSignature);
  fields("clientKeys", clientKeys);
  fields("attributionToken", attributionToken);
  fields("attributionSecret", attributionSecret);
  fields("attributionEvents", attributionEvents);
  fields("streamServer", streamServer);
  fields("identityServer", identityServer);
  fields("streamPool", streamPool);
  fields("streamGame", streamGame);
  fields("videoKey", videoKey);
  fields("terminal", terminal, {"Brief", "Full"});
  fields("quality", quality, {"Automatic", "Low", "Medium", "High"});
  fields("guide", guide, {"Hints", "Opening", "Full"});
  fields("screens", screens, {"Start", "All"});
}

void Settings::Read(const std::string& file) {
  std::optional<Engine::Bytes> bytes = Engine::ReadFile(file);
  if (!bytes) throw std::runtime_error("There are no settings " + file);
  Take(Engine::AsWrittenText(*bytes), file);
}

// Changes only the settings that the lines name, so a second call lays its values over those of
// the first.
void Settings::Take(std::string_view lines, const std::string& source) {
  Engine::Fields fields;
  Describe(fields);
  int32_t number = 0;
  for (const std::string& whole : Engine::Split(lines, "\n")) {
    // Counted before blank lines and comments are skipped, so these count too.
    number++;
    std::string_view line = Engine::Trim(whole);
    if (line.empty() || line.starts_with('#')) continue;
    size_t colon = std::min(line.find(':'), line.size());
    try {
      const Engine::Field* field = fields.Find(Engine::Trim(line.substr(0, colon)));
      if (!field || colon == line.size()) throw std::runtime_error("There is no such setting");
      field->kind->read(*field, Engine::Trim(line.substr(colon + 1)), Engine::NoReferences());
      CheckAddress(field->value);
    } catch (const std::exception& mistake) {
      // Puts the place in front of whatever went wrong, as in "settings:3: There is no such
      // setting".
      throw std::runtime_error(source + ":" + Engine::ToText(number) + ": " + mistake.what());
    }
  }
}

// Settings other than these pass unchecked. The Address objects are made only for what their
// constructor throws.
void Settings::CheckAddress(const void* read) const {
  if (read == &gameServer) Address{gameServer};
  if (read == &gateway) Address{gateway};
  // These may do without a port.
  std::vector<std::string> hosts;
  if (read == &configHost) hosts = {configHost};
  for (const auto* list : {&entranceHosts, &payConfigHosts, &serviceDomains})
    if (read == list) hosts = *list;
  // "localhost" passes as it is, "localhost:443" has to be a proper address, and ":443" is refused
  // for its empty host.
  for (const std::string& host : hosts)
    if (host.find(':') != host.npos) Address{host};
}

void Settings::Apply() const {
  Engine::Device& device = Engine::TheDevice();
  device.productName = productName;
  device.bundleId = bundleId;
  device.version = version;
  device.authorities = authorities;
  device.pluginFolder = plugins;
  ::Frame::AppInfo& app = ::Frame::TheAppInfo();
  app.Version = version;
  app.BundleID = bundleId;
  HotFix_Project::ServerConfig& servers = HotFix_Project::TheServerConfig();
  // Throws for a gateway that was never set, before the server configuration is touched; the
  // device and the app info have their new values by then.
  Address gate(gateway);
  ApplyGameServer();
  servers.gatewayIp = gate.host;
  servers.gatewayPort = gate.port;
  servers.ENCRYPTION_KEY = encryptionKey;
  servers.DEFAULT_IV = defaultIv;
  servers.gatewayPublicKey = gatewayPublicKey;
}

void Settings::ApplyGameServer() const {
  // Split before anything is assigned, so a bad address leaves the former server in place.
  Address server(gameServer);
  HotFix_Project::TheServerConfig().SERVER_IP = server.host;
  HotFix_Project::TheServerConfig().SERVER_PORT = server.port;
}

}  // namespace HotFix
