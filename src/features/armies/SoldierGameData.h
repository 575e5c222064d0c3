// The player's soldiers at the game server, in the city and wounded, as the player's state has them now. The
// soldiers of the game on the device are in offline/save.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Math.h"
#include "engine/scene/Timer.h"
#include "schema/records.h"

namespace Game::Meta {
struct MetaSoldier;
}

namespace HotFix_Project {

// A number of soldiers of one kind. In the training list it counts down the seconds that are left.
class SoldierViewModel : public Engine::Referable {
 public:
  const int64_t uniqueID = NewUniqueID();
  const Game::Meta::MetaSoldier* meta = nullptr;  // none for a kind that there is not
  int32_t count = 0;
  float power = 0;  // of one soldier
  int32_t trainRemainTime = 0;
  Engine::Vector2Int CurrPosition{0};  // a tile

  explicit SoldierViewModel(int32_t id, int32_t count = 0);

  bool CanTrained() const;      // the city hall is high enough
  int32_t CanTrainNum() const;  // soldiers that one training brings

  // ME_MainUI_TrainQueueFinish tells when it is over.
  void startCounting();

 private:
  static int64_t NewUniqueID();
  void Counting();
  Engine::TimerHandle _handle;
};
using SoldierViewModelPtr = std::shared_ptr<SoldierViewModel>;

// The same number, wounded.
class TreatmentCardViewModel : public SoldierViewModel {
 public:
  using SoldierViewModel::SoldierViewModel;
  int32_t CanHeal() const;   // soldiers that one cure heals at most
  int64_t HealCost() const;  // gold for a cure, however many it heals
};
using TreatmentCardViewModelPtr = std::shared_ptr<TreatmentCardViewModel>;

class SoldierGameData {
 public:
  static int64_t PowerOf(int32_t kind, int32_t count);  // of so many soldiers; 0 for a kind that there is not
  std::shared_ptr<Game::Protocols::MSoldierData> GetSoldierDataByID(int32_t id) const;
  std::vector<SoldierViewModelPtr> GetAllSoldier() const;
  std::vector<SoldierViewModelPtr> GetSoldierListByType(
      int32_t type) const;  // 1 infantry, 2 cavalry, 3 archers
  std::vector<TreatmentCardViewModelPtr> GetAllWoundSoldier() const;
  int64_t GetAllSoldierCount() const;
  int64_t GetAllWoundSoldierCount() const;
  int64_t GetSoldierPower() const;
};

struct MetaSoldierExtend {
  static std::vector<SoldierViewModelPtr> GetSoliderViewModelsByLevel(int32_t level);
};

enum class SoldierCategory : int32_t { Invalid = -1, Infantry = 1, Cavalry, Archer, Instrument };
enum class SoldierPropertyType : int32_t { HP, Speed, Def, Attack, Carry, Power };

// How soldiers look, by kind.
struct SoldierUtils {
  static const char* GetCategoryName(SoldierCategory category);  // a text's key; empty for instruments
  static const char* GetSoldierIconNew(SoldierCategory category);
  static const char* GetSoldierTypeIcon(SoldierCategory category);
  static const char* GetSoldierTypeIconNew(SoldierCategory category);
  static const char* GetSoldierTextuer(SoldierCategory category);
  static const char* GetSoldierPropetyIcon(SoldierPropertyType property);
};

}  // namespace HotFix_Project
