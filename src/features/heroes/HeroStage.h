// Where screens show a hero in person: he stands before a camera of his own, whose picture is on the screen
// (GameInstance::HeroTexture). Screens lie over one another: the newest with a hero decides who stands there,
// and when it leaves, the one before it has its own hero back.
//
//   HeroStage stage;                  of a panel
//   stage.Show(hero->Id);             the same hero stays as he is
//   stage.Leave();                    when the panel closes
#pragma once

#include <string>

namespace HotFix_Project {

class HeroStage {
 public:
  HeroStage() = default;
  HeroStage(const HeroStage&) = delete;
  ~HeroStage() { Leave(); }

  void Show(const std::string& heroId);  // one of the player's, from the chest up
  // A row of MetaHeroModel, from head to foot or from the chest up.
  void ShowModel(int32_t modelId, bool isHalf = false);
  void Leave();
  void Greet();  // as if he were touched
};

}  // namespace HotFix_Project
