// How a wilful server tells of its world: all rows of a list where one has changed, rows that the client's
// tables don't have, lands before their cities and ways before their armies, and nothing where a number is zero.
#pragma once

#include "tools/standins/World.h"

namespace StandIns {

// Rows of a newer game: a hero, soldiers, things, letters, what lies on the map.
void AddRowsOfANewerGame(World& world);
void TellOfCitiesLast(World& world);
// The changed maps with all that the player's state has in them.
void TellWholeMaps(World::PlayerData& changes, const World::PlayerData& state);
// For records that are told whole. In changes a zero has to be told.
IMessage WithoutZeros(const IMessage& message);

}  // namespace StandIns
