// How the client looks when nobody has drawn a screen by hand: the colours, letter sizes, distances and
// frames of content/style.xml. What is made in this style is finished, if plain.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Math.h"
#include "engine/kit/Palette.h"
#include "engine/scene/Component.h"

namespace Engine {

class Atlas;
class Button;
class Flow;
class InputField;
class Label;
class Object;
class ProgressBar;
class ScrollView;
class Slider;
class SpriteWidget;
class TabGroup;
class Toggle;
class Widget;

struct Style {
  Ref<Atlas> atlas;
  // Names in the atlas. Frames are sliced. A button's frame has more of them, with Pressed and Disabled at
  // the end of the name.
  struct Frames {
    std::string window, title, panel, row, button, buttonSecondary, buttonRound, buttonClose, scrollKnob,
        input, barBack, barFill, knob, toggle, toggleMark, tab, tabSelected, bubble;
  } frames;
  struct Icons {
    std::string close, placeholder;
  } icons;
  // Of texts, on light ground and on dark.
  Palette parchment{Color(0.1f, 0.1f, 0.1f)}, dark;
  struct Colors {
    Color shade;  // behind a window
  } colors;
  struct Sizes {
    int32_t title = 44, heading = 34, name = 30, value = 30, text = 28, hint = 24, danger = 36, count = 26,
            button = 30, small = 22;
  } sizes;
  struct Distances {
    int32_t margin = 32, gap = 16, padding = 20;  // in windows; between parts; in frames on windows
    int32_t head = 24;                            // for a title on a window's upper edge
    int32_t touch = 84;                           // the least height of what is touched
  } distances;

  // That of the client's content; read when it is first asked for.
  static const Style& Current();
  static void Use(Style style);  // instead of it
  // Throws std::runtime_error for what it does not know.
  static Style Read(std::string_view xml);
};

// Turn an object into a part in this style, of a usual size. What it carries already is used, and
// keeps its own sprite.
namespace Styled {

Label& MakeLabel(Object& object, std::string_view text, int32_t size = 0);
SpriteWidget& MakeFrame(Object& object, const std::string& sprite);
Button& MakeButton(Object& object, std::string_view caption, bool isSecondary = false);
// The same without what answers a touch, for buttons of another kind.
SpriteWidget& MakeButtonFace(Object& object, std::string_view caption, bool isSecondary = false);
Button& MakeRoundButton(Object& object, const std::string& icon);
Button& MakeCloseButton(Object& object);
Toggle& MakeToggle(Object& object, std::string_view caption);
ProgressBar& MakeProgressBar(Object& object);
Slider& MakeSlider(Object& object);
InputField& MakeInput(Object& object, std::string_view hint);
TabGroup& MakeTabs(Object& object, const std::vector<std::string>& captions);
// A tab for each object below it, named like it, that fills the frame under the tabs.
TabGroup& MakePages(Object& object);
// The frame that is touched stands on the object, the view itself below it.
ScrollView& MakeScrollView(Object& object);
ScrollView& MakeScrollViewIn(Widget& frame);
// Parts one after another, in lines, that can be scrolled. Those below the frame already move there.
Flow& MakeScrolledFlow(Widget& frame);

}  // namespace Styled

// The same for templates: <StyledPart kind="Button" text="Accept" width="300"/>.
class StyledPart : public Component {
 public:
  enum class Kind : int32_t {
    Nothing,
    Label,
    Title,
    Heading,
    Small,
    Window,
    Panel,
    Row,
    Icon,
    Button,
    SecondaryButton,
    RoundButton,
    CloseButton,
    Toggle,
    ProgressBar,
    Slider,
    Input,
    Tabs,
    Pages,
    ScrollView,
    ScrolledFlow
  };
  Kind kind = Kind::Label;
  std::string text;               // or the name of an icon; of tabs, separated by '|'
  int32_t width = 0, height = 0;  // 0: as it comes; a scrolled flow's width is that of its columns

  void Describe(Fields& fields) override;
  void OnCreate() override;
};

}  // namespace Engine
