/*
 * Turns configuration texts into numbers, vectors and colours, and tests what kinds of letters a
 * text is made of. Splitting and parsing come from Parsing.h; whether a method reads strictly or
 * leniently decides if a bad part throws or becomes zero. The tests by kind of letter decode the
 * text first and judge whole code points with the small helpers at the top. No state is kept
 * between calls.
 */
#include "Code/Framework/texts/StringUtils.h"

#include <algorithm>

namespace HotFix_Project {

using Engine::Color, Engine::Vector3, Engine::Vector4;
using ::Frame::Utils::SplitParts;

namespace {

bool IsDigit(char32_t letter) { return letter >= '0' && letter <= '9'; }
bool IsChinese(char32_t letter) { return letter >= 0x4E00 && letter <= 0x9FA5; }
bool IsLatinOrDigit(char32_t letter) {
  // Setting bit 0x20 turns 'A' to 'Z' into 'a' to 'z', so one range covers both cases.
  char32_t small = letter | 0x20;
  return IsDigit(letter) || (small >= 'a' && small <= 'z' && letter < 128);
}
bool IsWhite(char32_t letter) {
  return letter == ' ' || (letter >= '\t' && letter <= '\r') || letter == 0x85 || letter == 0xA0 ||
         letter == 0x1680 || (letter >= 0x2000 && letter <= 0x200A) || letter == 0x2028 || letter == 0x2029 ||
         letter == 0x202F || letter == 0x205F || letter == 0x3000;
}

template <class Test>
bool All(std::string_view text, Test test) {
  // An empty text must be ruled out by itself, since all_of is true for no letters at all.
  std::u32string letters = Engine::ToCodePoints(text);
  return !letters.empty() && std::all_of(letters.begin(), letters.end(), test);
}

}  // namespace

// A letter outside the basic plane takes two UTF-16 units and so gives zero, as an empty text
// does.
char16_t ConvertUtils::GetCharFromString(std::string_view text) {
  std::u16string letters = Engine::ToUtf16(text);
  return letters.size() == 1 ? letters[0] : u'\0';
}

// "CgLoginMsg42_x" loses all up to "Msg", then all from '_', which leaves "42". A name that begins
// with "Msg" keeps it and gives 0.
uint32_t StringUtils::StringToInt(std::string_view name) {
  size_t message = name.rfind("Msg");
  if (message != name.npos && message > 0) name.remove_prefix(message + 3);
  size_t line = name.find('_');
  // Without a '_', line is npos and line + 1 wraps to 0, so substr keeps the whole name.
  if (line + 1 < name.size()) name = name.substr(0, line);  // a line at the very end stays, and is no digit
  return std::all_of(name.begin(), name.end(), IsDigit) ? ConvertUtils::GetUIntFromString(name) : 0;
}

// Parts after the third are not even parsed, but one of the first three that is no number throws.
Vector3 StringUtils::StringToVector3(std::string_view text, char separator) {
  std::vector<std::string> parts = SplitParts(text, separator);
  if (parts.size() < 3) return Vector3(0);
  auto number = [&](size_t i) { return ::Frame::Utils::ParseStrictly<float>(parts[i]); };
  return {number(0), number(1), number(2)};
}

std::vector<Vector3> StringUtils::StringToVector3Array(std::string_view text) {
  std::vector<Vector3> vectors;
  for (const std::string& part : SplitParts(text, ';', true)) vectors.push_back(StringToVector3(part, ','));
  return vectors;
}

Vector4 StringUtils::StringToVector4(std::string_view text) {
  // Empty parts are kept so that the others hold their places: "1,,3,4" gives 1, 0, 3, 4.
  std::vector<float> numbers = ::Frame::Utils::SplitLeniently<float>(text, ",;|", false);
  return numbers.size() < 4 ? Vector4(0) : Vector4(numbers[0], numbers[1], numbers[2], numbers[3]);
}

Color StringUtils::StringToColor(std::string_view text) {
  std::vector<float> bytes = ::Frame::Utils::SplitLeniently<float>(text, ",", false);
  if (bytes.size() < 4) return {};
  return {bytes[0] / 255, bytes[1] / 255, bytes[2] / 255, bytes[3] / 255};
}

std::vector<int32_t> StringUtils::GetStringToList(std::string_view text) {
  std::vector<int32_t> numbers;
  for (const std::string& part : SplitParts(text, ';', true))
    numbers.push_back(::Frame::Utils::ParseStrictly<int32_t>(part));
  return numbers;
}

std::string StringUtils::GetRomanNumber(int32_t number) {
  constexpr std::pair<int32_t, const char*> numerals[] = {
      {1000, "M"}, {900, "CM"}, {500, "D"}, {400, "CD"}, {100, "C"}, {90, "XC"}, {50, "L"},
      {40, "XL"},  {10, "X"},   {9, "IX"},  {5, "V"},    {4, "IV"},  {1, "I"}};
  std::string text;
  // Greedy from the largest value down; the pairs such as CM and IV must stand in order among the
  // others. 1994 gives M, CM, XC, IV.
  for (auto [value, letters] : numerals)
    for (; number >= value; number -= value) text += letters;
  return text;
}

int32_t StringUtils::GetStrLength(std::string_view text) {
  int32_t length = 0;
  // Counted in UTF-16 units, so a letter that needs a surrogate pair takes four places.
  for (char16_t unit : Engine::ToUtf16(text)) length += unit > 127 ? 2 : 1;
  return length;
}

bool StringUtils::IsDefaultName(std::string_view name) {
  // The test of the prefix comes first because substr(4) throws on a shorter name. "Lord" alone is
  // no default name.
  return name.starts_with("Lord") && All(name.substr(4), IsDigit);
}

bool StringUtils::HaveInvalidChar(std::string_view name) {
  return name.empty() || name.find_first_of("[] \r\n<>_\\`~!@#$%^&*?'\":;/+-=") != name.npos;
}

bool StringUtils::HaveChinese(std::string_view text) {
  std::u32string letters = Engine::ToCodePoints(text);
  return std::any_of(letters.begin(), letters.end(), IsChinese);
}

bool StringUtils::OnlyHaveEnglishNumSpace(std::string_view text) {
  return All(text, [](char32_t letter) { return IsLatinOrDigit(letter) || letter == ' '; });
}

bool StringUtils::OnlyHaveUnicodeNumSpace(std::string_view text) {
  return All(text,
             [](char32_t letter) { return IsChinese(letter) || IsLatinOrDigit(letter) || IsWhite(letter); });
}

bool StringUtils::OnlyHaveUnicodeNum(std::string_view text) {
  return All(text, [](char32_t letter) { return IsChinese(letter) || IsLatinOrDigit(letter); });
}

}  // namespace HotFix_Project
