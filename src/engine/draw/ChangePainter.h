// Draws no more of a picture than what has changed since the last one, for a driver that draws with the processor.
// What stands still is kept on a picture of its own, and so is the ground over which a camera slides.
#pragma once

#include <span>
#include <vector>

#include "engine/draw/GroundPicture.h"
#include "engine/draw/Look.h"
#include "engine/draw/ShotPainter.h"
#include "engine/draw/Squares.h"
#include "engine/draw/StillPart.h"

namespace Engine {

class ChangePainter {
 public:
  ChangePainter(ChipMemory& held, ChipFrames& drawnInto, ShotPainter& shotPainter)
      : memory(held), frames(drawnInto), painter(shotPainter) {}

  // For all cameras, into their own textures or into `screen`. Tells where that has changed.
  std::vector<PixelArea> Draw(const std::vector<DrawItem>& items, const SceneLook& look,
                              RenderTexture& screen);
  // Somebody else has drawn: the next picture is drawn as a whole.
  void Forget() { shown = Squares(); }

 private:
  // One thing that a shot draws, or that it clears.
  struct Step {
    const Shot* shot = nullptr;
    const DrawItem* item = nullptr;  // none: it clears
    const Footprint* footprint = nullptr;
    uint64_t look = 0, surface = 0;  // of all of it, and without its shape
  };

  // Before these draw there, unless the first one clears it all by itself.
  void ClearFor(const std::vector<Shot>& shots, RenderTexture& target, std::span<const PixelArea> areas);
  // What stands still, on a picture of its own.
  bool CanKeep(const RenderTexture& screen);
  // Of all shots on the screen, without what lies beside it.
  std::vector<Step> PlanSteps(const std::vector<Shot>& shots, const std::vector<DrawItem>& items,
                              const SceneLook& look);
  // Where these have to be drawn.
  static std::vector<PixelArea> PlanAreas(std::span<const Step> steps, const Squares& now,
                                          const Squares& before);
  // One camera after the other, as each change of the frame that is drawn into costs a driver time and memory.
  void DrawSteps(std::span<const Step> steps, RenderTexture& target, std::span<const PixelArea> areas);
  // Copies the ground from a picture of it where the camera only slides.
  void DrawMovedShot(const Shot& shot, const std::vector<DrawItem>& items, const SceneLook& look);
  void PaintGround(const Shot& shot, std::span<const DrawItem* const> flat,
                   const std::vector<DrawItem>& items, const SceneLook& look);

  ChipMemory& memory;
  ChipFrames& frames;
  ShotPainter& painter;
  std::vector<uint64_t> views;  // the screen, and the looks of the cameras that drew it
  Squares shown, keptShown;     // what lies on the screen, and on the kept picture
  StillPart still;
  Ref<RenderTexture> kept;  // the still part alone
  GroundPicture ground;     // while the camera moves, instead of the one above
  KnownFootprints footprints;
};

}  // namespace Engine
