/*
 * Turns PNG and JPEG files into RGBA bytes and back, and reads and writes single pixels. Decode
 * and MeasureImage both go through Read, which picks the reader by the file's first bytes; Wanted
 * tells that reader whether to stop after the header. Begin stands between header and pixels, so
 * that a size beyond the limit throws in both cases. Failures of the libraries become
 * std::runtime_error with their message.
 */
#include "engine/draw/Image.h"

#include <png.h>
#include <turbojpeg.h>

#include <algorithm>
#include <memory>
#include <stdexcept>

#include "engine/draw/ImageSize.h"

namespace Engine {

namespace {

// Clamps first, then rounds to the nearest: 0.5 becomes 128.
uint8_t ToByte(float share) { return static_cast<uint8_t>(Clamp01(share) * 255 + 0.5f); }

void CheckSize(int32_t width, int32_t height) {
  // Zero is allowed and gives an image without pixels. At the limit four bytes a pixel make
  // 268435456, which still fits into 32 bits.
  if (width < 0 || height < 0 || width > Image::largestSide || height > Image::largestSide)
    throw std::runtime_error("An image of " + std::to_string(width) + " by " + std::to_string(height) +
                             " pixels is too large");
}

enum class Wanted { Size, Pixels };

// The size is checked before there is memory for it.
Image Begin(int32_t width, int32_t height, Wanted wanted) {
  // The constructor checks the size itself. The image made below has a size but no pixels, so it
  // serves for measuring only.
  if (wanted == Wanted::Pixels) return {width, height};
  CheckSize(width, height);
  Image image;
  image.width = width;
  image.height = height;
  return image;
}

Image ReadPng(std::span<const uint8_t> file, Wanted wanted) {
  png_image picture{};
  picture.version = PNG_IMAGE_VERSION;
  auto fail = [&] { throw std::runtime_error(std::string("A PNG image is broken: ") + picture.message); };
  if (!png_image_begin_read_from_memory(&picture, file.data(), file.size())) fail();
  // Frees the reader on every way out, also when Begin throws.
  std::unique_ptr<png_image, decltype(&png_image_free)> freed(&picture, png_image_free);
  picture.format = PNG_FORMAT_RGBA;
  // A width such as 3000000000 would turn negative as int32_t. Cut to 1048576 it is still far
  // above the limit and is refused as too large.
  Image image = Begin(static_cast<int32_t>(std::min<uint32_t>(picture.width, 1 << 20)),
                      static_cast<int32_t>(std::min<uint32_t>(picture.height, 1 << 20)), wanted);
  // A row stride of 0 means rows without padding, as Image keeps them.
  if (wanted == Wanted::Pixels && !png_image_finish_read(&picture, nullptr, image.pixels.data(), 0, nullptr))
    fail();
  return image;
}

Image ReadJpeg(std::span<const uint8_t> file, Wanted wanted) {
  std::unique_ptr<void, decltype(&tjDestroy)> reader(tjInitDecompress(), tjDestroy);
  auto fail = [&] {
    throw std::runtime_error(std::string("A JPEG image is broken: ") + tjGetErrorStr2(reader.get()));
  };
  int width = 0, height = 0, sampling = 0, colors = 0;
  if (tjDecompressHeader3(reader.get(), file.data(), file.size(), &width, &height, &sampling, &colors))
    fail();
  Image image = Begin(width, height, wanted);
  // The pitch 0 stands for rows without padding. JPEG has no alpha, so the library fills in 255.
  if (wanted == Wanted::Pixels && tjDecompress2(reader.get(), file.data(), file.size(), image.pixels.data(),
                                                width, 0, height, TJPF_RGBA, 0))
    fail();
  return image;
}

Image Read(std::span<const uint8_t> file, Wanted wanted) {
  constexpr uint8_t pngStart[] = {0x89, 'P', 'N', 'G'}, jpegStart[] = {0xFF, 0xD8};
  auto startsWith = [&](std::span<const uint8_t> start) {
    // The length comes first, so that an empty or very short file is not read past its end.
    return file.size() >= start.size() && std::equal(start.begin(), start.end(), file.begin());
  };
  if (startsWith(pngStart)) return ReadPng(file, wanted);
  if (startsWith(jpegStart)) return ReadJpeg(file, wanted);
  throw std::runtime_error("A file is neither PNG nor JPEG");
}

}  // namespace

Image::Image(int32_t width, int32_t height, Color fill) : width(width), height(height) {
  CheckSize(width, height);
  // Starting with size_t keeps the product from being counted in 32 bits. The new bytes are zero,
  // which is why a fill of zeros is done already.
  pixels.resize(size_t{4} * width * height);
  if (fill == Color{0, 0, 0, 0}) return;
  const uint8_t bytes[4] = {ToByte(fill.r), ToByte(fill.g), ToByte(fill.b), ToByte(fill.a)};
  for (size_t i = 0; i < pixels.size(); i++) pixels[i] = bytes[i % 4];
}

Image Image::Decode(std::span<const uint8_t> file) { return Read(file, Wanted::Pixels); }

std::pair<int32_t, int32_t> MeasureImage(std::span<const uint8_t> file) {
  const Image image = Read(file, Wanted::Size);
  return {image.width, image.height};
}

std::vector<uint8_t> Image::EncodePng() const {
  png_image picture{};
  picture.version = PNG_IMAGE_VERSION;
  picture.width = width;
  picture.height = height;
  picture.format = PNG_FORMAT_RGBA;
  // An upper bound, for which memory is taken; writing replaces it with the true length, to which
  // the file is then cut.
  png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(picture);
  std::vector<uint8_t> file(size);
  if (!png_image_write_to_memory(&picture, file.data(), &size, 0, pixels.data(), 0, nullptr))
    throw std::runtime_error(std::string("An image cannot be written: ") + picture.message);
  file.resize(size);
  return file;
}

std::vector<uint8_t> Image::EncodeJpeg(int quality) const {
  std::unique_ptr<void, decltype(&tjDestroy)> writer(tjInitCompress(), tjDestroy);
  // Large enough for the worst case of this size and sampling, as TJFLAG_NOREALLOC forbids the
  // library to take other memory. The sampling must be the same in both calls.
  std::vector<uint8_t> file(tjBufSize(width, height, TJSAMP_420));
  uint8_t* start = file.data();
  unsigned long size = file.size();
  if (tjCompress2(writer.get(), pixels.data(), width, 0, height, TJPF_RGBA, &start, &size, TJSAMP_420,
                  quality, TJFLAG_NOREALLOC))
    throw std::runtime_error(std::string("An image cannot be written: ") + tjGetErrorStr2(writer.get()));
  file.resize(size);
  return file;
}

Color Image::At(int32_t x, int32_t y) const {
  // Only the place in the whole vector is checked, so x must be less than width: at width 4, x 4
  // in row 0 is the first pixel of row 1.
  const uint8_t* pixel = &pixels.at(size_t{4} * (size_t{1} * y * width + x));
  return Color::FromBytes(pixel[0], pixel[1], pixel[2], pixel[3]);
}

void Image::Set(int32_t x, int32_t y, Color color) {
  uint8_t* pixel = &pixels.at(size_t{4} * (size_t{1} * y * width + x));
  pixel[0] = ToByte(color.r);
  pixel[1] = ToByte(color.g);
  pixel[2] = ToByte(color.b);
  pixel[3] = ToByte(color.a);
}

}  // namespace Engine
