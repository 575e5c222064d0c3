#include "config/ResourceUtils.h"

#include <cmath>

#include "engine/base/Text.h"

namespace HotFix_Project {

std::string ResourceUtils::GetResourceShowStr(int64_t count) {
  struct Unit {
    double size;
    const char* suffix;
  };
  for (Unit unit : {Unit{1e9, "B"}, Unit{1e6, "M"}, Unit{1e3, "K"}}) {
    double amount = static_cast<double>(count) / unit.size;
    if (std::abs(amount) < 1) continue;
    bool isRound = std::abs(std::trunc(amount) - amount) < 0.001;
    return Engine::FormatNumber(amount, isRound ? "0" : "0.0") + unit.suffix;
  }
  return Engine::ToText(count);
}

}  // namespace HotFix_Project
