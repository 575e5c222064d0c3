/*
 * Words the age of a scout's report in its largest whole unit: days, hours, minutes or less.
 */
#include "map/data/ReconViewModel.h"

#include "Code/Framework/texts/Localization.h"
#include "Code/Framework/texts/TimeUtils.h"

namespace HotFix_Project {

std::string ReconUtils::GetReconTimeFormat(int64_t reconTime) {
  // Times are in milliseconds and each division rounds down: 90 minutes give 1 hour, 50 hours give
  // 2 days.
  int64_t minutes = (TimeUtils::GetUtcTimeStamp() - reconTime) / 60'000, hours = minutes / 60;
  if (hours >= 24) return LocalizationManager::GetContent("spyTime5", hours / 24);
  if (hours >= 1) return LocalizationManager::GetContent("spyTime4", hours);
  if (minutes >= 1) return LocalizationManager::GetContent("spyTime3", minutes);
  return LocalizationManager::GetContent("spyTime2");
}

}  // namespace HotFix_Project
