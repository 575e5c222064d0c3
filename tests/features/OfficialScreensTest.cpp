// The hall's posts at a glance, and the soldiers that the city knows, in the stand-in server's world.
#include <algorithm>

#include "features/armies/SoldierCard.h"
#include "features/officials/OfficialModules.h"
#include "features/officials/PanelID.h"
#include "map/data/MapSceneGameData.h"
#include "model/GameData.h"
#include "tests/features/Screen.h"
#include "ui/lists/UIBaseListComponent.h"
#include "ui/panel/PanelID.h"

namespace HotFix_Project {
namespace {

using enum CommonOfficial::OfficialFunctionType;

class OfficialScreens : public FeatureScreen {
 protected:
  OfficialScreens() { EnterWorld(); }
  std::string Shown(const char* label) const { return Named(panel, label).Get<Engine::Label>()->Text(); }
  auto& Rows(const char* list) const { return Named(panel, list).Get<UIBaseListComponent>()->ItemList(); }
  // Counts the rows that carry data. A grid may also hold rows without any, and the plain size of
  // the list would count those too.
  int64_t CountSoldiers() const {
    return std::ranges::count_if(Rows("aleardyHaveGrid"),
                                 [](const ItemDataPtr& row) { return static_cast<bool>(row->Data()); });
  }
};

TEST_F(OfficialScreens, TellWhoHoldsAPostAndLeadToIt) {
  Open(PanelID::OfficialInfoPanel, OfficialPanelOpenData{Collection});
  EXPECT_EQ(Shown("officaleLv"), "Lv.11");
  EXPECT_TRUE(Named(panel, "appointmentBtn").IsActive());
  Tap(*Rows("posts").at(0)->Obj());
  EXPECT_EQ(Shown("officaleLv"), "Lv.15");
  EXPECT_FALSE(Named(panel, "appointmentBtn").IsActive()) << "it leads nowhere there";
  EXPECT_FALSE(Named(panel, "nobodyLbl").IsActiveInScene());

  // He leaves while the screen is open.
  UpdateState(R"({"officialModule": {"officialMap": {"datas": {"3": {"heroId": ""}}}}})");
  // Post 3 is the one that row 0 chose above, so the open screen itself has to change, with no new
  // tap.
  Frame(2);
  EXPECT_TRUE(Named(panel, "nobodyLbl").IsActiveInScene());
  EXPECT_FALSE(Named(panel, "heroObj").IsActiveInScene());
  Tap(*Rows("posts").at(1)->Obj());
  Tap(Named(panel, "appointmentBtn"));
  EXPECT_TRUE(Until([] { return IsOpen(PanelID::TreatmentSubPanel); }));
}

TEST_F(OfficialScreens, ListTheLevelsThatThereAreAndReplaceTheTrainer) {
  const OfficialGameData& posts = *GameData::Instance().OfficialData;
  // Copied before the tap, since the name held by the post is what the last check expects to
  // change.
  const std::string trainer = *posts.GetOfficerInfoByOfficialType(Train)->heroId;
  Open(PanelID::OfficialListPanel, OfficialPanelOpenData{Train});
  // The list opens on the trainer's own view, so the names below are looked up there and not in
  // the hall's panel.
  panel = PanelID::ArmyTrainingSubPanel;
  Tap(Named(panel, "allBtn"));
  panel = PanelID::ArmyListPanel;
  ASSERT_TRUE(Until([this] { return IsOpen(panel); }));
  Frame(30);
  std::vector<int32_t> levels;
  for (const ItemDataPtr& row : Rows("resultContentTableList"))
    if (row->Data()) levels.push_back(row->Data().As<SoldierTraningVerticalViewModel>()->Level);
  // Compares order as well as content: a level shown twice, left out or out of place fails here.
  EXPECT_EQ(levels, (std::vector<int32_t>{1, 2, 3, 4, 5, 6}));
  Tap(Named(panel, "addOfficaleBtn"));
  EXPECT_TRUE(Until([&] { return posts.GetOfficerInfoByOfficialType(Train)->heroId != trainer; }));
}

TEST_F(OfficialScreens, TellWhichSoldiersAHigherCityHallBrings) {
  Open(PanelID::TechPanel);
  const int64_t all = CountSoldiers();
  EXPECT_FALSE(Named(panel, "needLbl").IsActiveInScene()) << "militia come to every city";
  Tap("Widget/Window/Tabs/Known");
  const int64_t known = CountSoldiers();
  Tap("Widget/Window/Tabs/Locked");
  const int64_t locked = CountSoldiers();
  EXPECT_GT(known, 0);
  EXPECT_GT(locked, 0);
  // The two tabs must split the whole list, so a soldier missing from both or standing in both
  // breaks the sum.
  EXPECT_EQ(known + locked, all);
  EXPECT_EQ(Shown("needLbl"), "Needs [u]Castle[/u] at level 10");

  UpdateState(R"({"buildingModule": {"mainBuilding": {"level": 10}}})");
  Frame(2);
  // The Locked tab is still chosen, so a smaller count means that level 10 has moved some soldiers
  // out of it.
  EXPECT_LT(CountSoldiers(), locked) << "the hall has grown meanwhile";
  MapSceneGameData& map = *GameData::Instance().MapSceneData;
  map.MainCityData = map.GetCityDataById("home");  // as the map itself would say
  Tap(Named(panel, "needLbl"));
  EXPECT_TRUE(Until([] { return IsOpen(PanelID::BuildingUpgradePopupPanel); }));

  UpdateState(R"({"buildingModule": {"mainBuilding": {"level": 20}}})");
  Frame(2);
  EXPECT_EQ(CountSoldiers(), all) << "nothing is left to come";
}

}  // namespace
}  // namespace HotFix_Project
