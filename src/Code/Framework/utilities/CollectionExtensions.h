// Values of any kind from maps, read as the kind that is wanted: numbers of every kind, texts that are
// numbers, switches. What cannot be read so throws std::runtime_error; a missing key gives the default.
#pragma once

#include <any>
#include <string>

#include "Code/Framework/log/Debug.h"
#include "engine/base/OrderedMap.h"

namespace HotFix_Project {

using AnyMap = Engine::OrderedMap<std::string, std::any>;

float ToFloat(const std::any& value);
int32_t ToInt(const std::any& value);
bool ToBool(const std::any& value);
std::string ToString(const std::any& value);

struct CollectionExtensions {
  static float GetFloatValue(const AnyMap& map, const std::string& key, float defaultValue) {
    const std::any* value = map.Find(key);
    return value ? ToFloat(*value) : defaultValue;
  }
  static int32_t GetIntValue(const AnyMap& map, const std::string& key, int32_t defaultValue) {
    const std::any* value = map.Find(key);
    return value ? ToInt(*value) : defaultValue;
  }
  static bool GetBoolValue(const AnyMap& map, const std::string& key, bool defaultValue) {
    const std::any* value = map.Find(key);
    return value ? ToBool(*value) : defaultValue;
  }
  static std::string GetStringValue(const AnyMap& map, const std::string& key, std::string defaultValue) {
    const std::any* value = map.Find(key);
    return value ? ToString(*value) : defaultValue;
  }
  static std::any GetObjectValue(const AnyMap& map, const std::string& key, std::any defaultValue) {
    const std::any* value = map.Find(key);
    return value ? *value : defaultValue;
  }
  // None, and an error line, when the key is missing.
  template <class Key, class Value>
  static const Value* TryGetValueWithLog(const Engine::OrderedMap<Key, Value>& map, const Key& key,
                                         std::string_view dicName) {
    const Value* value = map.Find(key);
    if (!value) Engine::LogError(Engine::Format("Dictionary {0} don't have key: {1}", {dicName, key}));
    return value;
  }
};

}  // namespace HotFix_Project
