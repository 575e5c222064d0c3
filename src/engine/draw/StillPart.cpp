#include "engine/draw/StillPart.h"

#include <algorithm>

namespace Engine {

namespace {

// Pictures to look at before choosing: soon for the first time, later with calm, as each choice means
// drawing.
constexpr size_t firstPatience = 4, patience = 30;

}  // namespace

void StillPart::Compare(std::vector<uint64_t> looks) {
  same.push_back(std::ranges::mismatch(looks, last).in1 - looks.begin());
  last = std::move(looks);
  steps = std::min(steps, last.size());
  if (same.size() < (steps > 0 ? patience : firstPatience)) return;
  // What changes now and then is drawn anew when it does.
  const auto usual = same.begin() + static_cast<ptrdiff_t>(same.size() / 8);
  std::ranges::nth_element(same, usual);
  steps = *usual > 1 ? std::min(*usual, last.size()) : 0;  // one step only clears the picture
  same.clear();
}

}  // namespace Engine
