// Screens of the game that a game server leads, opened and used in the stand-in server's world.
#include "Code/Framework/core/GameConfig.h"
#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "config/CityTables.h"
#include "engine/kit/SpriteWidget.h"
#include "features/resources/PropertyGameData.h"
#include "features/rewards/PanelID.h"
#include "features/rewards/RewardUtils.h"
#include "features/world/PanelID.h"
#include "features/world/ReconViewModel.h"
#include "map/data/MapSceneGameData.h"
#include "map/grid/MapUtils.h"
#include "model/GameData.h"
#include "tests/features/Screen.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/effects/RewardAnimEvents.h"
#include "ui/panel/PanelID.h"

namespace HotFix_Project {
namespace {

// Entering the world comes before anything else here, and from then on the text of each
// ME_ShowNotice lands in notices in the order of arrival. Tests compare the whole list, so one
// that has already looked at some notices must clear it before it looks for the next.
class WorldScreens : public FeatureScreen {
 protected:
  WorldScreens() {
    EnterWorld();
    Listen<ME_ShowNotice>([this](const ME_ShowNotice& event) { notices.push_back(event.content); });
  }
  std::vector<std::string> notices;
};

// One table drives the whole test: a row opens a window about a thing, compares the listed parts
// with their texts, and closes the window by its own button. The same window comes up in several
// rows with different things, so what one row leaves behind would show in a later one.
TEST_F(WorldScreens, TellAboutPlaces) {
  struct Row {
    int32_t panel;
    const char* thing;
    std::vector<std::pair<const char*, const char*>> texts;  // "-": the part is hidden
  };
  const Row rows[] = {
      {PanelID::MapLandInfoPanel,
       "enemy",
       {{"Widget/Window/Land/Owner/Who/Text", "[WLF] Grimwater Lv.12"},
        {"Widget/Window/Land/Owner/Nobody", "-"}}},
      {PanelID::MapLandInfoPanel,
       "wolves",
       {{"Widget/Window/Title/Text", "Wolf den"},
        {"Widget/Window/Facts/Power/Head/Total", "400"},  // the event's own, not the land's
        {"Widget/Window/Land/Owner/Who/Text", "-"}}},
      {PanelID::MapLandInfoPanel, "crown", {{"Widget/Window/Title/Text", "Crownhold"}}},
      {PanelID::MapCityInfoPanel,
       "home",
       {{"Widget/Window/City/Title/Name", "Ravenhold"},
        {"Widget/Window/Facts/Power/Head/Total", "16.7K"},
        {"Widget/Window/Facts/Power/Head/Wall/Value", "0/2000"},
        {"Widget/Window/Facts/Found/Head/Time/Value", "-"}}},
      {PanelID::MapCityInfoPanel,
       "post",
       {{"Widget/Window/City/Stage/Base", "-"},
        {"Widget/Window/Facts/Power/Head/Total", "?"},
        {"Widget/Window/Facts/Power/Head/Wall/Value", "?"},
        {"Widget/Window/Facts/Found/Head/Time/Value", "never"}}},
      {PanelID::MapCityInfoPanel,
       "crown",
       {{"Widget/Window/Facts/Power/Head/Total", ""}}},  // on no land of its own
      {PanelID::MapNodeInfoPanel, "wagon", {{"Widget/Window/Title/Text", "Lost wagon"}}},
      {PanelID::EventInfoPanel,
       "wolves",
       {{"Widget/Window/Title/Text", "Wolf den"},
        {"Widget/Window/Facts/Power/Head/Total", "300"}}},  // of whoever lives on the land
  };
  using namespace Game::Protocols;
  // The rows about "crown" need the thing that this land brings along. It is pushed first, and the
  // test stops here if it has not arrived, rather than opening windows about nothing.
  server.Push(GcLandEnterEyeshot{
      .land = Schema::New(MSceneLandData{
          .id = "crownhold", .ownerId = 8, .cityId = "crown", .type = 1, .x = 754, .y = 754})});
  ASSERT_TRUE(Until([] { return SampleGame::Thing("crown").has_value(); }));
  for (const Row& row : rows) {
    SCOPED_TRACE(std::to_string(row.panel) + " " + row.thing);
    Open(row.panel, SampleGame::Thing(row.thing));
    // A part that is hidden in the scene counts as "-", so one comparison covers both whether it
    // is seen and what it says. The empty text expected for "crown" is therefore something else
    // than "-": that part is shown, but blank.
    for (auto [path, text] : row.texts)
      EXPECT_EQ(Part(path).IsActiveInScene() ? Text(path) : "-", text) << path;
    Tap("Widget/Window/Close");
    // Closing takes some frames, and the next row may want the same window, as the first three do.
    // It has to be gone before it is opened again.
    EXPECT_TRUE(Until([&] { return !IsOpen(row.panel); }));
  }
}

// The best lands lie in none.
TEST_F(WorldScreens, NameTheRegionOfALandThatLiesInOne) {
  const MapSceneGameData& scene = *GameData::Instance().MapSceneData;
  // On level 7 the window must show the part that names the region, on level 8 it must hide it.
  for (const auto& [level, isInRegion] : {std::pair(7, true), {8, false}}) {
    int32_t tile = 0;
    // Takes the first land of this level, counting from tile 0. The search has no end of its own,
    // so the map must hold at least one land of each level in the list above.
    while (scene.GetMapTileResType(tile) != MapConfig::MAP_TILE_RES_TYPE_LAND ||
           scene.GetMapTileLevel(tile) != level)
      tile++;
    // This land lives on the stack and the window gets a pointer to it. That is why the window is
    // closed and waited for before the loop's body ends.
    MapFakeNodeData land;
    land.x = MapUtils::GetGridFromIndex(tile).x;
    land.y = MapUtils::GetGridFromIndex(tile).y;
    // An any gives its content back only as the very type that was put in. Things of the sample
    // game are held as IMapTileData*, so the pointer is turned into that type first.
    Open(PanelID::MapLandInfoPanel, static_cast<IMapTileData*>(&land));
    EXPECT_EQ(Part("Widget/Window/Facts/Worth/Area").IsActive(), isInRegion) << level;
    PanelUtils::ClosePanel(panel);
    ASSERT_TRUE(Until([this] { return !IsOpen(panel); }));
  }
}

// A city and the land under it share the same place, so both windows have to send the same words.
// Two equal entries also prove that each tap gives exactly one notice.
TEST_F(WorldScreens, ShareAPlaceInANotice) {
  Open(PanelID::MapCityInfoPanel, SampleGame::Thing("enemy"));
  Tap("Widget/Window/City/Place/Share");
  Tap("Widget/Window/Close");
  ASSERT_TRUE(Until([] { return !IsOpen(PanelID::MapCityInfoPanel); }));
  Open(PanelID::MapLandInfoPanel, SampleGame::Thing("enemy"));
  Tap("Widget/Window/Land/Place/Share");
  EXPECT_EQ(notices, std::vector<std::string>(2, "Place: 744,744"));
}

TEST_F(WorldScreens, ShowWhatScoutsHaveFound) {
  auto recon = std::make_shared<ReconViewModel>();
  // Two casts are needed: the any yields just the interface pointer that it holds, and from there
  // dynamic_cast finds the land, or null if the thing is of another kind.
  recon->LandNodeData =
      dynamic_cast<MapLandNodeData*>(std::any_cast<IMapTileData*>(SampleGame::Thing("enemy")));
  server.HoldAnswers(true);  // one that comes late would tell the time once more
  Frame(60);
  // The device's own clock is wrong.
  TheGameConfig().TakeServerTime(GameConfig::LocalTime(), 1'800'000'000'000);
  // Three hours before the server's time, in milliseconds: 3 * 3'600'000 = 10'800'000. The window
  // can say "3 h ago" only if it counts from the server's time and not from the device's clock.
  recon->ReconTime = 1'800'000'000'000 - 3 * 3'600'000;
  // Cut to 32 bits this would be 5'000'000'000 - 4'294'967'296 = 705'032'704, and the total could
  // not read "5B".
  recon->InfantryPower = 5'000'000'000;  // more than 32 bits hold
  recon->CityCurDefence = 1340;
  recon->CityMaxDefence = 2500;
  recon->ResList = {{GameCurrencyEnum::CURRENCY_DOLLAR, 1500}};
  Open(PanelID::MapCityInfoPanel, recon);
  EXPECT_EQ(Text("Widget/Window/Facts/Power/Head/Total"), "5B");
  EXPECT_EQ(Text("Widget/Window/Facts/Power/Head/Wall/Value"), "1340/2500");
  EXPECT_EQ(Text("Widget/Window/Facts/Found/Head/Time/Value"), "3 h ago");
}

// The same window is opened for two cities whose first resource differs. A picture kept from the
// first opening would still be icon_gold at the second, where icon_banknote is due.
TEST_F(WorldScreens, AskHowMuchGoldACastleHasAlsoAfterOneWithDiamonds) {
  for (const auto& [city, picture] : {std::pair("old report", "icon_gold"), {"post", "icon_banknote"}}) {
    Open(PanelID::MapCityInfoPanel, SampleGame::Thing(city));
    const Engine::Object& first = Part("Widget/Window/Facts/Found/Grid/View/Cells/Row(Clone)/Icon");
    EXPECT_EQ(first.Get<Engine::SpriteWidget>()->SpriteName(), picture) << city;
    Tap("Widget/Window/Close");
    ASSERT_TRUE(Until([] { return !IsOpen(PanelID::MapCityInfoPanel); }));
  }
}

// These windows are opened without any thing, and it is enough that each can still be closed by
// its own button. What is logged meanwhile is caught but not compared.
TEST_F(WorldScreens, StayUsableWithoutWhatTheyAreAbout) {
  Engine::LogCapture complaints;
  for (int32_t id : {PanelID::MapLandInfoPanel, PanelID::MapCityInfoPanel, PanelID::MapNodeInfoPanel,
                     PanelID::EventInfoPanel, PanelID::BuildingUpgradePopupPanel}) {
    Open(id);
    Tap("Widget/Window/Close");
    EXPECT_TRUE(Until([&] { return !IsOpen(id); })) << id;
    Frame(30);
  }
}

// Leads the hall from level 7 to 11 in one go, and each stage builds on the one before: a paid
// upgrade, a refusal for lack of honour, a free upgrade, then two taps while the server is silent.
TEST_F(WorldScreens, RaiseTheCityHallAsFarAsTheServerAllows) {
  const std::string level = "Widget/Window/Hall/Stage/Badge/Level",
                    upgrade = "Widget/Window/Facts/Next/Upgrade";
  Open(PanelID::BuildingUpgradePopupPanel, SampleGame::Thing("home"));
  EXPECT_EQ(Text(level), "Lv.7");
  // Read once before the tap and once after it, because the test checks the gain of 20 and not the
  // value itself.
  auto ledMore = [] { return GameData::Instance().PropertyData->GetSpecificPlayerData(10043); };
  const double before = ledMore();
  Tap(upgrade);
  EXPECT_TRUE(Until([&] { return Text(level) == "Lv.8"; }));
  EXPECT_EQ(ledMore(), before + 20) << "as the window has promised";
  EXPECT_EQ(Text("Widget/Window/Facts/Next/Gold/Have"), "1.7K");
  EXPECT_EQ(notices, std::vector<std::string>{"Upgraded!"});
  // The refusal below is compared with the whole list, so "Upgraded!" must be out of it.
  notices.clear();
  Frame(30);
  Tap(upgrade);  // there is not honour enough, which the client knows itself
  EXPECT_EQ(notices, std::vector<std::string>{"You need 150 points of honour first."});
  EXPECT_EQ(Text(level), "Lv.8");

  // These are the rows of the loaded table itself, hence the const_cast, and whoever reads these
  // levels afterwards finds them free. Level 9 is for the next tap, 10 and 11 are for the two taps
  // without an answer.
  for (int32_t i : {9, 10, 11}) {  // now everything would suffice for three more
    auto& row = const_cast<Game::Meta::MetaBuilding&>(*Game::Meta::MetaBuilding::GetMetaBuildingByLevel(i));
    row.landPoint = 0;
    row.needResource.clear();
  }
  Frame(20);
  Tap(upgrade);
  EXPECT_TRUE(Until([&] { return Text(level) == "Lv.9"; }));
  Frame(60);
  // From level 9, two taps with no answer between them must end at 11. If the second were dropped
  // while the first is still open, the hall would stop at 10.
  server.HoldAnswers(true);
  for (int32_t tap = 0; tap < 2; tap++) {
    Tap(upgrade);
    Frame(60);
  }
  server.HoldAnswers(false);
  EXPECT_TRUE(Until([&] { return Text(level) == "Lv.11"; })) << "each tap counts, however slow the server is";
}

// The costs of levels 8 and 9 are cleared but their honour is left as it is, so that honour alone
// can stop the second upgrade.
TEST_F(WorldScreens, RaiseNoCityHallWithoutTheHonourForIt) {
  for (int32_t i : {8, 9})
    const_cast<Game::Meta::MetaBuilding*>(Game::Meta::MetaBuilding::GetMetaBuildingByLevel(i))
        ->needResource.clear();
  Open(PanelID::BuildingUpgradePopupPanel, SampleGame::Thing("home"));
  server.HoldAnswers(true);
  for (int32_t tap = 0; tap < 2; tap++) {  // when the second one is due, the first has made it dearer
    Tap("Widget/Window/Facts/Next/Upgrade");
    Frame(60);
  }
  server.HoldAnswers(false);
  EXPECT_TRUE(Until([&] { return notices.size() == 2; }));
  // The test does not care which of the two notices came first. Sorted, "Upgraded!" stands before
  // "You need", as U comes before Y.
  std::ranges::sort(notices);
  EXPECT_EQ(notices, (std::vector<std::string>{"Upgraded!", "You need 150 points of honour first."}));
  EXPECT_EQ(Text("Widget/Window/Hall/Stage/Badge/Level"), "Lv.8");
}

// A second batch of soldiers arrives while the first is still on the screen. It must wait until
// the window is closed, then open it again by itself, and each batch must report its own number
// once it is over.
TEST_F(WorldScreens, ShowNewSoldiersOneRewardAfterTheOther) {
  std::vector<int32_t> done;
  auto give = [&](std::initializer_list<std::pair<int32_t, int32_t>> soldiers, int32_t number) {
    RewardList rewards;
    for (auto [id, count] : soldiers) rewards.push_back(std::make_shared<SoldierRewardInfo>(id, count));
    // The number travels along as the last argument and comes back in the callback's any. It must
    // be an int32_t on both sides, or the any_cast throws. The callback refers to done, which
    // therefore has to outlive both batches.
    RewardUtils::PlayRewardAnimPanel(
        rewards, [&done](const std::any& which) { done.push_back(std::any_cast<int32_t>(which)); }, number);
  };
  panel = PanelID::RewardSoldierAnimPanel;
  give({{101, 12}, {203, 5}, {103, 7}}, 1);
  ASSERT_TRUE(Until([&] { return IsOpen(panel); }));
  give({{301, 1}}, 2);
  Frame(100);
  const std::string rows = "Widget/List/View/Grid";
  std::vector<std::string> counts;
  // Rows that are switched off are passed over, as nobody sees them.
  for (Engine::Object* row : Part(rows).Children())
    if (row->IsActive()) counts.push_back(row->FindChild("Count")->Get<Engine::Label>()->Text());
  // By their ids these are 103, 203 and 101, another order than they were given in. A "+ 1" here
  // would mean that the second batch has mixed with the first.
  EXPECT_EQ(counts, (std::vector<std::string>{"+ 7", "+ 5", "+ 12"}))
      << "the best ones first, infantry before cavalry";

  auto close = [&] { PanelUtils::ClosePanel(panel); };
  close();
  // The first batch has to report before the window is looked for again, so that the open window
  // found next is the one of the second batch.
  ASSERT_TRUE(Until([&] { return done.size() == 1; }));
  ASSERT_TRUE(Until([&] { return IsOpen(panel); }));
  Frame(60);
  close();
  EXPECT_TRUE(Until([&] { return done.size() == 2; }));
  Frame(60);
  // With both batches shown, nothing may open the window a third time.
  EXPECT_FALSE(IsOpen(panel));
  EXPECT_EQ(done, (std::vector<int32_t>{1, 2}));
}

}  // namespace
}  // namespace HotFix_Project
