// What a configuration table's rows are read from: its file, front to back.
#pragma once

#include <cstdint>
#include <span>

#include "schema/Description.h"

namespace Game::Meta {

class IMetaLoader {
 public:
  virtual ~IMetaLoader() = default;
  virtual int32_t GetCount() = 0;        // of the rows; stands before them
  virtual size_t Available() const = 0;  // bytes that are left: no table has more rows than fit there
  virtual void GetRow(void* row, const Schema::Description& columns) = 0;
};

// Over the bytes of a "NAME.bytes", which stay its owner's. Throws std::runtime_error where they are no
// table.
class MetaBinLoader : public IMetaLoader {
 public:
  explicit MetaBinLoader(std::span<const uint8_t> bytes) : rest(bytes) {}

  int32_t GetCount() override;
  size_t Available() const override { return rest.size(); }
  void GetRow(void* row, const Schema::Description& columns) override;

 private:
  std::span<const uint8_t> rest;
};

}  // namespace Game::Meta
