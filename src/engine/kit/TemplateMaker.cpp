// Everything stands in flows that fit the width they get, so one template serves every screen.
#include "engine/kit/TemplateMaker.h"

#include <unordered_map>

#include "engine/base/Global.h"
#include "engine/base/Text.h"
#include "engine/kit/Containers.h"
#include "engine/kit/Controls.h"
#include "engine/kit/InputField.h"
#include "engine/kit/Label.h"
#include "engine/kit/ScrollView.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/kit/Style.h"
#include "engine/kit/Touching.h"
#include "engine/kit/UIRoot.h"
#include "engine/scene/World.h"

namespace Engine {

namespace {

constexpr int32_t iconSize = 96, smallIconSize = 56, cellWidth = 250, dialogWidth = 960, rowWidth = 960;
constexpr int32_t partsInList = 3;
constexpr size_t mostInDialog = 12;

// "allianceNameLabel" and "lblAllianceName" say "Alliance name".
std::string InWords(std::string_view name) {
  // "lblAllianceName" becomes "lbl alliance name" in this loop and loses its beginning further
  // down. An underscore turns into a space, so the capital after it adds none: "m_Name" becomes "m
  // name". Capitals in a row are split, "VIPLabel" into "v i p label".
  std::string words;
  for (char c : name) {
    bool isUpper = c >= 'A' && c <= 'Z';
    if (isUpper && !words.empty() && words.back() != ' ') words += ' ';
    words += c == '_' ? ' ' : isUpper ? static_cast<char>(c + 32) : c;
  }
  constexpr std::string_view kinds[] = {
      " label", " lbl",   " text", " txt", " button", " btn",   " sprite", " texture", " tex",   " object",
      " obj",   " image", " img",  " bar", " toggle", " input", " slider", " grid",    " table", " list"};
  // Goes through the array once in its order, so several endings can fall: "name text label" loses
  // " label" and then " text", but "name label text" keeps " label". A name that is nothing but
  // "label" stays, since the entries begin with a space.
  for (std::string_view kind : kinds)
    if (words.size() > kind.size() && words.ends_with(kind)) words.resize(words.size() - kind.size());
  constexpr std::string_view beginnings[] = {"m ", "btn ", "lbl ", "txt ", "img ", "sp ", "tex "};
  for (std::string_view beginning : beginnings)
    if (words.starts_with(beginning)) words.erase(0, beginning.size());
  if (!words.empty() && words[0] >= 'a' && words[0] <= 'z') words[0] = static_cast<char>(words[0] - 32);
  return words;
}

void MakeIcon(Object& object, std::string_view) {
  const Style& style = Style::Current();
  SpriteWidget& icon = Styled::MakeFrame(object, style.icons.placeholder);
  icon.SetType(PictureWidget::Type::Simple);
  icon.SetSize(iconSize, iconSize);
}

// One pixel in the tone of what is still empty. The widget itself stays white for the picture to come.
constinit Global<Ref<Texture>> emptyPicture;

void MakePicture(Object& object, std::string_view) {
  // Made for the first picture and shared by later ones, so it keeps the tone of the style at that
  // time.
  if (!*emptyPicture) {
    Color tone = Style::Current().parchment.Of(Tone::Muted);
    *emptyPicture = &Texture::Create("Empty picture", Image(1, 1, tone.WithAlpha(0.35f)));
    Resources::Pin(**emptyPicture);
  }
  TextureWidget& picture = object.Add<TextureWidget>();
  picture.SetTexture(*emptyPicture);
  picture.SetSize(cellWidth, cellWidth * 3 / 4);
}

void MakeValue(Object& object, std::string_view caption) {
  Label& label = Styled::MakeLabel(object, caption);
  label.SetRawPivot(Pivot::TopLeft);
  label.SetOverflowWidth(cellWidth);
}

// Rows, one below the other, whatever their height turns out to be.
class RowsGrid : public Grid {
 public:
  // Rows can change their height after they are filled. Setting repositionNow before the base
  // class updates lets the new height count in this same pass.
  void Update() override {
    if (cellHeight != RowHeight()) repositionNow = true;
    Grid::Update();
  }

