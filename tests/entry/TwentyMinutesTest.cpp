// Somebody plays for twenty minutes by touching what is on the screen: first what the guide points at, then
// what makes sense.
#include <thread>

#include "engine/base/Files.h"
#include "engine/base/Random.h"
#include "engine/device/Preferences.h"
#include "engine/draw/Screen.h"
#include "offline/save/SaveUtils.h"
#include "tests/entry/MapClient.h"
#include "tests/entry/TouchingHands.h"
#include "tests/play/SensiblePlayer.h"
#include "tools/standins/Accounts.h"
#include "ui/panel/PanelManager.h"
#include "ui/panel/UIObject.h"

namespace HotFix_Project {

using namespace VQD;

namespace {

// PICTURES=folder ./test entry leaves what the player saw there: a picture every three seconds for three
// minutes, then one a minute, and the last one when something went wrong.
class PictureBook {
 public:
  // Reads PICTURES once, on construction; without it nothing is registered and Keep writes
  // nothing. The loop is given this object's address, so the book must stay where it was built,
  // which is why the test constructs it in place with emplace.
  explicit PictureBook(std::string name) : name(std::move(name)) {
    if (folder) Engine::Loop().Add(Engine::Stage::FrameEnd, {this, &PictureBook::Look});
  }
  // Writes at once, whatever the schedule says, so the test can ask for a last picture itself. The
  // same `what` under the same name replaces the earlier file.
  void Keep(const std::string& what) const {
    if (folder)
      Engine::ReplaceFile(Engine::Format("{0}/{1}-{2}.png", {folder, name, what}),
                          Engine::TheScreen().TakePicture().EncodePng());
  }

 private:
  void Look() {
    const double now = Engine::Time().now;
    if (now < next) return;
    const int32_t second = static_cast<int32_t>(now);
    // At 179.5 s the next picture is due at 182.5; from there floor(3.04) + 1 = 4 gives 240 s,
    // named "04.00", and then every full minute.
    next = now < 180 ? now + 3 : (std::floor(now / 60) + 1) * 60;
    Keep(Engine::Format("{0:00}.{1:00}", {second / 60, second % 60}));
  }
  const char* folder = std::getenv("PICTURES");
  std::string name;
  double next = 0;
};

// Each Act is one decision: a window over the map comes first, then the guide, and only without
// either does SensiblePlayer choose.
class Person : public SensiblePlayer<TouchingHands> {
 public:
  void Act() {
    if (CloseWhatIsOpen()) return;
    if (Guide().IsGuiding())
      FollowGuide();
    else
      SensiblePlayer::Act();
  }

 private:
  static MapNewGuideController& Guide() { return *Manager().mapNewGuideCtrl; }

  static bool CloseWhatIsOpen() {
    const Interruption* screen = WhatCoversTheMap();
    if (!screen) return false;
    const Engine::Object& window = *PanelManager::Instance().GetShowPanel(screen->panel)->PanelObject();
    const Engine::Object* button = window.Get<UIObject>()->GetSingleData(screen->button);
    if (button && button->IsActiveInScene()) Tap(*button);
    // The turn is spent even if the button is not active yet, so nothing behind the window is
    // touched and the next Act tries again.
    return true;
  }

