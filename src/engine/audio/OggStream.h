// An Ogg Opus file in memory, decoded piece by piece: whole, or while it plays.
#pragma once

#include <cstdint>
#include <memory>
#include <span>

struct OggOpusFile;

namespace Engine {

constexpr int soundRate = 48000;  // samples a second of all that we play, for each channel

class OggStream {
 public:
  explicit OggStream(
      std::span<const uint8_t> file);  // which stays; throws std::runtime_error for anything else
  ~OggStream();

  double Length() const;  // seconds
  // Fills a piece with samples of two channels, and says how many it got: none at the end, and a negative
  // number for a damaged file.
  int Read(std::span<int16_t> piece);
  void Rewind();

 private:
  OggOpusFile* file = nullptr;
};

}  // namespace Engine
