// How a new player is led through the first minutes.
#include "engine/device/Device.h"
#include "engine/input/Gestures.h"
#include "engine/input/Input.h"
#include "engine/input/Picker.h"
#include "map/bars/MapCityBaseInfoWindow.h"
#include "map/camera/InputManager.h"
#include "map/camera/MapCameraController.h"
#include "map/flow/MapLeader.h"
#include "map/menus/MapPopupMenuController.h"
#include "offline/guide/LandStories.h"
#include "tests/offline/island/Island.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelManager.h"
#include "ui/panel/PanelUtils.h"
#include "ui/popupmenu/PopupMenuManager.h"

namespace HotFix_Project::VQD {
namespace {

// Leads a new player through the island by the clock alone, and checks what he may touch, what he
// is told and when. The constructor registers whoever tells stories before the player enters, and
// tests then let time pass until the story panel has opened or closed. FirstLessons plays
// training, merging and fighting in that order: one step leaves behind the soldiers that the next
// one needs, and waits for its own task before it acts. The other tests enter the map themselves,
// after they have changed the rules or the save.
class Guide : public Island {
 protected:
  Guide() { GameFrame::Create<Stories>(); }

  static bool IsTelling() {
    BaseUIPanel* panel = PanelManager::Instance().GetShowPanel(PanelID::GuideStoryPanel);
    return panel && panel->IsOpen();
  }
  // Seconds until it holds, or 60.
  static double Await(const std::function<bool()>& condition) {
    double waited = 0;
    // The condition is looked at before time passes, so one that holds already costs nothing and
    // gives 0. Running out of time is no failure here: callers have to check the result, or the
    // condition once more.
    for (; waited < 60 && !condition(); waited += 0.1) Pass(0.1);
    return waited;
  }
};

// A story, the hall and the sea chart may overlap, and whoever ends one may say nothing.
TEST_F(Guide, TheMapTakesTouchesOnceNobodyKeepsThemFromItAnyMore) {
  Enter();
  MapManager& map = MapManager::Instance();
  // The map keeps touches away per holder, so the story and the hall each need an object of their
  // own. One that gives its hold back doesn't end the other's.
  const auto story = std::make_unique<Engine::Referable>();
  auto hall = std::make_unique<Engine::Referable>();
  map.SetIsCanInputInteractive(false, *story);
  map.SetIsCanInputInteractive(false, *hall);
  Pass(2);
  EXPECT_FALSE(map.IsCanInputInteractive()) << "the clouds have parted";
  map.SetIsCanInputInteractive(true, *story);
  EXPECT_FALSE(map.IsCanInputInteractive()) << "one of two has ended";
  // The hall is destroyed without giving its hold back. Two frames later the map has to be open,
  // so a hold may not outlive its holder.
  hall.reset();
  Pass(0.1);
  EXPECT_TRUE(map.IsCanInputInteractive() && Code::Map::InputManager::Instance().canInput);

  // This hold is never given back, and its holder lives until the test ends. Entering anew has to
  // drop it: after 1 second the map is still closed, after 2.5 it is open.
  map.SetIsCanInputInteractive(false, *story);
  map.InitMap();  // he has logged in again
  map.EnterMap();
  Pass(1);
  EXPECT_FALSE(map.IsCanInputInteractive());
  Pass(1.5);
  EXPECT_TRUE(map.IsCanInputInteractive() && Code::Map::InputManager::Instance().canInput);
}

// The player learns to train, to merge and to fight, and tries something else each time.
class FirstLessons : public Guide {
 protected:
  // The rules have to be set before Enter, which begins the island with them. Notices are heard
  // only afterwards, so nothing said on entering counts as an answer to a touch.
  FirstLessons() {
    HotFix::TheSettings().guide = HotFix::Settings::Guide::Full;
    Setting().initialSoldier = {militia, militia};
    Enter();
    HearNotices(told);
  }
  static MapNewGuideController& Lesson() { return *Manager().mapNewGuideCtrl; }
  static bool MayTouchMap() { return MapManager::Instance().IsCanInputInteractive(); }
  // The lesson has begun, and she has said what it is about.
  static void AwaitLesson(GuideTask task) {
    // Waits for the task first and then for the end of her story, because the panel may not be
    // open yet when the task changes. The assertion at the end leaves only this function, which is
    // why callers wrap it in ASSERT_NO_FATAL_FAILURE.
    Await([=] { return Lesson().Task() == task; });
    Await([] { return !IsTelling(); });
    Pass(0.1);
    ASSERT_EQ(Lesson().Task(), task);
  }
  // To what has just been done.
  std::string Answer() {
    Pass(0.1);
    // Takes the notice away as it is read, so that an empty answer later means silence and not the
    // same notice again.
    return std::exchange(told, "");
  }
  static std::string WayTo(const char* what) { return MetaDemo_Key::GetStrByKey(what); }
  static void Tap(const NpcLand& land) {
    // The leader gets the tap first, and the menu is asked for only if he hasn't dealt with it. A
    // lesson can thus swallow a tap on the wrong land.
    if (!TheMapLeader().TapTile(land.landPos, land.index))
      MapManager::Instance().popupMenuCtrl->ShowMenuLogic(land.landPos.x, land.landPos.y, land.index);
  }
  static bool IsMenuOpen() { return PopupMenuManager::Instance().IsActive(); }
  static bool Drag(const NpcLand& from, const NpcLand& to) {
    MapLeader& map = TheMapLeader();
    // A refused step ends the drag, and the later ones aren't tried. True means only that the
    // three steps were taken, not that anybody merged.
    return map.StartDrag(from.index) && map.Drag(to.index, to.Center()) && map.EndDrag(to.index, to.Center());
  }

