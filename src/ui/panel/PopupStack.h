// Puts windows on the screen and takes them off again. Every window that shows is one entry on the stack: it
// stands in front of all that were shown before it, with what it asked for around it, and comes and goes with
// its animation or in a short step. Windows may also wait for the one that is shown.
#pragma once

#include <any>
#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "engine/kit/DrawPanel.h"
#include "ui/panel/BasePanelShowWindow.h"
#include "ui/panel/PanelAnimations.h"
#include "ui/panel/PanelConst.h"
#include "ui/panel/SteadyTimer.h"

namespace HotFix_Project {

class BasePanelPopupHandle;
class PopupStack;
using PanelShowModes = std::map<int32_t, std::any>;

// One window on the stack.
struct PanelPopupEffectParameter {
  PopupStack* stack = nullptr;
  std::shared_ptr<BasePanelShowWindow> context;
  int32_t showMode = 0;
  int32_t uiLayer = 0;  // the engine's, by which cameras see it
  Engine::Ref<Engine::Object> uiParentTran;
  int32_t panelShowDepth = 0, panelShowZPos = 0;  // what it was lifted by
  bool isHiding = false;
  bool isAway = false;  // its panel has only hidden it, or moved it out of the screen
  std::function<void()> panelHidePopupDoneAction;
  PanelShowModes parameters;

  // None where the window gave none.
  const std::any& GetParameter(int32_t key) const;

 private:
  friend class PopupStack;
  SteadyTimer timer;                                   // of a short show or hide
  std::vector<Engine::Ref<Engine::DrawPanel>> lifted;  // by panelShowDepth
};

class PopupStack {
 public:
  using Window = BasePanelShowWindow;
  using Handles = std::vector<std::unique_ptr<BasePanelPopupHandle>>;
  struct Rules {
    int32_t animated;    // the bits that ask for the window's animation
    float shortStep;     // seconds, of a show or hide without one
    bool plainOnesLead;  // others wait for a window that came without a queue, too
  };

  // Begins to hide it; one that waits gives up its turn. False, and the action will not run, when it isn't
  // there or is going already.
  bool RemovePanelPopup(Window& window, bool isImmediate = false,
                        std::function<void()> removeActionDone = nullptr);
  bool HasPanelPopup(const Window& window, bool isContainHiding) const;
  bool HasAnyPanelPopup() const { return !entries.empty(); }
  bool PanelPopupIsHiding(const Window& window) const;
  bool IsGoing(const Engine::Object& part) const;  // with a window that is being hidden
  // Finishes a hide that is under way, without its action. False when there is none.
  bool ForceRemoveHidingPanelPopup(Window& window, bool sendHideNotify);
  // All windows are gone at once; their panels stay open, and show again when they are opened.
  void RemoveAllPanelPopup(bool cleanUp);
  // A panel hides its window, or moves it away, without taking it off the stack: what it has around it
  // outside itself goes and comes with it.
  void SetPanelPopupAway(Window& window, bool isAway);
  // In front of all others, as if it had been shown now.
  void BringToFront(Window& window);

  bool IsTopPanelPopup(const Window& window) const { return GetTopPanelContext(nullptr) == &window; }
  // As a tap beside it would, or else by hiding it. False when there is none to close.
  bool CloseTopPanelPopup(const Window* except = nullptr);
  // The screen has another size: windows, which follow their anchors only when they come, follow them again.
  void FitScreen();
  // Tells the handles of a shown window something new.
  void UpdatePanelCommonHandle(Window& window, int32_t showMode, std::any commonParameter);

 protected:
  using Entry = std::shared_ptr<PanelPopupEffectParameter>;
  PopupStack(Handles handles, Rules rules);
  virtual ~PopupStack();
  // Below its root; shown now, or when its turn comes.
  void Add(const Entry& entry, PanelPopupShowQueueEnum panelShowType);
  virtual float AnimationTime(const PanelPopupEffectParameter& entry) const {
    return entry.context->PanelAnim().AnimTime;
  }
  virtual const std::any& AnimationParameter(const PanelPopupEffectParameter& entry) const {
    return entry.GetParameter(rules.animated);
  }
  Entry Find(const Window& window) const;
  bool IsWaiting(const Window& window) const;  // for its turn

  const Rules rules;
  std::vector<Entry> entries;  // in the order in which they were added
  std::vector<Entry> _queue;   // wait to be shown

 private:
  using HandleCall = void (BasePanelPopupHandle::*)(Window&, PanelPopupEffectParameter&);

  bool IsAnimated(const PanelPopupEffectParameter& entry, PanelAnimationTypeEnum otherWay) const;
  void ShowPanelPopup(const Entry& entry);
  void ShowPlayPanelAnimDone(const Entry& entry);
  void HidePanelPopup(const Entry& entry, bool isImmediate);
  void HidePlayPanelAnimDone(const Entry& entry);
  void FinishHide(const Entry& entry);
  void Forget(const Entry& entry);
  void ShowNext();
  // Holds neither the entry nor, through it, the window, which may hold this.
  std::function<void()> Later(const Entry& entry, void (PopupStack::*step)(const Entry&));
  void Lift(PanelPopupEffectParameter& entry);
  void Lower(PanelPopupEffectParameter& entry);
  void MoveZ(const PanelPopupEffectParameter& entry, int32_t way);
  void ResetPanelDepthAndZ();
  Window* GetTopPanelContext(const Window* except) const;
  void ExecutePanelCommonHandle(HandleCall call, const Entry& entry);
  void ExecutePanelCommonHandle(HandleCall call, const Entry& entry, int32_t showMode);

  std::vector<std::unique_ptr<BasePanelPopupHandle>> _commonHandleArr;
  std::weak_ptr<Window> _showContext;  // the one that they wait for
  int32_t _showDepth, _showZPos;       // of the newest window
};

}  // namespace HotFix_Project
