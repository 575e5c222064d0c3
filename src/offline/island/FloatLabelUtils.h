// Short texts that rise over a place on the map and are gone after a moment: damage, gold, power and levels.
#pragma once

#include <cstdint>
#include <string>

#include "engine/base/Math.h"

namespace HotFix_Project::VQD {

struct FloatLabelUtils {
  static constexpr float showTime = 1.5f;  // seconds

  static void ShowDamageLabel(const std::string& text, Engine::Vector3 worldPos, bool isCirt);
  static void ShowPowerLabel(int64_t gained, Engine::Vector3 worldPos);
  static void ShowHealingLabel(int32_t seconds, Engine::Vector3 worldPos);
  static void ShowGoldLabel(int64_t gained, Engine::Vector3 worldPos);
  static void ShowGoldLabel1(int64_t spent, Engine::Vector3 worldPos);
  static void ShowLevelUpLabel(const std::string& text, Engine::Vector3 worldPos);
};

}  // namespace HotFix_Project::VQD
