#pragma once

namespace Engine {

// The first picture takes some 200 MB at once, most of them for the graphics driver where the processor
// draws. In the system's small pages that takes as long as all else until then, so the heap gets large ones.
// Call it before anything else.
void TakeMemoryInLargePages();

// What was used and is free now stays with the program, which nobody else can use then. Any thread may call
// this now and then.
void GiveUnusedMemoryBack();

}  // namespace Engine
