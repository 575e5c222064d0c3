#include "engine/device/Preferences.h"

#include <gtest/gtest.h>

#include "engine/base/Files.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/scene/Loop.h"
#include "tests/engine/device/TemporaryFolder.h"

using namespace Engine;

namespace {

class PreferenceFile : public testing::Test {
 protected:
  ~PreferenceFile() override { ResetGlobals(); }

  TemporaryFolder folder;
  std::string file = folder / "preferences";

  std::string Content() { return std::string(AsText(ReadFile(file).value_or(Bytes()))); }
  void Fill() {
    Preferences preferences;
    preferences.Open(file);
    preferences.SetText("save", "{\"a\":\n\"中\"}");
    preferences.SetInt("count", -3);
    preferences.SetFloat("volume", 0.1f);
  }
};

}  // namespace

TEST_F(PreferenceFile, KeepsValuesBetweenRuns) {
  Fill();
  Preferences preferences;
  preferences.Open(file);
  EXPECT_EQ(preferences.GetText("save"), "{\"a\":\n\"中\"}");
  EXPECT_EQ(preferences.GetInt("count"), -3);
  EXPECT_EQ(preferences.GetFloat("volume"), 0.1f);
  EXPECT_EQ(preferences.GetInt("volume", 7), 7);
  EXPECT_EQ(preferences.GetText("none", "else"), "else");
  preferences.RemoveAll();
  EXPECT_TRUE(preferences.SaveNow());
  preferences.Open(file);
  EXPECT_FALSE(preferences.Has("save"));
}

TEST_F(PreferenceFile, SavesBesideTheFrames) {
  ThePreferences().Open(file);
  for (int i = 1; i <= 20; i++) {
    ThePreferences().SetInt("count", i);
    ThePreferences().Save();
  }
  // The last of many saves reaches the disk without another call.
  auto written = [&] { return Content().find("\"count\",20") != std::string::npos; };
  EXPECT_TRUE(Loop().RunUntil(written, 10));
}

TEST_F(PreferenceFile, OfADamagedFileWholeValuesAreKept) {
  Fill();
  std::string whole = Content();
  size_t third = whole.find("volume");
  std::string flipped = whole;
  flipped[whole.find("save")] ^= 1;
  struct Case {
    std::string content;
    bool save, count, volume;
  };
  for (const Case& damaged : std::initializer_list<Case>{
           {whole.substr(0, third), true, true, false},
           {whole.substr(0, whole.rfind('\n', third) + 1), true, true, false},
           {flipped, false, true, true},
           {whole.substr(whole.find('\n') + 1), true, true, true},
           {"", false, false, false},
           {std::string(5000, '\0'), false, false, false},
           {"preferences 99999999999\n00000000 [[[[\n", false, false, false},
       }) {
    ReplaceFile(file, damaged.content);
    LogCapture log;
    Preferences preferences;
    preferences.Open(file);
    EXPECT_EQ(log.Count(LogKind::Error), 1) << damaged.content;
    EXPECT_TRUE(log.Contains(file));
    EXPECT_EQ(preferences.Has("save"), damaged.save) << damaged.content;
    EXPECT_EQ(preferences.Has("count"), damaged.count) << damaged.content;
    EXPECT_EQ(preferences.Has("volume"), damaged.volume) << damaged.content;
    preferences.SetInt("count", 5);
    EXPECT_TRUE(preferences.SaveNow());
  }
}

TEST_F(PreferenceFile, AFailureToWriteIsSaidOnce) {
  LogCapture log;
  Preferences preferences;
  preferences.Open("/proc/no/such/preferences");
  preferences.SetInt("count", 1);
  EXPECT_FALSE(preferences.SaveNow());
  EXPECT_FALSE(preferences.SaveNow());
  EXPECT_EQ(log.Count(LogKind::Error), 1);
  EXPECT_EQ(preferences.GetInt("count"), 1);
}
