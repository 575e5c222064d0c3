/*
 * Drives the pool that lends copies of a template object, takes them back and lends them again. A
 * loan starts with Spawn, whose record holds the copy in go, and ends with Recycle, which puts the
 * copy below HideRoot to wait. The pool is one shared instance, so the fixture resets the globals
 * after each test, and time moves by Pass alone.
 */
#include <gtest/gtest.h>

#include "Code/Framework/scene/GameInstance.h"
#include "engine/scene/Timer.h"
#include "ui/effects/ObjectPoolManager.h"

namespace HotFix_Project {

using Engine::Object;
using Engine::Ref;

class PoolTest : public testing::Test {
 protected:
  PoolTest() { Engine::Time().UseManual(); }
  ~PoolTest() override { Engine::ResetGlobals(); }

  // The condition is never met, so the loop runs for the full number of seconds.
  static void Pass(double seconds) {
    Engine::Loop().RunUntil([] { return false; }, seconds);
  }

  static ObjectPoolManager& Pool() { return ObjectPoolManager::Instance(); }
  Object& coin = Object::Create("Coin");
};

TEST_F(PoolTest, CopyComesBackToItsOwnListWithWhatWasAttached) {
  auto lent = Pool().Spawn(7, "row", &coin);
  Ref<Object> copy = lent->go;
  EXPECT_EQ(copy->name, "Coin");
  int32_t rings = 0;
  // The timer hangs on the copy and is due after 0.1 s. The copy goes back before that, and a
  // whole second later it still hasn't rung.
  Engine::CallAfter(copy.Get(), 0.1, [&] { rings++; });

  Pool().Recycle(7, "row", copy, std::string("window"));
  EXPECT_EQ(copy->Parent(), &GameInstance::HideRoot());
  Pass(1);
  EXPECT_EQ(rings, 0) << "a timer outlived its loan";

  // Other lists of equally named templates never get it.
  EXPECT_NE(Pool().Spawn(7, "cell", &coin)->go, copy);
  EXPECT_NE(Pool().Spawn(8, "row", &coin)->go, copy);
  EXPECT_NE(Pool().Spawn(&coin)->go, copy);
  // No template is needed here, as this list has a copy waiting.
  auto again = Pool().Spawn(7, "row", nullptr);
  EXPECT_EQ(again->go, copy);
  EXPECT_EQ(std::any_cast<std::string>(again->obj), "window");
}

TEST_F(PoolTest, CopyIsTakenBackOnlyOnceAndOnlyByWhoLentIt) {
  Object& stranger = Object::Create("Coin");
  auto first = Pool().Spawn(&coin);
  Pool().Spawn(&coin);
  // An equal name isn't enough: the pool didn't lend this object, so it leaves it where it is.
  Pool().Recycle("", &stranger);
  EXPECT_EQ(stranger.Parent(), nullptr);

  Ref<Object> copy = first->go;
  Pool().Recycle("", copy);
  Pool().Recycle("", copy);
  EXPECT_EQ(Pool().Spawn(&coin)->go, copy);
  EXPECT_NE(Pool().Spawn(&coin)->go, copy) << "one copy has two borrowers";
  // An old record is no key to the new loan.
  Pool().GetObjectListCache("Coin", nullptr)->Recycle(first);
  EXPECT_EQ(copy->Parent(), &GameInstance::HideRoot());
  // Had the old record been accepted, the copy would be waiting again and come out here while the
  // second loan still runs.
  EXPECT_NE(Pool().Spawn(&coin)->go, copy);
}

TEST_F(PoolTest, TooManyLoansTakeBackTheOldest) {
  auto lent = Pool().SpawnList(1, "row", &coin, 35);
  // 35 loans fit into one list; the 36th takes back the first, and the second stays untouched.
  auto one = Pool().Spawn(1, "row", &coin);
  EXPECT_EQ(one->go, lent[0]->go) << "the oldest was taken back and lent again";
  EXPECT_EQ(lent[1]->go->Parent(), nullptr);

  Pool().RecyclePanelIdAllCacheObject(1);
  // A panel without loans is accepted, too.
  Pool().RecyclePanelIdAllCacheObject(2);
  for (auto& info : lent) EXPECT_EQ(info->go->Parent(), &GameInstance::HideRoot());
}

TEST_F(PoolTest, WaitingCopiesEndByAgeAndByNumber) {
  Ref<Object> old = Pool().Spawn(&coin)->go;
  Pool().Recycle("", old);
  Pass(25);
  EXPECT_TRUE(old);
  // 25 s of waiting are survived, 32 s are not.
  Pass(7);
  EXPECT_FALSE(old);
  EXPECT_TRUE(Pool().Spawn(&coin)->go);

  // One more than may wait: of 201 copies the first is destroyed and the second stays. The 0.1 s
  // is far too short for the limit by age.
  auto many = Pool().SpawnObjList(&coin, 201, "many");
  std::vector<Ref<Object>> copies(many.begin(), many.end());
  Pool().RecycleList("many");
  Pass(0.1);
  EXPECT_FALSE(copies[0]);
  EXPECT_TRUE(copies[1]);
}

TEST_F(PoolTest, ListOutlivesItsTemplateAndItsCopies) {
  Ref<Object> copy = Pool().Spawn(&coin)->go;
  Pool().Recycle("", copy);
  Engine::DestroyNow(copy);
  Engine::DestroyNow(&coin);
  // Both the waiting copy and the template are dead, so the list has nothing to lend and says so
  // with null. A new template of the same name brings it back to work.
  EXPECT_EQ(Pool().GetObjectListCache("Coin", nullptr)->Spawn(), nullptr);
  EXPECT_TRUE(Pool().Spawn(&Object::Create("Coin"))->go);
  EXPECT_EQ(Pool().Spawn(nullptr), nullptr);
}

TEST_F(PoolTest, PlaceholdersAreEmptyAndWaitSwitchedOff) {
  auto carrier = Pool().SpawnEmptySceneObject();
  EXPECT_EQ(carrier->go->name, "EmptySceneObject");
  EXPECT_FALSE(carrier->go->IsActive());
  Ref<Object> first = carrier->go;
  Pool().RecycleEmptySceneObject(first);
  EXPECT_EQ(Pool().SpawnEmptySceneObject()->go, first);
}

}  // namespace HotFix_Project
