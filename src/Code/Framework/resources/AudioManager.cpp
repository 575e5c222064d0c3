/*
 * Plays clips on audio sources that are used again and again. Begin loads a clip and puts a
 * handle, waiting or new, at the end of active; ReturnAfter sets the timer that leads to
 * OnAudioPlayDone, which gives the clip back and moves the handle to idle. Looping music starts
 * without a timer and gets one from ChangeMusic or from Stop with isDispose. The two settings are
 * stored at once when they change and passed on to active handles of their type.
 */
#include "Code/Framework/resources/AudioManager.h"

#include "Code/Framework/core/Entrance.h"
#include "Code/Framework/core/FrameContainers.h"
#include "Code/Framework/core/GamePrefs.h"
#include "Code/Framework/core/Tick.h"
#include "Code/Framework/log/Debug.h"
#include "Code/Framework/resources/ResourcesManager.h"
#include "engine/audio/Audio.h"
#include "engine/scene/Object.h"

namespace Frame {

using Engine::AudioClip;
using Engine::AudioSource;
using Res::ResourcesManager;
using Utils::GamePrefs;

void AudioManager::Init() {
  for (Setting* setting : {&sound, &music}) {
    setting->enabled = GamePrefs::GetBool(setting->enableKey, true);
    setting->volume = GamePrefs::GetFloat(setting->volumeKey, 1);
  }
}

void AudioManager::PlaySound(const std::string& audioPath) { PlaySound(audioPath, false, {0, 0, 0}); }

void AudioManager::PlaySound(const std::string& audioPath, bool is3D, Engine::Vector3 pos) {
  Handle handle = Begin(audioPath, AudioPlayType::Sound);
  if (!handle) return;
  AudioSource& source = *handle->Source;
  source.spatialBlend = is3D ? 1 : 0;
  if (is3D) source.object.SetPosition(pos);
  // A waiting source keeps the mute of its last use, which may have been music that was switched
  // off.
  source.muted = false;
  source.PlayOnce(*handle->Clip);
  ReturnAfter(handle, handle->Clip->length);
}

void AudioManager::PlayMusic(const std::string& audioPath, bool loop) {
  Handle handle = Begin(audioPath, AudioPlayType::Music);
  if (!handle) return;
  AudioSource& source = *handle->Source;
  source.clip = handle->Clip;
  source.loops = loop;
  // Muted music still runs, so SetEnable can make it heard later without starting it again.
  source.muted = !music.enabled;
  source.Play();
  if (!loop) ReturnAfter(handle, handle->Clip->length);
}

// With A looping, a change to B over 2 seconds marks A as leaving, fades it to 0 and returns it
// after 3 seconds, while B starts at 0 and rises to 1. If A is asked for again during its fade,
// the leaving handle is passed over and A starts on another source.
void AudioManager::ChangeMusic(const std::string& audioPath, float seconds) {
  bool isSilent = true;
  for (const Handle& playing : active) {
    AudioSource& source = *playing->Source;
    if (playing->Type != AudioPlayType::Music || !source.loops || !source.IsPlaying()) continue;
    isSilent = false;
    if (playing->IsLeaving) continue;
    if (playing->AudioClipPath == audioPath) return;
    playing->IsLeaving = true;
    source.Fade(0, seconds);
    ReturnAfter(playing, seconds + 1);
  }
  PlayMusic(audioPath, true);
  // PlayMusic may have failed, and then the last handle is not the new piece. When nothing looped
  // before, the music starts without a fade; that test comes first, as active may be empty then.
  if (isSilent || active.back()->AudioClipPath != audioPath) return;
  AudioSource& source = *active.back()->Source;
  source.SetVolume(0);
  source.Fade(1, seconds);
}

// The clip stays the caller's: the handle's Clip is left null, so UnLoadAudioAsset does not give
// it back.
void AudioManager::PlayByClip(AudioClip* clip) {
  if (!clip) return;
  Handle handle = GetIdleAudioSourceHandle();
  handle->Source->muted = false;  // it may have played music that was switched off
  handle->Source->PlayOnce(*clip);
  ReturnAfter(handle, clip->length);
}

// The clip is loaded before a source is taken, so a failed load leaves active as it was.
AudioManager::Handle AudioManager::Begin(const std::string& path, AudioPlayType type) {
  if (path.empty()) return nullptr;
  AudioClip* clip = ResourcesManager::LoadResource<AudioClip>(path);
  if (!clip) {
    Debug::LogError(" load audio clip fail " + path);
    return nullptr;
  }
  Handle handle = GetIdleAudioSourceHandle();
  handle->AudioClipPath = path;
  handle->Clip = clip;
  handle->Type = type;
  return handle;
}

AudioManager::Handle AudioManager::GetIdleAudioSourceHandle() {
  if (Handle waiting = idle.Take()) return active.emplace_back(std::move(waiting));
  Engine::Object& object = Engine::Object::Create("AudioSource", Entrance::container->audioContainer);
  AudioSource& source = object.Add<AudioSource>();
  source.dopplerLevel = 0;
  source.spread = 180;
  source.nearDistance = 0;
  source.farDistance = 50;
  source.logarithmicRolloff = false;
  auto handle = std::make_shared<AudioSourceHandle>();
  handle->Source = &source;
  return active.emplace_back(std::move(handle));
}

void AudioManager::ReturnAfter(const Handle& handle, float seconds) {
  std::weak_ptr<AudioSourceHandle> playing = handle;  // ends with this manager
  Tools::Tick::AddDelayCallback(
      [=, this] {
        if (Handle over = playing.lock()) OnAudioPlayDone(over);
      },
      seconds);
}

void AudioManager::OnAudioPlayDone(const Handle& handle) {
  // The caller holds a handle of its own, so erasing this one does not destroy it.
  std::erase(active, handle);
  UnLoadAudioAsset(*handle);
  // The fade has left the volume at 0, and the next user of the source would not be heard.
  if (std::exchange(handle->IsLeaving, false)) handle->Source->SetVolume(1);
  idle.Put(handle);
}

void AudioManager::UnLoadAudioAsset(AudioSourceHandle& handle) {
  // Null for a clip from PlayByClip, and when Stop has already unloaded it before the timer ran
  // out.
  if (!handle.Clip) return;
  handle.Source->clip = nullptr;
  handle.Source->loops = false;
  ResourcesManager::Unload(handle.AudioClipPath, handle.Clip, false);
  handle.AudioClipPath.clear();
  handle.Clip = nullptr;
}

void AudioManager::Stop(const std::string& audioPath, bool isDispose) {
  if (audioPath.empty()) return;
  for (const Handle& handle : active) {
    handle->Source->Stop();
    if (!isDispose) continue;
    // Asked before UnLoadAudioAsset, which clears loops; a second Stop therefore sets no second
    // timer. Calling OnAudioPlayDone directly would erase from active while this loop walks
    // through it.
    if (handle->Source->loops && !handle->IsLeaving) ReturnAfter(handle, 0);  // nothing else ends it
    UnLoadAudioAsset(*handle);
  }
}

bool AudioManager::IsPlaying(const std::string& audioPath) const {
  return !audioPath.empty() && !active.empty() && active.front()->Source->IsPlaying();
}

void AudioManager::SetEnable(Setting& setting, bool enable) {
  if (enable == setting.enabled) return;
  setting.enabled = enable;
  GamePrefs::SetBool(setting.enableKey, enable);
  for (const Handle& handle : active)
    if (handle->Type == setting.type) handle->Source->muted = !enable;
}

void AudioManager::SetVolume(Setting& setting, float volume) {
  constexpr float tooLittleToHear = 0.05f;
  // Compared with the last volume taken, so small steps add up: from 0.50, a call with 0.54 is
  // dropped and one with 0.58 is taken.
  if (std::abs(volume - setting.volume) <= tooLittleToHear) return;
  setting.volume = Engine::Clamp01(volume);
  GamePrefs::SetFloat(setting.volumeKey, volume);
  for (const Handle& handle : active)
    if (handle->Type == setting.type) handle->Source->SetVolume(volume);
}

}  // namespace Frame
