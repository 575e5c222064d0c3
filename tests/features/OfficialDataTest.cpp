// Who holds which post, and how the levy grows.
#include "config/CityTables.h"
#include "config/HeroTables.h"
#include "config/SettingTables.h"
#include "engine/base/Clock.h"
#include "features/armies/SoldierGameData.h"
#include "features/officials/OfficialGameData.h"
#include "features/officials/OfficialViewUtils.h"
#include "model/GameData.h"
#include "model/PlayerGameInfo.h"
#include "schema/RecordJson.h"
#include "tests/config/Rows.h"

namespace Game::Meta {
namespace {

using namespace HotFix_Project;
using Game::Protocols::MPlayerData;
using enum CommonOfficial::OfficialFunctionType;

// Gives each test two heroes of different quality and a levy limit of 3600, and feeds player
// states as JSON through the same PlayerGameInfo that the queries depend on.
class Officials : public TableTest {
 protected:
  Officials() {
    Fill<MetaHero>({{.id = 1, .quality = 2}, {.id = 2, .quality = 5}});
    Fill<MetaSetting>({{.levyLimit = 3600}});
  }
  static void Update(const char* state) {
    PlayerGameInfo::Instance().UpdatePlayerData(
        Schema::New(Schema::FromJson<MPlayerData>(Engine::Json::Parse(state))));
  }
  // Bound to the shared object before the constructor's body runs, so queries made after an Update
  // see the new state.
  const OfficialGameData& posts = *GameData::Instance().OfficialData;
};

TEST_F(Officials, AreWhoTheStateSaysNow) {
  using Posts = OfficialGameData::PostsOfHeroes;
  EXPECT_TRUE(posts.GetAppointedHeros(false).empty()) << "there is no player yet";
  EXPECT_EQ(posts.GetOfficerInfoByHeroId("a"), nullptr);

  // Heroes a, b and c hold posts 2, 3 and 91, while d and e are free. Post 4 has an empty hero and
  // post 5 none at all; both must count as vacant.
  Update(R"({"heroModule": {"heroMap": {"datas": {"a": {"id": "a"}, "b": {"id": "b"}, "c": {"id": "c"},
      "d": {"id": "d", "metaId": 1}, "e": {"id": "e", "metaId": 2}}}},
    "officialModule": {"officialMap": {"datas": {"2": {"id": 2, "heroId": "a"}, "3": {"id": 3, "heroId": "b"},
      "4": {"id": 4, "heroId": ""}, "5": {"id": 5}, "91": {"id": 91, "heroId": "c"}}}}})");
  EXPECT_EQ(posts.GetAppointedHeros(false), (Posts{{"a", 2}, {"b", 3}, {"c", 91}}));
  EXPECT_EQ(posts.GetAppointedHeros(true), (Posts{{"b", 3}})) << "recruiters and commanders are elsewhere";
  // Exactly the two that the call with true leaves out, so both lists together make up the full
  // one.
  EXPECT_EQ(posts.GetExtentionHeros(), (Posts{{"a", 2}, {"c", 91}}));
  EXPECT_EQ(posts.GetOfficerInfoByHeroId("c")->id, 91);
  EXPECT_EQ(posts.GetOfficerInfoByHeroId(""), nullptr) << "vacant posts have no hero of that name";
  for (auto post : {Treatment, Collection, Build}) EXPECT_FALSE(posts.SpecificOfficialHasHero(post));
  // Asserted, not expected, because the next line reads the first element. There e, of quality 5,
  // precedes d, of quality 2, although d comes first by id.
  ASSERT_EQ(posts.GetAllUnAppointedHeros().size(), 2u);
  EXPECT_EQ(posts.GetAllUnAppointedHeros()[0]->Id, "e") << "the best one first";

  Update(R"({"officialModule": {"officialMap": {"datas": {"3": {"heroId": ""}}}}})");
  EXPECT_FALSE(posts.SpecificOfficialHasHero(Train));
}

TEST_F(Officials, AreToldWithTheirPosts) {
  Fill<MetaOfficial>({{.id = 3, .maxDaily = 100}, {.id = 4, .maxDaily = 80}});
  Update(R"({"heroModule": {"heroMap": {"datas": {"b": {"id": "b", "metaId": 1}}}},
    "officialModule": {"officialMap": {"datas": {"3": {"id": 3, "heroId": "b", "stamina": 30}}}}})");
  const auto trainer = OfficialViewUtils::CheckAndUpdateOfficerVM("3");
  EXPECT_EQ(trainer->HeroMeta, MetaHero::Get(1));
  EXPECT_EQ(trainer->SurplusStrength, 30);
  // Post 3 has a record in the state and does not use its table's 100, whereas post 4 has none and
  // falls back on its maxDaily of 80.
  EXPECT_EQ(trainer->MaxStrength, 15000);
  EXPECT_EQ(OfficialViewUtils::CheckAndUpdateOfficerVM("4")->MaxStrength, 80) << "nobody has held it yet";
  // A view model that is passed in comes back as the same object and is not refilled for post 4.
  // An empty id gives null even then.
  EXPECT_EQ(OfficialViewUtils::CheckAndUpdateOfficerVM("4", trainer), trainer);
  EXPECT_EQ(trainer->SurplusStrength, 30) << "he stays as he was";
  EXPECT_EQ(OfficialViewUtils::CheckAndUpdateOfficerVM("", trainer), nullptr);
}

