// How heroes look: names of sprites, colours and texts, by quality, type and what they carry. The same
// quality looks the same on every screen.
#pragma once

#include <string>

#include "engine/base/Math.h"
#include "features/heroes/HeroGameData.h"

namespace Game::Meta {
struct MetaHero;
struct MetaItem;
}  // namespace Game::Meta

namespace HotFix_Project {

struct HeroUtils {
  using MetaHero = Game::Meta::MetaHero;

  // Sprites, by a hero's or a thing's quality
  static std::string GetHeroNewHeadBG(const MetaHero& hero);
  static const char* GetHeroLevelBG(const MetaHero& hero);
  static const char* GetHeroKuangQuality(const MetaHero& hero);
  static const char* getHeroTypeOfListHeroBg(int32_t quality);
  static const char* getHeroTypeOfListLevelBg(int32_t quality);
  static const char* GetHeroQualityOnDetailPanel(int32_t quality);
  static const char* GetEquipQuality(int32_t quality);
  static const char* GetSkillQualityOnResolvePanel(int32_t quality);
  static const char* GetHeroTypeIcon(int32_t heroType);  // of the soldiers he leads

  static Engine::Color GetHeroNameTextColor(int32_t quality);
  static Engine::Color GetHeroEquipNameTextColor(const Game::Meta::MetaItem& item);

  // Texts
  static std::string GetEquipName(const std::string& rawName, int32_t quality);  // "Fine helmet"
  static std::string GetEquipType();  // of the slot chosen on the hero's screen
  // Of the slots 501 to 506: the icon is that of the plainest thing worn there.
  static std::string GetEquipLocationName(int32_t slot);
  static const char* GetEquipLocationIcon(int32_t slot);
  static std::string GetOrderName(HeroGameData::HeroOrder order);

  // Triggers of the animator, by the weapon in hand
  static const char* GetTouchAnimator(int32_t weapon);
  static const char* GetIdleAnimator(int32_t weapon);

  static int32_t GetShopIDByMetaID(int32_t itemId);           // the shop's row for an experience book
  static std::string GetHeroAssetPath(const MetaHero* hero);  // his piece on the map; empty without one
};

}  // namespace HotFix_Project
