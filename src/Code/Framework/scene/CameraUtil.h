// From the screen to the map and back. The map's ground is the plane y = 0.
#pragma once

#include "Code/Framework/core/Names.h"
#include "engine/base/Math.h"

namespace Engine {
class Camera;
}

namespace Frame::Utils {

struct GameCameraUtils {
  // Where the line through a point of the screen meets the ground: behind the camera when it looks away.
  static Engine::Vector3 GetWorldPos(const Engine::Camera& camera, Engine::Vector2 screenPos);
  // The ground that is seen at a point of the view, from 0 to 1; zero when none is seen there.
  static Engine::Vector3 CameraViewportToPlanePos(const Engine::Camera& camera,
                                                  Engine::Vector2 viewportPoint);
  static Engine::Vector3 GetCameraCenter(const Engine::Camera& camera) {
    return CameraViewportToPlanePos(camera, {0.5f, 0.5f});
  }
  static Engine::Vector3 GetCameraBottomLeft(const Engine::Camera& camera) {
    return CameraViewportToPlanePos(camera, {0, 0});
  }
  static Engine::Vector3 GetCameraUpperRight(const Engine::Camera& camera) {
    return CameraViewportToPlanePos(camera, {1, 1});
  }
  static Engine::Vector3 GetCameraBottomRight(const Engine::Camera& camera) {
    return CameraViewportToPlanePos(camera, {1, 0});
  }
  static Engine::Vector3 GetCameraTopLeft(const Engine::Camera& camera) {
    return CameraViewportToPlanePos(camera, {0, 1});
  }
  // In the view widened by a border, in shares of the view; through the main camera when it is none. Depth
  // does not count.
  static bool ViewPortContainsPos(const Engine::Camera* camera, Engine::Vector3 position, float border);
};

}  // namespace Frame::Utils

namespace HotFix_Project {

struct CameraUtil {
  static Engine::Vector3 GetWorldPos(const Engine::Camera& camera, Engine::Vector2 screenPos, float distance);
  // On the ground, or on the plane z = 0.
  static Engine::Vector3 GetWorldPosOnPlane(const Engine::Camera& camera, Engine::Vector2 screenPos,
                                            bool useXYPlane);
  // Where the interface shows what stands over a point of the scene.
  static Engine::Vector3 GetScreenPos(const Engine::Camera& camera, const Engine::Camera& uiCamera,
                                      Engine::Vector3 worldPos);
  // The same; isReverse tells whether the point is behind the camera.
  static Engine::Vector3 GetScreenPosEx(const Engine::Camera& camera, const Engine::Camera& uiCamera,
                                        Engine::Vector3 worldPos, bool& isReverse);
  static Engine::Vector3 WorldToScreenPos(const Engine::Camera& camera, Engine::Vector3 position);
  static void ShakeScreen(Engine::Camera* camera, float time, float amountX, float amountY, float amountZ,
                          float delay);
};

}  // namespace HotFix_Project