  // Who has dragged the map out to the sea, and touches something there.
  static void ExpectWayBack(const NpcLand& lesson) {
    MapCameraController& camera = *MapManager::Instance().cameraCtrl;
    const Engine::Vector2 screen(Engine::TheDevice().screenWidth, Engine::TheDevice().screenHeight);
    for (const float place : {0.4f, 0.9f}) {  // in the map's last corner, and beyond it
      const Engine::Vector2Int corner = MapConfig::sceneMaxGridPos;
      // The camera is sent away again in both rounds, as the touch of the first one has brought it
      // back to the lesson. Without that the second round would pass without doing anything.
      camera.SetCameraToPos(corner.x, corner.y);
      MapManager::Instance().popupMenuCtrl->OnClickMapNode({.position = screen * place});
      Pass(2);
      EXPECT_EQ(MapUtils::WorldPosToGridPos(camera.GetVisionCenterPos()), lesson.landPos) << place;
    }
  }

  void Train() {
    ASSERT_NO_FATAL_FAILURE(AwaitLesson(GuideTask::Train));
    const MapCityBaseInfoWindow& gate = *MapCityBaseInfoWindow::selfCityWindow();
    EXPECT_TRUE(gate.guideFinger->IsActive());
    EXPECT_FALSE(MayTouchMap());
    // She has been silent for only 0.1 to 0.2 seconds, so this touch gets no answer. The next one
    // comes about 0.6 seconds later and is told the way.
    TheMapLeader().TouchInVain();
    EXPECT_EQ(Answer(), "") << "he wanted to hurry her";
    Pass(0.5);
    TheMapLeader().TouchInVain();
    EXPECT_EQ(Answer(), WayTo("guideTrainWay"));
    // The city's own ground, a free land and a wild one: none of them may open a menu or start the
    // training during this lesson.
    for (int32_t place : {0, firstFreeLand, firstWildLand}) Tap(Land(place));
    EXPECT_FALSE(IsMenuOpen() || Manager().trainCtrl->trainingState) << "only the button hires";
    EXPECT_FALSE(Drag(Land(firstFreeLand), Land(firstFreeLand + 3)));
    Engine::TouchEvents::Of(*gate.trainingBtn).Click(*gate.trainingBtn);
    ASSERT_TRUE(Manager().trainCtrl->trainingState);
  }

