// What is on the screen this frame, as one list: widgets, sprites, meshes and particles alike, because
// effects and models stand between widgets and inside their soft clips. Each camera takes the items of its
// layers in the order queue, sorting layer, order, then distance (far first from the Transparent queue on,
// near first below it), then as they were added.
#pragma once

#include <array>
#include <span>
#include <vector>

#include "engine/base/Math.h"
#include "engine/base/Ref.h"

namespace Engine {

class Camera;
class Material;
class Mesh;
class PropertyBlock;
class Texture;

// An area outside which nothing shows, fading over `softness` at its edges.
struct Clip {
  Matrix toClip{1};  // from the world to the space in which the area is given
  Vector2 center{0}, size{0};
  Vector2 softness{0};
  bool operator==(const Clip&) const = default;
};

struct DrawItem {
  const Mesh* mesh = nullptr;
  const Material* material = nullptr;     // none: drawn as a sprite
  const Texture* texture = nullptr;       // none: the material's own
  const PropertyBlock* values = nullptr;  // none: the material's own
  Matrix toWorld{1};
  Color tint;
  int32_t layer = 0;
  int32_t queue = 3000;
  int32_t sortingLayer = 0;
  int32_t order = 0;
  int32_t part = 0;                                  // of the mesh
  std::span<const Clip> clips;                       // at most four; all apply
  bool castsShadow = false, receivesShadow = false;  // where its shader is lit
  const Texture* lightMap = nullptr;
  Vector4 lightMapArea{1, 1, 0, 0};  // scale, then offset
  // Of a single picture that nothing hides, as shares of it: left, bottom, right, top of a part that lets nothing through.
  // What lies under it need not be drawn.
  Vector4 solid{0};
};

// Whoever shows something is asked for it once a frame, after the layout. What an item points to must live
// until the frame is drawn.
class DrawSource {
 public:
  virtual ~DrawSource() = default;
  virtual void Draw(std::vector<DrawItem>& items) = 0;
};

void AddDrawSource(DrawSource& source);
void RemoveDrawSource(DrawSource& source);

// Shows something in this frame only, to every camera that sees its layer. The values are copied; mesh and
// material must live until the frame is drawn.
void DrawOnce(DrawItem item);

// All items of this frame, from every source.
const std::vector<DrawItem>& CollectDrawItems();
// Those that the camera sees, first to last.
std::vector<const DrawItem*> SortDrawItems(const std::vector<DrawItem>& items, const Camera& camera);

}  // namespace Engine
