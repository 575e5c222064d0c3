// Rows that show a reward each, for the lists of any screen. Their lists are of RewardPtr.
#pragma once

#include "features/rewards/RewardUtils.h"
#include "ui/lists/BaseItemDataWindow.h"
#include "ui/widgets/ItemIcons.h"

namespace HotFix_Project {

// A list may carry it as its context, to say whether its rewards are named.
struct ItemRewardShowContext {
  bool showName = false;
};

class RewardItemData : public ItemRow<RewardItemData, BaseRewardInfo> {
 public:
  Engine::Ref<Engine::SpriteWidget> bg;
  Engine::Ref<ItemSpriteShow> icon;
  Engine::Ref<Engine::Label> name, innerCount, count;
  static constexpr auto bindings =
      Engine::Bind<&RewardItemData::bg, &RewardItemData::icon, &RewardItemData::name,
                   &RewardItemData::innerCount, &RewardItemData::count>();

 protected:
  void Show(BaseRewardInfo& reward) override;
};

// A currency with its amount; -1 is one that nobody knows.
class RewardAttribsItemData : public ItemRow<RewardAttribsItemData, BaseRewardInfo> {
 public:
  Engine::Ref<Engine::Label> rewardNumLabel;
  Engine::Ref<Engine::SpriteWidget> rewardImg;
  static constexpr auto bindings =
      Engine::Bind<&RewardAttribsItemData::rewardNumLabel, &RewardAttribsItemData::rewardImg>();

 protected:
  void Show(BaseRewardInfo& reward) override;
};

}  // namespace HotFix_Project
