// The guide of the game server's world: its opening, its progress at the server, and each kind of step.
#include "Code/Framework/core/GamePrefs.h"
#include "Code/Framework/core/InputManager.h"
#include "Code/Framework/core/Settings.h"
#include "engine/device/Device.h"
#include "engine/draw/Camera.h"
#include "features/guide/ClickUIGuideInfo.h"
#include "features/guide/GuideConfig.h"
#include "features/guide/GuideGameData.h"
#include "features/guide/GuideSteps.h"
#include "features/guide/PanelID.h"
#include "features/heroes/PanelID.h"
#include "features/officials/OfficaleRoom.h"
#include "features/officials/PanelID.h"
#include "features/world/ServerLeader.h"
#include "map/data/MapSceneGameData.h"
#include "model/GameData.h"
#include "tests/features/Screen.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/panel/PanelID.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {
namespace {

using Engine::Object, Engine::Vector2Int;
using enum GuideTriggerTypeEnum;

// Plays the guide of a new player against the test's game server and checks what he sees and what
// the server learns. GuideManager carries out the steps and GuideGameData holds how far he has
// come. For the opening, the server forgets his progress, he arrives and frames pass; single steps
// are handed to Start and end by events or touches. A change at the server reaches the progress
// later, so tests wait for it with Until before they rely on it.
class Guide : public FeatureScreen {
 protected:
  Guide() {
    EnterWorld();
    HotFix::TheSettings().guide = HotFix::Settings::Guide::Full;
  }

  static GuideManager& Manager() { return GuideManager::Instance(); }
  static GuideGameData& Progress() { return *GameData::Instance().GuideData; }
  static Object* Opening() { return Object::FindInScene("GuideTexure(Clone)"); }
  // A frame counts as 0.02 seconds, so Pass(1.5) runs 75 frames. The added half rounds to the
  // nearest frame, where the cast alone would drop one from a quotient that lies just below a
  // whole number.
  static void Pass(double seconds) { Frame(static_cast<int32_t>(seconds / 0.02 + 0.5)); }
  // The finger's position goes through the UI camera to become the point on the screen that is
  // touched. Without a finger the assertion leaves this helper, but not the test that called it.
  static void TouchWhereFingerPoints() {
    const Object* finger = Object::FindInScene("GuideObj(Clone)");
    ASSERT_TRUE(finger);
    TapAt(Engine::Vector2(UIUtil::UICamera()->WorldToScreen(finger->Position())));
  }

  // Behind the clouds the opening begins, and then they part. There is no map here.
  void Arrive() {
    Manager().InitGuideInfo();
    leader.Begin();
  }
  // The server forgets what it knew of the player.
  void ForgetProgress() {
    // The change goes by way of the server, so the progress is awaited here. Arriving sooner could
    // start the guide with the old progress.
    world->Tell([](Game::Protocols::MPlayerData& changes) { changes.guideInfo = ""; });
    ASSERT_TRUE(Until([] { return Progress().IsNewPlayer(); }));
  }
  // He stands before his map.
  void BeginAsNewPlayer() {
    ForgetProgress();
    Open(PanelID::MainUIPanel);
    Arrive();
    Frame();
  }
  // The program ends and is started again; the server stays.
  void Restart() {
    leader.Dispose();
    Progress() = {};
    Arrive();
    Frame();
  }

