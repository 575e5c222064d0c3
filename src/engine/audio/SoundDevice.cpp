/*
 * Mixes voices into 16-bit stereo on the system's sound thread, while the game's calls change the
 * voices under a lock. Begin adds a voice, which stays unheard until SetLoudness; End only asks it
 * to fade out, and the mixing then marks it as over. The sum of the voices passes through the fade
 * for a pause and then the limiter, in parts of 128 frames that Fill hands out. Until Open has
 * succeeded there is no mixer, and the other calls do nothing or give 0.
 */
#include "engine/audio/SoundDevice.h"

#include <SDL.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "engine/audio/Audio.h"
#include "engine/audio/OggStream.h"
#include "engine/base/DriverMemory.h"
#include "engine/base/Global.h"

namespace Engine {

namespace {

constinit Global<SoundDevice> theSoundDevice;

constexpr size_t mostVoices = 32;
constexpr size_t partLength = 128;  // frames that are mixed at once
constexpr size_t moment =
    size_t{soundRate} * 40 / 1000;  // frames within which one doesn't hear two beginnings

struct Frame {
  float left = 0, right = 0;
  bool operator==(const Frame&) const = default;
};
using Part = std::array<Frame, partLength>;

// One sound in progress. Its samples come straight from the clip, found by played, or from a
// stream by way of decoded, where next and end bound what is still unread.
struct Voice {
  int64_t id = 0;
  const AudioClip* clip = nullptr;
  bool isEndless = false, isHeard = false, isEnding = false, isOver = false;
  size_t played = 0;  // frames
  Frame loudness, wanted;
  // Of music only
  std::unique_ptr<OggStream> stream;
  std::vector<int16_t> decoded;
  size_t next = 0, end = 0;  // samples of these

  // The next two samples; none at its end.
  const int16_t* Next() {
    if (stream) return NextOfStream();
    const size_t count = clip->samples.size() / 2;
    if (played >= count && (!isEndless || count == 0)) return nullptr;
    // The remainder makes an endless clip start over; the line above keeps an empty one from
    // dividing by zero.
    return &clip->samples[2 * (played++ % count)];
  }

  const int16_t* NextOfStream() {
    // A file without any sound must not be asked forever.
    for (int attempt = 0; next == end; attempt++) {
      next = 0;
      // An error counts as the end here, so a damaged file finishes, or starts over if endless.
      // After three empty reads in a row even an endless one gives up.
      end = static_cast<size_t>(std::max(0, stream->Read(decoded)));
      if (end > 0) break;
      if (!isEndless || attempt > 1) return nullptr;
      stream->Rewind();
    }
    played++;
    next += 2;
    return &decoded[next - 2];
  }

  // What was told to change does so over this part: a jump would be heard.
  void AddTo(Part& part) {
    const Frame silence;
    if (stream && !isEnding && loudness == silence && wanted == silence)
      return;  // music waits until it is on again
    const Frame step{(wanted.left - loudness.left) / partLength,
                     (wanted.right - loudness.right) / partLength};
    for (Frame& frame : part) {
      const int16_t* samples = Next();
      if (!samples) {
        isOver = true;
        return;
      }
      loudness.left += step.left;
      loudness.right += step.right;
      frame.left += loudness.left * static_cast<float>(samples[0]);
      frame.right += loudness.right * static_cast<float>(samples[1]);
    }
    // Sets the exact value, as 128 small steps may miss it by a rounding error, and the test for
    // silence above needs a true 0.
    loudness = wanted;
    // An ending voice has just faded to the 0 that End wanted, so nothing is cut off.
    isOver = isEnding;
  }
};

// Keeps each part until it knows the next one, so that it is already quiet enough when the loud moment comes.
class Limiter {
 public:
  // Gives back the part before the one it gets, 128 frames late. If a part peaks at 62,000, its
  // share is 0.5: the part before it slides down to 0.5, it is played at 0.5 itself, and then the
  // share climbs by 0.008 a part, about 63 parts to reach 1. The share never exceeds what the part
  // being played allows, so results stay within about 31,000 and fit 16 bits.
  void Step(Part& part) {
    constexpr float most = 31000, recovery = 0.008f;
    float peak = most;
    for (const Frame& frame : part) peak = std::max({peak, std::abs(frame.left), std::abs(frame.right)});
    std::swap(part, waiting);
    const float nextShare = most / peak, end = std::min({waitingShare, nextShare, share + recovery});
    const float step = (end - share) / partLength;
    for (Frame& frame : part) {
      share += step;
      frame.left *= share;
      frame.right *= share;
    }
    share = end;
    waitingShare = nextShare;
  }

 private:
  Part waiting{};
  float share = 1, waitingShare = 1;
};

}  // namespace

SoundDevice& TheSoundDevice() { return *theSoundDevice; }
bool HasSoundDevice() { return theSoundDevice.Exists(); }

// The system asks for sound on a thread of its own; who holds a Lock keeps it waiting.
struct SoundDevice::Mixer {
  struct Lock {
    explicit Lock(const Mixer& mixer) : device(mixer.device) { SDL_LockAudioDevice(device); }
    ~Lock() { SDL_UnlockAudioDevice(device); }
    const SDL_AudioDeviceID device;
  };

  SDL_AudioDeviceID device = 0;
  std::vector<std::unique_ptr<Voice>> voices;
  int64_t lastVoice = 0;
  bool isPaused = false;
  float share = 1;  // of everything; none while it is paused
  Limiter limiter;
  Part part{};
  size_t told = partLength;  // frames of the part

