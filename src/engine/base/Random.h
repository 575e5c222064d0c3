// Chance: one source for the whole client, which tests may seed or tell what comes next.
#pragma once

#include <cstdint>
#include <deque>

#include "engine/base/Math.h"

namespace Engine {

class Random {
 public:
  Random();

  float Share();  // from 0 on, below 1
  float Between(float from, float to) { return Mix(from, to, Share()); }
  // The upper bound does not come; an empty range gives its lower bound.
  int32_t Index(int32_t count) { return Between(0, count); }
  int32_t Between(int32_t from, int32_t below);
  Vector2 InCircle();  // of radius 1, evenly
  Vector3 InSphere();
  Vector3 OnSphere();

  void Seed(uint64_t seed) { state = seed; }
  std::deque<float> next;  // the coming shares, ahead of chance

 private:
  uint64_t state;
};

Random& Chance();

}  // namespace Engine
