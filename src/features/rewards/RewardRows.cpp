/*
 * Fills list rows from reward records: a general row that leaves most of its look to RewardUtils,
 * and a plain one for currencies.
 */
#include "features/rewards/RewardRows.h"

#include "Code/Framework/log/Debug.h"
#include "config/ResourceUtils.h"

namespace HotFix_Project {

void RewardItemData::Show(BaseRewardInfo& reward) {
  if (name) {
    // Without a context of this type the label keeps its present visibility.
    auto* context = ItemHost() ? std::any_cast<ItemRewardShowContext>(&ItemHost()->ItemContext()) : nullptr;
    if (context) name->object.SetActive(context->showName);
    name->SetText(reward.Name());
  }
  // The name is left out on purpose: UpdateRewardShowInfo would switch the label on again and put
  // the amount before a currency's name.
  RewardUtils::UpdateRewardShowInfo(&reward,
                                    {.icon = icon, .quality = bg, .count = count, .innerCount = innerCount});
}

void RewardItemData::OnItemClick() {
  if (const BaseRewardInfo* reward = ItemRecord()) RewardUtils::ShowRewardTipsInfo(*reward, nullptr, *go);
}

void RewardAttribsItemData::Show(BaseRewardInfo& reward) {
  constexpr int64_t unknown = -1;
  // A reward of another kind is logged and the row stays as it was.
  if (reward.Type() != RewardTypeEnum::REWARD_RESOURCE)
    return Debug::LogError("错误奖励类型={0}", static_cast<int32_t>(reward.Type()));
  rewardImg->SetSpriteName(reward.Icon());  // also beside "?": the row may have shown another currency
  rewardNumLabel->SetText(reward.Count == unknown ? "?" : ResourceUtils::GetResourceShowStr(reward.Count));
}

}  // namespace HotFix_Project
