/*
 * Shares out a capacity among rows of soldiers, the army's kinds first. Each row's maxNum is what
 * it has selected plus the room nobody has taken, capped by ownNum. A change of one row therefore
 * shifts the limits of the others, and ShareRest must follow it before the next number is clamped.
 */
#include "features/armies/SoldierChoice.h"

#include <algorithm>

#include "config/HeroTables.h"

namespace HotFix_Project {

using Game::Meta::MetaSoldier;

void ChooseSoldierViewVO::SetMaxNum(int64_t most) {
  _maxNum = static_cast<int32_t>(std::clamp<int64_t>(most, 0, std::max(ownNum, 0)));
}

void SoldierChoice::Begin(const Soldiers& army, const Soldiers& city, int32_t type, int32_t newCapacity) {
  rows.clear();
  capacity = std::max(newCapacity, 0);
  int32_t room = capacity;
  auto add = [&](int32_t kind, int32_t wanted) {
    const MetaSoldier* meta = MetaSoldier::Get(kind);
    bool isThere = std::ranges::any_of(rows, [meta](const Row& row) { return row->meta == meta; });
    if (!meta || meta->type != type || isThere) return;
    auto row = std::make_shared<ChooseSoldierViewVO>();
    row->meta = meta;
    row->ownNum = city.Get(kind);
    row->SetMaxNum(room);
    // With a capacity of 100, an army of 80 and 40 and a city with 60 of either kind, the first
    // takes 60 and the second 40.
    row->selectedNum = std::clamp(wanted, 0, row->maxNum());
    room -= row->selectedNum;
    rows.push_back(row);
  };
  for (const auto& [kind, count] : army) add(kind, count);
  for (const auto& [kind, count] : city) add(kind, 0);
  ShareRest();
}

// Needs no ShareRest: a row falls short of ownNum only when the room is used up, so the limits set
// on the way already fit.
bool SoldierChoice::Fill(bool toMaximum) {
  bool hasChanged = false;
  int32_t room = capacity;
  for (const Row& row : rows) {
    row->SetMaxNum(room);
    const int32_t count = toMaximum ? row->maxNum() : 0;
    hasChanged |= std::exchange(row->selectedNum, count) != count;
    room -= count;
  }
  return hasChanged;
}

void SoldierChoice::Change(ChooseSoldierViewVO& row, int32_t count) {
  row.selectedNum = std::clamp(count, 0, row.maxNum());
  ShareRest();
}

void SoldierChoice::Recall(const std::vector<Row>& earlier) {
  // Emptied first, so that the present choice takes no room from the earlier one, whose first rows
  // win when the capacity is short.
  for (const Row& row : rows) row->selectedNum = 0;
  ShareRest();
  for (const Row& before : earlier)
    for (const Row& row : rows)
      if (row->meta == before->meta) Change(*row, before->selectedNum);
}

void SoldierChoice::ShareRest() {
  int64_t room = int64_t{capacity} - Total();
  for (const Row& row : rows) row->SetMaxNum(room + row->selectedNum);
}

// Together they never exceed the capacity.
int32_t SoldierChoice::Total() const {
  int32_t sum = 0;
  for (const Row& row : rows) sum += row->selectedNum;
  return sum;
}

SoldierChoice::Soldiers SoldierChoice::Chosen() const {
  Soldiers chosen;
  for (const Row& row : rows) chosen.Set(row->meta->id, row->selectedNum);
  return chosen;
}

}  // namespace HotFix_Project
