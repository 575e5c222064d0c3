/*
 * Lets tweeners change the place, size, angle, colour and fill of things on a test screen and
 * looks at them after set stretches of time. Time passes in counted frames, so a wait is turned
 * into a number of frames first. Finish callbacks add to counters, which show whether an end was
 * told and how often.
 */
#include "engine/kit/Tweener.h"

#include "KitScreen.h"
#include "engine/kit/Controls.h"

namespace Engine {

class TweenerTest : public KitScreen {
 protected:
  // Counts a frame as 0.02 seconds, so Wait(0.3) runs 15 frames. Rounding keeps a quotient just
  // below a whole number from losing one.
  static void Wait(double seconds) { Frame(static_cast<int32_t>(std::lround(seconds / 0.02))); }
};

TEST_F(TweenerTest, EveryKindReachesItsEndAndTellsOnce) {
  TextureWidget& widget = AddPicture("Widget", {0, 0}, 10, 10);
  widget.SetType(PictureWidget::Type::Filled);
  Object& object = widget.object;
  int32_t finished = 0;
  auto tell = [&](Tweener& tweener) { tweener.onFinished.Add([&] { finished++; }); };
  tell(PositionTweener::Begin(object, 0.5f, {100, 0, 0}));
  tell(ScaleTweener::Begin(object, 0.5f, Vector3(2)));
  tell(RotationTweener::Begin(object, 0.5f, {0, 0, 90}));
  tell(AlphaTweener::Begin(object, 0.5f, 0));
  tell(FillTweener::Begin(object, 0.5f, 0));
  // After 0.3 of 0.5 seconds an even pace would be at 60; the bounds leave room for easing.
  Wait(0.3);
  EXPECT_GT(object.LocalPosition().x, 30);
  EXPECT_LT(object.LocalPosition().x, 70);
  EXPECT_EQ(finished, 0);
  // Far longer than what is left, so a tweener that told its end again in a later frame would
  // bring the count above 5.
  Wait(1);
  EXPECT_EQ(finished, 5);
  EXPECT_EQ(object.LocalPosition(), Vector3(100, 0, 0));
  EXPECT_EQ(object.LocalScale(), Vector3(2));
  EXPECT_NEAR(object.LocalAngles().z, 90, 0.01);
  EXPECT_EQ(widget.Alpha(), 0);
  EXPECT_EQ(widget.FillAmount(), 0);
  ColorTweener::Begin(object, 0, {1, 0, 0, 1});
  EXPECT_EQ(widget.GetColor(), Color(1, 0, 0, 1)) << "without a duration it is there at once";
}

TEST_F(TweenerTest, BeginningAnewTakesOverFromWhereItIs) {
  Object& object = Object::Create("Object", &panel.object);
  int32_t first = 0;
  PositionTweener& tweener = PositionTweener::Begin(object, 1, {100, 0, 0});
  tweener.onFinished.Add([&] { first++; });
  Wait(0.5);
  float there = object.LocalPosition().x;
  // The same tweener is used again, but the callback added for the first move is dropped: its
  // counter is still 0 after the second move has ended.
  EXPECT_EQ(&PositionTweener::Begin(object, 1, {0, 0, 0}), &tweener);
  Frame(2);
  EXPECT_NEAR(object.LocalPosition().x, there, 5);
  Wait(2);
  EXPECT_EQ(object.LocalPosition().x, 0);
  EXPECT_EQ(first, 0);
}

TEST_F(TweenerTest, ItPlaysBothWaysAndInLoops) {
  Object& object = Object::Create("Object", &panel.object);
  PositionTweener& tweener = object.Add<PositionTweener>();
  // Off until PlayForward, which has to switch it on by itself.
  tweener.SetEnabled(false);
  tweener.to = {100, 0, 0};
  tweener.duration = 1;
  tweener.delay = 0.5f;
  auto place = [&] { return object.LocalPosition().x; };
  int32_t finished = 0;
  tweener.onFinished.Add([&] { finished++; });
  tweener.PlayForward();
  Wait(0.4);
  EXPECT_EQ(place(), 0);
  Wait(1.3);
  EXPECT_EQ(place(), 100);
  tweener.delay = 0;
  tweener.PlayReverse();
  Wait(0.5);
  EXPECT_NEAR(place(), 50, 5);
  Wait(0.6);
  EXPECT_EQ(place(), 0);
  EXPECT_EQ(finished, 2);
  EXPECT_FALSE(tweener.IsEnabled());
  tweener.style = Tweener::Style::PingPong;
  tweener.PlayForward();
  float highest = 0, lowest = 100;
  for (int i = 0; i < 200; i++) {
    Frame();
    highest = std::max(highest, place());
    // The way starts at 0, which would pass as the lowest place, so places count only once the
    // first pass of a second, 50 frames, is over.
    if (i > 50) lowest = std::min(lowest, place());
  }
  EXPECT_GT(highest, 97);
  EXPECT_LT(lowest, 3);
  // A loop has no end to tell, so the count stays at the 2 from before.
  EXPECT_EQ(finished, 2);
  tweener.ResetToBeginning();
  // The beginning depends on the way it is going when the loop is cut off, and that may be either.
  EXPECT_EQ(place(), tweener.GetDirection() == Tweener::Direction::Forward ? 0 : 100);
}

}  // namespace Engine
