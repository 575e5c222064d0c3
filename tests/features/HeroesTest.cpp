// The player's heroes: who stands there, and what a game server makes of them.
#include "Code/Framework/scene/GameInstance.h"
#include "features/GameData.h"
#include "features/heroes/HeroAvaterComponent.h"
#include "features/heroes/HeroGameData.h"
#include "features/heroes/HeroStage.h"
#include "tests/features/Screen.h"

namespace HotFix_Project {
namespace {

class HeroScreens : public FeatureScreen {
 protected:
  HeroScreens() { EnterWorld(); }
  // Whose figure stands before the camera.
  static std::string Figure() {
    Engine::Object& camera = GameInstance::RenderCameraObj();
    if (!camera.IsActiveInScene()) return "nobody";
    for (Engine::Object* child : camera.Children())
      if (!child->IsBeingDestroyed() && child->IsActive())
        return child->name.substr(0, child->name.find('('));
    return "none";
  }
};

TEST_F(HeroScreens, LieOverOneAnotherAndEachHasItsOwnHeroBack) {
  HeroStage list, detail;
  list.Show("brand");
  EXPECT_EQ(Figure(), "heroBrand");
  detail.Show("wenna");
  EXPECT_EQ(Figure(), "heroWenna");
  detail.ShowModel(1001);
  EXPECT_EQ(Figure(), "heroOsric");
  list.Show("brand");
  list.Leave();
  EXPECT_EQ(Figure(), "heroOsric");
  list.Show("nobody");
  EXPECT_EQ(Figure(), "none");
  list.Leave();
  detail.Leave();
  EXPECT_EQ(Figure(), "nobody") << "the camera is off";
}

}  // namespace
}  // namespace HotFix_Project
