// What the features know of the player: read from his state, and told in numbers and words.
#include "config/CityTables.h"
#include "config/HeroTables.h"
#include "config/ResourceUtils.h"
#include "config/SettingTables.h"
#include "config/ShopTables.h"
#include "features/armies/ArmyGameData.h"
#include "features/armies/SoldierGameData.h"
#include "features/bag/BagGameData.h"
#include "features/bag/BagUtils.h"
#include "features/buildings/BuildingGameData.h"
#include "features/heroes/HeroGameData.h"
#include "features/heroes/HeroUtils.h"
#include "features/resources/PropertyGameData.h"
#include "model/GameData.h"
#include "model/PlayerGameInfo.h"
#include "schema/RecordJson.h"
#include "tests/config/Rows.h"

namespace Game::Meta {
namespace {

using namespace HotFix_Project;
using Game::Protocols::MPlayerData;

// Gives each test a player to ask about. A test fills the config tables with rows, pours a state
// in through Become, and then reads the holders through data. Holders and player are singletons,
// so a test has to set up what it relies on.
class Holders : public TableTest {
 protected:
  // Drops the former player before the new one is handed over, so that a state stands for itself:
  // what the JSON leaves out is absent, not left over from the last call.
  static void Become(const char* state) {
    PlayerGameInfo::Instance().Dispose();
    PlayerGameInfo::Instance().UpdatePlayerData(
        Schema::New(Schema::FromJson<MPlayerData>(Engine::Json::Parse(state))));
  }
  // Keeps the order of the list, so a comparison of names checks the sorting as well as the
  // choice.
  template <class List>
  static std::vector<std::string> Ids(const List& list) {
    std::vector<std::string> ids;
    for (const auto& one : list) ids.push_back(one->Id);
    return ids;
  }
  GameData& data = GameData::Instance();
};
using Names = std::vector<std::string>;

TEST_F(Holders, PropertiesAreToldByTheirKind) {
  using Show = PropertyUtils::ShowType;
  struct Case {
    float value;
    Show show;
    const char *exact, *whole;
  };
  // The whole format still keeps the fraction of a percentage, but rounds other numbers, halves to
  // the even neighbour: 2.5 becomes 2 and 3.5 becomes 4. Zero carries a plus both as a number and
  // as a percentage.
  const Case cases[] = {
      {0.05f, Show::Percent, "5%", "5%"},  {0.125f, Show::Percent, "12.5%", "12.5%"},
      {0, Show::Percent, "+0%", "+0%"},    {0, Show::Number, "+0", "+0"},
      {-2.5f, Show::Number, "-2.5", "-2"}, {2.5f, Show::None, "2.5", "2"},
      {3.5f, Show::SpeedHour, "3.5", "4"},
  };
  for (const Case& one : cases) {
    // Filled anew for each case because the view model finds the show type in its Meta row, while
    // the plain function gets it as an argument.
    Fill<MetaProperty>({{.id = 1, .showType = static_cast<int32_t>(one.show)}});
    EXPECT_EQ(PropertyUtils::FormatPropertyValueWithOutSymbol(one.value, one.show), one.exact);
    EXPECT_EQ((PropertyViewModel{{.Meta = MetaProperty::Get(1)}, one.value}.CountStrWithIntFormat()),
              one.whole);
  }
  EXPECT_TRUE(PropertyUtils::FormatPropertyValueWithOutSymbol(-90, Show::Time).starts_with('-'));
}

TEST_F(Holders, AmountsAreShortWhereThereIsLittleRoom) {
  // The unit is chosen before rounding: 999'999 is still counted in thousands, and 999.999 then
  // rounds to 1000.0K. An exact multiple drops the decimal (12K), a rounded one keeps it: 1049
  // gives 1.0K.
  const std::pair<int64_t, const char*> cases[] = {
      {0, "0"},       {999, "999"},         {-999, "-999"},    {1000, "1K"},
      {1049, "1.0K"}, {1050, "1.1K"},       {1500, "1.5K"},    {-1500, "-1.5K"},
      {12000, "12K"}, {999'999, "1000.0K"}, {1'000'000, "1M"}, {2'500'000'000, "2.5B"},
  };
  for (const auto& [amount, text] : cases) EXPECT_EQ(ResourceUtils::GetResourceShowStr(amount), text);
}

TEST_F(Holders, EachReadsTheStateThatIsThereNow) {
  Fill<MetaBuilding>({{.id = 7, .level = 4}});
  Fill<MetaSoldier>({{.id = 1, .buildingLvLimit = 3, .type = 1, .power = 2'000'000'000, .needTime = 10},
                     {.id = 2, .buildingLvLimit = 4, .type = 3, .power = 5}});
  // These have to come before the first Become: they ask the holders while nobody is logged in,
  // which must give zero or an empty list.
  EXPECT_EQ(data.PropertyData->GetSpecificPlayerData(10100), 0) << "there is no player yet";
  EXPECT_EQ(data.HeroData->GetSelfHeroCount(), 0);
  EXPECT_TRUE(data.SoldierData->GetAllSoldier().empty());
  // Soldier 9 has no row in the table. He counts as a man, 2 + 7 + 1 = 10, but adds no power.
  Become(R"({"buildingModule": {"mainBuilding": {"level": 3}},
             "propModule": {"propMap": {"datas": {"10100": 1, "19993": 2}}},
             "soldierModule": {"soldierMap": {"datas": {"1": {"soldierId": 1, "count": 2}, "2": {"soldierId": 2, "count": 7},
                                                        "9": {"soldierId": 9, "count": 1}}}}})");
  EXPECT_EQ(data.SoldierData->GetAllSoldierCount(), 10);
  // 2 * 2'000'000'000 + 7 * 5, more than a signed 32-bit sum could hold.
  EXPECT_EQ(data.SoldierData->GetSoldierPower(), 4'000'000'035);
  EXPECT_FALSE(data.BuildingData->BuildingLevelConditionCheck(7));
  auto infantry = data.SoldierData->GetSoldierListByType(1);
  ASSERT_EQ(infantry.size(), 1u);
  EXPECT_TRUE(infantry[0]->CanTrained());
  // The quotient is about 6.67 and is cut, not rounded: a seventh man would not fit.
  EXPECT_EQ(infantry[0]->CanTrainNum(), 6) << "20 / 3";
  // His row asks for building level 4, and the main building is at 3.
  EXPECT_FALSE(data.SoldierData->GetSoldierListByType(3)[0]->CanTrained());
  // Either bonus drives the result beyond int32_t. Converting such a double is undefined in C++,
  // so the limit has to be applied before the conversion.
  for (const char* bonus : {R"({"19993": -1})", R"({"10100": 1e300})"}) {
    Become((R"({"propModule": {"propMap": {"datas": )" + std::string(bonus) + "}}}").c_str());
    EXPECT_EQ(SoldierViewModel(1).CanTrainNum(), INT32_MAX) << "more than a number holds";
  }
  // This state names no soldiers. A holder that had kept anything of the player before would still
  // count some.
  Become(R"({"buildingModule": {"mainBuilding": {"level": 4}}})");
  EXPECT_TRUE(data.BuildingData->BuildingLevelConditionCheck(7)) << "another player has logged in";
  EXPECT_EQ(data.SoldierData->GetAllSoldierCount(), 0);
}

TEST_F(Holders, HeroesAreOrderedCountedAndGivenUp) {
  Fill<MetaHero>({{.id = 1, .quality = 2, .type = 1},
                  {.id = 2, .quality = 3, .type = 1},
                  {.id = 3, .quality = 2, .type = 2}});
  Fill<MetaLevel>({{.id = 1, .heroStarExp = {10, 20}}, {.id = 2, .heroStarExp = {100}}});
  Fill<MetaSetting>(
      {{.commandRatio = 2, .starValue = {5, 50}, .staminaToEnergy = 0.5f, .heroScoreRatio1 = 0.5f}});
  Become(R"({"heroModule": {"heroMap": {"datas": {
      "weak": {"id": "weak", "metaId": 1, "star": 3, "starExp": 1, "propData": {"propMap": {"datas": {"20000": 2, "20001": 1}}}},
      "even": {"id": "even", "metaId": 3, "star": 1, "propData": {"propMap": {"datas": {"20000": 2, "20001": 1}}}},
      "busy": {"id": "busy", "metaId": 1, "star": 1},
      "best": {"id": "best", "metaId": 2, "star": 1, "propData": {"propMap": {"datas": {"20000": 3, "20003": 1, "31004": 4.9}}}}}}},
    "officialModule": {"officialMap": {"datas": {"91": {"id": 91, "heroId": "busy"}}}}})");
  HeroGameData& heroes = *data.HeroData;
  auto hero = [&](const char* id) { return *heroes.GetHeroById(id); };
  // Halves go to the even neighbour here too: 2.5 falls to 2 and 3.5 rises to 4. The total of 8 is
  // 2 + 2 + 4, with nothing from "busy", who has no properties.
  EXPECT_EQ(HeroGameData::GetAtk(hero("weak")), 2) << "2.5, to the even neighbour";
  EXPECT_EQ(HeroGameData::GetAtk(hero("best")), 4) << "3.5";
  EXPECT_EQ(heroes.GetTotalAtk(), 8);
  // 10.9 is cut to 10, whereas attack is rounded.
  EXPECT_EQ(HeroGameData::GetHeroSoldierMax(hero("best")), 10) << "4.9 + 6";
  using Order = HeroGameData::HeroOrder;
  // The holder of an office leads, although "best" has the higher quality and attack.
  EXPECT_EQ(Ids(heroes.GetHeroListInOrder(Order::Default)), (Names{"busy", "best", "even", "weak"}));
  // This order also filters: one hero of type 2 is left of four.
  EXPECT_EQ(Ids(heroes.GetHeroListInOrder(Order::The_Wild_One)), Names{"even"});
  EXPECT_EQ(Ids(heroes.GetCanEatHeroById("even")), Names{"weak"}) << "none better, none with an office";
  // "weak" has 1 point of his own, 10 and 20 for the two steps up to star 3, and 5 from starValue.
  // For quality 2, which is his own, the sum of 36 is doubled.
  EXPECT_EQ(heroes.GetHeroExp(hero("weak"), 3), 1 + 10 + 20 + 5);
  EXPECT_EQ(heroes.GetHeroExp(hero("weak"), 2), 72) << "twice for one of his own quality";
  EXPECT_EQ(heroes.GetHeroById("nobody"), nullptr);
}

