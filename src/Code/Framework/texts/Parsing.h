// Numbers, lists and pairs from configuration texts. Strict reading throws std::runtime_error for what is no
// number; lenient reading takes another value instead. An empty text has no parts.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "Code/Framework/core/Names.h"
#include "engine/base/Math.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Text.h"

namespace Frame::Utils {

constexpr char commaSeparator = ',';
constexpr char lineSeparator = '|';
constexpr char colonSeparator = ':';

template <class T>
T ParseOr(std::string_view text, std::type_identity_t<T> otherwise = T()) {
  return Engine::ParseNumber<T>(text).value_or(otherwise);
}

[[noreturn]] void ThrowNoNumber(std::string_view text);

// A number, or the text itself.
template <class T>
T ParseStrictly(std::string_view text) {
  if constexpr (std::is_same_v<T, std::string>) {
    return std::string(text);
  } else {
    std::optional<T> value = Engine::ParseNumber<T>(text);
    if (!value) ThrowNoNumber(text);
    return *value;
  }
}

// At any of the separators.
inline std::vector<std::string> SplitParts(std::string_view text, std::string_view separators,
                                           bool dropEmpty = false) {
  return text.empty() ? std::vector<std::string>() : Engine::Split(text, separators, dropEmpty);
}
inline std::vector<std::string> SplitParts(std::string_view text, char separator, bool dropEmpty = false) {
  return SplitParts(text, std::string_view(&separator, 1), dropEmpty);
}

template <class T>
std::vector<T> SplitStrictly(std::string_view text, char separator) {
  std::vector<T> values;
  for (const std::string& part : SplitParts(text, separator)) values.push_back(ParseStrictly<T>(part));
  return values;
}
template <class T>
std::vector<T> SplitLeniently(std::string_view text, std::string_view separators, bool dropEmpty) {
  std::vector<T> values;
  for (const std::string& part : SplitParts(text, separators, dropEmpty)) values.push_back(ParseOr<T>(part));
  return values;
}

// Zero unless the text has exactly as many parts as the vector.
template <class Vector>
Vector SplitToVector(std::string_view text, char separator) {
  Vector vector(0);
  std::vector<std::string> parts = SplitParts(text, separator);
  if (parts.size() != static_cast<size_t>(Vector::length())) return vector;
  for (int i = 0; i < Vector::length(); i++) vector[i] = ParseStrictly<float>(parts[static_cast<size_t>(i)]);
  return vector;
}

// "1:10,2:20" by ',' and ':'. What is no pair is left out; a key that comes twice throws.
template <class Key, class Value>
Engine::OrderedMap<Key, Value> ParsePairs(std::string_view text, char betweenPairs, char insidePair) {
  Engine::OrderedMap<Key, Value> pairs;
  for (const std::string& pair : SplitParts(Engine::Trim(text), betweenPairs)) {
    std::vector<std::string> parts = SplitParts(pair, insidePair);
    if (parts.size() >= 2) pairs.Add(ParseStrictly<Key>(parts[0]), ParseStrictly<Value>(parts[1]));
  }
  return pairs;
}

}  // namespace Frame::Utils
