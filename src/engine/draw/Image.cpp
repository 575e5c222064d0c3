#include "engine/draw/Image.h"

#include <SDL_image.h>
#include <png.h>

#include <memory>
#include <stdexcept>

namespace Engine {

namespace {

constexpr int32_t largestSide = 8192;

uint8_t ToByte(float share) { return static_cast<uint8_t>(Clamp01(share) * 255 + 0.5f); }

void CheckSize(int32_t width, int32_t height) {
  if (width < 0 || height < 0 || width > largestSide || height > largestSide)
    throw std::runtime_error("An image of " + std::to_string(width) + " by " + std::to_string(height) +
                             " pixels is too large");
}

}  // namespace

Image::Image(int32_t width, int32_t height, Color fill) : width(width), height(height) {
  CheckSize(width, height);
  pixels.resize(size_t{4} * width * height);
  if (fill == Color{0, 0, 0, 0}) return;
  const uint8_t bytes[4] = {ToByte(fill.r), ToByte(fill.g), ToByte(fill.b), ToByte(fill.a)};
  for (size_t i = 0; i < pixels.size(); i++) pixels[i] = bytes[i % 4];
}

Image Image::Decode(std::span<const uint8_t> file) {
  using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;
  SDL_RWops* stream = SDL_RWFromConstMem(file.data(), static_cast<int>(file.size()));
  if (!stream) throw std::runtime_error("An image file is empty");
  bool isPng = IMG_isPNG(stream);
  if (!isPng && !IMG_isJPG(stream)) {
    SDL_RWclose(stream);
    throw std::runtime_error("A file is neither PNG nor JPEG");
  }
  Surface read(IMG_LoadTyped_RW(stream, 1, isPng ? "PNG" : "JPG"), SDL_FreeSurface);
  if (!read) throw std::runtime_error(std::string("An image is broken: ") + SDL_GetError());
  CheckSize(read->w, read->h);
  Surface plain(SDL_ConvertSurfaceFormat(read.get(), SDL_PIXELFORMAT_RGBA32, 0), SDL_FreeSurface);
  if (!plain) throw std::runtime_error(std::string("An image cannot be converted: ") + SDL_GetError());
  Image image(plain->w, plain->h);
  size_t row = size_t{4} * image.width;
  for (int32_t y = 0; y < image.height; y++)
    std::memcpy(&image.pixels[y * row], static_cast<const uint8_t*>(plain->pixels) + y * plain->pitch, row);
  return image;
}

std::vector<uint8_t> Image::EncodePng() const {
  png_image picture{};
  picture.version = PNG_IMAGE_VERSION;
  picture.width = width;
  picture.height = height;
  picture.format = PNG_FORMAT_RGBA;
  png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(picture);
  std::vector<uint8_t> file(size);
  if (!png_image_write_to_memory(&picture, file.data(), &size, 0, pixels.data(), 0, nullptr))
    throw std::runtime_error(std::string("An image cannot be written: ") + picture.message);
  file.resize(size);
  return file;
}

Color Image::At(int32_t x, int32_t y) const {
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
