// What a player has done in the server's world is there again after the server was started anew.
#include "tools/standins/KeptWorld.h"
#include "tools/standins/rules/Rules.h"

#include "Code/Framework/core/NetManager.h"
#include "map/data/MapSelfGameData.h"
#include "model/GameData.h"
#include "schema/messages/alliance.h"
#include "schema/messages/armies.h"
#include "schema/messages/chat.h"
#include "schema/messages/city.h"
#include "schema/messages/envelopes.h"
#include "schema/messages/heroes.h"
#include "schema/messages/items.h"
#include "schema/messages/lands.h"
#include "schema/messages/mail.h"
#include "schema/messages/map.h"
#include "schema/messages/player.h"
#include "schema/messages/session.h"
#include "schema/messages/soldiers.h"
#include "tests/engine/device/TemporaryFolder.h"
#include "tests/features/Screen.h"

namespace HotFix_Project {
namespace {

using namespace Game::Protocols;
using Engine::Json;

// Runs one server after another over the same file in a temporary folder. A test plays on one
// Start, lets it go out of scope, and opens the next to see what was kept. The servers must not
// overlap, for a second one doesn't get the file while the first holds it.
class KeptWorlds : public FeatureScreen {
 protected:
  // A server of its own, which goes on where the last one was.
  struct Start {
    // The sample world is what a server begins with when the file has nothing to go on with.
    // Trouble with the file ends up in told, where a test can look for it.
    explicit Start(KeptWorlds& test)
        : test(test),
          kept(server, test.file, Json::Parse(Engine::AsText(*Engine::ReadFile(WorldFile("world")))),
               [&test](const std::string& trouble) { test.told = trouble; }) {
      // Shortens what takes time in the world, such as marches, to a thousandth. Tests that need
      // something to stay under way set 1000 instead.
      kept.world->pace = 0.001;
      test.played = &server;
    }
    // Hands play back to the server of the base class before this one is destroyed, so that played
    // doesn't point to a dead object.
    ~Start() { test.played = &test.server; }
    StandIns::World* operator->() { return kept.world.get(); }
    // Frames until the server's world is like that.
    bool Comes(const std::function<bool()>& condition) {
      // The condition is examined inside server.Run, so it sees the world between two steps of the
      // server, while the test goes on drawing frames. It gives false if Until gives up.
      return Until([&] {
        bool holds = false;
        server.Run([&] { holds = condition(); });
        return holds;
      });
    }

    KeptWorlds& test;
    // Declared before kept, which refers to it: members are destroyed in reverse order, so the
    // server outlives its keeper.
    StandIns::GameServer server;
    StandIns::KeptWorld kept;
  };

  // A failed ASSERT leaves this helper but not the test that called it.
  static void LogIn(Start& start) {
    SampleGame::LogIn("127.0.0.1", start.server.Port());
    ASSERT_TRUE(Until([] { return SampleGame::IsInWorld(); }));
  }
  template <class Request>
  void Ask(const Request& request, const char* expected = "") {
    // This text marks an answer that hasn't come. If the wait runs out it stays and fails the
    // comparison below; an answer without an error turns it into the empty string.
    std::string refusal = "no answer";
    NetManager::Instance().SendOrTell(request, [&](const Game::Net::Msg::BizMsg& answer) {
      const auto error = answer.Body.As<BizReqError>();
      refusal = error ? error->desc : "";
    });
    Until([&] { return refusal != "no answer"; });
    EXPECT_EQ(refusal, expected) << Request::schema.name;
  }

  static constexpr int64_t aldwin = 100042, rosamund = 7;  // who log in first and second

