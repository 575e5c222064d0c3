/*
 * Binds a window to its template copy and hands out the parts that the panel manager asks for.
 * InitShow stamps the copy's list with the window's number, by which BaseUIPanel later tells
 * whether the copy is still its own. The animation is made on first request and then kept.
 */
#include "ui/panel/BasePanelShowWindow.h"

#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/base/TypeName.h"
#include "ui/AudioConst.h"
#include "ui/panel/PanelAnimations.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using Engine::DrawPanel;

namespace {
constinit Engine::Global<int32_t> _panelId;
}

BasePanelShowWindow::BasePanelShowWindow() : PanelShowId((*_panelId)++) {}
BasePanelShowWindow::~BasePanelShowWindow() = default;

void BasePanelShowWindow::InitShow(Engine::Object* object) {
  BasePanelWindow::InitShow(object);
  // Cleared first, so that a copy without a list doesn't leave the former copy's button here.
  returnBtn = nullptr;
  if (!uiObject) return;
  returnBtn = uiObject->GetSingleData("returnBtn");
  if (auto* button = returnBtn ? returnBtn->Get<UITextImageScaleComponent>() : nullptr)
    button->clickSoundPath = AudioConst::CLOSE_PANEL;
  // The last window set up on a copy owns it: 8 overwrites 7, and window 7 finds out.
  uiObject->shownBy = PanelShowId;
}

Engine::Widget* BasePanelShowWindow::UIRootWidget() const {
  Engine::Object* widget = go ? go->FindChild("Widget") : nullptr;
  return widget ? widget->Get<Engine::Widget>() : nullptr;
}

DrawPanel* BasePanelShowWindow::UIRootPanel() const {
  if (uiObject) return uiObject->object.Get<DrawPanel>();
  Engine::LogError("BasePanelShowWindow uiObject is null ,PanelShowId=" + Engine::ToText(PanelShowId) +
                   ",type=" + Engine::NameOf(typeid(*this)));
  return nullptr;
}

std::vector<DrawPanel*> BasePanelShowWindow::AllUIPanels() const {
  return go ? go->GetAllBelow<DrawPanel>(true) : std::vector<DrawPanel*>();
}

BasePanelAnimation& BasePanelShowWindow::PanelAnim() {
  // MakePanelAnim is virtual, so it waits for this call; the constructor couldn't reach an
  // override.
  if (!_panelAnim) _panelAnim = MakePanelAnim();
  return *_panelAnim;
}

std::unique_ptr<BasePanelAnimation> BasePanelShowWindow::MakePanelAnim() const {
  return std::make_unique<PanelZoomAnimation>(PanelAnimationTypeEnum::Open,
                                              PanelAnimationConst::DEFAULT_ANIM_TIME);
}

}  // namespace HotFix_Project
