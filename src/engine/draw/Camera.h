// Where the scene is seen from. Cameras draw in the order of their depth, onto the screen or into a texture.
// Screen points are pixels from the bottom left, viewport points run from 0 to 1; z is the distance ahead.
#pragma once

#include "engine/base/Event.h"
#include "engine/base/Math.h"
#include "engine/scene/Component.h"

namespace Engine {

class Material;
class RenderTexture;

class Camera : public Component {
 public:
  enum class Clear : int32_t { Color, DepthOnly, Nothing };

  Clear clear = Clear::Color;
  Color background{0, 0, 0, 1};
  int32_t cullingMask = -1;  // a bit for each layer that it sees
  float depth = 0;
  bool orthographic = false;
  float orthographicSize = 5;  // half the height that it sees
  float fieldOfView = 60;      // up and down, in degrees
  float nearPlane = 0.3f, farPlane = 1000;
  Rect viewport{0, 0, 1, 1};
  Ref<RenderTexture> target;
  // After it has drawn, its whole picture is drawn anew through each of these, as their main texture.
  std::vector<Ref<Material>> passes;
  bool isInterface = false;  // an interface camera is asked for touches before those of the scene

  // The first enabled camera tagged "MainCamera", or none.
  static Camera* Main();
  // Live ones, lowest depth first.
  static std::vector<Camera*> All();

  float Aspect() const;
  Matrix View() const;
  Matrix Projection() const;
  bool Sees(int32_t layer) const { return cullingMask & (1 << layer); }

  Ray ScreenRay(Vector2 point) const;
  Ray ViewportRay(Vector2 point) const;
  Vector3 WorldToScreen(Vector3 point) const;
  Vector3 ScreenToWorld(Vector3 point) const;
  Vector3 WorldToViewport(Vector3 point) const;
  Vector3 ViewportToWorld(Vector3 point) const;

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
};

}  // namespace Engine
