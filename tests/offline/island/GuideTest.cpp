// How a new player is led through the first minutes.
#include <set>

#include "engine/device/Device.h"
#include "engine/input/Gestures.h"
#include "engine/input/Input.h"
#include "engine/kit/Label.h"
#include "map/camera/InputManager.h"
#include "map/camera/MapCameraController.h"
#include "map/flow/MapLeader.h"
#include "map/menus/MapPopupMenuController.h"
#include "offline/guide/LandStories.h"
#include "tests/offline/island/Island.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelManager.h"
#include "ui/panel/UIManager.h"
#include "ui/panel/UIObject.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project::VQD {
namespace {

class Guide : public Island {
 protected:
  Guide() { GameFrame::Create<Stories>(); }

  static bool IsTelling() {
    BaseUIPanel* panel = PanelManager::Instance().GetShowPanel(PanelID::GuideStoryPanel);
    return panel && panel->IsOpen();
  }
  static Engine::Object& PartOfPanel(const char* name) {
    const BaseUIPanel* panel = PanelManager::Instance().GetShowPanel(PanelID::GuideStoryPanel);
    return *panel->PanelObject()->Get<UIObject>()->GetSingleData(name);
  }
  // Seconds until it holds, or 60.
  static double Await(const std::function<bool()>& condition) {
    double waited = 0;
    for (; waited < 60 && !condition(); waited += 0.1) Pass(0.1);
    return waited;
  }
};

// The player learns to train, to merge and to fight, and tries something else each time.
class FirstLessons : public Guide {
 protected:
  FirstLessons() {
    HotFix::TheSettings().guide = HotFix::Settings::Guide::Full;
    Setting().initialSoldier = {militia, militia};
    Enter();
    HearNotices(told);
  }
  static MapNewGuideController& Lesson() { return *Manager().mapNewGuideCtrl; }
  static bool MayTouchMap() { return MapManager::Instance().IsCanInputInteractive(); }
  static Engine::Vector3 View() { return MapManager::Instance().cameraCtrl->GetCameraPos(); }
  static std::string WayTo(const char* what) { return MetaDemo_Key::GetStrByKey(what); }
  static void HearHer() {
    Await([] { return IsTelling(); });
    Await([] { return !IsTelling(); });
    Pass(0.1);
  }
  // To what has just been done: words, or what points at the right thing stirs.
  std::string Answer() {
    Pass(0.1);
    const Engine::Object* pointer = Lesson().Pointer();
    const bool stirs = pointer && pointer->LocalScale() != Engine::Vector3(1);
    Pass(1);
    return std::exchange(told, "") + (stirs ? "the pointer" : "");
  }
  void ExpectAnswersToVainTouches(const char* way) {
    TheMapLeader().TouchInVain();
    EXPECT_EQ(Answer(), WayTo(way));
    TheMapLeader().TouchInVain();
    EXPECT_EQ(Answer(), "the pointer");
  }

  void Train() {
    Await([] { return Lesson().TrainGuideCount() > 0; });
    HearHer();
    ASSERT_EQ(Lesson().TrainGuideCount(), 1);
    ASSERT_FALSE(MayTouchMap());
    ExpectAnswersToVainTouches("guideTrainWay");
    EXPECT_FALSE(Manager().synthesisCtrl->TryStartDragSoldier(Land(firstFreeLand).index));
    EXPECT_FALSE(Lesson().CanOptFog());
    TheMapLeader().TouchInVain(Manager().mapCtrl->mainCityPos);
    ASSERT_TRUE(Manager().trainCtrl->trainingState) << "the hand lies on the castle";
  }

