/*
 * Answers, for each kind of reward, what lists and animations ask: sprite, name, description,
 * count text and the object that flies. Currencies pass the questions on to CurrencyUtils, table
 * rewards look up their row by MetaId on each call, and owned items go through their view model.
 * An owned item copies its count once, at construction. Where a row or item is missing, the texts
 * come back empty, so callers need no check of their own.
 */
#include "features/rewards/RewardInfo.h"

#include "Code/Framework/log/Debug.h"
#include "Code/Framework/texts/Localization.h"
#include "config/HeroLearning.h"
#include "config/HeroTables.h"
#include "config/ItemTables.h"
#include "config/ResourceUtils.h"
#include "features/bag/BagGameData.h"
#include "features/resources/CurrencyUtils.h"
#include "ui/effects/TemplateConfig.h"
#include "ui/widgets/ItemIcons.h"

namespace HotFix_Project {

std::string BaseRewardInfo::GetShowCountStr() const { return "+ " + Engine::ToText(Count); }

const std::string& BaseRewardInfo::CountStr() const {
  // Built through the virtual GetShowCountStr, so each kind decides its own form. Once built it
  // stays: a later change to Count does not reach this text.
  if (countStr.empty()) countStr = GetShowCountStr();
  return countStr;
}

const HeroRewardInfo* BaseRewardInfo::GetItemByType() const {
  return dynamic_cast<const HeroRewardInfo*>(this);
}

namespace {

constexpr int32_t flyingIconSize = 128;

// The size serves as both width and height. An empty caption, as experience passes, leaves the
// icon without an amount.
std::shared_ptr<BaseTemplateConfig> FlyingIcon(const std::string& icon, const std::string& caption) {
  auto flying = std::make_shared<IconBottomTextTemplateConfig>();
  flying->Init(icon, caption, flyingIconSize, flyingIconSize);
  return flying;
}

// What a row is called, and what is to be said of it.
std::string NameOf(const MetaItem& row) { return row.itemName; }
using Game::Meta::DescOf;
// For rows whose name is a localization key, here heroes and soldiers. Items use the plain
// overload above, which wins over the template and takes itemName as it stands.
template <class Row>
std::string NameOf(const Row& row) {
  return LocalizationManager::GetContent(row.name);
}
template <class Row>
std::string DescOf(const Row& row) {
  return LocalizationManager::GetContent(row.desc);
}

}  // namespace

// Currencies and experience

std::string ResourceRewardInfo::Icon() const { return CurrencyUtils::GetCurrencyIcon(ResourceType); }
std::string ResourceRewardInfo::Name() const { return CurrencyUtils::GetCurrencyShowName(ResourceType); }
std::string ResourceRewardInfo::Desc() const { return CurrencyUtils::GetCurrencyShowDesc(ResourceType); }
std::string ResourceRewardInfo::GetShowCountStr() const {
  return "+ " + ResourceUtils::GetResourceShowStr(Count);
}
std::shared_ptr<BaseTemplateConfig> ResourceRewardInfo::GetFlyToTargetObject() const {
  return FlyingIcon(Icon(), CountStr());
}

std::string ExpRewardInfo::Name() const { return LocalizationManager::GetContent("public437"); }
std::shared_ptr<BaseTemplateConfig> ExpRewardInfo::GetFlyToTargetObject() const {
  return FlyingIcon(Icon(), "");
}

// Rows of tables

template <class Row, RewardTypeEnum type>
const Row* RowRewardInfo<Row, type>::Meta() const {
  // Nothing is kept between calls, so an unknown id is logged again by each of Icon, Name and
  // Desc.
  const Row* row = Row::Get(MetaId);
  constexpr const char* table = type == RewardTypeEnum::REWARD_ITEM   ? "Item"
                                : type == RewardTypeEnum::REWARD_HERO ? "Hero"
                                                                      : "Soldier";
  if (!row) Debug::LogError("Meta [{0}] does not have an id: {1}", table, MetaId);
  return row;
}
template <class Row, RewardTypeEnum type>
std::string RowRewardInfo<Row, type>::Icon() const {
  const Row* row = Meta();
  return row ? row->icon : "";
}
template <class Row, RewardTypeEnum type>
std::string RowRewardInfo<Row, type>::Name() const {
  const Row* row = Meta();
  return row ? NameOf(*row) : "";
}
template <class Row, RewardTypeEnum type>
std::string RowRewardInfo<Row, type>::Desc() const {
  const Row* row = Meta();
  return row ? DescOf(*row) : "";
}
// The member templates are defined in this file alone, so each row type used elsewhere must be
// instantiated here. A new kind also needs its table name in Meta, where the last branch says
// "Soldier" for whatever is neither item nor hero.
template class RowRewardInfo<MetaItem, RewardTypeEnum::REWARD_ITEM>;
template class RowRewardInfo<MetaHero, RewardTypeEnum::REWARD_HERO>;
template class RowRewardInfo<MetaSoldier, RewardTypeEnum::REWARD_SOLDIER>;

// Asks the table directly and not through Meta, so that testing an unknown id writes nothing to
// the log.
bool ItemRewardInfo::IsLegalItem() const { return MetaItem::Get(MetaId) != nullptr; }
bool HeroRewardInfo::IsLegalItem() const { return MetaHero::Get(MetaId) != nullptr; }

std::shared_ptr<BaseTemplateConfig> ItemRewardInfo::GetFlyToTargetObject() const {
  auto flying = std::make_shared<ItemSpriteShowTemplate>();
  flying->Init(Meta(), CountStr());
  return flying;
}

// What the player owns

RealItemRewardInfo::RealItemRewardInfo(std::shared_ptr<ItemViewModel> item)
    : BaseRewardInfo(item ? item->Count : 0), Item(std::move(item)) {}

// Null both without an item and for an item without a row; the members below lean on this one
// check.
const MetaItem* RealItemRewardInfo::Meta() const { return Item ? Item->Meta : nullptr; }
int32_t RealItemRewardInfo::MetaId() const { return Meta() ? Meta()->id : 0; }
std::string RealItemRewardInfo::Icon() const { return Meta() ? Meta()->icon : ""; }
std::string RealItemRewardInfo::Name() const {
  if (!Item) return "";
  // The item's own name goes first, and the table's name stands in only when that is empty.
  return Item->Name.empty() && Meta() ? Meta()->itemName : Item->Name;
}
std::string RealItemRewardInfo::Desc() const { return Meta() ? DescOf(*Meta()) : ""; }
std::shared_ptr<BaseTemplateConfig> RealItemRewardInfo::GetFlyToTargetObject() const {
  auto flying = std::make_shared<ItemSpriteShowTemplate>();
  flying->Init(Meta(), CountStr());
  return flying;
}

}  // namespace HotFix_Project
