// Indexes that a table's class keeps beside its rows. A row enters them in its Init; ClearIndexes empties
// them before the table is loaded again.
#pragma once

#include <unordered_map>
#include <vector>

#include "engine/base/Global.h"

namespace Game::Meta {

// One row for each key: the last that came.
template <class Key, class Row>
using RowIndex = Engine::Global<std::unordered_map<Key, const Row*>>;

// All rows of a key, in the order of the table.
template <class Row>
using GroupIndex = Engine::Global<std::unordered_map<int32_t, std::vector<const Row*>>>;

template <class Key, class Row>
const Row* Find(RowIndex<Key, Row>& index, const Key& key) {
  auto found = index->find(key);
  return found == index->end() ? nullptr : found->second;
}
template <class Row>
const std::vector<const Row*>* Find(GroupIndex<Row>& index, int32_t group) {
  auto found = index->find(group);
  return found == index->end() ? nullptr : &found->second;
}

}  // namespace Game::Meta
