// What texts are: numbers, vectors, colours, names that players may choose. ConvertUtils reads leniently:
// what is no value of its kind gives zero.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "Code/Framework/texts/Parsing.h"

namespace HotFix_Project {

struct ConvertUtils {
  static uint8_t GetByteFromString(std::string_view text) { return Read<uint8_t>(text); }
  static int8_t GetSbyteFromString(std::string_view text) { return Read<int8_t>(text); }
  static int16_t GetShortFromString(std::string_view text) { return Read<int16_t>(text); }
  static uint16_t GetUInt16FromString(std::string_view text) { return Read<uint16_t>(text); }
  static int32_t GetIntFromString(std::string_view text) { return Read<int32_t>(text); }
  static uint32_t GetUIntFromString(std::string_view text) { return Read<uint32_t>(text); }
  static uint32_t GetUInt32FromString(std::string_view text) { return Read<uint32_t>(text); }
  static int64_t GetLongFromString(std::string_view text) { return Read<int64_t>(text); }
  static uint64_t GetUInt64FromString(std::string_view text) { return Read<uint64_t>(text); }
  // These may be written with commas between the thousands.
  static float GetFloatFromString(std::string_view text) {
    return Read<float>(Engine::Replace(text, ",", ""));
  }
  static double GetDoubleFromString(std::string_view text) {
    return Read<double>(Engine::Replace(text, ",", ""));
  }
  static bool GetBoolFromString(std::string_view text) { return Engine::ParseBool(text).value_or(false); }
  static char16_t GetCharFromString(std::string_view text);  // of exactly one

 private:
  template <class T>
  static T Read(std::string_view text) {
    return ::Frame::Utils::ParseOr<T>(text);
  }
};

struct StringUtils {
  static uint32_t StringToInt(std::string_view name);                             // 42 of "CgLoginMsg42_x"
  static Engine::Vector3 StringToVector3(std::string_view text, char separator);  // of its first three parts
  static std::vector<Engine::Vector3> StringToVector3Array(std::string_view text);  // "1,2,3;4,5,6"
  static Engine::Vector4 StringToVector4(std::string_view text);                    // between ',', ';' or '|'
  static Engine::Color StringToColor(std::string_view text);  // "255,0,0,255"; else white
  static std::vector<int32_t> StringToIntArr(std::string_view text, std::string_view separators) {
    return ::Frame::Utils::SplitLeniently<int32_t>(text, separators, true);
  }
  static std::vector<float> StringToFloatArr(std::string_view text, std::string_view separators) {
    return ::Frame::Utils::SplitLeniently<float>(text, separators, true);
  }
  static std::vector<int32_t> GetStringToList(std::string_view text);  // "1;2;3", strict
  static std::vector<std::string> SplitString(std::string_view text, char separator) {
    return ::Frame::Utils::SplitParts(text, separator);
  }
  static Engine::OrderedMap<int32_t, int32_t> ParseToDictionary(std::string_view text, char betweenPairs,
                                                                char insidePair) {
    return ::Frame::Utils::ParsePairs<int32_t, int32_t>(text, betweenPairs, insidePair);
  }
  static std::string GetRomanNumber(int32_t number);  // empty below 1

  static int32_t GetStrLength(std::string_view text);  // Chinese letters take two places, Latin ones take one
  static bool IsDefaultName(std::string_view name);    // "Lord123", as the server gives it
  static bool HaveInvalidChar(std::string_view name);  // or is empty
  static bool HaveChinese(std::string_view text);
  static bool OnlyHaveEnglishNumSpace(std::string_view text);
  static bool OnlyHaveUnicodeNumSpace(std::string_view text);  // Chinese, Latin, digits and white space
  static bool OnlyHaveUnicodeNum(std::string_view text);       // without the white space
  static bool TailIsHaveSpace(std::string_view text) { return text.ends_with(' '); }
  static bool IsWebHead(std::string_view text) { return text.starts_with("head-"); }
  static bool IsUrl(std::string_view text) { return text.starts_with("http:") || text.starts_with("HTTP:"); }
};

// The same tests, as input fields name them.
struct ValidationUtil : StringUtils {
  static bool IsOriginalName(std::string_view text) { return IsDefaultName(text); }
  static bool HaveSpaceInTail(std::string_view text) { return TailIsHaveSpace(text); }
  static int32_t GetLanguageLength(std::string_view text) { return GetStrLength(text); }
};

}  // namespace HotFix_Project
