// The state of a player who owns nothing yet: every part that the game keeps on the device is there, and
// empty. What the player gets is told as changes of it.
#pragma once

#include <memory>

#include "schema/records.h"

namespace HotFix_Project {

std::shared_ptr<Game::Protocols::MPlayerData> EmptyPlayer();

// A server may leave out what the player has none of. Listeners only hear of the first one where its map is there.
void AddEmptyParts(Game::Protocols::MPlayerData& player);

}  // namespace HotFix_Project
