// The tables that the client ships with: what their rows name must exist.
#include <gtest/gtest.h>

#include <set>

#include "Code/Framework/resources/ResourcesManager.h"
#include "Code/Framework/scene/GameInstance.h"
#include "Code/Framework/texts/Localization.h"
#include "config/CityTables.h"
#include "config/HeroTables.h"
#include "config/ItemTables.h"
#include "config/MapTables.h"
#include "config/MetaManager.h"
#include "config/OfflineTables.h"
#include "config/StoryTables.h"
#include "engine/assets/Resources.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/draw/Texture.h"
#include "schema/Files.h"
#include "schema/RecordJson.h"
#include "schema/TableRow.h"
#include "tests/Content.h"

namespace Game::Meta {
namespace {

using Engine::Json;
using Texts = ::Frame::Localization::LocalizationManager;

// What the columns name

const char* const textColumns =
    "Setting.continentnum Setting.regionlevel Mail.title Mail.sender AllianceRank.name InitialAlliance.name "
    "InitialAlliance.content Building.name Building.desc InitialCity.name Official.name Official.desc "
    "Hero.name Hero.desc HeroModel.action1Name HeroModel.action2Name HeroModel.action3Name "
    "HeroModel.actionHotName HeroSkill.name HeroSkill.desc Soldier.name Soldier.desc Item.name Item.desc "
    "Reward.name Reward.desc Property.desc Gift.name Gift.desc Gift.subDesc Gift.buyDesc Resource.name "
    "InitialNpc.name NodeEvent.title NodeEvent.des NodeEvent.specialDes NodeEventSpecial.optionDes "
    "StoryDialogue.dialogue StoryDialogueRole.talkName";

// These keys are looked up through MetaDemo_Key::GetStrByKey, while those of textColumns must have
// content in the English and in the Chinese table. A column put into the wrong list is therefore
// checked against the wrong texts.
const char* const offlineTextColumns =
    "Demo_Setting.mergeGuide Demo_Setting.mergeFirstGuide Demo_Setting.savePricessGuide "
    "Demo_Setting.shipDialogue Demo_Building.name Demo_Soldier.name Demo_Npc.name Demo_Npc.story "
    "Demo_Guide.startDialogue Demo_Guide.endDialogue Island.name Island.desc IslandResource.name "
    "IslandResource.solidDialogue IslandResource.randDialogue";

// A screen shows a sprite from its own atlas. Things and skills are looked for in atlases of theirs.
const std::pair<const char*, const char*> spriteColumns[] = {
    {"Item.icon Gift.icon", "Item1Atlas"},
    {"HeroSkill.icon", "Skill01Atlas"},
    {"AllianceSetting.allianceBadgeInitial AllianceSetting.allianceBannerInitial InitialAlliance.asset "
     "Setting.playerHeadInitial Building.icon Hero.icon Hero.background Soldier.icon SoldierEffect.asset "
     "Property.icon InitialNpc.icon GuardsFace.looks NodeEvent.image",
     "Interface"},
};

// A value is appended to the folder as it stands, so a folder must end with a slash.
// HeroModel.asset stands here twice because each asset needs an entry in both folders: the
// character and the material of its head.
const std::pair<const char*, const char*> modelColumns[] = {
    {"SoldierEffect.asset Hero.mapAsset", "Res/Prefabs/WorldMap/Soldiers/"},
    {"Model.str", "Res/Prefabs/CityRes/"},
    {"HeroModel.asset", "Res/Prefabs/Character/Hero/"},
    {"HeroModel.asset", "Res/Shared/Materials/Head/Hero/"},
    {"Soldier.icon", "Res/Shared/Materials/Head/Soldier/"},
};

// The columns on the left hold values from the first column of the table on the right. That table
// must be among those which the constructor reads, or looking it up throws.
const std::pair<const char*, const char*> rowColumns[] = {
    {"Setting.initItem Shop.itemId DailyReward.itemId HeroSkill.itemId", "Item"},
    {"Setting.initSoldier", "Soldier"},
    {"Setting.initialHero", "Hero"},
    {"Setting.initialProperty Building.property FightEffect.param1 IntimacyBuff.property", "Property"},
    {"AllianceSetting.AllianceRewarditem AllianceBox.rewardID Mail.reward Gift.reward InitialNpc.npcReward",
     "Reward"},
    {"InitialCity.baseLvel", "AllianceAuction"},
    {"Building.model CityModel.chassis CityModel.round1Model CityModel.round2Model CityModel.round3Model "
     "CityModel.edgeModel HeroModel.face HeroModel.hair HeroModel.coat HeroModel.pants HeroModel.weapon1 "
     "HeroModel.weapon2",
     "Model"},
    {"HeroSkill.param1", "FightEffect"},
    {"Hero.skill", "HeroSkill"},
    {"Resource.npcId GuardsFace.id", "InitialNpc"},
    {"StoryDialogueRole.talkAsset", "HeroModel"},
    {"Demo_Setting.initialSoldier Demo_Setting.initialTrainSoldier Demo_Npc.soilder", "Demo_Soldier"},
    {"Demo_Soldier.asset", "SoldierEffect"},
};

// Texts that the client asks for by themselves.
const char* const offlineTexts =
    "tipNoEnergy tipNoSoldier tipNoGold tipNoLandToTrain tipReachTrainLimt tipVisitCondition tipAutoAttack "
    "tipCantAttack tipsLandCantClick tipsEnergyRecover tipsWatchAds tipsAdFailed "
    "tipAdRecover001 tips003 "
    "landInfo001 buildCanUpgrade buildLevelMax commonTipsTitle001 commonTipsBtn001 commonTipsBtn002 "
    "loadingTips001";

// The check

class ContentTest : public testing::Test {
 protected:
  // Every table is read twice: as plain JSON into tables, where a column can be found by its name,
  // and then by the client's own MetaManager. The folder has to be set before the first read, and
  // the references and the language before Init.
  ContentTest() {
    Engine::Resources::SetFolder(CONTENT);
    std::unordered_set<std::string> builtIn;
    for (const Schema::Table& table : Schema::Files::configuration) {
      // The first four characters of the row's name are dropped. What is left names the file under
      // Config/ and is the key in tables, as in "Item" of "Item.icon".
      std::string name(table.row->name.substr(4));
      // Tables with load position 0 are skipped. GuardsFace is the exception because the column
      // lists above name it, and tables.at would throw without it.
      if (table.loadPosition == 0 && name != "GuardsFace") continue;
      // Both names are registered for each table, whether or not a file of its own stands in the
      // Chinese folder.
      for (const char* folder : {"Config/", "Config/Chinese/"}) builtIn.insert(folder + name);
      tables[name] = RowsOf(table);
    }
    ::Frame::Res::ResourcesManager::AddOriginalResReference(builtIn);
    // The language comes before Init because it decides which texts the loaded tables give. A
    // later change needs MetaManager::Reload, as the test of the island's texts does.
    Texts::SetCurrentLanguage("English");
    MetaManager::Init("Config");
  }
  // The folder, the language and the loaded tables are global, so they would reach into the next
  // test if they stayed.
  ~ContentTest() override { Engine::ResetGlobals(); }

