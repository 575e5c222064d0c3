/*
 * Builds reward records from ids and counts, filters and sorts them, sends them to the animations,
 * draws them into widgets and explains them on a tap. The lists hold shared records, so filtered
 * lists point to the same rewards as their source. Drawing and sorting both branch on Type() and
 * then cast to the matching class, so each record's type must fit its class. Items are the
 * exception: two classes report REWARD_ITEM, and ItemOf tells them apart.
 */
#include "features/rewards/RewardUtils.h"

#include <algorithm>

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/log/Debug.h"
#include "Code/Framework/texts/Localization.h"
#include "config/HeroTables.h"
#include "config/ItemTables.h"
#include "config/ResourceUtils.h"
#include "engine/base/Global.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "features/bag/BagGameData.h"
#include "features/heroes/HeroUtils.h"
#include "features/resources/CurrencyUtils.h"
#include "features/rewards/TipsPanels.h"
#include "ui/dialogs/ItemLook.h"
#include "ui/dialogs/TipsBubble.h"
#include "ui/effects/RewardAnimEvents.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelUtils.h"
#include "ui/widgets/ItemIcons.h"

namespace HotFix_Project {

using namespace Engine;
using enum RewardTypeEnum;

// Records

RewardPtr RewardUtils::GetReward(int32_t metaId, int64_t count, RewardTypeEnum type) {
  // Only currencies keep the 64-bit count. The other records take int32_t, so their counts must
  // fit into that.
  auto number = static_cast<int32_t>(count);
  switch (type) {
    case REWARD_HERO:
      return std::make_shared<HeroRewardInfo>(metaId, number);
    case REWARD_RESOURCE:
      // For a currency the id is the value of the enum, not a row of a table.
      return std::make_shared<ResourceRewardInfo>(static_cast<GameCurrencyEnum>(metaId), count);
    case REWARD_SOLDIER:
      return std::make_shared<SoldierRewardInfo>(metaId, number);
    case REWARD_FAKE:
      return std::make_shared<FakeRewardInfo>(metaId, number);
    // Kinds without a case above become an item record, with metaId taken as an item id.
    default:
      return std::make_shared<ItemRewardInfo>(metaId, number);
  }
}

RewardList RewardUtils::GetRewardList(const Amounts& currencies, const Counts& items, const Counts& soldiers,
                                      int32_t heroId) {
  RewardList list;
  auto add = [&list](const auto& counts, RewardTypeEnum type) {
    for (const auto& [id, count] : counts) list.push_back(GetReward(id, count, type));
  };
  add(currencies, REWARD_RESOURCE);
  add(items, REWARD_ITEM);
  add(soldiers, REWARD_SOLDIER);
  // Zero or less means that there is no hero; a hero counts once.
  if (heroId > 0) list.push_back(GetReward(heroId, 1, REWARD_HERO));
  return list;
}

RewardList RewardUtils::ConvertToRewardList(std::span<const int32_t> items, std::span<const int32_t> counts) {
  RewardList list;
  // The two lists run in parallel and the shorter one sets the end: three items with two counts
  // give two rewards. Items that the table lacks are left out without a log entry.
  for (size_t i = 0; i < std::min(items.size(), counts.size()); i++)
    if (RewardPtr reward = GetReward(items[i], counts[i], REWARD_ITEM); reward->IsLegalItem())
      list.push_back(std::move(reward));
  return list;
}

RewardList RewardUtils::ConvertToRewardList(const MetaReward& reward) {
  // Takes each entry as an item and does not read the row's types; the overload for reward ids
  // does.
  return ConvertToRewardList(reward.item, reward.count);
}

RewardList RewardUtils::ConvertToRewardList(std::span<const int32_t> rewardIds) {
  RewardList list;
  for (int32_t id : rewardIds) {
    const MetaReward* reward = MetaReward::Get(id);
    if (!reward) {
      Debug::LogError("Meta [{0}] does not have an id: {1}", "Reward", id);
      // One missing row costs only its own rewards; the remaining ids are still converted.
      continue;
    }
    for (size_t i = 0; i < std::min({reward->item.size(), reward->count.size(), reward->type.size()}); i++)
      list.push_back(GetReward(reward->item[i], reward->count[i], reward->type[i]));
  }
  return list;
}

RewardList RewardUtils::GetRewardListFromType(const RewardList& list,
                                              std::initializer_list<RewardTypeEnum> types) {
  // The order of the source is kept, and the source itself stays unchanged.
  RewardList found;
  std::ranges::copy_if(list, std::back_inserter(found), [&](const RewardPtr& reward) {
    return std::ranges::count(types, reward->Type()) > 0;
  });
  return found;
}

namespace {

int32_t Compare(int64_t first, int64_t second) { return first < second ? -1 : first > second; }

const MetaItem* ItemOf(const BaseRewardInfo& reward) {
  // Tries both record classes that report REWARD_ITEM. The result is null for other kinds and for
  // items without a row, so callers have to check it.
  if (auto* item = dynamic_cast<const ItemRewardInfo*>(&reward)) return item->Meta();
  auto* owned = dynamic_cast<const RealItemRewardInfo*>(&reward);
  return owned ? owned->Meta() : nullptr;
}

// By which the rewards of one kind stand, smaller numbers first.
std::pair<int64_t, int64_t> Rank(const BaseRewardInfo& reward) {
  // The type decides which cast is valid, so a case must match the class that reports it. A
  // missing row ranks as zeros.
  switch (reward.Type()) {
    case REWARD_HERO: {
      const MetaHero* hero = static_cast<const HeroRewardInfo&>(reward).Meta();
      return {hero ? hero->type : 0, 0};
    }
    case REWARD_RESOURCE:
      return {static_cast<int64_t>(static_cast<const ResourceRewardInfo&>(reward).ResourceType), 0};
    case REWARD_ITEM: {
      const MetaItem* item = ItemOf(reward);
      // Negated so that higher colors come first: 5 becomes -5 and stands before 3, which becomes
      // -3.
      return {item ? -item->color : 0, 0};
    }
    case REWARD_SOLDIER: {
      const MetaSoldier* soldier = static_cast<const SoldierRewardInfo&>(reward).Meta();
      // Higher levels first, and within a level the smaller type: level 4 type 2 gives {-4, 2} and
      // stands before level 3 type 1 with {-3, 1}.
      return soldier ? std::pair<int64_t, int64_t>(-soldier->level, soldier->type)
                     : std::pair<int64_t, int64_t>();
    }
    case REWARD_EXP:
      return {-reward.Count, 0};
    default:
      return {};
  }
}

}  // namespace

int32_t RewardUtils::SortRewardInfo(const BaseRewardInfo& first, const BaseRewardInfo& second) {
  // The arguments are swapped, so the kind with the larger enum value comes first. Rank only
  // matters within one kind.
  if (first.Type() != second.Type())
    return Compare(static_cast<int64_t>(second.Type()), static_cast<int64_t>(first.Type()));
  auto one = Rank(first), other = Rank(second);
  return one.first != other.first ? Compare(one.first, other.first) : Compare(one.second, other.second);
}

void RewardUtils::Sort(RewardList& list) {
  // Stable, so rewards that rank alike, such as two heroes of one type, keep the order they came
  // in.
  std::ranges::stable_sort(list, [](const RewardPtr& first, const RewardPtr& second) {
    return SortRewardInfo(*first, *second) < 0;
  });
}

// Flights

void RewardUtils::PlayRewardAnimEffect(const RewardList& list, Vector3 startPos, bool rewardReceived,
                                       float scale) {
  // Splits the list between two animations, one for items and experience and one for currencies.
  // Heroes and soldiers fly in neither, and an animation with nothing to show is not raised.
  ME_ItemFlyToBagAnimEffect items;
  items.startPos = startPos;
  items.rewardList = GetRewardListFromType(list, {REWARD_ITEM, REWARD_EXP});
  if (!items.rewardList.empty()) GameFrame::DispatchEvent(items);
  ME_GetResourceAnimEffect resources;
  // Currencies start at depth 0, while items keep the depth of the given position.
  resources.startPos = {startPos.x, startPos.y, 0};
  resources.rewardList = GetRewardListFromType(list, {REWARD_RESOURCE});
  resources.rewardReceived = rewardReceived;
  resources.scale = scale;
  if (!resources.rewardList.empty()) GameFrame::DispatchEvent(resources);
}

void RewardUtils::PlayRewardAnimPanel(const RewardList& list,
                                      std::function<void(const std::any&)> animDoneAction,
                                      std::any parameter) {
  PlayRewardAnimEffect(list);
  ME_GetSoldierAnimEffect soldiers;
  soldiers.rewardList = GetRewardListFromType(list, {REWARD_SOLDIER});
  soldiers.animDoneAction = std::move(animDoneAction);
  soldiers.parameter = std::move(parameter);
  // The action travels inside this event, so for a list without soldiers nothing is raised here
  // and the action is not called.
  if (!soldiers.rewardList.empty()) GameFrame::DispatchEvent(soldiers);
}

// Rows

namespace {

// What a row shows of a reward. Texts and sprites that are none hide their part.
struct Look {
  std::optional<std::string> name, quality, count, innerCount, heroType;
  Tone nameTone = Tone::Text;
  bool hasNoFrontSprite = false;
};

// A null label means that the row has no such part. An empty text is not the same as none: it
// keeps the label switched on.
void ShowText(Label* label, const std::optional<std::string>& text) {
  if (!label) return;
  label->object.SetActive(text.has_value());
  if (text) label->SetText(*text);
}
void ShowSprite(SpriteWidget* widget, const std::optional<std::string>& sprite) {
  if (!widget) return;
  widget->object.SetActive(sprite.has_value());
  if (sprite) widget->SetSpriteName(*sprite);
}

// Decides by kind what a row shows, without touching a widget. Parts left unset are hidden later
// by ShowText and ShowSprite.
Look LookOf(const BaseRewardInfo& reward) {
  std::string times = LocalizationManager::GetContent("x{0}", reward.Count);
  switch (reward.Type()) {
    case REWARD_HERO: {
      const MetaHero* hero = static_cast<const HeroRewardInfo&>(reward).Meta();
      Look look{.name = reward.Name(), .hasNoFrontSprite = true};
      // Without its row a hero keeps only the name; frame and type sprite stay unset.
      if (!hero) return look;
      look.nameTone = ToneOfRank(hero->quality);
      look.quality = "build_hero_icon_" + ToText(hero->quality);
      look.heroType = HeroUtils::GetHeroTypeIcon(hero->type);
      return look;
    }
    case REWARD_RESOURCE:
      return {.name = ToText(reward.Count) + " " + reward.Name(),
              .quality = "general_common_iteam_2",
              .innerCount = ResourceUtils::GetResourceShowStr(reward.Count)};
    case REWARD_EXP:
      return {.name = ToText(reward.Count) + " " + reward.Name(),
              .quality = "common_jin1",
              .nameTone = Tone::Gold};
    case REWARD_SOLDIER:
      return {.name = reward.Name(), .count = times, .hasNoFrontSprite = true};
    // Items, owned or not, and whatever has no case above. Without a row the color counts as 0.
    default: {
      const MetaItem* item = ItemOf(reward);
      int32_t color = item ? item->color : 0;
      Look look{.name = reward.Name(),
                .quality = ItemLook::Frame(color),
                .count = times,
                .nameTone = ToneOfRank(color)};
      if (item && item->ShouldShowInnerCount) look.innerCount = item->innerStr;
      return look;
    }
  }
}

}  // namespace

void RewardUtils::UpdateRewardShowInfo(const BaseRewardInfo* reward, const RewardWidgets& widgets) {
  // These return before any widget is touched, so a reused row keeps what it showed before.
  if (!reward || reward->Type() == REWARD_NONE || reward->Type() == REWARD_TECH) return;
  auto* owned = dynamic_cast<const RealItemRewardInfo*>(reward);
  // Owned equipment, and owned items without a row, are not drawn here either.
  if (owned && (!owned->Meta() || ItemLook::IsEquipment(*owned->Meta()))) return;
  if (owned && widgets.starGrid) widgets.starGrid->SetActive(false);
  if (widgets.icon) widgets.icon->UpdateShowInfo(reward->Icon());
  // A placeholder has only its number, so name and frame are left as they were. CountStr gives the
  // bare count here, without the "+ " of other kinds.
  if (reward->Type() == REWARD_FAKE) {
    ShowText(widgets.count, reward->CountStr());
    ShowText(widgets.innerCount, {});
    ShowSprite(widgets.frontSprite, {});
    return ShowSprite(widgets.heroTypeIcon, {});
  }
  Look look = LookOf(*reward);
  ShowText(widgets.name, look.name);
  // ShowText copes with a null label, but the tone is set on the widget directly and needs its own
  // check.
  if (widgets.name) widgets.name->SetTone(look.nameTone);
  ShowSprite(widgets.quality, look.quality);
  ShowText(widgets.count, look.count);
  ShowText(widgets.innerCount, look.innerCount);
  ShowSprite(widgets.heroTypeIcon, look.heroType);
  // The front sprite is only ever hidden here. For kinds that may have one it stays as the row set
  // it.
  if (look.hasNoFrontSprite) ShowSprite(widgets.frontSprite, {});
}

// What a tap tells

namespace {

void ShowBubble(const std::string& name, const std::string& desc, TipsBubble* bubble,
                const Object& container) {
  if (name.empty()) return;
  static constinit Global<std::unique_ptr<TipsBubble>> ownBubble;  // the last one, for as long as it shows
  // A bubble from the caller is only borrowed. Otherwise a new one goes into the static, which
  // keeps it alive after this call and destroys the one before it, so there is at most one of our
  // own.
  if (!bubble) {
    *ownBubble = std::make_unique<TipsBubble>();
    bubble = ownBubble->get();
  }
  // The description goes on a second line; without one the name stands alone, with no empty line
  // below.
  bubble->UpdateShowInfo(desc.empty() ? name : name + "\n" + desc, container.Position());
}

}  // namespace

void RewardUtils::ShowRewardTipsInfo(const BaseRewardInfo& reward, TipsBubble* bubble,
                                     const Object& container, bool usePerfectShow) {
  // Currencies go first, as they are told by their enum value. The other kinds that are not items
  // get a bubble at the container, while items open a panel and use neither bubble nor container.
  if (auto* resource = dynamic_cast<const ResourceRewardInfo*>(&reward))
    return ShowCurrencyRewardsTips(resource->ResourceType, bubble, container);
  if (reward.Type() != REWARD_ITEM) return ShowBubble(reward.Name(), reward.Desc(), bubble, container);
  bool isOwned = dynamic_cast<const RealItemRewardInfo*>(&reward);
  // For an item the player owns, usePerfectShow is dropped whatever the caller asked.
  ShowItemRewardInfoTips(ItemOf(reward), usePerfectShow && !isOwned);
}

void RewardUtils::ShowItemRewardInfoTips(const MetaItem* item, bool usePerfectShow) {
  if (!item) return;
  // Equipment is tested before boxes and leaves at once. Its panel receives a TipsEquipViewModel,
  // the two others the bare row pointer, so each panel must read the type it is sent.
  if (ItemLook::IsEquipment(*item))
    return PanelUtils::OpenPanel(PanelID::TipsEquipPanel, TipsEquipViewModel{item, usePerfectShow});
  bool isBox = item->IsFunctionMatch(MetaItem::ItemFunctionTypeEnum::TreasureBox);
  PanelUtils::OpenPanel(isBox ? PanelID::TipsTreasureBoxPanel : PanelID::TipsItemPanel, item);
}

void RewardUtils::ShowCurrencyRewardsTips(GameCurrencyEnum currency, TipsBubble* bubble,
                                          const Object& container) {
  // No currency means nothing to explain, so no texts are looked up.
  if (currency == GameCurrencyEnum::CURRENCY_NONE) return;
  ShowBubble(CurrencyUtils::GetCurrencyShowName(currency), CurrencyUtils::GetCurrencyShowDesc(currency),
             bubble, container);
}

}  // namespace HotFix_Project
