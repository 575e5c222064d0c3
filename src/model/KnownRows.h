// A newer server names heroes, officials and things that this client's tables don't have. The player's state
// goes without them, so that no screen meets one. Soldiers are still counted.
#pragma once

namespace Game::Protocols {
struct MPlayerData;
}

namespace HotFix_Project {

// From a whole state, or from changes of the one that is held.
void LeaveOutUnknownRows(Game::Protocols::MPlayerData& data, const Game::Protocols::MPlayerData* held);

}  // namespace HotFix_Project