  ServerLeader leader;
};

TEST_F(Guide, ShowsTheOpeningUntilItHasBeenSeenToItsEnd) {
  Arrive();
  EXPECT_FALSE(Opening()) << "he has played for a while";

  BeginAsNewPlayer();
  ASSERT_TRUE(Opening());
  Pass(1);
  EXPECT_FALSE(IsOpen(PanelID::MainUIPanel));
  // With the second before it he has seen 21 seconds. If the opening went on from there after the
  // restart, the 35 seconds below would carry it to 56 and past its end, which lies between 35 and
  // 36.5.
  Pass(20);
  Restart();
  ASSERT_TRUE(Opening()) << "it begins anew";
  Pass(35);
  EXPECT_TRUE(Opening()) << "from its first second on";
  Pass(1.5);
  EXPECT_FALSE(Opening());
  EXPECT_TRUE(Until([] { return IsOpen(PanelID::MainUIPanel); }));
  // Restart empties the progress, so the server has to know of the end before it; otherwise the
  // opening could come again.
  ASSERT_TRUE(Until([] { return Progress().IsGuideDone(); })) << "the server knows it";
  Restart();
  EXPECT_FALSE(Opening());
}

TEST_F(Guide, FillsAnUprightWindowWithTheOpening) {
  Engine::TheDevice().screenWidth = 420;
  Engine::TheDevice().screenHeight = 800;
  BeginAsNewPlayer();
  const Engine::Corners picture = Opening()->FindChild("First")->Get<Engine::Widget>()->WorldCorners();
  EXPECT_LE(picture[0].y, -0.99f);
  EXPECT_GE(picture[2].y, 0.99f);
}

TEST_F(Guide, BringsTheNextPictureAtATouch) {
  BeginAsNewPlayer();
  // Names the texture of the first active picture that stands less than 1 beside the middle. If
  // none does, the last line answers instead.
  auto shown = [] {
    for (Object* picture : Opening()->Children())
      if (auto* widget = picture->Get<Engine::TextureWidget>();
          widget && picture->IsActive() && std::abs(picture->LocalPosition().x) < 1)
        return widget->MainTexture() ? widget->MainTexture()->name : "nothing";
    return std::string("two halves");
  };
  std::vector<std::string> pictures;
  for (int32_t touch = 0; touch < 4; touch++) {
    Pass(1);
    // Keeps what follows the last slash. A name without one stays whole, because rfind then gives
    // npos, and npos + 1 is 0.
    pictures.push_back(shown().substr(shown().rfind('/') + 1));
    if (touch == 2) {
      EXPECT_TRUE(InputManager::Instance().CheckInputInterceptor()) << "the back key does the same";
      Frame();
    } else {
      TapAt({300, 300});
    }
  }
  EXPECT_EQ(pictures, (std::vector<std::string>{"alliance_ditu", "bj002", "Bg_img_shop", "bj002"}));
  Pass(1);
  EXPECT_FALSE(Opening());
}

TEST_F(Guide, EndsTheOpeningAtOnceForWhoeverHasSeenEnough) {
  BeginAsNewPlayer();
  Pass(1);
  Tap(*Opening()->FindChild("Skip"));
  EXPECT_FALSE(Opening());
  EXPECT_TRUE(Until([] { return Progress().IsGuideDone(); }));
}

TEST_F(Guide, TellsTheServerOfAnEndThatALostLinkHasSwallowed) {
  BeginAsNewPlayer();
  // Without a link the end can't reach the server. Forty seconds outlast the opening, so it closes
  // by itself here, yet the progress isn't done until the link is back and the next arrival has
  // told the server.
  Game::Net::NetworkManager::Instance().Close();
  Pass(40);
  ASSERT_FALSE(Opening());
  EXPECT_FALSE(Progress().IsGuideDone());
  Connect();
  Arrive();
  EXPECT_FALSE(Opening());
  EXPECT_TRUE(Until([] { return Progress().IsGuideDone(); }));
}

TEST_F(Guide, IsSilentWhereTheSettingsWantOnlyHints) {
  HotFix::TheSettings().guide = HotFix::Settings::Guide::Hints;
  BeginAsNewPlayer();
  EXPECT_FALSE(Opening());
  EXPECT_TRUE(IsOpen(PanelID::MainUIPanel));
}

// What each step waits for, and what leaves it where it is.
TEST_F(Guide, EndsEachStepByItsOwnEvent) {
  // They share the first coordinate, so a step that looked at that one alone would take one land
  // for the other.
  constexpr Vector2Int land(736, 744), other(736, 745);
  const Engine::Vector3 place(10, 0, 12);
  struct Event {
    std::any what;
    GuideTriggerTypeEnum kind;
  };
  // The others must leave the step running, and then its own event, sent the given number of
  // times, must end it. With 0 times the step has to be over as soon as it's started, as the talk
  // without lines is.
  struct Case {
    const char* name;
    std::shared_ptr<BaseGuideInfo> step;
    std::vector<Event> others;
    std::optional<Event> own;  // none: nothing ends it
    int32_t times = 1;
  };
  // The counting steps end with the last of their events and no sooner: collecting still runs
  // after five and ends with the sixth, training with the eleventh. An event without a place
  // doesn't end a step that waits for a land.
  const Case cases[] = {
      {"touch a land",
       std::make_shared<ClickLandGuideInfo>(land),
       {{other, GUIDE_CLICK_LAND}, {land, GUIDE_GET_RES}, {{}, GUIDE_CLICK_LAND}},
       Event{land, GUIDE_CLICK_LAND}},
      {"fetch something",
       std::make_shared<GetResGuideInfo>(land),
       {{other, GUIDE_GET_RES}, {land, GUIDE_CLICK_LAND}},
       Event{land, GUIDE_GET_RES}},
      {"move the map",
       std::make_shared<SwipLandGuideInfo>(place),
       {{land, GUIDE_CLICK_LAND}, {{}, GUIDE_CLICK_LAND}},
       Event{place, GUIDE_CLICK_LAND}},
      {"collect",
       std::make_shared<CollectCountGuideInfo>(),
       {{{}, GUIDE_TRAIN_COUNT}},
       Event{{}, GUIDE_COLLECT_COUNT},
       6},
      {"train",
       std::make_shared<TrainCountGuideInfo>(),
       {{{}, GUIDE_COLLECT_COUNT}},
       Event{{}, GUIDE_TRAIN_COUNT},
       11},
      {"a talk without lines", std::make_shared<DialogueGuideInfo>(99), {}, Event{{}, GUIDE_DIALOGUE}, 0},
      {"a way that nobody knows", std::make_shared<ClickUIGuideInfo>(99), {}, Event{{}, GUIDE_CLICK_UI}},
      {"enter", std::make_shared<EnterSceneGuideInfo>(), {{{}, GUIDE_ENTER_SCENE}}, {}},
      {"look around", std::make_shared<ControlCameraGuideInfo>(), {{{}, GUIDE_CONTROL_CAMERA}}, {}},
      {"open a screen", std::make_shared<ShowUIGuideInfo>(), {{{}, GUIDE_SHOW_UI}}, {}},
      {"take lands", std::make_shared<OccupyLandCountGuideInfo>(), {{{}, GUIDE_OCCUPY_LAND_COUNT}}, {}},
  };
  ForgetProgress();
  for (const Case& one : cases) {
    SCOPED_TRACE(one.name);
    GamePrefs::DeleteAll();
    Progress().UpdateGuideInfo(0, 0);
    Manager().Start({one.step});
    for (const Event& event : one.others) Manager().UpdateGuideInfo(event.what, event.kind);
    // Looks for an own event first, since the body reads it. Guiding is checked before each event,
    // which catches a step that ends too early.
    for (int32_t time = 0; one.own && time < one.times; time++) {
      EXPECT_TRUE(Manager().IsGuiding()) << "event " << time;
      Manager().UpdateGuideInfo(one.own->what, one.own->kind);
    }
    EXPECT_EQ(Manager().IsGuiding(), !one.own);
    Manager().Stop();
  }
}

TEST_F(Guide, HoldsTalksLineByLine) {
  ForgetProgress();
  // Two talks of three lines each follow one another, and the screen stays open between them until
  // the sixth touch.
  Manager().Start({std::make_shared<DialogueGuideInfo>(1), std::make_shared<DialogueGuideInfo>(21)});
  constexpr int32_t talk = PanelID::GuideDiaLogPanel;
  ASSERT_TRUE(Until([] { return IsOpen(talk); }));
  Pass(1);
  auto text = [](const char* part) { return Named(talk, part).Get<Engine::Label>()->Text(); };
  std::vector<std::string> said;
  std::vector<bool> figures;
  for (int32_t line = 0; line < 6; line++) {
    said.push_back(text("nameLabel"));
    figures.push_back(Named(talk, "mdoe").IsActive());
    TapAt({960, 300});
    Pass(1);
    ASSERT_EQ(IsOpen(talk), line < 5) << line;
  }
  EXPECT_EQ(said[0], said[2]);
  EXPECT_NE(said[0], said[1]);
  EXPECT_NE(said[0], said[3]) << "somebody else begins the next talk";
  EXPECT_EQ(figures, (std::vector<bool>{true, false, true, true, false, true}));
  EXPECT_FALSE(Manager().IsGuiding());
  EXPECT_TRUE(Until([] { return !IsOpen(talk); }));
}

TEST_F(Guide, NoticesComeAboveTheNameOfWhoTalks) {
  ForgetProgress();
  Open(PanelID::NoticePanel);
  TheNoticeData().ShowNotice = true;
  Manager().Start({std::make_shared<DialogueGuideInfo>(1)});
  ASSERT_TRUE(Until([] { return IsOpen(PanelID::GuideDiaLogPanel); }));
  NoticeUtils::ShowSimpleNotice("a");
  Pass(0.5);
  const Object& notice = *Named(PanelID::NoticePanel, "UI2dNoticeObj").Children().front();
  const Object& name = *Named(PanelID::GuideDiaLogPanel, "nameLabel").Parent();
  // Corner 0 is the lower left and corner 1 the upper left, so the lower edge of the notice must
  // not lie below the upper edge of the name.
  EXPECT_GE(notice.FindChild("Frame")->Get<Engine::Widget>()->WorldCorners()[0].y,
            name.Get<Engine::Widget>()->WorldCorners()[1].y);
}

TEST(UnlockFunctionInfo, TellsFromWhichLevelOfTheCityOnALandIsOpen) {
  // Land n has its level at place n - 1, so land 2 needs 5, and land 0 needs none. Land 3 is the
  // last in the table: the form with two arguments finds its 8, while the short form gives 0.
  const UnlockFunctionInfo info({3, 5, 8});
  std::vector<int32_t> levels, known;
  for (int32_t land = 0; land < 5; land++) {
    levels.push_back(info.GetNeedCityLevel(land));
    int32_t level = -1;
    known.push_back(info.GetNeedCityLevel(land, level) ? level : -level);
  }
  EXPECT_EQ(levels, (std::vector<int32_t>{0, 3, 5, 0, 0}));
  EXPECT_EQ(known, (std::vector<int32_t>{0, 3, 5, 8, 0}));
}

// Whoever touches what the finger points at gets there, and nothing else can be touched.
TEST_F(Guide, LeadsFromTheMainScreenToTheSecretary) {
  ForgetProgress();
  Open(PanelID::MainUIPanel);
  Manager().Start({std::make_shared<ClickUIGuideInfo>(1)});
  Pass(1);
  ASSERT_TRUE(IsOpen(PanelID::GuidePanel));
  Tap(Named(PanelID::MainUIPanel, "heroBtnObj"));
  Pass(1);
  EXPECT_FALSE(IsOpen(PanelID::HeroListPanel)) << "the dark keeps touches from all others";
  TouchWhereFingerPoints();
  EXPECT_TRUE(Until([] { return IsOpen(PanelID::OfficialListPanel); }));
  Pass(1);
  EXPECT_FALSE(IsOpen(PanelID::GuidePanel));
  EXPECT_TRUE(Manager().IsGuiding());
  // The same step goes on in the room. The secretary is found on the screen through the room's own
  // camera, not the UI's, and the touch goes to a point 1.2 above her place.
  const Engine::Vector3 secretary = OfficaleRoomUtils::PlaceOf("Secretary")->Position();
  TapAt(Engine::Vector2(
      OfficaleRoomUtils::OfficialCamera()->WorldToScreen(secretary + Engine::Vector3(0, 1.2f, 0))));
  EXPECT_FALSE(Manager().IsGuiding());
}

// In the dark nobody could go on.
TEST_F(Guide, KeepsTheLightOnWhereAButtonIsMissing) {
  ForgetProgress();
  Open(PanelID::MainUIPanel);
  // The screen is opened and closed again, and a second lets it go, so the step finds no button to
  // point at.
  PanelUtils::ClosePanel(PanelID::MainUIPanel);
  Pass(1);
  Manager().Start({std::make_shared<ClickUIGuideInfo>(1)});
  Pass(1);
  EXPECT_FALSE(IsOpen(PanelID::GuidePanel));
}

}  // namespace
}  // namespace HotFix_Project
