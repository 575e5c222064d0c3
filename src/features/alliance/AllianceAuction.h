// Auctions of cities: when one may bid, and how much.
#pragma once

#include <cstdint>
#include <string>

namespace Game::Protocols {
struct MAllianceAuctionData;
}

namespace HotFix_Project {

struct AllianceAuction {
  using Auction = Game::Protocols::MAllianceAuctionData;
  static constexpr int32_t highestPrice = 2'100'000'000;

  enum class Phase : int32_t { Publicity, Bidding, Over };
  static Phase PhaseOf(const Auction& auction);  // by the server's time
  static int64_t PhaseEnd(const Auction& auction);

  static int32_t Level(const Auction& auction);    // of the city
  static int32_t Price(const Auction& auction);    // the highest bid, or what the first one has to reach
  static int32_t NextBid(const Auction& auction);  // a tenth more than the highest
  // What the player has typed, as a price. 0, and the key of what is wrong, when he can't bid that.
  static int32_t ReadBid(const std::string& typed, const Auction& auction, int64_t contribution,
                         const char*& mistake);
};

}  // namespace HotFix_Project
