// Leads to something that the player is to reach, by a group of the table Guide: its rows are the way there, from the
// map to the last button. The finger lies on the farthest one that he can touch, wherever he is. He may look at
// something else first: there it waits, and it is over as soon as he has what it leads to, by whatever way he came.
#pragma once

#include <functional>

#include "engine/scene/Timer.h"
#include "features/guide/GuideSteps.h"

namespace HotFix_Project {

class LeadGuideInfo : public BaseGuideInfo {
 public:
  struct Goal {
    int32_t way = 0;  // none: it only waits
    std::function<bool()> isReached;
    std::function<Engine::Vector2Int()> land;  // what a row that leads to the map means; (0, 0) for none
    std::function<bool()> isUnderWay;          // he has done his part: there is nothing to point at
  };
  explicit LeadGuideInfo(Goal goal)
      : BaseGuideInfo(GuideTriggerTypeEnum::GUIDE_DEFAULT), goal(std::move(goal)) {}

  void StartGuide() override;
  void Reset() override;

 private:
  void Watch();
  bool Point();
  bool PointAtLand();

  const Goal goal;
  double reachedAt = -1;
  Engine::Vector2Int shownLand{0};  // the map has been moved there
  Engine::TimerHandle watch;
};

}  // namespace HotFix_Project
