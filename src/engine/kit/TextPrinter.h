// Lays a text out: measures it, wraps it, prints it and says where its letters stand. It prints with the
// advances by which it measures, so a text has one size, headless and on every screen.
//
// Markup, where it is on: [RRGGBB] or [RRGGBBAA] colours until [-], [u] [/u] underlines, [b] [/b] is bold,
// [url=ADDRESS] [/url] marks a link. What is no markup shows as it stands.
//
// Chinese wraps between its letters, but no line begins with a closing mark or ends with an opening one.
// A position in a text counts the bytes of its UTF-8, markup included. Places run to the right and, from 0 at
// the top of the first line, down into the negative.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/Font.h"
#include "engine/draw/Mesh.h"

namespace Engine {

enum class Alignment : int32_t { Automatic, Left, Center, Right, Justified };

struct TextSettings {
  Font* font = nullptr;  // none: the client's own
  int32_t size = 16;     // of the letters, in units
  Font::Style style = Font::Style::Normal;
  Vector2 area{1'000'000};                // to wrap and to fit into
  bool wraps = true;                      // else lines end only where the text breaks them
  int32_t maximumLines = 0;               // 0: as many as it takes
  bool shrinks = false;                   // uses smaller letters rather than lose some
  int32_t smallest = 1;                   // but none below this size
  bool ellipsis = false;                  // in place of those that are lost
  Vector2 spacing{0};                     // added between letters and between lines
  Alignment alignment = Alignment::Left;  // Automatic counts as Left
  bool markup = true;
};

class TextPrinter {
 public:
  // Everything below speaks of the text that was laid out last.
  void LayOut(std::string_view text, const TextSettings& settings);

  Vector2 PrintedSize() const { return size; }
  bool Fits() const { return fits; }  // else the end is missing
  int32_t FontSize() const { return letterSize; }
  float LineHeight() const { return lineHeight; }
  int32_t LineCount() const { return static_cast<int32_t>(lines.size()); }
  // With the line breaks that wrapping put in, and without what is missing.
  std::string WrappedText(std::string_view text) const;
  // Lines are aligned within this width from now on; at first within the area's, or the widest line's own.
  void SetWidth(float newWidth) { width = newWidth; }

  // `density` is pixels to a unit: letters are drawn from a size that fits the screen.
  void Print(std::vector<Vertex>& vertices, Color tint, float density = 1) const;
  struct Gradient {
    Color top, bottom;
  };
  void Print(std::vector<Vertex>& vertices, Color tint, float density, const Gradient* gradient) const;

  // Where a caret set at a point would stand. Precise: the letter under the point, -1 beside them all.
  int32_t PositionAt(Vector2 point, bool precise = false) const;
  // The caret's place in front of a position: the middle of its line's height.
  Vector2 CaretPlace(int32_t position) const;
  // One quad for the caret at `end`, and one for each line between `start` and `end`. Either list may be
  // none.
  void PrintCaretAndSelection(int32_t start, int32_t end, std::vector<Vertex>* caret,
                              std::vector<Vertex>* selection) const;

 private:
  struct Letter {
    char32_t code = 0;
    uint32_t position = 0;
    float x = 0, advance = 0;
    Color color;
    bool colored = false, underlined = false, bold = false;
  };
  struct Line {
    size_t first, end;  // of the letters; a break or blanks after it belong to it too
    float width;        // without blanks at its end
    bool wrapped;       // the text itself has no break here
  };

  void Read(std::string_view text);
  bool Arrange(int32_t letterSize);
  bool ShrinkTo(int32_t low, bool keepsWords);
  bool KeepsWords() const;  // none is broken across lines
  size_t EndOfLine(size_t first, float& lineWidth, bool& wrapped) const;
  bool CutOff();  // says whether anything is missing now
  float LineStart(const Line& line) const;
  float LineTop(size_t line) const { return -lineStep * static_cast<float>(line); }
  size_t LineOf(int32_t position) const;
  float PlaceIn(const Line& line, int32_t position) const;

  TextSettings settings;
  std::vector<Letter> letters;
  std::vector<Line> lines;
  uint32_t length = 0, shown = 0;  // of the text, and of what is left of it
  int32_t letterSize = 0;
  float lineHeight = 0, lineStep = 0, width = 0;
  Vector2 size{0};
  bool fits = true;
};

// The text without its markup.
std::string StripMarkup(std::string_view text);
// The address of the link that holds a position; empty when there is none.
std::string_view UrlAt(std::string_view text, int32_t position);
// The word around a position, without markup; empty between words.
std::string WordAt(std::string_view text, int32_t position);
// How many bytes to drop from the start so that the rest fits on one line of a width.
size_t CalculateOffsetToFit(std::string_view text, const TextSettings& settings);

}  // namespace Engine
