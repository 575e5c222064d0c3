// Routines with names, which go on across scenes. A name belongs to one routine: starting another one under
// it stops the first.
//
//   RoutineMgr::StartRoutine(Refresh(token), "StartTickUpdateToken");
//   RoutineMgr::StopRoutine("StartTickUpdateToken");
#pragma once

#include <functional>
#include <string>

#include "engine/scene/Routine.h"

namespace QVW {

struct RoutineMgr {
  // Without a name it gets one of its own. With an owner it also ends with that.
  static Engine::RoutineHandle StartRoutine(Engine::Routine routine, std::string name = "",
                                            const Engine::Referable* owner = nullptr);
  static void StopRoutine(const std::string& name);
  static bool HasRoutine(const std::string& name);
  static void SuspendRoutine(const std::string& name);
  static void ResumeRoutine(const std::string& name);
  static void StopAllRoutines();
  static void DelayCall(float seconds, std::function<void()> action);
};

}  // namespace QVW
