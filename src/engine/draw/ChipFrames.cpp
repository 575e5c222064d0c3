/*
 * Gives textures on the chip the frames that drawing goes into, and carries their pixels on to the
 * window, to other textures or back to memory. A frame is made when it is first needed and kept in
 * the texture's entry in ChipMemory, which deletes it later. Drawing with several samples goes to
 * a second frame made of renderbuffers, so Finish has to follow before the texture itself holds
 * the picture. Many calls here change the bound frame or turn off the scissor test, and they don't
 * put either back.
 */
#include "engine/draw/ChipFrames.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <array>

#include "engine/draw/Squares.h"

namespace Engine {

// Who only waits for it does the last of its work himself, where it has a thread of its own.
void ChipFrames::AwaitDriver() {
  glFlush();
  glFinish();
}

// A driver that draws with the processor has a list of what to draw for each frame that it begins. It keeps each list,
// and all pictures that it shows, until as many are on their way at once again. So one is done before the next begins.
void ChipFrames::Begin(uint32_t frame) {
  // Going on in the same frame costs no wait. DrawInto binds the window without coming here, so
  // lastFrame stays as it was then.
  if (memory.IsProcessor() && std::exchange(lastFrame, frame) != frame) AwaitDriver();
  glBindFramebuffer(GL_FRAMEBUFFER, frame);
}

ChipFrames::TextureOnChip& ChipFrames::WithFrame(RenderTexture& target) {
  TextureOnChip& onChip = memory.Bring(target);
  if (!onChip.frame) MakeFrame(onChip, target);
  return onChip;
}

void ChipFrames::DrawInto(RenderTexture* target) {
  if (!target) {
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    return;
  }
  TextureOnChip& onChip = WithFrame(*target);
  // The count may have changed since the last drawing, and then the sampled frame is made anew. An
  // entry begins with 1, so while one sample is wanted this is skipped.
  if (onChip.samples != memory.Samples()) MakeSampledFrame(onChip, *target);
  Begin(onChip.sampledFrame && !onChip.isFlat ? onChip.sampledFrame : onChip.frame);
}

// Fine enough for all that stands on the map, and a processor has half as much to fill.
uint32_t ChipFrames::DepthFormat() const {
  return ChipMemory::HasExtension("GL_OES_depth24") && !memory.IsProcessor() ? GL_DEPTH_COMPONENT24
                                                                             : GL_DEPTH_COMPONENT16;
}

void ChipFrames::DrawWithoutDepth(RenderTexture& target) {
  TextureOnChip& onChip = memory.Bring(target);
  // With no depths attached, the depth test passes everywhere. The colours go to the same texture
  // as those of the other frame.
  if (!onChip.bareFrame) onChip.bareFrame = MakeFrame(onChip);
  Begin(onChip.bareFrame);
}

// Leaves the new frame bound, which the other MakeFrame needs to attach its depths.
uint32_t ChipFrames::MakeFrame(const TextureOnChip& onChip) {
  GLuint frame = 0;
  glGenFramebuffers(1, &frame);
  glBindFramebuffer(GL_FRAMEBUFFER, frame);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, onChip.name, 0);
  return frame;
}

void ChipFrames::MakeFrame(TextureOnChip& onChip, const RenderTexture& target) const {
  onChip.frame = MakeFrame(onChip);
  // This is the only place that looks at hasDepth, so DropDepth has to come before the first frame
  // is made.
  if (!onChip.hasDepth) return;
  glGenRenderbuffers(1, &onChip.depth);
  glBindRenderbuffer(GL_RENDERBUFFER, onChip.depth);
  glRenderbufferStorage(GL_RENDERBUFFER, DepthFormat(), target.width, target.height);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, onChip.depth);
}

void ChipFrames::MakeSampledFrame(TextureOnChip& onChip, const RenderTexture& target) const {
  onChip.DeleteSampledFrame();
  // Deleting leaves the old names in the entry. Without the zeros, the return below would leave
  // DrawInto with a frame that is gone.
  onChip.sampledFrame = onChip.sampledColor = onChip.sampledDepth = 0;
  // The count is noted before the return, or DrawInto would come here again each time.
  const int32_t samples = onChip.samples = memory.Samples();
  if (samples == 1 || onChip.isBlueFirst) return;
  glGenFramebuffers(1, &onChip.sampledFrame);
  glBindFramebuffer(GL_FRAMEBUFFER, onChip.sampledFrame);
  auto addBuffer = [&](GLuint& buffer, GLenum format, GLenum place) {
    glGenRenderbuffers(1, &buffer);
    glBindRenderbuffer(GL_RENDERBUFFER, buffer);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, target.width, target.height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
  };
  addBuffer(onChip.sampledColor, GL_RGBA8, GL_COLOR_ATTACHMENT0);
  addBuffer(onChip.sampledDepth, DepthFormat(), GL_DEPTH_ATTACHMENT);
}

// DrawInto and Finish both go by this, so Finish comes before a change: samples drawn earlier
// don't reach the texture once it is flat.
void ChipFrames::SetFlat(RenderTexture* target, bool flat) {
  if (target) memory.Bring(*target).isFlat = flat;
}

