// Decides which touches on the map reach it.
#pragma once

#include "Code/Framework/core/Singleton.h"
#include "boot/Pending.h"

namespace HotFix_Project {

class InputManager : public Singleton<InputManager> {
 public:
  void InitInput() { LogPending("HotFix_Project.InputManager"); }
};

}  // namespace HotFix_Project
