/*
 * Plays sounds and music through the audio manager and looks at the sources this leaves below the
 * audio container: how many there are, how loud, whether muted or looping. Clips are plain silence
 * of a chosen length and are put where a load by path finds them, so a test gives a clip before it
 * plays it by name. Time is then moved on by hand, past the end of a clip or into the middle of a
 * fade, to see when sources are free again.
 */
#include "Code/Framework/resources/AudioManager.h"

#include "Code/Framework/core/FrameContainers.h"
#include "Code/Framework/core/GamePrefs.h"
#include "engine/audio/Audio.h"
#include "tests/framework/Root.h"

namespace Frame {
namespace {

using Engine::AudioSource;
using Utils::GamePrefs;

class Audio : public Root {
 protected:
  // Where the next load finds it.
  void Give(const std::string& path, double seconds) {
    // One second is 96000 samples, so "bell" with 2.5 seconds gets 240000. The clips of 9600
    // samples made further down last a tenth of a second.
    auto& clip = Engine::AudioClip::Create(path, std::vector<int16_t>(static_cast<size_t>(seconds * 96000)));
    Res::ResourcesManager::Unload(path, &clip, false);
  }
  std::vector<AudioSource*> Sources() {
    return Entrance::container->audioContainer->GetAllBelow<AudioSource>();
  }
  AudioManager& audio = *Entrance::audioManager;
};

}  // namespace

TEST_F(Audio, ASourceWaitsForTheNextSound) {
  Give("bell", 2.5);
  Engine::Time().scale = 0;  // sounds go on while the game stands still
  audio.PlaySound("bell", true, {3, 0, 0});
  ASSERT_EQ(Sources().size(), 1u);
  AudioSource& source = *Sources()[0];
  EXPECT_FALSE(source.muted) << "sounds play whatever the switch says";
  EXPECT_EQ(source.object.Position().x, 3);
  EXPECT_EQ(source.spatialBlend, 1);
  EXPECT_TRUE(audio.IsPlaying("anything"));

  Give("drum", 1);
  // After two seconds the bell, 2.5 long, still sounds, so the drum needs a source of its own.
  // Another 0.6 later the bell has ended and the drum has not, and the next sound gets the bell's
  // source.
  Step(2);
  audio.PlaySound("drum");
  EXPECT_EQ(Sources().size(), 2u);
  Step(0.6);
  audio.PlaySound("bell");  // the clip went back, too
  EXPECT_EQ(Sources().size(), 2u);
  // The first bell was played at a place, this one is not. The source must not keep the blend of 1
  // from its earlier use.
  EXPECT_EQ(source.spatialBlend, 0);

  audio.PlayByClip(&Engine::AudioClip::Create("plain", std::vector<int16_t>(9600)));
  audio.PlayMusic("drum", false);  // muted: the switch is off
  Step(5);
  for (int i = 0; i < 3; i++)
    audio.PlayByClip(&Engine::AudioClip::Create("plain", std::vector<int16_t>(9600)));
  EXPECT_EQ(Sources().size(), 3u) << "every source came back";
  // The music before was muted. A source must not carry that over to a sound that uses it later.
  for (const AudioSource* each : Sources()) EXPECT_FALSE(each->muted);

  Engine::LogCapture log;
  audio.PlaySound("");
  audio.PlaySound("missing");
  EXPECT_TRUE(log.Contains(" load audio clip fail missing"));
}

TEST_F(Audio, SwitchesAndVolumesReachWhatPlays) {
  Give("song", 60);
  Give("bell", 9);
  audio.PlayMusic("song", true);
  audio.PlaySound("bell");
  // The music was started first, so its source is the first one and the bell's the second.
  AudioSource &song = *Sources()[0], &bell = *Sources()[1];
  EXPECT_TRUE(song.muted);
  EXPECT_TRUE(song.loops);
  audio.SetMusicEnable(false);
  // Music is off already, and setting it to the same value must not write the key.
  EXPECT_FALSE(GamePrefs::HasKey("MusicEnableKey")) << "nothing has changed";
  audio.SetMusicEnable(true);
  EXPECT_FALSE(song.muted);
  EXPECT_TRUE(GamePrefs::GetBool("MusicEnableKey"));

  audio.SetSoundVolume(0.5f);
  // A step of 0.02 is ignored, and the volume stays at the 0.5 set before.
  audio.SetSoundVolume(0.52f);
  EXPECT_EQ(audio.SoundVolume(), 0.5f) << "too little to hear";
  EXPECT_EQ(bell.Volume(), 0.5f);
  EXPECT_EQ(song.Volume(), 1);
  // What is heard is held at 1, while the stored value stays 1.5 as it was given.
  audio.SetSoundVolume(1.5f);
  EXPECT_EQ(audio.SoundVolume(), 1);
  EXPECT_EQ(GamePrefs::GetFloat("SoundVolumeKey"), 1.5f);

  // A new manager takes its switches from what the first one has stored, so music is on from its
  // start.
  AudioManager next;
  next.Init();
  EXPECT_TRUE(next.EnableMusic() && next.EnableSound());
  audio.Stop("bell", true);
  EXPECT_FALSE(song.IsPlaying()) << "all stop";
  EXPECT_FALSE(audio.IsPlaying("song"));
  Step(1);
  audio.PlayMusic("song", true);
  EXPECT_EQ(Sources().size(), 2u) << "what was stopped waits for the next music";
}

TEST_F(Audio, OnePieceOfMusicFadesIntoAnother) {
  for (const char* name : {"day", "night"}) Give(name, 60);
  audio.Init();
  audio.ChangeMusic("day", 4);
  // Asking for the piece that already plays must neither start it again on a second source nor
  // fade it.
  audio.ChangeMusic("day", 4);
  Step(1);
  ASSERT_EQ(Sources().size(), 1u) << "it goes on";
  EXPECT_EQ(Sources()[0]->Volume(), 1) << "nothing has to make room for it";
  audio.ChangeMusic("night", 4);
  // Halfway through a fade of four seconds both pieces stand at 0.5. The five seconds that follow
  // take it well past its end.
  Step(2);
  ASSERT_EQ(Sources().size(), 2u);
  EXPECT_NEAR(Sources()[0]->Volume(), 0.5, 0.01);
  EXPECT_NEAR(Sources()[1]->Volume(), 0.5, 0.01);
  Pass(5);
  EXPECT_FALSE(Sources()[0]->IsPlaying());
  EXPECT_EQ(Sources()[1]->Volume(), 1);
  audio.ChangeMusic("day", 4);
  Pass(5);
  EXPECT_EQ(Sources().size(), 2u) << "the first source has waited for it";
  EXPECT_EQ(Sources()[0]->Volume(), 1);
}

}  // namespace Frame
