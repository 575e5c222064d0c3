// A day and a time of day, as a calendar and a clock on the wall show them. Moments are kept as milliseconds
// since 1970 in UTC.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Engine {

struct DateTime {
  int32_t year = 1970, month = 1, day = 1;
  int32_t hour = 0, minute = 0, second = 0, millisecond = 0;

  static DateTime Utc(int64_t milliseconds);
  static DateTime Local(int64_t milliseconds);  // where the device is, with its summer time on that day

  int64_t ToUtc() const;      // the moment, when this is UTC
  int64_t FromLocal() const;  // the moment, when this is the device's own time

  // By letters: yyyy, M or MM, d or dd, H or HH (24 hours), h or hh (12 hours), m, mm, s, ss, fff; any others
  // stand for themselves.
  std::string Format(std::string_view pattern) const;
  bool operator==(const DateTime&) const = default;
};

}  // namespace Engine
