/*
 * Gathers the changed fields of records in one shared batch and tells the observers from a timer
 * without delay. A record's first change gives it a place in the batch, kept in _notifyIdx, and
 * later changes only add names there.
 */
#include "map/data/FieldUpdatableData.h"

#include <algorithm>
#include <vector>

#include "engine/base/Global.h"
#include "engine/scene/Timer.h"
#include "engine/scene/World.h"

namespace HotFix_Project {

struct PendingChanges {
  struct Change {
    Engine::Ref<FieldUpdatableData> record;
    std::vector<std::string_view> fieldNames;
  };
  std::vector<Change> batch;
  Engine::TimerHandle cachedHandle;

  void Add(FieldUpdatableData& record, std::string_view fieldName) {
    if (record._notifyIdx < 0) {
      record._notifyIdx = static_cast<int32_t>(batch.size());
      batch.push_back({&record, {fieldName}});
    } else {
      auto& names = batch[record._notifyIdx].fieldNames;
      if (std::find(names.begin(), names.end(), fieldName) == names.end()) names.push_back(fieldName);
    }
    // A scene switch cancels all timers, this one too.
    if (!cachedHandle.IsPending())
      cachedHandle = Engine::CallAfter(nullptr, 0, {this, &PendingChanges::Notify});
  }

  // What an observer changes is told in the next round.
  void Notify() {
    auto changes = std::move(batch);
    batch.clear();
    // Every place is given up before the first observer runs. An index into the old batch would
    // otherwise be used on the new one when an observer changes a record again.
    for (const Change& change : changes)
      if (change.record) change.record->_notifyIdx = -1;
    for (const Change& change : changes)
      for (std::string_view fieldName : change.fieldNames)
        Engine::Guarded("An observer of a map record", [&] {
          // Tested again for each name, as an observer called earlier may have let the record go.
          if (change.record) change.record->OnFieldChanged(fieldName);
        });
  }
};

namespace {
constinit Engine::Global<PendingChanges> pendingChanges;
}  // namespace

void FieldUpdatableData::ScheduleChange(std::string_view fieldName) {
  if (!OnFieldChanged.Empty()) pendingChanges->Add(*this, fieldName);
}

}  // namespace HotFix_Project