TEST_F(Officials, StandInTheOrderOfTheirStamina) {
  // The rows must exist first, as the loop below dereferences what Get returns for each id.
  Fill<MetaOfficial>({{.id = 2}, {.id = 3}, {.id = 4}, {.id = 5}});
  struct Case {
    std::map<int32_t, int32_t> stamina;
    std::vector<int32_t> order;
  };
  // More stamina stands first: 50, 40, 30 gives 4, 5, 3. With equal stamina the posts follow a
  // fixed order, 3, 4, 2, 5, which cannot stem from the input, since the map hands them over by
  // rising id.
  const Case cases[] = {{{{3, 30}, {4, 50}, {5, 40}}, {4, 5, 3}},
                        {{{2, 9}, {3, 9}, {4, 9}, {5, 9}}, {3, 4, 2, 5}}};
  for (const Case& one : cases) {
    std::vector<OfficialeViewModel> shown;
    for (auto [id, stamina] : one.stamina)
      shown.emplace_back(*MetaOfficial::Get(id)).SurplusStrength = stamina;
    std::ranges::sort(shown, OfficialViewModelComparer());
    std::vector<int32_t> order;
    for (const OfficialeViewModel& post : shown) order.push_back(post.OfficialMeta->id);
    EXPECT_EQ(order, one.order);
  }
}

TEST_F(Officials, GatherTheLevyUpToItsLimit) {
  // With the clock under manual control, time passes only where the test adds seconds.
  Engine::Time().UseManual();
  struct Case {
    int64_t then, perSecond;
    const char* storage;
    double seconds;
    int64_t now, limit;
  };
  // The limit is the rate times 3600, raised by the storage share and rounded down: 12 * 3600 *
  // 1.5 = 64800, and 3600.9 becomes 3600. Only whole seconds count, so 2.5 seconds at 2 turn 1000
  // into 1004. A start above the limit is brought down to it, and the largest int64 must not
  // overflow on the way. With a rate of 0 the limit is 0, yet the 500 stay.
  const Case cases[] = {
      {1000, 2, "0", 0, 1000, 7200},      {1000, 2, "0", 1, 1002, 7200},
      {1000, 2, "0", 2.5, 1004, 7200},    {1000, 2, "0", 9000, 7200, 7200},
      {0, 12, "0.5", 1e6, 64800, 64800},  {9000, 2, "0", 5, 7200, 7200},
      {500, 0, "0", 100, 500, 0},         {std::numeric_limits<int64_t>::max(), 2, "0", 5, 7200, 7200},
      {0, 1, "0.00025", 1e6, 3600, 3600},
  };
  OfficialGameData& levy = *GameData::Instance().OfficialData;
  EXPECT_EQ(levy.GetCollectionMaxLimit(), 0) << "the server has told nothing yet";
  for (const Case& one : cases) {
    Update(
        (R"({"propModule": {"propMap": {"datas": {"10016": )" + std::string(one.storage) + "}}}}").c_str());
    levy.UpdateCollectionRes(one.then, one.perSecond);
    // The clock moves after the starting amount is set and before it is read, so the gain covers
    // exactly these seconds.
    Engine::Time().now += one.seconds;
    EXPECT_EQ(levy.CollectionRes(), one.now);
    EXPECT_EQ(levy.GetCollectionMaxLimit(), one.limit);
  }
}

TEST_F(Officials, HealSoldiersForAShareOfTheirPrice) {
  struct Case {
    const char* properties;
    int32_t healNum, atk, def, spd, hp;
    int32_t price, healed;
    int64_t cost;
  };
  // The base cost of 25 is half the price of 50, and without any stats it is 0. Property 10171
  // raises the healed from 100 to 150 but leaves the cost alone; 11021 halves the cost to 12.5,
  // which is cut to 12. The pair in the fifth case halves both, 299 to 149 and 25 to 12.
  const Case cases[] = {{"", 100, 10, 20, 30, 40, 50, 100, 25},
                        {R"("10171": 0.5)", 100, 10, 20, 30, 40, 50, 150, 25},
                        {R"("11021": 1)", 100, 10, 20, 30, 40, 50, 100, 12},
                        {R"("10060": 1, "10063": 1)", 100, 10, 20, 30, 40, 50, 100, 37},
                        {R"("11020": 1, "19997": 1)", 299, 10, 20, 30, 40, 50, 149, 12},
                        {"", 100, 0, 0, 0, 0, 50, 100, 0}};
  for (const Case& one : cases) {
    SCOPED_TRACE(one.properties);
    Fill<MetaSetting>({{.healPercent = 0.5f}});
    Fill<MetaSoldier>({{.id = 1,
                        .hp = one.hp,
                        .atk = one.atk,
                        .def = one.def,
                        .spd = one.spd,
                        .healNum = one.healNum,
                        .needResource1 = {10, one.price}}});
    // Drops the previous case's properties, which the next state does not name and so would not
    // overwrite.
    PlayerGameInfo::Instance().Dispose();
    Update((R"({"propModule": {"propMap": {"datas": {)" + std::string(one.properties) + "}}}}").c_str());
    EXPECT_EQ(TreatmentCardViewModel(1, 9).CanHeal(), one.healed);
    EXPECT_EQ(TreatmentCardViewModel(1, 9).HealCost(), one.cost);
  }
  EXPECT_EQ(TreatmentCardViewModel(7, 9).HealCost(), 0) << "there are no such soldiers";
}

}  // namespace
}  // namespace Game::Meta
