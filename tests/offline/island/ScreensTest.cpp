// What the island shows over the whole screen, and how it is left again.
#include "Code/Framework/core/GameFrame.h"
#include "engine/input/Gestures.h"
#include "engine/input/Picker.h"
#include "engine/kit/Label.h"
#include "map/camera/InputManager.h"
#include "map/camera/MapCameraController.h"
#include "map/camera/SceneCameraController.h"
#include "map/menus/MapPopupMenuController.h"
#include "map/menus/MapPopupMenus.h"
#include "offline/guide/GuideStory.h"
#include "offline/screens/CityHallLevelUpModule.h"
#include "offline/screens/FirstSynthesisModule.h"
#include "offline/screens/PanelID.h"
#include "offline/screens/WorldMapUIModule.h"
#include "tests/offline/island/Island.h"
#include "ui/dialogs/NoticePanel.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelManager.h"
#include "ui/panel/PanelUtils.h"
#include "ui/popupmenu/PopupMenuManager.h"
#include "ui/widgets/UIFollowTarget.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project::VQD {
namespace {

// Lists the modules whose screens these tests open, and enters the island. Open notes which panel
// it opened, and IsOpen asks about that one, so a test names its panel once.
class Screens : public Island {
 protected:
  struct Modules : GameFrame {
    Frame::Modules ListModules() override {
      return New<CityHallLevelUpModule, FirstSynthesisModule, WorldMapUIModule, NoticeModule,
                 GuideStoryModule>();
    }
  };
  Screens() {
    GameFrame::Create<Modules>();
    Enter();
  }

  // Time passes between the call and the fetching of the object, because the shown panel is
  // dereferenced without a check: it must be one that is up by then.
  Engine::Object& Open(int32_t panelId, std::any data = {}) {
    PanelUtils::OpenPanel(panelId, std::move(data));
    Pass(0.2);
    id = panelId;
    return *PanelManager::Instance().GetShowPanel(panelId)->PanelObject();
  }
  // A panel that is gone and one that is there but closed both count as not open.
  bool IsOpen() const {
    BaseUIPanel* panel = PanelManager::Instance().GetShowPanel(id);
    return panel && panel->IsOpen();
  }
  // A failed ASSERT leaves only this function, and the test goes on with its next line. Tests rely
  // on the check: a tap on a hidden object is a failure.
  static void Tap(Engine::Object* object) {
    ASSERT_TRUE(object && object->IsActiveInScene());
    Engine::TouchEvents::Of(*object).Click(*object);
    Pass(0.1);
  }
  // A wrong path gives a sentence instead of a crash, and the failed comparison then prints it.
  static std::string Text(const Engine::Object& screen, const char* path) {
    const Engine::Object* label = screen.FindChild(path);
    return label ? label->Get<Engine::Label>()->Text() : "there is no such label";
  }

