/*
 * Drives buttons, toggles, tabs, sliders, bars and input fields mostly as a user would, with a
 * simulated finger and keyboard, and checks their values, looks and callbacks. Controls are built
 * on touchable pictures, and a frame runs after each input so that it takes effect. Callbacks
 * write into a local story, list or counter, which shows both their order and that nothing was
 * told twice. The input field tests share one field with a label from their fixture.
 */
#include "engine/kit/Controls.h"

#include "KitScreen.h"
#include "engine/kit/InputField.h"
#include "engine/kit/Label.h"

namespace Engine {

class ControlsTest : public KitScreen {
 protected:
  // The control goes on the same object as the picture and its collider, so a touch on the picture
  // reaches it.
  template <class T>
  T& AddControl(const char* name, Vector2 place, int32_t width, int32_t height) {
    TextureWidget& face = AddPicture(name, place, width, height);
    MakeTouchable(face);
    return face.object.Add<T>();
  }
};

TEST_F(ControlsTest, AButtonClicksWhereItWasPressed) {
  Button& button = AddControl<Button>("Button", {0, 0}, 200, 80);
  int32_t clicks = 0;
  button.onClick.Add([&] { clicks++; });
  Tap({90, 30});
  EXPECT_EQ(clicks, 1);
  Press({0, 0});
  // Scaling takes time, so ten frames, 0.2 seconds, pass before the size is compared.
  Frame(10);
  EXPECT_LT(button.object.LocalScale().x, 1);
  // It shows what a release would do.
  Move({300, 0});
  Frame(10);
  EXPECT_EQ(button.object.LocalScale(), Vector3(1));
  Move({0, 0});
  Frame(10);
  EXPECT_LT(button.object.LocalScale().x, 1);
  // The finger lets go 300 from the middle of a button that reaches only 100, so no click is
  // counted.
  Move({300, 0});
  Release();
  EXPECT_EQ(clicks, 1);
  Frame(10);
  EXPECT_EQ(button.object.LocalScale(), Vector3(1));
  // A mouse that comes by lifts it a little.
  Move({0, 10});
  Frame(10);
  EXPECT_GT(button.object.LocalScale().x, 1);
  Move({300, 0});
  Frame(10);
  EXPECT_EQ(button.object.LocalScale(), Vector3(1));
  // Not a row, which fills its list.
  button.pressedScale = 0.98f;
  Move({0, 10});
  Frame(10);
  // Pressed this slightly, the button isn't lifted by the mouse at all.
  EXPECT_EQ(button.object.LocalScale(), Vector3(1));
  Move({300, 0});
  button.SetInteractive(false);
  EXPECT_TRUE(button.object.Get<PictureWidget>()->Disabled());
  Tap({0, 0});
  EXPECT_EQ(clicks, 1);
  button.SetInteractive(true);
  EXPECT_FALSE(button.object.Get<PictureWidget>()->Disabled());
}

// A screen that a click closes leaves its button as it was, for the next time.
TEST_F(ControlsTest, AButtonIsWholeAgainAfterItsScreenHasClosed) {
  Button& button = AddControl<Button>("Button", {0, 0}, 200, 80);
  Widget& face = *button.object.Get<Widget>();
  // The second round matters: if the half pressed size or shade were kept as the normal look, the
  // next press would start from it.
  for (int round = 0; round < 2; round++) {
    Press({0, 0});
    // Two frames leave the button in the middle of its change when the screen goes away, and the
    // release comes while it is hidden.
    Frame(2);
    panel.object.SetActive(false);
    Release();
    Frame();
    panel.object.SetActive(true);
    Frame(20);
    EXPECT_EQ(button.object.LocalScale(), Vector3(1));
    EXPECT_EQ(face.GetColor(), Color());
  }
}

// Others fade it in, tint it, swap its sprite and scale it, at any time.
TEST_F(ControlsTest, AButtonKeepsTheLookThatOthersGiveIt) {
  Atlas& atlas = *new Atlas;
  atlas.texture = &Texture::White();
  for (const char* name : {"plain", "other", "held", "off"})
    atlas.sprites[name] = &Sprite::Create(name, Texture::White(), {0, 0, 1, 1});
  SpriteWidget& face = AddBox<SpriteWidget>("Button", {0, 0}, 200, 80);
  face.SetAtlas(&atlas);
  face.SetSpriteName("plain");
  face.SetAlpha(0.5f);
  face.object.SetLocalScale(2);
  MakeTouchable(face);
  Button& button = face.object.Add<Button>();
  button.disabledSprite = "off";
  Frame();
  face.SetAlpha(1);  // pressed, it is shaded: there is no sprite for that
  // The shade of 0.8 multiplies the colour of this moment, with alpha 1, not the half transparent
  // one the button was created with.
  Press({0, 0});
  EXPECT_EQ(face.GetColor(), Color(0.8f, 0.8f, 0.8f, 1));
  Release();
  Frame(10);
  EXPECT_EQ(face.GetColor(), Color());
  EXPECT_EQ(face.object.LocalScale(), Vector3(2));

  // With a sprite for the pressed state the button swaps it in, and on release goes back to the
  // sprite set last, "other", not to the first one, "plain".
  button.pressedSprite = "held";
  face.SetSpriteName("other");
  Press({0, 0});
  EXPECT_EQ(face.SpriteName(), "held");
  Release();
  EXPECT_EQ(face.SpriteName(), "other");

  button.SetInteractive(false);
  EXPECT_EQ(face.SpriteName(), "off");
  // Being hidden, shown and cloned while disabled must not turn "off" into the normal sprite. The
  // copy has to know "other" as well, though it has only ever shown "off".
  panel.object.SetActive(false);
  panel.object.SetActive(true);
  Object& copy = Object::Clone(button.object, &panel.object);
  for (Object* each : {&button.object, &copy}) {
    each->Get<Button>()->SetInteractive(true);
    EXPECT_EQ(each->Get<SpriteWidget>()->SpriteName(), "other");
  }
}

TEST_F(ControlsTest, OfAGroupOneToggleIsOn) {
  std::string story;
  std::vector<Toggle*> toggles;
  for (int i = 0; i < 3; i++) {
    Toggle& toggle = AddControl<Toggle>("Toggle", {i * 100, 0}, 80, 80);
    toggle.group = 7;
    toggle.startsActive = i == 0;
    toggle.activeSprite = &AddBox("Mark", {0, 0}, 10, 10, &toggle.object);
    // i is captured by value, since each callback outlives its round of the loop, while story is
    // shared by all three.
    toggle.onChange.Add([&story, i](Toggle& changed) {
      EXPECT_EQ(Toggle::Current(), &changed);
      story += std::to_string(i) + (changed.Value() ? "+ " : "- ");
    });
    toggles.push_back(&toggle);
  }
  Frame();
  // The toggle that goes off tells it before the one that comes on. The first one, on from the
  // start, told nothing when it started, or the story would be longer.
  Tap({100, 0});
  EXPECT_EQ(std::exchange(story, ""), "0- 1+ ");
  EXPECT_TRUE(toggles[1]->activeSprite->object.IsActive());
  EXPECT_FALSE(toggles[0]->activeSprite->object.IsActive());
  Tap({100, 0});  // one of them stays on
  EXPECT_EQ(story, "");
  toggles[1]->canBeNone = true;
  Tap({100, 0});
  EXPECT_EQ(std::exchange(story, ""), "1- ");
  EXPECT_EQ(Toggle::ActiveOf(7), nullptr);
  // The false keeps the callbacks quiet, but the group still learns which toggle is on.
  toggles[2]->SetValue(true, false);
  EXPECT_EQ(story, "");
  EXPECT_EQ(Toggle::ActiveOf(7), toggles[2]);
}

TEST_F(ControlsTest, TabsShowTheirPage) {
  TabGroup& tabs = Add<TabGroup>("Tabs");
  for (int i = 0; i < 3; i++) {
    Toggle& tab = AddControl<Toggle>("Tab", {i * 100, 0}, 80, 80);
    // Tabs and pages match by order: child i of the group opens pages[i].
    tab.object.SetParent(&tabs.object);
    tabs.pages.push_back(&Object::Create("Page" + std::to_string(i), &panel.object));
  }
  std::string story;
  tabs.onSelect.Add([&](int32_t index) { story += std::to_string(index); });
  // One sign for each page, x for the one that is shown.
  auto seen = [&] {
    std::string pages;
    for (const Ref<Object>& page : tabs.pages) pages += page->IsActive() ? 'x' : '.';
    return pages;
  };
  Frame();
  EXPECT_EQ(seen(), "x..");
  Tap({200, 0});
  EXPECT_EQ(seen(), "..x");
  Tap({200, 0});
  EXPECT_TRUE(tabs.object.Child(2)->Get<Toggle>()->Value()) << "one tab is always chosen";
  tabs.Select(1, false);
  EXPECT_EQ(seen(), ".x.");
  // Names are compared without regard to case: the page is called "Page0".
  tabs.Select("page0");
  EXPECT_EQ(seen(), "x..");
  // Only the tap on tab 2 and the choice by name were told. The start, the second tap on the same
  // tab and the quiet Select(1, false) added nothing.
  EXPECT_EQ(story, "20");
}

TEST_F(ControlsTest, ASliderFollowsTheFinger) {
  TextureWidget& bar = AddPicture("Bar", {100, 0}, 400, 40);
  MakeTouchable(bar);
  Slider& slider = bar.object.Add<Slider>();
  slider.foregroundWidget = &bar;
  slider.thumb = &AddBox("Knob", {0, 0}, 40, 40).object;
  std::vector<float> values;
  int32_t finished = 0;
  slider.onChange.Add([&](ProgressBar& changed) { values.push_back(changed.Value()); });
  slider.onDragFinished.Add([&] { finished++; });
  Frame();
  // The bar reaches from -100 to 300, so a finger at 0 stands at 100 / 400 = 0.25, and at 900 it
  // is held at 1.
  Press({0, 0});
  Move({100, 0});
  Move({200, 100});  // off the bar, still its own
  Move({900, 0});
  Release();
  EXPECT_EQ(values.size(), 4u);
  const float expected[] = {0.25f, 0.5f, 0.75f, 1};
  for (size_t i = 0; i < values.size(); i++) EXPECT_NEAR(values[i], expected[i], 0.002);
  EXPECT_EQ(finished, 1);
  EXPECT_NEAR(panel.object.PointToLocal(slider.thumb->Position()).x, 300, 0.1);
  // Five steps are the values 0, 0.25, 0.5, 0.75 and 1. A tap at 10 gives 0.275, which rounds to
  // the 0.25 already set and isn't told. A tap at 80 gives 0.45 and goes to 0.5.
  slider.numberOfSteps = 5;
  values.clear();
  for (float x : {0.0f, 10.0f, 80.0f}) Tap({x, 0});
  EXPECT_EQ(values, (std::vector<float>{0.25f, 0.5f}));
}

TEST_F(ControlsTest, ABarIsFilledFromItsEnd) {
  TextureWidget& fill = AddPicture("Fill", {0, 0}, 400, 40);
  ProgressBar& bar = fill.object.Add<ProgressBar>();
  bar.foregroundWidget = &fill;
  using Direction = ProgressBar::FillDirection;
  for (auto [direction, region] : {std::pair{Direction::LeftToRight, Vector4(0, 0, 0.25f, 1)},
                                   {Direction::RightToLeft, Vector4(0.75f, 0, 1, 1)},
                                   {Direction::BottomToTop, Vector4(0, 0, 1, 0.25f)},
                                   {Direction::TopToBottom, Vector4(0, 0.75f, 1, 1)}}) {
    bar.fillDirection = direction;
    // Going to 1 first makes 0.25 a real change in every round, also after the direction has
    // changed.
    bar.SetValue(1);
    bar.SetValue(0.25f);
    EXPECT_EQ(fill.DrawRegion(), region);
  }
  // Values beyond the range are held at its end.
  bar.SetValue(7);
  EXPECT_EQ(bar.Value(), 1);
}

class InputFieldTest : public ControlsTest {
 protected:
  // Field and label exist by now, as members are built before this body runs. The frame lets the
  // field put its default text into the label.
  InputFieldTest() {
    label.SetFontSize(20);
    field.label = &label;
    field.defaultText = "名字";
    Frame();
  }
  static void Type(const char* text) {
    Input().Type(text);
    Frame();
  }
  // The key goes down and up before the one frame that handles both.
  static void Key(const char* key) {
    Input().KeyDown(key);
    Input().KeyUp(key);
    Frame();
  }

