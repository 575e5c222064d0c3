// What a game server may answer that nobody hopes for: it refuses, says nothing, names what no table knows,
// or answers when the player has gone on. The next try works all the same.
#include "Code/Framework/core/ModuleEvents.h"
#include "features/alliance/PanelID.h"
#include "features/armies/PanelID.h"
#include "features/heroes/HeroGameData.h"
#include "features/heroes/PanelID.h"
#include "features/officials/OfficialModules.h"
#include "features/officials/PanelID.h"
#include "features/resources/CurrencyGameData.h"
#include "features/rewards/PanelID.h"
#include "features/world/PanelID.h"
#include "features/world/ReconUtils.h"
#include "model/GameData.h"
#include "schema/RecordJson.h"
#include "schema/messages/battle.h"
#include "schema/messages/city.h"
#include "schema/messages/envelopes.h"
#include "tests/features/Screen.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/lists/UIBaseListComponent.h"
#include "ui/panel/PanelID.h"

namespace HotFix_Project {
namespace {

using namespace Game::Protocols;
using Reply = StandIns::GameServer::Reply;

class Answers : public FeatureScreen {
 protected:
  // One request with all a test needs to send it, judge it and spoil its answer. hasWorked is
  // polled, so it must only look and change nothing.
  struct Asking {
    const char* what;
    const Schema::Description& request;
    std::function<void()> ask;
    std::function<bool()> hasWorked;
    // What the tables don't know.
    const char* state;
    std::vector<IMessage> news;
  };

  // The notice is kept because the tests compare its text after an ask. It stays until the next
  // notice or until a test clears it.
  Answers() {
    EnterWorld();
    Listen<ME_ShowNotice>([this](const ME_ShowNotice& event) { told = event.content; });
  }

  static int64_t Gold() {
    return GameData::Instance().CurrencyData->GetCurrencyCount(GameCurrencyEnum::CURRENCY_DOLLAR);
  }
  // The cast needs the very pointer type that was stored; std::any_cast throws on any other.
  static IMapTileData* Enemy() { return std::any_cast<IMapTileData*>(SampleGame::Thing("enemy")); }

  // Some of the lambdas hold this, so the list must not outlive the fixture. States and news use
  // ids such as 999 and "ghosts", alone or beside a known event, to reach different lookups.
  std::vector<Asking> Askings() {
    return {{"a higher city hall",
             CgMainCityLevelUp::schema,
             [this] {
               Open(PanelID::BuildingUpgradePopupPanel, SampleGame::Thing("home"));
               Tap("Widget/Window/Facts/Next/Upgrade");
             },
             [this] { return Text("Widget/Window/Hall/Stage/Badge/Level") == "Lv.8"; },
             R"({"currencyModule": {"currencyMap": {"datas": {"999": 5}}},
                 "buildingModule": {"mainBuilding": {"id": 999}}})",
             {GcMainCityLevelUp{}}},
            {"a choice",
             CgEventSelect::schema,
             [this] {
               // Counted anew at each ask, so that awards from earlier tries don't count. With
               // 1000 before, hasWorked wants exactly 3500 and the panel gone.
               gold = Gold();
               Open(PanelID::EventSpecialPanel, SampleGame::Thing("challengers"));
               Frame(80);
               Tap(*Part("Widget/Choices").Children().at(0)->FindChild("Name"));
               Tap("Widget/Choose");
             },
             [this] { return !IsOpen(PanelID::EventSpecialPanel) && Gold() == gold + 2500; },
             R"({"armyModule": {"armyMap": {"datas": {"ghosts": {"id": "ghosts", "heroMetaId": 999,
                 "eventMetaId": 999, "soldiers": {"datas": {"999": 1}}}}}}})",
             {GcSpecialAward{.specialEventId = 999},
              GcSpecialAward{
                  .specialEventId = 4, .currency = {{999, 5}}, .soldier = {{999, 5}}, .item = {{999, 5}}}}},
            {"scouts",
             CgRecon::schema,
             [] { ReconUtils::ReconMapTileData(Enemy()); },
             [] { return IsOpen(PanelID::MapCityInfoPanel); },
             R"({"reconModule": {"history": {"datas": {"ghosts": {"targetId": "ghosts", "x": -5,
                 "currency": {"datas": {"999": 1}}}}}}})",
             {GcRecon{.targetId = "ghosts"}}}};
  }

  // Sends one request and has it answered by reply. The handler is set before asking, so that the
  // usual answer can't come first.
  void AnswerOnce(const Asking& asking, std::function<Reply()> reply) {
    // Atomic, so the handler may set it on another thread while this one polls.
    std::atomic<bool> isAnswered = false;
    server.Answer(asking.request, [&](const IMessage&) {
      isAnswered = true;
      return reply();
    });
    asking.ask();
    EXPECT_TRUE(Until([&] { return isAnswered.load(); })) << "nobody has asked";
    // The flag is set before the reply is even built, so the client still needs time to receive it
    // and act on it.
    Frame(100);
    CloseAll();
  }
  // Waits until each panel is really gone, so that the next ask starts from a fresh screen. Panels
  // that aren't open pass at once.
  static void CloseAll() {
    for (int32_t id : {PanelID::BuildingUpgradePopupPanel, PanelID::EventSpecialPanel,
                       PanelID::MapCityInfoPanel, PanelID::RewardSoldierAnimPanel}) {
      if (IsOpen(id)) PanelUtils::ClosePanel(id);
      EXPECT_TRUE(Until([id] { return !IsOpen(id); })) << id;
    }
  }

  std::string told;
  int64_t gold = 0;
};