  // Reads a table without the client's loader, so that a column can be checked by name, even one
  // that no getter gives out. The result does not depend on MetaManager, and the constructor calls
  // this before Init.
  static std::vector<Json> RowsOf(const Schema::Table& table) {
    std::string path = "Config/" + std::string(table.row->name.substr(4));
    const auto& bytes = Engine::Resources::Load<Engine::TextAsset>(path)->bytes;
    // The first four bytes are the number of rows. They are skipped and not used: rows are read
    // until the bytes end, so a file of just four bytes gives an empty list. The file must have at
    // least these four.
    const uint8_t *at = bytes.data() + 4, *end = bytes.data() + bytes.size();
    std::vector<Json> rows;
    while (at < end) {
      std::shared_ptr<void> row = Schema::New(*table.row);
      // ReadRow returns the place behind the row it has read, which is where the next one begins.
      // The loop ends only because this moves on.
      at = Schema::ReadRow(row.get(), *table.row, at, end);
      rows.push_back(Schema::ToJson(row.get(), *table.row));
    }
    return rows;
  }

  // Every value of the columns, and of a list of pairs the first of each. Nothing and 0 name nothing.
  template <class Exists>
  void ExpectThatAll(const std::string& columns, const char* wish, Exists exists) {
    // "Item.icon" becomes the table "Item" and the column "icon". The list is cut at single
    // spaces, which is why the pieces of the long literals above end with one.
    for (const std::string& column : Engine::Split(columns, " ")) {
      std::vector<std::string> parts = Engine::Split(column, ".");
      // A table that was not read makes at() throw, so a wrong table name in a list fails the test
      // and does not pass unseen.
      for (const Json& row : tables.at(parts[0])) {
        // A failed ASSERT leaves only this function: the remaining columns of this call go
        // unchecked, but the test continues with its next call.
        ASSERT_TRUE(row.Has(parts[1])) << column;
        const Json& value = row[parts[1]];
        // A single value is treated as a list of one. So 3 names 3, [3, 4] names 3 and 4, and [[3,
        // 50], [4, 1]] names 3 and 4 too, as 50 and 1 are the second of their pairs.
        std::vector<Json> values = value.GetKind() == Json::Kind::Array ? value.Items() : std::vector{value};
        for (const Json& each : values) {
          // Numbers are compared as text, so one check serves ids, text keys and asset names
          // alike.
          std::string name = each.GetKind() == Json::Kind::Array ? each[0].AsText() : each.AsText();
          if (!name.empty() && name != "0" && !exists(name))
            ADD_FAILURE() << column << " of row " << row.Members()[0].value.AsText() << " names " << name
                          << ", which is no " << wish;
        }
      }
    }
  }

