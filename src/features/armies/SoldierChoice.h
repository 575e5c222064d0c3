// How many soldiers of each kind an army takes: no more than there are, and all together no more than its
// hero can lead. Whatever one kind leaves, the others may take.
//
//   SoldierChoice choice;
//   choice.Begin(army, city, hero type, capacity);
//   choice.Change(*choice.rows[0], 40);
//   Send(choice.Chosen());
#pragma once

#include <memory>
#include <vector>

#include "features/armies/ArmyGameData.h"

namespace Game::Meta {
struct MetaSoldier;
}

namespace HotFix_Project {

// One kind of soldiers.
class ChooseSoldierViewVO {
 public:
  const Game::Meta::MetaSoldier* meta = nullptr;
  int32_t selectedNum = 0;
  int32_t ownNum = 0;  // in the city
  float power = 0;     // of one soldier with all that makes him stronger, where somebody has reckoned it

  int32_t maxNum() const { return _maxNum; }
  void SetMaxNum(int64_t most);  // never more than there are

 private:
  int32_t _maxNum = 0;
};

class SoldierChoice {
 public:
  using Soldiers = ArmyGameData::Soldiers;
  using Row = std::shared_ptr<ChooseSoldierViewVO>;

  std::vector<Row> rows;

  // Those of the army, as many of them as are still there and fit in, and then what else the city has of the
  // hero's type.
  void Begin(const Soldiers& army, const Soldiers& city, int32_t type, int32_t capacity);
  // All that fit, the first kinds first; or none. False when that changes nothing.
  bool Fill(bool toMaximum);
  void Change(ChooseSoldierViewVO& row, int32_t count);
  void ShareRest();  // after a change of a row
  // What was chosen for another hero, as far as it still fits.
  void Recall(const std::vector<Row>& earlier);

  int32_t Capacity() const { return capacity; }
  int32_t Total() const;
  Soldiers Chosen() const;  // by kind, also those of which none go

 private:
  int32_t capacity = 0;
};

}  // namespace HotFix_Project
