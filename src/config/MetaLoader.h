// What a configuration table's rows are read from: its file, front to back.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "schema/Description.h"

namespace Game::Meta {

class IMetaLoader {
 public:
  virtual ~IMetaLoader() = default;
  virtual int32_t GetCount() = 0;        // stands before the rows
  virtual size_t Available() const = 0;  // bytes that are left: no table has more rows than fit there
  virtual void GetRow(void* row, const Schema::Description& columns) = 0;
};

// Over the bytes of a "NAME.bytes". Throws std::runtime_error where they are none.
class MetaBinLoader : public IMetaLoader {
 public:
  MetaBinLoader(std::string file, std::vector<uint8_t> bytes)
      : file(std::move(file)), bytes(std::move(bytes)) {}

  int32_t GetCount() override;
  size_t Available() const override { return bytes.size() - position; }
  void GetRow(void* row, const Schema::Description& columns) override;

  const std::string file;

 private:
  const std::vector<uint8_t> bytes;
  size_t position = 0;
};

}  // namespace Game::Meta
