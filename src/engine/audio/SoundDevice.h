// What plays the samples: it adds up all voices, and takes back the whole for a moment where that would be
// too loud. Voices are known by numbers that are never used twice, so that telling one that has ended
// something does no harm.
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
  // A voice is heard once it has a loudness. 0 without a device, when too much sounds already, and when the
  // same sound has just begun: two of them at once are only louder.
  int64_t Begin(const AudioClip& clip, bool endless);
  void SetLoudness(int64_t voice, float left, float right);
  void End(int64_t voice);
  void Forget(const AudioClip& clip);  // ends the voices that play it
  void SetPaused(bool paused);         // what would begin meanwhile is never heard, unless it is endless

 private:
  struct Mixer;
  std::unique_ptr<Mixer> mixer;
};

SoundDevice& TheSoundDevice();
bool HasSoundDevice();

}  // namespace Engine
