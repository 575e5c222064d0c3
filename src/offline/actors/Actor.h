// What can be attacked or can die on the island: the player's soldiers, the lands, and the soldiers that
// defend them. Its power is its health, too. Actors come from the map's pool: hold them as Ref.
#pragma once

#include "engine/base/Event.h"
#include "map/draw/MapObjPool.h"

namespace HotFix_Project::VQD {

class Actor : public MapObjPoolClass {
 public:
  int32_t uid = 0;

  static Engine::Event<Actor*>& actorDead();  // of all of them

  int64_t CurPower() const { return powerTest; }
  int64_t Power() const { return _power; }  // when nothing has hurt it
  bool IsDead() const { return powerTest <= 0; }

  // It may be back in the pool when this returns.
  virtual void TakeDamage(int64_t damage);
  virtual void OnDead() { actorDead()(this); }
  virtual void Dispose() {}

 protected:
  void _curPower(int64_t power) { powerTest = power; }

  int64_t _power = 0;

 private:
  int64_t powerTest = 0;
};

}  // namespace HotFix_Project::VQD
