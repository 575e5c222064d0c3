// Letters, from the server's post to the player's purse, and what battles' reports add up to.
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/core/NetManager.h"
#include "config/HeroTables.h"
#include "features/mail/BattleReport.h"
#include "features/mail/MailGameData.h"
#include "features/mail/PanelID.h"
#include "features/resources/CurrencyGameData.h"
#include "model/GameData.h"
#include "model/PlayerGameInfo.h"
#include "schema/RecordJson.h"
#include "schema/client.h"
#include "schema/messages/armies.h"
#include "schema/messages/battle.h"
#include "schema/messages/envelopes.h"
#include "schema/messages/mail.h"
#include "tests/features/Screen.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/lists/BaseItemDataWindow.h"
#include "ui/lists/UIBaseListComponent.h"
#include "ui/lists/UIReuseGridListComponent.h"
#include "ui/panel/PanelID.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {
namespace {

using namespace Game::Protocols;

// Plays with letters through the panels as a finger would, against a server in the same process.
// Most tests enter the world, push or alter letters, tap parts of the open panel, and then compare
// the screen with the mail holder. Messages take frames to arrive, so a result is waited for with
// Until before it is examined.
class MailTest : public FeatureScreen {
 protected:
  static constexpr const char *list = "Widget/Window/Letters/Place/View/List",
                              *letter = "Widget/Window/Paper/Place/View/Letter/",
                              *claim = "Widget/Window/Paper/Place/View/Letter/Text/Gifts/Inside/Claim";

  // The list makes rows just for what is on screen, so it is first scrolled to the letter's index
  // and given frames to settle. Then the row that shows the letter is found by its id.
  void TapLetter(const std::string& id) {
    auto* rows = Part(list).Get<UIReuseGridListComponent>();
    const ItemDataList& all = rows->DataList();
    rows->MoveToIndex(static_cast<int32_t>(std::ranges::find(*all, Datum(mails.Find(id))) - all->begin()));
    Frame(30);
    for (const ItemDataPtr& row : rows->ShowItemList())
      if (auto* shown = row->Data().As<MailBaseViewModel>(); shown && shown->Id == id)
        return Tap(*row->Obj());
    FAIL() << "There is no letter " << id;
  }
  // Waits for a panel that something else has opened and makes it the current one, in which Part
  // and Tap look up their paths. After a tap that changes panels, this has to come before the next
  // path.
  void Show(int32_t panelId) {
    ASSERT_TRUE(Until([&] { return IsOpen(panelId); }));
    panel = panelId;
    Frame(30);
  }
  // The letter in which the player reads how his army has fared.
  MailPtr NewsOf(const CgArmySetout& order) {
    // A copy of the box before the order is sent. Whatever lies there later and isn't in the copy
    // is the news; null comes back if the wait runs out, so callers have to check.
    const MailGameData::Mails before = mails.GetMailListFromCategary(MailMainMetaTypeEnum::FIGHT);
    NetManager::Instance().Send(order);
    MailPtr news;
    Until([&] {
      for (const MailPtr& mail : mails.GetMailListFromCategary(MailMainMetaTypeEnum::FIGHT))
        if (!std::ranges::count(before, mail)) news = mail;
      return news != nullptr;
    });
    return news;
  }
  // A button may be shown and yet refuse a touch, or be ready inside a hidden parent. Both have to
  // be in order.
  bool CanTouch(const std::string& path) const {
    return Part(path).IsActiveInScene() && Part(path).Get<UITextImageScaleComponent>()->Interactive();
  }

  size_t Count() const {
    using enum MailMainMetaTypeEnum;
    // Adds up three boxes, so that a letter that was put into the wrong one would be noticed as
    // well.
    size_t count = 0;
    for (MailMainMetaTypeEnum box : {SYSTEM, ALLIANCE, FIGHT})
      count += mails.GetMailListFromCategary(box).size();
    return count;
  }

