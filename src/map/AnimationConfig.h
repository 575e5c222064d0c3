// The names of what soldiers do on the map.
#pragma once

#include "Code/Framework/core/Singleton.h"
#include "boot/Pending.h"

namespace HotFix_Project {

class AnimationConfig : public Singleton<AnimationConfig> {
 public:
  void Init() { LogPending("HotFix_Project.AnimationConfig"); }
};

}  // namespace HotFix_Project
