#include "gateway/platform/PlatformUtils.h"

#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <netpacket/packet.h>
#include <openssl/evp.h>

#include <charconv>
#include <memory>

#include "engine/base/Clock.h"
#include "engine/base/DateTime.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"

namespace QVW {

namespace {

struct Sequence {
  int64_t next = 100000;
};
constinit Engine::Global<Sequence> sSeqNum;

std::string Hexadecimal(std::span<const uint8_t> bytes) {
  std::string text;
  for (uint8_t byte : bytes)
    for (int shift : {4, 0}) text += "0123456789ABCDEF"[byte >> shift & 15];
  return text;
}

void WarnOfBase(int32_t base) {
  Engine::LogWarning(Engine::Format("NetUtils.ByteArray2LogString() error, n = {0}", {base}));
}

// The first text that the function gives for one of this machine's addresses.
template <class Read>
std::string FromInterfaces(Read read) {
  ifaddrs* all = nullptr;
  if (getifaddrs(&all) != 0) return "";
  std::unique_ptr<ifaddrs, decltype(&freeifaddrs)> owner(all, &freeifaddrs);
  for (const ifaddrs* one = all; one; one = one->ifa_next)
    if (std::string text = one->ifa_addr ? read(*one) : ""; !text.empty()) return text;
  return "";
}

}  // namespace

std::string Common::GetUniqueName(const std::string& prefix) {
  return prefix + "_" + Engine::ToText(sSeqNum->next++);
}

int64_t Common::GetUtcTimestamp() { return Engine::Time().UtcMilliseconds(); }
int64_t Common::GetLocalTimestamp() { return Engine::Time().LocalMilliseconds(); }

std::string Common::GetFormatUTCTime() {
  return Engine::DateTime::Utc(GetUtcTimestamp()).Format("yyyy-MM-dd HH:mm:ss.fff") + "000";
}

std::string NetUtils::GetIPAddress() {
  return FromInterfaces([](const ifaddrs& one) -> std::string {
    if (one.ifa_addr->sa_family != AF_INET) return "";
    char text[INET_ADDRSTRLEN] = "";
    inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in*>(one.ifa_addr)->sin_addr, text, sizeof text);
    std::string address = text;
    return address.starts_with("172.") || address.starts_with("192.") ? address : "";
  });
}

std::string NetUtils::GetMacAddress() {
  return FromInterfaces([](const ifaddrs& one) -> std::string {
    if (one.ifa_addr->sa_family != AF_PACKET || (one.ifa_flags & IFF_LOOPBACK)) return "";
    const auto* link = reinterpret_cast<const sockaddr_ll*>(one.ifa_addr);
    return Hexadecimal({link->sll_addr, link->sll_halen});
  });
}

std::string NetUtils::GetMd5(std::string_view str) {
  uint8_t digest[EVP_MAX_MD_SIZE];
  unsigned int size = 0;
  EVP_Digest(str.data(), str.size(), digest, &size, EVP_md5(), nullptr);
  return Hexadecimal({digest, size});
}

std::string NetUtils::ByteArray2String(std::span<const uint8_t> data, int32_t toBase) {
  if (toBase != 16 && toBase != 10 && toBase != 2) {
    WarnOfBase(toBase);
    return "";
  }
  std::vector<std::string> parts;
  for (uint8_t byte : data) {
    std::string digits;
    if (toBase == 16) digits = Hexadecimal({&byte, 1});
    if (toBase == 10) digits = Engine::ToText(int32_t{byte});
    for (int bit = 7; toBase == 2 && bit >= 0; bit--) digits += byte >> bit & 1 ? '1' : '0';
    parts.push_back(digits);
  }
  return "[" + Engine::Join(parts, ", ") + "]";
}

std::vector<uint8_t> NetUtils::String2ByteArray(std::string_view str, int32_t fromBase) {
  std::vector<uint8_t> bytes;
  if (fromBase != 16 && fromBase != 10 && fromBase != 2) {
    WarnOfBase(fromBase);
    return bytes;
  }
  for (const std::string& whole : Engine::Split(str, ",")) {
    std::string_view part = Engine::Trim(whole);
    uint32_t value = 0;
    auto [end, error] = std::from_chars(part.data(), part.data() + part.size(), value, fromBase);
    bool isNumber =
        error == std::errc() && end == part.data() + part.size() && (fromBase == 2 || value <= 255);
    if (!part.empty() && !isNumber) throw std::runtime_error("\"" + std::string(part) + "\" is no byte");
    bytes.push_back(static_cast<uint8_t>(value));
  }
  return bytes;
}

std::string PlatformUtility::GetNetworkType() {
  switch (Engine::TheDevice().network()) {
    case Engine::Network::Local:
      return "wifi";
    case Engine::Network::Carrier:
      return "wwan";
    default:
      return "";
  }
}

}  // namespace QVW
