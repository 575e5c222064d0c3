// A carved piece that stands on the map: a soldier, a house, a chest. It is a picture taken from where the
// map's camera always looks, so it stands upright on the ground whatever its object's turn, and its shadow
// lies beside it. Clips move it as a hand would: they lift it, push it, lean it over. Scaled by -1 in x, it
// looks the other way.
#pragma once

#include <optional>

#include "engine/draw/Renderer.h"

namespace HotFix_Project {

class MapPiece : public Engine::SpriteRenderer {
 public:
  // In which pieces' pictures are taken: to the right, up, and away from the eye.
  static const Engine::Vector3 right, up, ahead;

  // One that stands still, or lies flat, for a mesh of many.
  static void AddTo(Engine::Mesh& mesh, Engine::Sprite& sprite, Engine::Vector3 place, float size,
                    bool lies = false);
  // Still pieces are drawn from the far side on, though their queue would have it the other way round.
  static int32_t OrderAt(float z);
  // From high above they are too small to be worth their time.
  static bool AreShadowsSeen();
  // Whether something of this size around the place may be on the picture.
  static bool MaySee(Engine::Vector3 place, float radius);

  Engine::Ref<Engine::Sprite> shadow;
  float lift = 0;              // off the ground
  Engine::Vector2 push{0};     // on the ground: to where it looks, and away from the eye
  float lean = 0;              // degrees, to where it looks
  Engine::Vector2 stretch{1};  // of the picture
  bool lies = false;           // flat on the ground, as a shadow does
  Engine::Vector4 solid{0};    // what of its picture lets nothing through (DrawItem)
  float queue = 3000;          // RenderQueue of the picture; its shadow comes a little earlier

  // Where a ray hits its picture: how far along the ray, and how far from its middle, which is 1 at the edge.
  struct Touch {
    float distance, aside;
  };
  std::optional<Touch> Hit(const Engine::Ray& ray) const;
  Engine::Bounds WorldBounds() const override;
  void Draw(std::vector<Engine::DrawItem>& items) override;
  void Describe(Engine::Fields& fields) override;

 private:
  Engine::Matrix Place(bool standing) const;
};

}  // namespace HotFix_Project
