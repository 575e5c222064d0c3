/*
 * Tests how raw pointer and key input becomes touch events on objects, gestures and key events. A
 * test feeds the global Input(), then Step() advances a hand-driven clock and runs one frame of
 * the loop, in which that input reaches its listeners. The fixtures' listeners append a word per
 * event to a string, and the test compares the whole string, so a missing, extra or misplaced
 * event shows. The clock, device, input and gestures are global, so their state has to be reset
 * after each test.
 */
#include <gtest/gtest.h>

#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/device/Device.h"
#include "engine/draw/Camera.h"
#include "engine/input/Gestures.h"
#include "engine/input/Input.h"
#include "engine/input/TouchRouter.h"
#include "engine/scene/Loop.h"
#include "engine/scene/World.h"

using namespace Engine;

namespace {

// An interface of 200 by 100 pixels, one unit each, before a scene that a camera looks down on. The house
// stands under the screen's middle, the button covers the left quarter.
class TouchScene : public testing::Test {
 protected:
  TouchScene() {
    Time().UseManual();
    TheDevice().screenWidth = 200;
    TheDevice().screenHeight = 100;
    Camera& over = Object::Create("interface camera").Add<Camera>();
    over.isInterface = over.orthographic = true;
    over.orthographicSize = 50;
    // Layer 5 belongs to this camera alone, as the scene camera's mask is the complement.
    over.cullingMask = 1 << 5;
    over.depth = 5;
    over.object.SetLocalPosition({0, 0, -10});
    Camera& scene = Object::Create("scene camera").Add<Camera>();
    scene.orthographic = true;
    // Half the view's height: 10 units on 100 pixels, so the house, 2 units wide, spans pixels 90
    // to 110 by 40 to 60.
    scene.orthographicSize = 5;
    scene.cullingMask = ~(1 << 5);
    scene.object.SetLocalPosition({0, 50, 0});
    scene.object.SetLocalAngles({90, 0, 0});
    Listen(house, {0, 0, 0}, {2, 2, 2}, 0);
    Listen(button, {-75, 0, 0}, {50, 100, 0}, 5);
  }
  ~TouchScene() override { ResetGlobals(); }

  void Listen(Object& object, Vector3 place, Vector3 size, int32_t layer) {
    object.layer = layer;
    object.SetLocalPosition(place);
    object.Add<BoxCollider>().size = size;
    TouchEvents& events = TouchEvents::Of(object);
    events.Press.Add([this](Object& who, bool down) { Tell(who, down ? "down" : "up"); });
    events.Click.Add([this](Object& who) { Tell(who, "click"); });
    events.Hover.Add([this](Object& who, bool over) { Tell(who, over ? "over" : "out"); });
    events.Scroll.Add([this](Object& who, float) { Tell(who, "scroll"); });
  }
  // Separate from Listen because these listeners change the outcome: a slide along the button ends
  // in a click without them and in a drag with them.
  void ListenToDrags(Object& object) {
    TouchEvents& events = TouchEvents::Of(object);
    events.DragStart.Add([this](Object& who) { Tell(who, "start"); });
    events.Drag.Add([this](Object&, Vector2 way) { dragged += way; });
    events.DragEnd.Add([this](Object& who) { Tell(who, "end"); });
  }
  void Tell(Object& who, const char* what) { story += who.name + "." + what + " "; }
  // Takes the text and leaves it empty, so the next check sees just what came after this one.
  std::string Story() { return std::exchange(story, ""); }

  void Step(double seconds = 0.02) {
    Time().Advance(seconds);
    Loop().RunFrame();
  }
  void Tap(Vector2 point) {
    Input().Press(point);
    Input().Release();
    Step();
    Step();
  }
  // Whoever taps again now means it.
  void Rest() {
    // Twenty frames of 0.02 seconds make 0.4, after which a tap on the same place counts again.
    // One long frame is no substitute: in a case below, a tap after a single frame of 0.8 seconds
    // still goes unanswered.
    for (int32_t frame = 0; frame < 20; frame++) Step();
  }
  // A finger's way, one point for each frame.
  void Stroke(std::vector<Vector2> points, bool release = true) {
    // At least one point is needed, for the press.
    Input().Press(points[0]);
    Step();
    for (size_t i = 1; i < points.size(); i++) {
      Input().Move(points[i]);
      Step();
    }
    // Without the release, the last frame runs with the finger held still.
    if (release) Input().Release();
    Step();
  }

