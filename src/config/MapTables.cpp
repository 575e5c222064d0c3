/*
 * Works out, from the raw columns of defenders and event choices, the values that the rest of the
 * game asks for. Init fills a row's derived fields, and a choice also enters an index under its
 * specialId, which the two group queries read and ClearIndexes empties. The other methods read the
 * columns afresh at each call and let the kind of the choice decide what param1 means.
 */
#include "config/MapTables.h"

#include "Code/Framework/texts/Localization.h"
#include "Code/Framework/texts/Parsing.h"
#include "config/Index.h"
#include "config/ItemTables.h"

namespace Game::Meta {

using ::Frame::Utils::ParseOr;
using HotFix_Project::GameCurrencyEnum;
using HotFix_Project::RewardTypeEnum;

// Defenders

void MetaInitialNpc::Init() {
  AddToPowerDic(power1, 1);
  AddToPowerDic(power2, 2);
  AddToPowerDic(power3, 3);
}

// Powers of 100, 0 and 50 give a total of 150 and entries for 1 and 3 only, so a reader of
// powerDic must expect gaps.
void MetaInitialNpc::AddToPowerDic(int64_t power, int32_t category) {
  if (power <= 0) return;
  totalPower += power;
  powerDic[category] = power;
}

// Choices of special events

namespace {
constinit GroupIndex<MetaNodeEventSpecial> choices;
}  // namespace

void MetaNodeEventSpecial::ClearIndexes() { choices->clear(); }

const std::vector<const MetaNodeEventSpecial*>* MetaNodeEventSpecial::GetEventSpecialListByGroupId(
    int32_t groupId) {
  return Find(choices, groupId);
}

bool MetaNodeEventSpecial::IsHaveEventSpecialTypeInGroup(int32_t groupId, EventTypeEnum type) {
  const auto* group = Find(choices, groupId);
  return group && std::any_of(group->begin(), group->end(), [&](const MetaNodeEventSpecial* choice) {
           return choice->EventType() == type;
         });
}

void MetaNodeEventSpecial::Init() {
  (*choices)[specialId].push_back(this);
  // The text is fixed here, so a change of language shows only after the table is loaded again.
  OpetionDes = ::Frame::Localization::LocalizationManager::GetContent(optionDes);
  if (EventType() != EventTypeEnum::Event_Exchange) return;
  std::vector<int32_t> price = ::Frame::Utils::SplitLeniently<int32_t>(param2, ":", false);
  // An exchange whose price is not exactly two numbers keeps item 0 and count 0. "5:100" gives 100
  // of currency 5, while "12:3" gives 3 of item 12.
  if (price.size() != 2) return;
  ExchangeEventNeedItemId = price[0];
  ExchangeEventNeedItemCount = price[1];
  // Currencies have the numbers up to 10.
  ExchangeType = price[0] > 10 ? RewardTypeEnum::REWARD_ITEM : RewardTypeEnum::REWARD_RESOURCE;
}

std::vector<int32_t> MetaNodeEventSpecial::DropList() const {
  std::vector<int32_t> rewards;
  // For a fight param1 holds a defender's number, which must not be taken for a reward. A piece
  // without a bar is parsed whole, so the example below gives 101 and 205.
  if (EventType() != EventTypeEnum::Event_Reward && EventType() != EventTypeEnum::Event_Exchange)
    return rewards;
  // "101|2,205": a reward and its number.
  for (const std::string& piece : ::Frame::Utils::SplitParts(param1, ','))
    rewards.push_back(ParseOr<int32_t>(std::string_view(piece).substr(0, piece.find('|'))));
  return rewards;
}

namespace {

struct ChoiceLook {
  const char *icon = nullptr, *background = nullptr;
};
ChoiceLook LookOf(MetaNodeEventSpecial::EventTypeEnum type) {
  using enum MetaNodeEventSpecial::EventTypeEnum;
  switch (type) {
    case Event_Attack:
      return {"sj_common_icon_1", "dt005"};
    case Event_Reward:
      return {"sj_common_icon_3", "dt003"};
    case Event_Exchange:
      return {"sj_common_icon_2", "dt004"};
    case Event_Ignore:
      return {"sj_common_icon_4", "dt002"};
    // Both pointers stay null here, so callers must test them before use.
    default:
      return {};
  }
}

}  // namespace

const char* MetaNodeEventSpecial::GetOptionIcon() const { return LookOf(EventType()).icon; }
const char* MetaNodeEventSpecial::GetBgSprite() const { return LookOf(EventType()).background; }

std::optional<MetaNodeEventSpecial::Preview> MetaNodeEventSpecial::GetPreviewReward() const {
  auto id = ParseOr<int32_t>(param1);
  if (EventType() == EventTypeEnum::Event_Attack) {
    const MetaInitialNpc* enemy = MetaInitialNpc::Get(id);
    // A fight shows the first reward of its defender; without a defender or a reward, 0 leads to
    // the empty answer below.
    id = enemy && !enemy->npcReward.empty() ? enemy->npcReward[0] : 0;
  } else if (EventType() != EventTypeEnum::Event_Reward && EventType() != EventTypeEnum::Event_Exchange) {
    return {};
  }
  const MetaReward* reward = id > 0 ? MetaReward::Get(id) : nullptr;
  if (!reward || reward->item.empty()) return {};
  Preview preview{reward->type[0], reward->item[0], reward->count[0]};
  // An item that no table has stands for a currency of that number.
  if (preview.type == RewardTypeEnum::REWARD_ITEM &&
      reward->currencyType[0] != GameCurrencyEnum::CURRENCY_NONE && !MetaItem::Get(preview.item))
    preview.type = RewardTypeEnum::REWARD_RESOURCE;
  return preview;
}

}  // namespace Game::Meta
