#pragma once

namespace Engine {

// What takes much memory has pages of its own, which are large and go back at once when it leaves. Call it before
// anything else.
void KeepLargeThingsApart();

// What was used and is free now stays with the program, which nobody else can use then. Any thread may call
// this now and then.
void GiveUnusedMemoryBack();

}  // namespace Engine
