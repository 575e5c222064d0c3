/*
 * Checks JSON values in both directions: text that is parsed and written again, and values built
 * in code. Reading is lenient, so a missing entry or a wrong kind gives a null or zero value,
 * while parsing is strict and throws with the place of the mistake. Numbers keep their written
 * text, which is why no digits are lost on the way.
 */
#include "engine/base/Json.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(Json, KeepsOrderAndNumberText) {
  std::string text =
      R"({"z":1.50,"a":[true,null,-12345678901234567890],"text":"中\"\n\u0001","inner":{"m":[],"e":1E+40}})";
  Json value = Json::Parse(text);
  // The zero in 1.50 survives, and so does an integer of 20 digits that no int64_t could hold.
  EXPECT_EQ(value.Write(), text);
  EXPECT_EQ(Json::Parse(value.WriteForPeople()), value);
  EXPECT_EQ(value["z"].AsText(), "1.50");
  EXPECT_EQ(value["a"][0].AsText(), "True");
  EXPECT_EQ(value["inner"].AsText(), R"({"m":[],"e":1E+40})");
  // A missing key or index gives a null value instead of throwing, so lookups can be chained.
  EXPECT_TRUE(value["no"]["such"][3].IsNull());
}

TEST(Json, ValuesReadAsWhatIsAskedFor) {
  struct Case {
    const char* text;
    int32_t whole;
    int64_t longWhole;
    double number;
    bool truth;
  };
  // Whole numbers stop at the limit of int32_t, and fractions are cut towards zero.
  // 9007199254740993 is 2^53 + 1: a double can only hold its neighbour ...992, so AsInt64 must not
  // go by way of a double. The text "17" counts as a number but not as true; "True" is the
  // reverse.
  for (auto [text, whole, longWhole, number, truth] : std::initializer_list<Case>{
           {"3000000000", INT32_MAX, 3000000000, 3e9, true},
           {"9007199254740993", INT32_MAX, 9007199254740993, 9007199254740992, true},
           {"-2.9", -2, -2, -2.9, true},
           {"\"17\"", 17, 17, 17, false},
           {"\"x\"", 0, 0, 0, false},
           {"true", 1, 1, 1, true},
           {"\"True\"", 0, 0, 0, true},
           {"null", 0, 0, 0, false},
           {"[5]", 0, 0, 0, false},
       }) {
    Json value = Json::Parse(text);
    EXPECT_EQ(value.AsInt(), whole) << text;
    EXPECT_EQ(value.AsInt64(), longWhole) << text;
    EXPECT_EQ(value.AsDouble(), number) << text;
    EXPECT_EQ(value.AsBool(), truth) << text;
  }
}

TEST(Json, RefusesWhatIsWrongAndSaysWhere) {
  using namespace std::string_literals;
  // Nesting is bounded, so that 100'000 open brackets can't exhaust the stack: 200 levels pass
  // below, 201 are refused here. "[1]\0[2]" needs the s suffix, or it would end at the zero byte
  // and be valid.
  for (const std::string& wrong :
       {""s, "{"s, "[1,]"s, "{'a':1}"s, "[1] 2"s, "[1]\0[2]"s, "\"\xFF\""s, "\"\\ud800\""s, "01"s, "NaN"s,
        std::string(100'000, '['), std::string(201, '[') + std::string(201, ']')})
    EXPECT_THROW(Json::Parse(wrong), std::runtime_error) << wrong.substr(0, 20);
  EXPECT_NO_THROW(Json::Parse(std::string(200, '[') + std::string(200, ']')));
  try {
    Json::Parse("{\n  \"a\": 1,\n  \"b\" 2\n}");
    FAIL();
  } catch (const std::runtime_error& error) {
    // Column 7 of the third line is the 2, where a colon should stand.
    EXPECT_NE(std::string(error.what()).find("line 3, column 7"), std::string::npos) << error.what();
  }
}

TEST(Json, IsBuiltInCode) {
  Json value;
  value.Set("price", 0.1f);
  value.Set("id", int64_t{1} << 60);
  // Setting a key again replaces its value but keeps its first place in the order.
  value.Set("price", 0.5);
  // JSON text has to be valid UTF-8 and knows no NaN, so the stray byte is written as a
  // replacement character and the NaN as null.
  value.Set("broken", "a\xFF");
  value.Set("none", 0.0 / 0.0);
  Json list = Json::Array();
  list.Add(1);
  list.Add("two");
  value.Set("list", list);
  EXPECT_EQ(value.Write(),
            R"({"price":0.5,"id":1152921504606846976,"broken":"a�","none":null,"list":[1,"two"]})");
  // A float is written with its own shortest digits, not with those it gets when widened to a
  // double.
  EXPECT_EQ(Json(0.1f).Write(), "0.1");
  EXPECT_THROW(list.Set("a", 1), std::logic_error);
}
