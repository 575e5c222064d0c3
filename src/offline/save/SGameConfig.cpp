/*
 * Copies the settings table over the built-in rules, and looks up gathering times and amounts by
 * the kind of a resource point. Init writes into values that the whole game shares, so a rule read
 * before it is still the built-in one. The gathering lookups instead read the table at each call,
 * whatever isUseSetting says.
 */
#include "offline/save/SGameConfig.h"

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/log/Debug.h"
#include "config/OfflineTables.h"
#include "engine/base/Random.h"
#include "map/draw/MapResTypeCom.h"

namespace HotFix_Project::VQD {

using Game::Meta::MetaDemo_Setting, Game::Meta::MetaDemo_Soldier;

namespace {

// Village, gold mine and cave have their places in the table's lists; the others gather nothing.
int32_t OfResource(const char* caller, const std::vector<int32_t> MetaDemo_Setting::* list, MapResType type) {
  // This order must match that of both lists in the table: GoldMine is found at place 1 and gets a
  // list's second number.
  constexpr MapResType places[] = {MapResType::Village, MapResType::GoldMine, MapResType::Cave};
  const MetaDemo_Setting* setting = MetaDemo_Setting::Inst();
  for (size_t place = 0; place < std::size(places); place++)
    if (type == places[place])
      return setting && place < (setting->*list).size() ? (setting->*list)[place] : 0;
  // Reached only by a kind outside the three; a missing table or a list that is too short gives 0
  // without a word in the log.
  Debug::LogError("{0} error mapResType={1}", caller, NameOf(type));
  return 0;
}

}  // namespace

void SGameConfig::Init() {
  const MetaDemo_Setting* setting = MetaDemo_Setting::Inst();
  if (isUseSetting && !setting) {
    Debug::LogError("SGameConfig: the settings are not loaded; the built-in ones hold");
  } else if (isUseSetting) {
    // The table's flag means the opposite of the rule, as do marchShowMode and directionMode
    // below.
    enableTreatmentMode = !setting->soldierDeathMode;
    enableMarchLineDraw = !setting->marchShowMode;
    autoAttackLimit = setting->autoAttackLimit;
    initialTrainSoldier = setting->initialTrainSoldier;
    initialTerritory = setting->initialTerritory;
    battleEnergeyCost = setting->battleEnergeyCost;
    trainCountLimit = setting->trainCountLimit;
    isUse8Directions = !setting->directionMode;
    criticalAttack = setting->criticalAttack;
    criticalEnemyAttack = setting->criticalEnemyAttack;
    // Running Init again would overwrite whatever limit has been set since.
    maxMarchSoldierCount = setting->initialBattleUnitCountLimit;
    criticalReward = setting->criticalReward;
    // Comes last, so that no listener finds the rules half replaced.
    GameFrame::DispatchEvent(ME_RefreshResource());
  }
}

int32_t SGameConfig::GetTrainSoldier() {
  auto rows = MetaDemo_Soldier::GetAll();
  // 4 rows give 4, 50 give 10; an empty table gives the id 0 without a draw.
  int32_t count = std::min<int32_t>(10, static_cast<int32_t>(rows.size()));
  return count > 0 ? rows[Engine::Chance().Index(count)].id : 0;
}

int32_t SGameConfig::GetGoldGatherTimeByResType(MapResType type) {
  return OfResource("GetGoldGatherTimeByResType", &MetaDemo_Setting::goldGatherTime, type);
}

int32_t SGameConfig::GetGoldGatherCountByResType(MapResType type) {
  return OfResource("GetGoldGatherCountByResType", &MetaDemo_Setting::goldGatherCount, type);
}

}  // namespace HotFix_Project::VQD
