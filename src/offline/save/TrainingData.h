// What is being trained in the game without a server, one kind of soldier after the other, and what has come
// of it. Nothing puts soldiers here yet: those of the island are trained by STrainController.
#pragma once

#include <deque>
#include <memory>
#include <vector>

#include "Code/Framework/core/Singleton.h"
#include "engine/base/OrderedMap.h"

namespace HotFix_Project {
class SoldierViewModel;
}

namespace HotFix_Project::VQD {

class SoldierGameData {
 public:
  using Soldier = std::shared_ptr<SoldierViewModel>;

  std::deque<Soldier> TrainQueue;
  std::vector<Soldier> TrainList;  // whose seconds count down
  Engine::OrderedMap<int64_t, Soldier> CurrSoldiersDic;

  Soldier CurrTrainingObj() const { return TrainQueue.empty() ? nullptr : TrainQueue.front(); }
  void AddToTrainQueue(Soldier soldier) { TrainQueue.push_back(std::move(soldier)); }
  void RemoveFromTrainQueue(bool isAddToLocalList);  // the first one; throws when there is none
  void AddToTrainList(Soldier soldier);
  void RemoveFromTrainList(int64_t id, bool isAddToLocalList);
  void Dispose() { TrainList.clear(); }

 private:
  bool Own(const Soldier& soldier);  // false when the player has it already
};

// Beside the game's own GameData, which lies one namespace further out.
class GameData : public Singleton<GameData> {
 public:
  static SoldierGameData& SoldierData() { return Instance()._soldierGameData; }

 private:
  SoldierGameData _soldierGameData;
};

}  // namespace HotFix_Project::VQD
