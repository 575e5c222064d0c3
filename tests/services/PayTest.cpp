// Purchases through the payment plugin, and the shop's packages.
#include "engine/device/NativeLibrary.h"
#include "gateway/link/EventMgr.h"
#include "gateway/link/GameServer.h"
#include "gateway/login/LoginMgr.h"
#include "gateway/login/PlatformInfo.h"
#include "services/pay/IAPShop.h"
#include "services/pay/LPay.h"
#include "services/pay/SDKPay.h"
#include "tests/services/PlatformWorld.h"

using Common::EventMgr, Common::TEventType;
using Logic::LPay, Logic::LIAPShopMgr;

namespace {

class Pay : public PlatformWorld {
 protected:
  Pay() { Begin(); }
  // Also called after Restart, since the new run needs its own listener on Purchased.
  void Begin() {
    Boot();
    EXPECT_TRUE(AwaitGateway());
    LPay::I().Purchased.Add([this](const std::string& key) { reports.push_back("paid " + key); });
  }
  static void LogIn() {
    EventMgr::FireEvent(TEventType::PlatformNtf);
    EventMgr::FireEvent(TEventType::LoginSucceed);
  }
  void Buy(const std::string& key, const std::string& product) {
    LPay::I().BuyItem(key, product,
                      [this, key](bool success) { reports.push_back(key + (success ? " yes" : " no")); });
  }
  // What the shop says next in place of a good answer, and what it says of its own accord.
  void Answer(const std::string& text) { plugin.Call("StandIn_Answer", text.c_str()); }
  void Tell(const std::string& text) { plugin.Call("StandIn_Tell", text.c_str()); }
  static std::string Paid(const std::string& product, const std::string& order) {
    return R"({"product_id":")" + product + R"(","order_id":")" + order + R"("})";
  }
  // After the awaited number five more frames run, so that a report too many shows up as well. The
  // list is emptied for the next check. If too few arrive, the wait ends and the comparison fails.
  std::vector<std::string> Reports(size_t count) {
    Await([&] { return reports.size() >= count; });
    for (int i = 0; i < 5; i++) Engine::Loop().RunFrame();
    return std::exchange(reports, {});
  }
  // Reading takes the recorded calls away, so a call whose result is ignored serves to clear them.
  std::string Calls() { return plugin.Call<const char*>("StandIn_Calls"); }

