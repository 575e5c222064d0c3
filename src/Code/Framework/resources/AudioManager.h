// Plays sounds and music by path. Each plays on a source of its own; when it is over the source waits for the
// next one, and the clip goes back to the resources.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Code/Framework/core/Names.h"
#include "engine/base/Idle.h"
#include "engine/base/Math.h"
#include "engine/base/Ref.h"

namespace Engine {
class AudioClip;
class AudioSource;
}  // namespace Engine

namespace Frame {

enum class AudioPlayType : int32_t { Sound = 1, Music };

class AudioManager {
 public:
  void Init();  // reads the stored settings; until then both switches are off

  void PlaySound(const std::string& audioPath);
  void PlaySound(const std::string& audioPath, bool is3D, Engine::Vector3 pos);
  void PlayMusic(const std::string& audioPath, bool loop);
  // What loops fades away within these seconds, while the other piece comes. One that plays already goes on.
  void ChangeMusic(const std::string& audioPath, float seconds);
  void PlayByClip(Engine::AudioClip* clip);

  // Of all that plays, whatever the path; without a path they do nothing.
  void Stop(const std::string& audioPath, bool isDispose);
  bool IsPlaying(const std::string& audioPath) const;

  // These reach what plays at the moment. Later sounds play in any case; later music begins muted while it is
  // switched off.
  void SetSoundEnable(bool enable) { SetEnable(sound, enable); }
  void SetMusicEnable(bool enable) { SetEnable(music, enable); }
  void SetSoundVolume(float volume) { SetVolume(sound, volume); }
  void SetMusicVolume(float volume) { SetVolume(music, volume); }
  bool EnableSound() const { return sound.enabled; }
  bool EnableMusic() const { return music.enabled; }
  float SoundVolume() const { return sound.volume; }
  float MusicVolume() const { return music.volume; }

 private:
  struct Setting {
    AudioPlayType type;
    const char* enableKey;
    const char* volumeKey;
    bool enabled = false;
    float volume = 0;
  };
  struct AudioSourceHandle {
    Engine::Ref<Engine::AudioSource> Source;
    Engine::Ref<Engine::AudioClip> Clip;
    std::string AudioClipPath;
    AudioPlayType Type = AudioPlayType::Sound;
    bool IsLeaving = false;  // music that fades away
  };
  using Handle = std::shared_ptr<AudioSourceHandle>;

  Handle Begin(const std::string& path, AudioPlayType type);  // none when there is no such clip
  Handle GetIdleAudioSourceHandle();
  void ReturnAfter(const Handle& handle, float seconds);
  void OnAudioPlayDone(const Handle& handle);
  static void UnLoadAudioAsset(AudioSourceHandle& handle);
  void SetEnable(Setting& setting, bool enable);
  void SetVolume(Setting& setting, float volume);

  Setting sound{AudioPlayType::Sound, "SoundEnableKey", "SoundVolumeKey"};
  Setting music{AudioPlayType::Music, "MusicEnableKey", "MusicVolumeKey"};
  std::vector<Handle> active;
  Engine::Idle<Handle> idle;
};

}  // namespace Frame
