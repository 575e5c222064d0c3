/*
 * Checks how numbers become text and text becomes numbers, how placeholders are filled, and how
 * text changes between UTF-8 and UTF-16. Numbers are rounded by the decimal digits a reader would
 * see rather than by their binary value. Parsing accepts a whole text or nothing, and Format
 * throws on a bad template where FormatLeniently leaves the bad part standing.
 */
#include "engine/base/Text.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(Text, NumbersAreWrittenByDecimalDigits) {
  struct Case {
    double value;
    const char *pattern, *text;
  };
  // As a double, 1.15 lies slightly below 1.15, so binary rounding would give 1.1. The three
  // sections of a pattern are for positive, negative and zero, chosen after rounding: 0.00001 is
  // 0.001%, which rounds to nothing and so takes "+0%". In the same way -0.04 loses its minus.
  for (auto [value, pattern, text] : std::initializer_list<Case>{{1.25, "0.0", "1.3"},
                                                                 {1.15, "0.0", "1.2"},
                                                                 {0.999, "0.00", "1.00"},
                                                                 {12345.5, "0,0", "12,346"},
                                                                 {0.256, "0.##%;-0.##%;+0%", "25.6%"},
                                                                 {-0.5, "0.##%;-0.##%;+0%", "-50%"},
                                                                 {0.00001, "0.##%;-0.##%;+0%", "+0%"},
                                                                 {7, "0.##", "7"},
                                                                 {-0.04, "0.0", "0.0"},
                                                                 {0.5, "#.#", ".5"}}) {
    EXPECT_EQ(FormatNumber(value, pattern), text) << value << " by " << pattern;
  }
  // Digits are cut, not rounded: 9223372036.9B is 9223.37Q and becomes 9223.3Q. Numbers below the
  // shortening range, like 9999, stay as they are.
  EXPECT_EQ(ShortenNumbers("2147483647/2,000,000 of 9999, 9223372036.9B"), "2.1B/2M of 9999, 9223.3Q");
  // The product is 7.000000000000001 as a double, and ToText drops such noise.
  EXPECT_EQ(ToText(0.07 * 100), "7");
  EXPECT_EQ(ToText(0.1f), "0.1");
  EXPECT_EQ(ToText(1e20), "1E+20");
  EXPECT_EQ(ToText(-1234.5), "-1234.5");
  EXPECT_EQ(ToText(0.00012), "0.00012");
}

TEST(Text, ParsingTakesTheWholeTextOrNothing) {
  EXPECT_EQ(ParseInt32(" +12\n"), 12);
  EXPECT_EQ(ParseInt32("-2147483648"), INT32_MIN);
  // 2147483648 is one more than an int32_t holds, and it is refused rather than clamped.
  for (const char* wrong : {"", " ", "12a", "1.5", "2147483648", "+-1", "0x10"})
    EXPECT_FALSE(ParseInt32(wrong));
  EXPECT_EQ(ParseDouble("2.5e1"), 25);
}

TEST(Text, FormatsFillAndRefuse) {
  // Doubled braces stand for one brace. An inserted argument is not searched for placeholders
  // again, so its {0} stays.
  EXPECT_EQ(Format("{1} {{{0:0.0}}} {2}", {1.25, "a{0}", true}), "a{0} {1.3} True");
  EXPECT_EQ(Format("{0:0.0}", {1.15f}), FormatNumber(1.15f, "0.0"));
  EXPECT_THROW(Format("{1}", {0}), std::runtime_error);
  EXPECT_THROW(Format("a}", {0}), std::runtime_error);
  EXPECT_EQ(FormatLeniently("{1} {0} {x", {5}), "{1} 5 {x");
}

TEST(Text, BrokenBytesBecomeReplacementCharacters) {
  // C0 and 80 are replaced singly, the cut-off E4 B8 as one unit. ED A0 80 would be a surrogate,
  // which UTF-8 forbids, and gives three.
  EXPECT_EQ(ToValidUtf8("a\xC0\x80\xE4\xB8z\xED\xA0\x80"), "a\uFFFD\uFFFD\uFFFDz\uFFFD\uFFFD\uFFFD");
  // The emoji lies beyond the first 65536 characters and takes two UTF-16 units.
  EXPECT_EQ(Utf16Length("中a😀"), 4);
  EXPECT_EQ(FromUtf16(ToUtf16("中a😀")), "中a😀");
}
