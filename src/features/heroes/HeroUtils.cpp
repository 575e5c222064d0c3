/*
 * Turns numbers such as qualities, slots, orders and weapons into sprite names, animator triggers,
 * colours and localized texts. The fixed lists are read through Pick, which takes the value of a
 * list's first entry and a fallback, so a number outside of the list still gets a defined answer.
 * Nothing is kept here between calls, but GetEquipType depends on the slot that GameData holds at
 * that moment.
 */
#include "features/heroes/HeroUtils.h"

#include <span>

#include "Code/Framework/texts/Localization.h"
#include "config/HeroTables.h"
#include "config/ItemTables.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/kit/Style.h"
#include "model/GameData.h"

namespace HotFix_Project {

using Game::Meta::MetaItem;

namespace {

// The one for a value, counted from the value of the first; another one outside of them.
template <class T>
T Pick(std::span<const T> all, int32_t value, int32_t first, std::type_identity_t<T> otherwise) {
  // Widened before subtracting, so that even an extreme value can't overflow; it lands outside of
  // the list and gets the fallback.
  int64_t place = static_cast<int64_t>(value) - first;
  return place >= 0 && place < std::ssize(all) ? all[place] : otherwise;
}
// Lets callers pass a braced list, whose length is deduced here. The list itself lives only for
// the call, but the literals it points to last as long as the program.
template <size_t count>
const char* Pick(const char* const (&all)[count], int32_t value, int32_t first, const char* otherwise) {
  return Pick(std::span<const char* const>(all), value, first, otherwise);
}

constexpr int32_t green = 2;  // the lowest quality of heroes
constexpr const char* itemFrames[] = {"general_common_iteam_2", "general_common_iteam_3",
                                      "general_common_iteam_4", "general_common_iteam_5",
                                      "general_common_iteam_6"};
constexpr const char* heroFrames[] = {"hero_common_img_bd_2", "hero_common_img_bd_3", "hero_common_img_bd_4",
                                      "hero_common_img_bd_5", "hero_common_img_bd_6"};

std::string Text(const char* key) { return LocalizationManager::GetContent(key); }

}  // namespace

// Sprites

std::string HeroUtils::GetHeroNewHeadBG(const MetaHero& hero) {
  return "build_hero_icon_" + Engine::ToText(hero.quality);
}
const char* HeroUtils::GetHeroLevelBG(const MetaHero& hero) {
  return Pick({"hero_lv_di_01", "hero_lv_di_02", "hero_lv_di_03", "hero_lv_di_04"}, hero.quality, green,
              "hero_lv_di_01");
}
// One step above the frame of the hero list.
const char* HeroUtils::GetHeroKuangQuality(const MetaHero& hero) {
  // Quality 2 gets hero_common_img_bd_3 and quality 5 gets hero_common_img_bd_6. From 6 on there
  // is no higher frame, and the first one is used again.
  return hero.quality < 6 ? getHeroTypeOfListHeroBg(hero.quality + 1) : heroFrames[0];
}
const char* HeroUtils::getHeroTypeOfListHeroBg(int32_t quality) {
  return Pick(heroFrames, quality, green, heroFrames[0]);
}
const char* HeroUtils::getHeroTypeOfListLevelBg(int32_t quality) {
  // The list begins at 3, so quality 2 gets the fallback, and so does whatever lies above 6.
  return Pick({"hero_common_img_dengji_lan", "hero_common_img_dengji_zi", "hero_common_img_dengji_jin",
               "hero_common_img_dengji_cheng"},
              quality, 3, "hero_common_img_dengji_lv");
}
const char* HeroUtils::GetHeroQualityOnDetailPanel(int32_t quality) {
  return Pick({"hero_common_img_hengtiao_lan", "hero_common_img_hengtiao_zi", "hero_common_img_hengtiao_jin",
               "hero_common_img_hengtiao_cheng"},
              quality, 3, "hero_common_img_hengtiao_lv");
}
const char* HeroUtils::GetEquipQuality(int32_t quality) {
  // Agrees with GetSkillQualityOnResolvePanel from 2 to 6. Outside of that range this one answers
  // with the last frame, the other with the first.
  return Pick(itemFrames, quality, green, "general_common_iteam_6");
}
const char* HeroUtils::GetSkillQualityOnResolvePanel(int32_t quality) {
  return Pick(itemFrames, quality, green, "general_common_iteam_2");
}
const char* HeroUtils::GetHeroTypeIcon(int32_t heroType) {
  // Type 2 gives icon 9 and type 3 gives icon 10; type 1 has no entry and shares the fallback with
  // unknown types.
  return Pick({"soilder_common_icon_9", "soilder_common_icon_10"}, heroType, 2, "soilder_common_icon_8");
}

// Colours

Engine::Color HeroUtils::GetHeroNameTextColor(int32_t quality) {
  return Engine::Style::Current().parchment.Of(Engine::ToneOfRank(quality));
}
Engine::Color HeroUtils::GetHeroEquipNameTextColor(const MetaItem& item) {
  return GetHeroNameTextColor(static_cast<int32_t>(item.itemColor));
}

// Texts

std::string HeroUtils::GetEquipName(const std::string& rawName, int32_t quality) {
  // Only 1 to 5 have a prefix text; with another quality the name comes back as it was given.
  if (quality < 1 || quality > 5) return rawName;
  return Text(("equipQuiltyLevel" + Engine::ToText(quality)).c_str()) + rawName;
}
std::string HeroUtils::GetEquipType() {
  auto slot = static_cast<int32_t>(GameData::Instance().HeroData->equipType);
  // The list begins at 502, so slot 501 takes the fallback heroText005. Slot 504 is entry 504 -
  // 502 = 2, whose key is the Chinese word itself.
  return Text(Pick({"heroText006", "heroText007", "手套", "heroText009", "鞋子"}, slot, 502, "heroText005"));
}
std::string HeroUtils::GetEquipLocationName(int32_t slot) {
  // The keys count from 1: slot 503 reads equipType3. Other slots give an empty text without a
  // lookup.
  return slot < 501 || slot > 506 ? "" : Text(("equipType" + Engine::ToText(slot - 500)).c_str());
}
const char* HeroUtils::GetEquipLocationIcon(int32_t slot) {
  return Pick({"helmet1", "amulet1", "blade1", "breastplate1", "boots1", "ring1"}, slot, 501, "");
}
std::string HeroUtils::GetOrderName(HeroGameData::HeroOrder order) {
  const char* key = Pick({"public699", "armyName10001", "armyName20003", "armyName30002"},
                         static_cast<int32_t>(order), 1, "");
  // An order outside of 1 to 4 has an empty key, which is not looked up.
  return *key ? Text(key) : "";
}

// The rest

const char* HeroUtils::GetTouchAnimator(int32_t weapon) {
  return Pick({"stickTouch", "knifeTouch", "pistolTouch", "machineTouch", "shotgunTouch"}, weapon, 1,
              "emptyTouch");
}
const char* HeroUtils::GetIdleAnimator(int32_t weapon) {
  return Pick({"stickIdle", "knifeIdle", "pistolIdle", "machineIdle", "shotgunIdle"}, weapon, 1, "emptyIdle");
}

int32_t HeroUtils::GetShopIDByMetaID(int32_t itemId) {
  constexpr int32_t firstBook = 1040102, firstRow = 8, books = 5;
  // The five books follow one another as the rows do: 1040102 gives 8, 1040104 gives 10 and
  // 1040106 gives 12. Any other item gives 7.
  return itemId >= firstBook && itemId < firstBook + books ? itemId - firstBook + firstRow : firstRow - 1;
}

std::string HeroUtils::GetHeroAssetPath(const MetaHero* hero) {
  // No hero is an ordinary case and stays silent; a hero whose row names no asset is logged with
  // his id. Callers get an empty path for both.
  if (!hero) return "";
  if (!hero->mapAsset.empty()) return "Res/Templates/WorldMap/Soldiers/" + hero->mapAsset;
  Engine::LogError("The Table Hero is not have this key of mapAsset, please to check !!! The Hero id is  " +
                   Engine::ToText(hero->id));
  return "";
}

}  // namespace HotFix_Project
