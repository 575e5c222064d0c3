// Rows that show a reward each, for the lists of any screen. Their lists are of RewardPtr.
#pragma once

#include "features/rewards/RewardUtils.h"
#include "ui/lists/BaseItemDataWindow.h"
#include "ui/lists/RowOf.h"
#include "ui/widgets/ItemIcons.h"

namespace HotFix_Project {

// A list may carry it as its context, to say whether its rewards are named.
struct ItemRewardShowContext {
  bool showName = false;
};

struct RewardItemParts {
  Engine::Ref<Engine::SpriteWidget> bg;
  Engine::Ref<ItemSpriteShow> icon;
  Engine::Ref<Engine::Label> name, innerCount, count;
};

// Explains itself to a tap.
class RewardItemData : public RowOf<RewardItemParts, BaseRewardInfo> {
 protected:
  void Show(BaseRewardInfo& reward) override;
  void OnItemClick() override;
};

struct RewardAttribsItemParts {
  Engine::Ref<Engine::Label> rewardNumLabel;
  Engine::Ref<Engine::SpriteWidget> rewardImg;
};

// A currency with its amount; -1 is one that nobody knows.
class RewardAttribsItemData : public RowOf<RewardAttribsItemParts, BaseRewardInfo> {
 protected:
  void Show(BaseRewardInfo& reward) override;
};

}  // namespace HotFix_Project