  // The field has to be declared before the label, which is created below its object.
  InputField& field = AddControl<InputField>("Field", {0, 0}, 300, 60);
  Label& label = AddBox<Label>("Label", {0, 0}, 200, 40, &field.object);
};

TEST_F(InputFieldTest, ChineseGoesInUpToTheLimit) {
  std::string story;
  field.characterLimit = 6;
  field.onChange.Add([&](InputField& changed) {
    EXPECT_EQ(InputField::Current(), &changed);
    story += changed.Value() + " ";
  });
  EXPECT_EQ(label.Text(), "名字");
  Type("无人");
  EXPECT_EQ(field.Value(), "") << "nobody has touched it yet";
  Tap({0, 0});
  // The label of 200 by 40 is centred on the screen: 960 - 100 = 860 and 540 - 20 = 520.
  EXPECT_EQ(Input().textPlace, Rect(860, 520, 200, 40));
  EXPECT_EQ(label.Text(), "");
  Type("烽火");
  // Two places are taken and the picture needs two more, so of the four letters behind it only 山河
  // fit into the limit of 6.
  Type("😀山河之战");  // the picture counts twice
  EXPECT_EQ(field.Value(), "烽火😀山河");
  EXPECT_EQ(story, "烽火 烽火😀山河 ");
  EXPECT_EQ(label.Text(), "烽火😀山河");
  // Two steps left put the caret right behind the picture, and one Backspace removes it whole
  // although it counts as two.
  Key("Left");
  Key("Left");
  Key("Backspace");
  EXPECT_EQ(field.Value(), "烽火山河");
  Type("a");
  Key("Home");
  Key("Delete");
  // The text is 火a山河 with the caret in front, which leaves room for two: "[" and "b" go in, "]"
  // doesn't.
  Type("[b]");  // no markup, and one more than there is room for
  EXPECT_EQ(field.Value(), "[b火a山河");
  EXPECT_EQ(label.ProcessedText(), "[b火a山河");
  int32_t submitted = 0;
  field.onSubmit.Add([&](InputField&) { submitted++; });
  // In a field of one line, Return submits and ends the typing, so the x below goes nowhere.
  Key("Return");
  EXPECT_EQ(submitted, 1);
  EXPECT_FALSE(field.IsSelected());
  EXPECT_FALSE(Input().textPlace);
  Type("x");
  EXPECT_EQ(field.Value(), "[b火a山河");
}

TEST_F(InputFieldTest, LettersArePassedByWhoeverChecksThem) {
  struct {
    InputField::Validation validation;
    const char *typed, *value;
  } cases[] = {{InputField::Validation::Integer, "-1a2-3.4", "-1234"},
               {InputField::Validation::Float, "1.2.3", "1.23"},
               {InputField::Validation::Alphanumeric, "a b_中9", "ab9"},
               {InputField::Validation::None, "a\tb\r\n中\n", "ab 中"}};
  // Unfitting letters are left out one by one and the rest stays: a minus counts only in front,
  // and a second point is dropped. Without validation a single line still loses tabs, and a line
  // break between letters becomes one space.
  for (auto& each : cases) {
    field.validation = each.validation;
    field.SetValue("");
    field.SetSelected(true);
    Input().TakeText(each.typed);  // pasted
    Frame();
    EXPECT_EQ(field.Value(), each.value);
  }
  // The callback gets the letter by reference and drops it by setting it to 0.
  field.onValidate.Add(
      [](const std::string&, int32_t, char32_t& added) { added = added == U'x' ? 0 : added; });
  field.SetValue("");
  Type("axb");
  EXPECT_EQ(field.Value(), "ab");
}

TEST_F(InputFieldTest, ALetterMayHaveManyLines) {
  InputField& letter = AddControl<InputField>("Letter", {0, 300}, 300, 200);
  Label& page = AddBox<Label>("Page", {0, 0}, 200, 100, &letter.object);
  page.SetFontSize(20);
  page.SetRawPivot(Pivot::TopLeft);
  letter.label = &page;
  letter.multiLine = true;
  Frame();
  Tap({0, 300});
  // Ten letters of size 20 fill the width of 200, so the last two wrap. That break shows only in
  // the processed text, while the one from Return is part of the value.
  Type("一二三四五六七八九十甲乙");
  Key("Return");
  Type("丙");
  EXPECT_EQ(letter.Value(), "一二三四五六七八九十甲乙\n丙");
  EXPECT_EQ(page.ProcessedText(), "一二三四五六七八九十\n甲乙\n丙");
  // The caret keeps its column: from behind 丙 it goes up to behind 甲, where the x goes in.
  Key("Up");
  Type("x");
  Key("Up");
  Key("Home");
  Type("y");
  EXPECT_EQ(letter.Value(), "y一二三四五六七八九十甲x乙\n丙");
  // Sixty more letters don't fit on the page at size 20, so the label has to make them smaller.
  for (int i = 0; i < 6; i++) Type("一二三四五六七八九十");
  EXPECT_LT(page.FinalFontSize(), 20) << "what is typed has to be seen";
}

TEST_F(InputFieldTest, WhoMayOnlyReadSeesAllThatWasTyped) {
  InputField& letter = AddControl<InputField>("Letter", {0, 300}, 300, 200);
  Label& page = AddBox<Label>("Page", {0, 0}, 200, 40, &letter.object);
  page.SetFontSize(20);
  letter.label = &page;
  letter.multiLine = true;
  letter.SetEnabled(false);
  letter.SetValue("[ff6666]一二三四五六七八九十甲乙丙丁戊己庚辛壬癸[-]");
  Frame();
  std::string seen = page.ProcessedText();
  // Wrapping adds line breaks that the value doesn't have. Without them the two must be equal,
  // with the markup shown as plain letters and nothing cut off.
  std::erase(seen, '\n');
  EXPECT_EQ(seen, letter.Value());
}

TEST_F(InputFieldTest, TheEndOfALongTextStaysInSight) {
  label.SetOverflowEllipsis(true);
  Tap({0, 0});
  // The label holds ten of the fourteen letters. While typing goes on it shows the last ten,
  // without an ellipsis.
  Type("一二三四五六七八九十甲乙丙丁");
  EXPECT_EQ(label.ProcessedText(), "五六七八九十甲乙丙丁");
  // Where the finger points, letters go in.
  Tap({1, 0});
  Type("x");
  EXPECT_EQ(field.Value(), "一二三四五六七八九x十甲乙丙丁");
  Tap({500, 500});
  EXPECT_FALSE(field.IsSelected());
  EXPECT_EQ(label.Text(), field.Value());
  field.isPassword = true;
  // A password shows one star for each letter, not for each byte.
  field.SetValue("中文");
  EXPECT_EQ(label.Text(), "**");
}

}  // namespace Engine
