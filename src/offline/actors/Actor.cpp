/*
 * Damage comes off an actor's power, and when none is left its death is announced to the listeners
 * that all actors share.
 */
#include "offline/actors/Actor.h"

#include "engine/base/Global.h"

namespace HotFix_Project::VQD {

namespace {
constinit Engine::Global<Engine::Event<Actor*>> dead;
}

Engine::Event<Actor*>& Actor::actorDead() { return *dead; }

void Actor::TakeDamage(int64_t damage) {
  powerTest -= damage;
  if (powerTest > 0) return;
  // With 5 left, a blow of 8 gives -3; listeners find 0.
  powerTest = 0;
  OnDead();
}

}  // namespace HotFix_Project::VQD
