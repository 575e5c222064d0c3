/*
 * Checks searching with regular expressions in UTF-8 text: positions count bytes, while classes
 * and repetitions count characters. A malformed pattern throws, but a malformed text is searched
 * as far as possible.
 */
#include "engine/base/Pattern.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(Pattern, FindsWhatItDescribes) {
  const std::string text = "城堡 12,7 und 3,40";
  const Pattern pair("([0-9]+),([0-9]+)(x)?");
  std::vector<Pattern::Match> all = pair.FindAll(text);
  ASSERT_EQ(all.size(), 2u);
  // Two characters of three bytes each and a space come before the match.
  EXPECT_EQ(all[0].start, 7u);
  EXPECT_EQ(all[0][2], "7");
  EXPECT_EQ(all[1][0], "3,40");
  EXPECT_EQ(all[1][3], "") << "a group that took no part";
  EXPECT_EQ(all[1].End(), text.size());
  EXPECT_FALSE(pair.Find(""));
  // The matches are empty before the first a, then x, then empty before the second a and at the
  // end.
  EXPECT_EQ(Pattern("x*").FindAll("axa").size(), 4u) << "empty matches are found once each";
  EXPECT_TRUE(Pattern("^[\\x{4E00}-\\x{9FA5}]{2}$").Find("城堡"));
  EXPECT_THROW(Pattern("(a"), std::runtime_error);
}

TEST(Pattern, LivesWithTextsFromOutside) {
  // The literal is split because a hex escape would swallow the letters a and b as further digits.
  EXPECT_EQ(Pattern("a.")
                .FindAll("\xFF"
                         "ab\xE4\xB8"
                         "ac")
                .size(),
            2u);
  // The nested repetition allows exponentially many ways to divide 40 letters, so trying them all
  // is no option.
  EXPECT_FALSE(Pattern("^(a+)+$").Find(std::string(40, 'a') + "b")) << "it would take forever";
}
