// The interface's scaffolding: its root, its cameras, and one draw panel for each layer that screens stand
// on. It stays when scenes change. A scene places the component on an object of its own; what it doesn't set
// is made.
#pragma once

#include "Code/Framework/core/Names.h"
#include "engine/kit/DrawPanel.h"
#include "engine/kit/UIRoot.h"

namespace HotFix_Project {

class UIManager : public Engine::Component {
 public:
  // None before there is an interface.
  static UIManager* GetInst();
  // For a scene that has none.
  static UIManager& Create();

  // From the top down. Windows have draw panels of their own, whose depth counts whatever the layer.
  Engine::Ref<Engine::DrawPanel> effectLayer, guideLayer, popLayer, uiLayer, sceneLayer, ui3dLayer, fpsLayer;
  Engine::Ref<Engine::UIRoot> uiRoot;
  Engine::Ref<Engine::Camera> uiCamera, ui3dCamera, ui3dTopCamera;

  // The screen in units of the interface, and in pixels.
  int32_t uiWidth = 0, uiHeight = 0;
  int32_t screenWidth = 0, screenHeight = 0;

  // The one that shows the map, whether it is on or not; looked for again when a scene switch has ended it.
  Engine::Camera* MainCamera();
  Engine::Object* MainCameraTran() const { return _mainTran; }  // none until MainCamera was asked for
  // Of the object that carries it.
  static void ShowMainCameraActive(bool active);

  // With autoAnchor the child covers the layer.
  static void AddGuideChild(Engine::Object& child, bool autoAnchor);
  static void AddUIChild(Engine::Object& child, bool autoAnchor);
  static void AddSceneChild(Engine::Object& child, bool autoAnchor);

  // What the interface shows over the map.
  static void Show3DSceneUI();
  static void Hide3DSceneUI();

  void Clear() {}  // a scene ends

  void Describe(Engine::Fields& fields) override;
  void OnCreate() override;
  void Update() override;

 private:
  void MeasureScreen();
  Engine::Ref<Engine::Camera> _mainCamera;
  Engine::Ref<Engine::Object> _mainTran;
};

}  // namespace HotFix_Project
