/*
 * Checks how names lead to files, how often a file is held in memory, and what happens when a
 * name, a file or a scene isn't there. Synchronous loads answer at once, while asynchronous ones
 * are ended by a later frame, which Step() brings about on a clock moved by hand. The scene test
 * follows references across a switch to see what goes, what stays, and when.
 */
#include "engine/assets/Resources.h"

#include <gtest/gtest.h>

#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Timer.h"
#include "engine/scene/World.h"
#include "tests/engine/assets/ContentFolder.h"

using namespace Engine;

namespace {

class Holder : public Component {
 public:
  Ref<TextAsset> text;
  std::string found;

  void Describe(Fields& fields) override { fields("text", text); }
  // What stands beside it and below it takes part in the scene already.
  void OnCreate() override {
    for (const char* name : {"First/Below", "Second"}) found += Object::FindInScene(name) ? "yes " : "no ";
  }
};

class ResourcesTest : public testing::Test {
 protected:
  ResourcesTest() {
    Time().UseManual();
    RegisterComponent<Holder>("Holder");
  }
  ~ResourcesTest() override { ResetGlobals(); }
  // Pending loads and destroyed objects are dealt with in the frame, so tests look at them before
  // and after this call.
  void Step() {
    Time().Advance(0.1);
    Loop().RunFrame();
  }

  ContentFolder content;
};

}  // namespace

TEST_F(ResourcesTest, NamesFindTheirFilesAndNothingElse) {
  content.Add("text", "Res/Config/Level.bytes", "level");
  // It shares its path with the text above, whose ending doesn't count: the kind asked for decides
  // between them.
  content.Add("template", "Res/Config/Level", "<object/>");
  content.Add("text", "Res/Gone", "");
  // One line leads out of the folder, one is an absolute path and one has no tabs. Each costs an
  // error when the catalogue is read, hence the three.
  content.catalogue += "text\tRes/Outside\t../outside\ntext\tRes/Root\t/etc/passwd\nbroken\n";
  LogCapture log;
  content.Use();
  EXPECT_EQ(log.Count(LogKind::Error), 3);
  // Files are numbered as they are added, so this is Res/Gone. Its line stays in the catalogue,
  // and the lack shows only on loading.
  std::filesystem::remove(content.path / "3");

  TextAsset* text = Resources::Load<TextAsset>("Res/Config/Level");
  ASSERT_TRUE(text);
  EXPECT_EQ(text->Text(), "level");
  EXPECT_EQ(Resources::Load<TextAsset>("res/config/LEVEL.txt"), text);
  EXPECT_EQ(Resources::Load<Template>("Res/Config/Level.prefab")->name, "Level");
  // From here on the old pointer must not be used; the next load has to build the asset again.
  Resources::Unload(text);
  EXPECT_EQ(Resources::Load<TextAsset>("Res/Config/Level")->Text(), "level");

  log.lines.clear();
  for (const char* missing : {"Res/Outside", "Res/Root", "Res/Gone", "Res/Config", "", "../../etc/passwd"})
    EXPECT_FALSE(Resources::LoadAny(missing)) << missing;
  EXPECT_EQ(log.Count(LogKind::Error), 6) << "one line for each";
}

TEST_F(ResourcesTest, AFileIsInMemoryOnceByWhateverPath) {
  content.Add("text", "Res/Words", "hello");
  // The file "1" is the one just added, now under a second path.
  content.catalogue += "text\tRes/Prefabs/Words\t1\n";
  content.Use();
  TextAsset* text = Resources::Load<TextAsset>("Res/Words");
  EXPECT_EQ(Resources::Load<TextAsset>("Res/Prefabs/Words"), text);
  // Unloading by one path must also clear the other, or the next line would get an asset that is
  // gone.
  Resources::Unload(text);
  EXPECT_EQ(Resources::Load<TextAsset>("Res/Prefabs/Words")->Text(), "hello");
}

