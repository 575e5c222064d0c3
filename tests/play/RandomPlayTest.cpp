// Somebody who touches whatever there is, for hours, while links break and the program ends in every way.
#include <cstdlib>
#include <iostream>
#include <mutex>
#include <random>

#include "engine/base/Json.h"
#include "engine/device/Preferences.h"
#include "map/draw/MapObjPool.h"
#include "schema/RecordJson.h"
#include "schema/cspb.h"
#include "tests/engine/device/TemporaryFolder.h"
#include "tests/net/GatewayLink.h"
#include "tests/play/Hands.h"

namespace HotFix_Project::VQD {
namespace {

using Engine::Json, Engine::Ref;

// One run of the program, with a link to the gateway.
class Session : public Hands {
 public:
  // Without an answer from a server, its clock counts from the start of the program: `now` seconds go on.
  Session(const std::string& preferences, StandIns::Gateway& gateway, double now) : gateway(gateway) {
    // Clock and preferences are set before Enter, so that he comes in at the hour and with the
    // file that the last run left.
    Engine::Time().Advance(now);
    Engine::ThePreferences().Open(preferences);
    StartGatewayLink(gateway);
    Connect();
    Enter();
  }
  void Connect() {
    // Makes it harmless to call at any time, as the test does without asking whether the link is
    // broken.
    if (Common::GameServer::IsConnected()) return;
    Common::MessageMgr::ConnectGate("127.0.0.1", gateway.Port(), [](QVW::SocketError code) {
      if (code == QVW::SocketError::Success)
        Common::EventMgr::FireEvent(Client::TEventType::ReconnectSuccess);
    });
  }

 private:
  StandIns::Gateway& gateway;
};

class RandomPlay : public testing::Test {
 protected:
  RandomPlay() : gateway(KeyFolder()) {
    gateway.Answer<cspb::SyncDataReq>([this](const cspb::SyncDataReq& request) {
      if (!request.isRead) stored = request.data;  // on the gateway's thread only
      // A read and an upload both get the copy held now, so an upload is answered with its own
      // data.
      return cspb::SyncDataAck{.isRead = request.isRead, .data = stored};
    });
  }

  int32_t Chance(int32_t count) { return static_cast<int32_t>(random() % static_cast<uint32_t>(count)); }
  template <class List>
  auto& Any(List& list) {
    // The list must not be empty, since Chance(0) would divide by zero; attacks and clouds are
    // checked for that first.
    return list[Chance(static_cast<int32_t>(list.size()))];
  }

  void Act(Session& player) {
    std::vector<NpcLand*> own;
    for (const auto& [index, land] : player.Manager().actorCtrl->AllNpcLand())
      if (land->LandData()) own.push_back(land);
    // One turn does one thing or, if there is nothing to touch, nothing. Repeated cases are
    // weights: an attack comes up in 3 of 14 turns, a chest or resource point in 1.
    switch (Chance(14)) {
      case 0:
      case 1:
        player.Train();
        break;
      case 2:
        player.RaiseCityHall();
        break;
      case 3:
      case 4:
        player.Drag(*Any(own), *Any(own));
        break;
      case 5:
        if (auto pair = player.Manager().actorCtrl->CheckIsContainsSameSoldier(0); pair.size() == 2)
          player.Drag(*pair[0]->GetPlaceholderLand(), *pair[1]->GetPlaceholderLand());
        break;
      case 6:
      case 7:
      case 8:
        if (auto lands = player.LandsToAttack(); !lands.empty()) player.Attack(*Any(lands));
        break;
      case 9:
        player.Heal();
        break;
      case 10:
        player.OpenChest() || player.Collect();
        break;
      case 11:
        if (auto clouds = player.CloudsBesideOpenLand(); !clouds.empty()) player.BuyCloud(Any(clouds));
        break;
      case 12:  // the phone rings
        SimulationDataCenter::Instance().ApplicationPause(true);
        player.Pass(1);
        SimulationDataCenter::Instance().ApplicationPause(false);
        break;
      case 13:  // a video
        SaveUtils::SaveActionPoint(player.Save().energy + 10);
        SaveUtils::AdsReward(300);
        break;
    }
  }

