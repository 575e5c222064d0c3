// Leads to something that the player is to reach, by a group of the table Guide: its rows are the way there, from the
// map to the last button. The finger lies on the farthest one that he can touch, wherever he is, or on the way back to
// them. He may look at something else first, and it is over as soon as he has what it leads to, by whatever way he came.
#pragma once

#include <functional>

#include "engine/scene/Timer.h"
#include "features/guide/GuideManager.h"
#include "features/guide/GuideSteps.h"

namespace Game::Meta {
struct MetaGuide;
}

namespace HotFix_Project {

class LeadGuideInfo : public BaseGuideInfo {
 public:
  struct Goal {
    int32_t way = 0;  // none: it waits, and only leads back to the map
    std::function<bool()> isReached;
    std::function<GuideGoal()> words;          // for the main screen; none: nothing is said
    std::function<Engine::Vector2Int()> land;  // what a row that leads to the map means; (0, 0) for none
    std::function<bool()> isUnderWay;          // he has done his part: there is nothing to point at
    std::function<bool()> isAstray;            // it looks as on the way, but isn't
    double moment = 2;                         // seconds for which he sees what he has got
    double patience = 0;                       // seconds for which he may find the way by himself
    double calm = 0;  // and for which he touches nothing before he is led out of a screen beside the way
  };
  explicit LeadGuideInfo(Goal goal)
      : BaseGuideInfo(GuideTriggerTypeEnum::GUIDE_DEFAULT), goal(std::move(goal)) {}

  void StartGuide() override;
  void Reset() override;

 private:
  void Watch();
  bool Point();
  bool PointAt(const Game::Meta::MetaGuide& row);
  bool PointAtLand();
  bool PointBack();

  const Goal goal;
  double startedAt = 0, reachedAt = -1, seenAt = 0;  // seenAt: when he was on the way
  Engine::Vector2Int shownLand{0};
  bool isInView = false;  // the map has been moved there, or had no need of it
  Engine::TimerHandle watch;
};

}  // namespace HotFix_Project
