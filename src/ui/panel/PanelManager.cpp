/*
 * Puts windows on the popup stack that PanelManager derives from. AddPanelPopup looks up the
 * wanted layer in a fixed table, which yields the parent object and the engine layer, packs both
 * with the window, its show mode and parameters into one entry, and passes that to Add with the
 * wanted place in the queue.
 */
#include "ui/panel/PanelManager.h"

#include "Code/Framework/scene/SceneObjectUtils.h"
#include "ui/panel/PanelPopupHandles.h"
#include "ui/panel/UIManager.h"

namespace HotFix_Project {

using Engine::DrawPanel, Engine::Ref;

namespace {

// The root is a pointer to a member of UIManager, so the table can be constexpr and is applied to
// the current instance at each call.
struct Layer {
  int32_t type;
  Ref<DrawPanel> UIManager::* root;
  int32_t engineLayer;
};
constexpr Layer layers[] = {
    {PanelUILayerType::PANEL_UI_LAYER_EFFECT, &UIManager::effectLayer, LayerUtils::LAYER_UI},
    {PanelUILayerType::PANEL_UI_LAYER_GUIDE, &UIManager::guideLayer, LayerUtils::LAYER_UI},
    {PanelUILayerType::PANEL_UI_LAYER_POPUP, &UIManager::popLayer, LayerUtils::LAYER_UI},
    {PanelUILayerType::PANEL_UI_LAYER_DEFAULT, &UIManager::uiLayer, LayerUtils::LAYER_UI},
    {PanelUILayerType::PANEL_UI_LAYER_SCENE, &UIManager::sceneLayer, LayerUtils::LAYER_UI},
    {PanelUILayerType::PANEL_UI_3D_LAYER, &UIManager::ui3dLayer, LayerUtils::LAYER_UI3D},
};

}  // namespace

PanelManager::PanelManager()
    : PopupStack(MakePanelPopupHandles(), {PanelPopupShowMode::ANIMATED, 0.01f, true}) {}

void PanelManager::AddPanelPopup(std::shared_ptr<Window> window, int32_t showMode, int32_t uiLayer,
                                 PanelPopupShowQueueEnum panelShowType, PanelShowModes parameters) {
  // A window that has no object, is on the stack or already waits is ignored silently. The pointer
  // itself must not be null.
  if (!window->go || Find(*window) || IsWaiting(*window)) return;
  UIManager* manager = UIManager::GetInst();
  auto layer = std::ranges::find(layers, uiLayer, &Layer::type);
  // A missing UIManager ends here too, before anything has been added to the stack.
  if (!manager || layer == std::end(layers))
    throw std::logic_error("There is no such layer of the interface");

  auto entry = std::make_shared<PanelPopupEffectParameter>();
  entry->context = std::move(window);
  entry->showMode = showMode;
  entry->uiLayer = layer->engineLayer;
  entry->uiParentTran = &(manager->*layer->root)->object;
  entry->parameters = std::move(parameters);
  Add(entry, panelShowType);
}

}  // namespace HotFix_Project
