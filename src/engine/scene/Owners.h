// Timers, tweens and routines belong to an owner and end with it; here they end earlier, for many owners at
// once.
#pragma once

#include <unordered_set>

#include "engine/base/Ref.h"

namespace Engine {

class Object;

using Owners = std::unordered_set<const Referable*>;

void CancelTimers(const Owners& owners);
void KillTweens(const Owners& owners, bool complete = false);
void StopRoutines(const Owners& owners);

// Of the object, of all below it and of their components: what a pool does with an object it takes back.
void EndTimedWork(const Object& object);

}  // namespace Engine
