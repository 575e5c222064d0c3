// All that is described, for registries and for tests that go through every class.
#pragma once

#include "schema/Description.h"

namespace Schema {

// A configuration table.
struct Table {
  const Description* row;
  int32_t loadPosition;  // its turn when the tables are loaded, from 1; 0 when it never is
  int32_t keyColumn;     // place among the row's fields; -1 for a table of exactly one row
};

namespace Files {

extern const File client, cspb, messages, records, save;
extern const std::span<const Table> configuration;  // in the order of loading, the others behind

}  // namespace Files
}  // namespace Schema