  void Merge() {
    ASSERT_NO_FATAL_FAILURE(AwaitLesson(GuideTask::Merge));
    // The lesson is about these two places, and about this direction: from the tenth to the
    // eleventh. The other way round is refused below.
    const NpcLand &first = Land(10), &second = Land(11);
    ASSERT_TRUE(first.ownerSoldier && second.ownerSoldier);
    const NpcLand* other = nullptr;
    // Looks for a soldier who stands on neither of the two lands. Two were there from the start
    // and one has been trained, so there should be somebody.
    for (const auto& [uid, soldier] : Manager().actorCtrl->AllPlayerSoldier())
      if (const NpcLand* home = soldier->GetPlaceholderLand(); home != &first && home != &second)
        other = home;
    ASSERT_TRUE(other);
    EXPECT_FALSE(Drag(second, first)) << "the other way";
    EXPECT_FALSE(Drag(*other, second)) << "one who isn't meant";
    // This drag is accepted to its end but changes nothing: the lesson still waits for its merge,
    // and the first soldier must be home again for the right drag below.
    EXPECT_TRUE(Drag(first, *other)) << "he goes back";
    EXPECT_EQ(Lesson().Task(), GuideTask::Merge);
    ExpectWayBack(second);
    EXPECT_TRUE(Drag(first, second));
    ASSERT_TRUE(second.ownerSoldier);
    // Two militiamen of level 1 have become one of level 2, on the land where the second one
    // stood.
    EXPECT_EQ(second.ownerSoldier->soldierInfo->meta->level, 2);
  }

  void Fight() {
    ASSERT_NO_FATAL_FAILURE(AwaitLesson(GuideTask::WaitClickLand));
    NpcLand& land = Land(firstWildLand);
    ExpectWayBack(land);
    // The neighbour of the land that is meant. The tap is answered with a hint instead of a menu,
    // while the same tap on the right land opens one.
    Tap(Land(firstWildLand + 1));
    EXPECT_FALSE(IsMenuOpen());
    EXPECT_EQ(Answer(), WayTo("guideAttackWay"));
    Tap(land);
    ASSERT_TRUE(IsMenuOpen());
    TheMapLeader().TouchInVain();
    EXPECT_EQ(Answer(), WayTo("guideOrderWay"));
    // During the lesson the menu can't be put away before the order is given, or he would be left
    // with nothing to go on with. After ClickAttackTarget the same call closes it.
    MapManager::Instance().popupMenuCtrl->TryHidePopupMenu();
    EXPECT_TRUE(IsMenuOpen()) << "until he attacks";
    Manager().ClickAttackTarget(land.index, land.landPos);
    MapManager::Instance().popupMenuCtrl->TryHidePopupMenu();
    EXPECT_FALSE(IsMenuOpen());
    // The land has no data until it is the player's, so this waits for the march and the fight to
    // end in a conquest.
    Await([&] { return land.LandData() != nullptr; });
    ASSERT_TRUE(land.LandData());
  }

