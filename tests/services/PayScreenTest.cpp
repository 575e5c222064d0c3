// The figures of the top-up screen.
#include <gtest/gtest.h>

#include "services/pay/PayGameData.h"

using HotFix_Project::PayGameData;

TEST(PayFigures, AreGroupedAndShortened) {
  const std::pair<int64_t, const char*> grouped[] = {
      {7, "7"}, {999, "999"}, {1000, "1,000"}, {100000, "100,000"}, {9876543, "9,876,543"}};
  for (const auto& [money, text] : grouped) EXPECT_EQ(PayGameData::ToChangeMoneyShow(money), text);
  // Up to 1000 the number stays whole. Above that, thousands get one decimal, and halves go to the
  // even digit: 1250 gives 1.2K, 1350 gives 1.4K. Exact thousands drop the decimal, but 1001 keeps
  // it as 1.0K.
  const std::pair<int64_t, const char*> shortened[] = {{1000, "1000"}, {1001, "1.0K"}, {1250, "1.2K"},
                                                       {1350, "1.4K"}, {1500, "1.5K"}, {2000, "2K"}};
  for (const auto& [number, text] : shortened) EXPECT_EQ(PayGameData::GetShowNum(number), text);
}
