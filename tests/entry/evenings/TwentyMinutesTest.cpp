// Somebody plays for twenty minutes by touching what is on the screen: first what the guide points at, then
// what makes sense.
#include <thread>

#include "engine/base/Random.h"
#include "engine/device/Preferences.h"
#include "offline/save/SaveUtils.h"
#include "services/ads/HouseVideos.h"
#include "tests/entry/MapClient.h"
#include "tests/entry/PictureBook.h"
#include "tests/entry/TouchingHands.h"
#include "tests/play/SensiblePlayer.h"
#include "tools/standins/Accounts.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelManager.h"

namespace HotFix_Project {

using namespace VQD;

namespace {

class Person : public SensiblePlayer<TouchingHands> {
 public:
  // Does at most one thing on each call, and the test calls it again after a pause. The order
  // matters: an open window would catch the touches meant for the map, and while the guide leads,
  // other touches are not his to choose.
  void Act() {
    if (CloseWhatIsOpen()) return;
    if (Guide().IsGuiding()) return FollowGuide();
    // The exchange sets the flag and returns its old value, so the tour happens once, on the first
    // turn that is free of windows and guide.
    if (!std::exchange(knowsTheButtons, true)) return LookAround();
    if (!knowsTheFilm && PartOf(PanelID::MainUIPanel, "adBtn")) {
      // Set beforehand; WatchFilm takes it back if a story comes in between, and a later turn
      // tries again.
      knowsTheFilm = true;
      return WatchFilm();
    }
    SensiblePlayer::Act();
  }

 private:
  static MapNewGuideController& Guide() { return *Manager().mapNewGuideCtrl; }

  // Every button of the main screen, and back from where it leads.
  static void LookAround() {
    for (const char* name : {"toggleViewModeBtn", "adBtn", "heroBtnObj", "bagBtnObj", "allianceBtnObj"}) {
      while (CloseWhatIsOpen()) Wait(1);  // somebody may have something to say at any moment
      const Engine::Object* button = PartOf(PanelID::MainUIPanel, name);
      // A button that is absent or can't be touched now is passed over and is no failure.
      if (!button || !Tap(*button)) continue;
      Wait(1);
      // Which panel has opened is not known here, so each way back is tried on all panels below
      // GMPanel.
      for (const char* way : {"inCityBtn", "closeButton", "closeBtn", "returnBtn"})
        for (int32_t panel = 1; panel < PanelID::GMPanel; panel++)
          if (const Engine::Object* back = PartOf(panel, way)) Tap(*back);
      Wait(1);
      // He is back if a touch at the button's place hits the button itself again. Something that
      // covers the map is accepted too, as the next turn closes it.
      EXPECT_TRUE(WhatCoversTheMap() || Engine::PickAt(PlaceOf(*button)).object == button)
          << "no way back from " << name;
    }
  }

  // It brings new energy when it is seen to its end.
  void WatchFilm() {
    const Engine::Object* offer = PartOf(PanelID::MainUIPanel, "adBtn");
    ASSERT_TRUE(offer && Tap(*offer));
    Wait(1);
    if (WhatCoversTheMap()) return void(knowsTheFilm = false);  // a story comes first
    const Engine::Object* agree = PartOf(PanelID::AlertPanel, "okButton");
    ASSERT_TRUE(agree && Tap(*agree));
    Wait(1);
    const Engine::Ref film = Engine::TheWorld().FindComponent<HouseVideo>();
    ASSERT_TRUE(film);
    // The reference turns empty when the film is gone, and that is the sign that it has ended.
    Run([&] { return !film; });
    EXPECT_GE(Save().energy, MetaDemo_Setting::Inst()->adAddEnergy);
  }

  // What it points at is on the screen, and the player needs no map for it.
  void FollowGuide() {
    auto* bar = MapCityBaseInfoWindow::selfCityWindow();
    switch (Guide().Task()) {
      case GuideTask::Train:
        // Until the finger is shown nothing is touched, and the next turn looks again.
        if (bar && bar->guideFinger && bar->guideFinger->IsActiveInScene()) Tap(*bar->trainingBtn);
        break;
      case GuideTask::Merge:
        // A drag from the one land the guide allows to the land it wants the soldier merged into.
        Slide(ReachOf(OnlyLandToTouch()), ReachOf(*Guide().GetSynthesisGuideTargetLand()));
        break;
      case GuideTask::WaitClickLand:
        Touch({ReachOf(OnlyLandToTouch())});
        break;
      case GuideTask::WaitClickAttackBtn:
        if (Engine::Button* attack = MenuButton()) Tap(attack->object);
        break;
      default:
        break;
    }
  }
  // Takes the first land that the guide allows. It is asked only in tasks that need one, so
  // finding none throws and ends the test.
  static const NpcLand& OnlyLandToTouch() {
    for (const auto& [index, land] : Manager().actorCtrl->AllNpcLand())
      if (Guide().Allows(GuidedTouch::Land, index)) return *land;
    throw std::logic_error("The guide leaves nothing to touch");
  }

