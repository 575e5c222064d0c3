// The shapes of a .model recipe (Models.cpp), for the rules that make meshes and pictures of them.
#pragma once

#include "engine/base/Math.h"
#include "tools/content/Plan.h"

namespace Content {

struct ModelFace {
  std::vector<Engine::Vector3> corners;
  Engine::Vector3 normal{0}, color{1};
  std::string bone;  // on which it hangs; empty for none
};

std::vector<ModelFace> ReadModel(const Source& source, const Source* shared);

}  // namespace Content
