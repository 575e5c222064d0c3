// Sound. Without a sound device everything behaves the same and is silent.
#pragma once

#include "engine/assets/Asset.h"
#include "engine/scene/Component.h"

namespace Engine {

class AudioClip : public Asset {
 public:
  float length = 0;              // seconds
  std::vector<int16_t> samples;  // 44,100 a second, two channels

  static AudioClip& Create(std::string name, std::vector<int16_t> samples);
};

class AudioSource : public Component {
 public:
  Ref<AudioClip> clip;
  bool loops = false, muted = false;
  float spatialBlend = 0, dopplerLevel = 1, spread = 0, nearDistance = 1, farDistance = 500;
  bool logarithmicRolloff = true;

  float Volume() const { return volume; }
  void SetVolume(float value);  // kept between 0 and 1
  void Play();
  void PlayOnce(AudioClip& sound, float loudness = 1);  // beside the clip, which it leaves alone
  void Stop();
  bool IsPlaying() const;

  void Describe(Fields& fields) override;
  void OnDisable() override;

 private:
  float volume = 1;
  double startedAt = -1;
};

// One in the scene hears.
class AudioListener : public Component {};

}  // namespace Engine
