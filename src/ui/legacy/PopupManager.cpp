/*
 * Runs a screen's popups on the stack of the newer panels. Adding wraps a view in an entry with
 * its mode, layer, parent and parameters, and hands that to the stack with a queue mode. The view
 * hears of its coming and going through four actions bound in its constructor. Adding or removing
 * one popup throws when the view is, or isn't, already there, while removing all of them logs a
 * failure instead.
 */
#include "ui/legacy/PopupManager.h"

#include "Code/Framework/scene/SceneObjectUtils.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/base/TypeName.h"
#include "ui/widgets/UITextImageComponent.h"

namespace Legacy {

using namespace HotFix_Project;

AbstractPopupView::AbstractPopupView(Engine::Object* viewObj) {
  // Inside this constructor a Replace overridden by a subclass isn't reached yet, so parts that it
  // would bind are not bound by this call.
  AbstractPopupView::InitShow(viewObj);
  // In all four, listeners of the event run before the view's own method. The actions hold a plain
  // this, so they must not be called once the view is gone.
  showPanelBeforeAction = [this] { beforeEnter(), DoBeforeEnter(); };
  showPanelAfterAction = [this] { afterEnter(), DoAfterEnter(); };
  hidePanelBeforeAction = [this] { beforeExit(), DoBeforeExit(); };
  hidePanelAfterAction = [this] { afterExit(), DoAfterExit(); };
}

std::unique_ptr<BasePanelAnimation> AbstractPopupView::MakePanelAnim() const {
  return std::make_unique<PanelZoomAnimation>(PanelAnimationTypeEnum::None, 0.0f);
}

BaseGamePopupView::BaseGamePopupView(Engine::Object* viewObj, const std::string& returnBtnClickAudioId)
    : AbstractPopupView(viewObj) {
  if (auto* button = returnBtn ? returnBtn->Get<UITextImageScaleComponent>() : nullptr)
    button->clickSoundPath = returnBtnClickAudioId;
}

bool DefaultPopupManagerImplement::HasPopup(AbstractPopupView& view, bool includeHiding) const {
  // A waiting popup counts whatever includeHiding says. One on the stack whose animation runs in
  // reverse counts only if includeHiding is true.
  return IsWaiting(view) || (Find(view) && (includeHiding || !view.PanelAnim().IsPlayingReverse()));
}

void DefaultPopupManagerImplement::AddPopup(PopupViewPtr view, uint32_t popupMode, PopupQueueMode queueMode,
                                            PanelShowModes paramDic) {
  // A popup that is still hiding counts as present too. The view must not be null, as it is
  // dereferenced before anything else.
  if (HasPopup(*view, true))
    throw std::invalid_argument("a popup panel can not be added again without removing first.");
  auto entry = std::make_shared<PopupParam>();
  entry->showMode = static_cast<int32_t>(popupMode);
  // What is made by code has no layer yet, and nobody would see it.
  entry->uiLayer = view->go->layer == LayerUtils::LAYER_UI3D ? view->go->layer : _popupPanel->object.layer;
  entry->uiParentTran = &_popupPanel->object;
  entry->parameters = std::move(paramDic);
  // Moved last, because the layer above is still read from the view.
  entry->context = std::move(view);
  Add(entry, static_cast<PanelPopupShowQueueEnum>(queueMode));
}

void DefaultPopupManagerImplement::RemovePopup(AbstractPopupView* view, bool removeNow) {
  if (!view) return;
  // A waiting popup can be removed as well, before it was ever shown.
  if (!Find(*view) && !IsWaiting(*view))
    throw std::invalid_argument("a target (parent) panel not found. " + Engine::NameOf(typeid(*view)));
  RemovePanelPopup(*view, removeNow);
}

void DefaultPopupManagerImplement::RemoveAll(bool dispose) {
  try {
    RemoveAllPanelPopup(dispose);
  } catch (const std::exception& error) {
    Engine::LogError(error.what());
  }
}

float DefaultPopupManagerImplement::AnimationTime(const PopupParam& entry) const {
  const std::any& told = entry.GetParameter(rules.animated);
  // A duration of 0.5 is used as it is; 0, -1 or no parameter leaves the time to the stack. A
  // parameter of another type makes any_cast throw.
  float duration = told.has_value() ? std::any_cast<PopupAnimationDTO>(told).duration : -1;
  return duration > 0 ? duration : PopupStack::AnimationTime(entry);
}

namespace {
constinit Engine::Global<std::unique_ptr<IPopupManagerDelegate>> current;
}

IPopupManagerDelegate* PopupManager::instance() { return current->get(); }
// The manager set before is destroyed here, so pointers kept from instance() become invalid.
void PopupManager::SetPopupImplement(std::unique_ptr<IPopupManagerDelegate> popupImpl) {
  *current = std::move(popupImpl);
}

}  // namespace Legacy
