/*
 * Keeps the made globals as a linked list, newest first, and destroys them from its head.
 */
#include "engine/base/Global.h"

namespace Engine {

namespace {
constinit GlobalSlot* lastMade = nullptr;
}

void GlobalSlot::Link() {
  madeBefore = lastMade;
  lastMade = this;
}

void ResetGlobals() {
  while (lastMade) {
    GlobalSlot* slot = lastMade;
    // Unlinked before Destroy, which may delete the slot or cause another global to be made; the
    // loop then takes that one too.
    lastMade = slot->madeBefore;
    slot->Destroy();
  }
}

}  // namespace Engine
