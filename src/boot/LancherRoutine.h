// Runs the launcher's routines. It lives on the launcher's object, before there is a framework root.
#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"

namespace HotFix {

class LancherRoutine : public Engine::Component {
 public:
  static LancherRoutine& Instance();  // throws before there is one

  Engine::RoutineHandle StartRoutine(Engine::Routine routine) {
    return Engine::StartRoutine(this, std::move(routine));
  }
  void Dispose();

  void OnCreate() override;
};

}  // namespace HotFix

namespace HotFix_Project {
using ::HotFix::LancherRoutine;
}
