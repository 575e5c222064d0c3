// Settings and lists that the game keeps as an asset: a class of its own, filled from a .json file whose
// "type" names it.
//
//   class BloomConfig : public DataAsset {
//    public:
//     float strength = 1;
//     void Read(const Json& data) override { strength = data["strength"].AsDouble(); }
//   };
//   RegisterDataAsset<BloomConfig>("BloomConfig");
#pragma once

#include "engine/assets/Asset.h"
#include "engine/base/Json.h"

namespace Engine {

class DataAsset : public Asset {
 public:
  // Throws std::runtime_error for what is wrong in it.
  virtual void Read(const Json& data) = 0;
};

void RegisterDataType(std::string_view type, DataAsset* (*make)());
template <class T>
void RegisterDataAsset(std::string_view type) {
  RegisterDataType(type, []() -> DataAsset* { return new T; });
}

}  // namespace Engine
