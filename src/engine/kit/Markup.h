// Texts that others write, in labels that read markup.
#pragma once

#include <string>
#include <string_view>

namespace Engine {

// Only marks that come in pairs count. The others show as they stand: a name such as "[00000000]Al" changes the
// looks of nothing that follows it.
std::string TameMarkup(std::string_view text);

}  // namespace Engine
