// Draws what the cameras see, or no more than what has changed.
//
// Belongs to the context that was current when it was made.
#pragma once

#include "engine/draw/ChangePainter.h"
#include "engine/draw/ChipFrames.h"
#include "engine/draw/ChipMemory.h"
#include "engine/draw/ShotPainter.h"

namespace Engine {

class Painter {
 public:
  ChipMemory memory;
  ChipFrames frames{memory};

  // Before the picture that shows these: see ShotPainter.
  bool Rehearse(const std::vector<DrawItem>& items, RenderTexture& screen) {
    return shots.Rehearse(items, screen);
  }
  // For all cameras, into their own textures or into `screen`.
  void DrawScene(const std::vector<DrawItem>& items, RenderTexture& screen);
  // The same for a driver that draws with the processor: coarser, and only where something has changed since
  // the last one. Tells where.
  std::vector<PixelArea> DrawSceneQuickly(const std::vector<DrawItem>& items, const SceneLook& look,
                                          RenderTexture& screen) {
    return changes.Draw(items, look, screen);
  }
  // Puts these parts of what was drawn on the window; all of it where an older chip can't copy them.
  void Show(RenderTexture& screen, std::span<const PixelArea> areas) {
    memory.CanCopyFrames() ? frames.Show(screen, areas) : shots.Show(screen);
  }
  int32_t DrawCalls() const { return shots.DrawCalls(); }  // of the last scene

 private:
  ShotPainter shots{memory, frames};
  ChangePainter changes{memory, frames, shots};
};

}  // namespace Engine
