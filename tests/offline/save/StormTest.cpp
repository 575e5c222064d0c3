// Halves that are never both well: a device on which the program is killed, put to sleep and installed anew, and
// either a gateway that lies, repeats itself and falls silent, or another device of the player's. Whatever they do, and
// in whatever order, the furthest island that he has had lies at the gateway or on this device.
#include <random>

#include "engine/device/Preferences.h"
#include "gateway/login/LoginMgr.h"
#include "map/flow/MapDebugUtils.h"
#include "tests/offline/save/Twin.h"

namespace HotFix_Project::VQD {
namespace {

class Storm : public Sync {
 protected:
  Storm() {
    gateway.Answer<cspb::HeartBeatReq>([this](const cspb::HeartBeatReq&) {
      heartbeats++;
      return IMessage();
    });
  }

  int32_t Draw(int32_t count) { return static_cast<int32_t>(chance() % static_cast<uint32_t>(count)); }

  // The device

  void Start() {
    question = nullptr;
    SimulationDataCenter::Instance().isPlaying = false;
    if (!Common::GameServer::IsConnected()) Connect();
    ForgetRequests();
    Logic::LoginMgr::Instance().isFirstLogin = !std::exchange(hasAccount, true);
    MapDebugUtils::SimulationLogin(401, "42", false);
  }
  void Conquer() {
    if (!SimulationDataCenter::Instance().isPlaying || Data().IsClosed()) return;
    const auto land = static_cast<int32_t>(Record().landList.Count());
    Record().landList.Set(Engine::ToText(land), Schema::New(LandCacheData{.landIndex = land}));
    SaveUtils::GMGold(SaveUtils::ShownGold() + 10);
    Data().SaveOfficleLastTime();
    furthest = std::max(furthest, land + 1);
  }
  void Answer() {
    if (!question) return;
    auto asked = std::exchange(question, nullptr);
    (Draw(2) ? asked->onOk : asked->onClose)();
    if (Engine::IsRestartWanted()) Start();
  }
  void InstallAnew() {
    if (Lands(atGateway) < furthest) return;  // he would throw it away himself
    Data().Close();
    Engine::ThePreferences().RemoveAll();
    lies = longLie;
    Start();
  }
  // He plays on there with what the gateway has, once all that this device has decided has come there.
  void PlayElsewhere() {
    if (!hasAnotherDevice) return;
    do {
      Serve();
      const int32_t before = heartbeats;
      Common::MessageMgr::Send(cspb::HeartBeatReq{});
      ASSERT_TRUE(Await([&] { return heartbeats > before; }));
    } while (Requests() > 0);
    if (atGateway.empty()) return;
    PlayerCacheData save = FromSyncRecord(atGateway, Record());
    const auto land = static_cast<int32_t>(save.landList.Count());
    save.landList.Set(Engine::ToText(land), Schema::New(LandCacheData{.landIndex = land}));
    atGateway = ToSyncRecord(save, false);
    furthest = std::max(furthest, land + 1);
  }
  void Break() {
    ForgetRequests();
    Reconnect();
  }

  // The gateway

  void Serve() {
    const bool isPlaying = SimulationDataCenter::Instance().isPlaying;
    const int64_t gold = Record().gold;
    while (Requests() > 0) {
      const cspb::SyncDataReq request = NextRequest();
      const std::string before = atGateway;
      if (!request.isRead) atGateway = request.data;
      switch (hasAnotherDevice ? 7 : Draw(8)) {
        case 0:
          break;
        case 1:
          Sync::Answer("{");
          break;
        case 2:
        case 3:
          // It may say so for two hours: who would believe it in the end otherwise?
          Sync::Answer(request.isRead && lies-- <= 0 ? atGateway : "");
          break;
        case 4:
          Sync::Answer(before);
          break;
        case 5:
          Sync::Answer(atGateway);
          [[fallthrough]];
        default:
          Sync::Answer(atGateway);
      }
    }
    if (isPlaying) {
      EXPECT_EQ(Record().gold, gold);
    }
  }
  void ForgetRequests() {
    std::lock_guard lock(mutex);
    requests.clear();
  }

  static int32_t Lands(const std::string& record) {
    if (record.empty()) return 0;
    const Json json = Json::Parse(record);
    return static_cast<int32_t>(json.Has("blocks") ? json["blocks"].Items().size()
                                                   : json["landList"].Members().size());
  }
  int32_t FurthestThatIsLeft() const {
    const Engine::Preferences& stored = Engine::ThePreferences();
    return std::max(
        {Lands(atGateway), Lands(stored.GetText("VQD_401_42")), Lands(stored.GetText("VQD_401_42_kept"))});
  }

  static constexpr int32_t longLie = SaveServices::enoughDenials - 1;
  std::mt19937 chance;
  std::string atGateway;
  int32_t furthest = 0, lies = 0;  // that are still to come
  bool hasAccount = false, hasAnotherDevice = false;
  std::atomic<int32_t> heartbeats = 0;
};

TEST_F(Storm, LeavesTheFurthestIsland) {
  struct Event {
    const char* name;
    std::function<void()> happens;
  };
  const Event events[] = {
      {"conquers", [this] { Conquer(); }},
      {"conquers", [this] { Conquer(); }},
      {"is served", [this] { Serve(); }},
      {"is served", [this] { Serve(); }},
      {"waits", [] { Pass(SaveServices::pause + 1); }},
      {"answers", [this] { Answer(); }},
      {"answers", [this] { Answer(); }},
      {"saves", [] { Service().TrySave(true); }},
      {"plays elsewhere", [this] { PlayElsewhere(); }},
      {"gets a new link", [this] { Break(); }},
      {"is killed", [this] { Start(); }},
      {"is installed anew", [this] { InstallAnew(); }},
  };
  for (uint32_t run = 1; run <= 60; run++) {
    Engine::LogCapture log;
    chance.seed(run);
    Engine::ThePreferences().RemoveAll();
    atGateway.clear();
    furthest = 0;
    lies = longLie;
    hasAccount = false;
    hasAnotherDevice = run % 2 == 0;
    Start();
    std::string story;
    for (int32_t i = 0; i < 100; i++) {
      const Event& event = events[Draw(std::size(events))];
      story += std::string(event.name) + ", ";
      event.happens();
      ASSERT_GE(FurthestThatIsLeft(), furthest) << "run " << run << ": " << story;
    }
  }
}

}  // namespace
}  // namespace HotFix_Project::VQD
