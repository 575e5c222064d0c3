/*
 * Works out the state of a city's auction and the bids it takes. It keeps nothing itself: each
 * answer comes from the auction's record, the server's clock and the config tables. The least
 * price hangs on the city's level, and the next bid on the price. ReadBid checks typed text
 * against the highest bid and the player's contribution.
 */
#include "features/alliance/AllianceAuction.h"

#include <algorithm>
#include <cmath>

#include "Code/Framework/core/GameConfig.h"
#include "config/AllianceTables.h"
#include "config/CityTables.h"
#include "engine/base/Text.h"
#include "schema/records.h"

namespace HotFix_Project {

// The end of a phase belongs to the next one: at showTime itself bidding is open, at endTime it is
// over.
AllianceAuction::Phase AllianceAuction::PhaseOf(const Auction& auction) {
  int64_t now = TheGameConfig().ServerTime();
  if (now < auction.showTime.value_or(0)) return Phase::Publicity;
  return now < auction.endTime.value_or(0) ? Phase::Bidding : Phase::Over;
}
int64_t AllianceAuction::PhaseEnd(const Auction& auction) {
  return (PhaseOf(auction) == Phase::Publicity ? auction.showTime : auction.endTime).value_or(0);
}

int32_t AllianceAuction::Level(const Auction& auction) {
  const auto* city = Game::Meta::MetaInitialCity::Get(auction.metaId.value_or(0));
  return city ? city->baseLvel : 0;
}
int32_t AllianceAuction::Price(const Auction& auction) {
  // A highest bid of 0 counts as none, and the table's least price for the city's level applies.
  if (int32_t highest = auction.currentPrice.value_or(0)) return highest;
  const auto* terms = Game::Meta::MetaAllianceAuction::Get(Level(auction));
  return terms ? terms->mapminmoney : 0;
}

// Rounded as the game server does it, which counts in single precision.
int32_t AllianceAuction::NextBid(const Auction& auction) {
  constexpr double raise = 0.1;
  // After a bid of 1001 this is 1001 + 100.1, rounded up to 1102. Without a bid nothing is added,
  // so the least price itself comes out. The cap comes before the casts, so the result fits 32
  // bits.
  double bid = Price(auction) + raise * auction.currentPrice.value_or(0);
  return static_cast<int32_t>(std::ceil(static_cast<float>(std::min<double>(bid, highestPrice))));
}

int32_t AllianceAuction::ReadBid(const std::string& typed, const Auction& auction, int64_t contribution,
                                 const char*& mistake) {
  constexpr size_t mostDigits = 10;
  constexpr int64_t highestRaise = 10;
  const int64_t price = Engine::ParseInt32(typed).value_or(0), present = auction.currentPrice.value_or(0);
  bool isNumber = !typed.empty() && typed.size() <= mostDigits &&
                  std::ranges::all_of(typed, [](char letter) { return letter >= '0' && letter <= '9'; });
  // With a highest bid of 500 up to 5000 is taken. The product needs 64 bits, as ten times a high
  // bid is too much for 32.
  const int64_t most = std::min<int64_t>(present * highestRaise, highestPrice);
  // The first mistake that applies is told, so text that is no number is reported before its value
  // is judged.
  mistake = !isNumber              ? "只能输入整数"
            : contribution < price ? "联盟贡献不足"
            : price < present      ? "竞价失败，小于当前竞价"
            : price > most         ? "超过最大上限值"
                                   : nullptr;
  return mistake ? 0 : static_cast<int32_t>(price);
}

}  // namespace HotFix_Project
