/*
 * Builds styled labels, frames, buttons, toggles, tabs and scrolled lists on objects of the scene.
 * The functions of Styled are the bricks; the helpers above them put these together into whole
 * parts, and StyledPart chooses one by its kind when its object is created. Sizes, colours and the
 * atlas come from Style::Current(). Parts that take over the objects below them list those before
 * they add any of their own, and depths are counted up from the widget underneath, so the order of
 * steps matters in many places.
 */
#include "demo/StyledParts.h"

#include "engine/assets/Resources.h"
#include "engine/kit/Containers.h"
#include "engine/kit/Controls.h"
#include "engine/kit/InputField.h"
#include "engine/kit/Label.h"
#include "engine/kit/ScrollView.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/kit/Style.h"
#include "engine/kit/Touching.h"
#include "engine/scene/Fields.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

constexpr int32_t markSize = 56;

Object& Child(Object& object, const char* name) { return Object::Create(name, &object); }

// MakeFrame sets the sliced type, so Simple has to be set after it. A sprite already named on the
// object stays, as it does with frames.
SpriteWidget& MakePicture(Object& object, const std::string& sprite, int32_t size, int32_t depth) {
  SpriteWidget& picture = Styled::MakeFrame(object, sprite);
  picture.SetType(PictureWidget::Type::Simple);
  picture.SetSize(size, size);
  picture.SetDepth(depth);
  return picture;
}

// A text inside a frame: it shrinks rather than leave it.
void AddCaption(Object& object, std::string_view text, int32_t size, Color color) {
  const int32_t padding = Style::Current().distances.padding;
  Label& caption = Styled::MakeLabel(Child(object, "Label"), text);
  caption.SetFontSize(size);
  caption.SetColor(color);
  caption.SetOverflowMethod(Label::Overflow::ShrinkContent);
  caption.SetMaxLineCount(1);
  caption.SetAnchor(&object, padding, 4, -padding, -4);
  // The object must carry its Widget by now, with its final depth: the caption takes the next
  // depth above it, so as to be drawn over the frame.
  caption.SetDepth(object.Get<Widget>()->Depth() + 1);
}

// Lays the text out without a label, to know its width before there is one, and adds four
// paddings. With a padding of 10 and a least width of 200, a text 90 wide gives 130 and so 200,
// one 180 wide gives 220.
int32_t WidthFor(std::string_view text, int32_t size, int32_t least) {
  TextPrinter printer;
  TextSettings settings;
  settings.size = size;
  printer.LayOut(text, settings);
  return std::max(least,
                  static_cast<int32_t>(printer.PrintedSize().x) + Style::Current().distances.padding * 4);
}

void MakeRoundButton(Object& object, const std::string& icon) {
  const int32_t size = Style::Current().distances.touch;
  SpriteWidget& frame = Styled::MakeFrame(object, "buttonRound");
  frame.SetType(PictureWidget::Type::Simple);
  frame.SetSize(size, size);
  MakeTouchable(frame);
  // The icon takes three fifths of the button: 48 of 80, for example. It lies one depth higher, or
  // the frame could cover it.
  MakePicture(Child(object, "Icon"), icon, size * 3 / 5, frame.Depth() + 1);
  object.GetOrAdd<Button>();
}

void MakeToggle(Object& object, std::string_view caption) {
  const Style& style = Style::Current();
  Widget& area = object.GetOrAdd<Widget>();
  // With the pivot at the left, the children's positions count from the left edge, whatever width
  // the area gets at the end.
  area.SetRawPivot(Pivot::Left);
  MakeTouchable(area);
  Toggle& toggle = object.GetOrAdd<Toggle>();
  SpriteWidget& box = MakePicture(Child(object, "Box"), "toggle", markSize, area.Depth() + 1);
  SpriteWidget& mark = MakePicture(Child(object, "Mark"), "toggleMark", markSize, area.Depth() + 2);
  // Pictures are placed by their middle, so half of 56 puts both at 28, with their left edges on
  // that of the area.
  for (SpriteWidget* picture : {&box, &mark}) picture->object.SetLocalPosition({markSize / 2, 0, 0});
  // Only the mark is handed to the toggle, so the box stays visible whether it is on or off.
  toggle.activeSprite = &mark;
  Label& label = Styled::MakeLabel(Child(object, "Label"), caption);
  label.SetRawPivot(Pivot::Left);
  label.SetDepth(area.Depth() + 1);
  label.object.SetLocalPosition({markSize + style.distances.gap, 0, 0});
  // Comes last because the label's width is known only once its text is set. With a gap of 10 and
  // a label 100 wide, the area is 166 wide, so a touch on the caption counts too.
  area.SetSize(markSize + style.distances.gap + label.Width(), style.distances.touch);
}

