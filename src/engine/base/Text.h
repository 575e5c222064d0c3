// Texts and numbers. Texts are UTF-8; what counts UTF-16 units says so. Numbers become text, and back, only
// here: the machine's locale plays no part, and digits are rounded as decimal digits, halves away from zero.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

std::string ToText(int64_t value);
std::string ToText(uint64_t value);
inline std::string ToText(int32_t value) { return ToText(static_cast<int64_t>(value)); }
inline std::string ToText(uint32_t value) { return ToText(static_cast<uint64_t>(value)); }
std::string ToText(double value);  // at most 15 significant digits, no more than needed: "0.07", "1E+20"
std::string ToText(float value);   // at most 7
std::string ToText(bool value);    // "True", "False"
// As many digits as reading the same number back takes, for what is stored.
std::string ToExactText(double value);
std::string ToExactText(float value);

// A number by a pattern of '0', '#', '.', ',', '%', with sections for positive;negative;zero:
// ("0.0", 1250 / 1000.0) is "1.3", ("0,0", 12345) is "12,345", ("0.##%;-0.##%;+0%", 0.256) is "25.6%".
std::string FormatNumber(double value, std::string_view pattern);
std::string FormatNumber(float value, std::string_view pattern);
std::string FormatNumber(int64_t value, std::string_view pattern);
std::string FixedDecimals(double value, int decimals);
// Long numbers in a text in their short form: "2147483647/2,000,000,000" is "2.1B/2B", "2305843.9B" is
// "2305.8T".
std::string ShortenNumbers(std::string_view text);

double RoundHalfToEven(double value);
// Into the range of the kind asked for; no number is 0.
int32_t SaturateToInt32(double value);
int64_t SaturateToInt64(double value);

// The whole text is the number, but for white space around it; anything else is none.
// Any number but bool, from int8_t and uint8_t on, within the range of its kind.
template <class T>
std::optional<T> ParseNumber(std::string_view text);
std::optional<int32_t> ParseInt32(std::string_view text);
std::optional<int64_t> ParseInt64(std::string_view text);
std::optional<double> ParseDouble(std::string_view text);
std::optional<bool> ParseBool(std::string_view text);  // "True", "true", ...

// What a "{0}" of a format may stand for.
struct FormatArgument {
  FormatArgument(std::string_view text) : text(text) {}
  FormatArgument(const std::string& text) : text(text) {}
  FormatArgument(const char* text) : text(text ? text : "") {}
  FormatArgument(bool value) : text(ToText(value)) {}
  FormatArgument(float value) : text(ToText(value)), number(value) {}
  FormatArgument(double value) : text(ToText(value)), number(value) {}
  template <class T>
  requires std::is_integral_v<T>
  FormatArgument(T value)
      : text(ToText(static_cast<std::conditional_t<std::is_signed_v<T>, int64_t, uint64_t>>(value))),
        number(static_cast<double>(value)) {}

  std::string text;
  std::optional<double> number;
};

// "{0} of {1:0.0}", "{{" and "}}" for braces. An unknown index or a lone brace throws std::runtime_error.
std::string Format(std::string_view format, std::initializer_list<FormatArgument> arguments);
std::string Format(std::string_view format, std::span<const FormatArgument> arguments);
// The same for texts from outside: what it cannot fill it leaves as it stands.
std::string FormatLeniently(std::string_view format, std::initializer_list<FormatArgument> arguments);

std::vector<std::string> Split(std::string_view text, std::string_view anyOf, bool dropEmpty = false);
std::string Join(const std::vector<std::string>& parts, std::string_view separator);
std::string Replace(std::string_view text, std::string_view what, std::string_view with);
std::string_view Trim(std::string_view text);
std::string ToLowerAscii(std::string_view text);

// Bytes that are no UTF-8 read as U+FFFD, one for each broken sequence.
char32_t NextCodePoint(std::string_view text, size_t& position);
void AppendCodePoint(std::string& text, char32_t codePoint);
std::u32string ToCodePoints(std::string_view text);
std::u16string ToUtf16(std::string_view text);
std::string FromUtf16(std::u16string_view text);
std::string ToValidUtf8(std::string_view text);
int32_t Utf16Length(std::string_view text);

}  // namespace Engine