TEST_F(Holders, AnArmyIsAsStrongAsItsSoldiersOrThoseChosenForIt) {
  Fill<MetaSoldier>({{.id = 1, .hp = 1, .atk = 2, .def = 3, .spd = 4}});
  Become(R"({"id": 5, "propModule": {"propMap": {"datas": {"10060": 1, "19996": 0.5}}},
    "armyModule": {"armyMap": {"datas": {
      "a": {"id": "a", "state": 7, "soldiers": {"datas": {"1": 2}}}, "b": {"id": "b", "state": 1, "soldiers": {"datas": {}}}}}}})");
  ArmyGameData& armies = *data.ArmyData;
  armies.InitArmyVM();
  // A second call must rebuild the list, not append to it; otherwise there would be four armies.
  armies.InitArmyVM();
  ASSERT_EQ(armies.GetArmyVMList().size(), 2u);
  ArmyGameData::Soldiers chosen;
  chosen[1] = 3;
  // Army "a" has two soldiers of its own, so the three chosen ones are ignored. One man is worth 4
  // + 2 + 4 + 1 = 11.
  EXPECT_EQ(armies.CalculateFightNum(*armies.GetSelfArmyVM("a"), chosen), 22) << "2 * (2*2 + 3/1.5 + 4 + 1)";
  // "b" is empty, so the chosen ones count: 3 * 11.
  EXPECT_EQ(armies.CalculateFightNum(*armies.GetSelfArmyVM("b"), chosen), 33);
  ASSERT_EQ(armies.GetSelfArmyCanGoList().size(), 1u);
  EXPECT_EQ(armies.GetSelfArmyVM("c"), nullptr);
}

