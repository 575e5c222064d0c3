// A picture in the form that the graphics chip takes: colours multiplied by their alpha, the bottom row
// first, and after the picture its halves, quarters and so on, for where it is drawn small. The content build
// stores pictures like this, so that a start only copies them.
#pragma once

#include <memory>
#include <span>

#include "engine/base/Files.h"
#include "engine/draw/Image.h"

namespace Engine {

struct ReadyPixels {
  int32_t width = 0, height = 0;
  int32_t levels = 1;  // with the picture itself
  Bytes bytes;

  ReadyPixels() = default;
  ReadyPixels(int32_t width, int32_t height, bool withSmaller);  // without bytes
  ReadyPixels(Image image, bool withSmaller);                    // in the image's own memory
  Image ToImage() const;

  // Four letters, three numbers, then the picture's bytes, compressed. The smaller ones are made anew when it is
  // read: that takes no longer than unpacking them, and they would be half of the file.
  Bytes Pack() const;
  static bool IsPacked(std::span<const uint8_t> file);
  // Both throw std::runtime_error for what is broken. Measuring leaves the bytes where they are.
  static std::shared_ptr<const ReadyPixels> Measure(std::span<const uint8_t> file);
  static std::shared_ptr<const ReadyPixels> Unpack(std::span<const uint8_t> file);

 private:
  void AddSmaller();
};

}  // namespace Engine
