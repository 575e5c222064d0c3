// What a march costs whoever attacks an owner's city, or his lands. A price is good for a minute.
#pragma once

#include <map>
#include <optional>

#include "Code/Framework/core/GameConfig.h"

namespace HotFix_Project {

class AttackEnemyStaminaCache {
 public:
  static constexpr int64_t TIME_INTERVAL = 60000;  // milliseconds

  std::optional<int32_t> TryGetStamina(int64_t ownerId) const {
    auto found = costs.find(ownerId);
    if (found == costs.end() || TheGameConfig().ServerTime() - found->second.savedAt > TIME_INTERVAL)
      return {};
    return found->second.stamina;
  }
  void SaveStamina(int64_t ownerId, int32_t stamina) {
    costs[ownerId] = {stamina, TheGameConfig().ServerTime()};
  }

 private:
  struct Cost {
    int32_t stamina = 0;
    int64_t savedAt = 0;
  };
  std::map<int64_t, Cost> costs;
};

}  // namespace HotFix_Project
