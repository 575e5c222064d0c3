// Small facts that the platform's records need: time stamps, addresses of this machine, texts of bytes.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace QVW {

struct Common {
  static std::string GetUniqueName(const std::string& prefix);  // "prefix_100000", then 100001
  static int64_t GetUtcTimestamp();                             // milliseconds since 1970
  static int64_t GetLocalTimestamp();                           // the same of the wall clock
  static std::string GetFormatUTCTime();                        // "2026-12-23 14:05:59.123000"
};

struct NetUtils {
  static std::string GetIPAddress();                // of a local network; empty when there is none
  static std::string GetMacAddress();               // "0A1B2C3D4E5F"; empty when there is none
  static std::string GetMd5(std::string_view str);  // 32 digits, upper case
  // "[00, FF]" to base 16; 10 and 2 work too.
  static std::string ByteArray2String(std::span<const uint8_t> data, int32_t toBase);
  static std::vector<uint8_t> String2ByteArray(std::string_view str, int32_t fromBase);
};

struct PlatformUtility {
  static std::string GetIDFA() { return ""; }
  static std::string GetIDFV() { return ""; }
  static std::string GetNetworkType();  // "wifi", "wwan", or empty without a network
};

}  // namespace QVW