TEST_F(Holders, ItemsAreFoundByWhatTheyAreAndDo) {
  Fill<MetaItem>({{.id = 10, .function = 401, .color = 2, .param1 = "5"},
                  {.id = 11, .function = 501, .color = 4},
                  {.id = 12, .function = 507}});
  Fill<MetaShop>({{.id = 1, .itemId = 10}, {.id = 2, .itemId = 10}});
  // Item "gone" points to a row that doesn't exist and must be left out of the lists.
  Become(R"({"bagModule": {"bags": {"datas": {"1": {"items": {"datas": {
      "x": {"id": "x", "metaId": 10, "count": 3, "expireTime": 0}, "y": {"id": "y", "metaId": 10, "count": 4, "expireTime": 900},
      "z": {"id": "z", "metaId": 10, "count": 1, "expireTime": 800}, "gone": {"id": "gone", "metaId": 99, "count": 1}}}},
    "4": {"items": {"datas": {"helmet": {"id": "helmet", "metaId": 11, "count": 1}, "dust": {"id": "dust", "metaId": 12, "count": 1}}}}}}}})");
  const BagGameData& bag = *data.BagData;
  EXPECT_EQ(Ids(bag.GetMainBagList()), (Names{"x", "y", "z", "helmet", "dust"}));
  EXPECT_EQ(bag.GetItemCount(10), 8);
  // An expireTime of 0 means that the item doesn't expire. Taken as a plain number it would win
  // over 800, and "x" would be found instead of "z".
  EXPECT_EQ(bag.GetEarliestExpireItem(BagGameData::Function::Hero_EXP)->Id, "z");
  // The dust lies in the same bag as the helmet, so it is the function of an item, not its bag,
  // that makes it equipment.
  EXPECT_EQ(Ids(bag.GetEquipList()), Names{"helmet"});
  EXPECT_FALSE(bag.HasItem(BagGameData::Function::Rename));
  // Two offers sell item 10 and the first one is taken. A filter that refuses both gives null, not
  // a fallback.
  EXPECT_EQ(MetaShopExtend::GetMetaByItemId(10)->id, 1);
  EXPECT_EQ(MetaShopExtend::GetMetaByItemId(10, [](const auto&) { return false; }), nullptr);
}

