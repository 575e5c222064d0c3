/*
 * Turns time stamps and durations into the texts that screens show. Duration splits a count of
 * milliseconds into units; the methods then pick the units to show and either join them with
 * colons or put them into a localized text by its key. Texts come from LocalizationManager, so its
 * language should be set up before the localized forms are used. Dates are shown in local time.
 */
#include "Code/Framework/texts/TimeUtils.h"

#include <algorithm>

#include "Code/Framework/texts/Localization.h"
#include "engine/base/Clock.h"

namespace HotFix_Project {

namespace {

// INT64_MAX / 10'000, rounded down. Durations above it get a fixed text instead of being split
// into units.
constexpr int64_t longest = 922'337'203'685'477;

// Pads 0 to 9 only; 100 keeps its three digits and negative values stay as they are.
std::string TwoDigits(int64_t value) { return (value >= 0 && value < 10 ? "0" : "") + Engine::ToText(value); }

// The All... methods give whole totals, the others what remains below the next larger unit.
// 93'784'005 ms are 93'784 s in all, or 26 h in all, and split into 1 day, 2 h, 3 min, 4 s and 5
// ms. Division rounds towards zero, so the parts of a negative duration are negative or zero.
struct Duration {
  int64_t allMilliseconds;

  int64_t AllSeconds() const { return allMilliseconds / 1000; }
  int64_t AllMinutes() const { return AllSeconds() / 60; }
  int64_t AllHours() const { return AllMinutes() / 60; }
  int64_t Days() const { return AllHours() / 24; }
  int64_t Hours() const { return AllHours() % 24; }
  int64_t Minutes() const { return AllMinutes() % 60; }
  int64_t Seconds() const { return AllSeconds() % 60; }
  int64_t Milliseconds() const { return allMilliseconds % 1000; }
};

}  // namespace

int64_t TimeUtils::GetUtcTimeStamp() { return Engine::Time().UtcMilliseconds(); }

std::string TimeUtils::GetTimeStrByJavaTime(int64_t timeStamp, bool longOrShort) {
  return GetDateTime(timeStamp).Format(longOrShort ? "yyyy-MM-dd HH:mm" : "MM-dd-yyyy");
}

std::string TimeUtils::GetTimeFormatString(int32_t seconds, std::string_view format, int32_t showNum) {
  // Exactly one day fills the places with 24, 00, 00 whatever showNum is, so a format of two
  // places shows 24 and 00 where minutes and seconds would both be 00.
  if (seconds == 86400) return Engine::Format(format, {24, "00", "00"});
  std::string hour = TwoDigits(seconds / 3600), minute = TwoDigits(seconds / 60 % 60),
              second = TwoDigits(seconds % 60);
  switch (showNum) {
    case 1:
      return Engine::Format(format, {second});
    case 2:
      return Engine::Format(format, {minute, second});
    case 3:
      return Engine::Format(format, {hour, minute, second});
    default:
      return "";
  }
}

std::string TimeUtils::GetMillisecondToStr(int64_t duration) {
  if (duration > longest) return LocalizationManager::GetContent("long long ago");
  Duration time{duration};
  if (time.Days() != 0) return LocalizationManager::GetContent("keyItemName101", time.Days());
  if (time.Hours() != 0) return LocalizationManager::GetContent("keyItemName100", time.Hours());
  // Less than a minute is shown as 1, so the text does not say zero minutes.
  return LocalizationManager::GetContent("keyItemName102", time.Minutes() == 0 ? 1 : time.Minutes());
}

std::string TimeUtils::GetMillisecondToStr(int64_t duration, TimeStyle style) {
  // Negative durations count as zero, so a countdown that has run out stays at "00:00".
  Duration time{std::max<int64_t>(duration, 0)};
  if (duration > longest) return LocalizationManager::GetContent("public107");
  switch (style) {
    case TimeStyle::DDHHMMSS:
      // Days are named only when there are some; otherwise the case falls through to the plain
      // clock form.
      if (time.Days() > 0)
        return LocalizationManager::GetContent("keyItemcontent089", time.Days(), time.Hours(), time.Minutes(),
                                               time.Seconds());
      [[fallthrough]];
    case TimeStyle::HHMMSS:
      // Hours are the total here, not the rest of a day: 26 h 3 min 4 s give "26:03:04".
      return TwoDigits(time.AllHours()) + ":" + TwoDigits(time.Minutes()) + ":" + TwoDigits(time.Seconds());
    case TimeStyle::DDHHMM:
      if (time.Days() > 0)
        return LocalizationManager::GetContent("keyItemcontent090", time.Days(), time.Hours(),
                                               time.Minutes());
      [[fallthrough]];
    case TimeStyle::HHMM:
      return TwoDigits(time.AllHours()) + ":" + TwoDigits(time.Minutes());
    case TimeStyle::MMSS:
      return TwoDigits(time.AllMinutes()) + ":" + TwoDigits(time.Seconds());
    case TimeStyle::SS:
      return TwoDigits(time.AllSeconds());
    case TimeStyle::YYYYMDDHHMMSS:
      // The number is taken as a time stamp here, not as a length of time.
      return GetDateTime(time.allMilliseconds).Format("yyyy-M-d    HH:mm:ss");
    default:
      return TwoDigits(time.AllSeconds()) + "." + Engine::FormatNumber(time.Milliseconds(), "0000");
  }
}

std::string TimeUtils::GetMillisecondToAgoStr(int64_t duration) {
  // The largest unit that is not zero wins. A negative duration, from a stamp ahead of the clock,
  // passes none of the tests and gets the last text.
  Duration time{duration};
  if (time.Days() > 0) return LocalizationManager::GetContent("spyTime5", time.Days());
  if (time.Hours() > 0) return LocalizationManager::GetContent("spyTime4", time.Hours());
  if (time.Minutes() > 0) return LocalizationManager::GetContent("spyTime3", time.Minutes());
  return LocalizationManager::GetContent("spyTime2");
}

std::string TimeUtils::GetMillisecondToMinStr(int64_t duration, TimeStyle style) {
  if (style != TimeStyle::HHMM) return "0";
  Duration time{std::max<int64_t>(duration, 0)};
  // From one hour on, the total of hours is shown, so days are counted into it.
  if (time.AllHours() == 0) return LocalizationManager::GetContent("keyItemcontent088", time.Minutes());
  return LocalizationManager::GetContent("keyItemcontent087", time.AllHours(), time.Minutes());
}

}  // namespace HotFix_Project
