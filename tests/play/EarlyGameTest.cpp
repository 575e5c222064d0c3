// How the game goes for those who play sensibly, by the tables as they ship. To tune these, PLAYERS=5 ./test
// play prints an hour of five players at each pace.
#include <cstdlib>
#include <iostream>
#include <set>

#include "tests/play/SensiblePlayer.h"

namespace HotFix_Project::VQD {
namespace {

// What the player has never had, seen or heard before.
class Diary {
 public:
  // The quotes keep what was told apart from what was seen, so that a story is not taken for a
  // soldier's name in the same set.
  void Hear(int32_t second, const std::string& story) {
    if (!story.empty()) Note(second, "\"" + story + "\"");
  }
  // Goes over the whole state each time and leaves it to Note to drop what is known. What comes
  // and goes between two calls is not noticed.
  void Look(int32_t second) {
    const PlayerCacheData& save = IslandGame::Save();
    const SMapManager& island = IslandGame::Manager();
    for (const auto& [uid, soldier] : island.actorCtrl->AllPlayerSoldier()) {
      const MetaDemo_Soldier& row = *soldier->soldierInfo->meta;
      Note(second, Engine::Format("{0} {1}", {row.Name(), row.level}));
    }
    if (save.cityLevel > 1) Note(second, "CASTLE " + Engine::ToText(save.cityLevel));
    // The news is the name of the first soldier in the land's row, not the land: ten lands held by
    // soldiers of one name count once.
    for (const auto& [index, land] : save.landList) {
      const MetaDemo_Npc& row = *MetaDemo_Npc::Get(land->metaId);
      Note(second, "beats a " + MetaDemo_Soldier::Get(row.soilder[0].a)->Name());
    }
    for (const auto& [index, point] : save.resList)
      Note(second,
           "owns a " + MetaDemo_Key::GetStrByKey(MetaIslandResource::GetMetaByType(point->metaId)->name));
    if (!save.chestList.Empty()) Note(second, "a chest");
  }

  // Of the first so many seconds, the longest time without anything.
  int32_t LongestWait(int32_t seconds) const {
    // The stretches before the first news and after the last one count as well. With news at 5, 40
    // and 200 and seconds = 100, the gaps are 5 and 35, the loop stops at 200, and 100 - 40 = 60
    // is the answer.
    int32_t longest = 0, last = 0;
    for (int32_t when : times) {
      if (when > seconds) break;
      longest = std::max(longest, when - last);
      last = when;
    }
    return std::max(longest, seconds - last);
  }
  // Empties the text but not the set, so a report holds what came since the last one and nothing
  // is told twice.
  std::string NewsSince() { return std::exchange(news, ""); }

