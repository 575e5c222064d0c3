// The roads of two taps: from the finger to the soldier that sets out, and from a chest to the gold counter.
#include "Code/Framework/scene/CameraUtil.h"
#include "config/OfflineTables.h"
#include "config/ResourceUtils.h"
#include "engine/input/Gestures.h"
#include "engine/kit/Controls.h"
#include "engine/kit/Label.h"
#include "engine/scene/World.h"
#include "features/main/MoneyCounter.h"
#include "map/bars/MapCityBaseInfoWindow.h"
#include "offline/actors/SActorController.h"
#include "offline/guide/MapNewGuideController.h"
#include "offline/island/MapDropController.h"
#include "offline/island/MapMainBuildingController.h"
#include "offline/island/MapSceneFogBlockController.h"
#include "offline/island/PlayerSoldier.h"
#include "offline/island/SMapManager.h"
#include "offline/island/SynthesisController.h"
#include "offline/save/SaveUtils.h"
#include "offline/save/SimulationDataCenter.h"
#include "tests/entry/MapClient.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelManager.h"
#include "ui/panel/PanelUtils.h"
#include "ui/panel/UIObject.h"
#include "ui/popupmenu/PopupMenuManager.h"
#include "ui/widgets/UIFollowTarget.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

// Plays taps, drags, the wheel and the Escape key on a running map and reads the outcome from the
// menu, the panels, the soldiers, the camera and the gold. Each test enters the map first, nearly
// always through EnterQuietMap, so that no soldier sets out unasked, and then alternates simulated
// input with Pass, which lets the game run on. The pauses are part of what is tested: the same
// touch means something else right after another one than half a second later. Emptying calm marks
// a touch that has to follow quickly.
class Tap : public MapClient {
 protected:
  static bool HasMenu() { return PopupMenuManager::Instance().IsActive(); }
  // The menu's buttons are named by their numbers.
  static Engine::Button* MenuButton() {
    // Searches the whole scene and takes the first button whose parent is named "0". Null
    // therefore means no menu or a menu without such a button; the card of the own city is the
    // second case.
    for (Engine::Button* button : Engine::TheWorld().FindComponents<Engine::Button>())
      if (button->object.Parent() && button->object.Parent()->name == "0") return button;
    return nullptr;
  }
  // From the first land on the player says where the soldiers go.
  void EnterQuietMap() {
    RequestMap();
    // The table hands out its rows as const, hence the cast. The limit is zero before the map
    // state is awaited, and the first test relies on it when it asserts that nobody marches yet.
    const_cast<Game::Meta::MetaDemo_Setting*>(Game::Meta::MetaDemo_Setting::Inst())->autoAttackLimit = 0;
    ASSERT_TRUE(Run([] { return IsIn<SceneMapState>(); }));
    Pass(1);
  }
  static void GoBack() {
    // The key stays down for one frame so that the game loop gets to see it. The longer pass
    // afterwards lets a panel finish opening or closing before a test looks.
    Engine::Input().KeyDown("Escape");
    Pass(frame);
    Engine::Input().KeyUp("Escape");
    Pass(0.6);
  }
  static const BaseUIPanel* Question() {
    const BaseUIPanel* panel = PanelManager::Instance().GetShowPanel(PanelID::ConfirmPanel);
    // The manager may still return a panel that is no longer visible, so both conditions must
    // hold.
    return panel && panel->isVisiable ? panel : nullptr;
  }
  static bool AnybodyMarches() {
    for (auto& [id, soldier] : VQD::SMapManager::Instance().actorCtrl->AllPlayerSoldier())
      if (soldier && soldier->IsMarch) return true;
    return false;
  }
};

