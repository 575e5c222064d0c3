// The moment in which a hero has reached something: light bursts behind him, the words stand before him, and his
// power counts up to what it is now.
//
//   triumph.InitShow(window->stage);  where he stands, of the template UI/Hero/Person
//   triumph.Play("Level 9", *window->powerLabel, 266, 271);
#pragma once

#include "engine/kit/Label.h"
#include "ui/effects/SimpleAnimManager.h"
#include "ui/panel/WindowOf.h"

namespace HotFix_Project {

struct HeroTriumphParts {
  Engine::Ref<Engine::Object> rays;
  Engine::Ref<Engine::Label> words;
};
class HeroTriumph : public WindowOf<HeroTriumphParts, BasePanelWindow> {
 public:
  void Play(const std::string& reached, Engine::Label& power, int64_t before, int64_t now);
  void End();           // at once, when another one stands there
  void StopCounting();  // what his power is has changed once more

 private:
  SimpleAnim counting;
};

}  // namespace HotFix_Project