  std::string told;
};

TEST_F(FirstLessons, LeadToALandWithinTwoMinutes) {
  // The fixture has entered already, so the two minutes begin on the map. They are seconds of the
  // driven clock, not of the computer running the test.
  const double start = Engine::Time().now;
  ASSERT_NO_FATAL_FAILURE(Train());
  ASSERT_NO_FATAL_FAILURE(Merge());
  ASSERT_NO_FATAL_FAILURE(Fight());
  EXPECT_LT(Engine::Time().now - start, 120);
  Await([] { return !Lesson().IsGuiding(); });
  EXPECT_FALSE(Lesson().IsGuiding());
  EXPECT_TRUE(Lesson().Allows(GuidedTouch::Fog));
  EXPECT_TRUE(MayTouchMap());

  // In the lesson this very land was refused. Now its menu opens, and it has to stay open while
  // another land is conquered.
  Tap(Land(firstWildLand + 1));
  ASSERT_TRUE(IsMenuOpen());
  Manager().mapCtrl->OccupiedLandSuccess(&Land(firstWildLand + 2));
  EXPECT_TRUE(IsMenuOpen()) << "from now on a conquest leaves it open";
}

TEST_F(FirstLessons, AreFollowedByTheUsualHintsForWhoHasLeftInTheMiddle) {
  ASSERT_NO_FATAL_FAILURE(Train());
  Await([] { return Lesson().Task() != GuideTask::Train; });
  std::string story;
  // Saves and starts the program again. A restart goes back to hints and forgets who listens, so
  // the full guide and the listener are set up anew before he enters.
  auto comeBack = [&] {
    SaveUtils::ForceSave();
    Pass(0.1);
    Restart([&] {
      HotFix::TheSettings().guide = HotFix::Settings::Guide::Full;
      HearStories(story);
    });
  };
  comeBack();
  // The lessons aren't taken up again, although the full guide is switched on. In their place the
  // first wild land gets a mark, and its menu a finger.
  EXPECT_FALSE(Lesson().IsGuiding());
  NpcLand& land = Land(firstWildLand);
  EXPECT_EQ(FindMark("landSelect"), &land);
  MapManager::Instance().popupMenuCtrl->ShowMenuLogic(land.landPos.x, land.landPos.y, land.index);
  EXPECT_TRUE(TheMapLeader().TellTarget(land.landPos)->showsFinger);

  Manager().mapCtrl->OccupiedLandSuccess(&land);
  // A conquest made by hand has to be stored as well, or the land would be wild again after the
  // next restart and its mark would return.
  SaveUtils::SaveLand(land.Record());
  // A soldier of the second level is what shows that he has merged before. Without one the story
  // about merging has to come within 20 seconds, with one it must not.
  for (bool hasMerged : {false, true}) {
    if (hasMerged) AddSoldier(militia + 1);
    comeBack();
    EXPECT_EQ(FindMark("landSelect"), nullptr);
    Manager().mainBuildingCtrl->curCityHallPanelAfterLevel = 2;
    Pass(20);
    EXPECT_EQ(story == Setting().mergeGuide[0], !hasMerged);
    // The variable outlives the restart, so the first round's story would otherwise be taken for
    // one told in the second.
    story.clear();
  }
}

TEST_F(Guide, GoesOnWithTheNextConquestWhenTheLandToAttackIsThePlayersAlready) {
  HotFix::TheSettings().guide = HotFix::Settings::Guide::Full;
  Setting().initialSoldier = {militia};
  // Makes the steps of battle point to land 8, which is the player's from the start, and turns the
  // others into talk. No step then waits for training or merging, and the guide has to look for
  // another land by itself.
  for (const MetaDemo_Guide& step : MetaDemo_Guide::GetAll()) {
    auto& row = const_cast<MetaDemo_Guide&>(step);
    constexpr int32_t battle = 3, talk = 4;
    if (row.type == battle)
      row.param1 = firstFreeLand;
    else
      row.type = talk;
  }
  Enter();
  const MapManager& map = MapManager::Instance();
  // Await gives up after 60 seconds, so it is called three times for up to three minutes. Once the
  // condition holds, the remaining calls return at once. The clock has to be past 30, so that a
  // quiet moment at the beginning doesn't count.
  for (int32_t minute = 0; minute < 3; minute++)
    Await([&] { return !IsTelling() && map.IsCanInputInteractive() && Engine::Time().now > 30; });
  MapNewGuideController& guide = *Manager().mapNewGuideCtrl;
  ASSERT_TRUE(guide.IsGuiding());
  NpcLand& land = Land(firstWildLand);
  // The guide was sent to land 8 and now allows the touch on land 12, the first one still to be
  // conquered.
  ASSERT_TRUE(guide.Allows(GuidedTouch::Land, land.index));
  Manager().mapCtrl->OccupiedLandSuccess(&land);
  for (int32_t minute = 0; minute < 2; minute++) Await([&] { return !guide.IsGuiding(); });
  EXPECT_FALSE(guide.IsGuiding());
}

TEST_F(Guide, WhileAStoryIsToldOthersAreDroppedUnlessALessonGoesOnAfterThem) {
  Enter();
  std::string heard;
  // Of these four stories the first is told at once. The third has somebody waiting for its end
  // and is kept, while the second and the fourth are dropped. Two lines are told instead of six,
  // so "12" is complete after two intervals and a second; the two lines of a kept second story
  // would not fit in.
  GuideStoryUtils::ShowGuideStory({.story = {"guideEnd1"}, .closeCallBack = [&] { heard += "1"; }});
  GuideStoryUtils::ShowGuideStory({.story = {"mergeFirst1", "mergeFirst2"}});
  GuideStoryUtils::ShowGuideStory({.story = {"guideEnd3"}, .closeCallBack = [&] { heard += "2"; }});
  GuideStoryUtils::ShowGuideStory({.story = {"mergeFirst1", "mergeFirst2"}});
  const double line = Setting().dialogInterval;
  Pass(line + 0.5);
  EXPECT_EQ(heard, "1");
  Pass(line + 0.5);
  EXPECT_EQ(heard, "12");
  EXPECT_FALSE(IsTelling());
}

TEST_F(Guide, EachTouchGoesOnWithAStoryAndReachesNothingElse) {
  Enter();
  GuideStoryUtils::ShowGuideStory({.story = {"guideEnd1", "guideEnd3"}});
  Pass(1);
  const Engine::Vector2 screen(Engine::TheDevice().screenWidth, Engine::TheDevice().screenHeight);
  // Two lines need two touches, at different places of the screen. That she is still telling
  // before the second one shows that a touch ends a line and not the whole story.
  for (Engine::Vector2 place : {Engine::Vector2(0.6f, 0.15f), Engine::Vector2(0.7f)}) {
    ASSERT_TRUE(IsTelling());
    Engine::Input().Press(screen * place);
    Pass(0.1);
    Engine::Input().Release();
    Pass(1);
  }
  EXPECT_FALSE(IsTelling());
  EXPECT_FALSE(PopupMenuManager::Instance().IsActive());
}

TEST_F(Guide, WhoPlayedBeforeTheIslandChangedHearsOneNewStoryAndMovesOutOfTheVillage) {
  Enter();
  PlayerSoldier& soldier = AddSoldier(militia);
  int32_t village = 0;
  // Conquers the lands from 12 to 47 and stores them, and remembers the last village among them.
  // Zero stands for none found.
  for (int32_t i = firstWildLand; i < 48; i++) {
    NpcLand& land = Land(i);
    Manager().mapCtrl->OccupiedLandSuccess(&land);
    SaveUtils::SaveLand(land.Record());
    if (Manager().mapCtrl->IsMapResPoint(land.index)) village = land.index;
  }
  ASSERT_NE(village, 0);
  Save().guideLandList.clear();
  Save().cityLevel = MetaDemo_Building::Last()->level;  // nothing is to be said of the next one
  // A copy, taken before the list is cleared. The soldier is then stored under the village, with
  // the key and landIndex changed together, as a save from before would have him.
  auto record = *Save().soldierList.Get(Engine::ToText(soldier.GetPlaceholderLand()->index));
  Save().soldierList.Clear();
  record.landIndex = village;
  Save().soldierList.Add(Engine::ToText(village), Schema::New(record));
  SaveUtils::ForceSave();
  Pass(0.1);

  Restart([] { GameFrame::Create<Stories>(); });
  // The restart begins without initial soldiers, so the only one is he who was stored. He has to
  // stand elsewhere, and the save has to have moved him too, under his new land's key.
  ASSERT_EQ(Manager().actorCtrl->AllPlayerSoldier().Count(), 1);
  const NpcLand* home = Manager().actorCtrl->AllPlayerSoldier().begin()->value->GetPlaceholderLand();
  EXPECT_FALSE(Manager().mapCtrl->IsMapResPoint(home->index));
  EXPECT_TRUE(Save().soldierList.Contains(Engine::ToText(home->index)));
  EXPECT_FALSE(Save().soldierList.Contains(Engine::ToText(village)));
  // Less than 60 means that the story did come. It may not be followed by a second one.
  EXPECT_LT(Await([] { return IsTelling(); }), 60);
  Await([] { return !IsTelling(); });
  Pass(1);
  EXPECT_FALSE(IsTelling());
}

TEST_F(Guide, AStoryWaitsUntilTheMenuOfALandIsClosed) {
  Enter();
  MapPopupMenuController& menus = *MapManager::Instance().popupMenuCtrl;
  const NpcLand& land = Land(firstWildLand);
  menus.ShowMenuLogic(land.landPos.x, land.landPos.y, land.index);
  GuideStoryUtils::ShowGuideStory({.story = {"guideEnd1"}});
  Pass(1);
  EXPECT_FALSE(IsTelling());
  // The story was kept back and not dropped: it begins within half a second of the menu's closing,
  // without being asked for again.
  menus.HidePopupMenu(false);
  Pass(0.5);
  EXPECT_TRUE(IsTelling());
}

TEST_F(Guide, WhoCallsForHelpIsHeardAtOnce) {
  Enter();
  const NpcLand& land = Land(firstWildLand);
  // Once with the menu of a land open and once with the price of a fog block. Other stories wait
  // for a menu to close, but a call for help may not.
  for (const bool isPrice : {false, true}) {
    if (isPrice)
      Manager().fogBlockCtrl->ClickFogBlock(44);
    else
      MapManager::Instance().popupMenuCtrl->ShowMenuLogic(land.landPos.x, land.landPos.y, land.index);
    Manager().stories->OnClickHelp();
    Pass(0.5);
    EXPECT_TRUE(IsTelling()) << "not after what is open, as often as she was touched until then";
    PanelUtils::ClosePanel(PanelID::GuideStoryPanel);
    Pass(1);
  }
}

TEST_F(Guide, VillagesOfOthersTellTheirOwnStoriesFirst) {
  Enter();
  int32_t village = 0;
  // Looks for a village that isn't the player's, which is one without land data.
  for (const auto& [index, land] : Manager().actorCtrl->AllNpcLand()) {
    const auto* meta = Manager().resPointCtrl->GetResPointMeta(index);
    if (meta && meta->type == static_cast<int32_t>(MapResType::Village) && !land->LandData()) village = index;
  }
  const auto& stories = Manager().resPointCtrl->GetResPointMeta(village)->solidDialogue;
  int32_t goesOnWith = 0;
  auto tap = [&](float share) {
    // Fixes the next draw, and clears it afterwards so that a share nobody drew can't decide
    // something later. A draw of 0 tells nothing, one of 0.99 does. After a story two intervals
    // pass, so that the next tap doesn't come in the middle of it.
    Engine::Chance().next = {share};
    bool isTold =
        Manager().resPointCtrl->TryPlayResResPointStory(village, [&](int32_t land) { goesOnWith = land; });
    Engine::Chance().next.clear();
    if (isTold) Pass(2.0 * Setting().dialogInterval);
    return isTold;
  };
  EXPECT_FALSE(tap(0)) << "not every tap tells one";
  // The count rises by one with a story until the village's own are used up, and then stands still
  // although taps go on telling. With three of them it would go 1, 2, 3, 3, 3.
  for (size_t told = 1; told <= stories.size() + 2; told++) {
    EXPECT_TRUE(tap(0.99f));
    EXPECT_EQ(Save().villageTapCount, std::min(told, stories.size()));
  }
  EXPECT_EQ(goesOnWith, village);
}

}  // namespace
}  // namespace HotFix_Project::VQD
