// Puts windows on the screen and takes them off again. Every window that shows is one entry on the stack: it
// stands on its layer, in front of all that were shown before it, with what it asked for around it (masks, a
// background, the camera off), and comes and goes with its animation or in a hundredth of a second.
//
// The panels' common services are here too: the way back, who is shown, and loading templates.
#pragma once

#include <functional>
#include <memory>
#include <unordered_map>
#include <vector>

#include "Code/Framework/core/Singleton.h"
#include "ui/panel/BaseUIPanel.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/SteadyTimer.h"

namespace HotFix_Project {

class BasePanelPopupHandle;

// One window on the stack.
struct PanelPopupEffectParameter {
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
  friend class PanelManager;
  SteadyTimer timer;                                   // of a short show or hide
  std::vector<Engine::Ref<Engine::DrawPanel>> lifted;  // by panelShowDepth
};

class PanelManager : public Singleton<PanelManager> {
 public:
  PanelManager();
  ~PanelManager() override;

  // The stack

  using Window = BasePanelShowWindow;
  // Nothing happens when the window is there already. Others than None wait for the one that is shown.
  void AddPanelPopup(std::shared_ptr<Window> window, int32_t showMode, int32_t uiLayer,
                     PanelPopupShowQueueEnum panelShowType = PanelPopupShowQueueEnum::None,
                     PanelShowModes parameters = {});
  // Begins to hide it. False, and the action will not run, when it isn't there or is going already.
  bool RemovePanelPopup(Window& window, bool isImmediate = false,
                        std::function<void()> removeActionDone = nullptr);
  bool HasPanelPopup(const Window& window, bool isContainHiding) const;
  bool HasAnyPanelPopup() const { return !entries.empty(); }
  bool PanelPopupIsHiding(const Window& window) const;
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
  // The phone's back key is for the newest panel that answers it. False when none does.
  bool AnswerBackKey();
  // The screen has another size: windows, which follow their anchors only when they come, follow them again.
  void FitScreen();
  // Tells the handles of a shown window something new.
  void UpdatePanelCommonHandle(Window& window, int32_t showMode, std::any commonParameter);

  // The way back

  // Opening the main screen forgets all before it.
  void OpenPanelHistoryHandle(const ME_OpenCloseUI& event);
  // A panel closes. When another one has been opened since, the way back from there still leads to it.
  void LeaveHistory(int32_t panelId);
  void PopOpenPanelHistory(int32_t panelId);  // its newest entry
  const ME_OpenCloseUI* NewestInHistory() const {
    return _openPanelList.empty() ? nullptr : &_openPanelList.back();
  }
  // Takes so many entries off, as far as there are any; the last one taken, or an event for no panel.
  ME_OpenCloseUI GetTopOpenPanelHistory(int32_t level);

  // Panels that are open

  void AddShowPanel(BaseUIPanel& panel);
  void RemoveShowPanel(BaseUIPanel& panel);
  BaseUIPanel* GetShowPanel(int32_t panelId) const;
  bool IsUsed(const Engine::Object& panelObject) const;

  // Templates

  using TemplateCallback = std::function<void(int32_t panelId, Engine::Object* object)>;
  // Loads of one template that overlap are one load, whose copy all of them get, under the first one's id.
  // None when there is no such template.
  void LoadTemplateAsync(int32_t panelId, TemplateCallback callback);
  Engine::Object* LoadTemplateSync(int32_t panelId);
  // The action runs when the copy is gone for good.
  void UnLoadTemplate(int32_t panelId, Engine::Object* object, std::function<void()> action = nullptr);

 private:
  using Entry = std::shared_ptr<PanelPopupEffectParameter>;
  using HandleCall = void (BasePanelPopupHandle::*)(Window&, PanelPopupEffectParameter&);

  Entry Find(const Window& window) const;
  void ShowPanelPopup(const Entry& entry);
  void ShowPlayPanelAnimDone(const Entry& entry);
  void HidePanelPopup(const Entry& entry, bool isImmediate);
  void HidePlayPanelAnimDone(const Entry& entry);
  void FinishHide(const Entry& entry);
  void Forget(const Entry& entry);
  void ShowNext();
  // Holds neither the entry nor, through it, the window, which may hold this.
  std::function<void()> Later(const Entry& entry, void (PanelManager::*step)(const Entry&));
  void Lift(PanelPopupEffectParameter& entry);
  void Lower(PanelPopupEffectParameter& entry);
  void MoveZ(const PanelPopupEffectParameter& entry, int32_t way);
  void ResetPanelDepthAndZ();
  Window* GetTopPanelContext(const Window* except) const;
  void ExecutePanelCommonHandle(HandleCall call, const Entry& entry);
  void ExecutePanelCommonHandle(HandleCall call, const Entry& entry, int32_t showMode);

  std::vector<std::unique_ptr<BasePanelPopupHandle>> _commonHandleArr;
  std::vector<Entry> entries;          // in the order in which they were added
  std::vector<Entry> _queue;           // wait to be shown
  std::weak_ptr<Window> _showContext;  // the one that they wait for
  int32_t _showDepth, _showZPos;       // of the newest window

  std::vector<ME_OpenCloseUI> _openPanelList;  // oldest first
  int32_t _newestPanel = PanelID::PanelNone;  // that was opened, whether the way back leads through it or not
  std::vector<Engine::Ref<BaseUIPanel>> _showPanelList;
  struct LoadUICache {
    int32_t panelId;
    std::vector<TemplateCallback> callBack;
  };
  std::unordered_map<std::string, LoadUICache> _currentLoad;  // by path
};

}  // namespace HotFix_Project
