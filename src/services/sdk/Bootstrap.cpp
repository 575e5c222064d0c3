/*
 * Fills the registries the outside services are called through, in one pass: first the SDK facades
 * with SDKMgr, then the pay services, then the proxies for analytics, push and login. The one
 * facade with behaviour of its own passes frame updates and pauses on to the analytics proxies.
 */
#include "gateway/link/OutsideServices.h"
#include "services/analytics/AdjustAnalyticsProxy.h"
#include "services/analytics/FirebaseAnalyticsProxy.h"
#include "services/analytics/KinesisAnalyticsProxy.h"
#include "services/pay/SDKPay.h"
#include "services/push/FirebasePushProxy.h"
#include "services/sdk/SDKLogin.h"

namespace QVW {

namespace {

class SDKAnalyticsModule : public SDKBase {
 public:
  SDKAnalyticsModule() : SDKBase(6, "SDKAnalytics") {}
  // On anything but a device run the analytics proxies get neither updates nor pause changes.
  void SDKUpdate() override {
    if (IsDeviceRun()) Analytics::Proxy::SDKUpdate();
  }
  void SDKAppPauseChange(bool isPause) override {
    if (IsDeviceRun()) Analytics::Proxy::SDKAppPauseChange(isPause);
  }
};

}  // namespace

void OutsideServices::Bootstrap() {
  // Each number goes to SDKBase as its order; analytics takes 6 the same way, between SDKPush and
  // SDKShare.
  constexpr std::pair<int32_t, const char*> facades[] = {
      {1, "SDKDebug"}, {1, "SDKLogin"}, {4, "SDKHelper"}, {5, "SDKPush"}, {8, "SDKShare"}};
  for (const auto& [order, name] : facades) SDKMgr::RegisterSDK(std::make_shared<SDKBase>(order, name));
  SDKMgr::RegisterSDK(std::make_shared<SDKAnalyticsModule>());
  SDKPay::Bootstrap();

  Analytics::Proxy::Register(std::make_unique<AdjustAnalyticsProxy>());
  Analytics::Proxy::Register(std::make_unique<FirebaseAnalyticsProxy>());
  Analytics::Proxy::Register(std::make_unique<KinesisAnalyticsProxy>());
  Analytics::Proxy::Register(std::make_unique<MobileAnalyticsProxy>());
  Push::Proxy::Register(std::make_unique<FirebasePushProxy>());
  Login::Proxy::Register(std::make_unique<AMLoginProxy>());
}

}  // namespace QVW
