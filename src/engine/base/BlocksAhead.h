// Where the processor draws, the graphics driver takes the memory of pictures from the heap, up to 16 MB for one, and
// clears it in the middle of a frame. The system only finds the pages then, which takes ten times as long as drawing
// the frame. Another thread can have them found before:
//
//   InBackground([] { TakeBlockAhead(8 << 20); });    the driver's next wish for about so much is met with it
#pragma once

#include <cstddef>

namespace Engine {

// On any thread.
void TakeBlockAhead(size_t size);
// One that was taken in just this size, unless the driver has it.
void DropBlockAhead(size_t size);
// Those that nobody has wished for.
void DropBlocksAhead();

}  // namespace Engine