  // Nobody and nothing is left over once all have come home.
  static void ExpectRest(Session& player) {
    SMapManager& island = player.Manager();
    // Waits up to 200 s for marches and training to end, then 60 s more for whatever else is under
    // way. If a march takes longer still, the first check below fails.
    for (int32_t second = 0;
         second < 200 && (island.armyCtrl->MarchCount() > 0 || island.trainCtrl->trainingState); second++)
      player.Pass(1);
    player.Pass(60);
    EXPECT_EQ(island.armyCtrl->MarchCount(), 0);
    EXPECT_EQ(island.actorCtrl->ArmyMarchCount(), 0);
    const PlayerCacheData& save = player.Save();
    EXPECT_EQ(save.soldierList.Count(), island.actorCtrl->AllPlayerSoldier().Count());
    for (const auto& [uid, soldier] : island.actorCtrl->AllPlayerSoldier()) {
      ASSERT_TRUE(soldier);
      NpcLand* home = soldier->GetPlaceholderLand();
      ASSERT_TRUE(home);
      SCOPED_TRACE(home->index);
      // Together with the same check from the land's side further down, this ties soldiers and
      // homes to each other one to one.
      EXPECT_EQ(home->ownerSoldier, soldier);
      EXPECT_TRUE(soldier->CheckIsStandState());
      EXPECT_LT(glm::distance(soldier->Position(), home->Center()), 0.3f);
      auto saved = save.soldierList.Get(Engine::ToText(home->index));
      ASSERT_TRUE(saved);
      EXPECT_EQ(saved->metaId, soldier->soldierInfo->meta->id);
      EXPECT_EQ(saved->hp, soldier->CurPower());
    }
    int32_t free = 0;
    for (const auto& [index, land] : island.actorCtrl->AllNpcLand()) {
      EXPECT_TRUE(land->GetAttackerList().empty());
      EXPECT_TRUE(!land->ownerSoldier || land->ownerSoldier->GetPlaceholderLand() == land);
      // Counted afresh from the lands, to compare with the number that the controller gives.
      bool isRoom = land->CheckIsCanPlaceholder() && !island.mapCtrl->IsMapResPoint(index);
      if (isRoom) free++;
    }
    EXPECT_EQ(island.actorCtrl->GetWaitPlaceholderNpcLandCount(), free);
    // The save has the gold at once, the display only when it has landed: 500 saved with 30 in
    // flight must show 470.
    EXPECT_EQ(save.gold, SaveUtils::ShownGold() + island.dropCtrl->GoldInFlight());
  }

  // What must be the same after a new start.
  static std::string Memory(Session& player) {
    PlayerCacheData save = player.Save();
    save.officleLastTime = save.energy = save.adPlayCount = 0;
    // A soldier who was put beside a chest opens it when he is next seen there.
    for (const auto& [index, chest] : save.chestList) save.gold += chest->reward;
    // Their rewards are in the gold by now, so it makes no difference whether a chest was opened:
    // 100 gold with a chest of 20 and 120 gold without one both give 120.
    save.chestList.Clear();
    // A new entry takes the old one's place, because writing through the pointer could change the
    // save of the running game.
    for (auto& [index, point] : save.resList) point = Schema::New(ResCacheData{.metaId = point->metaId});
    return Schema::ToJson(save).Write();
  }

  std::string stored;
  StandIns::Gateway gateway;
  TemporaryFolder folder;
  std::mt19937 random{20261223};
};

// PLAY_HOURS says how long.
TEST_F(RandomPlay, LosesNothingAndLeavesNothingStuck) {
  const char* wanted = std::getenv("PLAY_HOURS");
  const double hours = wanted ? std::atof(wanted) : 1;
  const std::string preferences = folder / "preferences.txt", copy = folder / "killed.txt";
  int32_t runs = 0, kills = 0;
  double now = 0;
  size_t lands = 0;
  std::string before;
  // Stops after the run in which something went wrong, since a further run would start from what
  // that one left.
  for (double played = 0; played < hours * 3600 && !HasFailure(); runs++) {
    Engine::LogCapture log;
    auto player = std::make_unique<Session>(preferences, gateway, now);
    if (runs > 0) {
      // Resource points go on gathering and energy comes back; all else is as it was.
      EXPECT_EQ(Memory(*player), before) << "after run " << runs;
    }
    // Between 300 and 1199 s, so an hour makes about five runs.
    const double end = played + 300 + Chance(900);
    while (played < end) {
      const double pause = 0.2 + Chance(30) / 10.0;
      player->Pass(pause, 0.1);
      played += pause;
      Act(*player);
      // The link breaks about once in 150 moves and is tried again about once in 20, so he also
      // plays without it for a while, half a minute or so at pauses of 0.2 to 3.1 s.
      if (Chance(150) == 0) gateway.CutAll();
      if (Chance(20) == 0) player->Connect();
    }
    ExpectRest(*player);
    // Read while the session lives, because ~Hands resets the globals. The next run's clock starts
    // 2 s later than this one stopped.
    now = Engine::Time().RealTime() + 2;
    for (const auto& line : log.lines) {
      // The link is cut on purpose, and sounds need not be there.
      bool isExpected =
          line.text.find("the gateway: ") != line.text.npos || line.text.find("ogg") != line.text.npos;
      if (line.kind == Engine::LogKind::Error && !isExpected) ADD_FAILURE() << line.text;
    }
    before = Memory(*player);
    lands = player->Save().landList.Count();
    if (Chance(2) == 0) {
      // Killed: nothing that the program does at its end counts.
      kills++;
      // The file is set aside as it is now. The move that follows and the end of the session may
      // still write to the preferences; copying the file back undoes that, so the next run must
      // match the memory taken above.
      ASSERT_TRUE(Engine::ThePreferences().SaveNow());
      std::filesystem::copy_file(preferences, copy, std::filesystem::copy_options::overwrite_existing);
      Act(*player);
      player = nullptr;
      std::filesystem::copy_file(copy, preferences, std::filesystem::copy_options::overwrite_existing);
    } else {
      SimulationDataCenter::Instance().SaveSer().Save();
      before = Memory(*player);
      player = nullptr;
    }
  }
  std::cout << runs << " runs, " << kills << " of them killed, " << lands << " lands\n";
  // Keeps the test from passing when hardly a move has worked; the lands are those of the last
  // run.
  EXPECT_GT(lands, 20u) << "he hardly played";
}

}  // namespace
}  // namespace HotFix_Project::VQD
