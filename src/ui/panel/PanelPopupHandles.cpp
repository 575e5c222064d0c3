/*
 * Gives windows what they asked to have around them: masks that catch touches, one shared
 * background, the map's camera off, a timer that closes them. The handles keep no window alive; a
 * mask is found again by its name below the window, a background or a timer by the window's id.
 * PopupStack calls each handle whose bit is in the window's mode, before and after it shows and
 * before and after it hides. What a show step has set up, the matching hide step takes down.
 */
#include "ui/panel/PanelPopupHandles.h"

#include "Code/Framework/resources/ResourcesManager.h"
#include "engine/draw/Camera.h"
#include "engine/input/TouchRouter.h"
#include "ui/panel/PanelManager.h"
#include "ui/panel/UICommonBgComponent.h"
#include "ui/panel/UIManager.h"

namespace HotFix_Project {

using Engine::Object, Engine::TouchEvents;

namespace {

// What the panel told the handle, or a usual value where it told nothing. Something else is a mistake.
template <class T>
T Told(const PanelPopupEffectParameter& parameter, int32_t bit, T usual) {
  // The type inside has to be exactly T. A double 2.0 told to AUTO_HIDE, which asks for a float,
  // makes any_cast throw std::bad_any_cast, so it must be 2.0f.
  const std::any& value = parameter.GetParameter(bit);
  return value.has_value() ? std::any_cast<T>(value) : usual;
}

// One background serves all windows that want one. It shows what the last entry of
// _commonBgInfoList asks for, and it is unloaded when the list runs empty.
class AddCommonBgPanelHandle : public BasePanelPopupHandle {
 public:
  AddCommonBgPanelHandle() : BasePanelPopupHandle(PanelPopupShowMode::ADD_COMMON_BG) {}

  void OnExecuteShowBefore(BasePanelShowWindow& window, Parameter& parameter) override {
    if (!window.go) return;
    CommonBgInfo info = Told(parameter, PanelShowMode, CommonBgInfo{});
    // When no background can be made the window shows without one and isn't listed, so hiding it
    // later finds nothing to erase. _component stays null, and the next window tries again.
    if (!_component && !MakeBackground(parameter.uiParentTran)) return;
    Shown shown{std::move(info), window.PanelShowId, parameter.panelShowDepth - depthBelowWindow,
                parameter.context};
    // Sorted by depth and not by arrival, since a window that was away comes back at its old
    // depth. With 95 and 195 listed, one that returns at 145 goes between them, and 195 is still
    // the one displayed.
    auto place = std::ranges::upper_bound(_commonBgInfoList, shown.depth, {}, &Shown::depth);
    _commonBgInfoList.insert(place, std::move(shown));
    ShowNewest();
  }

  void OnExecuteHideAfter(BasePanelShowWindow& window, Parameter&) override {
    if (!std::erase_if(_commonBgInfoList, [&](const Shown& shown) { return shown.id == window.PanelShowId; }))
      return;
    if (!_commonBgInfoList.empty()) return ShowNewest();
    if (!_component) return;
    _component->HideBackground();
    Object& background = _component->object;
    // Once this is null, the next window that wants a background loads a new one. The object was
    // taken from the component before, as Unload still needs it.
    _component = nullptr;
    ResourcesManager::Unload(path, &background, true);
  }

  void Update(BasePanelShowWindow& window, Parameter& parameter) override {
    auto shown = std::ranges::find(_commonBgInfoList, window.PanelShowId, &Shown::id);
    // A window that is away isn't listed. Its new value already lies in the entry's parameters,
    // where OnExecuteShowBefore reads it when the window returns.
    if (shown == _commonBgInfoList.end()) return;
    shown->info = Told(parameter, PanelShowMode, CommonBgInfo{});
    // A lower window's change is just noted; it is displayed when those above have gone.
    if (std::next(shown) == _commonBgInfoList.end()) ShowNewest();
  }

 private:
  static constexpr int32_t depthBelowWindow = 5;
  static constexpr const char* path = "Res/Prefabs/UI/Common/Component/CommonBackground.prefab";
  struct Shown {
    CommonBgInfo info;
    int32_t id, depth;
    std::weak_ptr<BasePanelShowWindow> window;
  };

  bool MakeBackground(Object* layer) {
    Object* background = ResourcesManager::LoadSceneObject(path, true);
    _component = background ? background->Get<UICommonBgComponent>() : nullptr;
    if (!_component) {
      Engine::Destroy(background);
      return false;
    }
    background->name = "CommonPanelBg";
    Engine::AttachChild(*layer, *background);
    background->SetLocalPosition(PanelConst::UI_LAYER_ENABLE_POS);
    _component->Fit(*layer);
    _component->ShowBackground();
    _component->onTap = {this, &AddCommonBgPanelHandle::OnClickBtn};
    return true;
  }

  void ShowNewest() {
    const Shown& newest = _commonBgInfoList.back();
    auto window = newest.window.lock();
    _component->Show(newest.info, newest.depth, window ? window->go.Get() : nullptr);
  }

