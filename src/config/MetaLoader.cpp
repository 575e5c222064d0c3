/*
 * Reads a table's count and then its rows, each step moving rest past the bytes it used, so calls
 * must follow the file's order.
 */
#include "config/MetaLoader.h"

#include <cstring>

#include "schema/TableRow.h"

namespace Game::Meta {

int32_t MetaBinLoader::GetCount() {
  int32_t count;
  if (rest.size() < sizeof(count)) throw std::runtime_error("the number of rows is missing");
  // Copied because the bytes need not be aligned for an int32_t.
  std::memcpy(&count, rest.data(), sizeof(count));
  rest = rest.subspan(sizeof(count));
  return count;
}

void MetaBinLoader::GetRow(void* row, const Schema::Description& columns) {
  const uint8_t* end = rest.data() + rest.size();
  rest = {Schema::ReadRow(row, columns, rest.data(), end), end};
}

}  // namespace Game::Meta
