// What every table does, and loading them all.
#include "Code/Framework/resources/ResourcesManager.h"
#include "config/AllianceTables.h"
#include "config/CityTables.h"
#include "config/HeroTables.h"
#include "config/MetaManager.h"
#include "config/SettingTables.h"
#include "config/StoryTables.h"
#include "config/TextTables.h"
#include "engine/base/Log.h"
#include "schema/Files.h"
#include "schema/IMessage.h"
#include "tests/config/Rows.h"
#include "tests/engine/assets/ContentFolder.h"

namespace Game::Meta {
namespace {

// Takes raw bytes, so that a test can give a table which WriteRow would never produce.
template <class Row>
void Load(const std::vector<uint8_t>& bytes) {
  MetaBinLoader loader(bytes);
  Row::table.Load(&loader);
}

// An action that does not throw gives "no error", so a comparison with an expected message fails
// instead of passing silently.
template <class Action>
std::string ErrorOf(Action action) {
  try {
    action();
  } catch (const std::exception& error) {
    return error.what();
  }
  return "no error";
}

TEST_F(TableTest, ReadsRowsByteByByte) {
  // One row: id 7, then a length of 3 and the letters. The X behind the last row is ignored.
  Load<MetaFilterWord>({1, 0, 0, 0, 7, 0, 0, 0, 3, 0, 0, 0, 'a', 'b', 'c', 'X'});
  ASSERT_EQ(MetaFilterWord::Count(), 1);
  EXPECT_EQ(MetaFilterWord::Get(7)->word, "abc");
  EXPECT_EQ(MetaFilterWord::Get(8), nullptr);

  // Two pairs, (1, 2) and (3, 260). The last number is 4, 1, 0, 0 with the lowest byte first: 4 +
  // 256 = 260.
  Load<MetaSkilllGroup>({1, 0, 0, 0, 7, 0, 0, 0, 2, 0, 0, 0, 1, 0, 0, 0, 2, 0, 0, 0, 3, 0, 0, 0, 4, 1, 0, 0});
  const auto& pairs = MetaSkilllGroup::Get(7)->skillGroup;
  ASSERT_EQ(pairs.size(), 2u);
  EXPECT_EQ(pairs[0].b, 2);
  EXPECT_EQ(pairs[1].b, 260);
}

TEST_F(TableTest, ReadsWideNumbersAndBrokenTexts) {
  // 5 << 32 would turn into 0 if only 32 bits of it were kept.
  Fill<MetaBuilding>({{.id = 5, .needResource = {{1, int64_t{5} << 32}, {2, -2}}, .property = {{3, 0.15}}}});
  const MetaBuilding* building = MetaBuilding::Get(5);
  EXPECT_EQ(building->needResource.at(0).b, int64_t{5} << 32);
  EXPECT_EQ(building->needResource.at(1).b, -2);
  EXPECT_EQ(building->property.at(0).b, 0.15);
  // 0xFF can't occur in UTF-8. It is replaced by U+FFFD, and the letters around it are kept.
  Load<MetaFilterWord>({1, 0, 0, 0, 7, 0, 0, 0, 3, 0, 0, 0, 'a', 0xFF, 'c'});
  EXPECT_EQ(MetaFilterWord::Get(7)->word, "a\uFFFDc");
}

TEST_F(TableTest, RefusesWhatIsNoTable) {
  struct Case {
    std::vector<uint8_t> bytes;
    const char* error;
    int32_t rowsKept;
  };
  // A bad count is refused before anything changes, so the old row stays. Once rows are being read
  // the old ones are gone, and only the new rows before the mistake are kept.
  const std::vector<Case> cases{
      {{}, "the number of rows is missing", 1},
      {{0xFF, 0xFF, 0xFF, 0xFF}, "there is no room for -1 rows", 1},
      {{0xFF, 0xFF, 0xFF, 0x7F, 1, 0, 0, 0, 0, 0, 0, 0}, "there is no room for 2147483647 rows", 1},
      {{1, 0, 0, 0, 1, 0, 0, 0, 4, 0, 0, 0, 'a', 'b', 'c'}, "row 1: word: the bytes end too early", 0},
      {{1, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0x80}, "row 1: word: a length is negative", 0},
      {{2, 0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0, 'a', 2, 0, 0, 0, 4, 0, 0, 0},
       "row 2: word: the bytes end too early",
       1},
      {{2, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0}, "row 2: id 1 comes twice", 1},
  };
  for (const Case& wrong : cases) {
    // Every case starts from one known row, which is what makes a kept table and an emptied one
    // distinguishable.
    Fill<MetaFilterWord>({{.id = 9}});
    EXPECT_EQ(ErrorOf([&] { Load<MetaFilterWord>(wrong.bytes); }), wrong.error);
    EXPECT_EQ(MetaFilterWord::Count(), wrong.rowsKept) << wrong.error;
  }
}

TEST_F(TableTest, HasNoRowsBeforeItIsLoadedAndOnceItIsCleared) {
  EXPECT_EQ(MetaGuide::Count(), 0);
  EXPECT_TRUE(MetaGuide::GetAll().empty());
  // Count and GetAll treat an unloaded table as empty, but Get throws, which brings a wrong order
  // of loading to light.
  EXPECT_EQ(ErrorOf([] { MetaGuide::Get(1); }), "Guide.bytes is used before it is loaded");

  Fill<MetaGuide>({{.id = 7, .group = 2}, {.id = 3, .group = 2}, {.id = 5, .group = 1}});
  EXPECT_EQ(MetaGuide::GetAll()[1].id, 3);
  const MetaGuide* held = MetaGuide::Get(7);
  MetaGuide::Clear();
  EXPECT_EQ(MetaGuide::Count(), 0);
  EXPECT_TRUE(MetaGuide::GetAll().empty());
  ASSERT_EQ(MetaGuide::GetGuideGroupById(2)->size(), 2u) << "indexes stay";

  // Loading builds the index anew: group 2 now has one row and group 1 is gone.
  Fill<MetaGuide>({{.id = 8, .group = 2}});
  EXPECT_EQ(MetaGuide::GetGuideGroupById(2)->size(), 1u);
  EXPECT_EQ(MetaGuide::GetGuideGroupById(1), nullptr);
  EXPECT_EQ(held->id, 7) << "rows stay for those who hold them";
  // Without a loader the table ends up empty but counts as loaded, so Get answers null where it
  // would otherwise throw.
  MetaGuide::table.Load(nullptr);
  EXPECT_EQ(MetaGuide::Get(8), nullptr);
}

TEST_F(TableTest, ReadsASingleRowWhateverTheCountSays) {
  EXPECT_EQ(MetaAllianceSetting::Inst(), nullptr);
  std::vector<uint8_t> bytes = FileOf<MetaAllianceSetting>({{.createConsume = 500}});
  // bytes[0] is the lowest byte of the count. Even with 0 the row is read, and with 5 no further
  // rows are looked for.
  for (uint8_t count : {0, 1, 5}) {
    bytes[0] = count;
    Load<MetaAllianceSetting>(bytes);
    EXPECT_EQ(MetaAllianceSetting::Inst()->createConsume, 500);
  }
  MetaAllianceSetting::Clear();
  EXPECT_EQ(MetaAllianceSetting::Inst(), nullptr);
}

// All of them

class ManagerTest : public TableTest {
 protected:
  // All tables without rows, but for those that are given.
  void Provide(const std::map<std::string, std::vector<uint8_t>>& files) {
    folder.reset();
    folder.emplace();
    std::unordered_set<std::string> builtIn;
    for (const Schema::Table& table : Schema::Files::configuration) {
      std::string name(table.row->name.substr(4));
      // Four zero bytes are a count of 0, which is a complete table without rows.
      std::vector<uint8_t> bytes(4);
      // A table without a key must have its single row, so one with default values is appended.
      if (table.keyColumn < 0) Schema::WriteRow(bytes, Schema::New(*table.row).get(), *table.row);
      if (auto given = files.find(name); given != files.end()) bytes = given->second;
      // Empty bytes stand for a file that is not there. Its name is registered all the same, so
      // the client expects it.
      if (!bytes.empty()) folder->Add("text", "Config/" + name, Engine::AsText(bytes));
      builtIn.insert("Config/" + name);
    }
    folder->Use();
    ::Frame::Res::ResourcesManager::AddOriginalResReference(builtIn);
  }

