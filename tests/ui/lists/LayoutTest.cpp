/*
 * Builds parents with bare children, lets a layout component arrange them and compares the rounded
 * local positions as text. A circle and a percent grid are checked alone; a grid inside a table is
 * checked for passing its growth on to the outer layout within the same frame. The last test fills
 * a property line of which only the name label is set. Where a frame is run, the layout's fields
 * are set before it, because the expected places appear with that frame.
 */
#include "ListScreen.h"
#include "engine/kit/Label.h"
#include "ui/lists/Layouts.h"
#include "ui/lists/PropertyLabels.h"
#include "ui/lists/UIBaseListComponent.h"

namespace HotFix_Project {

class LayoutTest : public ListScreen {
 protected:
  template <class Layout>
  Layout& Make(int32_t children) {
    Object& parent = Object::Create("Layout", &root.object);
    // The children come before the layout, so they are already there when the component is added.
    for (int32_t i = 0; i < children; i++) Object::Create("Child", &parent);
    return parent.Add<Layout>();
  }
  static std::string Places(const Object& parent) {
    std::string places;
    for (const Object* child : parent.Children()) {
      Vector3 place = child->LocalPosition();
      places += std::to_string(std::lround(place.x)) + "," + std::to_string(std::lround(place.y)) + " ";
    }
    return places;
  }
};

TEST_F(LayoutTest, ACircleBeginsAndRunsAsAsked) {
  using enum UICircle::StartPosition;
  using enum UICircle::Arrangement;
  auto& circle = Make<UICircle>(4);
  const struct {
    UICircle::StartPosition start;
    UICircle::Arrangement arrangement;
    bool correction;
    const char* places;
    // The z angle equals the direction from the centre to the child, counted counterclockwise from
    // the right: a second child at -200,0 has 180, one at -141,-141 has 225. The correction shifts
    // the start by half a step, here 45 degrees, which turns 200,0 into 141,-141.
    float angle;  // of the second child
  } cases[] = {
      {Top, Forward, false, "0,200 200,0 0,-200 -200,0 ", 0},
      {Top, Reverse, false, "0,200 -200,0 0,-200 200,0 ", 180},
      {Right, Forward, true, "141,-141 -141,-141 -141,141 141,141 ", 225},
      {Bottom, Reverse, false, "0,-200 200,0 0,200 -200,0 ", 0},
  };
  for (const auto& one : cases) {
    circle.startPosition = one.start;
    circle.arrangement = one.arrangement;
    circle.startPosCorrection = one.correction;
    circle.repositionNow = true;
    Frame();
    EXPECT_EQ(Places(circle.object), one.places);
    // The remainder folds the difference into -180 to 180, so 359.995 counts as near 0.
    EXPECT_NEAR(std::remainder(circle.object.Child(1)->LocalAngles().z - one.angle, 360), 0, 0.01);
  }
  circle.lookAtCenter = false;
  circle.object.SetLocalAngles({0, 0, 30});
  circle.ReSetRotation();
  EXPECT_NEAR(circle.object.Child(1)->Angles().z, 0, 0.01) << "the children stay upright";
}

TEST_F(LayoutTest, APercentGridPlacesThoseThatHaveAShare) {
  auto& grid = Make<UIPercentGrid>(4);
  grid.direction = UIPercentGrid::Direction::Bottom;
  grid.maxLength = 300;
  // The shares of 300 give 0, 150 and 300 downwards; the fourth child has no share and keeps its
  // 7,7.
  grid.percentList = {0, 0.5f, 1};
  grid.object.Child(3)->SetLocalPosition({7, 7, 0});
  Frame();
  EXPECT_EQ(Places(grid.object), "0,0 0,-150 0,-300 7,7 ");
}

TEST_F(LayoutTest, AnOuterLayoutFollowsTheInnerOne) {
  auto& outer = Make<Table>(0);
  outer.columns = 1;
  Object& holder = Object::Create("Holder", &outer.object);
  Widget& below = AddChild<Widget>(outer.object, "Below");
  below.SetRawPivot(Pivot::TopLeft);
  Grid& inner = holder.Add<Grid>();
  inner.maxPerLine = 1;
  inner.cellHeight = 100;
  Object& watch = Object::Create("Watch", &root.object);
  watch.SetActive(false);
  auto& relay = watch.Add<UpdateParentGridOrTable>();
  relay.selfLayouter = &inner;
  relay.parentLayouter = &outer;
  watch.SetActive(true);
  for (int32_t rows = 1; rows <= 3; rows++) {
    Widget& row = AddChild<Widget>(holder, "Row");
    row.SetRawPivot(Pivot::TopLeft);
    row.SetSize(100, 100);
    // Only the inner grid is asked for a layout; the relay has to carry it on to the table before
    // the frame ends.
    inner.repositionNow = true;
    Frame();
    EXPECT_EQ(below.object.LocalPosition().y, -100 * rows);
  }

  // What is hidden itself leaves its place; what is hidden with its parent comes back to it.
  auto& content = holder.Child(0)->Add<UIGridLayoutContentComponent>();
  content.grid = &inner;
  content.object.SetActive(false);
  Frame();
  EXPECT_EQ(below.object.LocalPosition().y, -200);
  content.object.SetActive(true);
  Frame();
  EXPECT_EQ(below.object.LocalPosition().y, -300);
  // Cleared first, so that the flag would show it if hiding the holder asked for a layout.
  inner.repositionNow = false;
  holder.SetActive(false);
  EXPECT_FALSE(inner.repositionNow);
}

TEST_F(LayoutTest, APropertyLineMayLackALabel) {
  Object& object = Object::Create("Line", &root.object);
  auto& line = object.Add<IconPropertyLabel>();
  line.nameLbl = &Add<Label>("Name", object);
  line.SetContent("sword", "Attack", "12");
  EXPECT_EQ(line.nameLbl->Text(), "Attack");
}

}  // namespace HotFix_Project
