/*
 * Prepares items, rewards and properties while their tables load, and lists rewards for display.
 * An item turns its columns into enums, joins the index by function and composes its texts; a
 * reward splits its entries into parallel lists, which GetAllRewardSoul later resolves against the
 * tables of heroes, items and soldiers. Names and descriptions are fetched during loading, so the
 * texts have to be available before that.
 */
#include "config/ItemTables.h"

#include "Code/Framework/log/Debug.h"
#include "Code/Framework/texts/Localization.h"
#include "Code/Framework/utilities/CommonUtil.h"
#include "config/HeroTables.h"
#include "config/Index.h"

namespace Game::Meta {

using ::Frame::Debug;
using ::Frame::Localization::LocalizationManager;
using HotFix_Project::CommonUtil;
using std::string;

// Items

namespace {
constinit GroupIndex<MetaItem> itemsByFunction;
}  // namespace

void MetaItem::ClearIndexes() { itemsByFunction->clear(); }
const std::vector<const MetaItem*>* MetaItem::GetMetaItemListFromFunction(int32_t function) {
  return Find(itemsByFunction, function);
}

void MetaItem::Init() {
  itemFunction = static_cast<ItemFunctionTypeEnum>(function);
  itemColor = static_cast<ItemQualityEnum>(color);
  itemUseCategory = static_cast<ItemUseCategory>(useCategory);
  itemBagType = static_cast<ItemTabEnum>(bagType);
  (*itemsByFunction)[function].push_back(this);

  using enum ItemFunctionTypeEnum;
  // In the first group param1 is an amount, in the second a time; its text goes into both name and
  // description. Other functions leave through the default branch, with innerStr empty and no
  // count over the icon.
  switch (itemFunction) {
    case Resource_Gold:
    case Resource_Diamond:
    case Stamina:
    case Hero_EXP:
      innerStr = CommonUtil::GetResourceString(::Frame::Utils::ParseStrictly<int64_t>(param1));
      break;
    case SpeedUp_Building:
    case SpeedUp_Train:
    case SpeedUp_Cure:
    case War_Protected:
      innerStr = CommonUtil::ParseItemTimeToString(::Frame::Utils::ParseStrictly<int64_t>(param1));
      break;
    default:
      itemName = LocalizationManager::GetContent(name);
      itemDesc = LocalizationManager::GetContent(desc);
      return;
  }
  ShouldShowInnerCount = true;
  itemName = LocalizationManager::GetContent(name, innerStr);
  itemDesc = LocalizationManager::GetContent(desc, innerStr);
}

// Rewards

ItemSoul::ItemSoul(int32_t id, int32_t quality, string icon, string nameKey, int32_t count, string desc,
                   const BaseMeta* meta)
    : Quality(quality),
      Icon(std::move(icon)),
      NameKey(std::move(nameKey)),
      Name(LocalizationManager::GetContent(NameKey)),
      Count(count),
      Desc(std::move(desc)),
      Id(id),
      Meta(meta) {}

void MetaReward::RewardRule(const std::vector<string>& entries) {
  // All four lists get their full size first, so that index i means the same entry in each. A
  // rejected entry keeps these defaults and does not shift the ones after it.
  item.assign(entries.size(), 0);
  type.assign(entries.size(), RewardTypeEnum::REWARD_NONE);
  count.assign(entries.size(), 0);
  currencyType.assign(entries.size(), GameCurrencyEnum::CURRENCY_ALL_GOLD);
  for (size_t i = 0; i < entries.size(); i++) {
    const string& entry = entries[i];
    size_t start = entry.find('['), end = entry.find(']');
    // An opening bracket may be missing: "3-1001-5]" is read like "[3-1001-5]".
    start = start == string::npos ? 0 : start + 1;
    // A closing bracket ahead of the opening one is refused too, since end - start would wrap
    // around below.
    if (end == string::npos || end < start) {
      Debug::LogError("MetaRewardid={0},error RewardRule reward[i]==={1},Exception:{2}", id, entry,
                      "the closing bracket is missing");
      continue;
    }
    std::vector<string> parts = Engine::Split(std::string_view(entry).substr(start, end - start), "-", true);
    if (parts.size() == 3) {
      GetValueByStrList(i, parts);
    } else {
      Debug::LogError("MetaRewardid={0},error reward[i]==={1}", id, entry);
    }
  }
}

void MetaReward::GetValueByStrList(size_t i, const std::vector<string>& parts) {
  type[i] = static_cast<RewardTypeEnum>(::Frame::Utils::ParseOr<int32_t>(parts[0]));
  item[i] = ::Frame::Utils::ParseOr<int32_t>(parts[1]);
  count[i] = ::Frame::Utils::ParseOr<int32_t>(parts[2]);
  // This replaces the default CURRENCY_ALL_GOLD, which therefore remains only on entries that were
  // refused.
  currencyType[i] = type[i] == RewardTypeEnum::REWARD_ITEM ? GameCurrencyEnum::CURRENCY_DOLLAR
                                                           : GameCurrencyEnum::CURRENCY_NONE;
}

std::vector<ItemSoul> MetaReward::GetAllRewardSoul() const {
  std::vector<ItemSoul> souls;
  // Generic because the three row types share column names but no common type that has them. An id
  // without a row is logged and left out, so positions in the result need not match those in the
  // lists.
  auto add = [&](const auto* row, int32_t quality, size_t i) {
    if (row) souls.emplace_back(row->id, quality, row->icon, row->name, count[i], row->desc, row);
    if (!row) Debug::LogError("MetaReward {0} gives what no table has: {1}", id, item[i]);
  };
  for (size_t i = 0; i < item.size(); i++) {
    switch (type[i]) {
      case RewardTypeEnum::REWARD_HERO: {
        const MetaHero* hero = MetaHero::Get(item[i]);
        add(hero, hero ? hero->quality : 0, i);
        break;
      }
      case RewardTypeEnum::REWARD_ITEM: {
        const MetaItem* thing = MetaItem::Get(item[i]);
        add(thing, thing ? thing->color : 0, i);
        break;
      }
      case RewardTypeEnum::REWARD_SOLDIER: {
        const MetaSoldier* soldier = MetaSoldier::Get(item[i]);
        // For soldiers the type stands in the place of quality.
        add(soldier, soldier ? soldier->type : 0, i);
        break;
      }
      // Resources are left out silently, while the default branch, which also gets refused
      // entries, logs a warning.
      case RewardTypeEnum::REWARD_RESOURCE:
        break;
      default:
        Debug::LogWarning("暂时只处理三种类型的奖励！！！！！！！！！！！！");
    }
  }
  return souls;
}

// Properties

void MetaProperty::Init() { description = LocalizationManager::GetContent(desc); }

}  // namespace Game::Meta