  // These initializers run before the constructor's body, which already places both objects and
  // adds listeners to them.
  Object& house = Object::Create("house");
  Object& button = Object::Create("button");
  std::string story;
  Vector2 dragged{0};
};

}  // namespace

TEST_F(TouchScene, AQuickTapClicksWhatIsUnderIt) {
  Tap({100, 50});
  EXPECT_EQ(Story(), "house.down house.up house.click ");
  Tap({150, 20});
  EXPECT_EQ(Story(), "");
  // The interface lies in front.
  house.SetLocalPosition({-7, 0, 0});
  Tap({30, 50});
  EXPECT_EQ(Story(), "button.down button.up button.click ");
  button.Get<BoxCollider>()->SetEnabled(false);
  Step();
  // The last tap was on this very place, so the next one needs a pause to count.
  Step(1);
  Tap({30, 50});
  EXPECT_EQ(Story(), "house.down house.up house.click ");
}

// Whatever the first one has done there: nobody means a tap for what he can't have seen yet.
TEST_F(TouchScene, OfTwoQuickTapsOnOnePlaceTheSecondMeansNothing) {
  constexpr Vector2 place{30, 50};
  house.SetLocalPosition({-7, 0, 0});  // behind the button
  Object& question = Object::Create("question");
  // Covers the same pixels as the button but one unit nearer to the camera, so once active it
  // takes the taps.
  Listen(question, {-75, 0, -1}, {50, 100, 0}, 5);
  question.SetActive(false);
  int32_t sceneTaps = 0;
  // Gestures are another way for a tap to reach the scene, so a second tap that finds the button
  // gone must not show up here either.
  Gestures().SimpleTap.Add([&](Gesture&) { sceneTaps++; });
  struct Case {
    const char* name;
    std::function<void()> first;  // what the first tap does
    double between;
    const char* third;  // who answers the next one
  };
  const Case cases[] = {
      {"nothing changes", [] {}, 0.1, "button"},
      {"the button goes", [&] { button.SetActive(false); }, 0.1, "house"},
      {"a question opens", [&] { question.SetActive(true); }, 0.1, "question"},
      {"and holds up the frame", [&] { question.SetActive(true); }, 0.8, "question"},
  };
  auto answer = [&] {
    Tap(place);
    const std::string told = Story();
    // "button.down button.up button.click " gives "button"; a story that doesn't end in a click
    // counts as nobody, even if a press was told.
    return told.ends_with("click ") ? told.substr(0, told.find('.')) : "nobody";
  };
  for (const Case& test : cases) {
    SCOPED_TRACE(test.name);
    Rest();
    EXPECT_EQ(answer(), "button");
    test.first();
    Step(test.between);
    EXPECT_EQ(answer(), "nobody");
    EXPECT_EQ(sceneTaps, 0);
    // These taps follow without any pause and still count, so a lost tap doesn't cost the ones
    // after it.
    for (int32_t tap = 3; tap < 6; tap++) EXPECT_EQ(answer(), test.third) << "however soon comes " << tap;
    sceneTaps = 0;
    button.SetActive(true);
    question.SetActive(false);
  }
}

TEST_F(TouchScene, ASeriesOfTapsGoesOnWhenWhatItOpensComesUnderTheFinger) {
  Tap({30, 50});
  // The second tap is split by hand so that the button can vanish and the house arrive between
  // press and release.
  Input().Press({30, 50});
  Step();
  button.SetActive(false);
  house.SetLocalPosition({-7, 0, 0});
  Input().Release();
  Step();
  Story();
  for (int32_t tap = 3; tap < 6; tap++) {
    Tap({30, 50});
    EXPECT_EQ(Story(), "house.down house.up house.click ") << tap;
  }
}