  void Merge() {
    Await([] { return Lesson().IsSynthesisStorying(); });
    ASSERT_TRUE(Lesson().IsSynthesisStorying());
    std::map<int32_t, Engine::Vector3> places;
    for (const auto& [uid, soldier] : Manager().actorCtrl->AllPlayerSoldier())
      places[uid] = soldier->Position();
    HearHer();
    for (const auto& [uid, soldier] : Manager().actorCtrl->AllPlayerSoldier())
      EXPECT_EQ(soldier->Position(), places[uid]) << "who is where holds still while she speaks";
    merged = Lesson().GetSynthesisGuideTargetLand();
    ASSERT_TRUE(merged && merged->ownerSoldier);
    const NpcLand *from = nullptr, *other = nullptr;
    for (const auto& [uid, soldier] : Manager().actorCtrl->AllPlayerSoldier())
      if (const NpcLand* home = soldier->GetPlaceholderLand(); home != merged)
        (Lesson().CanOptLand(home->index) ? from : other) = home;
    ASSERT_TRUE(from && other);
    DragAboutFrom(*from, *other);
    ASSERT_TRUE(merged->ownerSoldier);
    EXPECT_EQ(merged->ownerSoldier->soldierInfo->meta->level, 2);
    EXPECT_FALSE(MayTouchMap()) << "he could move others before the next step";
  }
  void DragAboutFrom(const NpcLand& from, const NpcLand& other) {
    struct Drag {
      const char* name;
      int32_t start;
      Engine::Vector3 end;
      bool isRight;
    };
    const Engine::Vector3 to = merged->Center(), aside = (to - from.Center()) * 0.4f, view = View();
    std::set<std::string> answers;
    for (const Drag& drag : {Drag{"from far away", Land(20).index, to, false},
                             Drag{"the other way", merged->index, from.Center(), false},
                             Drag{"one who isn't meant", other.index, to, false},
                             Drag{"not far enough", from.index, from.Center() + aside, false},
                             Drag{"onto somebody else", from.index, other.Center(), false},
                             Drag{"far beyond him", from.index, to + aside * 10.0f, false},
                             Drag{"nearly there", from.index, to - aside, true}}) {
      SCOPED_TRACE(drag.name);
      MapLeader& map = TheMapLeader();
      ASSERT_TRUE(map.StartDrag(drag.start)) << "the map moves";
      EXPECT_TRUE(map.Drag(drag.start, drag.end));
      EXPECT_TRUE(map.EndDrag(drag.start, drag.end));
      EXPECT_EQ(Lesson().IsSynthesisStorying(), !drag.isRight);
      if (drag.isRight) continue;
      answers.insert(Answer());
      EXPECT_EQ(View(), view) << "it moves under the finger";
    }
    EXPECT_EQ(answers, std::set<std::string>({WayTo("guideMergeWay"), "the pointer"}));
  }

  void Fight() {
    Await([] { return Lesson().BattleGuideStateEnum == BattleGuideState::WaitClickLand; });
    HearHer();
    NpcLand &land = Land(firstWildLand), &beside = Land(firstWildLand + 1);
    EXPECT_TRUE(Lesson().CanOptLand(land.index));
    EXPECT_FALSE(Lesson().CanOptLand(beside.index));
    const Engine::Vector3 view = View();
    EXPECT_TRUE(TheMapLeader().TapTile(beside.landPos, beside.index));
    EXPECT_EQ(Answer(), WayTo("guideAttackWay"));
    EXPECT_TRUE(TheMapLeader().StartDrag(merged->index)) << "the map would move";
    EXPECT_TRUE(TheMapLeader().Drag(land.index, land.Center()));
    EXPECT_TRUE(TheMapLeader().EndDrag(land.index, land.Center()));
    EXPECT_EQ(Answer(), "the pointer");
    EXPECT_EQ(View(), view);
    MapManager::Instance().popupMenuCtrl->ShowMenuLogic(land.landPos.x, land.landPos.y, land.index);
    EXPECT_EQ(Lesson().BattleGuideStateEnum, BattleGuideState::WaitClickAttackBtn);
    ExpectAnswersToVainTouches("guideOrderWay");
    Attack(land);
    Await([&] { return land.LandData() != nullptr; });
    ASSERT_TRUE(land.LandData());
  }

