/*
 * Turns points of the screen or view into rays and cuts them with a plane through the origin, and
 * carries scene points over to the interface's camera by way of view coordinates. GameCameraUtils
 * builds on CameraUtil for the plain ground hit, but has its own checked variant for the view's
 * corners and centre. Nothing is kept between calls.
 */
#include "Code/Framework/scene/CameraUtil.h"

#include "engine/draw/Camera.h"
#include "engine/scene/Object.h"
#include "engine/scene/Tween.h"

using Engine::Camera, Engine::Ray, Engine::Vector2, Engine::Vector3;

namespace {
constexpr Vector3 up(0, 1, 0), towardsViewer(0, 0, 1);
}

namespace Frame::Utils {

Vector3 GameCameraUtils::GetWorldPos(const Camera& camera, Vector2 screenPos) {
  return HotFix_Project::CameraUtil::GetWorldPosOnPlane(camera, screenPos, false);
}

Vector3 GameCameraUtils::CameraViewportToPlanePos(const Camera& camera, Vector2 viewportPoint) {
  Ray ray = camera.ViewportRay(viewportPoint);
  float distance = Engine::Plane{up, 0}.Hit(ray);
  // A corner above the horizon has no ground in front of it, hence the test; GetWorldPosOnPlane
  // makes no such test.
  return distance > 0 ? ray.At(distance) : Vector3(0);
}

bool GameCameraUtils::ViewPortContainsPos(const Camera* camera, Vector3 position, float border) {
  if (!camera) camera = Camera::Main();
  if (!camera) return false;
  Vector3 point = camera->WorldToViewport(position);
  // The limits themselves are outside: with a border of 0.1, x and y must lie strictly between
  // -0.1 and 1.1.
  return point.x > -border && point.x < 1 + border && point.y > -border && point.y < 1 + border;
}

}  // namespace Frame::Utils

namespace HotFix_Project {

Vector3 CameraUtil::GetWorldPos(const Camera& camera, Vector2 screenPos, float distance) {
  return camera.ScreenRay(screenPos).At(distance);
}

Vector3 CameraUtil::GetWorldPosOnPlane(const Camera& camera, Vector2 screenPos, bool useXYPlane) {
  Ray ray = camera.ScreenRay(screenPos);
  return ray.At(Engine::Plane{useXYPlane ? towardsViewer : up, 0}.Hit(ray));
}

Vector3 CameraUtil::GetScreenPos(const Camera& camera, const Camera& uiCamera, Vector3 worldPos) {
  bool isReverse;
  // The flag is dropped here, so a caller who must hide points behind the camera needs
  // GetScreenPosEx.
  return GetScreenPosEx(camera, uiCamera, worldPos, isReverse);
}

Vector3 CameraUtil::GetScreenPosEx(const Camera& camera, const Camera& uiCamera, Vector3 worldPos,
                                   bool& isReverse) {
  Vector3 point = camera.WorldToViewport(worldPos);
  isReverse = point.z <= 0;
  // Only the place in the view is carried over; the depth seen by the scene's camera means nothing
  // to the other one and becomes 0.
  return uiCamera.ViewportToWorld({point.x, point.y, 0});
}

Vector3 CameraUtil::WorldToScreenPos(const Camera& camera, Vector3 position) {
  return camera.WorldToScreen(position);
}

void CameraUtil::ShakeScreen(Camera* camera, float time, float amountX, float amountY, float amountZ,
                             float delay) {
  if (camera) Engine::Shake(camera->object, {amountX, amountY, amountZ}, time).SetDelay(delay);
}

}  // namespace HotFix_Project
