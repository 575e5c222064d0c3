// Draws into textures on the chip, and reads from there. Each has a frame for that, with depths and with several samples
// where it needs them.
#pragma once

#include <optional>
#include <span>

#include "engine/draw/ChipMemory.h"

namespace Engine {

struct PixelArea;

class ChipFrames {
 public:
  explicit ChipFrames(ChipMemory& holding) : memory(holding) {}

  // Until it has drawn all that it was told to.
  static void AwaitDriver();
  // Drawing goes there from now on; none is the window.
  void DrawInto(RenderTexture* target);
  // The same for what lies flat, of one sample for each pixel.
  void DrawWithoutDepth(RenderTexture& target);
  // Brings the samples together, and reads from there.
  void Finish(RenderTexture* target);
  // What is drawn there while it is flat has one sample, which is enough for upright pictures and much
  // cheaper.
  void SetFlat(RenderTexture* target, bool flat);
  // Before anything is drawn there: it will all lie flat.
  void DropDepth(RenderTexture& target);
  // What is drawn there begins with its top row, as windows do: then it goes there as it lies, in a tenth of
  // the time that a processor takes to turn it over.
  void SetTopFirst(RenderTexture& target, bool isTopFirst);
  Image Read(RenderTexture& texture);
  // Puts these parts of a texture that was drawn into on the window.
  void Show(RenderTexture& texture, std::span<const PixelArea> areas);
  // After all of it went there for the first time: whether the next picture will find it, which no window
  // promises. None while it is too plain to tell.
  std::optional<bool> IsKeptByWindow(RenderTexture& texture);
  // A part's picture and depths, between two of the same size that have one sample.
  void Copy(RenderTexture& from, RenderTexture& to, const PixelArea& area);

 private:
  using TextureOnChip = ChipMemory::TextureOnChip;
  void Begin(uint32_t frame);
  TextureOnChip& WithFrame(RenderTexture& target);
  uint32_t DepthFormat() const;
  static uint32_t MakeFrame(const TextureOnChip& onChip);
  void MakeFrame(TextureOnChip& onChip, const RenderTexture& target) const;
  void MakeSampledFrame(TextureOnChip& onChip, const RenderTexture& target) const;

  ChipMemory& memory;
  uint32_t lastFrame = 0;  // that was begun
};

}  // namespace Engine
