// A configuration table's row as bytes: its values in the order of the columns, without names or tags, as
// tables.proto says at its beginning. Reading and writing go by the description of the columns.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <vector>

#include "schema/Description.h"

namespace Schema {

void WriteRow(std::vector<uint8_t>& bytes, const void* row, const Description& columns);

// Gives the position behind the row. Throws std::runtime_error, with the column's name, when the bytes end
// too early or a length is negative.
const uint8_t* ReadRow(void* row, const Description& columns, const uint8_t* at, const uint8_t* end);

// No row takes fewer bytes than this.
size_t SmallestRow(const Description& columns);

// The columns' names and kinds in their order: bytes that were written for others tell something else.
std::string FormOf(const Description& columns);

}  // namespace Schema
