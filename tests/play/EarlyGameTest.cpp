// How the game goes for somebody who plays sensibly, by the tables as they ship: `./test play` prints it.
#include <chrono>
#include <iostream>
#include <set>

#include "tests/play/Hands.h"

namespace HotFix_Project::VQD {
namespace {

// Thinks for a second, then does the first of these that makes sense: fetch gold, raise the city hall, heal,
// merge, attack what can be beaten, train, and see more of the island.
class SensiblePlayer : public Hands {
 public:
  void Act() {
    OpenChest() || Collect() || RaiseCityHall() || Heal() || Merge() || Attack() || TrainOne() || Explore();
  }

 private:
  static bool Merge() {
    std::vector<PlayerSoldier*> pair = Manager().actorCtrl->CheckIsContainsSameSoldier(0);
    return pair.size() == 2 && pair[0]->soldierInfo->meta->level < SGameConfig::mergeLevel &&
           Drag(*pair[0]->GetPlaceholderLand(), *pair[1]->GetPlaceholderLand());
  }
  bool Attack() {
    if (Save().energy < SGameConfig::battleEnergeyCost ||
        Manager().mapCtrl->LandMode() == MapOccupiedLandMode::Auto)
      return false;
    std::vector<NpcLand*> lands = LandsToAttack();
    std::erase_if(lands, [](NpcLand* land) {
      return !land->GetAttackerList().empty() ||
             !Manager().actorCtrl->HaveSoldierByLevel(land->landNpcMeta->condition);
    });
    std::ranges::sort(lands, {}, [](const NpcLand* land) { return land->CurPower(); });
    lands.resize(std::min<size_t>(lands.size(), 10));
    for (BattleDifficulty wanted : {BattleDifficulty::Easy, BattleDifficulty::Normal}) {
      for (NpcLand* land : lands) {
        if (Preview(*land) != wanted) continue;
        Manager().ClickAttackTarget(land->index, land->landPos);
        isStrongEnough = true;
        return true;
      }
    }
    isStrongEnough = false;
    Manager().actorCtrl->CancelPreviewArmyState();
    return SendTheBestTo(*lands[0]);
  }
  // Who is nearest attacks, so the strongest soldier has to live at the border.
  static bool SendTheBestTo(const NpcLand& target) {
    auto distance = [&](const NpcLand* land) {
      return glm::distance(Engine::Vector2(land->landPos), Engine::Vector2(target.landPos));
    };
    NpcLand* post = nullptr;
    for (const auto& [index, land] : Manager().actorCtrl->AllNpcLand())
      if (land->LandData() && !land->LandData()->IsCityBase() && !Manager().mapCtrl->IsMapResPoint(index) &&
          (!post || distance(land) < distance(post)))
        post = land;
    PlayerSoldier* best = nullptr;
    for (const auto& [uid, soldier] : Manager().actorCtrl->AllPlayerSoldier())
      if (soldier->CheckIsStandState() && (!best || soldier->CurPower() > best->CurPower())) best = soldier;
    return post && best && best->GetPlaceholderLand() != post && Drag(*best->GetPlaceholderLand(), *post);
  }
  // Gold that the city hall needs soon is not for soldiers.
  static int64_t Savings() {
    const MetaDemo_Building* next = MetaDemo_Building::Get(Save().cityLevel + 1);
    bool isNear = next && Manager().mainBuildingCtrl->GetLevelUpCount() <= 1 &&
                  SaveUtils::ShownGold() >= next->cost / 2;
    return isNear ? next->cost : 0;
  }
  // For the next merge, or because nothing can be attacked any more.
  bool TrainOne() {
    int32_t soldiers = static_cast<int32_t>(Manager().actorCtrl->AllPlayerSoldier().Count());
    return (!isStrongEnough || soldiers < 2 * SGameConfig::maxMarchSoldierCount) &&
           SaveUtils::ShownGold() >= Savings() + SGameConfig::trainNeedResCount &&
           Manager().trainCtrl->CheckCanTrain() && Train();
  }
  static bool Explore() {
    const MetaWarFog* price = MetaWarFog::Get(static_cast<int32_t>(Save().unlockFogBlock.Count()) + 1);
    std::vector<int32_t> clouds = CloudsBesideOpenLand();
    if (!price || clouds.empty() || SaveUtils::ShownGold() < Savings() + 2 * price->cost) return false;
    return BuyCloud(clouds[clouds.size() / 2]);
  }

  bool isStrongEnough = true;
};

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
    SensiblePlayer player;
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