 private:
  void Note(int32_t second, const std::string& what) {
    if (!seen.insert(what).second) return;
    times.push_back(second);
    news += Engine::Format("{0}{1}:{2:00} {3}", {news.empty() ? "" : ", ", second / 60, second % 60, what});
  }
  std::set<std::string> seen;
  // In rising order, because the test's seconds only grow; LongestWait relies on that when it
  // stops at the first time past its limit.
  std::vector<int32_t> times;
  std::string news;
};

std::string Figures(int32_t second) {
  const SMapManager& island = IslandGame::Manager();
  int32_t best = 0;
  for (const auto& [uid, soldier] : island.actorCtrl->AllPlayerSoldier())
    best = std::max(best, soldier->soldierInfo->meta->level);
  return Engine::Format("{0} min: {1} lands, castle {2}, {3} gold, {4} energy, {5} soldiers up to level {6}",
                        {second / 60, island.mapCtrl->mapCityData->LandCount(), IslandGame::Save().cityLevel,
                         IslandGame::Save().gold, IslandGame::Save().energy,
                         island.actorCtrl->AllPlayerSoldier().Count(), best});
}

TEST(EarlyGame, BringsSomethingNewAndSomethingToDoAllTheTime) {
  const char* wanted = std::getenv("PLAYERS");
  const int32_t players = wanted ? std::atoi(wanted) : 1, minutes = wanted ? 60 : 30;
  for (bool movesHisBest : {true, false}) {
    for (int32_t pace : {3, 5, 8}) {  // seconds that it takes to see what could be done, and to do it
      for (int32_t seed = 1; seed <= players; seed++) {
        SensiblePlayer<Hands> player;
        player.movesHisBest = movesHisBest;
        Engine::LogCapture log;
        Engine::Chance().Seed(static_cast<uint64_t>(seed));
        int32_t lastGain = 0, longestStandstill = 0, tired = 0;
        std::string told;
        IslandGame::HearStories(told);
        player.Enter();
        Diary diary;
        int64_t possessions = 0;
        std::cout << (movesHisBest ? "Moves his best to the border" : "Leaves everybody where he is")
                  << ", a thought takes " << pace << " s, seed " << seed << "\n";
        for (int32_t second = 1; second <= minutes * 60; second++) {
          player.Pass(1, 0.25);
          diary.Hear(second, std::exchange(told, ""));
          // At pace 8 he acts in seconds 8, 16 and so on, 225 times in half an hour; the island
          // goes on in between.
          if (second % pace == 0) {
            while (player.OpenChest() || player.Collect()) continue;  // takes no thought
            player.Act();
          }
          // Gold alone gets nobody any further, nor does who falls and is healed again.
          int64_t now =
              player.Save().landList.Count() + player.Save().cityLevel + player.Save().unlockFogBlock.Count();
          for (const auto& [uid, soldier] : player.Manager().actorCtrl->AllPlayerSoldier())
            now += soldier->Power();
          // The new sum is stored and compared with the old one. If it changes in seconds 40 and
          // 95, second 94 measures a standstill of 54 and second 95 starts again from 0.
          if (std::exchange(possessions, now) != now) lastGain = second;
          longestStandstill = std::max(longestStandstill, second - lastGain);
          if (player.Save().energy < SGameConfig::battleEnergeyCost) tired++;
          // After his move and before the report, so that what he has just got is dated with this
          // second and is in the text printed for it.
          diary.Look(second);
          for (int32_t minute : {2, 5, 10, 20, 30, 60})
            if (second == minute * 60) std::cout << Figures(second) << "\n   " << diary.NewsSince() << "\n";
        }
        // In a game of an hour the news of the first half alone is judged, while standstill and
        // energy count to the end.
        const int32_t firstWait = diary.LongestWait(10 * 60), longestWait = diary.LongestWait(30 * 60);
        std::cout << "nothing new for " << firstWait << " s in the first ten minutes, " << longestWait
                  << " s in the first thirty, no further for " << longestStandstill
                  << " s, without energy for " << tired << " s\n\n";
        EXPECT_LE(firstWait, 120) << "pace " << pace << ", seed " << seed;
        EXPECT_LE(longestWait, 240) << "pace " << pace << ", seed " << seed;
        EXPECT_LE(longestStandstill, 300) << "pace " << pace << ", seed " << seed;
        EXPECT_LE(tired, minutes * 60 / 5) << "pace " << pace << ", seed " << seed;
      }
    }
  }
}

TEST(EarlyGame, GoesOnForWhoHasLostAllHisGoldAndBattles) {
  for (int32_t minutes : {1, 5, 15}) {
    SensiblePlayer<Hands> player;
    Engine::LogCapture log;
    Engine::Chance().Seed(1);
    player.Enter();
    auto play = [&](int32_t seconds) {
      for (int32_t second = 1; second <= seconds; second++) {
        player.Pass(1, 0.25);
        if (second % 5 != 0) continue;
        while (player.OpenChest() || player.Collect()) continue;
        player.Act();
      }
      return player.Save().landList.Count();
    };
    const size_t before = play(minutes * 60);
    SaveUtils::GMGold(0);
    // A copy, so that the loop does not walk the controller's own list while soldiers fall.
    const auto soldiers = player.Manager().actorCtrl->AllPlayerSoldier();
    for (const auto& [uid, soldier] : soldiers) soldier->TakeDamage(soldier->CurPower());
    const size_t after = play(600);
    // Ten minutes with a move every 5 s are 120 moves; ten more lands must come out of them.
    EXPECT_GE(after, before + 10) << "after " << minutes << " minutes";
  }
}

// Else the one who is offered has to be paid for before the next one comes.
TEST(EarlyGame, OffersNobodyDearerThanTheCastlesOwnSoldiers) {
  SensiblePlayer<Hands> player;
  player.Enter();
  for (const MetaDemo_Building& castle : MetaDemo_Building::GetAll()) {
    // Set directly, without raising a castle, so that every row of the table can be tried on one
    // island.
    SGameConfig::trainLevel = castle.train;
    const int64_t usual = MetaDemo_Soldier::GetMetaListByLevel(castle.train)->front()->cost;
    // Who is offered can differ from draw to draw, hence a hundred for each castle. What counts is
    // the price left in trainNeedResCount, not the id returned.
    for (int32_t draw = 0; draw < 100; draw++) {
      player.Manager().trainCtrl->NextSoldierId();
      ASSERT_LE(SGameConfig::trainNeedResCount, usual) << castle.level;
      ASSERT_GT(SGameConfig::trainNeedResCount, 0) << castle.level;
    }
  }
}

}  // namespace
}  // namespace HotFix_Project::VQD