TEST_F(TouchScene, ASecondTapIsMeantElsewhereAndOnACounterAndAfterAWhile) {
  auto clicks = [&](Vector2 place) {
    Tap(place);
    return Story().ends_with("click ");
  };
  EXPECT_TRUE(clicks({30, 50}));
  EXPECT_TRUE(clicks({100, 50}));
  // The place is compared with the last tap's, so going to the house and back makes both taps
  // count.
  EXPECT_TRUE(clicks({30, 50}));
  EXPECT_FALSE(clicks({30, 56})) << "about there";
  Rest();
  TouchEvents::Of(button).countsTaps = true;
  for (int32_t tap = 0; tap < 4; tap++) EXPECT_TRUE(clicks({30, 50})) << tap;
  TouchEvents::Of(button).countsTaps = false;
  Rest();
  EXPECT_TRUE(clicks({30, 50}));
  // The map can be dragged right after a tap.
  ListenToDrags(house);
  EXPECT_TRUE(clicks({100, 50}));
  // Starts where the last tap was, with no pause. A second tap would be lost here, but a drag gets
  // through.
  Stroke({{100, 50}, {110, 50}, {120, 50}});
  EXPECT_EQ(Story(), "house.down house.start house.up house.end ");
}

TEST_F(TouchScene, OfInterfaceAreasTheTopmostIsTouchedOfSceneOnesTheNearest) {
  class Area : public BoxCollider {
   public:
    int64_t rank = 0;
    int64_t Rank() const override { return rank; }
  };
  Object& back = Object::Create("back");
  back.layer = 5;
  back.SetLocalPosition({-75, 0, -5});  // nearer to the camera
  // Nearer than the button throughout, yet it loses with rank -1 and wins with rank 1: on the
  // interface, rank goes before distance.
  back.Add<Area>().rank = -1;
  EXPECT_EQ(PickAt({25, 50}).object->name, "button");
  back.Get<Area>()->rank = 1;
  EXPECT_EQ(PickAt({25, 50}).object->name, "back");

  Object& roof = Object::Create("roof");
  roof.layer = 7;
  roof.SetLocalPosition({0, 4, 0});
  roof.Add<BoxCollider>();
  Pick pick = PickAt({100, 50});
  EXPECT_EQ(pick.object->name, "roof");
  // The ray comes from above and meets the top of the box: its centre at 4 plus half its height of
  // 1.
  EXPECT_NEAR(pick.point.y, 4.5f, 1e-4);
  Camera* camera = pick.camera;
  EXPECT_EQ(PickThrough(*camera, {100, 50}, ~(1 << 7)).object->name, "house");
  // From height 50, a ray of 40 units ends at 10, short of the roof's top at 4.5. The mask of -1
  // has all bits set, so the length alone is the reason.
  EXPECT_FALSE(PickThrough(*camera, {100, 50}, -1, 40).object);
}

TEST_F(TouchScene, ADragDoesNotClick) {
  ListenToDrags(button);
  Stroke({{10, 50}, {10.5, 50}, {20, 50}, {20, 60}});
  EXPECT_EQ(Story(), "button.down button.start button.up button.end ");
  // The whole way from the press, 20 - 10 and 60 - 50, so the half pixel of the first move is not
  // lost.
  EXPECT_EQ(dragged, Vector2(10, 10));
  // Within one frame it is one too.
  Input().Press({10, 50});
  Step();
  Input().Move({30, 50});
  Input().Release();
  Step();
  EXPECT_EQ(Story(), "button.down button.start button.up button.end ");
}

TEST_F(TouchScene, AFingerMaySlideAboutOnAButtonButNotOffIt) {
  Stroke({{10, 50}, {30, 60}});
  EXPECT_EQ(Story(), "button.down button.up button.click ");
  Stroke({{10, 50}, {100, 50}});
  EXPECT_EQ(Story(), "button.down button.up ");
  // The camera may follow a drag so that the house stays under the finger.
  Stroke({{100, 50}, {104, 50}});
  // Pixel 104 is still on the house, yet 4 pixels of movement rule out the click, while the button
  // allowed more than 20.
  EXPECT_EQ(Story(), "house.down house.up ");
}

TEST_F(TouchScene, AListTakesADragOver) {
  Object& list = Object::Create("list");
  // Lies at pixel 600, off the screen, so no finger can hit it and the touch must come through
  // TakeTouch.
  Listen(list, {500, 0, 0}, {1, 1, 1}, 5);
  ListenToDrags(list);
  TouchEvents::Of(button).Drag.Add([&](Object&, Vector2) { TakeTouch(list); });
  Stroke({{10, 50}, {20, 50}, {25, 50}});
  EXPECT_EQ(Story(), "button.down button.up list.down list.start list.up list.end ");
  // The first 10 pixels went to the button, whose handler adds nothing here; the list counts from
  // the takeover, 25 - 20.
  EXPECT_EQ(dragged, Vector2(5, 0));
}