  // The panel that Open opened last. After a second Open, IsOpen no longer tells of the first
  // panel.
  int32_t id = 0;
};

TEST_F(Screens, AGrownCityCanBeSeenBeforeATapGoesOn) {
  // Row 3 is the level that was just reached, so the screen has to show 2 as the level before and
  // 3 as the level now.
  auto& screen = Open(PanelID::CityHallLevelUpPanel, MetaDemo_Building::Get(3));
  EXPECT_EQ(Text(screen, "Widget/City/Ribbon/Level"), "Lv.3");
  EXPECT_EQ(Text(screen, "Widget/Recruits/Before/Level"), "Lv.2");
  EXPECT_EQ(Text(screen, "Widget/Recruits/Now/Level"), "Lv.3");
  EXPECT_FALSE(screen.FindChild("Widget/City/CityHall2")->IsActive());
  // This tap comes when only 0.2 has passed since the opening, too early to close the panel. The
  // same tap after 2.5 more does close it.
  Tap(screen.FindChild("Widget/Shade"));
  Pass(2.5);
  EXPECT_TRUE(IsOpen()) << "nor does it go by itself";
  Tap(screen.FindChild("Widget/Shade"));
  EXPECT_FALSE(IsOpen());
  EXPECT_EQ(Manager().mainBuildingCtrl->curCityHallPanelAfterLevel, Manager().mainBuildingCtrl->curLevel);

  // "Tap to go on" comes when a tap does, the next time, too.
  auto& next = Open(PanelID::CityHallLevelUpPanel, MetaDemo_Building::Get(4));
  // Reads the alpha anew at each call, so the same hint can be seen near 0 just after the opening
  // and near 1 once taps count.
  auto hint = [&] { return next.FindChild("Widget/GoOn")->Get<Engine::Label>()->Alpha(); };
  EXPECT_LT(hint(), 0.1f);
  Pass(3);
  EXPECT_GT(hint(), 0.9f);
}

TEST_F(Screens, ANewSoldierIsShownWithHisPowerAndWhatHiringOneCosts) {
  // A std::any gives its value back only as the exact type that was put in, so the soldier is
  // handed over as a Ref and not as a plain reference.
  Engine::Ref<PlayerSoldier> soldier = &AddSoldier(militia + 3);
  auto& screen = Open(PanelID::FirstSynthesisPanel, soldier);
  EXPECT_EQ(Text(screen, "Widget/Facts/Power/Value"), "1.1K");
  EXPECT_EQ(Text(screen, "Widget/Facts/Cost/Value"), "-640");
  Pass(2);
  Tap(screen.FindChild("Widget/Shade"));
  EXPECT_FALSE(IsOpen());
  Pass(1);
  EXPECT_FALSE(SGameConfig::showFirstSynthesisStory) << "it is told once";
}

TEST_F(Screens, TheSeaChartTellsOfOneIslandAtATime) {
  auto& screen = Open(PanelID::WorldMapUIPanel);
  EXPECT_FALSE(HUDRoot::Get().infoContainer->IsActive());
  auto tip = [&](int32_t island) {
    return screen.FindChild(Engine::Format("Widget/Island{0}/BtnRoot/SubRoot", {island}));
  };
  for (int32_t island : {2, 3, 4})
    Tap(screen.FindChild(Engine::Format("Widget/Island{0}/BtnRoot/IsLandBtn", {island})));
  // Island 4 was tapped last, so the tips of 2 and 3 must have been closed by the taps that
  // followed theirs.
  EXPECT_FALSE(tip(2)->IsActive() || tip(3)->IsActive());
  for (int32_t island : {2, 3, 4}) {
    Tap(screen.FindChild(Engine::Format("Widget/Island{0}/BtnRoot/IsLandBtn", {island})));
    // Tap demands an object that is active in the scene, so this also proves that the island's tip
    // came up.
    Tap(tip(island)->FindChild("Tips/Btn"));
    EXPECT_FALSE(tip(island)->IsActive());
    EXPECT_TRUE(IsOpen()) << "no ship goes there yet";
  }
  Tap(screen.FindChild("Widget/Home"));
  EXPECT_FALSE(IsOpen());
  EXPECT_TRUE(HUDRoot::Get().infoContainer->IsActive());
}

TEST_F(Screens, ALandsCardAndANoticeLeaveEachOtherFree) {
  Open(PanelID::NoticePanel);
  TheNoticeData().ShowNotice = true;
  // Its card lies below it, where notices come: there is something else on the other sides.
  NpcLand& land = Land(firstFreeLand);
  MapCameraController& view = *MapManager::Instance().cameraCtrl;
  // The camera goes to the cell one row beyond the land, and then one more unit along z from
  // wherever that has put it.
  view.SetCameraToPos(land.landPos.x, land.landPos.y + 1);
  view.SetCameraToPos(view.GetCameraPos() + Engine::Vector3(0, 0, 1));
  // Two places beyond the land and one on either side are taken. None lies towards negative z,
  // which leaves that side for the card.
  std::vector<WantedPlace> wanted;
  for (Engine::Vector3 way : {Engine::Vector3(0, 0, 2), {0, 0, 4}, {2, 0, 0}, {-2, 0, 0}})
    wanted.push_back({land.Center() + way, 50});
  Engine::Object& anchor = Engine::Object::Create("Land");
  anchor.SetPosition(land.Center());
  // Whichever of the two comes second has to make way for the one that is already there. The
  // result is checked in the same way for both orders.
  for (bool isCardFirst : {true, false}) {
    SCOPED_TRACE(isCardFirst);
    auto openCard = [&] {
      PopupMenuManager::Instance().ShowPopupMenu(std::make_shared<MapMenuTarget>(*land.LandData()), anchor,
                                                 wanted);
    };
    if (isCardFirst) openCard();
    NoticeUtils::ShowSimpleNotice("All your soldiers together");
    Pass(0.5);
    if (!isCardFirst) openCard();
    Pass(1);
    ASSERT_TRUE(PopupMenuManager::Instance().IsActive());
    const Engine::Object& notices =
        *PanelManager::Instance().GetShowPanel(PanelID::NoticePanel)->PanelObject();
    const Engine::Object* frame = notices.FindBelow("Frame");
    ASSERT_TRUE(frame && frame->IsActiveInScene());
    EXPECT_FALSE(PopupMenuManager::Instance().LiesBelow(frame->Get<Engine::Widget>()->WorldCorners()));
    PopupMenuManager::Instance().HidePopupMenu(false);
    Pass(5);
  }
}

// As a village's story does, which covers the screen while it fades.
TEST_F(Screens, ACardThatFollowsAStoryLeavesItsLandFree) {
  Pass(2);
  const NpcLand& land = Land(firstWildLand);
  const Engine::Camera& eye = *MapManager::Instance().cameraCtrl->CurCamera();
  auto height = [&] { return eye.WorldToViewport(land.Center()).y; };
  // Moves the camera one row at a time until the land is at 0.85 of the picture's height or above.
  // The check after the loop catches a last step that pushed it out at the top.
  for (int32_t row = land.landPos.y; height() < 0.85f; row--)
    MapManager::Instance().cameraCtrl->SetCameraToPos(land.landPos.x, row);
  ASSERT_LT(height(), 1) << "there is room only below it";
  GuideStoryUtils::ShowGuideStory(
      {.story = {"guideEnd1"}, .guideType = GuideType::ResPoint, .closeCallBack = [&] {
         MapManager::Instance().popupMenuCtrl->ShowMenuLogic(land.landPos.x, land.landPos.y, land.index);
       }});
  Pass(1);
  ASSERT_TRUE(PanelManager::Instance().GetShowPanel(PanelID::GuideStoryPanel));
  // Closing runs the callback, which opens the land's menu. No time passes before the next check,
  // so the menu must be there as soon as this call returns.
  PanelUtils::ClosePanel(PanelID::GuideStoryPanel);
  ASSERT_TRUE(PopupMenuManager::Instance().IsActive());
  // LiesBelow takes four corners. Giving the same point four times asks about the land's centre
  // alone.
  const Engine::Vector3 place = UIUtil::GetScreenWorldPosition(land.Center());
  EXPECT_FALSE(PopupMenuManager::Instance().LiesBelow({place, place, place, place}));
}

// He pushes the map, and while it glides on he opens the chart.
TEST_F(Screens, TheMapIsTheSeaChartAndIsAsItWasAfterwards) {
  const Engine::Camera& eye = *MapManager::Instance().cameraCtrl->CurCamera();
  Pass(2);  // until the clouds have parted
  const NpcLand& land = Land(firstWildLand);
  MapManager::Instance().popupMenuCtrl->ShowMenuLogic(land.landPos.x, land.landPos.y, land.index);
  Pass(1);
  ASSERT_TRUE(PopupMenuManager::Instance().IsActive()) << "a land to conquer";
  auto& map = *eye.object.Get<Code::Map::MapCameraController>();
  // The finger will move by 200 within 0.05, a speed of 4000 when it lifts, so the map is still
  // gliding when the chart opens.
  Engine::Gesture finger{.position = {960, 540}, .sinceLast = 0.05f};
  map.OnSwipeStart(finger);
  finger.position.y += 200;
  map.OnSwipe(finger);
  map.OnSwipeEnd(finger);
  // Noted after the finger has lifted and before any time passes. The camera must come back to
  // this place, so the glide may not go on beneath the chart or after it.
  const Engine::Vector3 place = eye.object.Position();
  const float fieldOfView = eye.fieldOfView;
  auto& screen = Open(PanelID::WorldMapUIPanel);
  EXPECT_FALSE(PopupMenuManager::Instance().IsActive()) << "no land's menu lies over the sea";
  Pass(1);
  const Engine::Vector3 city = Manager().mapCtrl->mainCityWorldPos;
  // Offsets from the city, doubled for the world: {-8, -25} becomes x -16 and z -50. All four have
  // to be strictly inside the picture, whose sides run from 0 to 1.
  for (Engine::Vector2Int shore : {Engine::Vector2Int(-17, 0), {17, 0}, {0, 20}, {-8, -25}}) {
    const Engine::Vector3 seen = eye.WorldToViewport(city + Engine::Vector3(shore.x, 0, shore.y) * 2.0f);
    EXPECT_TRUE(seen.x > 0 && seen.x < 1 && seen.y > 0 && seen.y < 1) << shore.x << " " << shore.y;
  }
  EXPECT_FALSE(Code::Map::InputManager::Instance().canInput);
  Tap(screen.FindChild("Widget/Home"));
  Pass(1);
  // The place may differ by a rounding error, but the field of view has to be the very same
  // number.
  EXPECT_LT(glm::distance(eye.object.Position(), place), 0.001f);
  EXPECT_EQ(eye.fieldOfView, fieldOfView);
  EXPECT_TRUE(Code::Map::InputManager::Instance().canInput);
}

}  // namespace
}  // namespace HotFix_Project::VQD
