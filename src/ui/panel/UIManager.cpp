/*
 * Builds the interface's root, cameras and layer panels, keeping what the scene has set and making
 * the rest. OnCreate publishes the instance; the static helpers that add children or switch layers
 * reach it through GetInst and do nothing while there is none. Update compares the device's screen
 * size with the last one measured, and on a change measures again and has the panels refitted. The
 * main camera is looked up on demand and kept until its reference is empty.
 */
#include "ui/panel/UIManager.h"

#include "Code/Framework/scene/GameInstance.h"
#include "Code/Framework/scene/SceneObjectUtils.h"
#include "engine/base/Global.h"
#include "engine/device/Device.h"
#include "engine/kit/Widget.h"
#include "engine/scene/Fields.h"
#include "ui/panel/PanelManager.h"

namespace HotFix_Project {

using Engine::Camera, Engine::DrawPanel, Engine::Object, Engine::Ref, Engine::UIRoot;

namespace {

constexpr int32_t designHeight = 1080;
constinit Engine::Global<Ref<UIManager>> _inst;

// One row for the loop in OnCreate. The pointer to member lets that loop fill each panel field in
// the same way.
struct Layer {
  const char* name;
  Ref<DrawPanel> UIManager::* panel;
  int32_t depth;
  int32_t layer;
};
constexpr Layer layers[] = {
    {"SceneLayer", &UIManager::sceneLayer, 0, LayerUtils::LAYER_UI},
    {"UILayer", &UIManager::uiLayer, 1, LayerUtils::LAYER_UI},
    {"PopLayer", &UIManager::popLayer, 2, LayerUtils::LAYER_UI},
    {"UI3dLayer", &UIManager::ui3dLayer, 3, LayerUtils::LAYER_UI3D},
    {"GuideLayer", &UIManager::guideLayer, 99998, LayerUtils::LAYER_UI},
    {"EffectLayer", &UIManager::effectLayer, 99999, LayerUtils::LAYER_UI},
    {"FpsLayer", &UIManager::fpsLayer, 1000000, LayerUtils::LAYER_UI},
};

// A camera of the scene's own is only made to see all that it has to.
void PrepareCamera(Ref<Camera>& camera, Object& root, const char* name, float depth,
                   std::initializer_list<int32_t> seen) {
  if (!camera) {
    camera = &Object::Create(name, &root).Add<Camera>();
    camera->isInterface = true;
    camera->clear = Camera::Clear::DepthOnly;
    // Starts from nothing, so that a new camera sees only the layers added below. Layers 5 and 8,
    // for example, would give 32 + 256 = 288. A scene's own camera keeps the bits it had.
    camera->cullingMask = 0;
    camera->depth = depth;
    camera->orthographic = true;
    camera->orthographicSize = 1;
  }
  for (int32_t layer : seen) camera->cullingMask |= 1 << layer;
  // Each open window stands 1500 units in front of the one before.
  camera->nearPlane = -1000;
  camera->farPlane = 1000;
}

// Leaves the child where it was when there is no interface or the layer is empty. A child without
// a rect is attached but not anchored. Without atOnce the anchors are set but not applied here, so
// the child's size may still be the old one when this returns.
void AddChild(Ref<DrawPanel> UIManager::* layer, Object& child, bool autoAnchor, bool atOnce) {
  UIManager* manager = UIManager::GetInst();
  if (!manager || !(manager->*layer)) return;
  Object& parent = (manager->*layer)->object;
  Engine::AttachChild(parent, child);
  Engine::UIRect* rect = child.Get<Engine::UIRect>();
  if (!autoAnchor || !rect) return;
  rect->SetAnchor(&parent);
  if (atOnce) rect->UpdateAnchors();
}

}  // namespace

// There are two ways to none: the global was never made, or the reference in it is empty.
UIManager* UIManager::GetInst() { return _inst.Exists() ? _inst->Get() : nullptr; }

UIManager& UIManager::Create() { return Object::Create("UIRoot").Add<UIManager>(); }

void UIManager::OnCreate() {
  *_inst = this;
  object.layer = Engine::interfaceLayer;
  if (!uiRoot) uiRoot = &object.GetOrAdd<UIRoot>();
  Object& root = uiRoot->object;
  // PrepareCamera makes a new one only if the root has none to give either.
  if (!uiCamera) uiCamera = uiRoot->GetCamera();
  using Layers = LayerUtils;
  // The interface's own camera comes first: the root takes it for its own.
  PrepareCamera(uiCamera, root, "UICamera", 10,
                {Layers::LAYER_UI, Layers::LAYER_UIKIT, Layers::LAYER_GUIDE_TOP_UI});
  PrepareCamera(ui3dCamera, root, "UI3dCamera", 11, {Layers::LAYER_UI3D});
  PrepareCamera(ui3dTopCamera, root, "UI3dTopCamera", 12, {Layers::LAYER_UI3D_TOP});

  // Reads the aspect of uiCamera, so the cameras have to be there first.
  MeasureScreen();
  for (const Layer& layer : layers) {
    Ref<DrawPanel>& panel = this->*layer.panel;
    // A panel that the scene didn't set is looked for by name below the root, and made only if
    // that fails. The engine layer is set just for these; the depth is set for all.
    if (!panel) {
      Object* place = root.FindChild(layer.name);
      if (!place) place = &Object::Create(layer.name, &root);
      place->SetLayerBelow(layer.layer);
      panel = &place->GetOrAdd<DrawPanel>();
    }
    panel->SetDepth(layer.depth);
  }
  GameInstance::SetUIEffectLayer(&effectLayer->object);
  // The topmost object is kept, as the component may stand on a child of it.
  Engine::KeepAcrossScenes(*object.Root());
}

void UIManager::MeasureScreen() {
  const Engine::Device& device = Engine::TheDevice();
  screenWidth = device.screenWidth;
  screenHeight = device.screenHeight;
  uiHeight = designHeight;
  // The height is fixed and the width follows the shape of the screen: an aspect of 2 gives 2160
  // by 1080.
  uiWidth = static_cast<int32_t>(std::nearbyint(uiCamera->Aspect() * static_cast<float>(designHeight)));
}

void UIManager::Update() {
  const Engine::Device& device = Engine::TheDevice();
  if (screenWidth == device.screenWidth && screenHeight == device.screenHeight) return;
  MeasureScreen();
  // Comes after the measuring, so that whatever reads the sizes during the refit finds the new
  // ones.
  if (PanelManager::Exists()) PanelManager::Instance().FitScreen();
}

Camera* UIManager::MainCamera() {
  // Since the reference is kept, a camera that ShowMap has disabled is still found here and can be
  // enabled again.
  if (!_mainCamera) {
    _mainCamera = Camera::Main();
    _mainTran = _mainCamera ? &_mainCamera->object : nullptr;
  }
  return _mainCamera;
}

void UIManager::ShowMainCameraActive(bool active) {
  UIManager* manager = GetInst();
  // Switches the whole object, where UICommonBgComponent::ShowMap switches only the camera on it.
  // Undoing one doesn't undo the other.
  if (Camera* camera = manager ? manager->MainCamera() : nullptr) camera->object.SetActive(active);
}

void UIManager::AddGuideChild(Object& child, bool autoAnchor) {
  AddChild(&UIManager::guideLayer, child, autoAnchor, true);
}
void UIManager::AddUIChild(Object& child, bool autoAnchor) {
  AddChild(&UIManager::uiLayer, child, autoAnchor, true);
}
void UIManager::AddSceneChild(Object& child, bool autoAnchor) {
  AddChild(&UIManager::sceneLayer, child, autoAnchor, false);
}

void UIManager::Show3DSceneUI() {
  if (UIManager* manager = GetInst()) manager->sceneLayer->object.SetActive(true);
}
void UIManager::Hide3DSceneUI() {
  if (UIManager* manager = GetInst()) manager->sceneLayer->object.SetActive(false);
}

void UIManager::Describe(Engine::Fields& fields) {
  fields("effectLayer", effectLayer);
  fields("guideLayer", guideLayer);
  fields("popLayer", popLayer);
  fields("uiLayer", uiLayer);
  fields("sceneLayer", sceneLayer);
  fields("ui3dLayer", ui3dLayer);
  fields("fpsLayer", fpsLayer);
  fields("uiRoot", uiRoot);
  fields("uiCamera", uiCamera);
  fields("ui3dCamera", ui3dCamera);
  fields("ui3dTopCamera", ui3dTopCamera);
}

}  // namespace HotFix_Project
