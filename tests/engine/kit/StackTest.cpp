/*
 * Checks how rows and columns place the widgets they hold and how large the frame around them
 * becomes. AddStack makes a frame with a gap of 10 and a padding of 20, the tests put parts into
 * it and run Frame, which does the layout. PlaceOf and Places then turn the outcome into text, so
 * that one comparison shows the place and size of all parts at once.
 */
#include "engine/kit/Stack.h"

#include "KitScreen.h"
#include "engine/base/Text.h"
#include "engine/kit/Label.h"
#include "engine/kit/Style.h"

namespace Engine {

class StackTest : public KitScreen {
 protected:
  // "0,0 100x40": the left top corner, seen from the frame's, and the size.
  static std::string PlaceOf(const Widget& part) {
    // Corner 1 is the upper left one. World units are divided by the scale to get back to those of
    // the widget, and y changes its sign because it grows upwards in the world but downwards in
    // the text.
    Vector3 corner = part.WorldCorners()[1] - part.object.Parent()->Get<Widget>()->WorldCorners()[1];
    float scale = part.object.WorldScale().x;
    return ToText(std::round(corner.x / scale)) + "," + ToText(std::round(-corner.y / scale)) + " " +
           ToText(part.Width()) + "x" + ToText(part.Height());
  }
  static std::string Places(const Object& frame) {
    std::string places;
    for (const Object* child : frame.Children())
      places += (places.empty() ? "" : ", ") + PlaceOf(*child->Get<Widget>());
    return places;
  }
  template <class T>
  T& AddStack(const char* name, int32_t width, int32_t height, Object* parent = nullptr) {
    SpriteWidget& frame = AddBox<SpriteWidget>(name, {0, 0}, width, height, parent);
    frame.SetType(PictureWidget::Type::Sliced);
    T& stack = frame.object.Add<T>();
    stack.gap = 10;
    stack.padding = {20, 20};
    return stack;
  }
};

TEST_F(StackTest, ColumnsDivideWhatIsLeft) {
  Columns& line = AddStack<Columns>("Line", 510, 100);
  // A share of 0 keeps the part's own width. Of 510, the padding takes 40, two gaps 20 and the
  // icon 60; the 390 left are split 2 to 1 into 260 and 130.
  line.shares = {0, 2, 1};
  AddPicture("Icon", {0, 0}, 60, 40, &line.object);
  AddBox("Wide", {0, 0}, 10, 10, &line.object);
  AddBox("Narrow", {0, 0}, 10, 10, &line.object);
  Frame();
  // As high as the picture; the areas fill that.
  EXPECT_EQ(Places(line.object), "20,20 60x40, 90,20 260x40, 360,20 130x40");
  EXPECT_EQ(line.object.Get<Widget>()->Height(), 80);
  // A part that is switched off takes its gap along with it: 510 - 40 - 10 - 60 leaves 400 for the
  // other.
  line.object.Child(1)->SetActive(false);
  Frame();
  EXPECT_EQ(PlaceOf(*line.object.Child(2)->Get<Widget>()), "90,20 400x40");
}

TEST_F(StackTest, AFrameIsAsHighAsWhatItHoldsUnlessAPartTakesTheRest) {
  Rows& window = AddStack<Rows>("Window", 400, 600);
  window.head = 30;
  Rows& section = AddStack<Rows>("Section", 100, 300, &window.object);
  AddPicture("Picture", {0, 0}, 80, 50, &section.object);
  Widget& list = AddBox("List", {0, 0}, 10, 70, &window.object);
  Frame();
  // The head of 30 and the padding of 20 put the first part at 50. The section is as high as its
  // picture and padding, 50 + 40, so the list follows at 50 + 90 + 10.
  EXPECT_EQ(Places(window.object), "20,50 360x90, 20,150 360x70");
  EXPECT_EQ(PlaceOf(*section.object.Child(0)->Get<Widget>()), "140,20 80x50");
  EXPECT_EQ(window.object.Get<Widget>()->Height(), 240);
  window.shares = {0, 1};
  // Only the shares changed and no widget did, so the layout is asked for here; further down the
  // new heights are enough to bring it about.
  window.repositionNow = true;
  Frame();
  // The rest is counted from the 600 the window was made with, not from the 240 it had shrunk to:
  // 600 - 150 - 20 = 430.
  EXPECT_EQ(Places(window.object), "20,50 360x90, 20,150 360x430");
  section.object.Child(0)->Get<Widget>()->SetHeight(700);
  Frame();
  EXPECT_EQ(Places(window.object), "20,50 360x740, 20,800 360x2") << "it grows for what can't do with less";
  section.object.Child(0)->Get<Widget>()->SetHeight(50);
  window.shares = {};
  list.SetHeight(40);
  Frame();
  EXPECT_EQ(Places(window.object), "20,50 360x90, 20,150 360x40");
}

TEST_F(StackTest, TextsTakeTheirWordsWidthAndWrapWhereItIsTooLittle) {
  Columns& line = AddStack<Columns>("Line", 400, 100);
  line.shares = {1, 0};
  Label& name = AddBox<Label>("Name", {0, 0}, 10, 10, &line.object);
  Label& value = AddBox<Label>("Value", {0, 0}, 10, 10, &line.object);
  name.SetText("Riders");
  value.SetText("12");
  Frame();
  const int32_t two = value.Width();
  // 400 less the padding of 40 and one gap of 10. The value takes what its text needs and the name
  // gets the remainder, so the sum stays the same when the value grows.
  EXPECT_EQ(name.Width() + two, 350);
  value.SetText("1200");
  Frame();
  EXPECT_GT(value.Width(), two);
  EXPECT_EQ(name.Width() + value.Width(), 350);
  const int32_t oneLine = line.object.Get<Widget>()->Height();
  name.SetText(
      "Riders who came from the far north, over the hills, with the last snow on their hats and coats");
  Frame();
  EXPECT_GT(line.object.Get<Widget>()->Height(), oneLine + 15);
}

TEST_F(StackTest, AGroupIsAsLargeAsWhatItHoldsAndTheLastDirectionCounts) {
  Columns& line = AddStack<Columns>("Line", 400, 100);
  line.shares = {0, 1};
  Object& group = Object::Create("Group", &line.object);
  group.Add<Rows>().gap = 10;
  AddPicture("Icon", {0, 0}, 60, 40, &group);
  AddPicture("Icon", {0, 0}, 50, 40, &group);
  AddBox("Rest", {0, 0}, 10, 10, &line.object);
  Frame();
  // Without padding of its own, the group is as wide as its widest icon and 40 + 10 + 40 high. The
  // rest gets 360 - 60 - 10.
  EXPECT_EQ(Places(line.object), "20,20 60x90, 90,20 290x90");
  // A second stack on the same object overrules the first, and the icons now stand side by side:
  // 60 + 10 + 50.
  group.Add<Columns>().gap = 10;
  Frame();
  EXPECT_EQ(PlaceOf(*group.Get<Widget>()), "20,20 120x40");
}

TEST_F(StackTest, AWindowStaysOnTheScreenWhateverItHolds) {
  Style style;
  // The style names the sprite that windows have, and the frame below is given that very name.
  style.frames.window = "window";
  Style::Use(style);
  Rows& window = AddStack<Rows>("Window", 400, 600);
  window.object.Get<SpriteWidget>()->SetSpriteName("window");
  AddPicture("Tower", {0, 0}, 80, 3000, &window.object);
  Frame();
  const Corners corners = window.object.Get<Widget>()->WorldCorners();
  EXPECT_LT(root.object.PointToLocal(corners[1]).y, 540);
  EXPECT_GT(root.object.PointToLocal(corners[0]).y, -540);
}

TEST_F(StackTest, WhatHasAnchorsStandsOutsideOfTheOrder) {
  Rows& window = AddStack<Rows>("Window", 400, 600);
  Widget& plate = AddBox("Plate", {0, 0}, 100, 30, &window.object);
  // Ties the upper edge to 15 above that of the window, which Places shows as -15. It follows when
  // the window shrinks from 600 to 90.
  plate.topAnchor = {&window.object, 1, 15};
  AddPicture("Picture", {0, 0}, 80, 50, &window.object);
  Frame();
  // The picture stands at 20 as if it were alone: the plate takes neither room nor a gap.
  EXPECT_EQ(Places(window.object), "150,-15 100x30, 160,20 80x50");
  EXPECT_EQ(window.object.Get<Widget>()->Height(), 90);
}

}  // namespace Engine
