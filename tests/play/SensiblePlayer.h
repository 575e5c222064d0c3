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
           Explore(5) || TrainWithGoldFor(5) || Fight() || TrainIfNeeded() || Explore(2);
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
    // For the last ones the strongest come from afar.
    for (BattleDifficulty wanted :
         {BattleDifficulty::Easy, BattleDifficulty::Normal, BattleDifficulty::Distant}) {
      for (NpcLand* land : lands) {
        if (Hands::Preview(*land) != wanted) continue;
        isStrongEnough = true;
        return Hands::SendArmyTo(*land);
      }
    }
    return isStrongEnough = false;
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
    return TrainWithGoldFor(1);
  }
  // As soon as it costs no more than one part in so many of what is left.
  bool Explore(int64_t parts) const {
    const MetaWarFog* price = MetaWarFog::Get(static_cast<int32_t>(Save().unlockFogBlock.Count()) + 1);
    std::vector<int32_t> clouds = Hands::CloudsBesideOpenLand();
    if (!price || clouds.empty() || SaveUtils::ShownGold() < Savings() + parts * price->cost) return false;
    return Hands::BuyCloud(clouds[clouds.size() / 2]);
  }

  bool isStrongEnough = true;
};

}  // namespace HotFix_Project::VQD
