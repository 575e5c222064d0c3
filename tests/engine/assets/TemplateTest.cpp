/*
 * Builds objects from templates written as markup and checks their fields, references, nested
 * templates and mistakes. A template is loaded into an original, and Instantiate() makes a copy
 * whose references must point into that copy. Faults in single elements are logged and the rest is
 * kept, whereas markup that isn't closed refuses the whole template. The last test makes sure that
 * size and depth have limits.
 */
#include <gtest/gtest.h>

#include "engine/assets/ObjectReader.h"
#include "engine/assets/Resources.h"
#include "engine/base/Clock.h"
#include "engine/base/Files.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/scene/Fields.h"
#include "engine/scene/World.h"
#include "tests/engine/assets/ContentFolder.h"

using namespace Engine;

namespace {

// Has a field for text, colour, object, component, list and asset, so one element can try each way
// of reading a value. Describe() ties the names of the attributes to the members.
class Badge : public Component {
 public:
  std::string text = "plain";
  Color color;
  Ref<Object> target;
  Ref<Badge> partner;
  std::vector<Ref<Object>> others;
  Ref<TextAsset> words;

  void Describe(Fields& fields) override {
    fields("text", text);
    fields("color", color);
    fields("target", target);
    fields("partner", partner);
    fields("others", others);
    fields("words", words);
  }
};

class Templates : public testing::Test {
 protected:
  Templates() {
    Time().UseManual();
    RegisterComponent<Badge>("Badge");
  }
  ~Templates() override { ResetGlobals(); }

  ContentFolder content;
};

}  // namespace

TEST_F(Templates, FillObjectsFieldsAndReferences) {
  content.Add("text", "Res/Words", "hello");
  // Paths start at the object that holds the component: "Body/Icon" goes down from Panel, while
  // "../Foot" goes up from Body and down to its neighbour. For a component field such as partner,
  // the path names the object and the Badge on it is taken.
  content.Add("template", "Res/Prefabs/Panel", R"(
    <object name="Panel" tag="Main" layer="5" position="1 2 3" rotation="0 90 0" scale="2 2 2">
      <Badge text="a &lt; b" color="#FF000080" target="Body/Icon" partner="Body" others="Body; Body/Icon"
             words="Res/Words.txt"/>
      <object name="Body" active="false">
        <Badge enabled="false" target="../Foot" partner=".."/>
        <object name="Icon" layer="9"/>
      </object>
      <object name="Foot"/>
    </object>)");
  content.Use();
  Template* panel = Resources::Load<Template>("Res/Prefabs/Panel.prefab");
  ASSERT_TRUE(panel);
  Object& copy = panel->Instantiate();
  EXPECT_EQ(copy.name, "Panel(Clone)");
  EXPECT_EQ(copy.tag, "Main");
  EXPECT_EQ(copy.LocalPosition(), Vector3(1, 2, 3));
  EXPECT_EQ(copy.LocalScale(), Vector3(2));
  // Compared with a margin, since angles that have been through a rotation needn't come back
  // exactly.
  EXPECT_NEAR(copy.LocalAngles().y, 90, 1e-3);
  Object* body = copy.FindChild("Body");
  // Body names no layer and takes 5 from Panel; Icon has its own and keeps 9.
  EXPECT_EQ(body->layer, 5);
  EXPECT_EQ(body->Child(0)->layer, 9);
  EXPECT_FALSE(body->IsActive());
  Badge* badge = copy.Get<Badge>();
  EXPECT_EQ(badge->text, "a < b");
  EXPECT_EQ(badge->color, Color::FromBytes(255, 0, 0, 128));
  EXPECT_EQ(badge->target, body->Child(0));
  EXPECT_EQ(badge->partner, body->Get<Badge>());
  // The semicolon parts the paths, and the order in the list is kept.
  EXPECT_EQ(badge->others, (std::vector<Ref<Object>>{body, body->Child(0)}));
  EXPECT_EQ(badge->words->Text(), "hello");
  EXPECT_EQ(body->Get<Badge>()->target, copy.FindChild("Foot"));
  EXPECT_EQ(body->Get<Badge>()->partner, badge);
  EXPECT_FALSE(body->Get<Badge>()->IsEnabled());
}

