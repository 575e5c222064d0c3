/*
 * Turns plain objects into finished controls in the shared style. StyledPart::OnCreate picks a
 * function of Styled by its kind; these add or reuse the widgets on the object, create children
 * for captions, icons and fills, and wire them to the control's component. Sprite names, colours
 * and distances come from Style::Current. Larger parts are made from smaller ones, as pages from
 * tabs and scrolled flows from scroll views. Depths grow in steps from the widget below, so a part
 * needs its own widget before its children are made.
 */
#include "engine/base/Text.h"
#include "engine/kit/Containers.h"
#include "engine/kit/Controls.h"
#include "engine/kit/InputField.h"
#include "engine/kit/Label.h"
#include "engine/kit/ScrollView.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/kit/Style.h"
#include "engine/kit/Touching.h"
#include "engine/scene/Fields.h"

namespace Engine {

namespace {

constexpr int32_t barHeight = 28, knobSize = 56, markSize = 56;

Object& Child(Object& object, const char* name) { return Object::Create(name, &object); }

// A text inside a frame: it shrinks rather than leave it.
Label& MakeCaption(Object& object, std::string_view text, int32_t size, Color color, int32_t padding) {
  Label& caption = Styled::MakeLabel(Child(object, "Label"), text, size);
  caption.SetColor(color);
  caption.SetOverflowMethod(Label::Overflow::ShrinkContent);
  caption.SetMaxLineCount(1);
  caption.SetAnchor(&object, padding, 4, -padding, -4);
  // Needs a widget on the object already; the text lies one above it, so that the frame does not
  // cover it.
  caption.SetDepth(object.Get<Widget>()->Depth() + 1);
  return caption;
}

// The text plus four paddings, at least the given width. With a padding of 20, text 150 wide gives
// 230, and text 100 wide gives 180, which a least width of 200 raises to 200.
int32_t WidthFor(std::string_view text, int32_t size, int32_t least) {
  TextPrinter printer;
  TextSettings settings;
  settings.size = size;
  printer.LayOut(text, settings);
  return std::max(least,
                  static_cast<int32_t>(printer.PrintedSize().x) + Style::Current().distances.padding * 4);
}

}  // namespace

namespace Styled {

Label& MakeLabel(Object& object, std::string_view text, int32_t size) {
  const Style& style = Style::Current();
  Label& label = object.GetOrAdd<Label>();
  label.SetFontSize(size ? size : style.sizes.text);
  label.SetColor(style.parchment.Of(Tone::Text));
  label.SetOverflowMethod(Label::Overflow::ResizeFreely);
  label.SetText(text);
  return label;
}

// A sprite name that the object already has wins over the given one, so a part can bring its own
// picture; atlas and type are set in either case. Who wants the picture in one piece sets Simple
// afterwards, since this makes it Sliced.
SpriteWidget& MakeFrame(Object& object, const std::string& sprite) {
  SpriteWidget& frame = object.GetOrAdd<SpriteWidget>();
  if (frame.SpriteName().empty()) frame.SetSpriteName(sprite);
  frame.SetAtlas(Style::Current().atlas);
  frame.SetType(PictureWidget::Type::Sliced);
  return frame;
}

SpriteWidget& MakeButtonFace(Object& object, std::string_view caption, bool isSecondary) {
  const Style& style = Style::Current();
  SpriteWidget& frame = MakeFrame(object, isSecondary ? style.frames.buttonSecondary : style.frames.button);
  frame.SetSize(WidthFor(caption, style.sizes.button, 200), style.distances.touch);
  MakeTouchable(frame);
  MakeCaption(object, caption, style.sizes.button, style.dark.Of(Tone::Text), style.distances.padding);
  return frame;
}

Button& MakeButton(Object& object, std::string_view caption, bool isSecondary) {
  // Read back from the frame, not from the style, as MakeFrame may have kept the object's own
  // sprite. The pressed and disabled pictures must carry that name with these endings.
  std::string sprite = MakeButtonFace(object, caption, isSecondary).SpriteName();
  Button& button = object.GetOrAdd<Button>();
  button.pressedSprite = sprite + "Pressed";
  button.disabledSprite = sprite + "Disabled";
  return button;
}

Button& MakeRoundButton(Object& object, const std::string& icon) {
  const Style& style = Style::Current();
  SpriteWidget& frame = MakeFrame(object, style.frames.buttonRound);
  frame.SetType(PictureWidget::Type::Simple);
  frame.SetSize(style.distances.touch, style.distances.touch);
  MakeTouchable(frame);
  SpriteWidget& picture = MakeFrame(Child(object, "Icon"), icon);
  picture.SetType(PictureWidget::Type::Simple);
  // With a touch height of 84 this is 50: 252 / 5, rounded down.
  picture.SetSize(style.distances.touch * 3 / 5, style.distances.touch * 3 / 5);
  picture.SetDepth(frame.Depth() + 1);
  return object.GetOrAdd<Button>();
}

Button& MakeCloseButton(Object& object) {
  const Style& style = Style::Current();
  // MakeRoundButton keeps a sprite name that is already there, so this frame stays instead of the
  // ordinary round one.
  object.GetOrAdd<SpriteWidget>().SetSpriteName(style.frames.buttonClose);
  return MakeRoundButton(object, style.icons.close);
}

Toggle& MakeToggle(Object& object, std::string_view caption) {
  const Style& style = Style::Current();
  Widget& area = object.GetOrAdd<Widget>();
  area.SetRawPivot(Pivot::Left);
  MakeTouchable(area);
  Toggle& toggle = object.GetOrAdd<Toggle>();
  SpriteWidget* pictures[2];
  // First the box, then the mark at the same place, one depth higher. Only the mark is handed to
  // the toggle, so the box does not depend on its state.
  for (int i = 0; i < 2; i++) {
    SpriteWidget& picture =
        MakeFrame(Child(object, i ? "Mark" : "Box"), i ? style.frames.toggleMark : style.frames.toggle);
    picture.SetType(PictureWidget::Type::Simple);
    picture.SetSize(markSize, markSize);
    picture.SetDepth(area.Depth() + 1 + i);
    picture.object.SetLocalPosition({markSize / 2, 0, 0});
    pictures[i] = &picture;
  }
  toggle.activeSprite = pictures[1];
  Label& label = MakeLabel(Child(object, "Label"), caption);
  label.SetRawPivot(Pivot::Left);
  label.SetDepth(area.Depth() + 1);
  label.object.SetLocalPosition({markSize + style.distances.gap, 0, 0});
  // The label must have its text by now. At a label width of 100 the area gets 56 + 16 + 100 =
  // 172, so that a touch on the words counts too.
  area.SetSize(markSize + style.distances.gap + label.Width(), style.distances.touch);
  return toggle;
}

namespace {

SpriteWidget& AddFill(SpriteWidget& back) {
  SpriteWidget& fill = Styled::MakeFrame(Child(back.object, "Fill"), Style::Current().frames.barFill);
  fill.SetAnchor(&back.object);
  fill.SetDepth(back.Depth() + 1);
  return fill;
}

}  // namespace

ProgressBar& MakeProgressBar(Object& object) {
  SpriteWidget& back = MakeFrame(object, Style::Current().frames.barBack);
  back.SetSize(400, barHeight);
  ProgressBar& bar = object.GetOrAdd<ProgressBar>();
  bar.foregroundWidget = &AddFill(back);
  return bar;
}

Slider& MakeSlider(Object& object) {
  const Style& style = Style::Current();
  // The bar is too thin for a finger.
  Widget& area = object.GetOrAdd<Widget>();
  area.SetSize(400, knobSize);
  MakeTouchable(area);
  SpriteWidget& back = MakeFrame(Child(object, "Bar"), style.frames.barBack);
  back.SetDepth(area.Depth() + 1);
  // Half a knob, 28, is left free at either end, and 14 above and below. In the area of 400 by 56
  // the bar is thus 344 by 28, and a knob centred on one of its ends stays inside the area.
  back.SetAnchor(&object, knobSize / 2, (knobSize - barHeight) / 2, -knobSize / 2,
                 -(knobSize - barHeight) / 2);
  Slider& slider = object.GetOrAdd<Slider>();
  slider.foregroundWidget = &AddFill(back);
  SpriteWidget& knob = MakeFrame(Child(object, "Knob"), style.frames.knob);
  knob.SetType(PictureWidget::Type::Simple);
  knob.SetSize(knobSize, knobSize);
  // Above the fill, which AddFill puts one over the back.
  knob.SetDepth(back.Depth() + 2);
  slider.thumb = &knob.object;
  return slider;
}

InputField& MakeInput(Object& object, std::string_view hint) {
  const Style& style = Style::Current();
  SpriteWidget& frame = MakeFrame(object, style.frames.input);
  frame.SetSize(480, style.distances.touch - style.distances.gap);
  MakeTouchable(frame);
  Label& label =
      MakeCaption(object, hint, style.sizes.text, style.parchment.Of(Tone::Text), style.distances.padding);
  label.SetRawPivot(Pivot::Left);
  label.SetOverflowEllipsis(true);
  InputField& field = object.GetOrAdd<InputField>();
  field.label = &label;
  field.defaultText = hint;
  field.activeTextColor = field.caretColor = style.parchment.Of(Tone::Text);
  field.inactiveTextColor = style.parchment.Of(Tone::Muted);
  return field;
}

TabGroup& MakeTabs(Object& object, const std::vector<std::string>& captions) {
  const Style& style = Style::Current();
  int32_t left = 0;
  for (size_t i = 0; i < captions.size(); i++) {
    Object& tab = Child(object, captions[i].c_str());
    Widget& area = tab.Add<Widget>();
    // Of the four paddings in WidthFor one and a half are taken off again: with 20 each, text 100
    // wide gets 150. The least width shrinks as well, from 150 to 120. The caption's own insets
    // need 40 of it.
    area.SetSize(WidthFor(captions[i], style.sizes.text, 150) - style.distances.padding * 3 / 2,
                 style.distances.touch);
    MakeTouchable(area);
    Toggle& toggle = tab.Add<Toggle>();
    for (bool selected : {false, true}) {
      SpriteWidget& frame = MakeFrame(Child(tab, selected ? "Selected" : "Other"),
                                      selected ? style.frames.tabSelected : style.frames.tab);
      frame.SetAnchor(&tab);
      (selected ? toggle.activeSprite : toggle.inactiveSprite) = &frame;
      MakeCaption(frame.object, captions[i], style.sizes.text,
                  selected ? style.parchment.Of(Tone::Text) : style.dark.Of(Tone::Text),
                  style.distances.padding);
    }
    // A tab is placed by its middle, while left is the edge where it begins. Widths of 120 and 150
    // give 60 and, after a space of 4, 124 + 75 = 199.
    tab.SetLocalPosition({left + area.Width() / 2, 0, 0});
    left += area.Width() + 4;
  }
  return object.GetOrAdd<TabGroup>();
}

TabGroup& MakePages(Object& object) {
  const Style& style = Style::Current();
  // Taken before Body and Tabs are created, or these would become pages themselves.
  std::vector<Object*> pages = object.Children();
  std::vector<std::string> captions;
  for (const Object* page : pages) captions.push_back(page->name);
  object.GetOrAdd<Widget>();
  SpriteWidget& body = MakeFrame(Child(object, "Body"), style.frames.panel);
  body.SetAnchor(&object, 0, 0, 0, -style.distances.touch);
  body.object.SetSiblingIndex(0);
  Widget& bar = Child(object, "Tabs").Add<Widget>();
  bar.object.SetSiblingIndex(1);  // before those of the pages, for who looks for the tabs
  bar.SetRawPivot(Pivot::Left);
  bar.SetHeight(style.distances.touch);
  bar.leftAnchor = {&object, 0, style.distances.padding};
  bar.topAnchor = {&object, 1, 4};
  TabGroup& tabs = MakeTabs(bar.object, captions);
  int32_t inside = style.distances.padding / 2;
  for (Object* page : pages) {
    page->GetOrAdd<Widget>().SetAnchor(&body.object, inside, inside, -inside, -inside);
    // In the same order as the captions, so that a page and its tab share an index. Select comes
    // after the loop, when the list is complete.
    tabs.pages.push_back(page);
  }
  tabs.Select(0, false);
  return tabs;
}

ScrollView& MakeScrollView(Object& object) {
  SpriteWidget& frame = MakeFrame(object, Style::Current().frames.panel);
  if (!frame.IsAnchored()) frame.SetSize(600, 400);
  return MakeScrollViewIn(frame);
}

ScrollView& MakeScrollViewIn(Widget& frame) {
  const Style& style = Style::Current();
  // Held at its top, it keeps its content there whatever its height.
  frame.SetPivot(Pivot::Top);
  MakeTouchable(frame);
  Object& content = Child(frame.object, "View");
  DrawPanel& panel = content.Add<DrawPanel>();
  panel.SetClipping(DrawPanel::Clipping::Soft);
  panel.SetClipSoftness({1, 8});
  const DrawPanel* above = frame.object.GetAbove<DrawPanel>();
  panel.SetDepth(above ? above->Depth() + 1 : 1);
  int32_t inside = style.distances.padding / 2;
  panel.SetAnchor(&frame.object, inside, inside, -inside, -inside);
  ScrollView& view = content.Add<ScrollView>();
  view.disableDragIfFits = true;
  frame.object.Add<DragScrollView>().scrollView = &view;
  return view;
}

Flow& MakeScrolledFlow(Widget& frame) {
  const Style& style = Style::Current();
  // Collected before the view exists, so that the view is not moved into its own content; further
  // down they go there in the same order.
  std::vector<Object*> parts = frame.object.Children();
  ScrollView& view = MakeScrollViewIn(frame);
  int32_t inside = style.distances.padding / 2;
  Object& content = Child(view.object, "Content");
  const float soft = view.Panel()->ClipSoftness().y;
  // The softness is added here and taken off the flow's padding again. With 8 and an inside of 10
  // the content begins at -18 and the padding adds 2, so the first part stands 20 below the view's
  // origin whatever the softness.
  content.SetLocalPosition({0, -soft - static_cast<float>(inside), 0});
  Widget& area = content.Add<Widget>();
  area.SetRawPivot(Pivot::Top);
  area.leftAnchor = {&frame.object, 0, inside};
  area.rightAnchor = {&frame.object, 1, -inside};
  Flow& flow = content.Add<Flow>();
  flow.gap = Vector2(style.distances.gap);
  flow.padding = {inside, static_cast<float>(inside) - soft};
  flow.alignment = Pivot::TopLeft;
  flow.keepWithinPanel = true;
  for (Object* part : parts) part->SetParent(&content);

  Object& bar = Child(frame.object, "ScrollBar");
  SpriteWidget& knob = MakeFrame(bar, style.frames.scrollKnob);
  knob.SetAnchor(&frame.object, 0, inside * 2, -3, -inside * 2);
  // SetAnchor has just set all four sides, and this replaces the left one. With an inside of 10 it
  // is 14 from the frame's right edge, the other side 3: a knob 11 wide.
  knob.leftAnchor = {&frame.object, 1, 6 - inside * 2};
  ScrollBar& shown = bar.Add<ScrollBar>();
  shown.fillDirection = ProgressBar::FillDirection::TopToBottom;
  shown.foregroundWidget = &knob;
  view.verticalScrollBar = &shown;
  return flow;
}

}  // namespace Styled

// Makes the part once: the kind is emptied on the way, so a copy comes to the first case and
// returns with its widgets as they are.
void StyledPart::OnCreate() {
  const Style& style = Style::Current();
  // Copies of the finished part are finished too.
  const Kind wanted = std::exchange(kind, Kind::Nothing);
  switch (wanted) {
    case Kind::Nothing:
      return;
    case Kind::Label:
      Styled::MakeLabel(object, text);
      break;
    case Kind::Title:
      Styled::MakeLabel(object, text, style.sizes.title).SetColor(style.dark.Of(Tone::Text));
      break;
    case Kind::Heading:
      Styled::MakeLabel(object, text, style.sizes.heading);
      break;
    case Kind::Small:
      Styled::MakeLabel(object, text, style.sizes.small).SetColor(style.parchment.Of(Tone::Muted));
      break;
    case Kind::Window:
      Styled::MakeFrame(object, style.frames.window);
      break;
    case Kind::Panel:
      Styled::MakeFrame(object, style.frames.panel);
      break;
    case Kind::Row:
      Styled::MakeFrame(object, style.frames.row);
      break;
    case Kind::Icon: {
      SpriteWidget& icon = Styled::MakeFrame(object, text.empty() ? style.icons.placeholder : text);
      icon.SetType(PictureWidget::Type::Simple);
      icon.MakePixelPerfect();
      break;
    }
    case Kind::Button:
    case Kind::SecondaryButton:
      Styled::MakeButton(object, text, wanted == Kind::SecondaryButton);
      break;
    case Kind::RoundButton:
      Styled::MakeRoundButton(object, text);
      break;
    case Kind::CloseButton:
      Styled::MakeCloseButton(object);
      break;
    case Kind::Toggle:
      Styled::MakeToggle(object, text);
      break;
    case Kind::ProgressBar:
      Styled::MakeProgressBar(object);
      break;
    case Kind::Slider:
      Styled::MakeSlider(object);
      break;
    case Kind::Input:
      Styled::MakeInput(object, text);
      break;
    case Kind::Tabs:
      // "Army|City" makes two tabs.
      Styled::MakeTabs(object, Split(text, "|"));
      break;
    case Kind::Pages:
      Styled::MakePages(object);
      break;
    case Kind::ScrollView:
      Styled::MakeScrollView(object);
      break;
    case Kind::ScrolledFlow:
      // Here the width is that of a column in the flow, not of the widget, so this case leaves
      // before sizes are set.
      Styled::MakeScrolledFlow(object.GetOrAdd<Widget>()).columnWidth = static_cast<float>(width);
      return;
  }
  // A 0 keeps what the maker chose for that side. MakeTabs puts no widget on the object itself, so
  // there may be none to resize.
  Widget* widget = object.Get<Widget>();
  if (widget && (width || height))
    widget->SetSize(width ? width : widget->Width(), height ? height : widget->Height());
}

void StyledPart::Describe(Fields& fields) {
  fields("kind", kind,
         {"Nothing",     "Label",      "Title",       "Heading", "Small",           "Window",
          "Panel",       "Row",        "Icon",        "Button",  "SecondaryButton", "RoundButton",
          "CloseButton", "Toggle",     "ProgressBar", "Slider",  "Input",           "Tabs",
          "Pages",       "ScrollView", "ScrolledFlow"});
  // What it means depends on the kind: a caption, an icon's sprite, an input's hint, or the
  // captions of tabs with | between them.
  fields("text", text);
  fields("width", width);
  fields("height", height);
}

}  // namespace Engine
