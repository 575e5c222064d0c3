// What plays the samples. Its voices are known by numbers that are never used twice, so that telling one that
// has ended something does no harm.
#pragma once

#include <cstdint>
#include <memory>

namespace Engine {

class AudioClip;

class SoundDevice {
 public:
  SoundDevice();
  ~SoundDevice();

  void Open();
  int64_t Begin(const AudioClip& clip, bool endless);  // 0 without a device, or when too much sounds already
  void SetLoudness(int64_t voice, float left, float right);
  void End(int64_t voice);
  void Forget(const AudioClip& clip);  // ends the voices that play it

 private:
  struct Mixer;
  std::unique_ptr<Mixer> mixer;
};

SoundDevice& TheSoundDevice();
bool HasSoundDevice();

}  // namespace Engine