  // Optional because a test may call Provide twice, and each call needs a fresh folder.
  std::optional<ContentFolder> folder;
};

TEST_F(ManagerTest, NamesABrokenTableAndKeepsThoseBeforeIt) {
  // Condition claims one row but has only two bytes for it, so it is refused by its count.
  Provide({{"AllianceRank", FileOf<MetaAllianceRank>({{.id = 3}})}, {"Condition", {1, 0, 0, 0, 1, 0}}});
  EXPECT_EQ(ErrorOf([] { MetaManager::Init("Config"); }),
            "Config/Condition.bytes: there is no room for 1 rows");
  EXPECT_TRUE(MetaAllianceRank::Get(3));
  EXPECT_EQ(MetaCondition::Count(), 0);
  // Loading stopped at Condition, so Language was never reached and Get throws. After the reload
  // below it is loaded without rows and gives null.
  EXPECT_THROW(MetaLanguage::Get(1), std::logic_error);
  EXPECT_EQ(MetaSetting::Inst(), nullptr);

  // Mended, and started again.
  Provide({{"Condition", FileOf<MetaCondition>({{.id = 4}})}});
  MetaManager::Reload();
  EXPECT_TRUE(MetaCondition::Get(4));
  EXPECT_TRUE(MetaSetting::Inst());
  EXPECT_EQ(MetaLanguage::Get(1), nullptr);
}

TEST_F(ManagerTest, NamesAMissingTable) {
  Provide({{"Guide", {}}});
  Engine::LogCapture log;
  EXPECT_EQ(ErrorOf([] { MetaManager::Init("Config"); }), "Config/Guide.bytes is missing");
}

}  // namespace
}  // namespace Game::Meta
