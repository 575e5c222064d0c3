/*
 * Checks the life of objects and components: the order of callbacks, cloning, destruction,
 * searching, sleeping and poses. Teller components write each callback into one shared story, and
 * functions hung on them act in the middle of a callback. Step moves the manual clock and runs one
 * frame, after which the story is compared.
 */
#include <gtest/gtest.h>

#include <thread>

#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Loop.h"
#include "engine/scene/World.h"

using namespace Engine;

namespace {

std::string story;

class Scene : public testing::Test {
 protected:
  Scene() {
    // The story is global and would carry over from the test before.
    story.clear();
    Time().UseManual();
  }
  ~Scene() override { ResetGlobals(); }
  void Step(double seconds = 0.1) {
    Time().Advance(seconds);
    Loop().RunFrame();
  }
};

// Tells its life in letters.
class Teller : public Component {
 public:
  std::string mark = "a";
  Ref<Object> target;
  Ref<Teller> partner;
  std::function<void()> onUpdate, onLate, onEnd;

  // Hands the mark and both references to the fields; the functions stay out.
  void Describe(Fields& fields) override {
    fields("mark", mark);
    fields("target", target);
    fields("partner", partner);
  }
  void OnCreate() override { Tell("create"); }
  void OnEnable() override { Tell("enable"); }
  void OnStart() override { Tell("start"); }
  void Update() override {
    Tell("update");
    if (onUpdate) onUpdate();
  }
  void LateUpdate() override {
    Tell("late");
    if (onLate) onLate();
  }
  // Tells who was switched off: "off" if it was this object itself, "disable" if its own switch is
  // still on, as when a parent goes inactive or the object is destroyed.
  void OnDisable() override { Tell(object.IsActive() ? "disable" : "off"); }
  void OnDestroy() override {
    Tell("destroy");
    if (onEnd) onEnd();
  }

 private:
  void Tell(const char* what) { story += mark + "." + what + " "; }
};

}  // namespace

TEST_F(Scene, CallbacksComeInTheirOrder) {
  Object& above = Object::Create("above");
  Teller& teller = Object::Create("child", &above).Add<Teller>();
  EXPECT_EQ(std::exchange(story, ""), "a.create a.enable ");
  Step();
  EXPECT_EQ(std::exchange(story, ""), "a.start a.update a.late ");
  above.SetActive(false);
  Step();
  // Switched off itself while its parent is off as well, so the parent's return wakes nothing and
  // the story gains no word.
  teller.object.SetActive(false);
  above.SetActive(true);
  EXPECT_EQ(std::exchange(story, ""), "a.disable ");
  teller.object.SetActive(true);
  teller.object.SetActive(false);
  EXPECT_EQ(std::exchange(story, ""), "a.enable a.off ");
  teller.object.SetActive(true);
  Step();
  // No second start: that comes once in a life, however often it is enabled.
  EXPECT_EQ(std::exchange(story, ""), "a.enable a.update a.late ");
  Ref<Teller> held = &teller;
  // Only marks the object. It still gets the whole next frame and is destroyed at the end of it,
  // after which the Ref is empty and throws when used.
  Destroy(&above);
  EXPECT_TRUE(held);
  Step();
  EXPECT_EQ(std::exchange(story, ""), "a.update a.late a.disable a.destroy ");
  EXPECT_FALSE(held);
  EXPECT_THROW(held->mark.clear(), std::logic_error);
}

TEST_F(Scene, WhatIsMadeInAnUpdateStartsBeforeItIsDrawn) {
  Teller& maker = Object::Create().Add<Teller>();
  Step();
  story.clear();
  maker.onUpdate = [] { Object::Create().Add<Teller>().mark = "b"; };
  Step();
  // The new one is created and enabled as "a", because its mark is set only after Add has
  // returned. It starts before the late updates but gets no update in this frame.
  EXPECT_EQ(story, "a.update a.create a.enable b.start a.late b.late ");

  story.clear();
  maker.onUpdate = nullptr;
  maker.onLate = [] { Object::Create().Add<Teller>().mark = "c"; };
  Step();
  // One made during the late updates is still started and gets its own late update in the same
  // frame.
  EXPECT_EQ(story, "a.update b.update a.late a.create a.enable b.late c.start c.late ");
}

TEST_F(Scene, LateUpdatesEndThoughEachMakesTheNext) {
  std::function<void()> make = [&] { Object::Create().Add<Teller>().onLate = make; };
  make();
  Step();
  // One object's life up to its late update takes 33 letters, so this allows about thirty of them
  // in a frame. Without a limit the frame would never end.
  EXPECT_LT(story.size(), 1000u);
}

TEST_F(Scene, AnErrorEndsOneCallbackOnly) {
  LogCapture log;
  Object::Create().Add<Teller>().onUpdate = [] { throw std::runtime_error("broken update"); };
  Object::Create().Add<Teller>().mark = "b";
  Step();
  EXPECT_NE(story.find("b.update"), std::string::npos);
  EXPECT_TRUE(log.Contains("broken update"));
}

