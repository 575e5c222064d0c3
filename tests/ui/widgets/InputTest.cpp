/*
 * Checks text and number entry: the rule for player names, a field that judges its text with every
 * letter typed, and a number picker made of two buttons, a slider and a field. Both fixtures
 * append what their callbacks report to a string, so the tests can compare the number and order of
 * reports as well as the final state. The picker's parts lie apart on one row, and a tap at the
 * right x reaches the one that is meant. Typed text needs a frame before its effects are read.
 */
#include "tests/Screen.h"
#include "ui/widgets/UIInputLimit.h"
#include "ui/widgets/UIIntInputComponent.h"

namespace HotFix_Project {

using namespace Engine;

// Texts show as their keys here.
TEST(PlayerNames, AreRefusedWithAReason) {
  struct Case {
    const char *name, *error;
  };
  // Width counts, not letters: a Chinese character is 2 wide and the castle 4, and 5 to 12 are
  // allowed. So two Chinese characters are too short at 4, six just fit at 12 and seven are too
  // long at 14. Digits of other scripts and the Roman numeral sign are refused in first place like
  // ordinary ones, and "Lord" is refused when nothing but digits follows.
  const Case cases[] = {
      {"", "public567"},       {"abcd", "public567"},           {"abcde", ""},
      {"abcdefghijkl", ""},    {"abcdefghijklm", "public568"},  {"张三", "public567"},  // 4
      {"张三丰", ""},                                                                   // 6
      {"张三丰张三丰", ""},    {"张三丰张三丰张", "public568"}, {"🏰🏰", ""},  // each is two units of two
      {"🏰", "public567"},     {"🏰🏰🏰🏰", "public568"},       {"9abcde", "public377"},
      {"٣abcd", "public377"},  {"Ⅷabcd", "public377"},          {"Lord123", "public375"},
      {"Lordx123", ""},        {"Lord", "public567"},           {"abc_de", "public374"},
      {"abc de", "public374"}, {"[FF0000]a", "public374"},      {"ab\ncde", "public374"},
      {"Ann—Marie", ""},
  };
  UIInputPlayerNameLimitComponent rule;
  // An empty answer means the name is valid; otherwise it is the key of the reason.
  for (const Case& test : cases) EXPECT_EQ(rule.IsInputValid(test.name), test.error) << test.name;
}

class LimitedInput : public TestScreen {
 protected:
  LimitedInput() {
    // The rule has to be registered before ChangeInputLimit can choose it by its type.
    UIInputLimitTypeManager::RegisterInputLimitType(std::make_shared<UIInputPlayerNameLimitComponent>());
    limited.input = &field;
    limited.inputImage = &mark;
    limited.errorLabel = &tip;
    limited.ChangeInputLimit(UIInputLimitTypeEnum::INPUT_TYPE_PLAYER_NAME);
    // Writes a valid text as "text+ " and a refused one as "text-reason ", which is how the
    // expected strings below are to be read.
    limited.OnInputValidDoneAction = [this](const std::string& text, bool valid, const std::string& error) {
      told += text + (valid ? "+ " : "-" + error + " ");
    };
    Frame();
  }
  void Type(const std::string& text) {
    field.SetSelected(true);
    Input().Type(text);
    Frame();
  }
  std::string Shown() const { return mark.SpriteName() + " " + tip.Text(); }

