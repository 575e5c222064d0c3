/*
 * Takes a purchase from the shop's button to the Pay SDK and back. The SDK is started once both
 * login and platform information are there; the first purchase then fetches the product list
 * before it is sent on. Each purchase waits in a list, also saved in the preferences, until
 * OnBuyItem matches an answer to it, so an answer that comes after a restart still finds its
 * product key. Order ids are remembered as well, so that an order delivered twice is reported
 * once.
 */
#include "services/pay/LPay.h"

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/device/Preferences.h"
#include "gateway/link/EventMgr.h"
#include "gateway/login/LoginMgr.h"
#include "gateway/login/PlatformInfo.h"
#include "gateway/platform/AppInfo.h"
#include "gateway/platform/PlatformUtils.h"
#include "services/pay/SDKPay.h"

namespace Logic {

using Common::EventMgr, Common::TEventType;
using Engine::Json;
using Engine::Log, Engine::LogError, Engine::ThePreferences;
using QVW::SDKPay;

namespace {

constexpr const char *pendingKey = "LPay_Purchases", *ordersKey = "LPay_Orders";
// When a list grows past its limit, the oldest entry goes first.
constexpr size_t ordersKept = 100, purchasesKept = 20;

// Callers read fields from the result without checking it, so a null Json has to behave like one
// without fields.
Json ParsedOrNull(const std::string& text) {
  try {
    return Json::Parse(text);
  } catch (const std::runtime_error&) {
    return nullptr;
  }
}

std::string GenerateBuyUserData(const std::string& productKey) {
  return Json::Object({{"ShopProductKey", productKey}}).Write();
}

// Saved with each purchase, to tell the players of one device apart.
std::string Account() { return Engine::ToText(Public::PlatformInfo::I().accountID); }

}  // namespace

// Every field is read as text. Numbers are parsed from it and become 0 when that fails: "4.99"
// gives 4.99, "abc" gives 0.
LPay::Item LPay::Item::FromDictionary(const Json& data) {
  auto text = [&](const char* key) { return data[key].AsText(); };
  return {.channel = text("channel"),
          .productID = text("product_id"),
          .cpProduct = text("cp_product"),
          .name = text("name"),
          .price = Engine::ParseNumber<float>(text("price")).value_or(0),
          .currency = text("currency"),
          .quantity = Engine::ParseInt32(text("quantity")).value_or(0),
          .category = text("category"),
          .timesList = Engine::ParseInt32(text("times_limit")).value_or(0),
          .openTime = text("open_time"),
          .closeTime = text("close_time"),
          .r1 = text("r1"),
          .r2 = text("r2"),
          .r3 = text("r3"),
          .r4 = text("r4"),
          .r5 = text("r5")};
}

// Restores purchases still unanswered when the app last ran. A callback cannot be saved, so these
// have none.
LPay::LPay() {
  Json stored = ParsedOrNull(ThePreferences().GetText(pendingKey));
  for (const Json& one : stored.Items())
    purchases.push_back({one["key"].AsText(), one["id"].AsText(), nullptr, one["account"].AsText()});
}

void LPay::Init() {
  EventMgr::RegisterEvent(TEventType::LoginSucceed, [this](const auto&) { OnLoginSucceed(); }, this);
  EventMgr::RegisterEvent(TEventType::PlatformNtf, [this](const auto&) { OnPlatformNtf(); }, this);
}

// The two events may come in either order. Each handler looks at the other's flag and then sets
// its own, so the first only leaves its mark and the second starts the SDK.
void LPay::OnLoginSucceed() {
  if (m_PlatformInfoFetched) InitializeSDK();
  m_LoginSucceed = true;
}
void LPay::OnPlatformNtf() {
  if (m_LoginSucceed) InitializeSDK();
  m_PlatformInfoFetched = true;
}

void LPay::InitializeSDK() {
  // Later logins stop here. The flag says that the start was begun; how it ended is only logged
  // below.
  if (std::exchange(m_SDKInitialized, true)) return;
  const auto& platform = Public::PlatformInfo::I();
  const auto& login = LoginMgr::I().loginData;
  // Items that the SDK hands over unasked come with 0, which stands for no particular purchase.
  // The listener is set before the services start.
  SDKPay::ListenToUnclaimedItems([this](const std::string& info) { OnBuyItem(info, 0); });
  SDKPay::ServicesInit("", "cfn", QVW::AppInfo::PayEveUrl(), "auth2,pay2", "auth,pay", platform.clientID, "");
  SDKPay::SetGameServerId(Engine::ToText(login.serverid));
  SDKPay::ExternalAuthorize(login.PfAuthUser(), "", "", platform.accessToken);
  SDKPay::SetUserID(Engine::ToText(platform.accountID));
  SDKPay::Init({{.Provider = Provider, .Country = "US"}}, [](int32_t error, const std::string&) {
    if (error == 0) return Log("[LPay] Pay SDK initialized.");
    LogError(Engine::Format("[LPay] Failed to initialize Pay SDK, error code: {0}.", {error}));
  });
  Log("[LPay] Initializing Pay SDK...");
}

void LPay::BuyItem(const std::string& productKey, const std::string& productID, ItemBought onItemBought) {
  if (!m_SDKInitialized) return LogError("[LPay] SDK Pay is not initialized, try again later!");
  // Only one step can wait for the product list, so a second purchase during the fetch would push
  // out the first. It is turned away with an event instead, and its callback is not called.
  if (m_IsFetchingProductList) {
    Log("[LPay] Fetching product list, try again later!");
    return EventMgr::FireEvent(TEventType::FetchingProductList);
  }
  Purchase purchase{productKey, productID, std::move(onItemBought)};
  if (m_ProductListFetched) return DoBuyItem(std::move(purchase));
  // std::function needs a target that can be copied, so the purchase is captured by value and
  // copied again for the call.
  FetchProductList([this, purchase] { DoBuyItem(purchase); });
}

void LPay::FetchProductList(std::function<void()> onProductListFetched) {
  Log("[LPay] Fetching product list...");
  // The handle and the flag are set before the request, so they are right even if the answer comes
  // during the call.
  m_ProductListFetchedHandle = std::move(onProductListFetched);
  m_IsFetchingProductList = true;
  SDKPay::GetBuyItemList([this](int32_t error, const std::string& provider, const std::string& list) {
    OnGetBuyItemList(error, provider, list);
  });
}

void LPay::OnGetBuyItemList(int32_t error, const std::string& provider, const std::string& itemListJson) {
  // Cleared on failure too, so that the next BuyItem can fetch again.
  m_IsFetchingProductList = false;
  if (error != 0) {
    return LogError(
        Engine::Format("[LPay] Failed to get buy item list. error: {0}, provider: {1}, itemJson: {2}",
                       {error, provider, itemListJson}));
  }
  Log("[LPay] Product list fetched: " + itemListJson);
  Json answer = ParsedOrNull(itemListJson);
  // A missing list is only logged: the fetch still counts as done and the waiting purchase goes
  // on.
  if (!answer.Has("buy_list")) LogError("[LPay] Field 'buy_list' not found.");
  for (const Json& one : answer["buy_list"].Items())
    if (one.GetKind() == Json::Kind::Object) m_ProductItems.push_back(Item::FromDictionary(one));
  m_ProductListFetched = true;
  // The handle is emptied before the step runs, so it runs once and may set a new one itself.
  if (auto next = std::exchange(m_ProductListFetchedHandle, nullptr)) next();
}

void LPay::DoBuyItem(Purchase purchase) {
  // Copied because the purchase is moved into the list before these are used for the last time.
  const std::string product = purchase.productID, key = purchase.productKey;
  Log("[LPay] Buy Item ProductKey: " + key + ", ProductID: " + product + ".");
  purchase.account = Account();
  // Identifies this purchase in the SDK's answer; 0 is kept for answers that nobody asked for.
  const int64_t number = purchase.number = ++purchaseCount;
  purchases.push_back(std::move(purchase));
  if (purchases.size() > purchasesKept) purchases.erase(purchases.begin());
  // Saved before the SDK is called, so the purchase is not forgotten if the app closes while the
  // player pays.
  SavePurchases();
  // The callback carries the number, not a reference, because entries of the vector move when
  // others are added or erased.
  SDKPay::BuyItem(Provider, QVW::NetUtils::GetIPAddress(), Public::PlatformInfo::I().payToken, product, 1,
                  product, GenerateBuyUserData(key),
                  [this, number](const std::string& info) { OnBuyItem(info, number); });
}

void LPay::OnBuyItem(const std::string& productInfoJson, int64_t asked) {
  Log("[LPay] Buy Item: " + productInfoJson);
  Json info = ParsedOrNull(productInfoJson);
  std::string product = info["product_id"].AsText(), order = info["order_id"].AsText();
  // Only an answer with both a product and an order is a success; unreadable text has neither and
  // counts as a failure.
  bool success = !product.empty() && !order.empty();
  // Must come before TakePurchase, or a repeated delivery would use up another waiting purchase of
  // the same product.
  if (success && !IsNewOrder(order)) return Log("[LPay] Order " + order + " has been reported already.");
  Purchase purchase = TakePurchase(product, asked);
  if (success) Purchased(purchase.productKey);
  // Empty for restored purchases and when no purchase matched. A failure is answered too, with
  // false.
  if (purchase.answer) purchase.answer(success);
}

// The one that an answer belongs to: the one that asked, unless the answer is about another product; then the
// player's oldest of that product. For an answer without one, the newest of all.
LPay::Purchase LPay::TakePurchase(const std::string& productID, int64_t asked) {
  // With #4 and #5 for product A and #6 for B, all the player's own: asked 5 about A takes #5,
  // asked 5 about B takes #6, asked 0 about A takes #4, and asked 0 without a product takes #6.
  auto found = std::ranges::find_if(purchases, [&](const Purchase& one) {
    return asked && one.number == asked && (productID.empty() || one.productID == productID);
  });
  if (found == purchases.end())
    found = std::ranges::find_if(purchases, [&](const Purchase& one) {
      // An entry without an account fits any player; otherwise another account's purchase is
      // passed over.
      return one.productID == productID && (one.account.empty() || one.account == Account());
    });
  if (found == purchases.end() && productID.empty() && !purchases.empty()) found = purchases.end() - 1;
  if (found == purchases.end()) return {};
  // Moved out before the erase destroys the entry, then the shorter list is saved.
  Purchase purchase = std::move(*found);
  purchases.erase(found);
  SavePurchases();
  return purchase;
}

// Not a mere question: a new order is written down at once, before it is reported. The last 100
// are kept, one on each line, so the 101st pushes out the oldest.
bool LPay::IsNewOrder(const std::string& order) {
  std::vector<std::string> orders = Engine::Split(ThePreferences().GetText(ordersKey), "\n", true);
  if (std::ranges::count(orders, order)) return false;
  orders.push_back(order);
  if (orders.size() > ordersKept) orders.erase(orders.begin());
  ThePreferences().SetText(ordersKey, Engine::Join(orders, "\n"));
  ThePreferences().Save();
  return true;
}

// The field names must stay the same as those the constructor reads. Callback and number are left
// out, as they mean nothing after a restart.
void LPay::SavePurchases() const {
  Json list = Json::Array();
  for (const Purchase& one : purchases)
    list.Add(Json::Object({{"key", one.productKey}, {"id", one.productID}, {"account", one.account}}));
  ThePreferences().SetText(pendingKey, list.Write());
  ThePreferences().Save();
}

}  // namespace Logic
