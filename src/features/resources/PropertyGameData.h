// The numbers that raise what the player can do, such as how much soldiers attack. They are read from the
// player's state as it is now; what is not there counts as 0.
#pragma once

#include <string>

#include "config/ItemTables.h"

namespace HotFix_Project {

class PropertyGameData {
 public:
  double GetSpecificPlayerData(int32_t key) const;  // by the id of its MetaProperty
  std::string PlayerHead() const;                   // the portrait
};

struct PropertyUtils {
  using ShowType = Game::Meta::MetaProperty::PropertyShowTypeEnum;
  // "5%", "-2.5", "+0"; a time in words.
  static std::string FormatPropertyValueWithOutSymbol(float value, ShowType showType);
};

// What grants a property.
enum class PropertySourceTypeEnum : int32_t {
  PROPERTY_BUILDING = 1,
  PROPERTY_HERO_EQUIP_MAIN,
  PROPERTY_HERO_EQUIP_SUB,
  PROPERTY_HERO_PROP,
  PROPERTY_HERO_SKILL_EFFECT
};

struct FloatPropertyViewModel {
  const Game::Meta::MetaProperty* Meta = nullptr;
  std::string TargetId;                              // of what it raises
  const Game::Meta::BaseMeta* SourceMeta = nullptr;  // the row that grants it
  PropertySourceTypeEnum SourceType{};
};

// A property with an amount, as lists show it.
struct PropertyViewModel {
  FloatPropertyViewModel PropertyKey;
  float Count = 0;

  std::string CountStrWithIntFormat() const;  // whole, unless it is a share
};

}  // namespace HotFix_Project
