// How the city's offices look.
#pragma once

#include <cstdint>

namespace HotFix_Project {

struct OfficialViewUtils {
  static const char* GetTypeSpr(
      int32_t mainType);  // a sprite, by MetaOfficial's main type; empty without one
};

}  // namespace HotFix_Project