 protected:
  void LayOut(const std::vector<Object*>& children) override {
    // Set here as well, because a layout may come before Update has seen the new height.
    cellHeight = RowHeight();
    Grid::LayOut(children);
  }

 private:
  float RowHeight() const {
    // The highest row decides for all of them, plus half a gap: 96 + 8 = 104 with a gap of 16, and
    // 2 + 8 = 10 without rows. It is made of whole numbers, so the comparison in Update is exact.
    int32_t highest = 2;
    for (const Object* child : object.Children())
      if (const Widget* row = child->Get<Widget>()) highest = std::max(highest, row->Height());
    return static_cast<float>(highest + Style::Current().distances.gap / 2);
  }
};

void MakeGrid(Object& object, std::string_view) {
  object.Add<Widget>().SetRawPivot(Pivot::Top);
  Grid& grid = object.Add<RowsGrid>();
  grid.pivot = Pivot::Top;
  grid.maxPerLine = 1;
}
void MakeTable(Object& object, std::string_view) {
  object.Add<Widget>().SetRawPivot(Pivot::Top);
  Table& table = object.Add<Table>();
  table.pivot = Pivot::Top;
  table.columns = 1;
}

void MakeArea(Object& object, std::string_view) { object.Add<Widget>().SetSize(cellWidth, iconSize); }

void MakeButton(Object& object, std::string_view caption) { Styled::MakeButton(object, caption); }

struct Makers {
  struct Entry {
    PartMaker make;
    bool saysWhatItIs = false;  // has a caption of its own, and needs none above it
    bool isWide = false;        // takes all the width there is
    Place usual = Place::Body;
  };
  // The key is the address of the component's type, and nullptr for a binding that names none.
  // PlaceOf reads usual from here, AddPart the rest; RegisterPartMaker can add or replace entries.
  std::unordered_map<const ComponentType*, Entry> byKind{
      {nullptr, {MakeArea}},
      {&ComponentTypeOf<Widget>(), {MakeArea}},
      {&ComponentTypeOf<Label>(), {MakeValue}},
      {&ComponentTypeOf<SpriteWidget>(), {MakeIcon}},
      {&ComponentTypeOf<TextureWidget>(), {MakePicture}},
      {&ComponentTypeOf<Grid>(), {MakeGrid, false, true, Place::List}},
      {&ComponentTypeOf<Table>(), {MakeTable, false, true, Place::List}},
      {&ComponentTypeOf<Button>(), {MakeButton, true, false, Place::Actions}},
      {&ComponentTypeOf<Toggle>(), {[](Object& o, std::string_view c) { Styled::MakeToggle(o, c); }, true}},
      {&ComponentTypeOf<InputField>(),
       {[](Object& o, std::string_view c) { Styled::MakeInput(o, c); }, true}},
      {&ComponentTypeOf<ProgressBar>(),
       {[](Object& o, std::string_view) { Styled::MakeProgressBar(o); }, false}},
      {&ComponentTypeOf<Slider>(), {[](Object& o, std::string_view) { Styled::MakeSlider(o); }, false}},
  };
};
constinit Global<Makers> makers;

bool IsLabel(const Binding& binding) {
  return !binding.isList && binding.kind() == &ComponentTypeOf<Label>();
}

struct Part : Binding {
  Place place;
  const char* owner = nullptr;  // the button that it stands on
};

// Builds the objects of one template in steps. The constructor gives every binding a place; Make
// picks the layout, whose methods call Fill for one place after another; AddPart creates the
// objects, and Complete notes them in made under the binding's name. MakeWithin then finds or adds
// the texts that stand on buttons, and List hands the result to the TemplateParts. It serves for
// one call of Make, since made and the flags for dialog, row and first button are not reset.
class TemplateMaker {
 public:
  TemplateMaker(Object& root, TemplateParts& parts, std::span<const Binding> bindings)
      : style(Style::Current()), root(root), parts(parts) {
    for (const Binding& binding : bindings) all.push_back({binding, PlaceOf(binding)});
    // A window has one title. What else calls itself one is a part like the others.
    bool hasTitle = false;
    // exchange gives back the old value, so the first title keeps its place and marks that there
    // is one. The test before it keeps other parts from setting the mark.
    for (Part& part : all)
      if (part.place == Place::Title && std::exchange(hasTitle, true)) part.place = Place::Body;
    // "okLabel" stands on "okButton".
    for (Part& label : all) {
      // Both names come out of InWords as "Ok", which is what ties them together, so "okBtn"
      // matches too. If several buttons match, the last one becomes the owner.
      if (!IsLabel(label)) continue;
      for (const Part& button : all)
        if (button.place == Place::Actions && InWords(button.name) == InWords(label.name)) {
          label.place = Place::Within;
          label.owner = button.name;
        }
    }
  }

