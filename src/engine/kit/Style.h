// How the client looks when nobody has drawn a screen by hand: the colours, letter sizes, distances and
// frames of content/style.xml. What is made in this style is finished, if plain.
#pragma once

#include "engine/base/Math.h"
#include "engine/kit/Controls.h"
#include "engine/kit/InputField.h"
#include "engine/kit/ScrollView.h"
#include "engine/kit/SpriteWidget.h"

namespace Engine {

struct Style {
  Ref<Atlas> atlas;
  // Names in the atlas. Frames are sliced.
  struct Frames {
    std::string window, title, panel, row, button, buttonSecondary, input, barBack, barFill, knob, toggle,
        toggleMark, tab, tabSelected, bubble;
  } frames;
  struct Icons {
    std::string close, placeholder;
  } icons;
  struct Colors {
    Color text, muted, title, buttonText, accent, good, bad, shade;
  } colors;
  struct Sizes {
    int32_t title = 44, heading = 34, text = 28, small = 22, button = 30;
  } sizes;
  struct Distances {
    int32_t margin = 32, gap = 16, padding = 20, touch = 84;  // touch: the least height of what is touched
  } distances;

  // Of the content in use; read when it is first asked for.
  static const Style& Current();
  static Style Read(std::string_view xml);  // throws std::runtime_error for what it does not know
};

// Parts in this style. Positions and sizes are the caller's to set.
namespace Styled {

Label& Text(Object& parent, std::string_view text, int32_t size = 0, std::string name = "Label");
SpriteWidget& Frame(Object& parent, const std::string& sprite, std::string name = "Frame");
Button& MakeButton(Object& parent, std::string_view caption, std::string name = "Button");
Toggle& MakeToggle(Object& parent, std::string_view caption, std::string name = "Toggle");
Slider& MakeSlider(Object& parent, std::string name = "Slider");
ProgressBar& MakeProgressBar(Object& parent, std::string name = "ProgressBar");
InputField& MakeInput(Object& parent, std::string_view hint, std::string name = "Input");
ScrollView& MakeScrollView(Object& parent, std::string name = "ScrollView");
TabGroup& MakeTabs(Object& parent, const std::vector<std::string>& captions, std::string name = "Tabs");

}  // namespace Styled

}  // namespace Engine
