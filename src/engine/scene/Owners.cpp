/*
 * Gathers the object, all that is below it and their components into one set, so that timers,
 * tweens and routines are swept once each.
 */
#include "engine/scene/Owners.h"

#include "engine/scene/Object.h"

namespace Engine {

void EndTimedWork(const Object& object) {
  Owners owners;
  auto collect = [&](auto& self, const Object& place) -> void {
    owners.insert(&place);
    owners.insert(place.Components().begin(), place.Components().end());
    for (const Object* child : place.Children()) self(self, *child);
  };
  collect(collect, object);
  CancelTimers(owners);
  KillTweens(owners);
  StopRoutines(owners);
}

}  // namespace Engine
