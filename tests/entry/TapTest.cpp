// The roads of two taps: from the finger to the soldier that sets out, and from a chest to the gold counter.
#include "config/OfflineTables.h"
#include "engine/kit/Controls.h"
#include "engine/kit/Label.h"
#include "engine/scene/World.h"
#include "features/main/MoneyCounter.h"
#include "features/resources/ResourceUtils.h"
#include "offline/SMapManager.h"
#include "offline/SimulationDataCenter.h"
#include "offline/actors/SActorController.h"
#include "offline/island/MapDropController.h"
#include "offline/island/PlayerSoldier.h"
#include "tests/entry/MapClient.h"
#include "ui/popupmenu/PopupMenuManager.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

class Tap : public MapClient {
 protected:
  static bool HasMenu() { return PopupMenuManager::Instance().IsActive(); }
  // The menu's buttons are named by their numbers.
  static Engine::Button* MenuButton() {
    for (Engine::Button* button : Engine::TheWorld().FindComponents<Engine::Button>())
      if (button->object.Parent() && button->object.Parent()->name == "0") return button;
    return nullptr;
  }
  // From the first land on the player says where the soldiers go.
  void EnterQuietMap() {
    RequestMap();
    const_cast<Game::Meta::MetaDemo_Setting*>(Game::Meta::MetaDemo_Setting::Inst())->autoAttackLimit = 0;
    ASSERT_TRUE(Run([] { return IsIn<SceneMapState>(); }));
    Pass(1);
  }
  static bool AnybodyMarches() {
    for (auto& [id, soldier] : VQD::SMapManager::Instance().actorCtrl->AllPlayerSoldier())
      if (soldier && soldier->IsMarch) return true;
    return false;
  }
};

TEST_F(Tap, LeadsFromTheMapOverItsMenuToASoldierWhoSetsOut) {
  EnterQuietMap();
  ASSERT_FALSE(AnybodyMarches());

  Touch({PlaceOf(city)});
  ASSERT_TRUE(HasMenu()) << "the card of the own city";
  EXPECT_FALSE(MenuButton());
  Touch({{700, 200}});
  ASSERT_FALSE(HasMenu()) << "a touch beside it closes it";

  Engine::Vector2Int target = city + Engine::Vector2Int(-2, 0);
  Touch({PlaceOf(target)});
  ASSERT_TRUE(HasMenu());
  Engine::Input().Move({700, 200});
  Engine::Input().TurnWheel(-1);
  Pass(1);
  ASSERT_FALSE(HasMenu()) << "the map moves away from under it";

  Touch({PlaceOf(target)});
  ASSERT_TRUE(HasMenu());
  Pass(0.5);
  Engine::Button* attack = MenuButton();
  ASSERT_TRUE(attack);
  EXPECT_FALSE(AnybodyMarches());
  Touch({Engine::Vector2(UIUtil::UICamera()->WorldToScreen(attack->object.Position()))});
  EXPECT_FALSE(HasMenu());
  EXPECT_TRUE(AnybodyMarches());
}

TEST_F(Tap, LeadsFromAChestOverFlyingCoinsToTheCounter) {
  EnterQuietMap();
  auto counter = [] {
    Engine::Object* icon = MoneyCounter::Get().moneyFlyTarget;
    return icon ? icon->Parent()->FindChild("Value")->Get<Engine::Label>()->Text() : "none";
  };
  auto owned = [] { return VQD::SimulationDataCenter::Instance().playerGameData->playerCacheData.gold; };
  const int64_t before = owned();
  ASSERT_EQ(counter(), ResourceUtils::GetResourceShowStr(before));

  constexpr int64_t reward = 1700;
  Engine::Vector2Int land = city + Engine::Vector2Int(2, -2);
  VQD::MapDropController& drops = *VQD::SMapManager::Instance().dropCtrl;
  drops.AddChestDrop(MapUtils::GetIndexFromGrid(land), MapUtils::GridPosToWorldPos(land.x, land.y, true),
                     reward);
  Pass(3);
  Touch({PlaceOf(land)});
  EXPECT_FALSE(HasMenu()) << "the chest takes the tap, not its land";
  EXPECT_EQ(owned(), before + reward) << "no coin is lost when the game ends now";
  EXPECT_EQ(counter(), ResourceUtils::GetResourceShowStr(before)) << "the coins are still under way";
  ASSERT_TRUE(Run([&] { return counter() != ResourceUtils::GetResourceShowStr(before); }, 3));
  EXPECT_GT(drops.GoldInFlight(), 0) << "it counts coin by coin";
  Pass(6);
  EXPECT_EQ(counter(), ResourceUtils::GetResourceShowStr(before + reward));
}

}  // namespace HotFix_Project
