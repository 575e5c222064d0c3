// What the map is run by: each controller has one task on the map, and lives from the map's making to its
// end.
#pragma once

namespace HotFix_Project {

class IMapController {
 public:
  virtual ~IMapController() = default;
  virtual void InitController() {}
  virtual void UpdateController() {}
  virtual void Dispose() {}
};

}  // namespace HotFix_Project
