/*
 * Packs a few assets into bytes, opens them as a bundle and checks how long its assets can be
 * found and used. An open bundle adds its assets to what Resources finds and closing it takes them
 * away, while an asset that is already loaded lives on until a sweep. Damaged bytes must be
 * refused as a whole, before any asset is announced.
 */
#include "engine/assets/Bundle.h"

#include <gtest/gtest.h>

#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Object.h"

using namespace Engine;

namespace {

class BundleTest : public testing::Test {
 protected:
  BundleTest() { Time().UseManual(); }
  ~BundleTest() override { ResetGlobals(); }

  static Bytes BytesOf(std::string_view text) { return {text.begin(), text.end()}; }
  const Bytes packed = Bundle::Pack({{"text", "Res/Words", BytesOf("hello")},
                                     {"template", "Res/Stone.prefab", BytesOf("<object name='stone'/>")},
                                     {"text", "Res/Empty", {}},
                                     {"template", "Res/Broken", BytesOf("<object")}});
};

}  // namespace

TEST_F(BundleTest, ItsAssetsAreThereWhileItIsOpen) {
  LogCapture log;
  auto bundle = std::make_unique<Bundle>(packed, "stones");
  // Neither case nor the file ending matters: this finds "Res/Words".
  Ref<Asset> words = Resources::Load<TextAsset>("res/words.txt");
  ASSERT_TRUE(words);
  EXPECT_EQ(static_cast<TextAsset&>(*words).Text(), "hello");
  EXPECT_EQ(bundle->Load("Res/Words"), words);
  auto stone = bundle->LoadAsync("Res/Stone", IsOfType<Template>);
  Loop().RunFrame();
  ASSERT_TRUE(stone->done);
  Object& copy = static_cast<Template&>(*stone->result).Instantiate();
  EXPECT_EQ(copy.name, "stone(Clone)");

  // The broken template has gone unnoticed so far, because an asset is read only when it is asked
  // for.
  EXPECT_EQ(log.lines.size(), 0u);
  EXPECT_EQ(bundle->LoadAll(IsOfType<TextAsset>).size(), 2u);
  EXPECT_TRUE(log.Contains("stones:Res/Broken")) << "what is broken is named, and the others are there";

  // This request is still waiting when its bundle closes; the next frame must end it with an error
  // instead of leaving it open.
  auto late = bundle->LoadAsync("Res/Empty");
  bundle = nullptr;
  EXPECT_TRUE(words) << "what was loaded stays in use";
  EXPECT_FALSE(Resources::Exists("Res/Words"));
  Loop().RunFrame();
  EXPECT_FALSE(late->error.empty());
  Resources::Sweep();
  // A Ref does not keep an asset alive, so the sweep takes it.
  EXPECT_FALSE(words);
}

TEST_F(BundleTest, BrokenFilesAreRefused) {
  // Every shorter length is tried, from nothing to one byte too few.
  for (size_t size = 0; size < packed.size(); size++)
    EXPECT_THROW(Bundle(Bytes(packed.begin(), packed.begin() + size), "cut"), std::runtime_error) << size;
  for (size_t place : {8, 12, 20, 33}) {  // the count, then lengths in the index
    Bytes huge = packed;
    // Four bytes of 0xff make the largest number, which must be refused before anything of that
    // size is read.
    std::fill_n(huge.begin() + place, 4, 0xff);
    EXPECT_THROW(Bundle(huge, "huge"), std::runtime_error) << place;
  }
  Bytes longer = packed;
  longer.push_back(0);
  EXPECT_THROW(Bundle(longer, "longer"), std::runtime_error);
  EXPECT_FALSE(Resources::Exists("Res/Words"));
  EXPECT_NE(Bundle::HashOf(longer), Bundle::HashOf(packed));
}
