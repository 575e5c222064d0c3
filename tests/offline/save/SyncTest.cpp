// The save's twin at the gateway, whatever becomes of the answers.
#include "Code/Framework/core/ThreadMgr.h"
#include "Code/Framework/core/Tick.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "engine/program/Program.h"
#include "gateway/link/EventMgr.h"
#include "gateway/link/GameServer.h"
#include "gateway/link/MessageMgr.h"
#include "gateway/messages/CspbTypes.h"
#include "net/ServerConfig.h"
#include "net/gateway/NetConnector.h"
#include "schema/cspb.h"
#include "tests/net/Links.h"
#include "tests/offline/save/Player.h"
#include "tools/standins/Gateway.h"
#include "ui/dialogs/AlertPanel.h"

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

  ~Sync() override { gateway.ForgetAnswers(); }  // what is on its way finds nobody who notes it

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
  Json sent = Json::Parse(NextRequest().data), received = Json::Parse(otherSave);
  EXPECT_EQ(sent["soldiers"][0], received["soldiers"][0]);
  for (const char* same : {"coin", "material", "level", "exp", "boxs", "fogBlocks", "resources"})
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
    Json corrected = Json::Parse(NextRequest().data);
    corrected.Set("coin", 4321);
    change.meanwhile();
    const int64_t gold = SaveUtils::ShownGold();
    const int32_t energy = Record().energy;
    const int64_t gathered = Data().GetResPointTime(7);
    answered = 0;
    Answer(corrected.Write());
    EXPECT_EQ(answered, 1) << "whoever waits goes on in any case";
    EXPECT_EQ(Record().gold, change.isTaken ? 4321 : gold);
    EXPECT_EQ(SaveUtils::ShownGold(), Record().gold);
    EXPECT_EQ(Record().energy, energy);
    EXPECT_EQ(Data().GetResPointTime(7), gathered);
  }
}

// The player of 36 lands, and what a gateway may make of him.
TEST_F(Sync, AWrongAnswerCostsThePlayerNothing) {
  for (int32_t land = 0; land < 36; land++)
    Record().landList.Set(Engine::ToText(land), Schema::New(LandCacheData{.landIndex = land}));
  Record().cityLevel = 3;
  Data().SaveOfficleLastTime();
  Connect();
  const std::string empty =
      R"({"offlineTime":9999999999999,"ap":1,"coin":0,"blocks":[],"soldiers":[],"boxs":[],"fogBlocks":[{"ID":45}],)"
      R"("barracksLevel":1,"resources":[]})";
  const std::string answers[] = {"", "{", "null", "7", R"({"barracksLevel":1})", empty, otherSave};
  for (bool isRead : {true, false}) {
    for (const std::string& answer : answers) {
      SCOPED_TRACE((isRead ? "read: " : "upload: ") + answer);
      ASSERT_TRUE(LogIn()) << "a player who is known here";
      Engine::LogCapture log;
      answered = 0;
      Service().SaveToServer(isRead, onAnswer, false);
      NextRequest();
      Answer(answer);
      EXPECT_EQ(answered, 1);
      EXPECT_EQ(Record().landList.Count(), 36u);
      EXPECT_EQ(Record().gold, 1000);
      if (!isRead) continue;
      EXPECT_EQ(Json::Parse(NextRequest().data)["blocks"].Items().size(), 36u)
          << "the gateway gets the better copy";
      Answer("");
    }
  }
}

TEST_F(Sync, OfTwoCopiesTheFurtherOneIsPlayedAndTheOtherOneKept) {
  Data().SaveOfficleLastTime();
  Record().unlockFogBlock.Clear();
  Record().unlockFogBlock.Add("45", 1);
  Data().SaveNow();
  ASSERT_TRUE(LogIn());
  Connect();
  Service().SaveToServer(true, onAnswer, false);
  NextRequest();
  Answer(otherSave);
  EXPECT_EQ(Record().gold, 4321);
  EXPECT_EQ(Json::Parse(Engine::ThePreferences().GetText(std::string(key) + "_kept"))["gold"].AsInt(), 1000);
}