  // The rows by table name, without the first four characters of the row type. The first member of
  // a row is taken as its id, both in messages and when ids are collected.
  std::map<std::string, std::vector<Json>> tables;
};

TEST_F(ContentTest, NamesOnlyWhatExists) {
  for (auto [columns, target] : rowColumns) {
    std::set<std::string> ids;
    // Ids are kept as text because ExpectThatAll hands over text.
    for (const Json& row : tables.at(target)) ids.insert(row.Members()[0].value.AsText());
    // Values that begin with a minus sign, such as -1, pass without a row. Reading id[0] needs no
    // check of its own, since ExpectThatAll does not pass on empty names.
    ExpectThatAll(columns, target, [&](const std::string& id) { return ids.contains(id) || id[0] == '-'; });
  }
  // HasContent is asked for each language by name, so the current language, which is English here,
  // plays no part.
  for (const char* language : {"English", "Chinese"})
    ExpectThatAll(textColumns, (std::string(language) + " text").c_str(),
                  [&](const std::string& key) { return Texts::HasContent(key, language); });
  // GetStrByKey answers an unknown key with the text "Not Key", so that answer is the sign of a
  // missing row.
  ExpectThatAll(offlineTextColumns, "text of Demo_Key",
                [](const std::string& key) { return MetaDemo_Key::GetStrByKey(key) != "Not Key"; });
  for (auto [columns, name] : spriteColumns) {
    // An atlas is loaded once for its whole group of columns. Without it each sprite would fail,
    // or Find would be called on null, so the test stops here.
    auto* atlas = Engine::Resources::Load<Engine::Atlas>(std::string("Res/Prefabs/Atlas/") + name);
    ASSERT_TRUE(atlas) << name;
    ExpectThatAll(columns, (std::string("sprite of ") + name).c_str(),
                  [&](const std::string& sprite) { return atlas->Find(sprite) != nullptr; });
  }
}

// Keys are compared in both directions, and the placeholders of each pair of texts are compared as
// well. A placeholder found in one language only would leave a value out or show the braces to the
// player.
TEST_F(ContentTest, SaysAllInBothLanguagesAndFillsTheSameIn) {
  const Texts::Table english = Texts::LoadLanguageConfig("English"),
                     chinese = Texts::LoadLanguageConfig("Chinese");
  // Collects each opening brace with the character after it: "{0} of {1}" gives "{0" and "{1". As
  // it is a set, a translation may change the order or repeat a placeholder. Only one character is
  // taken, so "{0}" and "{0:N}" count as the same.
  auto filledIn = [](const std::string& text) {
    std::set<std::string> places;
    // Without at++ the search would find the same brace again and never end.
    for (size_t at = 0; (at = text.find('{', at)) != text.npos; at++) places.insert(text.substr(at, 2));
    return places;
  };
  for (const auto& [key, text] : english) {
    auto other = chinese.find(key);
    // Chinese texts may be their own keys.
    bool isChinese = std::any_of(key.begin(), key.end(), [](char letter) { return (letter & 0x80) != 0; });
    // A key with a byte of 0x80 or more is not plain ASCII and is taken for Chinese. Such a key
    // may lack a row in the Chinese table, because the key itself is the text.
    EXPECT_TRUE(other != chinese.end() || isChinese) << key;
    // Where the Chinese table has no such key, the placeholders are compared with those in the
    // key.
    EXPECT_EQ(filledIn(text), filledIn(other == chinese.end() ? key : other->second)) << key;
  }
  // The loop above starts from the English keys and cannot see one that only the Chinese table
  // has.
  for (const auto& [key, text] : chinese) EXPECT_TRUE(english.contains(key)) << key;
}

// The three Chinese settings must give the Chinese word. German stands for a language without
// island texts of its own and must get the English ones.
TEST_F(ContentTest, TellsOfTheIslandInTheLanguageOfTheScreens) {
  const std::pair<const char*, const char*> readers[] = {{"Chinese", "体力"},
                                                         {"Traditional", "体力"},
                                                         {"ChineseTraditional", "体力"},
                                                         {"German", "stamina"},
                                                         {"English", "stamina"}};
  for (const auto& [language, word] : readers) {
    Texts::SetCurrentLanguage(language);
    // The lookup itself does not choose by language; the loaded table does. Without the reload
    // each turn would see the texts of the one before.
    MetaManager::Reload();
    EXPECT_NE(MetaDemo_Key::GetStrByKey("tipNoEnergy").find(word), std::string::npos) << language;
  }
}

TEST_F(ContentTest, HasAModelOrPictureOfAll) {
  // Existence is enough here: nothing is loaded, so a broken prefab would not be noticed.
  for (auto [columns, folder] : modelColumns)
    ExpectThatAll(columns, "model or picture",
                  [&](const std::string& name) { return Engine::Resources::Exists(folder + name); });
}

TEST_F(ContentTest, HasTheTexturesInWhichHeroesAndTheHandAppear) {
  // The constructor has registered only the tables. The render textures must be registered as well
  // before GameInstance asks for them.
  auto names = Engine::Resources::PathsOfKind("renderTexture");
  ::Frame::Res::ResourcesManager::AddOriginalResReference({names.begin(), names.end()});
  for (Engine::RenderTexture* texture :
       {HotFix_Project::GameInstance::HeroTexture(), HotFix_Project::GameInstance::HandTexture()})
    EXPECT_TRUE(texture && texture->width > 0);
}

TEST_F(ContentTest, LoadsWhatExistsAtTheStart) {
  // StringValue is a whole resource path, so no folder is put before it.
  for (const MetaPreLoadRes& row : MetaPreLoadRes::GetAll())
    EXPECT_TRUE(Engine::Resources::Exists(row.StringValue)) << row.StringValue;
}

TEST_F(ContentTest, HasTheCitiesOnTheWorldMap) {
  const auto* ground = Engine::Resources::Load<Engine::TextAsset>("Res/WorldMap/Terrain");
  // Two bytes for each of 1500 by 1500 lands, which makes 4,500,000. The reads below rely on this
  // size and do not check their place.
  ASSERT_EQ(ground->bytes.size(), 2 * 1500 * 1500);
  // What a land is, and its row.
  auto at = [&](int32_t x, int32_t z) {
    // Lands with the same x lie next to each other, so one step in x is 1500 lands. For x = 2 and
    // z = 3 the place is 2 * (3000 + 3) = 6006.
    size_t place = 2 * (1500 * static_cast<size_t>(x) + static_cast<size_t>(z));
    // The lower byte comes first.
    int32_t land = ground->bytes[place] | ground->bytes[place + 1] << 8;
    // The low four bits are the kind and the twelve above them the row. 0x0074 is kind 4 with row
    // 7, and no row above 4095 fits.
    return std::pair(land & 15, land >> 4);
  };
  // Kind 4 is a city, and its row must be the id of the very city that claims this position.
  for (const MetaInitialCity& city : MetaInitialCity::GetAll())
    EXPECT_EQ(at(city.position.a, city.position.b), std::pair(4, city.id));
  // A sample only: every seventh land on the diagonal from (0, 1499), 215 in all. Where one is of
  // kind 5, its row must be in MetaResource.
  for (int32_t place = 0; place < 1500; place += 7) {
    auto [kind, row] = at(place, 1499 - place);
    EXPECT_TRUE(kind != 5 || MetaResource::Get(row)) << "Resource " << row;
  }
}

TEST_F(ContentTest, HasTheTextsThatTheOfflineGameAsksFor) {
  // The code asks for these keys directly, so no column leads to them and the check of columns
  // cannot cover them.
  for (const std::string& key : Engine::Split(offlineTexts, " "))
    EXPECT_NE(MetaDemo_Key::GetStrByKey(key), "Not Key") << key;
}

TEST_F(ContentTest, RewardsWhatExists) {
  // Broken rewards do not throw but write to the log, so the log must be captured before the loop
  // begins.
  Engine::LogCapture log;
  for (const MetaReward& reward : MetaReward::GetAll()) {
    // RewardRule works on a copy because the rows of the table are const. It parses the entries
    // again, now under the capture, as the first parsing happened while the tables were loaded.
    MetaReward(reward).RewardRule(reward.content);
    reward.GetAllRewardSoul();
  }
  // Every captured line is a failure, whatever its kind.
  for (const auto& line : log.lines) ADD_FAILURE() << line.text;
}

// An army is as strong as the figures of its soldiers, and is measured against powers.
TEST_F(ContentTest, CountsSoldiersAsTheyFight) {
  // For example, hp 40, atk 30, def 20 and spd 10 need a power of 100. A change to one figure
  // needs the same change to power.
  for (const MetaSoldier& soldier : MetaSoldier::GetAll())
    EXPECT_EQ(soldier.hp + soldier.atk + soldier.def + soldier.spd, soldier.power) << soldier.id;
}

// From the first land to the last, the next one is within reach of the soldiers that the city hall can have.
TEST_F(ContentTest, LetsThePlayerConquerTheIsland) {
  // The order of the rows matters: held is both the number of lands the player has and the index
  // of the next one to take.
  const auto& lands = MetaDemo_Npc::GetAll();
  const auto& halls = MetaDemo_Building::GetAll();
  // The hall only moves forward, because held only grows. With territories of 0, 3 and 6, a player
  // with 3 lands has the second hall and with 6 the third. This needs rows sorted by territory.
  size_t hall = 0;
  for (size_t held = MetaDemo_Setting::Inst()->initialTerritory; held < lands.size(); held++) {
    while (hall + 1 < halls.size() && halls[hall + 1].territory <= static_cast<int32_t>(held)) hall++;
    // merge is the highest soldier level at this hall. The list is null if no soldier has that
    // level, and front() is the first row of the level, not necessarily the strongest.
    const auto* strongest = MetaDemo_Soldier::GetMetaListByLevel(halls[hall].merge);
    ASSERT_TRUE(strongest) << "level " << halls[hall].merge;
    EXPECT_LE(lands[held].condition, halls[hall].merge) << "land " << lands[held].id;
    // The army must be stronger, not equal: with soldiers of power 100 and a battleUnit of 9, a
    // land of power 900 fails and one of 899 passes.
    EXPECT_LT(lands[held].power, strongest->front()->power * halls[hall].battleUnit)
        << "land " << lands[held].id;
  }
}

}  // namespace
}  // namespace Game::Meta
