/*
 * Wraps opusfile's decoder over bytes that the caller keeps alive, counting lengths in frames but
 * handing out samples.
 */
#include "engine/audio/OggStream.h"

#include <opusfile.h>

#include <algorithm>
#include <stdexcept>

namespace Engine {

OggStream::OggStream(std::span<const uint8_t> bytes)
    : file(op_open_memory(bytes.data(), bytes.size(), nullptr)) {
  if (!file) throw std::runtime_error("it is no Ogg Opus file");
}

OggStream::~OggStream() { op_free(file); }

double OggStream::Length() const {
  return static_cast<double>(std::max<ogg_int64_t>(0, op_pcm_total(file, -1))) / soundRate;
}

int OggStream::Read(std::span<int16_t> piece) {
  int frames = OP_HOLE;  // a damaged page is a short silence at worst
  while (frames == OP_HOLE) frames = op_read_stereo(file, piece.data(), static_cast<int>(piece.size()));
  // 960 frames make 1,920 samples; the end stays 0 and an error stays negative.
  return frames * 2;
}

void OggStream::Rewind() { op_pcm_seek(file, 0); }

}  // namespace Engine
