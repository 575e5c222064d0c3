/*
 * Reads whole tables into blocks of raw memory and finds rows in them by key. Load checks the
 * count, empties the class's indexes, sets up a new Rows and calls Add for each row; Add
 * constructs the row in place, lets the loader fill it, runs its Init and enters its key. Find and
 * First then go by the current Rows, while KeepGlobal holds on to older ones.
 */
#include "config/Table.h"

#include <cstring>

#include "config/MetaLoader.h"
#include "engine/base/Global.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Text.h"
#include "schema/TableRow.h"

namespace Game::Meta {

namespace {

// Keys mostly count up, and then neighbours stay together.
uint64_t HashOf(int32_t key) { return static_cast<uint32_t>(key) ^ static_cast<uint32_t>(key) >> 16; }

}  // namespace

// What one load brought. The rows stand side by side in the memory; those that `byKey` lacks failed, but an
// index may have them.
struct MetaTable::Rows {
  Rows(MetaTable& table, size_t capacity)
      : table(table), memory(std::make_unique_for_overwrite<std::byte[]>(capacity * table.rowSize)) {
    byKey.Resize(capacity);
  }
  ~Rows() {
    for (size_t i = made; i > 0; i--) At(i - 1)->~BaseMeta();
    // Only the current Rows may reset the pointer; an older one must leave its successor in place.
    if (table.rows == this) table.rows = nullptr;
  }
  BaseMeta* At(size_t i) { return reinterpret_cast<BaseMeta*>(&memory[i * table.rowSize]); }
  auto HasKey(int32_t key) {
    return [this, key](size_t row) {
      int32_t own;
      std::memcpy(&own, &memory[row * table.rowSize + keyPlace], sizeof(own));
      return own == key;
    };
  }

  MetaTable& table;
  std::unique_ptr<std::byte[]> memory;
  size_t made = 0;
  int32_t count = 0;
  size_t keyPlace = 0;  // in a row
  Engine::MapIndex byKey;
};

void MetaTable::Load(IMetaLoader* loader) {
  if (!loader && isSingleRow) return;
  int32_t count = loader ? loader->GetCount() : 0;
  if (isSingleRow) count = 1;
  // Checked before anything is allocated, so a corrupt count can't ask for huge memory: with 40
  // bytes left and rows of at least 8, a count of 6 is refused.
  if (count < 0 ||
      (count > 0 && static_cast<size_t>(count) > loader->Available() / Schema::SmallestRow(columns)))
    throw std::runtime_error("there is no room for " + Engine::ToText(count) + " rows");
  // Before any row is made, since Init fills the indexes again.
  clearIndexes();
  rows = &Engine::KeepGlobal(std::make_unique<Rows>(*this, static_cast<size_t>(count)));
  while (rows->count < count) {
    try {
      Add(*loader);
    } catch (const std::exception& error) {
      throw std::runtime_error("row " + Engine::ToText(rows->count + 1) + ": " + error.what());
    }
  }
}

void MetaTable::Add(IMetaLoader& loader) {
  BaseMeta* row = makeRow(rows->At(rows->made));
  // Counted as soon as it is constructed, so the destructor also reaches a row whose reading
  // fails; `count` rises only at the end.
  rows->made++;
  loader.GetRow(row->FirstColumn(), columns);
  row->Init();
  if (!isSingleRow) {
    const char* place = static_cast<char*>(row->FirstColumn()) + columns.fields[0].offset;
    rows->keyPlace = place - reinterpret_cast<char*>(row);
    int32_t key;
    std::memcpy(&key, place, sizeof(key));
    if (!rows->byKey.AddNew(HashOf(key), rows->made - 1, rows->HasKey(key)))
      throw std::runtime_error(std::string(columns.names[0]) + " " + Engine::ToText(key) + " comes twice");
  }
  rows->count++;
}

std::string MetaTable::FileName() const {
  return std::string(columns.name.substr(4)) + ".bytes";  // without "Meta"
}

const BaseMeta* MetaTable::Find(int32_t key) const {
  if (!rows) throw std::logic_error(FileName() + " is used before it is loaded");
  const int64_t row = rows->byKey.Find(HashOf(key), rows->HasKey(key));
  return row < 0 ? nullptr : rows->At(static_cast<size_t>(row));
}

const BaseMeta* MetaTable::First() const { return Count() > 0 ? rows->At(0) : nullptr; }
int32_t MetaTable::Count() const { return rows ? rows->count : 0; }

}  // namespace Game::Meta
