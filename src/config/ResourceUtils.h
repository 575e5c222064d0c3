// How amounts of resources, rewards and power look where there is little room.
#pragma once

#include <cstdint>
#include <string>

namespace HotFix_Project {

struct ResourceUtils {
  // "999", "1.5K", "2M", "-1.5K"
  static std::string GetResourceShowStr(int64_t count);
};

}  // namespace HotFix_Project
