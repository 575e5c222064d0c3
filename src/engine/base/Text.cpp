/*
 * Turns numbers into text and back, fills placeholders, splits and joins texts, and converts
 * between UTF-8, UTF-16 and code points. For general and patterned output a number first becomes a
 * Decimal, so that rounding, percent scaling and padding work on decimal digits and not on the
 * binary value. FormatNumber hands the Decimal to WriteByPattern, which picks a Section of the
 * pattern and fills it; Format scans its own text and calls FormatNumber for numeric arguments
 * that have a pattern. The Unicode functions rest on NextCodePoint and AppendCodePoint, which put
 * U+FFFD for broken input instead of failing.
 */
#include "engine/base/Text.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>
#include <stdexcept>

namespace Engine {

namespace {

// A number as decimal digits d1 d2 d3... with the value 0.d1d2d3... x 10^exponent.
struct Decimal {
  bool negative = false;
  std::string digits;
  int exponent = 0;

  // Zero has no digits at all, so trailing zeros must be dropped before this is asked.
  bool IsZero() const { return digits.empty(); }

  void DropTrailingZeros() {
    while (!digits.empty() && digits.back() == '0') digits.pop_back();
    if (digits.empty()) exponent = 0;
  }

  // Keeps this many digits behind the point, halves away from zero.
  void RoundToPlaces(int places) {
    // How many digits survive: 9.96 is "996" with exponent 1, so one place keeps two.
    int keep = exponent + places;
    if (keep >= static_cast<int>(digits.size())) return;
    // The number starts too far behind the rounding place to reach it, as 0.05 does for no places.
    if (keep < 0) {
      digits.clear();
      exponent = 0;
      return;
    }
    bool up = digits[keep] >= '5';
    digits.resize(keep);
    if (up) {
      int i = keep - 1;
      while (i >= 0 && digits[i] == '9') digits[i--] = '0';
      if (i >= 0) {
        digits[i]++;
      } else {
        // All kept digits were nines, or none was kept: 9.96 went to "00" and now to "100" with
        // exponent 2, which is 10. In the same way 0.5 becomes 1.
        digits.insert(digits.begin(), '1');
        exponent++;
      }
    }
    DropTrailingZeros();
  }

  char DigitAt(int place) const {  // place 0 is the first in front of the point, -1 the first behind it
    int i = exponent - 1 - place;
    return i >= 0 && i < static_cast<int>(digits.size()) ? digits[i] : '0';
  }
};

// Rounding to the significant digits first removes binary noise: 2.675 is stored slightly too low,
// but 15 digits give "2675", and two places later make 2.68. The value must be finite, since other
// values have no exponent to find in their text.
Decimal DecimalOf(double value, int significant) {
  Decimal decimal;
  decimal.negative = std::signbit(value);
  if (value == 0) return decimal;
  char buffer[64];
  auto end = std::to_chars(buffer, buffer + sizeof buffer, std::fabs(value), std::chars_format::scientific,
                           significant - 1);
  std::string_view text(buffer, end.ptr - buffer);
  size_t mark = text.find('e');
  for (char c : text.substr(0, mark))
    if (c != '.') decimal.digits += c;
  int power = 0;
  // std::from_chars takes a minus but no plus, so the plus of "e+20" is stepped over.
  const char* first = buffer + mark + 1 + (buffer[mark + 1] == '+');
  std::from_chars(first, end.ptr, power);
  // The text has one digit before its point, a Decimal none: 1.25e+00 is 0.125 x 10^1.
  decimal.exponent = power + 1;
  decimal.DropTrailingZeros();
  return decimal;
}

Decimal DecimalOf(int64_t value) {
  Decimal decimal;
  decimal.negative = value < 0;
  if (value == 0) return decimal;
  // Negating as unsigned also works for the smallest int64_t, whose magnitude no int64_t can hold.
  uint64_t magnitude = value < 0 ? 0 - static_cast<uint64_t>(value) : static_cast<uint64_t>(value);
  decimal.digits = std::to_string(magnitude);
  // Taken before the zeros go: 1200 keeps exponent 4 while its digits shrink to "12".
  decimal.exponent = static_cast<int>(decimal.digits.size());
  decimal.DropTrailingZeros();
  return decimal;
}

std::optional<std::string> NotFinite(double value) {
  if (std::isnan(value)) return "NaN";
  if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
  return std::nullopt;
}

std::string GeneralText(double value, int significant) {
  if (auto text = NotFinite(value)) return *text;
  Decimal decimal = DecimalOf(value, significant);
  if (decimal.IsZero()) return "0";
  std::string text = decimal.negative ? "-" : "";
  int power = decimal.exponent - 1;
  // 0.00001 is still written plainly; 0.000001 turns into "1E-06".
  if (power < -5 || power >= significant) {
    text += decimal.digits[0];
    if (decimal.digits.size() > 1) text += "." + decimal.digits.substr(1);
    std::string size = std::to_string(std::abs(power));
    return text + (power < 0 ? "E-" : "E+") + (size.size() < 2 ? "0" : "") + size;
  }
  // 0.07 is "7" with exponent -1, so one zero goes in front of the digits.
  if (decimal.exponent <= 0) return text + "0." + std::string(-decimal.exponent, '0') + decimal.digits;
  for (int place = decimal.exponent - 1; place >= 0; place--) text += decimal.DigitAt(place);
  if (static_cast<int>(decimal.digits.size()) > decimal.exponent)
    text += "." + decimal.digits.substr(decimal.exponent);
  return text;
}

template <class T>
std::string ShortestText(T value) {
  char buffer[32];
  return {buffer, std::to_chars(buffer, buffer + sizeof buffer, value).ptr};
}

// One section of a number pattern.
struct Section {
  std::string before, after;  // plain characters around the digits
  int leastWhole = 0, leastPlaces = 0, mostPlaces = 0;
  bool groups = false, percent = false;

