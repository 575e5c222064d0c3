// Videos for which the player is rewarded.
#pragma once

#include "Code/Framework/core/Singleton.h"
#include "boot/Pending.h"

namespace HotFix_Project::VQD {

class AppLovinAds : public Singleton<AppLovinAds> {
 public:
  void Init() { LogPending("HotFix_Project.VQD.AppLovinAds"); }
};

}  // namespace HotFix_Project::VQD
