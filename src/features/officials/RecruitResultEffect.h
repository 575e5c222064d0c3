// A new hero comes in through the gate of the hall: a burst of light, in which he takes shape.
#pragma once

#include <string>

#include "engine/scene/Object.h"
#include "features/heroes/HeroGameData.h"
#include "ui/panel/SteadyTimer.h"

namespace HotFix_Project {

class RecruitResultEffect {
 public:
  ~RecruitResultEffect() { Dispose(); }
  void Show(const std::string& heroId);  // one of the player's
  void Dispose();

 private:
  void LoadShowModel();

  std::string _heroId;
  HeroGameData::Figure _hero;
  SteadyTimer comes;  // also when a new login changes the scene meanwhile
  Engine::Ref<Engine::Object> _heroGetEffect;
};

}  // namespace HotFix_Project
