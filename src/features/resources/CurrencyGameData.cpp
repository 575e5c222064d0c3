/*
 * Looks up the player's currencies in the current state, each call anew, and keeps no copy.
 */
#include "features/resources/CurrencyGameData.h"

#include "model/PlayerGameInfo.h"
#include "schema/records.h"

namespace HotFix_Project {

CurrencyGameData::Amounts* CurrencyGameData::GetCurrencyDic() const {
  const auto& player = PlayerGameInfo::Instance().PlayerData();
  // Each level of the state may still be missing, so they are tested from the outside in.
  if (!player || !player->currencyModule || !player->currencyModule->currencyMap) return nullptr;
  return &player->currencyModule->currencyMap->datas;
}

int64_t CurrencyGameData::GetCurrencyCount(GameCurrencyEnum type) const {
  const Amounts* amounts = GetCurrencyDic();
  // A missing map and a missing entry both end as 0.
  const int64_t* amount = amounts ? amounts->Find(static_cast<int32_t>(type)) : nullptr;
  return amount ? *amount : 0;
}

}  // namespace HotFix_Project
