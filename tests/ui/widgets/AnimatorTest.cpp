/*
 * Steps time by frames and compares small animation components with values worked out from their
 * speed and duration. It covers blinking, filling bars, flying coins, flowing surfaces, turning
 * objects, clip events and the stopwatch. Where a component reads its settings as it starts, the
 * object is switched off, set up and then switched on. References that empty themselves show when
 * an object has been destroyed.
 */
#include "engine/animation/Animator.h"
#include "engine/draw/Renderer.h"
#include "engine/kit/Controls.h"
#include "engine/kit/SpriteWidget.h"
#include "tests/Screen.h"
#include "ui/widgets/Animators.h"
#include "ui/widgets/RealTime.h"

namespace HotFix_Project {

using namespace Engine;

TEST_F(TestScreen, BlinkingWidgetsKeepInStep) {
  auto blink = [&](int32_t group) -> SyncAlphaAnimator& {
    Object& lamp = Add<SpriteWidget>("Lamp").object;
    // Switched off until the group and the range are set, so that the animator doesn't start with
    // its defaults.
    lamp.SetActive(false);
    auto& animator = lamp.Add<SyncAlphaAnimator>();
    animator.syncGroup = group;
    animator.from = 1;
    animator.to = 0;
    animator.style = Tweener::Style::PingPong;
    lamp.SetActive(true);
    return animator;
  };
  SyncAlphaAnimator& first = blink(3);
  // It falls from 1 to 0 in the first second and has climbed back to 0.3 in the next 0.3.
  Pass(1.3);
  float alpha = first.GetValue();
  EXPECT_NEAR(alpha, 0.3f, 0.03f) << "it is on its way back";
  // Both take over the running value at once instead of starting at 1, even the one whose group
  // had no member yet.
  SyncAlphaAnimator &second = blink(3), &other = blink(5);
  for (SyncAlphaAnimator* joined : {&second, &other}) {
    EXPECT_EQ(joined->GetValue(), alpha);
    EXPECT_EQ(joined->GetDirection(), Tweener::Direction::Reverse);
  }
  Pass(0.5);
  EXPECT_FLOAT_EQ(second.GetValue(), first.GetValue());
  EXPECT_FLOAT_EQ(other.GetValue(), first.GetValue());

  // When the leader stops, another one of the group leads.
  first.SetEnabled(false);
  Pass(0.3);
  // The new lamp has to follow the second one, since the first stands still by now.
  EXPECT_EQ(blink(3).GetValue(), second.GetValue());
  DestroyNow(&second.object);
  EXPECT_NE(SyncAlphaAnimator::GetLeader(3), &first);
}

TEST_F(TestScreen, BarsFillByThemselves) {
  Object& object = Add<Widget>("Bar").object;
  auto& bar = object.Add<ProgressBar>();
  bar.foregroundWidget = object.Get<Widget>();
  bar.SetValue(0);
  auto& animator = object.Add<ProgressBarAnimator>();
  animator.from = 0.2f;
  animator.to = 0.8f;
  // Half of the second that it takes, so the bar is halfway between 0.2 and 0.8.
  Pass(0.5);
  EXPECT_NEAR(bar.Value(), 0.5f, 0.02f);
  Pass(0.6);
  EXPECT_FLOAT_EQ(bar.Value(), 0.8f);
  // With no duration the end value is there at once, before another frame.
  ProgressBarAnimator::Begin(object, 0, 0.1f);
  EXPECT_FLOAT_EQ(bar.Value(), 0.1f);
}

TEST_F(TestScreen, CoinsFlyToTheirTargetAndAreGone) {
  Object& purse = Add<Widget>("Purse", {300, 0}).object;
  auto fly = [&](float step) {
    auto& coin = Add<Widget>("Coin").object.Add<AnimationCurveMove>();
    // A curve with a single key has the same value everywhere.
    coin.curve = Curve({{0, step}});  // the same in every frame
    coin.Move(&purse, 1, true, true);
    return Ref<Object>(&coin.object);
  };
  Ref<Object> slow = fly(0.1f), leaping = fly(7);
  Frame();
  EXPECT_FALSE(leaping) << "a step past the target must not miss it";
  purse.SetLocalPosition({0, 300, 0});
  Frame(2);
  // The coin set out along the x axis, so any height comes from turning towards the purse's new
  // place.
  EXPECT_GT(slow->Position().y, 0.1f) << "it follows a target that moves";
  Pass(0.3);
  EXPECT_FALSE(slow);
}

TEST_F(TestScreen, SurfacesFlow) {
  auto& sprite = Object::Create("Water").Add<SpriteRenderer>();
  auto& flow = sprite.object.Add<UVAnimComponent>();
  flow.xSpeed = 1;
  flow.ySpeed = -1;
  flow.tilingX = 2;
  auto area = [&] { return *sprite.Properties().vectors.Find("textureArea"); };
  // The property has to be written once before the lambda may look it up.
  Frame(2);
  float step = area().z;
  EXPECT_GT(step, 0);
  EXPECT_EQ(area(), Vector4(2, 1, step, -step));
  // Long enough for the offsets to pass 1 and -1, so they must wrap and keep their sign.
  for (int32_t i = 0; i < 200; i++) {
    Frame();
    ASSERT_TRUE(area().z >= 0 && area().z < 1 && area().w > -1 && area().w <= 0);
  }
}

TEST_F(TestScreen, ThingsTurnAboutTheirOwnAxisOrTheWorlds) {
  for (bool useWorldSpace : {false, true}) {
    Object& wheel = Object::Create("Wheel");
    wheel.SetAngles({90, 0, 0});
    auto& turning = wheel.Add<Rotate>();
    turning.axis = {0, 0, 1};
    turning.rate = 90;
    turning.useWorldSpace = useWorldSpace;
    // A quarter turn at 90 degrees a second. Around its own axis, which points down, the right
    // side ends up along z; around the world's z it ends up along y.
    Pass(1);
    // Its own z axis points down.
    Vector3 right = useWorldSpace ? Vector3(0, 1, 0) : Vector3(0, 0, 1);
    EXPECT_LT(distance(wheel.Right(), right), 0.01f) << wheel.Right().x << wheel.Right().y << wheel.Right().z;
  }
}

TEST_F(TestScreen, WhatTurnsInFewerStepsIsNoSlower) {
  auto& turning = Object::Create("Light").Add<Rotate>();
  turning.axis = {0, 0, 1};
  turning.rate = 90;
  // 50 frames make one second, so 0.09 is first passed after five frames, at 0.1. That gives 10
  // steps, and each must turn by the 9 degrees of the time really gone: with 8.1 the sum would be
  // 81, not 90.
  turning.interval = 0.09f;
  int32_t steps = 0;
  Vector3 last = turning.object.Right();
  for (int32_t frame = 0; frame < 50; frame++) {
    Frame();
    // The exchange returns the direction of the frame before and stores the new one, so a frame
    // counts if it turned.
    steps += std::exchange(last, turning.object.Right()) != turning.object.Right();
  }
  EXPECT_EQ(steps, 10);
  EXPECT_NEAR(glm::degrees(std::atan2(last.y, last.x)), 90, 1);
}

TEST_F(TestScreen, EventsOfAClipReachWhoeverListens) {
  Object& figure = Object::Create("Figure");
  EXPECT_EQ(AnimationEventListener::Get(figure, true), nullptr) << "nothing on it plays clips";
  Object& body = Object::Create("Body", &figure);
  body.SetActive(false);
  body.Add<Animator>().animations = &AnimationSet::Parse(R"(
<animations>
  <clip name="march">
    <event time="0.1" call="VoidFrameEvent"/>
    <event time="0.2" call="IntFrameEvent" text="7"/>
    <event time="0.3" call="FloatFrameEvent" text="0.5"/>
    <event time="0.4" call="StringFrameEvent" text="drum"/>
  </clip>
</animations>)");
  body.SetActive(true);
  // False only looks for a listener, while true adds one next to the animator, here on the child.
  // A second call finds the same one.
  EXPECT_EQ(AnimationEventListener::Get(figure, false), nullptr);
  AnimationEventListener* listener = AnimationEventListener::Get(figure, true);
  ASSERT_TRUE(listener);
  EXPECT_EQ(&listener->object, &body);
  EXPECT_EQ(AnimationEventListener::Get(figure, true), listener);

  std::string heard;
  // Nothing is set for the first event of the clip, which has to pass without harm.
  listener->onIntFrame = [&](int32_t number) { heard += std::to_string(number) + " "; };
  // Cuts "0.500000" down to "0.5".
  listener->onFloatFrame = [&](float number) { heard += std::to_string(number).substr(0, 3) + " "; };
  listener->onStringFrame = [&](const std::string& text) { heard += text; };
  Pass(0.5);
  EXPECT_EQ(heard, "7 0.5 drum");
}

TEST_F(TestScreen, StopwatchRunsThroughPausesOfTheGame) {
  EXPECT_EQ(RealTime::ElapsedMilliseconds(), 0);
  // Stops the game's time, which the stopwatch must not follow.
  Time().scale = 0;
  Pass(0.5);
  EXPECT_EQ(RealTime::ElapsedMilliseconds(), 500);
  RealTime::Reset();
  Pass(0.1);
  EXPECT_NEAR(RealTime::ElapsedSeconds(), 0.1, 1e-9);
}

}  // namespace HotFix_Project