TEST_F(Holders, OneQualityLooksTheSameEverywhere) {
  struct Case {
    int32_t quality;
    const char *heroList, *heroCard, *equipment, *skill;
  };
  // 1 and 7 lie outside the known qualities and show each function's fallback. The card runs one
  // picture ahead of the list, 2 to bd_3 and 5 to bd_6, so that 6 already falls back to bd_2.
  const Case cases[] = {
      {1, "hero_common_img_bd_2", "hero_common_img_bd_2", "general_common_iteam_6", "general_common_iteam_2"},
      {2, "hero_common_img_bd_2", "hero_common_img_bd_3", "general_common_iteam_2", "general_common_iteam_2"},
      {5, "hero_common_img_bd_5", "hero_common_img_bd_6", "general_common_iteam_5", "general_common_iteam_5"},
      {6, "hero_common_img_bd_6", "hero_common_img_bd_2", "general_common_iteam_6", "general_common_iteam_6"},
      {7, "hero_common_img_bd_2", "hero_common_img_bd_2", "general_common_iteam_6", "general_common_iteam_2"},
  };
  for (const Case& one : cases) {
    Fill<MetaHero>({{.id = 1, .quality = one.quality}});
    EXPECT_STREQ(HeroUtils::getHeroTypeOfListHeroBg(one.quality), one.heroList);
    EXPECT_STREQ(HeroUtils::GetHeroKuangQuality(*MetaHero::Get(1)), one.heroCard);
    EXPECT_STREQ(HeroUtils::GetEquipQuality(one.quality), one.equipment);
    EXPECT_STREQ(HeroUtils::GetSkillQualityOnResolvePanel(one.quality), one.skill);
  }
  EXPECT_STREQ(SoldierUtils::GetCategoryName(SoldierCategory::Instrument), "");
  EXPECT_STREQ(SoldierUtils::GetSoldierTypeIconNew(SoldierCategory::Archer), HeroUtils::GetHeroTypeIcon(3));
  EXPECT_EQ(HeroUtils::GetShopIDByMetaID(1040106), 12);
  EXPECT_EQ(HeroUtils::GetShopIDByMetaID(1040107), 7);
}

}  // namespace
}  // namespace Game::Meta
