// Tables as people edit them, up to the client that reads them.
#include "Code/Framework/resources/ResourcesManager.h"
#include "config/HeroTables.h"
#include "config/MetaManager.h"
#include "config/OfflineTables.h"
#include "config/SettingTables.h"
#include "config/TextTables.h"
#include "schema/Files.h"
#include "tests/engine/assets/Compiler.h"

namespace Game::Meta {
namespace {

// Write puts source files in place and Run compiles them, returning what was told and whether it
// went well. Tests write all tables first and then replace those they care about.
class EditableTables : public Compiler {
 protected:
  // The client does not start without these: a first line, and no rows.
  void WriteAllTables() {
    for (const Schema::Table& table : Schema::Files::configuration) {
      if (table.loadPosition == 0) continue;
      std::string name(table.row->name.substr(4));
      // A table with a key gets its first column name as the header line. One without a key has a
      // single row and no header, so its file stays empty.
      Write("tables/" + name + ".tsv", table.keyColumn < 0 ? "" : table.row->names[0]);
      builtIn.insert("Config/" + name);
    }
  }
  // Filled by WriteAllTables and handed to ResourcesManager, without which the client would not
  // look for the compiled tables among the built-in ones.
  std::unordered_set<std::string> builtIn;
};

// Covers the whole way from text to getters, so a change to either the compiler or the loader that
// breaks their shared format shows here.
TEST_F(EditableTables, ArriveInTheClient) {
  WriteAllTables();
  Write("tables/Setting.tsv",
        "# numbers\nscoutCost\t5\tper level\n\nInviReachable\t6 30 0; 7 1 1\nheroLvRatio\t1 0.5\n");
  // A column headed with # and a line that begins with # are left out. In quotes, a doubled quote
  // stands for one and a line break belongs to the cell, while the space at its start is dropped.
  Write("tables/FilterWord.tsv",
        "word\t# why\tid\r\nbad\tvery\t7\r\n#old\t\t8\r\n\" a \"\"quoted\"\"\nword\"\t\t3\r\n");
  // An escaped semicolon stays in the text, a plain one separates entries. Row 2 ends before the
  // second column, which gives an empty list.
  Write("tables/Demo_Guide.tsv", "id\tstartDialogue\n1\thello\\; you; bye\\nbye\n2\n");
  auto [told, good] = Run();
  ASSERT_TRUE(good) << told;

  Engine::Resources::SetFolder(output);
  ::Frame::Res::ResourcesManager::AddOriginalResReference(builtIn);
  MetaManager::Init("Config");
  EXPECT_EQ(MetaSetting::Inst()->scoutCost, 5);
  EXPECT_EQ(MetaSetting::Inst()->HideLandCondition6Value(), 30);
  EXPECT_EQ(MetaSetting::Inst()->heroLvRatio.at(0).b, 0.5f);
  ASSERT_EQ(MetaFilterWord::Count(), 2);
  EXPECT_EQ(MetaFilterWord::Get(7)->word, "bad");
  EXPECT_EQ(MetaFilterWord::Get(3)->word, "a \"quoted\"\nword");
  EXPECT_EQ(MetaDemo_Guide::Get(1)->startDialogue, (std::vector<std::string>{"hello; you", "bye\nbye"}));
  EXPECT_TRUE(MetaDemo_Guide::Get(2)->startDialogue.empty());
}

TEST_F(EditableTables, StopTheBuildAtAMistake) {
  struct Case {
    const char *table, *text, *mistake;
  };
  const Case cases[] = {
      {"Item", "id\tnmae\n1\tx", "1:4: there is no column \"nmae\""},
      {"Hero", "id\tname\tid", "1:9: \"id\" is named twice"},
      {"Level", "id\ttrainEnergy\n1\t5\n2\tmany",
       "3:3: trainEnergy: \"many\" is not a whole number of 32 bits"},
      {"Shop", "id\titemId\n1\t3000000000", "2:3: itemId: "},
      {"Reward", "id\timportant\n1\tperhaps", "2:3: important: \"perhaps\" is not true or false"},
      {"Building", "id\tneedResource\n1\t1 5;2", "2:3: needResource: \"2\" is not 2 numbers"},
      {"Mail", "id\ttype\n4\t1\n\n4\t2", "4:1: id 4 stands in line 2 too"},
      {"Model", "id\tstr\n\ttower", "2:1: the id is missing"},
      {"Official", "id\n1\t5", "2:3: this cell has no column"},
      {"Language", "id\ttype\n1\t\"English", "2:3: the quote has no end"},
      {"Setting", "scoutCost\t5\nscoutCosts\t6", "2:1: there is no column \"scoutCosts\""},
  };
  // The mistakes are spread over many tables but compiled in one run, so the compiler has to go on
  // after the first and report them all.
  WriteAllTables();
  for (const Case& wrong : cases) Write(std::string("tables/") + wrong.table + ".tsv", wrong.text);
  auto [told, good] = Run();
  EXPECT_FALSE(good);
  for (const Case& wrong : cases)
    EXPECT_NE(told.find(std::string("tables/") + wrong.table + ".tsv:" + wrong.mistake), told.npos)
        << wrong.table << ": " << told;
}

TEST_F(EditableTables, AreAllNeeded) {
  WriteAllTables();
  // Guide is removed after all were written, so its absence is the only mistake.
  std::filesystem::remove(folder.path / "content/tables/Guide.tsv");
  auto [told, good] = Run();
  EXPECT_FALSE(good);
  EXPECT_NE(told.find("tables/Guide.tsv"), told.npos) << told;
}

}  // namespace
}  // namespace Game::Meta