TEST_F(Sync, APlayerWhoIsNewToTheDeviceNeverReplacesATwinThatNobodyHasSeen) {
  Connect();
  Service().SaveToServer(true, onAnswer, false);
  NextRequest();
  Engine::LogCapture log;
  Answer("{");
  Pass(SaveServices::patience + 1);
  EXPECT_EQ(answered, 1) << "he needn't wait for ever";
  Service().TrySave(true);
  EXPECT_EQ(Requests(), 0u);
  Pass(SaveServices::pause);
  EXPECT_TRUE(NextRequest().isRead) << "it is asked for again";
}

struct LateTwin {
  const char* name;
  bool goesThere;
};
TEST_F(Sync, ATwinThatComesLateNeverChangesTheIslandThatStands) {
  for (const LateTwin& choice : {LateTwin{"stay", false}, LateTwin{"go", true}}) {
    SCOPED_TRACE(choice.name);
    std::shared_ptr<AlertPanelOpenData> question;
    Frame::ModuleEventManager::AddEvent(
        Frame::ClassKey<ME_AlertPopup>(),
        [&](const Frame::Notification& heard) {
          question = (*std::any_cast<const ME_AlertPopup*>(&heard.body))->openData;
        },
        "test");
    Engine::ThePreferences().RemoveAll();
    LogIn();
    Record().unlockFogBlock.Clear();
    Connect();
    Service().SaveToServer(true, onAnswer, false);
    NextRequest();
    SimulationDataCenter::Instance().isPlaying = true;  // after a while without an answer
    SaveUtils::GMGold(77);
    Answer(otherSave);
    EXPECT_EQ(Record().gold, 77);
    ASSERT_TRUE(question);
    Service().TrySave(true);
    EXPECT_EQ(Requests(), 0u) << "neither copy is lost before he has chosen";

    (choice.goesThere ? question->onOk : question->onClose)();
    EXPECT_EQ(Engine::IsRestartWanted(), choice.goesThere);
    if (choice.goesThere) LogIn();  // the program starts again
    EXPECT_EQ(Record().gold, choice.goesThere ? 4321 : 77);
    EXPECT_EQ(Json::Parse(Engine::ThePreferences().GetText(std::string(key) + "_kept"))["gold"].AsInt(),
              choice.goesThere ? 77 : 4321);
    if (!choice.goesThere) {
      EXPECT_EQ(Json::Parse(NextRequest().data)["coin"].AsInt(), 77);
    }
    SimulationDataCenter::Instance().isPlaying = false;
    Frame::ModuleEventManager::RemoveEvent(Frame::ClassKey<ME_AlertPopup>(), "test");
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
  Answer("{");  // no record, which changes nothing
  EXPECT_EQ(done, std::vector{1});
  Answer(otherSave);
  EXPECT_EQ(done, (std::vector{1, 2}));
  EXPECT_EQ(Json::Parse(NextRequest().data)["coin"].AsInt(), 4321);
  Answer(otherSave);
  EXPECT_EQ(done, (std::vector{1, 2, 3}));
  Answer(otherSave);  // that nobody asked for
  EXPECT_EQ(done, (std::vector{1, 2, 3}));
}

TEST_F(Sync, AnAnswerThatComesTwiceTakesNoGoldBack) {
  Connect();
  PlayerGameData& player = *SimulationDataCenter::Instance().playerGameData;
  player.SaveCurrencyData(100);
  Service().SaveToServer(false, nullptr, false);
  const std::string first = NextRequest().data;
  Answer(first);
  player.SaveCurrencyData(200);
  Service().SaveToServer(false, onAnswer, false);
  Answer(first);
  EXPECT_EQ(player.playerCacheData.gold, 200);
  EXPECT_EQ(answered, 0) << "this one is still to come";
  Answer(NextRequest().data);
  EXPECT_EQ(player.playerCacheData.gold, 200);
  EXPECT_EQ(answered, 1);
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
    if (isRead) NextRequest();  // the gateway's copy is brought up to date at once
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
  EXPECT_EQ(answered, 0) << "that would be the end of a save that only didn't come";
  Service().SaveToServer(true, onAnswer, false);
  NextRequest();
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
