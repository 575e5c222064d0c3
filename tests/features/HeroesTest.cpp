// The player's heroes: who stands there, and what a game server makes of them.
#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/scene/GameInstance.h"
#include "engine/base/Text.h"
#include "engine/kit/Controls.h"
#include "features/armies/ArmyGameData.h"
#include "features/bag/BagGameData.h"
#include "features/heroes/HeroAvaterComponent.h"
#include "features/heroes/HeroGameData.h"
#include "features/heroes/HeroStage.h"
#include "features/heroes/HeroThings.h"
#include "features/heroes/PanelID.h"
#include "model/GameData.h"
#include "schema/messages/heroes.h"
#include "schema/messages/items.h"
#include "tests/features/Screen.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/lists/UIBaseListComponent.h"
#include "ui/panel/PanelID.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {
namespace {

using namespace Game::Protocols;

class HeroScreens : public FeatureScreen {
 protected:
  static constexpr int32_t thinChronicle = 1040101;

  HeroScreens() { EnterWorld(); }

  static HeroGameData& Heroes() { return *GameData::Instance().HeroData; }
  // Whose figure stands before the camera.
  static std::string Figure() {
    // The name ends before the bracket, so heroBrand(Clone) is heroBrand. Nobody means that the
    // camera is off, none that it's on with no figure; a figure about to be destroyed may still
    // hang there and doesn't count.
    Engine::Object& camera = GameInstance::RenderCameraObj();
    if (!camera.IsActiveInScene()) return "nobody";
    for (Engine::Object* child : camera.Children())
      if (!child->IsBeingDestroyed() && child->IsActive())
        return child->name.substr(0, child->name.find('('));
    return "none";
  }

