// The game's constants, conditions and switches.
#pragma once

#include "config/Table.h"
#include "schema/tables/settings.h"

namespace Game::Meta {

struct MetaSetting : SingleRowTable<MetaSetting, Columns::MetaSetting> {
  // Up to how many points of honour attackable land is lit; 0 when nothing says it.
  int32_t HideLandCondition6Value() const;
};

struct MetaCondition : KeyedTable<MetaCondition, Columns::MetaCondition> {};
struct MetaSwitch : KeyedTable<MetaSwitch, Columns::MetaSwitch> {};

}  // namespace Game::Meta
