// Tells how much of a picture is as it was in the last one, so that drawing can begin where it differs. A
// picture is a sequence of steps, each with a number that stands for its look. What comes before the first
// change is kept once; a step that changes late in the order costs only itself and what lies over it.
#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

namespace Engine {

class StillPart {
 public:
  // Before each picture: the looks of all its steps, first to last.
  void Compare(std::vector<uint64_t> looks);
  // The steps that the kept picture shows already. Drawing goes on after them.
  size_t Kept() const { return kept; }
  // The picture is to be kept anew once it has this many steps; 0: not this time.
  size_t ToKeep() const { return toKeep; }
  void Forget();

 private:
  std::vector<uint64_t> last;
  size_t kept = 0, toKeep = 0;
  size_t steady = 0;     // the fewest steps that were the same in the last pictures
  int32_t pictures = 0;  // since then
};

}  // namespace Engine