  std::string told;
  const NpcLand* merged = nullptr;  // where they have become one
};

TEST_F(FirstLessons, LeadToALandWithinTwoMinutes) {
  const double start = Engine::Time().now;
  ASSERT_NO_FATAL_FAILURE(Train());
  ASSERT_NO_FATAL_FAILURE(Merge());
  ASSERT_NO_FATAL_FAILURE(Fight());
  EXPECT_LT(Engine::Time().now - start, 120);
  Await([] { return !Lesson().IsGuiding(); });
  EXPECT_FALSE(Lesson().IsGuiding());
  EXPECT_TRUE(Lesson().CanOptFog());
  EXPECT_TRUE(MayTouchMap());
}

TEST_F(Guide, GoesOnWhenTheLandToAttackIsThePlayersAlready) {
  HotFix::TheSettings().guide = HotFix::Settings::Guide::Full;
  Setting().initialSoldier = {militia};
  for (const MetaDemo_Guide& step : MetaDemo_Guide::GetAll()) {
    auto& row = const_cast<MetaDemo_Guide&>(step);
    constexpr int32_t battle = 3, talk = 4;
    if (row.type == battle)
      row.param1 = firstFreeLand;
    else
      row.type = talk;
  }
  Enter();
  MapNewGuideController& guide = *Manager().mapNewGuideCtrl;
  ASSERT_TRUE(guide.IsGuiding());
  for (int32_t minute = 0; minute < 3; minute++) Await([&] { return !guide.IsGuiding(); });
  EXPECT_FALSE(guide.IsGuiding());
}

TEST_F(Guide, AStoryWaitsForTheOneThatIsTold) {
  Enter();
  std::string heard;
  GuideStoryUtils::ShowGuideStory({.story = {"guideEnd1"}, .closeCallBack = [&] { heard += "1"; }});
  GuideStoryUtils::ShowGuideStory(
      {.story = {"guideEnd2", "guideEnd3"}, .closeCallBack = [&] { heard += "2"; }});
  const double line = Setting().dialogInterval;
  Pass(line + 0.5);
  EXPECT_EQ(heard, "1");
  Pass(line);
  EXPECT_TRUE(IsTelling());
  Pass(line + 0.5);
  EXPECT_EQ(heard, "12");
  EXPECT_FALSE(IsTelling());
}

TEST_F(Guide, TheGameGoesOnAroundARemarkUntilSomebodyIsCalled) {
  Enter();
  GuideStoryUtils::ShowGuideStory({.story = {"storyPie1", "storyWell1"}, .isRemark = true});
  Pass(1);
  ASSERT_TRUE(IsTelling());
  const Engine::Device& device = Engine::TheDevice();
  const Engine::Vector2 screen(device.screenWidth, device.screenHeight);
  EXPECT_FALSE(Engine::PickAt(screen * 0.5f).isInterface);
  auto isRemarkThere = [&] { return Engine::PickAt(screen * Engine::Vector2(0.5f, 0.08f)).isInterface; };
  EXPECT_TRUE(isRemarkThere());
  for (bool isMapShown : {false, true}) {
    UIManager::ShowMainCameraActive(isMapShown);
    Pass(0.2);
    EXPECT_EQ(isRemarkThere(), isMapShown) << "it lies over no other screen";
  }
  std::string heard;
  GuideStoryUtils::ShowGuideStory({.story = {"villageTalk1"}, .closeCallBack = [&] { heard = "bread"; }});
  Pass(1);
  EXPECT_TRUE(PartOfPanel("speech").IsActiveInScene()) << "nobody waits for the end of a remark";
  Pass(Setting().dialogInterval);
  EXPECT_EQ(heard, "bread");
}

TEST_F(Guide, AsksBeforeItMovesTheMapOfSomebodyWhoHasMovedIt) {
  Enter();
  PlayerSoldier& soldier = AddSoldier(militia);
  soldier.TakeDamage(soldier.CurPower());
  const MapCameraController& view = *MapManager::Instance().cameraCtrl;
  auto& finger = Code::Map::InputManager::Instance();
  finger.canInput = true;
  Engine::Gesture gesture;
  finger.OnSwipeStart(gesture);
  gesture.position.x -= 3000;
  finger.OnSwipe(gesture);
  auto isHeSeen = [&] {
    const Engine::Vector3 place = view.CurCamera()->WorldToViewport(soldier.Position());
    return place.x > 0 && place.x < 1 && place.y > 0 && place.y < 1;
  };
  ASSERT_FALSE(isHeSeen());
  const Engine::Vector3 place = view.GetCameraPos();
  auto says = [](const char* line) {
    return IsTelling() &&
           PartOfPanel("remarkLabel").Get<Engine::Label>()->Text() == MetaDemo_Key::GetStrByKey(line);
  };
  Await([&] { return says("adviceElsewhere"); });
  ASSERT_TRUE(says("adviceElsewhere"));
  Pass(2);
  EXPECT_EQ(view.GetCameraPos(), place);
  Engine::TouchEvents::Of(PartOfPanel("remark")).Click(PartOfPanel("remark"));
  Await([&] { return says("adviceHeal"); });
  EXPECT_TRUE(says("adviceHeal"));
  EXPECT_TRUE(isHeSeen());
}

TEST_F(Guide, ARemarkIsMadeSoonOrNotAtAllAndEndsWithItsOccasion) {
  Enter();
  auto isSaid = [](const char* line) {
    return IsTelling() &&
           PartOfPanel("remarkLabel").Get<Engine::Label>()->Text() == MetaDemo_Key::GetStrByKey(line);
  };
  auto remark = [](std::vector<std::string> lines, std::function<bool()> holds = nullptr) {
    GuideStoryUtils::ShowGuideStory({.story = std::move(lines), .isRemark = true, .holds = std::move(holds)});
  };
  const double line = Setting().dialogInterval;
  remark({"storyPie1", "storyWell1"});
  remark({"storyMine1"});
  Pass(1.5 * line);
  EXPECT_TRUE(isSaid("storyWell1"));
  bool holds = true;
  remark({"storyBerta1"}, [&] { return holds; });
  Pass(line);
  EXPECT_TRUE(isSaid("storyBerta1")) << "the mine was taken long ago";
  holds = false;
  Pass(0.2);
  EXPECT_FALSE(IsTelling());
}

TEST_F(Guide, ARemarkLiesBesideWhatItIsAbout) {
  Enter();
  const Engine::Vector3 middle = MapManager::Instance().cameraCtrl->GetVisionCenterPos();
  const float height = static_cast<float>(Engine::TheDevice().screenHeight);
  for (float way : {0.0f, -6.0f, 0.0f}) {  // to the foot of the screen
    GuideStoryUtils::ShowGuideStory(
        {.story = {"storyPie1"}, .isRemark = true, .place = middle + Engine::Vector3(0, 0, way)});
    Pass(1);
    const auto& slip = *PartOfPanel("remark").Get<Engine::Widget>();
    const float place = UIUtil::UICamera()->WorldToScreen(slip.WorldCenter()).y / height;
    EXPECT_EQ(place > 0.7f, way < 0) << place;
    EXPECT_EQ(place < 0.2f, way == 0) << place;
    Await([] { return !IsTelling(); });
  }
}

TEST_F(Guide, ATapOnARemarkReachesTheMapWhileItIsNew) {
  Enter();
  Engine::Vector2 tapped(0);
  struct Map {
    Engine::Vector2& tapped;
    void OnTap(Engine::Gesture& tap) { tapped = tap.position; }
  } map{tapped};
  Engine::Gestures().SimpleTap.Add({&map, &Map::OnTap});
  const Engine::Device& device = Engine::TheDevice();
  const Engine::Vector2 place =
      Engine::Vector2(device.screenWidth, device.screenHeight) * Engine::Vector2(0.4f, 0.08f);
  struct Case {
    const char* name;
    double seconds;  // since it came
    bool followsStory, reachesMap;
  };
  for (const Case& test :
       {Case{"nobody can have seen it", 1, false, true}, Case{"it has been read", 2.5, false, false},
        Case{"the tap was for the next page", 1, true, false}}) {
    SCOPED_TRACE(test.name);
    if (test.followsStory) {
      GuideStoryUtils::ShowGuideStory({.story = {"guideEnd1"}});
      Await([] { return IsTelling(); });
      Await([] { return !IsTelling(); });
    }
    GuideStoryUtils::ShowGuideStory({.story = {"storyPie1"}, .isRemark = true});
    Pass(test.seconds);
    ASSERT_TRUE(Engine::PickAt(place).isInterface);
    tapped = {};
    Engine::Input().Press(place);
    Pass(0.1);
    Engine::Input().Release();
    Pass(0.2);
    EXPECT_EQ(tapped, test.reachesMap ? place : Engine::Vector2(0));
    EXPECT_FALSE(IsTelling());
    Pass(5);
  }
}

// A touch is for what it comes down on, but whoever taps the map to go on, or the paper a moment too late, means the paper.
TEST_F(Guide, APlayerTapsTheStewardsPaperAwayOrGoesOnPlaying) {
  Enter();
  const Engine::Device& device = Engine::TheDevice();
  const Engine::Vector2 screen(device.screenWidth, device.screenHeight),
      beside = screen * 0.7f, paper = screen * Engine::Vector2(0.6f, 0.15f);
  auto isHers = [](Engine::Vector2 place) { return Engine::PickAt(place).isInterface; };
  auto tap = [](Engine::Vector2 place) {
    Engine::Input().Press(place);
    Pass(0.1);
    Engine::Input().Release();
    Pass(0.3);
  };
  struct Case {
    const char* name;
    std::vector<std::string> story;
    bool asks;
    Engine::Vector2 goesOn;
    bool isFirstFree, isLastFree;
  };
  for (const Case& test :
       {Case{"a talk", {"guideEnd1", "guideEnd3"}, false, paper, false, true},
        Case{"who is in a hurry", {"guideEnd1", "guideEnd3"}, false, beside, false, false},
        Case{"what can be done at once", {"guideMerge1", "guideMerge2"}, true, beside, true, true}}) {
    SCOPED_TRACE(test.name);
    GuideStoryUtils::ShowGuideStory({.story = test.story, .asks = test.asks});
    Pass(1);
    EXPECT_EQ(!isHers(beside), test.isFirstFree);
    EXPECT_TRUE(isHers(paper));
    tap(test.goesOn);
    ASSERT_TRUE(IsTelling());
    Pass(0.5);
    EXPECT_EQ(!isHers(beside), test.isLastFree);
    tap(beside);
    EXPECT_FALSE(IsTelling()) << "it is in nobody's way";
    MapManager::Instance().popupMenuCtrl->HidePopupMenu(false);
    Pass(1);
  }
  GuideStoryUtils::ShowGuideStory({.story = {"guideEnd1"}});
  Await([] { return IsTelling(); });
  Pass(1);
  EXPECT_TRUE(isHers(beside)) << "he has gone on there before";
  Pass(Setting().dialogInterval - 1.3);
  EXPECT_TRUE(IsTelling());
  EXPECT_TRUE(isHers(paper));
  EXPECT_LT(PartOfPanel("speech").Get<Engine::Widget>()->Alpha(), 0.1f);
}

TEST_F(Guide, WhoPlayedBeforeTheIslandChangedHearsOneNewStoryAndMovesOutOfTheVillage) {
  Enter();
  PlayerSoldier& soldier = AddSoldier(militia);
  int32_t village = 0;
  for (int32_t i = firstWildLand; i < 48; i++) {
    NpcLand& land = Land(i);
    Manager().mapCtrl->OccupiedLandSuccess(&land);
    SaveUtils::SaveLand(land.Record());
    if (Manager().mapCtrl->IsMapResPoint(land.index)) village = land.index;
  }
  ASSERT_NE(village, 0);
  Save().guideLandList.clear();
  Save().cityLevel = MetaDemo_Building::Last()->level;  // nothing is to be said of the next one
  auto record = *Save().soldierList.Get(Engine::ToText(soldier.GetPlaceholderLand()->index));
  Save().soldierList.Clear();
  record.landIndex = village;
  Save().soldierList.Add(Engine::ToText(village), Schema::New(record));
  SaveUtils::ForceSave();
  Pass(0.1);

  Restart([] { GameFrame::Create<Stories>(); });
  ASSERT_EQ(Manager().actorCtrl->AllPlayerSoldier().Count(), 1);
  const NpcLand* home = Manager().actorCtrl->AllPlayerSoldier().begin()->value->GetPlaceholderLand();
  EXPECT_FALSE(Manager().mapCtrl->IsMapResPoint(home->index));
  EXPECT_TRUE(Save().soldierList.Contains(Engine::ToText(home->index)));
  EXPECT_FALSE(Save().soldierList.Contains(Engine::ToText(village)));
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
  menus.HidePopupMenu(false);
  Pass(0.5);
  EXPECT_TRUE(IsTelling());
}

TEST_F(Guide, WhoCallsForHelpIsHeardAtOnce) {
  Enter();
  const NpcLand& land = Land(firstWildLand);
  MapManager::Instance().popupMenuCtrl->ShowMenuLogic(land.landPos.x, land.landPos.y, land.index);
  Manager().stories->OnClickHelp();
  Pass(0.5);
  EXPECT_TRUE(IsTelling()) << "not after the menu, as often as she was touched until then";
}

TEST_F(Guide, VillagesOfOthersTellTheirOwnStoriesFirst) {
  Enter();
  int32_t village = 0;
  for (const auto& [index, land] : Manager().actorCtrl->AllNpcLand()) {
    const auto* meta = Manager().resPointCtrl->GetResPointMeta(index);
    if (meta && meta->type == static_cast<int32_t>(MapResType::Village) && !land->LandData()) village = index;
  }
  const auto& stories = Manager().resPointCtrl->GetResPointMeta(village)->solidDialogue;
  int32_t goesOnWith = 0;
  auto tap = [&](float share) {
    Engine::Chance().next = {share};
    bool isTold =
        Manager().resPointCtrl->TryPlayResResPointStory(village, [&](int32_t land) { goesOnWith = land; });
    Engine::Chance().next.clear();
    if (isTold) Pass(2.0 * Setting().dialogInterval);
    return isTold;
  };
  EXPECT_FALSE(tap(0)) << "not every tap tells one";
  for (size_t told = 1; told <= stories.size() + 2; told++) {
    EXPECT_TRUE(tap(0.99f));
    EXPECT_EQ(Save().villageTapCount, std::min(told, stories.size()));
  }
  EXPECT_EQ(goesOnWith, village);
}

}  // namespace
}  // namespace HotFix_Project::VQD
