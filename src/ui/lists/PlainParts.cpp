/*
 * Builds ready-made objects for the parts that templates name: lists, groups of tabs, single tabs
 * and lines with values. Each maker adds the component to the object it is given, creates the
 * children that the component points to and fills in its fields from the current style.
 * RegisterPlainParts ties the makers to their component types. Recycling lists also get a helper
 * that measures rows in each LateUpdate and sets the size of the cells.
 */
#include "ui/lists/PlainParts.h"

#include "engine/base/Text.h"
#include "engine/kit/Containers.h"
#include "engine/kit/Controls.h"
#include "engine/kit/Label.h"
#include "engine/kit/ScrollView.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/kit/Style.h"
#include "engine/kit/TemplateMaker.h"
#include "engine/kit/Touching.h"
#include "ui/lists/PropertyLabels.h"
#include "ui/lists/UIBaseListComponent.h"
#include "ui/lists/UIReuseGridListComponent.h"
#include "ui/lists/UIToggleGroup.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

// Keeps a grid's cells as large as its rows, which know their height only when they show something. Until
// there is new data, cells don't shrink: that could bring back the high row whose leaving let them.
class CellsFitRows : public Component {
 public:
  // The list is added to the object after this component, so it is looked up at the start and not
  // on creation.
  void OnStart() override {
    object.Get<UIReuseGridListComponent>()->OnValidateDataDoneAction.Add({this, &CellsFitRows::OnNewData});
  }
  // A size counts only once it has lasted two frames, as the smaller of this frame and the last.
  // Say rows are 100 high when new data comes, then 60, 90, 90 and 50. The cells become 100 at
  // once, then 60, stay 60 while 90 is seen for the first time, grow to 90 and stay there.
  void LateUpdate() override {
    auto* list = object.Get<UIReuseGridListComponent>();
    Vector2 rows(0);
    for (const ItemDataPtr& item : list->ShowItemList())
      if (const Widget* row = item->Obj() ? item->Obj()->Get<Widget>() : nullptr)
        rows = glm::max(rows, Vector2(row->Width(), row->Height() + Style::Current().distances.gap / 2));
    // For one frame rows still have the height of what they showed before.
    if (!hasNewData) largest = glm::max(largest, glm::min(rows, rowsBefore));
    // Stored before the return below, so that the next frame can compare even when nothing changes
    // in this one.
    rowsBefore = rows;
    // The first frame after new data takes the rows as they are, since largest has just been
    // emptied. Reading the mark also clears it.
    Vector2 cell = std::exchange(hasNewData, false) ? rows : largest;
    // Zero means there is nothing to go by yet, such as no rows or rows seen for one frame only.
    // An unchanged size must not lay the list out again.
    if (cell == Vector2(0) || cell == Vector2(list->cellWidth, list->cellHeight)) return;
    list->cellWidth = cell.x;
    list->cellHeight = cell.y;
    list->ResetItemPos(false);
  }

 private:
  // Forgetting the largest size is what lets cells shrink; it happens only here.
  void OnNewData() {
    largest = Vector2(0);
    hasNewData = true;
  }
  Vector2 largest{0}, rowsBefore{0};
  bool hasNewData = false;
};

void MakeRecyclingList(Object& object, std::string_view) {
  object.Add<Widget>().SetRawPivot(Pivot::TopLeft);
  object.Add<CellsFitRows>();  // before the list fills its view
  // CellsFitRows reads this list without a check, so the two must stay on the same object.
  auto& list = object.Add<UIReuseGridListComponent>();
  list.scrollView = object.GetAbove<ScrollView>();
  list.columnLimit = 1;
}

template <class List>
void MakePlainList(Object& object, std::string_view) {
  // The top left pivot lets the content grow to the right and downwards from a fixed corner.
  object.Add<Widget>().SetRawPivot(Pivot::TopLeft);
  Flow& flow = object.Add<Flow>();
  flow.fillsView = true;
  flow.gap = Vector2(Style::Current().distances.gap / 2);
  List& list = object.Add<List>();
  // Rows go into the Flow, which places them one after another and knows nothing of cells.
  list.container = &flow;
  list.scrollView = object.GetAbove<ScrollView>();
}

// With three tabs, whose titles the screen knows.
void MakeToggleGroup(Object& object, std::string_view) {
  // The group is 480 wide, and each tab takes a third of it.
  constexpr int32_t tabWidth = 160, gap = 4, tabs = 3;
  const Style& style = Style::Current();
  constexpr float share = 1.0f / tabs;
  object.Add<Widget>().SetSize(tabs * tabWidth, style.distances.touch);
  auto& group = object.Add<UIToggleGroup>();
  for (int32_t tab = 1; tab <= tabs; tab++) {
    SpriteWidget& face = Styled::MakeFrame(Object::Create("Tab" + ToText(tab), &object), style.frames.tab);
    // Counts the tabs made so far, so it must be read before this tab joins the options: 0, then a
    // third, then two thirds.
    const float left = share * static_cast<float>(group.options.size());
    // Sets the target for the sides first; the next two lines then change only left and right. At
    // the full width of 480 the first tab ends at 156, which leaves the gap of 4 before the next.
    // Shares, unlike fixed places, follow the group when its width changes.
    face.SetAnchor(&object);
    face.leftAnchor.relative = left;
    face.rightAnchor = {&object, left + share, -gap};
    MakeTouchable(face);
    Label& label = Styled::MakeLabel(Object::Create("Title", &face.object), ToText(tab));
    // Together with the single line this makes a long title smaller instead of wrapping it or
    // letting it leave the tab.
    label.SetOverflowMethod(Label::Overflow::ShrinkContent);
    label.SetMaxLineCount(1);
    label.SetAnchor(&face.object, gap * 2, gap, -gap * 2, -gap);
    group.options.push_back(&face.object.Add<UIToggleGroup::UI2Model>());
  }
  // The faces above were made with the sprite for tabs that aren't chosen, so both names must come
  // from the same style.
  group.choosedSpriteName = style.frames.tabSelected;
  group.unchoosedSpriteName = style.frames.tab;
  group.changeTitleColor = true;
  group.chooseColor = style.parchment.Of(Tone::Text);
  group.unchooseColor = style.dark.Of(Tone::Text);
  group.lockColor = style.parchment.Of(Tone::Muted);
  group.chooseSpriteColor = group.unchooseSpriteColor = group.spriteUnlock = Color();
}

