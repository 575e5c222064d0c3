// Dates and durations as the screens show them. Both are counted in milliseconds, dates since 1970 in UTC.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "Code/Framework/core/Names.h"
#include "engine/base/DateTime.h"

namespace HotFix_Project {

struct TimeUtils {
  enum class TimeStyle : int32_t {
    YYYYMMDD,
    DDHHMMSS,
    DDHHMM,
    DDHH,
    HHMMSS,
    HHMM,
    MMSS,
    SS,
    SSmmmm,
    YYYYMDDHHMMSS
  };
  static constexpr int64_t MILESECONDS_24_HOUR = 86'400'000;

  static Engine::DateTime GetDateTime(int64_t timeStamp) { return Engine::DateTime::Local(timeStamp); }
  static int64_t GetTimeStamp(const Engine::DateTime& local) { return local.FromLocal(); }
  static int64_t GetUtcTimeStamp();

  static std::string GetTimeStrByJavaTime(int64_t timeStamp, bool longOrShort);
  // Seconds, minutes and seconds, or hours, minutes and seconds in the places of a format.
  static std::string GetTimeFormatString(int32_t seconds, std::string_view format, int32_t showNum);

  static std::string GetMillisecondToStr(int64_t duration);  // roughly: days, hours or minutes
  static std::string GetMillisecondToStr(int64_t duration, TimeStyle style);
  static std::string GetMillisecondToAgoStr(int64_t duration);  // "3 h ago"
  static std::string GetMillisecondToMinStr(int64_t duration, TimeStyle style);
  // For labels to which texts are appended.
  template <class Label>
  static void GetMillisecondToStrLabel(Label& label, int64_t duration, TimeStyle style) {
    label.AppendString(GetMillisecondToStr(duration, style));
    label.ApplyTextChange();
  }
};

}  // namespace HotFix_Project
