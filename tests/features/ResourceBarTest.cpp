/*
 * Drives the bar with the player's two sums from outside and reads back what its labels say. Each
 * test puts amounts into the player's state, opens the panel, and then changes the state or
 * dispatches an event while frames run. Diamonds are held under key 1 and coins under key 10. Both
 * are read together as one text, so a change of one sum also proves that the other stayed.
 */
#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/texts/Localization.h"
#include "engine/scene/Timer.h"
#include "features/rewards/RewardInfo.h"
#include "tests/features/Screen.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/effects/RewardAnimEvents.h"
#include "ui/panel/PanelID.h"

namespace HotFix_Project {
namespace {

constexpr const char *diamonds = "Widget/Diamonds/Frame/Value", *coins = "Widget/Gold/Frame/Value";

class ResourceBar : public FeatureScreen {
 protected:
  // Amounts are merged into the state: a key that is left out keeps its last sum, which the tests
  // rely on when they change one currency at a time.
  static void Hold(const std::string& amounts) {
    UpdateState(R"({"currencyModule": {"currencyMap": {"datas": {)" + amounts + "}}}}");
  }
  std::string Shown() const { return Text(diamonds) + " " + Text(coins); }
};

TEST_F(ResourceBar, FollowsThePlayersStateWhileItShows) {
  Hold(R"("1": 1280, "10": 24650)");
  Open(PanelID::ResourceBarPanel);
  EXPECT_EQ(Shown(), "1280 24.7K");
  auto gain = [this] { return Part("Widget/Gold/Gain").IsActive() ? Text("Widget/Gold/Gain") : ""; };
  // From 24650 down to 2465 is a loss, so no gain may appear. The way back up is a gain of 24650 -
  // 2465 = 22185.
  Hold(R"("10": 2465)");
  EXPECT_EQ(gain(), "") << "one sum is enough";
  Hold(R"("10": 24650)");
  EXPECT_EQ(gain(), "+22185");
  // The gain has to vanish even when every timer that was running is gone.
  Engine::CancelAllTimers();  // as a change of scenes does
  EXPECT_TRUE(Until([&] { return gain().empty(); }));
  Hold(R"("1": 1300)");
  EXPECT_EQ(Shown(), "1300 24.7K");
  Hold(R"("10": -5)");
  EXPECT_EQ(Shown(), "1300 0") << "there are no debts";

  // Changes made while the bar is closed must be there when it opens again. The coins, held at -5,
  // still read 0.
  PanelUtils::ClosePanel(PanelID::ResourceBarPanel);
  Hold(R"("1": 7)");
  Open(PanelID::ResourceBarPanel);
  EXPECT_EQ(Shown(), "7 0");
}

TEST_F(ResourceBar, ShowsTheFirstCoinsAndDiamondsOfANewPlayerAtOnce) {
  UpdateState("{}");
  Open(PanelID::ResourceBarPanel);
  Hold(R"("10": 5)");
  EXPECT_EQ(Shown(), "0 5");
  Hold(R"("1": 40)");
  EXPECT_EQ(Shown(), "40 5");
}

TEST_F(ResourceBar, CountsUpWhatIsGained) {
  Hold(R"("1": 0, "10": 1200)");
  ME_GetResourceAnimEffect gain;
  gain.rewardList = {std::make_shared<ResourceRewardInfo>(GameCurrencyEnum::CURRENCY_DOLLAR, 200)};
  gain.rewardReceived = true;
  // The same event is sent once without a bar and once with it. The first must not be added up
  // later, or the count would begin lower than 1000.
  GameFrame::DispatchEvent(gain);  // nothing shows it yet
  Open(PanelID::ResourceBarPanel);
  GameFrame::DispatchEvent(gain);
  Frame();
  // The state already holds 1200 with the 200 in it, so counting begins at 1200 - 200 = 1000,
  // written in full until it is done.
  EXPECT_EQ(Text(coins), "1000") << "each coin is counted";
  EXPECT_TRUE(Until([&] { return Text(coins) == "1200"; }));
  EXPECT_TRUE(Until([&] { return Text(coins) == "1.2K"; })) << "and then it is written as ever";
}

// What flies to the purse may have been counted before, or be counted later.
TEST_F(ResourceBar, NeverShowsMoreThanThePlayerHas) {
  Hold(R"("1": 0, "10": 1200)");
  Open(PanelID::ResourceBarPanel);
  ME_GetResourceAnimEffect gain;
  gain.rewardList = {std::make_shared<ResourceRewardInfo>(GameCurrencyEnum::CURRENCY_DOLLAR, 200)};
  GameFrame::DispatchEvent(gain);
  // 200 frames are 4 seconds. Without rewardReceived the sum must stand still, neither falling to
  // 1000 nor rising to 1400, until the state itself changes.
  for (int32_t frame = 0; frame < 200; frame++) {
    Frame();
    ASSERT_EQ(Text(coins), "1.2K") << "frame " << frame;
  }
  Hold(R"("10": 1400)");
  EXPECT_EQ(Text(coins), "1.4K");
}

TEST_F(ResourceBar, OffersNothingWhereThereIsNoShopAndSaysWhy) {
  std::string told;
  Listen<ME_ShowNotice>([&](const ME_ShowNotice& news) { told = news.content; });
  Open(PanelID::ResourceBarPanel);
  EXPECT_FALSE(Part("Widget/Diamonds/Frame/Add").IsActive());
  Tap("Widget/Diamonds");
  EXPECT_EQ(told, LocalizationManager::GetContent("diamondsWithoutShopInWorld"));
}

}  // namespace
}  // namespace HotFix_Project