TEST_F(TouchScene, AMouseHoversAndScrolls) {
  Input().Move({10, 50});
  Step();
  // A second frame on the same spot must not tell "over" again.
  Step();
  Input().TurnWheel(1);
  Step();
  Input().Move({100, 50});
  Step();
  EXPECT_EQ(Story(), "button.over button.scroll button.out house.over ");
}

TEST_F(TouchScene, ADestroyedReceiverAndALostWindowEndTheirTouches) {
  // The fixture's listener was added earlier and still tells "house.down"; after that there is no
  // house left to get the release or a click.
  TouchEvents::Of(house).Press.Add([&](Object& who, bool) { DestroyNow(&who); });
  Tap({100, 50});
  Input().Press({10, 50});
  Step();
  // Ends the touch with an "up" but no click, though the finger was still on the button.
  Input().LetGo();
  Step();
  EXPECT_EQ(Story(), "house.down button.down button.up ");
  EXPECT_FALSE(Input().IsAnyHeld());
}

TEST(Keys, AreSeenForOneFrame) {
  // No fixture here, so the test sets up the clock and resets the globals itself.
  Time().UseManual();
  std::string typed;
  Input().EditKey.Add([&](const std::string& key) { typed += "[" + key + "]"; });
  Input().Typed.Add([&](const std::string& text) { typed += text; });
  Input().KeyDown("Escape");
  Input().Type("中");
  // Repeated without a KeyUp, it is told again, and the text between the two keeps its place in
  // the order.
  Input().KeyDown("Escape");
  // Nothing counts as held until a frame has taken the input in.
  EXPECT_FALSE(Input().IsKeyHeld("Escape"));
  Loop().RunFrame();
  EXPECT_EQ(typed, "[Escape]中[Escape]");
  EXPECT_TRUE(Input().IsKeyHeld("Escape") && Input().WasKeyPressed("Escape"));
  Input().KeyUp("Escape");
  Loop().RunFrame();
  EXPECT_TRUE(Input().WasKeyReleased("Escape"));
  EXPECT_FALSE(Input().IsKeyHeld("Escape") || Input().WasKeyPressed("Escape"));
  Loop().RunFrame();
  EXPECT_FALSE(Input().WasKeyReleased("Escape"));
  ResetGlobals();
}

namespace {

// Adds its listeners on construction, before a test can add its own to the same events.
class GestureScene : public TouchScene {
 protected:
  GestureScene() {
    GestureRecognizer& all = Gestures();
    std::pair<const char*, Event<Gesture&>*> events[] = {{"touch", &all.TouchStart},
                                                         {"tap", &all.SimpleTap},
                                                         {"swipeStart", &all.SwipeStart},
                                                         {"swipe", &all.Swipe},
                                                         {"swipeEnd", &all.SwipeEnd},
                                                         {"dragStart", &all.DragStart},
                                                         {"drag", &all.Drag},
                                                         {"dragEnd", &all.DragEnd},
                                                         {"in", &all.PinchIn},
                                                         {"out", &all.PinchOut},
                                                         {"pinchEnd", &all.PinchEnd},
                                                         {"twist", &all.Twist},
                                                         {"cancel", &all.Cancel2Fingers}};
    for (auto [name, event] : events)
      event->Add([this, name = name](Gesture& gesture) {
        told += std::string(name) + " ";
        // A copy, so checks can read it after the event and a later listener's changes don't reach
        // it.
        last = gesture;
      });
  }
  std::string Told() { return std::exchange(told, ""); }

  std::string told;
  Gesture last;
};

}  // namespace

TEST_F(GestureScene, TapsNameWhatTheyHit) {
  Tap({150, 20});
  EXPECT_EQ(Told(), "touch tap ");
  EXPECT_FALSE(last.pick.object);
  Tap({100, 50});
  EXPECT_EQ(Told(), "touch tap ");
  EXPECT_EQ(last.pick.object, &house);
  EXPECT_EQ(last.position, Vector2(100, 50));
  Tap({10, 50});
  EXPECT_EQ(Told(), "");
  Gestures().interfaceToo = true;
  // The last tap was on the same place, so without the pause the next would be lost as a second
  // one.
  Rest();
  Tap({10, 50});
  EXPECT_EQ(Told(), "touch tap ");
  EXPECT_EQ(last.InterfaceName(), "button");
}