void ChipFrames::DropDepth(RenderTexture& target) { memory.Bring(target).hasDepth = false; }

void ChipFrames::SetTopFirst(RenderTexture& target, bool isTopFirst) {
  memory.Bring(target).isTopFirst = isTopFirst;
}

void ChipFrames::Finish(RenderTexture* target) {
  if (!target) return;
  const TextureOnChip& onChip = memory.Bring(*target);
  if (onChip.sampledFrame && !onChip.isFlat) {
    // The scissor would cut the copy too. Samples are joined only between equal areas, so all of
    // the picture is copied.
    glDisable(GL_SCISSOR_TEST);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, onChip.sampledFrame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, onChip.frame);
    glBlitFramebuffer(0, 0, target->width, target->height, 0, 0, target->width, target->height,
                      GL_COLOR_BUFFER_BIT, GL_NEAREST);
  }
  glBindFramebuffer(GL_FRAMEBUFFER, onChip.frame);
}

void ChipFrames::Show(RenderTexture& texture, std::span<const PixelArea> areas) {
  Finish(&texture);
  glDisable(GL_SCISSOR_TEST);  // it would keep all but the last part drawn from the window
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
  const bool isTopFirst = memory.Bring(texture).isTopFirst;
  for (const PixelArea& area : areas) {
    // Exchanged ends turn the picture over: of 100 rows, an area from 10 to 30 goes to 90 down to
    // 70.
    const int32_t bottom = isTopFirst ? texture.height - area.bottom : area.bottom,
                  top = isTopFirst ? texture.height - area.top : area.top;
    glBlitFramebuffer(area.left, area.bottom, area.right, area.top, area.left, bottom, area.right, top,
                      GL_COLOR_BUFFER_BIT, GL_NEAREST);
  }
}

std::optional<bool> ChipFrames::IsKeptByWindow(RenderTexture& texture) {
  auto readMiddle = [&](uint32_t frame, bool isTopFirst) {
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    std::vector<std::array<uint8_t, 4>> row(texture.width);
    const int32_t middle = texture.height / 2;
    // Show turned such rows over, so of 100 rows the window's row 50 came from row 49 of the
    // texture.
    glReadPixels(0, isTopFirst ? texture.height - 1 - middle : middle, texture.width, 1, GL_RGBA,
                 GL_UNSIGNED_BYTE, row.data());
    for (auto& pixel : row) pixel[3] = 255;  // windows may have none
    return row;
  };
  const TextureOnChip& onChip = memory.Bring(texture);
  const auto row = readMiddle(onChip.frame, onChip.isTopFirst);
  // A row of one colour could match the window by chance, so it proves nothing.
  if (std::ranges::count(row, row.front()) == texture.width) return std::nullopt;
  return readMiddle(0, false) == row;
}

void ChipFrames::Copy(RenderTexture& from, RenderTexture& to, const PixelArea& area) {
  // Both frames are made before either is bound for the copy, as making one binds it.
  const uint32_t source = WithFrame(from).frame, copied = WithFrame(to).frame;
  glDisable(GL_SCISSOR_TEST);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, source);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, copied);
  // This holds for the whole target, even where only a part is copied.
  SetTopFirst(to, memory.Bring(from).isTopFirst);
  glBlitFramebuffer(area.left, area.bottom, area.right, area.top, area.left, area.bottom, area.right,
                    area.top, GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT, GL_NEAREST);
}

Image ChipFrames::Read(RenderTexture& texture) {
  // This frame has one sample, so what was drawn with several needs Finish first.
  glBindFramebuffer(GL_FRAMEBUFFER, WithFrame(texture).frame);
  Image image(texture.width, texture.height);
  glReadPixels(0, 0, image.width, image.height, GL_RGBA, GL_UNSIGNED_BYTE, image.pixels.data());
  // The chip's rows mostly begin at the bottom, and its colours are multiplied by their alpha.
  const size_t row = size_t{4} * image.width;
  // Where the top is first, bottom is 0 and nothing moves. Otherwise, of 5 rows, 0 and 4 change
  // places, then 1 and 3, and row 2 stays.
  for (size_t top = 0, bottom = memory.Bring(texture).isTopFirst ? 0 : image.height; top + 1 < bottom;
       top++) {
    bottom--;
    std::swap_ranges(&image.pixels[row * top], &image.pixels[row * top] + row, &image.pixels[row * bottom]);
  }
  // Divides by alpha, rounded: 64 at alpha 128 becomes 128. A colour greater than its alpha would
  // pass 255 and is cut there; alpha 0 gives black.
  for (size_t i = 0; i < image.pixels.size(); i += 4) {
    uint8_t* pixel = &image.pixels[i];
    int alpha = pixel[3];
    if (alpha == 255) continue;
    for (int c = 0; c < 3; c++)
      pixel[c] = static_cast<uint8_t>(alpha ? std::min(255, (pixel[c] * 255 + alpha / 2) / alpha) : 0);
  }
  return image;
}

}  // namespace Engine
