// A record's life by its description, in memory that someone else provides.
#pragma once

#include <memory>

#include "schema/Description.h"

namespace Schema {

void Construct(void* record, const Description& schema);
void Destroy(void* record, const Description& schema);

// Memory for the records of one large message, which are made together and mostly end together. They share
// blocks; the last record of a block gives it back, whoever held that and on whatever thread.
class RecordPool {
 public:
  struct Block;

  RecordPool() = default;
  RecordPool(const RecordPool&) = delete;
  ~RecordPool() { EndBlock(); }

  // What Schema::New gives, from here.
  std::shared_ptr<void> New(const Description& schema);

 private:
  void EndBlock();

  Block* block = nullptr;
};

}  // namespace Schema
