/*
 * Routes each ME_OpenCloseUI event to the processors registered for its panel id. Initialize
 * enters a processor in the router's map under each id from RegisterPanel, and its destructor
 * takes it out again. When an event comes, the processors have their turn first, and the panel
 * manager's history hears of it afterwards.
 */
#include "ui/panel/BaseUIProcessor.h"

#include "engine/base/Global.h"
#include "engine/base/Round.h"
#include "ui/panel/PanelManager.h"

namespace HotFix_Project {

namespace {

// Brings each event to the processors of its panel.
class PanelRouter {
 public:
  std::unordered_map<int32_t, std::vector<BaseUIProcessor*>> _panelEventDic;

  PanelRouter() {
    Frame::ModuleEventManager::AddEvent(Frame::ClassKey<ME_OpenCloseUI>(),
                                        {this, &PanelRouter::ReceivedPanelHandle}, "BaseUIProcessor");
  }

 private:
  void ReceivedPanelHandle(const Frame::Notification& notification) {
    auto raised = std::any_cast<const ME_OpenCloseUI*>(&notification.body);
    if (!raised) return;
    ME_OpenCloseUI event = **raised;  // it may lie in the history, which changes on the way
    auto listening = _panelEventDic.find(event.panelId);
    if (listening == _panelEventDic.end()) return;  // nobody has such a screen
    Engine::Round round;
    // Goes through a copy, because a processor initialized during these calls may grow the vector
    // in the map and invalidate its iterators.
    for (BaseUIProcessor* processor : std::vector(listening->second))
      round.Call([&] { processor->PanelOpenOrClose(event); });
    round.End();
    const UIPanelData& panel = UIPanelData::GetCacheModelData(event.panelId);
    // A panel with a parent is part of another screen and makes no history entry.
    if (panel.parentPanelID == 0) PanelManager::Instance().OpenPanelHistoryHandle(event);
  }
};
constinit Engine::Global<PanelRouter> router;

}  // namespace

void BaseUIProcessor::Initialize() {
  Processor::Initialize();
  for (int32_t id : RegisterPanel()) router->_panelEventDic[id].push_back(this);
  InitDiffEvents();
}

bool BaseUIProcessor::HasPanel(int32_t panelId) {
  // An id keeps its entry with an empty list after its last processor has gone, so finding the key
  // is not enough.
  auto listening = router->_panelEventDic.find(panelId);
  return listening != router->_panelEventDic.end() && !listening->second.empty();
}

BaseUIProcessor::~BaseUIProcessor() {
  if (!router.Exists()) return;
  for (auto& [id, processors] : router->_panelEventDic) std::erase(processors, this);
}

}  // namespace HotFix_Project