TEST_F(Tap, LeadsFromTheMapOverItsMenuToASoldierWhoSetsOut) {
  EnterQuietMap();
  ASSERT_FALSE(AnybodyMarches());

  Touch({PlaceOf(city)});
  ASSERT_TRUE(HasMenu()) << "the card of the own city";
  calm = {};  // he is in a hurry
  Touch({PlaceOf(city)});
  ASSERT_TRUE(HasMenu()) << "two quick taps are one";
  EXPECT_FALSE(MenuButton());
  // Long enough that the next touch counts as a new one and not as the second half of a double
  // tap.
  Pass(0.5);
  Touch({PlaceOf(city)});
  ASSERT_FALSE(HasMenu()) << "a second touch closes it";
  // Opens the card again, because the next step needs an open menu to touch beside.
  Touch({PlaceOf(city)});
  Pass(0.5);

  auto areBarsShown = [] { return HUDRoot::Get().infoContainer->IsActiveInScene(); };
  Engine::Vector2Int target = city + Engine::Vector2Int(-2, 0);
  EXPECT_FALSE(areBarsShown());
  Touch({PlaceOf(target)});
  ASSERT_FALSE(HasMenu()) << "a touch beside it only closes it";
  EXPECT_TRUE(areBarsShown());
  Pass(0.5);
  Touch({PlaceOf(target)});
  ASSERT_TRUE(HasMenu() && MenuButton());
  Engine::Input().Move({700, 200});
  Engine::Input().TurnWheel(-1);
  Pass(1);
  ASSERT_FALSE(HasMenu()) << "the map moves away from under it";

  Touch({PlaceOf(target)});
  ASSERT_TRUE(HasMenu());
  Pass(0.5);
  Engine::Button* attack = MenuButton();
  ASSERT_TRUE(attack);
  EXPECT_FALSE(AnybodyMarches());
  // Taken while the menu is open, since the button is gone after the touch. The later touches
  // reuse this point of the screen, where only the map is left.
  const Engine::Vector2 button = PlaceOf(attack->object);
  Touch({button});
  EXPECT_FALSE(HasMenu());
  EXPECT_TRUE(AnybodyMarches());
  calm = {};
  Touch({button});
  EXPECT_FALSE(HasMenu()) << "who taps twice means the button with both";
  Pass(0.5);
  Touch({button});
  EXPECT_TRUE(HasMenu()) << "by now it is the land that he sees there";
}

TEST_F(Tap, MeansWhatIsUnderTheFingerWhileTheMapGlides) {
  EnterQuietMap();
  MapCameraController& camera = *MapManager::Instance().cameraCtrl;
  // Uses the camera as it stands at the call, so one point of the screen gives different ground
  // while the map glides.
  auto groundAt = [&](Engine::Vector2 place) {
    return ::Frame::Utils::GameCameraUtils::GetWorldPos(*camera.CurCamera(), place);
  };
  std::optional<Engine::Vector3> tapped;
  Engine::Gestures().SimpleTap.Add([&](Engine::Gesture& tap) { tapped = groundAt(tap.position); });
  for (const double later : {0.05, 0.2}) {
    SCOPED_TRACE(later);
    PopupMenuManager::Instance().HidePopupMenu(false);
    camera.SetCameraToPos(city.x, city.y);
    Pass(0.5);
    std::vector<Engine::Vector2> way;
    // Nine points from x = 450 to 650 in steps of 25. The finger leaves without resting at the
    // end, which is what throws the map.
    for (int32_t step = 0; step <= 8; step++) way.push_back({450 + 25 * step, 400});
    Touch(way);
    const Engine::Vector3 thrown = camera.GetCameraPos();
    Pass(later);
    // Without this the comparison below would also pass on a map that stands still.
    EXPECT_NE(camera.GetCameraPos(), thrown) << "it glides";
    constexpr Engine::Vector2 place{450, 400};  // the sea, where a tap opens nothing that would cover the map
    const Engine::Vector3 seen = groundAt(place);
    // Forgets whatever was recorded before, so that the value checked below can only come from the
    // touch that follows.
    tapped.reset();
    calm = {};
    Touch({place});
    ASSERT_TRUE(tapped);
    EXPECT_LT(glm::distance(*tapped, seen), 0.01f);
  }
}

TEST_F(Tap, TheBackKeyClosesWhatIsOnTopAndThenAsksWhetherToLeave) {
  EnterQuietMap();
  Touch({PlaceOf(city)});
  ASSERT_TRUE(HasMenu());
  GoBack();
  EXPECT_FALSE(HasMenu() || Question());
  GoBack();
  ASSERT_TRUE(Question());
  GoBack();
  ASSERT_FALSE(Question()) << "he stays";
  EXPECT_FALSE(Engine::Loop().IsQuitting());
  GoBack();
  ASSERT_TRUE(Question());
  ASSERT_TRUE(Finger::Tap(*Question()->PanelObject()->Get<UIObject>()->GetSingleData("okButton")));
  EXPECT_TRUE(Engine::Loop().IsQuitting());
}