void MakeTab(Object& object, std::string_view caption) {
  // The toggle comes first because it brings the label that is looked up below.
  Toggle& toggle = Styled::MakeToggle(object, caption);
  auto& tab = object.Add<TabComponent>();
  tab.toggle = &toggle;
  tab.label = object.GetBelow<Label>(true);
  tab.selectedColor = Style::Current().parchment.Of(Tone::Text);
  tab.unselectedColor = Style::Current().parchment.Of(Tone::Muted);
}

// What there is of an icon, a name, a bar and values, side by side.
template <class Line>
void MakeLine(Object& object, std::string_view caption) {
  // Line may be any class with some of the fields named below. Each test is made at compile time,
  // so a class gets parts only for the fields it has, and a field with another name is passed over
  // without an error.
  const Style& style = Style::Current();
  Widget& area = object.Add<Widget>();
  area.SetRawPivot(Pivot::TopLeft);
  area.SetWidth(320);
  object.Add<Flow>().gap = Vector2(style.distances.gap);
  auto& line = object.Add<Line>();
  // Each part becomes a child of the line when it is made, so the order of the tests below is the
  // order of the children.
  auto add = [&](const char* name) -> Object& { return Object::Create(name, &object); };
  auto addIcon = [&]() -> SpriteWidget* {
    SpriteWidget& icon = Styled::MakeFrame(add("Icon"), style.icons.placeholder);
    icon.SetType(PictureWidget::Type::Simple);
    icon.SetSize(40, 40);
    return &icon;
  };
  auto addText = [&](const char* name, std::string_view text) { return &Styled::MakeLabel(add(name), text); };
  if constexpr (requires { line.icon; }) line.icon = addIcon();
  if constexpr (requires { line.progressIcon; }) line.progressIcon = addIcon();
  if constexpr (requires { line.nameLbl; }) line.nameLbl = addText("Name", caption);
  // The dash stands there until the component is given a value.
  if constexpr (requires { line.valueLbl; }) line.valueLbl = addText("Value", "–");
  if constexpr (requires { line.valueLbl1; }) line.valueLbl1 = addText("Value1", "–");
  if constexpr (requires { line.valueLbl2; }) line.valueLbl2 = addText("Value2", "–");
  // A class with a progressBar must have a progressLabel too, or this doesn't compile.
  if constexpr (requires { line.progressBar; }) {
    line.progressBar = &Styled::MakeProgressBar(add("Bar"));
    // The word template is needed because the type of the bar depends on Line.
    line.progressBar->object.template Get<Widget>()->SetWidth(200);
    line.progressLabel = addText("Value", "–");
  }
}

}  // namespace

// Lists and tabs name the place they are meant for; the six kinds of lines leave it at its
// default. A new line class needs an entry here, and its fields must use the names that MakeLine
// tests for.
void RegisterPlainParts() {
  RegisterPartMaker(ComponentTypeOf<UIReuseGridListComponent>(), MakeRecyclingList, Place::List);
  RegisterPartMaker(ComponentTypeOf<UIBaseListComponent>(), MakePlainList<UIBaseListComponent>, Place::List);
  RegisterPartMaker(ComponentTypeOf<UIGridListComponent>(), MakePlainList<UIGridListComponent>, Place::List);
  RegisterPartMaker(ComponentTypeOf<UITableListComponent>(), MakePlainList<UITableListComponent>,
                    Place::List);
  RegisterPartMaker(ComponentTypeOf<UIToggleGroup>(), MakeToggleGroup, Place::Tabs);
  RegisterPartMaker(ComponentTypeOf<TabComponent>(), MakeTab, Place::Tabs);
  RegisterPartMaker(ComponentTypeOf<PropertyLabel>(), MakeLine<PropertyLabel>);
  RegisterPartMaker(ComponentTypeOf<Property2ValLabel>(), MakeLine<Property2ValLabel>);
  RegisterPartMaker(ComponentTypeOf<IconPropertyLabel>(), MakeLine<IconPropertyLabel>);
  RegisterPartMaker(ComponentTypeOf<IconProperty2ValLabel>(), MakeLine<IconProperty2ValLabel>);
  RegisterPartMaker(ComponentTypeOf<ProgressComponent>(), MakeLine<ProgressComponent>);
  RegisterPartMaker(ComponentTypeOf<IconProgressComponent>(), MakeLine<IconProgressComponent>);
}

}  // namespace HotFix_Project
