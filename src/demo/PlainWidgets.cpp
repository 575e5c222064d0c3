/*
 * Builds widgets out of an object that is still bare, taking sizes and colours from the current
 * Style. Each maker adds the component, creates the child objects it works with and stores them in
 * its fields, so what it returns is already wired. The small helpers on top share the button, the
 * flow and the text among the makers. The number picker in turn uses the round button for its two
 * ends.
 */
#include "demo/PlainWidgets.h"

#include "demo/StyledParts.h"
#include "engine/kit/Containers.h"
#include "engine/kit/Controls.h"
#include "engine/kit/InputField.h"
#include "engine/kit/Style.h"
#include "engine/kit/Touching.h"
#include "ui/AudioConst.h"
#include "ui/text/KeyValueTexts.h"
#include "ui/widgets/UIInputLimit.h"
#include "ui/widgets/UIIntInputComponent.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

constexpr int32_t partWidth = 340, iconSize = 48, numberWidth = 132, markSize = 40;

// The face comes first, because the label is then looked up below the object and has to exist by
// that time.
template <class T>
T& MakeButtonOf(Object& object, std::string_view caption, bool isSecondary = false) {
  SpriteWidget& face = Styled::MakeButtonFace(object, caption, isSecondary);
  T& button = object.Add<T>();
  button.image = &face;
  button.label = object.GetBelow<Label>(true);
  return button;
}

// Gives the object its own size and a Flow with the style's gap; parts are added to it as children
// afterwards.
Flow& MakeFlow(Object& object) {
  object.Add<Widget>().SetSize(partWidth, Style::Current().distances.touch);
  Flow& flow = object.Add<Flow>();
  flow.gap = Vector2(Style::Current().distances.gap);
  return flow;
}

Label& AddText(Object& parent, const char* name, std::string_view text, Color color) {
  Label& label = Styled::MakeLabel(Object::Create(name, &parent), text);
  label.SetColor(color);
  return label;
}

}  // namespace

namespace Plain {

UITextImageScaleComponent& MakeButton(Object& object, std::string_view caption, bool isSecondary) {
  auto& button = MakeButtonOf<UITextImageScaleComponent>(object, caption, isSecondary);
  button.clickSoundPath = AudioConst::COMMON_CLICK;
  return button;
}

// The face is as large as the style's touch size, while the icon keeps its fixed size and lies one
// depth above it. No label is set, as there is no caption.
UITextImageScaleComponent& MakeRoundButton(Object& object, std::string_view icon) {
  const int32_t size = Style::Current().distances.touch;
  SpriteWidget& face = Styled::MakeFrame(object, "buttonRound");
  face.SetType(PictureWidget::Type::Simple);
  face.SetSize(size, size);
  MakeTouchable(face);
  SpriteWidget& picture = Styled::MakeFrame(Object::Create("Icon", &object), std::string(icon));
  picture.SetType(PictureWidget::Type::Simple);
  picture.SetSize(iconSize, iconSize);
  picture.SetDepth(face.Depth() + 1);
  auto& button = object.Add<UITextImageScaleComponent>();
  button.image = &face;
  button.clickSoundPath = AudioConst::TAB;
  return button;
}

UIKeyValueTextComponent& MakeKeyValueText(Object& object, std::string_view caption) {
  const Palette& colors = Style::Current().parchment;
  MakeFlow(object);
  auto& texts = object.Add<UIKeyValueTextComponent>();
  texts.keyText = &AddText(object, "Key", caption, colors.Of(Tone::Muted));
  // The dash stands there until somebody sets a value.
  texts.valueText = &AddText(object, "Value", "–", colors.Of(Tone::Text));
  return texts;
}

// The children are created in the order Less, Number, More, Slider, Most. The slider gets 340 - 84
// = 256 of the width, and the label for the maximum starts out empty.
UIIntInputComponent& MakeNumberPicker(Object& object) {
  MakeFlow(object);
  auto part = [&](const char* name) -> Object& { return Object::Create(name, &object); };
  auto& picker = object.Add<UIIntInputComponent>();
  picker.subBtn = &MakeRoundButton(part("Less"), "minus");
  picker.numInput = &Styled::AddInput(object, "Number", numberWidth);
  picker.numInput->label->SetAlignment(Alignment::Center);
  picker.addBtn = &MakeRoundButton(part("More"), "add");
  picker.slider = &Styled::AddSlider(object, "Slider", partWidth - 84);
  picker.maxLabel = &AddText(object, "Most", "", Style::Current().parchment.Of(Tone::Muted));
  return picker;
}

UIInputLimitComponent& MakeLimitedInput(Object& object, std::string_view hint) {
  const Style& style = Style::Current();
  object.Add<Widget>().SetSize(480, style.distances.touch + style.distances.gap);
  auto& limited = object.Add<UIInputLimitComponent>();
  // Set before the tip is made, which takes its first colour from here.
  limited.InputColor = style.parchment.Of(Tone::Muted);
  limited.ErrorColor = style.parchment.Of(Tone::Bad);

  limited.input = &Styled::AddInput(object, "Field", 480);
  limited.input->defaultText = hint;
  Object& place = limited.input->object;
  Widget& field = *place.Get<Widget>();
  // Left and right are tied to 0 and 1 of the same object without an offset, so the field spans
  // its whole width. It hangs from the top, while the tip below is tied to the bottom.
  field.leftAnchor = {&object, 0, 0};
  field.rightAnchor = {&object, 1, 0};
  field.topAnchor = {&object, 1, 0};

  // The mark is a child of the field, not of the whole object, so its right anchor follows the
  // field's edge, one gap inside it. It starts without a picture.
  SpriteWidget& mark = Styled::MakeFrame(Object::Create("Mark", &place), "");
  mark.SetType(PictureWidget::Type::Simple);
  mark.SetSize(markSize, markSize);
  mark.SetDepth(field.Depth() + 2);
  mark.rightAnchor = {&place, 1, -style.distances.gap};
  limited.inputImage = &mark;

  Label& tip = AddText(object, "Tip", "", limited.InputColor);
  tip.SetFontSize(style.sizes.small);
  tip.SetRawPivot(Pivot::BottomLeft);
  tip.leftAnchor = {&object, 0, style.distances.padding};
  tip.bottomAnchor = {&object, 0, 0};
  limited.errorLabel = &tip;
  return limited;
}

}  // namespace Plain

}  // namespace HotFix_Project
