#include "offline/guide/ScreenTurns.h"

#include <algorithm>
#include <deque>

#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/draw/Camera.h"
#include "engine/input/Input.h"
#include "engine/scene/Timer.h"
#include "offline/guide/GuideStory.h"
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

// What the player must not be disturbed at, beside a story.
constexpr int32_t screens[] = {PanelID::FirstSynthesisPanel, PanelID::CityHallLevelUpPanel,
                               PanelID::AlertPanel, PanelID::ConfirmPanel, PanelID::WorldMapUIPanel};
constexpr double pause = 0.1;
constexpr double freshness = 8;  // seconds of play, after which nobody knows what a remark is about

struct Turn {
  int32_t panelId;
  std::any data;
  bool isAnswer;  // to the touch that ends in this moment
  double askedAt;
  double waited = 0;  // while he played
};
struct Waiting {
  std::deque<Turn> turns;
  Engine::TimerHandle next;
};
constinit Engine::Global<Waiting> waiting;

bool IsStory(int32_t panelId) { return panelId == PanelID::GuideStoryPanel; }
bool IsRemark(const std::any& data) {
  const auto* story = std::any_cast<GuideStoryData>(&data);
  return story && story->isRemark;
}

BaseUIPanel* FindOpen(int32_t panelId) {
  BaseUIPanel* panel = PanelManager::Instance().GetShowPanel(panelId);
  return panel && panel->isOpen && (panel->isVisiable || panel->isLoading) ? panel : nullptr;
}
BaseUIPanel* PresentRemark() {
  BaseUIPanel* story = FindOpen(PanelID::GuideStoryPanel);
  return story && IsRemark(story->openData) ? story : nullptr;
}

// Whoever comes up under a finger takes what was meant for the map. So they wait until it rests, though not for
// ever: somebody may tap and tap.
bool IsPlayerTouching(const Turn& next) {
  constexpr double rest = 0.5, patience = 4;
  const double quiet = Engine::Input().QuietFor();
  const bool isCalledLongAgo = Engine::Time().unscaledNow - next.askedAt > patience;
  return !next.isAnswer && quiet < (isCalledLongAgo ? 0.05 : rest);
}

bool IsPlayerBusy(const Turn& next) {
  if (ScreenTurns::IsMapCovered() || IsPlayerTouching(next)) return true;
  if (!IsStory(next.panelId)) return FindOpen(PanelID::GuideStoryPanel) && !PresentRemark();
  if (FindOpen(PanelID::GuideStoryPanel)) return true;
  if (IsRemark(next.data)) return SMapManager::Instance().IsPlayerGuided();
  // Whoever has something to tell doesn't step between the player and the button that he is about to tap.
  return ScreenTurns::IsPlayerChoosing();
}

void ForgetOldRemarks() {
  if (ScreenTurns::IsMapCovered() || SMapManager::Instance().IsPlayerGuided()) return;
  std::erase_if(waiting->turns,
                [](Turn& turn) { return IsRemark(turn.data) && (turn.waited += pause) > freshness; });
}

void OpenNext() {
  auto& turns = waiting->turns;
  if (turns.empty()) return waiting->next.Cancel();
  const auto next = std::ranges::find_if_not(turns, IsPlayerBusy);
  if (next == turns.end()) {
    const bool isSomebodyCalled = std::ranges::any_of(
        turns, [](const Turn& turn) { return IsStory(turn.panelId) && !IsRemark(turn.data); });
    if (BaseUIPanel* remark = isSomebodyCalled ? PresentRemark() : nullptr) remark->Close();
    return;
  }
  Turn turn = std::move(*next);
  turns.erase(next);
  if (turns.empty()) waiting->next.Cancel();
  PanelUtils::OpenPanel(turn.panelId, std::move(turn.data));
}

Turn TurnOf(int32_t panelId, std::any data) {
  const bool isAnswer = std::ranges::any_of(Engine::Input().Touches(), &Engine::Touch::IsOver);
  return {panelId, std::move(data), isAnswer, Engine::Time().unscaledNow};
}

}  // namespace

void ScreenTurns::Open(int32_t panelId, std::any data) {
  if (!waiting->next.IsPending()) {
    waiting->turns.clear();  // of a scene that has gone
    waiting->next = Engine::CallEvery(nullptr, pause, pause, Engine::forever, [] {
      ForgetOldRemarks();
      OpenNext();
    });
  }
  waiting->turns.push_back(TurnOf(panelId, std::move(data)));
  if (waiting->turns.size() == 1) OpenNext();
}

bool ScreenTurns::CanRemark() {
  return (!waiting->next.IsPending() || waiting->turns.empty()) &&
         !IsPlayerBusy(TurnOf(PanelID::GuideStoryPanel, GuideStoryData{.isRemark = true}));
}

bool ScreenTurns::IsPlayerChoosing() {
  const auto& clouds = SMapManager::Instance().fogBlockCtrl;
  return PopupMenuManager::Instance().IsActive() || (clouds && clouds->IsPriceShown());
}

bool ScreenTurns::IsMapCovered() {
  const Engine::Camera* map = UIUtil::MainCamera();
  if (map && !map->IsLive()) return true;  // a film, or a screen that covers everything
  return std::ranges::any_of(screens, [](int32_t id) { return FindOpen(id) != nullptr; });
}

}  // namespace HotFix_Project::VQD