// Each asking is refused, then answered with nothing, then with unknown things, then too late.
// Only after these four must a plain try work.
TEST_F(Answers, LeaveScreensThatWorkTheNextTime) {
  Engine::LogCapture complaints;
  for (const Asking& asking : Askings()) {
    SCOPED_TRACE(asking.what);
    AnswerOnce(asking, [] { return Reply{BizReqError{.code = 7, .desc = "Not now"}}; });
    EXPECT_EQ(told, "Not now");
    AnswerOnce(asking, [] { return Reply{}; });
    // The news is pushed from inside the handler, so it is sent before the reply that carries the
    // unknown state.
    AnswerOnce(asking, [&] {
      for (const IMessage& news : asking.news) server.Push(news);
      return Reply{nullptr, Schema::New(Schema::FromJson<MPlayerData>(Engine::Json::Parse(asking.state)))};
    });

    // The usual answers must be back before the next ask, or the strange state would be sent
    // again.
    server.AnswerAsBefore(asking.request);
    // The answer is held past the closing of the screen and let go afterwards, so it finds no
    // panel to fill.
    server.HoldAnswers(true);
    asking.ask();
    Frame(600);
    CloseAll();
    server.HoldAnswers(false);
    // Lets the late answer be dealt with first. Otherwise its award could be added after the last
    // try has counted the gold.
    Frame(100);
    asking.ask();
    EXPECT_TRUE(Until(asking.hasWorked));
    CloseAll();
  }
}

TEST_F(Answers, AreNotAwaitedWithoutALink) {
  Game::Net::NetworkManager::Instance().Close();
  for (const Asking& asking : Askings()) {
    SCOPED_TRACE(asking.what);
    // Cleared so that each asking has to raise the notice itself, not inherit it from the one
    // before.
    told.clear();
    asking.ask();
    EXPECT_EQ(told, "There is no network. Check it, then try again.");
    const int32_t screen = panel;
    // A long wait, to show that the screen doesn't close later and that nothing is granted without
    // an answer.
    Frame(600);
    EXPECT_TRUE(IsOpen(screen)) << "for another try";
    EXPECT_FALSE(asking.hasWorked());
    CloseAll();
    // Scouting opens no screen before it asks, so it starts from this one.
    Open(PanelID::MainUIPanel);
  }
}

// On a slow link a small wheel turns where he has touched, until there is an answer.
TEST_F(Answers, AreSeenToBeAwaited) {
  // Looked up afresh at each call, since the wheel may not exist yet. A missing wheel and a hidden
  // one both count as not waiting.
  auto isAwaited = [] {
    const Engine::Object* wheel = Engine::Object::FindInScene("LateAnswer(Clone)");
    return wheel && wheel->IsActiveInScene();
  };
  Open(PanelID::OfficialListPanel, OfficialPanelOpenData{CommonOfficial::OfficialFunctionType::Collection});
  // Held only once the list is open, so that opening it isn't delayed as well.
  server.HoldAnswers(true);
  Tap(Named(PanelID::CollectionPanel, "collectionBtn"));
  EXPECT_FALSE(isAwaited()) << "most answers come at once";
  Frame(60);
  EXPECT_TRUE(isAwaited());
  // Touched again while the first answer is still out. The wheel must go away in the end all the
  // same.
  Tap(Named(PanelID::CollectionPanel, "collectionBtn"));
  Frame(60);
  server.HoldAnswers(false);
  EXPECT_TRUE(Until([&] { return !isAwaited(); }));
}

// What a screen was opened for comes over the next link, when the first one is lost before it has come.
TEST_F(Answers, ComeOverTheNextLink) {
  // Each screen is paired with a label that its answer fills.
  const std::pair<int32_t, const char*> screens[] = {{PanelID::AllianceInfoPanel, "unionNameLabel"},
                                                     {PanelID::AllianceMemberPanel, "leaderName"},
                                                     {PanelID::AllianceTreasureChestPanel, "topLeftLabel"},
                                                     {PanelID::MySelfAllianceInfoPanel, "inputLabel"}};
  for (const auto& [id, part] : screens) {
    SCOPED_TRACE(part);
    // Held before opening, so that no answer can come before the link is cut.
    server.HoldAnswers(true);
    Open(id);
    // Emptied so that any text found later must have been written after this point.
    Named(id, part).Get<Engine::Label>()->SetText("");
    Game::Net::NetworkManager::Instance().Close();
    Frame(20);
    // Let go only while the link is down, so that what was held can't fill the label over the
    // first one.
    server.HoldAnswers(false);
    Connect();
    LogInAgain();
    EXPECT_TRUE(
        Until([id = id, part = part] { return !Named(id, part).Get<Engine::Label>()->Text().empty(); }));
    PanelUtils::ClosePanel(id);
    Frame(60);
  }
}

