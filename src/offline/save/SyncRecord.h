// The save as the gateway keeps it: the same things under other names, lists in place of tables.
#pragma once

#include <string>

#include "schema/save.h"

namespace HotFix_Project::VQD {

// As the JSON of a cspb::SyncData. The counters of `check` go along when they are asked for.
std::string ToSyncRecord(const PlayerCacheData& save, bool isCheck);

// Takes over what the gateway holds to be true. Energy and the time of leaving are the device's own, unless
// the save was read from there. Throws std::runtime_error, and changes nothing, when the text is no record.
void TakeSyncRecord(PlayerCacheData& save, const std::string& text, bool isRead);

}  // namespace HotFix_Project::VQD
