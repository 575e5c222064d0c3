/*
 * Changes globals in two rounds with ResetGlobals between them, so the second round proves that
 * numbers and text have their first values again.
 */
#include <gtest/gtest.h>

#include <string>

#include "engine/base/GlobalValue.h"

namespace Engine {

TEST(Globals, AreNewAfterEachReset) {
  static constinit GlobalValue<int32_t> level{3}, sum{0};
  static constinit Global<std::string> name;
  for (int32_t round = 0; round < 2; round++) {
    EXPECT_EQ(level, 3);
    EXPECT_EQ(sum, 0);
    EXPECT_EQ(*name, "");
    level = 5;
    sum = level;
    // sum took the number 5, not a link to level, hence 7 + 5 = 12 below.
    level = 7;
    *name = "somebody";
    EXPECT_EQ(level + sum, 12);
    ResetGlobals();
  }
}

}  // namespace Engine
