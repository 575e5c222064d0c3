// Where the processor draws, the graphics driver takes the memory of pictures from the heap, up to 16 MB for one, and
// clears it in the middle of a frame. The system only finds the pages then, which takes ten times as long as drawing
// the frame. Another thread can have them found before:
//
//   blocks.AreThere(picture, {8 << 20})    false, until the driver's next wish for about so much can be met
#pragma once

#include <cstddef>
#include <future>
#include <unordered_map>
#include <vector>

#include "engine/base/Ref.h"

namespace Engine {

// On any thread.
void TakeBlockAhead(size_t size);
// One that was taken in just this size, unless the driver has it.
void DropBlockAhead(size_t size);
// Those that nobody has wished for.
void DropBlocksAhead();

// The blocks of things that are on their way to the driver.
class AwaitedBlocks {
 public:
  // Another thread finds them from the first question on. Who waits asks again and again.
  bool AreThere(const Referable& thing, const std::vector<size_t>& sizes);
  void HandOver(const Referable& thing) {
    awaited.erase(thing.InstanceId());
  }  // the driver asks for them now
  void DropThoseOfGone();
  void DropForgotten(double patience);  // seconds since the last question

 private:
  struct Blocks {
    Ref<Referable> thing;
    std::vector<size_t> sizes;
    std::shared_future<void> found;
    double wantedAt = 0;
    void Drop() const;
  };
  std::unordered_map<int64_t, Blocks> awaited;  // by the thing's number
};

}  // namespace Engine
