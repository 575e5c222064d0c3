/*
 * Converts between plain images, pixels ready for the graphics chip, and the packed file. An Image
 * comes in through the constructor, which flips and multiplies it, and a file through Unpack,
 * which decompresses the full-size picture. Both give the buffer room for all levels first and
 * call AddSmaller last, because it derives each level from the one before. Measure stops after the
 * header and leaves the bytes empty, so its result can't be packed or turned into an image.
 */
#include "engine/draw/ReadyPixels.h"

#include <lz4.h>
#include <lz4hc.h>
#include <sys/mman.h>

#include <algorithm>
#include <array>
#include <cstring>
#include <stdexcept>

namespace Engine {

namespace {

constexpr std::array<uint8_t, 4> mark{'P', 'I', 'X', '2'};

// Copied to and from the file byte by byte, so a change in the order or size of its members makes
// stored pictures unreadable.
struct Header {
  std::array<uint8_t, 4> mark;
  int32_t width, height, levels;
};

// Never below 1, so that a long, thin picture goes on shrinking: 4 by 1, 2 by 1, 1 by 1.
int32_t Half(int32_t side) { return std::max(1, side / 2); }

// The levels lie one after another without gaps: 4 by 2 with three levels takes 32 + 8 + 4 = 44
// bytes.
size_t SizeOf(int32_t width, int32_t height, int32_t levels) {
  size_t size = 0;
  for (int32_t i = 0; i < levels; i++, width = Half(width), height = Half(height))
    size += size_t{4} * width * height;
  return size;
}

int32_t AllLevels(int32_t width, int32_t height) {
  int32_t levels = 1;
  for (int32_t side = std::max(width, height); side > 1; side /= 2) levels++;
  return levels;
}

// Each pixel is the mean of the two by two that it covers. All four of its colours are summed at once, two to a
// word with room above each.
void Shrink(const uint8_t* from, int32_t width, int32_t height, uint8_t* to) {
  constexpr uint64_t everySecond = 0x00FF00FF00FF00FF;
  // Loads the pixels 2x and 2x + 1 as one word; a picture one pixel wide gives the same pixel
  // twice. The last column of an odd width is not read.
  auto pair = [width](const uint8_t* row, int32_t x) {
    uint64_t pixels;
    if (width > 1) {
      std::memcpy(&pixels, row + size_t{8} * x, 8);
    } else {
      std::memcpy(&pixels, row, 4);
      std::memcpy(reinterpret_cast<uint8_t*>(&pixels) + 4, row, 4);
    }
    return pixels;
  };
  for (int32_t y = 0; y < Half(height); y++) {
    const uint8_t *upper = from + size_t{4} * width * std::min(2 * y, height - 1),
                  *lower = from + size_t{4} * width * std::min(2 * y + 1, height - 1);
    for (int32_t x = 0; x < Half(width); x++, to += 4) {
      const uint64_t above = pair(upper, x), below = pair(lower, x);
      // Each colour gets 16 bits. Four of them and the 2 for rounding make at most 1022, so
      // nothing spills into its neighbour. 10, 20, 30 and 41 give 103 / 4 = 25. The odd bytes are
      // shifted by 6 to the left, which is a division by 4 and a move back to their upper place.
      uint64_t even = (above & everySecond) + (below & everySecond),
               odd = (above >> 8 & everySecond) + (below >> 8 & everySecond);
      even += (even >> 32) + 0x00020002;
      odd += (odd >> 32) + 0x00020002;
      const uint32_t pixel = static_cast<uint32_t>((even >> 2 & 0x00FF00FF) | (odd << 6 & 0xFF00FF00));
      std::memcpy(to, &pixel, 4);
    }
  }
}

// The system finds large pages in a fraction of the time that it takes for small ones.
void MakeLarge(Bytes& bytes, size_t size) {
  constexpr uintptr_t largePage = 2 << 20;
  // Reserving fixes the address, and the advice must come before the memory is first written. Only
  // whole large pages inside are named, so a small picture gets none. The result is ignored
  // because this is only a hint.
  bytes.reserve(size);
  const uintptr_t start = (reinterpret_cast<uintptr_t>(bytes.data()) + largePage - 1) / largePage * largePage,
                  end = (reinterpret_cast<uintptr_t>(bytes.data()) + size) / largePage * largePage;
  if (start < end) madvise(reinterpret_cast<void*>(start), end - start, MADV_HUGEPAGE);
  bytes.resize(size);
}

constexpr char broken[] = "a picture is broken";

ReadyPixels ReadHeader(std::span<const uint8_t> file) {
  Header header{};
  // Must come first: it makes sure that the file holds a whole header, without which the copy and
  // the subtraction below would go wrong.
  if (!ReadyPixels::IsPacked(file)) throw std::runtime_error(broken);
  std::memcpy(&header, file.data(), sizeof header);
  const auto [_, width, height, levels] = header;
  const int32_t most = Image::largestSide;
  // Packing wins at most a factor of 255: a header that promises more is no picture of ours.
  if (width < 1 || height < 1 || width > most || height > most || levels < 1 ||
      levels > AllLevels(width, height) || SizeOf(width, height, 1) / 255 > file.size() - sizeof header)
    throw std::runtime_error(broken);
  ReadyPixels ready;
  ready.width = width;
  ready.height = height;
  ready.levels = levels;
  return ready;
}

}  // namespace

ReadyPixels::ReadyPixels(int32_t width, int32_t height, bool withSmaller)
    : width(width), height(height), levels(withSmaller ? AllLevels(width, height) : 1) {}

ReadyPixels::ReadyPixels(Image image, bool withSmaller)
    : ReadyPixels(image.width, image.height, withSmaller) {
  const size_t row = size_t{4} * width, size = row * height;
  bytes = std::move(image.pixels);
  bytes.resize(SizeOf(width, height, levels));
  for (int32_t top = 0, bottom = height - 1; top < bottom; top++, bottom--)
    std::swap_ranges(&bytes[row * top], &bytes[row * top] + row, &bytes[row * bottom]);
  // Rounds to the nearest: 200 with alpha 128 becomes 25727 / 255 = 100. The smaller levels come
  // after this, so that the colour of clear pixels doesn't bleed into their neighbours.
  for (uint8_t* pixel = bytes.data(); pixel != bytes.data() + size; pixel += 4)
    for (int i = 0; i < 3; i++) pixel[i] = static_cast<uint8_t>((pixel[i] * pixel[3] + 127) / 255);
  AddSmaller();
}

// Needs the first level filled and the buffer at its full size, as it writes through plain
// pointers.
void ReadyPixels::AddSmaller() {
  uint8_t* from = bytes.data();
  for (int32_t i = 1, w = width, h = height; i < levels; i++, w = Half(w), h = Half(h)) {
    uint8_t* out = from + size_t{4} * w * h;
    Shrink(from, w, h, out);
    from = out;
  }
}

Image ReadyPixels::ToImage() const {
  Image image(width, height);
  for (int32_t y = 0; y < height; y++) {
    const uint8_t* in = &bytes[size_t{4} * (height - 1 - y) * width];
    uint8_t* out = &image.pixels[size_t{4} * y * width];
    for (int32_t x = 0; x < width; x++, in += 4, out += 4) {
      // Undoes the multiplication as far as rounding allows: 100 with alpha 128 comes back as 199,
      // not 200. A clear pixel has lost its colour and turns black, which also avoids a division
      // by zero.
      for (int i = 0; i < 3; i++)
        out[i] = in[3] ? static_cast<uint8_t>(std::min(255, (in[i] * 255 + in[3] / 2) / in[3])) : 0;
      out[3] = in[3];
    }
  }
  return image;
}

Bytes ReadyPixels::Pack() const {
  const int size = static_cast<int>(SizeOf(width, height, 1));
  Header header{mark, width, height, levels};
  // Room for the worst case, cut to what was used once the packed size is known.
  Bytes file(sizeof header + LZ4_compressBound(size));
  std::memcpy(file.data(), &header, sizeof header);
  const int packed = LZ4_compress_HC(reinterpret_cast<const char*>(bytes.data()),
                                     reinterpret_cast<char*>(file.data() + sizeof header), size,
                                     static_cast<int>(file.size() - sizeof header), LZ4HC_CLEVEL_DEFAULT);
  if (packed <= 0) throw std::runtime_error("a picture cannot be packed");
  file.resize(sizeof header + packed);
  return file;
}

bool ReadyPixels::IsPacked(std::span<const uint8_t> file) {
  return file.size() >= sizeof(Header) && std::equal(mark.begin(), mark.end(), file.begin());
}

std::shared_ptr<const ReadyPixels> ReadyPixels::Measure(std::span<const uint8_t> file) {
  return std::make_shared<ReadyPixels>(ReadHeader(file));
}

std::shared_ptr<const ReadyPixels> ReadyPixels::Unpack(std::span<const uint8_t> file) {
  auto ready = std::make_shared<ReadyPixels>(ReadHeader(file));
  const std::span<const uint8_t> packed = file.subspan(sizeof(Header));
  MakeLarge(ready->bytes, SizeOf(ready->width, ready->height, ready->levels));
  const int size = static_cast<int>(SizeOf(ready->width, ready->height, 1));
  // LZ4 returns the number of bytes written, or a negative one for damaged data. Anything but the
  // whole first level is refused, so a file that is cut short fails too.
  if (LZ4_decompress_safe(reinterpret_cast<const char*>(packed.data()),
                          reinterpret_cast<char*>(ready->bytes.data()), static_cast<int>(packed.size()),
                          size) != size)
    throw std::runtime_error(broken);
  ready->AddSmaller();
  return ready;
}

}  // namespace Engine
