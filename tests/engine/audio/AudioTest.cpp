/*
 * Tests decoding, playing by the clock and the sound that really comes out. Without a device,
 * Step() moves the time and the source is asked whether it still plays. With Heard, the output
 * goes to a file in real time: a test starts sounds, waits until enough has been written, then
 * takes the samples, which shuts everything down. Samples are 16 bits at 48,000 a second, left and
 * right in turn.
 */
#include "engine/audio/Audio.h"

#include <gtest/gtest.h>

#include <array>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <numbers>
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
    // 48,000 samples a second for each of two channels make 96,000 values; half a second is 48,000
    // of them.
    return AudioClip::Create("steady", std::vector<int16_t>(static_cast<size_t>(seconds * 96000), level));
  }
  AudioSource& source = Object::Create("source").Add<AudioSource>();
};

Bytes Tone() { return *ReadFile(SUITE "/tone.ogg"); }

// The header holds zero bytes, so it has to be a string_view literal; a plain C string would end
// at the first of them. Its sizes are little-endian: 40 1f is 8,000 bytes of samples, and 64 1f is
// 8,036, those and the 36 bytes of header that follow the field.
Bytes Wav() {
  Bytes file;
  auto add = [&](std::string_view text) { file.insert(file.end(), text.begin(), text.end()); };
  using namespace std::string_view_literals;
  // A second of 8,000 hertz, one channel, 8 bits.
  add("RIFF\x64\x1f\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x40\x1f\0\0\x40\x1f\0\0\1\0\x08\0data\x40\x1f\0\0"sv);
  // Samples of 8 bits have their silence at 128, so 192 becomes (192 - 128) * 256 = 16384.
  file.resize(file.size() + 8000, 192);
  return file;
}

}  // namespace

TEST_F(Sound, FilesBecomeSamples) {
  std::vector<int16_t> tone = AudioClip::Decode(Tone());
  EXPECT_NEAR(static_cast<double>(tone.size()), 48000, 500);  // half a second of both channels
  EXPECT_NEAR(*std::max_element(tone.begin(), tone.end()), 16384, 1500);
  std::vector<int16_t> wav = AudioClip::Decode(Wav());
  // 8,000 samples of one channel become 48,000 for each of two.
  EXPECT_NEAR(static_cast<double>(wav.size()), 96000, 500);
  EXPECT_NEAR(wav[48000], 16384, 200);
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
    // Either outcome will do, but an exception of another type still fails the test.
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
  // At 1.2 seconds the clip of one second is over, and the sound started at 0.6 keeps the source
  // playing until 2.6.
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
  // Switching the object off ends its sounds, and switching it on again doesn't bring them back.
  source.object.SetActive(false);
  source.object.SetActive(true);
  EXPECT_FALSE(source.IsPlaying());
}

