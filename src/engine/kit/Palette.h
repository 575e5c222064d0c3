// How texts look. A role says what a text is on its page, and gives the letters; a tone says what its colour
// means; and the ground that it stands on decides which of the palette's two sets the colour is from.
// style.xml has the sizes and both sets.
//
//   <Label role="Value" tone="Good"/>    in a template
//   label->SetTone(Tone::Bad);           in code; a label knows its ground
#pragma once

#include <array>
#include <cstdint>
#include <initializer_list>

#include "engine/base/Math.h"

namespace Engine {

class Fields;

enum class TextRole : int32_t {
  Nothing,
  Title,    // of a screen, on its plate
  Heading,  // of a section
  Name,     // of a person or a thing
  Value,    // a number; it stands at the right
  Text,     // to be read, over several lines
  Hint,     // what a value means, when something was
  Danger,   // the one number that matters
  Count,    // how many there are, on a picture
  Caption   // on a button
};
inline constexpr std::initializer_list<const char*> roleNames = {
    "Nothing", "Title", "Heading", "Name", "Value", "Text", "Hint", "Danger", "Count", "Caption"};

// Ranks are those of heroes and things, by their number.
enum class Tone : int32_t {
  Usual,  // of the role
  Text,
  Muted,
  Good,
  Bad,
  Link,
  Own,
  Friend,
  Enemy,
  Gold,
  Rank2,
  Rank3,
  Rank4,
  Rank5,
  Rank6
};
inline constexpr std::initializer_list<const char*> toneNames = {
    "Usual", "Text", "Muted", "Good",  "Bad",   "Link",  "Own",  "Friend",
    "Enemy", "Gold", "Rank2", "Rank3", "Rank4", "Rank5", "Rank6"};
Tone ToneOfRank(int32_t rank);  // that of texts for what has none

enum class Ground : int32_t {
  Usual,      // of the role
  Parchment,  // panels, rows, paper
  Dark,       // buttons, plates, ribbons, the map
  Picture     // anything: letters have an outline there
};
inline constexpr std::initializer_list<const char*> groundNames = {"Usual", "Parchment", "Dark", "Picture"};

class Palette {
 public:
  explicit Palette(Color all = Color()) { colors.fill(all); }
  Color Of(Tone tone) const { return colors[static_cast<size_t>(tone)]; }
  void Describe(Fields& fields);

 private:
  std::array<Color, toneNames.size()> colors;
};

}  // namespace Engine
