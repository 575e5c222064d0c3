/*
 * Lays out a text within a widget's size, or fits the size to the text, and turns it into
 * vertices. Setters only record a change; MarkAsChanged drops the old layout, and the next reader
 * of a size, a position or the vertices has Process lay the text out anew from Settings. Process
 * may write the label's own width and height, which is why these are read through Width and
 * Height. Roles, tones and grounds are a layer above: they look up the current Style and write
 * ordinary settings and colours. Questions about other texts or widths use a printer of their own
 * and leave the kept layout alone.
 */
#include "engine/kit/Label.h"

#include "engine/base/Text.h"
#include "engine/draw/Texture.h"
#include "engine/kit/Layout.h"
#include "engine/kit/Style.h"
#include "engine/kit/UIRoot.h"

namespace Engine {

namespace {

struct Look {
  TextRole role;
  // Points to a member of the style's sizes, not to a number, so SetRole reads the size from the
  // style that is current at that moment.
  int32_t Style::Sizes::* size;
  bool isBold;
  int32_t lines;  // 0: as many as it takes
  Alignment alignment;
  Tone tone;
  Ground ground;
};
// Uses the role's number as the index into the table, so the rows have to stand in the order of
// the enum.
const Look& LookOf(TextRole role) {
  using enum Alignment;
  using Sizes = Style::Sizes;
  static constexpr Look looks[] = {
      {TextRole::Nothing, &Sizes::text, false, 0, Automatic, Tone::Text, Ground::Parchment},
      {TextRole::Title, &Sizes::title, true, 1, Center, Tone::Text, Ground::Dark},
      {TextRole::Heading, &Sizes::heading, true, 1, Left, Tone::Text, Ground::Parchment},
      {TextRole::Name, &Sizes::name, true, 1, Left, Tone::Text, Ground::Parchment},
      {TextRole::Value, &Sizes::value, true, 1, Right, Tone::Text, Ground::Parchment},
      {TextRole::Text, &Sizes::text, false, 0, Left, Tone::Text, Ground::Parchment},
      {TextRole::Hint, &Sizes::hint, false, 0, Left, Tone::Muted, Ground::Parchment},
      {TextRole::Danger, &Sizes::danger, true, 1, Right, Tone::Bad, Ground::Parchment},
      {TextRole::Count, &Sizes::count, true, 1, Right, Tone::Text, Ground::Picture},
      {TextRole::Caption, &Sizes::button, false, 1, Center, Tone::Text, Ground::Dark},
  };
  // Stops the build when rows and roles part. The count goes up only where a row's role has the
  // number expected next: with Title and Heading swapped it ends at 2 instead of 10. A new role
  // needs a row here and a name in roleNames.
  static_assert([] {
    size_t place = 0;
    for (const Look& look : looks) place += static_cast<size_t>(look.role) == place;
    return place == std::size(looks) && place == roleNames.size();
  }());
  return looks[static_cast<size_t>(role)];
}

// What a template says of these by name also changes the letters.
template <class E, auto set, auto member>
const FieldKind& LookKind() {
  static constexpr FieldKind kind{[](const Field& field, std::string_view text, const FieldSource& source) {
                                    E value{};
                                    Fields plain;
                                    plain("", value, {});
                                    plain.all[0].names = field.names;
                                    plain.all[0].kind->read(plain.all[0], text, source);
                                    (static_cast<Label*>(field.value)->*set)(value);
                                  },
                                  [](const Field& to, const Field& from, const FieldMapping&) {
                                    static_cast<Label*>(to.value)->*member =
                                        static_cast<Label*>(from.value)->*member;
                                  },
                                  [](const Field&, void (*)(Asset*, void*), void*) {}};
  return kind;
}

// Even sizes keep what is held in the middle on whole pixels.
int32_t ToEven(float size) {
  int32_t whole = static_cast<int32_t>(std::ceil(size));
  return whole + whole % 2;
}

}  // namespace

// Overwrites font size, style, line count, alignment and markup, so settings that differ from the
// role's have to be made after it.
void Label::SetRole(TextRole newRole) {
  role = newRole;
  const Look& look = LookOf(role);
  SetFontSize(Style::Current().sizes.*look.size);
  SetFontStyle(look.isBold ? Font::Style::Bold : Font::Style::Normal);
  SetMaxLineCount(look.lines);
  SetAlignment(look.alignment);
  SetSupportEncoding(false);  // what players call themselves is no markup
  // The ground stays the same, but with Usual the role decides what it means, so colour and effect
  // have to be taken again. This needs the new role to be stored already.
  SetGround(ground);
}
void Label::SetTone(Tone newTone) {
  tone = newTone;
  TakeColor();
}
void Label::SetGround(Ground newGround) {
  ground = newGround;
  TakeColor();
  // Sets the effect in either case: one chosen by hand is lost here and also in SetRole, which
  // ends in this method.
  SetEffectStyle(FinalGround() == Ground::Picture ? TextEffect::Outline8 : TextEffect::None);
  SetEffectColor(Style::Current().parchment.Of(Tone::Text));
  SetEffectDistance(Vector2(2));
}
Ground Label::FinalGround() const { return ground == Ground::Usual ? LookOf(role).ground : ground; }
// Usual stands for the role's own tone. The alpha is carried over from the present colour, so a
// half faded label stays half faded when its tone changes.
void Label::TakeColor() {
  const Style& style = Style::Current();
  const Palette& palette = FinalGround() == Ground::Parchment ? style.parchment : style.dark;
  SetColor(palette.Of(tone == Tone::Usual ? LookOf(role).tone : tone).WithAlpha(Alpha()));
}

void Label::SetText(std::string_view newText) {
  // The same text again keeps the finished layout, so callers may set it as often as they like.
  if (newText == text) return;
  text = newText;
  MarkAsChanged();
}

// Gathers what the printer needs to know from the label's fields. Process and the measuring
// methods all start here, and the latter then change their own copy.
TextSettings Label::Settings() const {
  TextSettings settings;
  settings.font = font;
  settings.size = fontSize;
  settings.style = fontStyle;
  settings.maximumLines = maxLineCount;
  settings.spacing = Vector2(spacingX, spacingY);
  settings.markup = supportEncoding;
  settings.alignment = alignment;
  if (alignment == Alignment::Automatic) {
    constexpr Alignment byPivot[] = {Alignment::Left, Alignment::Center, Alignment::Right};
    // Counts on pivots being numbered in rows of left, centre and right: pivot 4 leaves 1 and
    // centres the text.
    settings.alignment = byPivot[static_cast<int32_t>(GetPivot()) % 3];
  }
  Vector4 region = DrawRegion();
  // The region holds fractions of the size: 200 wide with a region from 0.25 to 1 leaves 150 for
  // the text.
  settings.area = {std::round(static_cast<float>(width) * (region.z - region.x)),
                   std::round(static_cast<float>(height) * (region.w - region.y))};
  if (overflow == Overflow::ResizeFreely)
    settings.area.x = overflowWidth > 0 ? static_cast<float>(overflowWidth) : noLimit;
  // Here and in the other comparisons with ResizeFreely, the two methods that resize must stay the
  // last of the enum.
  if (overflow >= Overflow::ResizeFreely) settings.area.y = noLimit;
  settings.shrinks = overflow == Overflow::ShrinkContent;
  settings.smallest = smallestFontSize;
  settings.ellipsis = settings.shrinks || (overflow == Overflow::ClampContent && overflowEllipsis);
  return settings;
}

void Label::Process() const {
  // The layout holds for one size of the label. A new size or MarkAsChanged, which puts -1 here,
  // makes it due again.
  if (processedFor == Vector2Int(width, height)) return;
  printer.LayOut(text, Settings());
  // Must be emptied before the text is judged anew, or Shown would go on giving an old short form
  // after the full number fits again.
  shortened.clear();
  const bool isNumber = role == TextRole::Value || role == TextRole::Danger || role == TextRole::Count;
  // Only roles for numbers are shortened, and only when the full text does not fit. The layout
  // then belongs to the short form, so whoever reads it has to pair it with Shown.
  if (isNumber && !printer.Fits()) printer.LayOut(shortened = ShortenNumbers(text), Settings());
  Label& self = const_cast<Label&>(*this);  // its size is a part of what it shows
  const bool resizes = overflow >= Overflow::ResizeFreely;
  if (resizes) {
    Vector2 size = printer.PrintedSize();
    if (overflowWidth > 0) size.x = std::min(size.x, static_cast<float>(overflowWidth));
    // Writes the members directly, as the fit is part of this layout and no new change. A printed
    // width of 103.4 makes the label 104 wide, or its minimum if that is more.
    if (overflow == Overflow::ResizeFreely) self.width = std::max(ToEven(size.x), MinimumWidth());
    self.height = std::max(ToEven(size.y), MinimumHeight());
  }
  // With ResizeFreely the text may have been laid out without a limit, so the printer learns the
  // final width only now.
  printer.SetWidth(static_cast<float>(width) * (DrawRegion().z - DrawRegion().x));
  // Stores the size after the fit; the one from before would make the next call lay everything out
  // again. It also comes before ResizeCollider, so that a size read from there finds the layout
  // done.
  processedFor = {width, height};
  if (resizes && autoResizeBoxCollider) self.ResizeCollider();
}

std::string Label::ProcessedText() const {
  Process();
  return printer.WrappedText(Shown());
}
Vector2 Label::PrintedSize() const {
  Process();
  return printer.PrintedSize();
}
int32_t Label::FinalFontSize() const {
  Process();
  return printer.FontSize();
}
// Answers for a width without touching the label's layout or size. The last two widths are kept,
// newest first, so asking for 200, 300 and 200 again measures twice. MarkAsChanged forgets both.
Vector2 Label::NeededSize(int32_t atWidth) const {
  if (needed[1].width == atWidth) std::swap(needed[0], needed[1]);
  if (needed[0].width == atWidth) return needed[0].size;
  TextSettings settings = Settings();
  settings.shrinks = false;
  settings.area = {static_cast<float>(atWidth), noLimit};
  TextPrinter page;
  page.LayOut(text, settings);
  // An empty text still takes the height of one line.
  Vector2 size = glm::max(page.PrintedSize(), Vector2(0, page.LineHeight()));
  // The new answer moves to the front, the former first becomes the second, and the older one
  // drops out.
  needed[1] = std::exchange(needed[0], {atWidth, {ToEven(size.x), ToEven(size.y)}});
  return needed[0].size;
}
int32_t Label::Width() const {
  // Only ResizeFreely lets the text decide the width, so the other methods need no layout. Process
  // itself reads the member, not this method, and so does not come back here.
  if (overflow == Overflow::ResizeFreely) Process();
  return width;
}
int32_t Label::Height() const {
  if (overflow >= Overflow::ResizeFreely) Process();
  return height;
}

// Wraps at the label's width with letters of full size. The output is filled even when the answer
// is false.
bool Label::Wrap(std::string_view other, std::string& wrapped) const {
  TextSettings settings = Settings();
  settings.shrinks = false;
  TextPrinter page;
  page.LayOut(other, settings);
  wrapped = page.WrappedText(other);
  return page.Fits();
}

size_t Label::CalculateOffsetToFit(std::string_view other) const {
  // The namespace has to be named, since the method of the same name hides the free function.
  return Engine::CalculateOffsetToFit(other, Settings());
}

// Needs a finished layout, so callers run Process first. In a label from -20 to 20 a text 16 high
// starts at 20 when held at the top, at 8 in the middle and at -4 at the bottom, where it ends at
// -20.
Vector2 Label::Offset() const {
  // The text stands as the label is held: at its top, in its middle or at its bottom.
  Vector4 dimensions = DrawingDimensions();
  float height = dimensions.w - dimensions.y, held = PivotOffset(GetPivot()).y;
  float printed = text.empty() ? printer.LineHeight() : printer.PrintedSize().y;  // a caret stands there
  return {std::round(dimensions.x), std::round(dimensions.y + height * held + printed * (1 - held))};
}

int32_t Label::GetCharacterIndexAtPosition(Vector3 worldPoint, bool precise) const {
  return GetCharacterIndexAtPosition(Vector2(object.PointToLocal(worldPoint)), precise);
}
int32_t Label::GetCharacterIndexAtPosition(Vector2 localPoint, bool precise) const {
  Process();
  // The printer counts from the text's left top corner, with y falling below 0 down the lines;
  // taking off the offset brings the point there.
  return printer.PositionAt(localPoint - Offset(), precise);
}
std::string Label::GetWordAtPosition(Vector3 worldPoint) const {
  // Asks precisely, so a point beside the letters gives -1 and not the nearest caret place.
  return GetWordAtCharacterIndex(GetCharacterIndexAtPosition(worldPoint, true));
}
std::string Label::GetUrlAtPosition(Vector3 worldPoint) const {
  return GetUrlAtCharacterIndex(GetCharacterIndexAtPosition(worldPoint, true));
}

int32_t Label::GetCharacterIndex(int32_t currentIndex, std::string_view key) const {
  Process();
  Vector2 probe = printer.CaretPlace(currentIndex);
  float step = printer.LineHeight() + static_cast<float>(spacingY);
  if (key == "Up") probe.y += step;
  if (key == "Down") probe.y -= step;
  if (key == "Home") probe.x = -noLimit;
  if (key == "End") probe.x = noLimit;
  if (probe.y > 0) return 0;
  if (probe.y < -printer.PrintedSize().y) return static_cast<int32_t>(text.size());
  return printer.PositionAt(probe);
}

void Label::PrintOverlay(int32_t start, int32_t end, std::vector<Vertex>* caret,
                         std::vector<Vertex>* highlight, Color caretColor, Color highlightColor) const {
  Process();
  // The lists may already hold quads of others; from these counts on the vertices are this call's,
  // and only they are moved and coloured.
  size_t caretStart = caret ? caret->size() : 0, highlightStart = highlight ? highlight->size() : 0;
  printer.PrintCaretAndSelection(start, end, caret, highlight);
  // Moves the quads from the printer's space into the label's and lets them fade with it: a caret
  // of alpha 0.8 on a label at 0.5 gets 0.4.
  auto finish = [&](std::vector<Vertex>* vertices, size_t first, Color color) {
    if (!vertices) return;
    for (size_t i = first; i < vertices->size(); i++) {
      (*vertices)[i].position += Vector3(Offset(), 0);
      (*vertices)[i].color = color.WithAlpha(color.a * FillColor().a);
    }
  };
  finish(caret, caretStart, caretColor);
  finish(highlight, highlightStart, highlightColor);
}

bool Label::IsAnchoredHorizontally() const {
  // The text sets this width, so it counts as held just as if anchors gave it.
  return Widget::IsAnchoredHorizontally() || overflow == Overflow::ResizeFreely;
}
bool Label::IsAnchoredVertically() const {
  return Widget::IsAnchoredVertically() || overflow >= Overflow::ResizeFreely;
}

void Label::FollowAnchors() {
  // A size that both sides of the anchors give can't follow the text.
  bool wide = leftAnchor.target && rightAnchor.target, high = bottomAnchor.target && topAnchor.target;
  // ResizeFreely gives way only when both directions are fixed, ResizeHeight as soon as the height
  // is. The change is lasting: the method does not return when the anchors go.
  if ((overflow == Overflow::ResizeFreely && wide && high) || (overflow == Overflow::ResizeHeight && high))
    SetOverflowMethod(Overflow::ShrinkContent);
  Widget::FollowAnchors();
}

void Label::MakePixelPerfect() {
  Widget::MakePixelPerfect();
  object.SetLocalScale(1);
  if (overflow == Overflow::ResizeFreely) return;
  TextSettings settings = Settings();
  settings.shrinks = false;
  settings.area.y = noLimit;
  TextPrinter page;
  page.LayOut(text, settings);
  // Only grows the label: a size that is larger than the text needs is kept.
  SetSize(std::max(width, ToEven(page.PrintedSize().x)), std::max(height, ToEven(page.PrintedSize().y)));
}

// Lays out nothing itself, so many setters in a row cost one layout at the next reading.
void Label::MarkAsChanged() {
  processedFor = Vector2Int(-1);
  needed = {};
  Widget::MarkAsChanged();
}

// Must choose the font as OnFill does, because the quads made there refer to places in this
// texture.
Texture* Label::MainTexture() const { return &(font ? *font : Font::Default()).GlyphTexture(); }

void Label::OnFill(std::vector<Vertex>& vertices) {
  Process();
  Font& used = font ? *font : Font::Default();
  TheLayout().WatchFont(used);
  UIRoot* root = UIRoot::Of(object);
  const Color color = FillColor();
  TextPrinter::Gradient gradient{gradientTop, gradientBottom};
  size_t start = vertices.size();
  printer.Print(vertices, color, root ? 1 / root->PixelSizeAdjustment() : 1,
                applyGradient ? &gradient : nullptr);
  Vector3 offset(Offset(), 0);
  // Vertices before start were in the list already and keep their place.
  for (size_t i = start; i < vertices.size(); i++) vertices[i].position += offset;
  if (effectStyle == TextEffect::None) return;

  // Copies in the effect's colour lie below the letters themselves.
  constexpr Vector2 ways[] = {{1, -1}, {-1, 1}, {1, 1}, {-1, -1}, {-1, 0}, {1, 0}, {0, 1}, {0, -1}};
  // Indexed by the effect, and says how many of the ways above are used from the front: Shadow
  // takes the first, Outline the four diagonals, Outline8 the four sides as well. The order of
  // both lists therefore matters.
  constexpr size_t copies[] = {0, 1, 4, 8};
  // The letters are set aside and the list is cut back, so that the copies come first and the
  // letters are drawn over them.
  std::vector<Vertex> letters(vertices.begin() + start, vertices.end());
  vertices.resize(start);
  const size_t count = copies[static_cast<size_t>(effectStyle)];
  vertices.reserve(start + letters.size() * (count + 1));
  // Where the copies lie on each other they add up, to no more than the letters have.
  auto fade = [=](float alpha) {
    // For a letter of alpha 0.5 and 4 copies, each gets 1 - 0.5^(1/4), about 0.16; four of them on
    // one spot add up to 0.5 again. Full letters have full copies.
    return alpha < 1 ? 1 - std::pow(1 - alpha, 1 / static_cast<float>(count)) : 1;
  };
  for (size_t copy = 0; copy < count; copy++) {
    for (const Vertex& vertex : letters) {
      vertices.push_back(vertex);
      vertices.back().position += Vector3(ways[copy] * effectDistance, 0);
      vertices.back().color = effectColor.WithAlpha(effectColor.a * fade(vertex.color.a));
    }
  }
  // The letters themselves begin here, after all copies: 40 vertices with Outline, in a list that
  // was empty, put this at 160.
  postFillStart = vertices.size();
  vertices.insert(vertices.end(), letters.begin(), letters.end());
}

void Label::Describe(Fields& fields) {
  Widget::Describe(fields);
  fields("text", text);
  // Role, tone and ground pass the label itself in place of the member, as LookKind casts the
  // value back to a Label to call the setter.
  fields.all.push_back({"role", &LookKind<TextRole, &Label::SetRole, &Label::role>(), this, roleNames});
  fields.all.push_back({"tone", &LookKind<Tone, &Label::SetTone, &Label::tone>(), this, toneNames});
  fields.all.push_back({"ground", &LookKind<Ground, &Label::SetGround, &Label::ground>(), this, groundNames});
  fields("font", font);
  fields("fontSize", fontSize);
  fields("smallestFontSize", smallestFontSize);
  fields("fontStyle", fontStyle, {"Normal", "Bold"});
  fields("alignment", alignment, {"Automatic", "Left", "Center", "Right", "Justified"});
  // The names stand in the order of the enum, here and in the other lists.
  fields("overflow", overflow, {"ShrinkContent", "ClampContent", "ResizeFreely", "ResizeHeight"});
  fields("maxLineCount", maxLineCount);
  fields("spacingX", spacingX);
  fields("spacingY", spacingY);
  fields("overflowWidth", overflowWidth);
  fields("overflowEllipsis", overflowEllipsis);
  fields("supportEncoding", supportEncoding);
  fields("effectStyle", effectStyle, {"None", "Shadow", "Outline", "Outline8"});
  fields("effectColor", effectColor);
  fields("effectDistance", effectDistance);
  fields("applyGradient", applyGradient);
  fields("gradientTop", gradientTop);
  fields("gradientBottom", gradientBottom);
}

}  // namespace Engine
