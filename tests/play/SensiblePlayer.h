// Somebody who plays sensibly, with the hands that he is given: Hands, or others with the same touches.
#pragma once

#include <ranges>

#include "tests/play/Hands.h"

namespace HotFix_Project::VQD {

// Does the first of these that makes sense: fetch gold, raise the city hall, heal, merge, attack what can be
// beaten, train, and see more of the island. False when there is nothing to do.
template <class Hands>
class SensiblePlayer : public Hands {
 public:
  using Hands::Manager, Hands::Save;
  bool movesHisBest = true;  // to the border; others leave everybody where he is

  bool Act() {
    return Hands::OpenChest() || Hands::Collect() || Hands::RaiseCityHall() || Hands::Heal() || Merge() ||
           Explore(5) || TrainWithGoldFor(5) || Fight() || TrainIfNeeded() || Explore(2) || Dare();
  }

 private:
  static bool Merge() {
    for (int32_t level = 1; level < SGameConfig::mergeLevel; level++)
      if (auto pair = Manager().actorCtrl->CheckIsContainsSameSoldier(level); pair.size() == 2)
        return Hands::Drag(*pair[0]->GetPlaceholderLand(), *pair[1]->GetPlaceholderLand());
    return false;
  }
  // The weakest first.
  static std::vector<NpcLand*> LandsToFightFor() {
    std::vector<NpcLand*> lands;
    if (Save().energy < SGameConfig::battleEnergeyCost ||
        Manager().mapCtrl->LandMode() == MapOccupiedLandMode::Auto)
      return lands;
    lands = Hands::LandsToAttack();
    std::erase_if(lands, [](NpcLand* land) {
      return !land->GetAttackerList().empty() ||
             !Manager().actorCtrl->HaveSoldierByLevel(land->landNpcMeta->condition);
    });
    std::ranges::sort(lands, {}, [](const NpcLand* land) { return land->CurPower(); });
    return lands;
  }
  bool Fight() {
    const std::vector<NpcLand*> lands = LandsToFightFor();
    if (lands.empty()) return false;
    // He sees at a glance where that is.
    for (BattleDifficulty wanted : {BattleDifficulty::Easy, BattleDifficulty::Normal}) {
      for (NpcLand* land : lands) {
        if (Hands::Preview(*land) != wanted) continue;
        isStrongEnough = true;
        return Hands::SendArmyTo(*land);
      }
    }
    isStrongEnough = false;
    return movesHisBest && MoveBestTo(*lands.front());
  }
  // One blow in five hits twice as hard, and who falls is healed for nothing.
  static bool Dare() {
    for (NpcLand* land : LandsToFightFor() | std::views::take(10)) {
      Hands::Preview(*land);
      int64_t power = 0;
      for (const auto& soldier : Manager().actorCtrl->PreviewArmySoldiers()) power += soldier->CurPower();
      if (2 * power >= land->CurPower()) return Hands::SendArmyTo(*land);
    }
    return false;
  }
  // One step of it: the best who lives too far away changes places with somebody who lives nearer.
  static bool MoveBestTo(const NpcLand& goal) {
    std::vector<PlayerSoldier*> soldiers;
    std::vector<NpcLand*> places;
    for (const auto& [uid, soldier] : Manager().actorCtrl->AllPlayerSoldier())
      if (soldier->CheckIsStandState()) {
        soldiers.push_back(soldier);
        places.push_back(soldier->GetPlaceholderLand());
      }
    std::ranges::stable_sort(soldiers, std::greater(), &PlayerSoldier::Power);
    std::ranges::stable_sort(places, {}, [&](const NpcLand* place) {
      return glm::distance(Engine::Vector2(place->landPos), Engine::Vector2(goal.landPos));
    });
    const size_t army = std::min<size_t>(soldiers.size(), SGameConfig::maxMarchSoldierCount);
    for (size_t i = 0; i < army; i++) {
      const auto end = places.begin() + static_cast<std::ptrdiff_t>(army);
      if (std::find(places.begin(), end, soldiers[i]->GetPlaceholderLand()) != end) continue;
      const auto weaker = std::find_if(places.begin(), end, [&](const NpcLand* place) {
        return std::find(soldiers.begin(), soldiers.begin() + static_cast<std::ptrdiff_t>(army),
                         place->ownerSoldier) == soldiers.begin() + static_cast<std::ptrdiff_t>(army);
      });
      return weaker != end && Hands::Drag(*soldiers[i]->GetPlaceholderLand(), **weaker);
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
    return TrainWithGoldFor(1);
  }
  // As soon as it costs no more than one part in so many of what is left.
  bool Explore(int64_t parts) const {
    const MetaWarFog* price = MetaWarFog::Get(static_cast<int32_t>(Save().unlockFogBlock.Count()) + 1);
    std::vector<int32_t> clouds = Hands::CloudsBesideOpenLand();
    if (!price || clouds.empty() || SaveUtils::ShownGold() < Savings() + parts * price->cost) return false;
    return Hands::BuyCloud(clouds.front());
  }

  bool isStrongEnough = true;
};

}  // namespace HotFix_Project::VQD
