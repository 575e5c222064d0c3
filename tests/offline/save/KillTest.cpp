// The program may be killed at any moment, and the disk may be full.
#include <sys/mman.h>
#include <sys/stat.h>
#include <sys/wait.h>

#include <chrono>
#include <csignal>
#include <random>

#include "engine/base/Text.h"
#include "tests/offline/save/Player.h"

namespace HotFix_Project::VQD {
namespace {

// Plays in a process of its own. Each action changes several things that belong together; the next one begins
// when the last one is on the disk.
class Kill : public Player {
 protected:
  void Play(int32_t first) {
    ino_t file = FileNumber();
    LogIn();
    for (int32_t action = first;; action++) {
      SaveUtils::GMGold(action);
      Data().RemoveChest(action - 1);
      Data().AddChest(action, action);
      Data().SaveCityLevel(action);
      do {
        Frame();
      } while (FileNumber() == file);
      file = FileNumber();
      *saved = action;
    }
  }
  ino_t FileNumber() const {
    struct stat status{};
    return stat((folder / "preferences.txt").c_str(), &status) == 0 ? status.st_ino : 0;
  }

  volatile int32_t* saved = static_cast<int32_t*>(
      mmap(nullptr, sizeof(int32_t), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
};

TEST_F(Kill, TakesAtMostTheActionInProgress) {
  LogIn();
  SaveUtils::GMGold(1);
  Data().AddChest(1, 1);
  Frame();
  ASSERT_TRUE(Engine::ThePreferences().SaveNow());
  *saved = 1;
  std::mt19937 chance(7);
  constexpr int32_t enough = 300;  // actions that were saved between the kills
  // In microseconds; longer on a machine that has much else to do, so that about every second player gets to
  // save something.
  uint32_t longest = 16000;
  for (int32_t kills = 0; *saved < enough; kills++) {
    ASSERT_LT(kills, 10 * enough) << "hardly anything is saved";
    const int32_t before = *saved;
    pid_t player = fork();
    if (player == 0) {
      Engine::ThePreferences().Open(folder / "preferences.txt");
      Play(before + 1);
    }
    std::this_thread::sleep_for(std::chrono::microseconds(chance() % longest));
    kill(player, SIGKILL);
    waitpid(player, nullptr, 0);

    Engine::ThePreferences().Open(folder / "preferences.txt");
    LogIn();
    const int64_t action = Record().gold;
    ASSERT_GE(action, *saved);
    ASSERT_LE(action, *saved + 1);
    ASSERT_EQ(Record().chestList.Count(), 1u);
    ASSERT_TRUE(Record().chestList.Contains(Engine::ToText(action))) << "half of an action was saved";
    longest = action > before ? std::max(longest * 15 / 16, 2000u) : std::min(longest * 17 / 16, 2'000'000u);
    *saved = static_cast<int32_t>(action);
  }
}

}  // namespace
}  // namespace HotFix_Project::VQD