// Its tables may be newer than the client's. Whatever there is can be touched all the same.
TEST_F(Answers, NameThingsThatNobodyHasHeardOf) {
  // Unknown ids are put in several places at once. The hero "stranger", whose metaId 9999 is
  // unknown, also holds posts 3, 4 and 77 and leads an army, so one gap shows up on many screens.
  UpdateState(R"({
    "soldierModule": {"soldierMap": {"datas": {"9999": {"soldierId": 9999, "count": 5}}},
                      "woundedSoldierMap": {"delList": [101, 103, 302], "datas": {"9999": {"soldierId": 9999, "count": 5}}}},
    "heroModule": {"heroMap": {"datas": {"stranger": {"id": "stranger", "metaId": 9999, "level": 3, "star": 1,
                   "equipMap": {"datas": {"501": {"id": 999999}}}}}}},
    "bagModule": {"bags": {"datas": {"1": {"items": {"datas": {
                  "odd": {"id": "odd", "metaId": 999999, "count": 1, "bagType": 1}}}}}}},
    "officialModule": {"officialMap": {"datas": {"77": {"id": 77, "heroId": "stranger"},
                       "3": {"heroId": "stranger"}, "4": {"heroId": "stranger"}}}},
    "armyModule": {"armyMap": {"datas": {"guard": {"heroId": "stranger", "heroMetaId": 9999,
                   "soldiers": {"datas": {"9999": 5}}}}}}})");
  // Touches each row that has data in the lists of a panel, and does nothing if the panel isn't
  // shown.
  auto touchAll = [](int32_t id) {
    BaseUIPanel* shown = PanelManager::Instance().GetShowPanel(id);
    if (!shown || !shown->PanelObject()) return;
    // The rows are gathered before the first tap, because a tap may rebuild the list being walked.
    std::vector<Engine::Ref<Engine::Object>> rows;
    for (auto* list : shown->PanelObject()->GetAllBelow<UIBaseListComponent>())
      for (const ItemDataPtr& row : list->ItemList())
        if (row->Data()) rows.emplace_back(row->Obj());
    for (const auto& row : rows) {
      // An earlier tap may have removed or hidden this row.
      if (!row || !row->IsActiveInScene()) continue;
      Tap(*row);
      Frame(20);
      // Whatever a row opened is closed again, so that it doesn't cover the next one.
      for (int32_t opened : {PanelID::TreatmentPopupPanel, PanelID::SoldierTrainPopupPanel,
                             PanelID::HeroDetailPanel, PanelID::TipsItemPanel, PanelID::ConfirmPanel})
        if (IsOpen(opened)) PanelUtils::ClosePanel(opened);
      Frame(5);
    }
  };
  using enum CommonOfficial::OfficialFunctionType;
  for (auto post : {Train, Treatment, Collection, Recruit}) {
    SCOPED_TRACE(static_cast<int32_t>(post));
    Open(PanelID::OfficialListPanel, OfficialPanelOpenData{post});
    // Both work panels are tried for each post; touchAll passes over one that isn't shown.
    for (int32_t work : {PanelID::TreatmentSubPanel, PanelID::ArmyTrainingSubPanel}) touchAll(work);
    PanelUtils::ClosePanel(PanelID::OfficialListPanel);
    Frame(30);
  }
  for (int32_t id :
       {PanelID::SoldierManage, PanelID::HeroListPanel, PanelID::HeroDetailPanel, PanelID::HeroStarUpPanel,
        PanelID::ArmyChoosePanel, PanelID::ChooseArmyHeroPanel, PanelID::ArmyCreatePanel,
        PanelID::OfficialInfoPanel, PanelID::TechPanel, PanelID::BagPanel, PanelID::PlayerDetail}) {
    SCOPED_TRACE(id);
    // Set again before each panel, since touches on the one before may have chosen another hero.
    GameData::Instance().HeroData->selectHeroID = "stranger";
    PanelUtils::OpenPanel(id);
    Frame(40);
    touchAll(id);
    PanelUtils::ClosePanel(id);
    Frame(30);
  }
  // After all those touches, a plain opening must still bring up the treatment panel.
  Open(PanelID::OfficialListPanel, OfficialPanelOpenData{Treatment});
  EXPECT_TRUE(IsOpen(PanelID::TreatmentSubPanel)) << "the hall still works";
}

}  // namespace
}  // namespace HotFix_Project