  MailGameData& mails = *GameData::Instance().MailData;
};

TEST_F(MailTest, TellsOfEachThingThatLiesInALetter) {
  auto gift = [](int32_t type, int32_t code, int32_t amount) {
    return Schema::New(MRewardData{.type = type, .code = code, .amount = amount});
  };
  constexpr int32_t currency = 2, item = 3, gold = 10;
  std::string said;
  // Gold and bread come twice each and stay four entries in the order sent: equal gifts are not
  // added together.
  for (const RewardPtr& reward : MailUtils::GenerateRewards(
           {gift(currency, gold, 5000), gift(item, 1021, 2), gift(currency, gold, 500), gift(item, 1021, 1)}))
    said += reward->Name() + " " + Engine::ToText(reward->Count) + "; ";
  EXPECT_EQ(said, "Gold 5000; Loaf of bread, 10 stamina 2; Gold 500; Loaf of bread, 10 stamina 1; ");
}

TEST_F(MailTest, GiftsAreTakenOutOfALetterOnce) {
  EnterWorld();
  // One that is there already, one that nobody can read, and one that comes twice.
  auto sent = [](const char* id, int32_t type, const char* body) {
    return Schema::New(MMailData{.id = id, .type = type, .subType = 301, .body = body, .metaId = 1001});
  };
  // Counted before the four messages. "new" is pushed last, so once it is there the others have
  // been dealt with, and exactly one letter may have been added.
  const size_t before = Count();
  server.Push(GcMailNotice{.mail = sent("gift", 1, "")});
  server.Push(GcMailNotice{.mail = sent("broken", 3, "{{")});
  for (int32_t i = 0; i < 2; i++) server.Push(GcMailNotice{.mail = sent("new", 1, "")});
  ASSERT_TRUE(Until([&] { return mails.Find("new") != nullptr; }));
  EXPECT_EQ(Count(), before + 1);

  // Both are noted before the letter is opened, since opening it makes it read and the claim adds
  // to the purse.
  const int64_t gold = GameData::Instance().CurrencyData->GetCurrencyCount(GameCurrencyEnum::CURRENCY_DOLLAR);
  const int32_t unread = mails.GetAllUnReadMailsCount();
  Open(PanelID::MailCategaryPanel, MailMainMetaTypeEnum::SYSTEM);
  TapLetter("gift");
  Show(PanelID::MailCategaryDetailPanel);
  ASSERT_TRUE(CanTouch(claim));
  const std::string cells = std::string(letter) + "Text/Gifts/Inside/Cells";
  const auto& inside = Part(cells).Get<UIGridListComponent>()->ItemList();
  // Looks for the item among the gifts, because the panel expected after the tap is the one that
  // explains items.
  auto item = std::ranges::find_if(inside, [](const ItemDataPtr& row) {
    return row->Data().As<BaseRewardInfo>()->Type() == RewardTypeEnum::REWARD_ITEM;
  });
  ASSERT_NE(item, inside.end());
  Tap(*(*item)->Obj());
  EXPECT_TRUE(Until([] { return IsOpen(PanelID::TipsItemPanel); })) << "it explains itself";
  PanelUtils::ClosePanel(PanelID::TipsItemPanel);
  Tap(claim);
  EXPECT_TRUE(Until([&] { return !mails.Find("gift")->HasReward(); }));
  // The holder knows at once that the gift is gone; the button needs a frame to follow.
  Frame();
  EXPECT_FALSE(CanTouch(claim));
  EXPECT_EQ(GameData::Instance().CurrencyData->GetCurrencyCount(GameCurrencyEnum::CURRENCY_DOLLAR),
            gold + 5000);
  EXPECT_EQ(mails.GetAllUnReadMailsCount(), unread - 1);

  // Whatever the server says that it is about, a letter can be read.
  for (int32_t subject : {101, 201, 301, 302, 999}) {
    server.Push(
        GcMailNotice{.mail = Schema::New(MMailData{
                         .id = std::to_string(subject), .type = 1, .subType = subject, .metaId = 1001})});
    ASSERT_TRUE(Until([&] { return mails.Find(std::to_string(subject)) != nullptr; }));
    Open(PanelID::MailCategaryDetailPanel, mails.Find(std::to_string(subject)));
    EXPECT_TRUE(Part(std::string(letter) + "Text").IsActive()) << subject;
    PanelUtils::ClosePanel(panel);
    Frame(30);
  }
  Open(PanelID::MailCategaryDetailPanel, mails.Find("gift"));

  // Closing a letter leads back to the list, which must hold the letters that were pushed while it
  // was away.
  Tap("Widget/Window/Close");
  Show(PanelID::MailCategaryPanel);
  EXPECT_EQ(Part(list).Get<UIReuseGridListComponent>()->DataList()->size(),
            mails.GetMailListFromCategary(MailMainMetaTypeEnum::SYSTEM).size());
}

TEST_F(MailTest, APlaceInATitleLeadsThere) {
  EnterWorld();
  std::vector<Engine::Vector2Int> ways;
  Listen<ME_MoveCamToGrid>([&](const ME_MoveCamToGrid& way) { ways.push_back(way.pos); });
  const std::string place = "412,873";
  // The place fills the title from end to end, so that a tap on the title lands on one of them.
  mails.Find("gift")->previewTitle = place + ", " + place + ", " + place + ", " + place + ", " + place;
  Open(PanelID::MailCategaryPanel, MailMainMetaTypeEnum::SYSTEM);
  // Looks among the rows on screen without scrolling. It has to return a reference, so a missing
  // letter is thrown as an error.
  auto titleOf = [&](const std::string& id) -> Engine::Object& {
    for (const ItemDataPtr& row : Part(list).Get<UIReuseGridListComponent>()->ShowItemList())
      if (auto* shown = row->Data().As<MailBaseViewModel>(); shown && shown->Id == id)
        return *row->Obj()->FindChild("Words/Title");
    throw std::runtime_error("There is no letter " + id);
  };
  Tap(titleOf("gift"));
  // One tap may move the camera once, although the title holds five places.
  ASSERT_EQ(ways.size(), 1);
  EXPECT_EQ(ways[0], Engine::Vector2Int(412, 873));
  EXPECT_TRUE(Until([&] { return !IsOpen(panel); })) << "the map is to be seen";

  Open(PanelID::MailCategaryPanel, MailMainMetaTypeEnum::SYSTEM);
  // A title without a place passes the tap on to its row: the letter opens and the camera stays.
  Tap(titleOf("welcome"));
  Show(PanelID::MailCategaryDetailPanel);
  EXPECT_EQ(ways.size(), 1);
}

TEST_F(MailTest, ALetterUnderABareTitleTellsWhetherItWasRead) {
  EnterWorld();
  const MailPtr letter = mails.Find("gift");
  letter->previewTitle = "langStr_412";
  for (const auto& [status, says] : {std::pair(MailBaseViewModel::MailStatusTypeEnum::MAIL_NEW, "New"),
                                     {MailBaseViewModel::MailStatusTypeEnum::MAIL_OPENED, "Read"}}) {
    // The status is set before the panel opens, and the panel is closed after each case, so that
    // the row is filled anew with it.
    letter->MailStatus = status;
    Open(PanelID::MailCategaryPanel, MailMainMetaTypeEnum::SYSTEM);
    // Stays empty when the letter has no row on screen, which fails the comparison.
    std::string preview;
    for (const ItemDataPtr& row : Part(list).Get<UIReuseGridListComponent>()->ShowItemList())
      if (row->Data().As<MailBaseViewModel>() == letter.get())
        preview = row->Obj()->FindChild("Words/Text")->Get<Engine::Label>()->Text();
    EXPECT_EQ(preview, says);
    PanelUtils::ClosePanel(panel);
    Frame(30);
  }
}

TEST_F(MailTest, EachUnreadLetterIsCounted) {
  EnterWorld();
  GcMailAllList all;
  // One message with 1234 letters replaces what was there. The last id, 1233, shows that the whole
  // list has been read.
  for (int32_t i = 0; i < 1234; i++)
    all.mails.push_back(
        Schema::New(MMailData{.id = std::to_string(i), .type = 1, .subType = 101, .metaId = 1001}));
  server.Push(all);
  ASSERT_TRUE(Until([&] { return mails.Find("1233") != nullptr; }));
  Open(PanelID::MailPanel);
  const Engine::Object& system = *Part("Widget/Window/Boxes").Children().at(3);
  // The number is written out in full, with neither a separator nor a cap.
  EXPECT_EQ(system.FindChild("News/Count")->Get<Engine::Label>()->Text(), "1234");
}

TEST_F(MailTest, NobodyGivesPresentsAwayByAccident) {
  EnterWorld();
  // Locked on both sides: here directly, and at the server by the message. Otherwise a list that
  // the server sends later could unlock it.
  mails.Find("attack")->IsLock = true;
  NetManager::Instance().Send(CgMailLock{.id = "attack"});
  Open(PanelID::MailCategaryPanel, MailMainMetaTypeEnum::SYSTEM);
  Tap("Widget/Window/Buttons/Remove");
  Show(PanelID::ConfirmPanel);
  EXPECT_TRUE(mails.Find("gift"));
  // The back key counts as a no, so the gift must still be there afterwards.
  PanelManager::Instance().GetShowPanel(panel)->OnBackKey();
  Frame(60);
  EXPECT_TRUE(mails.Find("gift"));

  // Nor out of an open letter.
  constexpr int32_t question = PanelID::ConfirmPanel;
  Open(PanelID::MailCategaryDetailPanel, mails.Find("welcome"));
  // The refusal comes first, since the second answer removes the letter.
  for (const char* answer : {"closeButton", "okButton"}) {
    // Show has made the question the current panel, so the letter's panel is set again before its
    // button is looked up.
    panel = PanelID::MailCategaryDetailPanel;
    Tap("Widget/Window/Delete");
    Show(question);
    EXPECT_TRUE(mails.Find("welcome"));
    Tap(Named(question, answer));
    ASSERT_TRUE(Until([] { return !IsOpen(question); }));
    Frame(30);
  }
  // With its letter gone, the panel gives way to the list.
  EXPECT_TRUE(Until([&] { return !mails.Find("welcome") && IsOpen(PanelID::MailCategaryPanel); }));
  Frame(30);
  panel = PanelID::MailCategaryPanel;

  // Nor a letter that he hasn't seen: it came while he was asked, or since he has opened the box.
  auto comes = [&](const char* id) {
    server.Push(
        GcMailNotice{.mail = Schema::New(MMailData{.id = id, .type = 1, .subType = 301, .metaId = 1001})});
    ASSERT_TRUE(Until([&] { return mails.Find(id) != nullptr; }));
  };
  // Asks what the list shows, not what the holder has. A letter may have arrived without being in
  // the list yet.
  auto sees = [&](const char* id) {
    return std::ranges::count(*Part(list).Get<UIReuseGridListComponent>()->DataList(), Datum(mails.Find(id)));
  };
  // In both rounds a letter comes while the question is open, and in the second the link is lost
  // as well. The yes was given for another list, so it must remove nothing and bring the list up
  // to date instead.
  for (const char* late : {"late1", "late over a lost link"}) {
    Tap("Widget/Window/Buttons/Remove");
    ASSERT_TRUE(Until([] { return IsOpen(question); }));
    comes(late);
    EXPECT_FALSE(sees(late)) << "nothing moves under a finger";
    // Compared as a string, because two char pointers would be compared by address.
    if (late != std::string("late1")) LogInAgain();
    Tap(Named(question, "okButton"));
    ASSERT_TRUE(Until([] { return !IsOpen(question); }));
    Frame(30);
    ASSERT_TRUE(mails.Find("gift"));
    EXPECT_TRUE(sees(late));
  }
  // This one comes with no question open. The first tap on Remove then shows the new letter and
  // asks nothing; it takes another tap to remove.
  comes("late2");
  Tap("Widget/Window/Buttons/Remove");
  Frame(30);
  EXPECT_FALSE(IsOpen(question));
  EXPECT_TRUE(sees("late2"));
  // Takes out the gifts. With nothing left to lose, Remove works without a question and spares the
  // locked letter.
  Tap("Widget/Window/Buttons/Open");
  ASSERT_TRUE(Until([&] { return !mails.Find("gift")->HasReward(); }));
  Tap("Widget/Window/Buttons/Remove");
  EXPECT_TRUE(Until([&] { return !mails.Find("gift"); })) << "nothing is in it any more";
  EXPECT_TRUE(mails.Find("attack")) << "this one is locked";
  EXPECT_EQ(mails.GetMailListFromCategary(MailMainMetaTypeEnum::SYSTEM).size(), 1);
}

TEST_F(MailTest, AnswersConcernTheLetterThatWasMeant) {
  EnterWorld();
  Open(PanelID::MailCategaryDetailPanel, mails.Find("gift"));
  // The requests still go out, but their answers wait until the player has moved on to another
  // letter.
  server.HoldAnswers(true);
  Tap(claim);
  Tap("Widget/Window/Lock");
  PanelUtils::ClosePanel(panel);
  Frame(30);
  Open(PanelID::MailCategaryDetailPanel, mails.Find("attack"));
  Tap("Widget/Window/Delete");
  PanelUtils::ClosePanel(panel);
  Frame(30);
  Open(PanelID::MailCategaryDetailPanel, mails.Find("welcome"));
  server.HoldAnswers(false);
  // The deletion was asked for last, so its effect shows that the answers have come. None of them
  // may touch "welcome", the letter that is open now.
  ASSERT_TRUE(Until([&] { return !mails.Find("attack"); }));
  EXPECT_TRUE(IsOpen(PanelID::MailCategaryDetailPanel)) << "this letter is still there";
  EXPECT_TRUE(mails.Find("gift")->IsLock);
  EXPECT_FALSE(mails.Find("gift")->HasReward());
  EXPECT_FALSE(mails.Find("welcome")->IsLock);
  EXPECT_TRUE(mails.Find("welcome")->HasReward());
}

TEST_F(MailTest, AGiftIsClaimedAtEachTouchUntilItIsThere) {
  EnterWorld();
  // Atomic, because the server's handler counts while the test reads.
  std::atomic<int32_t> claims = 0;
  server.Answer<CgMailGetAttachment>([&](const CgMailGetAttachment&) {
    claims++;
    return StandIns::GameServer::Reply{BizReqError{.code = 1}};
  });
  Open(PanelID::MailCategaryDetailPanel, mails.Find("gift"));
  for (int32_t touch = 1; touch <= 2; touch++) {
    Tap(claim);
    // Waits for the server to have seen the claim; the frames after it let the refusal reach the
    // button.
    ASSERT_TRUE(Until([&] { return claims == touch; }));
    Frame(30);
    EXPECT_TRUE(CanTouch(claim)) << "it was refused";
  }
  // Takes the refusal away again, so that the third touch gets the regular answer and the button
  // goes out for good.
  server.AnswerAsBefore(CgMailGetAttachment::schema);
  Tap(claim);
  EXPECT_TRUE(Until([&] { return !CanTouch(claim); }));
}

TEST_F(MailTest, OnlyAnInvitationCanBeAccepted) {
  EnterWorld();
  // The player must be without an alliance, or accepting "ravens" would prove nothing.
  UpdateState(R"({"playerInfo": {"allianceId": ""}})");
  const std::string answers = std::string(letter) + "Alliance/Words/Answers";
  Open(PanelID::MailCategaryDetailPanel, mails.Find("invitation"));
  EXPECT_TRUE(Part(answers).IsActiveInScene());
  // These letters concern alliances too, but ask nothing, so the answers must stay hidden.
  for (const char* other : {"refusal", "leader"}) {
    PanelUtils::ClosePanel(panel);
    Frame(30);
    Open(PanelID::MailCategaryDetailPanel, mails.Find(other));
    EXPECT_FALSE(Part(answers).IsActiveInScene()) << other;
  }
  PanelUtils::ClosePanel(panel);
  Frame(30);
  Open(PanelID::MailCategaryDetailPanel, mails.Find("invitation"));
  Tap(answers + "/Yes");
  EXPECT_TRUE(Until([&] { return !mails.Find("invitation"); })) << "it has done its duty";
  EXPECT_EQ(PlayerGameInfo::Instance().PlayerData()->playerInfo->allianceId, "ravens");
}

TEST_F(MailTest, AnInvitationThatHasBecomeVoidGoesByItself) {
  EnterWorld();
  UpdateState(R"({"playerInfo": {"allianceId": ""}})");
  std::vector<std::string> told;
  Listen<ME_ShowNotice>([&](const auto& notice) { told.push_back(notice.content); });
  std::atomic<int32_t> deletions = 0;
  // An empty reply stands for an invitation that has lapsed. The letter must go, with one notice
  // to the player.
  server.Answer<CgAllianceInviteReply>(
      [](const auto&) { return StandIns::GameServer::Reply{GcAllianceInviteReply{}}; });
  // Counts requests to delete. The client has to drop the letter by itself and send none.
  server.Answer<CgMailDelete>([&](const auto&) {
    deletions++;
    return StandIns::GameServer::Reply{GcMailDelete{}};
  });
  Open(PanelID::MailCategaryDetailPanel, mails.Find("invitation"));
  Tap(std::string(letter) + "Alliance/Words/Answers/Yes");
  EXPECT_TRUE(Until([&] { return !mails.Find("invitation"); }));
  Show(PanelID::MailCategaryPanel);
  EXPECT_EQ(told, std::vector<std::string>{"The invitation is no longer valid."});
  EXPECT_EQ(deletions, 0) << "the server has no more of it";
}

// It may come without a body.
TEST_F(MailTest, AnAnswerWithNothingToTellIsOneToo) {
  EnterWorld();
  server.Answer<CgBattleReport>([](const auto&) { return StandIns::GameServer::Reply{GcBattleReport{}}; });
  server.Answer<CgMailGetAttachmentAll>(
      [](const auto&) { return StandIns::GameServer::Reply{GcMailGetAttachmentAll{}}; });
  server.Answer<CgMailDeleteAll>([](const auto&) { return StandIns::GameServer::Reply{GcMailDeleteAll{}}; });
  Open(PanelID::MailCategaryDetailPanel, mails.Find("victory"));
  // Longer than a mere placeholder: an ellipsis alone takes 3 bytes in UTF-8.
  EXPECT_TRUE(Until([&] { return Text(std::string(letter) + "Battle/Hint").size() > 5; })) << "no report";
  PanelUtils::ClosePanel(panel);
  Frame(30);
  Open(PanelID::MailCategaryPanel, MailMainMetaTypeEnum::FIGHT);
  Tap("Widget/Window/Buttons/Open");
  // The reply names no letters, yet those in the box have to count as read, and after the next
  // reply as removed.
  EXPECT_TRUE(
      Until([&] { return mails.GetSpecificCategaryUnReadMailsCount(MailMainMetaTypeEnum::FIGHT) == 0; }));
  Tap("Widget/Window/Buttons/Remove");
  EXPECT_TRUE(Until([&] { return mails.GetMailListFromCategary(MailMainMetaTypeEnum::FIGHT).empty(); }));
}

// After another login, or with a second device, the server's word counts.
TEST_F(MailTest, AllLettersAreReadAnewWhenTheServerSendsThem) {
  EnterWorld();
  Open(PanelID::MailCategaryDetailPanel, mails.Find("gift"));
  ASSERT_TRUE(CanTouch(claim));
  // Has no body, and so no gifts.
  auto sent = [](const char* id) {
    return Schema::New(
        MMailData{.id = id, .createTime = 1798072000000, .type = 1, .subType = 101, .metaId = 1004});
  };
  // The whole list replaces the old one, so "gift" now stands there without its reward although
  // nobody here has claimed it.
  server.Push(GcMailAllList{.mails = {sent("gift"), sent("welcome")}});
  EXPECT_TRUE(Until([&] { return !mails.Find("gift")->HasReward(); })) << "it has been taken elsewhere";
  Frame(2);
  EXPECT_FALSE(CanTouch(claim));
  PanelUtils::ClosePanel(panel);
  Frame(30);

  // One that goes while the list is open takes nothing else along.
  Open(PanelID::MailCategaryPanel, MailMainMetaTypeEnum::SYSTEM);
  server.Push(GcMailAllList{.mails = {sent("gift")}});
  ASSERT_TRUE(Until([&] { return !mails.Find("welcome"); }));
  auto* rows = Part(list).Get<UIReuseGridListComponent>();
  ASSERT_EQ(rows->DataList()->size(), 2u) << "nothing moves under a finger";
  // Taps the row of a letter that no longer exists. It must open nothing; the list is brought up
  // to date and shrinks from 2 to 1.
  for (const ItemDataPtr& row : rows->ShowItemList())
    if (auto* shown = row->Data().As<MailBaseViewModel>(); shown && shown->Id == "welcome") {
      Tap(*row->Obj());
      // The tap may change the rows that this loop runs over, so it must not go on.
      break;
    }
  Frame(30);
  EXPECT_TRUE(IsOpen(PanelID::MailCategaryPanel));
  EXPECT_EQ(rows->DataList()->size(), 1u);

  // Into an empty box the first one comes at once.
  server.Push(GcMailAllList{});
  // An emptied list is updated at once, unlike the one above that still had rows. No row can slip
  // under a finger where none is left.
  EXPECT_TRUE(Until([&] { return rows->DataList()->empty(); }));
  server.Push(GcMailNotice{.mail = sent("new")});
  EXPECT_TRUE(Until([&] { return rows->DataList()->size() == 1; }));
}

TEST_F(MailTest, ABattleIsSeenFromThePlayersSide) {
  // Kind 9999 has no row in the table and is left out. The rounds come out of order, with 1 and 3
  // twice, and the last damage is far above what either side has.
  const auto json = Schema::FromJson<Client::BattleJsonObject>(Engine::Json::Parse(R"({"type": 1, "content": {
    "attackerId": 7, "attackerName": "Rosamund", "defenderId": 8, "defenderName": "Varga",
    "attSoldiers": [{"metaId": 101, "count": 100, "power": 700}, {"metaId": 102, "count": 50}, {"metaId": 9999, "count": 5}],
    "attDeadSoldiers": [{"metaId": 101, "count": 30, "power": 300}, {"metaId": 102, "count": 50}],
    "attWoundSoldiers": [{"metaId": 101, "count": 9}],
    "defSoldiers": [{"metaId": 201, "count": 10, "power": 800}],
    "roundList": [{"round": 2, "hits": [{"damage": 20}]}, {"round": 1, "hits": [{"damage": 100}]},
                  {"round": 1, "hits": [{"damage": 50}]}, {"round": 3}, {"round": 3, "hits": [{"damage": 5000}]}]}})"));
  // Writes a group as count and kind, so that one comparison covers the numbers, the kinds and
  // their order.
  auto kinds = [](const BattleSoldiers& soldiers) {
    std::string text;
    for (const auto& row : soldiers.rows) text += Engine::Format("{0}x{1} ", {row->count, row->meta->id});
    return text;
  };
  for (int64_t player : {7, 8}) {
    // The player's id decides which side is his. The doubled braces are literal ones for Format.
    UpdateState(Engine::Format(R"({{"id": {0}}})", {player}));
    const BattleReport report(json);
    // The sides are named by person, so the same checks hold for both views; just mine and enemy
    // change places.
    const BattleSide &rosamund = player == 7 ? report.mine : report.enemy,
                     &varga = player == 7 ? report.enemy : report.mine;
    EXPECT_EQ(rosamund.name, "Rosamund");
    EXPECT_EQ(kinds(rosamund.fought), "50x102 100x101 ");
    // The report gives 700 for those who are left and 300 for the fallen, 1000 together.
    EXPECT_EQ(rosamund.fought.rows[1]->power, 1000) << "with those who fell";
    EXPECT_EQ(kinds(rosamund.left), "70x101 ") << "the wounded, too";
    // 100 - 30 = 70. The 9 wounded are among them and are not subtracted again, while gone is 30 +
    // 50 = 80.
    EXPECT_EQ(rosamund.left.count, 70);
    EXPECT_EQ(rosamund.gone.count, 80);
    EXPECT_EQ(rosamund.wounded.count, 9) << "each side has its own";
    EXPECT_EQ(varga.wounded.count, 0);
    EXPECT_EQ(kinds(varga.left), "10x201 ");
    std::string rounds;
    for (const BattleRound& round : report.rounds)
      rounds += Engine::Format("{0}: {1} {2}, ", {round.round, round.myPower, round.enemyPower});
    // Five entries become three rounds in rising order, each with the player's power first. A
    // damage of 5000 leaves 0, not a negative power.
    EXPECT_EQ(rounds,
              player == 7 ? "1: 950 750, 2: 1000 800, 3: 0 0, " : "1: 750 950, 2: 800 1000, 3: 0 0, ");
  }
  EXPECT_TRUE(BattleReport({}).rounds.empty()) << "a report without anything";
}

