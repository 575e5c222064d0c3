// Who is to be seen of those that guard a land. Wild beasts are of many kinds, and each land always has the same ones:
// on the map, on its card, and in the report of the battle.
#pragma once

#include <string>

#include "engine/base/Math.h"

namespace Game::Meta {
struct MetaInitialNpc;
}

namespace HotFix_Project {

// A sprite, which is the name of its figure, too.
std::string FaceOfGuards(const Game::Meta::MetaInitialNpc& guards, Engine::Vector2Int tile);
// A number that the tile keeps: for all that should differ from land to land.
uint32_t ChanceOfTile(Engine::Vector2Int tile);

}  // namespace HotFix_Project
