// The way that a soldier is seen to take. His march itself goes straight on at an even speed, by which lands
// and timers reckon; meanwhile his figure walks around the city's wall, and ends beside his enemy.
#pragma once

#include <vector>

#include "engine/base/Math.h"

namespace HotFix_Project::VQD {

class Footpath {
 public:
  static constexpr float wall = 2.9f;  // from the city's middle to what nobody walks through

  Footpath() = default;
  Footpath(Engine::Vector3 from, Engine::Vector3 to, Engine::Vector3 city);

  struct Step {
    Engine::Vector3 place{0};
    Engine::Vector3 from{0}, to{0};  // the ends of the straight piece that it is on
  };
  Step At(float share) const;  // of the whole way
  const std::vector<Engine::Vector3>& Corners() const { return corners; }
  Engine::Vector3 End() const { return corners.empty() ? Engine::Vector3(0) : corners.back(); }

  // Where to stand to be seen fighting somebody: at his side, not behind or on him, not in the city's wall,
  // and not where another one stands or will stand.
  static Engine::Vector3 BesideEnemy(Engine::Vector3 enemy, Engine::Vector3 from, Engine::Vector3 city,
                                     const std::vector<Engine::Vector3>& taken);

 private:
  std::vector<Engine::Vector3> corners;
};

}  // namespace HotFix_Project::VQD
