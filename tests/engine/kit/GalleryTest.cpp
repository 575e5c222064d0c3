/*
 * Loads the gallery page from the content folder, opens its tabs at several aspects and uses its
 * controls by touch. The fixture loads the page and runs some frames, and the tests then find
 * parts by name and tap their middle. Two of the tests end by checking that nothing was logged on
 * the way, so trouble in a part that isn't looked at directly can show as well.
 */
#include "KitScreen.h"
#include "demo/ComponentTypes.h"
#include "engine/assets/Resources.h"
#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "engine/kit/Controls.h"
#include "engine/kit/InputField.h"
#include "engine/kit/Label.h"
#include "engine/kit/ScrollView.h"
#include "tests/Content.h"

namespace Engine {

// The gallery page, as ./run --page gallery shows it.
class GalleryTest : public KitScreen {
 protected:
  // The folders and the demo's types are set up before the page is instantiated, which relies on
  // both.
  GalleryTest() {
    TheDevice().streamingFolder = CONTENT + "/streaming";
    Resources::SetFolder(CONTENT);
    HotFix_Project::RegisterDemoTypes();
    page = &Resources::Load<Template>("pages/gallery")->Instantiate(&root.object);
    page->SetLayerBelow(interfaceLayer);
    Frame(5);
  }
  Object& Find(std::string_view name) const { return *page->FindBelow(name); }
  // A widget is met at its centre, as its object's position is its pivot and may lie on an edge.
  Vector2 PlaceOf(const Object& object) const {
    const Widget* widget = object.Get<Widget>();
    return Vector2(root.object.PointToLocal(widget ? widget->WorldCenter() : object.Position()));
  }
  void TapOn(const Object& object) const {
    Tap(PlaceOf(object));
    Frame(3);
  }

  // Created before the constructor's body runs, so it is there while the page loads.
  LogCapture log;
  Ref<Object> page;
};

TEST_F(GalleryTest, EveryTabOpensAtEveryAspect) {
  TabGroup& tabs = *page->GetBelow<TabGroup>();
  ASSERT_GE(tabs.pages.size(), 2u);
  // The list covers a narrow screen of 4:3, the usual 16:9 and a very wide one.
  for (Vector2Int size : {Vector2Int(1024, 768), Vector2Int(1920, 1080), Vector2Int(2560, 1080)}) {
    SetScreen(size.x, size.y);
    for (const Ref<Object>& shown : tabs.pages) {
      tabs.Select(shown->name);
      Frame(5);
      EXPECT_TRUE(shown->IsActiveInScene());
      EXPECT_GT(shown->GetAllBelow<Widget>().size(), 20u);
    }
  }
  // The message is only evaluated when the check fails, and then there is a first line to show.
  EXPECT_TRUE(log.lines.empty()) << log.lines[0].text;
}

TEST_F(GalleryTest, CopiesOfStyledPartsAreFinished) {
  const Object& accept = Find("Accept");
  accept.GetBelow<Label>()->SetText("Changed");
  Object& copy = Object::Clone(accept, accept.Parent());
  Frame(2);
  // A copy that built its parts once more would have two labels, or lose the changed text.
  ASSERT_EQ(copy.GetAllBelow<Label>(true).size(), 1u);
  EXPECT_EQ(copy.GetBelow<Label>()->Text(), "Changed");
}

TEST_F(GalleryTest, AFingerCanDoEverythingOnIt) {
  auto text = [&](std::string_view name) { return Find(name).Get<Label>()->Text(); };
  TapOn(Find("Accept"));
  EXPECT_EQ(text("Told"), "Accept, press number 1");
  TapOn(Find("Held"));
  EXPECT_EQ(text("Told"), "Accept, press number 1");

  TapOn(Find("Sound"));
  EXPECT_TRUE(Find("Sound").Get<Toggle>()->Value());
  TapOn(Find("Archers"));
  EXPECT_FALSE(Find("Riders").Get<Toggle>()->Value());

  const Object& volume = Find("Volume");
  Press(PlaceOf(volume));
  // The finger leaves the slider upwards and still moves it. Far beyond its left end the value
  // stays at 0, which the label and the loading bar both follow.
  Move(PlaceOf(volume) + Vector2(-40, 60));
  Move(PlaceOf(volume) + Vector2(-500, 60));
  Release();
  EXPECT_EQ(text("Share"), "0%");
  EXPECT_EQ(Find("Loading").Get<ProgressBar>()->Value(), 0);

  // Looked up below its own section, since a plain name could occur elsewhere on the page.
  const Object& name = *Find("Inputs").FindBelow("Name");
  TapOn(name);
  Input().Type("征服者一二三四五六");
  Frame();
  // Nine letters were typed and seven are kept.
  EXPECT_EQ(name.Get<InputField>()->Value(), "征服者一二三四");

  const Object& store = Find("Store");
  TapOn(*store.FindBelow("Tabs")->FindChild("铁"));
  EXPECT_FALSE(store.FindChild("Pages/Wood")->IsActive());
  EXPECT_EQ(store.GetBelow<TabGroup>()->Selected(), 2);
  EXPECT_TRUE(log.lines.empty()) << log.lines[0].text;
}

}  // namespace Engine
