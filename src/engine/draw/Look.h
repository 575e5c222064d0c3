// Numbers for all that the picture of the scene depends on. While they stay the same, the last picture holds,
// and drawing it again would only warm the room.
#pragma once

#include <cstdint>
#include <vector>

namespace Engine {

struct DrawItem;

struct ItemLook {
  uint64_t shape = 0;    // the mesh and its place
  uint64_t surface = 0;  // all else
  uint64_t Whole() const { return shape * 0x9E3779B97F4A7C15 ^ surface; }
};

struct SceneLook {
  uint64_t number = 0;            // of everything
  std::vector<uint64_t> cameras;  // each in the order of Camera::All(), without what it sees
  std::vector<ItemLook> items;    // each in the order of the draw items
};
SceneLook LookOfScene(const std::vector<DrawItem>& items);

}  // namespace Engine
