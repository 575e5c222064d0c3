// Halves that are never both well: a device on which the program is killed, put to sleep and installed anew, and
// either a gateway that lies, repeats itself and falls silent, or another device of the player's. Whatever they do, and
// in whatever order, the furthest island that he has had lies at the gateway or on this device.
#include <set>

#include "engine/device/Preferences.h"
#include "gateway/login/LoginMgr.h"
#include "map/flow/MapDebugUtils.h"
#include "tests/offline/save/Twin.h"

namespace HotFix_Project::VQD {
namespace {

// The test's side of the bargain: atGateway is what the gateway stores, and furthest is the
// greatest number of lands that he has had anywhere. Events change both as well as the device, and
// FurthestThatIsLeft must not fall below furthest.
class Storm : public Sync {
 protected:
  Storm() {
    gateway.Answer<cspb::HeartBeatReq>([this](const cspb::HeartBeatReq&) {
      heartbeats++;
      return IMessage();
    });
  }

  // The device

  void Start() {
    // A start is also how the program is killed: nothing is saved first, and an open question and
    // the waiting requests are lost.
    question = nullptr;
    SimulationDataCenter::Instance().isPlaying = false;
    if (!Common::GameServer::IsConnected()) Connect();
    ForgetRequests();
    // True at the first start of a run only, since the exchange sets hasAccount at the same time.
    Logic::LoginMgr::Instance().isFirstLogin = !std::exchange(hasAccount, true);
    MapDebugUtils::SimulationLogin(401, "42", false);
  }
  void Conquer() {
    if (!SimulationDataCenter::Instance().isPlaying || Data().IsClosed()) return;
    // The number of lands so far is the next land's index: with 3 lands the new one is 3, and
    // furthest becomes 4.
    const auto land = static_cast<int32_t>(Record().landList.Count());
    Record().landList.Set(Engine::ToText(land), Schema::New(LandCacheData{.landIndex = land}));
    SaveUtils::GMGold(SaveUtils::ShownGold() + 10);
    Data().SaveOfficleLastTime();
    furthest = std::max(furthest, land + 1);
  }
  void Answer() {
    if (!question) return;
    // Taken out before it is answered, so that a question which the answer brings up is not wiped
    // out afterwards.
    auto asked = std::exchange(question, nullptr);
    (Draw(2) ? asked->onOk : asked->onClose)();
    if (Engine::IsRestartWanted()) Start();
  }
  void InstallAnew() {
    // Removing the preferences takes all copies on this device away, so it may happen only while
    // the gateway has the furthest island.
    if (Lands(atGateway) < furthest) return;  // he would throw it away himself
    Data().Close();
    Engine::ThePreferences().RemoveAll();
    lies = longLie;
    Start();
  }
  // He plays on there with what the gateway has, once all that this device has decided has come there.
  void PlayElsewhere() {
    if (!hasAnotherDevice) return;
    // The heartbeat is sent after the device's requests, so once it is counted they have come in,
    // too. Serving may cause new ones, hence the loop until none is waiting.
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
    // An answer may not replace the island while he plays on it, so the gold has to be the same
    // after all requests are served.
    const int64_t gold = Record().gold;
    while (Requests() > 0) {
      const cspb::SyncDataReq request = NextRequest();
      const std::string before = atGateway;
      // Stored before the answer is chosen, so a save can reach the gateway although the device
      // hears nothing, or something wrong, about it.
      if (!request.isRead) atGateway = request.data;
      // With another device the gateway is honest. Otherwise one answer in eight is silence, one
      // is broken JSON, two say that there is nothing, one is the record from before this request,
      // one comes twice and two are right.
      switch (hasAnotherDevice ? 7 : Draw(8)) {
        case 0:
          break;
        case 1:
          Sync::Answer("{");
          break;
        // Only a read uses up one of the lies, as a write does not get as far as the count. They
        // begin at one less than enoughDenials, and once they are used up a read gets the truth.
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

  // Reads both forms: the gateway's record has its lands in an array called blocks, the device's
  // save has them as members of landList.
  static int32_t Lands(const std::string& record) {
    if (record.empty()) return 0;
    const Json json = Json::Parse(record);
    return static_cast<int32_t>(json.Has("blocks") ? json["blocks"].Items().size()
                                                   : json["landList"].Members().size());
  }
  int32_t FurthestThatIsLeft() const {
    const Engine::Preferences& stored = Engine::ThePreferences();
    int32_t lands = std::max(Lands(atGateway), Lands(stored.GetText("VQD_401_42")));
    std::string kept = "VQD_401_42_kept";
    // The copies are called kept, kept2, kept3 and so on, and the search ends at the first name
    // that is missing.
    for (int32_t number = 2; stored.Has(kept); number++) {
      lands = std::max(lands, Lands(stored.GetText(kept)));
      kept = "VQD_401_42_kept" + Engine::ToText(number);
    }
    return lands;
  }

  static constexpr int32_t longLie = SaveServices::enoughDenials - 1;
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
  // Events that stand here twice are twice as likely: two draws in twelve conquer a land, one
  // installs the game anew.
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
  for (uint32_t run = 1; run <= 15; run++) {
    Engine::LogCapture log;
    // The run's number is the seed, so a run that fails draws the same numbers again.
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
      // Noted before it happens, so the story in a failure ends with the event that caused it.
      story += std::string(event.name) + ", ";
      event.happens();
      ASSERT_GE(FurthestThatIsLeft(), furthest) << "run " << run << ": " << story;
    }
  }
}

// One device, and a gateway that stores what it is sent, but writes its lists in an order of its own, has a clock of its
// own and rounds the gold. Links break, answers are lost, and the program is killed at any moment.
class Month : public Devices {
 protected:
  Month() {
    gateway.Answer<cspb::SyncDataReq>([this](const cspb::SyncDataReq& request) -> IMessage {
      std::lock_guard lock(mutex);
      // The record is taken in even when the answer is then dropped, as every sixteenth is. The
      // device can't tell that from a save that never arrived.
      if (!request.isRead) twin = InItsOwnWay(Json::Parse(request.data));
      if (++answers % 16 == 0) return nullptr;
      return cspb::SyncDataAck{.data = twin};
    });
  }
  // Changes the form but none of the deeds: the lists are reversed, the time becomes 77, and gold
  // of 1234 becomes 1230. The device must still know its own island in it.
  static std::string InItsOwnWay(Json record) {
    for (const char* list : {"blocks", "soldiers", "resources", "fogBlocks"}) {
      std::vector<Json> entries = record[list].Items();
      std::ranges::reverse(entries);
      record.Set(list, Json::Array(entries));
    }
    record.Set("offlineTime", 77);
    record.Set("coin", record["coin"].AsInt64() / 10 * 10);
    return record.Write();
  }

  uint32_t answers = 0;
};

TEST_F(Month, WhoHasOneDeviceIsNeverAskedAndLosesNothing) {
  int32_t lands = 0;
  struct Event {
    const char* name;
    std::function<void()> happens;
  };
  const Event events[] = {
      {"conquers", [&] { Conquer(++lands); }},
      {"earns", [this] { SaveUtils::GMGold(Record().gold + Draw(1000)); }},
      {"gathers", [] { Data().UpdateResPointTime(7, Data().GetResPointTime(7) + 60, false); }},
      {"collects", [] { Data().UpdateResPointTime(7, 0, true); }},
      {"loses the link", [this] { gateway.CutAll(); }},
      {"gets a link", [this] { Common::GameServer::IsConnected() ? void() : Reconnect(); }},
      {"waits", [] { Pass(SaveServices::pause + 1); }},
      {"plays for ten minutes", [] { Frame(SaveServices::syncDataTime); }},
      {"pauses", [] { Service().Save(); }},
  };
  Engine::LogCapture log;
  std::string story;
  for (int32_t day = 0; day < 30; day++) {
    story += "\nstarts, ";
    Start("phone", Draw(8) > 0);
    Data().AddResPoint(7, 5, true);
    // Counts down to and including 0, so a day has 1 to 20 events, each followed by 1 to 4 frames.
    for (int32_t i = Draw(20); i >= 0; i--) {
      const Event& event = events[Draw(std::size(events))];
      story += std::string(event.name) + ", ";
      event.happens();
      for (int32_t frames = Draw(4); frames >= 0; frames--) Frame();
      ASSERT_FALSE(question) << story;
      ASSERT_EQ(static_cast<int32_t>(Record().landList.Count()), lands) << story;
    }
    // About half of the days end properly. The others are cut off by the next start.
    if (Draw(2)) End();
  }
}

// Two devices, and a gateway that is well. Whatever he has won he can still come to, unless he has left it twice himself.
class TwoDevices : public Devices {
 protected:
  using Deeds = std::set<int64_t>;  // lands by the moment when they were won, and chests by what they hold

  // Takes the gateway's form and the device's form alike. The sets can be compared because a land
  // goes by the moment it was won and not by its index, which both devices may have given to
  // different lands.
  static void Add(const Json& save, Deeds& deeds) {
    for (const Json& land : save["blocks"].Items()) deeds.insert(land["occupiedTime"].AsInt64());
    for (const Json& chest : save["boxs"].Items()) deeds.insert(chest["reward"].AsInt64());
    for (const auto& [index, land] : save["landList"].Members()) deeds.insert(land["occupiedTime"].AsInt64());
    for (const auto& [index, chest] : save["chestList"].Members()) deeds.insert(chest["reward"].AsInt64());
  }
  // Only the size of the stored number counts here, so a negative one stands for as many islands
  // as a positive one.
  static int32_t IslandsLeft() { return std::abs(Engine::ThePreferences().GetInt("IslandLeft_401_42")); }
  static Deeds DeedsAt(const std::string& key) {
    Deeds deeds;
    const std::string text = Engine::ThePreferences().GetText(key);
    if (!text.empty()) Add(Json::Parse(text), deeds);
    return deeds;
  }
  // The first copy has no number in its name; from the second on it follows: kept, kept2, kept3.
  static Deeds DeedsKept(int32_t number) {
    return DeedsAt("VQD_401_42_kept" + (number > 1 ? Engine::ToText(number) : ""));
  }
  // On the device that runs: what he plays, and what is still to be offered to him.
  static Deeds DeedsHere() {
    Deeds deeds = DeedsAt("VQD_401_42");
    deeds.merge(DeedsAt("VQD_1_42"));
    for (int32_t number = 1; number <= IslandsLeft(); number++) deeds.merge(DeedsKept(number));
    return deeds;
  }
  Deeds AllDeeds() {
    Deeds deeds = DeedsHere();
    deeds.insert(elsewhere.begin(), elsewhere.end());
    Add(AtGateway(), deeds);
    return deeds;
  }

  Deeds elsewhere;  // on the device that does not run
};

TEST_F(TwoDevices, LoseNothingThatHeHasNotLeftTwice) {
  Deeds done;
  int32_t device = 0;
  int64_t chests = 0;
  std::string story;
  auto start = [&] {
    const bool hasLink = Draw(4) > 0;
    story += "\nstarts " + Engine::ToText(device) + (hasLink ? ", " : " without a link, ");
    Start(("device" + Engine::ToText(device)).c_str(), hasLink);
    Data().AddResPoint(7, 5, true);
  };
  auto answer = [&] {
    if (!question) return;
    const int32_t before = IslandsLeft();
    const bool goes = Draw(2);
    story += goes ? "goes, " : "stays, ";
    auto asked = std::exchange(question, nullptr);
    (goes ? asked->onOk : asked->onClose)();
    if (IslandsLeft() < before) {
      // Fewer islands left means that the one with the highest number was turned down once more.
      // Its deeds are no longer owed to him, except those that this device still has elsewhere.
      // With 2 before and 1 now, that is kept2, whose text is read after the answer.
      const Deeds here = DeedsHere(), left = DeedsKept(before);
      std::erase_if(done, [&](int64_t deed) { return left.contains(deed) && !here.contains(deed); });
    }
    // Comes last, since a start may change the saves that were just compared.
    if (Engine::IsRestartWanted()) start();
  };
  struct Event {
    const char* name;
    std::function<void()> happens;
  };
  const Event events[] = {
      {"conquers",
       [&] {
         const auto land = static_cast<int32_t>(Record().landList.Count());
         Conquer(land + 1);
         done.insert(Record().landList.Get(Engine::ToText(land))->occupiedTime);
       }},
      {"finds a chest",
       [&] {
         // Each chest of a run holds one more than the last, so its reward alone tells it from the
         // others on both devices.
         Data().AddChest(static_cast<int32_t>(Record().chestList.Count()), ++chests);
         done.insert(chests);
       }},
      {"plays for ten minutes",
       [] {
         Frame(SaveServices::syncDataTime);
         Data().UpdateResPointTime(7, Data().GetResPointTime(7) + SaveServices::syncDataTime, true);
       }},
      {"answers", answer},
      {"takes the other device",
       [&] {
         Draw(3) ? End() : Kill();
         // Read after the device has stopped and before the other one starts, while its
         // preferences are still the open ones.
         elsewhere = DeedsHere();
         device = 1 - device;
         start();
       }},
  };
  for (uint32_t run = 1; run <= 15; run++) {
    Engine::LogCapture log;
    chance.seed(run);
    GoBackTo("");
    // Both devices are emptied, as a save from the run before would bring in deeds that nobody did
    // in this one.
    for (const char* name : {"device0", "device1"}) {
      Engine::ThePreferences().Open(folder / name);
      Engine::ThePreferences().RemoveAll();
    }
    elsewhere = done = {};
    story = "run " + Engine::ToText(run);
    start();
    for (int32_t i = 0; i < 60; i++) {
      const Event& event = events[Draw(std::size(events))];
      story += std::string(event.name) + ", ";
      event.happens();
      for (int32_t frames = 0; frames < 5; frames++) Frame();
      // Both are sets and therefore sorted, as includes requires. AllDeeds may hold more than
      // done, such as deeds that he has given up, but nothing in done may be missing.
      ASSERT_TRUE(std::ranges::includes(AllDeeds(), done)) << story;
    }
  }
}

}  // namespace
}  // namespace HotFix_Project::VQD