TEST_F(MailTest, ARaidOnACastleEndsInALetterToo) {
  EnterWorld();
  world->pace = 0.001;
  // An order of another kind than the march below, aimed at a castle; the letter must name its
  // owner as the enemy.
  const MailPtr news = NewsOf({.armyId = "guard", .x = 724, .y = 744, .setoutType = 4});
  ASSERT_TRUE(news);
  Open(PanelID::MailCategaryDetailPanel, news);
  EXPECT_TRUE(
      Until([&] { return Text(std::string(letter) + "Battle/Met/Enemy/Person/Words/Name") == "Ashford"; }));
}

TEST_F(MailTest, AMarchEndsInALetterThatAgreesWithIt) {
  EnterWorld();
  world->pace = 0.001;
  const MailPtr news = NewsOf({.armyId = "guard", .x = 731, .y = 743, .setoutType = 1});
  ASSERT_TRUE(news);
  Open(PanelID::MailCategaryDetailPanel, news);
  const std::string view = std::string(letter) + "Battle/";
  ASSERT_TRUE(Until([&] { return Part(view + "Details").IsActive(); }));
  Frame(3);
  // Who is left in the report has come home, sound or wounded.
  int32_t home = 0, left = 0;
  const auto& army = PlayerGameInfo::Instance().PlayerData()->armyModule->armyMap->datas["guard"];
  // Counts each kind that the army still has after its return.
  for (const auto& [kind, count] : army->soldiers->datas) home += count;
  for (const Datum& row : *Part(view + "Details/All/Left/Cells/Mine").Get<UIGridListComponent>()->DataList())
    left += row.As<SoldierViewModel>()->count;
  // The heads show losses with a minus, so "-20" gives 20. Text that is no number gives 0, which
  // the check on the fallen would notice.
  auto lost = [&](const char* fate) {
    return -Engine::ParseInt32(Text(view + "Details/All/" + fate + "/Head/Mine")).value_or(0);
  };
  EXPECT_GT(lost("Fallen"), 0);
  // The wounded are part of those left but not of the army at home. If 20 of 360 fall and 15 are
  // wounded, 340 are left and 325 are at home.
  EXPECT_EQ(left, home + lost("Wounded"));
  EXPECT_EQ(left, 360 - lost("Fallen"));
  const int32_t setOut = Engine::ParseInt32(Text(view + "Details/All/Fought/Head/Mine")).value_or(0);
  // The army's plate and the report reach their power separately, so a small difference is
  // allowed.
  EXPECT_NEAR(army->initPower.value_or(0), setOut, 3) << "the plate over the army tells it too";

  Tap("Widget/Window/Lock");
  ASSERT_TRUE(Until([&] { return news->IsLock; }));
  EXPECT_TRUE(Part(view + "Details").IsActive()) << "the report stays";

  // The next one's report never comes: nothing of this one shows.
  world->battles.clear();
  PanelUtils::ClosePanel(panel);
  Frame(30);
  Open(PanelID::MailCategaryDetailPanel, mails.Find("defeat"));
  // Looked at right after opening, when the report of the former letter could still be showing.
  EXPECT_FALSE(Part(view + "Details").IsActive());
  EXPECT_TRUE(Until([&] { return Text(view + "Hint").size() > 5; })) << "the player is told so";
  EXPECT_EQ(Text(view + "Met/Enemy/Person/Words/Name"), "…");
}

