/*
 * Answers from the settings, the device and a fixed version what the client calls itself and where
 * its services are. Hosts and keys that differ by environment pass through Chosen, which picks the
 * entry by the number of Logo::EnvType.
 */
#include "gateway/platform/AppInfo.h"

#include "Code/Framework/core/Settings.h"
#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "gateway/platform/Logo.h"

namespace QVW {

namespace {

const char* NameOf(EnvironmentType type) {
  // Indexed by the value of EnvironmentType; a new environment needs its name here at the same
  // place.
  static constexpr const char* names[] = {"0", "Beta", "Dev", "Gold"};
  return names[static_cast<size_t>(type)];
}

// Of a list with one entry for each environment; what runs in none of them counts as the last.
const std::string& Chosen(const std::vector<std::string>& list) {
  // Static because a reference to it is returned.
  static const std::string none;
  if (list.empty()) return none;
  size_t place = static_cast<size_t>(Logo::EnvType());
  // Environments count from 1. In a list a, b, c, Beta (1) gets a and 0 gets c; a list with a
  // single entry serves every environment.
  return place == 0 || place > list.size() ? list.back() : list[place - 1];
}

}  // namespace

std::string AppInfo::GameID() { return HotFix::TheSettings().platformGame; }
std::string AppInfo::Version() { return "0.0.1"; }
std::string AppInfo::BundleID() { return Engine::TheDevice().bundleId; }

std::string AppInfo::EveUrl() {
  const std::string& host = HotFix::TheSettings().configHost;
  // A host h becomes h:10443, while h:8443 keeps its own port.
  return "https://" + host + (host.find(':') == host.npos ? ":10443" : "") + "/config";
}
std::string AppInfo::PayEveUrl() { return Chosen(HotFix::TheSettings().payConfigHosts); }

std::string AppInfo::EntranceUrl() {
  Engine::LogWarning(std::string("entranceUrl.get: entranceType ") + NameOf(Logo::EnvType()));
  return "https://" + Chosen(HotFix::TheSettings().entranceHosts) + "/entrance";
}

std::string AppInfo::Env() {
  EnvironmentType type = Logo::EnvType();
  Engine::LogWarning(std::string("env.get: entranceType ") + NameOf(type));
  // The environment 0 also counts as gold, in line with Chosen's last entry.
  return type == EnvironmentType::Beta ? "beta" : type == EnvironmentType::Dev ? "dev" : "gold";
}

std::string AppInfo::ClientKey() {
  Engine::LogWarning(std::string("AppInfos ============== clientKey entranceType=") +
                     NameOf(Logo::EnvType()));
  return Chosen(HotFix::TheSettings().clientKeys);
}

}  // namespace QVW
