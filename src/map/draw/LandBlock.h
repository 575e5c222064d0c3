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

  // In which the map shows whose a land is.
  struct Colors {
    Engine::Color border, fill;
  };
  static Colors ColorsOf(MapNodeRelation relation);
  void SetRelation(MapNodeRelation relation);
  // The same for a mesh that shows many: a land is two units wide before it is placed.
  static void AddTo(Engine::Mesh& mesh, const Engine::Matrix& place, const LandDirectionColor& borders,
                    Engine::Color color, Engine::Color fill);

  Engine::Bounds WorldBounds() const override;
  void Draw(std::vector<Engine::DrawItem>&) override {}  // all at once: see LandBlocks
  void Describe(Engine::Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  friend class LandBlocks;
  struct Look {
    const Engine::Material* material;
    Engine::Matrix place;
    LandDirectionColor borders;
    Engine::Color color, fill;
    bool operator==(const Look&) const = default;
  };
  Look shown;  // in the mesh of all
};

}  // namespace HotFix_Project