  void Make(TemplateShape shape) {
    if (shape == TemplateShape::Row) {
      MakeRow();
    } else {
      root.Add<DrawPanel>();
      // All of it stands on one widget as large as the screen.
      Widget& whole = AddChild<Widget>(root, "Widget");
      whole.SetAnchor(&root);
      // With 13 parts, or with a single list, a dialog becomes a narrower screen with scrolled
      // columns. Parts that stand in the head or on a button count as well.
      bool isSmall = shape == TemplateShape::Dialog && all.size() <= mostInDialog && !Has(Place::List);
      isSmall ? MakeDialog(whole.object) : MakeScreen(whole.object, shape == TemplateShape::Dialog);
    }
    // The buttons must exist before texts are looked for on them, and List takes the first object
    // of each name, so it comes last.
    MakeWithin();
    List();
  }

 private:
  bool Has(Place place) const {
    return std::ranges::any_of(all, [&](const Part& part) { return part.place == place; });
  }

  Widget& AddArea(Object& parent, const char* name, Pivot pivot) {
    Widget& area = Object::Create(name, &parent).Add<Widget>();
    area.SetRawPivot(pivot);
    return area;
  }
  Flow& AddFlow(Object& parent, const char* name, Pivot pivot, Pivot alignment) {
    Widget& area = AddArea(parent, name, pivot);
    Flow& flow = area.object.Add<Flow>();
    flow.gap = Vector2(style.distances.gap);
    flow.alignment = alignment;
    return flow;
  }

  // A touch on it isn't one beside it, which may close the screen.
  SpriteWidget& MakeWindow(Object& whole) {
    SpriteWidget& window = Styled::MakeFrame(Object::Create("Window", &whole), style.frames.window);
    MakeTouchable(window);
    return window;
  }

  // A dialog with more in it than can stand below each other is a smaller screen.
  void MakeScreen(Object& whole, bool isSmaller) {
    int32_t margin = style.distances.margin, gap = style.distances.gap, touch = style.distances.touch;
    SpriteWidget& window = MakeWindow(whole);
    window.SetAnchor(&whole, gap, gap, -gap, -gap);
    if (isSmaller) {
      // Replaces the sides set above: 960 * 2 / 3 = 640 to either side of the middle, 1280 in all.
      window.leftAnchor = {&whole, 0.5f, -dialogWidth * 2 / 3};
      window.rightAnchor = {&whole, 0.5f, dialogWidth * 2 / 3};
    }
    Object& frame = window.object;
    MakeHead(frame, margin);

    // The distance from the window's top to what comes next: 32 + 84 + 16 = 132, and 232 below
    // tabs.
    int32_t head = margin + touch + gap;
    if (Has(Place::Tabs)) {
      Flow& tabs = AddFlow(frame, "Tabs", Pivot::TopLeft, Pivot::TopLeft);
      Widget& area = *tabs.object.Get<Widget>();
      area.leftAnchor = {&frame, 0, margin};
      area.rightAnchor = {&frame, 1, -margin};
      area.topAnchor = {&frame, 1, -head};
      Fill(tabs.object, Place::Tabs);
      head += touch + gap;
    }

    // From the foot up: the buttons, then what is left for the rest.
    Object* foot = nullptr;
    if (Has(Place::Actions)) {
      Flow& actions = AddFlow(frame, "Actions", Pivot::Bottom, Pivot::Center);
      foot = &actions.object;
      Widget& area = *foot->Get<Widget>();
      area.leftAnchor = {&frame, 0, margin};
      area.rightAnchor = {&frame, 1, -margin};
      area.bottomAnchor = {&frame, 0, margin};
      Fill(*foot, Place::Actions);
    }
    Object* left = nullptr;
    // Adds a column to the right of the last one. In a window 1000 wide the list, with a share of
    // 0.55, goes from 32 to 550 and the body from 566 to 968. The parts go into the flow that
    // MakeScrolledFlow returns, not into the column itself, or they would not scroll.
    auto addColumn = [&](Place place, Widget& column, float rightShare) {
      column.leftAnchor = left ? UIRect::Anchor{left, 1, gap} : UIRect::Anchor{&frame, 0, margin};
      column.rightAnchor = {&frame, rightShare, rightShare == 1 ? -margin : 0};
      column.topAnchor = {&frame, 1, -head};
      column.bottomAnchor = foot ? UIRect::Anchor{foot, 1, gap} : UIRect::Anchor{&frame, 0, margin};
      left = &column.object;
      // What does not fit can be scrolled to.
      Flow& flow = Styled::MakeScrolledFlow(column);
      flow.columnWidth = cellWidth;
      Fill(flow.object, place);
    };
    bool hasBody = Has(Place::Body);
    if (Has(Place::List)) {
      SpriteWidget& list = Styled::MakeFrame(Object::Create("List", &frame), style.frames.panel);
      addColumn(Place::List, list, hasBody ? 0.55f : 1);
    }
    if (hasBody) {
      SpriteWidget& body = Styled::MakeFrame(Object::Create("Body", &frame), style.frames.panel);
      addColumn(Place::Body, body, 1);
    }
  }

