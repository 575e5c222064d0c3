/*
 * Takes soldiers out of the training queue or the countdown list and, when asked, enters them
 * among the owned ones, where the first soldier with an id stays and a later one with the same id
 * is dropped.
 */
#include "offline/save/TrainingData.h"

#include <algorithm>

#include "Code/Framework/log/Debug.h"
#include "features/armies/SoldierGameData.h"

namespace HotFix_Project::VQD {

bool SoldierGameData::Own(const Soldier& soldier) {
  if (CurrSoldiersDic.Contains(soldier->uniqueID)) return false;
  CurrSoldiersDic.Add(soldier->uniqueID, soldier);
  return true;
}

void SoldierGameData::RemoveFromTrainQueue(bool isAddToLocalList) {
  if (TrainQueue.empty()) throw std::logic_error("Queue empty.");
  Soldier soldier = std::move(TrainQueue.front());
  TrainQueue.pop_front();
  if (isAddToLocalList) Own(soldier);
}

void SoldierGameData::AddToTrainList(Soldier soldier) {
  soldier->startCounting();
  TrainList.push_back(std::move(soldier));
}

// An id that isn't in the list changes nothing. The soldier is handed to Own before the erase,
// which ends the list's own hold on it.
void SoldierGameData::RemoveFromTrainList(int64_t id, bool isAddToLocalList) {
  auto found = std::ranges::find(TrainList, id, [](const Soldier& soldier) { return soldier->uniqueID; });
  if (found != TrainList.end()) {
    if (isAddToLocalList && Own(*found)) Debug::Log("增加一个士兵到集合中,ID：{0}", id);
    TrainList.erase(found);
  }
  Debug::Log("全局士兵大小集合：{0}", CurrSoldiersDic.Count());
}

}  // namespace HotFix_Project::VQD
