/*
 * Checks how numbers, times and versions become text and how text is read back, mostly with tables
 * of inputs and expected results. The cases stress the limits, because the helpers treat bad input
 * differently: some return a default, some throw and some write to the log, so one cannot be
 * swapped for another unseen. The fixture resets the engine's globals after each test, which
 * matters for the one that sets the clock and its zone.
 */
#include <gtest/gtest.h>

#include "Code/Framework/texts/Localization.h"
#include "Code/Framework/texts/StringUtils.h"
#include "Code/Framework/texts/TimeUtils.h"
#include "Code/Framework/utilities/CommonUtil.h"
#include "Code/Framework/utilities/GameExtensions.h"
#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"

namespace HotFix_Project {
namespace {

struct Texts : testing::Test {
  ~Texts() override { Engine::ResetGlobals(); }
};

TEST_F(Texts, AmountsAreShort) {
  struct Case {
    int64_t amount;
    const char *resource, *diamonds, *power;
  };
  // Resources get one decimal unless the division is exact: 1000 is "1K", but 1999 rounds to
  // "2.0K". The unit is chosen before rounding, so 999,999 becomes "1000.0K" and not "1M". Power
  // has two decimals, knows no unit above millions and leaves negative amounts unshortened,
  // whereas resources shorten them.
  for (auto [amount, resource, diamonds, power] :
       std::initializer_list<Case>{{5, "5", "5", "5"},
                                   {-5, "-5", "-5", "-5"},
                                   {999, "999", "999", "999"},
                                   {1000, "1K", "1,000", "1.00k"},
                                   {-1500, "-1.5K", "-1,500", "-1500"},
                                   {1999, "2.0K", "1,999", "2.00k"},
                                   {999'999, "1000.0K", "999,999", "1000.00k"},
                                   {2'500'000, "2.5M", "2,500,000", "2.50m"},
                                   {3'000'000'000, "3B", "3,000,000,000", "3000.00m"}}) {
    EXPECT_EQ(CommonUtil::GetResourceString(amount), resource);
    EXPECT_EQ(CommonUtil::GetDiamondString(amount), diamonds);
    EXPECT_EQ(CommonUtil::FormatFightCapacity(amount), power);
  }
  // A floating-point amount keeps the decimal that a whole 5 goes without.
  EXPECT_EQ(CommonUtil::GetResourceString(5.0), "5.0");
  EXPECT_EQ(StringUtils::GetRomanNumber(1994), "MCMXCIV");
  // There is no sign above M, so it is repeated; numbers below zero give an empty text.
  EXPECT_EQ(StringUtils::GetRomanNumber(4000), "MMMM");
  EXPECT_EQ(StringUtils::GetRomanNumber(-3), "");
}

TEST_F(Texts, NamesAreJudged) {
  // The Chinese character counts as two, so the result is neither the three characters nor the
  // five bytes.
  EXPECT_EQ(StringUtils::GetStrLength("ab中"), 4);
  struct Case {
    const char* name;
    bool isDefault, isInvalid, isEnglish, isUnicode;
  };
  // A default name is "Lord" with its capital and digits after it. The columns are no opposites:
  // "a b" has an invalid character and yet passes both tests that allow spaces, while "(a)" has
  // none and fails them. An empty name is invalid and passes none.
  for (auto [name, isDefault, isInvalid, isEnglish, isUnicode] :
       std::initializer_list<Case>{{"Lord123", true, false, true, true},
                                   {"Lord", false, false, true, true},
                                   {"lord123", false, false, true, true},
                                   {"", false, true, false, false},
                                   {"a b", false, true, true, true},
                                   {"(a)", false, false, false, false},
                                   {"中a1", false, false, false, true},
                                   {"中a1!", false, true, false, false}}) {
    EXPECT_EQ(StringUtils::IsDefaultName(name), isDefault) << name;
    EXPECT_EQ(StringUtils::HaveInvalidChar(name), isInvalid) << name;
    EXPECT_EQ(StringUtils::OnlyHaveEnglishNumSpace(name), isEnglish) << name;
    EXPECT_EQ(StringUtils::OnlyHaveUnicodeNumSpace(name), isUnicode) << name;
    // This variant differs from the one above only by refusing spaces, so its result is derived
    // and needs no column.
    const bool hasSpace = std::string_view(name).find(' ') != std::string_view::npos;
    EXPECT_EQ(StringUtils::OnlyHaveUnicodeNum(name), isUnicode && !hasSpace) << name;
  }
}

TEST_F(Texts, ListsAreReadStrictlyOrLeniently) {
  using Frame::Utils::GameExtensions;
  // The lenient readers differ in what they do with an empty part: ToIntArr turns it into 0, as it
  // does with "x", ToStrList drops it and ToStrArr keeps it. SplitStringToIntArray is the strict
  // one and throws.
  EXPECT_EQ(GameExtensions::ToIntArr("1,,x", ','), (std::vector<int32_t>{1, 0, 0}));
  EXPECT_EQ(GameExtensions::ToStrList("a,,b", ','), (std::vector<std::string>{"a", "b"}));
  EXPECT_EQ(GameExtensions::ToStrArr("a,,b", ',').size(), 3u);
  EXPECT_TRUE(GameExtensions::ToStrArr("", ',').empty());
  EXPECT_THROW(CommonUtil::SplitStringToIntArray("1,,2", ','), std::runtime_error);
  // Four parts are no vector, and the result is zero instead of the first three.
  EXPECT_EQ(GameExtensions::ToVector3("1,2,3,4", ','), Engine::Vector3(0));
  EXPECT_EQ(CommonUtil::SplitStringToVector3("1,2,3", ','), Engine::Vector3(1, 2, 3));

  // Digits are found in the midst of other text, but "1.5" gives 0 and neither 1 nor 15.
  EXPECT_EQ(StringUtils::StringToInt("CgLoginMsg42_x"), 42u);
  EXPECT_EQ(StringUtils::StringToInt("abc"), 0u);
  EXPECT_EQ(StringUtils::StringToInt("1.5"), 0u);
  EXPECT_EQ(StringUtils::StringToColor("255,0,0,255"), (Engine::Color{1, 0, 0, 1}));
  EXPECT_EQ(StringUtils::StringToColor("1,2,3"), Engine::Color());
  EXPECT_EQ(ConvertUtils::GetIntFromString(" 12 "), 12);
  // A number too large for a byte becomes 0 and is not wrapped around to 44.
  EXPECT_EQ(ConvertUtils::GetByteFromString("300"), 0);
  EXPECT_EQ(ConvertUtils::GetFloatFromString("1,234.5"), 1234.5f);
  EXPECT_EQ(ConvertUtils::GetFloatFromString("nan"), 0);

  // The bar separates entries and the comma a key from its value. Spaces before a key do not
  // matter, and an entry without a value is left out. A key that comes twice makes the other
  // parser throw.
  auto pairs = CommonUtil::ParseToDictionary<int32_t, float>(" 1,10|2,20.5|3", '|', ',');
  EXPECT_EQ(pairs.Get(1), 10);
  EXPECT_EQ(pairs.Get(2), 20.5f);
  EXPECT_FALSE(pairs.Contains(3));
  EXPECT_THROW(StringUtils::ParseToDictionary("1:1,1:2", ',', ':'), std::logic_error);
  // The empty group between the two bars is not counted.
  EXPECT_EQ(CommonUtil::ParseAttributeToList("a,b||c", '|', ',').size(), 2u);
}

TEST_F(Texts, TablesHoldValuesOfAnyKind) {
  AnyMap table{
      {"percent", std::string(" 25 % ")}, {"number", 7}, {"text", std::string("abc")}, {"half", 2.5}};
  EXPECT_EQ(CommonUtil::GetPercentToFloatValue(table, "percent", 1), 0.25f);
  EXPECT_EQ(CommonUtil::GetPercentToFloatValue(table, "none", 1), 1);
  // CommonUtil reads only entries that hold text, so the number 7 gives way to the default 3.
  // CollectionExtensions converts the same entry and returns 7.
  EXPECT_EQ(CommonUtil::GetIntValue(table, "number", 3), 3);  // no text
  EXPECT_EQ(CommonUtil::GetShortValue(table, "text"), -1);
  // The text is no number, and the default 1 is itself lifted into the range from 5 to 9.
  EXPECT_EQ(CommonUtil::GetIntValue(table, "text", 1, 5, 9), 5);
  EXPECT_EQ(CollectionExtensions::GetIntValue(table, "number", 0), 7);
  EXPECT_EQ(CollectionExtensions::GetIntValue(table, "half", 0), 2);
  EXPECT_EQ(CollectionExtensions::GetStringValue(table, "half", ""), "2.5");
  EXPECT_TRUE(CollectionExtensions::GetBoolValue(table, "number", false));
  EXPECT_THROW(CollectionExtensions::GetIntValue(table, "text", 0), std::runtime_error);
  Engine::LogCapture log;
  EXPECT_EQ(CollectionExtensions::TryGetValueWithLog(table, std::string("none"), "Table"), nullptr);
  EXPECT_TRUE(log.Contains("Dictionary Table don't have key: none"));
}

TEST_F(Texts, TimesFollowTheirStyle) {
  using Style = TimeUtils::TimeStyle;
  struct Case {
    int64_t duration;
    Style style;
    const char* text;
  };
  constexpr int64_t second = 1000, hour = 3600 * second;
  // Hours run on past a day, so 49 hours and 309 seconds give "49:05:09", and 3723 seconds are 62
  // minutes and 3 seconds in MMSS. Negative durations count as zero. Milliseconds are padded to
  // four digits, hence "05.0012" for 5012.
  for (auto [duration, style, text] :
       std::initializer_list<Case>{{-5, Style::HHMMSS, "00:00:00"},
                                   {49 * hour + 309 * second, Style::HHMMSS, "49:05:09"},
                                   {3723 * second, Style::DDHHMM, "01:02"},
                                   {25 * hour, Style::DDHHMMSS, "keyItemcontent089"},
                                   {3723 * second, Style::MMSS, "62:03"},
                                   {5012, Style::SSmmmm, "05.0012"},
                                   {INT64_MAX, Style::SS, "public107"}})
    EXPECT_EQ(TimeUtils::GetMillisecondToStr(duration, style), text);
  EXPECT_EQ(TimeUtils::GetMillisecondToMinStr(hour, Style::MMSS), "0");
  EXPECT_EQ(TimeUtils::GetTimeFormatString(3725, "{0}:{1}:{2}", 3), "01:02:05");
  // A full day stays 24 hours, while ParseTimeToString returns an empty text from that value on.
  EXPECT_EQ(TimeUtils::GetTimeFormatString(86400, "{0}", 1), "24");
  EXPECT_EQ(CommonUtil::ParseTimeToString(86399), "23:59:59");
  EXPECT_EQ(CommonUtil::ParseTimeToString(86400), "");

  // The zone is 120 minutes ahead of UTC, so 7:05 has to be shown as 09:05 whatever the zone of
  // the machine.
  Engine::Time().UseManual(0, 120);
  constexpr int64_t march = 1'551'942'300'000;  // 7 March 2019, 7:05 in UTC
  EXPECT_EQ(TimeUtils::GetTimeStrByJavaTime(march, true), "2019-03-07 09:05");
  EXPECT_EQ(TimeUtils::GetTimeStrByJavaTime(march, false), "03-07-2019");
  EXPECT_EQ(TimeUtils::GetMillisecondToStr(march, Style::YYYYMDDHHMMSS), "2019-3-7    09:05:00");
  EXPECT_EQ(TimeUtils::GetTimeStamp(TimeUtils::GetDateTime(march)), march);
}

TEST_F(Texts, VersionsAreNumbers) {
  // Each part gets two decimal digits: 1 * 10000 + 2 * 100 + 3. With a part missing the result is
  // the largest number, so such a version compares as newer than the others.
  EXPECT_EQ(CommonUtil::ParseApkVersionToNumber("1.2.3"), 10203);
  EXPECT_EQ(CommonUtil::ParseApkVersionToNumber("1.2"), INT32_MAX);
  Engine::LogCapture log;
  EXPECT_EQ(CommonUtil::GetAppVersionNumber("1.x.3"), 0);
  EXPECT_EQ(log.lines.size(), 1u);
}

}  // namespace
}  // namespace HotFix_Project