  void MakeDialog(Object& whole) {
    // AddPart asks for this, so it has to be set before the first Fill.
    isDialog = true;
    int32_t margin = style.distances.margin;
    SpriteWidget& window = MakeWindow(whole);
    window.SetSize(dialogWidth, dialogWidth / 2);
    Flow& column = window.object.Add<Flow>();
    column.padding = Vector2(margin, margin);
    column.gap = Vector2(style.distances.gap * 2);
    column.alignment = Pivot::Center;
    Widget& head = AddArea(window.object, "Head", Pivot::Center);
    // Title and way out stand on the window's edge.
    int32_t above = style.distances.touch / 3;
    head.SetSize(dialogWidth - margin * 2, Has(Place::Title) ? above / 2 : 2);
    // A negative margin lifts title and close button out of the head: -32 - 28 = -60 puts them 60
    // above its top. The window's padding takes up 32 of that, which leaves 28 over the window's
    // edge.
    MakeHead(head.object, -margin - above);
    for (Place place : {Place::Tabs, Place::Body, Place::List, Place::Actions}) {
      if (!Has(place)) continue;
      Flow& part =
          AddFlow(window.object, place == Place::Actions ? "Actions" : "Body", Pivot::Center, Pivot::Center);
      part.object.Get<Widget>()->SetSize(dialogWidth - margin * 2, 2);
      Fill(part.object, place);
    }
  }

  void MakeRow() {
    isRow = true;
    SpriteWidget& frame = Styled::MakeFrame(root, style.frames.row);
    frame.SetSize(rowWidth, iconSize);
    MakeTouchable(frame);
    Flow& flow = root.Add<Flow>();
    flow.fillsView = true;
    flow.gap = Vector2(style.distances.gap);
    flow.padding = Vector2(style.distances.padding, style.distances.gap);
    for (Place place : {Place::Title, Place::Tabs, Place::Body, Place::List}) Fill(root, place);
    // An area without buttons would still take part in the flow, and the sum below would come out
    // as -16.
    if (!Has(Place::Actions) && !Has(Place::Close)) return;
    Flow& actions = AddFlow(root, "Actions", Pivot::Right, Pivot::Right);
    Fill(actions.object, Place::Actions);
    Fill(actions.object, Place::Close);
    // Begins one gap short, as there is one gap less than buttons: widths of 200 and 84 give -16 +
    // 216 + 100 = 300, just enough for one line.
    int32_t width = -style.distances.gap;
    for (const Object* button : actions.object.Children())
      width += button->Get<Widget>()->Width() + style.distances.gap;
    actions.object.Get<Widget>()->SetWidth(width);
  }

