// The older popups: views that a screen makes around a template and hands to a manager of its own, which has
// its own layer, its own modes and its own actions around them. The stack is that of the newer panels.
#pragma once

#include "ui/legacy/PopupAnimations.h"
#include "ui/legacy/ScriptViews.h"
#include "ui/panel/PanelPopupHandles.h"
#include "ui/panel/PopupStack.h"

namespace Legacy {

using HotFix_Project::PanelShowModes;

enum class PopupQueueMode : int32_t { NoQueue, QueueBack, QueueFront, QueueFrontShow };

// The first popup gets the next depth and z, and each further one the next after those.
struct PopupConfig {
  static constexpr int32_t INITIALIZE_POPUP_DEPTH =
                               HotFix_Project::PanelConst::PANEL_INITIALIZE_COMMON_SHOW_DEPTH,
                           DEPTH_INCREMENT = HotFix_Project::PanelConst::PANEL_DEPTH_INCREMENT,
                           INITIALIZE_POPUP_Z = HotFix_Project::PanelConst::PANEL_INITIALIZE_COMMON_SHOW_Z,
                           Z_INCREAMENT = HotFix_Project::PanelConst::PANEL_Z_INCREAMENT;
};
struct PopupParamKey {
  static constexpr int32_t CUSTOM_ANIMATION_TARGET = 100;  // a Ref<Object>: what a flying animation moves
};

// A popup's parameter under its manager's animated bits.
struct PopupAnimationDTO {
  float duration = -1;  // seconds; the animation's own unless it is more than 0
  bool operator==(const PopupAnimationDTO&) const = default;
};

class AbstractPopupView : public ScriptView<HotFix_Project::BasePanelShowWindow> {
 public:
  Engine::Event<> beforeEnter, afterEnter, beforeExit, afterExit;
  Engine::Event<>& onMaskClick = OnClickMask;
  bool& maskInteractive = MaskInteractive;

  explicit AbstractPopupView(Engine::Object* viewObj);
  int32_t popupId() const { return PanelShowId + 1; }
  Engine::DrawPanel* mainPanel() const { return UIRootPanel(); }
  std::vector<Engine::DrawPanel*> panels() const { return AllUIPanels(); }
  BasePopupAnimation& popupAnimation() { return PanelAnim(); }

 protected:
  virtual void DoBeforeEnter() {}
  virtual void DoAfterEnter() {}
  virtual void DoBeforeExit() {}
  virtual void DoAfterExit() {}
  std::unique_ptr<BasePopupAnimation> MakePanelAnim() const override;  // none
};
using IPopupView = AbstractPopupView;

// With a return button, and growing to its size.
class BaseGamePopupView : public AbstractPopupView {
 public:
  explicit BaseGamePopupView(Engine::Object* viewObj, const std::string& returnBtnClickAudioId = "");

 protected:
  std::unique_ptr<BasePopupAnimation> MakePanelAnim() const override {
    return std::make_unique<ExpandPopupAnimation>(0.3f, PopupAnimationType::OpenOnly);
  }
};

using PopupViewPtr = std::shared_ptr<AbstractPopupView>;

class IPopupManagerDelegate {
 public:
  virtual ~IPopupManagerDelegate() = default;
  virtual bool HasPopup(AbstractPopupView& view, bool includeHiding) const = 0;
  virtual bool HasAnyPopup() const = 0;
  virtual bool IsHiding(AbstractPopupView& view) const = 0;
  virtual void ForceRemoveHidingPanel(AbstractPopupView& view, bool withExitNotify) = 0;
  // Throws std::invalid_argument when it is there already.
  virtual void AddPopup(PopupViewPtr view, uint32_t popupMode, PopupQueueMode queueMode,
                        PanelShowModes paramDic = {}) = 0;
  // Throws std::invalid_argument when it isn't there.
  virtual void RemovePopup(AbstractPopupView* view, bool removeNow) = 0;
  virtual void RemoveAllPopup() = 0;
  virtual void Clear() = 0;  // and disposes them
  virtual bool IsTopView(const AbstractPopupView* view) const = 0;
  virtual bool CloseTopView(const AbstractPopupView* except) = 0;
  virtual void RefreshPopupAction(AbstractPopupView& view, uint32_t popupMode, std::any actionParam) = 0;
};

class DefaultPopupManagerImplement : public IPopupManagerDelegate, private HotFix_Project::PopupStack {
 public:
  using PopupStack::Handles;  // the actions
  static IPopupManagerDelegate* Of(PopupStack* stack) {
    return static_cast<DefaultPopupManagerImplement*>(stack);
  }
  DefaultPopupManagerImplement(Engine::DrawPanel& popPanel, Handles actionList, uint32_t animatedModeFlag)
      : PopupStack(std::move(actionList), {static_cast<int32_t>(animatedModeFlag), 0.033f, false}),
        _popupPanel(&popPanel) {}

  bool HasPopup(AbstractPopupView& view, bool includeHiding) const override;
  bool HasAnyPopup() const override { return HasAnyPanelPopup() || !_queue.empty(); }
  bool IsHiding(AbstractPopupView& view) const override { return PanelPopupIsHiding(view); }
  void ForceRemoveHidingPanel(AbstractPopupView& view, bool withExitNotify) override {
    ForceRemoveHidingPanelPopup(view, withExitNotify);
  }
  void AddPopup(PopupViewPtr view, uint32_t popupMode, PopupQueueMode queueMode,
                PanelShowModes paramDic) override;
  void RemovePopup(AbstractPopupView* view, bool removeNow) override;
  void RemoveAllPopup() override { RemoveAll(false); }
  void Clear() override { RemoveAll(true); }
  bool IsTopView(const AbstractPopupView* view) const override { return view && IsTopPanelPopup(*view); }
  bool CloseTopView(const AbstractPopupView* except) override { return CloseTopPanelPopup(except); }
  void RefreshPopupAction(AbstractPopupView& view, uint32_t popupMode, std::any actionParam) override {
    UpdatePanelCommonHandle(view, static_cast<int32_t>(popupMode), std::move(actionParam));
  }
  static bool CheckMode(uint32_t popupMode, uint32_t mode) { return popupMode & mode; }  // they share a bit

 private:
  using PopupParam = HotFix_Project::PanelPopupEffectParameter;
  void RemoveAll(bool dispose);
  float AnimationTime(const PopupParam& entry) const override;
  const std::any& AnimationParameter(const PopupParam& entry) const override {
    return entry.GetParameter(PopupParamKey::CUSTOM_ANIMATION_TARGET);
  }
  Engine::Ref<Engine::DrawPanel> _popupPanel;
};

// The one that everybody uses, once someone has set it.
struct PopupManager {
  static IPopupManagerDelegate* instance();
  static void SetPopupImplement(std::unique_ptr<IPopupManagerDelegate> popupImpl);
};

}  // namespace Legacy
