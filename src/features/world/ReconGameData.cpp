/*
 * Keeps one lasting ReconViewModel for an id and refills it from the player's recon history
 * whenever it is asked for, so that a screen holding the pointer sees the newer values.
 */
#include "features/world/ReconGameData.h"

#include "model/PlayerGameInfo.h"
#include "schema/records.h"

namespace HotFix_Project {

ReconViewModelPtr ReconGameData::GetReconDataById(const std::string& id) {
  const auto& player = PlayerGameInfo::Instance().PlayerData();
  bool hasHistory = player && player->reconModule && player->reconModule->history;
  const auto* record = hasHistory ? player->reconModule->history->datas.Find(id) : nullptr;
  if (!record || !*record) {
    // Only the store lets go of it; who still holds the pointer keeps the last values.
    reconDataDic.erase(id);
    return nullptr;
  }
  ReconViewModelPtr& found = reconDataDic[id];
  if (!found) found = std::make_shared<ReconViewModel>();
  found->UpdateFrom(**record);
  return found;
}

}  // namespace HotFix_Project
