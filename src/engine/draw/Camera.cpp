/*
 * Keeps the list of enabled cameras and converts between the world, a camera's viewport and the
 * pixels it draws on. Cameras join the list when enabled and leave it when disabled; Main and All
 * read it. Screen points go through viewport points on their way to the world and back. The
 * conversions rest on half the height that is seen, which is fixed for an orthographic camera and
 * otherwise grows with the distance ahead.
 */
#include "engine/draw/Camera.h"

#include <algorithm>

#include "engine/base/Global.h"
#include "engine/device/Device.h"
#include "engine/draw/Material.h"
#include "engine/draw/Texture.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"

namespace Engine {

namespace {

constinit Global<std::vector<Camera*>> liveCameras;

Vector2 TargetSize(const Camera& camera) {
  if (const RenderTexture* target = camera.target) return {target->width, target->height};
  return {TheDevice().screenWidth, TheDevice().screenHeight};
}

}  // namespace

Camera* Camera::Main() {
  for (Camera* camera : *liveCameras)
    if (camera->object.tag == "MainCamera") return camera;
  return nullptr;
}

std::vector<Camera*> Camera::All() {
  std::vector<Camera*> cameras = *liveCameras;
  // A stable sort leaves cameras of equal depth in the order they were enabled. It works on a
  // copy, as Main goes by the order of the list itself.
  std::stable_sort(cameras.begin(), cameras.end(),
                   [](const Camera* a, const Camera* b) { return a->depth < b->depth; });
  return cameras;
}

void Camera::OnEnable() { liveCameras->push_back(this); }
void Camera::OnDisable() { std::erase(*liveCameras, this); }

float Camera::Aspect() const {
  Vector2 size = TargetSize(*this) * Vector2(viewport.width, viewport.height);
  return size.y > 0 ? size.x / size.y : 1;
}

Matrix Camera::View() const {
  return glm::inverse(PoseMatrix(object.Position(), object.Rotation(), Vector3(1)));
}

Matrix Camera::Projection() const {
  // To a cube from -1 to 1, as the graphics chip wants it. Ahead is positive here.
  float height = orthographic ? orthographicSize : std::tan(glm::radians(fieldOfView) / 2);
  float depth = farPlane - nearPlane;
  Matrix matrix(0);
  matrix[0][0] = 1 / (height * Aspect());
  matrix[1][1] = 1 / height;
  if (orthographic) {
    matrix[2][2] = 2 / depth;
    matrix[3][2] = -(farPlane + nearPlane) / depth;
    matrix[3][3] = 1;
  } else {
    // With planes at 1 and 3 the two depth terms are 2 and -3. A point at 1 gives -1 and one at 3
    // gives 3; divided by the distance, which the 1 puts into w, they become -1 and 1.
    matrix[2][2] = (farPlane + nearPlane) / depth;
    matrix[2][3] = 1;
    matrix[3][2] = -2 * farPlane * nearPlane / depth;
  }
  return matrix;
}

Vector3 Camera::ViewportToWorld(Vector3 point) const {
  float height = orthographic ? orthographicSize : std::tan(glm::radians(fieldOfView) / 2) * point.z;
  Vector3 seen((point.x * 2 - 1) * height * Aspect(), (point.y * 2 - 1) * height, point.z);
  return object.Position() + object.Rotation() * seen;
}

Vector3 Camera::WorldToViewport(Vector3 point) const {
  Vector3 seen = glm::inverse(object.Rotation()) * (point - object.Position());
  float height = orthographic ? orthographicSize : std::tan(glm::radians(fieldOfView) / 2) * seen.z;
  // Level with a perspective camera there is nothing to divide by, so the centre is given. Behind
  // it the height is negative and x and y come out mirrored, so callers have to look at z.
  if (height == 0) return {0.5f, 0.5f, seen.z};
  return {seen.x / (height * Aspect()) / 2 + 0.5f, seen.y / height / 2 + 0.5f, seen.z};
}

Vector3 Camera::ScreenToWorld(Vector3 point) const {
  Vector2 size = TargetSize(*this);
  // With a viewport that begins at 0.5 and is 0.5 wide, pixel 750 of 1000 gives (0.75 - 0.5) / 0.5
  // = 0.5, its middle.
  return ViewportToWorld({(point.x / size.x - viewport.x) / viewport.width,
                          (point.y / size.y - viewport.y) / viewport.height, point.z});
}

Vector3 Camera::WorldToScreen(Vector3 point) const {
  Vector2 size = TargetSize(*this);
  Vector3 share = WorldToViewport(point);
  return {(share.x * viewport.width + viewport.x) * size.x, (share.y * viewport.height + viewport.y) * size.y,
          share.z};
}

// A perspective ray runs from the eye through its point on the near plane, so nearPlane must not
// be 0, or the two would coincide. Orthographic rays are parallel.
Ray Camera::ViewportRay(Vector2 point) const {
  Vector3 from = ViewportToWorld(Vector3(point, nearPlane));
  return {from, orthographic ? object.Forward() : Normalized(from - object.Position())};
}

Ray Camera::ScreenRay(Vector2 point) const {
  Vector2 size = TargetSize(*this);
  return ViewportRay(
      {(point.x / size.x - viewport.x) / viewport.width, (point.y / size.y - viewport.y) / viewport.height});
}

void Camera::Describe(Fields& fields) {
  fields("clear", clear, {"color", "depthOnly", "nothing"});
  fields("background", background);
  fields("cullingMask", cullingMask);
  fields("depth", depth);
  fields("orthographic", orthographic);
  fields("orthographicSize", orthographicSize);
  fields("fieldOfView", fieldOfView);
  fields("nearPlane", nearPlane);
  fields("farPlane", farPlane);
  fields("viewport", viewport);
  fields("target", target);
  fields("passes", passes);
  fields("isInterface", isInterface);
}

}  // namespace Engine
