/*
 * Keeps a depth texture of what casts shadows, seen along the sun's direction. FindShadowView fits
 * a box around the casters, narrows it to what the camera sees, and returns the matrix into that
 * box with a hash of all that went into it. BeginDrawing compares this hash and the size with what
 * the map holds, and prepares the framebuffer only when they differ. Use then hands the same
 * matrix and the texture to a surface program. The GL calls, also those of the destructor, need a
 * current context.
 */
#include "engine/draw/ShadowMap.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <glm/gtc/matrix_access.hpp>
#include <string_view>

#include "engine/draw/Camera.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/Lighting.h"
#include "engine/draw/Material.h"
#include "engine/draw/Mesh.h"
#include "engine/draw/SurfaceProgram.h"

namespace Engine {

bool CastsShadow(const DrawItem& item) {
  if (!item.castsShadow || !item.material) return false;
  const Shader& shader = Shader::Find(item.material->shader);
  return shader.lit && shader.writesDepth;
}

// A box along the sun's rays.
std::optional<ShadowView> FindShadowView(const Camera& camera, std::span<const DrawItem* const> items) {
  const Vector3 direction = Normalized(SceneLighting().sunDirection);
  const Matrix toSun = glm::inverse(PoseMatrix(Vector3(0), LookRotation(direction), Vector3(1)));
  constexpr float far = 1e9f;
  Vector3 low(far), high(-far);
  float reach = 0;
  uint64_t look = 1;
  auto add = [&look](const void* bytes, size_t size) {
    std::string_view text(static_cast<const char*>(bytes), size);
    // The result depends on the order: the same casters in another order give another look, which
    // costs a new drawing but no wrong shadow.
    look = (look ^ std::hash<std::string_view>()(text)) * 0x9E3779B97F4A7C15;
  };
  for (const DrawItem* item : items) {
    if (!CastsShadow(*item)) continue;
    const Bounds& own = item->mesh->KnownBounds();
    const Bounds inWorld = own.Moved(item->toWorld), bounds = own.Moved(toSun * item->toWorld);
    low = glm::min(low, bounds.Minimum());
    high = glm::max(high, bounds.Maximum());
    // The depth of the farthest caster, taken as a sphere around its box: a center at 10 with
    // extents of (3, 4, 0) reaches 15. At 0 or less, all casters are behind the camera.
    reach = std::max(reach, camera.WorldToViewport(inWorld.center).z + glm::length(inWorld.extents));
    const int64_t mesh[] = {item->mesh->InstanceId(), item->mesh->Version(), item->part};
    add(mesh, sizeof mesh);
    add(&item->toWorld, sizeof item->toWorld);
  }
  // Without any caster, low is still above high.
  if (low.x > high.x || reach <= 0) return {};
  Vector3 seenLow(far), seenHigh(-far);
  for (float depth : {camera.nearPlane, std::min(reach, camera.farPlane)}) {
    for (Vector2 corner : {Vector2(0, 0), Vector2(1, 0), Vector2(0, 1), Vector2(1, 1)}) {
      Vector3 seen = TransformPoint(toSun, camera.ViewportToWorld(Vector3(corner, depth)));
      seenLow = glm::min(seenLow, seen);
      seenHigh = glm::max(seenHigh, seen);
    }
  }
  // Only the sides are cut to the view. The depth stays whole, because a caster outside the view
  // may stand between the sun and something seen.
  low = {std::max(low.x, seenLow.x), std::max(low.y, seenLow.y), low.z};
  high = {std::min(high.x, seenHigh.x), std::min(high.y, seenHigh.y), high.z};
  Vector3 size = high - low;
  if (size.x <= 0 || size.y <= 0) return {};
  // A flat thing that faces the sun has no depth, and the box is divided by it below.
  size.z = std::max(size.z, 1e-3f);
  Matrix toBox(1);
  for (int i = 0; i < 3; i++) {
    // Takes low to 0 and high to 1: from 4 to 12 the scale is 0.125 and the offset -0.5, so 12
    // lands on 1.5 - 0.5 = 1.
    toBox[i][i] = 1 / size[i];
    toBox[3][i] = -low[i] / size[i];
  }
  const Matrix toMap = toBox * toSun;
  add(&toMap, sizeof toMap);
  return ShadowView{toMap, look};
}

void ShadowMap::Drop() {
  glDeleteTextures(1, &map);
  glDeleteFramebuffers(1, &frame);
  map = frame = 0;
  side = 0;
}

bool ShadowMap::BeginDrawing(int32_t newSide, uint64_t look) {
  // After Drop the side is 0, so the map is drawn again even for the same look.
  if (side == newSide && shown == look) return false;
  shown = look;
  if (side != newSide) {
    side = newSide;
    if (!map) {
      glGenTextures(1, &map);
      glGenFramebuffers(1, &frame);
    }
    glActiveTexture(GL_TEXTURE0 + ShadowUnit);
    glBindTexture(GL_TEXTURE_2D, map);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT24, side, side, 0, GL_DEPTH_COMPONENT, GL_UNSIGNED_INT,
                 nullptr);
    // OpenGL ES does not filter depth textures linearly without a comparison mode, and the default
    // filter would ask for mipmaps that are not made here.
    for (GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
      glTexParameteri(GL_TEXTURE_2D, filter, GL_NEAREST);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, map, 0);
  }
  glBindFramebuffer(GL_FRAMEBUFFER, frame);
  glViewport(0, 0, side, side);
  // A clear obeys both the scissor and the depth mask, so these are set before it.
  glDisable(GL_SCISSOR_TEST);
  glDepthMask(GL_TRUE);
  glClear(GL_DEPTH_BUFFER_BIT);
  return true;
}

void ShadowMap::Use(const SurfaceProgram& program, const Matrix& toMap) const {
  glUniformMatrix4fv(program.toShadow, 1, GL_FALSE, &toMap[0][0]);
  glUniform1f(program.shadowPixel, 1.0f / side);
  // A pixel and a half of the map, as long as it is in the world.
  const float unit =
      std::min(glm::length(Vector3(glm::row(toMap, 0))), glm::length(Vector3(glm::row(toMap, 1))));
  // The smaller row belongs to the longer side of the box, whose pixels are the largest. A box of
  // 20 by 10 has rows of 0.05 and 0.1; with 2048 pixels that gives 1.5 / (2048 * 0.05), about
  // 0.015.
  glUniform1f(program.shadowDistance, 1.5f / (side * unit));
  glActiveTexture(GL_TEXTURE0 + ShadowUnit);
  glBindTexture(GL_TEXTURE_2D, map);
}

}  // namespace Engine
