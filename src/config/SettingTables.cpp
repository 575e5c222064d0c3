/*
 * Returns `b` of the first entry whose `a` is 6, otherwise 0.
 */
#include "config/SettingTables.h"

namespace Game::Meta {

int32_t MetaSetting::HideLandCondition6Value() const {
  for (const auto& condition : InviReachable)
    if (condition.a == 6) return condition.b;
  return 0;
}

}  // namespace Game::Meta
