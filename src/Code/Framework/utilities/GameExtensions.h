// Short ways of reading configuration texts and of handling map positions. Strict and lenient: see Parsing.h.
#pragma once

#include <span>

#include "Code/Framework/texts/Parsing.h"

namespace Frame::Utils {

struct GameExtensions {
  static constexpr char commaSeparator = Utils::commaSeparator;
  static constexpr char lineSeparator = Utils::lineSeparator;
  static constexpr char colonSeparator = Utils::colonSeparator;

  // 0 for what is no number
  static int32_t ToInt(std::string_view text) { return ParseOr<int32_t>(text); }
  static int64_t ToLong(std::string_view text) { return ParseOr<int64_t>(text); }
  static float ToFloat(std::string_view text) { return ParseOr<float>(text); }

  // Without empty parts, lenient
  static std::vector<int32_t> ToIntList(std::string_view text, char separator) {
    return SplitLeniently<int32_t>(text, {&separator, 1}, true);
  }
  static std::vector<float> ToFloatList(std::string_view text, char separator) {
    return SplitLeniently<float>(text, {&separator, 1}, true);
  }
  static std::vector<std::string> ToStrList(std::string_view text, char separator) {
    return SplitParts(text, separator, true);
  }

  // With empty parts
  static std::vector<std::string> ToStrArr(std::string_view text, char separator) {
    return SplitParts(text, separator);
  }
  static std::vector<int32_t> ToIntArr(std::string_view text, char separator) {  // lenient
    return SplitLeniently<int32_t>(text, {&separator, 1}, false);
  }
  static std::vector<uint8_t> ToByteArr(std::string_view text, char separator) {
    return SplitStrictly<uint8_t>(text, separator);
  }
  static std::vector<float> ToFloatArr(std::string_view text, char separator) {
    return SplitStrictly<float>(text, separator);
  }
  static std::vector<int64_t> ToLongArr(std::string_view text, char separator) {
    return SplitStrictly<int64_t>(text, separator);
  }
  static Engine::Vector3 ToVector3(std::string_view text, char separator) {
    return SplitToVector<Engine::Vector3>(text, separator);
  }
  static Engine::Vector2 ToVector2(std::string_view text, char separator) {
    return SplitToVector<Engine::Vector2>(text, separator);
  }

  static std::string ToStringVal(Engine::Vector3 value);     // "x=1,y=2,z=3"
  static std::string ToStringVal(Engine::Vector2Int value);  // "x=1,y=2"

  // The nearest point, the first of equals; the target itself when there are none.
  static Engine::Vector2 GetMinDistancePos(std::span<const Engine::Vector2> positions,
                                           Engine::Vector2 target);
  static Engine::Vector2Int Random(std::span<const Engine::Vector2Int> positions);  // of one at least
};

}  // namespace Frame::Utils

namespace HotFix_Project {
using ::Frame::Utils::GameExtensions;
}