TEST_F(Scene, ClonesKeepTheirReferencesInside) {
  Object& outside = Object::Create("outside");
  Object& original = Object::Create("original");
  Teller& first = original.Add<Teller>();
  Object& child = Object::Create("child", &original);
  Teller& second = child.Add<Teller>();
  first.target = &child;
  first.partner = &second;
  second.target = &outside;
  child.SetActive(false);

  Object& copy = Object::Clone(original, &outside);
  Teller* copied = copy.Get<Teller>();
  EXPECT_EQ(copy.name, "original(Clone)");
  // References to something inside the original now lead to its counterpart in the copy, while the
  // one to the outside stays as it was.
  EXPECT_EQ(copied->target, copy.Child(0));
  EXPECT_EQ(copied->partner, copy.Child(0)->Get<Teller>());
  EXPECT_EQ(copy.Child(0)->Get<Teller>()->target, &outside);
  EXPECT_FALSE(copy.Child(0)->IsActive());
  EXPECT_TRUE(copied->IsLive());
}

TEST_F(Scene, DestructionBearsWhatItsCallbacksDo) {
  Object& shelter = Object::Create("shelter");
  Object& dying = Object::Create("dying");
  Ref<Object> children[4];
  for (Ref<Object>& child : children) child = &Object::Create("child", &dying);
  // Too late: an object can't escape its own destruction by changing its parent. The same goes for
  // the last child below.
  dying.Add<Teller>().onEnd = [&] { dying.SetParent(&shelter); };
  // Runs while its siblings are still there: the second child is moved out and survives, the third
  // is destroyed at once, and the newcomer goes down with its parent.
  children[0]->Add<Teller>().onEnd = [&] {
    children[1]->SetParent(&shelter);
    DestroyNow(children[2]);
    Object::Create("late", &dying);
  };
  children[3]->Add<Teller>().onEnd = [&] { children[3]->SetParent(&shelter); };
  Destroy(&dying);
  Step();
  ASSERT_EQ(shelter.ChildCount(), 1);
  EXPECT_EQ(shelter.Child(0), children[1]);
  EXPECT_FALSE(children[0] || children[2] || children[3]);
  // Just the shelter is left, so neither the dying object nor the late child has become a root.
  EXPECT_EQ(TheWorld().Roots().size(), 1u);
}

TEST_F(Scene, SearchesFindTheSuccessorOfWhatHasItsName) {
  Object& above = Object::Create("above");
  // Destroyed only at the end of a frame, so it is still there during the searches, which must
  // pass over it.
  Destroy(&Object::Create("child", &above));
  Object& hidden = Object::Create("child", &above);
  hidden.SetActive(false);
  Object& shown = Object::Create("child", &above);
  EXPECT_EQ(above.FindChild("child"), &hidden);
  EXPECT_EQ(above.FindBelow("child"), &hidden);
  // A search through the scene skips inactive objects, unlike the two searches below a parent.
  EXPECT_EQ(Object::FindInScene("above/child"), &shown);
}

TEST_F(Scene, WhatSleepsRunsNothingUntilItIsCloned) {
  Object* sleeping;
  {
    // Objects made while this lives are asleep, and they stay so after the block has ended.
    World::Sleep sleep;
    sleeping = &Object::Create("template");
    sleeping->Add<Teller>();
  }
  Step();
  EXPECT_EQ(story, "");
  Object& awake = Object::Clone(*sleeping);
  EXPECT_EQ(story, "a.create a.enable ");
  // The sleeping template can't be found in the scene, but its clone can.
  EXPECT_EQ(Object::FindInScene("template"), nullptr);
  EXPECT_EQ(Object::FindInScene("template(Clone)"), &awake);
}

TEST_F(Scene, PosesFollowTheirParents) {
  Object& above = Object::Create("above");
  Object& below = Object::Create("below", &above);
  above.SetLocalPosition({10, 0, 0});
  above.SetLocalAngles({0, 90, 0});
  above.SetLocalScale(2);
  below.SetLocalPosition({0, 0, 1});
  // The turn by 90 degrees takes z to x and the scale doubles it: 10 + 2 * 1 = 12.
  EXPECT_NEAR(glm::distance(below.Position(), Vector3(12, 0, 0)), 0, 1e-5);
  // Keeps the pose in the world, so the parent's turn and scale move into the object's own values.
  below.SetParent(nullptr);
  EXPECT_NEAR(glm::distance(below.Position(), Vector3(12, 0, 0)), 0, 1e-5);
  EXPECT_NEAR(glm::distance(below.Forward(), Vector3(1, 0, 0)), 0, 1e-5);
  EXPECT_EQ(below.LocalScale(), Vector3(2));
  // With false the local values are kept instead, and the place in the world changes.
  below.SetParent(&above, false);
  EXPECT_NEAR(below.Position().x, 10 + 2 * below.LocalPosition().z, 1e-5);
  // A parent can't be put below its own child, as that would close a circle.
  EXPECT_THROW(above.SetParent(&below), std::logic_error);
}

TEST_F(Scene, PostedActionsRunAtTheStartOfAFrame) {
  // The first action posts a second one, and both have to run in the same frame before anything
  // starts. Joining the thread makes sure that the first is posted before the step.
  std::thread([] { PostToMainThread([] { PostToMainThread([] { story += "posted "; }); }); }).join();
  Object::Create().Add<Teller>();
  story.clear();
  Step();
  EXPECT_EQ(story, "posted a.start a.update a.late ");
}
