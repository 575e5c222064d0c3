#include "features/guide/LeadGuideInfo.h"

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "config/StoryTables.h"
#include "engine/base/Clock.h"
#include "features/guide/GuideEntity.h"
#include "features/guide/GuideWay.h"
#include "map/draw/MapCityLandEffectUtils.h"

namespace HotFix_Project {

using Game::Meta::MetaGuide;

void LeadGuideInfo::StartGuide() {
  constexpr double glance = 0.1;
  watch = Engine::CallEvery(this, glance, glance, Engine::forever, {this, &LeadGuideInfo::Watch});
}

void LeadGuideInfo::Reset() {
  watch.Cancel();
  GuideEntity::HideFinger();
  if (shownLand != Engine::Vector2Int(0)) MapCityAttakLandEffectUtils::HideGuideAttackLand();
}

// He sees for a moment what he has got.
void LeadGuideInfo::Watch() {
  constexpr double moment = 2;
  if (goal.isReached()) {
    GuideEntity::HideFinger();
    if (reachedAt < 0) reachedAt = Engine::Time().now;
    return Engine::Time().now - reachedAt < moment ? void() : EndGuide();
  }
  reachedAt = -1;
  if ((goal.isUnderWay && goal.isUnderWay()) || !Point()) GuideEntity::HideFinger();
}

bool LeadGuideInfo::Point() {
  const auto* rows = MetaGuide::GetGuideGroupById(goal.way);
  if (!rows) return false;
  for (size_t i = rows->size(); i-- > 0;) {
    const MetaGuide& row = *(*rows)[i];
    if (static_cast<GuideClickTypeEnum>(row.type) == GuideClickTypeEnum::CLICK_LAND) {
      if (PointAtLand()) return true;
    } else if (const Engine::Object* button = GuideWay::ButtonOf(row)) {
      GuideWay::PointAt(row, *button);
      return true;
    }
  }
  return false;
}

bool LeadGuideInfo::PointAtLand() {
  if (!goal.land || !GuideWay::IsMapFree()) return false;
  const Engine::Vector2Int land = goal.land();
  if (land == Engine::Vector2Int(0)) return false;
  if (std::exchange(shownLand, land) != land) {
    ME_MoveCamToGrid move;
    move.pos = land;
    GameFrame::DispatchEvent(move);
    MapCityAttakLandEffectUtils::ShowGuideAttackLand(land.x, land.y);
  }
  GuideEntity::PointAtTile(land);
  return true;
}

}  // namespace HotFix_Project