  void OnClickBtn() {
    if (_commonBgInfoList.empty()) return;
    auto window = _commonBgInfoList.back().window.lock();
    if (window && window->MaskInteractive) window->OnClickMask();
  }

  Engine::Ref<UICommonBgComponent> _component;  // none while no window wants it
  std::vector<Shown> _commonBgInfoList;         // the topmost window's last
};

// The map is still drawn while the window moves: the camera goes off after the window has arrived,
// and on again before it starts to leave.
class PanelHideCameraHandle : public BasePanelPopupHandle {
 public:
  PanelHideCameraHandle() : BasePanelPopupHandle(PanelPopupShowMode::HIDE_CAMERA) {}
  void OnExecuteShowAfter(BasePanelShowWindow&, Parameter&) override { Show(false); }
  void OnExecuteHideBefore(BasePanelShowWindow&, Parameter&) override { Show(true); }

 private:
  static void Show(bool isShown) {
    UIManager* manager = UIManager::GetInst();
    if (Engine::Camera* camera = manager ? manager->MainCamera() : nullptr) camera->SetEnabled(isShown);
  }
};

}  // namespace

void AddMaskPanelHandle::OnExecuteShowAfter(BasePanelShowWindow& window,
                                            PanelPopupEffectParameter& parameter) {
  if (!window.go) return;
  bool canClick = Told(parameter, PanelShowMode, true);
  Object* mask = ResourcesManager::LoadSceneObject(path, true);
  if (!mask) return;
  // OnExecuteHideAfter finds the mask by this name.
  mask->name = name;
  Engine::AttachChild(*window.go, *mask);
  if (Engine::UIRect* rect = mask->Get<Engine::UIRect>()) {
    // Its edge must not show while the window trembles.
    rect->SetAnchor(window.go, -2, -2, 2, 2);
    rect->UpdateAnchors();
  }
  PopupMask& taps = mask->GetOrAdd<PopupMask>();
  // GetOrAdd may hand back a component that has been used before. Cleared first, a mask that was
  // told false can't answer with an old tap.
  taps.onTap = nullptr;
  // Masks may outlive the manager that has put them there.
  if (canClick)
    taps.onTap = [handle = Engine::Ref(this), held = std::weak_ptr(parameter.context)] {
      auto shown = held.lock();
      if (handle && shown && handle->Answers(*shown)) shown->OnClickMask();
    };
  taps.takesDrags = isDark;
}

void AddMaskPanelHandle::OnExecuteHideAfter(BasePanelShowWindow& window, PanelPopupEffectParameter&) {
  // The window's object may be gone by now, and then there is nothing left to look through.
  Object* mask = window.go ? window.go->FindChild(name) : nullptr;
  if (!mask) return;
  if (PopupMask* taps = mask->Get<PopupMask>()) taps->onTap = nullptr;
  ResourcesManager::Unload(path, mask, true);
}

void AutoHidePanelHandle::OnExecuteShowAfter(BasePanelShowWindow& window,
                                             PanelPopupEffectParameter& parameter) {
  float seconds = Told(parameter, PanelShowMode, 0.0f);
  // Told nothing, zero or less, the window stays until something else closes it.
  if (seconds <= 0) return;
  // A window that goes away and returns gets its whole time again: told 3 seconds and sent away
  // after 2, it stays 3 more once it is back. The window is held weakly, so the timer doesn't keep
  // it alive.
  timers[window.PanelShowId].Call(seconds,
                                  [stack = parameter.stack, held = std::weak_ptr(parameter.context)] {
                                    if (auto shown = held.lock()) stack->RemovePanelPopup(*shown);
                                  });
}
void AutoHidePanelHandle::OnExecuteHideAfter(BasePanelShowWindow& window, PanelPopupEffectParameter&) {
  timers.erase(window.PanelShowId);
}

std::vector<std::unique_ptr<BasePanelPopupHandle>> MakePanelPopupHandles() {
  using Mode = PanelPopupShowMode;
  const std::string res = PanelConst::PANEL_RES_PATH;
  std::vector<std::unique_ptr<BasePanelPopupHandle>> handles;
  // The handle keeps the name as a bare pointer, so it has to be a literal or live as long. The
  // two masks need different names, or a window with both would take off the wrong one.
  handles.push_back(std::make_unique<AddMaskPanelHandle>(Mode::ADD_MASK, res + "Common/Component/Mask.prefab",
                                                         "PopupMaskAction", false));
  handles.push_back(std::make_unique<AddMaskPanelHandle>(
      Mode::ADD_BLACK_MASK, res + "Common/Component/BlackMask.prefab", "PopupBlackMaskAction", true));
  handles.push_back(std::make_unique<AddCommonBgPanelHandle>());
  handles.push_back(std::make_unique<PanelHideCameraHandle>());
  handles.push_back(std::make_unique<AutoHidePanelHandle>(Mode::AUTO_HIDE));
  return handles;
}

}  // namespace HotFix_Project
