// Who wants to hear what the player does, above all to show him what to do next. Each takes what it waits for.
// Who leads the map tells them: SMapManager::TellGuides on the island.
#pragma once

#include <cstdint>

namespace HotFix_Project {

class PlayerGuide {
 public:
  virtual ~PlayerGuide() = default;
  virtual void OnGameBegins() {}  // for somebody who has played nothing yet
  virtual void OnLandMade(int32_t /*index*/) {}
  virtual void OnPlayersTurn(int32_t /*index*/) {}  // his soldiers wait for orders now, that land first
  virtual void OnLandTapped(int32_t /*index*/) {}   // its menu opens
  virtual void OnMenuClosed() {}
  virtual void OnAttackOrdered(int32_t /*index*/) {}
  virtual void OnLandTaken(int32_t /*index*/) {}
  virtual void OnSoldierTrained() {}
  virtual void OnSoldiersMerged() {}
  virtual void OnSoldierDropped() {}             // after a drag, wherever it led
  virtual void OnStoryTold(int32_t /*hint*/) {}  // that the table lets follow
};

}  // namespace HotFix_Project
