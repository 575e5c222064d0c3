// The life of a player in an alliance, by touches, in the stand-in server's world.
#include <set>

#include "Code/Framework/core/NetManager.h"
#include "config/ItemTables.h"
#include "engine/input/Picker.h"
#include "engine/kit/DrawPanel.h"
#include "engine/kit/InputField.h"
#include "engine/kit/SpriteWidget.h"
#include "features/alliance/AllianceGameData.h"
#include "features/alliance/PanelID.h"
#include "features/resources/CurrencyGameData.h"
#include "model/GameData.h"
#include "schema/messages/alliance.h"
#include "schema/messages/city.h"
#include "schema/messages/envelopes.h"
#include "schema/messages/map.h"
#include "schema/messages/player.h"
#include "tests/features/Screen.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/panel/PanelID.h"

namespace HotFix_Project {
namespace {

using namespace Game::Protocols;

class AllianceScreens : public FeatureScreen {
 protected:
  explicit AllianceScreens(const char* name = "world") {
    EnterWorld(name);
    world->pace = 0.01;
    // The last notice stays in told until another comes. A test that waits for the same words
    // twice has to clear it in between, or the old notice passes for the new one.
    Listen<ME_ShowNotice>([this](const ME_ShowNotice& notice) {
      told = notice.content;
      isToldAsError = notice.noticeType == NoticeTypeEnum::ERROR_NOTICE;
    });
  }

