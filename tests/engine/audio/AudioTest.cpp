#include "engine/audio/Audio.h"

#include <gtest/gtest.h>

#include <chrono>
#include <cstdlib>
#include <thread>

#include "engine/base/Clock.h"
#include "engine/base/Files.h"
#include "engine/base/Global.h"
#include "engine/scene/Loop.h"
#include "engine/scene/World.h"
#include "tests/engine/device/TemporaryFolder.h"

using namespace Engine;

namespace {

class Sound : public testing::Test {
 protected:
  Sound() { Time().UseManual(); }
  ~Sound() override { ResetGlobals(); }
  void Step(double seconds) {
    Time().Advance(seconds);
    Loop().RunFrame();
  }
  // Both channels at one level.
  static AudioClip& Steady(double seconds, int16_t level) {
    return AudioClip::Create("steady", std::vector<int16_t>(static_cast<size_t>(seconds * 88200), level));
  }
  AudioSource& source = Object::Create("source").Add<AudioSource>();
};

Bytes Tone() { return *ReadFile(SUITE "/tone.ogg"); }

Bytes Wav() {
  Bytes file;
  auto add = [&](std::string_view text) { file.insert(file.end(), text.begin(), text.end()); };
  using namespace std::string_view_literals;
  // A second of 8,000 hertz, one channel, 8 bits.
  add("RIFF\x64\x1f\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x40\x1f\0\0\x40\x1f\0\0\1\0\x08\0data\x40\x1f\0\0"sv);
  file.resize(file.size() + 8000, 192);
  return file;
}

}  // namespace

TEST_F(Sound, FilesBecomeSamples) {
  std::vector<int16_t> tone = AudioClip::Decode(Tone());
  EXPECT_NEAR(static_cast<double>(tone.size()), 44100, 500);  // half a second of both channels
  EXPECT_NEAR(*std::max_element(tone.begin(), tone.end()), 16384, 1500);
  std::vector<int16_t> wav = AudioClip::Decode(Wav());
  EXPECT_NEAR(static_cast<double>(wav.size()), 88200, 500);
  EXPECT_NEAR(wav[44100], 16384, 200);
}

TEST_F(Sound, BrokenFilesAreRefused) {
  Bytes tone = Tone(), wav = Wav();
  for (size_t size : {0, 3, 20, 40}) {
    EXPECT_THROW(AudioClip::Decode(std::span(tone).first(size)), std::runtime_error) << size;
    EXPECT_THROW(AudioClip::Decode(std::span(wav).first(size)), std::runtime_error) << size;
  }
  for (size_t i = 0; i < tone.size(); i += 7) {
    Bytes broken = tone;
    broken[i] ^= 0x55;
    try {
      AudioClip::Decode(broken);
    } catch (const std::runtime_error&) {
      // Refused or played with a fault; never a crash.
    }
  }
}

TEST_F(Sound, PlaysByTheClockWithoutADevice) {
  source.clip = &Steady(1, 100);
  source.Play();
  Step(0.6);
  EXPECT_TRUE(source.IsPlaying());
  source.PlayOnce(Steady(2, 100));
  Step(0.6);
  EXPECT_TRUE(source.IsPlaying());
  source.Stop();
  EXPECT_FALSE(source.IsPlaying());

  source.loops = true;
  source.Play();
  Step(100);
  EXPECT_TRUE(source.IsPlaying());
  source.clip = nullptr;
  EXPECT_FALSE(source.IsPlaying());
  source.PlayOnce(Steady(2, 100));
  source.object.SetActive(false);
  source.object.SetActive(true);
  EXPECT_FALSE(source.IsPlaying());
}

// The driver of the window library that writes what it would play into a file.
TEST_F(Sound, IsHeardAtItsLoudnessAndPlace) {
  TemporaryFolder folder;
  std::string file = folder / "heard";
  setenv("SDL_AUDIODRIVER", "disk", 1);
  setenv("SDL_DISKAUDIOFILE", file.c_str(), 1);
  OpenSoundDevice();
  Object::Create("ear").Add<AudioListener>();
  Object& camera = Object::Create("camera");
  camera.Add<AudioListener>();
  DestroyNow(&camera);
  source.clip = &Steady(0.5, 8000);
  source.loops = true;
  source.SetVolume(0.5f);
  source.Play();
  AudioSource& right = Object::Create("right").Add<AudioSource>();
  right.object.SetPosition({20, 0, 0});
  right.spatialBlend = 1;
  right.farDistance = 41;
  right.logarithmicRolloff = false;
  right.PlayOnce(Steady(5, 8000));
  std::this_thread::sleep_for(std::chrono::milliseconds(300));
  // The sound is gone while it plays.
  DestroyAsset(source.clip);
  Step(0.1);
  std::this_thread::sleep_for(std::chrono::milliseconds(100));
  ResetGlobals();
  unsetenv("SDL_AUDIODRIVER");

  Bytes heard = *ReadFile(file);
  std::vector<int16_t> samples(heard.size() / 2);
  std::memcpy(samples.data(), heard.data(), samples.size() * 2);
  ASSERT_GT(samples.size(), 20'000u);
  auto loudest = [&](size_t channel) {
    int most = 0;
    for (size_t i = channel; i < samples.size(); i += 2) most = std::max<int>(most, samples[i]);
    return most;
  };
  EXPECT_NEAR(loudest(0), 4000, 100);
  EXPECT_NEAR(loudest(1), 4000 + 8000 * 0.525, 100);
  EXPECT_NEAR(samples[samples.size() - 2], 0, 100);
}