TEST_F(Tap, TheBackKeyClosesTheSeaChartBeforeThePriceOfACloudBelowIt) {
  EnterQuietMap();
  VQD::MapSceneFogBlockController& clouds = *VQD::SMapManager::Instance().fogBlockCtrl;
  // The cloud must exist before it is clicked, and that can take a moment after the map has
  // opened.
  ASSERT_TRUE(Run([&] { return clouds.IsUnderCloud(44); }, 5));
  clouds.ClickFogBlock(44);
  ASSERT_TRUE(clouds.IsPriceShown());
  PanelUtils::OpenPanel(PanelID::WorldMapUIPanel);
  auto isChartShown = [] {
    return PanelManager::Instance().GetShowPanel(PanelID::WorldMapUIPanel) != nullptr;
  };
  ASSERT_TRUE(Run(isChartShown, 5));
  Pass(1);
  GoBack();
  // One press closes one layer: the chart goes, the price below it stays.
  EXPECT_TRUE(!isChartShown() && clouds.IsPriceShown());
  GoBack();
  EXPECT_FALSE(clouds.IsPriceShown() || Question());
  GoBack();
  EXPECT_TRUE(Question());
}

TEST_F(Tap, TheBackKeyAsksWhetherToLeaveALessonWhoseCardStaysOpen) {
  RequestMap();
  HotFix::TheSettings().guide = HotFix::Settings::Guide::Full;
  auto lesson = [] { return VQD::SMapManager::Instance().mapNewGuideCtrl.get(); };
  // The inner lambda copies what it uses, because it is run after isAt has returned and its
  // parameter is gone. The controller may still be null, so that is checked first.
  auto isAt = [&](VQD::GuideTask task) { return [=] { return lesson() && lesson()->Task() == task; }; };
  ASSERT_TRUE(Run(isAt(VQD::GuideTask::Train), 120));
  // Training and merging are reported as done directly to the guide, which brings the lesson to
  // the step where a land is to be touched.
  lesson()->TrainSoldierFinish();
  ASSERT_TRUE(Run(isAt(VQD::GuideTask::Merge), 120));
  lesson()->SynthesisGuideEnd();
  ASSERT_TRUE(Run(isAt(VQD::GuideTask::WaitClickLand), 120));
  Pass(2);
  Touch({PlaceOf(city + Engine::Vector2Int(-2, 0))});
  Pass(0.5);
  ASSERT_TRUE(HasMenu());
  GoBack();
  // Unlike on the quiet map, the first press does not close the card but brings the question at
  // once.
  EXPECT_TRUE(Question());
  GoBack();
  EXPECT_TRUE(HasMenu() && !Question()) << "he goes on with it";
}

// Both buttons have one place at the gate.
TEST_F(Tap, HiresAtTheGateAndRaisesTheCastle) {
  EnterQuietMap();
  VQD::MapMainBuildingController& hall = *VQD::SMapManager::Instance().mainBuildingCtrl;
  auto& next = const_cast<Game::Meta::MetaDemo_Building&>(*Game::Meta::MetaDemo_Building::Get(2));
  // With no territory demanded, gold alone decides which of the two buttons the gate shows.
  next.territory = 0;
  const MapCityBaseInfoWindow& gate = *MapCityBaseInfoWindow::selfCityWindow();
  // One coin short of the next level, so the gate offers training.
  VQD::SaveUtils::GMGold(next.cost - 1);
  Pass(1.5);
  ASSERT_TRUE(gate.trainingBtn->IsActiveInScene());
  // Kept for the last touch, when the button for the next level has taken this place.
  const Engine::Vector2 place = PlaceOf(*gate.trainingBtn);
  int64_t before = VQD::SaveUtils::ShownGold();
  for (const Engine::Vector2 touched : {PlaceOf(*gate.price), place}) {
    Pass(1.5);
    Touch({touched});
    EXPECT_LT(VQD::SaveUtils::ShownGold(), before) << "a soldier is hired, by the price as by the button";
    before = VQD::SaveUtils::ShownGold();
  }
  VQD::SaveUtils::GMGold(next.cost + 1000);
  ASSERT_TRUE(Run([&] { return gate.levelUpBtn->IsActiveInScene(); }, 3));
  Pass(1);
  Touch({place});
  EXPECT_EQ(hall.curLevel, 2);
}