  // They live as long as the person, so one person has to play the whole game, or the tour and the
  // film would begin again.
  bool knowsTheButtons = false, knowsTheFilm = false;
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
  // Sorted so that the text doesn't depend on the order in which the lands are held. They are
  // sorted as text, "10" before "2", which does no harm as both sides are treated alike.
  std::ranges::sort(lands);
  const PlayerCacheData& save = IslandGame::Save();
  // Gold still flying to the counter is added: 100 shown and 5 on the way make 105, the same as
  // after it has landed.
  return Engine::Format("city hall {0}, {1} gold, {2} clouds, {3} chests\n",
                        {save.cityLevel, SaveUtils::ShownGold() + island.dropCtrl->GoldInFlight(),
                         save.unlockFogBlock.Count(), save.chestList.Count()}) +
         Engine::Join(lands, "\n");
}

struct Player {
  const char* name;
  const char* language;
  HotFix::Settings::Guide guide;
  int32_t screenWidth, screenHeight;
  int32_t minutes;
};
// GoogleTest finds this by its name and shows the player's name in its messages instead of the
// bytes of the struct.
void PrintTo(const Player& player, std::ostream* out) { *out << player.name; }

class TwentyMinutes : public MapClient, public testing::WithParamInterface<Player> {
 protected:
  // From the first frame to the map, through the login that a gateway answers in its own time.
  void StartProgram(const std::string& pictureNames) {
    // Game time moves only when a frame is passed, so the minutes played don't have to be waited
    // for.
    Engine::Time().UseManual();
    Engine::ThePreferences().Open(servers / "preferences");
    Engine::Device& device = Engine::TheDevice();
    device.language = GetParam().language;
    device.screenWidth = GetParam().screenWidth;
    device.screenHeight = GetParam().screenHeight;
    HotFix::TheSettings().guide = GetParam().guide;
    const char* seed = std::getenv("SEED");  // another number is another game
    // Without SEED the number is 1, so that chance takes the same course in each run.
    Engine::Chance().Seed(seed ? std::strtoull(seed, nullptr, 10) : 1);
    pictures.emplace(pictureNames);
    Begin();
    for (int32_t frames = 0; !IsIn<SceneMapState>(); frames++) {
      ASSERT_LT(frames, 60 * 60) << "the map does not come";
      Pass(frame);
      // The gateway answers in real time while the frames take hardly any. Without this sleep the
      // 3600 frames could be used up before the login is through; with it they last at least 18
      // seconds.
      if (!SMapManager::Instance().isInited) std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
  }
  static bool IsGuiding() { return SMapManager::Instance().mapNewGuideCtrl->IsGuiding(); }
  void Restart() {
    Engine::Loop().TellQuit();
    // Device, settings, clock and chance are globals, so StartProgram has to set them all again.
    // What must outlast this lies in the files under the servers' folder and in the fixture.
    Engine::ResetGlobals();
    TurnOn();
    StartProgram(GetParam().name + std::string("-again"));
  }

  StandIns::Accounts accounts{gateway, servers / "accounts.json"};
  std::optional<PictureBook> pictures;
};

TEST_P(TwentyMinutes, ArePlayedByTouchAndKept) {
  StartProgram(GetParam().name);
  int32_t minute = 0, lands = 0;
  double ledUntil = 0, conquered = 0, longestStandstill = 0;
  // The minutes are those of the game's clock. Failed expectations inside Act don't throw, so
  // HasFailure is asked each time. The pause stands in the loop's head because the continue below
  // would skip it at the end of the body.
  for (Person person; Engine::Time().now < GetParam().minutes * 60 && !HasFailure();
       Wait(0.8)) {  // a person reads and thinks
    person.Act();
    if (IsGuiding()) ledUntil = Engine::Time().now;
    const int32_t landsNow = person.Manager().mapCtrl->mapCityData->LandCount();
    // Measured before the new land is noted, so that the stretch just ending counts: with lands at
    // 100 s and 160 s, this turn sees 60. The first stretch begins at 0.
    longestStandstill = std::max(longestStandstill, Engine::Time().now - conquered);
    // Stores the new count and compares the old one with it. A lost land counts as a change, too.
    if (std::exchange(lands, landsNow) != landsNow) conquered = Engine::Time().now;
    // Lets one report through for each minute: the first at once, the next when the clock has
    // reached 60 s, as minute has become 1 by then.
    if (Engine::Time().now < minute * 60) continue;
    std::cout << minute++ << " min: " << lands << " lands, castle " << person.Save().cityLevel << ", "
              << SaveUtils::ShownGold() << " gold, " << person.Save().energy << " energy\n";
  }
  std::cout << "no new land for " << longestStandstill << " s\n";
  EXPECT_LT(longestStandstill, 420) << "the game stands still";
  // Asked after the check for a standstill, so that this failure leaves its picture as well.
  if (HasFailure()) return pictures->Keep("failed");
  EXPECT_LT(ledUntil, 120) << "the player is led to the first land";
  // Who is in training comes out after the restart, too, but by then he is one more.
  ASSERT_TRUE(Run([] { return SMapManager::Instance().trainCtrl->curTrainQueueCount == 0; }));
  // Has to come before Restart, which clears the globals it is read from.
  const std::string before = Possessions();
  Restart();
  Wait(1);
  EXPECT_EQ(Possessions(), before);
  // A guide that began anew would mean that its progress had not been kept.
  EXPECT_FALSE(IsGuiding());
}
using Guide = HotFix::Settings::Guide;
// The two long games are fully guided, one in each language; the short ones try other guides and
// screens. The name also goes into the pictures' names, so it has to differ from player to player.
constexpr Player players[] = {{"English", "English", Guide::Full, 1920, 1080, 20},
                              {"Chinese", "ChineseSimplified", Guide::Full, 2340, 1080, 20},
                              {"Tablet", "English", Guide::Hints, 1600, 1200, 6},
                              {"Opening", "ChineseSimplified", Guide::Opening, 1280, 720, 6}};
INSTANTIATE_TEST_SUITE_P(Players, TwentyMinutes, testing::ValuesIn(players));

}  // namespace
}  // namespace HotFix_Project