  // Has to stay above file, whose initializer uses it.
  TemporaryFolder folder;
  const std::string file = folder / "world.json";
  std::string told;
};

TEST_F(KeptWorlds, GoOnWithAllThatAPlayerHasDone) {
  const CgLogin login{.uid = 5, .country = "CN"};
  Json left;
  {
    Start first(*this);
    LogIn(first);
    Ask(login);
    EXPECT_EQ(first->player.playerInfo->country, "CN") << "a newcomer's flag is his country's";
    Ask(CgChangePlayerInfo{.type = 3, .content = "FR"});
    // The same login from CN once more. It must not replace the flag that he has chosen meanwhile,
    // which is checked at the end as FR.
    Ask(login);
    first.server.Run([&] { StandIns::BringToLife(*first.kept.world); });
    Ask(CgChangePlayerInfo{.type = 1, .content = "Edmund the Late"});
    Ask(CgSoldierTrain{.soldierId = 101});
    Ask(CgItemBuy{.shopMetaId = 1, .count = 2});
    Ask(CgHeroAddExp{.heroId = "tilda", .itemMetaId = 1040101, .count = 2});
    Ask(CgSendChatContent{.channel = 1, .context = "Who is awake?"});
    Ask(CgMailGetAttachment{.id = "gift"});
    Ask(CgAllianceExit{});
    Ask(CgAllianceApplyJoin{.id = "ravens"});
    ASSERT_TRUE(first.Comes([&] { return first->player.playerInfo->allianceId == "ravens"; }));
    // Waits for the promotion that is still due, so that it takes effect before the state is
    // compared.
    ASSERT_TRUE(first.Comes([&] { return !first->outcomes.IsComing("promotion"); }));
    Ask(CgArmySetout{.armyId = "guard", .x = 731, .y = 743, .setoutType = 1});
    ASSERT_TRUE(first.Comes([&] { return first->player.armyModule->armyMap->datas["guard"]->state == 0; }));
    // The plans of the "life" part list deeds to come. When none of them holds a letter any more,
    // each has been sent.
    const auto hasCome = [&] {
      const Json plans = first->parts["life"]();
      return std::ranges::none_of(plans.Items(), [](const Json& deed) { return deed.Has("letter"); });
    };
    ASSERT_TRUE(first.Comes(hasCome)) << "each letter once";
    // Ended before the state is noted, so that nothing can change between this snapshot and what
    // the next server finds.
    first.server.End();
    left = first->Now();
  }
  Start second(*this);
  const Json now = second->Now();
  // Compared part by part as text, so that a failure names the part that was lost.
  for (const auto& [part, value] : left.Members()) EXPECT_EQ(now[part].Write(), value.Write()) << part;
  EXPECT_EQ(second->player.playerInfo->name, "Edmund the Late");
  EXPECT_EQ(second->player.playerInfo->allianceId, "ravens");
  EXPECT_EQ(second->player.playerInfo->country, "FR") << "he has chosen another one";
  EXPECT_EQ(told, "");
}

TEST_F(KeptWorlds, GiveEachPlayerHisOwnCastleArmyAndAlliance) {
  Start start(*this);
  LogIn(start);
  // Account 2 comes back after 3 has logged in: she must get her own castle again, not the next
  // free one. It also leaves her as the player for the orders below.
  for (const int64_t account : {1, 2, 3, 2}) {
    Ask(CgLogin{.uid = account});
    // The level is kept twice, with the player and with the castle on the map, and the two must
    // agree for whoever is logged in.
    EXPECT_EQ(start->player.buildingModule->mainBuilding->level, start->Home()->level) << account;
    EXPECT_GE(GameData::Instance().MapSelfData->LandDataDic.Count(), 8U) << "its ground; " << account;
  }
  ASSERT_EQ(start->player.id, rosamund);
  Ask(CgArmySetout{.armyId = "guard of 7", .x = 732, .y = 752, .setoutType = 1});
  const auto taken = [&] { return start->Find(&GcLandEnterEyeshot::land, "land 732,752"); };
  ASSERT_TRUE(start.Comes([&] { return taken() != nullptr; }));
  EXPECT_EQ(taken()->ownerId, rosamund);
  EXPECT_EQ(taken()->cityId, "friend") << "not the first player's castle";

  // The first player now takes the same land from her with his own army, so ownership has to pass
  // between two players.
  Ask(CgLogin{.uid = 1});
  Ask(CgArmySetout{.armyId = "guard", .x = 732, .y = 752, .setoutType = 1});
  ASSERT_TRUE(start.Comes([&] { return taken()->ownerId != rosamund; }));
  // A list of lands that names no owner. Taken for his, it would leave him with none of the ground
  // that is counted below.
  start.server.Run([&] { start->map.push_back(GcLandInfo{}); });  // of somebody who has lost all
  Ask(CgLogin{.uid = 1});
  EXPECT_GT(GameData::Instance().MapSelfData->LandDataDic.Count(), 1U) << "an empty list isn't his";
  // Her membership is noted with the player and on her castle. Both must be cleared, while his
  // castle stays with the lions.
  Ask(CgAllianceKick{.roleId = rosamund});
  Ask(CgLogin{.uid = 2});
  EXPECT_EQ(start->player.playerInfo->allianceId, "");
  EXPECT_EQ(start->Find(&GcCityEnterEyeshot::city, "friend")->allianceId, "");
  EXPECT_EQ(start->Find(&GcCityEnterEyeshot::city, "home")->allianceId, "lions");
}

TEST_F(KeptWorlds, GiveBackABidToThePlayerWhomAnotherOneOutbids) {
  Start start(*this);
  LogIn(start);
  start->pace = 1000;  // nobody else bids
  // An amount belongs to the player whose turn it is, so As switches to the one asked about for
  // the length of the reading.
  const auto contribution = [&](int64_t player = aldwin) {
    int64_t amount = 0;
    start.server.Run(
        [&] { start->As(player, [&] { amount = start->Amount(GameCurrencyEnum::CURRENCY_ALLIANCE_CON); }); });
    return amount;
  };
  constexpr int64_t varga = 8;
  // Each of the three logs in before the first reading, and the last login makes account 1 the
  // bidder.
  for (const int64_t account : {1, 2, 3, 1}) Ask(CgLogin{.uid = account});
  const int64_t before = contribution(), vargas = contribution(varga);
  Ask(CgAllianceAuctionBid{.id = "ashmoor", .price = 1320});
  EXPECT_EQ(contribution(), before - 1320);
  EXPECT_EQ(contribution(varga), vargas) << "he has never bid";
  // Raising his own bid from 1320 to 1400 costs him the 80 between them, not another 1400.
  Ask(CgAllianceAuctionBid{.id = "ashmoor", .price = 1400});
  EXPECT_EQ(contribution(), before - 1400) << "he pays what he adds";
  Ask(CgLogin{.uid = 2});
  Ask(CgAllianceAuctionBid{.id = "ashmoor", .price = 1500});
  // All 1400 come back to him although somebody else is logged in.
  EXPECT_EQ(contribution(), before);
}

TEST_F(KeptWorlds, PayTheTaxesOfACityToWhoeverHasBoughtIt) {
  const auto output = [&](int64_t account) {
    Ask(CgLogin{.uid = account});
    // Stays 0 until the answer has come, which is what the wait below looks for.
    double coins = 0;  // a second
    NetManager::Instance().SendOrTell(CgLevyAppraise{}, [&](const Game::Net::Msg::BizMsg& answer) {
      coins = answer.Body.As<GcLevyAppraise>()->perSecOutput;
    });
    EXPECT_TRUE(Until([&] { return coins > 0; }));
    return coins;
  };
  std::map<int64_t, double> taxes;
  {
    Start first(*this);
    LogIn(first);
    const double his = output(1), hers = output(2);
    Ask(CgLogin{.uid = 1});
    Ask(CgAllianceAuctionBid{.id = "ashmoor", .price = 3000});  // nobody bids more
    // Two hours on, the auction is over; the sale is then an outcome that the world still has to
    // carry out.
    Engine::Time().Advance(2 * 3600);
    ASSERT_TRUE(first.Comes([&] { return !first->outcomes.IsComing("sale"); }));
    EXPECT_GT(output(1), his);
    EXPECT_EQ(output(2), hers);
    // Copied, because the world goes with this scope.
    taxes = first->taxes;
  }
  EXPECT_EQ(Start(*this)->taxes, taxes);
}

TEST_F(KeptWorlds, TellAPlayerHowItWentWhenHisCastleWasRaided) {
  Start start(*this);
  LogIn(start);
  Ask(CgLogin{.uid = 1});
  // She logs in once so that her castle belongs to a player, then he returns to lead the raid.
  Ask(CgLogin{.uid = 2});
  Ask(CgLogin{.uid = 1});
  constexpr int32_t raid = 4, victory = 301;
  Ask(CgArmySetout{.armyId = "guard", .x = 734, .y = 754, .targetType = raid, .setoutType = 1});
  std::shared_ptr<MMailData> letter;
  ASSERT_TRUE(start.Comes([&] {
    // Letters are those of the player at turn, so hers are looked up as her while he is logged in.
    // The last one that tells of a victory is taken.
    start->As(rosamund, [&] {
      for (const auto& one : StandIns::LettersOf(*start.kept.world).mails)
        if (one->subType == victory) letter = one;
    });
    return letter != nullptr;
  })) << "she has held it";
  // The letter's body is JSON in a string and names the report by its key. The report itself is
  // kept as text too, hence the second parse.
  const Json report = Json::Parse(*letter->body)["body"]["battleReport"];
  EXPECT_EQ(Json::Parse(start->battles.at(report.AsText()))["content"]["defenderName"].AsText(), "Rosamund");
}

TEST_F(KeptWorlds, LetNobodyElseSpeakForAPlayer) {
  constexpr int64_t ranulf = 11;
  Start start(*this);
  LogIn(start);
  Ask(CgLogin{.uid = 1});
  Ask(CgLogin{.uid = 2});
  // Counts a player's lines over all the chat lists that the world holds.
  const auto lines = [&](int64_t player) {
    std::ptrdiff_t count = 0;
    for (const IMessage& message : start->map)
      if (auto past = message.As<GcGetChatContentList>())
        count += std::ranges::count(past->content, player, [](const auto& line) { return line->playerId; });
    return count;
  };
  std::ptrdiff_t hers = 0, his = 0;
  // Counted in the same step that wakes the world, so that no line can slip in between.
  start.server.Run([&] {
    hers = lines(rosamund);
    his = lines(ranulf);
    StandIns::BringToLife(*start.kept.world);
  });
  // Waiting for Ranulf, whom nobody plays, proves that the world has begun to talk. Without it her
  // count would be unchanged simply because nobody had spoken.
  ASSERT_TRUE(start.Comes([&] { return lines(ranulf) > his; }));
  start.server.Run([&] { EXPECT_EQ(lines(rosamund), hers); });
}

// No victory there would give him the land. A raid brings gold all the same.
TEST_F(KeptWorlds, LetNobodyTakeACityByForce) {
  Start start(*this);
  LogIn(start);
  constexpr int32_t attack = 1, raid = 4;
  Ask(CgArmySetout{.armyId = "guard", .x = 753, .y = 754, .setoutType = attack},
      "A city can't be taken by force");
  // The setoutType is the same, but the targetType makes it a raid, which must be accepted.
  Ask(CgArmySetout{.armyId = "guard", .x = 744, .y = 744, .targetType = raid, .setoutType = attack});
}

TEST_F(KeptWorlds, BringHomeAnArmyThatWasOnItsWay) {
  const auto army = [](Start& start) { return start->player.armyModule->armyMap->datas.Get("guard"); };
  const auto menInCity = [](Start& start) {
    return start->player.soldierModule->soldierMap->datas.Get(101)->count.value_or(0);
  };
  int32_t atFirst = 0;
  {
    Start first(*this);
    atFirst = menInCity(first);
    // Slow enough that the army is still on its way when this server ends.
    first->pace = 1000;
    LogIn(first);
    Ask(CgArmySetout{.armyId = "guard", .x = 731, .y = 743, .setoutType = 1});
    ASSERT_TRUE(first.Comes([&] { return army(first)->state == 1 && menInCity(first) < atFirst; }));
  }
  Engine::Time().Advance(24 * 3600);
  Start second(*this);
  EXPECT_EQ(army(second)->state, 1);
  // A kept march stands still until the world is told to go on, which is why the state is checked
  // before this call.
  second->GoOn();
  EXPECT_TRUE(second.Comes([&] { return army(second)->state == 0; }));
  // 260 men of this kind set out. If 250 are left, 10 have fallen, and the city must have 10 fewer
  // than at first.
  const int32_t fallen = 260 - army(second)->soldiers->datas.Get(101);
  EXPECT_EQ(menInCity(second), atFirst - fallen);
  EXPECT_NE(second->Find(&GcLandEnterEyeshot::land, "land 731,743"), nullptr) << "it has won";
}

TEST_F(KeptWorlds, TellArmiesApartThatHadOneNameInAnOlderOne) {
  {
    // Starting and ending once is enough to write the file that is altered below.
    Start first(*this);
  }
  std::string kept(Engine::AsText(*Engine::ReadFile(file)));
  // Gives the armies of three players one name. The loop ends because the replacement doesn't
  // contain what is searched for.
  for (const std::string name : {"guard of 7", "guard of 8"})
    for (size_t at; (at = kept.find(name)) != std::string::npos;) kept.replace(at, name.size(), "guard");
  ASSERT_TRUE(Engine::ReplaceFile(file, std::string_view(kept)));
  Start second(*this);
  const auto armyOf = [&](int64_t account) {
    std::string id;
    second.server.Run([&] {
      second->LogIn(account);
      id = second->player.armyModule->armyMap->datas.begin()->value->id.value_or("");
    });
    return id;
  };
  EXPECT_EQ(armyOf(1), "guard");
  // The first player keeps the plain name; the second gets her number added to it again.
  EXPECT_EQ(armyOf(2), "guard of 7");
}

TEST_F(KeptWorlds, WaitNoLongerAfterAClockThatWasAhead) {
  // Takes the first outcome that is due and gives the whole seconds until then by the present
  // clock.
  const auto secondsToCome = [](Start& start) {
    const Json coming = start->Now()["coming"];
    EXPECT_FALSE(coming.Members().empty());
    return (coming.Members()[0].value["due"].AsInt64() - Engine::Time().UtcMilliseconds()) / 1000;
  };
  int64_t before = 0;
  {
    Start first(*this);
    first->pace = 1000;
    LogIn(first);
    Ask(CgArmySetout{.armyId = "guard", .x = 731, .y = 743, .setoutType = 1});
    first.server.Run([&] { before = secondsToCome(first); });
  }
  constexpr int64_t year = 365LL * 24 * 3600 * 1000;
  // Sets the clock back a year, so that the kept time seems a year further off. The second server
  // must not make the player wait that long.
  Engine::Time().UseManual(Engine::Time().UtcMilliseconds() - year);
  Start second(*this);
  EXPECT_LE(secondsToCome(second), before);
}

TEST_F(KeptWorlds, SellAgainOnAnotherDayWhatWasSoldOut) {
  static constexpr int32_t offer = 6;
  // True while the history of purchases still holds the offer after a login, that is, while it
  // stays sold out.
  const auto comesBack = [](Start& start) {
    start.server.Run([&] { start->LogIn(1); });
    return start->player.shopModule->histories->datas.Contains(offer);
  };
  {
    Start first(*this);
    EXPECT_TRUE(comesBack(first));
    EXPECT_TRUE(comesBack(first)) << "on the same day";
  }
  Engine::Time().Advance(24 * 3600);
  Start second(*this);
  EXPECT_FALSE(comesBack(second));
}

TEST_F(KeptWorlds, BeginAnewBesideAFileThatCantBeRead) {
  // An empty file, one that breaks off, an unknown version, one without people, and one with an
  // unknown message. Each must lead to a fresh world.
  for (const char* damaged :
       {"", R"({"version": 1, "people": [{"id": )", R"({"version": 99})", R"({"version": 1, "people": []})",
        R"({"version": 1, "map": [{"GcNothing": {}}]})"}) {
    ASSERT_TRUE(Engine::ReplaceFile(file, std::string_view(damaged)));
    told.clear();
    EXPECT_EQ(Start(*this)->player.playerInfo->name, "Aldwin") << damaged;
    // The message names the file that was set aside, and its path runs to the end of the text. The
    // min keeps substr from throwing when no such path is there; the ASSERT then shows what was
    // told.
    const auto aside = Engine::ReadFile(told.substr(std::min(told.find(file + ".old"), told.size())));
    ASSERT_TRUE(aside) << told;
    EXPECT_EQ(Engine::AsText(*aside), damaged) << "none is written over";
    told.clear();
    // A second start reads what the first has written, so it must have nothing to complain about.
    EXPECT_EQ(Start(*this)->player.playerInfo->name, "Aldwin");
    EXPECT_EQ(told, "") << "the new one is kept";
  }
}

TEST_F(KeptWorlds, AreLeftAloneByASecondServer) {
  Start first(*this);
  // The second server must not see this name: it plays on the sample, not on the first one's
  // world.
  first->player.playerInfo->name = "Edmund";
  {
    Start second(*this);
    EXPECT_EQ(second->player.playerInfo->name, "Aldwin");
    EXPECT_NE(told, "");
  }
  // The second has ended and must not have written its own state over what the first will keep.
  EXPECT_FALSE(std::filesystem::exists(file));
}

}  // namespace
}  // namespace HotFix_Project
