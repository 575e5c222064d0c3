/*
 * Checks how text is broken into lines, shrunk, coloured, found under a point and drawn. Some
 * tests work on TextPrinter alone: LayOut arranges a text by its settings, and Print turns the
 * result into quads of four vertices. Others go through a Label, which adds its size, pivot,
 * overflow, style and links. Positions in a text count bytes, markup included, so a Chinese letter
 * advances them by 3. Places count down from the top, which makes y negative on the lines of a
 * printed text.
 */
#include "KitScreen.h"
#include "engine/base/Text.h"
#include "engine/kit/Label.h"
#include "engine/kit/Markup.h"
#include "engine/kit/Style.h"

namespace Engine {

// Chinese letters are as wide as they are high, which makes widths easy to tell.
class TextTest : public KitScreen {
 protected:
  static TextPrinter LayOut(std::string_view text, const TextSettings& settings) {
    TextPrinter printer;
    printer.LayOut(text, settings);
    return printer;
  }
  // The texture is where one letter differs from another.
  static std::vector<Vertex> Print(const TextPrinter& printer, float density = 1) {
    std::vector<Vertex> vertices;
    printer.Print(vertices, Color(), density);
    return vertices;
  }
};

TEST_F(TextTest, LinesBreakWhereEachScriptAllows) {
  // Marks of colour stay in the wrapped text but take no width, and both spaces between words are
  // kept. A line takes at least one letter even if that is too wide, as the last case shows with
  // room for half a letter.
  struct {
    float letters;  // that fit on a line
    const char *text, *wrapped;
  } cases[] = {
      {3, "中文字体测试", "中文字\n体测试"},
      {4, "哪些是士兵。", "哪些是\n士兵。"},    // none is left alone on the last line
      {2, "你好，世界", "你\n好，\n世界"},      // no line begins with a comma
      {3, "他说「你好」", "他说\n「你\n好」"},  // nor ends with an opening mark
      {4, "go on, army", "go on,\narmy"},
      {4, "one  two", "one  two"},
      {4, "a\n\nb", "a\n\nb"},
      {2, "mmmmmm", "mm\nmm\nmm"},  // better than to lose some
      {4, "[FF0000]中文[-]字体测试", "[FF0000]中文[-]字体\n测试"},
      {3, "攻击attack军队", "攻击\nattack\n军队"},
      {0.5f, "中文", "中\n文"},
  };
  for (auto& line : cases) {
    TextSettings settings;
    settings.size = 20;
    // At size 20 a Chinese letter is 20 wide, so 3 letters make a line of 60.
    settings.area.x = line.letters * 20;
    EXPECT_EQ(LayOut(line.text, settings).WrappedText(line.text), line.wrapped);
  }
}

TEST_F(TextTest, WhatDoesNotFitIsCutOffOrShrunk) {
  TextSettings settings;
  settings.size = 20;
  settings.area = {100, 50};
  const std::string text = "一二三四五六七八九十甲乙丙丁戊";  // three lines, for two of which there is room
  TextPrinter printer = LayOut(text, settings);
  EXPECT_FALSE(printer.Fits());
  EXPECT_EQ(printer.WrappedText(text), "一二三四五\n六七八九十");
  settings.ellipsis = true;
  printer = LayOut(text, settings);
  // The ellipsis needs room on the last line as well, so the tenth letter gives way to it.
  EXPECT_EQ(printer.WrappedText(text), "一二三四五\n六七八九…");
  EXPECT_LE(printer.PrintedSize().x, 100);
  settings.shrinks = true;
  printer = LayOut(text, settings);
  // Smaller letters are tried before any are cut off, so the ellipsis that is still switched on
  // does not show.
  EXPECT_TRUE(printer.Fits());
  EXPECT_LT(printer.FontSize(), 20);
  EXPECT_GE(printer.FontSize(), 14);
  EXPECT_LE(printer.PrintedSize().x, 100);
  settings.maximumLines = 1;
  // Fifteen letters on one line of 100 allow for 100 / 15, which is 6 in whole sizes.
  EXPECT_EQ(LayOut(text, settings).FontSize(), 6);
  settings.smallest = 14;
  printer = LayOut(text, settings);
  EXPECT_EQ(printer.FontSize(), 14);
  // At 14 there is room for 7 letters on a line of 100, six of the text and the ellipsis. As it
  // may not shrink further, it cuts.
  EXPECT_EQ(printer.WrappedText(text), "一二三四五六…");
}

TEST_F(TextTest, AWordStaysWholeWhereLettersALittleSmallerAreEnough) {
  struct {
    const char* text;
    int32_t least, most;  // size of the letters
    const char* wrapped;
  } cases[] = {{"Longbowmen of", 14, 19, "Longbowmen\nof"},
               {"Longbow men", 20, 20, "Longbow\nmen"},
               {"Longbowmenofthe", 20, 20, "Longbowme\nnofthe"}};
  TextSettings settings;
  settings.size = 20;
  // Measured before the area is set, so the width is that of nine letters on one unbroken line.
  settings.area = {LayOut("Longbowme", settings).PrintedSize().x, 50};
  settings.shrinks = true;
  for (const auto& [text, least, most, wrapped] : cases) {
    TextPrinter printer = LayOut(text, settings);
    EXPECT_EQ(printer.WrappedText(text), wrapped);
    EXPECT_GE(printer.FontSize(), least) << text;
    EXPECT_LE(printer.FontSize(), most) << text;
  }
}

TEST_F(TextTest, MarkupColoursAndUnderlinesWhatIsInside) {
  TextSettings settings;
  // Gives one character for each quad, by the colour of its first vertex: w for the default, r for
  // red, h for red that is partly transparent, g for the rest. Its length therefore also tells how
  // many quads were drawn.
  auto colorsOf = [&](std::string_view text) {
    std::string colors;
    for (size_t i = 0; i < Print(LayOut(text, settings)).size(); i += 4) {
      Color color = Print(LayOut(text, settings))[i].color;
      colors += color == Color() ? 'w' : color.g == 0 ? (color.a < 1 ? 'h' : 'r') : 'g';
    }
    return colors;
  };
  // Colours are stacked: the first closing mark goes back from green to red, the second from red
  // to the default.
  EXPECT_EQ(colorsOf("a[FF0000]b[00FF00]c[-]d[-]e"), "wrgrw");
  // One closing mark too many changes nothing.
  EXPECT_EQ(colorsOf("[FF000080]b[-][-]c"), "hw");
  EXPECT_EQ(colorsOf("[x]"), "www");  // what is no markup stands there
  // Three letters and two quads more for the line under them.
  EXPECT_EQ(colorsOf("[u]ab[/u]c"), "wwwww");
  settings.markup = false;
  EXPECT_EQ(colorsOf("[-]"), "www");
  EXPECT_EQ(StripMarkup("[FF0000]a[-] [url=x]b[/url] [c"), "a b [c");
  // Of what others write only whole marks count, and nobody's name reaches beyond itself.
  settings.markup = true;
  // An opening mark without its closing one is shown as plain letters. In the last text the first
  // 14 characters are therefore drawn as they stand, and only the b inside a complete pair turns
  // red. The space in the second text yields no quad, which leaves 13 of its 14 characters.
  for (const auto& [text, colors] : {std::pair("[FF0000]b[-]c", "rw"),
                                     {"[FF000000]Al a", "wwwwwwwwwwwww"},
                                     {"a[-]b", "wwwww"},
                                     {"[url=[FF0000]Al", "wwwwwwwwwwwwwww"},
                                     {"[b[FF000000]Al[FF0000]b[-]c", "wwwwwwwwwwwwwwrw"}})
    EXPECT_EQ(colorsOf(TameMarkup(text)), colors) << text;
  // Markup takes no room.
  EXPECT_EQ(LayOut("中[00FF00]文[-]", settings).PrintedSize(), LayOut("中文", settings).PrintedSize());
}

TEST_F(TextTest, PointsFindLettersAndLetterFindTheirPlace) {
  TextSettings settings;
  settings.size = 20;
  settings.area.x = 100;
  const std::string text = "ab[FF0000]中文[-]cd\nefg 一二三四五";
  TextPrinter printer = LayOut(text, settings);
  // The five Chinese letters fill the width of 100 by themselves, so the second paragraph breaks
  // after "efg".
  ASSERT_EQ(printer.LineCount(), 3);
  for (size_t position = 0; position < text.size();) {
    size_t start = position;
    // Moves the position on to the next letter, which is why the start was kept.
    char32_t letter = NextCodePoint(text, position);
    // Marks are stepped over as a whole, since no letter is drawn for them that a point could
    // find.
    if (letter == U'[') position = text.find(']', start) + 1;
    if (letter == U'[' || letter == U'\n') continue;
    Vector2 place = printer.CaretPlace(static_cast<int32_t>(start));
    // One unit to the right of the caret lies inside the letter that follows it, so the way from
    // position to place and back has to end where it began.
    EXPECT_EQ(printer.PositionAt(place + Vector2(1, 0)), static_cast<int32_t>(start));
    EXPECT_EQ(printer.PositionAt(place + Vector2(1, 0), true), static_cast<int32_t>(start));
  }
  // Without the strict flag a point outside goes to the nearest end of the text; with it, the
  // answer is -1 where there is no letter.
  EXPECT_EQ(printer.PositionAt({-50, -5}), 0);
  EXPECT_EQ(printer.PositionAt({500, -5000}), static_cast<int32_t>(text.size()));
  EXPECT_EQ(printer.PositionAt({500, -5}, true), -1);
  EXPECT_EQ(printer.PositionAt({5, 500}, true), -1);
  std::vector<Vertex> caret, selection;
  printer.PrintCaretAndSelection(0, static_cast<int32_t>(text.size()), &caret, &selection);
  EXPECT_EQ(caret.size(), 4u);
  // One quad for each line that the selection runs across.
  EXPECT_EQ(selection.size(), 3u * 4);
}

TEST_F(TextTest, LinksAndWordsAreFoundUnderAFinger) {
  Label& label = Add<Label>("Label");
  label.SetFontSize(20);
  label.SetOverflowMethod(Label::Overflow::ResizeFreely);
  const std::string text = "See [url=map/12,7][u]our castle[/u][/url], now";
  label.SetText(text);
  // Finds a point on the first letter of a part: the caret is printed before it, the middle
  // between two opposite corners is taken, and 3 units to the right lead from the caret into the
  // letter.
  auto at = [&](std::string_view part) {
    std::vector<Vertex> caret;
    int32_t position = static_cast<int32_t>(text.find(part));
    label.PrintOverlay(position, position, &caret, nullptr, {}, {});
    return label.object.PointToWorld((caret[0].position + caret[2].position) / 2.0f + Vector3(3, 0, 0));
  };
  // The link covers both words although the underline is nested in it, and it ends with its own
  // closing mark.
  EXPECT_EQ(label.GetUrlAtPosition(at("our")), "map/12,7");
  EXPECT_EQ(label.GetUrlAtPosition(at("castle")), "map/12,7");
  EXPECT_EQ(label.GetUrlAtPosition(at("See")), "");
  EXPECT_EQ(label.GetUrlAtPosition(at("now")), "");
  EXPECT_EQ(label.GetWordAtPosition(at("castle")), "castle");
  EXPECT_EQ(label.GetUrlAtPosition(Vector3(5)), "");
}

TEST_F(TextTest, TheCaretIsAsHighBeforeTheFirstLetterAsAfterIt) {
  Label& label = AddBox<Label>("Label", {0, 0}, 100, 60);
  label.SetFontSize(20);
  auto height = [&] {
    std::vector<Vertex> caret;
    label.PrintOverlay(0, 0, &caret, nullptr, {}, {});
    return caret[0].position.y;
  };
  // The label has no text yet, so the height has to come from the font and not from a letter.
  float before = height();
  label.SetText("a");
  EXPECT_EQ(height(), before);
}

TEST_F(TextTest, LabelsAreAsLargeAsTheirOverflowAllows) {
  Label& label = AddBox<Label>("Label", {0, 0}, 100, 40);
  label.SetFontSize(20);
  label.SetText("一二三四五六七八九十");
  using Overflow = Label::Overflow;
  struct {
    Overflow overflow;
    Vector2Int size;
    const char* text;
  } cases[] = {{Overflow::ResizeHeight, {100, 50}, "一二三四五\n六七八九十"},
               {Overflow::ResizeFreely, {200, 26}, "一二三四五六七八九十"},
               {Overflow::ClampContent, {100, 26}, "一二三四五"}};
  for (auto& each : cases) {
    // The width of 10 shows that this way of overflow does not wrap at the old width: ten letters
    // still get 200.
    if (each.overflow == Overflow::ResizeFreely) label.SetWidth(10);
    // The case before has left the label 200 wide, so the size to be kept is set anew.
    if (each.overflow == Overflow::ClampContent) label.SetSize(100, 26);
    label.SetOverflowMethod(each.overflow);
    EXPECT_EQ(Vector2Int(label.Width(), label.Height()), each.size) << each.text;
    EXPECT_EQ(label.ProcessedText(), each.text);
  }
  label.SetOverflowMethod(Overflow::ResizeFreely);
  label.SetOverflowWidth(120);
  // Up to 120 it may grow, which is 6 letters, so ten of them take two lines.
  EXPECT_EQ(Vector2Int(label.Width(), label.Height()), Vector2Int(120, 50));
  // A frame around it grows in the frame in which the text does.
  Widget& frame = AddBox("Frame", {0, 0}, 10, 10);
  frame.SetAnchor(&label.object, -10, -10, 10, 10);
  Frame();
  label.SetText("一");
  Frame();
  // The letter is 20 wide and the anchors add 10 on each side. A single Frame has to be enough, so
  // the label must have its new size before the frame around it is placed.
  EXPECT_EQ(frame.Width(), 40);
}

TEST_F(TextTest, TextsStandAsTheyAreHeldAndAligned) {
  Label& label = AddBox<Label>("Label", {0, 0}, 300, 200);
  label.SetFontSize(20);
  label.SetText("中");
  auto middle = [&] {
    std::vector<Vertex> vertices;
    label.OnFill(vertices);
    return Vector2(vertices.at(0).position + vertices.at(2).position) / 2.0f;
  };
  auto expectAt = [&](Vector2 place) {
    Vector2 actual = middle();
    EXPECT_LT(glm::distance(actual, place), 3) << actual.x << " " << actual.y;
  };
  expectAt({0, 0});
  // Vertices are counted from the pivot. At the top left, a letter of 20 has its middle 10 to the
  // right and about half a line down.
  label.SetRawPivot(Pivot::TopLeft);
  expectAt({10, -12});
  label.SetAlignment(Alignment::Right);
  // 300 - 10, as the alignment moves the letter within the width while the pivot stays on the
  // left.
  expectAt({290, -12});
  label.SetRawPivot(Pivot::Bottom);
  // The pivot now is the middle of the lower edge: 150 - 10 to the right, still aligned to that
  // side, and half a line up.
  expectAt({140, 12});
}

TEST_F(TextTest, WhatIsDrawnIsAsLargeAsItMeasures) {
  Label& label = Add<Label>("Label");
  label.SetFontSize(27);
  label.SetOverflowMethod(Label::Overflow::ResizeFreely);
  label.SetText("Wide letters, 和中文, 1234567890");
  const Vector2Int size(label.Width(), label.Height());
  for (Vector2Int screen : {Vector2Int(1280, 720), Vector2Int(1920, 1080), Vector2Int(2560, 1440)}) {
    SetScreen(screen.x, screen.y);
    Frame();
    // The screen may change how sharply letters are drawn but not how large a label is, or layouts
    // would differ between screens.
    EXPECT_EQ(Vector2Int(label.Width(), label.Height()), size);
    std::vector<Vertex> vertices;
    label.OnFill(vertices);
    float left = 1e9f, right = -1e9f;
    for (const Vertex& vertex : vertices) {
      left = std::min(left, vertex.position.x);
      right = std::max(right, vertex.position.x);
    }
    EXPECT_NEAR(right - left, size.x, 5);
  }
}

TEST_F(TextTest, AnEllipsisStandsOnTheLineInLatinAndAtMidHeightInChinese) {
  const auto footOfTheLast = [](std::string_view text) {
    const std::vector<Vertex> vertices = Print(LayOut(text, {.size = 40}));
    // The last vertex is a lower corner of the last letter, so its height tells where that letter
    // stands.
    return vertices.back().position.y;
  };
  const float line = footOfTheLast("m");
  for (const char* text : {"m…", "m……"}) EXPECT_NEAR(footOfTheLast(text), line, 1) << text;
  // What comes just before the ellipsis decides, not how the text begins: after a Chinese letter
  // it is raised even if the text starts with an m. With nothing before it, it is raised too.
  for (const char* text : {"m中…", "中……", "…", "……"}) EXPECT_GT(footOfTheLast(text), line + 8) << text;
}

TEST_F(TextTest, EffectsLieBelowTheLetters) {
  Label& label = Add<Label>("Label");
  label.SetText("ab");
  label.SetEffectColor({0, 0, 1, 1});
  for (auto [effect, copies] : {std::pair{Label::TextEffect::None, 1u},
                                {Label::TextEffect::Shadow, 2u},
                                {Label::TextEffect::Outline, 5u},
                                {Label::TextEffect::Outline8, 9u}}) {
    label.SetEffectStyle(effect);
    std::vector<Vertex> vertices;
    label.OnFill(vertices);
    // Each copy has two letters of four vertices. A shadow adds one copy, an outline 4 or 8.
    EXPECT_EQ(vertices.size(), copies * 2 * 4);
    for (size_t i = 0; i < vertices.size(); i++)
      EXPECT_EQ(vertices[i].color.r, i < vertices.size() - 8 ? 0 : 1);
  }
}

// A full texture begins anew with the letters that are asked for next; what was printed before has to follow.
TEST_F(TextTest, LettersStayRightWhenTheirTextureIsFull) {
  Label& label = AddBox<Label>("Label", {0, 0}, 1800, 200);
  label.SetFontSize(200);
  label.SetText("永");
  Label& other = AddBox<Label>("Other", {0, 0}, 1800, 1000);
  other.SetFontSize(200);
  int32_t rebuilds = 0;
  Font::Default().Rebuilt.Add([&] { rebuilds++; });
  // Each round asks for 20 letters not used before, so the texture has to run full. The 1200 that
  // are possible do not reach the letter of the first label, which is thus not asked for by the
  // other one.
  char32_t letter = U'一';
  for (int i = 0; i < 60 && rebuilds == 0; i++) {
    std::string text;
    for (int k = 0; k < 20; k++) AppendCodePoint(text, letter++);
    other.SetText(text);
    Frame();
  }
  ASSERT_GT(rebuilds, 0);
  // Gives the first label a frame to take up the new place of its letter; its text has not
  // changed, so only the rebuild can cause that.
  Frame();
  Vector4 place = Font::Default().GlyphOf(U'永', 200).texture;
  const std::vector<Vertex>& drawn = CollectDrawItems().at(0).mesh->vertices;
  EXPECT_TRUE(std::ranges::any_of(
      drawn, [&](const Vertex& vertex) { return vertex.texture == Vector2(place.x, place.y); }));
}

TEST_F(TextTest, ACopyKnowsWhatItStandsOn) {
  Style::Use(Style::Read(R"(<style><sizes value="31"/><parchment Text="#000000" Bad="#AA0000"/>
                            <dark Text="#FFFFFF" Bad="#FFAAAA"/></style>)"));
  Label& label = AddBox<Label>("Label", {0, 0}, 100, 40);
  label.SetRole(TextRole::Value);
  label.SetGround(Ground::Dark);
  label.SetFontSize(20);  // said last
  Label& copy = *Object::Clone(label.object, &panel.object).Get<Label>();
  // The default colour is the white of the dark ground; a copy that had lost its ground would show
  // the black of the parchment.
  EXPECT_EQ(copy.GetColor(), Color());
  copy.SetTone(Tone::Bad);
  EXPECT_EQ(copy.GetColor(), Color::FromBytes(0xFF, 0xAA, 0xAA));
  // The size set by hand came after the role and still counts in the copy. Setting the role again
  // makes that the last word, and its 31 returns.
  EXPECT_EQ(copy.FontSize(), 20);
  copy.SetRole(TextRole::Value);
  EXPECT_EQ(copy.FontSize(), 31);
}

TEST_F(TextTest, ANumberTakesItsShortFormRatherThanLoseDigits) {
  Label& label = AddBox<Label>("Label", {0, 0}, 80, 40);
  label.SetRole(TextRole::Value);
  label.SetText("1234567890123");
  // Thirteen digits do not fit into 80, and cutting some off would show a wrong number. Once there
  // is room again, the full one comes back from the text that was kept.
  EXPECT_EQ(label.ProcessedText(), "1.2T");
  label.SetWidth(400);
  EXPECT_EQ(label.ProcessedText(), "1234567890123");
}

TEST_F(TextTest, TheCaretFollowsItsKeys) {
  Label& label = AddBox<Label>("Label", {0, 0}, 100, 100);
  label.SetFontSize(20);
  label.SetText("一二三四五六七八九十");
  // Five letters fit on a line and each takes 3 bytes, so the third begins at 6 and the eighth,
  // right below it, at 21.
  int32_t third = 3 * 2, eighth = 3 * 7;
  EXPECT_EQ(label.GetCharacterIndex(third, "Down"), eighth);
  EXPECT_EQ(label.GetCharacterIndex(eighth, "Up"), third);
  // There is no line above the first, so the caret goes to the start of the text.
  EXPECT_EQ(label.GetCharacterIndex(third, "Up"), 0);
  // Home and End stay on the line of the caret: it begins behind five letters, at 15, and ends
  // with the text at 30.
  EXPECT_EQ(label.GetCharacterIndex(eighth, "Home"), 3 * 5);
  EXPECT_EQ(label.GetCharacterIndex(eighth, "End"), 3 * 10);
}

}  // namespace Engine
