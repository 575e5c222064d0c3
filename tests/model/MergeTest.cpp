/*
 * Checks how a diff is merged into a state, and which events the merge tells of it. A table of
 * cases gives state, diff, events and result; Read turns the JSON into records, SyncDiff changes
 * the state in place and returns its events, and ToText writes these out so that a whole list can
 * be compared at once. A second test builds its records directly, since it asks which objects are
 * kept and not only what they hold.
 */
#include <gtest/gtest.h>

#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "model/ModelsExtend.h"
#include "schema/RecordJson.h"
#include "schema/records.h"

namespace Game::Protocols {
namespace {

using Engine::Json;

// Gives no text at all if the value isn't a list of T, so ToText can join the results for several
// types and get just the one that fits. An empty list still shows as "[]".
template <class T>
std::string ListText(const EventValue& value) {
  auto list = value.As<std::vector<T>>();
  if (!list) return "";
  std::string text = "[";
  for (const T& element : *list) {
    if constexpr (std::is_same_v<T, std::shared_ptr<MSimpleValueData>>) {
      text += *element->value + " ";
    } else {
      text += Engine::Format("{0} ", {element});
    }
  }
  return text + "]";
}

// Numbers show their type, so that none passes for another one.
std::string ToText(const EventValue& value) {
  if (value.IsNone()) return "none";
  if (auto number = value.As<int32_t>()) return Engine::ToText(*number);
  if (auto number = value.As<int64_t>()) return Engine::ToText(*number) + "L";
  if (auto number = value.As<float>()) return Engine::ToText(*number) + "f";
  if (auto number = value.As<double>()) return Engine::ToText(*number) + "d";
  if (auto flag = value.As<bool>()) return Engine::ToText(*flag);
  if (auto text = value.As<std::string>()) return "'" + *text + "'";
  // Only the type's name is shown for a record, so a change inside it reads "MBagItemData >
  // MBagItemData"; the contents are checked through the merged state.
  if (auto record = value.As<IMessage>()) return std::string(record->Description()->name);
  return ListText<int32_t>(value) + ListText<std::string>(value) +
         ListText<std::shared_ptr<MSimpleValueData>>(value);
}

struct Case {
  const char* what;
  const Schema::Description& record;
  std::string state, diff;
  std::vector<std::string> events;
  std::string result;
};

// Leaves six braces open and ends where the items' map begins, so each text that goes on from it
// has to close them. It stands before the table because that is built from it, and the objects of
// one file are initialized from top to bottom.
const std::string bag = R"({"bagModule":{"bags":{"datas":{"1":{"items":{"datas":)";

// A diff's entries are applied before its removals: in the second case 8 is added and then
// deleted, while 99, which nobody has, brings no event. An entry that is named counts as updated
// even if its value stays, as in "20L > 20L".
const Case cases[] = {
    {"Changes three records down come before those around them, removals last",
     MPlayerData::schema,
     bag + R"({"a1":{"count":5,"level":2},"a2":{}}}}}}}})",
     bag + R"({"a1":{"count":3}},"delList":["a2"]}}}}}})",
     {"Update bagModule.bags.1.items.a1.count: 5 > 3",
      "Update bagModule.bags.1.items.a1 by 'a1': MBagItemData > MBagItemData",
      "Del bagModule.bags.1.items.a2 by 'a2': MBagItemData > none",
      "Update bagModule.bags.1 by 1: MBagData > MBagData"},
     bag + R"({"a1":{"count":3,"level":2}}}}}}}})"},

    {"One diff adds, changes and removes entries; unknown keys are passed over",
     MCurrencyModuleData::schema,
     R"({"currencyMap":{"datas":{"1":10,"2":20,"3":30}}})",
     R"({"currencyMap":{"datas":{"2":20,"7":70,"8":80},"delList":[3,99,8]}})",
     {"Update currencyMap.2 by 2: 20L > 20L", "Add currencyMap.7 by 7: none > 70L",
      "Add currencyMap.8 by 8: none > 80L", "Del currencyMap.3 by 3: 30L > none",
      "Del currencyMap.8 by 8: 80L > none"},
     R"({"currencyMap":{"datas":{"1":10,"2":20,"7":70}}})"},

    {"What the state lacks is taken whole, its removals unapplied",
     MPlayerData::schema,
     "{}",
     R"({"statModule":{"power":3},"mailModule":{},"guideInfo":""})",
     {"Update mailModule: none > MMailModuleData", "Update statModule: none > MStatModuleData",
      "Update guideInfo: none > ''"},
     R"({"statModule":{"power":3},"mailModule":{},"guideInfo":""})"},
    {"A map taken whole",
     MArmyData::schema,
     "{}",
     R"({"soldiers":{"datas":{"3":40},"delList":[3]}})",
     {"Update soldiers: none > DMapSoldiers"},
     R"({"soldiers":{"datas":{"3":40},"delList":[3]}})"},

    {"An entry without changes, and entries that came without their record",
     MAllianceData::schema,
     R"({"members":{"datas":{"42":{"power":5},"43":null,"44":{"power":6}}}})",
     R"({"members":{"datas":{"42":{},"43":{"power":1},"44":null,"45":null}}})",
     {"Update members.42 by 42L: MAllianceMemberData > MAllianceMemberData",
      "Update members.43.power: none > 1",
      "Update members.43 by 43L: MAllianceMemberData > MAllianceMemberData",
      "Update members.44 by 44L: MAllianceMemberData > MAllianceMemberData",
      "Add members.45 by 45L: none > MAllianceMemberData"},
     R"({"members":{"datas":{"42":{"power":5},"43":{"power":1},"44":{"power":6},"45":{}}}})"},

    {"Every kind of value, in the order of the record; lists are replaced whole",
     MSampleData::schema,
     R"({"intField":1,"boolField":true,"listField":{"datas":[1,2]},"setField":{"datas":["a"]}})",
     R"({"setField":{"datas":["b","c"]},"listField2":{"datas":[{"value":"v"}]},"listField":{"datas":[]},
         "stringField":"s","boolField":false,"doubleField":2.5,"floatField":1.5,"longField":7,"intField":1})",
     {"Update intField: 1 > 1", "Update longField: none > 7L", "Update floatField: none > 1.5f",
      "Update doubleField: none > 2.5d", "Update boolField: True > False", "Update stringField: none > 's'",
      "Update listField: [1 2 ] > []", "Update listField2: none > [v ]", "Update setField: [a ] > [b c ]"},
     R"({"intField":1,"longField":7,"floatField":1.5,"doubleField":2.5,"boolField":false,"stringField":"s",
         "listField":{"datas":[]},"listField2":{"datas":[{"value":"v"}]},"setField":{"datas":["b","c"]}})"},

    {"Nothing changes nothing",
     MPlayerData::schema,
     R"({"mailModule":{}})",
     R"({"mailModule":{}})",
     {},
     R"({"mailModule":{}})"},
};

