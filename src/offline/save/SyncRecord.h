// The save as the gateway keeps it: the same things under other names, lists in place of tables.
#pragma once

#include <stdexcept>
#include <string>

#include "schema/save.h"

namespace HotFix_Project::VQD {

// As the JSON of a cspb::SyncData. The counters of `check` go along when they are asked for.
std::string ToSyncRecord(const PlayerCacheData& save, bool isCheck);

// Somebody has played there with a version of the game that knows more.
struct NewerRecord : std::runtime_error {
  using runtime_error::runtime_error;
};

// The gateway's copy, with what only the device knows taken from there. Throws std::runtime_error when the
// text is no whole record, or one that nobody can have played to.
PlayerCacheData FromSyncRecord(const std::string& text, const PlayerCacheData& device);

// Numbers by which a copy is known again, whatever order, clock and amounts a gateway gives it. Players' devices keep
// them, so the same copy has the same ones in every version of the game.
struct CopyMarks {
  std::string sign;   // nobody else has the same: it goes on with what the points gather each second
  std::string deeds;  // the same until the player does something; with the amounts
  std::string old;    // that earlier versions of the game have left on the device
};
CopyMarks MarksOf(const PlayerCacheData& save);

}  // namespace HotFix_Project::VQD
