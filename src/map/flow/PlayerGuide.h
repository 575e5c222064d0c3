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
  virtual void OnBadLuck(int32_t /*index*/) {}    // there a blow twice as hard has felled who would have won
  virtual void OnFightLost(int32_t /*index*/) {}  // nobody of those whom he sent there stands any more
  virtual void OnSoldierCured(int32_t /*index*/) {}  // who lives there
  virtual void OnSoldierTrained() {}
  virtual void OnSoldiersMerged() {}
  virtual void OnSoldierDropped() {}  // after a drag, wherever it led
  virtual void OnCastleGrown(int32_t /*level*/) {}
  virtual void OnCloudLifted(int32_t /*id*/) {}
  virtual void OnChestOpened(int32_t /*index*/) {}  // on that land
  virtual void OnStoryTold(int32_t /*hint*/) {}     // that the table lets follow
  virtual bool IsGuiding() const { return false; }  // step by step: the player can do nothing else
};

}  // namespace HotFix_Project
