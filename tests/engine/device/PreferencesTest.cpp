/*
 * Checks that preferences survive restarts, damaged files and failing disks. Each test opens a
 * file in its own temporary folder, changes values, saves them and reads them back through a new
 * or reopened Preferences. Harm is done directly to the file in between. What can still be read
 * must be kept, what can't must be set aside rather than overwritten, and trouble must be reported
 * without repetition.
 */
#include "engine/device/Preferences.h"

#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <thread>

#include "engine/base/Clock.h"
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

  // A missing file reads as empty, so this may be asked before the first save.
  std::string Content() { return std::string(AsText(ReadFile(file).value_or(Bytes()))); }
  // Nothing is saved explicitly: the end of preferences has to write the file. Tests rely on
  // volume coming last in it.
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
  // A value of another kind counts as missing and gives the fallback.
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
  // Saves may overlap here; what counts is that the newest value, 20, gets to the disk and not one
  // from a save that was already running.
  EXPECT_TRUE(Loop().RunUntil(written, 10));
}

TEST_F(PreferenceFile, SavesAlsoWhenTheSystemHasNoThreadToGive) {
  // The child may change to another user below, who must still be able to write in this folder.
  std::filesystem::permissions(folder.path, std::filesystem::perms::all);
  // The limit and the change of user can't be taken back, so they happen in a child process.
  if (pid_t player = fork(); player == 0) {
    const rlimit none{0, 0};  // which holds for everybody but the system's owner
    const bool isReady = setrlimit(RLIMIT_NPROC, &none) == 0 && (getuid() != 0 || setuid(65534) == 0);
    Preferences preferences;
    preferences.Open(file);
    preferences.SetInt("count", 7);
    // _exit skips all destructors. A normal return would run the fixture's, and the child would
    // delete the folder the parent still needs.
    _exit(isReady && preferences.SaveNow() ? 0 : 1);
  } else {
    // If waitpid fails, this stays -1 and can't pass for a good end.
    int ended = -1;
    waitpid(player, &ended, 0);
    EXPECT_EQ(ended, 0);
  }
  Preferences preferences;
  preferences.Open(file);
  EXPECT_EQ(preferences.GetInt("count"), 7);
}

TEST_F(PreferenceFile, OfADamagedFileWholeValuesAreKept) {
  Fill();
  std::string whole = Content();
  size_t third = whole.find("volume");
  std::string flipped = whole;
  // This turns the s of save into an r, damage that only a check of the content can notice.
  flipped[whole.find("save")] ^= 1;
  struct Case {
    std::string content;
    bool save, count, volume;
  };
  // The name under which the first damaged file should be set aside.
  std::string aside = file + ".damaged";
  // The first case cuts inside the last entry and the second exactly at a line end, where all
  // remaining lines are whole and the loss must be reported all the same. A flipped bit costs just
  // its own entry, and a missing first line costs none. The last three hold nothing usable, but
  // still must not stop the opening.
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
    // One error for each file, however much of it is damaged.
    EXPECT_EQ(log.Count(LogKind::Error), 1) << damaged.content;
    EXPECT_TRUE(log.Contains(file));
    EXPECT_EQ(preferences.Has("save"), damaged.save) << damaged.content;
    EXPECT_EQ(preferences.Has("count"), damaged.count) << damaged.content;
    EXPECT_EQ(preferences.Has("volume"), damaged.volume) << damaged.content;
    preferences.SetInt("count", 5);
    EXPECT_TRUE(preferences.SaveNow());
    EXPECT_EQ(AsText(*ReadFile(aside)), damaged.content) << "none is written over";
    // Earlier files set aside still exist, so the next one has to get the next free name.
    aside = FreeName(file + ".damaged");
  }
}

// The file may be damaged, or not there for a moment: nobody becomes a new player by that.
struct Harm {
  const char* name;
  void (*harm)(const std::string& file);
};
const Harm harms[] = {
    {"one bit",
     [](const std::string& file) {
       std::string text(AsText(*ReadFile(file)));
       // This hits the y of the key, which becomes a closing brace, so the entry can't be found
       // under its name.
       text[text.find("player_guid") + 3] ^= 4;
       ReplaceFile(file, text);
     }},
    {"half of it", [](const std::string& file) { std::filesystem::resize_file(file, 40); }},
    {"nothing in it", [](const std::string& file) { std::filesystem::resize_file(file, 0); }},
    {"gone between two steps of a writing", [](const std::string& file) { std::filesystem::remove(file); }},
    {"unreadable",
     [](const std::string& file) {
       std::filesystem::remove(file);
       std::filesystem::create_directory(file);  // whoever may read all files can't read this one
     }},
};

