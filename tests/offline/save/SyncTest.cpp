// The save's twin at the gateway, whatever becomes of the answers.
#include "engine/base/Json.h"
#include "gateway/link/EventMgr.h"
#include "gateway/link/GameServer.h"
#include "gateway/link/MessageMgr.h"
#include "gateway/messages/CspbTypes.h"
#include "net/ServerConfig.h"
#include "net/gateway/NetConnector.h"
#include "schema/cspb.h"
#include "services/sdk/ThreadMgr.h"
#include "tests/net/Links.h"
#include "tests/offline/save/Player.h"
#include "tools/standins/Gateway.h"

namespace HotFix_Project::VQD {
namespace {

using Client::TEventType, Common::EventMgr, Engine::Json;

class Sync : public Player {
 protected:
  Sync() : gateway(KeyFolder()) {
    HotFix_Project::TheServerConfig().gatewayPublicKey = gateway.PublicKey();
    QVW::NetMgr::Init();
    QVW::ThreadMgr::Init();
    Engine::Loop().Add(Engine::Stage::PostedResults, [] {
      QVW::NetMgr::FixedUpdate();
      QVW::ThreadMgr::FixedUpdate();
    });
    CspbTypes_struct::Initlize();
    EventMgr::Initialize();
    Common::MessageMgr::Init();
    Common::GameServer::Init();
    gateway.Answer<cspb::SyncDataReq>([this](const cspb::SyncDataReq& request) {
      std::lock_guard lock(mutex);
      requests.push_back(request);
      return IMessage();
    });
    EventMgr::RegisterEvent(
        TEventType::TryReconnect, [this](const auto&) { callsForALink++; }, this);
    LogIn();
  }

