// From the touched land to the order that the game server gets, by what the player's armies are doing.
#include "engine/base/Text.h"
#include "features/armies/ArmyGameData.h"
#include "features/armies/ArmyManager.h"
#include "features/armies/PanelID.h"
#include "model/GameData.h"
#include "schema/messages/armies.h"
#include "tests/features/Screen.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelID.h"

namespace HotFix_Project {
namespace {

using ArmyConfig::ArmyEventData, ArmyConfig::ArmySetoutType;
using namespace Game::Protocols;

class ArmyOrders : public FeatureScreen {
 protected:
  ArmyOrders() {
    UpdateState("{}");  // logged in
    Connect();
    server.Answer<CgArmySetout>([this](const CgArmySetout& order) {
      std::lock_guard guard(lock);
      orders.push_back(order.armyId + " " + Engine::ToText(order.setoutType) + " at " +
                       Engine::ToText(order.x) + "," + Engine::ToText(order.y));
      return StandIns::GameServer::Reply{GcArmySetout{}};
    });
    Listen<ME_OpenCloseUI>([this](const ME_OpenCloseUI& event) { opened = event.panelId; });
    Listen<ME_ShowNotice>([this](const auto&) { notices++; });
  }
  std::vector<std::string> Orders() {
    std::lock_guard guard(lock);
    return orders;
  }

  std::mutex lock;
  std::vector<std::string> orders;
  int32_t opened = 0, notices = 0;
};

struct Case {
  // Shown by SCOPED_TRACE when a check in this case fails.
  const char* what;
  const char* armies;
  ArmySetoutType order;
  const char* sent;  // none: no order
  // The panel that has to open, or 0 if none may.
  int32_t opened;
};

// State 0 with soldiers makes an army ready; the same state with a soldier count of 0 opens the
// formation screen instead.
TEST_F(ArmyOrders, GoToWhoeverIsReady) {
  const char *ready = R"("a": {"id": "a", "state": 0, "soldiers": {"datas": {"1": 5}}})",
             *camping = R"("c": {"id": "c", "state": 7, "soldiers": {"datas": {"1": 5}}})",
             *empty = R"("e": {"id": "e", "state": 0, "soldiers": {"datas": {"1": 0}}})";
  const Case cases[] = {
      {"nobody", "", ArmySetoutType::DESPOIL, nullptr, PanelID::ChooseArmyHeroPanel},
      {"one with soldiers", ready, ArmySetoutType::DESPOIL, "a 4 at 7,9", 0},
      {"one without", empty, ArmySetoutType::EVENT, nullptr, PanelID::ArmyCreatePanel},
      {"a camp nearby attacks", camping, ArmySetoutType::ATTACK, "c 1 at 7,9", 0},
      {"one at home is asked for", ready, ArmySetoutType::ATTACK, nullptr, PanelID::ArmyCreatePanel},
      {"the first free one camps", ready, ArmySetoutType::CAMPING, "a 2 at 7,9", 0},
  };
  // Orders pile up over all cases, so this is the index of the next one expected. Three cases
  // send, so it ends at 3, and the size check at the end catches an order that a silent case let
  // out.
  size_t sent = 0;
  for (const Case& one : cases) {
    SCOPED_TRACE(one.what);
    // Updates are merged into what is there, so the armies of the case before have to go first.
    UpdateState(R"({"armyModule": {"armyMap": {"delList": ["a", "c", "e"]}}})");
    UpdateState(R"({"armyModule": {"armyMap": {"datas": {)" + std::string(one.armies) + "}}}}");
    opened = 0;
    const ArmyEventData order{.setoutType = one.order, .targetX = 7, .targetY = 9};
    ArmyManager& manager = ArmyManager::Instance();
    if (one.order == ArmySetoutType::ATTACK)
      manager.CheckAttackArmyList(order);
    else if (one.order == ArmySetoutType::CAMPING)
      manager.GotoCamping(order);
    else
      manager.CheckSetOutByEvent(order);
    EXPECT_EQ(opened, one.opened);
    if (!one.sent) continue;
    ASSERT_TRUE(Until([&] { return Orders().size() > sent; }));
    EXPECT_EQ(Orders()[sent++], one.sent);
  }
  EXPECT_EQ(Orders().size(), sent);
}

// All four answers about the army together may lead to one order, and the last of them, pushed
// once the order is there, must not repeat it.
TEST_F(ArmyOrders, WaitForAnArmyThatIsBeingFormed) {
  UpdateState(
      R"({"armyModule": {"armyMap": {"datas": {"a": {"id": "a", "soldiers": {"datas": {"1": 5}}}}}}})");
  ArmyManager& manager = ArmyManager::Instance();
  ASSERT_EQ(GameData::Instance().ArmyData->GetArmyVMList().size(), 1u);
  manager.form.armySetoutContext =
      ArmyEventData{.setoutType = ArmySetoutType::EVENT, .targetX = 3, .targetY = 4};
  server.Push(GcArmyEdit{.armyId = "a"});
  Frame(20);
  // Tells the soldiers alone; the army's other fields stay as they were. Doubled braces are plain
  // ones to Format, and {0} takes the count.
  auto giveSoldiers = [](const char* count) {
    UpdateState(Engine::Format(
        R"({{"armyModule": {{"armyMap": {{"datas": {{"a": {{"soldiers": {{"datas": {{"1": {0}}}}}}}}}}}}}}})",
        {count}));
  };
  giveSoldiers("0");
  manager.isSpecialNeed = true;
  server.Push(GcArmyEdit{.armyId = "a"});  // it has another leader now
  // Frames in which a wrong order would have time to arrive.
  Frame(50);
  giveSoldiers("5");
  server.Push(GcArmyEdit{.armyId = "a"});
  ASSERT_TRUE(Until([&] { return !Orders().empty(); }));
  server.Push(GcArmyEdit{.armyId = "a"});
  Frame(50);
  EXPECT_EQ(Orders(), std::vector<std::string>{"a 3 at 3,4"});
}

}  // namespace
}  // namespace HotFix_Project