// A story, or the clouds, may take the map away from a finger and give it back at any moment of a drag.
TEST_F(Tap, AFingerOnlyMovesTheMapAsFarAsItMovesWhileTheMapTakesTouches) {
  EnterQuietMap();
  MapManager& map = MapManager::Instance();
  VQD::SMapManager& island = VQD::SMapManager::Instance();
  VQD::PlayerSoldier* soldier = island.actorCtrl->AllPlayerSoldier().begin()->value;
  const Engine::Vector3 home = soldier->Position();
  const Engine::Referable story;
  enum Start { Water, Soldier };
  struct Case {
    const char* name;
    Start start;
    std::vector<bool> takesTouches;  // at each step of the drag, and when the finger leaves
    bool movesMap;
  };
  // In the first case the finger comes down while the map is deaf and touches count from the third
  // step, so only the rest of the drag may move it. With a soldier under the finger the map stays
  // put, unless a story interrupts: then the soldier is let go and the remaining steps drag the
  // map.
  for (const Case& test :
       {Case{"the clouds part", Water, {false, false, true, true, true}, true},
        Case{"a story in between", Water, {true, true, false, true, true}, true},
        Case{"a story at the end", Water, {true, true, true, false, false}, true},
        Case{"a soldier and a story", Soldier, {true, true, true, false, false}, false},
        Case{"a soldier and a short story", Soldier, {true, true, false, true, true}, true}}) {
    SCOPED_TRACE(test.name);
    map.cameraCtrl->SetCameraToPos(city.x, city.y);
    Pass(0.2);
    const Engine::Vector3 before = map.cameraCtrl->GetCameraPos();
    // Computed after the camera is reset, since the soldier's place on the screen depends on it.
    const Engine::Vector2 start = test.start == Soldier ? PlaceOf(home) : Engine::Vector2(450, 400);
    for (size_t step = 0; step < test.takesTouches.size(); step++) {
      map.SetIsCanInputInteractive(test.takesTouches[step], story);
      // Five steps of 40 pixels, from 0 to 160.
      const Engine::Vector2 place = start + Engine::Vector2(40, 0) * static_cast<float>(step);
      if (step == 0) Engine::Input().Press(place);
      Engine::Input().Move(place);
      Pass(frame);
    }
    Pass(0.2);  // a finger that rests does not flick
    Engine::Input().Release();
    Pass(0.1);
    // Two of the cases end with touches switched off, so they are given back before the next
    // round.
    map.SetIsCanInputInteractive(true, story);
    const float way = glm::distance(map.cameraCtrl->GetCameraPos(), before);
    // The upper bound catches a map that jumps to catch up with the finger; the lower one tells a
    // real move from none.
    EXPECT_LT(way, 6);
    EXPECT_EQ(way > 0.1f, test.movesMap) << way;
    EXPECT_FALSE(island.synthesisCtrl->DraggedSoldier());
    EXPECT_EQ(soldier->Position(), home);
  }
}

TEST_F(Tap, LeadsFromAChestOverFlyingCoinsToTheCounter) {
  EnterQuietMap();
  auto counter = [] {
    Engine::Object* icon = MoneyCounter::Get().moneyFlyTarget;
    // Without an icon the text is "none", which fails the comparison below instead of following a
    // null pointer.
    return icon ? icon->Parent()->FindChild("Value")->Get<Engine::Label>()->Text() : "none";
  };
  auto owned = [] { return VQD::SimulationDataCenter::Instance().playerGameData->playerCacheData.gold; };
  const int64_t before = owned();
  ASSERT_EQ(counter(), ResourceUtils::GetResourceShowStr(before));

  constexpr int64_t reward = 1700;
  Engine::Vector2Int land = city + Engine::Vector2Int(2, -2);
  VQD::MapDropController& drops = *VQD::SMapManager::Instance().dropCtrl;
  drops.AddChestDrop(MapUtils::GetIndexFromGrid(land), MapUtils::GridPosToWorldPos(land.x, land.y, true),
                     reward);
  Pass(3);
  Touch({PlaceOf(land)});
  EXPECT_FALSE(HasMenu()) << "the chest takes the tap, not its land";
  EXPECT_EQ(owned(), before + reward) << "no coin is lost when the game ends now";
  EXPECT_EQ(counter(), ResourceUtils::GetResourceShowStr(before)) << "the coins are still under way";
  // Waits for the first change only. Gold still in flight at that moment shows that the counter
  // rises in steps and not by all 1700 at once.
  ASSERT_TRUE(Run([&] { return counter() != ResourceUtils::GetResourceShowStr(before); }, 3));
  EXPECT_GT(drops.GoldInFlight(), 0) << "it counts coin by coin";
  Pass(6);
  EXPECT_EQ(counter(), ResourceUtils::GetResourceShowStr(before + reward));
}

}  // namespace HotFix_Project