  void MakeHead(Object& frame, int32_t margin) {
    // The margin is negative in a dialog. Close buttons go from right to left, the next one a
    // touch width and a gap further in: at 32, then at 132.
    int32_t touch = style.distances.touch, right = margin;
    for (const Part& part : all) {
      if (part.place == Place::Title) {
        SpriteWidget& banner = Styled::MakeFrame(Object::Create("Title", &frame), style.frames.title);
        banner.SetSize(640, touch);
        banner.topAnchor = {&frame, 1, -margin};
        banner.leftAnchor = {&frame, 0.5f, -320};
        banner.rightAnchor = {&frame, 0.5f, 320};
        Object& text = Object::Create(part.name, &banner.object);
        Label& title = Styled::MakeLabel(text, InWords(part.name), style.sizes.title);
        title.SetColor(style.dark.Of(Tone::Text));
        title.SetFontStyle(Font::Style::Bold);
        title.SetOverflowMethod(Label::Overflow::ShrinkContent);
        title.SetMaxLineCount(1);
        title.SetAnchor(&banner.object, 60, 8, -60, -8);
        made[part.name].push_back(&text);
      }
      if (part.place == Place::Close) {
        Object& close = Object::Create(part.name, &frame);
        Styled::MakeCloseButton(close);
        Widget& widget = *close.Get<Widget>();
        widget.topAnchor = {&frame, 1, -margin};
        widget.rightAnchor = {&frame, 1, -right};
        right += touch + style.distances.gap;
        Complete(close, part);
      }
    }
  }

  void Fill(Object& flow, Place place) {
    for (const Part& part : all)
      if (part.place == place) AddPart(flow, part);
  }

  void AddPart(Object& flow, const Part& part) {
    const ComponentType* kind = part.kind();
    // Whatever stands among the buttons is one.
    bool isButton = part.place == Place::Actions && (!kind || kind == &ComponentTypeOf<SpriteWidget>());
    auto known = makers->byKind.find(isButton ? &ComponentTypeOf<Button>() : kind);
    // A kind without a maker gets an empty area under its heading; Complete then adds the
    // component itself.
    Makers::Entry maker = known == makers->byKind.end() ? Makers::Entry{MakeArea, false} : known->second;
    std::string caption = InWords(part.name);
    // A dialog's texts speak for themselves.
    bool isMessage = kind == &ComponentTypeOf<Label>() && isDialog;
    bool isIconOfRow = isRow && maker.make == MakeIcon;
    // A value, picture, grid or bar needs a heading to say what it is. Buttons, toggles and inputs
    // carry their caption, and texts of a dialog, icons of a row, titles and tabs go without.
    bool needsHeading = !maker.saysWhatItIs && !isMessage && !isIconOfRow && part.place != Place::Title &&
                        part.place != Place::Tabs;
    Object* place = needsHeading ? &AddCell(flow, caption, maker.isWide) : &flow;
    // Side by side, or over two columns.
    int32_t widest = needsHeading ? cellWidth : cellWidth * 2 + style.distances.gap;
    for (int32_t i = 0; i < (part.isList ? partsInList : 1); i++) {
      Object& object = Object::Create(part.name + (part.isList ? ToText(i + 1) : ""), place);
      if (maker.make == MakeButton) {
        // The first one below a window is what most people come for.
        bool isFirst = part.place == Place::Actions && !std::exchange(hasFirstButton, true);
        Styled::MakeButton(object, caption, !isFirst);
      } else {
        // A label shows a dash in place of a value, as its name stands in the heading.
        maker.make(object, kind == &ComponentTypeOf<Label>() ? "–" : caption);
      }
      // A maker, a registered one included, has to leave a widget on the object, or this fails.
      Widget& widget = *object.Get<Widget>();
      if (part.isList && maker.make == MakeIcon) widget.SetSize(smallIconSize, smallIconSize);
      // Narrows but never widens. In a cell the limit is 250, so a slider of 400 is cut to that;
      // without a heading it is 516, and an input of 480 stays as it is.
      widget.SetWidth(std::min(widget.Width(), widest));
      if (isMessage) {
        Label& message = *object.Get<Label>();
        message.SetOverflowWidth(dialogWidth - style.distances.margin * 4);
        message.SetAlignment(Alignment::Center);
      }
      Complete(object, part);
    }
  }