TEST_F(Templates, HoldOtherTemplatesAndChangeThem) {
  content.Add("template", "Button", R"(
    <object name="Button" layer="3">
      <Badge text="button" target="Label"/>
      <object name="Label"><Badge/></object>
      <object name="Model" layer="8"/>
    </object>)");
  // Inside a template element, a component or child that the Button already has is changed, and
  // one that it lacks is added. The second Button is left as it is, to show that changes to the
  // first don't reach it.
  content.Add("template", "Panel", R"(
    <object name="Panel" layer="5">
      <Badge others="ok/Label; ok/Extra"/>
      <template path="Button" name="ok" position="0 -80 0">
        <Badge text="accept"/>
        <object name="Label" position="1 0 0"><Badge text="OK"/></object>
        <object name="Extra"/>
      </template>
      <template path="Button"/>
    </object>)");
  content.Use();
  Object& panel = Resources::Load<Template>("Panel")->Instantiate();
  Object* ok = panel.FindChild("ok");
  // Label and Model come from the Button and Extra is new. Label is found by its name, or there
  // would be four.
  ASSERT_EQ(ok->ChildCount(), 3);
  EXPECT_EQ(ok->Get<Badge>()->text, "accept");
  // The path was written within Button and has to lead to the Label of this very copy.
  EXPECT_EQ(ok->Get<Badge>()->target, ok->Child(0));
  EXPECT_EQ(ok->Child(0)->Get<Badge>()->text, "OK");
  EXPECT_EQ(ok->Child(0)->LocalPosition().x, 1);
  EXPECT_EQ(panel.Get<Badge>()->others[1], ok->FindChild("Extra"));
  EXPECT_EQ(ok->layer, 5) << "it takes the layer of where it stands";
  EXPECT_EQ(ok->FindChild("Model")->layer, 8) << "but what had one of its own keeps it";
  EXPECT_EQ(panel.Child(1)->name, "Button");
  EXPECT_EQ(panel.Child(1)->Get<Badge>()->text, "button");
}

TEST_F(Templates, TellEachMistakeByItsLineAndKeepTheRest) {
  // Loading this asks for Circle while Circle is still being read. It must end with a message, and
  // the outer object remains.
  content.Add("template", "Circle", R"(<object><template path="Circle"/></object>)");
  content.Add("template", "Panel", R"(<object name="Panel">
    <Badge text="kept"
           color="red"
           size="4"/>
    <Bagde/>
    <object layer="40" name="child" position="1 2"/>
    <widget/>
    <template path="Nowhere"/>
    <object name="last"><Badge target="../lost"/></object>
  </object>)");
  content.Add("template", "Broken", "<object>\n<object>\n</object>");
  content.Use();
  LogCapture log;
  Template* panel = Resources::Load<Template>("Panel");
  ASSERT_TRUE(panel);
  EXPECT_EQ(panel->original->Get<Badge>()->text, "kept");
  // These are "child", which stays despite its wrong layer and position, and "last". The unknown
  // element and the missing template leave nothing behind.
  EXPECT_EQ(panel->original->ChildCount(), 2);
  // The first number is the file in the content folder, the second the line in it. Panel was added
  // second, so "2:3" is its third line, where the colour stands.
  for (const char* mistake :
       {"2:3: Badge.color: \"red\" is not a colour", "2:4: Badge.size: There is no such field",
        "2:5: There is no component <Bagde>", "2:6: Layers run from 0 to 31",
        "2:6: object.position: \"1 2\" is not three numbers", "2:7: <widget> is neither",
        "2:8: There is no resource \"Nowhere\"", "2:9: Badge.target: There is no object \"../lost\""})
    EXPECT_TRUE(log.Contains(mistake)) << mistake;
  EXPECT_FALSE(Resources::Load<Template>("Broken"));
  // The third file, at its third line: the inner object is closed there and the outer one never
  // is.
  EXPECT_TRUE(log.Contains("3:3: "));
  EXPECT_TRUE(Resources::Load<Template>("Circle"));
  EXPECT_TRUE(log.Contains("needs itself"));
}

TEST_F(Templates, CannotGrowBeyondAllBounds) {
  std::string inner = "<object/>";
  // Each level holds ten of the one before: level0 has 10 inner objects, level1 has 100, and
  // level11 would have a million million. The files stay tiny, so only a count of the objects made
  // can stop it.
  for (int level = 0; level < 12; level++) {
    std::string text = "<object>";
    for (int i = 0; i < 10; i++) text += inner;
    content.Add("template", "level" + std::to_string(level), text + "</object>");
    inner = "<template path=\"level" + std::to_string(level) + "\"/>";
  }
  std::string deep;
  // With 50,000 objects this stays below the limit of 100,000, so it is the depth alone that must
  // be caught.
  for (int i = 0; i < 50'000; i++) deep += "<object>";
  for (int i = 0; i < 50'000; i++) deep += "</object>";
  content.Add("template", "deep", deep);
  content.Use();
  LogCapture log;
  EXPECT_TRUE(Resources::Load<Template>("level11"));
  EXPECT_TRUE(log.Contains("more than 100000 objects"));
  EXPECT_TRUE(Resources::Load<Template>("deep"));
  EXPECT_TRUE(log.Contains("nested too deep"));
}
