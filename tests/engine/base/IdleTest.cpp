/*
 * Checks a queue that gives its entries in the order they came, passes over one destroyed while
 * waiting, and gives null once it is empty.
 */
#include "engine/base/Idle.h"

#include <gtest/gtest.h>

#include "engine/base/Ref.h"

namespace Engine {

TEST(Idle, GivesWhoWaitsLongestAndForgetsWhoIsGone) {
  Referable first, last;
  Idle<Ref<Referable>> waiting;
  waiting.Put(&first);
  {
    Referable gone;
    waiting.Put(&gone);
  }
  waiting.Put(&last);
  EXPECT_EQ(waiting.Take(), &first);
  EXPECT_EQ(waiting.Take(), &last);
  EXPECT_EQ(waiting.Take(), nullptr);
}

}  // namespace Engine
