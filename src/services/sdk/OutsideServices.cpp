/*
 * Ties the moments of the game's start and login to the calls the outside services need then.
 * Start brings up SDKMgr and the analytics services, and Init the game's own SDK layer and
 * payments. The login steps then read LoginMgr's login data and pass on what is known so far.
 */
#include "gateway/link/OutsideServices.h"

#include "Code/Framework/core/Settings.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "gateway/login/LoginMgr.h"
#include "gateway/login/PlatformInfo.h"
#include "services/analytics/SDKAnalytics.h"
#include "services/pay/LPay.h"
#include "services/sdk/SDK.h"
#include "services/sdk/SDKAuth.h"

namespace QVW {

using Logic::SDK;
using Mode = SDKAnalytics::Mode;

// SDKMgr goes first, before any facade is asked to start a service. Only Adjust gets a callback
// and keys from the settings.
void OutsideServices::Start() {
  SDKMgr::Init();
  const HotFix::Settings& settings = HotFix::TheSettings();
  SDKAnalytics::Init(
      Mode::Adjust,
      [](auto code, const std::string& msg, const std::any&) {
        Engine::Log("  result code  " + std::string(code == SDKAnalytics::ResultCode::OK ? "OK" : "Error") +
                    " msg " + msg + " data ");
      },
      settings.attributionToken, "", "", false, settings.attributionSecret);
  SDKAnalytics::Init(Mode::Facebook, nullptr, "", "", "", false);
  SDKAnalytics::Init(Mode::Firebase, nullptr, "", "", "", false);
}

void OutsideServices::Init() {
  SDK::Init();
  Logic::LPay::I().Init();
}

void OutsideServices::OnToken(const std::string& accessToken) { SDKAuth::SetTmpAccessToken(accessToken); }
void OutsideServices::OnNewAccount() { SDK::TraceDNU(); }

void OutsideServices::OnLogin() {
  SDK::AddSessionCallbackParameter(Public::PlatformInfo::I().GetUDID(),
                                   Engine::ToText(Logic::LoginMgr::I().loginData.playerid));
  SDK::TraceLogin();
}
// Separate from OnLogin because the push registration carries the user name.
void OutsideServices::OnNameKnown() {
  const auto& login = Logic::LoginMgr::I().loginData;
  SDK::UploadPushToken(Engine::ToText(login.playerid), login.username, Engine::ToText(login.accountID));
}

std::string OutsideServices::AttributionId() { return SDKAnalytics::GetADID(Mode::Adjust).value_or(""); }

}  // namespace QVW
