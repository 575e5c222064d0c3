// The border of a territory on one land: a band along those edges behind which another side's land begins.
// All blocks together are drawn in one call. Clips may let its colour shine.
#pragma once

#include "engine/draw/Renderer.h"
#include "map/draw/GenerateBlockTool.h"

namespace HotFix_Project {

class LandBlock : public Engine::Renderer {
 public:
  LandDirectionColor borders;
  Engine::Color color;             // of the border
  Engine::Color fill{0, 0, 0, 0};  // of the ground inside

  // The colours in which the map shows whose a land is.
  void SetRelation(MapNodeRelation relation);

  Engine::Bounds WorldBounds() const override;
  void Draw(std::vector<Engine::DrawItem>& items) override;
  void Describe(Engine::Fields& fields) override;
};

}  // namespace HotFix_Project