TEST_F(GestureScene, AMovingFingerSwipesOrDrags) {
  // Spoils the gesture after the fixture has copied it. The next one must not build on that: from
  // x = 0 the last delta would be 170 instead of 10.
  Gestures().Swipe.Add([](Gesture& gesture) { gesture.position.x = 0; });
  Stroke({{150, 20}, {150.5, 20}, {160, 20}, {170, 20}}, false);
  EXPECT_EQ(Told(), "touch swipeStart swipe swipe ");
  EXPECT_EQ(last.startPosition, Vector2(150, 20));
  EXPECT_EQ(last.position, Vector2(170, 20));
  EXPECT_EQ(last.delta, Vector2(10, 0));
  EXPECT_NEAR(last.sinceLast, 0.02, 1e-4);
  // Resting is told once, so that nobody takes the last speed for a flick.
  for (int i = 0; i < 20; i++) Step();
  // The still frame that ended the stroke told nothing yet; the rest is told later, as one swipe
  // with no movement.
  EXPECT_EQ(Told(), "swipe ");
  EXPECT_EQ(last.delta, Vector2(0));
  Input().Release();
  Step();
  EXPECT_EQ(Told(), "swipeEnd ");
  // Begun on the house, the same movement is a drag; the one before began on empty ground and was
  // a swipe.
  Stroke({{100, 50}, {120, 50}});
  EXPECT_EQ(Told(), "touch dragStart drag dragEnd ");
}

TEST_F(GestureScene, TwoFingersPinchAndOneGoesOn) {
  Stroke({{120, 20}, {130, 20}}, false);
  Input().Press({150, 20}, 1);
  Step();
  EXPECT_EQ(Told(), "touch swipeStart swipe swipeEnd touch ");
  Input().Move({160, 20}, 1);
  Step();
  // The distance between the fingers grew from 150 - 130 = 20 to 160 - 130 = 30, and the position
  // is the midpoint, (130 + 160) / 2 = 145.
  EXPECT_EQ(last.deltaPinch, 10);
  EXPECT_EQ(last.position, Vector2(145, 20));
  Input().Move({135, 20}, 0);
  Step();
  Input().Press({100, 20}, 2);  // a third one doesn't count
  Step();
  EXPECT_EQ(Told(), "out in ");
  Input().Release(0);
  Step();
  EXPECT_EQ(Told(), "pinchEnd cancel ");
  Input().Release(1);
  Step();
  EXPECT_EQ(Told(), "");
}

TEST_F(GestureScene, ATurnIsNoPinchWhileTwistsAreOn) {
  auto turn = [this] {
    Input().Press({120, 20}, 0);
    Input().Press({160, 20}, 1);
    Step();
    // The line between the fingers turns from (40, 0) to (35, 15), by atan(15 / 35) or 23.2
    // degrees, and shrinks from 40 to about 38.1. That small loss is told as a pinch once twists
    // are off.
    Input().Move({155, 35}, 1);
    Step();
    Input().LetGo();
    Step();
  };
  turn();
  EXPECT_EQ(Told(), "touch touch twist ");
  EXPECT_NEAR(last.deltaTwist, 23.2, 0.1);
  Gestures().twists = false;
  turn();
  EXPECT_EQ(Told(), "touch touch in pinchEnd ");
}

TEST_F(GestureScene, CanBeSwitchedOffAndReset) {
  Stroke({{150, 20}, {160, 20}}, false);
  Gestures().SetEnabled(false);
  // Told at once, with no frame in between: switching off ends the running swipe.
  EXPECT_EQ(Told(), "touch swipeStart swipe swipeEnd ");
  Gestures().SetEnabled(true);
  Input().Move({170, 20});
  Step();
  Input().Release();
  Step();
  // The finger was down before gestures came back on, so its movement and release are ignored.
  EXPECT_EQ(Told(), "");
  Stroke({{150, 20}, {160, 20}}, false);
  Gestures().Reset();
  Input().Release();
  Step();
  // Unlike switching off, Reset drops the running swipe without a "swipeEnd".
  EXPECT_EQ(Told(), "touch swipeStart swipe ");
  // A tap may open what switches gestures off.
  Gestures().SimpleTap.Add([](Gesture&) { Gestures().SetEnabled(false); });
  Tap({150, 20});
  Tap({150, 20});
  EXPECT_EQ(Told(), "touch tap ");
}
