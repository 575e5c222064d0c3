#include "offline/guide/ScreenTurns.h"

#include <algorithm>
#include <deque>

#include "engine/base/Global.h"
#include "engine/draw/Camera.h"
#include "engine/input/Input.h"
#include "engine/scene/Timer.h"
#include "offline/island/MapSceneFogBlockController.h"
#include "offline/island/SMapManager.h"
#include "offline/screens/PanelID.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelManager.h"
#include "ui/panel/PanelUtils.h"
#include "ui/popupmenu/PopupMenuManager.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project::VQD {

namespace {

// What the player must not be disturbed at.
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

bool IsOpen(int32_t panelId) {
  const BaseUIPanel* panel = PanelManager::Instance().GetShowPanel(panelId);
  return panel && (panel->IsShown() || panel->isLoading);
}

// Nobody steps between him and the button that he is about to tap, or takes a touch that was meant for the map.
bool IsPlayerBusy() {
  const Engine::Camera* map = UIUtil::MainCamera();
  const auto& clouds = SMapManager::Instance().fogBlockCtrl;
  return (map && !map->IsLive()) ||  // a film, or a screen that covers everything
         std::ranges::any_of(screens, IsOpen) || PopupMenuManager::Instance().IsActive() ||
         (clouds && clouds->IsPriceShown()) ||
         std::ranges::any_of(Engine::Input().Touches(), std::not_fn(&Engine::Touch::IsOver));
}

void OpenNext() {
  auto& turns = waiting->turns;
  if (turns.empty()) return waiting->next.Cancel();
  if (IsPlayerBusy()) return;
  Turn turn = std::move(turns.front());
  turns.pop_front();
  if (turns.empty()) waiting->next.Cancel();
  PanelUtils::OpenPanel(turn.panelId, std::move(turn.data));
}

}  // namespace

bool ScreenTurns::IsOpenOrWaits(int32_t panelId) {
  const auto& turns = waiting->turns;
  const bool areFresh = waiting->next.IsPending();  // else they are those of a scene that has gone
  return IsOpen(panelId) || (areFresh && std::ranges::find(turns, panelId, &Turn::panelId) != turns.end());
}

void ScreenTurns::Open(int32_t panelId, std::any data) {
  if (!waiting->next.IsPending()) {
    waiting->turns.clear();
    waiting->next = Engine::CallEvery(nullptr, pause, pause, Engine::forever, &OpenNext);
  }
  waiting->turns.push_back({panelId, std::move(data)});
  if (waiting->turns.size() == 1) OpenNext();
}

}  // namespace HotFix_Project::VQD
