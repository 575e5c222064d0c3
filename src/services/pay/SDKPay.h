// The way to the shop's payment: the plugin "qvpay", which also holds the platform's payment services. It
// answers while it is updated, once a frame; each kind of question has one answer to wait for, and the newest
// asker gets it.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "services/sdk/ServiceFacade.h"

namespace QVW {

struct SDKPayProviders {
  std::string Provider;         // "gplay"
  std::string Country, PayUrl;  // set for the provider when they are not empty
  bool DebugMode = false;       // test payments
};

struct SDKPay {
  using Text = const std::string&;
  using InitializedHandler = std::function<void(int32_t error, Text providersJson)>;
  using GotBuyItemListHandler = std::function<void(int32_t error, Text provider, Text productListJson)>;
  using ItemBoughtHandler = std::function<void(Text productInfoJson)>;
  using ResultHandler = std::function<void(Text requestId, Text result)>;

  static bool CheckInst() { return SDKMgr::HasSDK("SDKPay"); }

  static void ServicesInit(Text env, Text dataCenter, Text eveURL, Text serviceList, Text scopes,
                           Text clientId, Text deviceId);
  static void SetGameServerId(Text gameServerId);

  static void ExternalAuthorize(Text user, Text password, Text accountId, Text accessToken);
  static void Authorize(Text clientId, Text user, Text password, Text deviceId, ResultHandler handler);
  static void VerifyThirdParty(Text clientId, Text user, Text password, Text deviceId, ResultHandler handler);
  static void PictureCode(ResultHandler handler);
  static void AuthorizeAnonymous(Text clientId, Text clientKey, Text serial, Text pictureCode, Text deviceId,
                                 Text user, Text password, ResultHandler handler);

  static void Init(const std::vector<SDKPayProviders>& providers, InitializedHandler handler);
  static void SetUserID(Text userId);
  static void GetBuyItemList(GotBuyItemListHandler handler);
  static void BuyItem(Text provider, Text userIp, Text payToken, Text productId, int32_t quantity,
                      Text productIdInGame, Text userData, ItemBoughtHandler handler);
  // Hears of purchases for whose answer nobody waits: it came late, or the buyer ended the client before.
  // What the plugin kept from an earlier run comes now.
  static void ListenToUnclaimedItems(ItemBoughtHandler listener);
  static bool RemovePayPage(Text provider);
  static void RestoreTransactions(Text provider);

  // The module, and the certificates that the plugin trusts, copied to where it finds them.
  static void Bootstrap();
};

}  // namespace QVW
