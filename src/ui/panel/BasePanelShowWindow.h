// What the panel manager needs of a panel's window to put it on the screen. Its parts come with WindowOf
// (WindowOf.h). A template may bring a "returnBtn" of its own accord; it leads back.
#pragma once

#include <memory>
#include <vector>

#include "engine/base/Event.h"
#include "engine/kit/DrawPanel.h"
#include "engine/kit/Widget.h"
#include "ui/panel/BasePanelWindow.h"

namespace HotFix_Project {

class BasePanelAnimation;

class BasePanelShowWindow : public BasePanelWindow {
 public:
  const int32_t PanelShowId;  // its own throughout the run
  Engine::Ref<Engine::Object> returnBtn;

  // A tap on what lies behind the window.
  Engine::Event<> OnClickMask;
  bool MaskInteractive = true;  // false: the common background ignores taps

  // The window comes and goes: told before its animation, and when it is done.
  Engine::Callback<> showPanelBeforeAction, showPanelAfterAction, hidePanelBeforeAction, hidePanelAfterAction;

  BasePanelShowWindow();
  ~BasePanelShowWindow() override;
  void InitShow(Engine::Object* object) override;

  Engine::Widget* UIRootWidget() const;  // the child "Widget", which holds all the others; or none
  // The draw panel on the template's root; none, and an error line, when the template has no list of parts.
  Engine::DrawPanel* UIRootPanel() const;
  std::vector<Engine::DrawPanel*> AllUIPanels() const;
  BasePanelAnimation& PanelAnim();
  std::string Id() const { return go ? go->name : ""; }
  bool IsActive() const { return go && go->IsActiveInScene(); }

 protected:
  // Else the window grows to its size in 0.3 s and goes at once.
  virtual std::unique_ptr<BasePanelAnimation> MakePanelAnim() const;

 private:
  std::unique_ptr<BasePanelAnimation> _panelAnim;
};

}  // namespace HotFix_Project
