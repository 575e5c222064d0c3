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
#include "ui/panel/PanelID.h"
#include "ui/panel/PopupStack.h"

namespace HotFix_Project {

class PanelManager : public Singleton<PanelManager>, public PopupStack {
 public:
  PanelManager();

  // The stack

  // Nothing happens when the window is there already. Others than None wait for the one that is shown.
  void AddPanelPopup(std::shared_ptr<Window> window, int32_t showMode, int32_t uiLayer,
                     PanelPopupShowQueueEnum panelShowType = PanelPopupShowQueueEnum::None,
                     PanelShowModes parameters = {});
  // The phone's back key is for the newest panel that answers it. False when none does.
  bool AnswerBackKey();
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

  void AddShowPanel(BaseUIPanel& panel);  // as the newest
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
