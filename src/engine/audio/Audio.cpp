/*
 * Plays clips for sources and works out how loud each ear gets them. A source keeps a voice for
 * each sound it began, which pairs the device's number with an end by the unscaled clock, so
 * IsPlaying follows that clock and never asks the device. LateUpdate moves a fade on, drops the
 * voices that are over, then tells the device how loud the others are, from their distance and
 * direction to the last enabled listener.
 */
#include "engine/audio/Audio.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "engine/audio/SoundDevice.h"
#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"

namespace Engine {

namespace {

constinit Global<std::vector<Ref<AudioListener>>> ears;  // the last one hears

}  // namespace

void OpenSoundDevice() { TheSoundDevice().Open(); }

void AudioListener::OnEnable() { ears->push_back(this); }
void AudioListener::OnDisable() { std::erase(*ears, this); }
void AudioListener::OnPause(bool paused) { TheSoundDevice().SetPaused(paused); }

// Moving fadeEnd along with the volume cancels a running fade. A volume of 0 set here keeps the
// voices going unheard, since only a fade that arrives at 0 stops them.
void AudioSource::SetVolume(float value) {
  volume = fadeEnd = Clamp01(value);
  for (Voice& voice : voices) Hear(voice);
}

void AudioSource::Fade(float value, float seconds) {
  fadeEnd = Clamp01(value);
  fadeSpeed = std::abs(fadeEnd - volume) / std::max(seconds, 0.001f);
}

// Ends only the voices of the clip, so sounds from PlayOnce go on beside the new beginning.
void AudioSource::Play() {
  std::erase_if(voices, [](const Voice& voice) {
    if (voice.isClip) TheSoundDevice().End(voice.id);
    return voice.isClip;
  });
  if (clip) Begin(*clip, true, loops, 1);
}

void AudioSource::PlayOnce(AudioClip& sound, float loudness) {
  Begin(sound, false, false, Clamp01(loudness));
}

void AudioSource::Begin(AudioClip& sound, bool isClip, bool endless, float loudness) {
  if (!IsLive()) return;
  double length = endless ? std::numeric_limits<double>::infinity() : sound.length;
  // The voice is kept even when the device gives 0, so it still lasts its length by the clock.
  voices.push_back(
      {TheSoundDevice().Begin(sound, endless), isClip, &sound, loudness, Time().unscaledNow + length});
  Hear(voices.back());
}

void AudioSource::Stop() {
  for (const Voice& voice : voices) TheSoundDevice().End(voice.id);
  voices.clear();
}

bool AudioSource::IsOver(const Voice& voice) const {
  return !voice.sound || Time().unscaledNow >= voice.end || (voice.isClip && voice.sound != clip);
}

bool AudioSource::IsPlaying() const {
  return std::any_of(voices.begin(), voices.end(), [this](const Voice& voice) { return !IsOver(voice); });
}

void AudioSource::LateUpdate() {
  if (volume != fadeEnd) {
    float step = fadeSpeed * Time().unscaledDelta;
    volume = volume < fadeEnd ? std::min(fadeEnd, volume + step) : std::max(fadeEnd, volume - step);
    if (volume == 0) return Stop();
  }
  std::erase_if(voices, [this](const Voice& voice) {
    bool isOver = IsOver(voice);
    // One that ended by itself may have a last few samples to go.
    if (isOver && Time().unscaledNow < voice.end) TheSoundDevice().End(voice.id);
    return isOver;
  });
  for (Voice& voice : voices) Hear(voice);
}

void AudioSource::Hear(Voice& voice) const {
  if (voice.id == 0) return;
  float left = 1, right = 1;
  if (!ears->empty() && spatialBlend > 0) {
    const AudioListener* listener = ears->back();
    Vector3 way = listener->object.PointToLocal(object.Position());
    float distance = glm::distance(listener->object.Position(), object.Position());
    float range = std::max(farDistance - nearDistance, 0.001f);
    float share = 1 - Clamp01((distance - nearDistance) / range);
    // With nearDistance 1, a source 4 away gets a share of 0.25; farDistance plays no part in this
    // branch.
    if (logarithmicRolloff) share = distance > nearDistance ? std::max(nearDistance, 0.01f) / distance : 1;
    // Straight to the right with no spread, side is 1: the left gets nothing and the right the
    // full share. A spread of 180 takes the difference away.
    float side = Normalized(way).x * std::max(0.0f, 1 - spread / 180);
    left = Mix(1, share * std::min(1.0f, 1 - side), spatialBlend);
    right = Mix(1, share * std::min(1.0f, 1 + side), spatialBlend);
  }
  float loudness = muted ? 0 : volume * voice.loudness;
  const Vector2 now(Clamp01(left * loudness), Clamp01(right * loudness));
  // A new voice has told at -1, which no clamped loudness equals, so the device hears of it at
  // least once, even when it is 0.
  if (std::exchange(voice.told, now) != now) TheSoundDevice().SetLoudness(voice.id, now.x, now.y);
}

void AudioSource::Describe(Fields& fields) {
  fields("clip", clip);
  fields("loops", loops);
  fields("muted", muted);
  fields("volume", volume);
  fields("spatialBlend", spatialBlend);
  fields("dopplerLevel", dopplerLevel);
  fields("spread", spread);
  fields("nearDistance", nearDistance);
  fields("farDistance", farDistance);
  fields("logarithmicRolloff", logarithmicRolloff);
}

}  // namespace Engine
