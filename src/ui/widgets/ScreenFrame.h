// On the part of a screen in whose corners the others stand: it is as large as the window. Where that is upright the
// whole interface is small, and what stands there becomes larger again.
#pragma once

#include "engine/base/Math.h"
#include "engine/kit/UIRect.h"

namespace HotFix_Project {

// How much larger something with letters of this size stands over the map in an upright window of few pixels, where nobody
// could read it; no larger than the window has room for, where it is so wide.
float SizeToRead(int32_t letters, float width);

class ScreenFrame : public Engine::Component {
 public:
  static constexpr int32_t row = 92;  // along the upper edge

  float uprightSize = 1.25f;          // as much as fits beside each other
  Engine::Ref<Engine::UIRect> lower;  // gives what lies in the other upper corner a row of its own there

  void Describe(Engine::Fields& fields) override;
  void OnEnable() override { Update(); }
  void Update() override;
};

}  // namespace HotFix_Project
