/*
 * Fixes the JSON text that records turn into, once for saves and once for logs. A save is written
 * in full, defaults included, and parsed back, then partial text is laid over a filled record. Log
 * text puts the full class name before the JSON.
 */
#include <gtest/gtest.h>

#include "schema/RecordJson.h"
#include "schema/cspb.h"
#include "schema/messages/session.h"

using Engine::Json;

// The offline save travels as this text, and older saves lack members.
TEST(RecordJson, SavesAreWrittenAndReadByName) {
  cspb::SyncData save{.coin = 1LL << 40, .soldiers = {Schema::New(cspb::SoldierInfo{.metaID = 3})}};
  std::string text = Schema::ToJson(save).Write();
  EXPECT_EQ(text,
            R"({"offlineTime":0,"syncTime":0,"ap":0,"coin":1099511627776,"material":0,"blocks":[],)"
            R"("soldiers":[{"metaID":3,"gridIndex":0,"hp":0}],"level":0,"exp":0,"boxs":[],"fogBlocks":[],)"
            R"("barracksLevel":0,"resources":[],"adPlayCount":0})");
  EXPECT_EQ(Schema::FromJson<cspb::SyncData>(Json::Parse(text)).soldiers.at(0)->metaID, 3);

  save.level = 7;
  // A number in quotes is converted, the unknown "newer" is ignored, and null empties the list.
  Schema::FromJson(Json::Parse(R"({"coin":"5","newer":[1],"soldiers":null,"exp":2})"), &save,
                   cspb::SyncData::schema);
  EXPECT_EQ(save.level, 7) << "not in the text";
  EXPECT_EQ(save.coin, 5);
  EXPECT_TRUE(save.soldiers.empty());
}

TEST(RecordJson, LogsShowClassAndContent) {
  using namespace Game::Protocols;
  EXPECT_EQ(Schema::ToText(CgEnterMap{.x = 3}), R"(Game.Protocols.CgEnterMap{"x":3,"y":0})");
  EXPECT_EQ(Schema::ToText(MVipModuleData{.vipLevel = 0}),
            R"(Game.Protocols.MVipModuleData{"vipLevel":0,"vipExp":null})");
  // A secret is masked even in text meant for logs, whatever its content.
  EXPECT_EQ(Schema::ToText(cspb::FastLoginReq{.secret = "open", .serverID = 2}),
            R"(cspb.FastLoginReq{"secret":"***","serverID":2,"playerID":0,"name":"","cInfo":null})");
  EXPECT_EQ(Schema::ToText(nullptr), "null");
}
