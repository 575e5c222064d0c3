// Turns what servers and tables say of rewards into records, shows them in rows, explains them, and lets them
// fly to where the player keeps them.
//
//   auto rewards = RewardUtils::GetRewardList(message.currency, message.item, message.soldier);
//   RewardUtils::PlayRewardAnimEffect(rewards, chest->Position());
#pragma once

#include <any>
#include <functional>
#include <span>
#include <vector>

#include "engine/base/Math.h"
#include "engine/base/OrderedMap.h"
#include "features/rewards/RewardInfo.h"

namespace Engine {
class Label;
class Object;
class SpriteWidget;
}  // namespace Engine
namespace Game::Meta {
struct MetaReward;
}

namespace HotFix_Project {

class ItemSpriteShow;
class TipsBubble;

using RewardList = std::vector<RewardPtr>;

// The parts of a row that show a reward. What a row lacks stays none.
struct RewardWidgets {
  ItemSpriteShow* icon = nullptr;
  Engine::Label* name = nullptr;
  Engine::SpriteWidget* quality = nullptr;
  Engine::Label *count = nullptr, *innerCount = nullptr;
  Engine::SpriteWidget *frontSprite = nullptr, *heroTypeIcon = nullptr;
  Engine::Object* starGrid = nullptr;
};

struct RewardUtils {
  // Records. Whatever is no hero, resource, soldier or placeholder counts as an item.

  static RewardPtr GetReward(int32_t metaId, int64_t count, RewardTypeEnum type);
  using Amounts = Engine::OrderedMap<int32_t, int64_t>;
  using Counts = Engine::OrderedMap<int32_t, int32_t>;
  static RewardList GetRewardList(const Amounts& currencies, const Counts& items, const Counts& soldiers,
                                  int32_t heroId = 0);
  static RewardList ConvertToRewardList(std::span<const int32_t> items, std::span<const int32_t> counts);
  static RewardList ConvertToRewardList(const Game::Meta::MetaReward& reward);  // its items
  static RewardList ConvertToRewardList(std::span<const int32_t> rewardIds);    // everything in them

  static RewardList GetRewardListFromType(const RewardList& list,
                                          std::initializer_list<RewardTypeEnum> types);
  // What a list shows first: below 0 for the first one. By kind, and then the better ones.
  static int32_t SortRewardInfo(const BaseRewardInfo& first, const BaseRewardInfo& second);
  static void Sort(RewardList& list);

  // Flights

  // Items fly into the bag, resources to the resource bar. `rewardReceived`: the player's state has them in
  // already.
  static void PlayRewardAnimEffect(const RewardList& list, Engine::Vector3 startPos = Engine::Vector3(0),
                                   bool rewardReceived = false, float scale = 1);
  // The same, and soldiers get a screen of their own; once it is closed, the action is called. Without
  // soldiers it never is.
  static void PlayRewardAnimPanel(const RewardList& list,
                                  std::function<void(const std::any&)> animDoneAction = {},
                                  std::any parameter = {});

  // Rows

  static void UpdateRewardShowInfo(const BaseRewardInfo* reward, const RewardWidgets& widgets);

  // What a tap on a reward tells: a window about an item, a bubble about anything else. Without a bubble there
  // is one for this time. `usePerfectShow`: equipment shows as the best of its kind.
  static void ShowRewardTipsInfo(const BaseRewardInfo& reward, TipsBubble* bubble,
                                 const Engine::Object& container, bool usePerfectShow = false);
  static void ShowItemRewardInfoTips(const Game::Meta::MetaItem* item, bool usePerfectShow = false);
  static void ShowCurrencyRewardsTips(GameCurrencyEnum currency, TipsBubble* bubble,
                                      const Engine::Object& container);
};

}  // namespace HotFix_Project
