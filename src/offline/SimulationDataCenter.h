// The game without a server: its data, and how they are saved. Until there is such a game, nothing needs
// saving.
#pragma once

#include "Code/Framework/core/Singleton.h"

namespace HotFix_Project::VQD {

class SaveServices {
 public:
  void Save() {}
};

class SimulationDataCenter : public Singleton<SimulationDataCenter> {
 public:
  SaveServices SaveSer;

  void ApplicationPause(bool) { SaveSer.Save(); }
};

}  // namespace HotFix_Project::VQD
