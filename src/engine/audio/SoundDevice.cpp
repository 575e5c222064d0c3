#include "engine/audio/SoundDevice.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <array>
#include <stdexcept>
#include <string>
#include <unordered_map>

#include "engine/audio/Audio.h"
#include "engine/base/DriverMemory.h"
#include "engine/base/Global.h"

namespace Engine {

namespace {
constinit Global<SoundDevice> theSoundDevice;
constexpr int channelCount = 48;
}  // namespace

SoundDevice& TheSoundDevice() { return *theSoundDevice; }
bool HasSoundDevice() { return theSoundDevice.Exists(); }

struct SoundDevice::Mixer {
  std::unordered_map<const AudioClip*, Mix_Chunk*> chunks;  // they point to the clips' samples
  std::array<int64_t, channelCount> voices{};               // by channel
  int64_t lastVoice = 0;

  Mixer() {
    DRIVER_KEEPS_MEMORY;
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) Fail();
    // The system complains at length when a device is opened that isn't there.
    if (SDL_GetNumAudioDevices(0) == 0) Fail("No device was found");
    if (Mix_OpenAudioDevice(44100, AUDIO_S16SYS, 2, 1024, nullptr, 0) != 0) Fail();
    Mix_AllocateChannels(channelCount);
  }
  ~Mixer() {
    Mix_HaltChannel(-1);
    for (auto [clip, chunk] : chunks) Mix_FreeChunk(chunk);
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }
  [[noreturn]] static void Fail(const std::string& reason = SDL_GetError()) {
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    throw std::runtime_error("There is no sound: " + reason);
  }

  Mix_Chunk* ChunkOf(const AudioClip& clip) {
    Mix_Chunk*& chunk = chunks[&clip];
    if (!chunk) {
      auto* bytes = reinterpret_cast<Uint8*>(const_cast<int16_t*>(clip.samples.data()));
      chunk = Mix_QuickLoad_RAW(bytes, static_cast<Uint32>(clip.samples.size() * sizeof(int16_t)));
    }
    return chunk;
  }
  int ChannelOf(int64_t voice) const {
    for (int i = 0; i < channelCount; i++)
      if (voice != 0 && voices[i] == voice) return i;
    return -1;
  }
};

SoundDevice::SoundDevice() = default;
SoundDevice::~SoundDevice() = default;

void SoundDevice::Open() {
  if (!mixer) mixer = std::make_unique<Mixer>();
}

int64_t SoundDevice::Begin(const AudioClip& clip, bool endless) {
  if (!mixer || clip.samples.empty()) return 0;
  for (int channel = 0; channel < channelCount; channel++) {
    if (Mix_Playing(channel)) continue;
    Mix_Volume(channel, 0);  // until its loudness is known
    if (Mix_PlayChannel(channel, mixer->ChunkOf(clip), endless ? -1 : 0) < 0) return 0;
    return mixer->voices[channel] = ++mixer->lastVoice;
  }
  return 0;
}

void SoundDevice::SetLoudness(int64_t voice, float left, float right) {
  int channel = mixer ? mixer->ChannelOf(voice) : -1;
  if (channel < 0) return;
  Mix_SetPanning(channel, static_cast<Uint8>(left * 255), static_cast<Uint8>(right * 255));
  Mix_Volume(channel, MIX_MAX_VOLUME);
}

void SoundDevice::End(int64_t voice) {
  int channel = mixer ? mixer->ChannelOf(voice) : -1;
  if (channel >= 0) Mix_HaltChannel(channel);
}

void SoundDevice::Forget(const AudioClip& clip) {
  if (!mixer) return;
  auto found = mixer->chunks.find(&clip);
  if (found == mixer->chunks.end()) return;
  Mix_FreeChunk(found->second);
  mixer->chunks.erase(found);
}

}  // namespace Engine