  using Texts = std::vector<std::string>;
  // The handle to the plugin through which the tests steer its answers and read its calls.
  Engine::NativeLibrary plugin{"qvpay"};
  Texts reports;
};

TEST_F(Pay, StartsAfterTheLoginAndBuysWhatIsOnOffer) {
  Engine::LogCapture log;
  // Before the login this purchase is refused with a log line only. It gives no report, or the
  // exact list further down would hold it.
  Buy("early", "chest_small");
  EXPECT_TRUE(log.Contains("SDK Pay is not initialized"));
  Calls();
  LogIn();
  // A second login must not set the plugin up again: each call below is expected once.
  EventMgr::FireEvent(TEventType::LoginSucceed);
  EXPECT_EQ(Calls(), "CS_QV_Services_Init||cfn|" + HotFix::TheSettings().payConfigHosts[0] +
                         "|auth2,pay2|auth,pay||\n"
                         "CS_QV_Services_SetGameServerId|0\n"
                         "CS_QV_Auth_ExternAuthorize|anonymous:|\n"
                         "CS_QV_Pay_SetUserID|0\n"
                         "CS_QV_Pay_SetPayCountry|gplay|US\n"
                         "CS_QV_Pay_InitializeIabService|gplay\n")
      << "once, however many logins";

  Buy("offer 1", "chest_small");
  // The first purchase has to fetch the products before it can go on. This one comes in the
  // meantime and is dropped, with neither a report nor a call to the plugin.
  Buy("during the fetch", "chest_large");
  EXPECT_EQ(Reports(2), (Texts{"paid offer 1", "offer 1 yes"}));
  EXPECT_EQ(LPay::I().ProductItems().size(), 2u);
  EXPECT_EQ(LPay::I().ProductItems()[1].price, 4.99f);
  // The offer's key travels with the purchase as JSON, beside the product's own id.
  EXPECT_EQ(Calls(),
            "CS_QV_Pay_GetBuyItemList\n"
            "CS_QV_Pay_BuyItemEx|gplay|chest_small|1|chest_small|{\"ShopProductKey\":\"offer 1\"}\n");
}

TEST_F(Pay, ReportsWhatWasPaidOnceHoweverItsAnswerComes) {
  LogIn();
  Buy("offer 1", "chest_small");
  ASSERT_EQ(Reports(2).size(), 2u);

  // An answer with an empty order id means that nothing was bought, so the callback says no and
  // nothing is reported as paid.
  Answer(R"({"product_id":"chest_small","order_id":""})");
  Buy("cancelled", "chest_small");
  EXPECT_EQ(Reports(1), Texts{"cancelled no"});
  Answer("no JSON");
  Buy("broken", "chest_small");
  EXPECT_EQ(Reports(1), Texts{"broken no"});

  Answer("-");  // the buyer takes his time
  Buy("slow", "chest_small");
  // A purchase still waiting for its answer must not hold up the next one.
  Buy("next", "chest_large");
  EXPECT_EQ(Reports(2), (Texts{"paid next", "next yes"}));
  // The news names only product and order. The product leads back to the open purchase "slow", and
  // the order number keeps the repetition from counting twice.
  Tell(Paid("chest_small", "order 7"));
  Tell(Paid("chest_small", "order 7"));
  EXPECT_EQ(Reports(2), (Texts{"paid slow", "slow yes"})) << "twice told, once reported";

  Answer("-");
  Buy("before the end", "chest_large");
  Restart();
  Begin();
  LogIn();
  // Order 7 was reported before the restart and stays silent in the new run, so the handled orders
  // must outlast the program.
  Tell(Paid("chest_small", "order 7"));
  Tell(Paid("chest_large", "order 8"));
  // The open purchase is found again by its product and reported as paid. There is no "yes",
  // because its callback ended with the earlier run.
  EXPECT_EQ(Reports(1), Texts{"paid before the end"});
}

TEST_F(Pay, WhatWasLeftOpenLastTimeIsNobodyElses) {
  LogIn();
  Buy("first", "chest_large");  // which fetches the products
  ASSERT_EQ(Reports(2).size(), 2u);
  Answer("-");
  Buy("last time", "chest_small");
  Restart();
  Begin();
  LogIn();
  // Two purchases of the same product are now open, one from the earlier run. The answer has to go
  // to the new one.
  Buy("now", "chest_small");
  EXPECT_EQ(Reports(2), (Texts{"paid now", "now yes"}));

  Public::PlatformInfo::I().accountID = 7;  // somebody else takes the device
  Tell(Paid("chest_small", "order 7"));
  // The payment is still reported, but with an empty key: the purchase left open belongs to the
  // earlier account and must not be credited to this one.
  EXPECT_EQ(Reports(1), Texts{"paid "});
}

class Shop : public Pay {
 protected:
  static std::shared_ptr<cspb::IAPShopCommon> Package(const char* key, const char* category,
                                                      int32_t limit = 0) {
    auto package = std::make_shared<cspb::IAPShopCommon>();
    package->ProductKey = package->ProductID = key;
    package->Function = category;
    package->UpperLimit = limit;
    return package;
  }
  // Writes one line per group in the shop's own order, so a comparison covers the order of the
  // groups, their packages and groups that have become empty.
  std::string Groups() {
    std::string text;
    for (const auto& [category, packages] : LIAPShopMgr::I().ShopPackages()) {
      text += category + ":";
      for (const auto& package : packages) text += " " + package.BaseData->ProductKey;
      text += "\n";
    }
    return text;
  }
  // Returns only once the shop has announced the change. The count rises through listeners that
  // the test has to register first, or the wait fails.
  void Hear(const IMessage& message) {
    int32_t before = heard;
    gateway.Push(message);
    ASSERT_TRUE(Await([&] { return heard > before; }));
  }
  int32_t heard = 0;
};

TEST_F(Shop, GroupsPackagesByWeightAndTakesSoldOutOnesAway) {
  for (TEventType type : {TEventType::ShopPackageList, TEventType::BuyPackageAsset})
    EventMgr::RegisterEvent(type, [this](const auto&) { heard++; }, "test");
  EXPECT_TRUE(LIAPShopMgr::I().NeedReqIAPShopList());
  // The messages below are pushed over the link, so it has to stand first.
  ASSERT_TRUE(Await(&Common::GameServer::IsConnected));

  cspb::GetIAPShopListAck list;
  list.ShopList = {Package("a", "scene_pkg", 1), Package("b", "normal_pkg"), Package("c", "scene_pkg"),
                   Package("d", "month_card"), Package("e", "daily_special_offer", 1)};
  Hear(list);
  // The order of the groups is not that of the list sent, and "month_card" ends up under
  // unknown_pkg. Package c has a limit of 0, which must not count as sold out.
  EXPECT_EQ(Groups(), "normal_pkg: b\nscene_pkg: a c\ndaily_special_offer: e\nunknown_pkg: d\n");

  for (const char* key : {"a", "e"}) {
    cspb::IAPPayNtf paid;
    paid.ProductKey = key;
    paid.info = Package(key, *key == 'a' ? "scene_pkg" : "daily_special_offer", 1);
    // One bought of one allowed leaves none.
    paid.info->Bought = 1;
    Hear(paid);
  }
  // Both packages are used up, but only a disappears: a daily offer stays in its group with a
  // counter of 0.
  EXPECT_EQ(Groups(), "normal_pkg: b\nscene_pkg: c\ndaily_special_offer: e\nunknown_pkg: d\n");
  EXPECT_EQ(LIAPShopMgr::I().ShopPackages().At("daily_special_offer")[0].GetCounterLeft(), 0);
  EventMgr::FireEvent(TEventType::DeletePackage, {std::string("c")});
  // Deleting the last package leaves its group in place, with nothing in it.
  EXPECT_EQ(Groups(), "normal_pkg: b\nscene_pkg:\ndaily_special_offer: e\nunknown_pkg: d\n");
}

}  // namespace
