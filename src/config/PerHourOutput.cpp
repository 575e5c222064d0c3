/*
 * Computes the hourly text once and keeps it, so later calls return it whatever number they pass.
 */
#include "config/PerHourOutput.h"

#include "Code/Framework/texts/Localization.h"
#include "Code/Framework/utilities/CommonUtil.h"

namespace Game::Meta {

const std::string& PerHourOutput::Text(int32_t thousandthsPerSecond) const {
  if (!text.empty()) return text;
  // An input of 1 becomes 3.6 an hour, which rounds to 4.
  float rate = static_cast<float>(thousandthsPerSecond) / 1000 * 3600;
  auto amount = static_cast<int64_t>(Engine::RoundHalfToEven(rate));
  text = HotFix_Project::LocalizationManager::GetContent(
      "public556", HotFix_Project::CommonUtil::GetResourceString(amount));
  return text;
}

}  // namespace Game::Meta
