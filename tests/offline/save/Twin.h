// A player whose save has a twin at a gateway that a test answers for.
#pragma once

#include <random>

#include "Code/Framework/core/Tick.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "engine/program/Program.h"
#include "gateway/login/LoginMgr.h"
#include "map/flow/MapDebugUtils.h"
#include "offline/island/SMapManager.h"
#include "offline/save/SyncRecord.h"
#include "schema/cspb.h"
#include "tests/net/GatewayLink.h"
#include "tests/offline/save/Player.h"
#include "ui/dialogs/AlertPanel.h"

namespace HotFix_Project::VQD {
using Client::TEventType, Common::EventMgr, Engine::Json;

class Sync : public Player {
 protected:
  Sync() : gateway(KeyFolder()) {
    StartGatewayLink(gateway);
    gateway.Answer<cspb::SyncDataReq>([this](const cspb::SyncDataReq& request) {
      std::lock_guard lock(mutex);
      requests.push_back(request);
      return IMessage();
    });
    EventMgr::RegisterEvent(TEventType::TryReconnect, [this](const auto&) { callsForALink++; }, this);
    Frame::ModuleEventManager::AddEvent(
        Frame::ClassKey<ME_AlertPopup>(),
        [this](const Frame::Notification& heard) {
          question = (*std::any_cast<const ME_AlertPopup*>(&heard.body))->openData;
        },
        "test");
    LogIn();
  }

  ~Sync() override { Frame::ModuleEventManager::RemoveEvent(Frame::ClassKey<ME_AlertPopup>(), "test"); }
  // What is on its way finds nobody who notes it, before anything of the test has gone.
  void TearDown() override { gateway.ForgetAnswers(); }

  bool Await(const std::function<bool()>& condition) {
    for (int32_t i = 0; i < 20000; i++) {
      if (condition()) return true;
      Frame(0.001);
      std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
    return false;
  }
  // The framework's own timers, too.
  static void Pass(double seconds) {
    for (double passed = 0; passed < seconds; passed += 0.25) {
      Frame(0.25);
      Frame::Tools::Tick::Update();
    }
  }
  void Connect() {
    bool isConnected = false;
    Common::MessageMgr::ConnectGate("127.0.0.1", gateway.Port(), [&](QVW::SocketError code) {
      isConnected = code == QVW::SocketError::Success;
    });
    ASSERT_TRUE(Await([&] { return isConnected; }));
  }
  // The link breaks; what was sent over it is not answered any more.
  void Reconnect() {
    gateway.CutAll();
    ASSERT_TRUE(Await([] { return !Common::GameServer::IsConnected(); }));
    Connect();
    EventMgr::FireEvent(TEventType::ReconnectSuccess);
  }
  size_t Requests() {
    std::lock_guard lock(mutex);
    return requests.size();
  }
  // That the gateway has heard, the oldest first; it is forgotten.
  cspb::SyncDataReq NextRequest() {
    EXPECT_TRUE(Await([&] { return Requests() > 0; }));
    std::lock_guard lock(mutex);
    if (requests.empty()) return {};
    cspb::SyncDataReq request = requests.front();
    requests.pop_front();
    return request;
  }
  void Answer(const std::string& data) {
    bool hasCome = false;
    Engine::Token token = Common::MessageMgr::OnBeforeNotify().Add([&](const IMessage&) { hasCome = true; });
    gateway.Push(cspb::SyncDataAck{.data = data});
    EXPECT_TRUE(Await([&] { return hasCome; }));
    Common::MessageMgr::OnBeforeNotify().Remove(token);
  }
  // Before it gets a copy it is asked for the one that it has.
  std::string NextUpload() {
    EXPECT_TRUE(NextRequest().isRead);
    Answer(twin);
    const cspb::SyncDataReq request = NextRequest();
    EXPECT_FALSE(request.isRead);
    return twin = request.data;
  }
  static SaveServices& Service() { return SimulationDataCenter::Instance().SaveSer(); }
  // He plays on his island, and the gateway has a copy of it.
  void Play() {
    SimulationDataCenter::Instance().isPlaying = true;
    Connect();
    Service().LogIn(true, nullptr);
    Answer(NextUpload());
  }
  static void Conquer(int32_t lands) {
    for (auto land = static_cast<int32_t>(Record().landList.Count()); land < lands; land++) {
      Frame();  // at another moment
      Data().AddLand({.landIndex = land});
    }
  }
  // What the next upload carries.
  Json Upload() {
    Service().SaveToServer(false, nullptr, false);
    return Json::Parse(NextUpload());
  }

  int32_t Draw(int32_t count) { return static_cast<int32_t>(chance() % static_cast<uint32_t>(count)); }

  std::mt19937 chance;
  StandIns::Gateway gateway;
  std::mutex mutex;
  std::deque<cspb::SyncDataReq> requests;
  std::string twin;                              // the copy that the gateway has
  std::shared_ptr<AlertPanelOpenData> question;  // that he is asked
  int32_t callsForALink = 0, answered = 0;
  const std::function<void()> onAnswer = [this] { answered++; };
};

// Devices of one player, each with preferences of its own, at a gateway that answers by itself. One of them runs at a
// time.
class Devices : public Sync {
 protected:
  Devices() {
    Engine::Time().maximumDelta = 1000;
    gateway.Answer<cspb::SyncDataReq>([this](const cspb::SyncDataReq& request) -> IMessage {
      std::lock_guard lock(mutex);
      if (!request.isRead) twin = request.data;
      return cspb::SyncDataAck{.data = twin};
    });
  }

  void Start(const char* device, bool hasLink = true) {
    Kill();
    question = nullptr;
    Engine::ThePreferences().Open(folder / device);
    if (!Common::GameServer::IsConnected()) Connect();
    Logic::LoginMgr::Instance().isFirstLogin = AtGateway().IsNull();
    MapDebugUtils::SimulationLogin(401, "42", !hasLink);
    ASSERT_TRUE(Await([] {
      Frame::Tools::Tick::Update();
      return SimulationDataCenter::Instance().isPlaying;
    }));
    SMapManager::Instance().isInited = true;
    Service().SyncDataTimer();
    Data().CheckResetAdPlayCount();
    if (Record().soldierList.Empty()) Data().AddSoldier({.metaId = 101, .hp = 9, .landIndex = 900});
    Frame(1);
  }
  static void Kill() {
    Service().Dispose();
    SimulationDataCenter::Instance().isPlaying = SMapManager::Instance().isInited = false;
    if (SimulationDataCenter::Instance().playerGameData) Data().Close();
    SimulationDataCenter::Instance().playerGameData = nullptr;
  }
  static void End() {
    Service().Save();
    Service().Finish();
    Kill();
  }
  // The gateway has an old copy again, or has never heard of him.
  void GoBackTo(const std::string& copy) {
    Kill();
    gateway.CutAll();
    ASSERT_TRUE(Await([] { return !Common::GameServer::IsConnected(); }));
    std::lock_guard lock(mutex);
    twin = copy;
  }
  Json AtGateway() {
    std::lock_guard lock(mutex);
    return twin.empty() ? Json() : Json::Parse(twin);
  }
};

}  // namespace HotFix_Project::VQD