  Mixer() {
    DRIVER_KEEPS_MEMORY;
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) Fail();
    // The system complains at length when a device is opened that isn't there.
    if (SDL_GetNumAudioDevices(0) == 0) Fail("No device was found");
    SDL_AudioSpec wanted{}, given;
    wanted.freq = soundRate;
    wanted.format = AUDIO_S16SYS;
    wanted.channels = 2;
    wanted.samples = 1024;
    wanted.userdata = this;
    wanted.callback = [](void* mixer, Uint8* bytes, int size) {
      static_cast<Mixer*>(mixer)->Fill(reinterpret_cast<int16_t*>(bytes), static_cast<size_t>(size) / 4);
    };
    // The last 0 allows no deviation from the wanted format, so the callback can count on 4 bytes
    // a frame.
    device = SDL_OpenAudioDevice(nullptr, 0, &wanted, &given, 0);
    if (device == 0) Fail();
    SDL_PauseAudioDevice(device, 0);
  }
  ~Mixer() {
    // The device closes before the members are destroyed, so no callback can still be using the
    // voices.
    SDL_CloseAudioDevice(device);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }
  // For a constructor that throws the destructor doesn't run, so the subsystem is closed here. The
  // reason is copied before that.
  [[noreturn]] static void Fail(const std::string& reason = SDL_GetError()) {
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    throw std::runtime_error("There is no sound: " + reason);
  }

  void Fill(int16_t* samples, size_t count) {
    for (size_t i = 0; i < count; i++) {
      // A request needn't be a multiple of 128 frames: told remembers how far the part was used.
      // It starts at the end, so the first request mixes.
      if (told == partLength) Mix();
      const Frame& frame = part[told++];
      samples[2 * i] = static_cast<int16_t>(std::lround(frame.left));
      samples[2 * i + 1] = static_cast<int16_t>(std::lround(frame.right));
    }
  }

  void Mix() {
    part = {};
    told = 0;
    // Once the pause has faded to 0, voices aren't advanced and later go on from where they were.
    if (!isPaused || share > 0)
      for (const auto& voice : voices)
        if (voice->isHeard && !voice->isOver) voice->AddTo(part);
    FadeForPause();
    limiter.Step(part);
  }
  // Within ten milliseconds: a jump would be heard.
  void FadeForPause() {
    // A full fade takes 512 frames, or four parts.
    constexpr float step = 0.25f / partLength;
    if (share == 1 && !isPaused) return;
    for (Frame& frame : part) {
      share = Clamp01(share + (isPaused ? -step : step));
      frame.left *= share;
      frame.right *= share;
    }
  }

  Voice* Find(int64_t id) const {
    auto found = std::ranges::find(voices, id, [](const auto& voice) { return voice->id; });
    return id == 0 || found == voices.end() ? nullptr : found->get();
  }
};

SoundDevice::SoundDevice() = default;
SoundDevice::~SoundDevice() = default;

void SoundDevice::Open() {
  if (!mixer) mixer = std::make_unique<Mixer>();
}

int64_t SoundDevice::Begin(const AudioClip& clip, bool endless) {
  if (!mixer || (clip.samples.empty() && clip.music.empty())) return 0;
  auto voice = std::make_unique<Voice>();
  voice->clip = &clip;
  voice->isEndless = endless;
  if (clip.samples.empty()) {
    constexpr size_t longestPacket = 2 * soundRate * 120 / 1000;  // samples
    // The stream is opened before the lock is taken, so the sound thread needn't wait for it.
    voice->stream = std::make_unique<OggStream>(clip.music);
    voice->decoded.resize(longestPacket);
  }

  Mixer::Lock lock(*mixer);
  // The sound thread only marks voices as over; they are removed and freed here, on the caller's
  // side.
  std::erase_if(mixer->voices, [](const auto& old) { return old->isOver; });
  // Within 1,920 frames of its beginning a clip isn't begun again. A voice that is still unheard
  // has played 0 frames and counts too.
  auto hasJustBegun = [&](const auto& other) { return other->clip == &clip && other->played < moment; };
  if (mixer->voices.size() >= mostVoices || (mixer->isPaused && !endless) ||
      std::ranges::any_of(mixer->voices, hasJustBegun))
    return 0;
  voice->id = ++mixer->lastVoice;
  mixer->voices.push_back(std::move(voice));
  return mixer->lastVoice;
}

void SoundDevice::SetLoudness(int64_t id, float left, float right) {
  if (!mixer) return;
  Mixer::Lock lock(*mixer);
  Voice* voice = mixer->Find(id);
  if (!voice) return;
  voice->wanted = {left, right};
  // The first loudness applies at once, so a sound's beginning isn't softened; later ones are
  // reached over one part.
  if (!std::exchange(voice->isHeard, true)) voice->loudness = voice->wanted;
}

void SoundDevice::End(int64_t id) {
  if (!mixer) return;
  Mixer::Lock lock(*mixer);
  Voice* voice = mixer->Find(id);
  if (!voice) return;
  voice->wanted = {};
  voice->isEnding = true;
}

// Removes the voices without a fade, because the clip may be gone when this returns; the lock
// makes sure that no mixing is reading it.
void SoundDevice::Forget(const AudioClip& clip) {
  if (!mixer) return;
  Mixer::Lock lock(*mixer);
  std::erase_if(mixer->voices, [&](const auto& voice) { return voice->clip == &clip; });
}

void SoundDevice::SetPaused(bool paused) {
  if (!mixer) return;
  Mixer::Lock lock(*mixer);
  mixer->isPaused = paused;
}

}  // namespace Engine
