/*
 * Lays out UTF-8 text with optional marks in square brackets as lines in an area, turns them into
 * textured quads, and maps between places in the text and points. LayOut has to come first: Read
 * makes letters of the text, Arrange gives them widths, lines and places and may run again at
 * other sizes, and CutOff drops what still has no room. Printing, caret and position methods only
 * read the letters and lines this leaves. Positions are byte offsets into the text as given, marks
 * included, not indices of letters; y grows upward, so lower lines have smaller y.
 */
#include "engine/kit/TextPrinter.h"

#include <algorithm>

#include "engine/base/Text.h"
#include "engine/kit/Markup.h"

namespace Engine {

namespace {

constexpr float lineFactor = 1.25f;  // a line's height by its letters' size

// Looked up for the letter right of a possible break, so these stay with what they follow. Arrange
// also lets them trail a lone last letter.
constexpr std::u32string_view closingMarks =
    U"!%),.:;?]}>¢°’”†‡›℃…‰、。〉》」』】〕〗〞︰︱︳﹐､﹒﹔﹕﹖﹗﹚﹜﹞！％），．：；？｜］｝～·—々";
// Looked up for the letter left of a possible break: these stay with what comes after them.
constexpr std::u32string_view openingMarks = U"([{<£¥‘“‹〈《「『【〔〖〝﹙﹛﹝（［｛￡￥$";

// Letters between which a line may break without a blank.
bool IsWide(char32_t letter) {
  // The upper end of each range is left out. Wide punctuation lies inside these ranges too, so the
  // mark lists above have to hold it back.
  return (letter >= 0x2E80 && letter < 0xA000) || (letter >= 0xAC00 && letter < 0xD7B0) ||
         (letter >= 0xF900 && letter < 0xFB00) || (letter >= 0xFE30 && letter < 0xFE70) ||
         (letter >= 0xFF00 && letter < 0xFFF0) || (letter >= 0x1F000 && letter < 0x40000);
}

// The order of the tests matters: blanks are settled first, then pairs of narrow letters, then
// marks. One wide letter of the two is enough, so a line may break between "a" and "中", but not
// inside "ab", before "，" or after "（".
bool MayBreakBetween(char32_t left, char32_t right) {
  if (left == U' ' || left == U'\t') return right != U' ' && right != U'\t';
  if (right == U' ' || right == U'\t') return false;  // blanks stay with what they follow
  if (!IsWide(left) && !IsWide(right)) return false;
  return closingMarks.find(right) == closingMarks.npos && openingMarks.find(left) == openingMarks.npos;
}

bool IsBlank(char32_t letter) { return letter == U' ' || letter == U'\t' || letter == U'\n'; }

// There are words, and none of them is Chinese.
template <class Letters>
bool IsLatin(const Letters& letters) {
  // Stays false for an empty text and for one of only "…", which lies above 0x2000.
  bool hasWords = false;
  for (const auto& letter : letters) {
    if (IsWide(letter.code)) return false;
    hasWords |= letter.code < 0x2000 && !IsBlank(letter.code);  // quotes and dashes stand in both
  }
  return hasWords;
}

// What a text in square brackets asks for.
struct Mark {
  // TameMarkup counts on this order: an opening kind is odd and its ending is the next number, so
  // new kinds must be added as such pairs.
  enum Kind { Nothing, ColorOn, ColorOff, UnderlineOn, UnderlineOff, BoldOn, BoldOff, LinkOn, LinkOff };
  Kind kind = Nothing;
  // Means something only when kind is not Nothing; callers test the kind before they jump here.
  size_t end = 0;  // just after the bracket
  Color color;
};

// Takes six digits, or eight with alpha at the end; without it alpha stays 255. "FF8000" becomes
// 255, 128, 0, 255.
std::optional<Color> ReadColor(std::string_view digits) {
  if (digits.size() != 6 && digits.size() != 8) return std::nullopt;
  int bytes[4] = {0, 0, 0, 255};
  for (size_t i = 0; i < digits.size(); i++) {
    char c = digits[i];
    // Setting the bit 32 turns A to F into a to f, so both cases are read.
    int value = c >= '0' && c <= '9'                 ? c - '0'
                : (c | 32) >= 'a' && (c | 32) <= 'f' ? (c | 32) - 'a' + 10
                                                     : -1;
    if (value < 0) return std::nullopt;
    // The first digit of a pair is stored, the second shifts it up: "80" gives 8, then 8 * 16 + 0
    // = 128.
    bytes[i / 2] = i % 2 == 0 ? value : bytes[i / 2] * 16 + value;
  }
  return Color::FromBytes(bytes[0], bytes[1], bytes[2], bytes[3]);
}

// Of the text from an opening bracket on.
Mark ReadMark(std::string_view text, size_t position) {
  // A bracket that is never closed asks for nothing and stays in the text as a plain letter.
  size_t close = text.find(']', position);
  if (close == text.npos) return {};
  std::string_view inside = text.substr(position + 1, close - position - 1);
  constexpr std::pair<std::string_view, Mark::Kind> words[] = {
      {"-", Mark::ColorOff}, {"u", Mark::UnderlineOn}, {"/u", Mark::UnderlineOff},
      {"b", Mark::BoldOn},   {"/b", Mark::BoldOff},    {"/url", Mark::LinkOff}};
  // The whole inside has to match, in lower case and without blanks: "[B]" stays visible text.
  for (auto& [word, kind] : words)
    if (inside == word) return {kind, close + 1, {}};
  // An address ends before the next mark: one that is never closed hides none.
  if (inside.starts_with("url=") && inside.find('[') == inside.npos) return {Mark::LinkOn, close + 1, {}};
  // Six or eight hexadecimal digits are a colour even if they spell a word, as "[facade]" does.
  if (std::optional<Color> color = ReadColor(inside)) return {Mark::ColorOn, close + 1, *color};
  return {};
}

// Adds four corners going round from low: low, upper left, high, lower right. `texture` holds the
// low corner's place in x and y and the high corner's in z and w. Whoever draws the vertices
// relies on four for each quad, in this order.
void AddQuad(std::vector<Vertex>& vertices, Vector2 low, Vector2 high, Vector4 texture, Color bottom,
             Color top) {
  vertices.push_back({{low, 0}, {texture.x, texture.y}, bottom});
  vertices.push_back({{low.x, high.y, 0}, {texture.x, texture.w}, top});
  vertices.push_back({{high, 0}, {texture.z, texture.w}, top});
  vertices.push_back({{high.x, low.y, 0}, {texture.z, texture.y}, bottom});
}

Font& FontOf(const TextSettings& settings) { return settings.font ? *settings.font : Font::Default(); }

}  // namespace

// Tries the wanted size first, shrinks only if allowed, and cuts only if nothing fits. CutOff
// removes letters, so it has to stay behind the last Arrange; size and width are taken from the
// lines that are left.
void TextPrinter::LayOut(std::string_view text, const TextSettings& newSettings) {
  constexpr int32_t largest = 2000;  // no font has room for more
  settings = newSettings;
  settings.size = std::min(settings.size, largest);
  Read(text);
  fits = Arrange(settings.size);
  if (settings.shrinks && !(fits && KeepsWords())) {
    // Letters a little smaller rather than a word in two lines; where that doesn't help, words may break.
    constexpr float little = 0.7f;
    int32_t smallest = std::clamp(settings.smallest, 1, settings.size);
    int32_t littleSmaller =
        std::max(smallest, static_cast<int32_t>(static_cast<float>(settings.size) * little));
    // First come sizes down to seven tenths that keep words whole, for size 40 down to 28. If none
    // will do, a text that did fit goes back to its full size with broken words, and one that
    // didn't goes down to `smallest`.
    fits = ShrinkTo(littleSmaller, true) || (fits ? Arrange(settings.size) : ShrinkTo(smallest, false));
  }
  if (!fits) fits = !CutOff();
  size = Vector2(0);
  for (const Line& line : lines) size.x = std::max(size.x, line.width);
  if (!lines.empty()) size.y = -LineTop(lines.size() - 1) + lineHeight;
  // An area this wide counts as unbounded. Alignment then goes by the longest line, as otherwise
  // centred text would land far away.
  width = settings.area.x < 1'000'000 ? settings.area.x : size.x;
}

// The largest size that fits lies between.
bool TextPrinter::ShrinkTo(int32_t low, bool keepsWords) {
  // Each try arranges the text anew, so the lines always belong to the size tried last.
  auto isGood = [&](int32_t newSize) { return Arrange(newSize) && (!keepsWords || KeepsWords()); };
  // The caller has already found this size wanting, so it is never tried again. Between 14 and 20
  // the first try is 17; if that is good, 18 follows, then 19.
  int32_t high = settings.size;
  while (low + 1 < high) {
    int32_t middle = (low + high) / 2;
    (isGood(middle) ? low : high) = middle;
  }
  // Not just a check: the last try may have been a larger size that failed, and this puts the
  // lines back to the chosen one.
  return isGood(low);
}

// A wrapped line has a letter after its end, so reading letters[line.end] is within range. Lines
// ended by a line break are not wrapped and don't count.
bool TextPrinter::KeepsWords() const {
  return std::ranges::none_of(lines, [this](const Line& line) {
    return line.wrapped && !MayBreakBetween(letters[line.end - 1].code, letters[line.end].code);
  });
}

void TextPrinter::Read(std::string_view text) {
  letters.clear();
  length = shown = static_cast<uint32_t>(text.size());
  std::vector<Color> colors;
  // Lives outside the loop because it carries the current style from one letter to the next.
  Letter letter;
  for (size_t position = 0; position < text.size();) {
    if (settings.markup && text[position] == '[') {
      Mark mark = ReadMark(text, position);
      if (mark.kind != Mark::Nothing) {
        if (mark.kind == Mark::ColorOn) colors.push_back(mark.color);
        // Colours nest, so an ending brings back the one before; a surplus ending does nothing.
        // Bold and underline are plain switches: one ending turns them off however often they were
        // turned on.
        if (mark.kind == Mark::ColorOff && !colors.empty()) colors.pop_back();
        if (mark.kind == Mark::UnderlineOn) letter.underlined = true;
        if (mark.kind == Mark::UnderlineOff) letter.underlined = false;
        if (mark.kind == Mark::BoldOn) letter.bold = true;
        if (mark.kind == Mark::BoldOff) letter.bold = false;
        letter.colored = !colors.empty();
        if (letter.colored) letter.color = colors.back();
        position = mark.end;
        continue;
      }
    }
    letter.position = static_cast<uint32_t>(position);
    // Moves `position` past the letter, which is why its start is stored first.
    letter.code = NextCodePoint(text, position);
    // A carriage return takes no place among the letters, but the positions after it still count
    // it.
    if (letter.code != U'\r') letters.push_back(letter);
  }
}

// Breaks the letters into lines at this size and tells whether they fit the area. It changes only
// sizes, places and lines, never which letters there are, so ShrinkTo can call it repeatedly after
// one Read.
bool TextPrinter::Arrange(int32_t newSize) {
  letterSize = newSize;
  lineHeight = std::round(static_cast<float>(letterSize) * lineFactor);
  lineStep = lineHeight + settings.spacing.y;
  Font& font = FontOf(settings);
  for (Letter& letter : letters) {
    Font::Style style = letter.bold ? Font::Style::Bold : settings.style;
    letter.advance = letter.code == U'\n' ? 0
                     : letter.code == U'\t'
                         ? font.Advance(U' ', letterSize, style) * 4
                         : font.Advance(letter.code, letterSize, style) + settings.spacing.x;
  }
  lines.clear();
  bool wide = false;
  for (size_t first = 0; first < letters.size();) {
    Line line{first, 0, 0, false};
    line.end = EndOfLine(first, line.width, line.wrapped);
    wide |= line.width > settings.area.x;
    lines.push_back(line);
    // EndOfLine takes at least one letter each time, so this loop ends even in an area too narrow
    // for any.
    first = line.end;
  }
  // A single Chinese letter on a paragraph's last line looks lost, and most words have two: it takes the one before
  // along.
  for (size_t number = 1; number < lines.size(); number++) {
    Line &above = lines[number - 1], &last = lines[number];
    const size_t start = above.end - 1;
    // Only the last line of a wrapped paragraph qualifies, and the line above must keep at least
    // two letters. Both letters have to be wide, and the new break must be an allowed one.
    if (!above.wrapped || last.wrapped || start < above.first + 2 || !IsWide(letters[start].code) ||
        !IsWide(letters[last.first].code) || !MayBreakBetween(letters[start - 1].code, letters[start].code))
      continue;
    if (!std::all_of(letters.begin() + static_cast<ptrdiff_t>(last.first) + 1,
                     letters.begin() + static_cast<ptrdiff_t>(last.end), [](const Letter& letter) {
                       return IsBlank(letter.code) || closingMarks.find(letter.code) != closingMarks.npos;
                     }))
      continue;
    // Five letters in an area for four were split 4 and 1; now they are split 3 and 2. The lines
    // still meet without a gap.
    above.end = last.first = start;
    above.width -= letters[start].advance;
    last.width += letters[start].advance;
  }
  // A break at the very end opens one more line.
  if (!letters.empty() && letters.back().code == U'\n')
    lines.push_back({letters.size(), letters.size(), 0, false});
  for (const Line& line : lines) {
    // Places start at zero in each line. Alignment and justified gaps are added later and are not
    // part of x.
    float pen = 0;
    for (size_t i = line.first; i < line.end; i++) {
      letters[i].x = pen;
      pen += letters[i].advance;
    }
  }
  if (lines.empty()) return true;
  // Zero or less means any number of lines.
  if (settings.maximumLines > 0 && lines.size() > static_cast<size_t>(settings.maximumLines)) return false;
  // The space above the first letters and below the last ones may be missing.
  float least = -LineTop(lines.size() - 1) + static_cast<float>(letterSize);
  // The last line counts with its letters' size instead of its full height, at size 20 with 20
  // instead of 25.
  return !wide && least <= settings.area.y;
}

// Returns the index after the line's last letter. With letters 10 wide and an area of 50, "ab
// cdef" overflows at "e"; the last break was before "c", so the line ends there with width 20, its
// blank not counted.
size_t TextPrinter::EndOfLine(size_t first, float& lineWidth, bool& wrapped) const {
  bool mayWrap = settings.wraps && settings.maximumLines != 1;
  float pen = 0, solid = 0;  // the width up to the last letter that is no blank
  size_t lastBreak = first;
  float breakWidth = 0;
  for (size_t i = first; i < letters.size(); i++) {
    const Letter& letter = letters[i];
    if (letter.code == U'\n') {
      lineWidth = solid;
      // The line break belongs to the line it ends, so the next line starts behind it.
      return i + 1;
    }
    if (i > first && MayBreakBetween(letters[i - 1].code, letter.code)) {
      lastBreak = i;
      breakWidth = solid;
    }
    pen += letter.advance;
    // Blanks never start a new line themselves: they may hang outside the area until a visible
    // letter follows.
    if (IsBlank(letter.code)) continue;
    // The space after the last letter may stand outside.
    if (mayWrap && pen - settings.spacing.x > settings.area.x && i > first) {
      wrapped = true;
      // A word longer than the whole line has no break to go back to and is split right before the
      // letter that overflows.
      lineWidth = lastBreak > first ? breakWidth : solid;
      return lastBreak > first ? lastBreak : i;
    }
    solid = pen - settings.spacing.x;
  }
  lineWidth = solid;
  return letters.size();
}

// Removes lines from the bottom, then letters from the end of the last one left, and returns
// whether it shortened the text. It needs at least one line; LayOut comes here only when Arrange
// failed, which it doesn't for an empty text.
bool TextPrinter::CutOff() {
  size_t most = lines.size();
  if (settings.maximumLines > 0) most = std::min<size_t>(most, settings.maximumLines);
  while (most > 1 && -LineTop(most - 1) + static_cast<float>(letterSize) > settings.area.y) most--;
  bool lost = most < lines.size();
  lines.resize(most);
  Line& last = lines.back();
  if (!lost && last.width <= settings.area.x) return false;
  Font& font = FontOf(settings);
  // Room for the dots is set aside before letters are dropped, so they don't overflow in turn.
  float room = settings.area.x - (settings.ellipsis ? font.Advance(U'…', letterSize, settings.style) : 0);
  // Where not even one letter has room, one stays.
  size_t least = last.first + (settings.ellipsis ? 0 : 1);
  while (last.end > least &&
         (IsBlank(letters[last.end - 1].code) ||
          letters[last.end - 1].x + letters[last.end - 1].advance - settings.spacing.x > room))
    last.end--;
  last.width = last.end == last.first ? 0 : letters[last.end - 1].x + letters[last.end - 1].advance;
  // Remembers the byte at which the text was cut, for WrappedText.
  if (last.end < letters.size()) shown = letters[last.end].position;
  letters.resize(last.end);
  if (!settings.ellipsis) return true;
  // A copy of the last letter, so the dots keep its colour and underline.
  Letter dots = letters.empty() ? Letter{} : letters.back();
  dots.code = U'…';
  dots.x = last.width;
  dots.advance = font.Advance(U'…', letterSize, settings.style);
  letters.push_back(dots);
  last.end++;
  last.width += dots.advance;
  return true;
}

// Needs the same text that LayOut got, since the stored positions index its bytes. Marks stay in
// the result.
std::string TextPrinter::WrappedText(std::string_view text) const {
  std::string wrapped(text.substr(0, shown));
  // Runs from the last line up, so that an inserted break doesn't shift the positions still to
  // come.
  for (size_t number = lines.size(); number-- > 1;) {
    if (!lines[number - 1].wrapped) continue;
    size_t start = letters[lines[number].first].position;
    // The blank at which a line wraps gives way to the break.
    if (wrapped[start - 1] == ' ') {
      wrapped[start - 1] = '\n';
    } else {
      wrapped.insert(start, 1, '\n');
    }
  }
  return !fits && settings.ellipsis ? wrapped + "…" : wrapped;
}

float TextPrinter::LineStart(const Line& line) const {
  float free = width - line.width;
  // Rounded down so that centred lines start at a whole unit and letters stay sharp.
  if (settings.alignment == Alignment::Center) return std::floor(free / 2);
  return settings.alignment == Alignment::Right ? free : 0;
}

void TextPrinter::Print(std::vector<Vertex>& vertices, Color tint, float density) const {
  Print(vertices, tint, density, nullptr);
}

void TextPrinter::Print(std::vector<Vertex>& vertices, Color tint, float density,
                        const Gradient* gradient) const {
  if (letterSize < 1) return;
  Font& font = FontOf(settings);
  // Glyphs are fetched at the size they have on the screen and scaled back: size 20 at density 2
  // uses glyphs of 40 at scale 0.5. Above 512 they are enlarged instead.
  int32_t drawnSize =
      std::clamp(static_cast<int32_t>(std::lround(static_cast<float>(letterSize) * density)), 1, 512);
  float scale = static_cast<float>(letterSize) / static_cast<float>(drawnSize);
  float ascent = font.Ascent(letterSize), descent = font.Descent(letterSize);
  // Puts letters in the middle of the line's height: a line of 25 with ascent 15 and descent 4 has
  // 3 left above, so the base is 18 below its top.
  float toBase = std::round((lineHeight - ascent - descent) / 2 + ascent);
  Vector2 solid(0);  // a point of full colour on the texture, for lines
  const bool isLatin = IsLatin(letters);
  for (size_t number = 0; number < lines.size(); number++) {
    const Line& line = lines[number];
    Vector2 start(LineStart(line), LineTop(number) - toBase);
    // All but the last line of a paragraph reach from side to side.
    float stretch = 0;
    // With 12 units free and 3 gaps each gap grows by 4. The blank at which the line wrapped is no
    // gap, so the last visible letter reaches the side.
    if (settings.alignment == Alignment::Justified && line.wrapped) {
      size_t gaps = 0;
      for (size_t i = line.first; i + 1 < line.end; i++)
        gaps += MayBreakBetween(letters[i].code, letters[i + 1].code);
      if (gaps > 0) stretch = (width - line.width) / static_cast<float>(gaps);
    }
    for (size_t i = line.first; i < line.end; i++) {
      const Letter& letter = letters[i];
      // A letter's own colour replaces the tint but still fades with its alpha.
      Color color = letter.colored ? letter.color.WithAlpha(letter.color.a * tint.a) : tint;
      Color top = gradient ? color * gradient->top : color,
            bottom = gradient ? color * gradient->bottom : color;
      if (!IsBlank(letter.code)) {
        Font::Style style = letter.bold ? Font::Style::Bold : settings.style;
        const Glyph& glyph = font.GlyphOf(letter.code, drawnSize, style);
        if (glyph.size.x > 0) {
          Vector2 pen = start + Vector2(letter.x, 0);
          Vector2 low = pen + Vector2(glyph.offset.x, glyph.offset.y - glyph.size.y) * scale;
          // The font has these dots at mid-height, as Chinese wants them.
          if (letter.code == U'…' && isLatin) low.y = pen.y;
          // Glyphs that bring their own colours, such as emoji, take only the alpha, no tint or
          // gradient.
          const Color own = Color().WithAlpha(tint.a);
          AddQuad(vertices, low, low + glyph.size * scale, glyph.texture, glyph.hasColors ? own : bottom,
                  glyph.hasColors ? own : top);
        }
      }
      if (letter.underlined && letter.advance > 0) {
        // Fetched on first need, so text without underlines never asks the font for the block. Its
        // middle is used to stay clear of soft edges.
        if (solid == Vector2(0)) {
          Vector4 block = font.GlyphOf(U'█', drawnSize, Font::Style::Normal).texture;
          solid = {(block.x + block.z) / 2, (block.y + block.w) / 2};
        }
        // At size 48 the line is 3 thick and lies from 8 to 11 below the base.
        float thickness = std::max(1.0f, std::round(static_cast<float>(letterSize) / 16));
        Vector2 low =
            start + Vector2(letter.x, -std::round(static_cast<float>(letterSize) * 0.16f) - thickness);
        AddQuad(vertices, low, low + Vector2(letter.advance + stretch, thickness), Vector4(solid, solid),
                bottom, bottom);
      }
      // Moves everything after the gap, and so adds up along the line.
      if (stretch != 0 && i + 1 < line.end && MayBreakBetween(letter.code, letters[i + 1].code))
        start.x += stretch;
    }
  }
}

// Searches from the last line up for one that starts at or before the position. An empty last line
// has no letter to compare and counts from the text's end on.
size_t TextPrinter::LineOf(int32_t position) const {
  for (size_t number = lines.size(); number-- > 1;)
    if (lines[number].first < letters.size()
            ? static_cast<int32_t>(letters[lines[number].first].position) <= position
            : static_cast<int32_t>(length) <= position)
      return number;
  return 0;
}

// Gives the left edge of the first letter at or after the position, so a position inside a mark
// goes to the letter behind it. Positions before or after the line give its start or its end,
// which the selection relies on.
float TextPrinter::PlaceIn(const Line& line, int32_t position) const {
  float place = 0;
  for (size_t i = line.first; i < line.end; i++) {
    if (static_cast<int32_t>(letters[i].position) >= position) return LineStart(line) + letters[i].x;
    place = letters[i].x + letters[i].advance;
  }
  return LineStart(line) + place;
}

// `precise` asks which letter lies under the point and gives -1 if none does; otherwise the
// nearest place for a caret is given, even for points outside the text.
int32_t TextPrinter::PositionAt(Vector2 point, bool precise) const {
  if (lines.empty()) return precise ? -1 : 0;
  float number = std::floor(-point.y / lineStep);
  if (precise && (number < 0 || number >= static_cast<float>(lines.size()))) return -1;
  const Line& line =
      lines[static_cast<size_t>(std::clamp(number, 0.0f, static_cast<float>(lines.size() - 1)))];
  float x = point.x - LineStart(line);
  for (size_t i = line.first; i < line.end; i++) {
    const Letter& letter = letters[i];
    if (letter.code == U'\n') return precise ? -1 : static_cast<int32_t>(letter.position);
    // For a caret the middle of a letter decides: left of it the caret goes before the letter,
    // right of it the search goes on.
    if (precise ? x >= letter.x && x < letter.x + letter.advance : x < letter.x + letter.advance / 2)
      return static_cast<int32_t>(letter.position);
  }
  if (precise) return -1;
  // At the end of a wrapped line the caret stays on it, in front of the last blank.
  if (line.end >= letters.size()) return static_cast<int32_t>(length);
  return static_cast<int32_t>(
      letters[line.wrapped && line.end > line.first ? line.end - 1 : line.end].position);
}

// An empty text has no lines, but Arrange has set lineHeight by then, so the caret still shows at
// its proper height.
Vector2 TextPrinter::CaretPlace(int32_t position) const {
  if (lines.empty())
    return {settings.alignment == Alignment::Center  ? width / 2
            : settings.alignment == Alignment::Right ? width
                                                     : 0,
            -lineHeight / 2};
  size_t number = LineOf(position);
  return {PlaceIn(lines[number], position), LineTop(number) - lineHeight / 2};
}

// The caret stands at `end`, which may lie before `start` when selecting backwards. Either vector
// may be null to leave that part out.
void TextPrinter::PrintCaretAndSelection(int32_t start, int32_t end, std::vector<Vertex>* caret,
                                         std::vector<Vertex>* selection) const {
  constexpr Vector4 middle(0.5f);
  // At size 20 this is 11, so caret and selection are 22 high, a bit less than the line's 25.
  float half = std::round(static_cast<float>(std::max(letterSize, 1)) * 0.55f);
  if (caret) {
    Vector2 place = CaretPlace(end);
    AddQuad(*caret, place - Vector2(1, half), place + Vector2(1, half), middle, {}, {});
  }
  if (!selection || start == end) return;
  auto [from, to] = std::minmax(start, end);
  for (size_t number = LineOf(from); number <= LineOf(to) && number < lines.size(); number++) {
    const Line& line = lines[number];
    float left = PlaceIn(line, from), right = PlaceIn(line, to);
    // Skips lines of which nothing is selected, or only a line break, which has no width.
    if (right <= left) continue;
    float middleHeight = LineTop(number) - lineHeight / 2;
    AddQuad(*selection, {left, middleHeight - half}, {right, middleHeight + half}, middle, {}, {});
  }
}

// Removes exactly the marks that Read would swallow; other brackets stay. Copying byte by byte
// keeps UTF-8 whole, as "[" is never part of a longer letter.
std::string StripMarkup(std::string_view text) {
  std::string plain;
  for (size_t position = 0; position < text.size();) {
    Mark mark = text[position] == '[' ? ReadMark(text, position) : Mark{};
    if (mark.kind != Mark::Nothing) {
      position = mark.end;
    } else {
      plain += text[position++];
    }
  }
  return plain;
}

// Pairs openings with endings and disarms those left alone, so that the text can't change the
// style of what comes after it. In "[b]x[u]y[/b]" the "[u]" at 4 is still open when its
// surroundings close, so it becomes visible text.
std::string TameMarkup(std::string_view text) {
  constexpr std::string_view nothing = "\u200B";  // takes no room, but makes a word that asks for nothing
  struct Opening {
    int32_t ending;
    size_t place;
  };
  std::vector<Opening> open;
  std::vector<size_t> alone;
  auto leave = [&](auto from) {
    for (auto one = from; one != open.end(); ++one) alone.push_back(one->place);
    open.erase(from, open.end());
  };
  for (size_t position = 0; position < text.size();) {
    const Mark mark = text[position] == '[' ? ReadMark(text, position) : Mark{};
    const bool opens = mark.kind % 2 == Mark::ColorOn % 2;  // each kind's ending comes right after it
    if (mark.kind != Mark::Nothing && opens) {
      open.push_back({mark.kind + 1, position});
    } else if (mark.kind != Mark::Nothing) {
      // Searched from the innermost opening outwards.
      const auto mine = std::ranges::find(open.rbegin(), open.rend(), mark.kind, &Opening::ending);
      if (mine == open.rend()) {
        alone.push_back(position);
      } else {
        // Openings inside the pair that is closing stay without an ending. Once they are gone, the
        // matching one is last and can be popped.
        leave(mine.base());
        open.pop_back();
      }
    }
    position = mark.kind == Mark::Nothing ? position + 1 : mark.end;
  }
  leave(open.begin());
  std::string tame(text);
  // From the back, so that each insertion leaves the earlier places valid.
  std::ranges::sort(alone, std::greater());
  for (size_t place : alone) tame.insert(place + 1, nothing);
  return tame;
}

// The result points into `text` and lives no longer than it does. Positions inside the opening
// mark count as part of the link.
std::string_view UrlAt(std::string_view text, int32_t position) {
  constexpr std::string_view opening = "[url=", ending = "[/url]";
  if (position < 0 || static_cast<size_t>(position) >= text.size()) return {};
  size_t start = text.rfind(opening, static_cast<size_t>(position));
  if (start == text.npos) return {};
  size_t close = text.find(']', start);
  if (close == text.npos) return {};
  size_t end = text.find(ending, close);
  // The link was closed before the position. One that is never closed reaches to the end of the
  // text.
  if (end != text.npos && end < static_cast<size_t>(position)) return {};
  return text.substr(start + opening.size(), close - start - opening.size());
}

// In "Hi, you" position 2 gives "Hi", while the blank at 3 gives nothing, as the start then lies
// behind the end.
std::string WordAt(std::string_view text, int32_t position) {
  if (position < 0 || static_cast<size_t>(position) >= text.size()) return {};
  size_t start = text.find_last_of(" \n", static_cast<size_t>(position));
  start = start == text.npos ? 0 : start + 1;
  // Commas and full stops end a word only from the position on; before it only blanks and line
  // breaks do.
  size_t end = text.find_first_of(" \n,.", static_cast<size_t>(position));
  if (end == text.npos) end = text.size();
  return start < end ? StripMarkup(text.substr(start, end - start)) : "";
}

// Tells how many bytes to drop from the front so that the rest fits on one line. Six letters 10
// wide in an area of 35 lose three. Marks are measured as plain letters.
size_t CalculateOffsetToFit(std::string_view text, const TextSettings& settings) {
  Font& font = FontOf(settings);
  float width = 0;
  std::vector<std::pair<size_t, float>> letters;
  for (size_t position = 0; position < text.size();) {
    // Kept apart because NextCodePoint moves `position` within the same call that stores the
    // start.
    size_t start = position;
    letters.emplace_back(start, font.Advance(NextCodePoint(text, position), settings.size, settings.style) +
                                    settings.spacing.x);
    width += letters.back().second;
  }
  for (auto& [start, advance] : letters) {
    if (width <= settings.area.x) return start;
    width -= advance;
  }
  // Reached for an empty text, or when not even the last letter fits.
  return text.size();
}

}  // namespace Engine
