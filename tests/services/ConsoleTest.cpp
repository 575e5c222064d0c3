// The developers' console, and videos for which the player is rewarded.
#include "boot/console/GMModule.h"
#include "engine/device/Device.h"
#include "model/EmptyPlayer.h"
#include "model/PlayerGameInfo.h"
#include "offline/save/SaveUtils.h"
#include "offline/save/SimulationDataCenter.h"
#include "services/ads/AppLovinAds.h"
#include "services/sdk/PhoneService.h"
#include "tests/engine/device/TemporaryFolder.h"
#include "tests/engine/scene/Timing.h"

namespace HotFix_Project {
namespace {

using enum GMCommandTypeEnum;

// Sets up a player who is served on the device itself. What goes to a server shows in the log as a
// line with "cmd", and so the tests tell the two kinds of command apart.
class Console : public Timing {
 protected:
  Console() {
    // The data folder is set first, so that what is saved lands in the temporary folder.
    Engine::TheDevice().dataFolder = folder.path;
    PlayerGameInfo::Instance().UpdatePlayerData(EmptyPlayer());
    VQD::SimulationDataCenter::Instance().SetPlayer(1, "42");
    VQD::SimulationDataCenter::Instance().LoginCallBack();
  }
  static void Give(GMCommandTypeEnum command, std::vector<std::string> inputs = {}) {
    CreateGMCommand(command, inputs);
  }
  TemporaryFolder folder;
  Engine::LogCapture log;
};

TEST_F(Console, SetsGoldOnTheDeviceAndTellsTheServerAllElse) {
  Give(GM_SET_GOLD, {"250"});
  EXPECT_EQ(VQD::SaveUtils::ShownGold(), 250);
  // Text that is no number counts as 0 and does not leave the old 250 standing.
  Give(GM_SET_GOLD, {"much"});
  EXPECT_EQ(VQD::SaveUtils::ShownGold(), 0);
  // Neither setting of gold may have gone to the server, so this has to be checked before the
  // first command that does.
  EXPECT_FALSE(log.Contains("  cmd "));
  Give(GM_ITEM, {"101", "5"});
  EXPECT_TRUE(log.Contains("  cmd #item 101 5"));
  Give(GM_OFFICEACTIVE, {"3"});
  // The two spaces belong to the expected command text.
  EXPECT_TRUE(log.Contains("  cmd #official  3"));
  Give(GM_RECHANGE);
  EXPECT_TRUE(log.Contains("  cmd ##alliance rechange"));
}

// The library of a phone. What it is told to show or load, it writes down; the test sends its events.
struct Videos : VQD::VideoPort {
  std::string done;
  bool ready = false;
  bool IsReady() override { return ready; }
  void Load() override { done += "load "; }
  void Show() override { done += "show "; }
};

// The listeners write into story, which Told() hands out, while the calls to the phone's library
// gather in Videos. The tests thus see separately what the player's side hears and what the
// library is told.
class RewardedVideo : public Timing {
 protected:
  RewardedVideo() {
    QVW::PhoneService<VQD::VideoPort>::Install(videos);
    Ads().Init();
    Ads().RegisterAdListener([this] { story += "reward "; });
  }
  static VQD::AppLovinAds& Ads() { return VQD::AppLovinAds::Instance(); }
  // Events arrive by object and method name, the way a phone's library sends them, so both names
  // have to match the receiver.
  static void Hear(const char* event) {
    Engine::TheWorld().SendMessage("AppLovinAds", "onAppLovinEventReceived", event);
  }
  void Play() {
    Ads().Play([this] { story += "failed "; });
  }
  // Reading also empties the text, so each check sees only the calls since the last one.
  std::string Done() { return std::exchange(videos->done, ""); }

  std::shared_ptr<Videos> videos = std::make_shared<Videos>();
  Engine::LogCapture log;
};

TEST_F(RewardedVideo, ShowsWhatIsReadyRewardsAndLoadsTheNext) {
  Hear("LOADED");
  EXPECT_EQ(Done(), "load ") << "nobody asked to see it";
  videos->ready = true;
  Play();
  // The second request while a video is showing must not show another.
  Play();
  EXPECT_EQ(Done(), "show ");
  Hear("REWARDAPPROVEDINFO|5");
  // The shown video is used up, so closing it has to lead to a new load.
  videos->ready = false;
  Hear("HIDDENREWARDED");
  EXPECT_EQ(Done(), "load ");
  // Approval and closing are two events for one video, and they bring one reward.
  EXPECT_EQ(Told(), "reward ");
  Hear("LOADFAILED");
  EXPECT_EQ(Told(), "") << "a video in the background is nobody's request";
}

TEST_F(RewardedVideo, TellsWhoAskedThatThereIsNone) {
  Hear("LOADFAILED");
  Done();
  Play();
  // Now somebody is waiting, so the same event that went unheard before the request has to be
  // reported.
  Hear("LOADFAILED");
  EXPECT_EQ(Told(), "failed ");
  Hear("LOADED");
  EXPECT_EQ(Done(), "load ") << "the request is over: nothing shows unasked";
  Play();
  Hear("LOADED");
  EXPECT_EQ(Done(), "load show ");
}

// No library is installed here. Init has to bear that, and Play has to report the failure before
// it returns, as no frame runs in between.
TEST(RewardedVideoService, IsMissedOnlyByWhoAsksForAVideo) {
  Engine::LogCapture log;
  VQD::AppLovinAds::Instance().Init();
  bool failed = false;
  VQD::AppLovinAds::Instance().Play([&] { failed = true; });
  EXPECT_TRUE(failed);
  Engine::ResetGlobals();
}

}  // namespace
}  // namespace HotFix_Project
