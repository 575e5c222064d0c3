// Sound. Without a sound device everything behaves the same and is silent: what a source plays lasts as long
// as its sound does, by the game's unscaled clock.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/base/Files.h"
#include "engine/base/Math.h"
#include "engine/scene/Component.h"

namespace Engine {

class AudioClip : public Asset {
 public:
  float length = 0;              // seconds
  std::vector<int16_t> samples;  // 48,000 a second, two channels; they stay as they are while it sounds
  Bytes music;                   // in their place: an Ogg Opus file that is decoded while it plays

  static AudioClip& Create(std::string name, std::vector<int16_t> samples);
  static AudioClip& CreateMusic(std::string name, Bytes file);
  // The samples of a WAV or Ogg Opus file. Throws std::runtime_error for anything else.
  static std::vector<int16_t> Decode(std::span<const uint8_t> file);

 protected:
  ~AudioClip() override;
};

class AudioSource : public Component {
 public:
  Ref<AudioClip> clip;  // another one, or none, ends the one that plays
  bool loops = false, muted = false;
  // 0: heard alike everywhere; 1: from its place in the scene, fading from nearDistance to farDistance.
  float spatialBlend = 0, dopplerLevel = 1, spread = 0, nearDistance = 1, farDistance = 500;
  bool logarithmicRolloff = true;

  float Volume() const { return volume; }
  void SetVolume(float value);                          // kept between 0 and 1
  void Fade(float value, float seconds);                // goes there bit by bit; at 0 it stops
  void Play();                                          // from the beginning
  void PlayOnce(AudioClip& sound, float loudness = 1);  // beside the clip, which it leaves alone
  void Stop();                                          // all that it plays
  bool IsPlaying() const;

  void Describe(Fields& fields) override;
  void LateUpdate() override;
  void OnDisable() override { Stop(); }

 private:
  struct Voice {
    int64_t id = 0;  // of the device's voice; 0 when silent
    bool isClip = false;
    Ref<AudioClip> sound;
    float loudness = 1;
    double end = 0;
    Vector2 told{-1};  // the loudness that the device knows
  };
  void Begin(AudioClip& sound, bool isClip, bool endless, float loudness);
  void Hear(Voice& voice) const;
  bool IsOver(const Voice& voice) const;

  float volume = 1, fadeEnd = 1, fadeSpeed = 0;  // in a second
  std::vector<Voice> voices;
};

// The ear of the scene: of those that are enabled, the one that came last. Nothing sounds while the program
// is hidden.
class AudioListener : public Component {
 public:
  void OnPause(bool paused) override;
  void OnEnable() override;
  void OnDisable() override;
};

// The program opens the sound device when a person is there to hear it; tests never do. Throws
// std::runtime_error when there is none.
void OpenSoundDevice();

}  // namespace Engine
