// Trains soldiers: each tap pays for one and puts it into the queue, from which they come out one by one.
// Which soldier the next one is was drawn before, so that its price and looks can be shown. Those who are
// still in training when the game ends come out after the next start: they are paid for.
#pragma once

#include <functional>
#include <string>

#include "engine/scene/Timer.h"
#include "map/data/IMapController.h"

namespace Game::Meta {
struct MetaDemo_Soldier;
}

namespace HotFix_Project::VQD {

// One possible outcome of the draw.
struct TrainRandom {
  int32_t level = 0;   // above the training level
  int32_t weight = 0;  // out of 10000
};

class STrainController : public IMapController {
 public:
  using QueueCallback = std::function<void(int32_t soldiersLeft)>;

  int32_t curTrainQueueCount = 0;
  bool trainingState = false;
  int32_t curTrainSoldierId = 0;  // MetaDemo_Soldier that comes out next

  void InitController() override;
  void Dispose() override;

  bool CheckCanTrain() const;
  // Gives the seconds that it takes and how many are ahead of it. Says on the screen why not, when it is
  // false. The callback comes after every soldier.
  bool TrainOneSoldier(float& needTime, int32_t& soldierQueueCount, QueueCallback callBack);
  int32_t NextSoldierId();  // draws another one
  int32_t GetTrainMetaByLevel(int32_t rLevel);

 private:
  enum class Obstacle : int32_t { None, QueueIsFull, NoLand, NoGold };
  Obstacle FindObstacle() const;
  int32_t GetTrainSoldierId();
  void RefreshNeedResCount();
  void TryRefreshUI();
  void Offer(int32_t soldierId);
  void StartTraining();
  void TrainOneSoldierFinish(int32_t soldierMetaId);
  void RememberQueue() const;
  void TakeUpQueue(const std::string& remembered);

  const Game::Meta::MetaDemo_Soldier* standardTrainSoldier = nullptr;
  QueueCallback onTrained;  // of whoever ordered the last one
  Engine::Referable timerOwner;
};

}  // namespace HotFix_Project::VQD
