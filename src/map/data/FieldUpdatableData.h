// A record of the map that tells its observers which of its fields have changed: each name once, in the next
// frame, however often the field changed before. All records tell together, in the order of their first
// change.
//
//   record->OnFieldChanged.Add({this, &CityRender::OnFieldChanged});
//
// A record that is given back to the pool tells no more.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/Event.h"
#include "map/draw/MapObjPool.h"

namespace HotFix_Project {

class FieldUpdatableData : public MapObjPoolClass {
 public:
  Engine::Event<std::string_view> OnFieldChanged;

  // A change that nobody watches is not kept. The names are constants.
  void ScheduleChange(std::string_view fieldName);
  // False, and nothing happens, when the value is there already.
  template <class T>
  bool SetAndAddChange(const std::type_identity_t<T>& value, T& field, std::string_view fieldName) {
    if (field == value) return false;
    field = value;
    ScheduleChange(fieldName);
    return true;
  }

 private:
  friend struct PendingChanges;
  int32_t _notifyIdx = -1;  // in the batch of this frame
};

}  // namespace HotFix_Project
