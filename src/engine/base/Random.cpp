/*
 * Draws numbers, whole numbers and points from one 64-bit state, all by way of Share, which hands
 * out queued shares first.
 */
#include "engine/base/Random.h"

#include <random>

#include "engine/base/Global.h"

namespace Engine {

namespace {
constinit Global<Random> chance;
}

Random& Chance() { return *chance; }

Random::Random() : state(std::random_device()()) {}

float Random::Share() {
  if (!next.empty()) {
    float share = next.front();
    next.pop_front();
    return share;
  }
  // SplitMix64
  uint64_t bits = state += 0x9E3779B97F4A7C15u;
  bits = (bits ^ (bits >> 30)) * 0xBF58476D1CE4E5B9u;
  bits = (bits ^ (bits >> 27)) * 0x94D049BB133111EBu;
  bits ^= bits >> 31;
  // 24 bits fit a float exactly, so the largest share stays below 1.
  return static_cast<float>(bits >> 40) / (1 << 24);
}

int32_t Random::Between(int32_t from, int32_t below) {
  if (below <= from) return from;
  // As a double, since the distance between two int32_t may overflow. From 3 below 7, a share of
  // 0.5 gives 5.
  double range = static_cast<double>(below) - from;
  return static_cast<int32_t>(from + static_cast<int64_t>(Share() * range));
}

Vector2 Random::InCircle() {
  while (true) {
    Vector2 point(Between(-1.0f, 1.0f), Between(-1.0f, 1.0f));
    // Points in the square's corners are drawn again, which keeps the spread even.
    if (glm::dot(point, point) <= 1) return point;
  }
}

Vector3 Random::InSphere() {
  while (true) {
    Vector3 point(Between(-1.0f, 1.0f), Between(-1.0f, 1.0f), Between(-1.0f, 1.0f));
    if (glm::dot(point, point) <= 1) return point;
  }
}

Vector3 Random::OnSphere() {
  while (true) {
    Vector3 direction = Normalized(InSphere());
    if (direction != Vector3(0)) return direction;
  }
}

}  // namespace Engine
