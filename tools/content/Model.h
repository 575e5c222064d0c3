// The shapes of a .model recipe (Models.cpp), for the rules that make meshes and pictures of them.
#pragma once

#include "engine/base/Math.h"
#include "tools/content/Plan.h"

namespace Content {

// What a painted surface is made of.
enum class Skin { Plain, Tiles, Planks, Stones, Thatch, Leaves, Grass, Metal, Hair, Glass, Glow, Water };

// One solid thing. In its own space it stands on 0 0 0, is 1 high and 1 wide at its foot.
struct ModelShape {
  enum class Kind { Box, Round, Ball, Dab } kind = Kind::Box;
  Engine::Matrix place{1};
  Engine::Vector3 color{1};
  Skin skin = Skin::Plain;
  int sides = 16;
  float top = 1, ridge = 1;
  std::string bone;  // on which it hangs; empty for none

  bool IsSmooth() const { return kind != Kind::Box && sides > 6; }
};

struct ModelFace {
  std::vector<Engine::Vector3> corners;
  Engine::Vector3 normal{0}, color{1};
  std::string bone;
  Skin skin = Skin::Plain;
  // Where it is part of something round: into the space in which that is a ball or a round of width 1, whose
  // top is narrower by this.
  enum class Bend { None, Ball, Side } bend = Bend::None;
  Engine::Matrix toShape{1};
  float narrowing = 0;

  Engine::Vector3 NormalAt(Engine::Vector3 point) const;
};

// Puts the shapes of Res/Models/Parts in the place of the lines that use them. They take one line, so that
// mistakes show where they are.
void InsertParts(std::map<std::string, Source>& sources);
std::vector<ModelShape> ReadShapes(const Source& source, const Source* shared);
std::vector<ModelFace> ReadModel(const Source& source, const Source* shared);

// How much lighter or darker a painted surface is at a point of it: there are rows of tiles, planks, stones.
float PaintSkin(Skin skin, Engine::Vector2 place, Engine::Vector3 point);
Engine::Vector2 PlaceOnSkin(Engine::Vector3 normal, Engine::Vector3 point);  // where it is flat

}  // namespace Content
