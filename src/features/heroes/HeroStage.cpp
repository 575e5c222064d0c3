/*
 * One Scene is shared by every HeroStage: a list of screens with the actor each one wants, and the
 * single figure before the render camera. Show and ShowModel enter or change the caller's row and
 * Leave removes it. Both ways end in Play, which looks at the newest row and builds a figure only
 * if another one is needed. Rows are found by the address of their HeroStage, so a stage has to
 * leave before it dies, which its destructor does.
 */
#include "features/heroes/HeroStage.h"

#include <algorithm>
#include <vector>

#include "Code/Framework/scene/GameInstance.h"
#include "engine/base/Global.h"
#include "engine/draw/Camera.h"
#include "features/heroes/HeroAvaterComponent.h"
#include "features/heroes/HeroGameData.h"
#include "model/GameData.h"

namespace HotFix_Project {

namespace {

// A modelId other than 0 wins over heroId. The comparison includes isHalf, so the same model from
// head to foot counts as another actor and is built anew.
struct Actor {
  std::string heroId;  // or else
  int32_t modelId = 0;
  bool isHalf = true;  // from the chest up
  bool operator==(const Actor&) const = default;
};

struct Scene {
  struct Screen {
    const HeroStage* stage;
    Actor actor;
  };
  std::vector<Screen> screens;  // the newest last
  Actor actor;                  // who stands there
  std::shared_ptr<HeroAvaterComponent> figure;

  void Enter(const HeroStage* stage, Actor who) {
    auto found = std::ranges::find(screens, stage, &Screen::stage);
    // A screen that is already in the list keeps its rank: an older one may change its hero
    // without pushing aside the newest.
    if (found == screens.end()) found = screens.insert(found, {stage, {}});
    found->actor = std::move(who);
    Play();
  }
  void Leave(const HeroStage* stage) {
    // A second Leave finds no row and changes nothing.
    if (std::erase_if(screens, [stage](const Screen& screen) { return screen.stage == stage; })) Play();
  }

 private:
  void Play() {
    GameInstance::RenderCameraObj().SetActive(!screens.empty());
    // The figure is tested too, so one that could not be built is tried again at the next call.
    if (!screens.empty() && figure && actor == screens.back().actor) return;
    figure = nullptr;
    if (screens.empty()) return;
    actor = screens.back().actor;
    GameInstance::RenderHeroCamera().target = GameInstance::HeroTexture();
    const HeroGameData& heroes = *GameData::Instance().HeroData;
    Engine::Object& place = GameInstance::RenderCameraTran();
    figure = actor.modelId ? heroes.GetHeroModelByModelID(actor.modelId, place)
                           : heroes.GetHeroModelByID(actor.heroId, place);
    if (figure) actor.isHalf ? figure->SetHeroModelHalf() : figure->SetHeroModelAll();
  }
};
constinit Engine::Global<Scene> scene;

}  // namespace

void HeroStage::Show(const std::string& heroId) { scene->Enter(this, {.heroId = heroId}); }
void HeroStage::ShowModel(int32_t modelId, bool isHalf) {
  scene->Enter(this, {.modelId = modelId, .isHalf = isHalf});
}
void HeroStage::Leave() {
  // Destructors come here as well, so the scene is used only if it exists.
  if (scene.Exists()) scene->Leave(this);
}
void HeroStage::Greet() {
  // Whoever stands there is greeted, even if another screen put him there.
  if (scene->figure) scene->figure->PlayTouchAnimator();
}

}  // namespace HotFix_Project
