#include "config/MetaLoader.h"

#include "schema/TableRow.h"

namespace Game::Meta {

int32_t MetaBinLoader::GetCount() {
  int32_t count;
  if (Available() < sizeof(count)) throw std::runtime_error("the number of rows is missing");
  std::memcpy(&count, bytes.data() + position, sizeof(count));
  position += sizeof(count);
  return count;
}

void MetaBinLoader::GetRow(void* row, const Schema::Description& columns) {
  const uint8_t* next = Schema::ReadRow(row, columns, bytes.data() + position, bytes.data() + bytes.size());
  position = static_cast<size_t>(next - bytes.data());
}

}  // namespace Game::Meta
