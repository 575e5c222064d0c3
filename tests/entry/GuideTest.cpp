// A new player who only touches what the guide points at: from the first picture of the map to the first
// land.
#include "engine/base/Text.h"
#include "engine/draw/Screen.h"
#include "engine/kit/Controls.h"
#include "engine/scene/World.h"
#include "map/bars/MapCityBaseInfoWindow.h"
#include "offline/SMapManager.h"
#include "offline/SimulationDataCenter.h"
#include "offline/actors/NpcLand.h"
#include "offline/actors/SActorController.h"
#include "offline/guide/MapNewGuideController.h"
#include "tests/entry/MapClient.h"
#include "ui/panel/PanelManager.h"
#include "ui/panel/UIObject.h"
#include "ui/popupmenu/PopupMenuManager.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

using namespace VQD;

class GuidedPlayer : public MapClient, public testing::WithParamInterface<const char*> {
 protected:
  static MapNewGuideController& Guide() { return *SMapManager::Instance().mapNewGuideCtrl; }
  // Entries without land data are not counted, so the number grows when a land gains its data.
  static int32_t Lands() {
    int32_t count = 0;
    for (const auto& [index, land] : SMapManager::Instance().actorCtrl->AllNpcLand())
      count += land->LandData() ? 1 : 0;
    return count;
  }

  // PICTURES=folder ./test entry leaves what the player saw before each touch.
  static void KeepPicture(const std::string& name) {
    if (const char* folder = std::getenv("PICTURES"))
      Engine::ReplaceFile(folder + ("/" + name) + ".png", Engine::TheScreen().TakePicture().EncodePng());
  }

  // What the guide points at now is touched where it is on the screen. None while there is nothing to do.
  static std::string TouchWhatIsShown() {
    // The order decides when several things are open at once: the story comes first, then
    // training, merging and the two steps of the battle. The name returned tells which step it
    // was.
    if (Engine::Object* next = StoryButton()) {
      Touch({OnScreen(*next)});
      return "story";
    }
    if (Guide().TrainGuideCount() > 0) {
      auto* bar = MapCityBaseInfoWindow::selfCityWindow();
      // The guide may ask for training before the button is on the screen; the empty answer lets
      // the caller try again after its pause.
      if (!bar || !bar->trainingBtn || !bar->trainingBtn->IsActiveInScene()) return "";
      Touch({OnScreen(*bar->trainingBtn)});
      return "train";
    }
    if (NpcLand* target = Guide().GetSynthesisGuideTargetLand()) {
      // The way stops at 0.3 and 0.6 to make a drag of it, and names the target twice so that the
      // finger rests there before it lets go.
      const Engine::Vector2 from = PlaceOf(OnlyLandToTouch()->landPos), to = PlaceOf(target->landPos);
      Touch({from, from + (to - from) * 0.3f, from + (to - from) * 0.6f, to, to});
      return "merge";
    }
    if (Guide().BattleGuideStateEnum == BattleGuideState::WaitClickLand) {
      Touch({PlaceOf(OnlyLandToTouch()->landPos)});
      return "land";
    }
    if (Guide().BattleGuideStateEnum == BattleGuideState::WaitClickAttackBtn) {
      if (Engine::Button* attack = MenuButton()) Touch({OnScreen(attack->object)});
      return "attack";
    }
    return "";
  }

 private:
  // Takes the object's own position, not the middle of its collider as PlaceOf does for a button.
  static Engine::Vector2 OnScreen(const Engine::Object& part) {
    return Engine::Vector2(UIUtil::UICamera()->WorldToScreen(part.Position()));
  }
  // Null until the panel is open, its object exists and the button is active, so a story that is
  // still opening is left alone.
  static Engine::Object* StoryButton() {
    BaseUIPanel* story = PanelManager::Instance().GetShowPanel(PanelID::GuideStoryPanel);
    if (!story || !story->IsOpen() || !story->PanelObject()) return nullptr;
    Engine::Object* next = story->PanelObject()->Get<UIObject>()->GetSingleData("nextBtn");
    return next && next->IsActiveInScene() ? next : nullptr;
  }
  // The first land that the guide permits. With none, the error ends the test with a reason, as
  // the callers use the result without looking for null.
  static NpcLand* OnlyLandToTouch() {
    for (const auto& [index, land] : SMapManager::Instance().actorCtrl->AllNpcLand())
      if (Guide().CanOptLand(index)) return land;
    throw std::logic_error("The guide leaves nothing to touch");
  }
  // Null while no button has a parent of that name, and then the caller touches nothing.
  static Engine::Button* MenuButton() {
    for (Engine::Button* button : Engine::TheWorld().FindComponents<Engine::Button>())
      if (button->object.Parent() && button->object.Parent()->name == "0") return button;
    return nullptr;
  }
};

TEST_P(GuidedPlayer, IsLedToTheFirstLandWithinTwoMinutes) {
  // Set before the map is requested, so that the entry runs in this language from the start.
  Engine::TheDevice().language = GetParam();
  RequestMap();
  HotFix::TheSettings().guide = HotFix::Settings::Guide::Full;
  ASSERT_TRUE(
      Run([] { return IsIn<SceneMapState>() && SMapManager::Instance().mapNewGuideCtrl != nullptr; }));
  ASSERT_TRUE(Run([] { return Guide().IsGuiding(); }));
  const double begin = Engine::Time().now;
  const int32_t landsBefore = Lands();
  std::vector<std::string> touched;
  // Goes on past the 120 seconds allowed below, so that a slow guide is reported with its time;
  // 180 stops one that is stuck.
  while (Guide().IsGuiding() && Engine::Time().now < begin + 180) {
    // Adding 1000 keeps the pictures in order when sorted by name: those after 9 and 12 seconds
    // end in 1009 and 1012. The language keeps the two runs apart.
    KeepPicture(
        Engine::Format("{0}-{1}", {GetParam(), 1000 + static_cast<int32_t>(Engine::Time().now - begin)}));
    std::string what = TouchWhatIsShown();
    // Touches of one kind in a row count once: story, story, train is kept as story, train. The
    // last entry tells where a stuck guide stopped.
    if (!what.empty() && (touched.empty() || touched.back() != what)) touched.push_back(what);
    Pass(0.8);  // a person reads
  }
  EXPECT_FALSE(Guide().IsGuiding()) << "it ended at: " << (touched.empty() ? "nothing" : touched.back());
  EXPECT_LT(Engine::Time().now - begin, 120);
  EXPECT_GT(Lands(), landsBefore);
  // Each step has to come up at least once; their order is not checked.
  for (const char* step : {"story", "train", "merge", "land", "attack"})
    EXPECT_TRUE(std::ranges::count(touched, step)) << step;
}
INSTANTIATE_TEST_SUITE_P(Languages, GuidedPlayer, testing::Values("English", "ChineseSimplified"));

}  // namespace HotFix_Project
