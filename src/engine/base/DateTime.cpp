/*
 * Turns moments into calendar fields and back, and writes the fields as text. The calendar
 * arithmetic is all done in UTC; local time is the same arithmetic on a moment shifted by the
 * offset that the Clock gives for it, so a manual clock sets the offset here too.
 */
#include "engine/base/DateTime.h"

#include <algorithm>
#include <chrono>

#include "engine/base/Clock.h"
#include "engine/base/Text.h"

namespace Engine {

using std::chrono::days, std::chrono::milliseconds;

DateTime DateTime::Utc(int64_t moment) {
  // Far beyond what a calendar is good for, dates stand still.
  constexpr int64_t last = 253'402'300'799'999;  // of the year 9999
  std::chrono::sys_time<milliseconds> time(milliseconds(std::clamp(moment, -last, last)));
  // Rounds down, not towards zero, so the time of day is never negative: -1 ms is 23:59:59.999 on
  // 31 December 1969.
  auto day = std::chrono::floor<days>(time);
  std::chrono::year_month_day date(day);
  std::chrono::hh_mm_ss clock(time - day);
  return {static_cast<int>(date.year()),
          static_cast<int32_t>(static_cast<unsigned>(date.month())),
          static_cast<int32_t>(static_cast<unsigned>(date.day())),
          static_cast<int32_t>(clock.hours().count()),
          static_cast<int32_t>(clock.minutes().count()),
          static_cast<int32_t>(clock.seconds().count()),
          static_cast<int32_t>(clock.subseconds().count())};
}

DateTime DateTime::Local(int64_t moment) { return Utc(moment + Time().LocalOffsetMinutes(moment) * 60'000); }

int64_t DateTime::ToUtc() const {
  // The month must be from 1 to 12. A day past the end of its month runs on into the next: 30
  // February 2023 counts as 2 March.
  std::chrono::sys_days date = std::chrono::year(year) / month / day;
  return milliseconds(date.time_since_epoch()).count() +
         ((hour * 60 + minute) * 60 + second) * int64_t{1000} + millisecond;
}

int64_t DateTime::FromLocal() const {
  // The offset there may differ from the one at the first guess.
  int64_t guess = ToUtc() - Time().LocalOffsetMinutes(ToUtc()) * 60'000;
  // Say the offset goes from 60 to 120 minutes at 01:00 UTC. For 01:30 local time the first look,
  // at 01:30 UTC, finds 120 and guesses 23:30 the day before; the offset there is 60, which gives
  // the right 00:30.
  return ToUtc() - Time().LocalOffsetMinutes(guess) * 60'000;
}

std::string DateTime::Format(std::string_view pattern) const {
  std::string text;
  for (size_t i = 0; i < pattern.size();) {
    char letter = pattern[i];
    // A run of one letter is one field, and its length is the least number of digits, not the
    // most: with "yy" the year 2024 still has four.
    size_t end = std::min(pattern.find_first_not_of(letter, i), pattern.size());
    size_t count = end - i;
    i = end;
    int32_t value;
    switch (letter) {
      case 'y':
        value = year;
        break;
      case 'M':
        value = month;
        break;
      case 'd':
        value = day;
        break;
      case 'H':
        value = hour;
        break;
      case 'h':
        // Midnight and noon both show as 12, and 13 shows as 1.
        value = hour % 12 == 0 ? 12 : hour % 12;
        break;
      case 'm':
        value = minute;
        break;
      case 's':
        value = second;
        break;
      case 'f':
        value = millisecond;
        break;
      default:
        text.append(count, letter);
        continue;
    }
    std::string digits = ToText(value);
    if (digits.size() < count) digits.insert(0, count - digits.size(), '0');
    text += digits;
  }
  return text;
}

}  // namespace Engine
