/*
 * Finds a pair of coordinates in a label's text, rewrites it in the form UIUtils gives, and
 * reports it when the label is tapped. GetShowInfo does the search for both steps: OnStart sends
 * the text through FromatShowInfo once, and a tap searches whatever the label holds by then. No
 * place is kept between the two.
 */
#include "ui/text/UITextPosEventComponent.h"

#include <array>

#include "engine/base/Pattern.h"
#include "engine/base/Text.h"
#include "engine/kit/Touching.h"
#include "engine/scene/Fields.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

using Engine::Pattern;

namespace {

// "3,4", wherever it stands in a text, before "X:3 Y:4".
const std::array<Pattern, 2>& Forms() {
  static const std::array forms{Pattern("([0-9]+)\\s*,\\s*([0-9]+)"),
                                Pattern("[xX]\\s*:?\\s*([0-9]+)\\s*[yY]\\s*:?\\s*([0-9]+)")};
  return forms;
}

}  // namespace

std::optional<UITextPosEventComponent::Place> UITextPosEventComponent::GetShowInfo(std::string_view text) {
  // The form counts before the position: "X:1 Y:2 or 3,4" gives 3,4. A pair that does not parse is
  // passed over and the search goes on.
  for (const Pattern& form : Forms()) {
    for (const Pattern::Match& match : form.FindAll(text)) {
      std::optional<int32_t> x = Engine::ParseInt32(match[1]), y = Engine::ParseInt32(match[2]);
      if (x && y) return Place{{*x, *y}, std::string(match[0])};
    }
  }
  return {};
}

std::string UITextPosEventComponent::FromatShowInfo(std::string_view text) {
  std::optional<Place> place = GetShowInfo(text);
  if (!place) return std::string(text);
  std::string shown;
  size_t from = 0;
  // Matches of one form begin with a digit, those of the other with an x, so only one form can
  // equal the chosen match and from never runs backwards.
  for (const Pattern& form : Forms()) {
    for (const Pattern::Match& match : form.FindAll(text)) {
      if (match[0] != place->match) continue;
      shown += text.substr(from, match.start - from);
      shown += UIUtils::GetUILabelCoordinateString(place->coordinates.x, place->coordinates.y);
      from = match.End();
    }
  }
  return shown + std::string(text.substr(from));
}

void UITextPosEventComponent::OnStart() {
  if (!text) return;
  if (!text->object.Get<Engine::Touchable>()) Engine::MakeTouchable(*text);
  Engine::TouchEvents::Of(text->object).Click.Set({this, &UITextPosEventComponent::OnClickText});
  text->SetSupportEncoding(true);
  text->SetText(FromatShowInfo(text->Text()));
}

void UITextPosEventComponent::OnClickText(Engine::Object&) {
  if (std::optional<Place> place = GetShowInfo(text ? text->Text() : "")) OnClickAction(place->coordinates);
}

void UITextPosEventComponent::Describe(Engine::Fields& fields) { fields("text", text); }

}  // namespace HotFix_Project
