// The road of one tap: from the finger to the soldier that sets out.
#include "config/OfflineTables.h"
#include "engine/kit/Controls.h"
#include "engine/scene/World.h"
#include "offline/SMapManager.h"
#include "offline/actors/SActorController.h"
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
  static bool AnybodyMarches() {
    for (auto& [id, soldier] : VQD::SMapManager::Instance().actorCtrl->AllPlayerSoldier())
      if (soldier && soldier->IsMarch) return true;
    return false;
  }
};

TEST_F(Tap, LeadsFromTheMapOverItsMenuToASoldierWhoSetsOut) {
  RequestMap();
  // From the first land on the player says where the soldiers go.
  const_cast<Game::Meta::MetaDemo_Setting*>(Game::Meta::MetaDemo_Setting::Inst())->autoAttackLimit = 0;
  ASSERT_TRUE(Run([] { return IsIn<SceneMapState>(); }));
  Pass(1);
  ASSERT_FALSE(AnybodyMarches());

  Touch({PlaceOf(city)});
  ASSERT_TRUE(HasMenu()) << "the card of the own city";
  EXPECT_FALSE(MenuButton());
  Touch({{700, 200}});
  ASSERT_FALSE(HasMenu()) << "a touch beside it closes it";

  Engine::Vector2Int target = city + Engine::Vector2Int(-2, 0);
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

}  // namespace HotFix_Project
