// The gold counter of the main screen, for those who let coins fly there. Empty while there is no main
// screen.
#pragma once

#include <vector>

#include "engine/base/Ref.h"

namespace Engine {
class Object;
}

namespace HotFix_Project {

struct MoneyCounter {
  // The gold's icon. Its child "fx" flashes when a coin arrives; its parent has an animator for the same.
  Engine::Ref<Engine::Object> moneyFlyTarget;
  std::vector<Engine::Ref<Engine::Object>> moneyEffects;  // coins, to be copied

  static MoneyCounter& Get();
  Engine::Object* moneyEffectTemplate() const;  // any of them, or none
};

}  // namespace HotFix_Project
