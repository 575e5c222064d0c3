// Programs that start while another one runs, or after it was killed.
#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <thread>

#include "engine/base/Files.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/device/Preferences.h"
#include "engine/program/Program.h"
#include "engine/scene/Loop.h"
#include "tests/engine/device/TemporaryFolder.h"

using namespace Engine;

namespace {

// Forks real programs that share one temporary data folder, so that each can find what earlier
// ones saved. The folder is ready before the constructor's body uses its path, and the children
// inherit the variable.
class Programs : public testing::Test {
 protected:
  Programs() { setenv("XDG_DATA_HOME", folder.path.c_str(), 1); }
  ~Programs() override { unsetenv("XDG_DATA_HOME"); }

  // One that writes its name beside the last one's, and says so in a file of that name. Its end takes so long.
  pid_t Start(const std::string& name, ProgramOptions options, std::chrono::milliseconds end = {}) {
    // The child has to leave through _exit: if it returned, the copy would run the rest of the
    // tests a second time.
    pid_t program = fork();
    if (program != 0) return program;
    options.headless = true;
    _exit(RunProgram(options, [&] {
      Loop().Quitting.Add([end] { std::this_thread::sleep_for(end); });
      const std::string before = ThePreferences().GetText("names");
      ThePreferences().SetText("names", before + name);
      // Saved before the file appears, so whoever finds the file can count on the preferences
      // being written.
      ThePreferences().SaveNow();
      ReplaceFile(folder / name, before);
    }));
  }
  // Waits for the program's end and collects it, so each program can be asked once. One that a
  // signal killed has no exit status and gives -1.
  static int ExitCode(pid_t program) {
    int status = 0;
    waitpid(program, &status, 0);
    return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
  }
  // No file gives nullopt, while a file without text still counts as found. The loops that wait
  // for a program's start rely on this.
  std::optional<std::string> Found(const std::string& name) const {
    auto content = ReadFile(folder / name);
    if (!content) return std::nullopt;
    return std::string(AsText(*content));
  }

  TemporaryFolder folder;
};

}  // namespace

TEST_F(Programs, TheSecondOneSaysThatTheGameIsOpenAndTouchesNothing) {
  pid_t first = Start("a", {});
  while (!Found("a")) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  EXPECT_EQ(ExitCode(Start("b", {.frames = 1})), 1);
  EXPECT_FALSE(Found("b"));
  EXPECT_EQ(ExitCode(Start("page", {.frames = 1, .page = "gallery"})), 0);
  EXPECT_EQ(Found("page"), "a") << "a page may be looked at meanwhile";

  kill(first, SIGKILL);
  EXPECT_EQ(ExitCode(first), -1);
  // A killed program must not keep the next one out. This one finds "a" and not "apage", so the
  // page has left the shared preferences alone.
  EXPECT_EQ(ExitCode(Start("c", {.frames = 1})), 0);
  EXPECT_EQ(Found("c"), "a");
}

TEST_F(Programs, OneThatStartsWhileTheLastOneEndsAwaitsItsEnd) {
  // The file appears while the program starts, but its quitting takes 300 milliseconds, so the
  // second one is started before the first is gone.
  pid_t first = Start("a", {.frames = 1}, std::chrono::milliseconds(300));
  while (!Found("a")) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  EXPECT_EQ(ExitCode(Start("b", {.frames = 1})), 0);
  EXPECT_EQ(Found("b"), "a");
  EXPECT_EQ(ExitCode(first), 0);
}

// As from a menu, or by nohup: nobody reads what it writes, and its terminal may go.
TEST_F(Programs, OneWithoutATerminalGoesOnAndWritesIntoNothingElse) {
  const pid_t program = fork();
  if (program == 0) {
    // A newly opened file gets the lowest free descriptor. With these three closed, the files
    // opened below could become the program's output, and its message would land in them.
    for (int stream : {STDIN_FILENO, STDOUT_FILENO, STDERR_FILENO}) close(stream);
    std::signal(SIGHUP, SIG_IGN);
    _exit(RunProgram({.headless = true, .frames = 1}, [&] {
      for (const char* connection : {"one", "other"})
        open((folder / connection).c_str(), O_CREAT | O_RDWR, 0600);
      Tell("Your game is kept here.");
      // Runs after the signal was raised, so its file shows that the program outlived it.
      Loop().Add(Stage::UpdateList, [&] { ReplaceFile(folder / "frame", std::string("seen")); });
      std::raise(SIGHUP);
    }));
  }
  EXPECT_EQ(ExitCode(program), 0);
  EXPECT_EQ(Found("one"), "");
  EXPECT_EQ(Found("other"), "");
  EXPECT_EQ(Found("frame"), "seen");
}

TEST_F(Programs, NobodyBeginsAnewBecauseAFileCannotBeRead) {
  const std::string file = folder / "game.war.strategy/preferences";
  std::filesystem::create_directories(file + "/something");  // nobody can read this as a file
  EXPECT_EQ(ExitCode(Start("a", {.frames = 1})), 1);
  EXPECT_FALSE(Found("a"));
  EXPECT_TRUE(std::filesystem::exists(file + "/something"));
}

// Nobody would see it, nor find and end it.
TEST_F(Programs, OneWhoseDisplayFailsEnds) {
  for (const char* display : {":4099", ""}) {
    const pid_t program = fork();
    if (program == 0) {
      setenv("DISPLAY", display, 1);
      // With no Wayland display named and no socket in the runtime folder, DISPLAY alone decides.
      unsetenv("WAYLAND_DISPLAY");
      setenv("XDG_RUNTIME_DIR", folder.path.c_str(), 1);
      _exit(RunProgram({.frames = 1}, [] {}));
    }
    EXPECT_EQ(ExitCode(program), *display ? 1 : 0) << "without any it runs on";
  }
}
