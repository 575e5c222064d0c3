/*
 * Holds the one shared counter that Get hands out, and picks a random coin from its list, or null
 * when that list is empty.
 */
#include "features/main/MoneyCounter.h"

#include "engine/base/Global.h"
#include "engine/base/Random.h"
#include "engine/scene/Object.h"

namespace HotFix_Project {

namespace {
constinit Engine::Global<MoneyCounter> counter;
}

MoneyCounter& MoneyCounter::Get() { return *counter; }

Engine::Object* MoneyCounter::moneyEffectTemplate() const {
  if (moneyEffects.empty()) return nullptr;
  return moneyEffects[Engine::Chance().Index(static_cast<int32_t>(moneyEffects.size()))];
}

}  // namespace HotFix_Project
