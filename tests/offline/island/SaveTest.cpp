// The island that an earlier save leads to, whatever wrote that save.
#include "engine/base/Json.h"
#include "tests/offline/island/Island.h"

namespace HotFix_Project::VQD {
namespace {

using Engine::Json;

// With rows that this game's tables don't have.
TEST_F(Island, OfANewerGamesSaveAllIsPlayedThatIsKnownAndAllIsKept) {
  Enter();
  AddSoldier(militia);
  const size_t soldiers = Manager().actorCtrl->AllPlayerSoldier().Count();
  const std::string key = "VQD_1_42";
  // The edit below works on the stored text, so the soldier and the gold have to be written out
  // before the restart.
  SaveUtils::GMGold(100'000);
  SimulationDataCenter::Instance().playerGameData->SaveNow();
  // Takes the list out, adds one entry and sets the list back under its name, so the entries that
  // the game wrote stay beside the new one.
  auto add = [](Json& save, const char* list, const char* entry, const char* record) {
    Json entries = save[list];
    entries.Set(entry, Json::Parse(record));
    save.Set(list, entries);
  };
  Engine::LogCapture log;
  Restart([&] {
    Json save = Json::Parse(Engine::ThePreferences().GetText(key));
    add(save, "soldierList", "newer", R"({"metaId": 99999, "hp": 70000, "landIndex": 891594})");
    add(save, "landList", "newer", R"({"metaId": 99999, "landIndex": 892594, "occupiedTime": 5})");
    add(save, "resList", "newer", R"({"metaId": 99, "landIndex": 893594, "occupiedTime": 5})");
    add(save, "chestList", "newer", R"({"reward": 5, "landIndex": -7})");
    add(save, "unlockFogBlock", "99999", "99999");
    save.Set("cityLevel", 99);
    Engine::ThePreferences().SetText(key, save.Write());
  });
  // The entry with metaId 99999 puts no soldier on the island, and it costs none of the soldiers
  // that were there before.
  EXPECT_EQ(Manager().actorCtrl->AllPlayerSoldier().Count(), soldiers);
  AddSoldier(militia);
  // Playing on with one more soldier gives the game cause to save again, and the unknown entries
  // must outlast that.
  Pass(5);
  EXPECT_EQ(Save().cityLevel, 99);
  EXPECT_TRUE(Save().soldierList.Contains("newer"));
  EXPECT_TRUE(Save().landList.Contains("newer"));
}

}  // namespace
}  // namespace HotFix_Project::VQD
