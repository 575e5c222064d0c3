// Somebody who plays sensibly, with the hands that he is given: Hands, or others with the same touches.
#pragma once

#include "tests/play/Hands.h"

namespace HotFix_Project::VQD {

// Does the first of these that makes sense: fetch gold, raise the city hall, heal, merge, attack what can be
// beaten, train, and see more of the island. False when there is nothing to do.
template <class Hands>
class SensiblePlayer : public Hands {
 public:
  using Hands::Manager, Hands::Save;

  bool Act() {
    return Hands::OpenChest() || Hands::Collect() || Hands::RaiseCityHall() || Hands::Heal() || Merge() ||
           Explore(5) || TrainWithGoldFor(5) || Fight() || TrainIfNeeded() || Explore(2) ||
           TrainWithSavings();
  }

 private:
  static bool Merge() {
    for (int32_t level = 1; level < SGameConfig::mergeLevel; level++)
      if (auto pair = Manager().actorCtrl->CheckIsContainsSameSoldier(level); pair.size() == 2)
        return Hands::Drag(*pair[0]->GetPlaceholderLand(), *pair[1]->GetPlaceholderLand());
    return false;
  }
  bool Fight() {
    if (Save().energy < SGameConfig::battleEnergeyCost ||
        Manager().mapCtrl->LandMode() == MapOccupiedLandMode::Auto)
      return false;
    std::vector<NpcLand*> lands = Hands::LandsToAttack();
    std::erase_if(lands, [](NpcLand* land) {
      return !land->GetAttackerList().empty() ||
             !Manager().actorCtrl->HaveSoldierByLevel(land->landNpcMeta->condition);
    });
    std::ranges::sort(lands, {}, [](const NpcLand* land) { return land->CurPower(); });
    lands.resize(std::min<size_t>(lands.size(), 10));
    for (BattleDifficulty wanted : {BattleDifficulty::Easy, BattleDifficulty::Normal}) {
      for (NpcLand* land : lands) {
        if (Hands::Preview(*land) != wanted) continue;
        isStrongEnough = true;
        moves = 0;
        return Hands::SendArmyTo(*land);
      }
    }
    isStrongEnough = false;
    constexpr int32_t patience = 10;  // then it takes more soldiers, not other places for them
    return !lands.empty() && moves++ < patience && SendTheBestTo(*lands[0]);
  }
  // Those who are nearest attack, so the strongest soldiers have to live at the border.
  static bool SendTheBestTo(const NpcLand& target) {
    std::vector<NpcLand*> posts;
    for (const auto& [index, land] : Manager().actorCtrl->AllNpcLand())
      if (land->LandData() && !land->LandData()->IsCityBase() && !Manager().mapCtrl->IsMapResPoint(index))
        posts.push_back(land);
    std::ranges::sort(posts, {}, [&](const NpcLand* land) {
      return glm::distance(Engine::Vector2(land->landPos), Engine::Vector2(target.landPos));
    });
    std::vector<PlayerSoldier*> best;
    for (const auto& [uid, soldier] : Manager().actorCtrl->AllPlayerSoldier())
      if (soldier->CheckIsStandState()) best.push_back(soldier);
    std::ranges::sort(best, std::greater(), [](const PlayerSoldier* soldier) { return soldier->CurPower(); });
    best.resize(std::min({posts.size(), best.size(), size_t(SGameConfig::maxMarchSoldierCount)}));
    posts.resize(best.size());
    auto isAmong = [](const auto& list, const auto* thing) {
      return std::ranges::find(list, thing) != list.end();
    };
    for (const PlayerSoldier* soldier : best) {
      if (isAmong(posts, soldier->GetPlaceholderLand())) continue;
      for (const NpcLand* post : posts) {
        // His like would merge with him, or refuse to.
        const PlayerSoldier* other = post->ownerSoldier;
        if (!isAmong(best, other) && (!other || other->soldierInfo->meta != soldier->soldierInfo->meta))
          return Hands::Drag(*soldier->GetPlaceholderLand(), *post);
      }
    }
    return false;
  }
  // Gold that the castle needs soon is not for soldiers, unless it is they who are missing. Those that can't
  // merge any more are not: only a better castle helps them.
  int64_t Savings() const {
    const MetaDemo_Building* next = MetaDemo_Building::Get(Save().cityLevel + 1);
    const bool areSoldiersMissing =
        !isStrongEnough && !Manager().actorCtrl->HaveSoldierByLevel(SGameConfig::mergeLevel);
    return next && !areSoldiersMissing && Manager().mainBuildingCtrl->GetLevelUpCount() <= 1 ? next->cost : 0;
  }
  // With gold for so many, of which the city hall needs nothing.
  bool TrainWithGoldFor(int64_t soldiers) const {
    return SaveUtils::ShownGold() >= Savings() + soldiers * SGameConfig::trainNeedResCount &&
           Manager().trainCtrl->CheckCanTrain() && Hands::Train();
  }
  // For the next merge, or because nothing can be attacked any more.
  bool TrainIfNeeded() {
    const int32_t soldiers = static_cast<int32_t>(Manager().actorCtrl->AllPlayerSoldier().Count());
    if (isStrongEnough && soldiers >= 2 * SGameConfig::maxMarchSoldierCount) return false;
    if (!TrainWithGoldFor(1)) return false;
    moves = 0;
    return true;
  }
  // Rather than wait: without fights no gold comes.
  bool TrainWithSavings() {
    if (!Manager().trainCtrl->CheckCanTrain() || !Hands::Train()) return false;
    moves = 0;
    return true;
  }
  // As soon as it costs no more than one part in so many of what is left.
  bool Explore(int64_t parts) const {
    const MetaWarFog* price = MetaWarFog::Get(static_cast<int32_t>(Save().unlockFogBlock.Count()) + 1);
    std::vector<int32_t> clouds = Hands::CloudsBesideOpenLand();
    if (!price || clouds.empty() || SaveUtils::ShownGold() < Savings() + parts * price->cost) return false;
    return Hands::BuyCloud(clouds[clouds.size() / 2]);
  }

  bool isStrongEnough = true;
  int32_t moves = 0;  // of soldiers, since the last attack or recruit
};

}  // namespace HotFix_Project::VQD