TEST_F(PreferenceFile, TheLastGoodCopyHelpsOutAndWhatCannotBeReadIsKept) {
  for (const Harm& one : harms) {
    SCOPED_TRACE(one.name);
    // Copies left by the previous round could help this one out and hide a failure.
    for (const auto& entry : std::filesystem::directory_iterator(folder.path))
      std::filesystem::remove_all(entry);
    Fill();
    Preferences preferences;
    preferences.Open(file);
    preferences.SetText("player_guid", "b2");
    ASSERT_TRUE(preferences.SaveNow());
    // player_guid is in both of the last two saves, so a copy one save old still has it. The count
    // of 4 is only in the newest, and so the test doesn't ask for it after the harm.
    preferences.SetInt("count", 4);
    ASSERT_TRUE(preferences.SaveNow());

    one.harm(file);
    LogCapture log;
    preferences.Open(file);
    EXPECT_EQ(preferences.GetText("player_guid"), "b2");
    EXPECT_EQ(preferences.GetText("save"), "{\"a\":\n\"中\"}");
    // Asked before SaveNow, which writes the file anew. Where the file was gone, there is nothing
    // to set aside and no .damaged may appear.
    const bool wasThere = std::filesystem::exists(file);
    preferences.SetInt("count", 5);
    EXPECT_TRUE(preferences.SaveNow());
    EXPECT_EQ(std::filesystem::exists(file + ".damaged"), wasThere);
    preferences.Open(file);
    EXPECT_EQ(preferences.GetInt("count"), 5);
    EXPECT_EQ(preferences.GetText("player_guid"), "b2");
  }
}

TEST_F(PreferenceFile, LeftoversOfBrokenWritingsGo) {
  Fill();
  // The other file's name also begins with that of the preferences, but lacks the .new- ending, so
  // it belongs to somebody else.
  const std::string leftover = file + ".new-Ab3xYz", other = folder / "preferences.txt";
  ReplaceFile(leftover, "preferences 7");
  ReplaceFile(other, "somebody's");
  Preferences preferences;
  preferences.Open(file);
  EXPECT_FALSE(std::filesystem::exists(leftover));
  EXPECT_TRUE(std::filesystem::exists(other));
}

TEST_F(PreferenceFile, AFailureToWriteIsToldOnceAndSoIsItsEnd) {
  const std::string disk = folder / "disk";
  // No folder can be made where a plain file stands, so every save below it fails, whoever runs
  // the test.
  ReplaceFile(disk, "a file where a folder should be");
  Time().UseManual();
  LogCapture log;
  Preferences preferences;
  std::vector<bool> told;
  // A text tells of a problem and an empty one of its end, so told becomes true and later false.
  preferences.Trouble.Add([&](const std::string& problem) { told.push_back(!problem.empty()); });
  preferences.Open(disk + "/preferences");
  preferences.SetInt("count", 1);
  EXPECT_FALSE(preferences.SaveNow());
  // The second failure is returned to the caller again but neither logged nor told.
  EXPECT_FALSE(preferences.SaveNow());
  EXPECT_EQ(log.Count(LogKind::Error), 1);
  EXPECT_EQ(told, std::vector{true});

  // With the plain file gone, the missing folder can be made and the next attempt succeeds.
  std::filesystem::remove(disk);
  auto isWell = [&] {
    std::this_thread::sleep_for(std::chrono::milliseconds(1));  // the disk keeps its own time
    return !told.back();
  };
  EXPECT_TRUE(Loop().RunUntil(isWell, 100)) << "it tries again by itself";
  preferences.Open(disk + "/preferences");
  EXPECT_EQ(preferences.GetInt("count"), 1);
  // One notice for the trouble and one for its end, whatever the number of attempts between them.
  EXPECT_EQ(told, (std::vector{true, false}));
}
