/*
 * Loads the list and row templates that screens share from the content folder and fills them with
 * names, then builds a talk whose rows differ in height. The content folder and the component
 * types are set up before anything is loaded. Rows are compared by their corners in world space,
 * and a choice is read from the selection event of the list.
 */
#include "demo/ComponentTypes.h"
#include "engine/assets/Resources.h"
#include "engine/kit/Containers.h"
#include "engine/kit/Label.h"
#include "engine/kit/ScrollView.h"
#include "tests/Content.h"
#include "tests/Screen.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/RowsOf.h"
#include "ui/lists/UIChatReuseTableListComponent.h"
#include "ui/panel/UIObject.h"

namespace HotFix_Project {

using namespace Engine;

struct PersonParts {
  Ref<Label> nameLabel, hintLabel;
};
class PersonRow : public RowOf<PersonParts, std::string> {
  void Show(std::string& name) override {
    nameLabel->SetText(name);
    hintLabel->SetText(name.size() > 3 ? "a member" : "");
  }
};

// The list that screens share, with the row for persons, as a template puts them together.
class SharedListTest : public TestScreen {
 protected:
  SharedListTest() {
    Resources::SetFolder(CONTENT);
    RegisterDemoTypes();
    Object& frame = AddPart("ScrollList", root.object);
    frame.Get<Widget>()->SetSize(600, 400);
    Object& row = AddPart("PlayerRow", frame);
    // The names must be those of the fields in PersonParts, as the row finds its labels by them.
    row.Add<UIObject>().singleDataList = {{"nameLabel", row.FindChild("Texts/Name")},
                                          {"hintLabel", row.FindChild("Texts/Hint")}};
    people = frame.Get<UIGridListComponent>();
    // The row comes from a template of its own, so the list has to be told of it before it gets
    // data.
    people->itemTemplate = &row;
    people->OnItemSelectChangeAction.Add(
        [this](int32_t, const Datum&, int32_t index, const Datum&) { chosen = index; });
  }
  static Object& AddPart(const std::string& name, Object& parent) {
    const std::string path = "Res/Templates/UI/Common/Component/" + name;
    Object& part = Resources::Load<Template>(path)->Instantiate(&parent);
    part.SetLayerBelow(interfaceLayer);
    return part;
  }
  // Hidden children are left out, so the count is that of the rows in sight.
  std::vector<Widget*> Rows() const {
    std::vector<Widget*> rows;
    for (const Object* row : people->container->object.Children())
      if (row->IsActive()) rows.push_back(row->Get<Widget>());
    return rows;
  }

  RowsOf<PersonRow> people;
  int32_t chosen = -1;
};

TEST_F(SharedListTest, FillsItsPlaceScrollsAndSaysWhenItIsEmpty) {
  people.Show(std::vector<std::string>{});
  Frame(3);
  EXPECT_TRUE(people->emptyHint->object.IsActive());

  people.Show(std::vector<std::string>{"Isolde", "Bo", "Hugo", "Mira", "Brand", "Ysmay"});
  Frame(3);
  EXPECT_FALSE(people->emptyHint->object.IsActive());
  std::vector<Widget*> rows = Rows();
  ASSERT_EQ(rows.size(), 6u);
  const float top = rows[0]->WorldCorners()[1].y;
  for (const Widget* row : rows) EXPECT_EQ(row->Width(), 600);
  // Corner 0 is the left bottom one and 1 the left top one: each row must end above the top of the
  // next.
  for (size_t i = 1; i < rows.size(); i++)
    EXPECT_GT(rows[i - 1]->WorldCorners()[0].y, rows[i]->WorldCorners()[1].y)
        << "they stand below each other";

  Press({0, -100});
  for (int32_t y = -80; y <= 100; y += 20) Move({0, y});
  Release();
  Frame(60);
  // Corners are in world space, so the 50 units are scaled as the root is. The finger goes up by
  // 200, well beyond that.
  EXPECT_GT(rows[0]->WorldCorners()[1].y, top + 50 * root.object.WorldScale().y);
  EXPECT_EQ(chosen, -1) << "a drag chooses nobody";
  Tap({0, -200});
  Frame(2);
  // The selected index follows the scrolled place: at the lower end of the list now lies the fifth
  // name.
  EXPECT_EQ(chosen, 4);
}

struct SpeechParts {
  Ref<Label> words;
};
class SpeechRow : public RowOf<SpeechParts, std::string> {
  void Show(std::string& text) override { words->SetText(text); }
};

TEST_F(SharedListTest, RowsMakeRoomForLongSpeeches) {
  // Hides the shared list, which would otherwise stand in the same place as the talk.
  people->object.SetActive(false);
  auto& view = Add<DrawPanel>("View").object.Add<ScrollView>();
  view.Panel()->SetClipping(DrawPanel::Clipping::Hard);
  view.Panel()->SetBaseClipRegion({0, 0, 600, 800});
  auto& talk = Add<UIChatReuseTableListComponent>("Talk", Vector2(0), view.object);
  Object& line = AddPart("Panel", root.object);
  Object& words = Object::Create("Words", &line);
  words.layer = interfaceLayer;
  words.Add<Label>().SetRole(TextRole::Text);
  // "words" is the field of SpeechParts that this label fills.
  line.Add<UIObject>().singleDataList = {{"words", &words}};
  line.SetActive(false);
  talk.scrollView = &view;
  talk.itemTemplate = &line;
  talk.ItemFactory = std::make_shared<ItemDataFactory<SpeechRow>>();
  std::string speech = "My lords";
  // Twenty times 37 letters make a speech of 748, which can't fit on one line of a view 600 wide.
  for (int i = 0; i < 20; i++) speech += ", and all who came from the far north";
  talk.SetDataList(MakeDataList(std::vector<std::string>{"Hail!", speech, "Well said."}));
  Frame(2);
  std::vector<Corners> lines;
  for (const Object* row : talk.object.Children()) lines.push_back(row->Get<Widget>()->WorldCorners());
  // The order of the children needn't be that on the screen, so the rows are sorted from the top
  // down before neighbours are compared.
  std::ranges::sort(lines, std::greater(), [](const Corners& corners) { return corners[1].y; });
  ASSERT_EQ(lines.size(), 3u);
  // Rows may touch but not overlap; 0.01 allows for rounding.
  for (size_t i = 1; i < lines.size(); i++) EXPECT_GE(lines[i - 1][0].y, lines[i][1].y - 0.01f);
}

}  // namespace HotFix_Project
