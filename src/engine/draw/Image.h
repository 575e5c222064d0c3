// Pixels in memory, four bytes each (red, green, blue, alpha, not premultiplied), the top row first.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "engine/base/Math.h"

namespace Engine {

struct Image {
  static constexpr int32_t largestSide = 8192;

  int32_t width = 0, height = 0;
  std::vector<uint8_t> pixels;

  Image() = default;
  Image(int32_t width, int32_t height, Color fill = {0, 0, 0, 0});

  // PNG or JPEG. Throws std::runtime_error for what is neither or larger than a device can show.
  static Image Decode(std::span<const uint8_t> file);
  std::vector<uint8_t> EncodePng() const;
  std::vector<uint8_t> EncodeJpeg(int quality) const;  // without its alpha

  Color At(int32_t x, int32_t y) const;
  void Set(int32_t x, int32_t y, Color color);
};

}  // namespace Engine