  // A place with a small heading.
  Object& AddCell(Object& flow, std::string_view heading, bool isWide) {
    Flow& cell = AddFlow(flow, "Cell", Pivot::TopLeft, Pivot::TopLeft);
    cell.gap = Vector2(4);
    cell.fillsView = isWide;
    cell.object.Get<Widget>()->SetWidth(cellWidth);
    Label& name = Styled::MakeLabel(Object::Create("Name", &cell.object), heading, style.sizes.small);
    name.SetColor(style.parchment.Of(Tone::Muted));
    name.SetRawPivot(Pivot::TopLeft);
    name.SetOverflowMethod(Label::Overflow::ResizeHeight);
    name.SetWidth(cellWidth);
    return cell.object;
  }

  void Complete(Object& object, const Part& part) {
    // Adds the component if the maker did not. A binding without a kind must fit any object, as
    // kind() is dereferenced otherwise.
    if (!part.fits(object)) object.Add(*part.kind());
    made[part.name].push_back(&object);
  }

  void MakeWithin() {
    for (const Part& part : all) {
      if (part.place != Place::Within) continue;
      // For a list of buttons this is the first one. The vector isn't empty, since each of the
      // three layouts fills Place::Actions before this runs.
      Object& owner = *made[part.owner][0];
      // The caption that MakeButton created serves as the text if it fits, so the button does not
      // get a second one. Once one child is taken, the others are passed over.
      for (Object* place : owner.Children())
        if (part.fits(*place) && made[part.name].empty()) made[part.name].push_back(place);
      if (made[part.name].empty()) Complete(Object::Create(part.name, &owner), part);
    }
  }

  void List() {
    for (const Part& part : all) {
      std::vector<Object*>& objects = made[part.name];
      if (part.isList) {
        parts.multipleDataList.push_back({part.name, {objects.begin(), objects.end()}});
      } else {
        parts.singleDataList.push_back({part.name, objects[0]});
      }
    }
  }

  const Style& style;
  Object& root;
  TemplateParts& parts;
  std::vector<Part> all;
  bool isDialog = false, isRow = false, hasFirstButton = false;
  // By the binding's name, in the order of creation. The keys are views, so the names have to
  // outlive the maker.
  std::unordered_map<std::string_view, std::vector<Object*>> made;
};

}  // namespace

Place PlaceOf(const Binding& binding) {
  const ComponentType* kind = binding.kind();
  const std::string name = ToLowerAscii(binding.name);
  auto begins = [&](std::string_view word) { return name.starts_with(word); };
  if (IsLabel(binding) && (begins("title") || begins("lbltitle") || begins("panelname"))) return Place::Title;
  auto known = makers->byKind.find(kind);
  Place usual = known == makers->byKind.end() ? Place::Body : known->second.usual;
  // What calls itself a button is one, whatever the window needs of it.
  bool isBare = !binding.isList && (!kind || kind == &ComponentTypeOf<SpriteWidget>());
  // A sprite or a bare object named "okBtn" goes to the buttons; AddPart then makes a real Button
  // there.
  if (isBare && (name.ends_with("btn") || name.ends_with("button"))) usual = Place::Actions;
  // Asked last, so that it also catches what became a button by its name: "closeBtn" ends up here.
  // "backb" takes "backButton" but leaves "backgroundButton" among the actions.
  if (usual == Place::Actions && (begins("close") || begins("return") || name == "back" || begins("backb")))
    return Place::Close;
  return usual;
}

void RegisterPartMaker(const ComponentType& kind, PartMaker maker, Place usual) {
  // Replaces a maker that is there. Such a part gets no heading and is not wide; templates made
  // before keep what they have.
  makers->byKind[&kind] = {maker, true, false, usual};
}

Template& MakeTemplate(const std::string& name, TemplateShape shape, std::span<const Binding> bindings,
                       const ComponentType& partsType) {
  World::Sleep sleep;
  Object& root = Object::Create(name);
  root.layer = interfaceLayer;
  // Throws std::bad_cast for a type that is not a TemplateParts. It has to be on the root before
  // Make runs, as List writes into it.
  auto& parts = dynamic_cast<TemplateParts&>(root.Add(partsType));
  TemplateMaker(root, parts, bindings).Make(shape);
  Template& made = *new Template;
  made.name = name;
  made.original = &root;
  return made;
}

}  // namespace Engine
