#include "schema/messages.h"
#include "tools/standins/World.h"

namespace StandIns {

using namespace Game::Protocols;

bool Fight(World& world, const MArmyData& army, int32_t x, int32_t y) {
  world.Push(GcBattleStroke{.armyId = army.id.value_or(""), .win = true, .x = x, .y = y});
  return true;
}

}  // namespace StandIns