  // The next paths belong to a screen that a touch has opened.
  void Expect(int32_t id) {
    // A failed ASSERT leaves this helper but not the test that called it. Then panel still names
    // the former screen, and the paths that follow are looked up there.
    ASSERT_TRUE(Until([&] { return IsOpen(id); })) << "panel " << id;
    panel = id;
    Frame(30);
  }
  void ExpectClosed(int32_t id) {
    ASSERT_TRUE(Until([&] { return !IsOpen(id); })) << "panel " << id;
    Frame(30);
  }
  // The text is set on the field at once, without touches or keys, and replaces what was there.
  void Type(const std::string& path, const char* text) {
    Part(path).Get<Engine::InputField>()->SetValue(text);
  }
  // A row of a list by what it says, or the part of it.
  void TapRow(const std::string& list, const std::string& says, const std::string& part = "") {
    // The list is searched anew at each try, as its rows may come late or be replaced. The words
    // must be the whole text of a label, and if several active rows have them, the last one is
    // tapped. A part, if given, has to be a child of that row.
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
  // The way over Info makes the Members page open anew, even if it is the one in sight. That is
  // how a test gets a fresh list. The tabs belong to the main panel, so panel goes back to it
  // first.
  void ShowMembers() {
    panel = PanelID::AllianceMainPanel;
    Tap("Widget/Window/Tabs/Info");
    Tap("Widget/Window/Tabs/Members");
    Expect(PanelID::AllianceMemberPanel);
  }
  // This is the client's own count, so a payment shows here when its answer has been taken in, not
  // when the button is tapped.
  static int64_t Have(GameCurrencyEnum currency) {
    return GameData::Instance().CurrencyData->GetCurrencyCount(currency);
  }
  static int64_t Diamonds() { return Have(GameCurrencyEnum::CURRENCY_GIVE_GOLD); }
  void OpenPage(const char* tab, int32_t page) {
    Open(PanelID::AllianceMainPanel);
    // A rank above zero tells that the alliance's data is there; before that the tabs would be
    // touched without it.
    ASSERT_TRUE(Until([] { return TheAllianceData().Rank > 0; }));
    Tap(std::string("Widget/Window/Tabs/") + tab);
    Expect(page);
  }
  // Takes the player out by touches, through the settings and the question behind them, and waits
  // until all four panels have gone. He must be in an alliance when it is called. Afterwards panel
  // still names the closed question, so the caller has to open another screen before it uses a
  // path.
  void LeaveAlliance() {
    Open(PanelID::AllianceMainPanel);
    ASSERT_TRUE(Until([] { return TheAllianceData().Rank > 0; }));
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
  // Good news counts here, too: the tests expect ERROR_NOTICE for a welcome and for a challenge
  // that was won.
  bool isToldAsError = false;
};

TEST_F(AllianceScreens, CloseWhenThePlayerLeavesAnAllianceOrJoinsOne) {
  // Sends the player's new allianceId and nothing else, as news that no touch of his has caused.
  // An empty id means that he is in no alliance.
  auto changeTo = [](const char* alliance) {
    UpdateState(std::string(R"({"playerInfo": {"allianceId": ")") + alliance + R"("}})");
  };
  // The first group makes sense for members, the second for players without an alliance. A change
  // of the id has to close the group that no longer fits.
  const std::vector ofMembers{PanelID::AllianceSettionPanel, PanelID::OtherAllianceInfoPanel,
                              PanelID::AllianceUpdateName, PanelID::AllianceNoticeExitPanel},
      ofStrangers{PanelID::AddAlliancePanel, PanelID::AddAllianceInfoPanel, PanelID::CreateAlliancePanel};
  OpenPage("Members", PanelID::AllianceMemberPanel);
  for (int32_t id : ofMembers) Open(id);
  changeTo("");
  for (int32_t id : ofMembers) ExpectClosed(id);
  ExpectClosed(PanelID::AllianceMemberPanel);
  ExpectClosed(PanelID::AllianceMainPanel);

  for (int32_t id : ofStrangers) Open(id);
  // Without this look the wait for closed panels below would also pass for a panel that had not
  // opened at all.
  for (int32_t id : ofStrangers) EXPECT_TRUE(IsOpen(id)) << id;
  changeTo("wolves");
  for (int32_t id : ofStrangers) ExpectClosed(id);
  EXPECT_FALSE(IsOpen(PanelID::AllianceMainPanel)) << "he hasn't founded it";
}

TEST_F(AllianceScreens, LeadAFounderToHisAllianceAlsoWhenTheNewsComesFirst) {
  LeaveAlliance();
  // The reply tells of the founding but doesn't touch the player's state. The test sends the new
  // allianceId itself, and so decides which of the two comes first.
  server.Answer<CgAllianceCreate>([](const auto&) {
    return StandIns::GameServer::Reply{
        GcAllianceCreate{.simpleInfo = Schema::New(MAllianceSimpleInfoData{.name = "Ravens"})}};
  });
  // Fills in the form, taps with the answers held back, and lets the news of the new alliance come
  // after framesBeforeNews. It returns with the answers still held; the caller releases them when
  // its case needs the reply.
  const auto foundAndWait = [&](int32_t frames, int32_t framesBeforeNews = 0) {
    Open(PanelID::AddAlliancePanel);
    Open(PanelID::CreateAlliancePanel);
    Type("Widget/Window/Form/Name", "Ravens");
    server.HoldAnswers(true);
    Tap("Widget/Window/Form/Buttons/Found");
    Frame(framesBeforeNews);
    UpdateState(R"({"playerInfo": {"allianceId": "ravens"}})");
    Frame(frames);
  };
  // Twenty frames after the news the client still waits for the answer and opens nothing; the
  // released answer then leads the founder in. In the next case a hundred frames go by, and the
  // panel opens without the answer.
  foundAndWait(20);
  EXPECT_FALSE(IsOpen(PanelID::AllianceMainPanel));
  server.HoldAnswers(false);
  Expect(PanelID::AllianceMainPanel);

  UpdateState(R"({"playerInfo": {"allianceId": ""}})");
  ExpectClosed(PanelID::AllianceMainPanel);
  foundAndWait(100);
  EXPECT_TRUE(IsOpen(PanelID::AllianceMainPanel)) << "the answer takes its time";
  // The player closes the panel before the late answer arrives. That answer must not open it a
  // second time.
  PanelUtils::ClosePanel(PanelID::AllianceMainPanel);
  server.HoldAnswers(false);
  Frame(100);
  EXPECT_FALSE(IsOpen(PanelID::AllianceMainPanel)) << "once is enough";

  UpdateState(R"({"playerInfo": {"allianceId": ""}})");
  // The news comes 1060 frames after the tap, when the request has already been given up. The
  // founder is still led to his alliance.
  foundAndWait(100, 1060);
  EXPECT_TRUE(IsOpen(PanelID::AllianceMainPanel)) << "the server was silent for too long";

  UpdateState(R"({"playerInfo": {"allianceId": ""}})");
  ExpectClosed(PanelID::AllianceMainPanel);
  // Here the form is not opened and nothing is sent, so the same kind of news must lead nowhere.
  Open(PanelID::AddAlliancePanel);
  UpdateState(R"({"playerInfo": {"allianceId": "wolves"}})");
  Frame(100);
  EXPECT_FALSE(IsOpen(PanelID::AllianceMainPanel)) << "he hasn't founded this one";
}

// Each tap sends, and any answer closes the question that is open.
TEST_F(AllianceScreens, AskAboutAnApplicantUntilAnAnswerComes) {
  constexpr int32_t question = PanelID::AllianceRequestAgreePanel;
  std::vector<int64_t> decided;  // on the server's thread
  server.Answer<CgAllianceApplyCheck>([&](const CgAllianceApplyCheck& request) {
    decided.push_back(request.roleId);
    return StandIns::GameServer::Reply{GcAllianceApplyCheck{}};
  });
  // The question takes its applicant from here, so this is set before the panel opens. The 7 is
  // found again in the requests that the server gets.
  TheAllianceData().AllianceRequestData = Schema::New(MAllianceRequestData{.roleId = 7});
  Open(question);
  server.HoldAnswers(true);
  // Nothing is answered during both taps. The panel has to stay open after the first, or there
  // would be no second.
  for (int32_t tap = 0; tap < 2; tap++) {
    Tap("Widget/Window/Buttons/Yes");
    Frame(60);
    EXPECT_TRUE(IsOpen(question));
  }
  server.HoldAnswers(false);
  ExpectClosed(question);
  server.HoldAnswers(false);
  // Two entries show that the second tap was sent although the first was still waiting for its
  // answer.
  EXPECT_EQ(decided, (std::vector<int64_t>{7, 7}));
}

TEST_F(AllianceScreens, LetAPlayerFoundAndLeadHisOwn) {
  LeaveAlliance();
  // This looks into the server's world, not into the client's data: the castle there must have
  // lost the alliance's short name.
  EXPECT_EQ(world->Find(&GcCityEnterEyeshot::city, "home")->allianceAliasName, "")
      << "his castle has left, too";
  Open(PanelID::AddAlliancePanel);
  Tap("Widget/Window/Buttons/Found");
  Expect(PanelID::CreateAlliancePanel);
  int64_t before = Diamonds();
  // The client refuses this by itself, so the message is there right after the tap, without a
  // wait. The diamonds were counted before, and the 200 below are thus the price of one founding.
  Type("Widget/Window/Form/Name", "!!");
  Tap("Widget/Window/Form/Buttons/Found");
  EXPECT_EQ(told, "Some of these characters aren't allowed.");
  Type("Widget/Window/Form/Name", "The Brave Geese");
  Tap("Widget/Window/Form/Buttons/Found");
  ExpectClosed(PanelID::AddAlliancePanel);
  EXPECT_EQ(Diamonds(), before - 200);

  Expect(PanelID::AllianceInfoPanel);
  // Nobody typed a short name. The TBG expected on the first line are the initials of the name on
  // the second.
  ASSERT_TRUE(Until([&] { return Text("Widget/Page/Own/Name") == "TBG\nThe Brave Geese"; }));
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
  auto hasAsked = [&] {
    for (const Engine::Label* label : Part(requests + "/Body").GetAllBelow<Engine::Label>())
      if (label->Text() == "Maud") return true;
    return false;
  };
  // The list has to be fetched again to show a new request, so each round opens the page anew.
  // After 200 rounds the loop gives up, and the missing row fails the test below instead of
  // hanging it.
  for (int32_t tries = 0; tries < 200 && !hasAsked(); tries++) {
    ShowMembers();
    // A count in the head shows that the list has come; until then there may be nothing to unfold.
    Until([&] { return Text(requests + "/Head/Count") != ""; });
    Tap(requests + "/Head");
    Frame(20);
  }
  // A tap on the head folds an open group again, so it is tapped just when the rows are hidden.
  if (!Part(requests + "/Body").IsActive()) Tap(requests + "/Head");
  TapRow(requests + "/Body", "Maud", "Accept");
  Expect(PanelID::AllianceRequestAgreePanel);
  EXPECT_EQ(Text("Widget/Window/Message"), "Let Maud join the alliance?");
  Tap("Widget/Window/Buttons/Yes");
  ExpectClosed(PanelID::AllianceRequestAgreePanel);

  panel = PanelID::AllianceMemberPanel;
  const std::string recruits = "Widget/Page/List/View/Rows/Members";
  // The founder himself isn't counted among the recruits: Maud makes the 1.
  ASSERT_TRUE(Until([&] { return Text(recruits + "/Head/Count") == "1"; }));
  EXPECT_FALSE(Part(requests + "/Body").IsActive()) << "each decision folds the groups";
  Tap(recruits + "/Head");
  Frame(5);
  const Engine::Object& maud = *Part(recruits + "/Body").Children().at(0);
  EXPECT_EQ(maud.FindChild("Power")->Get<Engine::Label>()->Text(), "3100") << "as she has told";
  TapRow(recruits + "/Body", "Maud");
  Expect(PanelID::AllianceMemberInfoPanel);
  Tap("Widget/Window/Ways/Up");
  Expect(PanelID::AllianceRankPopPanel);
  EXPECT_EQ(Text("Widget/Window/Message"), "Change the rank of Maud from Recruit to Veteran?");
  Tap("Widget/Window/Buttons/Yes");
  ExpectClosed(PanelID::AllianceMemberInfoPanel);
  panel = PanelID::AllianceMemberPanel;
  // The rank that the question calls Veteran has its rows under Elite in this panel. Her arrival
  // there shows that the list was renewed after the change.
  EXPECT_TRUE(Until([&] { return Text("Widget/Page/List/View/Rows/Elite/Head/Count") == "1"; }));
}

TEST_F(AllianceScreens, KnowTheirLeaderByHisNewName) {
  // The type of the request says what its content is. Both changes and the new short name are sent
  // without their forms, as this test is about the pages that show them.
  constexpr int32_t name = 1, portrait = 2;
  NetManager::Instance().Send(CgChangePlayerInfo{.type = name, .content = "Aldhelm"});
  NetManager::Instance().Send(CgChangePlayerInfo{.type = portrait, .content = "head_img_3"});
  NetManager::Instance().Send(CgAllianceRenameAliasName{.name = "OLD"});
  OpenPage("Members", PanelID::AllianceMemberPanel);
  EXPECT_TRUE(Until([&] {
    return Named(panel, "leaderName").Get<Engine::Label>()->Text() == "Aldhelm" &&
           Named(panel, "leaderImg").Get<Engine::SpriteWidget>()->SpriteName() == "head_img_3";
  }));
  // The short name is the alliance's, so it has to reach the castle of another member as well as
  // the player's own. The portrait is looked for on his castle alone.
  for (const char* castle : {"home", "friend"})
    EXPECT_EQ(world->Find(&GcCityEnterEyeshot::city, castle)->allianceAliasName, "OLD") << castle;
  EXPECT_EQ(world->Find(&GcCityEnterEyeshot::city, "home")->headIcon, "head_img_3");
}

// Its leaders decide, or nobody has to.
TEST_F(AllianceScreens, LetAPlayerAskToJoin) {
  // What tells the two apart is simpleInfo: without it the request waits for the leaders, with it
  // the player has joined at once.
  const std::pair<GcAllianceApplyJoin, const char*> answers[] = {
      {{}, "Your request has been sent."},
      {{.simpleInfo = Schema::New(MAllianceSimpleInfoData{.name = "Lions"})}, "Welcome to the alliance!"}};
  for (const auto& [answer, said] : answers) {
    server.Answer<CgAllianceApplyJoin>([=](const auto&) { return StandIns::GameServer::Reply{answer}; });
    Open(PanelID::AddAlliancePanel);
    TapRow("Widget/Window/All/View/Rows", "LIO\nLions of Albion");
    Expect(PanelID::AddAllianceInfoPanel);
    Tap("Widget/Window/Facts/Join");
    ASSERT_TRUE(Until([&] { return told == said; })) << told;
    EXPECT_TRUE(isToldAsError);
    Frame(60);
    // Whoever still waits for the leaders keeps both panels and may look for another alliance,
    // while joining closes them. Those left open are closed here, so that the second answer starts
    // from the same place.
    for (int32_t id : {PanelID::AddAllianceInfoPanel, PanelID::AddAlliancePanel}) {
      EXPECT_EQ(IsOpen(id), answer.simpleInfo == nullptr) << id;
      if (IsOpen(id)) PanelUtils::ClosePanel(id);
      ExpectClosed(id);
    }
    // Joining doesn't lead into the main panel; that is kept for a founder.
    EXPECT_FALSE(IsOpen(PanelID::AllianceMainPanel));
  }
}

TEST_F(AllianceScreens, ChangeTheBannerForItsPrice) {
  Open(PanelID::AllianceMainPanel);
  ASSERT_TRUE(Until([] { return TheAllianceData().SelectAlliance != nullptr; }));
  Open(PanelID::AllianceFlagPanel);
  // Cells are counted from 0 and banners from 1, so place 6 is banner7.
  Tap(*Part("Widget/Window/Choice/All/Cells").Children().at(6));
  // Going to the other tab and back must not lose the banner that was tapped, and it must still be
  // on the stage.
  Tap("Widget/Window/Choice/Tabs/Badges");
  Frame(30);
  Tap("Widget/Window/Choice/Tabs/Banners");
  EXPECT_EQ(Part("Widget/Window/Stage/Sign").Get<Engine::SpriteWidget>()->SpriteName(), "banner7");
  Frame(30);
  Tap("Widget/Window/Choice/Tabs/Badges");
  Frame(30);
  // With the badges in sight the first cell is a badge, so a second sign is changed along with the
  // banner.
  Tap(*Part("Widget/Window/Choice/All/Cells").Children().at(0));
  int64_t before = Diamonds();
  Tap("Widget/Window/Choice/Buttons/Change");
  ExpectClosed(PanelID::AllianceFlagPanel);
  // A banner and a badge at 50 each make 100; a banner alone costs 50 in a later test.
  EXPECT_EQ(Diamonds(), before - 100);
  EXPECT_TRUE(Until([] { return TheAllianceData().SelectAlliance->banner == "banner7"; }));

  // One that was only tried is not bought with the next touch.
  before = Diamonds();
  Open(PanelID::AllianceFlagPanel);
  Tap(*Part("Widget/Window/Choice/All/Cells").Children().at(3));
  Tap("Widget/Window/Choice/Buttons/Cancel");
  ExpectClosed(PanelID::AllianceFlagPanel);
  // The panel opens again with the signs the alliance has, not with the one that was tried. So
  // this order changes nothing and costs nothing, and the panel closes all the same.
  Open(PanelID::AllianceFlagPanel);
  Tap("Widget/Window/Choice/Buttons/Change");
  ExpectClosed(PanelID::AllianceFlagPanel);
  EXPECT_EQ(Diamonds(), before);
}

// However late the orders are answered, and whatever he touches meanwhile.
TEST_F(AllianceScreens, ShowTheBannerThatWasOrderedLast) {
  Open(PanelID::AllianceMainPanel);
  ASSERT_TRUE(Until([] { return TheAllianceData().SelectAlliance != nullptr; }));
  Open(PanelID::AllianceFlagPanel);
  auto choose = [this](size_t banner) {
    Tap(*Part("Widget/Window/Choice/All/Cells").Children().at(banner));
    Frame(30);
  };
  // Orders a banner and then lets the given number of frames pass without an answer.
  auto order = [&](size_t banner, int32_t silence) {
    choose(banner);
    Tap("Widget/Window/Choice/Buttons/Change");
    Frame(silence);
  };
  server.HoldAnswers(true);
  // After 1100 silent frames the first order has been given up by the client, but its answer is
  // still to come. The second is sent on top of it, and the third banner is tapped without being
  // ordered.
  order(6, 1100);
  order(3, 30);
  choose(1);
  server.HoldAnswers(false);
  ExpectClosed(PanelID::AllianceFlagPanel);
  // Place 3 is banner4, the last one ordered. A banner7 would come from the late first answer and
  // a banner2 from the tap that ordered nothing.
  EXPECT_EQ(TheAllianceData().SelectAlliance->banner, "banner4");
}

// From whatever tab it was changed, the next change costs no more than that; and an alliance without a badge may
// have another banner.
TEST_F(AllianceScreens, KnowTheirSignsOnEachTab) {
  OpenPage("Rewards", PanelID::AllianceAwardPanel);
  // The second round is the one that matters: if the page had not learnt of the first change, the
  // next order would be compared with old signs and might cost more than 50.
  for (size_t banner : {6, 5}) {
    const int64_t before = Diamonds();
    Open(PanelID::AllianceFlagPanel);
    Tap(*Part("Widget/Window/Choice/All/Cells").Children().at(banner));
    Tap("Widget/Window/Choice/Buttons/Change");
    ExpectClosed(PanelID::AllianceFlagPanel);
    EXPECT_EQ(Diamonds(), before - 50);
  }
  // It is set on the server's thread and read on the test's, hence the atomic.
  std::atomic<bool> isAsked = false;
  server.Answer<CgAllianceUpdateBanner>([&](const CgAllianceUpdateBanner& request) {
    isAsked = request.badge.empty();
    return StandIns::GameServer::Reply{GcAllianceUpdateBanner{}};
  });
  // A copy of the alliance that differs in its badge alone; the object it was made from stays as
  // it is.
  const auto bare = Schema::New(*TheAllianceData().SelectAlliance);
  bare->badge = "";
  // An answer on its way may bring the badge back: then it is tried again.
  EXPECT_TRUE(Until([&] {
    // The condition does work of its own: whenever it finds the panel closed, it puts the alliance
    // without a badge back, opens the panel and orders again. It ends once a request with an empty
    // badge has reached the server.
    if (!IsOpen(PanelID::AllianceFlagPanel)) {
      TheAllianceData().SelectAlliance = bare;
      Open(PanelID::AllianceFlagPanel);
      Tap("Widget/Window/Choice/Buttons/Change");
    }
    return isAsked.load();
  }));
}

TEST_F(AllianceScreens, CountThePlayersLandsAsTheMainScreenDoes) {
  Open(PanelID::MainUIPanel);
  // The number itself doesn't matter, just that both screens show the same one. It is read before
  // the page opens, as paths follow the current panel.
  const std::string lands = Text("Widget/TopLeft/PlayerInfoContainer/Lands/Count");
  OpenPage("Members", PanelID::AllianceMemberPanel);
  EXPECT_TRUE(Until([&] { return Text("Widget/Page/Leader/Figures/Lands/Value") == lands; })) << lands;
}

TEST_F(AllianceScreens, ForgetATabThatWasTouchedAsTheyClosed) {
  OpenPage("Members", PanelID::AllianceMemberPanel);
  panel = PanelID::AllianceMainPanel;
  // The tab is looked up while the panel is still open. The touch is then handed straight to it,
  // since the panel is already on its way out when it arrives.
  const Engine::Object& tab = Part("Widget/Window/Tabs/Rewards");
  PanelUtils::ClosePanel(panel);
  Engine::TouchEvents::Of(const_cast<Engine::Object&>(tab)).Click(const_cast<Engine::Object&>(tab));
  ExpectClosed(PanelID::AllianceMainPanel);
  // A page opened by that touch would be left behind without the main panel around it.
  EXPECT_FALSE(IsOpen(PanelID::AllianceAwardPanel));
}

TEST_F(AllianceScreens, MarkNobodyOnceAnApplicantIsTurnedDown) {
  OpenPage("Members", PanelID::AllianceMemberPanel);
  const std::string requests = "Widget/Page/List/View/Rows/Requests";
  ASSERT_TRUE(Until([&] { return Text(requests + "/Head/Count") == "2"; }));
  Tap(requests + "/Head");
  Frame(5);
  const Engine::Object& applicant = *Part(requests + "/Body").Children().at(0);
  Tap(applicant);
  // This proves that a tap marks the row at all; otherwise the check at the end would pass without
  // saying anything.
  EXPECT_EQ(applicant.Get<Engine::SpriteWidget>()->SpriteName(), "rowSelected");
  Tap(*applicant.FindChild("Refuse"));
  Expect(PanelID::AllianceRequestRefusePanel);
  Tap("Widget/Window/Buttons/Yes");
  ExpectClosed(PanelID::AllianceRequestRefusePanel);
  panel = PanelID::AllianceMemberPanel;
  ASSERT_TRUE(Until([&] { return Text(requests + "/Head/Count") == "1"; }));
  // The decision has folded the group, so it is unfolded again.
  Tap(requests + "/Head");
  Frame(5);
  // The other applicant has moved up to the first place. The mark belonged to the one who was
  // refused and must not stay with the place.
  EXPECT_EQ(Part(requests + "/Body").Children().at(0)->Get<Engine::SpriteWidget>()->SpriteName(), "row");
}

TEST_F(AllianceScreens, MarkOnlyWhoWasTappedLast) {
  OpenPage("Members", PanelID::AllianceMemberPanel);
  const std::string rows = "Widget/Page/List/View/Rows/";
  const auto first = [&](const std::string& group) { return Part(rows + group + "/Body").Children().at(0); };
  // The sprite of a row tells whether it is marked: "rowSelected" or plain "row".
  const auto markOf = [&](const std::string& group) {
    return first(group)->Get<Engine::SpriteWidget>()->SpriteName();
  };
  ASSERT_TRUE(Until([&] { return Text(rows + "Requests/Head/Count") == "2"; }));
  for (const char* group : {"Officers", "Requests"}) {
    Tap(rows + group + "/Head");
    Frame(5);
    Tap(*Part(rows + group + "/Body").Children().at(0));
    // A tap on an officer opens his card, which would lie over the next group.
    PanelUtils::ClosePanel(PanelID::AllianceMemberInfoPanel);
    Frame(5);
    EXPECT_EQ(markOf(group), "rowSelected");
  }
  // The tap among the requests has taken the mark away from the officer, so it is shared by all
  // groups and not kept for each.
  EXPECT_EQ(markOf("Officers"), "row");

  // It goes with Sibyl, whoever else has come or gone when the link is there again.
  constexpr int64_t sibyl = 21, other = 5;
  // Sibyl was marked last. First she stands second, so the row on top is plain; then she is alone
  // and still marked, though she had another place before; then she is gone, and the one who is
  // left doesn't inherit it.
  const std::pair<std::vector<int64_t>, const char*> cases[] = {
      {{other, sibyl}, "row"}, {{sibyl}, "rowSelected"}, {{other}, "row"}};
  for (const auto& [applicants, mark] : cases) {
    GcAllianceGetRequestList answer;
    for (int64_t id : applicants)
      answer.requests.push_back(Schema::New(MAllianceRequestData{.roleId = id, .power = 100 * id}));
    server.Answer<CgAllianceGetRequestList>([=](const auto&) { return StandIns::GameServer::Reply{answer}; });
    // The login makes the client fetch the list again, this time with the answer given above.
    LogInAgain();
    const std::string power = Engine::ToText(100 * applicants[0]);
    ASSERT_TRUE(
        Until([&] { return first("Requests")->FindChild("Power")->Get<Engine::Label>()->Text() == power; }));
    Frame(5);
    EXPECT_EQ(markOf("Requests"), mark) << power;
  }
}

// As the list behind his card tells it.
TEST_F(AllianceScreens, ShowAMemberAsHeIsAfterALostLink) {
  OpenPage("Members", PanelID::AllianceMemberPanel);
  // The card shows whoever is put here, so this comes before it is opened. The seat is 3 now, and
  // the first answer below changes it to 2.
  TheAllianceData().SelectMemberData.Data = Schema::New(MAllianceMemberData{.roleId = 11, .seat = 3});
  Open(PanelID::AllianceMemberInfoPanel);
  auto logInAgain = [this](MAllianceMemberData member) {
    server.Answer<CgAllianceGetMemberList>([member](const auto&) {
      return StandIns::GameServer::Reply{GcAllianceGetMemberList{.members = {Schema::New(member)}}};
    });
    LogInAgain();
  };
  logInAgain({.roleId = 11, .seat = 2});
  EXPECT_TRUE(Until([this] { return Named(panel, "heroAlliance").Get<Engine::Label>()->Text() == "2"; }));
  // This list no longer has member 11. There is nobody left to show, and the card has to close by
  // itself.
  logInAgain({.roleId = 7, .seat = 5});
  ExpectClosed(PanelID::AllianceMemberInfoPanel);
}

// Whichever page is open.
TEST_F(AllianceScreens, KnowThePlayersOwnRankAfterALostLink) {
  OpenPage("Members", PanelID::AllianceMemberPanel);
  TheAllianceData().SelectMemberData.Data = Schema::New(MAllianceMemberData{.roleId = 11, .seat = 3});
  Open(PanelID::AllianceMemberInfoPanel);
  Open(PanelID::AllianceSettionPanel);
  // Two signs of rank 2 on two panels: the banner's icon is greyed in the settings, and the
  // member's card offers the challenge. Both must follow the new rank while they are open.
  auto areButtonsOfRank2 = [this] {
    const Engine::Object& banner = *Part("Widget/Window/Ways").Children()[0];
    return banner.FindChild("Icon")->Get<Engine::SpriteWidget>()->Disabled() &&
           Named(PanelID::AllianceMemberInfoPanel, "challengeBtn").IsActive();
  };
  EXPECT_FALSE(areButtonsOfRank2());
  // The member list is answered with nothing, so that the new rank can come from the answer to
  // entering alone.
  server.Answer<CgAllianceGetMemberList>([](const auto&) { return StandIns::GameServer::Reply{}; });
  server.Answer<CgAllianceEnter>(
      [](const auto&) { return StandIns::GameServer::Reply{GcAllianceEnter{.rank = 2}}; });
  LogInAgain();
  EXPECT_TRUE(Until(areButtonsOfRank2));
}

TEST_F(AllianceScreens, TellHowAChallengeWent) {
  OpenPage("Members", PanelID::AllianceMemberPanel);
  // The rank is set by hand to one for which the card of seat 3 offers a challenge.
  TheAllianceData().Rank = 2;
  TheAllianceData().SelectMemberData.Data =
      Schema::New(MAllianceMemberData{.roleId = 11, .name = "Ranulf", .seat = 3});
  // The order matters. In the wilful manner a lost challenge brings no message, and told still
  // holds the one from the round before, which is why the victory is expected again there.
  for (bool isWon : {true, false}) {
    server.Answer<CgAlliancePvp>(
        [=](const auto&) { return StandIns::GameServer::Reply{GcAlliancePvp{.isSuccess = isWon}}; });
    Open(PanelID::AllianceMemberInfoPanel);
    Tap("Widget/Window/Ways/Challenge");
    ExpectClosed(PanelID::AllianceMemberInfoPanel);
    const bool isSilent =
        !isWon && server.manner == StandIns::GameServer::Manner::Wilful;  // it tells nothing
    EXPECT_EQ(told, isWon || isSilent ? "You won the challenge!" : "You lost the challenge.");
    EXPECT_TRUE(isToldAsError);
  }
}

TEST_F(AllianceScreens, RewardWorkWithWhatOneBidsWith) {
  const int64_t before = Have(GameCurrencyEnum::CURRENCY_ALLIANCE_CON);
  NetManager::Instance().Send(CgLevy{});
  // It is the same currency that the auction's tests count as contribution, so this work pays for
  // bids.
  EXPECT_TRUE(Until([&] { return Have(GameCurrencyEnum::CURRENCY_ALLIANCE_CON) > before; }));
}

TEST_F(AllianceScreens, LetABidderBeOutbidAndComeBack) {
  OpenPage("Auction", PanelID::AllianceSalePanel);
  Tap("Widget/Page/Hall/Scene/Tabs/Open");
  TapRow("Widget/Page/Hall/Cities/List/All/View/Rows", "Ashmoor");
  const std::string city = "Widget/Page/Hall/Cities/Chosen/City", bid = city + "/Buttons/Bid";
  auto contribution = [] { return Have(GameCurrencyEnum::CURRENCY_ALLIANCE_CON); };
  EXPECT_EQ(contribution(), 4600);
  Tap(bid);
  ASSERT_TRUE(Until([&] { return told == "The highest bid is yours!"; }));
  // A rival wants the city, too: the price rises, and what was bid comes back.
  ASSERT_TRUE(Until([&] { return Text(city + "/Price/Value") == "1453" && contribution() == 4600; }));
  Tap(city + "/Buttons/Other");
  Expect(PanelID::AllianceCustomPanel);
  // 1000 is below the 1453 that the city costs by now. The client says so itself, and the form
  // stays open for another try.
  Type("Widget/Window/Field", "1000");
  Tap("Widget/Window/Save");
  EXPECT_EQ(told, "The highest bid is more than that.");
  Type("Widget/Window/Field", "4000");
  Tap("Widget/Window/Save");
  // The 4000 are held while the bid stands: 4600 less 4000 leaves 600.
  ASSERT_TRUE(Until([&] { return contribution() == 600; }));
  Frame(60);
  Tap("Widget/Window/Close");
  ExpectClosed(PanelID::AllianceCustomPanel);
  panel = PanelID::AllianceSalePanel;
  // The city belongs to him for the moment, and so the client turns down a bid against himself
  // without a wait.
  Tap(bid);
  EXPECT_EQ(told, "You are already the highest bidder.");
}

TEST_F(AllianceScreens, KeepTheAuctionInSightOfWhoeverThinksItOver) {
  OpenPage("Auction", PanelID::AllianceSalePanel);
  Tap("Widget/Page/Hall/Scene/Tabs/Open");
  TapRow("Widget/Page/Hall/Cities/List/All/View/Rows", "Ashmoor");
  const Engine::Object& bid = Part("Widget/Page/Hall/Cities/Chosen/City/Buttons/Bid");
  ASSERT_TRUE(bid.IsActiveInScene());
  // Until is meant to fail here. It looks for a moment without the button for as long as it is
  // willing to wait, while the lists keep coming in and must not take the chosen city away.
  EXPECT_FALSE(Until([&] { return !bid.IsActiveInScene(); })) << "the screen asks again and again";
}

// A city stays in its tab until the tabs are looked at again; it can be bid for from its time on.
TEST_F(AllianceScreens, SeeAnAuctionOpenAndEndWhileTheyStay) {
  // The times are reckoned from the moment the answer is set up: the city is announced for three
  // seconds, then open for six. The same city is sent whenever the client asks, also after its
  // end.
  server.Answer<CgAllianceAuctionList>([now = Engine::Time().UtcMilliseconds()](const auto&) {
    auto city = Schema::New(MAllianceAuctionData{
        .id = "a", .metaId = 1, .cityName = "Ashmoor", .showTime = now + 3000, .endTime = now + 9000});
    return StandIns::GameServer::Reply{GcAllianceAuctionList{.list = {city}}};
  });
  OpenPage("Auction", PanelID::AllianceSalePanel);
  const std::string city = "Widget/Page/Hall/Cities/Chosen/City";
  const std::string rows = "Widget/Page/Hall/Cities/List/All/View/Rows", bid = city + "/Buttons/Bid";
  TapRow(rows, "Ashmoor");
  EXPECT_FALSE(Part(bid).IsActiveInScene()) << "it is only announced";
  ASSERT_TRUE(Until([&] { return Text(city + "/Time/Value") == "00:00:00"; }));
  // The countdown at zero doesn't bring the button by itself; the card changes when the row is
  // tapped again.
  EXPECT_FALSE(Part(bid).IsActiveInScene());
  TapRow(rows, "Ashmoor");
  EXPECT_TRUE(Part(bid).IsActiveInScene());
  Tap("Widget/Page/Hall/Scene/Tabs/Open");
  TapRow(rows, "Ashmoor");
  EXPECT_TRUE(Part(bid).IsActiveInScene());
  // The server still sends the city, so it is the client that drops it by its end time. Rows may
  // stay in the list unused, which is why active ones are looked for and not the number of
  // children.
  EXPECT_TRUE(Until([&] { return std::ranges::none_of(Part(rows).Children(), &Engine::Object::IsActive); }))
      << "the next list no longer has it";
}

TEST_F(AllianceScreens, GiveWhatHasBeenEarnedOnce) {
  auto gold = [] { return Have(GameCurrencyEnum::CURRENCY_DOLLAR); };
  int64_t before = gold();
  OpenPage("Rewards", PanelID::AllianceAwardPanel);
  const std::string awards = "Widget/Page/All/View/Rows";
  ASSERT_TRUE(Until([&] { return Part(awards).Children().size() == 2; }));
  Frame(5);
  const Engine::Object& take = *Part(awards).Children().at(0)->FindChild("Take");
  Tap(take);
  EXPECT_TRUE(Until([&] { return gold() == before + 6000; }));
  EXPECT_TRUE(Until([&] { return take.FindChild("Label")->Get<Engine::Label>()->Text() == "Claimed"; }));
  Frame(20);
  Tap(take);
  // The button that says "Claimed" still sends. The refusal comes from the server, and no gold is
  // added.
  EXPECT_TRUE(Until([&] { return told == "You already have it"; })) << "the server is asked again";

  // Without a rate the chests are empty, but one sees who has done what.
  server.Answer<CgAllianceBox>([](const auto&) {
    return StandIns::GameServer::Reply{GcAllianceBox{
        .members = {Schema::New(MAllianceMemberData{.roleId = 100042, .name = "Aldwin", .vitality = 640})}}};
  });
  Open(PanelID::AllianceTreasureChestPanel);
  EXPECT_TRUE(Until([&] {
    const auto& ranking = Part("Widget/Window/Rest/Ranking/View/Rows").Children();
    return ranking.size() == 1 && ranking[0]->FindChild("Activity")->Get<Engine::Label>()->Text() == "64/100";
  }));
  PanelUtils::ClosePanel(panel);
  ExpectClosed(panel);
  // The chests need the rate that the server's own answer carries.
  server.AnswerAsBefore(CgAllianceBox::schema);
  Open(PanelID::AllianceTreasureChestPanel);
  auto chest = [&](size_t place) -> Engine::Object& {
    return *Part("Widget/Window/Chests").Children().at(place);
  };
  ASSERT_TRUE(Until([&] { return chest(0).FindChild("Glow")->IsActive(); }));
  Tap(chest(0));
  // The reward before gave 6000, so the chest gave 2000, which is 1000 doubled.
  EXPECT_TRUE(Until([&] { return gold() == before + 8000; })) << "the alliance's rate doubles it";
  EXPECT_TRUE(Until([&] { return chest(0).FindChild("Opened")->IsActive(); }));
  EXPECT_EQ(Text("Widget/Window/Rest/Content/Head/Name"), "The chest at 20 holds:");
  Frame(20);
  Tap(chest(0));
  EXPECT_EQ(told, "You have already opened this chest.");
  // The last chest opens at 100. The tap shows what it holds, and after fifty frames the gold is
  // still the same.
  Tap(chest(4));
  EXPECT_EQ(Text("Widget/Window/Rest/Content/Head/Name"), "The chest at 100 holds:");
  Frame(50);
  EXPECT_EQ(gold(), before + 8000);

  server.Answer<CgAllianceBox>([](const auto&) {
    return StandIns::GameServer::Reply{GcAllianceBox{
        .rate = 1, .members = {Schema::New(MAllianceMemberData{.roleId = 7, .vitality = 640})}}};
  });
  // The request is sent while the panel is open: the chests have to follow an answer that the
  // panel didn't ask for.
  NetManager::Instance().Send(CgAllianceBox{});
  EXPECT_TRUE(Until([&] { return !chest(1).FindChild("Glow")->IsActive(); }))
      << "who isn't on the list has no chest to open";
}

TEST_F(AllianceScreens, ShowOfAChestWhatItsRowHasToBeSeen) {
  // The row is changed before the panel opens, so that the chest is filled from these entries.
  auto& row = const_cast<Game::Meta::MetaReward&>(*Game::Meta::MetaReward::Get(401));
  // The third part is the count, so the first entry gives 7, doubled to 14. The second has no
  // third part and must not appear.
  row.view = {"3-2011-7", "3-2011"};
  Open(PanelID::AllianceTreasureChestPanel);
  std::string counts;
  EXPECT_TRUE(Until([&] {
    // The counts of all visible things are strung together, so one thing too many would make the
    // text longer and fail the comparison. Each try starts from an empty text.
    counts.clear();
    for (const Engine::Object* thing : Part("Widget/Window/Rest/Content/Things").Children())
      if (thing->IsActive()) counts += thing->FindChild("Count")->Get<Engine::Label>()->Text();
    return counts == "×14";
  })) << "the alliance's rate doubles it, and half an entry is none: "
      << counts;
}

TEST_F(AllianceScreens, KnowTheOpenedChestsOfAnAllianceUntilThereIsAnother) {
  TheAllianceData().Status = 1;
  // The same id comes again, as it does with a login, and the opened chests are still known. With
  // the id of another alliance they are forgotten.
  UpdateState(R"({"playerInfo": {"allianceId": "lions"}})");
  EXPECT_EQ(TheAllianceData().Status, 1) << "a new login tells of it again";
  UpdateState(R"({"playerInfo": {"allianceId": "wolves"}})");
  EXPECT_EQ(TheAllianceData().Status, 0);
}

// It may come without a body.
TEST_F(AllianceScreens, TakeAnAnswerWithNothingToTellForOne) {
  using Reply = StandIns::GameServer::Reply;
  OpenPage("Rewards", PanelID::AllianceAwardPanel);
  server.Answer<CgAllianceRewardReceive>([](const auto&) { return Reply{GcAllianceRewardReceive{}}; });
  const std::string awards = "Widget/Page/All/View/Rows";
  ASSERT_TRUE(Until([&] { return Part(awards).Children().size() == 2; }));
  Frame(5);
  const Engine::Object& take = *Part(awards).Children().at(0)->FindChild("Take");
  Tap(take);
  EXPECT_TRUE(Until([&] { return take.FindChild("Label")->Get<Engine::Label>()->Text() == "Claimed"; }));

  server.Answer<CgAllianceAuctionList>([](const auto&) {
    // The list of auctions is empty, but the answer carries a change of the player's currencies
    // along. It has to be taken in although the message itself tells nothing.
    auto gain = Schema::New<MPlayerData>();
    StandIns::Part(StandIns::Part(gain->currencyModule).currencyMap)
        .datas.Set(static_cast<int32_t>(GameCurrencyEnum::CURRENCY_ALLIANCE_CON), 777);
    return Reply{GcAllianceAuctionList{}, gain};
  });
  OpenPage("Auction", PanelID::AllianceSalePanel);
  // Something may stand before the number, so just the end of the text is compared.
  EXPECT_TRUE(Until([&] { return Text("Widget/Page/Hall/Scene/Held/Value").ends_with("777"); }));

  server.Answer<CgAllianceGetMemberList>([](const auto&) {
    // The member comes without the time when he was last seen. The line stays empty then, instead
    // of showing a time reckoned from zero.
    return Reply{
        GcAllianceGetMemberList{.members = {Schema::New(MAllianceMemberData{.name = "Ranulf", .seat = 5})}}};
  });
  OpenPage("Members", PanelID::AllianceMemberPanel);
  ASSERT_TRUE(Until([&] { return Text("Widget/Page/Leader/Name") == "Ranulf"; }));
  EXPECT_EQ(Text("Widget/Page/Leader/Seen"), "") << "nobody knows when";

  server.Answer<CgAllianceUpdateRankPermission>(
      [](const auto&) { return Reply{GcAllianceUpdateRankPermission{}}; });
  Open(PanelID::AllianceAuthorityPanel);
  const std::string rights = "Widget/Window/Table/Rights/View/Rows";
  ASSERT_TRUE(Until([&] { return !Part(rights).Children().empty(); }));
  Frame(5);
  // This is a copy, taken before the tap, to compare with what the client holds after the answer.
  const auto before = TheAllianceData().Permission;
  Tap(*Part(rights).Children().at(0)->FindChild("R1"));
  Tap("Widget/Window/Close");
  ExpectClosed(panel);
  if (server.manner != StandIns::GameServer::Manner::Wilful)
    return;  // it has said that nobody may do anything
  size_t changed = 0;
  // Counts the rights that differ from before. It has to be the one that was tapped: the client
  // keeps what it sent, as the answer says nothing against it.
  for (const auto& [key, isAllowed] : TheAllianceData().Permission) changed += before.Get(key) != isAllowed;
  EXPECT_EQ(changed, 1u) << "it has agreed to what was sent";
}

// What a rank may not do is not offered, or says so; and nothing is sent.
TEST_F(AllianceScreens, KeepEachRankToItsRights) {
  // One button of a menu, the panel it leads to, and the lowest rank that gets there; a lower one
  // is told that it may not.
  struct Row {
    const char* page;
    const char* button;
    int32_t leadsTo;
    int32_t lowestRank;
  };
  const Row rows[] = {{"Settings", "Banner", PanelID::AllianceFlagPanel, 5},
                      {"Settings", "Leave", PanelID::AllianceNoticeExitPanel, 1},
                      {"Settings", "My alliance", PanelID::MySelfAllianceInfoPanel, 1},
                      {"Texts", "Declaration", PanelID::AllianceDeclarationPanel, 4},
                      {"Texts", "Joining", PanelID::AllianceAllAddPanel, 4},
                      {"Texts", "Name", PanelID::AllianceUpdateName, 5},
                      {"Texts", "Short name", PanelID::AllianceUpdateAliasName, 5},
                      {"Texts", "Titles of the ranks", PanelID::AllianceTitlePanle, 5},
                      {"Texts", "Language", PanelID::AllianceChangeLanguagePanel, 4}};
  Open(PanelID::AllianceMainPanel);
  ASSERT_TRUE(Until([] { return TheAllianceData().Rank == 5; }));
  // The rights are sent back unchanged with every rank, so that the rank alone decides what is
  // refused.
  const auto rights = TheAllianceData().Permission;
  // These ranks lie on both sides of each limit above 1. Rank 4, for example, may change the
  // declaration but not the name.
  for (int32_t rank : {1, 4, 5}) {
    server.Answer<CgAllianceEnter>([=](const auto&) {
      return StandIns::GameServer::Reply{GcAllianceEnter{.rank = rank, .permission = rights}};
    });
    // The client takes its rank from this answer, so it asks again for each one and waits until
    // the new rank is there.
    NetManager::Instance().Send(CgAllianceEnter{});
    ASSERT_TRUE(Until([&] { return TheAllianceData().Rank == rank; }));
    for (const Row& row : rows) {
      SCOPED_TRACE(std::to_string(rank) + " " + row.button);
      bool isSettings = row.page == std::string("Settings");
      const int32_t menu = isSettings ? PanelID::AllianceSettionPanel : PanelID::AllianceUpdateSettingPanel;
      Open(menu);
      // The refusal reads the same for all buttons. Without this, the message of an earlier row
      // would pass for one that is missing now.
      told.clear();
      TapRow("Widget/Window/Ways", row.button);
      if (rank < row.lowestRank) {
        // The message is looked for right after the tap: the client knows the rank and needs no
        // answer to refuse.
        EXPECT_EQ(told, "Your rank doesn't allow that.");
        EXPECT_FALSE(IsOpen(row.leadsTo));
      } else {
        Expect(row.leadsTo);
        PanelUtils::ClosePanel(row.leadsTo);
        ExpectClosed(row.leadsTo);
      }
      PanelUtils::ClosePanel(menu);
      ExpectClosed(menu);
    }
  }
}

TEST_F(AllianceScreens, LetMembersTalk) {
  OpenPage("Info", PanelID::AllianceInfoPanel);
  const std::string talk = "Widget/Page/Rest/Talk";
  Type(talk + "/Say/Words", "To the bridge!");
  Tap(talk + "/Say/Send");
  EXPECT_TRUE(Until([&] {
    // The words must stand in a label that can be seen, as the room may also have hidden ones.
    for (const Engine::Label* label : Part(talk + "/Room").GetAllBelow<Engine::Label>())
      if (label->Text() == "To the bridge!" && label->object.IsActiveInScene()) return true;
    return false;
  }));
  // The field is emptied after sending, so that a second tap doesn't say the same again.
  EXPECT_EQ(Part(talk + "/Say/Words").Get<Engine::InputField>()->Value(), "");
}

// The server refuses, says nothing, or says it when nobody waits for it any more.
TEST_F(AllianceScreens, KeepWhatWasTypedUntilTheServerAgrees) {
  Open(PanelID::AllianceMainPanel);
  ASSERT_TRUE(Until([] { return TheAllianceData().Rank == 5; }));
  Open(PanelID::AllianceUpdateName);
  Tap("Widget/Window/Save");
  EXPECT_EQ(told, "Some of these characters aren't allowed.") << "the hint is no name";
  Type("Widget/Window/Field", "Old Lions");
  // The refusal comes with its own words, and they are shown to the player as they are.
  server.Answer<CgAllianceRename>(
      [](const auto&) { return StandIns::GameServer::Reply{BizReqError{.code = 7, .desc = "Not now"}}; });
  Tap("Widget/Window/Save");
  ASSERT_TRUE(Until([&] { return told == "Not now"; }));
  // A refusal keeps both the form and its text. The next tap therefore sends the same name without
  // typing it again.
  EXPECT_EQ(Part("Widget/Window/Field").Get<Engine::InputField>()->Value(), "Old Lions");
  server.Answer<CgAllianceRename>(
      [](const auto&) { return StandIns::GameServer::Reply{GcAllianceRename{}}; });
  Tap("Widget/Window/Save");
  ExpectClosed(PanelID::AllianceUpdateName);
}

TEST_F(AllianceScreens, LetTheNextAnnouncementBeWrittenBeforeTheFirstIsOut) {
  OpenPage("Info", PanelID::AllianceInfoPanel);
  Engine::Object& edit = Named(PanelID::AllianceInfoPanel, "noticeEditBtn");
  // The button isn't there from the start, so the test waits for it before the first tap.
  ASSERT_TRUE(Until([&] { return edit.IsActive(); }));
  auto& field = *Named(PanelID::AllianceInfoPanel, "noticeInput").Get<Engine::InputField>();
  const auto tapAgain = [&] {
    Frame(60);  // the button means something else each time
    Tap(edit);
  };
  // The first tap begins the writing, the second sends "To arms" and the third begins again. The
  // answer to the second comes while the new text is already in the field.
  tapAgain();
  field.SetValue("To arms");
  server.HoldAnswers(true);
  tapAgain();
  tapAgain();
  field.SetValue("To the river");
  server.HoldAnswers(false);
  ASSERT_TRUE(Until([&] { return told == "The announcement has been changed."; })) << told;
  Frame(60);
  // The answer that arrived meanwhile was for "To arms". It must not put that text, or an empty
  // one, over the one being written.
  EXPECT_EQ(field.Value(), "To the river");
}

TEST_F(AllianceScreens, AskForANewNameAtEachTapUntilItIsTheirs) {
  Open(PanelID::AllianceMainPanel);
  ASSERT_TRUE(Until([] { return TheAllianceData().Rank == 5; }));
  Open(PanelID::AllianceUpdateName);
  Type("Widget/Window/Field", "Old Lions");
  // It is counted on the server's thread and read here, hence the atomic.
  std::atomic<int> asked = 0;
  server.Answer<CgAllianceRename>([&](const auto&) {
    asked++;
    return StandIns::GameServer::Reply{GcAllianceRename{}};
  });
  server.HoldAnswers(true);
  // No frames are run between these taps and no answer comes, and yet all three have to be sent.
  for (int tap = 0; tap < 3; tap++) Tap("Widget/Window/Save");
  server.HoldAnswers(false);
  ExpectClosed(PanelID::AllianceUpdateName);
  EXPECT_EQ(asked, 3);
}

// Or he would pay for it again.
TEST_F(AllianceScreens, TakeANewNameAlsoWhenTheServerAgreesLate) {
  Open(PanelID::AllianceMainPanel);
  ASSERT_TRUE(Until([] { return TheAllianceData().Rank == 5; }));
  // The second name shows that a late answer leaves nothing behind that would spoil the next
  // request.
  for (const char* name : {"Old Lions", "Young Lions"}) {
    Open(PanelID::AllianceUpdateName);
    Type("Widget/Window/Field", name);
    server.HoldAnswers(true);
    Tap("Widget/Window/Save");
    Frame(60);
    // Sixty frames without an answer bring up the wheel; a thousand more bring the message instead
    // of an answer.
    const Engine::Object* wheel = Engine::Object::FindInScene("LateAnswer(Clone)");
    EXPECT_TRUE(wheel && wheel->IsActiveInScene());
    Frame(1000);
    EXPECT_EQ(told, "The server doesn't answer. Try again in a moment.");
    // The client has already told that the server is silent. The answer still counts when it
    // comes, and closes the form as an early one would.
    server.HoldAnswers(false);
    ExpectClosed(PanelID::AllianceUpdateName);
  }
}

TEST_F(AllianceScreens, KeepTheFormOfAnAllianceThatWasNotFounded) {
  // An answer without simpleInfo means that nothing was founded. The form stays, so that the
  // player can try again.
  server.Answer<CgAllianceCreate>(
      [](const auto&) { return StandIns::GameServer::Reply{GcAllianceCreate{}}; });
  Open(PanelID::CreateAlliancePanel);
  Type("Widget/Window/Form/Name", "Ravens");
  Tap("Widget/Window/Form/Buttons/Found");
  EXPECT_TRUE(Until([&] { return told == "The alliance could not be founded."; }));
  EXPECT_TRUE(IsOpen(PanelID::CreateAlliancePanel));
}

TEST_F(AllianceScreens, SendTheLanguageThatWasChosenLastAndNoneBefore) {
  Open(PanelID::AllianceMainPanel);
  ASSERT_TRUE(Until([] { return TheAllianceData().Rank == 5; }));
  std::vector<int32_t> sent;  // on the server's thread
  server.Answer<CgAllianceUpdateLanguage>([&](const CgAllianceUpdateLanguage& request) {
    sent.push_back(request.language);
    return StandIns::GameServer::Reply{GcAllianceUpdateLanguage{}};
  });
  // Writes one character for each row, x for a marked one, so that the whole list is compared at
  // once: ".x." is the second of three.
  auto marked = [&] {
    std::string marks;
    for (const Engine::Object* row : Part("Widget/Window/Languages").Children())
      marks += row->FindChild("Box/Mark")->IsActive() ? 'x' : '.';
    return marks;
  };
  Open(PanelID::AllianceChangeLanguagePanel);
  EXPECT_EQ(marked(), "...");
  // Nothing is chosen yet, so the client tells it and sends nothing; otherwise the list at the end
  // would have a third entry.
  Tap("Widget/Window/Save");
  EXPECT_EQ(told, "Choose a language first.");
  Tap(*Part("Widget/Window/Languages").Children().at(1));
  // The second round taps no row. The panel has to remember the choice when it opens again, and
  // sends it as before.
  for (int32_t time = 0; time < 2; time++) {
    EXPECT_EQ(marked(), ".x.");
    Tap("Widget/Window/Save");
    ExpectClosed(PanelID::AllianceChangeLanguagePanel);
    Open(PanelID::AllianceChangeLanguagePanel);
  }
  // The second row stands for the language 6, and it was sent once in each round.
  EXPECT_EQ(sent, (std::vector<int32_t>{6, 6}));
}

// Enters a world whose lists have more players than one page holds. First waits for the rows that
// an answer brings, and Drag pulls the list as a finger would.
class CrowdedAlliances : public AllianceScreens {
 protected:
  CrowdedAlliances() : AllianceScreens("extreme") {}

  // The rows' names, once there are other ones.
  std::string First(const std::string& list, const std::string& before = "") {
    std::string first;
    Until([&] {
      const auto& rows = Part(list).Children();
      if (!rows.empty() && rows[0]->IsActive())
        first = rows[0]->FindChild("Texts/Name")->Get<Engine::Label>()->Text();
      return !first.empty() && first != before;
    });
    Frame(30);
    return first;
  }
  // Presses, moves in twenty steps of one frame each, rests for ten frames and lets go. With a way
  // of 600 the fifth step is 150 from the start. A positive way pulls towards the end of the list.
  static void Drag(Engine::Vector2 from, float way) {
    Engine::Input().Press(from);
    Frame(2);
    for (int32_t step = 1; step <= 20; step++) {
      Engine::Input().Move(from + Engine::Vector2(0, way * static_cast<float>(step) / 20));
      Frame();
    }
    Frame(10);
    Engine::Input().Release();
    Frame(60);
  }
};

TEST_F(CrowdedAlliances, ShowAHundredPlayersPageByPage) {
  Open(PanelID::AllianceInvitePanel);
  const std::string players = "Widget/Window/Players/View/Rows", name = "Maximilian von Wolfenbüttel";
  EXPECT_EQ(First(players), name);
  // Ten rows are one page; the others come when the list is pulled beyond its end.
  EXPECT_EQ(Part(players).Children().size(), 10);
  Drag({700, 300}, 200);
  EXPECT_EQ(First(players), name) << "this only scrolls";
  // The first pulls bring the list to its end, and a further one asks for the next page. Its rows
  // take the place of the old ones.
  for (int32_t i = 0; i < 4; i++) Drag({700, 250}, 600);
  std::string second = First(players, name);
  EXPECT_NE(second, name);

  Type("Widget/Window/Search/Field", "2 3 4 5 6");
  Tap("Widget/Window/Search/Go");
  std::string found = First(players, second);
  EXPECT_TRUE(found.starts_with(name + " 2 3 4 5 6")) << found;
  Type("Widget/Window/Search/Field", "nobody");
  Tap("Widget/Window/Search/Go");
  EXPECT_TRUE(Until([&] { return told == "There is no such player."; }));
  // Searching for nothing brings back the first page of all players.
  Type("Widget/Window/Search/Field", "");
  Frame(20);
  Tap("Widget/Window/Search/Go");
  EXPECT_EQ(First(players, found), name);
}

TEST_F(CrowdedAlliances, ShowWhatWasSearchedForAlthoughTheListIsPulledMeanwhile) {
  Open(PanelID::AllianceInvitePanel);
  const std::string players = "Widget/Window/Players/View/Rows", first = First(players);
  Drag({700, 250}, 600);  // to the end
  Type("Widget/Window/Search/Field", "2 3 4 5 6");
  server.HoldAnswers(true);
  Tap("Widget/Window/Search/Go");
  // This pull at the end of the old list would ask for its next page while the search is still
  // unanswered.
  Drag({700, 250}, 600);
  server.HoldAnswers(false);
  // The whole name is compared, not just its beginning, as it is the first one found. That tells
  // the first page of the search from a later one.
  EXPECT_EQ(First(players, first), "Maximilian von Wolfenbüttel 2 3 4 5 6") << "later pages begin so, too";
}

TEST_F(CrowdedAlliances, BeginAtTheStartAlsoAfterTheyWereLeftWhileALoginWasAnswered) {
  const std::string view = "Widget/Window/Players/View", rows = view + "/Rows";
  Open(PanelID::AllianceInvitePanel);
  const std::string first = First(rows);
  // The place of the view before anything was pulled, to compare with at the end.
  const float start = Part(view).LocalPosition().y;
  server.HoldAnswers(true);
  LogInAgain();
  // The panel is closed while the login is still unanswered, so the answers arrive when there is
  // no list in sight. Nothing of that may be left when it opens again.
  PanelUtils::ClosePanel(PanelID::AllianceInvitePanel);
  ExpectClosed(PanelID::AllianceInvitePanel);
  server.HoldAnswers(false);

  Open(PanelID::AllianceInvitePanel);
  First(rows);
  Drag({700, 250}, 600);  // to the end
  Drag({700, 250}, 600);
  EXPECT_NE(First(rows, first), first) << "the next page";
  // The new page is shown from its start and not from where the pull had left the old one; one
  // unit of difference is allowed.
  EXPECT_NEAR(Part(view).LocalPosition().y, start, 1);
}

TEST_F(CrowdedAlliances, AskForTheNextPageWhateverCameOfTheLast) {
  Open(PanelID::AllianceInvitePanel);
  First("Widget/Window/Players/View/Rows");
  // Written on the server's thread and read by the test, hence the atomics. The answer shares
  // ownership of it, so it lives as long as either still needs it.
  struct Asked {
    std::atomic<int32_t> times, page;
  };
  auto asked = std::make_shared<Asked>();
  server.Answer<CgAlliancePlayerList>([asked](const CgAlliancePlayerList& request) {
    asked->page = request.page;
    asked->times++;
    return StandIns::GameServer::Reply{BizReqError{.code = 7, .desc = "Not now"}};
  });
  Drag({700, 250}, 600);  // to the end
  for (int32_t time = 1; time <= 3; time++) {
    // The server refuses with the same words each time, so they have to be cleared for the next
    // pull to be seen.
    told.clear();
    Drag({700, 250}, 600);
    EXPECT_TRUE(Until([&] { return !told.empty(); })) << "pull " << time;
    // The pages asked for are 2, 3 and 4: a refusal neither stops the next pull nor makes it ask
    // for the same page.
    EXPECT_EQ(asked->page, time + 1);
  }
  // Three requests for three pulls, so the first drag, which just reached the end, asked for
  // nothing.
  EXPECT_EQ(asked->times, 3);
}

// Enters a world where the player has no alliance yet, so a test can found one without leaving
// another first.
class NewAlliances : public AllianceScreens {
 protected:
  NewAlliances() : AllianceScreens("empty") {}
};

TEST_F(NewAlliances, TellOnEachVisitThatNobodyHasSaidAnything) {
  Open(PanelID::AddAlliancePanel);
  Open(PanelID::CreateAlliancePanel);
  Type("Widget/Window/Form/Name", "Ravens");
  Tap("Widget/Window/Form/Buttons/Found");
  // The first visit is the one that the founding leads to by itself; the later ones are opened at
  // the end of the round before.
  for (const char* visit : {"the founder's", "the next", "the third"}) {
    Expect(PanelID::AllianceMainPanel);
    // The lines are looked up anew on each visit, since the panel was closed in between.
    Engine::Object& lines = *Engine::Object::FindInScene("Lines");
    Engine::Object& hint = *lines.FindChild("Empty");
    // It isn't enough that the hint is active: it must also lie in the part of the list that is in
    // sight, where an old scroll position could hide it.
    EXPECT_TRUE(hint.IsActiveInScene() && lines.Get<Engine::DrawPanel>()->Shows(hint.Position())) << visit;
    PanelUtils::ClosePanel(PanelID::AllianceMainPanel);
    ExpectClosed(PanelID::AllianceMainPanel);
    PanelUtils::OpenPanel(PanelID::AllianceMainPanel);
  }
}

}  // namespace
}  // namespace HotFix_Project
