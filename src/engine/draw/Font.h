// Letters from a font file, at the sizes that are asked for, on a texture that fills as letters are used.
// Measuring and drawing use the same advances, so a text is as wide headless as on the screen.
#pragma once

#include <string_view>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/base/Event.h"
#include "engine/base/Math.h"

namespace Engine {

class Texture;

struct Glyph {
  float advance = 0;  // to the next letter, in pixels at the asked size
  Vector2 offset{0};  // of the left top corner, from the pen on the base line, y up
  Vector2 size{0};
  Vector4 texture{0};      // left, bottom, right, top, as shares
  bool hasColors = false;  // a small picture, which takes no other colour
};

class Font : public Asset {
 public:
  enum class Style : int32_t { Normal, Bold };

  // The client's own font, Latin and Chinese: "Res/Fonts/Default" of the content, or else the machine's.
  static Font& Default();
  // From the bytes of a font file. Letters that are bold are made from it too. Throws std::runtime_error.
  static Font& Create(std::vector<uint8_t> file);

  virtual const Glyph& GlyphOf(char32_t letter, int32_t size, Style style = Style::Normal) = 0;
  // Without drawing the letter anywhere.
  virtual float Advance(char32_t letter, int32_t size, Style style = Style::Normal) = 0;
  virtual float Ascent(int32_t size) = 0;   // of a line's top above the base line
  virtual float Descent(int32_t size) = 0;  // of its bottom below it
  virtual Texture& GlyphTexture() = 0;

  // The texture was full and begins anew, at the start of a frame: whoever keeps glyphs asks for them again.
  Event<> Rebuilt;
};

}  // namespace Engine