  bool Await(const std::function<bool()>& condition) {
    for (int32_t i = 0; i < 20000; i++) {
      if (condition()) return true;
      Frame(0.001);
      std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
    return false;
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
  static SaveServices& Service() { return SimulationDataCenter::Instance().SaveSer(); }

  StandIns::Gateway gateway;
  std::mutex mutex;
  std::deque<cspb::SyncDataReq> requests;
  int32_t callsForALink = 0, answered = 0;
  const std::function<void()> onAnswer = [this] { answered++; };
};

const std::string otherSave =
    R"({"offlineTime":5000,"syncTime":0,"ap":90,"coin":4321,"material":6,"blocks":[{"metaID":13,"gridIndex":9,)"
    R"("occupiedTime":7},{"metaID":14,"gridIndex":9,"occupiedTime":8}],"soldiers":[{"metaID":102,"gridIndex":9,)"
    R"("hp":50},null],"level":3,"exp":12,"boxs":[{"reward":40,"gridIndex":8}],"fogBlocks":[{"ID":45,"unlockID":1}],)"
    R"("barracksLevel":2,"resources":[{"metaID":5,"gridIndex":7,"occupiedTime":1,"cumulativeTime":33}],)"
    R"("adPlayCount":99,"check":null})";

TEST_F(Sync, ReadsTheSaveOfAPlayerWhoIsNewToTheDevice) {
  Connect();
  Service().SaveToServer(true, onAnswer, true);
  cspb::SyncDataReq request = NextRequest();
  EXPECT_TRUE(request.isRead);
  EXPECT_EQ(request.data, "");
  Answer(otherSave);
  EXPECT_EQ(answered, 1);
  EXPECT_EQ(SaveUtils::ShownGold(), 4321);
  EXPECT_EQ(
      Stored(),
      R"({"adPlayCount":5,"cityLevel":2,"playerLevel":3,"officleLastTime":5000,"playerExp":12,"energy":30,)"
      R"("gold":4321,"material_1":6,"shipDialogueList":[],"soldierList":{"9":{"metaId":102,"hp":50,)"
      R"("landIndex":9}},"landList":{"9":{"metaId":14,"landIndex":9,"occupiedTime":8}},"resList":{"7":)"
      R"({"metaId":5,"landIndex":7,"occupiedTime":1,"cumulativeTime":33}},"chestList":{"8":{"reward":40,)"
      R"("landIndex":8}},"guideLandList":[],"unlockFogBlock":{"45":1},"villageTapCount":0,"caveTapCount":0,)"
      R"("goldMineTapCount":0,"check":{}})");

  // What goes back is what came.
  Service().SaveToServer(false, nullptr, false);
  Json sent = Json::Parse(NextRequest().data), received = Json::Parse(otherSave);
  EXPECT_EQ(sent["soldiers"][0], received["soldiers"][0]);
  for (const char* same : {"coin", "material", "level", "exp", "boxs", "fogBlocks", "resources", "check"})
    EXPECT_EQ(sent[same].Write(), received[same].Write()) << same;
}

TEST_F(Sync, AnswersToUploadsNeverTakeBackWhatThePlayerDid) {
  Connect();
  struct Case {
    const char* name;
    std::function<void()> meanwhile;
    bool isTaken;
  };
  const Case cases[] = {
      {"nothing", [] {}, true},
      {"a purchase", [] { SaveUtils::Train(nullptr, 80); }, false},
      {"a chest", [] { Data().AddChest(77, 5); }, false},
      {"gathering goes on", [] { Data().UpdateResPointTime(7, 99, true); }, true},
      {"energy is the device's own", [] { SaveUtils::SaveActionPoint(3); }, true},
  };
  for (const Case& change : cases) {
    SCOPED_TRACE(change.name);
    SaveUtils::GMGold(500);
    Data().AddResPoint(7, 5, true);
    Record().energy = 11;
    Service().SaveToServer(false, onAnswer, false);
    NextRequest();
    change.meanwhile();
    const int64_t gold = SaveUtils::ShownGold();
    const int32_t energy = Record().energy;
    const int64_t gathered = Data().GetResPointTime(7);
    answered = 0;
    Answer(otherSave);
    EXPECT_EQ(answered, 1) << "whoever waits goes on in any case";
    EXPECT_EQ(Record().gold, change.isTaken ? 4321 : gold);
    EXPECT_EQ(SaveUtils::ShownGold(), Record().gold);
    EXPECT_EQ(Record().energy, energy);
    EXPECT_EQ(Data().GetResPointTime(7), gathered);
  }
}

TEST_F(Sync, EachAnswerBelongsToItsOwnRequest) {
  Connect();
  std::vector<int32_t> done;
  Service().SaveToServer(
      false, [&] { done.push_back(1); }, false);
  Service().SaveToServer(
      true, [&] { done.push_back(2); }, false);
  Service().SaveToServer(
      false, [&] { done.push_back(3); }, false);
  EXPECT_FALSE(NextRequest().isRead);
  EXPECT_TRUE(NextRequest().isRead);
  EXPECT_EQ(Requests(), 0u) << "what the device has must not replace what is still to be read";
  Answer("{");  // no record: ignored
  EXPECT_EQ(done, std::vector<int32_t>());
  Answer(otherSave);
  EXPECT_EQ(done, std::vector{2});
  EXPECT_EQ(Json::Parse(NextRequest().data)["coin"].AsInt(), 4321);
  Answer(otherSave);
  EXPECT_EQ(done, (std::vector{2, 3}));
  Answer(otherSave);  // that nobody asked for
  EXPECT_EQ(done, (std::vector{2, 3}));
}

TEST_F(Sync, ALoginSurvivesALinkThatIsDownOrBreaks) {
  for (bool isRead : {true, false}) {
    SCOPED_TRACE(isRead ? "reads" : "sends");
    answered = callsForALink = 0;
    Service().SaveToServer(isRead, onAnswer, true);
    ASSERT_TRUE(Await([&] { return callsForALink == 1; }));
    Connect();
    EventMgr::FireEvent(TEventType::ReconnectSuccess);
    EXPECT_EQ(NextRequest().isRead, isRead);
    Reconnect();
    EXPECT_EQ(NextRequest().isRead, isRead);
    EXPECT_EQ(answered, 0);
    Answer(otherSave);
    EXPECT_EQ(answered, 1);
    Reconnect();
    EXPECT_FALSE(NextRequest().isRead) << "from now on a new link brings the save up to date";
    EXPECT_EQ(Requests(), 0u);
    gateway.CutAll();
    ASSERT_TRUE(Await([] { return !Common::GameServer::IsConnected(); }));
  }
}

TEST_F(Sync, AnAccountWithoutASaveBeginsAnew) {
  Connect();
  Service().SaveToServer(true, onAnswer, false);
  NextRequest();
  Engine::LogCapture log;
  Answer("");
  EXPECT_EQ(answered, 1);
  EXPECT_EQ(SaveUtils::ShownGold(), 1000);
}

TEST_F(Sync, TheSaveTravelsEveryTenMinutes) {
  Connect();
  Engine::Time().maximumDelta = 1000;
  Service().SyncDataTimer();
  Service().SyncDataTimer();
  Record().check = R"({"spent":3})";
  Frame(599);
  Frame(0.5);
  EXPECT_EQ(Requests(), 0u);
  Frame(1);
  EXPECT_EQ(Json::Parse(NextRequest().data)["check"].Write(), R"({"spent":3})");
  EXPECT_EQ(Requests(), 0u);
  EXPECT_EQ(Record().check, "{}");
}

}  // namespace
}  // namespace HotFix_Project::VQD
