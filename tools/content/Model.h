// The shapes of a .model recipe (Models.cpp), for the rules that make meshes and pictures of them.
#pragma once

#include "engine/base/Math.h"
#include "tools/content/Plan.h"

namespace Content {

// What a painted surface is made of.
enum class Skin { Plain, Tiles, Planks, Stones, Thatch, Leaves, Grass };

struct ModelFace {
  std::vector<Engine::Vector3> corners;
  Engine::Vector3 normal{0}, color{1};
  std::string bone;  // on which it hangs; empty for none
  Skin skin = Skin::Plain;
  // Where it is part of something round: into the space in which that is a ball or a round of width 1, whose
  // top is narrower by this.
  enum class Bend { None, Ball, Side } bend = Bend::None;
  Engine::Matrix toShape{1};
  float narrowing = 0;

  Engine::Vector3 NormalAt(Engine::Vector3 point) const;
};

std::vector<ModelFace> ReadModel(const Source& source, const Source* shared);

}  // namespace Content
