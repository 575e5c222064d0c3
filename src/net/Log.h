// Lines of the links, in the game's log: it stands above, and gives them their prefix and its level.
#pragma once

#include <source_location>
#include <string_view>

namespace Net {

void LogError(std::string_view text, std::source_location place = std::source_location::current());

}  // namespace Net
