// News that call the player back while he looks at something else: the game's window asks for attention then.
// His settings say which ones do.
#pragma once

#include <cstdint>

namespace HotFix_Project {

enum class News : int32_t { Attacks, Scouts, Training, Stamina, Alliance, Mail };
inline constexpr int32_t kindsOfNews = 6;

bool DoesCall(News kind);
void SetCalls(News kind, bool calls);

}  // namespace HotFix_Project
