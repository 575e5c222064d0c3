// How tests tap: as somebody who means each tap. The second of two quick ones on one place would be a slip of the finger.
#pragma once

#include <utility>

#include "engine/base/Math.h"

class CalmFinger {
 public:
  // Lets frames of 0.02 s pass where it has just been.
  template <class Frames>
  void MoveTo(Engine::Vector2 place, Frames frames) {
    if (MovesLittle(place)) frames(18);
  }
  bool MovesLittle(Engine::Vector2 place) { return glm::distance(place, std::exchange(last, place)) < 100; }

 private:
  Engine::Vector2 last{1e9f};
};
