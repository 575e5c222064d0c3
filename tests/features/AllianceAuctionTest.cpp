// What bids the client offers and lets through.
#include "config/AllianceTables.h"
#include "config/CityTables.h"
#include "features/alliance/AllianceAuction.h"
#include "features/alliance/AllianceUtils.h"
#include "schema/records.h"
#include "tests/features/Screen.h"

namespace HotFix_Project {
namespace {

using Game::Protocols::MAllianceAuctionData;

// Checks the figures of bidding and of chests by calling the static functions of AllianceAuction
// and AllianceUtils directly; no panel is opened and nothing is sent. The auctions come from At
// and differ just in their current price. The last test compares activity with a chest's share,
// ten points to the hundredth.
class Bids : public FeatureScreen {
 protected:
  static MAllianceAuctionData At(int32_t price) {
    return {.metaId = 1, .currentPrice = price};
  }  // at least 1000
};

TEST_F(Bids, RaiseThePriceByATenth) {
  // The tenth is rounded up: 15 gives 16.5, so 17. A price of 0 begins at 1000, and 2'000'000'000
  // stops at 2'100'000'000. 123'456'789 ends in 464 and not in 468, as a float of that size moves
  // in steps of 16.
  const std::pair<int32_t, int32_t> cases[] = {{0, 1000},
                                               {1, 2},
                                               {10, 11},
                                               {15, 17},
                                               {999, 1099},
                                               {123'456'789, 135'802'464},
                                               {1'909'090'909, 2'100'000'000},
                                               {2'000'000'000, 2'100'000'000}};
  for (auto [price, bid] : cases) EXPECT_EQ(AllianceAuction::NextBid(At(price)), bid) << price;
}

TEST_F(Bids, AreCheckedBeforeTheyAreSent) {
  struct Case {
    int32_t price;
    const char* typed;
    const char* mistake;  // none: it is sent
  };
  const char *number = "只能输入整数", *poor = "联盟贡献不足", *low = "竞价失败，小于当前竞价",
             *high = "超过最大上限值";
  // The limit is ten times the price, and a bid equal to the price passes. 60000 is above both the
  // limit of 1000 and the 50'000 owned: the latter is told.
  const Case cases[] = {{100, "99", low},         {100, "100", nullptr}, {100, "1000", nullptr},
                        {100, "1001", high},      {100, "60000", poor},  {100, "", number},
                        {100, "12a", number},     {100, "-5", number},   {100, "12345678901", number},
                        {100, "9999999999", low}, {0, "0", nullptr},     {0, "1000", high}};
  for (const Case& row : cases) {
    const char* mistake = nullptr;
    int32_t bid = AllianceAuction::ReadBid(row.typed, At(row.price), 50'000, mistake);
    EXPECT_STREQ(mistake, row.mistake) << row.price << " " << row.typed;
    // An accepted "0" gives zero as well, so mistake alone tells a refusal.
    EXPECT_EQ(bid, row.mistake ? 0 : atoi(row.typed));
  }
  const char* mistake = nullptr;
  // Neither ten times this price nor this contribution fits into 32 bits.
  EXPECT_EQ(AllianceAuction::ReadBid("2100000000", At(2'000'000'000), 3'000'000'000, mistake), 2'100'000'000);
}

// A chest takes whole hundredths: nobody waits for one that he has earned.
TEST_F(Bids, AndChestsOpenAtTheirShareOfActivity) {
  for (int32_t share = 1; share <= 100; share++) {
    EXPECT_TRUE(AllianceUtils::IsChestUnlocked(share * 10, share)) << share;
    EXPECT_FALSE(AllianceUtils::IsChestUnlocked(share * 10 - 1, share)) << share;
  }
}

}  // namespace
}  // namespace HotFix_Project
