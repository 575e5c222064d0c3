/*
 * Checks images, shaders, fonts and particles without looking at a screen. Files are decoded and
 * refused by their content, and mistakes are compared by their messages. Font and particle tests
 * run frames of Loop, because a full glyph texture is renewed and particles move on only there.
 * The fixture resets the globals after each test, so that the shared font and the clock start
 * afresh.
 */
#include <gtest/gtest.h>

#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/draw/Font.h"
#include "engine/draw/Image.h"
#include "engine/draw/Particles.h"
#include "engine/draw/Shader.h"
#include "engine/draw/Texture.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Object.h"

using namespace Engine;

namespace {

class Assets : public testing::Test {
 protected:
  ~Assets() override { ResetGlobals(); }
};

// Gives the message of a runtime_error, or an empty text if nothing was thrown. Other exceptions
// pass through and fail the test.
std::string MistakeOf(const std::function<void()>& call) {
  try {
    call();
  } catch (const std::runtime_error& mistake) {
    return mistake.what();
  }
  return "";
}

}  // namespace

TEST_F(Assets, ImagesComeBackFromTheirFiles) {
  Image image(3, 2, {1, 0.5f, 0, 0.25f});
  image.Set(2, 1, {0, 0, 1, 1});
  std::vector<uint8_t> file = image.EncodePng();
  EXPECT_EQ(Image::Decode(file).pixels, image.pixels);

  // What is broken is refused, wherever it ends.
  for (size_t length = 0; length < file.size() - 20; length += 7)
    EXPECT_NE(MistakeOf([&] { Image::Decode(std::span(file).first(length)); }), "") << length;
  std::vector<uint8_t> huge = file;
  // A PNG starts with 8 bytes of signature, then 4 of length and 4 of type, so byte 16 is the
  // highest of the width. The width becomes more than two thousand million and must be refused.
  huge[16] = 0x7F;  // the width in the header
  EXPECT_NE(MistakeOf([&] { Image::Decode(huge); }), "");
  EXPECT_THROW(Image(100'000, 100'000), std::runtime_error);
}

TEST_F(Assets, ShadersSayWhatIsWrongWithThem) {
  // Lines count from 1, and only the start of each message is compared, so more may follow.
  const std::pair<const char*, const char*> cases[] = {
      {"blend: add\ncolour: red", "line 2: There is no setting \"colour\""},
      {"blend: sometimes", "line 1: \"sometimes\" is not one of none, normal, add, multiply"},
      {"_Tint: 1 2", "line 1: A value is one number, four numbers or \"texture\""},
      {"blend", "line 1: A setting reads"},
  };
  for (const auto& [text, mistake] : cases)
    EXPECT_TRUE(MistakeOf([&] { Shader::Create("X", text); }).starts_with(mistake)) << text;
}

TEST_F(Assets, LettersKeepTheirWidthAndFindRoomAgain) {
  Font& font = Font::Default();
  // A Chinese character is as wide as the font size.
  EXPECT_EQ(font.Advance(U'国', 30), 30);
  EXPECT_LT(font.Advance(U'i', 30), font.Advance(U'W', 30));
  const Glyph& glyph = font.GlyphOf(U'国', 30);
  EXPECT_EQ(glyph.advance, 30);
  EXPECT_GT(glyph.size.x, 20);
  EXPECT_GT(font.GlyphOf(U'I', 30, Font::Style::Bold).size.x, font.GlyphOf(U'I', 30).size.x);
  EXPECT_EQ(font.GlyphOf(U' ', 30).size, Vector2(0));

  EXPECT_EQ(MistakeOf([] { Font::Create({'n', 'o', 'n', 'e'}); }), "A font file is broken");

  int rebuilt = 0;
  font.Rebuilt.Add([&] { rebuilt++; });
  // Large letters are asked for until the texture is full and one comes back with size 0. That has
  // to happen within 1000 letters.
  char32_t letter = U'一';
  while (font.GlyphOf(letter, 100).size.x > 0) letter++;
  EXPECT_LT(letter, U'一' + 1000);
  // A full texture is not renewed in the middle of a frame. The next frame does it once, tells
  // Rebuilt, and then the refused letter finds room.
  EXPECT_EQ(rebuilt, 0);
  Loop().RunFrame();
  EXPECT_EQ(rebuilt, 1);
  EXPECT_GT(font.GlyphOf(letter, 100).size.x, 0);
}

