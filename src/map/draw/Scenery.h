// All the trees, rocks and houses that stand on the ground for good. They are pictures like MapPiece, many to
// a mesh, so that they cost little however many there are.
#pragma once

#include "engine/assets/Resources.h"
#include "engine/draw/Renderer.h"

namespace HotFix_Project {

class Scenery : public Engine::Renderer {
 public:
  Engine::Ref<Engine::Atlas> atlas;
  Engine::Ref<Engine::TextAsset> pieces;  // lines "sprite x z size"; a sprite with "_shadow" is its shadow

  struct Standing {
    Engine::Sprite *sprite, *shadow;
    Engine::Vector3 place;
    float size;
  };
  // A piece and its shadow. Of "hill", "hill2", "hill3" and so on each place has one, always the same.
  struct Look {
    Engine::Sprite *sprite, *shadow;
  };
  static std::vector<Look> LooksOf(const Engine::Atlas& atlas,
                                   const std::string& name);  // none: no such piece
  static const Look& LookAt(const std::vector<Look>& looks, Engine::Vector3 place);

  float fieldSize = 12;  // of the squares of ground whose pieces are drawn at once

  void Place(std::string_view lines);  // more of them
  void Place(const std::vector<Standing>& pieces);
  size_t Count() const { return count; }

  Engine::Bounds WorldBounds() const override;
  void Draw(std::vector<Engine::DrawItem>& items) override;
  void Describe(Engine::Fields& fields) override;
  void OnCreate() override;
  void OnDestroy() override;

 private:
  // What stands on one square of the ground.
  struct Field {
    Engine::Ref<Engine::Mesh> bodies, shadows;
    Engine::Vector3 middle{0};
  };
  std::vector<Field> fields;
  size_t count = 0;
};

}  // namespace HotFix_Project