// What a side has lost stands between what it had and what it has, down to the last round.
TEST_F(MailTest, ReportsAddUp) {
  EnterWorld();
  for (const char* battle : {"victory", "defeat"}) {
    Open(PanelID::MailCategaryDetailPanel, mails.Find(battle));
    const std::string all = std::string(letter) + "Battle/Details/All/";
    ASSERT_TRUE(Until([&] { return Part(all + "Rounds").IsActiveInScene(); }));
    Frame(3);
    const auto rounds = Part(all + "Rounds/List").Get<UIGridListComponent>()->DataList();
    // The powers after the last round must be the same as those given for the men who are left.
    const auto* last = rounds->back().As<BattleRound>();
    EXPECT_EQ(Text(all + "Left/Head/Mine"), Engine::ToText(last->myPower)) << battle;
    EXPECT_EQ(Text(all + "Left/Head/Enemies"), Engine::ToText(last->enemyPower)) << battle;
    // The comparison of powers has to begin with the number that heads the men who fought, as both
    // tell of the start.
    EXPECT_TRUE(Text(all + "Power/Mine").starts_with(Text(all + "Fought/Head/Mine"))) << battle;
    PanelUtils::ClosePanel(panel);
    Frame(30);
  }
}

TEST_F(MailTest, AFailureTellsWhereItWas) {
  EnterWorld();
  // Made by hand and handed to the panel; the mail holder doesn't know it. X and Z are what the
  // place is written from, in that order.
  auto failure = std::make_shared<MailBaseViewModel>();
  failure->MainMalType = MailMainMetaTypeEnum::FIGHT;
  failure->MailType = MailTypeEnum::Failure;
  failure->PosX = 412;
  failure->PosZ = 873;
  Open(PanelID::MailCategaryDetailPanel, failure);
  EXPECT_EQ(Text(std::string(letter) + "Failure/Place"), "Land at 412, 873");
}

}  // namespace
}  // namespace HotFix_Project
