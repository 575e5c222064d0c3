/*
 * Checks the components that pass an object's life on to callbacks, and the row of buttons that
 * appears step by step. The tests set up objects, run a counted number of frames and compare what
 * was heard or shown after each. The exact frame matters: callbacks have an order within it, and a
 * removed object still gets one more.
 */
#include "engine/draw/Camera.h"
#include "engine/kit/Tweener.h"
#include "tests/Screen.h"
#include "ui/widgets/EventListeners.h"

namespace HotFix_Project {

using namespace Engine;

TEST_F(TestScreen, ListenerHearsItsObjectsLife) {
  Camera& camera = Object::Create("Camera").Add<Camera>();
  Object& object = Object::Create("Thing");
  object.SetPosition({0, 0, 5});
  object.Add<SpriteRenderer>().sprite = &Sprite::Create(Texture::White());
  // The object is inactive while the callbacks are assigned, so that creation and activation
  // happen after it and are heard.
  object.SetActive(false);
  EngineEventListener& listener = EngineEventListener::Get(object);
  EXPECT_EQ(&EngineEventListener::Get(object), &listener);

  std::string story;
  auto tell = [&](const char* word) { return [&story, word](Object&) { story += word; }; };
  listener.onCreated = tell("created ");
  listener.onActivated = tell("on ");
  listener.onFirstFrame = tell("first ");
  listener.onFrame = tell("frame ");
  listener.onLateFrame = tell("late ");
  listener.onShownToCamera = tell("seen ");
  listener.onHiddenFromCamera = tell("unseen ");
  listener.onDeactivated = tell("off ");
  listener.onDestroyed = tell("gone ");
  auto heard = [&] { return std::exchange(story, ""); };

  object.SetActive(true);
  EXPECT_EQ(heard(), "created on ");
  Frame();
  EXPECT_EQ(heard(), "first frame late seen ");
  // The camera turns its back on the object. "first" isn't repeated, and being hidden is reported
  // after the late update, as being seen was.
  camera.object.SetAngles({0, 180, 0});
  Frame();
  EXPECT_EQ(heard(), "frame late unseen ");
  DestroyNow(&object);
  EXPECT_EQ(heard(), "off gone ");
}

TEST_F(TestScreen, EveryFrameRaisesTheUpdateEvent) {
  Object& object = Object::Create("Thing");
  int32_t first = 0, second = 0;
  UIUpdateEventListener::Get(object).updateEvent.Add([&] { first++; });
  UIUpdateEventListener::Get(object).updateEvent.Add([&] { second++; });
  Frame(3);
  Destroy(&object);
  Frame(2);
  // Destroy takes effect at the end of the next frame, so that one still counts: three frames and
  // one more.
  EXPECT_EQ(first, 4);
  EXPECT_EQ(second, 4);
}

TEST_F(TestScreen, ButtonsOfARowAppearOneAfterTheOther) {
  auto& row = Object::Create("Row").Add<UIButtonAnimationComponent>();
  for (int32_t i = 0; i < 3; i++) {
    Object& button = Object::Create("Button", &row.object);
    button.SetActive(false);
    auto& motion = button.Add<PositionTweener>();
    motion.to = {100, 0, 0};
    motion.duration = 0.1f;
    // The tweens start disabled, so a button doesn't move before the row sets it going.
    motion.SetEnabled(false);
    row.sprites.emplace_back(&button);
  }
  auto shown = [&] { return std::ranges::count_if(row.sprites, [](auto& b) { return b->IsActive(); }); };
  Frame();
  EXPECT_EQ(shown(), 0);
  row.Play();
  for (int32_t count : {1, 2, 3}) {
    Frame();
    EXPECT_EQ(shown(), count);
    // One frame shows a button and five more show no other, so a new one is due every sixth frame.
    Frame(5);
    EXPECT_EQ(shown(), count) << "the next one comes too early";
  }
  Pass(0.3);
  EXPECT_FALSE(row.IsPlaying());
  for (Object* button : row.sprites) EXPECT_EQ(button->LocalPosition(), Vector3(100, 0, 0));

  // From now on they move together.
  row.Recover();
  Pass(0.2);
  for (Object* button : row.sprites) EXPECT_EQ(button->LocalPosition(), Vector3(0));
  row.Play();
  // This is shorter than one tween and too short for the steps of the first time, so the third
  // button can have moved only if they start together.
  Pass(0.06);
  for (Object* button : row.sprites) EXPECT_GT(button->LocalPosition().x, 0);
}

}  // namespace HotFix_Project