  // What it points at is on the screen.
  static void FollowGuide() {
    // The order decides when several hints hold at once: training, then merging, then battle. In
    // any other state nothing is touched, and the next Act looks again.
    if (Guide().TrainGuideCount() > 0) {
      auto* bar = MapCityBaseInfoWindow::selfCityWindow();
      if (bar && bar->guideFinger && bar->guideFinger->IsActiveInScene()) Tap(*bar->trainingBtn);
    } else if (NpcLand* target = Guide().GetSynthesisGuideTargetLand()) {
      Slide(PlaceOf(OnlyLandToTouch().Center()), PlaceOf(target->Center()));
    } else if (Guide().BattleGuideStateEnum == BattleGuideState::WaitClickLand) {
      Touch({PlaceOf(OnlyLandToTouch().Center())});
    } else if (Guide().BattleGuideStateEnum == BattleGuideState::WaitClickAttackBtn) {
      if (Engine::Button* attack = MenuButton()) Tap(attack->object);
    }
  }
  // Takes the first land that the guide permits. If it permits none, the exception fails the test
  // instead of letting the player wait out the time.
  static NpcLand& OnlyLandToTouch() {
    for (const auto& [index, land] : Manager().actorCtrl->AllNpcLand())
      if (Guide().CanOptLand(index)) return *land;
    throw std::logic_error("The guide leaves nothing to touch");
  }
};

// What the player has.
std::string Possessions() {
  const SMapManager& island = SMapManager::Instance();
  std::vector<std::string> lands;
  for (const auto& [index, land] : island.actorCtrl->AllNpcLand()) {
    if (!land->LandData()) continue;
    lands.push_back(Engine::ToText(index));
    if (const PlayerSoldier* soldier = land->ownerSoldier)
      lands.back() += Engine::Format(" {0} level {1}",
                                     {soldier->soldierInfo->meta->Name(), soldier->soldierInfo->meta->level});
  }
  // Sorting makes the text independent of the order in which the lands are walked, since it is
  // compared across a restart. It sorts as text, so "10" stands before "9".
  std::ranges::sort(lands);
  const PlayerCacheData& save = IslandGame::Save();
  return Engine::Format("city hall {0}, {1} gold, {2} clouds, {3} chests\n",
                        {save.cityLevel, SaveUtils::ShownGold() + island.dropCtrl->GoldInFlight(),
                         save.unlockFogBlock.Count(), save.chestList.Count()}) +
         Engine::Join(lands, "\n");
}

class TwentyMinutes : public MapClient, public testing::WithParamInterface<const char*> {
 protected:
  // From the first frame to the map, through the login that a gateway answers in its own time.
  void StartProgram(const std::string& pictureNames) {
    Engine::Time().UseManual();
    Engine::ThePreferences().Open(servers / "preferences");
    Engine::TheDevice().language = GetParam();
    Engine::Chance().Seed(1);
    pictures.emplace(pictureNames);
    Begin();
    for (int32_t frames = 0; !IsIn<SceneMapState>(); frames++) {
      // A failed assertion leaves only this function, so the test's loop checks HasFailure()
      // before it acts.
      ASSERT_LT(frames, 60 * 60) << "the map does not come";
      Pass(frame);
      // The clock is manual but the gateway answers in real time; without this sleep the 3600
      // frames could run out before the login is answered.
      if (!SMapManager::Instance().isInited) std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
  }
  static bool IsGuiding() { return SMapManager::Instance().mapNewGuideCtrl->IsGuiding(); }
  // The fixture lives on, so the second start meets the same accounts and opens the same
  // preferences folder. Quitting is told before the globals are reset.
  void Restart() {
    Engine::Loop().TellQuit();
    Engine::ResetGlobals();
    TurnOn();
    // The suffix keeps the second run's pictures from replacing those of the first.
    StartProgram(GetParam() + std::string("-again"));
  }

  StandIns::Accounts accounts{gateway, servers / "accounts.json"};
  std::optional<PictureBook> pictures;
};

TEST_P(TwentyMinutes, ArePlayedByTouchAndKept) {
  StartProgram(GetParam());
  int32_t minute = 0;
  double ledUntil = 0;
  // The pauses alone allow at most 1200 / 0.8 = 1500 acts; the first failure ends the loop early.
  for (Person person; Engine::Time().now < 20 * 60 && !HasFailure();
       Pass(0.8)) {  // a person reads and thinks
    person.Act();
    // Ends up as the last moment at which the guide was still seen leading, or 0 if it never was.
    if (IsGuiding()) ledUntil = Engine::Time().now;
    // Lets one line through per minute: after "1 min" is printed, `minute` is 2 and the next waits
    // for 120 s.
    if (Engine::Time().now < minute * 60) continue;
    std::cout << minute++ << " min: " << person.Manager().mapCtrl->mapCityData->LandCount()
              << " lands, city hall " << person.Save().cityLevel << ", " << SaveUtils::ShownGold()
              << " gold, " << person.Save().energy << " energy\n";
  }
  if (HasFailure()) return pictures->Keep("failed");
  EXPECT_LT(ledUntil, 120) << "the first land is the player's";
  // Must be taken before Restart, which resets the globals that it reads.
  const std::string before = Possessions();
  Restart();
  Pass(1);
  EXPECT_EQ(Possessions(), before);
  EXPECT_FALSE(IsGuiding());
}
// Each value is both the device's language and the start of the picture names, so it has to suit a
// file name.
INSTANTIATE_TEST_SUITE_P(Languages, TwentyMinutes, testing::Values("English", "ChineseSimplified"));

}  // namespace
}  // namespace HotFix_Project
