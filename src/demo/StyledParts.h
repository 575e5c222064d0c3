// Parts of the engine's kit in the client's plain style, for the pages that show what they do. Most turn an object into
// one: what it carries already is used, and keeps its own sprite.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"

namespace Engine {
class Button;
class InputField;
class Label;
class Slider;
class SpriteWidget;
class TabGroup;
}  // namespace Engine

namespace HotFix_Project {

namespace Styled {

Engine::Label& MakeLabel(Engine::Object& object, std::string_view text);
// A sliced one, in the interface's atlas.
Engine::SpriteWidget& MakeFrame(Engine::Object& object, const std::string& sprite);
Engine::Button& MakeButton(Engine::Object& object, std::string_view caption, bool isSecondary = false);
// The same without what answers a touch, for buttons of another kind.
Engine::SpriteWidget& MakeButtonFace(Engine::Object& object, std::string_view caption,
                                     bool isSecondary = false);
Engine::TabGroup& MakeTabs(Engine::Object& object, const std::vector<std::string>& captions);

// Those of the game's screens, below the parent.
Engine::InputField& AddInput(Engine::Object& parent, const char* name, int32_t width);
Engine::Slider& AddSlider(Engine::Object& parent, const char* name, int32_t width);

}  // namespace Styled

// The same for templates: <StyledPart kind="Button" text="Accept"/>
class StyledPart : public Engine::Component {
 public:
  enum class Kind : int32_t {
    Nothing,
    Button,
    SecondaryButton,
    RoundButton,  // its text is the name of an icon
    Toggle,
    Pages,         // a tab for each object below it, named like it, that fills the frame under the tabs
    ScrolledFlow,  // what is below it moves there: one after another, in lines, that can be scrolled
  };
  Kind kind = Kind::Nothing;
  std::string text;
  int32_t width = 0;  // of the columns in a scrolled flow

  void Describe(Engine::Fields& fields) override;
  void OnCreate() override;
};

}  // namespace HotFix_Project
