// The light of the scene. Surfaces with a shader that is lit turn towards it; what has a light map carries
// its own.
#pragma once

#include <vector>

#include "engine/draw/Texture.h"

namespace Engine {

struct Lighting {
  Color ambient{0.52f, 0.54f, 0.6f, 1};
  Color sun{0.62f, 0.6f, 0.54f, 1};
  Vector3 sunDirection{0.4f, -0.8f, 0.45f};  // the way that it shines
  std::vector<Ref<Texture>> lightMaps;       // renderers name theirs by number
};

Lighting& SceneLighting();

}  // namespace Engine
