#include "engine/draw/StillPart.h"

#include <algorithm>

namespace Engine {

namespace {

// Keeping a picture costs about as much as a few of its steps. One that grows is worth it only when more of
// it has stood still for a while; a first one soon.
constexpr int32_t patience = 30, firstPatience = 2;

}  // namespace

void StillPart::Compare(std::vector<uint64_t> looks) {
  if (toKeep > 0) kept = std::exchange(toKeep, 0);
  const size_t same = std::ranges::mismatch(looks, last).in1 - looks.begin();
  last = std::move(looks);
  if (same < kept) {
    kept = 0;
    toKeep = same > 1 ? same : 0;  // one step only clears the picture
    pictures = 0;
    return;
  }
  steady = pictures == 0 ? same : std::min(steady, same);
  if (++pictures < (kept > 0 ? patience : firstPatience)) return;
  pictures = 0;
  if (steady > std::max<size_t>(kept, 1)) toKeep = steady;
}

void StillPart::Forget() { *this = StillPart(); }

}  // namespace Engine
