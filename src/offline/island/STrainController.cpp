/*
 * Runs the city's training queue, in which one timer at a time turns paid places into soldiers on
 * the island. The queue is just a number; the only soldier known in advance is the offered one,
 * curTrainSoldierId, whose row sets the price. TrainOneSoldier charges and counts, StartTraining
 * renews itself until the count is zero, and each finish rolls the next offer. Number and offer
 * are stored after each purchase and finish, and InitController takes them up again.
 */
#include "offline/island/STrainController.h"

#include <algorithm>

#include "Code/Framework/core/GamePrefs.h"
#include "Code/Framework/log/Debug.h"
#include "config/OfflineTables.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "map/bars/MapCityBaseInfoWindow.h"
#include "offline/SCommonUtils.h"
#include "offline/actors/SActorController.h"
#include "offline/island/FloatLabelUtils.h"
#include "offline/island/SMapController.h"
#include "offline/island/SMapManager.h"
#include "offline/save/PlayerDataUtils.h"
#include "offline/save/SGameConfig.h"
#include "offline/save/SaveUtils.h"
#include "offline/save/SimulationDataCenter.h"

namespace HotFix_Project::VQD {

namespace {

std::string QueueKey() {
  return PlayerDataUtils::trainingQueue + SimulationDataCenter::Instance().playerGameData->saveKey;
}

}  // namespace

// A little later, when the city's bar is there to show the price.
void STrainController::InitController() {
  // The queue is read at once and not when the timer fires, because a soldier bought in between
  // would overwrite the stored text. TakeUpQueue comes second, so that the remembered soldier
  // replaces the one just rolled.
  Engine::CallAfter(&timerOwner, 0.5, [this, queue = GamePrefs::GetString(QueueKey())] {
    NextSoldierId();
    TakeUpQueue(queue);
  });
}

void STrainController::Dispose() { Engine::CancelTimers(&timerOwner); }

int32_t STrainController::NextSoldierId() {
  if (SGameConfig::trainLevel > 1 && !standardTrainSoldier)
    if (const auto* soldiers = MetaDemo_Soldier::GetMetaListByLevel(SGameConfig::trainLevel))
      standardTrainSoldier = soldiers->front();
  Offer(GetTrainSoldierId());
  return curTrainSoldierId;
}

void STrainController::Offer(int32_t soldierId) {
  curTrainSoldierId = soldierId;
  RefreshNeedResCount();
  TryRefreshUI();
}

int32_t STrainController::GetTrainSoldierId() {
  if (!standardTrainSoldier) {
    int32_t id = SGameConfig::InitialTrainSoldier();
    standardTrainSoldier = MetaDemo_Soldier::Get(id);
    if (!standardTrainSoldier) {
      Debug::LogError("GetTrainSoldierId not find meta id by ={0}", id);
      return id;
    }
    SGameConfig::trainLevel = standardTrainSoldier->level;
  }
  // The outcomes are tried from the lightest, adding up weights until the sum reaches the roll.
  // With +1 at 1000 and 0 at 9000 the sums are 1000 and 10000: a roll of 800 gives one level more,
  // 5000 the standard level. If no sum reaches the roll, the standard level stays.
  const int32_t roll = Engine::Chance().Between(1, 10001);
  std::vector<TrainRandom> outcomes;
  for (const auto& [level, weight] : MetaDemo_Setting::Inst()->trainRandom)
    outcomes.push_back({level, weight});
  std::stable_sort(outcomes.begin(), outcomes.end(),
                   [](const TrainRandom& a, const TrainRandom& b) { return a.weight < b.weight; });
  int32_t level = SGameConfig::trainLevel, sum = 0;
  for (const TrainRandom& outcome : outcomes) {
    sum += outcome.weight;
    if (sum < roll) continue;
    level = std::clamp(level + outcome.level, 1, MetaDemo_Soldier::MaxLevel());
    break;
  }
  return GetTrainMetaByLevel(level);
}

int32_t STrainController::GetTrainMetaByLevel(int32_t rLevel) {
  const int32_t standardId = standardTrainSoldier ? standardTrainSoldier->id : 0;
  const auto* soldiers = MetaDemo_Soldier::GetMetaListByLevel(rLevel);
  if (!soldiers) {
    Debug::LogError("not find GetMetaListByLevel by level ={0}", rLevel);
    return standardId;
  }
  MetaDemo_Soldier::List choice = *soldiers;
  if (MetaDemo_Setting::Inst()->trainMode && standardTrainSoldier)
    choice = MetaDemo_Soldier::FilterListByType(choice, standardTrainSoldier->type);
  if (choice.empty()) return standardId;
  return choice[Engine::Chance().Index(static_cast<int32_t>(choice.size()))]->id;
}

void STrainController::RefreshNeedResCount() {
  if (const auto* row = MetaDemo_Soldier::Get(curTrainSoldierId)) SGameConfig::trainNeedResCount = row->cost;
}

void STrainController::TryRefreshUI() {
  auto* window = MapCityBaseInfoWindow::selfCityWindow();
  if (!window) return;
  window->RefreshNeedResCount(SGameConfig::trainNeedResCount);
  if (const auto* row = MetaDemo_Soldier::Get(curTrainSoldierId))
    window->RefreshTrainLevel(row->level, row->Asset());
}

// The order decides which reason the player is given. Each queued soldier needs a waiting land of
// his own: with 3 such lands a third may be queued, a fourth may not. Gold equal to the price is
// enough.
STrainController::Obstacle STrainController::FindObstacle() const {
  if (curTrainQueueCount >= SGameConfig::trainCountLimit) return Obstacle::QueueIsFull;
  if (curTrainQueueCount >= TheIsland().actorCtrl->GetWaitPlaceholderNpcLandCount()) return Obstacle::NoLand;
  return SaveUtils::ShownGold() < SGameConfig::trainNeedResCount ? Obstacle::NoGold : Obstacle::None;
}

bool STrainController::CheckCanTrain() const { return FindObstacle() == Obstacle::None; }

bool STrainController::TrainOneSoldier(float& needTime, int32_t& soldierQueueCount, QueueCallback callBack) {
  switch (FindObstacle()) {
    case Obstacle::QueueIsFull:
      SCommonUtils::Refuse("tipReachTrainLimt");
      return false;
    case Obstacle::NoLand:
      SCommonUtils::Refuse("tipNoLandToTrain");
      return false;
    case Obstacle::NoGold:
      SCommonUtils::TipNoGold();
      return false;
    case Obstacle::None:
      break;
  }
  // The caller gets the number before this purchase, 0 for the first. When something stands in the
  // way, neither output is written.
  soldierQueueCount = curTrainQueueCount;
  needTime = SGameConfig::needTime;
  curTrainQueueCount++;
  const int64_t price = SGameConfig::trainNeedResCount;
  SaveUtils::Train(nullptr, price);
  RememberQueue();
  SCommonUtils::PlaySound(SAudioConst::ButtonClickSound);
  FloatLabelUtils::ShowGoldLabel1(price, TheIsland().mapCtrl->mainCityWorldPos);
  onTrained = std::move(callBack);
  if (!trainingState) StartTraining();
  return true;
}

void STrainController::StartTraining() {
  trainingState = true;
  // The offer is read when the time is up, so soldiers queued behind the first are whatever has
  // been rolled by then.
  Engine::CallAfter(&timerOwner, SGameConfig::needTime, [this] {
    TrainOneSoldierFinish(curTrainSoldierId);
    if (onTrained) onTrained(curTrainQueueCount);
    // trainingState stays true while the soldier is delivered, so that a guide or the callback
    // that buys another one doesn't start a second timer; the count then decides whether this one
    // goes on.
    trainingState = curTrainQueueCount > 0;
    if (trainingState) StartTraining();
  });
}

// How many, and which one comes out next.
void STrainController::RememberQueue() const {
  if (SimulationDataCenter::Instance().playerGameData->IsClosed()) return;  // they have stayed behind
  GamePrefs::SetString(QueueKey(), curTrainQueueCount > 0
                                       ? Engine::Format("{0} {1}", {curTrainQueueCount, curTrainSoldierId})
                                       : "");
}

void STrainController::TakeUpQueue(const std::string& remembered) {
  const std::vector<std::string> queue = Engine::Split(remembered, " ", true);
  if (queue.size() < 2) return;
  // A stored "8 12" means eight soldiers, with id 12 next; under a limit of 5 it becomes five. No
  // gold is taken again, and the first soldier needs his full time once more.
  const int32_t count =
      std::clamp(Engine::ParseInt32(queue[0]).value_or(0), 0, *SGameConfig::trainCountLimit);
  const int32_t next = Engine::ParseInt32(queue[1]).value_or(0);
  if (count == 0) return;
  curTrainQueueCount += count;
  if (MetaDemo_Soldier::Get(next)) Offer(next);
  if (!trainingState) StartTraining();
}

void STrainController::TrainOneSoldierFinish(int32_t soldierMetaId) {
  curTrainQueueCount--;
  if (const auto* row = MetaDemo_Soldier::Get(soldierMetaId)) {
    SCommonUtils::PlaySound(SAudioConst::TrainingFinishedSound);
    TheIsland().actorCtrl->AddSoldierByMeta(*row);
  } else {
    Debug::LogError("not find MetaDemo_Soldier by id={0}", soldierMetaId);
  }
  // The next offer is rolled before the queue is stored, so that the stored id is the one that
  // comes out next.
  NextSoldierId();
  RememberQueue();
  TheIsland().TellGuides(&PlayerGuide::OnSoldierTrained);
}

}  // namespace HotFix_Project::VQD
