#include <gtest/gtest.h>

#include "engine/base/OrderedMap.h"
#include "schema/IMessage.h"

TEST(OrderedMap, KeepsItsOrderThroughRemovals) {
  Engine::OrderedMap<std::string, int> map;
  for (int i = 0; i < 1000; ++i) map.Add(std::to_string(i), i);
  for (auto& [key, value] : map) {
    if (value % 3) map.Remove(key);
  }
  EXPECT_EQ(map.Count(), 334);
  for (int i = 1000; i < 3000; ++i) map[std::to_string(i)] = i;
  int last = -1;
  for (auto& [key, value] : map) {
    EXPECT_GT(value, last);
    EXPECT_EQ(map.Get(key), value);
    last = value;
  }
  EXPECT_EQ(map.Find("1"), nullptr);
  EXPECT_EQ(map.Count(), 2334);
  EXPECT_THROW(map.Add("3", 0), std::logic_error);
}
