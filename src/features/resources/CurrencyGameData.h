// The player's gold and other currencies, as his state has them at the moment.
#pragma once

#include <cstdint>

#include "config/RewardKinds.h"
#include "engine/base/OrderedMap.h"

namespace HotFix_Project {

class CurrencyGameData {
 public:
  using Amounts = Engine::OrderedMap<int32_t, int64_t>;

  // The state's own map, by currency. None before there is a state.
  Amounts* GetCurrencyDic() const;
  int64_t GetCurrencyCount(GameCurrencyEnum type) const;  // 0 of what he never had
  void Dispose() {}                                       // it holds nothing of its own
};

}  // namespace HotFix_Project
