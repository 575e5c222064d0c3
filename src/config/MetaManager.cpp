/*
 * Fills the configuration tables from their files, one after another in the order of the schema's
 * list. For each entry to be loaded, Reload finds the table object, clears it, picks a translated
 * file if there is one, and reads its bytes through a MetaBinLoader. The root path is kept between
 * calls, so Init has to come before the first Reload. The first failure ends the run with an
 * exception.
 */
#include "config/MetaManager.h"

#include "Code/Framework/resources/ResourcesManager.h"
#include "Code/Framework/texts/Languages.h"
#include "Code/Framework/texts/Localization.h"
#include "config/AllianceTables.h"
#include "config/CityTables.h"
#include "config/HeroTables.h"
#include "config/ItemTables.h"
#include "config/MapTables.h"
#include "config/MetaLoader.h"
#include "config/OfflineTables.h"
#include "config/SettingTables.h"
#include "config/ShopTables.h"
#include "config/StoryTables.h"
#include "config/TextTables.h"
#include "engine/base/Global.h"
#include "schema/Files.h"

namespace Game::Meta {

using ::Frame::Res::ResourcesManager;

namespace {

constinit Engine::Global<std::string> rootPath;

template <class... Rows>
constexpr std::array<MetaTable*, sizeof...(Rows)> tablesOf{&Rows::table...};

constexpr auto tables =
    tablesOf<MetaSetting, MetaCondition, MetaLanguage, MetaFilterWord, MetaMail, MetaAllianceSetting,
             MetaAllianceRank, MetaAllianceAuction, MetaAllianceBox, MetaInitialAlliance, MetaBuilding,
             MetaCityModel, MetaInitialCity, MetaLevel, MetaModel, MetaOfficial, MetaHero, MetaHeroModel,
             MetaHeroSkill, MetaFightEffect, MetaSkilllGroup, MetaIntimacyBuff, MetaRecruitContent,
             MetaRecruitQuality, MetaSoldier, MetaItem, MetaReward, MetaProperty, MetaShop, MetaGift,
             MetaGiftPrice, MetaDailyReward, MetaResource, MetaInitialNpc, MetaInitialState, MetaNodeEvent,
             MetaNodeEventSpecial, MetaDemo_Key, MetaDemo_Setting, MetaDemo_Building, MetaDemo_Soldier,
             MetaSoldierEffect, MetaDemo_Npc, MetaDemo_Guide, MetaIsland, MetaIslandResource, MetaWarFog,
             MetaPreLoadRes, MetaLoadingTips, MetaGuide, MetaStoryDialogue, MetaStoryDialogueRole,
             MetaTutorial>;

// Entries are matched by the address of their description, not by name, so both sides must refer
// to the very same object. A table missing from the list above ends in the logic_error.
MetaTable& TableOfColumns(const Schema::Description& columns) {
  for (MetaTable* table : tables)
    if (&table->columns == &columns) return *table;
  throw std::logic_error("No class is there for the table " + std::string(columns.name));
}

// Tables with texts may be there in a language that the player reads.
std::string PathOf(const MetaTable& table) {
  using namespace ::Frame::Localization;
  const std::string file = "/" + table.FileName();
  for (const std::string& language : LanguagesFor(LocalizationManager::CurrentLanguage())) {
    std::string translated = *rootPath + "/" + language + file;
    // With the root "Config", the file "Config/de/Item.bytes" is asked for as "Config/de/Item",
    // without its extension.
    if (Engine::Resources::Exists(translated.substr(0, translated.rfind('.')))) return translated;
  }
  return *rootPath + file;
}

void Load(MetaTable& table) {
  std::string path = PathOf(table);
  auto* file = ResourcesManager::LoadResource<Engine::TextAsset>(path);
  // This always throws, so the code after the check for null can rely on file.
  auto complain = [&](const std::string& complaint) {
    Engine::Resources::Unload(file);  // whoever tries again reads it again
    throw std::runtime_error(path + complaint);
  };
  if (!file || file->bytes.empty()) complain(" is missing");
  try {
    MetaBinLoader loader(file->bytes);
    table.Load(&loader);
  } catch (const std::runtime_error& error) {
    // Puts the path in front of the loader's message; exceptions of other kinds pass through
    // unchanged.
    complain(std::string(": ") + error.what());
  }
}

}  // namespace

void MetaManager::Init(const std::string& newRootPath) {
  *rootPath = newRootPath;
  Reload();
}

void MetaManager::Reload() {
  for (const Schema::Table& entry : Schema::Files::configuration) {
    if (entry.loadPosition == 0) continue;
    MetaTable& table = TableOfColumns(*entry.row);
    // Each table is cleared just before its own load, so after a failed Reload the tables further
    // on still hold their former rows.
    table.Clear();
    Load(table);
  }
  // One that was made elsewhere does without it.
  MetaGuardsFace::Clear();
  // This table is not in the list above and may be absent, in which case it stays empty.
  if (Engine::Resources::Exists(*rootPath + "/GuardsFace")) Load(MetaGuardsFace::table);
}

}  // namespace Game::Meta
