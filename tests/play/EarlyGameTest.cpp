// How the game goes for somebody who plays sensibly, by the tables as they ship: `./test play` prints it.
#include <chrono>
#include <iostream>
#include <set>

#include "tests/play/SensiblePlayer.h"

namespace HotFix_Project::VQD {
namespace {

// What the player has never had or seen before.
class Diary {
 public:
  void Look(int32_t second) {
    for (const auto& [uid, soldier] : IslandGame::Manager().actorCtrl->AllPlayerSoldier())
      Note(second, "soldiers of level " + Engine::ToText(soldier->soldierInfo->meta->level));
    const PlayerCacheData& save = IslandGame::Save();
    Note(second, "city hall " + Engine::ToText(save.cityLevel));
    Note(second, "cloud " + Engine::ToText(save.unlockFogBlock.Count()));
    for (const auto& [index, point] : save.resList) Note(second, "a place that gives gold, " + index);
    for (const auto& [index, land] : save.landList) {
      const MetaDemo_Npc& row = *MetaDemo_Npc::Get(land->metaId);
      Note(second, "beaten: " + MetaDemo_Soldier::Get(row.soilder[0].a)->Name());
      if (!row.story.empty()) Note(second, "story " + row.story[0]);
    }
  }
  std::string news;

  // Of the first so many seconds, the longest time without anything.
  int32_t LongestWait(int32_t seconds) const {
    int32_t longest = 0, last = 0;
    for (int32_t when : times) {
      if (when > seconds) break;
      longest = std::max(longest, when - last);
      last = when;
    }
    return std::max(longest, seconds - last);
  }

 private:
  void Note(int32_t second, const std::string& what) {
    if (!seen.insert(what).second) return;
    times.push_back(second);
    news += Engine::Format("{0}:{1:00} {2}\n", {second / 60, second % 60, what});
  }
  std::set<std::string> seen;
  std::vector<int32_t> times;
};

TEST(EarlyGame, BringsSomethingNewEveryTwoMinutes) {
  constexpr int32_t players = 5, hour = 3600;
  std::vector<int32_t> waits;
  for (int32_t seed = 1; seed <= players; seed++) {
    auto begin = std::chrono::steady_clock::now();
    SensiblePlayer<Hands> player;
    Engine::LogCapture log;
    Engine::Chance().Seed(static_cast<uint64_t>(seed));
    player.Enter();
    Diary diary;
    std::string milestones;
    for (int32_t second = 1; second <= hour; second++) {
      player.Pass(1, 0.25);
      player.Act();
      diary.Look(second);
      if (second == 120 || second == 300 || second == 600 || second == 1800 || second == hour)
        milestones += Engine::Format("after {0} min: {1} lands, city hall {2}, {3} gold, {4} energy\n",
                                     {second / 60, player.Manager().mapCtrl->mapCityData->LandCount(),
                                      player.Save().cityLevel, player.Save().gold, player.Save().energy});
    }
    double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
    std::cout << diary.news << milestones << "an hour of play took " << Engine::FixedDecimals(seconds, 1)
              << " s\n\n";
    waits.push_back(diary.LongestWait(20 * 60));
  }
  std::ranges::sort(waits);
  EXPECT_LE(waits[players / 2], 120) << "the longest wait of most players";
}

}  // namespace
}  // namespace HotFix_Project::VQD
