#include "gateway/platform/Logo.h"

#include <random>

#include "Code/Framework/core/Entrance.h"
#include "Code/Framework/core/Settings.h"
#include "Code/Framework/core/ThreadMgr.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "engine/scene/Fields.h"
#include "engine/scene/World.h"
#include "gateway/link/EventMgr.h"
#include "gateway/link/GameServer.h"
#include "gateway/link/GatewayMain.h"
#include "gateway/link/OutsideServices.h"
#include "gateway/login/GameTime.h"
#include "gateway/login/PlatformInfo.h"
#include "gateway/platform/AccountUtils.h"
#include "gateway/platform/AppInfo.h"
#include "gateway/platform/Entrance.h"
#include "gateway/platform/Foundation.h"
#include "gateway/platform/Names.h"

namespace QVW {

using Common::EventMgr;
using Common::TEventType;
using Engine::Log;
using Engine::ThePreferences;
using Gateway = ZEZiro::Main;

namespace {

constexpr int attemptsInARow = 2;
constexpr double pauseBetweenAttempts = 5;

struct State {
  EnvironmentType envType{};
  bool accountIsNamed = false;  // by what was known then
};
constinit Engine::Global<State> state;

// Nobody may guess another device's account.
std::string NewGuid() {
  std::random_device chance;
  std::string guid;
  for (int i = 0; i < 32; i++) guid += "0123456789abcdef"[chance() & 15];
  return guid;
}

}  // namespace

EnvironmentType Logo::EnvType() { return state->envType; }

void Logo::Describe(Engine::Fields& fields) {
  fields("HOST", HOST);
  fields("backgroundBackAutoConnect", backgroundBackAutoConnect);
}

void Logo::OnCreate() {
  Engine::KeepAcrossScenes(object);
  state->envType = HotFix::TheSettings().environment;
  ::Frame::TheAppInfo().GameID = AppInfo::GameID();
  ::Frame::TheAppInfo().EntranceUrl = AppInfo::EntranceUrl();
  QV::Foundation::QVFoundationRuntimeInit();
  OutsideServices::Bootstrap();
}

void Logo::OnStart() {
  auto& facts = Public::PlatformInfo::I();
  if (!HOST.empty()) facts.Host = HOST;
  facts.SetUDID(HotFix_Project::VQD::AccountUtils::GetSaveAccount());
  VarifyIdentifiers();
  if (!HotFix::TheSettings().HasGateway()) return;  // nor any of the services around it
  Engine::Guarded("The outside services", &InitializeSDK);
  Engine::StartRoutine(this, Boot());
}

void Logo::VarifyIdentifiers() {
  // A device that has a GUID has named its account already.
  state->accountIsNamed = !ThePreferences().GetText(LOGO_KEY_GUID).empty();
  if (!state->accountIsNamed && ThePreferences().GetText(LOGO_KEY_ADID).empty()) {
    QV::RequestAdvertisingId([](const std::string& id, bool tracking, const std::string& error) {
      Log(Engine::Format("advertisingId = {0}, trackingEnabled = {1}, error = {2}", {id, tracking, error}));
      if (error.empty() && !state->accountIsNamed) ThePreferences().SetText(LOGO_KEY_ADID, id);
    });
  }
  VarifyGoogleAID();
  VarifyGUID();
  VarifyAndroidID();
}

std::string Logo::VarifyADID() {
  state->accountIsNamed = true;
  return ThePreferences().GetText(LOGO_KEY_ADID);
}

void Logo::VarifyGoogleAID() {
  if (!ThePreferences().GetText(LOGO_KEY_GAID).empty()) return;
  QV::Foundation::RequestGoogleAdvertisingID(
      [](const std::string& id) { ThePreferences().SetText(LOGO_KEY_GAID, id); });
}

std::string Logo::VarifyGUID() {
  std::string guid = ThePreferences().GetText(LOGO_KEY_GUID);
  if (!guid.empty()) return guid;
  guid = NewGuid();
  ThePreferences().SetText(LOGO_KEY_GUID, guid);
  ThePreferences().Save();
  return guid;
}

std::string Logo::VarifyAndroidID() {
  std::string id = ThePreferences().GetText(LOGO_KEY_ANDROID_ID);
  if (!id.empty() || state->accountIsNamed) return id;  // a late one would make it another account
  std::vector<std::string> ids = QV::Foundation::OpenUUIDs();
  if (ids.empty() || ids[0].empty()) {
    Engine::LogError(
        "|anroidID is nil---error---|没有获取到，这种情况，平台提供的SDK做了处理，不会出现，出现则为bug");
    return "";
  }
  ThePreferences().SetText(LOGO_KEY_ANDROID_ID, ids[0]);
  return ids[0];
}

void Logo::InitializeSDK() {
  std::string env = AppInfo::Env();
  using Env = QV::Names::Env;
  QV::Names::Init(AppInfo::GameID(), AppInfo::Version(),
                  env == "gold"   ? Env::gold
                  : env == "beta" ? Env::beta
                                  : Env::dev,
                  AppInfo::GameID() + ":" + AppInfo::Version(), "game:mygame",
                  Engine::TheDevice().dataFolder + "/Names/");
  OutsideServices::Start();
}

Engine::Routine Logo::Boot() {
  for (int attempts = 0; Entrance::NeedDoEntranceReq();) {
    Engine::Routine attempt = Entrance::EntranceReq();
    co_await std::move(attempt);
    if (Entrance::GatewayAddress()) break;  // perhaps of an earlier run: the gateway itself may be well
    if (++attempts < attemptsInARow || !Entrance::NeedDoEntranceReq()) continue;
    Engine::LogError("Failed to Request Entrance");
    co_await Engine::Seconds(pauseBetweenAttempts);
    attempts = 0;
  }
  Gateway::Init();
}

void Logo::Update() { Gateway::Update(); }
void Logo::LateUpdate() { Gateway::LateUpdate(); }

void Logo::OnPause(bool pause) {
  Log("OnApplicationPause " + Engine::ToText(pause));
  if (!Gateway::Inited()) return;
  if (pause) return EventMgr::FireEvent(TEventType::ApplicationPause);
  EventMgr::FireEvent(TEventType::ApplicationResume, {GameTime::DurationSinceLastAppPause()});
  if (backgroundBackAutoConnect) CheckStateTryConnect();
}

void Logo::CheckStateTryConnect() {
  if (Common::GameServer::IsConnected()) return;
  ThreadMgr::RunInMainThread([] { EventMgr::FireEvent(TEventType::TryReconnect); });
}

}  // namespace QVW
