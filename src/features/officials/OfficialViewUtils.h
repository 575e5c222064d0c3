// How the city's offices look.
#pragma once

#include <cstdint>

namespace HotFix_Project {

struct OfficialViewUtils {
  // A sprite, by MetaOfficial's main type; empty without one.
  static const char* GetTypeSpr(int32_t mainType);
};

}  // namespace HotFix_Project
