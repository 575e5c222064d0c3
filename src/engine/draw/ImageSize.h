// How large a PNG or JPEG file's image is, which stands at its beginning.
#pragma once

#include <cstdint>
#include <span>
#include <utility>

namespace Engine {

// Width and height. Throws std::runtime_error as Image::Decode does.
std::pair<int32_t, int32_t> MeasureImage(std::span<const uint8_t> file);

}  // namespace Engine