  std::string Said(int32_t id, const char* name) const {
    return Named(id, name).Get<Engine::Label>()->Text();
  }
  // The cell of a list that says this.
  static Engine::Object& CellSaying(const Engine::Object& list, const std::string& text) {
    // Gives the first row with a label of exactly this text. Where no row has it this throws,
    // which tests also use to see that somebody is gone from a list.
    for (const ItemDataPtr& row : list.Get<UIBaseListComponent>()->ItemList())
      for (Engine::Label* label : row->Obj()->GetAllBelow<Engine::Label>())
        if (label->Text() == text) return *row->Obj();
    throw std::runtime_error("Nothing says " + text);
  }
  void OpenHero(const char* id) {
    // Goes before the opening, since the screen shows whoever is selected. A list opened in
    // between would select another hero.
    Heroes().selectHeroID = id;
    Open(PanelID::HeroDetailPanel);
  }
};

TEST_F(HeroScreens, LieOverOneAnotherAndEachHasItsOwnHeroBack) {
  HeroStage list, detail;
  list.Show("brand");
  EXPECT_EQ(Figure(), "heroBrand");
  detail.Show("wenna");
  EXPECT_EQ(Figure(), "heroWenna");
  detail.ShowModel(1001);
  EXPECT_EQ(Figure(), "heroOsric");
  // The list comes in front for a moment. When it leaves, the other stage has Osric back, and not
  // Wenna, whom he replaced before.
  list.Show("brand");
  list.Leave();
  EXPECT_EQ(Figure(), "heroOsric");
  list.Show("nobody");
  EXPECT_EQ(Figure(), "none");
  list.Leave();
  detail.Leave();
  EXPECT_EQ(Figure(), "nobody") << "the camera is off";
}

TEST_F(HeroScreens, GoWithTheirHero) {
  Open(PanelID::HeroListPanel);  // it chooses another one
  OpenHero("brand");
  UpdateState(R"({"heroModule": {"heroMap": {"delList": ["brand"]}}})");
  EXPECT_TRUE(Until([] { return !IsOpen(PanelID::HeroDetailPanel); }));
}

// What was done found no link any more for its answer, and the next login tells of it.
TEST_F(HeroScreens, ShowAfterALostLinkWhatWasDone) {
  constexpr int32_t stars = PanelID::HeroStarUpPanel, slot = 2;
  OpenHero("hugo");
  Tap(Named(PanelID::HeroDetailPanel, "equipBtn"));
  Frame(5);
  // Refers to the list itself and is read again after the login, so the screen must keep this list
  // with its rows and the chosen place.
  const auto& worn = *Named(PanelID::HeroDetailPanel, "equipPanel")
                          .Get<Engine::TemplateParts>()
                          ->GetSingleData("grid")
                          ->Get<UIBaseListComponent>();
  Tap(*worn.ItemList()[slot]->Obj());
  Open(stars);
  EXPECT_NO_THROW(CellSaying(Named(stars, "heroGrid"), "Wenna Fletcher"));
  Heroes().SelectRankHeroList = {"tilda", "wat"};
  UpdateState(R"({"heroModule": {"heroMap": {"datas": {"hugo": {"level": 9}}, "delList": ["tilda"]}}})");
  LogInAgain();
  Frame(5);
  EXPECT_EQ(Said(PanelID::HeroDetailPanel, "levelNum"), "9");
  EXPECT_EQ(Said(stars, "selectHeroLevel"), "9");
  EXPECT_THROW(CellSaying(Named(stars, "heroGrid"), "Wenna Fletcher"), std::runtime_error);
  EXPECT_EQ(Heroes().SelectRankHeroList, std::vector<std::string>{"wat"}) << "who is still there";
  EXPECT_TRUE(Named(PanelID::HeroDetailPanel, "equipPanel").IsActive());
  EXPECT_TRUE(worn.ItemList()[slot]->Data().As<HeroThingPlace>()->isSelect);
}

TEST_F(HeroScreens, DismissNobodyElseWhenTheirHeroHasLeftBefore) {
  Open(PanelID::HeroListPanel);
  OpenHero("hugo");
  Open(PanelID::ResolvePanel);
  UpdateState(R"({"heroModule": {"heroMap": {"delList": ["hugo"]}}})");
  Frame(5);
  // Counted once the loss has arrived, so a further drop would come from the button. A wrong
  // dismissal has 100 frames to show itself.
  const int32_t left = Heroes().GetSelfHeroCount();
  Tap(Named(PanelID::ResolvePanel, "resolveBtn"));
  Frame(100);
  EXPECT_EQ(Heroes().GetSelfHeroCount(), left);
}

TEST_F(HeroScreens, GiveNobodyElseWhatTheirHeroWasToHave) {
  // Both answers write here whom a request names, so the text at the end shows the receivers and
  // that each request came once.
  std::string receivers;
  server.Answer<CgLearnSkill>([&](const CgLearnSkill& request) {
    receivers += request.heroId + " learns";
    return StandIns::GameServer::Reply{GcLearnSkill{}};
  });
  server.Answer<CgPutOnEquip>([&](const CgPutOnEquip& request) {
    receivers += request.heroId + " dresses, ";
    return StandIns::GameServer::Reply{GcPutOnEquip{}};
  });
  Open(PanelID::HeroListPanel);  // it chooses another one
  OpenHero("hugo");
  for (int32_t screen : {PanelID::HeroSkillPop, PanelID::HeroEquipPop}) Open(screen);
  UpdateState(R"({"heroModule": {"heroMap": {"delList": ["hugo"]}}})");
  Frame(5);
  // The windows are used from the top down, the last opened first. They still name Hugo, although
  // he has left the data: the request carries the hero the window was opened for.
  for (int32_t screen : {PanelID::HeroEquipPop, PanelID::HeroSkillPop}) {
    Tap(Named(screen, "fitUpBtn"));
    EXPECT_TRUE(Until([=] { return !IsOpen(screen); })) << screen;
  }
  EXPECT_EQ(receivers, "hugo dresses, hugo learns");
}

TEST_F(HeroScreens, TellThatSomethingFitsAlsoAfterTheWindowWasClosed) {
  int told = 0;
  Listen<ME_ShowNotice>([&](const ME_ShowNotice&) { told++; });
  OpenHero("hugo");
  Open(PanelID::HeroEquipPop);
  // The answer is held until the window it belongs to has closed and a second one is open. It has
  // to bring its notice, but it mustn't close the second window.
  server.HoldAnswers(true);
  Tap(Named(panel, "fitUpBtn"));
  PanelUtils::ClosePanel(panel);
  ASSERT_TRUE(Until([] { return !IsOpen(PanelID::HeroEquipPop); }));
  Open(PanelID::HeroEquipPop);
  server.HoldAnswers(false);
  EXPECT_TRUE(Until([&] { return told == 1; }));
  Frame(100);
  EXPECT_TRUE(IsOpen(PanelID::HeroEquipPop)) << "he chooses something else there";
}

TEST_F(HeroScreens, CloseAfterALostLinkWhenTheirHeroHasLeft) {
  Open(PanelID::HeroListPanel);  // it chooses another one
  OpenHero("hugo");
  Open(PanelID::HeroStarUpPanel);
  for (int32_t screen : {PanelID::ResolvePanel, PanelID::HeroSkillPop, PanelID::HeroEquipPop}) Open(screen);
  UpdateState(R"({"heroModule": {"heroMap": {"delList": ["hugo"]}}})");
  LogInAgain();
  for (int32_t screen : {PanelID::ResolvePanel, PanelID::HeroSkillPop, PanelID::HeroEquipPop,
                         PanelID::HeroStarUpPanel, PanelID::HeroDetailPanel})
    EXPECT_TRUE(Until([=] { return !IsOpen(screen); })) << screen;
}

TEST_F(HeroScreens, LetTheBackKeyCloseFirstWhatIsOpenOnThem) {
  const struct {
    int32_t screen;
    const char *button, *opens;
  } cases[] = {{PanelID::HeroListPanel, "screenBtn", "dowenPanel"},
               {PanelID::HeroDetailPanel, "levelUpBtn", "levelUpBg"}};
  for (const auto& [screen, button, opens] : cases) {
    SCOPED_TRACE(screen);
    Open(screen);
    Tap(Named(screen, button));
    ASSERT_TRUE(Named(screen, opens).IsActive());
    // The first press closes the part that lies on the screen, the second the screen itself.
    PanelManager::Instance().AnswerBackKey();
    Frame(60);
    ASSERT_TRUE(IsOpen(screen));
    EXPECT_FALSE(Named(screen, opens).IsActive());
    PanelManager::Instance().AnswerBackKey();
    EXPECT_TRUE(Until([id = screen] { return !IsOpen(id); }));
  }
}

TEST_F(HeroScreens, LetHimChooseAKindWhateverHeHearsOfHeroesMeanwhile) {
  const std::string kinds = "Widget/Window/Choice/";
  Open(PanelID::HeroListPanel);
  Tap(Named(panel, "screenBtn"));
  // Both the update and the new login come while the choice is open, and the touch on Archers must
  // still find it there.
  UpdateState(R"({"heroModule": {"heroMap": {"datas": {"osric": {"levelExp": 77}}}}})");
  Frame(3);
  LogInAgain();
  Tap(kinds + "Archers");
  EXPECT_EQ(Heroes().order, HeroGameData::HeroOrder::Killer);

  Tap(Named(panel, "screenBtn"));
  // With the last archer gone the chosen kind is empty, so the mark must move to All while the
  // choice stays open.
  UpdateState(R"({"heroModule": {"heroMap": {"delList": ["wenna", "rowan", "tilda"]}}})");  // all archers
  Frame(3);
  EXPECT_TRUE(Part(kinds + "All").IsActiveInScene());
  EXPECT_EQ(Part(kinds + "All").Get<UITextImageComponent>()->image->SpriteName(), "button") << "it is marked";
}

// Hugo reads a chronicle, gets a star for another hero, and that one's friend leaves.
TEST_F(HeroScreens, LetAHeroGrowRiseAndLeave) {
  constexpr int32_t list = PanelID::HeroListPanel, detail = PanelID::HeroDetailPanel,
                    stars = PanelID::HeroStarUpPanel;
  Open(list);
  Tap(CellSaying(Named(list, "heroGrid"), "Hugo the Tall"));
  EXPECT_EQ(Figure(), "heroHugo");
  EXPECT_EQ(Said(list, "heroName"), "Hugo the Tall");
  // Kept by id, because another hero of the same name is given away for his star below.
  const std::string hugo = Heroes().selectHeroID;
  Tap(Named(list, "modelClick"));
  ASSERT_TRUE(Until([] { return IsOpen(detail); }));
  Frame(30);

  const int64_t experience = Heroes().SelectHero()->LevelExp;
  int32_t books = GameData::Instance().BagData->GetItemCount(thinChronicle);
  Tap(Named(detail, "levelUpBtn"));
  Frame(5);
  Tap(CellSaying(Named(detail, "levelUpBg").Get<Engine::TemplateParts>()->GetSingleData("books")[0],
                 "XP+100"));
  ASSERT_TRUE(Until([&] { return GameData::Instance().BagData->GetItemCount(thinChronicle) == books - 1; }));
  EXPECT_NE(Heroes().SelectHero()->LevelExp, experience);
  Frame(5);
  EXPECT_TRUE(Named(detail, "levelUpBg").IsActive()) << "he may read another one";
  Tap(Named(detail, "levelUpBtn2"));

  // Twice for the same hero, although the list below has heard of the first star.
  Tap(Named(detail, "rankUpBtn"));
  ASSERT_TRUE(Until([] { return IsOpen(stars); }));
  Frame(30);
  // The second one given is a namesake. Star stays at 2 in both rounds while StarExp grows, and in
  // the end 180 of the 250 points for the next star are there.
  for (const char* given : {"Wenna Fletcher", "Hugo the Tall"}) {
    const int64_t before = Heroes().GetHeroById(hugo)->StarExp;
    const int32_t count = Heroes().GetSelfHeroCount();
    Tap(CellSaying(Named(stars, "heroGrid"), given));
    Tap(Named(stars, "rankUpBtn"));
    ASSERT_TRUE(Until([] { return IsOpen(PanelID::ConfirmPanel); })) << "nobody gives heroes up by accident";
    Tap(Named(PanelID::ConfirmPanel, "okButton"));
    ASSERT_TRUE(Until([&] { return Heroes().GetSelfHeroCount() == count - 1; })) << given;
    EXPECT_EQ(Heroes().GetHeroById(hugo)->Star, 2);
    EXPECT_GT(Heroes().GetHeroById(hugo)->StarExp, before);
    Frame(5);
  }
  EXPECT_EQ(Said(stars, "expLabel"), "180/250");
  PanelUtils::ClosePanel(stars);
  ASSERT_TRUE(Until([] { return !IsOpen(stars); }));

  PanelUtils::ClosePanel(detail);
  ASSERT_TRUE(Until([] { return !IsOpen(detail); }));
  OpenHero("rowan");
  Tap(Named(detail, "resolveBtn"));
  ASSERT_TRUE(Until([] { return IsOpen(PanelID::ResolvePanel); }));
  Frame(30);
  Tap(Named(PanelID::ResolvePanel, "resolveBtn"));
  EXPECT_TRUE(
      Until([] { return !Heroes().HasHero("rowan") && !IsOpen(PanelID::ResolvePanel) && !IsOpen(detail); }));
  // The counts are what the bag holds in the end, which may be more than he alone has left.
  constexpr int32_t volleyBook = 4106, helmet = 5002, blade = 5022;
  for (const auto& [left, count] : {std::pair(volleyBook, 1), {helmet, 2}, {blade, 1}})
    EXPECT_EQ(GameData::Instance().BagData->GetItemCount(left), count) << left;
  EXPECT_THROW(CellSaying(Named(list, "heroGrid"), "Rowan Greycloak"), std::runtime_error);
}

// Mira misses 820 points of experience until level 10, the highest with her one star.
TEST_F(HeroScreens, LearnAsFarAsTheirStarsAllow) {
  constexpr int32_t detail = PanelID::HeroDetailPanel;
  OpenHero("mira");
  auto caption = [&] { return Named(detail, "levelUpBtn").GetAllBelow<Engine::Label>()[0]->Text(); };
  EXPECT_EQ(caption(), "Train");
  Tap(Named(detail, "levelUpBtn"));
  Frame(5);
  const auto& parts = *Named(detail, "levelUpBg").Get<Engine::TemplateParts>();
  const std::string power = Said(detail, "powerLabel");
  Frame(30);
  // The book brings 1000 points and she can use 820, so the level must stop at 10 although 180 are
  // left over.
  Tap(CellSaying(*parts.GetSingleData("books"), "XP+1000"));
  ASSERT_TRUE(Until([&] { return Heroes().SelectHero()->Level == 10; }));
  Frame(5);
  const Engine::Object& words =
      *Named(detail, "modelClick").Get<Engine::TemplateParts>()->GetSingleData("words");
  EXPECT_TRUE(words.IsActive() && words.Get<Engine::Label>()->Text() == "Level 10");
  EXPECT_TRUE(Until([&] { return Said(detail, "powerLabel") != power; }));
  EXPECT_EQ(caption(), "Rank up for more levels");
}

TEST_F(HeroScreens, ShowTheirOwnSkillFirst) {
  // Works the strength out anew for 1000 militia under Mira, so two calls differ once her skills
  // do.
  auto strength = [] {
    ArmyGameData::Soldiers militia;
    militia.Set(101, 1000);
    return GameData::Instance().ArmyData->CalculateFightNumByHeroAndSoldier("mira", militia);
  };
  const int64_t before = strength();
  OpenHero("mira");
  Tap(Named(PanelID::HeroDetailPanel, "skillBtn"));
  Frame(5);
  // Sent past the screen, straight to the server. The first check comes before a frame has passed
  // and so sees what stood there already; the second, after the answer, sees that learning hasn't
  // pushed it aside.
  NetManager::Instance().Send(CgLearnSkill{.heroId = "mira", .itemId = 4108});
  auto says = [](const std::string& text) {
    for (const Engine::Label* label :
         Named(PanelID::HeroDetailPanel, "skillPanel").GetAllBelow<Engine::Label>())
      if (label->Text() == text && label->object.IsActiveInScene()) return true;
    return false;
  };
  EXPECT_TRUE(says("Great Command"));
  EXPECT_TRUE(Until([&] { return strength() > before; })) << "whom she leads attack harder";
  Frame(5);
  EXPECT_TRUE(says("Great Command"));
  EXPECT_FALSE(says("The Crown's Oath"));

  PanelUtils::ClosePanel(PanelID::HeroDetailPanel);
  ASSERT_TRUE(Until([] { return !IsOpen(PanelID::HeroDetailPanel); }));
  int32_t refusals = 0;
  Listen<ME_ShowNotice>([&](const ME_ShowNotice&) { refusals++; });
  // Her default skill becomes one with the id 999. Opening the skills must then raise no notice,
  // for a refusal answers a touch on a place and there was none.
  UpdateState(R"({"heroModule": {"heroMap": {"datas": {"mira": {"defaultSkill": {"id": 999}}}}}})");
  OpenHero("mira");
  Tap(Named(PanelID::HeroDetailPanel, "skillBtn"));
  Frame(5);
  EXPECT_EQ(refusals, 0) << "he has touched no place";
}

TEST_F(HeroScreens, CountNoFurtherThanToThePowerThatIsLeft) {
  constexpr int32_t helmet = 5001;
  OpenHero("mira");
  const std::string power = Said(PanelID::HeroDetailPanel, "powerLabel");
  // The helmet goes on and comes off again while the number on the screen may still be counting
  // up. After 150 frames it must stand at the old power, not at the one it was counting to.
  NetManager::Instance().Send(CgPutOnEquip{.equipId = helmet, .heroId = "mira"});
  ASSERT_TRUE(Until([&] { return Heroes().SelectHero()->EquipData != nullptr; }));
  NetManager::Instance().Send(CgTakeOffEquip{.equipId = helmet, .heroId = "mira"});
  ASSERT_TRUE(Until([&] { return GameData::Instance().BagData->GetItemCount(helmet) == 2; }));
  Frame(150);
  EXPECT_EQ(Said(PanelID::HeroDetailPanel, "powerLabel"), power);
}

// While a chronicle is held he reads on; when the books are closed he stops, although the finger still lies
// there.
TEST_F(HeroScreens, ReadOnOnlyWhileTheBooksAreOpen) {
  std::atomic<int32_t> read = 0;
  // One chronicle for Hugo adds 1. A request for somebody else adds 100, which would jump past the
  // 2 awaited below.
  server.Answer<CgHeroAddExp>([&](const CgHeroAddExp& request) {
    read += request.heroId == "hugo" ? request.count : 100;
    return StandIns::GameServer::Reply{GcHeroAddExp{}};
  });
  OpenHero("hugo");
  Tap(Named(PanelID::HeroDetailPanel, "levelUpBtn"));
  Frame(5);
  Engine::Object& books =
      *Named(PanelID::HeroDetailPanel, "levelUpBg").Get<Engine::TemplateParts>()->GetSingleData("books");
  const Engine::Object& book = CellSaying(books, "XP+100");
  // The centre of the book is turned into the root's own coordinates, which start in the middle of
  // the screen. Half of 1920 by 1080 is added below, because the input counts from the corner.
  Engine::Vector2 place(
      UIManager::GetInst()->uiRoot->object.PointToLocal(book.Get<Engine::Widget>()->WorldCenter()));
  // Pressed without a release, the finger stays down until long after the screen has closed, and
  // the count has to stand still in that time.
  Engine::Input().Press(place + Engine::Vector2(960, 540));
  EXPECT_TRUE(Until([&] { return read == 2; }));
  PanelUtils::ClosePanel(PanelID::HeroDetailPanel);
  ASSERT_TRUE(Until([] { return !IsOpen(PanelID::HeroDetailPanel); }));
  const int32_t before = read;
  Frame(200);
  Engine::Input().Release();
  Frame(50);
  EXPECT_EQ(read, before);
}

// Each tap on a chronicle is one, and a held one is read on at its pace, however slow the link. The answer leads
// back to the chronicles. Whoever slides off a held one has not tapped it, and his next tap counts.
TEST_F(HeroScreens, ReadOneBookForEachTap) {
  std::atomic<int32_t> read = 0;
  server.Answer<CgHeroAddExp>([&](const CgHeroAddExp& request) {
    read += request.count;
    return StandIns::GameServer::Reply{GcHeroAddExp{}};
  });
  OpenHero("hugo");
  Tap(Named(PanelID::HeroDetailPanel, "levelUpBtn"));
  Frame(5);
  Engine::Object& books =
      *Named(PanelID::HeroDetailPanel, "levelUpBg").Get<Engine::TemplateParts>()->GetSingleData("books");
  // While answers are held the taps pile up. Three of them must come to three books, neither
  // merged nor doubled, and the 60 frames after the third would show a fourth.
  server.HoldAnswers(true);
  for (int32_t tap = 0; tap < 3; tap++) {
    Tap(CellSaying(books, "XP+100"));
    Frame(30);
  }
  // Leaves the books while the answers are still out; when they come, the books must be open
  // again.
  Tap(Named(PanelID::HeroDetailPanel, "levelUpBtn2"));
  Frame(5);
  EXPECT_FALSE(Named(PanelID::HeroDetailPanel, "levelUpBg").IsActive());
  server.HoldAnswers(false);
  EXPECT_TRUE(Until([&] { return read == 3; }));
  Frame(60);
  EXPECT_EQ(read, 3);
  EXPECT_TRUE(Named(PanelID::HeroDetailPanel, "levelUpBg").IsActive());

  const Engine::Object& book = CellSaying(books, "XP+100");
  const Engine::Vector2 place(
      UIManager::GetInst()->uiRoot->object.PointToLocal(book.Get<Engine::Widget>()->WorldCenter()));
  server.HoldAnswers(true);
  Engine::Input().Press(place + Engine::Vector2(960, 540));
  // A long press starts reading on, so at least two more books come after the three. Moving away
  // then ends it, and the release out there isn't a tap.
  Frame(200);
  Engine::Input().Move({5, 5});
  Frame(5);
  Engine::Input().Release();
  server.HoldAnswers(false);
  ASSERT_TRUE(Until([&] { return read >= 3 + 2; }));
  Frame(100);
  // Taken after 100 frames, which let the requests of the held book come in first. The next tap
  // must add exactly one.
  const int32_t before = read;
  Tap(CellSaying(books, "XP+100"));
  EXPECT_TRUE(Until([&] { return read == before + 1; }));
}

// He may choose none, and as many as he can pay; the server decides on all of it.
TEST_F(HeroScreens, BuyAsManyChroniclesAsAreChosen) {
  std::string bought;
  server.Answer<CgItemBuy>([&](const CgItemBuy& request) {
    bought += Engine::ToText(request.shopMetaId) + ":" + Engine::ToText(request.count) + " ";
    return StandIns::GameServer::Reply{GcItemBuy{}};
  });
  // With 52 he can pay 10 chronicles, which cost 50. The bar at 0.999 means 9.99 of them and is
  // cut to 9; the first touch on addBtn makes it 10 and the second changes nothing.
  UpdateState(R"({"currencyModule": {"currencyMap": {"datas": {"1": 52}}}})");  // a chronicle costs 5
  constexpr int32_t shop = PanelID::BuyExpPanel;
  Heroes().expId = thinChronicle;
  Open(shop);
  auto& bar = *Named(shop, "expBar").Get<Engine::ProgressBar>();
  EXPECT_EQ(Said(shop, "buyCount"), "1");
  bar.SetValue(0.999f);
  EXPECT_EQ(Said(shop, "buyCount"), "9") << "whole ones";
  for (int32_t taps = 0; taps < 2; taps++) {
    Tap(Named(shop, "addBtn"));
    Frame(30);
  }
  EXPECT_EQ(Said(shop, "buyCount"), "10");
  for (int32_t taps = 0; taps < 3; taps++) {
    finger = {};  // in a hurry
    Tap(Named(shop, "subtractBtn"));
  }
  EXPECT_EQ(Said(shop, "buyCount"), "7") << "each one counts";
  // A tenth of 10 is 1. The first touch takes it to 0 and the second leaves it there.
  bar.SetValue(0.1f);
  for (int32_t taps = 0; taps < 2; taps++) {
    Tap(Named(shop, "subtractBtn"));
    Frame(30);
  }
  EXPECT_EQ(Said(shop, "buyCount"), "0");
  EXPECT_EQ(Named(shop, "buyBtn").FindChild("Content/Price")->Get<Engine::Label>()->Text(), "0");
  Tap(Named(shop, "buyBtn"));
  EXPECT_TRUE(Until([] { return !IsOpen(shop); }));
  EXPECT_EQ(bought, "7:0 ");

  // Those whose purchase went through, and only its answer was lost, aren't offered once more.
  Open(shop);
  // The history now has a purchase of 7 under the shop's entry 7. With it and the event that the
  // player's data is complete the screen must close, or he could buy them twice.
  UpdateState(R"({"shopModule": {"histories": {"datas": {"7": {"count": 7}}}}})");
  GameFrame::DispatchEvent(ME_PlayerDataInitFinish{});  // he needn't wait for the map
  EXPECT_TRUE(Until([] { return !IsOpen(shop); }));
}

TEST_F(HeroScreens, TellSharesAsPercentages) {
  Game::Meta::MetaItem ring = *Game::Meta::MetaItem::Get(5051);
  // The first two are shares, so 0.1 is told as 10% and 0.05 as 5%; the third is a plain number
  // and keeps its half.
  ring.param2 = {{30100, 0.1f}, {30101, 0.05f}, {20001, 12.5f}};
  std::string told;
  for (const HeroThing::Property& property : HeroThing(ring).properties) told += property.value + " ";
  EXPECT_EQ(told, "10% 5% 12.5 ");
}

TEST_F(HeroScreens, TellHowFarOthersWouldBringAHero) {
  // Of a blue hero: 150, 400, 800, 1400 and 2400 for the next star.
  struct Case {
    int32_t star;
    int64_t experience;
    int32_t stars;
    int64_t rest, need;
  };
  // Points are taken off star by star: from one star 600 pays 150 and 400, which makes three stars
  // with 50 left of the next 800. Exactly 150 is enough, 149 isn't. At six stars nothing more is
  // needed and what is left over is dropped, so a million ends as 0 of 0, like the 10 points of
  // someone who began with six.
  for (const Case& one : {Case{1, 149, 1, 149, 150},
                          {1, 150, 2, 0, 400},
                          {1, 600, 3, 50, 800},
                          {3, 700, 3, 700, 800},
                          {5, 2399, 5, 2399, 2400},
                          {5, 2400, 6, 0, 0},
                          {1, 1000000, 6, 0, 0},
                          {6, 10, 6, 0, 0}}) {
    const HeroStars told =
        HeroGameData::GetStars({*Game::Meta::MetaHero::Get(1004), 0, 1, one.star}, one.experience);
    EXPECT_EQ(std::tuple(told.count, told.experience, told.need), std::tuple(one.stars, one.rest, one.need))
        << one.star << " stars and " << one.experience;
  }
}

}  // namespace
}  // namespace HotFix_Project
