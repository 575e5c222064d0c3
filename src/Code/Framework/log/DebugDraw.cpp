/*
 * Draws developers' shapes out of stretched cubes and writes tile numbers on scene texts. Circles
 * and rectangles are broken into single lines, so DrawLine alone decides on width, color and
 * queue.
 */
#include "Code/Framework/log/DebugDraw.h"

#include "engine/base/Text.h"
#include "engine/draw/Camera.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/Material.h"
#include "engine/draw/Mesh.h"
#include "engine/draw/SceneText.h"
#include "engine/scene/Object.h"

namespace HotFix_Project {

using Engine::Color, Engine::Vector3;

void DebugDrawUtil::DrawLine(Vector3 from, Vector3 to, Color color) {
  Vector3 middle = (from + to) / 2.0f, way = to - from;
  // The width grows with the distance from the main camera: 0.02 at a distance of 10, 0.1 at 50.
  // Without a camera a distance of 10 is assumed.
  const Engine::Camera* camera = Engine::Camera::Main();
  // About two pixels, seen from anywhere.
  float width = 0.002f * (camera ? glm::distance(camera->object.Position(), middle) : 10);
  Engine::DrawItem line;
  line.mesh = &Engine::Mesh::Cube();
  // The cube is centered between both ends, turned along the way and stretched on its third axis
  // to the full length.
  line.toWorld = Engine::PoseMatrix(middle, Engine::LookRotation(way), {width, width, glm::length(way)});
  line.tint = color;
  line.queue = static_cast<int32_t>(Engine::RenderQueue::Overlay);
  Engine::DrawOnce(line);
}

void DebugDrawUtil::DrawCircle(Vector3 center, float radius, Color color) {
  constexpr int32_t corners = 63;
  auto corner = [&](int32_t i) {
    float angle = glm::two_pi<float>() * static_cast<float>(i) / corners;
    return Vector3(center.x + radius * std::cos(angle), 0, center.z + radius * std::sin(angle));
  };
  // The last line runs from corner 62 to corner 63, whose angle is a full turn, and so closes the
  // circle at corner 0.
  for (int32_t i = 0; i < corners; i++) DrawLine(corner(i), corner(i + 1), color);
}

void DebugDrawUtil::DrawRect(Vector3 center, float sizeX, float sizeZ, Color color) {
  float left = center.x - sizeX / 2, right = center.x + sizeX / 2;
  float near = center.z - sizeZ / 2, far = center.z + sizeZ / 2;
  const Vector3 corners[] = {{left, 0, near}, {right, 0, near}, {right, 0, far}, {left, 0, far}};
  // The remainder leads from corner 3 back to corner 0.
  for (size_t i = 0; i < 4; i++) DrawLine(corners[i], corners[(i + 1) % 4], color);
}

void DebugGridPos::RefreshPos(int32_t x, int32_t y) {
  // Kept even when the object has no text to show it.
  gridPos = {x, y};
  if (auto* textMesh = object.Get<Engine::SceneText>())
    textMesh->text = Engine::ToText(x) + ",\n" + Engine::ToText(y);
}

void DebugGridPos::RefreshColor(Color color) {
  if (auto* textMesh = object.Get<Engine::SceneText>()) textMesh->color = color;
}

}  // namespace HotFix_Project
