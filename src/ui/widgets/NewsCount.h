// The red number on a button or a tile: how much waits behind it. Its badge goes when nothing does.
#pragma once

#include <cstdint>

namespace Engine {
class Label;
}

namespace HotFix_Project {

// A label that the template lacks is passed over.
void ShowNews(Engine::Label* count, int32_t news);

}  // namespace HotFix_Project
