// The server's world while its server doesn't do its part: whoever touches something is told within the time that a
// request has, nothing goes on turning, every screen has a way back, and he has what the server says. TOUCHES=1500
// SEED=5 ./test entry/troubles touches more, and goes another way.
#include "config/ItemTables.h"
#include "features/login/PanelID.h"
#include "schema/RecordJson.h"
#include "schema/messages/envelopes.h"
#include "schema/records.h"
#include "tests/entry/ServerWorldClient.h"
#include "tests/entry/Wanderer.h"

namespace HotFix_Project {
namespace {

using Reply = StandIns::GameServer::Reply;

// Both are called around each touch, and end has to undo whatever begin has set, or the next touch
// would start with a server that is already at fault.
struct Fault {
  const char* name;
  void (*begin)(StandIns::GameServer& server);
  void (*end)(StandIns::GameServer& server);
};

void AnswerAsUsual(StandIns::GameServer& server) { server.AnswerAll({}); }
const Fault faults[] = {
    {"silence", [](auto& server) { server.AnswerAll([](auto&) { return std::nullopt; }); }, &AnswerAsUsual},
    {"lateness", [](auto& server) { server.HoldAnswers(true); },
     [](auto& server) { server.HoldAnswers(false); }},
    {"a refusal without a word",
     [](auto& server) {
       server.AnswerAll([](auto&) { return Reply{Game::Protocols::BizReqError{.code = 7}}; });
     },
     &AnswerAsUsual},
    {"a cut",
     [](auto& server) {
       server.AnswerAll([&server](auto&) {
         server.CutAll();
         return std::nullopt;
       });
     },
     &AnswerAsUsual},
};

// Touches each button while the server has its fault, and once more for what it leads to.
class Customer : Wanderer {
 public:
  Customer(StandIns::GameServer& server, const StandIns::World& world, const Fault& fault,
           Engine::Vector2Int home)
      : Wanderer(home, [home] { return PlacesAround(home); }, {}),
        server(server),
        world(world),
        fault(fault) {}

  void Visit() {
    Arrive();
    const uint64_t touches = NumberFrom("TOUCHES", 40);
    for (uint64_t touch = 1, way = 0; touch <= touches; touch++) {
      // Counts the rounds that are left before he sets out elsewhere. It starts at 0, so the first
      // round sets out; with 5 in it, that round and five more belong to the same outing. Taking
      // one from 0 wraps around, but the value is replaced at once.
      if (way-- == 0) {
        GoBack();
        SetOut();
        way = 5 + Chance(12);
      }
      std::vector<Engine::Object*> buttons = Buttons();
      buttons.empty() ? LookOn() : Try(Choose(std::move(buttons)));
    }
    GoBack();
    Leave();
  }

 private:
  void Try(const Engine::Object& button) {
    // Path and place are taken before the touch, because the button may be gone after it.
    const std::string path = WayTo(button);
    const Engine::Vector2 place = PlaceOf(button);
    LookOn(1);  // no quick second tap
    if (Engine::PickAt(place).object != &button) return;
    notices.clear();
    const Sighting before = Look();
    const int32_t asked = Game::Net::NetworkManager::Instance().LastRequest();
    fault.begin(server);
    Touch({place});
    Pass(0.1);
    // Only a touch that has sent a request must be followed by a word; another one may rightly
    // show nothing.
    if (Game::Net::NetworkManager::Instance().LastRequest() != asked) {
      SCOPED_TRACE(path);
      AwaitAWord(before);
    }
    fault.end(server);
    // A link that ends without a word is missed after 20 seconds.
    auto has = [] { return Owned(*PlayerGameInfo::Instance().PlayerData()); };
    auto hasWhatTheServerSays = [&] { return has() == OwnedAtTheServer(); };
    // Thirty seconds leave room for those 20. What is still missing then may come once he has
    // returned to the server, so the same wait follows again.
    Run(hasWhatTheServerSays, 30);
    ComeBackToTheServer();
    Run(hasWhatTheServerSays, 30);
    EXPECT_EQ(has(), OwnedAtTheServer()) << path;
  }

  // A panel that has opened or closed, or a camera that has moved, counts as an answer too, even
  // without a notice.
  struct Sighting {
    Panels panels;
    Engine::Vector3 camera;
    bool operator==(const Sighting&) const = default;
  };
  static Sighting Look() { return {OpenPanels(), MapManager::Instance().cameraCtrl->GetCameraPos()}; }

  void AwaitAWord(const Sighting& before) {
    constexpr double patience = 22, longFrame = 0.1;
    // The condition never holds, so the whole patience is used up before anything is judged.
    Run([] { return false; }, patience, longFrame);
    EXPECT_TRUE(!notices.empty() || Look() != before) << "he is told nothing";
    EXPECT_FALSE(std::ranges::count(notices, "")) << "he is told a word without letters";
    const Engine::Object* wheel = Engine::Object::FindInScene("LateAnswer(Clone)");
    EXPECT_FALSE((wheel && wheel->IsActiveInScene()) || IsOpen(PanelID::WaitingPanel))
        << "it goes on turning";
    // He goes back until only the map is left or the reconnect panel is open, in at most 12 steps.
    // A failed ASSERT leaves only this method, so Try still ends the fault.
    for (int32_t times = 0; times < 12 && !IsOpen(PanelID::ReconnectPanel) && !BesidesTheMap().empty();
         times++) {
      ASSERT_TRUE(PanelManager::Instance().AnswerBackKey()) << "there is no way back";
      LookOn();
    }
  }

  // Things of a newer game the client leaves out.
  using Amounts = std::map<std::string, std::string>;
  static Amounts Owned(const Game::Protocols::MPlayerData& player) {
    const Engine::Json all = Schema::ToJson(player);
    Amounts owned;
    // An amount of 0 is left out, so that a currency at 0 equals one that isn't listed:
    // {"1":50,"2":0} gives only "currency 1" with "50".
    for (const auto& [currency, amount] : all["currencyModule"]["currencyMap"]["datas"].Members())
      if (amount.AsInt64() != 0) owned["currency " + currency] = amount.AsText();
    for (const auto& [bag, things] : all["bagModule"]["bags"]["datas"].Members())
      for (const auto& [id, thing] : things["items"]["datas"].Members())
        if (Game::Meta::MetaItem::Get(thing["metaId"].AsInt())) owned[id] = thing["count"].AsText();
    return owned;
  }
  Amounts OwnedAtTheServer() const {
    Amounts owned;
    // The lambda fills a local variable, so this relies on Run being finished when it returns.
    server.Run([&] { owned = Owned(world.player); });
    return owned;
  }

  StandIns::GameServer& server;
  const StandIns::World& world;
  const Fault& fault;
};

class FaultyServer : public ServerWorldClient, public testing::WithParamInterface<Fault> {};

TEST_P(FaultyServer, LeavesNobodyWaiting) {
  EnterMap();
  const MapCityData& city = *GameData::Instance().MapSceneData->MainCityData;
  Customer(server, world, GetParam(), {city.X, city.Y}).Visit();
}
// The names of test parameters may hold only letters, digits and underscores, so "a cut" becomes
// "a_cut".
INSTANTIATE_TEST_SUITE_P(World, FaultyServer, testing::ValuesIn(faults),
                         [](const auto& info) { return Engine::Replace(info.param.name, " ", "_"); });

}  // namespace
}  // namespace HotFix_Project
