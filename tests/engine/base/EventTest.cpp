/*
 * Calls an event whose handlers throw, one of them after removing itself, and checks that the
 * others still run.
 */
#include "engine/base/Event.h"

#include <gtest/gtest.h>

#include "engine/base/Log.h"

namespace Engine {

TEST(Events, CallEveryHandlerWhicheverFail) {
  LogCapture log;
  Event<int> levelChanged;
  std::string heard;
  levelChanged.Add([&](int level) { heard += "first" + std::to_string(level) + " "; });
  // Declared beforehand so that the handler can capture it and remove itself while the event is
  // being called.
  Token failing = 0;
  failing = levelChanged.Add([&](int) {
    levelChanged.Remove(failing);
    throw std::runtime_error("no screen");
  });
  levelChanged.Add([&](int) {
    heard += "third ";
    throw std::runtime_error("no sound");
  });
  levelChanged.Add([&](int) { heard += "last "; });
  try {
    levelChanged(2);
    ADD_FAILURE() << "nobody has heard of the failure";
  } catch (const std::runtime_error& error) {
    // The first failure reaches the caller after all handlers have run; the later one goes to the
    // log.
    EXPECT_STREQ(error.what(), "no screen");
  }
  EXPECT_EQ(heard, "first2 third last ");
  EXPECT_TRUE(log.Contains("no sound"));
}

}  // namespace Engine
