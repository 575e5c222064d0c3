/*
 * Turns the bytes of a sound file into a clip. DecodeAudio unpacks short sounds into samples and
 * leaves long Ogg files packed, and MakeAudio sees from the empty decoded field that it has to
 * make music of the bytes. Whatever is unpacked ends as 16-bit stereo at soundRate, which is what
 * the device mixes without further conversion.
 */
#include <SDL.h>

#include <cstring>
#include <memory>
#include <stdexcept>

#include "engine/assets/AssetKinds.h"
#include "engine/audio/Audio.h"
#include "engine/audio/OggStream.h"
#include "engine/audio/SoundDevice.h"

namespace Engine {

namespace {

constexpr int channels = 2;
constexpr size_t longest = 15 * 60;  // seconds

// Brings sound of any kind to the kind that we play.
std::vector<int16_t> Convert(std::span<const uint8_t> sound, SDL_AudioFormat format, int fromChannels,
                             int fromRate) {
  size_t second = static_cast<size_t>(fromRate) * fromChannels * (SDL_AUDIO_BITSIZE(format) / 8);
  SDL_AudioCVT conversion;
  if (fromRate <= 0 || SDL_BuildAudioCVT(&conversion, format, static_cast<Uint8>(fromChannels), fromRate,
                                         AUDIO_S16SYS, channels, soundRate) < 0)
    throw std::runtime_error("this kind of sound is unknown");
  // The rate was checked above, before this division by it. Whole seconds are compared, so a sound
  // of exactly 900 is refused.
  if (sound.size() / second >= longest) throw std::runtime_error("the sound is too long");
  // SDL converts in place, so the buffer needs room for the largest stage of the work, len_mult
  // times the input.
  std::vector<uint8_t> buffer(sound.size() * std::max(1, conversion.len_mult));
  std::copy(sound.begin(), sound.end(), buffer.begin());
  conversion.buf = buffer.data();
  conversion.len = conversion.len_cvt = static_cast<int>(sound.size());
  if (conversion.needed && SDL_ConvertAudio(&conversion) != 0) throw std::runtime_error(SDL_GetError());
  // One second of 16-bit mono at 24,000 comes in as 48,000 bytes and leaves as 192,000, which are
  // 96,000 samples. Without a conversion len_cvt keeps the input size set above.
  std::vector<int16_t> samples(static_cast<size_t>(conversion.len_cvt) / sizeof(int16_t));
  std::memcpy(samples.data(), buffer.data(), samples.size() * sizeof(int16_t));
  return samples;
}

std::vector<int16_t> DecodeWav(std::span<const uint8_t> file) {
  SDL_AudioSpec kind{};
  Uint8* data = nullptr;
  Uint32 size = 0;
  SDL_RWops* source = SDL_RWFromConstMem(file.data(), static_cast<int>(file.size()));
  if (!SDL_LoadWAV_RW(source, 1, &kind, &data, &size))
    throw std::runtime_error(std::string("it is no whole WAV file: ") + SDL_GetError());
  // Frees SDL's buffer also when Convert throws.
  std::unique_ptr<Uint8, void (*)(Uint8*)> held(data, SDL_FreeWAV);
  return Convert({data, size}, kind.format, kind.channels, kind.freq);
}

std::vector<int16_t> DecodeOgg(std::span<const uint8_t> file) {
  OggStream stream(file);
  std::vector<int16_t> samples;
  int16_t part[8192];
  while (int count = stream.Read(part)) {
    if (count < 0) throw std::runtime_error("the Ogg Opus file is damaged");
    samples.insert(samples.end(), part, part + count);
    // Checked after each piece, so an overlong file stops soon after 86,400,000 samples instead of
    // filling the memory.
    if (samples.size() > longest * soundRate * channels) throw std::runtime_error("the sound is too long");
  }
  return samples;
}

bool IsOgg(std::span<const uint8_t> file) {
  return file.size() >= 4 && std::memcmp(file.data(), "OggS", 4) == 0;
}

// Minutes of music would take long to decode, and ten times the memory.
bool IsMusic(std::span<const uint8_t> file) {
  constexpr double longSound = 20;  // seconds
  if (!IsOgg(file)) return false;
  const double length = OggStream(file).Length();
  // An Ogg file of 900 seconds or more is no music here; it goes on to Decode, which throws once
  // it has unpacked more than that.
  return length > longSound && length < longest;
}

void DecodeAudio(AssetFile& file) {
  if (!IsMusic(file.bytes)) file.decoded = AudioClip::Decode(file.bytes);
}

std::vector<Asset*> MakeAudio(AssetFile& file) {
  if (!file.decoded.has_value()) return {&AudioClip::CreateMusic("", std::move(file.bytes))};
  return {&AudioClip::Create("", std::any_cast<std::vector<int16_t>&&>(std::move(file.decoded)))};
}

}  // namespace

extern const AssetKind audioKind{DecodeAudio, MakeAudio};

AudioClip& AudioClip::Create(std::string name, std::vector<int16_t> samples) {
  AudioClip* clip = new AudioClip;
  clip->name = std::move(name);
  clip->length = static_cast<float>(samples.size()) / (soundRate * channels);
  clip->samples = std::move(samples);
  return *clip;
}

AudioClip& AudioClip::CreateMusic(std::string name, Bytes file) {
  AudioClip* clip = new AudioClip;
  clip->name = std::move(name);
  // The length has to be read before the next line moves the bytes away.
  clip->length = static_cast<float>(OggStream(file).Length());
  clip->music = std::move(file);
  return *clip;
}

// The device's voices hold a bare pointer to the clip, and a music stream reads from its bytes, so
// they must go before the members do.
AudioClip::~AudioClip() {
  if (HasSoundDevice()) TheSoundDevice().Forget(*this);
}

std::vector<int16_t> AudioClip::Decode(std::span<const uint8_t> file) {
  return IsOgg(file) ? DecodeOgg(file) : DecodeWav(file);
}

}  // namespace Engine
