#include "ui/panel/PanelManager.h"

#include "Code/Framework/scene/SceneObjectUtils.h"
#include "ui/panel/PanelAnimations.h"
#include "ui/panel/PanelPopupHandles.h"
#include "ui/panel/UIManager.h"

namespace HotFix_Project {

using Engine::DrawPanel, Engine::Object, Engine::Ref, Engine::Vector3;

namespace {

constexpr float shortStep = 0.01f;  // seconds, of a show or hide without animation
// What doesn't lie inside the window.
constexpr int32_t outside =
    PanelPopupShowMode::ADD_COMMON_BG | PanelPopupShowMode::HIDE_CAMERA | PanelPopupShowMode::AUTO_HIDE;

struct Layer {
  int32_t type;
  Ref<DrawPanel> UIManager::*root;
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

bool IsAnimated(const PanelPopupEffectParameter& entry, PanelAnimationTypeEnum otherWay) {
  return entry.showMode & PanelPopupShowMode::ANIMATED && entry.context->PanelAnim().AnimType != otherWay;
}

}  // namespace

const std::any& PanelPopupEffectParameter::GetParameter(int32_t key) const {
  static const std::any none;
  auto found = parameters.find(key);
  return found == parameters.end() ? none : found->second;
}

PanelManager::PanelManager()
    : _commonHandleArr(MakePanelPopupHandles()),
      _showDepth(PanelConst::PANEL_INITIALIZE_COMMON_SHOW_DEPTH),
      _showZPos(PanelConst::PANEL_INITIALIZE_COMMON_SHOW_Z) {}

PanelManager::~PanelManager() = default;

PanelManager::Entry PanelManager::Find(const Window& window) const {
  auto found = std::ranges::find(entries, &window, [](const Entry& entry) { return entry->context.get(); });
  return found == entries.end() ? nullptr : *found;
}

bool PanelManager::HasPanelPopup(const Window& window, bool isContainHiding) const {
  Entry entry = Find(window);
  return entry && (isContainHiding || !entry->isHiding);
}

bool PanelManager::PanelPopupIsHiding(const Window& window) const {
  Entry entry = Find(window);
  return entry && entry->isHiding;
}

// Showing

void PanelManager::AddPanelPopup(std::shared_ptr<Window> window, int32_t showMode, int32_t uiLayer,
                                 PanelPopupShowQueueEnum panelShowType, PanelShowModes parameters) {
  if (!window->go || Find(*window)) return;
  UIManager* manager = UIManager::GetInst();
  auto layer = std::ranges::find(layers, uiLayer, &Layer::type);
  if (!manager || layer == std::end(layers))
    throw std::logic_error("There is no such layer of the interface");

  auto entry = std::make_shared<PanelPopupEffectParameter>();
  entry->context = window;
  entry->showMode = showMode;
  entry->uiLayer = layer->engineLayer;
  entry->uiParentTran = &(manager->*layer->root)->object;
  entry->parameters = std::move(parameters);
  if (DrawPanel* root = window->UIRootPanel()) root->ClearAnchors();
  SceneObjectUtils::SetParent(window->go, entry->uiParentTran, true);
  window->go->SetActive(false);

  auto current = _showContext.lock();
  Entry shown = current ? Find(*current) : nullptr;
  if (!shown || panelShowType == PanelPopupShowQueueEnum::None) {
    if (!shown) _showContext = window;
    entries.push_back(entry);
    return ShowPanelPopup(entry);
  }
  if (panelShowType == PanelPopupShowQueueEnum::Last) {
    _queue.push_back(entry);
    return;
  }
  _queue.insert(_queue.begin(), entry);
  if (panelShowType != PanelPopupShowQueueEnum::FirstAndShow || shown->isHiding) return;
  // The present one comes back after the new one.
  auto again = std::make_shared<PanelPopupEffectParameter>();
  again->context = shown->context;
  again->showMode = shown->showMode;
  again->uiLayer = shown->uiLayer;
  again->uiParentTran = shown->uiParentTran;
  again->parameters = shown->parameters;
  _queue.insert(_queue.begin() + 1, std::move(again));
  HidePanelPopup(shown, false);
}

void PanelManager::ShowPanelPopup(const Entry& entry) {
  Window& window = *entry->context;
  Object& object = *window.go;
  DrawPanel* root = window.UIRootPanel();
  if (root) root->updateAnchors = Engine::UIRect::AnchorUpdate::WhenEnabled;
  if (object.layer != entry->uiLayer) LayerUtils::SetLayer(&object, entry->uiLayer, true);
  object.SetActive(true);
  if (root) root->SetAnchor(entry->uiParentTran);
  if (Engine::Widget* whole = window.UIRootWidget()) whole->SetAnchor(&object);
  Lift(*entry);

  ExecutePanelCommonHandle(&BasePanelPopupHandle::OnExecuteShowBefore, entry);
  window.showPanelBeforeAction();
  std::function<void()> done = Later(entry, &PanelManager::ShowPlayPanelAnimDone);
  BasePanelAnimation& animation = window.PanelAnim();
  if (IsAnimated(*entry, PanelAnimationTypeEnum::Close)) {
    animation.animParameter = entry->GetParameter(PanelPopupShowMode::ANIMATED);
    animation.PlayAnim(&object, animation.AnimTime, false, std::move(done));
  } else {
    animation.StopAnim();
    entry->timer.Call(shortStep, std::move(done));
  }
}

void PanelManager::ShowPlayPanelAnimDone(const Entry& entry) {
  ExecutePanelCommonHandle(&BasePanelPopupHandle::OnExecuteShowAfter, entry);
  if (entry->context->go) entry->context->go->SetLocalScale(1);
  entry->context->showPanelAfterAction();
}

// Hiding

bool PanelManager::RemovePanelPopup(Window& window, bool isImmediate,
                                    std::function<void()> removeActionDone) {
  Entry entry = Find(window);
  if (!entry || entry->isHiding) return false;
  entry->panelHidePopupDoneAction = std::move(removeActionDone);
  HidePanelPopup(entry, isImmediate);
  return true;
}

void PanelManager::HidePanelPopup(const Entry& entry, bool isImmediate) {
  Window& window = *entry->context;
  entry->isHiding = true;
  ExecutePanelCommonHandle(&BasePanelPopupHandle::OnExecuteHideBefore, entry);
  window.hidePanelBeforeAction();
  entry->timer.Cancel();
  std::function<void()> done = Later(entry, &PanelManager::HidePlayPanelAnimDone);
  BasePanelAnimation& animation = window.PanelAnim();
  if (!isImmediate && IsAnimated(*entry, PanelAnimationTypeEnum::Open)) {
    animation.PlayAnim(window.go, animation.AnimTime, true, std::move(done));
  } else {
    animation.StopAnim();
    entry->timer.Call(shortStep, std::move(done));
  }
}

void PanelManager::HidePlayPanelAnimDone(const Entry& entry) {
  FinishHide(entry);
  Forget(entry);
  ResetPanelDepthAndZ();
  entry->context->hidePanelAfterAction();
  if (entry->panelHidePopupDoneAction) entry->panelHidePopupDoneAction();
  if (_showContext.lock() == entry->context) ShowNext();
}

void PanelManager::FinishHide(const Entry& entry) {
  entry->timer.Cancel();
  ExecutePanelCommonHandle(&BasePanelPopupHandle::OnExecuteHideAfter, entry);
  Window& window = *entry->context;
  if (!window.go) return;
  if (DrawPanel* root = window.UIRootPanel()) root->ClearAnchors();
  window.go->SetActive(false);
  Lower(*entry);
}

void PanelManager::Forget(const Entry& entry) { std::erase(entries, entry); }

void PanelManager::ShowNext() {
  _showContext.reset();
  if (_queue.empty()) return;
  Entry next = _queue.front();
  _queue.erase(_queue.begin());
  if (!next->context->go) return ShowNext();
  _showContext = next->context;
  entries.push_back(next);
  ShowPanelPopup(next);
}

bool PanelManager::ForceRemoveHidingPanelPopup(Window& window, bool sendHideNotify) {
  Entry entry = Find(window);
  if (!entry || !entry->isHiding) return false;
  window.PanelAnim().StopAnim();
  FinishHide(entry);
  Forget(entry);
  ResetPanelDepthAndZ();
  if (sendHideNotify) window.hidePanelAfterAction();
  if (_showContext.lock() == entry->context) ShowNext();
  return true;
}

void PanelManager::RemoveAllPanelPopup(bool cleanUp) {
  _queue.clear();
  _showContext.reset();
  for (const Entry& entry : std::vector(entries)) {
    if (std::ranges::find(entries, entry) == entries.end()) continue;
    Window& window = *entry->context;
    if (!entry->isHiding) {
      ExecutePanelCommonHandle(&BasePanelPopupHandle::OnExecuteHideBefore, entry);
      window.hidePanelBeforeAction();
    }
    window.PanelAnim().StopAnim();
    FinishHide(entry);
    Forget(entry);
    window.hidePanelAfterAction();
    if (cleanUp) window.Dispose();
  }
  if (entries.empty()) {
    _showDepth = PanelConst::PANEL_INITIALIZE_COMMON_SHOW_DEPTH;
    _showZPos = PanelConst::PANEL_INITIALIZE_COMMON_SHOW_Z;
  } else {
    ResetPanelDepthAndZ();  // a handler has shown something
  }
}

std::function<void()> PanelManager::Later(const Entry& entry, void (PanelManager::*step)(const Entry&)) {
  return [=, this, held = std::weak_ptr(entry)] {
    if (Entry shown = held.lock()) (this->*step)(shown);
  };
}

// Depth

void PanelManager::Lift(PanelPopupEffectParameter& entry) {
  _showDepth += PanelConst::PANEL_DEPTH_INCREMENT;
  _showZPos += PanelConst::PANEL_Z_INCREAMENT;
  entry.panelShowDepth = _showDepth;
  entry.panelShowZPos = _showZPos;
  entry.lifted.clear();
  for (DrawPanel* panel : entry.context->AllUIPanels()) {
    panel->SetDepth(panel->Depth() + _showDepth);
    entry.lifted.push_back(panel);
  }
  MoveZ(entry, _showZPos);
}

void PanelManager::Lower(PanelPopupEffectParameter& entry) {
  for (const Ref<DrawPanel>& panel : std::exchange(entry.lifted, {}))
    if (panel) panel->SetDepth(panel->Depth() - entry.panelShowDepth);
  MoveZ(entry, -entry.panelShowZPos);
}

void PanelManager::MoveZ(const PanelPopupEffectParameter& entry, int32_t way) {
  DrawPanel* root = entry.context->UIRootPanel();
  if (!root) return;
  Vector3 place = root->object.LocalPosition();
  bool isFlat = root->object.layer == LayerUtils::LAYER_UI3D;
  place.z = isFlat ? 0 : place.z + static_cast<float>(way);
  root->object.SetLocalPosition(place);
}

void PanelManager::ResetPanelDepthAndZ() {
  std::vector<Entry> list = entries;
  std::ranges::stable_sort(list, std::greater(), [](const Entry& entry) { return entry->panelShowZPos; });
  _showDepth = PanelConst::PANEL_INITIALIZE_COMMON_SHOW_DEPTH;
  _showZPos = PanelConst::PANEL_INITIALIZE_COMMON_SHOW_Z;
  for (const Entry& entry : list) {
    _showDepth = std::max(_showDepth, entry->panelShowDepth);
    int32_t before = std::exchange(entry->panelShowZPos, _showZPos);
    Object* object = entry->context->go;
    if (object && object->layer != entry->uiLayer) LayerUtils::SetLayer(object, entry->uiLayer, true);
    MoveZ(*entry, _showZPos - before);
    _showZPos += PanelConst::PANEL_Z_INCREAMENT;
  }
}

void PanelManager::BringToFront(Window& window) {
  Entry entry = Find(window);
  if (!entry) return;
  window.go->SetAsLastSibling();  // some windows give themselves the same depth
  if (entry->panelShowDepth == _showDepth) return;
  Lower(*entry);
  Lift(*entry);
  ResetPanelDepthAndZ();  // windows that take turns would wander out of the camera's sight
}

// The topmost window

PanelManager::Window* PanelManager::GetTopPanelContext(const Window* except) const {
  const PanelPopupEffectParameter* top = nullptr;
  for (const Entry& entry : entries) {
    const BasePanelAnimation& animation = entry->context->PanelAnim();
    bool isMoving = entry->timer.IsPending() || animation.IsPlayingForward() || animation.IsPlayingReverse();
    if (entry->context.get() == except || isMoving || entry->isHiding || entry->isAway) continue;
    if (!top || entry->panelShowDepth > top->panelShowDepth) top = entry.get();
  }
  return top ? top->context.get() : nullptr;
}

bool PanelManager::CloseTopPanelPopup(const Window* except) {
  Window* top = GetTopPanelContext(except);
  if (!top) return false;
  if (top->OnClickMask.Empty()) {
    RemovePanelPopup(*top);
  } else {
    top->OnClickMask();
  }
  return true;
}

void PanelManager::FitScreen() {
  using Engine::UIRect;
  for (const Entry& entry : std::vector(entries)) {
    Object* window = entry->context->go;
    if (!window) continue;
    const Engine::Vector3 place = window->LocalPosition();
    for (UIRect* rect : window->GetAllBelow<UIRect>(true))
      if (rect->updateAnchors == UIRect::AnchorUpdate::WhenEnabled) rect->UpdateAnchors();
    if (entry->isAway) window->SetLocalPosition(place);  // it waits out of the screen
  }
}

// Handles

void PanelManager::ExecutePanelCommonHandle(HandleCall call, const Entry& entry) {
  ExecutePanelCommonHandle(call, entry, entry->isAway ? entry->showMode & ~outside : entry->showMode);
}
void PanelManager::ExecutePanelCommonHandle(HandleCall call, const Entry& entry, int32_t showMode) {
  for (const auto& handle : _commonHandleArr)
    if (handle->PanelShowMode & showMode) (*handle.*call)(*entry->context, *entry);
}

void PanelManager::SetPanelPopupAway(Window& window, bool isAway) {
  Entry entry = Find(window);
  if (!entry || entry->isAway == isAway || entry->isHiding) return;
  entry->isAway = isAway;
  using Handle = BasePanelPopupHandle;
  bool isComing = entry->timer.IsPending() || window.PanelAnim().IsPlayingForward();
  int32_t showMode = entry->showMode & outside;
  ExecutePanelCommonHandle(isAway ? &Handle::OnExecuteHideBefore : &Handle::OnExecuteShowBefore, entry,
                           showMode);
  // A window that is still on its way gets the rest when it arrives.
  if (isAway || !isComing)
    ExecutePanelCommonHandle(isAway ? &Handle::OnExecuteHideAfter : &Handle::OnExecuteShowAfter, entry,
                             showMode);
}

void PanelManager::UpdatePanelCommonHandle(Window& window, int32_t showMode, std::any commonParameter) {
  Entry entry = Find(window);
  if (!entry) return;
  entry->parameters[showMode] = std::move(commonParameter);
  for (const auto& handle : _commonHandleArr)
    if (handle->PanelShowMode & showMode) handle->Update(window, *entry);
}

}  // namespace HotFix_Project
