/*
 * Checks the byte buffer that language tables are read from, and the way a text is found by
 * language and key. Tables are built in memory, written as .bytes files next to a catalogue, and
 * then read back through the engine's resources, so a lookup takes the whole way from file to
 * text. The chosen language, the device language and the loaded tables belong to the whole
 * process, which is why the fixture resets the engine's globals after each test.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "Code/Framework/core/GamePrefs.h"
#include "Code/Framework/texts/Localization.h"
#include "Code/Framework/utilities/ByteArray.h"
#include "engine/assets/Resources.h"
#include "engine/base/Files.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/device/Device.h"

namespace HotFix_Project {
namespace {

using ::Frame::Localization::ByteArray;

ByteArray Of(std::initializer_list<uint8_t> bytes) { return ByteArray(std::vector<uint8_t>(bytes)); }

// The length counts bytes, not characters: "你好" is written as 6 and then six bytes of UTF-8.
void WriteText(ByteArray& table, std::string_view text) {
  table.WriteInt(static_cast<int32_t>(text.size()));
  table.WriteBytes(Engine::AsBytes(text));
}

// Writes a 1, one text, the number of pairs, and then key and text in turn. Equal keys are written
// as given, so a table with a duplicate can be made here.
ByteArray TableOf(std::initializer_list<std::pair<const char*, const char*>> texts) {
  ByteArray table;
  table.WriteInt(1);
  WriteText(table, "for people");
  table.WriteInt(static_cast<int32_t>(texts.size()));
  for (auto [key, text] : texts) {
    WriteText(table, key);
    WriteText(table, text);
  }
  return table;
}

class Localization : public testing::Test {
 protected:
  Localization() { std::filesystem::remove_all(folder); }
  ~Localization() override {
    Engine::ResetGlobals();
    std::filesystem::remove_all(folder);
  }
  // Each catalogue line holds kind, path and file name, parted by tabs. The folder is handed to
  // the engine last, when the tables and the catalogue are in it.
  void Provide(const std::vector<std::pair<std::string, ByteArray>>& languages) {
    std::string catalogue;
    for (const auto& [language, table] : languages) {
      catalogue += "text\tRes/Texts/" + language + "\t" + language + ".bytes\n";
      Engine::ReplaceFile(folder + "/" + language + ".bytes", table.Bytes());
    }
    Engine::ReplaceFile(folder + "/catalogue.txt", catalogue);
    Engine::Resources::SetFolder(folder);
  }

  const std::string folder = testing::TempDir() + "localization";
};

TEST(ByteArrays, HoldIntegersFromEitherEnd) {
  ByteArray bytes;
  bytes.WriteInt(1);
  bytes.WriteIntB(1);
  bytes.WriteShortB(-2);
  // WriteInt puts the low byte first, the calls ending in B the high byte: -2 in sixteen bits is
  // 0xFFFE, so FF comes before FE.
  EXPECT_EQ(bytes.Bytes(), (std::vector<uint8_t>{1, 0, 0, 0, 0, 0, 0, 1, 0xFF, 0xFE}));
  bytes.SetPosition(8);
  EXPECT_EQ(bytes.ReadShortB(), -2);
  bytes.SetPosition(0);
  // Writing inside the buffer overwrites: eight bytes from position 0 leave the size at 10.
  bytes.WriteLongB(-3);
  EXPECT_EQ(bytes.Bytes().size(), 10u);
  // Position 12 lies past the end of ten bytes. The write fills 10 and 11 with zeros and puts the
  // 7 at 12, which makes 13 bytes.
  bytes.SetPosition(12);
  bytes.WriteByte(7);
  EXPECT_EQ(bytes.Bytes().size(), 13u);
  EXPECT_EQ(bytes.Bytes()[11], 0);
  EXPECT_FALSE(bytes.ReadAvailable());
}

TEST(ByteArrays, EndWhereTheyEnd) {
  ByteArray three = Of({1, 2, 3});
  EXPECT_THROW(three.ReadIntB(), std::out_of_range);
  // A read that fails still moves the position to the end.
  EXPECT_EQ(three.Position(), 3);
  // ReadUTF takes what is there when its length, here 5, promises more. ReadString throws in the
  // same case, as the length 9 below shows.
  ByteArray cut = Of({5, 0, 0, 0, 'A', 'B'});
  EXPECT_EQ(cut.ReadUTF(), "AB");
  // The length of ReadString comes in groups of seven bits, where a set high bit means that
  // another byte follows. After five such bytes it gives up, and the sixth stays unread.
  ByteArray endless = Of({0x80, 0x80, 0x80, 0x80, 0x80, 0x80});
  EXPECT_THROW(endless.ReadString(), std::runtime_error);
  EXPECT_EQ(endless.Position(), 5);
  // These five bytes give 32 set bits, which is -1 as a signed length.
  EXPECT_THROW(Of({0xFF, 0xFF, 0xFF, 0xFF, 0x0F}).ReadString(), std::runtime_error);
  EXPECT_THROW(Of({9, 'A'}).ReadString(), std::out_of_range);
  ByteArray text;
  text.WriteString(std::string(200, 'x'));
  // 200 is 1 * 128 + 72: first 72 with the high bit set, 0xC8, then 1.
  EXPECT_EQ(text.Bytes()[0], 0xC8);
  EXPECT_EQ(text.Bytes()[1], 0x01);
  text.SetPosition(0);
  EXPECT_EQ(text.ReadString(), std::string(200, 'x'));
}

TEST_F(Localization, ThePlayersChoiceComesFirst) {
  struct Case {
    const char *chosen, *device, *language;
  };
  for (auto [chosen, device, language] :
       std::initializer_list<Case>{{"", "Unknown", "Chinese"},
                                   {"", "ChineseSimplified", "Chinese"},
                                   {"", "ChineseTraditional", "ChineseTraditional"},
                                   {"ChineseSimplified", "English", "Chinese"},
                                   {"Traditional", "English", "Traditional"}}) {
    // Both settings outlive a turn of the loop, so each case sets them anew before Init reads
    // them.
    GamePrefs::SetString("LOCALIZATION_LANGUAGE", chosen);
    Engine::TheDevice().language = device;
    LocalizationManager::Init();
    EXPECT_EQ(LocalizationManager::CurrentLanguage(), language);
  }
  LocalizationManager::SetLanguageByPrefs("繁體中文");
  EXPECT_EQ(GamePrefs::GetString("LOCALIZATION_LANGUAGE"), "Traditional");
  // A name that is not known stores Chinese; it does not leave the earlier choice standing.
  LocalizationManager::SetLanguageByPrefs("Deutsche");
  EXPECT_EQ(GamePrefs::GetString("LOCALIZATION_LANGUAGE"), "Chinese");
}

TEST_F(Localization, TextsComeByTheirKey) {
  Provide({{"English", TableOf({{"public1", "Hello"}, {"days", "{0} days, {1:00} hours"}})},
           {"Chinese", TableOf({{"public1", "你好"}})}});
  LocalizationManager::SetCurrentLanguage("Chinese");
  EXPECT_EQ(LocalizationManager::GetContent("public1"), "你好");
  // The Chinese table lacks this key, so the key itself comes back, although the English table has
  // it.
  EXPECT_EQ(LocalizationManager::GetContent("days", 3), "days");
  EXPECT_EQ(LocalizationManager::GetContentOf("English", "public1"), "Hello");
  EXPECT_TRUE(LocalizationManager::HasContent("days", "English"));
  EXPECT_FALSE(LocalizationManager::HasContent(""));

  // These have no files of their own.
  EXPECT_EQ(LocalizationManager::GetContentOf("ChineseTraditional", "public1"), "你好");
  EXPECT_EQ(LocalizationManager::GetContentOf("Traditional", "public1"), "你好");
  LocalizationManager::SetCurrentLanguage("German");
  // German has no table and gets the English texts. The format 00 pads 7 to two digits.
  EXPECT_EQ(LocalizationManager::GetContent("days", 3, 7), "3 days, 07 hours");
  EXPECT_THROW(LocalizationManager::GetContent("days", 3), std::runtime_error);
  EXPECT_EQ(LocalizationManager::GetProcessedText("@public1@"), "Hello");
  EXPECT_EQ(LocalizationManager::GetProcessedText("public1"), "public1");
  // Only a text wholly between two @ signs is taken as a key, and a line break between them rules
  // that out.
  EXPECT_EQ(LocalizationManager::GetProcessedText("@a\nb@"), "@a\nb@");
  EXPECT_EQ(LocalizationManager::GetProcessedText("@@"), "");
}

TEST_F(Localization, BrokenTablesLeaveTheKeys) {
  // A 1, an empty text, and a count of 2147483647 with no pairs behind it. The count must be
  // refused before anyone makes room for it.
  ByteArray huge = Of({1, 0, 0, 0, 0, 0, 0, 0, 0xFF, 0xFF, 0xFF, 0x7F});
  EXPECT_THROW(LocalizationManager::DeserializeLocale(huge.Bytes()), std::runtime_error);
  ByteArray twice = TableOf({{"a", "1"}, {"a", "2"}});
  EXPECT_THROW(LocalizationManager::DeserializeLocale(twice.Bytes()), std::runtime_error);
  EXPECT_THROW(LocalizationManager::DeserializeLocale(Of({1, 0}).Bytes()), std::out_of_range);
  Provide({{"English", huge}});
  Engine::LogCapture log;
  LocalizationManager::SetCurrentLanguage("English");
  EXPECT_EQ(LocalizationManager::GetContent("public1"), "public1");
  EXPECT_EQ(LocalizationManager::GetContent("public2"), "public2");
  // Two lookups, one error: the broken table is not reported again for every key.
  EXPECT_EQ(log.Count(Engine::LogKind::Error), 1);
}

}  // namespace
}  // namespace HotFix_Project
