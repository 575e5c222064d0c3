// Purchases for money. The payment service starts once the player is logged in and the platform has told of
// his account; what the shop offers is fetched before the first purchase. What was paid is reported once,
// whether its answer comes late, twice, while the next purchase runs, or after the client was started anew.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Json.h"
#include "gateway/link/Ins.h"

namespace Logic {

class LPay : public THelper::Ins<LPay> {
 public:
  static constexpr const char* Provider = "gplay";

  // A product of the shop.
  struct Item {
    std::string channel, productID, cpProduct, name;
    float price = 0;
    std::string currency;
    int32_t quantity = 0;
    std::string category;
    int32_t timesList = 0;
    std::string openTime, closeTime, r1, r2, r3, r4, r5;

    static Item FromDictionary(const Engine::Json& data);
  };

  LPay();
  void Init();  // begins to wait for the login

  // One piece. Not answered when the service has not started, or while the products are being fetched, which
  // the event FetchingProductList tells.
  using ItemBought = std::function<void(bool success)>;
  void BuyItem(const std::string& productKey, const std::string& productID, ItemBought onItemBought);
  const std::vector<Item>& ProductItems() const { return m_ProductItems; }

  // Every paid purchase, with the shop's key of the offer; also those whose buyer is gone.
  Engine::Event<const std::string&> Purchased;

 private:
  struct Purchase {
    std::string productKey, productID;
    ItemBought answer;    // none after a new start
    std::string account;  // who pays
    int64_t number = 0;   // of this start; 0 for those before
  };

  void OnLoginSucceed();
  void OnPlatformNtf();
  void InitializeSDK();
  void FetchProductList(std::function<void()> onProductListFetched);
  void OnGetBuyItemList(int32_t error, const std::string& provider, const std::string& itemListJson);
  void DoBuyItem(Purchase purchase);
  void OnBuyItem(const std::string& productInfoJson, int64_t asked);
  Purchase TakePurchase(const std::string& productID, int64_t asked);
  bool IsNewOrder(const std::string& order);
  void SavePurchases() const;

  bool m_SDKInitialized = false, m_ProductListFetched = false, m_IsFetchingProductList = false;
  bool m_LoginSucceed = false, m_PlatformInfoFetched = false;
  std::function<void()> m_ProductListFetchedHandle;
  std::vector<Item> m_ProductItems;
  std::vector<Purchase> purchases;  // without an answer yet, the oldest first
  int64_t purchaseCount = 0;
};

}  // namespace Logic
