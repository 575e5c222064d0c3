/*
 * Fills in facts about a Linux machine from the environment, from files under /etc, /proc and
 * /sys, and from system calls. ReadFacts writes them into the device that TheDevice hands out.
 * Helpers such as LineOf and ValueIn answer with an empty string when they find nothing, and the
 * value already held then stays. The unique id and the data folder are built on bundleId, which
 * therefore has to be set before ReadFacts runs. OpenAddress checks a web address and passes it to
 * the device's own browser function or, without one, to SDL.
 */
#include "engine/device/Device.h"

#include <SDL.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <openssl/evp.h>
#include <pwd.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <cstdlib>
#include <thread>

#include "engine/base/Files.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"

namespace Engine {

namespace {

constinit Global<Device> theDevice;

// By the language code of a locale such as "de_AT.UTF-8". Chinese depends on the country too.
constexpr std::pair<std::string_view, const char*> languages[] = {
    {"af", "Afrikaans"},     {"ar", "Arabic"},        {"eu", "Basque"},        {"be", "Belarusian"},
    {"bg", "Bulgarian"},     {"ca", "Catalan"},       {"cs", "Czech"},         {"da", "Danish"},
    {"nl", "Dutch"},         {"en", "English"},       {"et", "Estonian"},      {"fo", "Faroese"},
    {"fi", "Finnish"},       {"fr", "French"},        {"de", "German"},        {"el", "Greek"},
    {"he", "Hebrew"},        {"hu", "Hungarian"},     {"is", "Icelandic"},     {"id", "Indonesian"},
    {"it", "Italian"},       {"ja", "Japanese"},      {"ko", "Korean"},        {"lv", "Latvian"},
    {"lt", "Lithuanian"},    {"nb", "Norwegian"},     {"nn", "Norwegian"},     {"no", "Norwegian"},
    {"pl", "Polish"},        {"pt", "Portuguese"},    {"ro", "Romanian"},      {"ru", "Russian"},
    {"sr", "SerboCroatian"}, {"hr", "SerboCroatian"}, {"bs", "SerboCroatian"}, {"sk", "Slovak"},
    {"sl", "Slovenian"},     {"es", "Spanish"},       {"sv", "Swedish"},       {"th", "Thai"},
    {"tr", "Turkish"},       {"uk", "Ukrainian"},     {"vi", "Vietnamese"},    {"zh", "Chinese"}};

// The first of the names that is set and not empty; a variable set to nothing counts as missing.
std::string Environment(std::initializer_list<const char*> names) {
  for (const char* name : names)
    if (const char* value = std::getenv(name); value && *value) return value;
  return "";
}

std::string HomeFolder() {
  std::string home = Environment({"HOME"});
  // The user database is asked only when HOME gives nothing. If it doesn't know the user either,
  // the result is empty.
  const passwd* person = home.empty() ? getpwuid(getuid()) : nullptr;
  return person ? person->pw_dir : home;
}

std::string LineOf(const char* file) {
  std::optional<Bytes> content = ReadFile(file);
  return content ? std::string(Trim(AsText(*content))) : "";
}

// What follows `name` in a file of lines such as "model name : Abacus".
std::string ValueIn(const std::string& file, std::string_view name) {
  // The first line that begins with the name and has a separator wins: PRETTY_NAME="Some Linux 1"
  // gives Some Linux 1, without the quotes. Only beginnings are compared, so "model" would also
  // match "model name".
  std::optional<Bytes> content = ReadFile(file);
  for (const std::string& line : Split(content ? AsText(*content) : "", "\n")) {
    if (!line.starts_with(name)) continue;
    size_t separator = line.find_first_of(":=");
    if (separator != line.npos) return std::string(Trim(Replace(line.substr(separator + 1), "\"", "")));
  }
  return "";
}

std::string LanguageOf(std::string_view locale) {
  std::string_view code = locale.substr(0, locale.find_first_of("_.@"));
  if (code.empty() || code == "C" || code == "POSIX") return "English";
  for (auto [known, name] : languages) {
    if (known != code) continue;
    // Only Chinese looks past the code: "zh_HK.UTF-8" has HK at position 3 and is traditional,
    // "zh_CN" is simplified, and a bare "zh" stays Chinese.
    if (code != "zh" || locale.size() == 2) return name;
    std::string_view country = locale.substr(3, 2);
    bool traditional = country == "TW" || country == "HK" || country == "MO";
    return traditional ? "ChineseTraditional" : "ChineseSimplified";
  }
  return "Unknown";
}

// Local as soon as one interface other than the loopback runs with an IPv4 or IPv6 address. It
// never answers Carrier.
Network FindNetwork() {
  ifaddrs* all = nullptr;
  if (getifaddrs(&all) != 0) return Network::None;
  Network found = Network::None;
  for (const ifaddrs* one = all; one; one = one->ifa_next) {
    bool isUp = (one->ifa_flags & IFF_RUNNING) && !(one->ifa_flags & IFF_LOOPBACK);
    int family = one->ifa_addr ? one->ifa_addr->sa_family : AF_UNSPEC;
    if (isUp && (family == AF_INET || family == AF_INET6)) found = Network::Local;
  }
  freeifaddrs(all);
  return found;
}

// The machine's own number is nobody else's business: only this application's digest of it leaves here.
std::string UniqueId(const std::string& salt) {
  std::string text = LineOf("/etc/machine-id") + salt;
  unsigned char digest[EVP_MAX_MD_SIZE];
  unsigned int length = 0;
  EVP_Digest(text.data(), text.size(), digest, &length, EVP_sha256(), nullptr);
  std::string id;
  // Half of the 32 bytes of SHA-256 make 32 hexadecimal digits.
  for (unsigned int i = 0; i < 16; i++) {
    char pair[3];
    std::snprintf(pair, sizeof pair, "%02x", digest[i]);
    id += pair;
  }
  return id;
}

}  // namespace

Device& TheDevice() { return *theDevice; }

void Device::ReadFacts() {
  auto learn = [](std::string& fact, const std::string& found) {
    if (!found.empty()) fact = found;
  };
  utsname system{};
  uname(&system);
  name = system.nodename;
  uniqueId = UniqueId(bundleId);
  learn(model, LineOf("/sys/class/dmi/id/product_name"));
  operatingSystem =
      ValueIn("/etc/os-release", "PRETTY_NAME") + " (" + system.sysname + " " + system.release + ")";
  learn(processorType, ValueIn("/proc/cpuinfo", "model name"));
  processorCount = static_cast<int32_t>(std::thread::hardware_concurrency());
  // This file counts in kilohertz: 3600000 becomes 3600. Without it the speed from cpuinfo serves,
  // and after that the value already held.
  double kilohertz = ParseDouble(LineOf("/sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_max_freq")).value_or(0);
  double megahertz = ParseDouble(ValueIn("/proc/cpuinfo", "cpu MHz")).value_or(processorMegahertz);
  processorMegahertz = SaturateToInt32(kilohertz > 0 ? kilohertz / 1000 : megahertz);
  // Divided before it is multiplied, to keep the numbers small: 4194304 pages of 4096 bytes give
  // 4096 * 4096 / 1024 = 16384.
  memoryMegabytes = static_cast<int32_t>(sysconf(_SC_PHYS_PAGES) / 1024 * sysconf(_SC_PAGESIZE) / 1024);
  std::string locale = Environment({"LC_ALL", "LC_MESSAGES", "LANG"});
  language = LanguageOf(locale);
  if (size_t mark = locale.find('_'); mark != locale.npos) country = locale.substr(mark + 1, 2);
  // The function itself is kept, so each call looks at the interfaces anew.
  network = &FindNetwork;
  std::string home = Environment({"XDG_DATA_HOME"});
  if (!home.starts_with('/')) home = HomeFolder() + "/.local/share";  // a relative one holds for nobody
  dataFolder = home + "/" + bundleId;
  externalFolder = dataFolder + ".shared";
}

bool OpenAddress(const std::string& address) {
  std::string start = ToLowerAscii(address.substr(0, 8));
  bool isPlain =
      std::none_of(address.begin(), address.end(), [](unsigned char c) { return c <= ' ' || c == 0x7F; });
  if (!(start.starts_with("http://") || start == "https://") || !isPlain) {
    LogError("No web address: " + address);
    return false;
  }
  // Comes after the check, so this function too gets http and https addresses only.
  if (TheDevice().browser) {
    TheDevice().browser(address);
    return true;
  }
  if (SDL_OpenURL(address.c_str()) == 0) return true;
  LogError("No browser opens " + address + ": " + SDL_GetError());
  return false;
}

}  // namespace Engine