  InputField& field = Add<InputField>("Field");
  SpriteWidget& mark = Add<SpriteWidget>("Mark");
  Label& tip = Add<Label>("Tip");
  UIInputLimitComponent& limited = field.object.Add<UIInputLimitComponent>();
  std::string told;
};

TEST_F(LimitedInput, EachLetterIsJudged) {
  // Both the ordinary and the ideographic space are dropped at the start of a name.
  Type(" \u3000ann");
  EXPECT_EQ(field.Value(), "ann");
  EXPECT_EQ(Shown(), "cha001 public567");
  EXPECT_EQ(tip.GetColor(), limited.ErrorColor);
  Type("ab");
  EXPECT_EQ(Shown(), "gou001 public370");
  EXPECT_EQ(tip.GetColor(), limited.InputColor);
  // Seven keys give seven reports. The first two have no text before the minus, because the
  // dropped spaces were judged too, as an empty name.
  EXPECT_EQ(told, "-public567 -public567 a-public567 an-public567 ann-public567 anna-public567 annab+ ");
  Type("1234567890");
  // The field holds five letters and ten more are typed; seven of them fit before the limit of 12.
  EXPECT_EQ(field.Value(), "annab1234567") << "no more letters than the longest name has";
  field.SetValue("ann");
  // With the caret at the front a space is dropped again, but the J is put before the rest, so
  // spaces are judged by where they land and not by when they are typed.
  Input().KeyDown("Home");
  Input().KeyUp("Home");
  Type(" ");
  Type("J");
  EXPECT_EQ(field.Value(), "Jann");

  // A reason from elsewhere can be shown in place of the rule's own. InputReset then clears the
  // field, brings back the hint and hides the mark.
  limited.UpdateInputErrorInfo("taken");
  EXPECT_EQ(Shown(), "cha001 taken");
  limited.InputReset();
  EXPECT_EQ(field.Value(), "");
  EXPECT_EQ(tip.Text(), "public370");
  EXPECT_FALSE(mark.object.IsActive());
}

TEST_F(LimitedInput, NamesWithoutARuleMayBeAnything) {
  // The fixture registers a rule for player names and none for this type, so a leading digit, a
  // space and a question mark all pass as valid.
  limited.ChangeInputLimit(UIInputLimitTypeEnum::INPUT_TYPE_CITY_NAME);
  Type("9 a?");
  EXPECT_EQ(told, "9+ 9 + 9 a+ 9 a?+ ");
  DestroyNow(&limited.object);
}

class NumberPicker : public TestScreen {
 protected:
  NumberPicker() {
    for (auto* button : {&less, &more}) {
      auto& face = *button->object.Get<SpriteWidget>();
      button->image = &face;
      MakeTouchable(face);
    }
    slider.foregroundWidget = slider.object.Get<Widget>();
    MakeTouchable(*slider.foregroundWidget);
    MakeTouchable(*field.object.Get<Widget>());
    picker.slider = &slider;
    picker.numInput = &field;
    picker.maxLabel = &most;
    picker.subBtn = &less;
    picker.addBtn = &more;
    picker.SetMinNum(1);
    picker.SetMaxNum(10);
    // The bounds are set before the value, and the callback is added after it, so the starting
    // value of 5 isn't in the first report.
    picker.UpdateVaule(5);
    picker.OnValueChangeAction.Add([this](int32_t value) { told += std::to_string(value) + " "; });
    Frame(2);
  }
  // Makes a widget of type Face at the given x and returns the component T added to its object.
  // Buttons ask for a SpriteWidget, because the constructor uses their face as the image.
  template <class T, class Face = Widget>
  T& AddPart(const char* name, float x) {
    return Add<Face>(name, {x, 0}).object.template Add<T>();
  }
  // The old value is cleared first, and the tap at 300 selects the field as a player would.
  void Type(const std::string& text) {
    field.SetValue("");
    Tap({300, 0});
    Input().Type(text);
    Frame();
  }
  std::string Told() { return std::exchange(told, ""); }

