/*
 * Keeps a text that is edited at a caret and shows it through a label. A shared slot holds the
 * selected field, and only while it is there does a field listen to Input for letters and edit
 * keys. Letters pass Validate one by one in Insert, edit keys change value or caret directly, and
 * both ways end in UpdateLabel, which rebuilds the shown text and then has UpdateCaret place the
 * caret. Both caret and shownFrom count bytes of UTF-8, so steps go by whole letters.
 */
#include "engine/kit/InputField.h"

#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/base/Text.h"
#include "engine/input/Input.h"
#include "engine/input/Picker.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/kit/UIRoot.h"
#include "engine/scene/Fields.h"

namespace Engine {

namespace {

constinit Global<Ref<InputField>> selectedField;
constinit Global<Ref<InputField>> tellingField;

// Marks the field as the one spoken of while it tells something.
class Telling {
 public:
  // Tellings can nest, as when a listener of one field sets the value of another. Each keeps the
  // field before it and puts it back, so Current is right again for the rest of the outer call.
  explicit Telling(InputField& field) : before(std::exchange(*tellingField, &field)) {}
  ~Telling() { *tellingField = before; }

 private:
  Ref<InputField> before;
};

}  // namespace

InputField* InputField::Selection() { return *selectedField; }
InputField* InputField::Current() { return *tellingField ? *tellingField : *selectedField; }

void InputField::OnEnable() {
  TouchEvents& events = TouchEvents::Of(object);
  events.Select.Add({this, &InputField::OnSelect});
  events.Press.Add({this, &InputField::OnPress});
}

void InputField::OnStart() {
  if (!label) label = object.GetBelow<Label>();
  UpdateLabel();
}

void InputField::OnDisable() {
  // Comes before the early return below: a disabled field must give up the selection and the keys
  // even when its object has no TouchEvents any more.
  SetSelected(false);
  TouchEvents* events = object.Get<TouchEvents>();
  if (!events) return;
  events->Select.Remove({this, &InputField::OnSelect});
  events->Press.Remove({this, &InputField::OnPress});
}

void InputField::SetSelected(bool selected) {
  // Makes repeated calls harmless: without it a second selection would add the listeners to Input
  // twice and throw the caret to the end.
  if (selected == IsSelected()) return;
  if (selected) {
    // The other field has to go while the slot still names it. Once the slot is overwritten its
    // IsSelected is false, it would return early, and it would go on taking keys.
    if (InputField* other = Selection()) other->SetSelected(false);
    *selectedField = this;
    Input().Typed.Add({this, &InputField::OnTyped});
    Input().EditKey.Add({this, &InputField::OnEditKey});
    caret = value.size();
  } else {
    *selectedField = nullptr;
    Input().textPlace.reset();
    Input().Typed.Remove({this, &InputField::OnTyped});
    Input().EditKey.Remove({this, &InputField::OnEditKey});
  }
  // Runs after the slot has changed, since the hint, the ellipsis and the caret all depend on
  // IsSelected.
  UpdateLabel();
}

void InputField::OnPress(Object&, bool pressed) {
  if (!pressed) return;
  SetSelected(true);  // what was submitted is not selected any more, though nothing else was touched
  if (!label || value.empty() || isPassword) return;
  Ray ray = CurrentTouch().CurrentRay();
  const Object& text = label->object;
  Plane plane = Plane::Through(text.Rotation() * Vector3(0, 0, -1), text.Position());
  // The index counts from the start of the shown part, so shownFrom is added below: a touch at 4
  // with 10 bytes slid out gives 14. A negative index counts as 0.
  int32_t position = label->GetCharacterIndexAtPosition(ray.At(plane.Hit(ray)), false);
  caret = std::min(value.size(), shownFrom + static_cast<size_t>(std::max(position, 0)));
  // UpdateLabel would work out shownFrom anew from this caret and move the text under the finger,
  // so only the caret is refreshed.
  UpdateCaret();
}

void InputField::OnTyped(const std::string& typed) { Insert(typed); }

void InputField::OnEditKey(const std::string& key) {
  if (key == "Return") {
    multiLine ? Insert("\n") : Submit();
    return;
  }
  size_t before = caret;
  if (key == "Backspace" && caret > 0) {
    // The caret moves first, then everything between it and the old place goes, which takes all
    // bytes of the letter.
    caret = StepBack(caret);
    value.erase(caret, before - caret);
    TellChange();
  } else if (key == "Delete" && caret < value.size()) {
    value.erase(caret, StepForward(caret) - caret);
    TellChange();
  } else if (key == "Left") {
    caret = StepBack(caret);
  } else if (key == "Right") {
    caret = StepForward(caret);
  } else if (multiLine && label && (key == "Up" || key == "Down" || key == "Home" || key == "End")) {
    // For several lines shownFrom is 0, so the caret goes to the label and comes back without a
    // shift.
    caret = static_cast<size_t>(label->GetCharacterIndex(static_cast<int32_t>(caret), key));
  } else if (key == "Home") {
    caret = 0;
  } else if (key == "End") {
    caret = value.size();
  }
  UpdateLabel();
}

// Bytes of the form 10xxxxxx continue a letter, so they are passed over until its first byte. In
// "aé", which has 3 bytes, a step from 3 passes 2 and ends at 1. At 0 it stays.
size_t InputField::StepBack(size_t position) const {
  if (position > 0) position--;
  while (position > 0 && (value[position] & 0xC0) == 0x80) position--;
  return position;
}
size_t InputField::StepForward(size_t position) const {
  if (position < value.size()) NextCodePoint(value, position);
  return position;
}

// Gives the letter to put in at the caret, or 0 to refuse it. The line break must be let through
// before the check on control characters, which would drop it.
char32_t InputField::Validate(char32_t added) {
  bool isDigit = added >= U'0' && added <= U'9';
  bool isLetter = (added | 32) >= U'a' && (added | 32) <= U'z';
  // A minus goes in only at the very start and only once: with the caret at 0 it is taken before
  // "5" but refused before "-5".
  bool isFirst = caret == 0 && !value.starts_with('-');
  if (added == U'\n' && multiLine) return added;
  if (added < U' ' || added == 127) return 0;
  if (validation == Validation::Integer && !isDigit && !(added == U'-' && isFirst)) return 0;
  if (validation == Validation::Float && !isDigit && !(added == U'-' && isFirst) &&
      !(added == U'.' && value.find('.') == value.npos))
    return 0;
  if (validation == Validation::Alphanumeric && !isDigit && !isLetter) return 0;
  // The letter goes by reference, so listeners can replace it or set it to 0. They run after the
  // rules above, and what they put in is not checked against those again.
  onValidate(value, static_cast<int32_t>(caret), added);
  return added;
}

// Works on a whole paste as on a single letter. Refused letters are skipped, while the first one
// beyond the limit ends the loop. A line break at the very end of the text is not made a space and
// Validate drops it, so "a\nb\n" becomes "a b" in a field of one line.
void InputField::Insert(std::string_view typed) {
  std::string before = value;
  int32_t length = Utf16Length(value);
  for (size_t position = 0; position < typed.size();) {
    char32_t letter = NextCodePoint(typed, position);
    // Lines that are pasted become one.
    if (letter == U'\n' && !multiLine && position < typed.size()) letter = U' ';
    letter = Validate(letter);
    if (letter == 0) continue;
    // Letters above 0xFFFF take two UTF-16 units: with a limit of 5 and 4 units in use, such a
    // letter would make 6 and is left out whole.
    length += letter > 0xFFFF ? 2 : 1;
    if (characterLimit > 0 && length > characterLimit) break;
    std::string added;
    AppendCodePoint(added, letter);
    value.insert(caret, added);
    caret += added.size();
  }
  if (value != before) TellChange();
  UpdateLabel();
}

void InputField::SetValue(std::string_view text, bool notify) {
  // Also ends the circle when a listener of onChange sets the same text again.
  if (value == text) return;
  // While a person types, the caret stays before the same letters.
  const std::string behind = IsSelected() ? value.substr(caret) : "";
  value = text;
  // With "1000" and the caret at 2, "00" is behind it; "1,000" still ends so, and the caret goes
  // to 5 - 2 = 3. If the end differs, the caret keeps its offset as far as the new text reaches,
  // and the loop below moves it off the middle of a letter.
  caret = value.ends_with(behind) ? value.size() - behind.size() : std::min(caret, value.size());
  while (caret < value.size() && (value[caret] & 0xC0) == 0x80) caret++;
  if (notify) TellChange();
  UpdateLabel();
}

void InputField::SetDefaultText(std::string_view hint) {
  defaultText = hint;
  UpdateLabel();
}

void InputField::TellChange() {
  Telling telling(*this);
  onChange(*this);
}

// The field is still selected while the listeners run. If one of them selects another field, the
// last call finds this one released already and leaves the new selection alone.
void InputField::Submit() {
  {
    Telling telling(*this);
    onSubmit(*this);
  }
  SetSelected(false);
}

void InputField::UpdateLabel() {
  caret = std::min(caret, value.size());
  caretMoved = Time().unscaledNow;
  if (!label) return;
  // Also for who may only read: all that was typed has to be seen, as it was typed.
  label->SetSupportEncoding(false);
  label->SetMultiLine(multiLine);
  // Lets ShrinkContent make the letters as small as it takes before it cuts anything off.
  label->SetSmallestFontSize(1);
  label->SetOverflowMethod(multiLine ? Label::Overflow::ShrinkContent : Label::Overflow::ClampContent);
  bool showsHint = value.empty() && !IsSelected();
  label->SetColor(showsHint ? inactiveTextColor : activeTextColor);
  std::string shown = showsHint ? defaultText : value;
  // One star for each letter, not for each byte: "é" has two bytes and gets one star. PrintCaret
  // counts in the same way.
  if (isPassword && !showsHint) shown.assign(ToCodePoints(value).size(), '*');
  label->SetOverflowEllipsis(!IsSelected());  // it would hide letters at the caret
  shownFrom = 0;
  if (IsSelected() && !isPassword && !multiLine) {
    // What is typed at has to be seen.
    shownFrom = label->CalculateOffsetToFit(std::string_view(value).substr(0, caret));
    shown.erase(0, shownFrom);
  }
  label->SetText(shown);
  UpdateCaret();
}

// Needs a label once the field is selected; both callers have checked for one. The caret's widget
// is made at the first selection and afterwards only switched on and off.
void InputField::UpdateCaret() {
  caretMoved = Time().unscaledNow;
  if (!IsSelected()) {
    if (caretWidget) caretWidget->object.SetActive(false);
    return;
  }
  if (!caretWidget) {
    TextureWidget& made = Object::Create("Caret", &label->object).Add<TextureWidget>();
    made.SetTexture(&Texture::White());
    made.SetDepth(label->Depth() + 1);
    made.onCustomFill = [self = Ref<InputField>(this)](Widget&, std::vector<Vertex>& vertices) {
      if (self) self->PrintCaret(vertices);
    };
    caretWidget = &made;
  }
  caretWidget->object.SetActive(true);
  // The quads come from the callback and depend on this field's caret, so the widget has to be
  // told that they are out of date.
  caretWidget->MarkAsChanged();
  if (const Camera* camera = FindCameraForLayer(object.layer)) {
    Corners corners = label->WorldCorners();
    Vector3 low = camera->WorldToScreen(corners[0]), high = camera->WorldToScreen(corners[2]);
    Input().textPlace = {low.x, low.y, high.x - low.x, high.y - low.y};
  }
}

void InputField::PrintCaret(std::vector<Vertex>& vertices) const {
  if (!label) return;
  // Turns the byte offset in value into one in the shown text: caret 12 with shownFrom 5 gives 7,
  // while under a password the letters before the caret are counted.
  size_t place =
      isPassword ? ToCodePoints(std::string_view(value).substr(0, caret)).size() : caret - shownFrom;
  int32_t position = static_cast<int32_t>(place);
  label->PrintOverlay(position, position, &vertices, nullptr, caretColor, {});
}

void InputField::Update() {
  if (!IsSelected() || !caretWidget) return;
  double since = Time().unscaledNow - caretMoved;
  // Shown for 0.55 of each second, counted from the last move: 1.3 seconds after it the rest is
  // 0.3 and the caret shows, at 1.7 it is hidden. A caret that has just moved is therefore
  // visible.
  caretWidget->SetAlpha(std::fmod(since, 1) < 0.55 ? 1 : 0);
}

void InputField::Describe(Fields& fields) {
  fields("label", label);
  fields("defaultText", defaultText);
  fields("value", value);
  fields("isPassword", isPassword);
  fields("multiLine", multiLine);
  fields("validation", validation, {"None", "Integer", "Float", "Alphanumeric"});
  fields("characterLimit", characterLimit);
  fields("activeTextColor", activeTextColor);
  fields("inactiveTextColor", inactiveTextColor);
  fields("caretColor", caretColor);
}

}  // namespace Engine
