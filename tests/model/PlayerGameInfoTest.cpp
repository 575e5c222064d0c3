/*
 * Feeds data to the player's state and checks what it then holds and what its listeners hear. The
 * first data becomes the state, UpdatePlayerData merges later data into it, and ReplacePlayerData,
 * for a new login, also removes entries that are no longer named. Events go out through
 * DiffEventHandler to whoever registered for their kind and path. The last test is about device,
 * channel and country instead.
 */
#include "model/PlayerGameInfo.h"

#include "Code/Framework/core/GamePrefs.h"
#include "Code/Framework/core/NetManager.h"
#include "engine/base/Text.h"
#include "model/DiffEventHandler.h"
#include "schema/Codec.h"
#include "schema/RecordJson.h"
#include "schema/records.h"
#include "tests/framework/Root.h"

namespace HotFix_Project {
namespace {

using namespace Game::Protocols;
using Schema::New;

class PlayerState : public ::Frame::Root {
 protected:
  PlayerGameInfo& player = PlayerGameInfo::Instance();
};

TEST_F(PlayerState, TakesChangesOfTheServerBeforeAnyoneHearsOfThem) {
  player.InitPlayerGameInfo();
  auto receive = [](MPlayerData data) { NetManager::Instance().UpdatePlayerData(New(std::move(data))); };
  std::string heard;
  DiffEventHandler::RegisterEventListener(
      [&](const EventParam& change) {
        // The listener reads guideInfo while it hears of level. Both come in the same data, so
        // "done" here means that the whole merge was over before the event went out.
        heard +=
            Engine::Format("{0}>{1} {2} ", {*change.OldValue.As<int32_t>(), *change.NewValue.As<int32_t>(),
                                            *player.PlayerData()->guideInfo});
      },
      DiffType::Update, {ModelsSchema::Player::playerInfo, ModelsSchema::PlayerInfo::level});

  player.UpdatePlayerData(nullptr);
  EXPECT_EQ(player.PlayerData(), nullptr);
  auto first = New(MPlayerData{.playerInfo = New(MPlayerInfoData{.name = "Ada", .level = 1})});
  player.UpdatePlayerData(first);
  // Kept as the same object and not copied, and without an event, since there was nothing to
  // change.
  EXPECT_EQ(player.PlayerData(), first);
  EXPECT_EQ(heard, "");

  receive({.playerInfo = New(MPlayerInfoData{.level = 2}), .guideInfo = "done"});
  EXPECT_EQ(heard, "1>2 done ");
  EXPECT_EQ(first->playerInfo->name, "Ada");

  player.Dispose();
  receive({.playerInfo = New(MPlayerInfoData{.level = 3})});
  // After Dispose the next data counts as the first again: the name "Ada" isn't carried over, and
  // the step to level 3 isn't told.
  EXPECT_EQ(player.PlayerData()->playerInfo->name, std::nullopt);
  EXPECT_EQ(heard, "1>2 done ");
}

TEST_F(PlayerState, ForgetsWhatAnotherLoginNoLongerNames) {
  auto state = [](const char* json) { return New(Schema::FromJson<MPlayerData>(Engine::Json::Parse(json))); };
  player.ReplacePlayerData(state(R"({"guideInfo": "done", "heroModule": {"heroMap": {"datas": {"hugo": {}}}},
      "armyModule": {"armyMap": {"datas": {"guard": {"state": 1}, "beaten": {}}}},
      "bagModule": {"bags": {"datas": {"1": {"items": {"datas": {"used": {}, "kept": {}}}}}}}})"));
  std::string heard;
  DiffEventHandler::RegisterEventListener(
      [&](const EventParam&) { heard += "army "; }, DiffType::Del,
      {ModelsSchema::Player::armyModule, ModelsSchema::ArmyModule::armyMap, ModelsSchema::Any});
  player.ReplacePlayerData(state(R"({
      "armyModule": {"armyMap": {"datas": {"guard": {}}}},
      "bagModule": {"bags": {"datas": {"1": {"items": {"datas": {"kept": {}}}}}}}})"));
  // Only "beaten" was left out. "guard" is named again without its state, which is no removal.
  EXPECT_EQ(heard, "army ");
  // Stays good through the next replacement, because the state is changed in place; the checks at
  // the end read through it.
  const MPlayerData& now = *player.PlayerData();
  EXPECT_EQ(now.armyModule->armyMap->datas.Count(), 1);
  EXPECT_EQ((*now.armyModule->armyMap->datas.Find("guard"))->state, 1) << "what isn't told stays";
  const auto& items = (*now.bagModule->bags->datas.Find(1))->items->datas;
  EXPECT_TRUE(items.Find("kept") && !items.Find("used"));

  // Who has none of a thing may be told nothing of it, neither of a map nor of what is around it.
  player.ReplacePlayerData(state(R"({"armyModule": {}})"));
  // The second event comes from "guard", whose module is named without a map. The bags go too,
  // though their module isn't named at all.
  EXPECT_EQ(heard, "army army ");
  EXPECT_TRUE(now.armyModule->armyMap->datas.Empty());
  EXPECT_TRUE(now.bagModule->bags->datas.Empty());
  EXPECT_TRUE(now.heroModule->heroMap->datas.Find("hugo")) << "heroes may be told of later";
  EXPECT_EQ(now.guideInfo, "done");
}

// As MergeTest shows, a map the state lacks is taken whole, with one event for the map and none
// for its entries. Here the listeners for single entries must hear an Add, although the state has
// no army module and no map of wounded.
TEST_F(PlayerState, TellsOfTheFirstThingsOfSomebodyWhoHadNone) {
  player.ReplacePlayerData(New(MPlayerData{.id = 5, .soldierModule = New(MSoldierModuleData{})}));
  std::string heard;
  auto listen = [&](const char* name, Path path) {
    DiffEventHandler::RegisterEventListener([&heard, name](const EventParam&) { heard += name; },
                                            DiffType::Add, std::move(path));
  };
  listen("army ", {ModelsSchema::Player::armyModule, ModelsSchema::ArmyModule::armyMap, ModelsSchema::Any});
  listen("wounded ", {ModelsSchema::Player::soldierModule, ModelsSchema::SoldierModule::woundedSoldierMap,
                      ModelsSchema::Any});
  player.UpdatePlayerData(New(Schema::FromJson<MPlayerData>(Engine::Json::Parse(R"({
      "armyModule": {"armyMap": {"datas": {"guard": {}}}},
      "soldierModule": {"woundedSoldierMap": {"datas": {"101": {}}}}})"))));
  // The order isn't that of the JSON, which names the army first.
  EXPECT_EQ(heard, "wounded army ");
  EXPECT_EQ(player.PlayerData()->id, 5);
}

TEST_F(PlayerState, HasNoEmptyEntriesWhateverWayTheyCome) {
  // Bag 1, or its item "a", arrives without its record.
  constexpr std::array<uint8_t, 8> emptyBag{0x22, 6, 0x0A, 4, 0x0A, 2, 8, 1};
  auto receive = [&] { player.UpdatePlayerData(Schema::FromBytes<MPlayerData>(emptyBag)); };
  auto bag = [&] { return *player.PlayerData()->bagModule->bags->datas.Find(1); };
  receive();  // the first state
  EXPECT_TRUE(bag());
  // Without the module, the next data can't be merged entry by entry, and the empty bag arrives by
  // another path than before.
  player.PlayerData()->bagModule = nullptr;
  receive();  // a module taken whole
  EXPECT_TRUE(bag());

  // The null item sits in bag 2, which the state doesn't have yet, so the bag is added as a whole.
  // The check goes through the test's own pointer, which shows that the record handed in is itself
  // filled.
  auto items = New(MBagData::DMapItems{.datas = {{"a", nullptr}}});
  auto bags = New(MBagModuleData::DMapBags{.datas = {{2, New(MBagData{.items = items})}}});
  player.UpdatePlayerData(New(MPlayerData{.bagModule = New(MBagModuleData{.bags = bags})}));
  EXPECT_TRUE(*items->datas.Find("a")) << "inside an entry that was added";
}

TEST_F(PlayerState, KnowsItsDevice) {
  Engine::TheDevice().uniqueId = "machine";
  GamePrefs::SetString("deviceId", "");
  GamePrefs::SetString("channel", "shop");
  player.InitPlayerGameInfo();
  EXPECT_EQ(player.deviceId, "machine");
  EXPECT_EQ(player.channel, "shop");

  Engine::TheDevice().uniqueId = "another machine";
  // The language is read anew at each start. One without a country of its own, such as Klingon,
  // ends up with US.
  for (auto [language, country] : {std::pair{"Catalan", "ES"},
                                   {"Chinese", "CN"},
                                   {"ChineseTraditional", "HK"},
                                   {"SerboCroatian", "RS"},
                                   {"Klingon", "US"}}) {
    Engine::TheDevice().language = language;
    player.InitPlayerGameInfo();
    EXPECT_EQ(player.systemCountry, country);
  }
  // The id was kept from the first start, although the device has named another one since.
  EXPECT_EQ(player.deviceId, "machine");
}

}  // namespace
}  // namespace HotFix_Project