void MakePages(Object& object) {
  const Style& style = Style::Current();
  // Listed before the body and the tabs are added, or these would become pages themselves.
  std::vector<Object*> pages = object.Children();
  std::vector<std::string> captions;
  for (const Object* page : pages) captions.push_back(page->name);
  object.GetOrAdd<Widget>();
  SpriteWidget& body = Styled::MakeFrame(Child(object, "Body"), "panel");
  // The body leaves a strip as high as a touch target free at the top, which the tab bar fills.
  body.SetAnchor(&object, 0, 0, 0, -style.distances.touch);
  body.object.SetSiblingIndex(0);
  Widget& bar = Child(object, "Tabs").Add<Widget>();
  bar.object.SetSiblingIndex(1);  // before those of the pages, for who looks for the tabs
  bar.SetRawPivot(Pivot::Left);
  bar.SetHeight(style.distances.touch);
  bar.leftAnchor = {&object, 0, style.distances.padding};
  // The bar's top lies 4 above the object's, so its lower edge ends 4 above the body.
  bar.topAnchor = {&object, 1, 4};
  TabGroup& tabs = Styled::MakeTabs(bar.object, captions);
  int32_t inside = style.distances.padding / 2;
  for (Object* page : pages) {
    page->GetOrAdd<Widget>().SetAnchor(&body.object, inside, inside, -inside, -inside);
    // Pages are added in the order in which their captions went to MakeTabs, so that each tab
    // opens the page it is named after.
    tabs.pages.push_back(page);
  }
  // Only now are all pages known to the group, so the first can be shown.
  tabs.Select(0, false);
}

// Makes a clipped view inside the frame. The frame itself takes the touches and passes drags on to
// the view, so dragging works between the parts of the content as well.
ScrollView& AddScrollView(Widget& frame) {
  // Held at its top, it keeps its content there whatever its height.
  frame.SetPivot(Pivot::Top);
  MakeTouchable(frame);
  Object& content = Child(frame.object, "View");
  DrawPanel& panel = content.Add<DrawPanel>();
  panel.SetClipping(DrawPanel::Clipping::Soft);
  panel.SetClipSoftness({1, 8});
  const DrawPanel* above = frame.object.GetAbove<DrawPanel>();
  // A panel inside another must lie above it to be drawn over it; without one around it, depth 1
  // is used.
  panel.SetDepth(above ? above->Depth() + 1 : 1);
  int32_t inside = Style::Current().distances.padding / 2;
  panel.SetAnchor(&frame.object, inside, inside, -inside, -inside);
  ScrollView& view = content.Add<ScrollView>();
  view.disableDragIfFits = true;
  frame.object.Add<DragScrollView>().scrollView = &view;
  return view;
}

Flow& MakeScrolledFlow(Widget& frame) {
  const Style& style = Style::Current();
  // Listed before the view is added, or the view would be moved into its own content.
  std::vector<Object*> parts = frame.object.Children();
  ScrollView& view = AddScrollView(frame);
  int32_t inside = style.distances.padding / 2;
  Object& content = Child(view.object, "Content");
  const float soft = view.Panel()->ClipSoftness().y;
  // The shift down and the flow's upper padding add up to two insets, whatever the softness of the
  // edge. With an inset of 10 and a softness of 8 they are 18 and 2, so the first line starts 20
  // down. Change one only together with the other.
  content.SetLocalPosition({0, -soft - static_cast<float>(inside), 0});
  Widget& area = content.Add<Widget>();
  area.SetRawPivot(Pivot::Top);
  // Only the sides are anchored: the width follows the frame, while the height is left to the
  // content.
  area.leftAnchor = {&frame.object, 0, inside};
  area.rightAnchor = {&frame.object, 1, -inside};
  Flow& flow = content.Add<Flow>();
  flow.gap = Vector2(style.distances.gap);
  flow.padding = {inside, static_cast<float>(inside) - soft};
  flow.alignment = Pivot::TopLeft;
  flow.keepWithinPanel = true;
  for (Object* part : parts) part->SetParent(&content);

  Object& bar = Child(frame.object, "ScrollBar");
  SpriteWidget& knob = Styled::MakeFrame(bar, "scrollKnob");
  knob.SetAnchor(&frame.object, 0, inside * 2, -3, -inside * 2);
  // Replaces the left anchor just set, so that the knob is held at the right edge from both sides.
  // With an inset of 10 it reaches from 14 to 3 before that edge and is 11 wide.
  knob.leftAnchor = {&frame.object, 1, 6 - inside * 2};
  ScrollBar& shown = bar.Add<ScrollBar>();
  shown.fillDirection = ProgressBar::FillDirection::TopToBottom;
  shown.foregroundWidget = &knob;
  view.verticalScrollBar = &shown;
  return flow;
}

template <class T>
T& AddPart(Object& parent, const char* name, const char* path, int32_t width) {
  // The template must exist, and its root must carry both a Widget and a T. The layer is taken
  // from the parent, as the template brings its own.
  Object& part = Resources::Load<Template>(path)->Instantiate(&parent);
  part.name = name;
  part.SetLayerBelow(parent.layer);
  part.Get<Widget>()->SetWidth(width);
  return *part.Get<T>();
}

}  // namespace

