// Lays a text out: measures it, wraps it, and says where its letters stand. It draws with the same advances
// by which it measures, so a text has one size, headless and on every screen.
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
  Vector2 area{1'000'000};   // the width at which lines break, and the height
  int32_t maximumLines = 0;  // 0: as many as it takes
  Vector2 spacing{0};        // added between letters and between lines
  Alignment alignment = Alignment::Left;
  bool markup = true;
  // Drawing only.
  float density = 1;  // pixels to a unit: letters are drawn from a size that fits the screen
  Color tint;
  bool gradient = false;
  Color gradientTop, gradientBottom{0.7f, 0.7f, 0.7f, 1};
};

class TextPrinter {
 public:
  explicit TextPrinter(const TextSettings& settings);

  // Lines end only where the text breaks them.
  Vector2 PrintedSize(std::string_view text) const;
  void Print(std::string_view text, std::vector<Vertex>& vertices) const;

  // Puts in the line breaks with which the text fits the area's width. False when it needs more lines, or
  // more height, than it has: then `wrapped` holds what fits, with an ellipsis if asked for.
  bool Wrap(std::string_view text, std::string& wrapped, bool ellipsis = false) const;
  // How many bytes to drop from the start so that the rest fits on one line: for typing past the end.
  size_t CalculateOffsetToFit(std::string_view text) const;

  struct Place {
    size_t position = 0;  // in the text
    Vector2 leftBottom{0}, rightTop{0};
  };
  // Of each letter that shows, and of the end.
  std::vector<Place> Places(std::string_view text) const;
  // The nearest letter's position, on the nearest line. Precise: the letter under the point; -1 for none.
  int32_t PositionAt(std::string_view text, Vector2 point, bool precise = false) const;
  // One quad for the caret at `end`, and one for each line between `start` and `end`.
  void PrintCaretAndSelection(std::string_view text, size_t start, size_t end, std::vector<Vertex>* caret,
                              std::vector<Vertex>* selection) const;

  float LineHeight() const;

 private:
  struct Letter;
  struct Line;
  struct Page;
  Page LayOut(std::string_view text) const;

  TextSettings settings;
  Font& font;
};

// The text without its markup.
std::string StripMarkup(std::string_view text);
// The address of the link that holds a position; empty when there is none.
std::string_view UrlAt(std::string_view text, int32_t position);
// The word around a position, without markup; empty between words.
std::string WordAt(std::string_view text, int32_t position);

}  // namespace Engine