TEST_F(ResourcesTest, WhatTheFolderLacksCanBeMade) {
  auto provide = [](const char* path) {
    Resources::Provide("text", path, []() -> Asset& {
      TextAsset& made = *new TextAsset;
      made.bytes = {'m', 'a', 'd', 'e'};
      return made;
    });
  };
  // Both are offered before the folder is set. For Res/Here the file wins; only Res/Missing is
  // made.
  provide("Res/Here");
  provide("Res/Missing");
  content.Add("text", "Res/Here", "file").Use();
  EXPECT_EQ(Resources::Load<TextAsset>("Res/Here")->Text(), "file");
  TextAsset* made = Resources::Load<TextAsset>("Res/Missing.txt");
  ASSERT_TRUE(made);
  EXPECT_EQ(made->Text(), "made");
  auto loading = Resources::LoadAsync("Res/Missing");
  Step();
  // The same object as before: what was made is kept and not made a second time.
  EXPECT_EQ(loading->result, made);
}

TEST_F(ResourcesTest, AsynchronousLoadsEndInALaterFrame) {
  content.Add("text", "Words", "hello").Use();
  auto loading = Resources::LoadAsync("Words");
  auto missing = Resources::LoadAsync("Nothing");
  EXPECT_FALSE(loading->done);
  // Set up after the requests, as the missing name is reported only in the frame that ends them.
  LogCapture log;
  Step();
  ASSERT_TRUE(loading->done);
  EXPECT_EQ(loading->progress, 1);
  EXPECT_EQ(loading->result, Resources::LoadAny("Words"));
  EXPECT_TRUE(missing->done);
  EXPECT_FALSE(missing->result);
  EXPECT_EQ(missing->error, "There is no resource \"Nothing\"");
  EXPECT_TRUE(log.Contains(missing->error));

  // One that is started inside a frame waits for the next one, too.
  std::shared_ptr<Loading<Asset>> inside;
  // The posted call runs within the frame of the next Step(), so the load begins while that frame
  // is under way.
  PostToMainThread([&] { inside = Resources::LoadAsync("Words"); });
  Step();
  EXPECT_FALSE(inside->done);
  // Ends the load at once, without another frame.
  inside->Finish();
  EXPECT_TRUE(inside->result);
}

TEST_F(ResourcesTest, ScenesReplaceEachOther) {
  content.Add("scene", "Res/Scenes/City", R"(
    <scene>
      <object name="First"><Holder/><object name="Below"/></object>
      <object name="Second"><Holder text="Words"/></object>
    </scene>)");
  content.Add("scene", "Res/Scenes/Empty", "<scene/>");
  content.Add("text", "Words", "hello").Use();
  // A Ref turns false once its object is destroyed, which is how the checks below can ask about
  // it.
  Ref<Object> old = &Object::Create("old");
  Ref<Object> kept = &Object::Create("kept");
  KeepAcrossScenes(*kept);
  // It hangs on an object that survives, so only the change of scene itself can have ended it.
  TimerHandle timer = CallAfter(kept, 1, [] { FAIL() << "a timer outlived its scene"; });

  // The last part of Res/Scenes/City is enough to find it.
  ASSERT_TRUE(LoadScene("City"));
  EXPECT_TRUE(old) << "who switches the scene may stand in the old one";
  EXPECT_FALSE(old->IsActiveInScene());
  EXPECT_FALSE(timer.IsPending());
  EXPECT_EQ(Object::FindInScene("First")->Get<Holder>()->found, "yes yes ");
  EXPECT_EQ(Object::FindInScene("Second")->Get<Holder>()->text->Text(), "hello");
  Step();
  EXPECT_FALSE(old);
  EXPECT_TRUE(kept);

  LogCapture log;
  EXPECT_FALSE(LoadScene("Nowhere"));
  auto loading = LoadSceneAsync("Res/Scenes/Empty");
  EXPECT_TRUE(Object::FindInScene("First"));
  Step();
  EXPECT_TRUE(loading->done);
  EXPECT_FALSE(loading->error.empty()) << "an empty scene is a mistake";
  // Neither the unknown scene nor the empty one has cleared the scene that was there.
  EXPECT_TRUE(Object::FindInScene("First"));
}
