/*
 * Checks a label that writes its text into a fixed buffer and redraws when told to. The write
 * calls can be chained and change the buffer at once, while size and drawn letters wait for
 * ApplyTextChange. The tests read the text for the first and the filled vertices for the second.
 * Limits, line breaks, lookup by position and memory use are covered on the same label.
 */
#include "engine/kit/DrawPanel.h"
#include "tests/Screen.h"
#include "tests/ui/widgets/Allocations.h"
#include "ui/text/UIStringBuilderNoWrapLabel.h"

namespace HotFix_Project {

using namespace Engine;

class LabelTest : public TestScreen {
 protected:
  LabelTest() { label.SetOverflowMethod(Label::Overflow::ResizeFreely); }
  // Fills the label's vertices afresh and counts four for each drawn letter.
  size_t Letters() {
    std::vector<Vertex> vertices;
    label.OnFill(vertices);
    return vertices.size() / 4;
  }
  UIStringBuilderNoWrapLabel& label = Add<UIStringBuilderNoWrapLabel>("Time");
};

TEST_F(LabelTest, TextsArePutTogether) {
  struct Case {
    std::function<void(UIStringBuilderNoWrapLabel&)> write;
    const char* text;
  };
  // The second argument of SetIntNumber is the least number of digits: 5 becomes "05", while 1234
  // stays whole. The sign is dropped, and the lowest int32 must still give its full magnitude,
  // which int32 itself can't hold.
  const Case cases[] = {
      {[](auto& l) { l.SetString("12:00"); }, "12:00"},
      {[](auto& l) { l.SetString("9"); }, "9"},
      {[](auto& l) { l.SetIntNumber(5, 2).AppendChar(':').AppendIntNumber(30, 2); }, "05:30"},
      {[](auto& l) { l.SetIntNumber(0); }, "0"},
      {[](auto& l) { l.SetIntNumber(1234, 2); }, "1234"},
      {[](auto& l) { l.SetIntNumber(0, 4); }, "0000"},
      {[](auto& l) { l.SetIntNumber(-7, 2); }, "07"},
      {[](auto& l) { l.SetIntNumber(INT32_MIN); }, "2147483648"},
      {[](auto& l) { l.SetChar(U'剩').AppendString("余 ").AppendChar(U'🏰'); }, "剩余 🏰"},
      {[](auto& l) { l.Clear(false); }, ""},
  };
  for (const Case& test : cases) {
    test.write(label);
    EXPECT_EQ(label.Text(), test.text);
  }
}

TEST_F(LabelTest, BufferTakesFiftyUnitsAndKeepsThem) {
  // The limit counts UTF-16 units: 45 letters, three characters of one unit and a castle of two
  // make exactly 50.
  const std::string full = std::string(45, 'a') + "兵兵兵🏰";
  label.SetString(full);
  EXPECT_THROW(label.AppendChar('b'), std::out_of_range);
  EXPECT_THROW(label.AppendIntNumber(12, 5), std::out_of_range);
  // A refused append leaves the text as it was. The refused Set calls below empty it, as they
  // start from a cleared buffer.
  EXPECT_EQ(label.Text(), full);
  EXPECT_THROW(label.SetIntNumber(1, 51), std::out_of_range);
  EXPECT_THROW(label.SetIntNumber(1, INT32_MAX), std::out_of_range);
  EXPECT_EQ(label.Text(), "");
  label.SetIntNumber(7, 50);
  EXPECT_EQ(label.Text(), std::string(49, '0') + "7");
}

TEST_F(LabelTest, ShowsAChangeWhenItIsTold) {
  label.SetString("12:00").ApplyTextChange();
  int32_t width = label.Width();
  EXPECT_EQ(Letters(), 5u);
  label.SetString("9");
  // The text is already "9", but the old five letters are still drawn until the change is applied.
  EXPECT_EQ(Letters(), 5u);
  EXPECT_EQ(label.Width(), width);
  label.ApplyTextChange();
  EXPECT_EQ(Letters(), 1u);
  EXPECT_LT(label.Width(), width);
  EXPECT_EQ(label.Width() % 2, 0);
  // Clear(true) applies the change itself; no ApplyTextChange follows before the letters are gone.
  label.Clear(true);
  EXPECT_EQ(Letters(), 0u);
}

TEST_F(LabelTest, OnlyTheTextBreaksLines) {
  label.SetFontSize(30);
  label.SetString("a long text in a narrow label").ApplyTextChange();
  Vector2 free = label.PrintedSize();
  label.SetOverflowWidth(200);
  EXPECT_EQ(label.Width(), 200);
  for (auto overflow : {Label::Overflow::ShrinkContent, Label::Overflow::ClampContent}) {
    label.SetOverflowMethod(overflow);
    label.SetSize(60, 20);
    EXPECT_EQ(label.PrintedSize(), free) << "it goes past the edge";
    EXPECT_EQ(label.FinalFontSize(), 30);
    // The text has 23 letters without its spaces, which draw nothing. All are there although the
    // label is much too small.
    EXPECT_EQ(Letters(), 23u);
  }
  label.SetString("two\nlines").ApplyTextChange();
  EXPECT_GT(label.PrintedSize().y, free.y * 1.9f);
  label.SetEffectStyle(Label::TextEffect::Outline8);
  // The eight letters of the two words are drawn nine times, once for themselves and once for each
  // outline copy.
  EXPECT_EQ(Letters(), 8u * 9) << "eight copies below each letter";
}

TEST_F(LabelTest, AnswersWhatStandsAtAPlace) {
  label.SetString("go [url=abc]there[/url] now").ApplyTextChange();
  // Positions count the characters of the tags too. The opening tag takes 3 to 11, so 14 lies in
  // "there" and 25 in "now".
  EXPECT_EQ(label.GetUrlAtCharacterIndex(14), "abc");
  EXPECT_EQ(label.GetUrlAtCharacterIndex(1), "");
  EXPECT_EQ(label.GetWordAtCharacterIndex(25), "now");
  EXPECT_EQ(label.GetUrlAtPosition(label.WorldCenter()), "abc");
  EXPECT_EQ(label.GetCharacterIndex(14, "Home"), 0);
}

TEST_F(LabelTest, CountingTakesNoMemory) {
  std::vector<Vertex> vertices;
  auto count = [&](int32_t from, int32_t to) {
    for (int32_t seconds = from; seconds < to; seconds++) {
      label.SetIntNumber(seconds / 60, 2).AppendChar(':').AppendIntNumber(seconds % 60, 2);
      label.ApplyTextChange();
      // Clearing keeps the capacity, so the test's own list doesn't allocate in the counted run.
      vertices.clear();
      label.OnFill(vertices);
    }
  };
  count(0, 100);  // every digit is known by now, and each list as long as it gets
  int64_t before = Allocations();
  count(100, 200);
  EXPECT_EQ(Allocations() - before, 0);
}

}  // namespace HotFix_Project
