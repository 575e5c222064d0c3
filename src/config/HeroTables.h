// Heroes with their models and skills, and soldiers.
#pragma once

#include <vector>

#include "config/Table.h"
#include "schema/tables/heroes.h"

namespace Game::Meta {

struct MetaHero : KeyedTable<MetaHero, Columns::MetaHero> {};
struct MetaHeroModel : KeyedTable<MetaHeroModel, Columns::MetaHeroModel> {};
struct MetaHeroSkill : KeyedTable<MetaHeroSkill, Columns::MetaHeroSkill> {};
struct MetaFightEffect : KeyedTable<MetaFightEffect, Columns::MetaFightEffect> {};
struct MetaSkilllGroup : KeyedTable<MetaSkilllGroup, Columns::MetaSkilllGroup> {};
struct MetaIntimacyBuff : KeyedTable<MetaIntimacyBuff, Columns::MetaIntimacyBuff> {};
struct MetaRecruitContent : KeyedTable<MetaRecruitContent, Columns::MetaRecruitContent> {};
struct MetaRecruitQuality : KeyedTable<MetaRecruitQuality, Columns::MetaRecruitQuality> {};

struct MetaSoldier : KeyedTable<MetaSoldier, Columns::MetaSoldier> {
  std::string PreviewAssetPath() const;  // his portrait, large
};

// The templates of all heroes, their parts and weapons: the start loads them ahead of use.
struct MetaHeroItem {
  static const std::vector<std::string>& GetAllPath();
};

}  // namespace Game::Meta
