/*
 * Writes map positions as text and picks one from a list, either the nearest to a target or one by
 * chance.
 */
#include "Code/Framework/utilities/GameExtensions.h"

#include "engine/base/Random.h"

namespace Frame::Utils {

std::string GameExtensions::ToStringVal(Engine::Vector3 value) {
  return Engine::Format("x={0},y={1},z={2}", {value.x, value.y, value.z});
}
std::string GameExtensions::ToStringVal(Engine::Vector2Int value) {
  return Engine::Format("x={0},y={1}", {value.x, value.y});
}

Engine::Vector2 GameExtensions::GetMinDistancePos(std::span<const Engine::Vector2> positions,
                                                  Engine::Vector2 target) {
  // For the target (0, 0), (1, 1) at about 1.41 beats (3, 4) at 5. An empty list yields its end,
  // which must not be read.
  auto nearest =
      std::min_element(positions.begin(), positions.end(), [=](Engine::Vector2 a, Engine::Vector2 b) {
        return glm::distance(a, target) < glm::distance(b, target);
      });
  return nearest == positions.end() ? target : *nearest;
}

Engine::Vector2Int GameExtensions::Random(std::span<const Engine::Vector2Int> positions) {
  // An empty list has no valid index, so this has to come before the draw.
  if (positions.empty()) throw std::invalid_argument("There is no position to choose");
  return positions[static_cast<size_t>(Engine::Chance().Index(static_cast<int32_t>(positions.size())))];
}

}  // namespace Frame::Utils
