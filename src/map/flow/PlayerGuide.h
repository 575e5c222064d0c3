// Who shows the player what to do next, and so wants to hear what he does. Each guide takes what it waits
// for. Who leads the map tells them: SMapManager::TellGuides on the island.
#pragma once

#include <cstdint>

namespace HotFix_Project {

class PlayerGuide {
 public:
  virtual ~PlayerGuide() = default;
  virtual void OnLandTapped(int32_t /*index*/) {}  // its menu opens
  virtual void OnMenuClosed() {}
  virtual void OnAttackOrdered(int32_t /*index*/) {}
  virtual void OnLandTaken(int32_t /*index*/) {}
  virtual void OnSoldierTrained() {}
  virtual void OnSoldiersMerged() {}
  virtual void OnSoldierDropped() {}  // after a drag, wherever it led
};

}  // namespace HotFix_Project
