// One number for all that the picture of the scene depends on. While it stays the same, the last picture
// holds, and drawing it again would only warm the room.
#pragma once

#include <cstdint>
#include <vector>

namespace Engine {

struct DrawItem;

uint64_t LookOfScene(const std::vector<DrawItem>& items);

}  // namespace Engine
