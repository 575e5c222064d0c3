// A newer server names heroes, officials and things that this client's tables don't have. The player's state
// goes without them, so that no screen meets one. Soldiers are still counted.
#pragma once

namespace Game::Protocols {
struct MPlayerData;
}

namespace HotFix_Project {

void LeaveOutUnknownRows(Game::Protocols::MPlayerData& data);  // a whole state, or changes of it

}  // namespace HotFix_Project
