// Below the player's portrait: what his next castle takes and brings, and how many soldiers wait to be
// healed.
#pragma once

#include "engine/kit/Controls.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "map/flow/MapLeader.h"
#include "ui/panel/WindowOf.h"

namespace HotFix_Project {

struct GoalCardParts {
  Engine::Ref<Engine::Object> castle, reached, missing, recruits,
      wounded;  // buttons, and what the first one shows
  Engine::Ref<Engine::SpriteWidget> look, landIcon, recruit1, recruit2, recruit3;
  Engine::Ref<Engine::ProgressBar> landBar, goldBar;
  Engine::Ref<Engine::Label> level, lands, gold, woundedCount, healingPrice;
};

class GoalCard : public WindowOf<GoalCardParts, BasePanelWindow> {
 public:
  void Show(const NextSteps* steps) const;  // none: there is nothing to show

 private:
  void ShowCastle(const CastleGoal& goal) const;
};

}  // namespace HotFix_Project
