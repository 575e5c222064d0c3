// Rewards that are on their way to the player: who gives them raises one of these, and the screens that show
// such things play them.
#pragma once

#include <any>
#include <functional>
#include <memory>
#include <vector>

#include "Code/Framework/core/ModuleEvent.h"
#include "engine/base/Math.h"

namespace HotFix_Project {

class BaseRewardInfo;

struct ME_BasePlayRewardAnimEffect : ModuleEvent {
  enum class PlayRewardAnimTypeEnum : int32_t { REWARD_ITEM_FLY_TO_BAG, REWARD_RESOURCE, REWRAD_SOLDIER };

  Engine::Vector3 startPos{0};
  std::vector<std::shared_ptr<BaseRewardInfo>> rewardList;
  bool rewardReceived = false;  // the amounts on the screen have them in already
  float scale = 1;              // of a flight of resources
  PlayRewardAnimTypeEnum animType = PlayRewardAnimTypeEnum::REWARD_ITEM_FLY_TO_BAG;
};

struct ME_ItemFlyToBagAnimEffect : ME_BasePlayRewardAnimEffect {};
struct ME_GetResourceAnimEffect : ME_BasePlayRewardAnimEffect {
  ME_GetResourceAnimEffect() { animType = PlayRewardAnimTypeEnum::REWARD_RESOURCE; }
};
struct ME_GetSoldierAnimEffect : ME_BasePlayRewardAnimEffect {
  ME_GetSoldierAnimEffect() { animType = PlayRewardAnimTypeEnum::REWRAD_SOLDIER; }
  std::function<void(const std::any&)> animDoneAction;
  std::any parameter;
};

}  // namespace HotFix_Project
