/*
 * Passes the save's questions and orders on to the controllers of the running island; where a
 * controller is not there, gold in flight counts as 0 and the orders do nothing, so callers need
 * not check first.
 */
#include "offline/save/SavedIsland.h"

#include "offline/island/MapDropController.h"
#include "offline/island/MapResPointController.h"
#include "offline/island/SMapManager.h"

namespace HotFix_Project::VQD {

bool SavedIsland::IsThere() { return SMapManager::Instance().isInited; }

int64_t SavedIsland::GoldInFlight() {
  const auto& drops = SMapManager::Instance().dropCtrl;
  // Without drops on the map nothing is in flight, and the sum stays right.
  return drops ? drops->GoldInFlight() : 0;
}

void SavedIsland::Gather(int64_t seconds) {
  if (const auto& points = SMapManager::Instance().resPointCtrl) points->Gather(seconds);
}

void SavedIsland::SaveAllResPointTime() {
  if (const auto& points = SMapManager::Instance().resPointCtrl) points->SaveAllResPointTime();
}

}  // namespace HotFix_Project::VQD