// The driver of the window library that writes what it would play into a file.
class Heard {
 public:
  Heard() {
    // The library reads both variables when the device is opened, so they come first.
    setenv("SDL_AUDIODRIVER", "disk", 1);
    setenv("SDL_DISKAUDIOFILE", file.c_str(), 1);
    OpenSoundDevice();
  }
  // Until so much more was to be heard; on a busy machine that takes a while.
  void Wait(double seconds) const {
    // A moment of sound is 4 bytes, two channels of 2 bytes each: 0.3 seconds are 14,400 * 4 =
    // 57,600. The wait gives up after 3,000 rounds of 10 milliseconds, about 30 seconds.
    const uintmax_t end = std::filesystem::file_size(file) + static_cast<uintmax_t>(seconds * 48000) * 4;
    for (int i = 0; i < 3000 && std::filesystem::file_size(file) < end; i++)
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
  // Of the left and the right channel, until now. Ends everything.
  std::array<std::vector<int>, 2> Samples() {
    // Before the file is read, so that nothing is still writing to it. Objects and clips of the
    // test are not to be touched afterwards.
    ResetGlobals();
    unsetenv("SDL_AUDIODRIVER");
    Bytes bytes = *ReadFile(file);
    std::vector<int16_t> both(bytes.size() / 2);
    std::memcpy(both.data(), bytes.data(), both.size() * 2);
    std::array<std::vector<int>, 2> samples;
    for (size_t i = 0; i < both.size(); i++) samples[i % 2].push_back(both[i]);
    return samples;
  }

 private:
  // Has to stand before the path, which is built from it.
  TemporaryFolder folder;
  std::string file = folder / "heard";
};

TEST_F(Sound, IsHeardAtItsLoudnessAndPlace) {
  Heard heard;
  Object::Create("ear").Add<AudioListener>();
  Object& camera = Object::Create("camera");
  camera.Add<AudioListener>();
  // The listener added last goes away, and the first must do the hearing again.
  DestroyNow(&camera);
  AudioSource& middle = Object::Create("middle").Add<AudioSource>();
  middle.clip = &Steady(0.5, 8000);
  middle.loops = true;
  middle.SetVolume(0.5f);
  middle.Play();
  AudioSource& right = Object::Create("right").Add<AudioSource>();
  right.object.SetPosition({20, 0, 0});
  right.spatialBlend = 1;
  right.farDistance = 41;
  right.logarithmicRolloff = false;
  right.PlayOnce(Steady(5, 8000));
  heard.Wait(0.3);
  // The sound is gone while it plays.
  DestroyAsset(middle.clip);
  Step(0.1);
  heard.Wait(0.1);
  auto [atLeft, atRight] = heard.Samples();
  ASSERT_GT(atLeft.size(), 10'000u);
  EXPECT_NEAR(*std::ranges::max_element(atLeft), 4000, 100);
  // The middle source gives 8000 * 0.5 = 4000 to both sides. The other one is 20 away, and with a
  // straight fall from 1 to 41 that leaves (41 - 20) / (41 - 1) = 0.525, all of it on the right.
  EXPECT_NEAR(*std::ranges::max_element(atRight), 4000 + 8000 * 0.525, 100);
  // Only the source whose clip was destroyed was heard on the left, so silence there shows that it
  // stopped, while the right one plays on.
  EXPECT_NEAR(atLeft.back(), 0, 100);
  EXPECT_NEAR(atRight.back(), 8000 * 0.525, 100);
}

// A wave that is cut off at the top has it for longer than a whole one.
TEST_F(Sound, ManyAtOnceKeepTheirShape) {
  Heard heard;
  std::vector<int16_t> wave;
  for (int i = 0; i < 96000; i++)
    wave.push_back(static_cast<int16_t>(20000 * std::sin(i / 2 * 440 * 2 * std::numbers::pi / 48000)));
  // A clip for each source, as the same clip started twice at once counts as one. Together these
  // four and the one below would reach 5 * 20000 = 100,000, far beyond 16 bits.
  for (int i = 0; i < 4; i++)
    Object::Create("source").Add<AudioSource>().PlayOnce(AudioClip::Create("wave", wave));
  AudioClip& twice = AudioClip::Create("twice", wave);
  for (int i = 0; i < 2; i++) Object::Create("source").Add<AudioSource>().PlayOnce(twice);
  heard.Wait(0.4);
  std::vector<int> samples = heard.Samples()[0];
  int most = *std::ranges::max_element(samples);
  EXPECT_GT(most, 28000);
  EXPECT_LT(most, 32000);
  auto isFlat = [&](int sample) { return sample > most * 0.995; };
  // A whole sine spends about 3.2 percent of its time above 0.995 of its peak; one with its top
  // cut off spends much more.
  EXPECT_LT(static_cast<double>(std::ranges::count_if(samples, isFlat)) / static_cast<double>(samples.size()),
            0.05);
}

TEST_F(Sound, TheSameTwiceAtOnceIsHeardOnce) {
  Heard heard;
  AudioClip& steady = Steady(3, 3000);
  source.PlayOnce(steady);
  source.PlayOnce(steady);
  heard.Wait(0.2);
  // It starts 0.2 seconds after the others and so adds to them: 3000 + 3000 = 6000, the peak
  // expected below. The sound of 9000 would exceed that if it were ever heard.
  source.PlayOnce(steady);
  heard.Wait(0.2);
  source.object.Add<AudioListener>().OnPause(true);
  source.PlayOnce(Steady(3, 9000));  // nobody is there to hear it, and it isn't kept for later
  source.object.Get<AudioListener>()->OnPause(false);
  heard.Wait(0.1);
  std::vector<int> samples = heard.Samples()[0];
  EXPECT_EQ(std::ranges::count(samples, 3000) > 4000, true);
  EXPECT_EQ(*std::ranges::max_element(samples), 6000);
}

TEST_F(Sound, RestsWithoutAJumpWhileTheProgramIsHidden) {
  Heard heard;
  AudioListener& ear = source.object.Add<AudioListener>();
  source.PlayOnce(Steady(3, 8000));
  heard.Wait(0.1);
  ear.OnPause(true);
  heard.Wait(0.1);
  ear.OnPause(false);
  heard.Wait(0.1);
  const std::vector<int> samples = heard.Samples()[0];
  // Looks from the first sample at full level to the last one; base() of the reverse iterator is
  // just past that last one. The pause lies between them.
  const auto begin = std::ranges::find(samples, 8000),
             end = std::find(samples.rbegin(), samples.rend(), 8000).base();
  ASSERT_LT(begin, end);
  EXPECT_GT(std::count(begin, end, 0), 2000);
  int jump = 0;
  for (auto next = begin + 1; next != end; next++) jump = std::max(jump, std::abs(*next - *(next - 1)));
  // A hard stop would be a jump of 8000, so the sound has to fade out and in over many samples.
  EXPECT_LT(jump, 100);
}

TEST_F(Sound, FadesAndEnds) {
  source.clip = &Steady(1, 100);
  source.loops = true;
  source.Play();
  source.Fade(0, 2);
  Step(1);
  EXPECT_NEAR(source.Volume(), 0.5, 0.01);
  EXPECT_TRUE(source.IsPlaying());
  // Now 2.1 seconds in, past the end of the fade: reaching 0 stops even a looping source.
  Step(1.1);
  EXPECT_FALSE(source.IsPlaying());
}