  // "#,##0.0#" asks for at least one whole digit, one to two places, and groups.
  explicit Section(std::string_view pattern) {
    bool behindPoint = false, digitSeen = false;
    for (char c : pattern) {
      if (c == '0' || c == '#') {
        digitSeen = true;
        if (behindPoint) {
          mostPlaces++;
          if (c == '0') leastPlaces = mostPlaces;
        } else if (c == '0' || leastWhole > 0) {
          // From the first 0 on, every digit mark counts, so "0,0" writes 5 as "05".
          leastWhole++;
        }
      } else if (c == '.') {
        behindPoint = true;
      } else if (c == ',') {
        groups = groups || digitSeen;
      } else {
        // The sign also stays as plain text; WriteByPattern does the scaling.
        percent = percent || c == '%';
        (digitSeen ? after : before) += c;
      }
    }
  }

  std::string Write(const Decimal& decimal, bool sign) const {
    std::string text = sign && decimal.negative && !decimal.IsZero() ? "-" : "";
    text += before;
    // Whole digits beyond the pattern's width are still written. With no 0 before the point, 0.5
    // comes out as ".5".
    for (int place = std::max(decimal.exponent, leastWhole) - 1; place >= 0; place--) {
      text += decimal.DigitAt(place);
      if (groups && place > 0 && place % 3 == 0) text += ',';
    }
    // The places the number really has, within the pattern's bounds: "256" with exponent 2 has
    // one.
    int places =
        std::clamp(static_cast<int>(decimal.digits.size()) - decimal.exponent, leastPlaces, mostPlaces);
    if (places > 0) text += '.';
    for (int place = 1; place <= places; place++) text += decimal.DigitAt(-place);
    return text + after;
  }
};

std::string WriteByPattern(Decimal decimal, std::string_view pattern) {
  std::vector<std::string> parts = Split(pattern, ";");
  bool hasNegative = parts.size() > 1 && !parts[1].empty();
  // A negative section brings its own sign, so Write adds none. If it is empty, the first section
  // serves, with a minus.
  size_t chosen = decimal.negative && !decimal.IsZero() && hasNegative ? 1 : 0;
  Section section(parts[chosen]);
  // Moves the point by two places. Done before rounding, or 0.256 with two places would become 26%
  // instead of 25.6%.
  if (section.percent && !decimal.IsZero()) decimal.exponent += 2;
  decimal.RoundToPlaces(section.mostPlaces);
  // Asked after rounding: under "0.0;-0.0;none", 0.04 counts as zero and gives "none".
  if (decimal.IsZero() && parts.size() > 2) return Section(parts[2]).Write(decimal, false);
  return section.Write(decimal, chosen == 0);
}

std::string FormatWith(std::string_view format, std::span<const FormatArgument> arguments, bool lenient) {
  std::string text;
  auto fail = [&](std::string_view part) {
    if (!lenient) throw std::runtime_error("Wrong format: \"" + std::string(format) + "\"");
    text += part;
  };
  for (size_t i = 0; i < format.size(); i++) {
    char c = format[i];
    if (c != '{' && c != '}') {
      text += c;
      continue;
    }
    // Doubled braces are looked for before placeholders, so "{{0}}" gives "{0}" and uses no
    // argument.
    if (i + 1 < format.size() && format[i + 1] == c) {
      text += c;
      i++;
      continue;
    }
    size_t end = c == '{' ? format.find('}', i) : std::string_view::npos;
    if (end == std::string_view::npos) {
      // When lenient, only the brace itself is copied, and the scan goes on right behind it.
      fail(format.substr(i, 1));
      continue;
    }
    std::string_view inside = format.substr(i + 1, end - i - 1);
    size_t colon = inside.find(':');
    std::optional<int32_t> index = ParseInt32(inside.substr(0, colon));
    if (!index || *index < 0 || *index >= static_cast<int32_t>(arguments.size())) {
      fail(format.substr(i, end + 1 - i));
    } else {
      const FormatArgument& argument = arguments[static_cast<size_t>(*index)];
      bool byPattern = colon != std::string_view::npos && argument.number;
      // The text has just the digits that count, fewer for a float.
      std::optional<double> number = byPattern ? ParseDouble(argument.text) : std::nullopt;
      // Texts, bools, NaN and infinities leave number empty, so a pattern has no effect on them.
      text += number ? FormatNumber(*number, inside.substr(colon + 1)) : argument.text;
    }
    i = end;
  }
  return text;
}

}  // namespace

std::string ToText(int64_t value) { return std::to_string(value); }
std::string ToText(uint64_t value) { return std::to_string(value); }
std::string ToText(double value) { return GeneralText(value, 15); }
std::string ToText(float value) { return GeneralText(value, 7); }
std::string ToText(bool value) { return value ? "True" : "False"; }
std::string ToExactText(double value) { return ShortestText(value); }
std::string ToExactText(float value) { return ShortestText(value); }

std::string FormatNumber(double value, std::string_view pattern) {
  if (auto text = NotFinite(value)) return *text;
  return WriteByPattern(DecimalOf(value, 15), pattern);
}
std::string FormatNumber(float value, std::string_view pattern) {
  if (auto text = NotFinite(value)) return *text;
  return WriteByPattern(DecimalOf(value, 7), pattern);
}
std::string FormatNumber(int64_t value, std::string_view pattern) {
  return WriteByPattern(DecimalOf(value), pattern);
}
std::string FixedDecimals(double value, int decimals) {
  return FormatNumber(value, decimals > 0 ? "0." + std::string(decimals, '0') : "0");
}

std::string ShortenNumbers(std::string_view text) {
  // The index counts factors of a thousand; the blank at 0 stands for no unit.
  constexpr std::string_view units = " KMBTQ";  // a thousand times as much each
  constexpr size_t shortest = 5;                // digits of numbers that are worth it
  std::string shorter;
  while (!text.empty()) {
    const size_t length = std::min(text.find_first_not_of("0123456789,."), text.size());
    std::string number(text.substr(0, length));
    std::erase(number, ',');
    // Short numbers and runs such as "12345.6.7" are copied unchanged, commas included. Where no
    // digit stands, one byte is copied, or the loop would not end.
    if (std::min(number.find('.'), number.size()) < shortest || !ParseDouble(number)) {
      shorter += text.substr(0, std::max<size_t>(length, 1));
      text.remove_prefix(std::max<size_t>(length, 1));
      continue;
    }
    text.remove_prefix(length);
    double value = *ParseDouble(number);
    size_t unit = text.empty() ? units.npos : units.find(text[0]);
    // A blank behind the number matches index 0, but it is ordinary text and has to stay.
    const bool hasUnit = unit != units.npos && unit > 0;
    if (hasUnit) text.remove_prefix(1);
    if (!hasUnit) unit = 0;
    // Goes on from a unit already there: "25000K" starts at 1 and becomes 25 at 2, so "25M".
    for (; value >= 1000 && unit + 1 < units.size(); unit++) value /= 1000;
    // Cut, not rounded: 1999999 becomes "1.9M".
    shorter += FormatNumber(std::floor(value * 10) / 10, "0.#");
    if (unit > 0) shorter += units[unit];
  }
  return shorter;
}

// Relies on the default floating-point rounding mode: 2.5 gives 2, 3.5 gives 4.
double RoundHalfToEven(double value) { return std::nearbyint(value); }

int32_t SaturateToInt32(double value) {
  if (std::isnan(value)) return 0;
  // Casting a double that is out of range is undefined, hence the clamp. The cast cuts toward
  // zero: -1.9 gives -1.
  return static_cast<int32_t>(std::clamp(value, -2147483648.0, 2147483647.0));
}
int64_t SaturateToInt64(double value) {
  if (std::isnan(value)) return 0;
  // No double equals 2^63 - 1; this literal is 2^63, so the bound itself must not reach the cast.
  if (value >= 9223372036854775807.0) return std::numeric_limits<int64_t>::max();
  if (value <= -9223372036854775808.0) return std::numeric_limits<int64_t>::min();
  return static_cast<int64_t>(value);
}

template <class T>
std::optional<T> ParseNumber(std::string_view text) {
  text = Trim(text);
  // std::from_chars refuses a leading plus, so it is removed here, and "+-5" has to be refused by
  // hand.
  if (text.starts_with('+')) {
    text.remove_prefix(1);
    if (text.starts_with('-')) return std::nullopt;
  }
  T value{};
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  // Overflow is an error, as 300 is for uint8_t; a rest, as in "12abc", shows in end.
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  // std::from_chars also reads "inf" and "nan".
  if constexpr (std::is_floating_point_v<T>)
    if (!std::isfinite(value)) return std::nullopt;
  return value;
}
// The template's body is visible only here, so a type used elsewhere needs its line in this list
// to link.
template std::optional<int8_t> ParseNumber(std::string_view);
template std::optional<uint8_t> ParseNumber(std::string_view);
template std::optional<int16_t> ParseNumber(std::string_view);
template std::optional<uint16_t> ParseNumber(std::string_view);
template std::optional<int32_t> ParseNumber(std::string_view);
template std::optional<uint32_t> ParseNumber(std::string_view);
template std::optional<int64_t> ParseNumber(std::string_view);
template std::optional<uint64_t> ParseNumber(std::string_view);
template std::optional<float> ParseNumber(std::string_view);
template std::optional<double> ParseNumber(std::string_view);

std::optional<int32_t> ParseInt32(std::string_view text) { return ParseNumber<int32_t>(text); }
std::optional<int64_t> ParseInt64(std::string_view text) { return ParseNumber<int64_t>(text); }
std::optional<double> ParseDouble(std::string_view text) { return ParseNumber<double>(text); }
std::optional<bool> ParseBool(std::string_view text) {
  std::string lower = ToLowerAscii(Trim(text));
  if (lower == "true") return true;
  if (lower == "false") return false;
  return std::nullopt;
}

std::string Format(std::string_view format, std::initializer_list<FormatArgument> arguments) {
  return FormatWith(format, arguments, false);
}
std::string Format(std::string_view format, std::span<const FormatArgument> arguments) {
  return FormatWith(format, arguments, false);
}
std::string FormatLeniently(std::string_view format, std::initializer_list<FormatArgument> arguments) {
  return FormatWith(format, arguments, true);
}

std::vector<std::string> Split(std::string_view text, std::string_view anyOf, bool dropEmpty) {
  std::vector<std::string> parts;
  // The <= lets an empty last part through: "a;" split at ";" gives "a" and "". An empty text
  // gives one empty part, or none with dropEmpty.
  for (size_t start = 0; start <= text.size();) {
    size_t end = std::min(text.find_first_of(anyOf, start), text.size());
    if (end > start || !dropEmpty) parts.emplace_back(text.substr(start, end - start));
    start = end + 1;
  }
  return parts;
}

std::string Join(const std::vector<std::string>& parts, std::string_view separator) {
  std::string text;
  for (const std::string& part : parts) {
    // Compares addresses, since a later part may have the same text as the first.
    if (&part != &parts.front()) text += separator;
    text += part;
  }
  return text;
}

std::string Replace(std::string_view text, std::string_view what, std::string_view with) {
  // An empty text is found everywhere without moving start, so the loop would not end.
  if (what.empty()) return std::string(text);
  std::string result;
  size_t start = 0;
  // Goes on behind each find and does not search what was put in: "aa" to "b" turns "aaa" into
  // "ba".
  for (size_t at; (at = text.find(what, start)) != std::string_view::npos; start = at + what.size())
    result.append(text, start, at - start).append(with);
  return result.append(text.substr(start));
}

// The result points into the given text and must not outlive its characters.
std::string_view Trim(std::string_view text) {
  constexpr std::string_view white = " \t\r\n\v\f";
  size_t first = text.find_first_not_of(white);
  if (first == std::string_view::npos) return {};
  return text.substr(first, text.find_last_not_of(white) - first + 1);
}

std::string ToLowerAscii(std::string_view text) {
  std::string lower(text);
  for (char& c : lower)
    if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
  return lower;
}

// The position must lie inside the text. It moves on by at least one byte, which ends the callers'
// loops.
char32_t NextCodePoint(std::string_view text, size_t& position) {
  constexpr char32_t broken = 0xFFFD;
  auto byte = [&](size_t i) { return static_cast<unsigned char>(text[i]); };
  unsigned char lead = byte(position++);
  if (lead < 0x80) return lead;
  int more = lead >= 0xC2 && lead <= 0xDF   ? 1
             : lead >= 0xE0 && lead <= 0xEF ? 2
             : lead >= 0xF0 && lead <= 0xF4 ? 3
                                            : 0;
  if (more == 0) return broken;
  // Keeps the payload bits of the lead byte: E2 82 AC starts with 2 and grows to 0x82, then
  // 0x20AC.
  char32_t codePoint = lead & (0x3F >> more);
  for (int i = 0; i < more; i++) {
    if (position >= text.size()) return broken;
    unsigned char next = byte(position);
    // The second byte also excludes overlong forms, surrogates and what lies beyond U+10FFFF.
    unsigned char least = i > 0 ? 0x80 : lead == 0xE0 ? 0xA0 : lead == 0xF0 ? 0x90 : 0x80;
    unsigned char most = i > 0 ? 0xBF : lead == 0xED ? 0x9F : lead == 0xF4 ? 0x8F : 0xBF;
    // The offending byte is not consumed; the next call reads it as a lead, so E2 41 gives U+FFFD
    // and then "A".
    if (next < least || next > most) return broken;
    codePoint = codePoint << 6 | (next & 0x3F);
    position++;
  }
  return codePoint;
}

void AppendCodePoint(std::string& text, char32_t c) {
  // Surrogates and values past the last code point have no valid UTF-8 form.
  if (c > 0x10FFFF || (c >= 0xD800 && c < 0xE000)) c = 0xFFFD;
  if (c < 0x80) {
    text += static_cast<char>(c);
  } else if (c < 0x800) {
    text += {static_cast<char>(0xC0 | c >> 6), static_cast<char>(0x80 | (c & 0x3F))};
  } else if (c < 0x10000) {
    text += {static_cast<char>(0xE0 | c >> 12), static_cast<char>(0x80 | (c >> 6 & 0x3F)),
             static_cast<char>(0x80 | (c & 0x3F))};
  } else {
    text += {static_cast<char>(0xF0 | c >> 18), static_cast<char>(0x80 | (c >> 12 & 0x3F)),
             static_cast<char>(0x80 | (c >> 6 & 0x3F)), static_cast<char>(0x80 | (c & 0x3F))};
  }
}

std::u32string ToCodePoints(std::string_view text) {
  std::u32string result;
  for (size_t i = 0; i < text.size();) result += NextCodePoint(text, i);
  return result;
}

std::u16string ToUtf16(std::string_view text) {
  std::u16string result;
  for (size_t i = 0; i < text.size();) {
    char32_t c = NextCodePoint(text, i);
    if (c < 0x10000) {
      result += static_cast<char16_t>(c);
    } else {
      // U+1F600 leaves 0xF600, whose upper and lower ten bits make D83D and DE00.
      result += static_cast<char16_t>(0xD800 + ((c - 0x10000) >> 10));
      result += static_cast<char16_t>(0xDC00 + ((c - 0x10000) & 0x3FF));
    }
  }
  return result;
}

std::string FromUtf16(std::u16string_view text) {
  std::string result;
  for (size_t i = 0; i < text.size(); i++) {
    char32_t c = text[i];
    bool pair =
        c >= 0xD800 && c < 0xDC00 && i + 1 < text.size() && text[i + 1] >= 0xDC00 && text[i + 1] < 0xE000;
    // Takes the second unit along. A surrogate without its partner goes on as it is, and
    // AppendCodePoint replaces it.
    if (pair) c = 0x10000 + ((c - 0xD800) << 10) + (text[++i] - 0xDC00);
    AppendCodePoint(result, c);
  }
  return result;
}

std::string ToValidUtf8(std::string_view text) {
  std::string result;
  for (size_t i = 0; i < text.size();) AppendCodePoint(result, NextCodePoint(text, i));
  return result;
}

int32_t Utf16Length(std::string_view text) {
  int32_t length = 0;
  for (size_t i = 0; i < text.size();) length += NextCodePoint(text, i) < 0x10000 ? 1 : 2;
  return length;
}

}  // namespace Engine
