/*
 * Holds the one Lighting that callers of SceneLighting share and may change.
 */
#include "engine/draw/Lighting.h"

#include "engine/base/Global.h"

namespace Engine {

namespace {
constinit Global<Lighting> lighting;
}

Lighting& SceneLighting() { return *lighting; }

}  // namespace Engine
