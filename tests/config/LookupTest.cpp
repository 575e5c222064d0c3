// What the rows of single tables say beyond their columns.
#include "config/CityTables.h"
#include "config/HeroTables.h"
#include "config/ItemTables.h"
#include "config/MapTables.h"
#include "config/OfflineTables.h"
#include "config/SettingTables.h"
#include "engine/base/Log.h"
#include "tests/config/Rows.h"
#include "tests/config/Texts.h"

namespace Game::Meta {
namespace {

using HotFix_Project::GameCurrencyEnum;
using HotFix_Project::LocalizationManager;
using HotFix_Project::RewardTypeEnum;

// Null gives an empty list, just as a list without rows does. Where the difference matters, the
// tests compare the pointer itself with nullptr.
template <class Row>
std::vector<int32_t> IdsOf(const std::vector<const Row*>* rows) {
  std::vector<int32_t> ids;
  if (rows)
    for (const Row* row : *rows) ids.push_back(row->id);
  return ids;
}
using Ids = std::vector<int32_t>;

class LookupTest : public TableTest {
 protected:
  // Captures from the start of a test to its end, so counts add up across several Fill calls.
  Engine::LogCapture log;
};

TEST_F(LookupTest, SettingsTellHowFarLandIsLit) {
  Fill<MetaSetting>({{.InviReachable = {{5, 10, 0}, {6, 30, 0}, {6, 40, 0}}}});
  // The first entry whose first number is 6 decides: 30, not the 40 of the later one. Without such
  // an entry the answer is 0.
  EXPECT_EQ(MetaSetting::Inst()->HideLandCondition6Value(), 30);
  Fill<MetaSetting>({{.InviReachable = {{5, 10, 0}}}});
  EXPECT_EQ(MetaSetting::Inst()->HideLandCondition6Value(), 0);
}

TEST_F(LookupTest, BuildingsAreFoundByLevel) {
  // Before the table is loaded these two answer null and do not throw.
  EXPECT_EQ(MetaBuilding::GetMetaBuildingByLevel(1), nullptr);
  EXPECT_EQ(MetaBuilding::LastData(), nullptr);
  Fill<MetaBuilding>({{.id = 1, .level = 9}, {.id = 2, .level = 3}, {.id = 3, .level = 3}});
  EXPECT_EQ(MetaBuilding::GetMetaBuildingByLevel(3)->id, 3) << "the last of equal ones";
  EXPECT_EQ(MetaBuilding::GetMetaBuildingByLevel(4), nullptr);
  // The last row in the order of the table, not the one with the highest level, which is 9 in row
  // 1.
  EXPECT_EQ(MetaBuilding::LastData()->id, 3);
}

TEST_F(LookupTest, OutputIsToldByTheHour) {
  ContentFolder folder;
  UseTexts(folder, {{"public556", "{0} an hour"}});
  Fill<MetaResource>(
      {{.id = 1, .type = 10, .output = 1}, {.id = 2, .output = 125}, {.id = 3, .output = 500}});
  // The results fit an output times 3.6: 1 gives 3.6 and is shown as 4, 125 gives 450, and 500
  // gives 1800, shortened to 1.8K. The frame around the number comes from the text public556.
  EXPECT_EQ(MetaResource::Get(1)->PerHourOutputFmtStr(), "4 an hour");
  EXPECT_EQ(MetaResource::Get(2)->PerHourOutputFmtStr(), "450 an hour");
  EXPECT_EQ(MetaResource::Get(3)->PerHourOutputFmtStr(), "1.8K an hour");
  EXPECT_EQ(MetaResource::Get(1)->OutputType(), GameCurrencyEnum::CURRENCY_DOLLAR);
}

TEST_F(LookupTest, ItemsShowWhatIsInThem) {
  Fill<MetaItem>(
      {{.id = 1, .name = "{0} gold", .desc = "worth {0}", .function = 105, .color = 3, .param1 = "1500"},
       {.id = 2, .name = "chest", .function = 601, .param1 = "5|1,6|2"},
       {.id = 3, .name = "{0} gold", .function = 105, .param1 = "20"},
       {.id = 4, .name = "faster", .function = 201, .param1 = "3600"}});
  const MetaItem& gold = *MetaItem::Get(1);
  // The inner text is made when the row is loaded: 1500 is shortened to 1.5K and then put in place
  // of {0} in the name and the description.
  EXPECT_EQ(gold.innerStr, "1.5K");
  EXPECT_EQ(gold.itemName, "1.5K gold");
  EXPECT_EQ(gold.itemDesc, "worth 1.5K");
  EXPECT_TRUE(gold.ShouldShowInnerCount);
  EXPECT_EQ(gold.itemColor, MetaItem::ItemQualityEnum::Blue);
  EXPECT_TRUE(gold.IsFunctionMatch(MetaItem::ItemFunctionTypeEnum::Resource_Gold));
  // The param1 of a chest is a list, not an amount, so there is no inner text and the name stays
  // as written.
  EXPECT_EQ(MetaItem::Get(2)->innerStr, "");
  EXPECT_EQ(MetaItem::Get(2)->itemName, "chest");
  EXPECT_FALSE(MetaItem::Get(2)->ShouldShowInnerCount);
  EXPECT_TRUE(MetaItem::Get(4)->ShouldShowInnerCount);
  EXPECT_EQ(IdsOf(MetaItem::GetMetaItemListFromFunction(105)), Ids({1, 3}));
  // A function that no item has gives null, not an empty list, so callers must check before they
  // loop.
  EXPECT_EQ(MetaItem::GetMetaItemListFromFunction(106), nullptr);

  // For a function that shows an amount, param1 is parsed during the load. Text that is not a
  // number makes the whole load throw.
  EXPECT_THROW(Fill<MetaItem>({{.id = 5, .function = 107, .param1 = "many"}}), std::runtime_error);
}

TEST_F(LookupTest, RewardsAreReadFromTheirEntries) {
  Fill<MetaHero>({{.id = 7, .name = "Hero", .quality = 4}});
  Fill<MetaItem>({{.id = 1001, .name = "Thing", .color = 2, .icon = "thing"}});
  // An empty table still counts as loaded. The lookup of a soldier further down would throw if the
  // table had never been filled.
  Fill<MetaSoldier>({});
  // An entry is type, id and count. Row 1 has one that is not split at all, one without a count,
  // one that lacks its opening bracket but is still read, and one with its brackets turned round,
  // which is not.
  Fill<MetaReward>(
      {{.id = 1, .content = {"[1-7-1]", "bad", "[3-9]", "3-1001-5]", "[2-1-100]", "]4-1-1["}}, {.id = 2}});
  const MetaReward& reward = *MetaReward::Get(1);
  using enum RewardTypeEnum;
  // Broken entries keep their place as REWARD_NONE with zeros, so type, item and count have one
  // element for each entry and share their index.
  EXPECT_EQ(reward.type,
            (std::vector{REWARD_HERO, REWARD_NONE, REWARD_NONE, REWARD_ITEM, REWARD_RESOURCE, REWARD_NONE}));
  EXPECT_EQ(reward.item, Ids({7, 0, 0, 1001, 1, 0}));
  EXPECT_EQ(reward.count, Ids({1, 0, 0, 5, 100, 0}));
  EXPECT_EQ(reward.currencyType[0], GameCurrencyEnum::CURRENCY_NONE);
  EXPECT_EQ(reward.currencyType[3], GameCurrencyEnum::CURRENCY_DOLLAR);
  // One error each for "bad", "[3-9]" and "]4-1-1[".
  EXPECT_EQ(log.Count(Engine::LogKind::Error), 3);
  EXPECT_TRUE(log.Contains("MetaRewardid=1,error reward[i]===[3-9]"));
  EXPECT_TRUE(log.Contains("MetaRewardid=1,error RewardRule reward[i]===bad,Exception:"));

  // Only the hero and the item become souls. The resource and the three broken entries are left
  // out, so indexes here differ from those of type.
  std::vector<ItemSoul> souls = reward.GetAllRewardSoul();
  ASSERT_EQ(souls.size(), 2u);
  EXPECT_EQ(souls[0].Meta, MetaHero::Get(7));
  EXPECT_EQ(souls[0].Quality, 4);
  EXPECT_EQ(souls[1].Icon, "thing");
  EXPECT_EQ(souls[1].Count, 5);
  EXPECT_TRUE(MetaReward::Get(2)->GetAllRewardSoul().empty());

  // A reward of what no table has is told and left out.
  Fill<MetaReward>({{.id = 3, .content = {"[4-5-1]", "[3-1001-1]"}}});
  EXPECT_EQ(MetaReward::Get(3)->GetAllRewardSoul().size(), 1u);
  // Three from the first load and one for soldier 5, whom the empty table does not have.
  EXPECT_EQ(log.Count(Engine::LogKind::Error), 4);
}

TEST_F(LookupTest, DefendersAddTheirPowersUp) {
  Fill<MetaInitialNpc>({{.id = 1, .power1 = 100, .power3 = 50}, {.id = 2, .power1 = -5}});
  // 100 + 50 = 150. Only powers above zero count, so the -5 of the second row neither lowers the
  // total nor enters the map.
  EXPECT_EQ(MetaInitialNpc::Get(1)->totalPower, 150);
  // The key is the number in the column's name, so power3 stands under 3 and there is no entry for
  // the unset power2.
  EXPECT_EQ(MetaInitialNpc::Get(1)->powerDic, (std::map<int32_t, int64_t>{{1, 100}, {3, 50}}));
  EXPECT_EQ(MetaInitialNpc::Get(2)->totalPower, 0);
  EXPECT_TRUE(MetaInitialNpc::Get(2)->powerDic.empty());
}

TEST_F(LookupTest, ChoicesOfAnEventAskAndGive) {
  Fill<MetaNodeEventSpecial>({{.id = 1, .specialId = 5, .type = 3, .param1 = "20", .param2 = "5:100"},
                              {.id = 2, .specialId = 5, .type = 3, .param1 = "21", .param2 = "11:2"},
                              {.id = 3, .specialId = 6, .type = 3, .param2 = "7"},
                              {.id = 4, .specialId = 6, .type = 2, .param1 = "101|2,205"},
                              {.id = 5, .specialId = 6, .type = 1, .param1 = "30"},
                              {.id = 6, .specialId = 6, .type = 1, .param1 = "31"}});
  auto choice = [](int32_t id) -> const MetaNodeEventSpecial& { return *MetaNodeEventSpecial::Get(id); };
  // "5:100" is read as 5 and an amount of 100. Whether that is a resource or an item depends on
  // the first number: 5 is a resource, 11 an item. "7" without an amount is neither.
  EXPECT_EQ(choice(1).ExchangeEventNeedItemId, 5);
  EXPECT_EQ(choice(1).ExchangeEventNeedItemCount, 100);
  EXPECT_EQ(choice(1).ExchangeType, RewardTypeEnum::REWARD_RESOURCE);
  EXPECT_EQ(choice(2).ExchangeType, RewardTypeEnum::REWARD_ITEM);
  EXPECT_EQ(choice(3).ExchangeType, RewardTypeEnum::REWARD_NONE);
  // Commas separate the entries, and what follows the bar is cut off: "101|2,205" gives 101 and
  // 205. Only type 2 drops things, so the "30" of choice 5 is not read as a list.
  EXPECT_EQ(choice(4).DropList(), Ids({101, 205}));
  EXPECT_EQ(choice(5).DropList(), Ids());
  EXPECT_STREQ(choice(5).GetOptionIcon(), "sj_common_icon_1");
  EXPECT_EQ(IdsOf(MetaNodeEventSpecial::GetEventSpecialListByGroupId(5)), Ids({1, 2}));
  EXPECT_EQ(MetaNodeEventSpecial::GetEventSpecialListByGroupId(7), nullptr);
  using enum MetaNodeEventSpecial::EventTypeEnum;
  EXPECT_TRUE(MetaNodeEventSpecial::IsHaveEventSpecialTypeInGroup(6, Event_Attack));
  EXPECT_FALSE(MetaNodeEventSpecial::IsHaveEventSpecialTypeInGroup(5, Event_Attack));

  // These tables are filled after the choices, which works because a preview looks its reward up
  // when it is asked for, not while the choices are loaded.
  Fill<MetaItem>({{.id = 1001}});
  Fill<MetaReward>({{.id = 20, .content = {"[3-1001-5]"}}, {.id = 21, .content = {"[3-10-7]"}}, {.id = 22}});
  Fill<MetaInitialNpc>({{.id = 30, .npcReward = {20, 21}}, {.id = 31}});
  EXPECT_EQ(choice(1).GetPreviewReward()->type, RewardTypeEnum::REWARD_ITEM);
  EXPECT_EQ(choice(1).GetPreviewReward()->count, 5);
  // Reward 21 is written with type 3 as an item, but id 10 is not in the item table, so the
  // preview turns it into a resource.
  EXPECT_EQ(choice(2).GetPreviewReward()->type, RewardTypeEnum::REWARD_RESOURCE) << "no item has this number";
  // Choice 5 is of type 1 and its param1 names enemy 30. The preview takes the first of that
  // enemy's rewards, number 20, which holds item 1001.
  EXPECT_EQ(choice(5).GetPreviewReward()->item, 1001) << "what the enemy leaves";
  // Choice 3 has no param1, choice 4 is of a type that drops things, and the enemy of choice 6 has
  // no rewards.
  for (int32_t without : {3, 4, 6}) EXPECT_FALSE(choice(without).GetPreviewReward()) << without;
}

TEST_F(LookupTest, TheOfflineGameHasItsOwnTexts) {
  // An unloaded table gives "Not Key" as well, so callers cannot tell it from an unknown key.
  EXPECT_EQ(MetaDemo_Key::GetStrByKey("tipNoGold"), "Not Key");
  // When two rows share a keyID, the later one wins.
  Fill<MetaDemo_Key>({{.id = 1, .keyID = "tipNoGold", .desc = "old"},
                      {.id = 2, .keyID = "tipNoGold", .desc = "No gold", .cn = "没有金币"}});
  LocalizationManager::SetCurrentLanguage("Chinese");
  EXPECT_EQ(MetaDemo_Key::GetStrByKey("tipNoGold"), "No gold") << "a Chinese table has it in this column";
  // Keys are compared with their case.
  EXPECT_EQ(MetaDemo_Key::GetStrByKey("tipnogold"), "Not Key");
}

TEST_F(LookupTest, OfflineSoldiersAreFoundByLevelAndType) {
  EXPECT_EQ(MetaDemo_Soldier::MaxLevel(), 0);
  EXPECT_EQ(MetaDemo_Soldier::GetMetaListByLevel(1), nullptr);
  Fill<MetaSoldierEffect>({{.id = 8, .hitEffect = "dust", .asset = "archer"}});
  Fill<MetaDemo_Soldier>({{.id = 1, .type = 1, .level = 1, .asset = 8},
                          {.id = 2, .type = 2, .level = 3},
                          {.id = 3, .type = 1, .level = 3},
                          {.id = 4, .type = 1, .level = 3},
                          {.id = 5, .type = 1, .level = 2}});
  EXPECT_EQ(MetaDemo_Soldier::MaxLevel(), 3);
  EXPECT_EQ(IdsOf(MetaDemo_Soldier::GetMetaListByLevel(3)), Ids({2, 3, 4}));
  // The first row of that level and type, so 3 and not 4. MetaBuilding's lookup by level does the
  // opposite and gives the last.
  EXPECT_EQ(MetaDemo_Soldier::GetMetaListByLevel(3, 1)->id, 3);
  EXPECT_EQ(MetaDemo_Soldier::GetMetaListByLevel(3, 5), nullptr);
  // The last row of the table, although its level 2 is below the maximum of 3.
  EXPECT_EQ(MetaDemo_Soldier::LastData()->id, 5);
  EXPECT_EQ(MetaDemo_Soldier::Get(1)->Asset(), "archer");
  EXPECT_EQ(MetaDemo_Soldier::Get(1)->HitEffect(), "dust");
  // Row 2 has no asset, so its effect is looked up under 0. That is logged and answered with an
  // empty text, not thrown.
  EXPECT_EQ(MetaDemo_Soldier::Get(2)->Asset(), "");
  EXPECT_TRUE(log.Contains("Soldier not find asset by id=0"));
}

TEST_F(LookupTest, ResourcePointsAreFoundByType) {
  // A miss gives null and also an error in the log, even while the table is still empty.
  EXPECT_EQ(MetaIslandResource::GetMetaByType(4), nullptr);
  EXPECT_TRUE(log.Contains("not find MetaIslandResource by type =4"));
  Fill<MetaIslandResource>({{.id = 1, .type = 4}, {.id = 2, .type = 4}});
  // Of several rows with one type the last is found.
  EXPECT_EQ(MetaIslandResource::GetMetaByType(4)->id, 2);
}

TEST_F(LookupTest, HeroTemplatesAreListedInTheirOrder) {
  const std::vector<std::string>& paths = MetaHeroItem::GetAllPath();
  // The list needs no table to be filled. Its size and order are fixed, so adding a template means
  // changing the number here.
  ASSERT_EQ(paths.size(), 66u);
  EXPECT_EQ(paths.front(), "Res/Prefabs/Character/Hero/Man_b/man_b.template");
  EXPECT_EQ(paths[3], "Res/Prefabs/Character/Hero/hero_woman_001.template");
  EXPECT_EQ(paths.back(), "Res/Prefabs/Character/Hero/Man_b/Man_b_wick/model_man_a_wick_lower.template");
}

}  // namespace
}  // namespace Game::Meta
