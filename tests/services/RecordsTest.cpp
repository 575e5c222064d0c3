// What services that count get to hear, byte for byte.
#include <thread>

#include "engine/base/Files.h"
#include "gateway/login/LoginMgr.h"
#include "services/sdk/SDK.h"
#include "tests/services/PlatformWorld.h"

using QVW::AdjustAttributionInfo, QVW::AttributionPort, QVW::SDKAnalytics;

namespace {

// The attribution service's library, as far as it is known here: it writes down what it hears.
struct Attribution : AttributionPort {
  // One line for a call, in the order of the calls, so a test can compare a whole sequence at
  // once.
  std::string heard;
  // Kept so that a test can call attributionChanged itself, later and from a thread of its choice.
  Configuration configuration;

  void Start(const Configuration& with) override {
    configuration = with;
    heard += "start " + with.appToken + (with.sandbox ? " sandbox" : " production");
    for (int64_t part : with.appSecret) heard += " " + Engine::ToText(part);
    heard += "\n";
  }
  void TrackEvent(const std::string& token, const Parameters& parameters) override {
    heard += "event " + token;
    for (const auto& [name, value] : parameters) heard += " " + name + "=" + value;
    heard += "\n";
  }
  void AddSessionCallbackParameter(const std::string& key, const std::string& value) override {
    heard += "session " + key + "=" + value + "\n";
  }
};

class Records : public PlatformWorld {
 protected:
  // Unlike the push tests this doesn't boot; the tests do so themselves, after the port and both
  // stored values are in place. The values come back in the records as a1$b2@0077.
  Records() {
    QVW::PhoneService<AttributionPort>::Install(attribution);
    Engine::ThePreferences().SetText("player_android_id", "a1");
    Engine::ThePreferences().SetText("player_guid", "b2");
  }
  std::shared_ptr<Attribution> attribution = std::make_shared<Attribution>();
};

TEST_F(Records, AClickReachesTheStreamSigned) {
  Boot();
  ASSERT_TRUE(AwaitGateway());
  HotFix_Project::BILog::UserClick("MapMainBuilding.Click", "MapMainBuilding", "", {"Level=3"});
  // The click is sent while frames run, so the record has to be waited for.
  ASSERT_TRUE(Await([&] { return platform.Records().size() == 1; }));
  StandIns::Platform::Record record = platform.Records()[0];
  EXPECT_EQ(record.stream, "bi_client_test_user_click");
  EXPECT_EQ(record.key, "Kinesis_user_click");

  std::vector<std::string> fields = Engine::Split(record.data, "|");
  ASSERT_EQ(fields.size(), 24u);
  // The time and the number differ between runs. They are taken out and checked on their own, and
  // the empty places they leave let the other 22 fields be compared as one text.
  std::string time = std::exchange(fields[1], ""), number = std::exchange(fields[8], "");
  EXPECT_EQ(
      Engine::Join(fields, "|"),
      "4172||0|-1|666|a1$b2@0077|ANDROID|game.beacon.isles||MapMainBuilding.Click|MapMainBuilding|||200|"
      "Level=3|||||||||");
  // The manual clock starts at 22:13:20.123 UTC and moves on while the gateway is awaited, so the
  // seconds stay open. The fraction has six digits, but the clock counts milliseconds, hence the
  // three zeros at the end and 26 characters in all.
  EXPECT_TRUE(time.starts_with("2023-11-14 22:13:") && time.ends_with("000") && time.size() == 26) << time;
  EXPECT_EQ(number.size(), 32u);
  EXPECT_EQ(number.find_first_not_of("0123456789ABCDEF"), number.npos);
}

TEST_F(Records, MoreThanFiveExtraTextsAreCut) {
  Boot();
  ASSERT_TRUE(AwaitGateway());
  Engine::LogCapture log;
  HotFix_Project::BILog::UserClick("c", "f", "t", {"1", "2", "3", "4", "5", "6", "7"});
  EXPECT_TRUE(log.Contains("打点事件参数过多...."));
  ASSERT_TRUE(Await([&] { return platform.Records().size() == 1; }));
  // "6" and "7" are dropped, and five empty fields follow the five texts, so the record keeps its
  // 24 fields.
  EXPECT_TRUE(platform.Records()[0].data.ends_with("|c|f|t||200|1|2|3|4|5|||||"))
      << platform.Records()[0].data;
}

TEST_F(Records, TheAttributionServiceHearsOfLoginsAndItsNewsAreKept) {
  Boot();
  ASSERT_TRUE(AwaitGateway());
  Logic::SDK::TraceDNU();
  Logic::SDK::TraceLogin();
  // 2 to the power of 40 doesn't fit in 32 bits; cut to an int on its way it would arrive as 0.
  SDKAnalytics::TraceEventL(SDKAnalytics::Mode::Adjust, "token", "gold", 1LL << 40);
  std::string secret = "1 482915736 1593748260 739120584 60428137";
  // Other lines may stand before and after the start, so it is looked for anywhere, while the
  // session and event lines have to close the text in exactly this order.
  EXPECT_TRUE(attribution->heard.find("start 7kfz3wq1umv5 production " + secret + "\n") != std::string::npos);
  EXPECT_TRUE(
      attribution->heard.ends_with("session open_udid=a1$b2@0077\nevent k3v9qa\nevent m7x2pd\n"
                                   "event token gold=1099511627776\n"))
      << attribution->heard;

  AdjustAttributionInfo told{.adid = "adid-1",
                             .network = "Organic",
                             .adgroup = "",
                             .campaign = "spring",
                             .creative = "",
                             .clickLabel = "",
                             .trackerName = "",
                             .trackerToken = "t-9"};
  // The library reports on a thread of its own. After the join, a file written on that thread
  // would already be there, so the empty file below proves that the writing waits for a frame.
  std::thread([&] { attribution->configuration.attributionChanged(told); }).join();
  // A missing file and an empty one both read as "", which lets the wait below begin before the
  // file exists.
  auto file = [&] {
    auto bytes = Engine::ReadFile(folder / "adjustattributioninfo.info");
    return bytes ? std::string(Engine::AsText(*bytes)) : "";
  };
  EXPECT_EQ(file(), "") << "not on the service's thread";
  ASSERT_TRUE(Await([&] { return !file().empty(); }));
  // One line for a field, in the order of the struct. The four blank ones are written as "empty",
  // so the lines after them keep their places.
  EXPECT_EQ(file(), "adid-1\nOrganic\nempty\nspring\nempty\nempty\nempty\nt-9\n");
}

}  // namespace
