/*
 * Chooses the look of a tile's guards from a hash of its coordinates, so nothing has to be stored
 * for a tile to keep its look.
 */
#include "map/data/GuardsFace.h"

#include "config/MapTables.h"

namespace HotFix_Project {

uint32_t ChanceOfTile(Engine::Vector2Int tile) {
  uint32_t mixed = static_cast<uint32_t>(tile.x) * 0x9E3779B1u ^ static_cast<uint32_t>(tile.y) * 0x85EBCA77u;
  mixed = (mixed ^ mixed >> 15) * 0x2C1B3C6Du;
  return mixed ^ mixed >> 13;
}

std::string FaceOfGuards(const Game::Meta::MetaInitialNpc& guards, Engine::Vector2Int tile) {
  using Game::Meta::MetaGuardsFace;
  // Guards without a row or looks show their own icon.
  const MetaGuardsFace* faces = MetaGuardsFace::Count() > 0 ? MetaGuardsFace::Get(guards.id) : nullptr;
  return faces && !faces->looks.empty() ? faces->looks.at(ChanceOfTile(tile) % faces->looks.size())
                                        : guards.icon;
}

}  // namespace HotFix_Project
