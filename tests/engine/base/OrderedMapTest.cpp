/*
 * Checks a map that is walked in the order of adding. The first test removes entries during a walk
 * and adds more afterwards; the second one watches that the places of removed entries are given up
 * in time.
 */
#include <gtest/gtest.h>

#include <array>

#include "engine/base/OrderedMap.h"
#include "schema/IMessage.h"

TEST(OrderedMap, KeepsItsOrderThroughRemovals) {
  Engine::OrderedMap<std::string, int> map;
  for (int i = 0; i < 1000; ++i) map.Add(std::to_string(i), i);
  for (auto& [key, value] : map) {
    // Removing the current entry must not disturb the walk. The multiples of 3 from 0 to 999 stay,
    // which are 334.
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
  // "3" survived the removals, and Add refuses a key that is there, unlike the [] operator.
  EXPECT_THROW(map.Add("3", 0), std::logic_error);
}

TEST(OrderedMap, StaysSmallWhileEntriesComeAndGo) {
  // Whoever holds a key holds all of them: so they tell how many entries the map keeps, removed ones as well.
  const auto keys = std::make_shared<std::array<char, 10000>>();
  Engine::OrderedMap<std::shared_ptr<char>, int> map;
  constexpr size_t together = 40;
  long most = 0;
  for (size_t i = 0; i < keys->size(); i++) {
    // Each key points to its own character but shares the owner of the whole array, so it is a
    // distinct key that raises the one use count.
    map.Add({keys, &(*keys)[i]}, 0);
    most = std::max(most, keys.use_count());
    if (map.Count() < together) continue;
    // At 40 entries all of them go, from i - 39 to i. 10000 is a multiple of 40, so the map ends
    // empty.
    for (size_t gone = i + 1 - together; gone <= i; gone++) map.Remove({keys, &(*keys)[gone]});
  }
  EXPECT_TRUE(map.Empty());
  EXPECT_LT(most, 200);
}
