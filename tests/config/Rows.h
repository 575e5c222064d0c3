// Tables filled with the rows that a test needs, through their bytes.
//
//   Fill<MetaLevel>({{.id = 1, .trainEnergy = 5}, {.id = 2}});
#pragma once

#include <gtest/gtest.h>

#include "config/MetaLoader.h"
#include "config/Table.h"
#include "engine/base/Global.h"
#include "schema/TableRow.h"

namespace Game::Meta {

// Declared but never defined, as it is only used inside decltype. Passing a row pointer makes the
// compiler find the TableOf base and deduce its Columns.
template <class Row, class Columns, bool isSingleRow>
Columns ColumnsOf(const TableOf<Row, Columns, isSingleRow>*);
template <class Row>
using ColumnsIn = decltype(ColumnsOf(static_cast<const Row*>(nullptr)));

template <class Row>
std::vector<uint8_t> FileOf(std::initializer_list<ColumnsIn<Row>> rows) {
  // The count takes four bytes, but only the lowest is filled, so this works for up to 255 rows.
  std::vector<uint8_t> bytes{static_cast<uint8_t>(rows.size()), 0, 0, 0};
  for (const auto& row : rows) Schema::WriteRow(bytes, &row, row.schema);
  return bytes;
}

// Replaces what the table held before, and throws what Load throws.
template <class Row>
void Fill(std::initializer_list<ColumnsIn<Row>> rows) {
  std::vector<uint8_t> bytes = FileOf<Row>(rows);
  MetaBinLoader loader(bytes);
  Row::table.Load(&loader);
}

class TableTest : public testing::Test {
 protected:
  ~TableTest() override { Engine::ResetGlobals(); }
};

}  // namespace Game::Meta
