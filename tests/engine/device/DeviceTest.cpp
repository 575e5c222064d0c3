/*
 * Checks what Device reads from the machine and which addresses reach the browser. The locale
 * comes from the environment, so the first test sets LC_ALL anew for each case. The second puts a
 * recorder in the browser's place and compares everything that arrived there.
 */
#include "engine/device/Device.h"

#include <gtest/gtest.h>

#include <cstdlib>

#include "engine/base/Global.h"
#include "engine/base/Log.h"

using namespace Engine;

TEST(Device, KnowsTheMachine) {
  struct Case {
    const char *locale, *language, *country;
  };
  // Region tells simplified from traditional Chinese; a bare "zh" leaves that open and falls back
  // to the country US. An unknown language still keeps its country.
  for (auto [locale, language, country] :
       std::initializer_list<Case>{{"de_AT.UTF-8", "German", "AT"},
                                   {"zh_CN.UTF-8", "ChineseSimplified", "CN"},
                                   {"zh_HK", "ChineseTraditional", "HK"},
                                   {"zh", "Chinese", "US"},
                                   {"C.UTF-8", "English", "US"},
                                   {"xx_YY", "Unknown", "YY"}}) {
    setenv("LC_ALL", locale, 1);
    // A new Device each time, so that no fact from the previous locale remains.
    Device device;
    device.ReadFacts();
    EXPECT_EQ(device.language, language);
    EXPECT_EQ(device.country, country);
    EXPECT_EQ(device.uniqueId.size(), 32u);
    EXPECT_GT(device.memoryMegabytes, 100);
    EXPECT_GT(device.processorMegahertz, 100);
  }
  unsetenv("LC_ALL");
}

TEST(Device, OpensWebAddressesOnly) {
  std::string opened;
  TheDevice().browser = [&](const std::string& address) { opened += address + " "; };
  LogCapture log;
  EXPECT_TRUE(OpenAddress("https://example.com/a?b=c"));
  for (const char* wrong : {"file:///etc/passwd", "javascript:alert(1)", "", "http", "https://a b", "--help"})
    EXPECT_FALSE(OpenAddress(wrong)) << wrong;
  // Just one address arrived, so the refused ones never got as far as the browser.
  EXPECT_EQ(opened, "https://example.com/a?b=c ");
  // The recorder refers to the local string, so the globals are reset while that string still
  // exists.
  ResetGlobals();
}
