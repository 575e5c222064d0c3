// The configuration tables. A class such as MetaItem is both: an object is a row, whose columns are its first
// fields, and the static functions are the table.
//
//   if (const MetaItem* item = MetaItem::Get(1001)) ...
//   for (const MetaShop& offer : MetaShop::GetAll()) ...
//   MetaSetting::Inst()->scoutCost
//
// MetaManager loads the tables once; from then on they are only read. Rows stay where they are until the end
// of the program, even when a table is cleared or loaded again, so anyone may hold pointers to them.
//
// schema/tables describes the columns by subject, and the other headers here have the classes.
#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "schema/Description.h"

namespace Game::Meta {

class IMetaLoader;

// A row of whatever table.
class BaseMeta {
 public:
  virtual ~BaseMeta() = default;

 protected:
  // Fills what follows from the columns, and puts the row into the indexes that its class keeps. Such a class
  // has a ClearIndexes, too.
  virtual void Init() {}

 private:
  friend class MetaTable;
  virtual void* FirstColumn() = 0;
};

// What all tables share, whatever the class of their rows.
class MetaTable {
 public:
  using MakeRow = BaseMeta* (*)(void* place);

  constexpr MetaTable(const Schema::Description& columns, bool isSingleRow, size_t rowSize, MakeRow makeRow,
                      void (*clearIndexes)())
      : columns(columns),
        isSingleRow(isSingleRow),
        rowSize(rowSize),
        makeRow(makeRow),
        clearIndexes(clearIndexes) {}

  // Takes the place of what was loaded before. Throws std::runtime_error at the first bad row, and keeps
  // those before it. Without a loader there are no rows.
  void Load(IMetaLoader* loader);
  void Clear() { rows = nullptr; }  // the indexes of its class stay until the next load

  std::string FileName() const;             // "Item.bytes"
  const BaseMeta* Find(int32_t key) const;  // throws std::logic_error before loading
  const BaseMeta* First() const;
  int32_t Count() const;

  const Schema::Description& columns;

 private:
  struct Rows;
  void Add(IMetaLoader& loader);

  bool isSingleRow;
  size_t rowSize;
  MakeRow makeRow;
  void (*clearIndexes)();
  Rows* rows = nullptr;
};

template <class Row, class Columns, bool isSingleRow>
class TableOf : public BaseMeta, public Columns {
 public:
  static constinit MetaTable table;
  static std::string GetFileName() { return table.FileName(); }
  static void Clear() { table.Clear(); }

 protected:
  static void ClearIndexes() {}

 private:
  void* FirstColumn() final { return static_cast<Columns*>(this); }
};

template <class Row, class Columns, bool isSingleRow>
constinit MetaTable TableOf<Row, Columns, isSingleRow>::table{
    Columns::schema, isSingleRow, sizeof(Row), [](void* place) -> BaseMeta* { return new (place) Row; },
    [] { Row::ClearIndexes(); }};

// Any number of rows, each with a key: its first column.
template <class Row, class Columns>
class KeyedTable : public TableOf<Row, Columns, false> {
 public:
  static const Row* Get(int32_t key) { return static_cast<const Row*>(Row::table.Find(key)); }  // or none
  // As they stand in the file; empty before loading.
  static std::span<const Row> GetAll() {
    return {static_cast<const Row*>(Row::table.First()), static_cast<size_t>(Row::table.Count())};
  }
  static int32_t Count() { return Row::table.Count(); }
  static const Row* First() { return Count() > 0 ? &GetAll().front() : nullptr; }  // or none
  static const Row* Last() { return Count() > 0 ? &GetAll().back() : nullptr; }
};

// Exactly one row; none before loading.
template <class Row, class Columns>
class SingleRowTable : public TableOf<Row, Columns, true> {
 public:
  static const Row* Inst() { return static_cast<const Row*>(Row::table.First()); }
};

}  // namespace Game::Meta

// The game's code names its tables without more ado: MetaItem::Get(...).
namespace HotFix_Project {
using namespace ::Game::Meta;
}