TEST_F(Assets, EmojiAreSmallPictures) {
  Font& font = Font::Default();
  const Glyph& apple = font.GlyphOf(U'🍎', 40);
  ASSERT_TRUE(apple.hasColors);
  EXPECT_EQ(apple.advance, font.Advance(U'🍎', 40));
  EXPECT_NEAR(apple.size.x, 46, 6);
  // It is red, right to its middle.
  const Texture& letters = font.GlyphTexture();
  Vector2 middle =
      (Vector2(apple.texture.x, apple.texture.y) + Vector2(apple.texture.z, apple.texture.w)) / 2.0f;
  // Texture coordinates run from 0 to 1 and upwards, pixel rows downwards, hence 1 - middle.y.
  Color color = letters.Pixels().At(static_cast<int32_t>(middle.x * letters.width),
                                    static_cast<int32_t>((1 - middle.y) * letters.height));
  EXPECT_GT(color.r, 0.7f);
  EXPECT_LT(color.g + color.b, 0.8f);
  EXPECT_EQ(color.a, 1);
  EXPECT_FALSE(font.GlyphOf(U'国', 40).hasColors);
  EXPECT_EQ(font.Advance(0xFE0F, 40), 0) << "it only chooses the picture";
}

TEST_F(Assets, ParticlesLiveAndEnd) {
  // The clock moves only by Advance, so a run of 100 frames is exactly one second.
  Time().UseManual();
  ParticleSystem& system = Object::Create().Add<ParticleSystem>();
  system.rate = 100;
  system.lifetime = {0.5f, 0.5f};
  system.duration = 1;
  system.bursts = {{0.2f, 7}};
  auto run = [](int frames) {
    for (; frames > 0; frames--) {
      Time().Advance(0.01);
      Loop().RunFrame();
    }
  };
  run(19);
  // After 0.19 seconds at 100 a second, just before the burst at 0.2.
  EXPECT_NEAR(system.Count(), 19, 1);
  run(11);
  // 30 from the rate at 0.3 seconds, and 7 from the burst.
  EXPECT_NEAR(system.Count(), 37, 1);
  run(300);
  // At 3.3 seconds the particles of the last half second live, which are 50, and the burst at 3.2
  // adds its 7.
  EXPECT_NEAR(system.Count(), 57, 2);  // in its fourth round
  system.Stop();
  EXPECT_FALSE(system.IsPlaying());
  // Stop ends only the making of particles. Those alive last 0.5 seconds more, so 0.6 is enough
  // for all to go.
  run(60);
  EXPECT_EQ(system.Count(), 0);

  system.loops = false;
  system.Play();
  run(90);
  EXPECT_TRUE(system.IsPlaying());
  // At 1.6 seconds the single round of 1 second is over, and the last particle ended at about 1.5.
  run(70);
  EXPECT_FALSE(system.IsPlaying());

  // Switched off and on, it begins anew.
  system.object.SetActive(false);
  system.object.SetActive(true);
  run(10);
  // 0.1 seconds give 10 particles; neither old ones nor the time from before may count.
  EXPECT_NEAR(system.Count(), 10, 1);

  // A template may ask for anything.
  system.rate = 1e30f;
  system.bursts = {{0.15f, 1e9f}};
  system.most = std::numeric_limits<int32_t>::max();
  run(10);
  // The system's own limit holds even when most asks for more.
  EXPECT_EQ(system.Count(), 20'000);
}