  UITextImageScaleComponent& less = AddPart<UITextImageScaleComponent, SpriteWidget>("Less", -300);
  UITextImageScaleComponent& more = AddPart<UITextImageScaleComponent, SpriteWidget>("More", -150);
  Slider& slider = AddPart<Slider>("Slider", 0);
  InputField& field = AddPart<InputField>("Field", 300);
  Label& most = Add<Label>("Most");
  UIIntInputComponent& picker = Object::Create("Picker").Add<UIIntInputComponent>();
  std::string told;
};

TEST_F(NumberPicker, ButtonsAndSliderChooseWithinTheBounds) {
  Tap({-150, 0});
  Tap({-300, 0});
  Tap({-300, 0});
  EXPECT_EQ(Told(), "6 5 4 ");
  EXPECT_EQ(field.Value(), "4");
  // The slider shows the share of the range from 1 to 10, so 4 stands at (4 - 1) / 9.
  EXPECT_FLOAT_EQ(slider.Value(), 3.0f / 9);

  Tap({49, 0});  // its right end
  EXPECT_EQ(picker.Value(), 10);
  EXPECT_FALSE(more.Interactive());
  // The button for more is off at the upper bound, so this tap adds nothing to the report.
  Tap({-150, 0});
  EXPECT_EQ(Told(), "10 ");
  Tap({-300, 0});
  EXPECT_TRUE(more.Interactive());

  picker.SetInteractive(false);
  // Switching the picker off stops touches, while code can still set the value.
  picker.UpdateVaule(3);
  for (float x : {-300, -150, 0, 300}) Tap({x, 0});
  EXPECT_EQ(picker.Value(), 3) << "it is switched off";
  EXPECT_FALSE(field.IsSelected());
}

TEST_F(NumberPicker, TypedNumbersCountWhenTheyAreDone) {
  struct Case {
    const char* typed;
    int32_t value;
  };
  auto submit = [] {
    Input().KeyDown("Return");
    Input().KeyUp("Return");
    Frame(2);
  };
  // Numbers outside the bounds move to the nearest one, an empty field gives the lower bound, and
  // letters among the digits are left out.
  for (const Case& test : {Case{"7", 7}, Case{"0", 1}, Case{"-3", 1}, Case{"99", 10}, Case{"", 1},
                           Case{"1234567", 10}, Case{"a2b", 2}}) {
    Type(test.typed);
    submit();
    EXPECT_EQ(picker.Value(), test.value) << test.typed;
    EXPECT_EQ(field.Value(), std::to_string(test.value));
  }
  Told();
  Type("12345678");
  submit();
  EXPECT_EQ(field.Value(), "1234567");
  // The field cuts the text to seven digits, and Return then leaves the value at the 2 of the last
  // case. Seven digits typed as such were accepted and limited to 10.
  EXPECT_EQ(picker.Value(), 2) << "it was too long";
  Type("8");
  EXPECT_EQ(Told(), "") << "he may go on typing";
  Tap({-150, 0});
  EXPECT_EQ(picker.Value(), 9) << "the button counts on from what was typed";
  Type("12345678");
  // Nothing lies at this height, so the tap just leaves the field. Unlike Return after too long a
  // text, leaving takes the seven digits that remain and limits them to 10.
  Tap({0, 400});
  EXPECT_EQ(picker.Value(), 10) << "what stands there is what he gets";
  EXPECT_EQ(field.Value(), "10");
}

TEST_F(NumberPicker, BoundsMayLeaveNoChoice) {
  picker.SetMinNum(5);
  picker.SetMaxNum(5);
  picker.UpdateVaule(7);
  EXPECT_EQ(picker.Value(), 5);
  // With both bounds at 5 there is no range to divide by; the slider has to fall back to 0 and the
  // value stays.
  Tap({30, 0});
  EXPECT_EQ(slider.Value(), 0) << "it goes back";
  EXPECT_FALSE(less.Interactive() || more.Interactive());
  picker.SetMinNum(1);
  // An upper bound below the lower one wins: the value becomes 0 and the label shows the bound in
  // red.
  picker.SetMaxNum(0);
  picker.UpdateVaule(1);
  EXPECT_EQ(picker.Value(), 0) << "there is nothing to choose from";
  EXPECT_EQ(most.Text(), "0");
  EXPECT_EQ(most.GetColor(), Color(1, 0, 0));

  // A slider has no place for each of so many, the number is right all the same.
  picker.SetMaxNum(9'999'999);
  for (int32_t value : {9'999'998, 7'654'321}) {
    picker.UpdateVaule(value);
    EXPECT_EQ(picker.Value(), value);
  }
}

}  // namespace HotFix_Project
