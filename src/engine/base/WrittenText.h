// Files that people write in whatever editor they like.
#pragma once

#include "engine/base/Files.h"

namespace Engine {

// Without the mark that some editors put in front.
inline std::string_view AsWrittenText(std::span<const uint8_t> bytes) {
  std::string_view text = AsText(bytes);
  return text.starts_with("\xEF\xBB\xBF") ? text.substr(3) : text;
}

}  // namespace Engine
