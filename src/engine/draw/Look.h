// Numbers for all that the picture of the scene depends on. While they stay the same, the last picture holds,
// and drawing it again would only warm the room.
#pragma once

#include <cstdint>
#include <vector>

namespace Engine {

struct DrawItem;

struct SceneLook {
  uint64_t number = 0;            // of everything
  std::vector<uint64_t> cameras;  // each in the order of Camera::All(), without what it sees
  std::vector<uint64_t> items;    // each in the order of the draw items
};
SceneLook LookOfScene(const std::vector<DrawItem>& items);

}  // namespace Engine
