/*
 * Builds the root object with an orthographic camera and works out how many units the screen
 * measures. The root's scale and the units per pixel both come from the height that Size returns,
 * so UpdateScale has to run again after the screen or the design sizes change.
 */
#include "engine/kit/UIRoot.h"

#include "engine/device/Device.h"
#include "engine/kit/DrawPanel.h"
#include "engine/kit/Layout.h"
#include "engine/scene/Fields.h"
#include "engine/scene/World.h"

namespace Engine {

UIRoot& UIRoot::Create(std::string name) {
  Object& top = Object::Create(std::move(name));
  top.layer = interfaceLayer;
  UIRoot& root = top.Add<UIRoot>();
  Object& eye = Object::Create("Camera", &top);
  Camera& camera = eye.Add<Camera>();
  camera.isInterface = true;
  camera.clear = Camera::Clear::DepthOnly;
  camera.cullingMask = 1 << interfaceLayer;
  camera.depth = 10;
  camera.orthographic = true;
  camera.orthographicSize = 1;
  camera.nearPlane = -10;
  camera.farPlane = 10;
  return root;
}

Camera* UIRoot::GetCamera() const { return object.GetBelow<Camera>(true); }

// 1920 by 1080 pixels give a height of max(1080, 810), so 1920 by 1080 units; a square screen
// gives 1440 by 1440.
Vector2 UIRoot::Size() const {
  const Device& device = TheDevice();
  float aspect =
      static_cast<float>(device.screenWidth) / static_cast<float>(std::max(device.screenHeight, 1));
  float height = std::max(static_cast<float>(manualHeight), static_cast<float>(minimumWidth) / aspect);
  return {std::round(height * aspect), std::round(height)};
}

float UIRoot::PixelSizeAdjustment() const {
  return Size().y / static_cast<float>(std::max(TheDevice().screenHeight, 1));
}

// The screen's height in units becomes 2 in the world, to match the orthographicSize of 1 that
// Create sets.
void UIRoot::UpdateScale() { object.SetLocalScale(2 / Size().y); }

void UIRoot::Describe(Fields& fields) {
  fields("manualWidth", manualWidth);
  fields("manualHeight", manualHeight);
  fields("minimumWidth", minimumWidth);
}

Camera* FindCameraForLayer(int32_t layer) {
  for (Camera* camera : Camera::All())
    if (camera->Sees(layer)) return camera;
  return nullptr;
}

}  // namespace Engine
