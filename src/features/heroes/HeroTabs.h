// The pages of one hero's screen: what he is worth, what he wears, what he knows, and the books that let him
// grow. Each works with its own part of the template and shows the chosen hero.
#pragma once

#include <memory>

#include "engine/base/Ref.h"

namespace Engine {
class Object;
}

namespace HotFix_Project {

class HeroTab : public Engine::Referable {
 public:
  virtual ~HeroTab() = default;
  virtual void Init(Engine::Object* page) = 0;  // of a new window
  virtual void Show() = 0;                      // from its beginning
  virtual void ShowAgain() { Show(); }          // where the player was
  virtual void Leave() {}                       // nobody sees it any more
};

std::unique_ptr<HeroTab> MakeHeroEquipment();
std::unique_ptr<HeroTab> MakeHeroSkills();
std::unique_ptr<HeroTab> MakeHeroBooks();

}  // namespace HotFix_Project
