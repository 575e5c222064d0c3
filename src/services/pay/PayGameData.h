// What the top-up screen shows: offers of diamonds, and packs of things. Nothing fills it yet but its page.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace Game::Meta {
struct MetaGift;
}

namespace HotFix_Project {

class PayGameData {
 public:
  // Diamonds, with a tag in one line or two.
  struct GameMail {
    int32_t ID = 0;
    std::string LeftDesc, TagLabel, TagCount, GoldIconName, GoldName, Money;
    bool IsShowTagDesc = false;
    bool IsFirstCharge = false;
  };
  struct SaleListItem {
    std::string IconBg, Icon, Name, Count;
  };
  struct Sale {
    std::string TopDesc1, TopDesc2, TagDesc, TimeDesc1, TimeDesc2, Money;
    std::vector<std::shared_ptr<SaleListItem>> ItemList;
  };

  std::string CostType = "Dollar";
  std::vector<std::shared_ptr<GameMail>> gameMailDataList;
  std::vector<std::shared_ptr<Sale>> saleDataList;

  // Fills in the offer's tag, as the gift names it.
  static void GetTagInfo(const Game::Meta::MetaGift& gift, GameMail& offer);
  static std::string ToChangeMoneyShow(int64_t money);  // "9,876,543"
  static std::string GetMoneyById(int32_t price, const std::string& type);
  static std::vector<std::shared_ptr<SaleListItem>> GetListItem(const std::vector<int32_t>& rewards);
  static std::string GetShowNum(int64_t num);  // "1.2K" from 1001 on
};

}  // namespace HotFix_Project
