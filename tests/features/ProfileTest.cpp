// The player's card and his settings, by touch, in the stand-in server's world.
#include <thread>

#include "Code/Framework/core/Entrance.h"
#include "Code/Framework/core/GamePrefs.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/resources/AudioManager.h"
#include "Code/Framework/texts/Localization.h"
#include "engine/input/Input.h"
#include "engine/kit/Bindings.h"
#include "engine/kit/InputField.h"
#include "engine/kit/SpriteWidget.h"
#include "features/profile/LordInfoGameData.h"
#include "features/profile/PanelID.h"
#include "model/GameData.h"
#include "schema/messages/player.h"
#include "tests/engine/device/TemporaryFolder.h"
#include "tests/features/Screen.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/lists/UIBaseListComponent.h"
#include "ui/panel/PanelID.h"

namespace HotFix_Project {
namespace {

using namespace Game::Protocols;

// Each test gets a fresh fixture and so enters the world anew. The helpers look inside the window
// held in panel: Open sets it, but a window opened by a tap must be assigned by hand before they
// can find anything in it.
class Profile : public FeatureScreen {
 protected:
  Profile() { EnterWorld(); }

  std::string Sprite(const char* name) const {
    return Named(panel, name).Get<Engine::SpriteWidget>()->SpriteName();
  }
  // Rows count from 0. An index outside the list throws instead of yielding a wrong row, so a list
  // that came out too short fails the test.
  Engine::Object& Row(const char* list, int32_t index) const {
    return *Named(panel, list).Get<UIBaseListComponent>()->ItemList().at(static_cast<size_t>(index))->Obj();
  }
  static const LordInfoGameData& Lord() { return *GameData::Instance().LordInfoData; }
};

TEST_F(Profile, TakesNamesThatEverybodyMaySee) {
  bool isRefused = false;
  // A refusal is known by the notice it raises; the flag is cleared before each name.
  Listen<ME_ShowNotice>([&](const auto&) { isRefused = true; });
  // Four characters are too few and five are enough, as Aldo and Alwin show. 草原之主 is refused as
  // well, though its four characters take twelve bytes in UTF-8, as many as "Aldwin the I", which
  // is taken. A leading digit alone is no hindrance, since "0 Lords" passes.
  struct {
    const char* typed;
    bool isTaken;
  } cases[] = {{"Aldo", false},          {"Alwin", true},       {"Aldwin the I", true},
               {"1st Lord", false},      {" Aldwin", false},    {"0 Lords", true},
               {"北方草原的主人", true}, {"O bullshit", false}, {"草原之主", false}};
  for (const auto& [typed, isTaken] : cases) {
    SCOPED_TRACE(typed);
    // A copy, since the name may change below. Taken names carry over: after Alwin, the next round
    // starts from Alwin. A name to be taken must differ from the one before, or the wait below
    // could not notice it.
    const std::string before = Lord().Name();
    isRefused = false;
    Open(PanelID::ChangeName);
    Named(panel, "inputBtn").Get<Engine::InputField>()->SetValue(typed);
    Tap(Named(panel, "okBtn"));
    // Waits for either outcome, so a wrongly refused name shows up at once in the next check
    // instead of running into the time limit.
    EXPECT_TRUE(Until([&] { return isRefused || Lord().Name() != before; }));
    EXPECT_EQ(Lord().Name(), isTaken ? typed : before);
    Frame(60);
    EXPECT_EQ(IsOpen(PanelID::ChangeName), !isTaken) << "who is refused may write another";
    // A refused name leaves the window open, so it is closed here to let the next round start with
    // a new one.
    PanelUtils::ClosePanel(PanelID::ChangeName);
    Frame(60);
  }
}

TEST_F(Profile, SuggestsANameThatATypedOneReplaces) {
  bool isRefused = false;
  Listen<ME_ShowNotice>([&](const auto&) { isRefused = true; });
  Open(PanelID::ChangeName);
  const auto& field = *Named(panel, "inputBtn").Get<Engine::InputField>();
  // With nothing typed the label shows the prompt, which must not count as a name when OK is
  // tapped.
  EXPECT_EQ(field.label->Text(), "Enter a name");
  const std::string before = Lord().Name();
  Tap(Named(panel, "okBtn"));
  EXPECT_TRUE(Until([&] { return isRefused; })) << "who types nothing has named nobody";
  EXPECT_EQ(Lord().Name(), before);
  // The tap gives the field the keyboard; typed text goes nowhere without it. The frame after
  // typing brings the text into the label.
  Tap(Named(panel, "inputBtn"));
  Engine::Input().Type("Alwin");
  Frame();
  EXPECT_EQ(field.label->Text(), "Alwin");
  Tap(Named(panel, "okBtn"));
  EXPECT_TRUE(Until([] { return Lord().Name() == "Alwin"; }));
}

// However long the server takes, and whatever it says has changed.
TEST_F(Profile, ClosesWhatIsOpenWhenTheServerHasChangedSomething) {
  std::atomic<int32_t> asked = 0;
  // The answer repeats only the type of the change, not its content, so the windows must close on
  // the answer alone.
  server.Answer<CgChangePlayerInfo>([&](const CgChangePlayerInfo& change) {
    asked++;
    return StandIns::GameServer::Reply{GcChangePlayerInfo{.type = change.type}};
  });
  for (int32_t window : {PanelID::PlayerFlag, PanelID::ChangeAvator, PanelID::ChangeName}) {
    Open(window);
    // The same change of type 3 is sent for all three windows: each must close even if the change
    // was not its own.
    NetManager::Instance().Send(CgChangePlayerInfo{.type = 3, .content = "AT"});
    EXPECT_TRUE(Until([=] { return !IsOpen(window); })) << window;
    Frame(60);
  }
  Open(PanelID::ChangeAvator);
  Tap(Row("grid", 6));
  // With the answers held back the window stays open, so the second tap still finds its button.
  server.HoldAnswers(true);
  // The loop above has already raised the count, once for each of its three windows.
  asked = 0;
  for (int32_t tap = 0; tap < 2; tap++) {
    Tap(Named(panel, "ConfirmBtn"));
    Frame(60);
  }
  server.HoldAnswers(false);
  // Both taps must have reached the server, and the late answers must still close the window.
  EXPECT_TRUE(Until([&] { return asked == 2 && !IsOpen(panel); }));
}

TEST_F(Profile, ShowsWhatThePlayerHasChosen) {
  Open(PanelID::PlayerDetail);
  Tap(Named(panel, "changeHeadTexture"));
  ASSERT_TRUE(Until([] { return IsOpen(PanelID::ChangeAvator); }));
  panel = PanelID::ChangeAvator;
  Frame(30);
  // Two rows are tapped before confirming and only the last counts: row 1, the second, is
  // head_img_2.
  Tap(Row("grid", 6));
  Tap(Row("grid", 1));
  Tap(Named(panel, "ConfirmBtn"));
  EXPECT_TRUE(Until([] { return Lord().Head() == "head_img_2"; }));

  panel = PanelID::PlayerDetail;
  // The card was open underneath all along and must show the new head without being opened again.
  Frame(60);
  EXPECT_EQ(Sprite("headTexture"), "head_img_2");
  Tap(Named(panel, "flag"));
  ASSERT_TRUE(Until([] { return IsOpen(PanelID::PlayerFlag); }));
  panel = PanelID::PlayerFlag;
  Frame(30);
  // Unlike the head, a flag is chosen by the tap on its row, with no button to confirm.
  Tap(Row("grid", 6));
  EXPECT_TRUE(Until([] { return Lord().Country() == "AT"; }));
  panel = PanelID::PlayerDetail;
  Frame(60);
  EXPECT_EQ(Sprite("flag"), "AT");
}

TEST_F(Profile, TellsOfTheLordAndHisForcesAndFolds) {
  Open(PanelID::MainUIPanel);
  ASSERT_TRUE(IsOpen(PanelID::ResourceBarPanel));
  // Read from the main panel while it is open, to compare with the same figure on the card later.
  const std::string lands = Text("Widget/TopLeft/PlayerInfoContainer/Lands/Count");
  Open(PanelID::PlayerDetail);
  EXPECT_FALSE(IsOpen(PanelID::ResourceBarPanel)) << "it would lie on his card";
  auto said = [this](const char* list, int32_t row) {
    return Row(list, row)
        .Get<Engine::TemplateParts>()
        ->GetSingleData("valueLbl")
        ->Get<Engine::Label>()
        ->Text();
  };
  EXPECT_EQ(said("PlayerDetailInfo", 2), lands);
  // 1450 / 1557 is 0.931, shown as a whole percentage.
  EXPECT_EQ(said("PlayerDetailState", 0), "93%") << "1450 of 1557 can fight";
  EXPECT_EQ(said("PlayerDetailState", 6), "+12%");
  EXPECT_EQ(said("PlayerDetailState", 8), "200");
  // Taken before folding, as only the change in height tells that the section below has moved.
  const float before = Named(panel, "stateShow").Position().y;
  Tap(Named(panel, "infoShow"));
  Frame(3);
  EXPECT_FALSE(Named(panel, "PlayerDetailInfo").IsActive());
  EXPECT_GT(Named(panel, "stateShow").Position().y, before) << "the next section moves up";
  PanelUtils::ClosePanel(panel);
  Frame(60);
  EXPECT_TRUE(IsOpen(PanelID::ResourceBarPanel));
  Open(PanelID::PlayerDetail);
  EXPECT_FALSE(Named(panel, "PlayerDetailInfo").IsActive()) << "and stays folded";
  Tap(Named(panel, "infoShow"));
  EXPECT_TRUE(Named(panel, "PlayerDetailInfo").IsActive());
}

TEST_F(Profile, KeepsTheSettingsOfTheDevice) {
  using Frame::Localization::LocalizationConst;
  using Frame::Utils::GamePrefs;
  Open(PanelID::PlayerSetting);
  // One sign for each row that has data, so rows the list holds without data do not lengthen the
  // string.
  auto marks = [this] {
    std::string shown;
    for (const ItemDataPtr& row : Named(panel, "settings").Get<UIBaseListComponent>()->ItemList())
      if (row->Data())
        shown += row->Obj()->Get<Engine::TemplateParts>()->GetSingleData("toggle")->IsActive() ? '+' : '-';
    return shown;
  };
  // Row 6 switches all the others along with itself: after row 0 is off, one tap turns all seven
  // off and the next turns all on. Tapping row 2 afterwards leaves row 6 on, so it does not follow
  // the single rows.
  struct {
    int32_t tapped;
    const char* marks;
  } taps[] = {{0, "-++++++"}, {6, "-------"}, {6, "+++++++"}, {2, "++-++++"}};
  for (const auto& [tapped, expected] : taps) {
    Tap(Row("settings", tapped));
    EXPECT_EQ(marks(), expected);
  }
  Tap("Widget/Window/Side/Tabs/Sounds");
  Frame(10);
  Tap("Widget/Window/Side/Tabs/News");
  Frame(10);
  // Row 2 was off when the tab was left, and it is on again after coming back.
  EXPECT_EQ(marks(), "+++++++");
  Tap("Widget/Window/Side/Tabs/Sounds");
  Frame(10);
  Tap(Row("settings", 0));
  // The fallback is true, so this fails unless false has really been stored.
  EXPECT_FALSE(GamePrefs::GetBool("BG_MUSIC", true));
  // Starting the audio again must not bring the music back: the first of the two marks below stays
  // off.
  Frame::Entrance::audioManager->Init();
  Tap(Row("settings", 1));
  EXPECT_EQ(marks(), "--");
  Tap("Widget/Window/Side/Tabs/Language");
  Frame(10);
  Tap(Row("settings", 1));
  // Languages exclude each other, so marking row 1 clears row 0.
  EXPECT_EQ(marks(), "-+");
  EXPECT_EQ(GamePrefs::GetString(LocalizationConst::LOCALIZATION_LANGUAGE),
            LocalizationConst::LANGUAGE_CHINESE);
}

TEST_F(Profile, HasAChosenLanguageOnTheDiskWhenThePhoneEndsTheGame) {
  using Frame::Localization::LocalizationConst;
  TemporaryFolder folder;
  const std::string file = folder / "preferences";
  // Opened before anything is chosen, so that the choice is written to this test's own file.
  Engine::ThePreferences().Open(file);
  Open(PanelID::PlayerSetting);
  Tap("Widget/Window/Side/Tabs/Language");
  Frame(10);
  Tap(Row("settings", 1));
  // A second object that reads the file itself; asking the running game's preferences would only
  // show what is in memory.
  Engine::Preferences next;
  // Waits at most 200 times 10 ms, two seconds, and stops once the key is there. No frames run
  // meanwhile, so the writing must not depend on the game going on.
  for (int32_t attempt = 0; attempt < 200 && !next.Has(LocalizationConst::LOCALIZATION_LANGUAGE); attempt++) {
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
    next.Read(file);
  }
  EXPECT_EQ(next.GetText(LocalizationConst::LOCALIZATION_LANGUAGE), LocalizationConst::LANGUAGE_CHINESE);
}

}  // namespace
}  // namespace HotFix_Project
