// Runs the routines of classes that are no scene objects themselves. It lives on the framework root's object,
// so what it runs goes on across scenes.
#pragma once

#include "Code/Framework/core/Names.h"
#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"

namespace Frame {

class RoutineManager : public Engine::Component {
 public:
  static void Init(Engine::Object* object);
  static RoutineManager& Instance();  // throws before Init and after its object's end

  Engine::RoutineHandle StartRoutine(Engine::Routine routine) {
    return Engine::StartRoutine(this, std::move(routine));
  }
  void StopAllRoutines() { Engine::StopRoutines(this); }
};

}  // namespace Frame

namespace HotFix_Project {

using ::Frame::RoutineManager;

}  // namespace HotFix_Project
