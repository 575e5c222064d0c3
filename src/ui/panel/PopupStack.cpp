/*
 * Takes windows through showing and hiding, with one entry for each in entries. Add shows a window
 * at once or puts it into _queue, which waits for the window in _showContext to leave.
 * ShowPanelPopup and HidePanelPopup start a way, by animation or by a short timer, and their Done
 * steps finish it. The handles are called before and after each way. Depth and z are handed out
 * from _showDepth and _showZPos, which are worked out again after windows have left, so a change
 * to one step has to keep the others' order.
 */
#include "ui/panel/PopupStack.h"

#include "Code/Framework/scene/SceneObjectUtils.h"
#include "engine/base/Round.h"
#include "ui/panel/PanelAnimations.h"
#include "ui/panel/PanelPopupHandles.h"

namespace HotFix_Project {

using Engine::DrawPanel, Engine::Object, Engine::Ref, Engine::Vector3;

namespace {

// What doesn't lie inside the window.
constexpr int32_t outside =
    PanelPopupShowMode::ADD_COMMON_BG | PanelPopupShowMode::HIDE_CAMERA | PanelPopupShowMode::AUTO_HIDE;

}  // namespace

const std::any& PanelPopupEffectParameter::GetParameter(int32_t key) const {
  // Static, because a reference to it is returned.
  static const std::any none;
  auto found = parameters.find(key);
  return found == parameters.end() ? none : found->second;
}

PopupStack::PopupStack(Handles handles, Rules rules)
    : rules(rules),
      _commonHandleArr(std::move(handles)),
      _showDepth(PanelConst::PANEL_INITIALIZE_COMMON_SHOW_DEPTH),
      _showZPos(PanelConst::PANEL_INITIALIZE_COMMON_SHOW_Z) {}

PopupStack::~PopupStack() = default;

// A window may be animated one way only. Showing asks with Close and hiding with Open, so a window
// of type Open comes with its animation and goes without one.
bool PopupStack::IsAnimated(const PanelPopupEffectParameter& entry, PanelAnimationTypeEnum otherWay) const {
  PanelAnimationTypeEnum type = entry.context->PanelAnim().AnimType;
  return entry.showMode & rules.animated && type != otherWay && type != PanelAnimationTypeEnum::None;
}

// Looks through the windows on the stack, not those in _queue. The entry is returned as a shared
// copy, which keeps it alive while a caller's handlers take it off the stack.
PopupStack::Entry PopupStack::Find(const Window& window) const {
  auto found = std::ranges::find(entries, &window, [](const Entry& entry) { return entry->context.get(); });
  return found == entries.end() ? nullptr : *found;
}

bool PopupStack::IsWaiting(const Window& window) const {
  return std::ranges::any_of(_queue, [&](const Entry& entry) { return entry->context.get() == &window; });
}

bool PopupStack::HasPanelPopup(const Window& window, bool isContainHiding) const {
  Entry entry = Find(window);
  return entry && (isContainHiding || !entry->isHiding);
}

bool PopupStack::PanelPopupIsHiding(const Window& window) const {
  Entry entry = Find(window);
  return entry && entry->isHiding;
}

bool PopupStack::IsGoing(const Object& part) const {
  return std::ranges::any_of(entries, [&](const Entry& entry) {
    return entry->isHiding && entry->context->go && part.IsBelow(entry->context->go);
  });
}

// Showing

void PopupStack::Add(const Entry& entry, PanelPopupShowQueueEnum panelShowType) {
  const std::shared_ptr<Window>& window = entry->context;
  entry->stack = this;
  if (DrawPanel* root = window->UIRootPanel()) root->ClearAnchors();
  SceneObjectUtils::SetParent(window->go, entry->uiParentTran, true);
  // It stays inactive until ShowPanelPopup, which for a window in the queue may be much later.
  window->go->SetActive(false);

  auto current = _showContext.lock();
  // A leading window that has left the stack counts as none, so the new one needn't wait for it.
  Entry shown = current ? Find(*current) : nullptr;
  if (!shown || panelShowType == PanelPopupShowQueueEnum::None) {
    // A None window doesn't take over the lead from one that is shown; the queue goes on waiting
    // for the latter.
    if (!shown && (rules.plainOnesLead || panelShowType != PanelPopupShowQueueEnum::None))
      _showContext = window;
    entries.push_back(entry);
    return ShowPanelPopup(entry);
  }
  if (panelShowType == PanelPopupShowQueueEnum::Last) {
    _queue.push_back(entry);
    return;
  }
  _queue.insert(_queue.begin(), entry);
  // When the present one is hiding already, the new one is first in the queue and follows anyway.
  if (panelShowType != PanelPopupShowQueueEnum::FirstAndShow || shown->isHiding) return;
  // The present one comes back after the new one.
  auto again = std::make_shared<PanelPopupEffectParameter>();
  again->context = shown->context;
  again->showMode = shown->showMode;
  again->uiLayer = shown->uiLayer;
  again->uiParentTran = shown->uiParentTran;
  again->parameters = shown->parameters;
  again->stack = this;
  _queue.insert(_queue.begin() + 1, std::move(again));
  HidePanelPopup(shown, false);
}

void PopupStack::ShowPanelPopup(const Entry& entry) {
  Window& window = *entry->context;
  Object& object = *window.go;
  DrawPanel* root = window.UIRootPanel();
  if (root) root->updateAnchors = Engine::UIRect::AnchorUpdate::WhenEnabled;
  if (object.layer != entry->uiLayer) LayerUtils::SetLayer(&object, entry->uiLayer, true);
  object.SetActive(true);
  if (root) root->SetAnchor(entry->uiParentTran);
  if (Engine::Widget* whole = window.UIRootWidget()) whole->SetAnchor(&object);
  // Has to come before the handles: the background works out its depth from panelShowDepth, which
  // is set here.
  Lift(*entry);

  ExecutePanelCommonHandle(&BasePanelPopupHandle::OnExecuteShowBefore, entry);
  window.showPanelBeforeAction();
  std::function<void()> done = Later(entry, &PopupStack::ShowPlayPanelAnimDone);
  BasePanelAnimation& animation = window.PanelAnim();
  if (IsAnimated(*entry, PanelAnimationTypeEnum::Close)) {
    animation.animParameter = AnimationParameter(*entry);
    animation.PlayAnim(&object, AnimationTime(*entry), false, std::move(done));
  } else {
    animation.StopAnim();
    // Without an animation the arrival still comes by timer, so the after steps don't run inside
    // the call that shows the window.
    entry->timer.Call(rules.shortStep, std::move(done));
  }
}

void PopupStack::ShowPlayPanelAnimDone(const Entry& entry) {
  ExecutePanelCommonHandle(&BasePanelPopupHandle::OnExecuteShowAfter, entry);
  // Full size, whatever scale the animation has ended on.
  if (entry->context->go) entry->context->go->SetLocalScale(1);
  entry->context->showPanelAfterAction();
}

// Hiding

bool PopupStack::RemovePanelPopup(Window& window, bool isImmediate, std::function<void()> removeActionDone) {
  // A window that merely waits is dropped from the queue, but the answer is false and
  // removeActionDone is not run, as it was never shown. The same answer is given for one that is
  // hiding already.
  std::erase_if(_queue, [&](const Entry& waiting) { return waiting->context.get() == &window; });
  Entry entry = Find(window);
  if (!entry || entry->isHiding) return false;
  entry->panelHidePopupDoneAction = std::move(removeActionDone);
  HidePanelPopup(entry, isImmediate);
  return true;
}

void PopupStack::HidePanelPopup(const Entry& entry, bool isImmediate) {
  Window& window = *entry->context;
  // Set before anything is called, so that a handler that removes the window again gets false and
  // doesn't start a second hiding.
  entry->isHiding = true;
  ExecutePanelCommonHandle(&BasePanelPopupHandle::OnExecuteHideBefore, entry);
  window.hidePanelBeforeAction();
  // A window hidden before it has arrived may have its show step pending here, and that must not
  // run in the middle of hiding.
  entry->timer.Cancel();
  std::function<void()> done = Later(entry, &PopupStack::HidePlayPanelAnimDone);
  BasePanelAnimation& animation = window.PanelAnim();
  if (!isImmediate && IsAnimated(*entry, PanelAnimationTypeEnum::Open)) {
    animation.PlayAnim(window.go, AnimationTime(*entry), true, std::move(done));
  } else {
    animation.StopAnim();
    entry->timer.Call(rules.shortStep, std::move(done));
  }
}

void PopupStack::HidePlayPanelAnimDone(const Entry& entry) {
  FinishHide(entry);
  // Off the list before the window's action runs, so the action finds the window gone and may show
  // things as usual.
  Forget(entry);
  ResetPanelDepthAndZ();
  entry->context->hidePanelAfterAction();
  if (entry->panelHidePopupDoneAction) entry->panelHidePopupDoneAction();
  // If an action above has shown another window of a queued type, Add has given that one the lead,
  // and the queue now waits for it.
  if (_showContext.lock() == entry->context) ShowNext();
}

void PopupStack::FinishHide(const Entry& entry) {
  entry->timer.Cancel();
  // While the window is still active and in its place, as the masks are looked for below its
  // object.
  ExecutePanelCommonHandle(&BasePanelPopupHandle::OnExecuteHideAfter, entry);
  Window& window = *entry->context;
  if (!window.go) return;
  if (DrawPanel* root = window.UIRootPanel()) root->ClearAnchors();
  window.go->SetActive(false);
  // Gives the panels their own depths back; otherwise the next Lift would add to the raised ones.
  Lower(*entry);
}

// Callers must pass an entry they hold themselves, not a reference into entries, which the erase
// would shift under them.
void PopupStack::Forget(const Entry& entry) { std::erase(entries, entry); }

void PopupStack::ShowNext() {
  _showContext.reset();
  if (_queue.empty()) return;
  Entry next = _queue.front();
  _queue.erase(_queue.begin());
  // A window whose object was destroyed while it waited is passed over, and the next in the queue
  // gets its turn.
  if (!next->context->go) return ShowNext();
  _showContext = next->context;
  entries.push_back(next);
  ShowPanelPopup(next);
}

// Ends a hiding at once that has already begun; other windows are left as they are. The action
// given to RemovePanelPopup isn't run on this way, and the window's own one runs if sendHideNotify
// is set.
bool PopupStack::ForceRemoveHidingPanelPopup(Window& window, bool sendHideNotify) {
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

void PopupStack::RemoveAllPanelPopup(bool cleanUp) {
  // Emptied first, so that no waiting window comes up while the others are taken down.
  const std::vector<Entry> waiting = std::exchange(_queue, {});
  _showContext.reset();
  Engine::Round round;
  for (const Entry& entry : std::vector(entries)) {
    // The loop walks a copy, because handlers may remove windows that are still to come; those are
    // skipped here.
    if (std::ranges::find(entries, entry) == entries.end()) continue;
    Window& window = *entry->context;
    // One that is hiding already has had its before steps, and gets just the rest.
    if (!entry->isHiding) {
      round.Call([&] { ExecutePanelCommonHandle(&BasePanelPopupHandle::OnExecuteHideBefore, entry); });
      round.Call([&] { window.hidePanelBeforeAction(); });
    }
    window.PanelAnim().StopAnim();
    round.Call([&] { FinishHide(entry); });
    Forget(entry);
    round.Call([&] { window.hidePanelAfterAction(); });
    if (cleanUp) window.Dispose();
  }
  if (cleanUp)
    for (const Entry& entry : waiting)  // some had shown before, and are gone by now
      if (entry->context->go) entry->context->Dispose();
  if (entries.empty()) {
    _showDepth = PanelConst::PANEL_INITIALIZE_COMMON_SHOW_DEPTH;
    _showZPos = PanelConst::PANEL_INITIALIZE_COMMON_SHOW_Z;
  } else {
    ResetPanelDepthAndZ();  // a handler has shown something
  }
  round.End();
}

// The entry is held weakly: a timer or animation that ends after the entry is gone does nothing.
// The stack itself is a plain pointer and must outlive the call.
std::function<void()> PopupStack::Later(const Entry& entry, void (PopupStack::*step)(const Entry&)) {
  return [=, this, held = std::weak_ptr(entry)] {
    if (Entry shown = held.lock()) (this->*step)(shown);
  };
}

// Depth

void PopupStack::Lift(PanelPopupEffectParameter& entry) {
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

void PopupStack::Lower(PanelPopupEffectParameter& entry) {
  for (const Ref<DrawPanel>& panel : std::exchange(entry.lifted, {}))
    if (panel) panel->SetDepth(panel->Depth() - entry.panelShowDepth);
  MoveZ(entry, -entry.panelShowZPos);
}

void PopupStack::MoveZ(const PanelPopupEffectParameter& entry, int32_t way) {
  DrawPanel* root = entry.context->UIRootPanel();
  if (!root) return;
  Vector3 place = root->object.LocalPosition();
  // On this layer z is kept at 0, so the steps have no effect there.
  bool isFlat = root->object.layer == LayerUtils::LAYER_UI3D;
  place.z = isFlat ? 0 : place.z + static_cast<float>(way);
  root->object.SetLocalPosition(place);
}

// Deals out z anew from the start, which closes the gaps of windows that have left. Depths stay as
// they are, and _showDepth falls back to the greatest in use: with 100 and 300 left of four
// windows, the next Lift goes on from 300.
void PopupStack::ResetPanelDepthAndZ() {
  std::vector<Entry> list = entries;
  std::ranges::stable_sort(list, std::greater(), [](const Entry& entry) { return entry->panelShowZPos; });
  _showDepth = PanelConst::PANEL_INITIALIZE_COMMON_SHOW_DEPTH;
  _showZPos = PanelConst::PANEL_INITIALIZE_COMMON_SHOW_Z;
  for (const Entry& entry : list) {
    _showDepth = std::max(_showDepth, entry->panelShowDepth);
    int32_t before = std::exchange(entry->panelShowZPos, _showZPos);
    Object* object = entry->context->go;
    if (object && object->layer != entry->uiLayer) LayerUtils::SetLayer(object, entry->uiLayer, true);
    // Moved by the difference, so the root keeps what it had of its own: from -300 to -100 it
    // shifts by 200.
    MoveZ(*entry, _showZPos - before);
    _showZPos += PanelConst::PANEL_Z_INCREAMENT;
  }
}

void PopupStack::BringToFront(Window& window) {
  Entry entry = Find(window);
  if (!entry) return;
  window.go->SetAsLastSibling();  // some windows give themselves the same depth
  if (entry->panelShowDepth == _showDepth) return;
  // Lower needs the old panelShowDepth, which Lift overwrites, so the order can't be turned round.
  Lower(*entry);
  Lift(*entry);
  ResetPanelDepthAndZ();  // windows that take turns would wander out of the camera's sight
}

// The topmost window

PopupStack::Window* PopupStack::GetTopPanelContext(const Window* except) const {
  const PanelPopupEffectParameter* top = nullptr;
  for (const Entry& entry : entries) {
    const BasePanelAnimation& animation = entry->context->PanelAnim();
    // A window on its way in or out isn't counted, whether it moves by animation or waits for its
    // timer.
    bool isMoving = entry->timer.IsPending() || animation.IsPlayingForward() || animation.IsPlayingReverse();
    if (entry->context.get() == except || isMoving || entry->isHiding || entry->isAway) continue;
    if (!top || entry->panelShowDepth > top->panelShowDepth) top = entry.get();
  }
  return top ? top->context.get() : nullptr;
}

bool PopupStack::CloseTopPanelPopup(const Window* except) {
  Window* top = GetTopPanelContext(except);
  if (!top) return false;
  // With nothing set for a tap on the mask, the window is simply removed. Otherwise it decides for
  // itself, so true means that a window was asked, not that it has closed.
  if (top->OnClickMask.Empty()) {
    RemovePanelPopup(*top);
  } else {
    top->OnClickMask();
  }
  return true;
}

void PopupStack::FitScreen() {
  using Engine::UIRect;
  for (const Entry& entry : std::vector(entries)) {
    Object* window = entry->context->go;
    if (!window) continue;
    const Engine::Vector3 place = window->LocalPosition();
    // These update their anchors when they are enabled, so a change of the screen has to be passed
    // on by hand. ShowPanelPopup sets the window's root to this.
    for (UIRect* rect : window->GetAllBelow<UIRect>(true))
      if (rect->updateAnchors == UIRect::AnchorUpdate::WhenEnabled) rect->UpdateAnchors();
    if (entry->isAway) window->SetLocalPosition(place);  // it waits out of the screen
  }
}

// Handles

void PopupStack::ExecutePanelCommonHandle(HandleCall call, const Entry& entry) {
  // For a window that is away, the outside handles have had their hide steps already, so hiding it
  // now must not call them again. Its masks are still served.
  ExecutePanelCommonHandle(call, entry, entry->isAway ? entry->showMode & ~outside : entry->showMode);
}
void PopupStack::ExecutePanelCommonHandle(HandleCall call, const Entry& entry, int32_t showMode) {
  for (const auto& handle : _commonHandleArr)
    if (handle->PanelShowMode & showMode) (*handle.*call)(*entry->context, *entry);
}

void PopupStack::SetPanelPopupAway(Window& window, bool isAway) {
  Entry entry = Find(window);
  if (!entry || entry->isAway == isAway || entry->isHiding) return;
  entry->isAway = isAway;
  using Handle = BasePanelPopupHandle;
  bool isComing = entry->timer.IsPending() || window.PanelAnim().IsPlayingForward();
  int32_t showMode = entry->showMode & outside;
  // The mode is passed explicitly, because isAway is set by now and the shorter call would leave
  // out the very bits that are meant.
  ExecutePanelCommonHandle(isAway ? &Handle::OnExecuteHideBefore : &Handle::OnExecuteShowBefore, entry,
                           showMode);
  // A window that is still on its way gets the rest when it arrives.
  if (isAway || !isComing)
    ExecutePanelCommonHandle(isAway ? &Handle::OnExecuteHideAfter : &Handle::OnExecuteShowAfter, entry,
                             showMode);
}

void PopupStack::UpdatePanelCommonHandle(Window& window, int32_t showMode, std::any commonParameter) {
  Entry entry = Find(window);
  if (!entry) return;
  // Kept in the entry even if no handle is up at the moment, for the next show step to read.
  // Handles look under their own bit, so showMode has to be a single one.
  entry->parameters[showMode] = std::move(commonParameter);
  for (const auto& handle : _commonHandleArr)
    if (handle->PanelShowMode & showMode) handle->Update(window, *entry);
}

}  // namespace HotFix_Project
