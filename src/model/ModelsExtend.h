// Takes a diff of the player's state into the state, record by record. In a diff only what changed is
// present; what is present counts as a change, whatever the state held before.
#pragma once

#include "model/DiffEvents.h"

namespace Game::Protocols::ModelsExtend {

// Entries of maps may arrive without their record, which then is one without any field. The state has no
// empty references: whatever it takes over whole goes through this first.
void CompleteMaps(void* record, const Schema::Description& description);

// The state has been told whole: entries of its maps that it no longer names are gone.
void NameRemoved(void* whole, const void* state, const Schema::Description& record);

// Both are records of this description. The state takes over parts of the diff, which is not to be used
// again.
DiffEvents SyncDiff(void* originData, void* diffData, const Schema::Description& record);

template <Schema::Described T>
DiffEvents SyncDiff(T& originData, T& diffData) {
  return SyncDiff(&originData, &diffData, T::schema);
}

}  // namespace Game::Protocols::ModelsExtend
