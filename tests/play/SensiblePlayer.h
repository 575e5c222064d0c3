// Somebody who plays sensibly, with the hands that he is given: Hands, or others with the same touches.
#pragma once

#include "tests/play/Hands.h"

namespace HotFix_Project::VQD {

// Thinks for a second, then does the first of these that makes sense: fetch gold, raise the city hall, heal,
// merge, attack what can be beaten, train, and see more of the island.
template <class Hands>
class SensiblePlayer : public Hands {
 public:
  using Hands::Manager, Hands::Save;

  void Act() {
    Hands::OpenChest() || Hands::Collect() || Hands::RaiseCityHall() || Hands::Heal() || Merge() || Fight() ||
        TrainOne() || Explore();
  }

 private:
  static bool Merge() {
    std::vector<PlayerSoldier*> pair = Manager().actorCtrl->CheckIsContainsSameSoldier(0);
    return pair.size() == 2 && pair[0]->soldierInfo->meta->level < SGameConfig::mergeLevel &&
           Hands::Drag(*pair[0]->GetPlaceholderLand(), *pair[1]->GetPlaceholderLand());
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
        return Hands::SendArmyTo(*land);
      }
    }
    isStrongEnough = false;
    Manager().actorCtrl->CancelPreviewArmyState();
    return !lands.empty() && SendTheBestTo(*lands[0]);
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
    return post && best && best->GetPlaceholderLand() != post &&
           Hands::Drag(*best->GetPlaceholderLand(), *post);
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
           Manager().trainCtrl->CheckCanTrain() && Hands::Train();
  }
  static bool Explore() {
    const MetaWarFog* price = MetaWarFog::Get(static_cast<int32_t>(Save().unlockFogBlock.Count()) + 1);
    std::vector<int32_t> clouds = Hands::CloudsBesideOpenLand();
    if (!price || clouds.empty() || SaveUtils::ShownGold() < Savings() + 2 * price->cost) return false;
    return Hands::BuyCloud(clouds[clouds.size() / 2]);
  }

  bool isStrongEnough = true;
};

}  // namespace HotFix_Project::VQD
