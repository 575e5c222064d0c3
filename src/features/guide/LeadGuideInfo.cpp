/*
 * Leads the player to a goal by looking at the state of the game ten times a second instead of
 * waiting for events. Each look either finds the goal reached and ends the step after a short
 * moment, or places the finger anew. Point tries the rows of the way first and the button out of
 * the current screen last. The times startedAt, seenAt and reachedAt carry the waiting from one
 * look to the next.
 */
#include "features/guide/LeadGuideInfo.h"

#include <algorithm>
#include <ranges>

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "config/StoryTables.h"
#include "engine/base/Clock.h"
#include "engine/draw/Camera.h"
#include "engine/input/Input.h"
#include "engine/scene/Object.h"
#include "features/guide/GuideEntity.h"
#include "features/guide/GuideWay.h"
#include "map/draw/MapCityLandEffectUtils.h"
#include "map/draw/MapResController.h"
#include "map/grid/MapUtils.h"

namespace HotFix_Project {

using Game::Meta::MetaGuide;

// Beside the buttons, and below what is said of it.
static bool IsOnScreen(Engine::Vector2Int land) {
  // In viewport shares, from 0 to 1, so it fits every resolution.
  constexpr Engine::Rect open{0.12f, 0.26f, 0.76f, 0.46f};
  const Engine::Camera* camera = Engine::Camera::Main();
  return camera && open.Contains(Engine::Vector2(
                       camera->WorldToViewport(MapUtils::GridPosToWorldPos(land.x, land.y, true))));
}

void LeadGuideInfo::StartGuide() {
  constexpr double glance = 0.1;
  // The two times stay equal until a row has been pointed at; PointBack tells by this whether the
  // player has been led yet.
  startedAt = seenAt = Engine::Time().now;
  watch = Engine::CallEvery(this, glance, glance, Engine::forever, {this, &LeadGuideInfo::Watch});
}

void LeadGuideInfo::Reset() {
  // Stopped first, so that no later look brings the finger back.
  watch.Cancel();
  GuideEntity::HideFinger();
  GuideManager::Instance().SetGoal({});
  if (shownLand != Engine::Vector2Int(0)) MapCityAttakLandEffectUtils::HideGuideAttackLand();
}

void LeadGuideInfo::Watch() {
  const double now = Engine::Time().now;
  if (goal.isReached()) {
    GuideEntity::HideFinger();
    GuideManager::Instance().SetGoal({});
    // Only the first look that finds the goal reached sets the time. With a moment of 1 and a goal
    // reached at 20.0, the look at 20.9 waits and one at 21.0 ends the step.
    if (reachedAt < 0) reachedAt = now;
    return now - reachedAt < goal.moment ? void() : EndGuide();
  }
  // A goal that is lost again must hold for the full moment anew.
  reachedAt = -1;
  // The finger rests during the patience after the start and while the goal is under way; the
  // words are still set.
  const bool rests = now - startedAt < goal.patience || (goal.isUnderWay && goal.isUnderWay());
  if (goal.words) GuideManager::Instance().SetGoal(goal.words());
  if (rests || !Point()) GuideEntity::HideFinger();
}

bool LeadGuideInfo::Point() {
  const auto* rows = MetaGuide::GetGuideGroupById(goal.way);
  // An unknown group counts as astray, which also keeps the rows below from being read through
  // null.
  const bool isAstray = !rows || (goal.isAstray && goal.isAstray());
  // From the last row to the first, so the furthest reachable button gets the finger: if only the
  // first two of three can be touched, it is the second.
  if (!isAstray &&
      std::ranges::any_of(std::views::reverse(*rows), [this](auto* row) { return PointAt(*row); })) {
    seenAt = Engine::Time().now;
    return true;
  }
  return PointBack();
}

bool LeadGuideInfo::PointAt(const MetaGuide& row) {
  if (static_cast<GuideClickTypeEnum>(row.type) == GuideClickTypeEnum::CLICK_LAND) return PointAtLand();
  // The menu of another land has the same buttons.
  if (goal.land && row.ui_name == "MapMenu" &&
      MapUtils::WorldPosToGridPos(MapResController::PopupMenuContainer().Position()) != goal.land())
    return false;
  const Engine::Object* button = GuideWay::ButtonOf(row);
  if (button) GuideWay::PointAt(row, *button);
  return button != nullptr;
}

bool LeadGuideInfo::PointAtLand() {
  if (!goal.land || !GuideWay::IsMapFree()) return false;
  const Engine::Vector2Int land = goal.land();
  if (land == Engine::Vector2Int(0)) return false;
  // The mark is drawn only when the land changes, not at each look.
  if (std::exchange(shownLand, land) != land) {
    isInView = false;
    MapCityAttakLandEffectUtils::ShowGuideAttackLand(land.x, land.y);
  }
  // Once seen, the land stays counted as in view, so the camera doesn't pull the player back when
  // he moves the map away.
  isInView |= IsOnScreen(land);
  // Nobody's map moves while he touches it.
  if (constexpr double rest = 1.5; !isInView && Engine::Input().QuietFor() > rest) {
    isInView = true;
    GameFrame::DispatchEvent(ME_MoveCamToGrid{.pos = land});
  }
  // Until then the answer is false, and Point tries the other rows.
  if (isInView) GuideEntity::PointAtTile(land);
  return isInView;
}

// Whoever has just opened a screen wants to see it, and reads what he has left the way for.
bool LeadGuideInfo::PointBack() {
  constexpr double look = 3, reading = 12;
  const Engine::Object* button = GuideWay::WayBack();
  // With a calm of 5 the input must rest for 5 seconds before any row was shown and for 12
  // afterwards; a calm of 20 stays 20.
  const double calm = seenAt > startedAt ? std::max(goal.calm, reading) : goal.calm;
  if (!button || Engine::Time().now - seenAt < look || Engine::Input().QuietFor() < calm) return false;
  GuideEntity::PointAt(*button);
  return true;
}

}  // namespace HotFix_Project