// The schema alone decides the type: an untyped blank record is made from it, filled from the
// JSON, and handed back together with it.
IMessage Read(const Schema::Description& schema, const std::string& json) {
  std::shared_ptr<void> record = Schema::New(schema);
  Schema::FromJson(Json::Parse(json), record.get(), schema);
  return {record, schema};
}

TEST(Merge, ChangesTheStateAndTellsEachChange) {
  for (const Case& test : cases) {
    SCOPED_TRACE(test.what);
    IMessage state = Read(test.record, test.state), diff = Read(test.record, test.diff);
    DiffEvents events = ModelsExtend::SyncDiff(state.Record(), diff.Record(), test.record);
    std::vector<std::string> told;
    for (const DiffEvent& event : events.Events) {
      // Indexed by the number of the DiffType, so the order here has to follow that of the
      // enumeration.
      const char* kinds[] = {"Add ", "Update ", "Del "};
      const EventParam& param = event.Param;
      // Only events with a key get the " by " part; a changed field, such as count in the first
      // case, has none.
      told.push_back(kinds[static_cast<int>(event.DiffType)] + ToText(event.Hierarchys) +
                     (param.Key.IsNone() ? "" : " by " + ToText(param.Key)) + ": " + ToText(param.OldValue) +
                     " > " + ToText(param.NewValue));
    }
    EXPECT_EQ(told, test.events);
    EXPECT_TRUE(Schema::Equal(state, Read(test.record, test.result))) << Schema::ToText(state);
  }
}

TEST(Merge, LeavesRecordsWhereTheyAre) {
  auto held = Schema::New(MHeroData{.level = 3}), fresh = Schema::New(MHeroData{.level = 9});
  MHeroModuleData state{.heroMap = Schema::New(MHeroModuleData::DMapHeroMap{.datas = {{"a", held}}})};
  MHeroModuleData diff{.heroMap = Schema::New(MHeroModuleData::DMapHeroMap{
                           .datas = {{"a", Schema::New(MHeroData{.level = 4})}, {"b", fresh}}})};
  DiffEvents events = ModelsExtend::SyncDiff(state, diff);
  // The diff's own record for "a" is read and left aside: the record held before gets level 4,
  // while "b" enters the map as the very object of the diff.
  EXPECT_EQ(held->level, 4);
  EXPECT_EQ(state.heroMap->datas.At("a"), held);
  EXPECT_EQ(state.heroMap->datas.At("b"), fresh);
  // Event 0 is the change of level, event 1 that of its entry. The old value is the same object as
  // the state's, so it already shows the new level.
  EXPECT_EQ(events.Events.at(1).Param.OldValue.As<MHeroData>(), held);

  MHeroModuleData removal{.heroMap = Schema::New(MHeroModuleData::DMapHeroMap{.delList = {"a"}})};
  events = ModelsExtend::SyncDiff(state, removal);
  // With the map's entry gone and the earlier events overwritten, the event is now the last owner
  // of the record.
  held = nullptr;
  EXPECT_EQ(events.Events.at(0).Param.OldValue.As<MHeroData>()->level, 4)
      << "a removed record stays readable";
}

}  // namespace
}  // namespace Game::Protocols
