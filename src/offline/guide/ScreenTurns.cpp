#include "offline/guide/ScreenTurns.h"

#include <algorithm>
#include <deque>

#include "engine/base/Global.h"
#include "engine/draw/Camera.h"
#include "engine/scene/Timer.h"
#include "ui/panel/PanelManager.h"
#include "ui/panel/PanelUtils.h"
#include "ui/popupmenu/PopupMenuManager.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project::VQD {

namespace {

// Those that take turns, and what the player must not be disturbed at.
constexpr int32_t screens[] = {PanelID::GuideStoryPanel,      PanelID::FirstSynthesisPanel,
                               PanelID::CityHallLevelUpPanel, PanelID::AlertPanel,
                               PanelID::ConfirmPanel,         PanelID::WorldMapUIPanel};
constexpr double pause = 0.1;

struct Turn {
  int32_t panelId;
  std::any data;
};
struct Waiting {
  std::deque<Turn> turns;
  Engine::TimerHandle next;
};
constinit Engine::Global<Waiting> waiting;

bool IsPlayerBusy(int32_t nextScreen) {
  const Engine::Camera* map = UIUtil::MainCamera();
  if (map && !map->IsLive()) return true;  // a film, or a screen that covers everything
  // Whoever has something to tell doesn't step between the player and the button that he is about to tap.
  if (nextScreen == PanelID::GuideStoryPanel && PopupMenuManager::Instance().IsActive()) return true;
  return std::ranges::any_of(screens, [](int32_t id) {
    const BaseUIPanel* panel = PanelManager::Instance().GetShowPanel(id);
    return panel && panel->isOpen && (panel->isVisiable || panel->isLoading);
  });
}

void OpenNext() {
  if (IsPlayerBusy(waiting->turns.front().panelId)) return;
  Turn turn = std::move(waiting->turns.front());
  waiting->turns.pop_front();
  if (waiting->turns.empty()) waiting->next.Cancel();
  PanelUtils::OpenPanel(turn.panelId, std::move(turn.data));
}

}  // namespace

void ScreenTurns::Open(int32_t panelId, std::any data) {
  if (!waiting->next.IsPending()) {
    waiting->turns.clear();  // of a scene that has gone
    if (!IsPlayerBusy(panelId)) return PanelUtils::OpenPanel(panelId, std::move(data));
    waiting->next = Engine::CallEvery(nullptr, pause, pause, Engine::forever, &OpenNext);
  }
  waiting->turns.push_back({panelId, std::move(data)});
}

}  // namespace HotFix_Project::VQD
