// Chooses how much of a picture is worth keeping apart, because it mostly stands still. A picture is a
// sequence of steps, each with a number that stands for its look. What moves late in their order then costs
// only itself and what lies over it.
#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

namespace Engine {

class StillPart {
 public:
  // Before each picture: the looks of all its steps, first to last.
  void Compare(std::vector<uint64_t> looks);
  // From the first one on.
  size_t Steps() const { return steps; }
  void Forget() { *this = StillPart(); }

 private:
  std::vector<uint64_t> last;
  std::vector<size_t> same;  // how many steps were as before, in each of the last pictures
  size_t steps = 0;
};

}  // namespace Engine
