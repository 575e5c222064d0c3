// What scouts have found out, by the id of what they looked at, as the player's state has it now.
#pragma once

#include <string>
#include <unordered_map>

#include "features/world/ReconViewModel.h"

namespace HotFix_Project {

class ReconGameData {
 public:
  // The same record each time, brought up to date. None for what nobody has scouted.
  ReconViewModelPtr GetReconDataById(const std::string& id);
  void Dispose() { reconDataDic.clear(); }

 private:
  std::unordered_map<std::string, ReconViewModelPtr> reconDataDic;
};

}  // namespace HotFix_Project
