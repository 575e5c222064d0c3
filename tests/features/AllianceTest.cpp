// The life of a player in an alliance, by touches, in the stand-in server's world.
#include "engine/kit/InputField.h"
#include "features/GameData.h"
#include "features/alliance/AllianceGameData.h"
#include "features/resources/CurrencyGameData.h"
#include "schema/messages.h"
#include "tests/features/Screen.h"
#include "ui/dialogs/NoticeGameData.h"

namespace HotFix_Project {
namespace {

using namespace Game::Protocols;

class AllianceScreens : public FeatureScreen {
 protected:
  AllianceScreens() {
    EnterWorld();
    world->pace = 0.01;
    Frame::ModuleEventManager::AddEvent(
        Frame::ClassKey<ME_ShowNotice>(),
        [this](const auto& event) { told = std::any_cast<const ME_ShowNotice*>(event.body)->content; },
        "test");
  }

  // The next paths belong to a screen that a touch has opened.
  void Expect(int32_t id) {
    ASSERT_TRUE(Until([&] { return IsOpen(id); })) << "panel " << id;
    panel = id;
    Frame(30);
  }
  void ExpectClosed(int32_t id) {
    ASSERT_TRUE(Until([&] { return !IsOpen(id); })) << "panel " << id;
    Frame(30);
  }
  void Type(const std::string& path, const char* text) {
    Part(path).Get<Engine::InputField>()->SetValue(text);
  }
  // A row of a list by what it says, or the part of it.
  void TapRow(const std::string& list, const std::string& says, const std::string& part = "") {
    Engine::Object* row = nullptr;
    ASSERT_TRUE(Until([&] {
      for (Engine::Object* child : Part(list).Children())
        for (const Engine::Label* label : child->GetAllBelow<Engine::Label>())
          if (child->IsActive() && label->Text() == says) row = child;
      return row != nullptr;
    })) << says;
    Frame(5);
    Tap(part.empty() ? *row : *row->FindChild(part));
  }
  void ShowMembers() {
    panel = PanelID::AllianceMainPanel;
    Tap("Widget/Window/Tabs/Info");
    Tap("Widget/Window/Tabs/Members");
    Expect(PanelID::AllianceMemberPanel);
  }
  static int64_t Diamonds() {
    return GameData::Instance().CurrencyData->GetCurrencyCount(GameCurrencyEnum::CURRENCY_GIVE_GOLD);
  }
  void LeaveAlliance() {
    Open(PanelID::AllianceMainPanel);
    Tap("Widget/Window/Tabs/Settings");
    Expect(PanelID::AllianceSettionPanel);
    TapRow("Widget/Window/Ways", "Leave");
    Expect(PanelID::AllianceNoticeExitPanel);
    Tap("Widget/Window/Buttons/Yes");
    for (int32_t id : {PanelID::AllianceNoticeExitPanel, PanelID::AllianceSettionPanel,
                       PanelID::AllianceInfoPanel, PanelID::AllianceMainPanel})
      ExpectClosed(id);
    EXPECT_FALSE(TheAllianceData().JoinedAlliance());
  }

  std::string told;
};

TEST_F(AllianceScreens, LetAPlayerFoundAndLeadHisOwn) {
  LeaveAlliance();
  Open(PanelID::AddAlliancePanel);
  Tap("Widget/Window/Buttons/Found");
  Expect(PanelID::CreateAlliancePanel);
  int64_t before = Diamonds();
  Type("Widget/Window/Form/Name", "!!");
  Tap("Widget/Window/Form/Buttons/Found");
  EXPECT_EQ(told, "Some of these characters aren't allowed.");
  Type("Widget/Window/Form/Name", "Ravens");
  Tap("Widget/Window/Form/Buttons/Found");
  ExpectClosed(PanelID::AddAlliancePanel);
  EXPECT_EQ(Diamonds(), before - 200);

  Expect(PanelID::AllianceInfoPanel);
  ASSERT_TRUE(Until([&] { return Text("Widget/Page/Own/Name") == "Rav\nRavens"; }));
  ShowMembers();
  const std::string requests = "Widget/Page/List/View/Rows/Requests";
  Tap("Widget/Page/Leader/Invite");
  Expect(PanelID::AllianceInvitePanel);
  TapRow("Widget/Window/Players/View/Rows", "Maud", "Invite");
  Frame(60);
  Tap("Widget/Window/Close");
  ExpectClosed(PanelID::AllianceInvitePanel);
  panel = PanelID::AllianceMemberPanel;

  // She thinks about it, and the screen tells when it is opened again.
  for (int32_t tries = 0; tries < 100 && Text(requests + "/Head/Count") == "0"; tries++) {
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    ShowMembers();
  }
  Tap(requests + "/Head");
  TapRow(requests + "/Body", "Maud", "Accept");
  Expect(PanelID::AllianceRequestAgreePanel);
  EXPECT_EQ(Text("Widget/Window/Message"), "Let Maud join the alliance?");
  Tap("Widget/Window/Buttons/Yes");
  ExpectClosed(PanelID::AllianceRequestAgreePanel);

  panel = PanelID::AllianceMemberPanel;
  const std::string recruits = "Widget/Page/List/View/Rows/Members";
  ASSERT_TRUE(Until([&] { return Text(recruits + "/Head/Count") == "1"; }));
  Tap(recruits + "/Head");
  TapRow(recruits + "/Body", "Maud");
  Expect(PanelID::AllianceMemberInfoPanel);
  Tap("Widget/Window/Ways/Up");
  Expect(PanelID::AllianceRankPopPanel);
  EXPECT_EQ(Text("Widget/Window/Message"), "Change the rank of Maud from Recruit to Veteran?");
  Tap("Widget/Window/Buttons/Yes");
  ExpectClosed(PanelID::AllianceMemberInfoPanel);
  panel = PanelID::AllianceMemberPanel;
  EXPECT_TRUE(Until([&] { return Text("Widget/Page/List/View/Rows/Elite/Head/Count") == "1"; }));
}

TEST_F(AllianceScreens, ChangeTheBannerForItsPrice) {
  Open(PanelID::AllianceMainPanel);
  ASSERT_TRUE(Until([] { return TheAllianceData().SelectAlliance != nullptr; }));
  Open(PanelID::AllianceFlagPanel);
  const std::string price = "Widget/Window/Choice/Buttons/Change/Content/Price";
  EXPECT_EQ(Text(price), "0");
  Tap(*Part("Widget/Window/Choice/All/Cells").Children().at(6));
  EXPECT_EQ(Text(price), "50");
  Tap("Widget/Window/Choice/Tabs/Badges");
  Frame(30);
  Tap(*Part("Widget/Window/Choice/All/Cells").Children().at(0));
  EXPECT_EQ(Text(price), "100");
  int64_t before = Diamonds();
  Tap("Widget/Window/Choice/Buttons/Change");
  ExpectClosed(PanelID::AllianceFlagPanel);
  EXPECT_EQ(Diamonds(), before - 100);
  EXPECT_TRUE(Until([] { return TheAllianceData().SelectAlliance->banner == "banner7"; }));
}

}  // namespace
}  // namespace HotFix_Project
