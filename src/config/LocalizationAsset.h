// Texts as an asset: by key, in the order in which they were added.
#pragma once

#include <string>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/base/OrderedMap.h"

namespace QVW::Localization {

// A dictionary that files can hold: as its keys and its values, side by side.
template <class Key, class Value>
class SerializableDictionary : public Engine::OrderedMap<Key, Value> {
 public:
  std::vector<Key> keys;
  std::vector<Value> values;

  void OnBeforeSerialize() {
    keys.clear();
    values.clear();
    for (const auto& [key, value] : *this) {
      keys.push_back(key);
      values.push_back(value);
    }
  }
  // A key without a value is left out; one that comes twice throws.
  void OnAfterDeserialize() {
    this->Clear();
    for (size_t i = 0; i < std::min(keys.size(), values.size()); i++) this->Add(keys[i], values[i]);
  }
};

class LocalizationAsset : public Engine::Asset {
 public:
  using LocalizationDictionary = SerializableDictionary<std::string, std::string>;
  LocalizationDictionary LocalizationDic;
};

}  // namespace QVW::Localization
