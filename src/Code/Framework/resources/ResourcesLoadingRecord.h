// Every path that was loaded so far, for developers: the list tells what the program's package should hold.
#pragma once

#include <string>

#include "Code/Framework/core/Singleton.h"
#include "engine/base/OrderedMap.h"

namespace Frame {

class ResourcesLoadingRecord : public Utils::Singl<ResourcesLoadingRecord> {
 public:
  void ResLoadRecord(const std::string& path) { loads[path]++; }
  std::string GetResLoadRecord() const;  // a line for each path, in the order of their first loads
  void SaveResLoadRecord() const;        // as ResLoadRecord.txt among the streaming files

 private:
  Engine::OrderedMap<std::string, int32_t> loads;
};

}  // namespace Frame
