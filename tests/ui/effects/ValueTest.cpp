/*
 * Runs the simple animations of numbers, bars, scale, place, turn and alpha, and the counter that
 * scrolls a label to a new amount. Each animation writes its value into the target over time and
 * calls its callback at the end, which adds a word to the story. Told hands out the story so far
 * and starts it afresh, so every check sees just what came since the last one.
 */
#include "tests/ui/effects/EffectScreen.h"
#include "ui/effects/AddResourceAnim.h"
#include "ui/effects/SimpleAnimManager.h"

namespace HotFix_Project {

class ValueTest : public EffectScreen {
 protected:
  SimpleAnimManager& anims = SimpleAnimManager::Instance();
  Label& label = AddHere<Label>("Label");
  // Bound through label, which therefore has to be declared before it.
  Object& object = label.object;
};

TEST_F(ValueTest, EachKindReachesItsEndAndTellsOnce) {
  ProgressBar& bar = object.Add<ProgressBar>();
  bar.SetValue(0.5f);
  auto tell = [&](const char* what) { return SimpleAnimManager::Done([=, this] { story += what; }); };
  // The end is beyond 32 bits, so the number must be carried in 64 bits all the way into the text.
  anims.PlayLabelSimpleAnim(label, 100, 2'000'000'000'000, 0, "{0} gold", tell("number "));
  anims.PlayProgressSimpleAnim(bar, 1, 0, tell("bar "));
  // The last two numbers are length and delay: this one runs from 0.2 s to 0.5 s, the move ends at
  // 0.4 s and the turn at 0.7 s. That gives the order "place scale turn" at 0.8 s.
  anims.PlayScaleSimpleAnim(object, Vector3(0), Vector3(2), 0.3f, 0.2f, tell("scale "));
  anims.PlayLocalPosSimpleAnim(object, {0, 0, 0}, {50, 0, 0}, 0.4f, 0, tell("place "));
  anims.PlayRotationSimpleAnim(object, {0, 0, 90}, {0, 0, 30}, 0.6f, 0.1f, Turn::Shortest, Ease::Linear,
                               tell("turn "));
  anims.PlayAlphaSimpleAnim(object, 0, 0.8f, 0.8f, tell("alpha "));

  EXPECT_NEAR(object.LocalAngles().z, 90, 1e-3) << "a turn begins at once, even before its delay";
  Pass(0.1);
  EXPECT_EQ(object.LocalScale(), Vector3(1)) << "the others keep their value until their delay is over";
  Pass(0.14);
  // At 0.24 s the scale has jumped from 1 to its start at 0 and has run for only 0.04 s.
  EXPECT_LT(object.LocalScale().x, 0.6f);
  Pass(0.56);
  EXPECT_EQ(Told(), "place scale turn ");
  Pass(1);
  EXPECT_EQ(Told(), "alpha number bar ");
  EXPECT_EQ(label.Text(), "2000000000000 gold");
  EXPECT_EQ(bar.Value(), 1);
  EXPECT_EQ(object.LocalScale(), Vector3(2));
  EXPECT_EQ(object.LocalPosition(), Vector3(50, 0, 0));
  EXPECT_NEAR(object.LocalAngles().z, 30, 1e-3);
  EXPECT_FLOAT_EQ(label.Alpha(), 0.8f);
}

TEST_F(ValueTest, StoppedListLeavesEverythingWhereItIs) {
  auto tell = [&] { story += "done "; };
  // The empty entry in front must be skipped, and the two behind it still stopped.
  std::vector<SimpleAnim> list{
      {},
      anims.PlayScaleSimpleAnim(object, Vector3(1), Vector3(2), 1, 0, tell, Ease::Linear),
      anims.PlayAlphaSimpleAnim(object, 1, 0, 1, tell)};
  Pass(0.5);
  SimpleAnimManager::StopAnim(list);
  EXPECT_TRUE(list.empty());
  float scale = object.LocalScale().x, alpha = label.Alpha();
  // Half of one second from 1 to 2 is 1.5. The scale grows by 1 per second, so 0.03 allows for 30
  // ms of uneven steps.
  EXPECT_NEAR(scale, 1.5f, 0.03f);
  Pass(1);
  EXPECT_EQ(object.LocalScale().x, scale);
  EXPECT_EQ(label.Alpha(), alpha);
  EXPECT_EQ(Told(), "");
}

TEST_F(ValueTest, CounterCountsOnToWhatIsGainedMeanwhile) {
  AddResourceAnim counter(label);
  counter.ShowAnim(1000, 1200);
  Pass(1.4);
  EXPECT_EQ(label.Text(), "1000") << "it waits until the first pieces arrive";
  Pass(0.7);
  int64_t shown = counter.GetCurrShowNum();
  EXPECT_GT(shown, 1050);
  EXPECT_LT(shown, 1200);
  // The second gain comes while the first is still scrolling, somewhere between 1050 and 1200. The
  // counter goes on from the number it shows towards 1500.
  counter.ShowAnim(1200, 1500);
  Pass(0.02);
  EXPECT_GE(counter.GetCurrShowNum(), shown) << "the number ran backwards";
  Pass(3.8);
  // About 5.9 s after the start it still scrolls, and 0.4 s later the text has its final value.
  EXPECT_EQ(counter.Stage(), AddResourceAnim::AnimStageEnum::ScrollNum);
  Pass(0.4);
  EXPECT_EQ(label.Text(), "1500");
  EXPECT_LT(object.LocalScale().x, 1);
  Pass(0.5);
  EXPECT_EQ(counter.Stage(), AddResourceAnim::AnimStageEnum::None);
  Pass(0.26);
  EXPECT_EQ(object.LocalScale(), Vector3(1));
}

TEST_F(ValueTest, CounterBeginsAnewAfterItsLabelWasGone) {
  auto counter = std::make_unique<AddResourceAnim>(label);
  counter->ShowAnim(1, 5);
  // The label goes while the counter is still waiting to scroll. Neither the time that passes nor
  // the later calls may touch it; the test passes by getting to its end.
  DestroyNow(&object);
  Pass(3);
  counter->ShowAnim(1, 5);
  counter->UpdateShowNum(7);
  Pass(1);
}

}  // namespace HotFix_Project
