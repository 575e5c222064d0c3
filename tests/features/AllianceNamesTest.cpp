// Which names the alliance's forms let through, as the game server would.
#include <gtest/gtest.h>

#include "features/alliance/AllianceUtils.h"

namespace HotFix_Project {
namespace {

// Holds one text with the verdicts expected of three checks in AllianceUtils; the test runs every
// row through all three.
struct Case {
  const char* text;
  bool isName, isAlias, isTitle;
};
// Lengths are counted in bytes of UTF-8, three for each of these Chinese characters, so five of
// them and an "a" make 16, the longest name. Titles end at 10 bytes and aliases at 3. Chinese
// characters alone are refused, but one letter, digit or space beside them is enough.
constexpr Case cases[] = {
    {"", false, false, false},
    {"Ab", false, true, false},
    {"Abc", true, true, true},
    {"AB1", true, true, true},
    {"1ab", true, true, true},
    {"a!", false, false, false},
    {"abcd", true, false, true},
    {"High Lords", true, false, true},
    {"High Lords!", true, false, false},
    {"Eleven long", true, false, false},
    {"Sixteen letters.", true, false, false},
    {"Seventeen letters", false, false, false},
    {"雄狮盟", false, false, false},
    {"雄狮a", true, false, false},
    {"雄狮 ", true, false, false},
    {"1雄狮", true, false, false},
    {"雄狮一二三a", true, false, false},    // 16 bytes
    {"雄狮一二三ab", false, false, false},  // 17
    {"!?.", false, false, false},
};

TEST(AllianceNames, AreMeasuredAsTheServerDoes) {
  for (const Case& row : cases) {
    SCOPED_TRACE(row.text);
    EXPECT_EQ(AllianceUtils::IsName(row.text), row.isName);
    EXPECT_EQ(AllianceUtils::IsAliasName(row.text), row.isAlias);
    EXPECT_EQ(AllianceUtils::IsRankTitle(row.text), row.isTitle);
  }
}

}  // namespace
}  // namespace HotFix_Project
