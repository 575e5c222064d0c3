// Night on the island: a mask over the whole map that gives everything the colour of the hour, and lights
// that shine through it.
#pragma once

#include "engine/draw/Renderer.h"

namespace HotFix_Project {

struct MapNight {
  static float Factor();  // from day (0) to night (1)
  static void Set(float factor);
};

class NightMask : public Engine::MeshRenderer {
 public:
  void Draw(std::vector<Engine::DrawItem>& items) override;
};

class NightLight : public Engine::SpriteRenderer {
 public:
  void Draw(std::vector<Engine::DrawItem>& items) override;
};

}  // namespace HotFix_Project
