// A value of the player's state by the way that leads to it, its default where nothing is there yet:
//   StateValue(&MPlayerData::playerInfo, &MPlayerInfoData::name)
#pragma once
#include <memory>
#include <optional>
#include "model/PlayerGameInfo.h"
#include "schema/records.h"

namespace HotFix_Project {

template <class Record, class Value, class... Way>
auto ValueIn(const Record* record, Value Record::* field, Way... way) {
  if constexpr (sizeof...(Way) > 0) {
    return ValueIn(record ? (record->*field).get() : nullptr, way...);
  } else if constexpr (requires { (record->*field).has_value(); }) {
    using Plain = typename Value::value_type;
    return record ? (record->*field).value_or(Plain()) : Plain();
  } else {
    return record ? record->*field : Value();
  }
}
template <class... Way>
auto StateValue(Way... way) {
  return ValueIn(std::as_const(PlayerGameInfo::Instance().PlayerData()).get(), way...);
}

}  // namespace HotFix_Project
