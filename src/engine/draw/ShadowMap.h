// What the sun does not reach: the depths of what casts shadows, as they are seen from there.
#pragma once

#include <cstdint>
#include <optional>
#include <span>

#include "engine/base/Math.h"

namespace Engine {

class Camera;
class SurfaceProgram;
struct DrawItem;

bool CastsShadow(const DrawItem& item);

struct ShadowView {
  Matrix toMap{1};    // from the world
  uint64_t look = 0;  // of what the map shows then
};
// From the sun, around what casts shadows where the camera sees; none where nothing does.
std::optional<ShadowView> FindShadowView(const Camera& camera, std::span<const DrawItem* const> items);

class ShadowMap {
 public:
  ~ShadowMap() { Drop(); }

  bool IsThere() const { return side > 0; }
  void Drop();  // it takes 4 MB or more
  // From now on its depths are drawn. False when it has this size and shows this already.
  bool BeginDrawing(int32_t side, uint64_t look);
  void Use(const SurfaceProgram& program, const Matrix& toMap) const;

 private:
  uint32_t map = 0, frame = 0;
  int32_t side = 0;
  uint64_t shown = 0;  // its look
};

}  // namespace Engine