namespace Styled {

Label& MakeLabel(Object& object, std::string_view text) {
  const Style& style = Style::Current();
  Label& label = object.GetOrAdd<Label>();
  label.SetFontSize(style.sizes.text);
  label.SetColor(style.parchment.Of(Tone::Text));
  // The label grows with its text, which MakeToggle relies on when it reads the width. AddCaption
  // changes this to shrinking, as there the frame sets the limit.
  label.SetOverflowMethod(Label::Overflow::ResizeFreely);
  label.SetText(text);
  return label;
}

SpriteWidget& MakeFrame(Object& object, const std::string& sprite) {
  SpriteWidget& frame = object.GetOrAdd<SpriteWidget>();
  // The given sprite is only a default: one named before wins, while atlas and type are set in
  // either case.
  if (frame.SpriteName().empty()) frame.SetSpriteName(sprite);
  frame.SetAtlas(Style::Current().atlas);
  frame.SetType(PictureWidget::Type::Sliced);
  return frame;
}

SpriteWidget& MakeButtonFace(Object& object, std::string_view caption, bool isSecondary) {
  const Style& style = Style::Current();
  SpriteWidget& frame = MakeFrame(object, isSecondary ? "buttonSecondary" : "button");
  frame.SetSize(WidthFor(caption, style.sizes.button, 200), style.distances.touch);
  MakeTouchable(frame);
  AddCaption(object, caption, style.sizes.button, style.dark.Of(Tone::Text));
  return frame;
}

Button& MakeButton(Object& object, std::string_view caption, bool isSecondary) {
  // The names are built from the sprite the frame really has. A frame with its own sprite "ribbon"
  // needs "ribbonPressed" and "ribbonDisabled" in the atlas too.
  std::string sprite = MakeButtonFace(object, caption, isSecondary).SpriteName();
  Button& button = object.GetOrAdd<Button>();
  button.pressedSprite = sprite + "Pressed";
  button.disabledSprite = sprite + "Disabled";
  return button;
}

TabGroup& MakeTabs(Object& object, const std::vector<std::string>& captions) {
  const Style& style = Style::Current();
  int32_t left = 0;
  for (const std::string& caption : captions) {
    Object& tab = Child(object, caption.c_str());
    Widget& area = tab.Add<Widget>();
    // WidthFor allows four paddings, too many for a tab, so one and a half are taken off. With a
    // padding of 10, the least width of 150 becomes 135.
    area.SetSize(WidthFor(caption, style.sizes.text, 150) - style.distances.padding * 3 / 2,
                 style.distances.touch);
    MakeTouchable(area);
    Toggle& toggle = tab.Add<Toggle>();
    // Both looks are built at once, each with its own caption, and the toggle gets one for on and
    // one for off.
    for (bool selected : {false, true}) {
      SpriteWidget& frame =
          MakeFrame(Child(tab, selected ? "Selected" : "Other"), selected ? "tabSelected" : "tab");
      frame.SetAnchor(&tab);
      (selected ? toggle.activeSprite : toggle.inactiveSprite) = &frame;
      AddCaption(frame.object, caption, style.sizes.text,
                 (selected ? style.parchment : style.dark).Of(Tone::Text));
    }
    // Tabs are placed by their middle, with 4 between them: widths of 140 and 180 give middles at
    // 70 and 234.
    tab.SetLocalPosition({left + area.Width() / 2, 0, 0});
    left += area.Width() + 4;
  }
  return object.GetOrAdd<TabGroup>();
}

InputField& AddInput(Object& parent, const char* name, int32_t width) {
  return AddPart<InputField>(parent, name, "Res/Templates/UI/Common/Component/Input", width);
}
Slider& AddSlider(Object& parent, const char* name, int32_t width) {
  return AddPart<Slider>(parent, name, "Res/Templates/UI/Common/Component/Slider", width);
}

}  // namespace Styled

void StyledPart::OnCreate() {
  // Copies of the finished part are finished too.
  switch (const Kind wanted = std::exchange(kind, Kind::Nothing)) {
    case Kind::Nothing:
      return;
    case Kind::Button:
    case Kind::SecondaryButton:
      Styled::MakeButton(object, text, wanted == Kind::SecondaryButton);
      return;
    case Kind::RoundButton:
      return MakeRoundButton(object, text);
    case Kind::Toggle:
      return MakeToggle(object, text);
    case Kind::Pages:
      return MakePages(object);
    case Kind::ScrolledFlow:
      MakeScrolledFlow(object.GetOrAdd<Widget>()).columnWidth = static_cast<float>(width);
  }
}

void StyledPart::Describe(Fields& fields) {
  // The names stand in the order of the enum; a new kind has to go to the same place in both.
  fields("kind", kind,
         {"Nothing", "Button", "SecondaryButton", "RoundButton", "Toggle", "Pages", "ScrolledFlow"});
  fields("text", text);
  fields("width", width);
}

}  // namespace HotFix_Project
