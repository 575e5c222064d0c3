#include "KitScreen.h"
#include "demo/PlainScreens.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/kit/Containers.h"
#include "engine/kit/Controls.h"
#include "engine/kit/InputField.h"
#include "engine/kit/Label.h"
#include "engine/kit/PartsOf.h"
#include "engine/kit/ScrollView.h"
#include "engine/kit/Style.h"
#include "engine/kit/TemplateMaker.h"
#include "tests/Content.h"

namespace Engine {

// Screens as they are made from their parts, with the client's own content.
class MadeTemplateTest : public KitScreen {
 protected:
  MadeTemplateTest() { Resources::SetFolder(CONTENT); }

  Vector4 PlaceOf(const Widget& widget) const {
    Corners corners = widget.WorldCorners();
    return {Vector2(root.object.PointToLocal(corners[0])), Vector2(root.object.PointToLocal(corners[2]))};
  }
  // Of the screen, or the view that a widget is scrolled in.
  Vector4 AreaAround(const Widget& widget) const {
    const DrawPanel& view = *widget.Panel();
    if (!view.HasClipping()) return Vector4(-root.Size() / 2.0f, root.Size() / 2.0f);
    Vector4 area = view.ClearArea();
    return {Vector2(root.object.PointToLocal(view.object.PointToWorld({Vector2(area), 0}))),
            Vector2(root.object.PointToLocal(view.object.PointToWorld({area.z, area.w, 0})))};
  }
  Vector4 SeenOf(const Widget& widget) const {
    Vector4 place = PlaceOf(widget), area = AreaAround(widget);
    return {glm::max(Vector2(place), Vector2(area)),
            glm::min(Vector2(place.z, place.w), Vector2(area.z, area.w))};
  }
  static float Overlap(const Vector4& a, const Vector4& b) {
    Vector2 low = glm::max(Vector2(a), Vector2(b)), high = glm::min(Vector2(a.z, a.w), Vector2(b.z, b.w));
    return std::min(high.x - low.x, high.y - low.y);
  }
  // What a person would complain about.
  void ExpectFinished(Object& screen) {
    std::vector<const Widget*> touched;
    for (const Label* label : screen.GetAllBelow<Label>()) {
      SCOPED_TRACE(label->object.Path() + " \"" + label->Text() + "\"");
      EXPECT_EQ(Replace(label->ProcessedText(), "\n", " "), label->Text()) << "is cut off";
      EXPECT_GE(label->FinalFontSize(), Style::Current().sizes.small);
    }
    for (const BoxCollider* area : screen.GetAllBelow<BoxCollider>()) {
      const Object& object = area->object;
      if (object.Get<DragScrollView>()) continue;
      SCOPED_TRACE(object.Path());
      const Widget* widget = object.Get<Widget>();
      bool saysWhatItIs = object.GetBelow<Label>() || object.Parent()->GetBelow<Label>();
      EXPECT_TRUE(saysWhatItIs || object.name.starts_with("close"));
      for (const Widget* other : touched)
        if (!object.IsBelow(&other->object)) {
          EXPECT_LT(Overlap(SeenOf(*widget), SeenOf(*other)), 1) << "lies on " << other->object.Path();
        }
      touched.push_back(widget);
    }
    std::vector<Label*> labels = screen.GetAllBelow<Label>();
    for (size_t i = 0; i < labels.size(); i++)
      for (size_t k = 0; k < i; k++)
        EXPECT_LT(Overlap(SeenOf(*labels[i]), SeenOf(*labels[k])), 1)
            << labels[i]->Text() << " lies on " << labels[k]->Text();
    for (ScrollView* view : screen.GetAllBelow<ScrollView>()) {
      EXPECT_NEAR(view->ContentBounds().Maximum().y, view->Panel()->ClearArea().w, 1)
          << view->object.Path() << " does not begin at its top";
    }
    for (const Widget* widget : screen.GetAllBelow<Widget>()) {
      if (!widget->MainTexture()) continue;  // shows nothing itself
      SCOPED_TRACE(widget->object.Path());
      Vector4 place = PlaceOf(*widget), area = AreaAround(*widget);
      if (widget->Panel()->object.Get<ScrollView>()) area.y = -1e6f;  // a person can scroll down
      EXPECT_TRUE(place.x >= area.x - 1 && place.z <= area.z + 1 && place.w <= area.w + 1 &&
                  place.y >= area.y - 1)
          << "is not all in sight";
    }
  }
};

TEST_F(MadeTemplateTest, ScreensAreFinishedAtEveryAspect) {
  LogCapture log;
  for (const HotFix_Project::PlainScreen& screen : HotFix_Project::PlainScreens()) {
    Template& made = MakeTemplate(screen.name, screen.shape, screen.bindings);
    EXPECT_EQ(CheckTemplate(*made.original, screen.bindings), std::vector<std::string>());
    for (Vector2Int size : {Vector2Int(1024, 768), Vector2Int(1920, 1080), Vector2Int(2560, 1080)}) {
      SCOPED_TRACE(screen.name + " " + ToText(size.x));
      SetScreen(size.x, size.y);
      Object& shown = made.Instantiate(&panel.object);
      shown.SetLayerBelow(interfaceLayer);
      Frame();
      std::vector<Widget*> widgets = shown.GetAllBelow<Widget>();
      std::vector<Vector4> places;
      for (const Widget* widget : widgets) places.push_back(PlaceOf(*widget));
      Frame(5);
      for (size_t i = 0; i < widgets.size(); i++)
        EXPECT_LT(glm::length(PlaceOf(*widgets[i]) - places[i]), 1)
            << widgets[i]->object.Path() << " jumps after the first frame";
      ExpectFinished(shown);
      // A person may resize the window while the screen is open.
      SetScreen(1600, 1000);
      Frame(3);
      ExpectFinished(shown);
      DestroyNow(&shown);
    }
  }
  EXPECT_TRUE(log.lines.empty()) << log.lines[0].text;
}

// A window with three rows of which a grid knows nothing in advance.
TEST_F(MadeTemplateTest, RowsStandBelowEachOtherWhateverTheirHeight) {
  struct Window {
    Ref<Grid> rows, below;
  };
  struct Row {
    Ref<Label> text;
  };
  Object& shown = MakeTemplate("Window", TemplateShape::Screen, PartsOf<Window>).Instantiate(&root.object);
  Window window;
  BindParts(window, *shown.Get<TemplateParts>());
  Template& row = MakeTemplate("Row", TemplateShape::Row, PartsOf<Row>);
  std::vector<Widget*> rows;
  for (int i = 0; i < 3; i++) {
    Object& made = row.Instantiate(&window.rows->object);
    Row parts;
    BindParts(parts, *made.Get<TemplateParts>());
    if (i == 1)
      parts.text->SetText("A text that needs more than one line, because there is so much to tell in it");
    rows.push_back(made.Get<Widget>());
  }
  window.rows->repositionNow = true;
  Frame(6);
  float above = 1e9f;
  for (const Widget* each : rows) {
    Vector4 place = PlaceOf(*each);
    EXPECT_LE(place.w, above);
    above = place.y;
    EXPECT_GT(each->Width(), 1500) << "a row is as wide as there is room";
  }
  EXPECT_GT(rows[1]->Height(), rows[0]->Height());
  EXPECT_LT(PlaceOf(*window.below->object.Get<Widget>()).w, above);
}

struct Buttons {
  Ref<Button> first, second;
  std::vector<Ref<Label>> texts;
};

TEST_F(MadeTemplateTest, PartsAreFoundByNameAndWhatIsMissingIsTold) {
  Object& screen = Object::Create("Screen");
  TemplateParts& parts = screen.Add<TemplateParts>();
  Button &ok = Add<Button>("Ok", &screen), &no = Add<Button>("No", &screen);
  Label& text = Add<Label>("Text", &screen);
  parts.singleDataList = {{"second", &no.object}, {"other", &ok.object}};
  parts.multipleDataList = {{"texts", {&text.object, &ok.object, nullptr}}};
  EXPECT_EQ(CheckTemplate(screen, PartsOf<Buttons>),
            (std::vector<std::string>{"\"first\" is missing", "\"texts\" has no Engine.Label on Screen/Ok",
                                      "\"texts\" names no object"}));
  Buttons window;
  BindParts(window, parts);
  EXPECT_FALSE(window.first);
  EXPECT_EQ(window.second, &no);
  ASSERT_EQ(window.texts.size(), 3u);
  EXPECT_EQ(window.texts[0], &text);
  EXPECT_FALSE(window.texts[1]);
}

}  // namespace Engine
